/*
 * Keeps what the searches over a map share: corrections of single steps, and nodes filled with map
 * data. PrepareNodes begins a search by renewing the nodes that the last one touched, Read fills a
 * node, and CellsTo turns the finished chain of nodes into a list of cells. CheckPass and
 * CheckPassNeighbor judge one step without a search, using the same corrections.
 */
#include "framework/route/RouteMap.h"

#include "framework/route/MapObject.h"

namespace tarvex::framework {

RouteMap::RouteMap(TfMap& map) : map_(map) {}
RouteMap::~RouteMap() = default;

void RouteMap::Reset() {
    SeekMax = std::numeric_limits<int>::max();
    CheckRouteMethod = nullptr;
    // A map of another size gets new corrections with both switches on. At the same size, a loaded
    // map has them cleared but keeps the switches, and one that isn't loaded keeps its corrections
    // and isCorrected_ too.
    if (!corrections_.IsSize(map_.Width(), map_.Height())) {
        corrections_ = Grid<Corrections>(map_.Width(), map_.Height());
        correctEnable_ = {true, true};
    } else if (map_.IsLoaded()) {
        corrections_.Fill({});
    } else {
        return;
    }
    isCorrected_ = false;
}

RouteGroup RouteMap::GroupOf(const MapObject* obj, const RouteGroup& nobody) noexcept {
    return obj ? obj->routeGroup_ : nobody;
}

// --- Corrections ---------------------------------------------------------------------------------

void RouteMap::SetCollectCost(CorrectLayer layer, int xi, int yi, const Correction& correction) {
    for (int dir = 0; dir < Dir::END; ++dir) {
        const int x = xi + Dir::CELL_OFFSET[dir][0], y = yi + Dir::CELL_OFFSET[dir][1];
        // The correction is for steps into the cell, so it is stored at the neighbour for the
        // opposite direction, which is 2 for a dir of 0. Steps out of the cell stay as they are.
        if (corrections_.Contains(x, y)) SetCollectCost(layer, x, y, (dir + 2) % Dir::END, correction);
    }
}

void RouteMap::SetCollectCost(CorrectLayer layer, int xi, int yi, int dir, const Correction& correction) {
    corrections_.At(xi, yi).at(static_cast<std::size_t>(dir))[static_cast<std::size_t>(layer)] = correction;
    isCorrected_ = true;
}

RouteMap::Correction RouteMap::GetCollectCost(CorrectLayer layer, int xi, int yi, int dir) const {
    return corrections_.At(xi, yi).at(static_cast<std::size_t>(dir))[static_cast<std::size_t>(layer)];
}

void RouteMap::ResetCollectCost(CorrectLayer layer, const Rect& range) {
    // Other layers and cells may still hold corrections, so isCorrected_ isn't turned off here.
    ForCells(range, [&](int xi, int yi) {
        for (auto& step : corrections_.At(xi, yi))
            step[static_cast<std::size_t>(layer)] = {};
    });
}

bool RouteMap::CheckPass(const TfMapChip& from, int dir, const TfMapChip& to) const {
    const CorrectPass pass = GetCorrection(from.Xi(), from.Yi(), dir).Pass;
    // A correction other than NG and None replaces the test of the road, but the cell entered
    // still has to pass CheckRoute.
    if (pass == CorrectPass::NG || (pass == CorrectPass::None && !from.CheckRoute(dir))) return false;
    return CheckRoute(to);
}

bool RouteMap::CheckPassNeighbor(int xi, int yi, int toXi, int toYi) const {
    const int dir = Dir::GetDirect(xi, yi, toXi, toYi, true);
    // Cells that aren't neighbours are an error of the caller, while a cell without a chip only
    // gives false.
    if (dir < 0)
        throw Exception(Concat(u"(", xi, u",", yi, u") と (", toXi, u",", toYi, u") は隣接していません"));
    const TfMapChip* from = map_.GetChipFromLocation(xi, yi);
    const TfMapChip* to = map_.GetChipFromLocation(toXi, toYi);
    return from && to && CheckPass(*from, dir, *to);
}

// --- Nodes ---------------------------------------------------------------------------------------

void RouteMap::PrepareNodes() {
    // The coordinates come by value, because the cell they were read from is cleared first.
    const auto renew = [](Cell& cell, int xi, int yi) {
        cell = {};
        cell.Xi = static_cast<std::int16_t>(xi);
        cell.Yi = static_cast<std::int16_t>(yi);
    };
    flood_.reached.clear();
    flood_.next = 0;
    flood_.last = nullptr;
    // Goals have to be set after this and before a node is read, since Read measures the distance
    // to them.
    goals_.clear();
    if (cells_.Width() == map_.Width() && cells_.Height() == map_.Height()) {
        // Only nodes touched by the last search are renewed, so the work depends on that search
        // and not on the size of the map.
        for (Cell* cell : visited_)
            renew(*cell, cell->Xi, cell->Yi);
    } else {
        Cell border;
        // The border has no place on the map, so it counts as visited from the start.
        border.visited = true;
        border.Hcost = std::numeric_limits<int>::min();  // nobody gets there for less
        cells_ = {map_.Width(), map_.Height(), border};
        ForCells(map_.WholeMap(), [&](int xi, int yi) { renew(cells_(xi, yi), xi, yi); });
    }
    // With a new grid the old pointers no longer hold, so they are dropped without being used.
    visited_.clear();
}

RouteMap::Cell& RouteMap::Read(Cell& cell) {
    visited_.push_back(&cell);
    cell.visited = true;
    cell.rest = std::numeric_limits<std::int16_t>::max();
    // The nearest goal counts, in steps along the grid: from (2, 3), goals at (5, 3) and (2, 8)
    // give 3. Without goals the largest value stays.
    for (const Location& goal : goals_)
        cell.rest = std::min(cell.rest, std::abs(cell.Xi - goal.Xi) + std::abs(cell.Yi - goal.Yi));
    cell.chip = map_.GetMapchip(cell.Xi, cell.Yi);
    // Leaving here keeps hasModel unset, so a node with a model has a chip, and CheckStep relies
    // on that.
    if (!cell.chip) return cell;
    cell.building = cell.chip->GetBuilding();
    if (const ChipStructure* structure = map_.Folder().Structure(cell.chip->ModelId())) {
        cell.hasModel = true;
        cell.passing = structure->Passing;
    }
    return cell;
}

std::vector<Location> RouteMap::CellsTo(const RouteNode* node) {
    std::vector<Location> cells;
    // The chain leads from the end back to the start, hence the reversal below. A null node gives
    // an empty list.
    for (; node; node = node->From)
        cells.emplace_back(node->Xi, node->Yi);
    std::ranges::reverse(cells);
    return cells;
}

}  // namespace tarvex::framework
