/*
 * Finds the cheapest way from a cell to the nearest of several goals with a best-first search,
 * ordered by the cost so far plus an estimate of the rest. Update clears the nodes, marks the
 * goals, the buildings at both ends and the people standing there, and then takes cells from the
 * queue until one is a goal. Expand prices the steps to the neighbours through GetStepCost and
 * queues those that get cheaper. The marks have to be complete before the first step, since the
 * prices depend on them. The way is read backwards through From.
 */
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "framework/core/Debug.h"
#include "framework/route/MapObject.h"
#include "framework/route/RouteMap.h"
#include "framework/world/WorldComponent.h"

#include <bit>

namespace tarvex::framework {

const RouteNode* RouteMap::Update(const MapObject* obj, int xi, int yi, const Rect& goal, int priorityDir) {
    std::vector<Location> goals;
    ForCells(goal, [&](int x, int y) { goals.emplace_back(x, y); });
    return Update(obj, xi, yi, goals, priorityDir);
}

const RouteNode* RouteMap::Update(const MapObject* obj, int xi, int yi, std::span<const Location> goals,
                                  int priorityDir) {
    // Comes before the checks, so that a search that fails at once doesn't leave the nodes of the
    // one before.
    PrepareNodes();
    if (!map_.CheckDataRange(xi, yi)) return nullptr;
    MarkGoals(goals);
    if (goals_.empty()) return nullptr;
    Cell& start = Visit(xi, yi);
    if (start.building) MarkBuilding(*start.building, RouteNode::FLAG_START_GROUP);
    MarkStanding();

    const RouteGroup routeGroup = GroupOf(obj, RouteGroup::Everyone());
    start.Cost = start.Hcost = 0;
    // A first step in another direction then costs one extra, like a turn; with -1 all directions
    // are equal.
    start.dir = priorityDir;
    routeQueue_.Clear();
    routeQueue_.Push(cells_.IndexOf(start), 0, start.turn);
    const RouteNode* found = nullptr;
    while (!found) {
        const int index = routeQueue_.Pop([this](int cell) -> int& { return cells_[cell].turn; });
        if (index < 0) break;
        Cell& cell = cells_[index];
        cell.Flag = static_cast<std::int8_t>((cell.Flag & ~RouteNode::FLAG_QUEUE) | RouteNode::FLAG_FIX);
        // Nothing that is still in the queue leads to a goal for less.
        if (cell.IsGoal())
            found = &cell;
        else if (cell.chip)
            Expand(cell, routeGroup);
    }
    if (Debug::Route && Config::PRINT) LogRoute(start, found);
    return found;
}

void RouteMap::MarkGoals(std::span<const Location> goals) {
    // All goals are collected before the first Visit, because a cell gets its distance to the
    // nearest goal when it is first read.
    std::ranges::copy_if(goals, std::back_inserter(goals_),
                         [this](const Location& goal) { return map_.CheckDataRange(goal); });
    for (const Location& goal : goals_)
        Visit(goal.Xi, goal.Yi).Flag |= RouteNode::FLAG_GOAL;
    const TfBuilding* last = nullptr;
    for (const Location& goal : goals_) {
        const TfBuilding* building = Visit(goal.Xi, goal.Yi).building;
        // Goals from a footprint name the same building again and again. Should two buildings
        // alternate, marking one twice only sets the same bits again.
        if (!building || building == last) continue;
        last = building;
        const ChipStructure* structure = map_.Folder().Structure(building->ModelId());
        MarkBuilding(*building, structure && structure->InPriority
                                    ? RouteNode::FLAG_GOAL_GROUP | RouteNode::FLAG_PRIORITY
                                    : RouteNode::FLAG_GOAL_GROUP);
    }
}

void RouteMap::MarkBuilding(const TfBuilding& building, int flag) {
    isBuildingMarked_ = true;
    for (const TfMapChip* chip : building.Mapchips) {
        Cell& cell = Visit(chip->Xi(), chip->Yi());
        // Cells that are goals themselves don't join the group: with a flag of 8 + 16, a goal gets
        // 16 and the building's other cells get 24. This needs FLAG_GOAL on all goals beforehand.
        cell.Flag |= static_cast<std::int8_t>(cell.IsGoal() ? flag & ~RouteNode::FLAG_GOAL_GROUP : flag);
    }
}

/// People who stand still on the start or goal buildings are in the way.
void RouteMap::MarkStanding() {
    // The exchange comes first so that the mark is taken back even without a world. With no
    // building marked, no cell could pass the group test below.
    if (!std::exchange(isBuildingMarked_, false) || !map_.World) return;
    for (const Ref<MapObject>& object : map_.World->GetObjects<MapObject>()) {
        if (!object->Visible() || object->LastPosition != object->Position) continue;
        const Location at = object->GetLocation();
        if (!map_.CheckDataRange(at)) continue;
        Cell& cell = cells_(at.Xi, at.Yi);
        if (!cell.IsGoalGroup() && !cell.IsStartGroup()) continue;
        for (int dir = 0; dir < Dir::END; ++dir) {
            Cell& beside = Visit(cells_.Beside(cell, dir));
            // Seen from the neighbour, the step back to the person has the opposite direction, two
            // further on. Only one direction is kept, the first that was found.
            if (beside.standing < 0) beside.standing = static_cast<std::int8_t>((dir + 2) % Dir::END);
        }
    }
}

/// Less than 0 where nobody may go.
int RouteMap::GetStepCost(const Cell& from, int dir, const Cell& to,
                          const RouteGroup& routeGroup) const noexcept {
    const TfMapChip::RouteCost& route = from.chip->GetRouteCost(dir);
    auto [pass, ratio] = GetCorrection(from.Xi, from.Yi, dir);
    if (from.standing == dir) ratio *= 2;
    // Going straight from one building into another is dear unless one of them can be passed
    // through. Together with somebody standing there, 100 percent becomes 100 * 2 * 5 = 1000.
    if (from.building && to.building && from.building != to.building && !from.passing && !to.passing)
        ratio *= 5;

    int cost = route.Cost;
    // A correction to OK returns before the tests of buildings and route groups, so it also opens
    // steps that these would forbid.
    if (pass == CorrectPass::OK) {
        if (!route.OK()) cost = ratio * route.PermitCost / 100;
        return cost;
    }
    if (route.OK()) cost = pass == CorrectPass::NG ? route.ProhibitCost : ratio * cost / 100;
    if (cost < 0) return cost;
    constexpr int kEnds = RouteNode::FLAG_GOAL | RouteNode::FLAG_GOAL_GROUP | RouteNode::FLAG_START_GROUP;
    const bool open = (to.Flag & kEnds) || to.passing;
    // Within the start building the groups don't count, so an object can leave a building that its
    // groups exclude.
    const bool let = to.IsStartGroup() || routeGroup.Contains(route.Groups);
    return open && let ? cost : route.ProhibitCost;
}

void RouteMap::Expand(Cell& cell, const RouteGroup& routeGroup) {
    // Most neighbours have been reached for less, whatever the step costs. They are left out without a
    // branch, which nothing could predict.
    unsigned dirs = 0;
    for (int dir = 0; dir < Dir::END; ++dir) {
        const Cell& next = cells_.Beside(cell, dir);
        // This takes the step as free, so it leaves out no neighbour that the exact test below
        // would accept. A cell not yet read has the highest Hcost and always gets through.
        dirs |= unsigned{cell.Cost + next.rest * TfMap::ONE_STEP_COST <= next.Hcost} << dir;
    }
    for (; dirs != 0; dirs &= dirs - 1) {
        const int dir = std::countr_zero(dirs);
        Cell& next = Visit(cells_.Beside(cell, dir));
        if (!next.hasModel) continue;
        const int cost = GetStepCost(cell, dir, next, routeGroup);
        if (cost < 0 || !CheckRoute(*next.chip)) continue;
        // The two extras of 1 stand beside a step price multiplied by ONE_STEP_COST: a step of
        // cost 3 that turns onto a cell without priority adds 3 * ONE_STEP_COST + 2.
        const int total = cell.Cost + cost * TfMap::ONE_STEP_COST + !next.IsPriority() +
                          (cell.dir != -1 && dir != cell.dir);
        const int estimate = total + next.rest * TfMap::ONE_STEP_COST;
        // An equal estimate still replaces the earlier way.
        if (estimate > next.Hcost) continue;
        next.From = &cell;
        next.dir = dir;
        next.Cost = total;
        next.Hcost = estimate;
        next.Dist = static_cast<std::int16_t>(cell.Dist + 1);
        next.Flag |= RouteNode::FLAG_QUEUE;
        routeQueue_.Push(cells_.IndexOf(next), estimate, next.turn);
    }
}

TfMapChip* RouteMap::GetNearMapchip(const MapObject& obj, const TfBuilding& building) {
    const Location at = obj.GetLocation();
    return GetNearMapchip(&obj, at.Xi, at.Yi, building);
}

TfMapChip* RouteMap::GetNearMapchip(const MapObject* obj, int xi, int yi, const TfBuilding& building) {
    const RouteNode* node = Update(obj, xi, yi, building, obj ? obj->dir_ : -1);
    return node ? map_.GetMapchip(node->Xi, node->Yi) : nullptr;
}

}  // namespace tarvex::framework
