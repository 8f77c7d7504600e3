#include "base/port/Config.h"
#include "base/port/Log.h"
#include "framework/core/Debug.h"
#include "framework/core/TfMain.h"
#include "framework/route/RouteMap.h"

namespace tarvex::framework {

void RouteMap::Flood(int xi, int yi, const RouteGroup& routeGroup, const PassCheck& check) {
    enum { Preparing, Checking, Stepping, Logging } stage = Preparing;
    const Cell* last = nullptr;  // that was looked at
    try {
        PrepareNodes();
        if (!map_.CheckDataRange(xi, yi)) return;
        Cell& start = Visit(xi, yi);
        start.Cost = start.Dist = 0;
        start.Flag = RouteNode::FLAG_FIX;
        std::vector<Cell*> queue{&start};
        bool isFound = false;
        std::size_t next = 0;
        for (int ring = 1; next < queue.size() && !isFound && (ring == 1 || ring < SeekMax); ++ring) {
            for (const std::size_t end = queue.size(); next < end && !isFound; ++next) {
                Cell& cell = *queue[next];
                stage = Checking;
                isFound = check && check(cell);
                stage = Stepping;
                for (int dir = 0; dir < Dir::END && cell.chip && !isFound; ++dir) {
                    Cell& to = Visit(Beside(cell, dir));
                    if (to.IsFix()) continue;
                    last = &to;
                    if (!CheckStep(cell, dir, to, routeGroup, start.building)) continue;
                    to.Flag |= RouteNode::FLAG_FIX;
                    const int ratio = GetCorrection(cell.Xi, cell.Yi, dir).Ratio;
                    if (ratio * cell.chip->GetRouteCost(dir).Cost / 100 == -1)
                        continue;  // reached, but no way on
                    to.From = &cell;
                    to.Cost = ring;
                    to.Dist = static_cast<std::int16_t>(cell.Dist + 1);
                    queue.push_back(&to);
                }
            }
        }
        stage = Logging;
        if (Debug::Route && Config::PRINT) LogFlood(start);
    } catch (...) {
        const Text error = Concat(u"Route:Err,", static_cast<int>(stage), u",", xi, u",", yi, u",",
                                  map_.Width(), u",", map_.Height());
        Log::Info(error);
        const int modelId = last && last->chip ? last->chip->ModelId() : 0;
        TfMain::AddErrorInfo(
            Concat(error, u",", map_.FolderName(), u",", modelId, u"/", map_.Folder().Structures.size()));
        throw;
    }
}

bool RouteMap::CheckStep(const Cell& from, int dir, const Cell& to, const RouteGroup& routeGroup,
                         const TfBuilding* startBuilding) const {
    const TfMapChip::RouteCost& route = from.chip->GetRouteCost(dir);
    const CorrectPass pass = GetCorrection(from.Xi, from.Yi, dir).Pass;
    if (pass == CorrectPass::NG || !to.hasModel || route.Cost < 0) return false;
    if (pass == CorrectPass::None) {
        if (!route.OK() || !routeGroup.Contains(route.Groups)) return false;
        if (!to.passing && (!startBuilding || startBuilding != to.building)) return false;
    }
    return CheckRoute(*to.chip);
}

Grid<bool> RouteMap::GetWay(int xi, int yi) {
    Flood(xi, yi, RouteGroup::Everyone());
    Grid<bool> way(map_.Width(), map_.Height());
    ForCells(map_.WholeMap(), [&](int x, int y) { way[y][x] = At(x, y).IsFix(); });
    return way;
}

RouteMap::PassBuildingResult RouteMap::GetPassableBuilding(const MapObject* obj, int xi, int yi,
                                                           std::optional<std::span<const int>> modelIds,
                                                           int seekMax) {
    return GetPassableBuilding(xi, yi, GroupOf(obj, RouteGroup::Everyone()), modelIds, seekMax);
}

RouteMap::PassBuildingResult RouteMap::GetPassableBuilding(int xi, int yi, RouteGroup routeGroup,
                                                           std::optional<std::span<const int>> modelIds,
                                                           int seekMax) {
    static constexpr int kAny[] = {-1};
    if (!modelIds) modelIds = kAny;
    const auto isWanted = [&](const TfMapChip& chip) {
        return std::ranges::any_of(*modelIds, [&, modelId = chip.ModelId()](int wanted) {
            return wanted == modelId || (wanted == -1 && chip.GetBuilding());
        });
    };
    PassBuildingResult found;
    SeekMax = seekMax;
    Flood(xi, yi, routeGroup, [&](const RouteNode& node) {
        const TfMapChip* from = map_.GetMapchip(node.Xi, node.Yi);
        for (int dir = 0; dir < Dir::END && from; ++dir) {
            const TfMapChip* chip = map_.GetChipFromLocation(node.Xi + Dir::CELL_OFFSET[dir][0],
                                                             node.Yi + Dir::CELL_OFFSET[dir][1]);
            if (!chip || !isWanted(*chip) || !CheckPass(*from, dir, *chip)) continue;
            found = {chip->GetBuilding(), node.Dist};
            return true;
        }
        return false;
    });
    return found;
}

}  // namespace tarvex::framework
