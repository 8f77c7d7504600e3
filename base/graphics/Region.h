#pragma once

#include "base/graphics/Rectangle.h"
#include "host/Gpu.h"

#include <cstdint>
#include <span>
#include <vector>

namespace tarvex {

/// A part of a target, in cells of some pixels. Its rectangles are in pixels with y upwards, so that the top
/// is the greater one.
class Region {
  public:
    using Vertices = std::span<const host::gpu::Vertex>;

    /// Empty, for a target of this size.
    void Reset(int width, int height);
    void Add(const RectangleF& area);
    bool Touches(const RectangleF& area) const noexcept;

    /// From now on it can be drawn in: it shows this ground, and the rest of the target is safe.
    void Open(const host::gpu::Color& ground);
    /// Draws quads in it, moved by this.
    void Draw(const host::gpu::State& state, Vertices quads, float dx, float dy, float dz) const;

    static RectangleF Around(Vertices vertices) noexcept;
    static RectangleF Moved(const RectangleF& area, float dx, float dy) noexcept {
        return {area.left + dx, area.top + dy, area.right + dx, area.bottom + dy};
    }

  private:
    struct Cells {
        int first, last;  // rows
        std::uint64_t columns;
    };
    Cells CellsOf(const RectangleF& area) const noexcept;

    int side_ = 1;                       // of a cell
    std::vector<std::uint64_t> rows_;    // a bit for each column
    std::vector<host::gpu::Rect> open_;  // the same, and none of them overlap
};

}  // namespace tarvex
