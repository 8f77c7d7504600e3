/*
 * Finds a route for an object in two searches, first from cell to cell and then, within those
 * cells, from part to part around what stands in them. The corners of the second path become
 * points on the screen, led by the exact starting point.
 */
#include "base/types/TarvexMath.h"
#include "framework/route/PartGrid.h"
#include "framework/route/RouteMap.h"

namespace tarvex::framework {

std::vector<PointF> RouteMap::GetObstacleRoute(const MapObject* obj, float x, float y, const Location& goal,
                                               int priorityDir) {
    const PointF from(x, y);
    const auto [startCell, startPart] = map_.GetGridLocation(from);
    const std::vector<Location> cells =
        GetRoute(obj, startCell.Xi, startCell.Yi, goal.Xi, goal.Yi, priorityDir);
    if (cells.empty()) return {};

    constexpr int kParts = PartGrid::kParts;
    PartGrid parts(map_, cells);
    PassFinder finder;
    parts.GiveTo(finder);
    const Location goalPart = parts.PartOf(goal, {0, 0});
    const std::vector<Location> corners = PartGrid::GetCorners(finder.Search(
        parts.PartOf(startCell, startPart), Rect(goalPart.Xi, goalPart.Yi, kParts, kParts), priorityDir));

    // The exact start takes the place of the first corner, so a route of one point means that no
    // corner follows.
    std::vector<PointF> route{from};
    for (std::size_t i = 1; i < corners.size(); ++i)
        route.push_back(parts.CenterOf(corners[i]));
    if (route.size() < 2) return route;

    // The first leg runs along the grid.
    const auto [cell, part] = map_.GetGridLocation(route[1]);
    const bool sameColumn = startCell.Xi * kParts + startPart.Xi == cell.Xi * kParts + part.Xi;
    const PointF across = PointF(sameColumn ? 1.0f : -1.0f, 2).Normalize(), leg = route[1] - from;
    // Taking away the share across the grid leaves a leg along it: in one column a leg of (10, 0)
    // loses (2, 4) and becomes (8, -4).
    const float t = TarvexMath::DotProduct(across.X, across.Y, leg.X, leg.Y);
    route[1] = {route[1].X - t * across.X, route[1].Y - t * across.Y};
    return route;
}

}  // namespace tarvex::framework
