#pragma once

#include "base/graphics/Rectangle.h"
#include "base/types/Point.h"
#include "host/Gpu.h"

#include <optional>
#include <vector>

namespace tarvex {

class Graphics;

/// Where speech balloons may be drawn: inside a clip and beside the things that they must not cover.
class BalloonArea {
  public:
    void SetClip(float x, float y, float width, float height) {
        clip_ = RectangleF(x, y, x + width, y + height);
    }
    void AddMask(float x, float y, float width, float height) {
        masks_.emplace_back(x, y, x + width, y + height);
    }
    /// From drawing coordinates to pixels of the target.
    void MapToTarget(const Graphics& g);

    /// What a balloon with this box may be drawn in; none when it is hidden. Both count from the balloon's
    /// anchor in its own units; clip and masks are, after `m`, where the anchor lies and a unit has that
    /// scale.
    std::optional<RectangleF> Find(RectangleF box, const PointF& anchor, float scale,
                                   const host::gpu::Matrix& m = {}) const;

  private:
    std::optional<RectangleF> clip_;
    std::vector<RectangleF> masks_;
};

}  // namespace tarvex
