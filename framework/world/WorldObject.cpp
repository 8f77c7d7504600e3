/*
 * The behavior that objects of a world share: their steps, drawing, shapes, end and record.
 * Control reduces the speed and lets the class set a new one; Update then limits it at the border,
 * moves the object and calls the class's hooks. The drawing methods pass over hidden objects. A
 * record is a base part followed by the class's own data in a block with its length in front, and
 * reading must follow the order of writing.
 */
#include "framework/world/WorldObject.h"

#include "base/graphics/Graphics.h"
#include "base/io/StreamUtil.h"
#include "base/port/Config.h"
#include "base/port/Profiler.h"
#include "framework/world/BalloonObject.h"
#include "framework/world/WorldComponent.h"

#include <algorithm>
#include <utility>

namespace tarvex::framework {
namespace {

/// While nobody measures, the name isn't asked for.
Profiler::Controller Measure(const WorldObject& object) {
    return Profiler::Enabled() ? Profiler::BeginSample(object.ClassName()) : Profiler::Controller(false);
}

// The numbers are those that Kind() puts into saved records, so they can't be reassigned. An
// unknown one has to throw: without its shape nobody knows how many bytes to read.
Ref<BoundingBase> MakeBounding(int kind) {
    switch (kind) {
        case 0:
            return Make<BoundingCylinder>();
        case 1:
            return Make<BoundingLine>();
        default:
            throw port::IOException(Concat(u"illegal bounding type : ", kind));
    }
}

}  // namespace

Text WorldObject::ToString() const {
    const Text name = GetName();
    return name ? Concat(u"[", name, u"] ", ClassName()) : ClassName();
}

void WorldObject::SetVisible(bool visible) {
    // The exchange gives the old value, so the balloon goes just on the change from visible to
    // hidden; hiding twice does nothing more.
    if (std::exchange(visible_, visible) && !visible) RemoveFukidashi();
}

// --- Life -----------------------------------------------------------------------------------------------

void WorldObject::Dispose() {
    // Makes a second call harmless, so OnDispose runs once. The flag is set after OnDispose, which
    // therefore still sees a live object and must not call Dispose itself.
    if (isDisposed_) return;
    OnDispose();
    isDisposed_ = true;
    RemoveFukidashi();
    if (World) World->ObjectDisposed(*this);
}

void WorldObject::Destroy() {
    // Without a world there is nothing to be taken out of, and disposing is enough.
    if (World)
        World->Remove(Self(this));
    else
        Dispose();
}

// --- Steps ----------------------------------------------------------------------------------------------

void WorldObject::Control() {
    // Before OnControl, so that a speed set there isn't reduced in the same step. A friction of
    // 0.25 turns a speed of 4 into 3; the default of 1 stops the object unless OnControl sets a
    // speed again.
    Speed *= 1 - GetFriction();
    OnControl();
}

void WorldObject::Update() {
    const auto sample = Measure(*this);
    MoveDistance = 0;
    LastRotate = Rotate;
    // Copied before StayInside and the move, so LastSpeed is the speed as it was asked for, not as
    // the border cut it.
    LastPosition = Position;
    LastSpeed = Speed;
    if (World) StayInside();
    // The length of the speed is given as the reach, so the whole way is covered: (3, 4) goes 5
    // far. Left out, Move would use GetMoveSpeed.
    if (Speed.X != 0 || Speed.Y != 0)
        Move(Position.X + Speed.X, Position.Y + Speed.Y,
             FastMath::Sqrt(Speed.X * Speed.X + Speed.Y * Speed.Y));
    // The hooks see the new position and may change it; the balloon moves last to follow the final
    // one.
    PreUpdate();
    OnUpdate();
    PostUpdate();
    MoveFukidashi();
}

void WorldObject::StayInside() {
    // An open side is no number, and no comparison with it holds.
    const auto stay = [](float& speed, float position, float low, float high, float first, float last) {
        // With a border at 0, a box reaching 10 to the left, a position of 15 and a speed of -8,
        // the box would end at -3. The speed becomes -5, and the box stops at 0. From a position
        // of 5 it becomes +5 and leads an object that was outside back in.
        if (speed < 0 && first > position + speed + low) speed = first - position - low;
        if (speed > 0 && last < position + speed + high) speed = last - position - high;
    };
    const RectangleF& border = World->GetBorder();
    const RectF& r = boundingRect_;
    stay(Speed.X, Position.X, r.Left(), r.Right(), border.left, border.right);
    stay(Speed.Y, Position.Y, r.Top(), r.Bottom(), border.top, border.bottom);
}

bool WorldObject::Move(float x, float y, float rapid) {
    // Just a NaN differs from itself, so this recognizes kOwnSpeed.
    if (rapid != rapid) rapid = GetMoveSpeed();
    const float dx = x - Position.X, dy = y - Position.Y;
    const float distance = FastMath::Sqrt(dx * dx + dy * dy);
    // A jump doesn't count in MoveDistance. The test of the distance also keeps the division below
    // from dividing by zero.
    if (rapid < 0 || distance <= 0) {
        Position.X = x;
        Position.Y = y;
        return true;
    }
    // From (0, 0) to (6, 8) the distance is 10. A reach of 5 leads to (3, 4) and gives false; the
    // next such call arrives and gives true.
    const float step = std::min(distance, rapid);
    MoveDistance += step;
    Position.X += dx * step / distance;
    Position.Y += dy * step / distance;
    return distance <= step;
}

void WorldObject::Draw(Graphics& g) {
    if (!visible_) return;
    const auto sample = Measure(*this);
    OnDraw(g);
}

void WorldObject::StaticRender(Graphics& g) {
    if (!visible_) return;
    // Set before the hook, so that what the class draws gets this object's depth.
    g.SetDepth(GetDepth());
    OnStaticRender(g);
}

void WorldObject::DynamicRender(Graphics& g) {
    if (!visible_) return;
    const auto sample = Measure(*this);
    g.SetDepth(GetDepth());
    OnDynamicRender(g);
}

PointF WorldObject::GetScreenPosition() const {
    if (!World) return {Position.X, Position.Y - Position.H};  // no camera looks at it
    const Camera& camera = World->Camera;
    const float zoom = camera.Ratio();
    const PointF& corner = camera.Position();
    // With a zoom of 2, the corner at (100, 50) and the object at (110, 80) with a height of 5,
    // the result is (20, 50).
    return {zoom * (Position.X - corner.X), zoom * (Position.Y - Position.H - corner.Y)};
}

// --- Collision shapes -----------------------------------------------------------------------------------

void WorldObject::AddBoundingCylinder(const PointF& offset, float radius, float height) {
    AddBounding(Make<BoundingCylinder>(CylinderF(CircleF(offset, radius), height)));
}

void WorldObject::AddBoundingLines(std::vector<PointF> points) {
    AddBounding(Make<BoundingLine>(std::move(points)));
}

void WorldObject::AddBounding(const Ref<BoundingBase>& bb) {
    // A shape knows a single owner; adding it to another object would turn it over to that one.
    bb->object_ = this;
    boundings_.push_back(bb);
}

void WorldObject::UpdateBoundings() {
    // An object without shapes keeps the rectangle it had.
    if (boundings_.empty()) return;
    constexpr float kMost = std::numeric_limits<float>::max();
    // Starts inside out, so that the first shape replaces all four limits. Limits of (-10, -5) and
    // (10, 5) give a rectangle at (-10, -5), 20 wide and 10 high.
    PointF min(kMost, kMost), max(-kMost, -kMost);
    for (const Ref<BoundingBase>& bb : boundings_) {
        bb->position_ = Position;
        bb->vector_ = Speed;
        bb->rotate_ = Rotate;
        bb->scale_ = Scale;
        bb->Widen(min, max);
    }
    boundingRect_ = {min.X, min.Y, max.X - min.X, max.Y - min.Y};
}

/// Only developers are told of a mistake; to the player the object just doesn't speak.
bool WorldObject::TryFukidashi(const std::function<bool()>& show) {
    try {
        return show();
    } catch (const std::exception&) {
        if (Config::DEBUG) throw;
        fukidashi_ = nullptr;
        return false;
    }
}

// --- Its record -----------------------------------------------------------------------------------------

void WorldObject::Serialize(OutputStream& stream) const {
    SerializeLocal(stream);
    // Written to a buffer first, because the length has to stand in front of the data.
    ByteArrayOutputStream own;
    OnSerialize(own);
    StreamUtil::WriteBytes(stream, own.View());
}

void WorldObject::Deserialize(InputStream& stream) {
    DeserializeLocal(stream);
    // A negative length counts as 0. The class reads from a stream of its own that ends with its
    // block, so it can't run into the next record.
    const int size = std::max(StreamUtil::ReadInt(stream), 0);
    InputStream own(stream.Take(size));
    // The new stream needs the version of the outer one, by which OnDeserialize can tell older
    // data.
    own.PushVersion(stream.Version());
    OnDeserialize(own);
}

// No field has a name in the record: a change here needs the same change in DeserializeLocal.
// Visibility and the world's frame stamps aren't saved.
void WorldObject::SerializeLocal(OutputStream& stream) const {
    StreamUtil::WriteLong(stream, Id);
    StreamUtil::WriteValue<PointF>(stream, Position);
    StreamUtil::WriteValue<PointF>(stream, Speed);
    StreamUtil::WriteFloat(stream, Rotate);
    StreamUtil::WriteValue<PointF>(stream, LastPosition);
    StreamUtil::WriteValue<PointF>(stream, LastSpeed);
    StreamUtil::WriteFloat(stream, LastRotate);
    StreamUtil::WriteValue<PointF>(stream, Scale);
    StreamUtil::WriteInt(stream, flag_);
    StreamUtil::WriteBoolean(stream, isDisposed_);
    StreamUtil::WriteInt(stream, static_cast<int>(boundings_.size()));
    for (const Ref<BoundingBase>& bb : boundings_) {
        StreamUtil::WriteByte(stream, bb->Kind());
        bb->Serialize(stream);
    }
    StreamUtil::WriteValue<RectF>(stream, boundingRect_);
}

void WorldObject::DeserializeLocal(InputStream& stream) {
    Id = StreamUtil::ReadLong(stream);
    Position = StreamUtil::ReadValue<PointF>(stream);
    Speed = StreamUtil::ReadValue<PointF>(stream);
    Rotate = StreamUtil::ReadFloat(stream);
    LastPosition = StreamUtil::ReadValue<PointF>(stream);
    LastSpeed = StreamUtil::ReadValue<PointF>(stream);
    LastRotate = StreamUtil::ReadFloat(stream);
    Scale = StreamUtil::ReadValue<PointF>(stream);
    flag_ = StreamUtil::ReadInt(stream);
    isDisposed_ = StreamUtil::ReadBoolean(stream);
    // Those that the constructor made are in the record.
    boundings_.clear();
    const int count = StreamUtil::ReadInt(stream);
    for (int i = 0; i < count; i++) {
        const Ref<BoundingBase> bb = MakeBounding(StreamUtil::ReadByte(stream));
        bb->Deserialize(stream);
        // Through AddBounding, so that the shape gets this object as its owner.
        AddBounding(bb);
    }
    boundingRect_ = StreamUtil::ReadValue<RectF>(stream);
}

}  // namespace tarvex::framework
