#pragma once

#include <span>
#include <vector>

#include "host/Bitmap.h"
#include "host/Gpu.h"

namespace host::gpu {

// Strips that hold every pixel of the picture that isn't clear, and one more on each side for smoothing.
// Empty if they would save little.
std::vector<Rect> FindFilledParts(std::span<const Pixel> pixels, int width, int height);

}  // namespace host::gpu
