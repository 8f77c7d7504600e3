#pragma once

#include "base/port/Core.h"
#include "base/types/Location.h"
#include "framework/world/WorldTaskController.h"

#include <optional>
#include <span>
#include <vector>

namespace tarvex::framework {

class MapObject;
class PartGrid;
class TfBuilding;
class TfMap;

/// The tasks of somebody on a map: beside those of all world objects it walks routes, goes to buildings and
/// waits for them, turns, and follows others. Their numbers are saved with the object.
class MapTaskController : public WorldTaskController {
  public:
    static constexpr Id ID_ROUTE{20000, u"ID_ROUTE", u"tarvex.framework.MapTaskController"};
    static constexpr Id ID_QUEUE{20001, u"ID_QUEUE", u"tarvex.framework.MapTaskController"};
    static constexpr Id ID_DIR{20002, u"ID_DIR", u"tarvex.framework.MapTaskController"};
    static constexpr Id ID_ROUTE_GRID{20003, u"ID_ROUTE_GRID", u"tarvex.framework.MapTaskController"};
    static constexpr Id ID_ROUTE_GROUP{20004, u"ID_ROUTE_GROUP", u"tarvex.framework.MapTaskController"};
    static constexpr Id ID_TRACE{20005, u"ID_TRACE", u"tarvex.framework.MapTaskController"};

    MapTaskController(MapObject& object, DoTaskDelegate method);

    /// Walks to a point; unless `strict` anywhere in its cell will do.
    Ref<Task> AddRoute(int x, int y, bool strict);
    Ref<Task> AddRoute(const Point& pos, bool strict) { return AddRoute(pos.X, pos.Y, strict); }
    /// To a building. Throws for one that is null or gone, as AddQueue does.
    Ref<Task> AddRoute(const TfBuilding* target);
    /// Uses a node of a building, any for -1, and waits until it is free.
    Ref<Task> AddQueue(const TfBuilding* building, int group, int nodeId);
    Ref<Task> AddDir(int dir);
    /// From now on it may walk where these groups may.
    Ref<Task> AddRouteGroup(std::span<const int> groups);
    /// Follows another one; null ends it.
    Ref<Task> AddTrace(const MapObject* obj);

    /// The building and group of the first queue task.
    struct QueueTarget {
        TfBuilding* Building = nullptr;
        int Group = -1;

        explicit operator bool() const noexcept { return Building != nullptr; }
    };
    QueueTarget SearchQueue() const;
    /// Whether there is one for the building; group -1: any.
    bool SearchQueue(const TfBuilding& building, int group) const;

    /// The passage hooks go as well.
    void Clear() override;

    /// Before a task goes on, the object walks to a point and then looks in a direction, if that isn't -1.
    /// Takes the place of what the task had before it.
    static void WalkFirst(Task& task, const Point& to, int dir);

  protected:
    bool IsSound(const Task& task) const override;

  private:
    /// A part of a route in one direction, which is planned when the object gets there.
    struct Stretch {
        std::vector<Location> cells;
        Point end;
    };
    /// Saved as the numbers of a task.
    struct RouteGrid {
        Point goal;  // of the whole route
        int index = 0, length = 0;
        std::vector<Location> ends;  // the parts of the last cell through which it may leave
        std::vector<Location> cells;
        bool strict = false;

        bool IsLast() const noexcept { return index == length - 1; }
        /// In one row or column
        bool IsStraight() const noexcept {
            return cells.front().Xi == cells.back().Xi || cells.front().Yi == cells.back().Yi;
        }
        /// None when the numbers make no stretch.
        static std::optional<RouteGrid> Read(const Task& task);
    };

    bool DoMapTask(TaskController& controller, Task& task, bool& finish);
    Ref<Task> AddRouteGrid(const RouteGrid& part);

    void RunRoute(Task& task);
    std::vector<Stretch> CutRoute(std::span<const Point> route) const;
    std::vector<Location> GetEnds(const Stretch& stretch, bool last) const;

    void RunRouteGrid(Task& task);
    std::vector<PointF> PlanStraight(const RouteGrid& part) const;
    std::vector<PointF> PlanCorner(const RouteGrid& part) const;
    std::vector<PointF> PlanParts(const RouteGrid& part) const;
    /// The parts of cells to go through, counted from the corner of the stretch.
    std::vector<Location> FindParts(const RouteGrid& part, PartGrid& grid) const;

    void RunQueue(Task& task, bool& finish);

    MapObject& object_;
    DoTaskDelegate ownTask_;
};

}  // namespace tarvex::framework
