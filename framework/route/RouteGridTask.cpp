/*
 * Turns one stretch of a route, read from a task, into moves. RunRouteGrid picks the plan: by
 * parts if something stands in one of the cells, otherwise along a line or around one corner, or
 * right to the goal if the last stretch stays in one cell. The plans work from the object's
 * present position and return points, which become moves in their order. PlanParts and FindParts
 * share one PartGrid: its costs go to the search, while its positions are still needed to turn the
 * path into points.
 */
#include "base/types/TarvexMath.h"
#include "framework/route/MapObject.h"
#include "framework/route/PartGrid.h"

#include <algorithm>

namespace tarvex::framework {

/// Plans a stretch from where the object stands now: the moves follow this task.
void MapTaskController::RunRouteGrid(Task& task) {
    const TfMap& map = *object_.Map;
    const std::optional<RouteGrid> read = RouteGrid::Read(task);
    if (!read) throw port::ArgumentException(u"a task whose numbers make no stretch");
    const RouteGrid& part = *read;
    const bool blocked = std::ranges::any_of(part.cells, [&](const Location& cell) {
        const TfMapChip* chip = map.GetChipFromLocation(cell);
        return chip && chip->GetObstacle();
    });
    // This stays empty if the stretch ends in the cell where it began and isn't the last, and then
    // no move is added.
    std::vector<PointF> points;
    if (blocked)
        points = PlanParts(part);
    else if (part.cells.front() != part.cells.back())
        points = part.IsStraight() ? PlanStraight(part) : PlanCorner(part);
    else if (part.IsLast())
        points = {PointF(part.goal)};

    const Location goalCell = map.GetCellLocation(PointF(part.goal));
    for (const PointF& point : points) {
        AddMove(point.X, point.Y);
        // Unless the task is strict, arriving in the goal's cell is enough: a corner that already
        // lies there becomes the last move, and the goal itself is left out.
        if (part.IsLast() && !part.strict && map.GetCellLocation(point) == goalCell) break;
    }
    object_.OpenDoors();
}

/// It keeps its distance from the middle line.
std::vector<PointF> MapTaskController::PlanStraight(const RouteGrid& part) const {
    const TfMap& map = *object_.Map;
    const PointF from(map.GetCellCenter(part.cells.front())), to(map.GetCellCenter(part.cells.back()));
    // RunRouteGrid comes here only if the first and last cell differ, so the line has a direction.
    const PointF side = PointF(-(to.Y - from.Y), to.X - from.X).Normalize();
    // Only the sideways share of the object's position is kept: a line from (0, 0) to (40, 20) and
    // an object at (-1, 2) give the end (39, 22).
    const PointF end = to + side * side.Dot(object_.Position - to);
    if (!part.IsLast()) return {end};

    const PointF goal(part.goal);
    // If the goal lies back toward the object, walking to the end first would overshoot it.
    if ((object_.Position - end).Normalize().Dot((goal - end).Normalize()) > 0) return {goal};
    // A goal within one unit of the end gets no move of its own.
    return (goal - end).Length2() > 1 ? std::vector{end, goal} : std::vector{end};
}

/// Along the first direction, then along the last.
std::vector<PointF> MapTaskController::PlanCorner(const RouteGrid& part) const {
    const TfMap& map = *object_.Map;
    const auto& cells = part.cells;
    const auto center = [&](const Location& cell) { return PointF(map.GetCellCenter(cell)); };
    const PointF first = center(cells[1]) - center(cells[0]);
    // A last cell that is listed twice gives no direction, so the nearest different one before it
    // is taken.
    const auto before = std::find_if(cells.rbegin(), cells.rend(),
                                     [&](const Location& cell) { return cell != cells.back(); });
    const PointF last = before == cells.rend() ? first : center(cells.back()) - center(*before);
    const PointF target = part.IsLast() ? PointF(part.goal) : center(cells.back());
    const PointF& pos = object_.Position;
    // From (0, 0) along (2, 1) to a target (10, 0) reached along (2, -1), the corner is (5, 2.5).
    // If no finite crossing comes back, the object goes straight to the target.
    const PointF corner = TarvexMath::GetCrossLine(pos, pos + first, target, target - last);
    return std::isfinite(corner.X) ? std::vector{corner, target} : std::vector{target};
}

namespace {

// Each step is compared with the one before, so fewer than three parts have no turn.
int CountTurns(const std::vector<Location>& path) {
    int turns = 0;
    for (std::size_t i = 2; i < path.size(); ++i)
        turns += path[i] - path[i - 1] != path[i - 1] - path[i - 2];
    return turns;
}

/// Moves the ends of a leg sideways, until `point` lies on its line.
void Align(PointF& from, PointF& to, bool sameColumn, const PointF& point, const PointF& end) {
    const PointF side = PointF(sameColumn ? 2.0f : -2.0f, 1).Normalize();
    const PointF shift = side * side.Dot(point - end);
    from += shift;
    to += shift;
}

}  // namespace

std::vector<Location> MapTaskController::FindParts(const RouteGrid& part, PartGrid& grid) const {
    const auto& cells = part.cells;
    std::vector<Location> goals;
    // The goal parts get the cost of free ones even if something stands there. This has to come
    // before GiveTo, which moves the costs away.
    for (const Location& end : part.ends)
        grid.Free(goals.emplace_back(grid.PartOf(cells.back(), end)));
    const TfMap::GridCell at = object_.Map->GetGridLocation(object_.Position);
    const Location start = grid.PartOf(at.Cell, at.Part);

    int priority = object_.dir_;
    // On a later straight stretch the object's own direction has priority. On the first one or at
    // a corner the longer axis decides, Xi when they are equal: a way of (2, -3) gives UP.
    if (part.index == 0 || !part.IsStraight()) {
        const Location way = cells.back() - cells.front();
        priority = std::abs(way.Xi) >= std::abs(way.Yi) ? (way.Xi < 0 ? Dir::LEFT : Dir::RIGHT)
                                                        : (way.Yi < 0 ? Dir::UP : Dir::DOWN);
    }
    PassFinder finder;
    grid.GiveTo(finder);
    std::vector<Location> path = finder.Search(start, goals, priority);
    if (priority != object_.dir_ && path.size() >= 2) {
        // A second search with the object's own direction may save turns; on a tie the first path
        // stays.
        std::vector<Location> other = finder.Search(start, goals, object_.dir_);
        if (other.size() >= 2 && CountTurns(other) < CountTurns(path)) return other;
    }
    return path;
}

/// Around the obstacles in the cells.
std::vector<PointF> MapTaskController::PlanParts(const RouteGrid& part) const {
    PartGrid grid(*object_.Map, part.cells);
    const std::vector<Location> path = FindParts(part, grid);
    if (path.empty()) return {};
    const PointF goal(part.goal);
    if (path.size() == 1) return {goal};

    // The path has two parts or more here and GetCorners keeps both ends, so there are at least
    // two points, as the indexes below need.
    const std::vector<Location> turns = PartGrid::GetCorners(path);
    std::vector<PointF> points;
    for (const Location& turn : turns)
        points.push_back(grid.CenterOf(turn));

    // The first leg starts at the object and the last one ends at the goal.
    const std::size_t end = points.size() - 1;
    const PointF& pos = object_.Position;
    Align(points[0], points[1], turns[0].Xi == turns[1].Xi, pos, points[0]);
    if (part.IsLast()) {
        Align(points[end - 1], points[end], turns[end - 1].Xi == turns[end].Xi, goal, points[end]);
        points[end] = goal;
    }
    constexpr float kNear = 4;
    const PointF toFirst = points[0] - pos;
    // The first point is dropped if it is nearer than 4 or lies behind: from (0, 0), a first point
    // (-5, 0) before a second (20, 0) gives -100, and the object would step back. At least one
    // point remains.
    if (toFirst.Length2() < kNear * kNear || toFirst.Dot(points[1] - pos) < 0) points.erase(points.begin());
    return points;
}

}  // namespace tarvex::framework
