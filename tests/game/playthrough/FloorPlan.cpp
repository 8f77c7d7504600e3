/*
 * Looks for a cell where a model can stand without shutting anything off. Indoors it fills the
 * floor from the door twice, as it is and with the model in place, and takes the first cell that
 * costs no walkway and no furniture in use; outdoors it takes the nearest cell of a checkerboard.
 * A cell that the game has refused is handed to Avoid, which keeps it in the memory by map, so
 * that the next FindCell passes it over.
 */
#include "tests/game/playthrough/FloorPlan.h"

#include "game/screens/main/GameForm.h"
#include "game/state/S.h"
#include "game/store/map/GameMap.h"

namespace game::playthrough {
namespace {

using Cell = std::pair<int, int>;
// Neighbouring entries are at right angles, so dir + 1 and dir + 3, modulo 4, are the two sides of
// a piece that faces dir.
constexpr Cell kSteps[] = {{0, -1}, {1, 0}, {0, 1}, {-1, 0}};  // by Dir

Cell Beside(const Cell& cell, int dir, int steps = 1) {
    return {cell.first + kSteps[dir].first * steps, cell.second + kSteps[dir].second * steps};
}

struct Furniture {
    Rect cells;
    int facing;
    bool isRegister;

    Cell Anchor() const { return {cells.Right() - 1, cells.Bottom() - 1}; }

    // A register needs two free cells in front and one beside its top left cell. Facing 2 on the
    // cells (4, 5) and (5, 5), it needs (5, 6), (5, 7) and (3, 5), as the cell on the other side
    // is its own.
    bool IsServedBy(const std::set<Cell>& floor) const {
        if (!floor.contains(Beside(Anchor(), facing))) return false;
        if (!isRegister) return true;
        const Cell cashier{cells.X, cells.Y};
        return floor.contains(Beside(Anchor(), facing, 2)) &&
               (floor.contains(Beside(cashier, (facing + 1) % 4)) ||
                floor.contains(Beside(cashier, (facing + 3) % 4)));
    }
};

/// What can be walked to from the door, were these cells taken as well.
std::set<Cell> OpenFloor(const Rect& taken) {
    const GameMap& map = GameForm::Map();
    std::set<Cell> floor;
    std::vector<Cell> next{{map.entrances_.front()->xi_, map.entrances_.front()->yi_}};
    // The list grows while it is walked, so it goes by index. The set takes a cell only once,
    // which ends the walk.
    for (std::size_t i = 0; i < next.size(); ++i) {
        for (int dir = 0; dir < 4; ++dir) {
            const auto [x, y] = Beside(next[i], dir);
            if (map.CheckLot(x, y) && !taken.Contains(x, y) && !map.GetBuildingFromLocation(x, y) &&
                floor.emplace(x, y).second)
                next.emplace_back(x, y);
        }
    }
    return floor;
}

/// All that can be used now.
std::vector<Furniture> FurnitureOn(const std::set<Cell>& floor) {
    std::vector<Furniture> all;
    for (const Building* building : GameForm::Map().Buildings()) {
        const Furniture piece{building->Footprint(), std::max(building->GetRotation(), 0),
                              building->IsRegister()};
        // A piece that is cut off already is left out, or it would rule out every cell for the new
        // one.
        if (GameForm::Map().CheckLot(building->xi_, building->yi_) && piece.IsServedBy(floor))
            all.push_back(piece);
    }
    return all;
}

bool MayBuild(const ChipModel& model, const Location& cell) {
    return GameForm::GetInstance().builder_.IsBuildPossible(model, cell.Xi, cell.Yi, model.frame_);
}

}  // namespace

void FloorPlan::Avoid(const Location& cell) {
    memory_.Note("cell", {S::CurrentMapId(), cell.Xi, cell.Yi});
}

bool FloorPlan::IsAvoided(const Location& cell) const {
    return memory_.Has("cell", {S::CurrentMapId(), cell.Xi, cell.Yi});
}

std::optional<Location> FloorPlan::FindCell(const ChipModel& model) const {
    return model.Check(ChipModel::FLAG_INDOOR) ? FindIndoors(model) : FindOutdoors(model);
}

/// Row by row from the far wall, which leaves aisles between the rows.
std::optional<Location> FloorPlan::FindIndoors(const ChipModel& model) const {
    const std::set<Cell> before = OpenFloor({});
    const std::vector<Furniture> standing = FurnitureOn(before);
    const Rect lot = GameForm::Map().Lot.Range();
    const Size size = model.GetSize(model.frame_);
    for (int y = lot.Top(); y < lot.Bottom(); ++y) {
        for (int x = lot.Right() - 1; x >= lot.Left(); --x) {
            if (!MayBuild(model, {x, y}) || IsAvoided({x, y})) continue;
            const Furniture piece{{x - size.Width + 1, y - size.Height + 1, size.Width, size.Height},
                                  std::max(model.Core->GetRotation(model.frame_), 0),
                                  model.type_ == ChipModel::TYPE_REGISTER};
            const std::set<Cell> floor = OpenFloor(piece.cells);
            const auto isServed = [&](const Furniture& other) { return other.IsServedBy(floor); };
            // With 40 cells before, a piece of 2 x 1 must leave 38; at 37 it has shut off one more
            // than it covers.
            if (std::ssize(floor) + size.Width * size.Height == std::ssize(before) && isServed(piece) &&
                std::ranges::all_of(standing, isServed))
                return Location(x, y);
        }
    }
    return std::nullopt;
}

/// Near the door, off the street, and with nothing next to it.
std::optional<Location> FloorPlan::FindOutdoors(const ChipModel& model) const {
    const GameMap& map = GameForm::Map();
    const Building& door = *map.entrances_.front();
    std::optional<Location> best;
    const auto distance = [&](const Location& at) {
        return std::abs(at.Xi - door.xi_) + std::abs(at.Yi - door.yi_);
    };
    map.ForMapChips(map.WholeMap(), [&](const MapChip& chip) {
        const Location cell = chip.GetLocation();
        // Only cells with an even sum qualify, so no two of them share a side. With the door at
        // (10, 12), (10, 11) is out by its odd sum, while (9, 11) passes at distance 2.
        if (cell.Yi > door.yi_ || (cell.Xi + cell.Yi) % 2 != 0 || distance(cell) < 2 || chip.GetBuilding() ||
            chip.IsExpandMapChip() || !MayBuild(model, cell) || IsAvoided(cell))
            return;
        if (!best || distance(cell) < distance(*best)) best = cell;
    });
    return best;
}

}  // namespace game::playthrough
