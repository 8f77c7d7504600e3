#pragma once

#include "base/types/Rect.h"

namespace tarvex {

/// What one line of a sheet shows at one frame. Tests false when it shows nothing there.
struct Sprite {
    // Pictures that are none: shapes of W x H in the colour, and marks that start a depth group.
    static constexpr int TEXID_NONE = -1, TEXID_FRECT = -2, TEXID_RECT = -3, TEXID_LINE = -4;
    static constexpr int TEXID_HIDELINE = -8, TEXID_HIDERECT = -9;
    // Kinds of blending; any other is opaque.
    static constexpr int kTranslucent = 1, kAdditive = 2, kSubtractive = 3;

    int FrameNo = -1;
    int TexId = TEXID_NONE;          // the index of an image of the package
    int U = 0, V = 0, W = 0, H = 0;  // the part of it
    int TransX = 0, TransY = 0;      // from the point the sheet is drawn at
    bool ReverseU = false, ReverseV = false;
    int Blend = 0;
    int Color = 0;  // ARGB; its alpha is the opacity of what isn't opaque

    constexpr explicit operator bool() const noexcept { return FrameNo >= 0; }
    constexpr bool IsImage() const noexcept { return TexId >= 0; }
    constexpr bool IsBlended() const noexcept { return Blend >= kTranslucent && Blend <= kSubtractive; }
    constexpr bool IsShape() const noexcept { return TexId <= TEXID_FRECT && TexId >= TEXID_LINE; }
    constexpr bool IsMark() const noexcept { return TexId == TEXID_HIDELINE || TexId == TEXID_HIDERECT; }
    constexpr Rect GetRect() const noexcept { return {TransX, TransY, W, H}; }
    friend constexpr bool operator==(const Sprite&, const Sprite&) noexcept = default;
};

}  // namespace tarvex
