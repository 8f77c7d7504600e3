/*
 * Keeps the changed parts of a target as a grid of bits, one 64-bit word for each row of cells,
 * and confines drawing to them. Reset sets the cell size and clears the grid, Add marks cells and
 * Touches asks for them. Open then turns the marked cells into rectangles, paints the ground there
 * and adds them to the stencil. Draw uses the grid, the rectangles and the stencil together, so it
 * has to come after Open, and cells added later would be missing from the last two.
 */
#include "base/graphics/Region.h"

#include "host/QuadParts.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace tarvex {
namespace {

using host::gpu::Stretch;

constexpr int kColumns = 64;

/// Where these pixels begin and end on an edge of that start and size.
Stretch StretchOf(float start, float size, int from, int length) {
    const auto at = [&](int pixel) {
        return std::clamp((static_cast<float>(pixel) - start) / size, 0.0f, 1.0f);
    };
    // A negative size turns the order round: start 100 and size -50 put pixels 60 to 70 at 0.8 and
    // 0.6, so they are sorted. The braces matter, as minmax of two plain arguments would return
    // references to temporaries. Pixels wholly outside get the same value twice, an empty stretch.
    const auto [low, high] = std::minmax({at(from), at(from + length)});
    return {low, high};
}

/// Whether each pixel shows the middle of a texel. Elsewhere a hair's breadth may decide which one is seen,
/// and a cut moves things by that much.
bool IsPixelForPixel(std::span<const host::gpu::Vertex, 4> quad, const host::gpu::TextureId texture, float dx,
                     float dy) {
    if (texture == host::gpu::TextureId::None) return true;
    // Both ends of the edge must lie less than 0.45 pixels from where a texel-for-pixel copy on
    // whole pixels would end. At 10.2 with size 16 and half of 32 texels, both are off by 0.2 and
    // it fits; with size 17 the far end is off by 1.2. The length takes the sign of the size, so
    // mirrored pictures can fit too.
    const auto fits = [](float at, float size, float part, int texels) {
        constexpr float kMost = 0.45f;
        const float length = std::copysign(part * static_cast<float>(texels), size);
        const float first = at - std::round(at), last = first + size - length;
        return std::abs(first) < kMost && std::abs(last) < kMost;
    };
    const auto &a = quad[0], &b = quad[1], &d = quad[3];
    return fits(a.x + dx, b.x - a.x, b.u - a.u, host::gpu::Width(texture)) &&
           fits(a.y + dy, d.y - a.y, d.v - a.v, host::gpu::Height(texture));
}

}  // namespace

void Region::Reset(int width, int height) {
    // Rounded up, so that 64 columns reach across the whole width: 1000 pixels give cells of 16,
    // which cover 1024. Small targets get cells of 8 and leave columns unused.
    side_ = std::max((width + kColumns - 1) / kColumns, 8);
    rows_.assign((height + side_ - 1) / side_, 0);
}

/// Those that the area touches, be it with an edge: a pixel more costs little.
Region::Cells Region::CellsOf(const RectangleF& area) const noexcept {
    const auto cell = [this](float at, int count) {
        // Limited before the conversion, as a float beyond the range of int must not be converted.
        // The values -1 and count stand for outside, which leaves the ranges below empty instead
        // of moving the area to the border.
        return ToInt(
            std::clamp(std::floor(at / static_cast<float>(side_)), -1.0f, static_cast<float>(count)));
    };
    const int rows = static_cast<int>(rows_.size());
    const int left = std::max(cell(area.left, kColumns), 0);
    const int right = std::min(cell(area.right, kColumns), kColumns - 1);
    if (left > right) return {0, -1, 0};
    // With y upwards the bottom gives the first row. The mask joins two shifts: columns 2 to 4 are
    // all bits from 2 up and all bits up to 4, so 11100 in binary. Both shifts stay within 0 to 63
    // because left <= right was checked.
    return {std::max(cell(area.bottom, rows), 0), std::min(cell(area.top, rows), rows - 1),
            ~std::uint64_t{0} << left & ~std::uint64_t{0} >> (kColumns - 1 - right)};
}

void Region::Add(const RectangleF& area) {
    const Cells cells = CellsOf(area);
    for (int row = cells.first; row <= cells.last; row++)
        rows_[row] |= cells.columns;
}

bool Region::Touches(const RectangleF& area) const noexcept {
    const Cells cells = CellsOf(area);
    for (int row = cells.first; row <= cells.last; row++) {
        if ((rows_[row] & cells.columns) != 0) return true;
    }
    return false;
}

RectangleF Region::Around(Vertices vertices) noexcept {
    if (vertices.empty()) return {};
    // Starts at the first vertex, since a start at zero would stretch each area to the origin.
    RectangleF area(vertices[0].x, vertices[0].y, vertices[0].x, vertices[0].y);
    for (const host::gpu::Vertex& vertex : vertices) {
        area = {std::min(area.left, vertex.x), std::max(area.top, vertex.y), std::max(area.right, vertex.x),
                std::min(area.bottom, vertex.y)};
    }
    return area;
}

// --- Drawing -----------------------------------------------------------------------------------------------

void Region::Open(const host::gpu::Color& ground) {
    open_.clear();
    for (int row = 0; row < static_cast<int>(rows_.size()); row++) {
        for (int column = 0; column < kColumns; column++) {
            // The shift brings in zeros from above, so a run ends at column 64 at the latest.
            const int count = std::countr_one(rows_[row] >> column);
            if (count == 0) continue;
            const host::gpu::Rect run{column * side_, row * side_, count * side_, side_};
            // A run right above a rectangle of the same columns makes it taller, so equal rows end
            // up as one rectangle and quads are cut into fewer pieces.
            const auto below = std::ranges::find_if(open_, [&](const host::gpu::Rect& rect) {
                return rect.x == run.x && rect.width == run.width && rect.y + rect.height == run.y;
            });
            if (below != open_.end())
                below->height += side_;
            else
                open_.push_back(run);
            // The loop's own step then skips one more column, which is known to be clear as it
            // ended the run.
            column += count;
        }
    }
    // The first pass replaces what was there, as blending is off; the second goes over the same
    // rectangles for the stencil. They don't overlap, so no pixel is added twice.
    for (const host::gpu::State& state : {host::gpu::State{.blend = host::gpu::Blend::Off},
                                          host::gpu::State{.stencil = host::gpu::Stencil::Add}}) {
        for (const auto& [x, y, width, height] : open_) {
            host::gpu::DrawRect(state,
                                {static_cast<float>(x), static_cast<float>(y), static_cast<float>(width),
                                 static_cast<float>(height)},
                                ground);
        }
    }
}

/// What stands upright is cut, the rest is left to the stencil, which a software driver tests last.
void Region::Draw(const host::gpu::State& state, Vertices quads, float dx, float dy, float dz) const {
    const auto matrix = host::gpu::Matrix::Translation(dx, dy, dz);
    host::gpu::State inside = state;
    inside.stencil = host::gpu::Stencil::Inside;
    for (std::size_t i = 0; i + 4 <= quads.size(); i += 4) {
        const auto quad = quads.subspan(i).first<4>();
        if (!Touches(Moved(Around(quad), dx, dy))) continue;
        const auto &a = quad[0], &b = quad[1], &d = quad[3];
        const bool upright = a.x == d.x && a.y == b.y && host::gpu::IsEven(quad);
        if (!upright || !IsPixelForPixel(quad, state.texture, dx, dy)) {
            host::gpu::Draw(inside, host::gpu::Primitive::Quads, quad, {}, matrix);
            continue;
        }
        // The pieces lie inside the region by themselves and are drawn with the caller's state,
        // without the stencil test. Rectangles that miss the quad give an empty stretch and are
        // passed over.
        for (const host::gpu::Rect& rect : open_) {
            const Stretch across = StretchOf(a.x + dx, b.x - a.x, rect.x, rect.width),
                          along = StretchOf(a.y + dy, d.y - a.y, rect.y, rect.height);
            if (across.from < across.to && along.from < along.to)
                host::gpu::Draw(state, host::gpu::Primitive::Quads, PartOf(quad, across, along), {}, matrix);
        }
    }
}

}  // namespace tarvex
