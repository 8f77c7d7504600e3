// Short forms for what the main screen draws again and again.
#pragma once

#include "base/graphics/Graphics.h"
#include "base/graphics/text/TextLayout.h"
#include "base/text/Language.h"
#include "game/player/AppData.h"
#include "game/resid/Res.h"
#include "resid/num.h"

namespace game::drawing {

enum Anchor {
    CENTER = Graphics::ANCHOR_CENTER,
    RIGHT = Graphics::ANCHOR_RIGHT,
    MIDDLE = Graphics::ANCHOR_MIDDLE,
    LEFT_MIDDLE = Graphics::ANCHOR_LEFT | MIDDLE,
    CENTER_MIDDLE = CENTER | MIDDLE,
    RIGHT_MIDDLE = RIGHT | MIDDLE,
    RIGHT_BOTTOM = RIGHT | Graphics::ANCHOR_BOTTOM
};

/// A sheet of digits in one of its colours.
struct Digits {
    int sheet, image;
};
inline constexpr Digits kSmallOrange{R::Num::NUM_5X7, Res::RESNUM_IMG::NUM_5X7_O};
inline constexpr Digits kBlueDigits{R::Num::NUM_8X10, Res::RESNUM_IMG::NUM_8X10_B};
inline constexpr Digits kYellowDigits{R::Num::NUM_8X10, Res::RESNUM_IMG::NUM_8X10_Y};
inline constexpr Digits kLargeWhite{R::Num::NUM_10X10, Res::RESNUM_IMG::NUM_10X10_W};

inline void Number(Graphics& g, Digits digits, const Text& text, const Point& at, int anchor) {
    AppData::DrawNumImage(g, digits.sheet, digits.image, text, at.X, at.Y, anchor);
}

inline void Label(Graphics& g, const Text& text, const Rect& box, int color, int anchor, int lineSpace = 0) {
    TextLayout::Draw(g, text, box.X, box.Y, box.Width, box.Height, color, lineSpace, anchor);
}

template <class Id>
void Sheet(Graphics& g, Id sheet, const Point& at, int frame = 0) {
    Res::GetSeb(sheet)->Draw(g, at.X, at.Y, frame);
}

/// Among what stands in the world.
template <class Id>
void SheetAtDepth(Graphics& g, Id sheet, const Point& at, float depth, int frame = 0) {
    Res::GetSeb(sheet)->Render(g, PointF(at.X, at.Y), depth, frame);
}

// These hold until their result goes out of scope.

[[nodiscard]] inline auto WithFont(Graphics& g, int size) {
    g.PushFont(size);
    return Finally([&g] { g.PopFont(); });
}
[[nodiscard]] inline auto WithAlpha(Graphics& g, int alpha) {
    g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
    return Finally([&g] { g.PopRenderMode(); });
}
[[nodiscard]] inline auto WithDepthOffset(Graphics& g, float offset) {
    g.PushDepthOffset(offset);
    return Finally([&g] { g.PopDepthOffset(); });
}

/// A bar from the first three lines of a sheet: its two ends, and its middle stretched between them.
inline void Bar(Graphics& g, const Seb& sheet, const Point& at, int middleWidth) {
    int x = at.X;
    for (int line = 0; line < 3; ++line) {
        const Sprite piece = sheet.GetSprite(0, line);
        const int width = line == 1 ? middleWidth : piece.W;
        g.DrawScaledImage(sheet.GetImage(piece.TexId), x, at.Y, width, piece.H, piece.U, piece.V, piece.W,
                          piece.H);
        x += width;
    }
}

}  // namespace game::drawing
