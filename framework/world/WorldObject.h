#pragma once

#include "base/port/Core.h"
#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "base/types/Point.h"
#include "base/types/Rect.h"
#include "framework/world/Bounding.h"
#include "framework/world/Speaker.h"

#include <cstdint>
#include <limits>
#include <memory>
#include <vector>

namespace tarvex {
class TaskController;
}

namespace tarvex::framework {

class WorldComponent;
class WorldMap;
struct Collision;

/// Everything that lives in a world: the tile map, the people on it, effects and speech balloons.
///
/// The world holds its objects; who remembers one for longer than a frame keeps a Ref and asks IsDisposed(),
/// or a Weak. Made by `Make<T>(…)` and given to WorldComponent::Add. X and Y lie on the ground, H is the
/// height above it.
class WorldObject : public std::enable_shared_from_this<WorldObject>, public Speaker {
  public:
    /// Which passes of the world take the object.
    struct Flags {
        static constexpr int Draw = 1;       // over the finished picture
        static constexpr int Update = 2;     // each step
        static constexpr int Collision = 4;  // only listed; who needs hits asks CheckCollision
        static constexpr int Control = 8;    // each step, before all updates
        static constexpr int StaticRender = 16, DynamicRender = 32;  // in the layers of the world's picture
        static constexpr int Render = StaticRender | DynamicRender;
        static constexpr int Serialize = 64;  // saved with the world; needs an entry in WorldClasses()
        static constexpr int All = 65535;
    };

    explicit WorldObject(int flag = Flags::All) noexcept : flag_(flag) {}
    WorldObject(const WorldObject&) = delete;
    WorldObject& operator=(const WorldObject&) = delete;
    virtual ~WorldObject() = default;

    /// Of the class itself, "Person", say; saved objects are made anew by it.
    virtual Text ClassName() const = 0;
    /// "[name] Class"
    virtual Text ToString() const;
    /// For reports, like its tasks; null: none.
    virtual Text GetName() const { return nullptr; }
    virtual const TaskController* GetTasks() const { return nullptr; }

    std::int64_t Id = -1;             // within the world, which gives it
    WorldComponent* World = nullptr;  // null before it is added and once it has left
    PointF Position;
    PointF Speed;  // the way of the next update; H doesn't count
    float Rotate = 0;
    PointF Scale{1, 1, 1};
    // At the start of the last update
    PointF LastPosition, LastSpeed;
    float LastRotate = 0;
    float MoveDistance = 0;  // in this update

    static std::int64_t GetId(const WorldObject* object) noexcept { return object ? object->Id : -1; }
    int Flag() const noexcept { return flag_; }
    bool Check(int flag) const noexcept { return (flag_ & flag) != 0; }
    bool Visible() const noexcept { return visible_; }
    /// Hiding it takes its balloon away.
    void SetVisible(bool visible);

    // --- Life -------------------------------------------------------------------------------------------

    /// The world leaves it out from now on and lets it go at the end of the step.
    virtual void Dispose();
    bool IsDisposed() const noexcept { return isDisposed_; }
    /// Disposes it and takes it out of its world at once.
    void Destroy();

    // --- Steps, called by the world ---------------------------------------------------------------------

    void Control();
    void Update();
    void Draw(Graphics& g);
    void StaticRender(Graphics& g);
    void DynamicRender(Graphics& g);

    static constexpr float kOwnSpeed = std::numeric_limits<float>::quiet_NaN();
    /// Goes toward a point, at most `rapid` far; less than 0 jumps. True once it is there.
    virtual bool Move(float x, float y, float rapid = kOwnSpeed);
    virtual float GetMoveSpeed() const { return 1; }
    /// The part of the speed that is lost before each OnControl.
    virtual float GetFriction() const { return 1; }
    /// The Dir of a move, or -1.
    virtual int GetDirect(float /*vx*/, float /*vy*/) const { return -1; }
    /// Greater ones are drawn in front.
    virtual float GetDepth() const { return Position.Y; }
    /// Pixels from the corner of the world's view.
    virtual PointF GetScreenPosition() const;

    // --- Collision shapes -------------------------------------------------------------------------------

    const std::vector<Ref<BoundingBase>>& Boundings() const noexcept { return boundings_; }
    void AddBoundingCylinder(const PointF& offset, float radius, float height);
    void AddBoundingLine(const PointF& pt1, const PointF& pt2) { AddBoundingLines({pt1, pt2}); }
    void AddBoundingLines(std::vector<PointF> points);
    void AddBounding(const Ref<BoundingBase>& bb);
    /// Tells the shapes where the object is; before each hit test.
    void UpdateBoundings();
    /// Around all shapes, relative to the position. The world's border stops it.
    const RectF& BoundingRect() const noexcept { return boundingRect_; }
    /// Every hit of a shape of this one with a shape of the target in the time of `deltaTime` updates.
    std::vector<Collision> CheckCollision(const WorldObject& target, float deltaTime) const;
    virtual bool OnCollisionEnter(WorldObject& /*target*/, const Collision& /*collision*/) { return true; }
    virtual void OnCollisionExit(WorldObject& /*target*/, const Collision& /*collision*/) {}

    /// Above which its speech balloon hangs.
    PointF GetFukidashiPosition() const override { return Position; }

    // --- Its record -------------------------------------------------------------------------------------

    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);
    /// Before its record is read: the tile map that was loaded last, or null.
    virtual void OnLoading(const Ref<WorldMap>& /*map*/) {}
    /// After that: several classes may be saved by one name. The one that is registered by it only finds out
    /// which of them it is, and makes the object that reads the record in its place.
    virtual Ref<WorldObject> MakeKind() const { return nullptr; }

  protected:
    virtual void OnDraw(Graphics& /*g*/) {}
    virtual void OnDynamicRender(Graphics& /*g*/) {}
    virtual void OnStaticRender(Graphics& /*g*/) {}
    virtual void OnControl() {}
    virtual void PreUpdate() {}
    virtual void OnUpdate() {}
    virtual void PostUpdate() {}
    virtual void OnDispose() {}
    virtual void OnWorldAdded() {}
    virtual void OnWorldRemoved() {}
    /// The base record, which overriders write and read first.
    virtual void SerializeLocal(OutputStream& stream) const;
    virtual void DeserializeLocal(InputStream& stream);
    /// A class's own data, apart from what follows.
    virtual void OnSerialize(OutputStream& /*stream*/) const {}
    virtual void OnDeserialize(InputStream& /*stream*/) {}

  private:
    friend class WorldComponent;

    /// Keeps the speed from leading over the world's border.
    void StayInside();
    WorldComponent* GetFukidashiWorld() const final { return World; }
    bool TryFukidashi(const std::function<bool()>& show) final;

    int flag_;
    bool isDisposed_ = false, visible_ = true;
    int lastControlFrame_ = -1, lastUpdateFrame_ = -1;  // stamped by the world
    std::vector<Ref<BoundingBase>> boundings_;
    RectF boundingRect_;
};

}  // namespace tarvex::framework
