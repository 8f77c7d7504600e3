/*
 * Finds the parts of a picture worth drawing and cuts quads to fit. A picture is first reduced to
 * a coarse grid of filled cells, which is split again and again into rectangles for as long as
 * that saves enough pixels. The quad functions take four corners in order around the shape: one
 * tests whether it is regular enough to cut, one cuts a piece out, and one finds when it can be
 * copied pixel by pixel. PartOf relies on IsEven holding for its quad; CutoutOf checks that
 * itself.
 */
#include "host/QuadParts.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstdint>

namespace host::gpu {
namespace {

// Where a picture isn't clear, in cells of some pixels.
class Cells {
  public:
    // A row of cells is one 64-bit word with a bit for each column, so this can't grow without
    // another type for rows_.
    static constexpr int kMost = 64;  // on each side

    // The cell side is rounded up so that the longer side fits: 960 pixels give (960 + 63) / 64 =
    // 15, and 540 pixels across then take 36 columns.
    Cells(std::span<const Pixel> pixels, int width, int height)
        : side_((std::max(width, height) + kMost - 1) / kMost) {
        const auto isFilled = [&](int column, int row) {
            // Looks one pixel beyond the cell on each side, so a clear cell that touches a filled
            // pixel counts as filled and smoothing finds its neighbour.
            const int left = std::max(column * side_ - 1, 0),
                      right = std::min((column + 1) * side_ + 1, width);
            const int top = std::min((row + 1) * side_ + 1, height);
            for (int y = std::max(row * side_ - 1, 0); y < top; y++) {
                const auto line = pixels.subspan(static_cast<std::size_t>(y) * width + left, right - left);
                if (std::ranges::any_of(line, [](const Pixel& pixel) { return pixel.a != 0; })) return true;
            }
            return false;
        };
        for (int row = 0; row * side_ < height; row++) {
            for (int column = 0; column * side_ < width; column++)
                rows_[row] |= std::uint64_t{isFilled(column, row)} << column;
        }
    }

    // Cuts an area, in cells, for as long as that leaves out enough.
    void AddParts(const Rect& area, std::vector<Rect>& parts) const {
        constexpr int kPartCost = 250;  // as many pixels take as long as its corners
        const Rect whole = Trim(area);
        if (whole.width == 0) return;
        std::array<Rect, 2> best;
        // A cut has to save more than kPartCost: with cells of 15 pixels, leaving out one cell
        // saves 225 and isn't enough, two save 450 and are.
        int least = Pixels(whole) - kPartCost;
        const auto consider = [&](const Rect& a, const Rect& b) {
            const int cost = Pixels(Trim(a)) + Pixels(Trim(b));
            if (cost >= least) return;
            least = cost;
            best = {a, b};
        };
        const auto& [x, y, width, height] = whole;
        for (int i = 1; i < width; i++)
            consider({x, y, i, height}, {x + i, y, width - i, height});
        for (int i = 1; i < height; i++)
            consider({x, y, width, i}, {x, y + i, width, height - i});
        // The first piece of a cut is at least one cell wide, so a width of 0 means that no cut
        // was chosen.
        if (best[0].width == 0) {
            parts.push_back({x * side_, y * side_, width * side_, height * side_});
            return;
        }
        for (const Rect& part : best)
            AddParts(part, parts);
    }

  private:
    int Pixels(const Rect& area) const { return area.width * area.height * side_ * side_; }

    // Without the empty edges.
    Rect Trim(const Rect& area) const {
        // Sets the bits x to x + width - 1: x = 3 and width = 2 give binary 11000. The width must
        // not be 0, since a shift by 64 is undefined.
        const std::uint64_t columns = ~std::uint64_t{0} >> (kMost - area.width) << area.x;
        std::uint64_t filled = 0;
        int first = area.y + area.height, last = area.y;
        for (int y = area.y; y < area.y + area.height; y++) {
            if ((rows_[y] & columns) == 0) continue;
            filled |= rows_[y] & columns;
            first = std::min(first, y);
            last = y + 1;
        }
        if (filled == 0) return {};
        const int left = std::countr_zero(filled);
        return {left, first, kMost - std::countl_zero(filled) - left, last - first};
    }

    const int side_;
    std::array<std::uint64_t, kMost> rows_{};
};

}  // namespace

std::vector<Rect> FindFilledParts(std::span<const Pixel> pixels, int width, int height) {
    constexpr int kLeastSide = 8;
    if (std::min(width, height) < kLeastSide) return {};
    std::vector<Rect> parts;
    Cells(pixels, width, height).AddParts({0, 0, Cells::kMost, Cells::kMost}, parts);
    int area = 0;
    for (Rect& part : parts) {
        // The last cells may reach past the edge of the picture.
        part.width = std::min(part.width, width - part.x);
        part.height = std::min(part.height, height - part.y);
        area += part.width * part.height;
    }
    if (area > width * height / 4 * 3) parts.clear();
    return parts;
}

bool IsEven(std::span<const Vertex, 4> quad) {
    const Vertex &a = quad[0], &b = quad[1], &c = quad[2], &d = quad[3];
    // The diagonals of a parallelogram share their middle, so a + c equals b + d.
    return a.x + c.x == b.x + d.x && a.y + c.y == b.y + d.y && a.z == b.z && b.z == c.z && c.z == d.z &&
           a.u == d.u && b.u == c.u && a.v == b.v && c.v == d.v && a.color == b.color && b.color == c.color &&
           c.color == d.color;
}

std::array<Vertex, 4> PartOf(std::span<const Vertex, 4> quad, Stretch across, Stretch along) {
    const Vertex &a = quad[0], &b = quad[1], &d = quad[3];
    const auto corner = [&](float x, float y) {
        // The edges of the whole have to stay exactly where they are.
        const auto mix = [&](float Vertex::*part) {
            // std::lerp is exact at 0 and 1, but the sum in the last case may round, so it serves
            // only where both sides change the value: with first = 0, b = 100 and d = 20, the
            // middle is 50 + 10 = 60.
            const float first = a.*part, right = std::lerp(first, b.*part, x),
                        up = std::lerp(first, d.*part, y);
            return b.*part == first ? up : d.*part == first ? right : right + (up - first);
        };
        return Vertex{mix(&Vertex::x), mix(&Vertex::y), a.z, mix(&Vertex::u), mix(&Vertex::v), a.color};
    };
    return {corner(across.from, along.from), corner(across.to, along.from), corner(across.to, along.to),
            corner(across.from, along.to)};
}

std::optional<Cutout> CutoutOf(std::span<const Vertex, 4> quad, int width, int height) {
    struct Run {
        int first, end, distance;
    };
    const auto run = [](float from, float to, float fromTexel, float toTexel) -> std::optional<Run> {
        constexpr float kMost = 0.45f;  // else the middle of a pixel could show a neighbour
        if (from > to) {
            std::swap(from, to);
            std::swap(fromTexel, toTexel);
        }
        const float distance = std::round(fromTexel - from);
        // Both ends must be off by nearly the same whole number, which rules out scaling: 10.3 to
        // 20.3 showing texels 0 to 10 gives -10 with 0.3 left over.
        if (std::abs(fromTexel - from - distance) > kMost || std::abs(toTexel - to - distance) > kMost)
            return std::nullopt;
        // A pixel counts when its middle lies between the edges: 10.3 to 20.3 gives pixels 10 to
        // 19.
        const auto next = [](float edge) { return static_cast<int>(std::ceil(edge - 0.5f)); };
        return Run{next(from), next(to), static_cast<int>(distance)};
    };
    const Vertex &a = quad[0], &c = quad[2];
    // With sides along the axes, the opposite corners a and c describe the whole quad.
    if (!IsEven(quad) || a.x != quad[3].x || a.y != quad[1].y) return std::nullopt;
    const auto w = static_cast<float>(width), h = static_cast<float>(height);
    const std::optional<Run> x = run(a.x, c.x, a.u * w, c.u * w), y = run(a.y, c.y, a.v * h, c.v * h);
    if (!x || !y) return std::nullopt;
    return Cutout{{x->first, y->first, x->end - x->first, y->end - y->first}, x->distance, y->distance};
}

}  // namespace host::gpu
