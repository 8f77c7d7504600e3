/*
 * Owns the objects of a world, steps them and converts between world and screen positions.
 * objects_ holds the references, while the role lists hold plain pointers to the same objects, so
 * both must change together. A step runs control, then updates, then catches up on objects added
 * meanwhile, and last takes out the disposed ones. Cached lists by class are corrected as soon as
 * an object comes or is disposed, ahead of its removal from objects_.
 */
#include "framework/world/WorldComponent.h"

#include "base/app/IApplication.h"
#include "base/tasks/TaskController.h"
#include "framework/core/ErrorInfo.h"
#include "framework/world/WorldMap.h"
#include "framework/world/WorldPasses.h"

#include <algorithm>
#include <utility>

namespace tarvex::framework {
namespace {

bool IsDisposed(const WorldObject* object) noexcept {
    return object->IsDisposed();
}

}  // namespace

WorldComponent::WorldComponent(Text name, int density) : ComponentBase(std::move(name)) {
    Offscreen.SetDensity(density);
    Offscreen.SetEnable(true);
}

WorldComponent::~WorldComponent() {
    // Others may still hold references to the objects, which would otherwise keep a pointer to a
    // destroyed world.
    for (const Ref<WorldObject>& object : objects_) {
        object->World = nullptr;
    }
}

// --- Objects --------------------------------------------------------------------------------------------

void WorldComponent::AddObject(const Ref<WorldObject>& object) {
    object->World = this;
    // An object that already has an id keeps it; only -1 draws a new number.
    if (object->Id == -1) object->Id = nextObjectId_++;
    objects_.push_back(object);
    RegistBuffer(*object);
    // Comes last, so the object already has its world and id and can be found in the lists when it
    // is told.
    object->OnWorldAdded();
}

void WorldComponent::RegistBuffer(WorldObject& object) {
    ForEachRole(object.Flag(), [&](ObjectList& list) { list.push_back(&object); });
    ChangeCaches(object);
    // Tells a running step to make another round for the newcomer.
    added_ = true;
}

void WorldComponent::Remove(const Ref<WorldObject>& object) {
    // The argument may be an element of objects_ itself, which the erase below would overwrite, so
    // a reference of its own is held.
    const Ref<WorldObject> removed = object;
    const Pass pass(*this);
    removed->Dispose();
    if (const auto place = std::ranges::find(objects_, removed); place != objects_.end()) {
        // Keeps the object alive for a pass that may still meet its plain pointer.
        released_.push_back(removed);
        objects_.erase(place);
        ForEachRole(removed->Flag(), [&](ObjectList& list) {
            if (const auto entry = std::ranges::find(list, removed.Get()); entry != list.end())
                list.erase(entry);
        });
    }
    removed->OnWorldRemoved();
    // OnWorldRemoved may have put the object into another world; that link must stay.
    if (removed->World == this) removed->World = nullptr;
}

void WorldComponent::RemoveDisposedObjects() {
    const Pass pass(*this);
    const std::size_t first = released_.size();
    // Copied before the erase, so the references outlive it, and in reverse: if A and C of A, B, C
    // are disposed, C is told first, then A.
    std::copy_if(objects_.rbegin(), objects_.rend(), std::back_inserter(released_),
                 [](const Ref<WorldObject>& object) { return object->IsDisposed(); });
    if (released_.size() == first) return;
    std::erase_if(objects_, [](const Ref<WorldObject>& object) { return object->IsDisposed(); });
    // The role lists own nothing, so all of them are swept while released_ still keeps the objects
    // alive.
    ForEachRole(WorldObject::Flags::All, [](ObjectList& list) { std::erase_if(list, IsDisposed); });
    // OnWorldRemoved may remove further objects and lengthen released_. The fixed end leaves those
    // out, as they have been told already, and the index and copied reference survive a
    // reallocation.
    const std::size_t last = released_.size();
    for (std::size_t i = first; i < last; i++) {
        const Ref<WorldObject> object = released_[i];
        object->OnWorldRemoved();
        if (object->World == this) object->World = nullptr;
    }
}

void WorldComponent::ObjectDisposed(WorldObject& object) {
    // The object leaves the cached lists at once; the count only has it taken out of objects_ when
    // the step ends.
    ChangeCaches(object);
    disposeCount_++;
}

void WorldComponent::ChangeCaches(WorldObject& object) {
    for (Cache& cache : caches_) {
        // A list not yet made needs no correction, since GetObjects builds it from the objects of
        // that time.
        if (cache.list) cache.change(cache.list, object);
    }
}

// The change function is stored with the type, so ChangeCaches can correct a list without knowing
// its class. The returned reference holds only until another type is inserted, which may move the
// entries.
std::shared_ptr<void>& WorldComponent::CachedList(port::TypeKey type, ListChange change) const {
    auto cache = std::ranges::find(caches_, type, &Cache::type);
    if (cache == caches_.end()) cache = caches_.insert(cache, {type, change, nullptr});
    return cache->list;
}

Ref<WorldObject> WorldComponent::GetObject(std::int64_t id) const {
    return GetObject<WorldObject>(id);
}

WorldMap* WorldComponent::GetMap() const {
    const auto maps = GetObjects<WorldMap>();
    for (const Ref<WorldMap>& map : maps) {
        if (map->Visible()) return map.Get();
    }
    return maps.empty() ? nullptr : maps[0].Get();
}

// --- A step ---------------------------------------------------------------------------------------------

void WorldComponent::OnUpdate() {
    if (StepsByItself) StepObjects();
    // Follows the step, so the camera sees the objects' new positions; it also runs while they
    // stand still.
    Camera.Update();
}

void WorldComponent::RunObjects() {
    const int frame = IApplication::TotalFrames();
    const auto run = [&](WorldObject& object, void (WorldObject::*step)(), int WorldObject::*stamp) {
        (object.*step)();
        // Stamped only after the step has returned. The catch-up rounds compare this with the
        // current frame to tell who has not run yet.
        object.*stamp = frame;
    };
    const auto control = [&](WorldObject& object) {
        run(object, &WorldObject::Control, &WorldObject::lastControlFrame_);
    };
    const auto update = [&](WorldObject& object) {
        run(object, &WorldObject::Update, &WorldObject::lastUpdateFrame_);
    };
    // Wraps a step so that an exception first records the object concerned and then goes on to the
    // caller unchanged.
    const auto reported = [](const auto& step) {
        return [&](WorldObject& object) {
            try {
                step(object);
            } catch (...) {
                Report(object);
                throw;
            }
        };
    };

    // Cleared before the hooks, so what they add also counts as added during this step.
    added_ = false;
    OnPreControl();
    ForEachLive(control_, reported(control));
    OnPreUpdate();
    ForEachLive(update_, reported(update));
    // What was added meanwhile still takes part in this step.
    while (std::exchange(added_, false)) {
        // An object added during the update pass has missed its control, so it gets Control here
        // and Update below. Those stamped with this frame are passed over. Whatever is added in
        // this round sets added_ again and causes another, so a chain of objects adding objects
        // must come to an end.
        ForEachLive(control_, [&](WorldObject& object) {
            if (object.lastControlFrame_ != frame) control(object);
        });
        ForEachLive(update_, [&](WorldObject& object) {
            if (object.lastUpdateFrame_ != frame) update(object);
        });
    }
    // The lists are swept only if something was disposed since the last time.
    if (std::exchange(disposeCount_, 0) > 0) RemoveDisposedObjects();
}

/// What the object was doing, for the report of the crash.
void WorldComponent::Report(const WorldObject& object) {
    ErrorInfo::AddErrorInfo(object.ToString());
    const TaskController* tasks = object.GetTasks();
    int number = 0;
    // Writes one entry for each task, numbered from 0; an object without tasks adds only its own
    // description.
    for (Ref<Task> task = tasks ? tasks->First() : nullptr; task; task = task->Next) {
        ErrorInfo::AddErrorInfo(Concat(u"[", number++, u"] ", task->Id.ToString(), u",", task->Frame));
    }
}

// --- Border and cursor ----------------------------------------------------------------------------------

void WorldComponent::SetBorder(Border side, float position) {
    // The order must match the values of Border, which serve as the index.
    float* const sides[] = {&border_.left, &border_.top, &border_.right, &border_.bottom};
    *port::At(sides, static_cast<int>(side)) = position;
    // The camera may now stand outside the new limits.
    Camera.RestrictBorder();
}

void WorldComponent::SetCursor(const Point& cursor) {
    constexpr float kSize = 6;  // of the cursor
    // Comparisons with an open side are false.
    const auto stay = [](int position, float first, float last) {
        if (static_cast<float>(position) < first) position = ToInt(first);
        // The cursor's far edge must fit too: with a border from 0 to 100, a position of 98
        // becomes 94 and -5 becomes 0.
        if (static_cast<float>(position) > last - kSize) position = ToInt(last - kSize);
        return position;
    };
    cursor_ = {stay(cursor.X, border_.left, border_.right), stay(cursor.Y, border_.top, border_.bottom),
               cursor_.H};
}

void WorldComponent::SetCursor(int x, int y) {
    SetCursor(Point(x, y));
    // Centres on the point asked for, even if the border held the cursor back. For x 500 and a
    // game width of 320 the corner goes to 340.
    Camera.SetPosition(PointF(static_cast<float>(x - Camera.GetGameWidth() / 2),
                              static_cast<float>(y - Camera.GetGameHeight() / 2)));
}

void WorldComponent::ResetCursor() {
    const PointF& corner = Camera.Position();
    // The reverse of the centring above: corner 340 and width 320 give 500, which the border may
    // still limit.
    SetCursor(Point(ToInt(corner.X + static_cast<float>(Camera.GetGameWidth() / 2)),
                    ToInt(corner.Y + static_cast<float>(Camera.GetGameHeight() / 2))));
}

// --- Positions ------------------------------------------------------------------------------------------

void WorldComponent::PositionChanged() {
    Camera.Viewport = Rect(RectF(Position().X, Position().Y, Size().Width, Size().Height));
}

void WorldComponent::SizeChanged() {
    // Kept for comparison, because PositionChanged overwrites the viewport.
    const Rect before = Camera.Viewport;
    PositionChanged();
    // The picture that a covered form keeps holds only what was seen of the world.
    if (Camera.Viewport != before) Refresh();
}

PointF WorldComponent::GetScreenPosition(float x, float y) const {
    const float zoom = Camera.Ratio();
    // With zoom 2 and the corner at 100, a world x of 130 lands at 60; GetWorldPosition turns 60
    // back into 130.
    return {zoom * (x - Camera.Position().X), zoom * (y - Camera.Position().Y)};
}

RectF WorldComponent::GetScreenPosition(const RectF& rc) const {
    // Goes through the virtual conversion of points, so a derived world that overrides it changes
    // rectangles as well.
    const PointF a = GetScreenPosition(rc.Left(), rc.Top()), b = GetScreenPosition(rc.Right(), rc.Bottom());
    return {a.X, a.Y, b.X - a.X, b.Y - a.Y};
}

PointF WorldComponent::GetWorldPosition(float x, float y) const {
    const float zoom = Camera.Ratio();
    // Divides by the zoom, which therefore must not be 0.
    return {x / zoom + Camera.Position().X, y / zoom + Camera.Position().Y};
}

Point WorldComponent::PointToScreen(const PointF& pts) const {
    const PointF& corner = Camera.Position();
    // Height counts upwards on both sides: Y 50 with H 10, seen from a corner at Y 20 and H 0,
    // gives 20.
    return {ToInt(pts.X - corner.X), ToInt((pts.Y - pts.H) - (corner.Y - corner.H))};
}

Rect WorldComponent::RectToScreen(const RectF& rc) const {
    // Both corners are converted and then subtracted, so rectangles that share an edge in the
    // world share it on the screen, without a gap from rounding.
    const Point a = PointToScreen({rc.Left(), rc.Top()}), b = PointToScreen({rc.Right(), rc.Bottom()});
    return {a.X, a.Y, b.X - a.X, b.Y - a.Y};
}

}  // namespace tarvex::framework
