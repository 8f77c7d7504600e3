#pragma once

#include "base/port/Core.h"
#include "base/types/Rect.h"
#include "base/types/Size.h"

#include <cstdint>
#include <span>
#include <type_traits>
#include <vector>

namespace tarvex::framework {

/// A rectangle of cells in rows: `grid[y][x]`. One without cells stands for a table that is absent.
template <class T>
class Grid {
  public:
    using Cell = std::conditional_t<std::is_same_v<T, bool>, std::uint8_t, T>;

    Grid() = default;
    Grid(int width, int height, const T& value = {})
        : width_(width), height_(height), cells_(static_cast<std::size_t>(width) * height, value) {}

    int Width() const noexcept { return width_; }
    int Height() const noexcept { return height_; }
    explicit operator bool() const noexcept { return !cells_.empty(); }
    bool IsSize(int width, int height) const noexcept { return width_ == width && height_ == height; }
    bool Contains(int x, int y) const noexcept { return x >= 0 && y >= 0 && x < width_ && y < height_; }

    /// The caller knows that the cell is there; At asks.
    Cell* operator[](int y) noexcept { return cells_.data() + static_cast<std::ptrdiff_t>(y) * width_; }
    const Cell* operator[](int y) const noexcept {
        return cells_.data() + static_cast<std::ptrdiff_t>(y) * width_;
    }
    Cell& At(int x, int y) {
        Check(x, y);
        return (*this)[y][x];
    }
    const Cell& At(int x, int y) const {
        Check(x, y);
        return (*this)[y][x];
    }

    void Fill(const T& value) { std::fill(cells_.begin(), cells_.end(), value); }
    /// All cells, row by row.
    auto begin() noexcept { return cells_.begin(); }
    auto end() noexcept { return cells_.end(); }
    auto begin() const noexcept { return cells_.begin(); }
    auto end() const noexcept { return cells_.end(); }

    friend bool operator==(const Grid&, const Grid&) = default;

  private:
    void Check(int x, int y) const {
        if (!Contains(x, y)) [[unlikely]]
            throw port::IndexOutOfRangeException(Concat(u"(", x, u",", y, u") of ", width_, u"x", height_));
    }

    int width_ = 0, height_ = 0;
    std::vector<Cell> cells_;
};

/// fn(x, y) for every cell of an area, row by row.
template <class Fn>
void ForCells(const Rect& area, Fn&& fn) {
    for (int y = area.Top(); y < area.Bottom(); ++y) {
        for (int x = area.Left(); x < area.Right(); ++x)
            fn(x, y);
    }
}

/// With a border of `range` cells on all sides.
constexpr Rect Grow(const Rect& area, int range) noexcept {
    return {area.X - range, area.Y - range, area.Width + 2 * range, area.Height + 2 * range};
}

constexpr Rect Union(const Rect& a, const Rect& b) noexcept {
    if (!a) return b;
    const int left = std::min(a.X, b.X), top = std::min(a.Y, b.Y);
    return {left, top, std::max(a.Right(), b.Right()) - left, std::max(a.Bottom(), b.Bottom()) - top};
}

/// Without cells when they have none in common.
constexpr Rect Intersect(const Rect& a, const Rect& b) noexcept {
    const int left = std::max(a.Left(), b.Left()), top = std::max(a.Top(), b.Top());
    return {left, top, std::min(a.Right(), b.Right()) - left, std::min(a.Bottom(), b.Bottom()) - top};
}

/// The cells that a model of some size covers: its anchor is the one with the greatest x and y.
constexpr Rect FootprintOf(int xi, int yi, const Size& size) noexcept {
    return {xi - size.Width + 1, yi - size.Height + 1, size.Width, size.Height};
}

}  // namespace tarvex::framework
