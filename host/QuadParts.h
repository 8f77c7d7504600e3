#pragma once

#include <array>
#include <optional>
#include <span>
#include <vector>

#include "host/Bitmap.h"
#include "host/Gpu.h"

namespace host::gpu {

// Rectangles that hold every pixel of the picture that isn't clear, and one more on each side for smoothing.
// Empty if they would save little.
std::vector<Rect> FindFilledParts(std::span<const Pixel> pixels, int width, int height);

// Whether the quad is a parallelogram in one colour, whose sides are those of its picture.
bool IsEven(std::span<const Vertex, 4> quad);

// A part of an even quad: where it begins and ends between the first corner and the second, and between the
// first and the last, from 0 to 1.
struct Stretch {
    float from, to;
};
std::array<Vertex, 4> PartOf(std::span<const Vertex, 4> quad, Stretch across, Stretch along);

// For a quad that shows each texel of a picture as one pixel: its pixels, and how far the texels lie from
// them.
struct Cutout {
    Rect pixels;
    int dx, dy;
};
std::optional<Cutout> CutoutOf(std::span<const Vertex, 4> quad, int width, int height);

}  // namespace host::gpu
