#pragma once

#include "base/port/Core.h"
#include "base/types/Point.h"

#include <algorithm>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace tarvex {
class Graphics;
}

namespace tarvex::framework {

/// A frame of a sheet that waits for its turn in a ZRender.
struct ZObject {
    struct LayerInfo {
        int index, length = 1;
    };
    struct AlphaInfo {
        int op, src, dst;  // as in Graphics::SetRenderMode

        constexpr AlphaInfo(int operation, int srcAlpha, int dstAlpha) noexcept
            : op(operation), src(std::min(srcAlpha, 255)), dst(std::min(dstAlpha, 255)) {}
    };
    struct BlendInfo {
        int mode, color = 0;
    };

    int Type = 0, Id = 0;
    int Depth = 0;  // the lowest is drawn first
    int Seb = 0, Frame = 0;
    float X = 0, Y = 0;
    std::optional<LayerInfo> Layer{};
    std::optional<AlphaInfo> Alpha{};
    std::optional<BlendInfo> Blend{};
    bool Dark = false;

    /// Turns the three settings off.
    void Init() noexcept {
        Layer.reset();
        Alpha.reset();
        Blend.reset();
    }
};

/// What is to be drawn in the order of its depth. It keeps its memory from frame to frame.
/// Nothing in this game uses it.
class ZRender {
  public:
    void Clear() noexcept { objects_.clear(); }
    void Draw(const ZObject& object) { objects_.push_back(object); }
    /// Layer -1: all of them.
    void Draw(int type, int id, float depth, int seb, int frame, int x, int y, bool dark = false,
              int layer = -1) {
        const PointF at = Point(x, y);
        Draw({.Type = type,
              .Id = id,
              .Depth = ToInt(depth),
              .Seb = seb,
              .Frame = frame,
              .X = at.X,
              .Y = at.Y,
              .Dark = dark});
        if (layer != -1) objects_.back().Layer = {layer};
    }
    /// Below 0 when x comes first.
    static std::int64_t Compare(const ZObject& x, const ZObject& y) noexcept {
        return std::int64_t{x.Depth} - y.Depth;
    }
    /// Equals stay in the order in which they were given.
    void Zsort() {
        std::ranges::stable_sort(objects_,
                                 [](const ZObject& x, const ZObject& y) { return Compare(x, y) < 0; });
    }
    /// Draws nothing: an entry has only the number of its sheet, and only the owner knows the package.
    void DrawZSortObjects(Graphics& /*g*/, int /*typeBits*/ = -1) const noexcept {}
    std::span<const ZObject> Objects() const noexcept { return objects_; }

  private:
    std::vector<ZObject> objects_;
};

}  // namespace tarvex::framework
