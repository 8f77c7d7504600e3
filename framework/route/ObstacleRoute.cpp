#include "base/types/PassFinder.h"
#include "base/types/TarvexMath.h"
#include "framework/route/RouteMap.h"

namespace tarvex::framework {
namespace {

constexpr int kParts = 3;  // of a cell in each direction
constexpr int kFree = 1, kObstacle = 100, kWall = -1;

/// Leaves out what lies between the ends of a straight stretch.
std::vector<Location> GetCorners(const std::vector<Location>& route) {
    std::vector<Location> corners;
    for (std::size_t i = 0; i < route.size(); ++i) {
        const bool isInner = i > 0 && i + 1 < route.size();
        if (!isInner || route[i] - route[i - 1] != route[i + 1] - route[i]) corners.push_back(route[i]);
    }
    return corners;
}

}  // namespace

std::vector<PointF> RouteMap::GetObstacleRoute(const MapObject* obj, float x, float y, const Location& goal,
                                               int priorityDir) {
    const PointF from(x, y);
    const auto [startCell, startPart] = map_.GetGridLocation(from);
    const std::vector<Location> cells =
        GetRoute(obj, startCell.Xi, startCell.Yi, goal.Xi, goal.Yi, priorityDir);
    if (cells.empty()) return {};

    Rect area(cells[0].Xi, cells[0].Yi, 1, 1);
    for (const Location& cell : cells)
        area = Union(area, {cell.Xi, cell.Yi, 1, 1});
    const auto partOf = [&](const Location& cell, int px, int py) {
        return Location((cell.Xi - area.X) * kParts + px, (cell.Yi - area.Y) * kParts + py);
    };

    PassFinder::Grid parts(static_cast<std::size_t>(area.Height * kParts),
                           std::vector<int>(static_cast<std::size_t>(area.Width * kParts), kWall));
    for (const Location& cell : cells) {
        const TfMapChip::Obstacles obstacles = map_.GetMapchip(cell.Xi, cell.Yi)->GetObstacle();
        ForCells({0, 0, kParts, kParts}, [&](int px, int py) {
            const Location part = partOf(cell, px, py);
            parts[static_cast<std::size_t>(part.Yi)][static_cast<std::size_t>(part.Xi)] =
                obstacles.IsBlocked(px, py) ? kObstacle : kFree;
        });
    }
    PassFinder finder;
    finder.Init(std::move(parts));
    const Location goalPart = partOf(goal, 0, 0);
    const std::vector<Location> corners =
        GetCorners(finder.Search(partOf(startCell, startPart.Xi, startPart.Yi),
                                 Rect(goalPart.Xi, goalPart.Yi, kParts, kParts), priorityDir));

    std::vector<PointF> route{from};
    for (std::size_t i = 1; i < corners.size(); ++i) {
        const Location& part = corners[i];
        route.push_back(map_.GetGridCenter({part.Xi / kParts + area.X, part.Yi / kParts + area.Y},
                                           {part.Xi % kParts, part.Yi % kParts}));
    }
    if (route.size() < 2) return route;

    // The first leg runs along the grid.
    const auto [cell, part] = map_.GetGridLocation(route[1]);
    const bool sameColumn = startCell.Xi * kParts + startPart.Xi == cell.Xi * kParts + part.Xi;
    const PointF across = PointF(sameColumn ? 1.0f : -1.0f, 2).Normalize(), leg = route[1] - from;
    const float t = TarvexMath::DotProduct(across.X, across.Y, leg.X, leg.Y);
    route[1] = {route[1].X - t * across.X, route[1].Y - t * across.Y};
    return route;
}

}  // namespace tarvex::framework
