#pragma once

#include "base/types/Rect.h"

#include <array>

namespace tarvex::framework {

/// A piece of a sprite: what of it to draw at which depth.
struct RenderPartition {
    float Depth = 0;
    RectF Clip;

    RenderPartition() = default;
    RenderPartition(float depth, float left, float top, float right, float bottom) noexcept
        : Depth(depth), Clip(left, top, right - left, bottom - top) {}
};

/// The pieces of one sprite: `for (const RenderPartition& piece : person.GetRenderPartition(seb, frame))`
class RenderPartitions {
  public:
    void Add(const RenderPartition& piece) { pieces_.at(count_++) = piece; }

    const RenderPartition* begin() const noexcept { return pieces_.data(); }
    const RenderPartition* end() const noexcept { return pieces_.data() + count_; }
    std::size_t size() const noexcept { return count_; }
    const RenderPartition& operator[](std::size_t index) const { return pieces_.at(index); }

  private:
    std::array<RenderPartition, 3> pieces_;  // to the left, to the right, and between them
    std::size_t count_ = 0;
};

}  // namespace tarvex::framework
