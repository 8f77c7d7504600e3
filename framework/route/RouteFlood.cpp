/*
 * Spreads from a start cell over the map ring by ring and marks the cells that can be reached.
 * Flood drives this through BeginFlood and Spread, and its state in flood_ outlives the call, so a
 * later call can go on where the last one stopped. Before a cell is spread, a check may look at it
 * and end the flood: Update wraps a caller's method this way, and GetPassableBuilding looks for a
 * building beside the cell.
 */
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "framework/core/Debug.h"
#include "framework/core/ErrorInfo.h"
#include "framework/route/RouteMap.h"

namespace tarvex::framework {

void RouteMap::BeginFlood(int xi, int yi) {
    PrepareNodes();
    // From a start outside the map nothing is reached, and Flood returns at once on the empty
    // list.
    if (!map_.CheckDataRange(xi, yi)) return;
    Cell& start = Visit(xi, yi);
    start.Cost = start.Dist = 0;
    start.Flag = RouteNode::FLAG_FIX;
    flood_.reached.push_back(&start);
    flood_.ring = 1;
}

void RouteMap::Spread(Cell& cell, const RouteGroup& routeGroup) {
    if (!cell.chip) return;
    const TfBuilding* startBuilding = flood_.reached.front()->building;
    for (int dir = 0; dir < Dir::END; ++dir) {
        Cell& to = Visit(cells_.Beside(cell, dir));
        if (to.IsFix()) continue;
        // Set before the test, so that the report in Flood can name the model of the cell that
        // raised an error.
        flood_.last = &to;
        if (!CheckStep(cell, dir, to, routeGroup, startBuilding)) continue;
        to.Flag |= RouteNode::FLAG_FIX;
        const int ratio = GetCorrection(cell.Xi, cell.Yi, dir).Ratio;
        // CheckStep has refused negative costs, so -1 comes from a negative ratio: cost 100 and
        // ratio -1 give it. The mark is already set, so GetWay counts the cell as reached, yet
        // nothing spreads from it.
        if (ratio * cell.chip->GetRouteCost(dir).Cost / 100 == -1) continue;  // reached, but no way on
        to.From = &cell;
        to.Cost = flood_.ring;
        to.Dist = static_cast<std::int16_t>(cell.Dist + 1);
        flood_.reached.push_back(&to);
    }
}

void RouteMap::Flood(int xi, int yi, const RouteGroup& routeGroup, const PassCheck& check, bool initialize) {
    // The number of the stage goes into the error text and tells where the flood broke off.
    enum { Preparing, Checking, Stepping, Logging } stage = Preparing;
    // False when the flood is over.
    const auto floodRing = [&] {
        // The count is taken before spreading, so cells added on the way wait for the next ring.
        for (std::size_t count = flood_.reached.size() - flood_.next; count > 0; --count) {
            Cell& cell = *port::At(flood_.reached, flood_.next);
            stage = Checking;
            // The next index still points to this cell, so a flood that goes on later checks it
            // once more.
            if (check && check(cell)) return false;
            stage = Stepping;
            ++flood_.next;
            Spread(cell, routeGroup);
        }
        // With SeekMax 3 the cells of Dist 0 and 1 are checked, and those of Dist 2 are marked but
        // not checked. The start is checked whatever SeekMax says.
        return ++flood_.ring < SeekMax && flood_.next < flood_.reached.size();
    };
    try {
        if (initialize) BeginFlood(xi, yi);
        if (flood_.reached.empty()) return;
        while (floodRing()) {
        }
        stage = Logging;
        if (Debug::Route && Config::PRINT) LogFlood(*flood_.reached.front());
    } catch (...) {
        const Text error = Concat(u"Route:Err,", static_cast<int>(stage), u",", xi, u",", yi, u",",
                                  map_.Width(), u",", map_.Height());
        Log::Info(error);
        const Cell* last = flood_.last;
        const int modelId = last && last->chip ? last->chip->ModelId() : 0;
        ErrorInfo::AddErrorInfo(
            Concat(error, u",", map_.FolderName(), u",", modelId, u"/", map_.Folder().Structures.size()));
        throw;
    }
}

bool RouteMap::CheckStep(const Cell& from, int dir, const Cell& to, const RouteGroup& routeGroup,
                         const TfBuilding* startBuilding) const {
    const TfMapChip::RouteCost& route = from.chip->GetRouteCost(dir);
    const CorrectPass pass = GetCorrection(from.Xi, from.Yi, dir).Pass;
    // A missing model or a negative cost refuses the step even where a correction would allow it.
    if (pass == CorrectPass::NG || !to.hasModel || route.Cost < 0) return false;
    if (pass == CorrectPass::None) {
        if (!route.OK() || !routeGroup.Contains(route.Groups)) return false;
        // A building that isn't passing can be entered only if the flood started in it. The test
        // for null is needed, since two cells without a building would otherwise count as the same
        // one.
        if (!to.passing && (!startBuilding || startBuilding != to.building)) return false;
    }
    return CheckRoute(*to.chip);
}

std::any RouteMap::Update(const MapObject* obj, int xi, int yi, RouteGroup routeGroup,
                          const PassCheckDelegate& checkMethod, std::span<const int> args, bool initialize) {
    // The first answer with a value ends the flood and is returned; without a method the flood
    // runs as far as SeekMax allows.
    std::any answer;
    const auto check = [&](const RouteNode& node) {
        if (checkMethod) answer = checkMethod(obj, node.Xi, node.Yi, node.Dist, args);
        return answer.has_value();
    };
    Flood(xi, yi, routeGroup, check, initialize);
    return answer;
}

Grid<bool> RouteMap::GetWay(int xi, int yi) {
    Grid<bool> way(map_.Width(), map_.Height());
    GetWay(xi, yi, way);
    return way;
}

void RouteMap::GetWay(int xi, int yi, Grid<bool>& way) {
    Update(xi, yi);
    // Only the overlap is written: for a map 8 wide and 12 high, a 10 by 10 grid gets 8 by 10
    // cells, and the others keep their values.
    ForCells(Intersect(map_.WholeMap(), {0, 0, way.Width(), way.Height()}),
             [&](int x, int y) { way[y][x] = cells_(x, y).IsFix(); });
}

RouteMap::PassBuildingResult RouteMap::FindEntrance(int xi, int yi, int dist,
                                                    std::span<const int> modelIds) const {
    // The id -1 matches any cell with a building.
    const auto isWanted = [&](const TfMapChip& chip) {
        return std::ranges::any_of(modelIds, [&, modelId = chip.ModelId()](int wanted) {
            return wanted == modelId || (wanted == -1 && chip.GetBuilding());
        });
    };
    const TfMapChip* from = map_.GetChipFromLocation(xi, yi);
    for (int dir = 0; dir < Dir::END && from; ++dir) {
        const TfMapChip* chip =
            map_.GetChipFromLocation(xi + Dir::CELL_OFFSET[dir][0], yi + Dir::CELL_OFFSET[dir][1]);
        // The distance is that of the cell in front: a building entered from a cell 5 steps away
        // gives 5, not 6.
        if (chip && isWanted(*chip) && CheckPass(*from, dir, *chip)) return {chip->GetBuilding(), dist};
    }
    return {};
}

std::any RouteMap::CheckPassableBuilding(const MapObject* /*obj*/, int xi, int yi, int dist,
                                         std::span<const int> args) const {
    // The last argument isn't used as an id: {3, 8, 0} looks for 3 and 8. With no arguments, the
    // size minus one would wrap around.
    if (args.empty()) return {};
    const PassBuildingResult found = FindEntrance(xi, yi, dist, args.first(args.size() - 1));
    return found ? std::any(found) : std::any();
}

RouteMap::PassBuildingResult RouteMap::GetPassableBuilding(const MapObject* obj, int xi, int yi,
                                                           std::optional<std::span<const int>> modelIds,
                                                           int seekMax) {
    return GetPassableBuilding(xi, yi, GroupOf(obj, RouteGroup::Everyone()), modelIds, seekMax);
}

RouteMap::PassBuildingResult RouteMap::GetPassableBuilding(int xi, int yi, RouteGroup routeGroup,
                                                           std::optional<std::span<const int>> modelIds,
                                                           int seekMax) {
    // No list means any building, while an empty list matches nothing.
    static constexpr int kAny[] = {-1};
    PassBuildingResult found;
    // The limit stays set after the call, until Reset or the next assignment.
    SeekMax = seekMax;
    Flood(xi, yi, routeGroup, [&](const RouteNode& node) {
        found = FindEntrance(node.Xi, node.Yi, node.Dist, modelIds.value_or(kAny));
        return bool(found);
    });
    return found;
}

}  // namespace tarvex::framework
