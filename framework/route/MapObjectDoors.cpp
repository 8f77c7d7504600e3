// What a map object does at the end of each update: hooks on chips, following others, and doors.

#include "base/types/TarvexMath.h"
#include "framework/route/MapObject.h"
#include "framework/world/WorldComponent.h"

#include <algorithm>

namespace tarvex::framework {

// --- Hooks on chips ------------------------------------------------------------------------------

void MapObject::AddPassageHook(std::span<TfMapChip* const> chips, int delay, std::vector<int> args) {
    // The chips are turned into locations here, so CheckPassageHooks compares places and holds no
    // chip pointers. A null chip isn't accepted.
    PassageHook& hook = passageHooks_.emplace_back();
    for (const TfMapChip* chip : chips)
        hook.cells_.push_back(port::Checked(chip).GetLocation());
    hook.delay_ = delay;
    hook.args_ = std::move(args);
}

void MapObject::CheckPassageHooks() {
    if (passageHooks_.empty()) return;
    const Location at = GetLocation();
    for (std::size_t i = 0; i < passageHooks_.size();) {
        PassageHook& hook = passageHooks_[i];
        // Coming to a chip once is enough: run_ stays set when the object walks on, so the delay
        // also runs out elsewhere.
        hook.run_ = hook.run_ || std::ranges::find(hook.cells_, at) != hook.cells_.end();
        // The delay is only counted down once run_ is set. With 2, the check on arrival makes it
        // 1, the next one 0, and the third calls the hook; with 0 it is called on arrival.
        if (!hook.run_ || hook.delay_-- > 0) {
            ++i;
            continue;
        }
        // Whoever is called may clear the list or add to it.
        const std::vector<int> args = std::move(hook.args_);
        // The hook goes before the call, so `hook` must not be used from here on. The index stays
        // as it is, because the next hook has moved into this place.
        passageHooks_.erase(passageHooks_.begin() + static_cast<std::ptrdiff_t>(i));
        OnPassageHook(args);
    }
}

// --- Following others ----------------------------------------------------------------------------

void MapObject::SetTrace(const Ref<MapObject>& trace, int offset) {
    trace_ = trace;
    traceOffset_ = offset;
    // The leader records its positions only from the first time somebody follows it, so Follow
    // finds nothing to go to until the leader has moved.
    if (trace && !trace->positionRecord_) trace->positionRecord_.emplace();
}

std::vector<Ref<MapObject>> MapObject::GetTracers() const {
    std::vector<Ref<MapObject>> tracers;
    // This looks through all map objects of the world at each call, as a leader keeps no list of
    // those who follow it.
    for (const Ref<MapObject>& object : port::Checked(World).GetObjects<MapObject>()) {
        if (Lock(object->trace_) == this) tracers.push_back(object);
    }
    return tracers;
}

Ref<MapObject> MapObject::GetTracer() const {
    const auto tracers = GetTracers();
    return tracers.empty() ? nullptr : tracers.front();
}

void MapObject::Follow() {
    const Ref<MapObject> leader = Lock(trace_);
    // Its own tasks come first; it follows only while it has none.
    if (!leader || (task_ && !task_->Empty())) return;
    if (!leader->positionRecord_ || leader->positionRecord_->empty()) return;
    const std::vector<PointF>& record = *leader->positionRecord_;
    // With an offset of 5 and up to five records it heads for the oldest one; from six on it heads
    // for record[5], the position five recorded steps back.
    const bool near = traceOffset_ >= static_cast<int>(record.size());
    const PointF target = near ? record.back() : port::At(record, traceOffset_);
    const float part = (target - Position).Length() / 5;
    // A fifth of the distance is the step. While the trail is short, the own speed is the upper
    // limit, so it slows down as it comes close. Later it is the lower limit: at a speed of 2.23,
    // 40 pixels behind gives a step of 8 to catch up, and 5 pixels behind still gives 2.23.
    Move(target.X, target.Y, near ? std::min(part, GetMoveSpeed()) : std::max(part, GetMoveSpeed()));
}

void MapObject::RecordPosition() {
    constexpr std::size_t kMost = 21;
    // A leader that stands still adds nothing, so the offset counts steps and not frames, and
    // followers don't close up on it.
    if (!positionRecord_ || Position == lastRecorded_) return;
    if (positionRecord_->size() >= kMost) positionRecord_->pop_back();
    positionRecord_->insert(positionRecord_->begin(), Position);
    lastRecorded_ = Position;
}

// --- Doors ---------------------------------------------------------------------------------------

void MapObject::UpdateDoors() {
    // Squared lengths are compared with the squared radius, which needs no square root.
    const auto distance2 = [this](const Door& door) { return (door.center_ - Position).Length2(); };
    for (const Ref<Door>& door : Map->Doors()) {
        if (door->IsDispose || distance2(*door) >= door->radius_ * door->radius_) continue;
        // A door is tested against the tasks only when its circle is entered. Tasks that are set
        // later, inside the circle, need OpenDoors.
        if (std::ranges::find(insideDoors_, door) != insideDoors_.end()) continue;
        insideDoors_.push_back(door);
        if (CheckMoveDoor(*door)) moveDoors_.push_back({door, 0});
    }
    // Entering needs a distance below the radius and leaving one above it, so exactly on the
    // circle nothing changes.
    const auto isLeft = [&](const Ref<Door>& door) {
        return door->IsDispose || distance2(*door) > door->radius_ * door->radius_;
    };
    std::erase_if(moveDoors_, [&](const OpenDoor& open) { return isLeft(open.door_); });
    std::erase_if(insideDoors_, isLeft);

    for (std::size_t i = 0; i < moveDoors_.size(); ++i) {
        const Ref<Door> door = moveDoors_[i].door_;
        const auto& area = door->area_;
        // The area has four corners and is tested as two triangles that share the diagonal from
        // corner 0 to corner 2.
        if (!TarvexMath::CheckHitPointTriangle(Position, area[0], area[1], area[2]) &&
            !TarvexMath::CheckHitPointTriangle(Position, area[0], area[2], area[3])) {
            // Stepping out of the area starts the count again, though the door stays in the list
            // until its circle is left.
            moveDoors_[i].frame_ = 0;
            continue;
        }
        // The count is passed before it goes up: three updates in a row inside the area pass 0, 1
        // and 2.
        Map->OnDoorEnter(*this, door->id_, door->build_, door->arg_, door->p1_, door->p2_,
                         moveDoors_[i].frame_++);
    }
}

void MapObject::OpenDoors() {
    for (const Ref<Door>& door : insideDoors_) {
        // Doors already in the list are left out, else one door would be reported twice in each
        // update and its frame count would be lost.
        if (door->IsDispose || std::ranges::find(moveDoors_, door, &OpenDoor::door_) != moveDoors_.end())
            continue;
        if (CheckMoveDoor(*door)) moveDoors_.push_back({door, 0});
    }
}

bool MapObject::CheckMoveDoor(const Door& door) const {
    // A copy, since the search moves it along the planned way while the object stays where it is.
    PointF pos = Position;
    return task_ && CheckMoveDoor(door, pos, task_->First().Get());
}

// Follows the planned moves in order, each task before its children and these before the next
// task. `pos` is shared through the recursion, so each move starts where the last one ended: from
// (0, 0), moves to (10, 0) and (10, 20) test the line to (10, 0) and then the one from there to
// (10, 20). Tasks of other kinds don't change `pos`.
bool MapObject::CheckMoveDoor(const Door& door, PointF& pos, const Task* task) {
    for (; task; task = task->Next.Get()) {
        if (task->Id == MapTaskController::ID_MOVE) {
            const PointF target(port::At(task->F, 0), port::At(task->F, 1));
            if (TarvexMath::CheckHitLine(pos, target, door.p1_, door.p2_)) return true;
            pos = target;
        }
        for (const Ref<Task>& child : task->Childs) {
            if (CheckMoveDoor(door, pos, child.Get())) return true;
        }
    }
    return false;
}

}  // namespace tarvex::framework
