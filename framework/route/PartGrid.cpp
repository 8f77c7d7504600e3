/*
 * Turns cells into a table of costs for their parts, which a search then takes over, and shortens
 * the path it finds to its corners.
 */
#include "framework/route/PartGrid.h"

namespace tarvex::framework {

PartGrid::PartGrid(const TfMap& map, std::span<const Location> cells) : map_(map) {
    Rect area = Rect::Null;
    for (const Location& cell : cells)
        area = Union(area, {cell.Xi, cell.Yi, 1, 1});
    corner_ = {area.X, area.Y};
    costs_.assign(static_cast<std::size_t>(area.Height * kParts),
                  std::vector<int>(static_cast<std::size_t>(area.Width * kParts), kWall));
    for (const Location& cell : cells) {
        const TfMapChip* chip = map.GetChipFromLocation(cell);
        const TfMapChip::Obstacles obstacles = chip ? chip->GetObstacle() : TfMapChip::Obstacles();
        // Rows come first in the table: with the corner at cell (5, 7), part (2, 1) of cell (6, 7)
        // is in row 1, column 5.
        ForCells({0, 0, kParts, kParts}, [&](int x, int y) {
            At(PartOf(cell, {x, y})) = obstacles.IsBlocked(x, y) ? kObstacle : kFree;
        });
    }
}

std::vector<Location> PartGrid::GetCorners(std::span<const Location> path) {
    std::vector<Location> corners;
    for (std::size_t i = 0; i < path.size(); ++i) {
        const bool isInner = i > 0 && i + 1 < path.size();
        // The path (0, 0), (1, 0), (2, 0), (2, 1) loses only (1, 0). The ends have no two steps to
        // compare and stay.
        if (!isInner || path[i] - path[i - 1] != path[i + 1] - path[i]) corners.push_back(path[i]);
    }
    return corners;
}

}  // namespace tarvex::framework
