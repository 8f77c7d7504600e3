/*
 * Manages the claim that a map object has on a building, either to a usage node or to a place in
 * the queue. StartQueue drops the old claim, chooses between node and queue, fills the target
 * fields, and then puts a walk to the resulting place before the queue task. SetStay makes the
 * same claim without the walk. The queries read these fields first and then the task list, so
 * targetBuild_ being null is what tells that there is no present claim.
 */
#include "base/port/Log.h"
#include "base/port/time/TimeUtil.h"
#include "framework/route/MapObject.h"

#include <algorithm>

namespace tarvex::framework {

// --- What it waits for ---------------------------------------------------------------------------

MapObject::QueueInfo MapObject::GetQueue() const {
    // A present claim hides the queue task in the list; GetQueues gives both.
    return targetBuild_ ? QueueInfo{targetBuild_.Get(), targetNodeGroup_} : GetNextQueue();
}

MapObject::QueueInfo MapObject::GetNextQueue() const {
    if (!task_ || task_->Empty()) return {};
    const MapTaskController::QueueTarget next = task_->SearchQueue();
    return next ? QueueInfo{next.Building, next.Group} : QueueInfo();
}

MapObject::QueueInfo MapObject::GetQueue(const TfBuilding& target, std::span<const int> nodeGroups) const {
    for (const QueueInfo& queue : GetQueues()) {
        // The building is compared by address, so another one of the same model doesn't count. The
        // present claim is looked at before the next.
        if (queue.Target == &target &&
            (nodeGroups.empty() || std::ranges::find(nodeGroups, queue.GroupId) != nodeGroups.end()))
            return queue;
    }
    return {};
}

std::vector<MapObject::QueueInfo> MapObject::GetQueues() const {
    std::vector<QueueInfo> queues;
    if (targetBuild_) queues.push_back({targetBuild_.Get(), targetNodeGroup_});
    // Nothing is filtered here: when the first queue task is the one behind the present claim, the
    // same building and group come twice.
    if (const QueueInfo next = GetNextQueue()) queues.push_back(next);
    return queues;
}

TfBuilding::Place MapObject::GetQueuePlace() const {
    // There must be a target building; the callers set it first.
    TfBuilding& building = *targetBuild_;
    if (targetQueueIndex_ != -1)
        return building.GetOuterQueuePosition(this, Point(Position), targetNodeGroup_,
                                              targetOuterQueueLocation_, targetOuterQueueIndex_);
    TfBuilding::Place place = building.GetUsagePosition(targetNodeGroup_, targetNodeId_);
    // Without a node there is nothing to look at, so only the position is kept. With -1, WalkFirst
    // adds no turn after the walk.
    if (!port::Checked(building.Core()).GetUsageNode(building.frame_, targetNodeGroup_, targetNodeId_))
        place.Dir = -1;
    return place;
}

// --- Joining and leaving -------------------------------------------------------------------------

void MapObject::ClearQueue() {
    targetBuild_ = nullptr;
    targetNodeGroup_ = targetNodeId_ = -1;
    targetQueueIndex_ = targetOuterQueueLocation_ = targetOuterQueueIndex_ = -1;
    targetQueueTime_ = -1;
    targetNodeArrived_ = targetQueueArrived_ = false;
}

void MapObject::StartQueue(TfBuilding& building, int nodeGroup, Task* queueTask, int nodeId, bool forceHead) {
    // This has to come first: the branch that takes a node doesn't touch targetQueueIndex_, and an
    // old value there would make GetQueuePlace send the object to the queue. JoinQueue likewise
    // relies on the outer location being -1.
    ClearQueue();
    try {
        if (HasToWait(building, nodeGroup, forceHead)) {
            JoinQueue(building, nodeGroup);
            targetNodeId_ = 0;
        } else {
            targetNodeId_ = nodeId == -1 ? building.PickFreeNode(nodeGroup) : nodeId;
        }
        targetQueueTime_ = TimeUtil::GetTimeMillis();
        // Building and group must be set before GetQueuePlace is called below, since it reads
        // them.
        targetBuild_ = Self(&building);
        targetNodeGroup_ = nodeGroup;

        Ref<Task> task;
        if (!queueTask) {
            MapTaskController& tasks = port::Checked(task_.get());
            tasks.BeginInsert();
            // The task keeps the node that was asked for, so -1 stays -1 even though targetNodeId_
            // already holds the one picked.
            task = tasks.AddQueue(&building, nodeGroup, nodeId);
            task->Frame = 1;  // its first run would start all this again
            queueTask = task.Get();
        }
        const TfBuilding::Place place = GetQueuePlace();
        MapTaskController::WalkFirst(*queueTask, place.Pos, place.Dir);
    } catch (const std::exception&) {
        // The log only tells which building it was; the exception goes on to the caller.
        Log::Info(Concat(u"[ERR] (", building.xi_, u",", building.yi_, u") ",
                         building.Core() ? building.Core()->Name() : Text()));
        throw;
    }
}

bool MapObject::HasToWait(const TfBuilding& building, int nodeGroup, bool forceHead) const {
    const ChipStructure* structure = port::Checked(building.Core()).Structure();
    // With a shared capacity, -1 as the group makes the counts below cover all groups; otherwise
    // the group is counted alone.
    const bool shared = structure && structure->UsageCapacity != -1;  // by all groups
    const int group = shared ? -1 : nodeGroup;
    const int taken =
        forceHead ? building.GetStayNum(group, false, true) : building.GetQueueNum(group, true, false, true);
    // With 4 places, 3 taken and 2 needed, 5 is more than 4 and it waits. When nobody is there it
    // never waits, so one that needs more places than there are can still get in.
    return taken != 0 && taken + GetRequiredSeats(building, nodeGroup) > building.GetUsageCapacity(nodeGroup);
}

void MapObject::JoinQueue(TfBuilding& building, int nodeGroup) {
    // With a shared capacity nobody may wait for this group yet.
    targetQueueIndex_ = std::max(building.GetLastQueueIndex(nodeGroup), 0);

    const int nodes = building.GetQueueNodeNum(nodeGroup);
    const ChipStructure::QueueData* data = building.GetQueueData(nodeGroup);
    // Only those beyond the queue nodes go outside: with 3 nodes, the indices 0 to 2 stay in the
    // line and 3 is the first to look for an outer place.
    if (nodes != 0 && targetQueueIndex_ >= nodes && data &&
        data->Point == ChipStructure::QueuePoints::Outside) {
        const auto& places = building.OuterQueueLocations();
        // The cells keep the order of the places, so the index found in them is also the index of
        // the outer place.
        std::vector<Location> cells;
        for (const TfBuilding::OuterPlace& place : places)
            cells.push_back(place.Cell);
        const Location at = GetLocation();
        // When no outer place can be reached, it falls through and joins the line instead.
        if (const RouteNode* end = Map->Route->Update(this, at.Xi, at.Yi, cells, -1)) {
            const auto place = std::ranges::find(cells, Location(end->Xi, end->Yi));
            targetOuterQueueLocation_ = static_cast<int>(place - cells.begin());
            targetOuterQueueIndex_ =
                std::max(building.GetLastOuterQueueIndex(nodeGroup, targetOuterQueueLocation_), 0);
            return;
        }
    }
    // In the line both indices are the same, and the outer location stays at -1.
    targetOuterQueueIndex_ = targetQueueIndex_;
    building.RemoveQueuePositions(nodeGroup, targetQueueIndex_);
}

bool MapObject::SetStay(TfBuilding& building, int nodeGroup) {
    // Takes the free node with the lowest number. When there is none, the present claim is left as
    // it was, because only the other SetStay clears it.
    for (int id = 0; id < building.GetUsageNodeNum(nodeGroup); ++id) {
        if (building.GetStayObject(nodeGroup, id, false)) continue;
        SetStay(building, nodeGroup, id);
        return true;
    }
    return false;
}

void MapObject::SetStay(TfBuilding& building, int nodeGroup, int nodeId) {
    ClearQueue();
    targetBuild_ = Self(&building);
    targetNodeGroup_ = nodeGroup;
    targetNodeId_ = nodeId;
    // Both count as arrived at once, since the position is set directly and no walk will do it.
    targetNodeArrived_ = targetQueueArrived_ = true;
    targetQueueTime_ = TimeUtil::GetTimeMillis();
    const TfBuilding::Place place = building.GetUsagePosition(nodeGroup, nodeId);
    Position = PointF(place.Pos);
    dir_ = place.Dir;
}

}  // namespace tarvex::framework
