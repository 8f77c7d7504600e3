/*
 * Finds how far chips and buildings are from a cell and over which neighbouring chip they are
 * entered. One flood from the start fills cells_, and FindWay then only reads it for each target,
 * so many targets cost a single search. SeekMax is set before each flood. Targets without a way
 * stay in the result with a plain distance and are sorted by a penalty, unless Passable removes
 * them.
 */
#include "framework/route/RouteMap.h"

#include <tuple>

namespace tarvex::framework {
namespace {

using RouteBuilding = RouteMap::RouteBuilding;

std::vector<RouteBuilding> Sort(std::vector<RouteBuilding> list) {
    // Being stable, the sort keeps the order of equals. A way of 30 comes before a chip without
    // one at distance 5, which counts as 10005. The sum has 64 bits, as the largest int, from
    // which NearBuildings starts, would overflow with the penalty.
    std::ranges::stable_sort(list, {}, [](const RouteBuilding& way) {
        return std::int64_t{way.Distance} + (way.Pass ? 0 : 10000);
    });
    return list;
}

/// Ways come before chips without one.
bool IsNearer(const RouteBuilding& a, const RouteBuilding& b) noexcept {
    // False sorts before true, so Pass is negated; the distance decides only between two of the
    // same kind.
    return std::tuple(!a.Pass, a.Distance) < std::tuple(!b.Pass, b.Distance);
}

}  // namespace

std::vector<RouteBuilding> RouteMap::Passable(std::vector<RouteBuilding> list) {
    std::erase_if(list, [](const RouteBuilding& way) { return !way.Pass; });
    return list;
}

RouteBuilding RouteMap::FindWay(int xi, int yi, TfMapChip& chip) const {
    for (int dir = 0; dir < Dir::END; ++dir) {
        // Subtracting the offset gives the chip from which a step in `dir` leads onto this one.
        const int fromXi = chip.Xi() - Dir::CELL_OFFSET[dir][0],
                  fromYi = chip.Yi() - Dir::CELL_OFFSET[dir][1];
        TfMapChip* from = map_.GetChipFromLocation(fromXi, fromYi);
        // The neighbour must exist, have been reached by the flood, and let one pass in this
        // direction. The first direction that fits is taken, and the distance is that of the
        // neighbour, without the last step.
        if (from && cells_(fromXi, fromYi).IsFix() && CheckPass(*from, dir, chip))
            return {nullptr, &chip, from, dir, cells_(fromXi, fromYi).Dist, true};
    }
    // Without a way the distance is counted in columns plus rows: from (2, 3) to (5, 1) it is 3 +
    // 2 = 5.
    return {nullptr, &chip, nullptr, 0, std::abs(chip.Xi() - xi) + std::abs(chip.Yi() - yi), false};
}

std::vector<RouteBuilding> RouteMap::NearMapchips(int xi, int yi, RouteGroup routeGroup,
                                                  const std::vector<TfMapChip*>& mapchips, int seekMax) {
    std::vector<RouteBuilding> list;
    // Without targets the flood is spared.
    if (mapchips.empty()) return list;
    SeekMax = seekMax;
    Flood(xi, yi, routeGroup);
    // The last first: that is the order of those that are equally far.
    for (auto chip = mapchips.rbegin(); chip != mapchips.rend(); ++chip)
        list.push_back(FindWay(xi, yi, **chip));
    return Sort(std::move(list));
}

std::vector<RouteBuilding> RouteMap::NearBuildings(int xi, int yi, RouteGroup routeGroup,
                                                   const std::vector<TfBuilding*>& buildings, int seekMax) {
    std::vector<RouteBuilding> list;
    if (buildings.empty()) return list;
    SeekMax = seekMax;
    Flood(xi, yi, routeGroup);
    // Backwards for the same reason as in NearMapchips: the stable sort keeps this order for equal
    // distances.
    for (auto place = buildings.rbegin(); place != buildings.rend(); ++place) {
        TfBuilding* building = *place;
        const Grid<TfMapChip*>& chips = building->Mapchips;
        RouteBuilding nearest;
        nearest.Distance = std::numeric_limits<int>::max();
        ForCells({0, 0, chips.Width(), chips.Height()}, [&](int x, int y) {
            // Only the chips on the edge are tried: 12 of the 16 in a building of 4 by 4.
            if (x > 0 && y > 0 && x < chips.Width() - 1 && y < chips.Height() - 1)
                return;  // nobody gets in there
            const RouteBuilding way = FindWay(xi, yi, *chips[y][x]);
            if (IsNearer(way, nearest)) nearest = way;
        });
        // Set after the loop, because each nearer way overwrites the whole record and FindWay
        // leaves the building null.
        nearest.Building = building;
        list.push_back(nearest);
    }
    return Sort(std::move(list));
}

}  // namespace tarvex::framework
