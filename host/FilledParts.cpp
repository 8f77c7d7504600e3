/*
 * Cuts the picture into level strips, narrows each to its filled columns and joins neighbours of
 * the same extent.
 */
#include "host/FilledParts.h"

#include <algorithm>

namespace host::gpu {

std::vector<Rect> FindFilledParts(std::span<const Pixel> pixels, int width, int height) {
    constexpr int kMostStrips = 16, kLeastSide = 8;
    if (std::min(width, height) < kLeastSide) return {};
    std::vector<Rect> strips;
    // Rounded up, so that there are at most 16 strips: 100 rows give steps of 7 and 15 strips.
    const int step = std::max((height + kMostStrips - 1) / kMostStrips, 4);
    int area = 0;
    for (int bottom = 0; bottom < height; bottom += step) {
        const int top = std::min(bottom + step, height);
        int left = width, right = 0;
        // One row beyond each end is read too, because smoothing carries a pixel at the edge into
        // the neighbouring strip.
        for (int y = std::max(bottom - 1, 0); y < std::min(top + 1, height); y++) {
            const auto row = pixels.subspan(static_cast<std::size_t>(y) * width, width);
            const auto filled = [](const Pixel& pixel) { return pixel.a != 0; };
            const auto first = static_cast<int>(std::ranges::find_if(row, filled) - row.begin());
            if (first == width) continue;
            const auto last = std::find_if(row.rbegin(), row.rend(), filled);
            left = std::min(left, first);
            // One past the last filled pixel: with 3 to 5 filled, first is 3 and this is 6.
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
    // For 64 by 64 pixels the limit is 3072 of 4096.
    if (area > width * height / 4 * 3) strips.clear();
    return strips;
}

}  // namespace host::gpu
