#pragma once

#include "base/port/Core.h"
#include "base/types/Rect.h"
#include "framework/map/RouteGroup.h"
#include "framework/map/TfMap.h"
#include "framework/route/MapTaskController.h"
#include "framework/route/RenderPartition.h"
#include "framework/route/RouteMap.h"
#include "framework/world/WorldObject.h"

#include <memory>
#include <optional>
#include <span>
#include <vector>

namespace tarvex::framework {

/// Somebody who walks on a tile map, uses buildings and waits in their queues.
class MapObject : public WorldObject {
  public:
    /// Makes the task list; `Tasks<PersonTasks>` for a class of the game's own.
    using TaskFactory = std::unique_ptr<MapTaskController> (*)(MapObject& owner);
    template <std::derived_from<MapTaskController> T = MapTaskController>
    static std::unique_ptr<MapTaskController> Tasks(MapObject& owner) {
        return std::make_unique<T>(owner, [&owner](TaskController& controller, Task& task, bool& finish) {
            return owner.DoTask(controller, task, finish);
        });
    }

    /// Without tasks it only stands there. A saved object is made without a map, which it then gets.
    explicit MapObject(TfMap* map, TaskFactory tasks = &Tasks<>, int flag = Flags::All);
    ~MapObject() override;
    Text ToString() const override;
    const TaskController* GetTasks() const override { return task_.get(); }

    TfMap* Map;
    int dir_ = 0;
    RouteGroup routeGroup_{0};  // where it may walk
    std::unique_ptr<MapTaskController> task_;

    static inline float DEFAULT_MOVE_SPEED = 2.23f;  // of all, in pixels a frame
    float GetMoveSpeed() const override { return DEFAULT_MOVE_SPEED; }
    int GetDirect(float vx, float vy) const override { return Map->GetDirect(vx, vy); }
    /// Looks where it goes.
    bool Move(float x, float y, float rapid = kOwnSpeed) override;

    // --- Where it is -----------------------------------------------------------------------------

    Location GetLocation() const { return Map->GetCellLocation(Position); }
    /// Null outside the map.
    TfMapChip* GetMapchip() const { return Map->GetChipFromLocation(GetLocation()); }
    TfBuilding* GetBuilding() const;
    /// With that of the node that it uses.
    int GetFloorHeight() const;
    float GetDepth() const override { return Map->GetDepthPosition(Position); }
    PointF GetScreenPosition() const override;
    PointF GetFukidashiPosition() const override;

    // --- Ways ------------------------------------------------------------------------------------

    /// The points from its place to (x, y), which is the only one when there is no way.
    std::vector<Point> GetRoute(int x, int y);
    std::vector<Point> GetRoute(const TfMapChip& target);
    /// In pixels.
    float GetRouteDistance(std::span<const Point> route) const noexcept;
    float GetRouteDistance(int x, int y) { return GetRouteDistance(GetRoute(x, y)); }
    /// Where its tasks lead.
    PointF GetTargetPoint() const;
    template <class List>
    std::vector<RouteMap::RouteBuilding> GetNearBuildings(const List& buildings, int seekMax) const {
        const Location at = GetLocation();
        return Map->Route->GetNearBuildings(this, at.Xi, at.Yi, buildings, seekMax);
    }
    template <class List>
    std::vector<RouteMap::RouteBuilding> GetPassableBuildings(const List& buildings, int seekMax) const {
        const Location at = GetLocation();
        return Map->Route->GetPassableBuildings(this, at.Xi, at.Yi, buildings, seekMax);
    }

    // --- The building that it uses or waits for --------------------------------------------------

    Ref<TfBuilding> targetBuild_;
    int targetNodeGroup_ = 0;
    int targetNodeId_ = 0;
    bool targetNodeArrived_ = false;
    std::int64_t targetQueueTime_ = -1;  // when that began, in milliseconds
    int targetQueueIndex_ = -1;          // its place in the queue; -1: it doesn't wait
    int targetOuterQueueLocation_ = -1;  // the place around the building where it waits; -1: in the line
    int targetOuterQueueIndex_ = 0;      // its place in the queue there
    bool targetQueueArrived_ = false;

    struct QueueInfo {
        TfBuilding* Target = nullptr;
        int GroupId = 0;

        explicit operator bool() const noexcept { return Target != nullptr; }
    };
    /// The building that it uses or waits for, or will.
    QueueInfo GetQueue() const;
    /// Only if it is that one, in one of the groups; none means all.
    QueueInfo GetQueue(const TfBuilding& target, std::span<const int> nodeGroups) const;
    /// The present one and the next.
    std::vector<QueueInfo> GetQueues() const;

    /// Goes to a usage node, any free one for -1, or to the end of the queue. `forceHead`: those who wait
    /// don't count. `queueTask`: that runs now, else a new one is made.
    void StartQueue(TfBuilding& building, int nodeGroup, int nodeId, bool forceHead) {
        StartQueue(building, nodeGroup, nullptr, nodeId, forceHead);
    }
    void StartQueue(TfBuilding& building, int nodeGroup, Task* queueTask, int nodeId, bool forceHead);
    virtual void ClearQueue();
    /// It is there at once. False when no node is free.
    bool SetStay(TfBuilding& building, int nodeGroup);
    void SetStay(TfBuilding& building, int nodeGroup, int nodeId);
    /// Where it has to stand for that, and where to look there, which may be -1.
    TfBuilding::Place GetQueuePlace() const;
    /// How many places it takes.
    virtual int GetRequiredSeats(const TfBuilding& /*build*/, int /*nodeGroup*/) const { return 1; }

    // --- Hooks, doors and followers --------------------------------------------------------------

    /// OnPassageHook is called `delay` frames after it has come to one of the chips.
    void AddPassageHook(std::span<TfMapChip* const> chips, int delay, std::vector<int> args);
    void ClearPassageHooks() noexcept { passageHooks_.clear(); }

    /// Follows another one, so many of its steps behind; null ends it.
    void SetTrace(const Ref<MapObject>& trace, int offset);
    /// Who follows it.
    std::vector<Ref<MapObject>> GetTracers() const;
    Ref<MapObject> GetTracer() const;
    int GetTracersNum() const { return static_cast<int>(GetTracers().size()); }

    /// Whether its tasks lead it through a door.
    bool CheckMoveDoor(const Door& door) const;
    /// Opens the doors around it that its new tasks lead through.
    void OpenDoors();

    // --- Drawing ---------------------------------------------------------------------------------

    /// Cuts a sprite, whose rectangle counts from its feet, into pieces that lie before and behind the walls.
    RenderPartitions GetRenderPartition(const RectF& rc) const;
    RenderPartitions GetRenderPartition(int radius) const;
    RenderPartitions GetRenderPartition(const Seb& seb, int frame) const;

    void OnLoading(const Ref<WorldMap>& map) override;

  protected:
    /// Is asked first for each task. False: the task is none of the game's own.
    virtual bool DoTask(TaskController& /*controller*/, Task& /*task*/, bool& finish) {
        finish = true;
        return false;
    }
    virtual void OnPassageHook(const std::vector<int>& /*args*/) {}

    void PreUpdate() override;
    void PostUpdate() override;
    void SerializeLocal(OutputStream& stream) const override;
    void DeserializeLocal(InputStream& stream) override;

  private:
    struct PassageHook {
        std::vector<Location> cells_;
        int delay_;
        std::vector<int> args_;
        bool run_ = false;
    };
    struct OpenDoor {
        Ref<Door> door_;
        int frame_;  // how long it has been in the door's area
    };

    QueueInfo GetNextQueue() const;
    bool HasToWait(const TfBuilding& building, int nodeGroup, bool forceHead) const;
    void JoinQueue(TfBuilding& building, int nodeGroup);

    void CheckPassageHooks();
    void Follow();
    void RecordPosition();
    void UpdateDoors();
    static bool CheckMoveDoor(const Door& door, PointF& pos, const Task* task);

    std::vector<PassageHook> passageHooks_;
    std::vector<Ref<Door>> insideDoors_;  // whose circles it is in
    std::vector<OpenDoor> moveDoors_;     // those that it walks through
    Weak<MapObject> trace_;
    int traceOffset_ = 5;
    std::optional<std::vector<PointF>> positionRecord_;  // the newest first, once somebody follows it
    PointF lastRecorded_;
};

}  // namespace tarvex::framework
