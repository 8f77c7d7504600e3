#pragma once

#include <algorithm>
#include <vector>

namespace pack {

struct Area {
    int x = 0, y = 0, w = 0, h = 0;

    friend bool operator==(const Area&, const Area&) = default;
};

/// A rectangle of cells that lies somewhere around a point, with y counting down. All places count from that
/// point, so that pictures which belong together fit without any offsets.
template <class Cell>
class Raster {
  public:
    Raster() = default;
    explicit Raster(const Area& area)
        : area_(area), cells_(static_cast<std::size_t>(area.w) * static_cast<std::size_t>(area.h)) {}
    Raster(int width, int height) : Raster(Area{0, 0, width, height}) {}

    const Area& Bounds() const { return area_; }
    int Width() const { return area_.w; }
    int Height() const { return area_.h; }
    bool IsEmpty() const { return cells_.empty(); }
    bool Has(int x, int y) const {
        return x >= area_.x && y >= area_.y && x < area_.x + area_.w && y < area_.y + area_.h;
    }

    /// Outside, all is clear and stays so.
    Cell Get(int x, int y) const { return Has(x, y) ? cells_[Index(x, y)] : Cell{}; }
    void Set(int x, int y, const Cell& cell) {
        if (Has(x, y)) cells_[Index(x, y)] = cell;
    }
    void Fill(const Area& area, const Cell& cell) {
        for (int y = area.y; y < area.y + area.h; y++) {
            for (int x = area.x; x < area.x + area.w; x++)
                Set(x, y, cell);
        }
    }
    /// visit(x, y, cell), row by row.
    template <class Visit>
    void ForEach(Visit visit) const {
        for (int y = area_.y; y < area_.y + area_.h; y++) {
            for (int x = area_.x; x < area_.x + area_.w; x++)
                visit(x, y, cells_[Index(x, y)]);
        }
    }

    void Move(int dx, int dy) { area_.x += dx, area_.y += dy; }
    void MoveTo(int left, int top) { area_.x = left, area_.y = top; }

    /// The area may reach beyond this one.
    Raster Cut(const Area& area) const {
        Raster part(area);
        ForEach([&](int x, int y, const Cell& cell) { part.Set(x, y, cell); });
        return part;
    }
    /// Without the clear rows and columns around it.
    Raster Trimmed() const {
        int left = area_.x + area_.w, top = area_.y + area_.h, right = area_.x, bottom = area_.y;
        ForEach([&](int x, int y, const Cell& cell) {
            if (cell == Cell{}) return;
            left = std::min(left, x), right = std::max(right, x + 1);
            top = std::min(top, y), bottom = std::max(bottom, y + 1);
        });
        return left < right ? Cut({left, top, right - left, bottom - top}) : Raster();
    }
    /// Left and right change places, within the same bounds.
    Raster Mirrored() const {
        Raster other(area_);
        ForEach([&](int x, int y, const Cell& cell) { other.Set(2 * area_.x + area_.w - 1 - x, y, cell); });
        return other;
    }
    /// A quarter turn with the clock; the top left corner stays.
    Raster Turned() const {
        Raster other(Area{area_.x, area_.y, area_.h, area_.w});
        ForEach([&](int x, int y, const Cell& cell) {
            other.Set(area_.x + area_.h - 1 - (y - area_.y), area_.y + x - area_.x, cell);
        });
        return other;
    }
    Raster Enlarged(int times) const {
        Raster other(Area{area_.x * times, area_.y * times, area_.w * times, area_.h * times});
        ForEach([&](int x, int y, const Cell& cell) {
            other.Fill({x * times, y * times, times, times}, cell);
        });
        return other;
    }

    bool HasSameCells(const Raster& other) const {
        return area_.w == other.area_.w && cells_ == other.cells_;
    }

  private:
    std::size_t Index(int x, int y) const {
        return static_cast<std::size_t>((y - area_.y) * area_.w + x - area_.x);
    }

    Area area_;
    std::vector<Cell> cells_;
};

}  // namespace pack
