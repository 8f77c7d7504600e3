/*
 * Lets a world object find its way over a map, use buildings and doors there, and be saved and
 * loaded with all of this. Each update first drops a queue whose target is gone and afterwards
 * sees to hooks, following and doors. Ways come from the map's route search as points to walk to,
 * while the goal is read from the chain of tasks. The record names buildings by cell and doors by
 * id, so loading takes two steps: plain values are read at once, and links are looked up at the
 * end. Reading must keep exactly to the order of writing.
 */
#include "framework/route/MapObject.h"

#include "base/io/StreamUtil.h"
#include "framework/core/Debug.h"
#include "framework/map/Reading.h"
#include "framework/world/WorldComponent.h"

#include <algorithm>

namespace tarvex::framework {

// The factory gets the object while it is still being built, so it must not rely on a derived
// class yet. Without a factory task_ stays null, which is why it is tested before each use.
MapObject::MapObject(TfMap* map, TaskFactory tasks, int flag)
    : WorldObject(flag), Map(map), task_(tasks ? tasks(*this) : nullptr) {}

MapObject::~MapObject() = default;

Text MapObject::ToString() const {
    const Task* task = task_ ? task_->First().Get() : nullptr;
    return Concat(WorldObject::ToString(), u" task=", task ? task->ToString() : Text(u"null"));
}

void MapObject::OnLoading(const Ref<WorldMap>& map) {
    // A map of another kind makes the cast throw instead of leaving a wrong pointer behind.
    Map = &dynamic_cast<TfMap&>(*map);
}

// --- Its steps -----------------------------------------------------------------------------------

bool MapObject::Move(float x, float y, float rapid) {
    // The direction must be found before the base class moves the object, since it is the way from
    // the old Position to the new one. At -1 there is none, and the object keeps facing as before.
    const int dir = GetDirect(x - Position.X, y - Position.Y);
    if (dir != -1) dir_ = dir;
    return WorldObject::Move(x, y, rapid);
}

void MapObject::PreUpdate() {
    const QueueInfo queue = GetQueue();
    // Goes on only if there is a queue and its target has been disposed of. The tasks go with the
    // queue, since they may still lead to that target.
    if (!queue || !queue.Target->IsDisposed) return;
    ClearQueue();
    if (task_) task_->Clear();
}

void MapObject::PostUpdate() {
    CheckPassageHooks();
    Follow();
    RecordPosition();
    UpdateDoors();
}

// --- Where it is ---------------------------------------------------------------------------------

TfBuilding* MapObject::GetBuilding() const {
    const TfMapChip* chip = GetMapchip();
    return chip ? chip->GetBuilding() : nullptr;
}

int MapObject::GetFloorHeight() const {
    const int floor = Map->GetFloorHeight(Position.X, Position.Y);
    // The usage height counts only after arrival: with a floor of 10 and a usage height of 6 the
    // result is 16, but still 10 on the way there.
    return targetBuild_ && targetNodeArrived_
               ? floor + targetBuild_->GetUsageHeight(targetNodeGroup_, targetNodeId_)
               : floor;
}

PointF MapObject::GetScreenPosition() const {
    const framework::Camera& camera = port::Checked(World).Camera;
    const float zoom = camera.Ratio();
    const PointF feet = GetFukidashiPosition();
    const PointF& corner = camera.Position();
    // Height goes up the screen and is taken from y. With a zoom of 2, feet at (100, 80), a height
    // of 10 and the corner at (40, 20), the result is (120, 100).
    return {zoom * (feet.X - corner.X), zoom * (feet.Y - feet.H - corner.Y)};
}

PointF MapObject::GetFukidashiPosition() const {
    return {Position.X, Position.Y, Position.H + static_cast<float>(GetFloorHeight())};
}

// --- Ways ----------------------------------------------------------------------------------------

std::vector<Point> MapObject::GetRoute(int x, int y) {
    const Location from = GetLocation();
    const Location to = Map->GetCellLocation(static_cast<float>(x), static_cast<float>(y), false);
    // Also switches the route log on when this very object is being debugged, and only until the
    // function returns.
    const Temporarily log(Debug::Route, Debug::Route || Debug::DebugObject == this);
    // Nodes are followed from the goal back to the start, so the list begins with the exact point
    // asked for and is reversed at the end. If the search gives no node, that point is the whole
    // route.
    std::vector<Point> route{{x, y}};
    for (const RouteNode* node = Map->Route->Update(this, from.Xi, from.Yi, to.Xi, to.Yi, dir_); node;
         node = node->From)
        route.push_back(Map->GetCellCenter(node->Xi, node->Yi));
    std::ranges::reverse(route);
    return route;
}

std::vector<Point> MapObject::GetRoute(const TfMapChip& target) {
    const Point center = Map->GetCellCenter(target.GetLocation());
    return GetRoute(center.X, center.Y);
}

float MapObject::GetRouteDistance(std::span<const Point> route) const noexcept {
    // Counts from where the object stands now: from (0, 0) over (30, 40) to (30, 100) it is 50 +
    // 60 = 110. An empty route has the length 0.
    float distance = 0;
    PointF last = Position;
    for (const Point& point : route) {
        const PointF next(point);
        distance += (next - last).Length();
        last = next;
    }
    return distance;
}

namespace {

/// The last place that a chain of tasks leads to, or else the one given.
PointF TargetOf(const Task* task, PointF target) {
    // Later tasks overwrite earlier ones: a move to (10, 20) followed by a route to (50, 60) gives
    // (50, 60). Moves keep their place as floats in F, routes as whole numbers in I.
    for (; task; task = task->Next.Get()) {
        switch (task->Id) {
            case MapTaskController::ID_MOVE:
                target = {port::At(task->F, 0), port::At(task->F, 1)};
                break;
            case MapTaskController::ID_ROUTE:
            case MapTaskController::ID_ROUTE_GRID:
                target = {static_cast<float>(port::At(task->I, 0)), static_cast<float>(port::At(task->I, 1))};
                break;
            default:
                break;
        }
        // Children start from the target found so far, so one that leads nowhere leaves it
        // unchanged.
        for (const Ref<Task>& child : task->Childs)
            target = TargetOf(child.Get(), target);
    }
    return target;
}

}  // namespace

PointF MapObject::GetTargetPoint() const {
    // Without tasks that lead anywhere, the object's own Position is the answer.
    return TargetOf(task_ ? task_->First().Get() : nullptr, Position);
}

// --- Its record ----------------------------------------------------------------------------------

void MapObject::SerializeLocal(OutputStream& stream) const {
    WorldObject::SerializeLocal(stream);
    StreamUtil::WriteVersion(stream, 1);
    // The cell follows only if this flag is true, so the reader has to test it before it reads on.
    StreamUtil::WriteBoolean(stream, static_cast<bool>(targetBuild_));
    if (targetBuild_) {
        StreamUtil::WriteInt(stream, targetBuild_->xi_);
        StreamUtil::WriteInt(stream, targetBuild_->yi_);
    }
    StreamUtil::WriteInt(stream, dir_);
    StreamUtil::WriteInt(stream, targetNodeGroup_);
    StreamUtil::WriteInt(stream, targetNodeId_);
    StreamUtil::WriteBoolean(stream, targetNodeArrived_);
    StreamUtil::WriteLong(stream, targetQueueTime_);
    StreamUtil::WriteInt(stream, targetQueueIndex_);
    StreamUtil::WriteInt(stream, targetOuterQueueLocation_);
    StreamUtil::WriteInt(stream, targetOuterQueueIndex_);
    StreamUtil::WriteBoolean(stream, targetQueueArrived_);
    StreamUtil::WriteInt(stream, routeGroup_.ToInt());
    // The number comes first, so that the reader knows where the list ends.
    StreamUtil::WriteInt(stream, static_cast<int>(insideDoors_.size()));
    for (const Ref<Door>& door : insideDoors_)
        StreamUtil::WriteLong(stream, door->id_);
    StreamUtil::WriteInt(stream, static_cast<int>(moveDoors_.size()));
    for (const OpenDoor& open : moveDoors_) {
        StreamUtil::WriteLong(stream, open.door_->id_);
        StreamUtil::WriteInt(stream, open.frame_);
    }
    // Nothing in the record tells whether tasks follow. On loading, the object must therefore have
    // a task_ exactly if it had one when it was saved.
    if (task_) task_->Serialize(stream);
}

void MapObject::DeserializeLocal(InputStream& stream) {
    WorldObject::DeserializeLocal(stream);
    const auto version = StreamUtil::ReadVersion(stream);
    targetBuild_ = nullptr;
    Location building = Location::Null;
    if (StreamUtil::ReadBoolean(stream)) {
        const int xi = StreamUtil::ReadInt(stream);
        building = {xi, StreamUtil::ReadInt(stream)};
    }
    dir_ = StreamUtil::ReadInt(stream);
    targetNodeGroup_ = StreamUtil::ReadInt(stream);
    targetNodeId_ = StreamUtil::ReadInt(stream);
    targetNodeArrived_ = StreamUtil::ReadBoolean(stream);
    targetQueueTime_ = StreamUtil::ReadLong(stream);
    // Queues are laid out as far as somebody stands in them.
    constexpr int kMostPlaces = 0xFFFF;
    for (int* place : {&targetQueueIndex_, &targetOuterQueueLocation_, &targetOuterQueueIndex_})
        *place = Within(StreamUtil::ReadInt(stream), -1, kMostPlaces);
    targetQueueArrived_ = StreamUtil::ReadBoolean(stream);
    routeGroup_ = RouteGroup::FromInt(StreamUtil::ReadInt(stream));
    struct SavedDoor {
        std::int64_t id;
        int frame;
    };
    // Only ids are kept for now, as the doors themselves are looked up in the final step.
    std::vector<SavedDoor> inside, open;
    if (stream.Version() >= 1) {
        for (int count = ReadLength(stream); count > 0; --count)
            inside.push_back({StreamUtil::ReadLong(stream), 0});
        for (int count = ReadLength(stream); count > 0; --count) {
            const std::int64_t id = StreamUtil::ReadLong(stream);
            open.push_back({id, StreamUtil::ReadInt(stream)});
        }
    }
    if (task_) task_->Deserialize(stream);

    // The map may still be without its buildings.
    StreamUtil::AddFinalDeserialize([weak = weak_from_this(), building, inside, open] {
        const auto self = std::static_pointer_cast<MapObject>(weak.lock());
        if (!self) return;
        const TfMap& map = *self->Map;
        // The building stays null if none was saved or if its cell no longer has one.
        if (building) {
            const TfMapChip* chip = map.GetChipFromLocation(building);
            if (chip && chip->GetBuilding()) self->targetBuild_ = Self(chip->GetBuilding());
        }
        // The lists are emptied first, so that no door is entered twice. Doors that the map no
        // longer knows are left out, and an open one gets back the frame it had reached.
        self->insideDoors_.clear();
        for (const SavedDoor& saved : inside) {
            if (const Ref<Door> door = map.GetDoor(saved.id)) self->insideDoors_.push_back(door);
        }
        self->moveDoors_.clear();
        for (const SavedDoor& saved : open) {
            if (const Ref<Door> door = map.GetDoor(saved.id)) self->moveDoors_.push_back({door, saved.frame});
        }
    });
}

}  // namespace tarvex::framework
