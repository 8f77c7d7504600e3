#pragma once

#include "base/types/Dir.h"
#include "framework/map/Grid.h"

#include <array>
#include <cstddef>

namespace tarvex::framework {

/// The cells of a map, with a border around them: so each of them has four neighbours.
template <class Cell>
class BorderedGrid {
  public:
    BorderedGrid() = default;
    BorderedGrid(int width, int height, const Cell& border)
        : cells_(width + 2, height + 2, border), beside_{-(width + 2), 1, width + 2, -1} {}

    // Without the border; 0 before there are cells
    int Width() const noexcept { return std::max(cells_.Width() - 2, 0); }
    int Height() const noexcept { return std::max(cells_.Height() - 2, 0); }

    /// The caller knows that the cell is there; the other one asks.
    Cell& operator()(int xi, int yi) noexcept { return cells_[yi + 1][xi + 1]; }
    const Cell& operator()(int xi, int yi) const noexcept { return cells_[yi + 1][xi + 1]; }
    const Cell& At(int xi, int yi) const { return cells_.At(xi + 1, yi + 1); }

    /// Of a cell on the map, in a Dir.
    Cell& Beside(Cell& cell, int dir) const noexcept {
        return (&cell)[beside_[static_cast<std::size_t>(dir)]];
    }

    // Each cell by a number of its own
    int IndexOf(const Cell& cell) const noexcept { return static_cast<int>(&cell - cells_[0]); }
    Cell& operator[](int index) noexcept { return cells_[0][index]; }

  private:
    Grid<Cell> cells_;
    std::array<std::ptrdiff_t, Dir::END> beside_{};  // how far the neighbours of a cell are from it
};

}  // namespace tarvex::framework
