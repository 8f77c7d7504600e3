/*
 * Moves an object through the queue of a building, from a place around it into the line and on to
 * a usage node, until it has walked there. RunQueue starts the queue at frame 0. In later calls it
 * closes gaps ahead, lets an object that has arrived trade places with rivals who are still
 * farther away, and then lets the first one in. For the object itself the helpers change just its
 * target fields; RunQueue compares its place before and after them and starts a walk if it is a
 * new one.
 */
#include "framework/route/MapObject.h"
#include "framework/world/WorldComponent.h"

#include <algorithm>
#include <utility>

namespace tarvex::framework {
namespace {

/// The others who want the same.
std::vector<Ref<MapObject>> GetRivals(const MapObject& object) {
    std::vector<Ref<MapObject>> rivals;
    for (const Ref<MapObject>& other : port::Checked(object.World).GetObjects<MapObject>()) {
        if (other != &object && other->targetBuild_ == object.targetBuild_ &&
            other->targetNodeGroup_ == object.targetNodeGroup_)
            rivals.push_back(other);
    }
    return rivals;
}

float Distance2(const MapObject& object, const Point& place) {
    return (PointF(place) - object.Position).Length2();
}

/// Toward the place where the object stands, which goes on itself. False for somebody without tasks.
bool SendBack(const MapObject& object, const MapObject& other) {
    const Ref<Task> task = other.task_ ? other.task_->First() : nullptr;
    if (!task) return false;
    // The other's own RunQueue compares places within one call and wouldn't notice a change made
    // from here, so its walk has to be started here.
    MapTaskController::WalkFirst(*task, Point(object.Position), object.dir_);
    return true;
}

void LeaveQueue(MapObject& object) {
    object.targetQueueIndex_ = object.targetOuterQueueIndex_ = object.targetOuterQueueLocation_ = -1;
}

// Empty places are passed one by one up to the first taken one: from 3, with 2 and 1 empty and 0
// taken, the object gets 1. An index never falls below 0 here, and -1 is left alone.
void MoveUp(MapObject& object) {
    const TfBuilding& building = *object.targetBuild_;
    const int group = object.targetNodeGroup_;
    int &outer = object.targetOuterQueueIndex_, &index = object.targetQueueIndex_;
    while (outer >= 1 && !building.GetOuterQueueObject(group, object.targetOuterQueueLocation_, outer - 1))
        --outer;
    while (index >= 1 && !building.GetQueueObject(group, index - 1))
        --index;
}

/// Changes places with somebody who still has a much longer way to a usage node.
void TakeOverNode(MapObject& object) {
    const TfBuilding& building = *object.targetBuild_;
    const int group = object.targetNodeGroup_, capacity = building.GetUsageCapacity(group);
    const int arrived = building.GetStayNum(group, true, true);
    // With nobody there yet, even an object that needs more seats than the capacity may go on.
    if (arrived != 0 && arrived + object.GetRequiredSeats(building, group) > capacity) return;
    if (building.GetStayNum(group, false, true) < capacity) return;  // there is a free one

    const std::vector<Ref<MapObject>> rivals = GetRivals(object);
    // Somebody ahead in the queue who already stands in place goes first.
    const bool isNext = std::ranges::none_of(rivals, [&](const Ref<MapObject>& other) {
        return other->targetQueueIndex_ != -1 && other->targetQueueIndex_ < object.targetQueueIndex_ &&
               other->targetQueueArrived_;
    });
    if (!isNext) return;
    for (const Ref<MapObject>& other : rivals) {
        // Only somebody with a node not reached yet can give it up.
        if (other->targetQueueIndex_ != -1 || other->targetNodeArrived_) continue;
        const Point place = other->GetQueuePlace().Pos;
        // These are squared distances, so 1.1 means about 5 percent: with 400 for the object, the
        // other needs more than 540. The route distances are worked out only for those who pass
        // this.
        if (Distance2(*other, place) <= 1.1f * Distance2(object, place) + 100) continue;
        if (other->GetRouteDistance(place.X, place.Y) <=
            1.1f * object.GetRouteDistance(place.X, place.Y) + 10)
            continue;
        // This comes before the exchange, so nothing has changed hands if the other has no task.
        if (!SendBack(object, *other)) continue;
        object.targetNodeId_ = std::exchange(other->targetNodeId_, -1);
        // The other has to get the object's places before LeaveQueue wipes them.
        other->targetQueueIndex_ = object.targetQueueIndex_;
        other->targetOuterQueueIndex_ = object.targetOuterQueueIndex_;
        other->targetOuterQueueLocation_ = object.targetOuterQueueLocation_;
        LeaveQueue(object);
        return;
    }
}

/// Changes places with the first one in the line who still has a longer way to its own.
void OvertakeInLine(MapObject& object) {
    // Each find lowers the limit for the next, so the rival nearest the front remains: for an
    // object at 4 with slower rivals at 2 and 1, it is the one at 1.
    Ref<MapObject> slowest;
    for (const Ref<MapObject>& other : GetRivals(object)) {
        const int place = other->targetOuterQueueIndex_;
        if (place == -1 || other->targetOuterQueueLocation_ != object.targetOuterQueueLocation_ ||
            place >= (slowest ? slowest : Self(&object))->targetOuterQueueIndex_ ||
            other->targetQueueArrived_)
            continue;
        const Point pos = other->GetQueuePlace().Pos;
        if (Distance2(*other, pos) > 1.1f * Distance2(object, pos)) slowest = other;
    }
    if (!slowest || !SendBack(object, *slowest)) return;
    // Both have the same outer location, so it needs no swap.
    std::swap(object.targetQueueIndex_, slowest->targetQueueIndex_);
    std::swap(object.targetOuterQueueIndex_, slowest->targetOuterQueueIndex_);
}

/// The first of a line goes to a usage node, or from a place around the building into the line.
void GoIn(MapObject& object) {
    const TfBuilding& building = *object.targetBuild_;
    const int group = object.targetNodeGroup_;
    const ChipStructure* structure = port::Checked(building.Core()).Structure();
    const bool shared = structure && structure->UsageCapacity != -1;  // by all groups
    const int taken = building.GetStayNum(shared ? -1 : group, false, true);
    const int free = building.GetUsageCapacity(group) - taken;
    const int nodes = building.GetQueueNodeNum(group);
    const bool inLine = object.targetOuterQueueLocation_ == -1;
    // In the line, an empty node group takes even somebody who needs more seats than there are.
    // Around a building without a line, the queue index has to be below the free count: with 2
    // free, indexes 0 and 1 go in.
    if (inLine ? taken == 0 || free >= object.GetRequiredSeats(building, group)
               : nodes < 1 && object.targetQueueIndex_ < free) {
        object.targetNodeId_ = building.PickFreeNode(group);
        LeaveQueue(object);
    } else if (!inLine && object.targetQueueIndex_ < nodes) {
        // The queue index becomes the place in the line: with 4 queue nodes, somebody at index 2
        // enters at place 2, and MoveUp goes on from there.
        object.targetOuterQueueLocation_ = -1;
        object.targetOuterQueueIndex_ = object.targetQueueIndex_;
    }
}

}  // namespace

void MapTaskController::RunQueue(Task& task, bool& finish) {
    MapObject& object = object_;
    if (task.Frame == 0) {
        const TfMapChip* chip = object.Map->GetChipFromLocation(task[1], task[2]);
        if (chip && chip->GetBuilding())
            object.StartQueue(*chip->GetBuilding(), task[3], &task, task[4], false);
        else
            finish = true;
        return;
    }
    if (!object.targetBuild_ || object.targetBuild_->IsDisposed) {
        finish = true;
        return;
    }
    // The queue index counts only as set or not, so a change from 7 to 6 in it alone starts no
    // walk.
    const auto place = [&] {
        return std::tuple(object.targetOuterQueueLocation_, object.targetOuterQueueIndex_,
                          object.targetQueueIndex_ == -1);
    };
    const auto before = place();
    if (object.targetQueueIndex_ != -1) {
        MoveUp(object);
        // Without child tasks the walk to the place is over.
        if (task.Childs.empty()) {
            object.targetQueueArrived_ = true;
            TakeOverNode(object);
            if (object.targetQueueIndex_ != -1) OvertakeInLine(object);
        }
        // This doesn't wait for the end of the walk, so the first one can be given a node on the
        // way.
        if (object.targetOuterQueueIndex_ == 0) GoIn(object);
    }
    if (place() != before) {
        const TfBuilding::Place next = object.GetQueuePlace();
        WalkFirst(task, next.Pos, next.Dir);
    } else if (task.Childs.empty() && object.targetQueueIndex_ == -1) {
        object.targetNodeArrived_ = true;
        finish = true;
    }
}

}  // namespace tarvex::framework
