#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace tarvex::framework {

/// A frame of a sheet that waits for its turn in a ZRender.
struct ZObject {
    struct LayerInfo {
        int index, length = 1;
    };
    struct AlphaInfo {
        int op, src, dst;  // as in Graphics::SetRenderMode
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
};

/// What is to be drawn in the order of its depth. It keeps its memory from frame to frame.
class ZRender {
  public:
    void Clear() noexcept { objects_.clear(); }
    void Draw(const ZObject& object) { objects_.push_back(object); }
    /// Equals stay in the order in which they were given.
    void Zsort() { std::ranges::stable_sort(objects_, {}, &ZObject::Depth); }
    std::span<const ZObject> Objects() const noexcept { return objects_; }

  private:
    std::vector<ZObject> objects_;
};

}  // namespace tarvex::framework
