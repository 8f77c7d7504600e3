#pragma once

#include <cstdint>
#include <vector>

namespace host {

struct Pixel {
    std::uint8_t r = 0, g = 0, b = 0, a = 0;

    friend bool operator==(const Pixel&, const Pixel&) = default;
};

// A picture in memory: straight (not premultiplied) alpha, the bottom row first, as the GPU keeps it.
struct Bitmap {
    int width = 0, height = 0;
    std::vector<Pixel> pixels;

    Pixel& At(int x, int y) { return pixels[static_cast<std::size_t>(y) * width + x]; }
    const Pixel& At(int x, int y) const { return pixels[static_cast<std::size_t>(y) * width + x]; }
};

}  // namespace host
