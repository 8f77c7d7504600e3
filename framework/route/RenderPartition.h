#pragma once

#include "base/types/Rect.h"

namespace tarvex::framework {

/// A piece of a sprite: what of it to draw at which depth.
struct RenderPartition {
    float Depth = 0;
    RectF Clip;

    RenderPartition(float depth, float left, float top, float right, float bottom) noexcept
        : Depth(depth), Clip(left, top, right - left, bottom - top) {}
};

}  // namespace tarvex::framework
