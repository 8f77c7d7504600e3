#pragma once

#include "base/types/Point.h"
#include "base/types/Rect.h"

#include <array>
#include <optional>
#include <vector>

namespace tarvex {

class Graphics;
class SurfaceBase;

/// A developer's ruler. With shift held the mouse draws rectangles that show their place and size in units of
/// the game, moves their corners, and with its right button takes them away.
class PaintMode {
  public:
    using Corners = std::array<PointF, 2>;  // opposite ones
    struct Handle {
        std::size_t rect, corner;  // clockwise from the top left
        friend bool operator==(const Handle&, const Handle&) = default;
    };

    /// It is switched on and shift is held: the mouse is no finger.
    static bool HasMouse();
    /// Once a touch cycle.
    void Update(const SurfaceBase& surface);
    void Draw(Graphics& g, const SurfaceBase& surface) const;
    const std::vector<Corners>& Rects() const noexcept { return rects_; }

    /// The nearest within 6 units.
    std::optional<Handle> GetSelectPaintPoint(const PointF& at) const;
    static Rect GetPaintRect(const Corners& corners);
    static std::array<PointF, 4> GetPaintHandlePoint(const Corners& corners);

  private:
    void Grab(const Handle& handle);

    std::vector<Corners> rects_;
    std::optional<std::size_t> current_;  // its second corner follows the mouse
};

}  // namespace tarvex
