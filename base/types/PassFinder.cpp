#include "base/types/PassFinder.h"

#include "base/types/Dir.h"

#include <algorithm>

namespace tarvex {

std::vector<Location> PassFinder::Search(const Location& start, const Rect& goal, int priorityDir) {
    std::vector<Location> goals;
    for (int y = goal.Y; y < goal.Bottom(); y++) {
        for (int x = goal.X; x < goal.Right(); x++)
            goals.emplace_back(x, y);
    }
    return Search(start, goals, priorityDir);
}

std::vector<Location> PassFinder::Search(const Location& start, std::span<const Location> goals,
                                         int priorityDir) {
    if (graph_.empty()) throw Exception(u"グラフが設定されていません");
    height_ = static_cast<int>(graph_.size());
    width_ = static_cast<int>(graph_[0].size());
    const auto indexOf = [this](const Location& cell) {
        return 0 <= cell.Xi && cell.Xi < width_ && 0 <= cell.Yi && cell.Yi < height_
                   ? cell.Yi * width_ + cell.Xi
                   : -1;
    };

    route_.assign(static_cast<std::size_t>(width_) * static_cast<std::size_t>(height_), PassNode());
    routeQueue_.Clear();
    for (const Location& goal : goals) {
        if (const int index = indexOf(goal); index >= 0) route_[index].IsGoal = true;
    }
    const int first = indexOf(start);
    if (first < 0 || goals.empty()) return {};
    route_[first].Cost = route_[first].Hcost = 0;
    routeQueue_.Push(first, 0, route_[first].Turn);

    // The first goal that comes out is the cheapest.
    const auto turnOf = [this](int index) -> int& { return route_[index].Turn; };
    int best = routeQueue_.Pop(turnOf);
    while (best >= 0 && !route_[best].IsGoal) {
        Expand(best, goals, priorityDir);
        best = routeQueue_.Pop(turnOf);
    }

    std::vector<Location> route;
    for (int index = best; index >= 0; index = route_[index].From)
        route.emplace_back(index % width_, index / width_);
    std::ranges::reverse(route);
    return route;
}

void PassFinder::Expand(int index, std::span<const Location> goals, int priorityDir) {
    const PassNode& node = route_[index];
    const int x = index % width_, y = index / width_;
    for (int dir = 0; dir < Dir::END; dir++) {
        const int nextX = x + Dir::CELL_OFFSET[dir][0], nextY = y + Dir::CELL_OFFSET[dir][1];
        if (nextX < 0 || nextX >= width_ || nextY < 0 || nextY >= height_) continue;
        int step = port::At(graph_[nextY], nextX);
        if (step < 0) continue;
        step *= ONE_STEP_COST;
        const int nextIndex = nextY * width_ + nextX;
        if (node.From >= 0)
            step += nextIndex - index != index - node.From;  // a turn
        else if (priorityDir != -1 && dir != priorityDir)
            step += dir % 2 == priorityDir % 2 ? 2 : 1;

        int rest = INT32_MAX;
        for (const Location& goal : goals)
            rest = std::min(rest, std::abs(nextX - goal.Xi) + std::abs(nextY - goal.Yi));
        const int cost = node.Cost + step * ONE_STEP_COST;
        const int hcost = rest * ONE_STEP_COST + cost;
        PassNode& next = route_[nextIndex];
        if (hcost <= next.Hcost) {
            next.From = index;
            next.Cost = cost;
            next.Hcost = hcost;
            routeQueue_.Push(nextIndex, hcost, next.Turn);
        }
    }
}

}  // namespace tarvex
