#pragma once

#include "base/port/Core.h"
#include "base/types/Dir.h"
#include "base/types/RouteQueue.h"
#include "framework/map/RouteGroup.h"
#include "framework/map/TfMap.h"
#include "framework/route/BorderedGrid.h"

#include <any>
#include <array>
#include <functional>
#include <limits>
#include <memory>
#include <optional>
#include <ranges>
#include <span>
#include <vector>

namespace tarvex::framework {

class MapObject;

/// What the last search knows of a cell.
struct RouteNode {
    static constexpr int FLAG_FIX = 1;           // taken from the queue, or reached
    static constexpr int FLAG_QUEUE = 2;         // in the queue
    static constexpr int FLAG_GOAL = 4;          // a goal
    static constexpr int FLAG_GOAL_GROUP = 8;    // of a building that stands on a goal
    static constexpr int FLAG_PRIORITY = 16;     // the same, and its model is InPriority
    static constexpr int FLAG_START_GROUP = 32;  // of the building on the start cell

    int Cost = std::numeric_limits<int>::max();   // from the start
    int Hcost = std::numeric_limits<int>::max();  // with the estimate of the rest
    std::int16_t Xi = 0, Yi = 0;
    std::int16_t Dist = 0;  // in steps
    std::int8_t Flag = 0;
    RouteNode* From = nullptr;

    bool IsFix() const noexcept { return Flag & FLAG_FIX; }
    bool IsQueue() const noexcept { return Flag & FLAG_QUEUE; }
    bool IsGoal() const noexcept { return Flag & FLAG_GOAL; }
    bool IsGoalGroup() const noexcept { return Flag & FLAG_GOAL_GROUP; }
    bool IsPriority() const noexcept { return Flag & FLAG_PRIORITY; }
    bool IsStartGroup() const noexcept { return Flag & FLAG_START_GROUP; }
};

/// Finds ways over a map. What a search leaves in the nodes holds until the next one. Objects, which may be
/// null, say by their route groups where they may go; without one everyone's ways are open. A preferred
/// direction is a Dir for the first step, or -1. Cells off the map have no routes.
class RouteMap {
  public:
    explicit RouteMap(TfMap& map);
    RouteMap(const RouteMap&) = delete;
    RouteMap& operator=(const RouteMap&) = delete;
    ~RouteMap();

    /// Drops the limits and corrections.
    void Reset();
    /// Of floods, in steps.
    int SeekMax = std::numeric_limits<int>::max();
    /// False: nobody may step on the chip. It must not search itself.
    std::function<bool(const TfMapChip& mc)> CheckRouteMethod;

    const RouteNode& Get(int xi, int yi) const { return cells_.At(xi, yi); }
    /// Of the nodes: 0 before the first search.
    int Width() const noexcept { return cells_.Width(); }
    int Height() const noexcept { return cells_.Height(); }

    // --- Corrections of single steps; the local layer comes before the global one ----------------

    enum class CorrectLayer { Global, Local };
    enum class CorrectPass { None = -1, OK = 0, NG = 1 };
    struct Correction {
        CorrectPass Pass = CorrectPass::None;
        int Ratio = 100;  // of the cost, in percent
        friend bool operator==(const Correction&, const Correction&) = default;
    };
    /// Of the steps onto a cell.
    void SetCollectCost(CorrectLayer layer, int xi, int yi, const Correction& correction);
    /// Of the step that leaves a cell.
    void SetCollectCost(CorrectLayer layer, int xi, int yi, int dir, const Correction& correction);
    Correction GetCollectCost(CorrectLayer layer, int xi, int yi, int dir) const;
    void ResetCollectCost(CorrectLayer layer) { ResetCollectCost(layer, map_.WholeMap()); }
    void ResetCollectCost(CorrectLayer layer, const Rect& range);
    /// Only kept: the corrections of both layers always count.
    void SetCollectEnable(CorrectLayer layer, bool enable) noexcept {
        correctEnable_[static_cast<std::size_t>(layer)] = enable;
    }
    bool IsCollectEnable(CorrectLayer layer) const noexcept {
        return correctEnable_[static_cast<std::size_t>(layer)];
    }

    // --- The cheapest way to the nearest of some goals -------------------------------------------

    /// Where it ends, or null; From leads back.
    const RouteNode* Update(const MapObject* obj, int xi, int yi, std::span<const Location> goals,
                            int priorityDir);
    const RouteNode* Update(const MapObject* obj, int xi, int yi, const Rect& goal, int priorityDir);
    const RouteNode* Update(const MapObject* obj, int xi1, int yi1, int xi2, int yi2, int priorityDir) {
        return Update(obj, xi1, yi1, Rect(xi2, yi2, 1, 1), priorityDir);
    }
    const RouteNode* Update(const MapObject* obj, int xi, int yi, const TfBuilding& b, int priorityDir) {
        return Update(obj, xi, yi, b.Footprint(), priorityDir);
    }
    /// The cells from the start to the goal, both included; none without a way. Takes what Update takes.
    template <class... Goal>
    std::vector<Location> GetRoute(const MapObject* obj, int xi, int yi, const Goal&... goal) {
        return CellsTo(Update(obj, xi, yi, goal...));
    }
    /// The chip of a building that is reached first, or null.
    TfMapChip* GetNearMapchip(const MapObject& obj, const TfBuilding& building);
    TfMapChip* GetNearMapchip(const MapObject* obj, int xi, int yi, const TfBuilding& building);

    /// Goes on from cells to their parts, around what stands in them: from a point on the screen, which comes
    /// first, to a cell. None without a way.
    std::vector<PointF> GetObstacleRoute(const MapObject* obj, float x, float y, const Location& goal,
                                         int priorityDir);

    // --- All that can be reached -----------------------------------------------------------------

    /// Whether somebody may step from a cell to one beside it. Throws when it isn't.
    bool CheckPassNeighbor(int xi, int yi, int toXi, int toYi) const;

    /// Asked at each cell that a flood reaches; any answer ends the flood and is its result.
    using PassCheckDelegate =
        std::function<std::any(const MapObject* obj, int xi, int yi, int dist, std::span<const int> args)>;
    /// Floods from a cell ring by ring, as far as SeekMax. Without `initialize` the last flood goes on,
    /// unless there was another search since: with the cell that gave the answer, or else with its next ring.
    /// The check may be null.
    std::any Update(const MapObject* obj, int xi, int yi, RouteGroup routeGroup,
                    const PassCheckDelegate& checkMethod, std::span<const int> args, bool initialize);
    std::any Update(const MapObject* obj, int xi, int yi, const PassCheckDelegate& checkMethod,
                    std::span<const int> args, bool initialize) {
        return Update(obj, xi, yi, GroupOf(obj, RouteGroup::Everyone()), checkMethod, args, initialize);
    }
    void Update(int xi, int yi, RouteGroup routeGroup = RouteGroup::Everyone()) { Flood(xi, yi, routeGroup); }
    /// A check that answers with a PassBuildingResult beside a chip of one of the models. Its arguments are
    /// their ids and one more, the limit of the search.
    std::any CheckPassableBuilding(const MapObject* obj, int xi, int yi, int dist,
                                   std::span<const int> args) const;

    /// True for each cell that is reached within SeekMax steps.
    Grid<bool> GetWay(int xi, int yi);
    /// Into a grid of any size: its cells off the map stay as they are.
    void GetWay(int xi, int yi, Grid<bool>& way);

    struct PassBuildingResult {
        TfBuilding* Building = nullptr;  // null: a chip without one
        int Distance = -1;               // in steps, to the cell beside it; -1: nothing was found

        explicit operator bool() const noexcept { return Distance >= 0; }
    };
    /// The nearest building of one of the models that can be entered; an absent list, or -1, means any.
    PassBuildingResult GetPassableBuilding(const MapObject* obj, int xi, int yi,
                                           std::optional<std::span<const int>> modelIds, int seekMax);
    PassBuildingResult GetPassableBuilding(int xi, int yi, RouteGroup routeGroup,
                                           std::optional<std::span<const int>> modelIds, int seekMax);

    /// How to get to a building or a chip.
    struct RouteBuilding {
        TfBuilding* Building = nullptr;  // null in lists of chips
        TfMapChip* Chip = nullptr;       // that is entered
        TfMapChip* Neighbor = nullptr;   // from there
        int Dir = 0;                     // in that direction
        int Distance = 0;                // in steps; as the crow flies when there is no way
        bool Pass = false;               // there is a way
    };
    /// For each of some buildings, the nearest first and those without a way last. They may be any list of
    /// pointers or Refs. Without an object the routes are those of group 0.
    template <std::ranges::range List>
    std::vector<RouteBuilding> GetNearBuildings(const MapObject* obj, int xi, int yi, const List& buildings,
                                                int seekMax) {
        return NearBuildings(xi, yi, GroupOf(obj), Pointers<TfBuilding>(buildings), seekMax);
    }
    /// Those with a way.
    template <std::ranges::range List>
    std::vector<RouteBuilding> GetPassableBuildings(const MapObject* obj, int xi, int yi,
                                                    const List& buildings, int seekMax) {
        return Passable(GetNearBuildings(obj, xi, yi, buildings, seekMax));
    }
    /// The same for chips.
    template <std::ranges::range List>
    std::vector<RouteBuilding> GetNearMapchips(const MapObject* obj, int xi, int yi, const List& mapchips,
                                               int seekMax) {
        return NearMapchips(xi, yi, GroupOf(obj), Pointers<TfMapChip>(mapchips), seekMax);
    }
    template <std::ranges::range List>
    std::vector<RouteBuilding> GetPassableMapchips(const MapObject* obj, int xi, int yi, const List& mapchips,
                                                   int seekMax) {
        return Passable(GetNearMapchips(obj, xi, yi, mapchips, seekMax));
    }

    // All four for other route groups than the object's
    template <std::ranges::range List>
    std::vector<RouteBuilding> GetNearBuildings(const MapObject* /*obj*/, int xi, int yi,
                                                RouteGroup routeGroup, const List& buildings, int seekMax) {
        return NearBuildings(xi, yi, routeGroup, Pointers<TfBuilding>(buildings), seekMax);
    }
    template <std::ranges::range List>
    std::vector<RouteBuilding> GetPassableBuildings(const MapObject* obj, int xi, int yi,
                                                    RouteGroup routeGroup, const List& buildings,
                                                    int seekMax) {
        return Passable(GetNearBuildings(obj, xi, yi, routeGroup, buildings, seekMax));
    }
    template <std::ranges::range List>
    std::vector<RouteBuilding> GetNearMapchips(const MapObject* /*obj*/, int xi, int yi,
                                               RouteGroup routeGroup, const List& mapchips, int seekMax) {
        return NearMapchips(xi, yi, routeGroup, Pointers<TfMapChip>(mapchips), seekMax);
    }
    template <std::ranges::range List>
    std::vector<RouteBuilding> GetPassableMapchips(const MapObject* obj, int xi, int yi,
                                                   RouteGroup routeGroup, const List& mapchips, int seekMax) {
        return Passable(GetNearMapchips(obj, xi, yi, routeGroup, mapchips, seekMax));
    }

  private:
    /// A node with what its search needs of the chip, read when it first comes to it.
    struct Cell : RouteNode {
        const TfMapChip* chip = nullptr;
        const TfBuilding* building = nullptr;
        int rest = 0;               // steps to the nearest goal
        int turn = 0;               // in the queue
        int dir = -1;               // of the step from the one before; of the start the preferred one
        std::int8_t standing = -1;  // the step in that Dir comes to somebody who stands still
        bool visited = false;
        bool hasModel = false;  // nobody steps onto a chip without one, or off the map
        bool passing = false;
    };

    template <class T, class List>
    static std::vector<T*> Pointers(const List& list) {
        std::vector<T*> pointers;
        for (const auto& item : list)
            pointers.push_back(&*item);
        return pointers;
    }
    static RouteGroup GroupOf(const MapObject* obj, const RouteGroup& nobody = {0}) noexcept;
    static std::vector<RouteBuilding> Passable(std::vector<RouteBuilding> list);
    static std::vector<Location> CellsTo(const RouteNode* node);

    /// Forgets the last search.
    void PrepareNodes();
    Cell& Visit(Cell& cell) { return cell.visited ? cell : Read(cell); }
    Cell& Visit(int xi, int yi) { return Visit(cells_(xi, yi)); }
    Cell& Read(Cell& cell);
    /// The local correction where there is one, else the global one.
    Correction GetCorrection(int xi, int yi, int dir) const noexcept {
        if (!isCorrected_) return {};
        const auto& [global, local] = corrections_[yi][xi][static_cast<std::size_t>(dir)];
        return {local.Pass != CorrectPass::None ? local.Pass : global.Pass,
                local.Ratio != 100 ? local.Ratio : global.Ratio};
    }
    bool CheckPass(const TfMapChip& from, int dir, const TfMapChip& to) const;
    bool CheckRoute(const TfMapChip& to) const { return !CheckRouteMethod || CheckRouteMethod(to); }

    void MarkGoals(std::span<const Location> goals);
    void MarkBuilding(const TfBuilding& building, int flag);
    void MarkStanding();
    int GetStepCost(const Cell& from, int dir, const Cell& to, const RouteGroup& routeGroup) const noexcept;
    void Expand(Cell& cell, const RouteGroup& routeGroup);

    /// For the developer's log.
    void LogRoute(const RouteNode& start, const RouteNode* found) const;
    void LogFlood(const RouteNode& start) const;

    /// Reaches cell after cell until `check` returns true for one.
    using PassCheck = std::function<bool(const RouteNode& node)>;
    void Flood(int xi, int yi, const RouteGroup& routeGroup, const PassCheck& check = {},
               bool initialize = true);
    void BeginFlood(int xi, int yi);
    void Spread(Cell& cell, const RouteGroup& routeGroup);
    PassBuildingResult FindEntrance(int xi, int yi, int dist, std::span<const int> modelIds) const;
    bool CheckStep(const Cell& from, int dir, const Cell& to, const RouteGroup& routeGroup,
                   const TfBuilding* startBuilding) const;

    /// How the last flood gets onto a chip.
    RouteBuilding FindWay(int xi, int yi, TfMapChip& chip) const;
    std::vector<RouteBuilding> NearBuildings(int xi, int yi, RouteGroup routeGroup,
                                             const std::vector<TfBuilding*>& buildings, int seekMax);
    std::vector<RouteBuilding> NearMapchips(int xi, int yi, RouteGroup routeGroup,
                                            const std::vector<TfMapChip*>& mapchips, int seekMax);

    using Corrections = std::array<std::array<Correction, 2>, Dir::END>;

    TfMap& map_;
    BorderedGrid<Cell> cells_;
    std::vector<Cell*> visited_;
    std::vector<Location> goals_;
    RouteQueue routeQueue_;
    struct {
        std::vector<Cell*> reached;  // the start first
        std::size_t next = 0;        // from here on they wait for their turn
        int ring = 0;
        const Cell* last = nullptr;  // that was looked at
    } flood_;
    Grid<Corrections> corrections_;
    bool isCorrected_ = false;  // there may be corrections
    bool isBuildingMarked_ = false;
    std::array<bool, 2> correctEnable_{true, true};
};

}  // namespace tarvex::framework
