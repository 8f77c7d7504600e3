#pragma once

#include "base/types/Color.h"
#include "base/types/Point.h"

#include <array>

namespace tarvex {

/// What Graphics knows without any state: its constants, and the arithmetic of colours and anchors.
class DrawingBasics {
  public:
    static constexpr int AQUA = -16711681, BLACK = -16777216, BLUE = -16776961, FUCHSIA = -65281;
    static constexpr int GRAY = -8355712, GREEN = -16744448, LIME = -16711936, MAROON = -8388608;
    static constexpr int NAVY = -16777088, OLIVE = -8355840, PURPLE = -8388480, RED = -65536;
    static constexpr int SILVER = -4144960, TEAL = -16744320, WHITE = -1, YELLOW = -256;

    static constexpr int FLIP_NONE = 0, FLIP_HORIZONTAL = 1, FLIP_VERTICAL = 2, FLIP_ROTATE = 3;
    static constexpr int FLIP_ROTATE_LEFT = 4, FLIP_ROTATE_RIGHT = 5;

    static constexpr int ANCHOR_LEFT = 1, ANCHOR_CENTER = 2, ANCHOR_RIGHT = 4;
    static constexpr int ANCHOR_TOP = 16, ANCHOR_MIDDLE = 32, ANCHOR_BOTTOM = 64;
    static constexpr int kDefaultAnchor = ANCHOR_LEFT | ANCHOR_TOP;

    static constexpr int OP_REPL = 0, OP_ADD = 1, OP_SUB = 2;
    static constexpr int BLEND_NONE = 0, BLEND_COLOR = 1, BLEND_LIGHT = 2, BLEND_GRAYSCALE = 3;

    static constexpr float DefaultImageExpand = 0.24f;
    static constexpr int DepthBits = 24;

    /// The components are clamped to 0..255.
    static constexpr int GetColorOfRGB(int r, int g, int b, int a = 255) noexcept {
        return Color(r, g, b, a);
    }
    struct ARGB {
        int A, R, G, B;
    };
    static constexpr ARGB GetColorElements(int color) noexcept {
        const Color c = color;
        return {c.A(), c.R(), c.G(), c.B()};
    }
    static constexpr ColorF ArgbToColor(int argb) noexcept { return Color(argb); }
    static constexpr ColorF RgbToColor(int rgb) noexcept { return Color(rgb | BLACK); }
    static constexpr int ColorToArgb(const ColorF& color) noexcept { return Color(color); }
    static constexpr int ColorToRgb(const ColorF& color) noexcept { return Color(color) | BLACK; }
    /// The constants above are colours already.
    static constexpr int GetColorOfName(int name) noexcept { return name; }

    /// The top-left corner of a box that is placed at (x, y) by the anchor.
    static constexpr Point GetAnchorPosition(int x, int y, int width, int height, int anchor) noexcept {
        return {x - Anchored(width, width / 2, anchor), y - Anchored(height, height / 2, anchor >> 4)};
    }
    static constexpr PointF GetAnchorPositionF(float x, float y, float width, float height,
                                               int anchor) noexcept {
        return {x - Anchored(width, static_cast<float>(ToInt(width * 0.5f)), anchor),
                y - Anchored(height, static_cast<float>(ToInt(height * 0.5f)), anchor >> 4)};
    }

    // What drawing code for the old handsets asks about; here all of it works, and nothing needs preparing.
    static constexpr bool CheckAlphaRectEnable() noexcept { return true; }
    static constexpr bool CheckTransparentImageEnable() noexcept { return true; }
    static constexpr bool IsRenderModeEnable() noexcept { return true; }
    static constexpr int GetDepthBits() noexcept { return DepthBits; }
    static constexpr std::nullptr_t GetGraphics() noexcept { return nullptr; }
    static constexpr std::array<int, 4> GetSharpnessInfo() noexcept { return {}; }
    static void Lock() noexcept {}
    static void Unlock(bool /*forced*/) noexcept {}
    static void CopyArea(int /*x*/, int /*y*/, int /*width*/, int /*height*/, int /*dx*/,
                         int /*dy*/) noexcept {}
    static void SetPictoColorEnabled(bool /*enable*/) noexcept {}
    static void SetSharpnessEnable(bool /*enable*/, int /*quality*/ = 0, int /*width*/ = 0,
                                   int /*height*/ = 0) noexcept {}
    static void disposeSharpnessBuffer() noexcept {}

  private:
    template <class T>
    static constexpr T Anchored(T size, T half, int anchor) noexcept {
        return (anchor & ANCHOR_CENTER) != 0 ? half : (anchor & ANCHOR_RIGHT) != 0 ? size : T(0);
    }
};

}  // namespace tarvex
