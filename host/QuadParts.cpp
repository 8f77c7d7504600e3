#include "host/QuadParts.h"

#include <algorithm>
#include <cmath>

namespace host::gpu {

std::vector<Rect> FindFilledParts(std::span<const Pixel> pixels, int width, int height) {
    constexpr int kMostStrips = 16, kLeastSide = 8;
    if (std::min(width, height) < kLeastSide) return {};
    std::vector<Rect> strips;
    const int step = std::max((height + kMostStrips - 1) / kMostStrips, 4);
    int area = 0;
    for (int bottom = 0; bottom < height; bottom += step) {
        const int top = std::min(bottom + step, height);
        int left = width, right = 0;
        for (int y = std::max(bottom - 1, 0); y < std::min(top + 1, height); y++) {
            const auto row = pixels.subspan(static_cast<std::size_t>(y) * width, width);
            const auto filled = [](const Pixel& pixel) { return pixel.a != 0; };
            const auto first = static_cast<int>(std::ranges::find_if(row, filled) - row.begin());
            if (first == width) continue;
            const auto last = std::find_if(row.rbegin(), row.rend(), filled);
            left = std::min(left, first);
            right = std::max(right, static_cast<int>(row.rend() - last));
        }
        if (left >= right) continue;
        left = std::max(left - 1, 0);
        right = std::min(right + 1, width);
        area += (right - left) * (top - bottom);
        if (!strips.empty() && strips.back().x == left && strips.back().width == right - left &&
            strips.back().y + strips.back().height == bottom)
            strips.back().height = top - strips.back().y;
        else
            strips.push_back({left, bottom, right - left, top - bottom});
    }
    if (area > width * height / 4 * 3) strips.clear();
    return strips;
}

bool IsEven(std::span<const Vertex, 4> quad) {
    const Vertex &a = quad[0], &b = quad[1], &c = quad[2], &d = quad[3];
    return a.x + c.x == b.x + d.x && a.y + c.y == b.y + d.y && a.z == b.z && b.z == c.z && c.z == d.z &&
           a.u == d.u && b.u == c.u && a.v == b.v && c.v == d.v && a.color == b.color && b.color == c.color &&
           c.color == d.color;
}

std::array<Vertex, 4> PartOf(std::span<const Vertex, 4> quad, Stretch across, Stretch along) {
    const Vertex &a = quad[0], &b = quad[1], &d = quad[3];
    const auto corner = [&](float x, float y) {
        // The edges of the whole have to stay exactly where they are.
        const auto mix = [&](float Vertex::*part) {
            const float first = a.*part, right = std::lerp(first, b.*part, x),
                        up = std::lerp(first, d.*part, y);
            return b.*part == first ? up : d.*part == first ? right : right + (up - first);
        };
        return Vertex{mix(&Vertex::x), mix(&Vertex::y), a.z, mix(&Vertex::u), mix(&Vertex::v), a.color};
    };
    return {corner(across.from, along.from), corner(across.to, along.from), corner(across.to, along.to),
            corner(across.from, along.to)};
}

}  // namespace host::gpu
