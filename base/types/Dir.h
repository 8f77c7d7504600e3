#pragma once

#include "base/types/Location.h"

namespace tarvex {

/// The four directions of the map, clockwise from up: (d + 2) % END is the opposite of d.
struct Dir {
    static constexpr int UP = 0, RIGHT = 1, DOWN = 2, LEFT = 3, END = 4;

    /// The step (x, y) for each direction.
    static constexpr int VECTOR[END][2] = {{0, -1}, {1, 0}, {0, 1}, {-1, 0}};
    static constexpr auto& CELL_OFFSET = VECTOR;
    static constexpr int ISOMETRIC_OFFSET[END][2] = {{2, -1}, {2, 1}, {-2, 1}, {-2, -1}};

    /// The direction from one cell to another one of the same column or row, else -1. With adjacentOnly the
    /// cells have to be neighbours.
    static constexpr int GetDirect(int xi1, int yi1, int xi2, int yi2, bool adjacentOnly) noexcept {
        const int dx = adjacentOnly ? xi2 - xi1 : (xi2 > xi1) - (xi2 < xi1);
        const int dy = adjacentOnly ? yi2 - yi1 : (yi2 > yi1) - (yi2 < yi1);
        for (int d = 0; d < END; d++) {
            if (CELL_OFFSET[d][0] == dx && CELL_OFFSET[d][1] == dy) return d;
        }
        return -1;
    }
    static constexpr int GetDirect(const Location& from, const Location& to, bool adjacentOnly) noexcept {
        return GetDirect(from.Xi, from.Yi, to.Xi, to.Yi, adjacentOnly);
    }
};

}  // namespace tarvex
