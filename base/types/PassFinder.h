#pragma once

#include "base/types/Location.h"
#include "base/types/Rect.h"
#include "base/types/RouteQueue.h"

#include <span>
#include <vector>

namespace tarvex {

/// Finds the cheapest route over a grid of cells to the nearest of some goals, moving in the four directions
/// of Dir and turning as little as possible. One finder serves many searches, one at a time, and keeps its
/// memory between them.
class PassFinder {
  public:
    /// The cost of each cell as grid[y][x]; a negative one is a wall.
    using Grid = std::vector<std::vector<int>>;

    void Init(Grid map) { graph_ = std::move(map); }

    /// The cells from the start to the goal that was reached, both included, or none when there is no way.
    /// priorityDir is the Dir preferred for the first step, -1 for none. Throws Exception before Init.
    std::vector<Location> Search(const Location& start, std::span<const Location> goals, int priorityDir);
    /// Every cell of a rectangle is a goal.
    std::vector<Location> Search(const Location& start, const Rect& goal, int priorityDir);
    std::vector<Location> Search(const Location& start, const Location& goal, int priorityDir) {
        return Search(start, std::span(&goal, 1), priorityDir);
    }

  private:
    static constexpr int ONE_STEP_COST = 10;

    struct PassNode {
        int Cost = INT32_MAX;   // from the start
        int Hcost = INT32_MAX;  // with the estimate of the rest
        int From = -1;
        int Turn = 0;  // in the queue
        bool IsGoal = false;
    };
    void Expand(int node, std::span<const Location> goals, int priorityDir);

    Grid graph_;
    int width_ = 0, height_ = 0;
    std::vector<PassNode> route_;
    RouteQueue routeQueue_;
};

}  // namespace tarvex
