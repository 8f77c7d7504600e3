/*
 * Turns an order to go somewhere into a chain of smaller tasks, one for each stretch of the route.
 * RunRoute settles the target, CutRoute splits the route at its corners, GetEnds chooses where in
 * its last cell a stretch may end, and AddRouteGrid packs the result into the numbers of a task.
 * RouteGrid::Read unpacks and checks them again, so both have to keep the same layout.
 * Neighbouring stretches share a cell, which joins one plan to the next.
 */
#include "base/types/Dir.h"
#include "framework/route/MapObject.h"

#include <algorithm>

namespace tarvex::framework {

/// Cuts the route into stretches, each of which is planned when the object has come to it.
void MapTaskController::RunRoute(Task& task) {
    const TfMap& map = *object_.Map;
    // Numbers 3 to 5 name a model and a cell. If a building of that model still stands there, its
    // chip that is reached first becomes the target; without a way to it, the centre of the cell
    // remains. The result is written back into the task.
    if (task.Length() > 3) {
        const Location anchor(task[4], task[5]);
        Point target = map.GetCellCenter(anchor);
        const TfMapChip* chip = map.GetChipFromLocation(anchor);
        if (chip && chip->GetBuilding() && chip->ModelId() == task[3])
            chip = map.Route->GetNearMapchip(object_, *chip->GetBuilding());
        if (chip) target = chip->GetCenter();
        task[0] = target.X;
        task[1] = target.Y;
        task[2] = 0;
    }
    const Point goal(task[0], task[1]);
    const std::vector<Stretch> stretches = CutRoute(object_.GetRoute(goal.X, goal.Y));
    const int count = static_cast<int>(stretches.size());
    for (int i = 0; i < count; ++i) {
        const Stretch& stretch = stretches[static_cast<std::size_t>(i)];
        AddRouteGrid({goal, i, count, GetEnds(stretch, i == count - 1), stretch.cells, task[2] != 0});
    }
}

std::vector<MapTaskController::Stretch> MapTaskController::CutRoute(std::span<const Point> route) const {
    const TfMap& map = *object_.Map;
    const auto hasObstacle = [&](const Location& cell) {
        const TfMapChip* chip = map.GetChipFromLocation(cell);
        return chip && chip->GetObstacle();
    };
    std::vector<Stretch> stretches;
    std::vector<Location> cells;
    Location last = object_.GetLocation(), step;
    for (std::size_t i = 0; i < route.size(); ++i) {
        const Location cell = map.GetCellLocation(PointF(route[i]));
        cells.push_back(cell);
        if (i + 1 == route.size()) {
            stretches.push_back({cells, route[i]});
            break;
        }
        if (step == Location()) {
            step = cell - last;
        } else if (cell != last + step) {
            step = cell - last;
            // Around obstacles a stretch goes on into the first cell behind the corner.
            std::vector<Location> next{cell};
            // Without obstacles the cut lies on the corner: (0,0), (1,0), (2,0), (2,1) becomes a
            // stretch up to (2,0) and a new one with (2,0), (2,1). With an obstacle in one of
            // these cells the first keeps (2,1), and the new one starts there.
            if (std::ranges::none_of(cells, hasObstacle)) {
                cells.pop_back();
                next.insert(next.begin(), cells.back());
            }
            stretches.push_back({std::move(cells), route[i]});
            cells = std::move(next);
        }
        last = cell;
    }

    // The last corner is planned together with the goal.
    if (stretches.size() >= 2) {
        const Stretch end = std::move(stretches.back());
        stretches.pop_back();
        Stretch& before = stretches.back();
        // The first cell is left out because it is already the last one of the stretch before.
        before.cells.insert(before.cells.end(), end.cells.begin() + 1, end.cells.end());
        before.end = end.end;
    }
    // GetEnds reads the last two cells of a stretch, so shorter ones have to go. A route of a
    // single point thus gives no tasks at all.
    std::erase_if(stretches, [](const Stretch& stretch) { return stretch.cells.size() < 2; });
    return stretches;
}

std::vector<Location> MapTaskController::GetEnds(const Stretch& stretch, bool last) const {
    const TfMap& map = *object_.Map;
    if (last) return {map.GetGridLocation(PointF(stretch.end)).Part};

    // On the side where it comes in, best in the middle
    const TfMapChip* chip = map.GetChipFromLocation(map.GetCellLocation(PointF(stretch.end)));
    const TfMapChip::Obstacles obstacles = chip ? chip->GetObstacle() : TfMapChip::Obstacles();
    const auto& cells = stretch.cells;
    const int dir = Dir::GetDirect(cells[cells.size() - 2], cells.back(), true);
    int best = -1;
    std::vector<Location> ends;
    for (int i = 0; i < 3; ++i) {
        const Location part = dir == Dir::LEFT    ? Location(2, i)
                              : dir == Dir::RIGHT ? Location(0, i)
                              : dir == Dir::DOWN  ? Location(i, 0)
                                                  : Location(i, 2);
        // A free middle scores 1, another free part 0 and a blocked one -1. If only the middle is
        // blocked, both outer parts remain; if all three are, all three are kept, so the list is
        // never empty.
        const int score = obstacles.IsBlocked(part.Xi, part.Yi) ? -1 : i == 1;
        if (score > best) ends.clear();
        best = std::max(best, score);
        if (score == best) ends.push_back(part);
    }
    return ends;
}

Ref<Task> MapTaskController::AddRouteGrid(const RouteGrid& part) {
    // After the four fixed numbers, each list is its length followed by pairs, first the ends and
    // then the cells. One end and two cells make 4 + 1 + 2 + 1 + 4 = 12 numbers.
    std::vector<XInt> numbers{part.goal.X, part.goal.Y, part.index, part.length};
    for (const auto* list : {&part.ends, &part.cells}) {
        numbers.push_back(static_cast<int>(list->size()));
        for (const Location& cell : *list) {
            numbers.push_back(cell.Xi);
            numbers.push_back(cell.Yi);
        }
    }
    return Add(Make<Task>(ID_ROUTE_GRID, std::move(numbers), std::vector<XLong>{part.strict ? 1 : 0}));
}

std::optional<MapTaskController::RouteGrid> MapTaskController::RouteGrid::Read(const Task& task) {
    const std::vector<XInt>& numbers = task.I;
    if (numbers.size() < 4) return {};
    RouteGrid part{{numbers[0], numbers[1]},        numbers[2], numbers[3], {}, {},
                   task.L.empty() || task.L[0] != 0};
    std::size_t at = 4;
    for (auto* list : {&part.ends, &part.cells}) {
        if (at == numbers.size()) return {};
        // A count below 1 gives an empty list, and one that promises more pairs than follow makes
        // the whole task invalid. Numbers after the second list are ignored.
        for (int count = numbers[at++]; count > 0; --count, at += 2) {
            if (at + 2 > numbers.size()) return {};
            list->push_back({numbers[at], numbers[at + 1]});
        }
    }
    // Planning lays a grid over all the cells, so none may lie far off.
    const std::int64_t reach = std::ssize(part.cells) + 64;
    const auto isPart = [](const Location& end) {
        return end.Xi >= 0 && end.Xi < 3 && end.Yi >= 0 && end.Yi < 3;
    };
    const auto isNear = [&](const Location& cell) {
        return std::abs(std::int64_t{cell.Xi} - part.cells[0].Xi) < reach &&
               std::abs(std::int64_t{cell.Yi} - part.cells[0].Yi) < reach;
    };
    if (part.cells.empty() || !std::ranges::all_of(part.cells, isNear) ||
        !std::ranges::all_of(part.ends, isPart))
        return {};
    return part;
}

}  // namespace tarvex::framework
