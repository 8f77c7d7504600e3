#pragma once

#include "base/types/Point.h"

#include <array>

namespace tarvex {

/// Where an image is placed, how it is scaled and turned, in whole numbers of 1/4096.
/// Nothing in this game uses it.
struct ImageTransform {
    int x = 0, y = 0;
    float scaleX = 1, scaleY = 1;
    float rotate = 0;  // degrees
    // Both are turned and scaled with the image.
    int localX = 0, localY = 0;
    int imageTransX = 0, imageTransY = 0;
    float imageScaleX = 1, imageScaleY = 1;

    /// Rows of [a, b, tx] and [c, d, ty].
    std::array<int, 6> GetTransform() const;
    /// Where the local offset ends up.
    Point GetPoint() const;
    static Point GetPoint(int x, int y, float scaleX, float scaleY, float rotate, int localX, int localY) {
        return ImageTransform{x, y, scaleX, scaleY, rotate, localX, localY}.GetPoint();
    }
};

}  // namespace tarvex
