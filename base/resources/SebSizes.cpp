/*
 * Fills areas of a given size from small pictures: a single line, bars of three parts and boxes of
 * nine. DrawRectLayer with wrap modes does the filling, running FillAxis down and, for each piece,
 * across. Bars and boxes first work out from the parts' rects where each part goes, then fill or
 * draw them there. Parts hides whether these are successive frames or successive lines of one
 * frame. A box is a middle row with a bar above and below it.
 */
#include "base/graphics/Graphics.h"
#include "base/resources/Image.h"
#include "base/resources/Seb.h"
#include "base/types/Size.h"

#include <algorithm>
#include <optional>

namespace tarvex {

namespace {

using Wrap = Seb::WrapModes;

/// Calls piece(start, length, source start, source length) for the pieces that fill one axis.
template <class Piece>
void FillAxis(Wrap wrap, float length, int size, Piece piece) {
    // Repeat and Clamp keep the pixels' size, the others stretch one piece over the length. For a
    // size of 16 and a length of 40, Repeat gives 16, 16 and 8, Clamp gives 16 and then the last
    // pixel over 24, and Scale gives all 16 over 40. Ratio cuts a picture that is longer than the
    // length and stretches a shorter one.
    const bool keepsSize = wrap == Wrap::Repeat || wrap == Wrap::Clamp;
    // Needs a size above 0: with 0 a repeated piece would have no length and start would stand
    // still. A length of 0 or less gives no pieces.
    for (float start = 0; start < length;) {
        const float rest = length - start;
        const float source =
            wrap == Wrap::Scale ? static_cast<float>(size) : std::min(rest, static_cast<float>(size));
        const float drawn = keepsSize ? source : rest;
        // The small addition keeps a float just under a whole number from losing a pixel: 15.9995
        // counts as 16.
        piece(start, drawn, 0, ToInt(source + 0.001f));
        start += drawn;
        if (wrap == Wrap::Clamp && start < length) {
            piece(start, length - start, size - 1, 1);
            return;
        }
    }
}

/// The parts that a bar or a box is made of: whole frames, or lines of one frame.
struct Parts {
    Seb& seb;
    int frame;
    // -1 makes From step through whole frames; from 0 on it steps through the lines of the one
    // frame.
    int line = -1;

    bool AreLines() const noexcept { return line >= 0; }
    Parts From(int i) const noexcept {
        return AreLines() ? Parts{seb, frame, line + i} : Parts{seb, frame + i};
    }
    /// Of the first one.
    Rect GetRect() const { return AreLines() ? seb.GetBRect(frame, line) : seb.GetBRect(frame); }
    void Draw(Graphics& g, const PointF& pos) const { seb.Draw(g, pos.X, pos.Y, frame, line); }
    void Fill(Graphics& g, const PointF& pos, float width, float height, Wrap horizontal = Wrap::Repeat,
              Wrap vertical = Wrap::Repeat) const {
        seb.DrawRectLayer(g, pos.X, pos.Y, width, height, frame, std::max(line, 0), horizontal, vertical);
    }
};

/// Where a part of a bar lies along it and across it.
struct Extent {
    float start, length, end;
    float across, breadth;
};

enum class Axis { Horizontal, Vertical };

/// Where the parts of a bar are drawn, counted from the bar's position: X along it, Y across it.
struct BarPlaces {
    PointF start, middle, end;
    float middleLength;
};

// A start that reaches before its origin hangs outside the bar, and so does the end. Frames are placed by
// their origins, lines by their corners. s, m and e are the start, the middle and the end.

BarPlaces PlaceFrames(float length, const Extent& s, const Extent& e) {
    // The ends have their origins at 0 and at length, and the middle runs between their inner
    // edges. With a start from -8 to 4, an end from -4 to 8 and a length of 100, it begins at 4
    // and is -4 + 100 - 4 = 92 long.
    if (s.start < 0) return {{0, 0}, {s.end, 0}, {length, 0}, e.start + length - s.end};
    return {{0, 0}, {s.length, 0}, {length - e.length, 0}, length - s.length - e.length};
}

BarPlaces PlaceLines(float length, const Extent& s, const Extent& m, const Extent& e, Axis axis,
                     bool hasThickness) {
    // Drawing adds a line's own place in the sheet again, so it is taken off here: the end then
    // begins right at length.
    if (s.start < 0) return {{0, -s.across}, {s.end, -m.across}, {length - e.start, -e.across}, length};
    // The same cancelling: a middle at 8 in the sheet, behind a start of 8, gets 0 and is drawn at
    // 8. An end at 24, 8 long, gets 68 in a length of 100 and is drawn at 92.
    const float middleAt = s.length - m.start, endAt = length - e.start - e.length;
    const float inner = length - s.length - e.length;
    if (axis == Axis::Horizontal)
        return {{-s.start, -s.across}, {middleAt, -m.across}, {endAt, -e.across}, inner};
    if (hasThickness) return {{-s.start, 0}, {s.end, -m.across}, {endAt, 0}, inner};
    return {{-s.start, 0}, {middleAt, 0}, {endAt, 0}, inner};
}

/// A start, a middle that fills, and an end. Without a thickness each has its own; with one (-1: that of the
/// middle) they are scaled to it.
void DrawBar(Graphics& g, float x, float y, float length, const Parts& parts, Axis axis,
             std::optional<float> thickness = {}) {
    const Graphics::LocalCoordination together(g, x, y);
    const bool vertical = axis == Axis::Vertical;
    const auto extent = [&](int i) -> Extent {
        const RectF r(parts.From(i).GetRect());
        return vertical ? Extent{r.Y, r.Height, r.Bottom(), r.X, r.Width}
                        : Extent{r.X, r.Width, r.Right(), r.Y, r.Height};
    };
    const Extent start = extent(0), middle = extent(1), end = extent(2);
    // A bar with its ends inside can't be shorter than both: 10 with ends of 8 becomes 16, which
    // leaves a middle of 0.
    if (start.start >= 0) length = std::max(length, start.length + end.length);
    if (thickness == -1) thickness = middle.breadth;
    const BarPlaces places = parts.AreLines()
                                 ? PlaceLines(length, start, middle, end, axis, thickness.has_value())
                                 : PlaceFrames(length, start, end);

    const auto at = [&](const PointF& place) {
        return vertical ? PointF(x + place.Y, y + place.X) : PointF(x + place.X, y + place.Y);
    };
    // For a vertical bar, along and across change places. An across of -1 makes DrawRectLayer use
    // the line's own size.
    const auto fill = [&](int i, const PointF& place, float along, Wrap wrap) {
        const float across = thickness.value_or(-1);
        if (vertical)
            parts.From(i).Fill(g, at(place), across, along, Wrap::Scale, wrap);
        else
            parts.From(i).Fill(g, at(place), along, across, wrap, Wrap::Scale);
    };
    // Comes first, so that the ends lie over it. The check also keeps out a length of -1, which
    // DrawRectLayer would take for the picture's own size.
    if (places.middleLength > 0) fill(1, places.middle, places.middleLength, Wrap::Repeat);
    if (thickness) {
        fill(0, places.start, start.length, Wrap::Scale);
        fill(2, places.end, end.length, Wrap::Scale);
    } else {
        parts.From(0).Draw(g, at(places.start));
        parts.From(2).Draw(g, at(places.end));
    }
}

/// Counted from the box's position.
struct BoxPlaces {
    PointF left{}, centre{}, right{};  // of the middle row
    float edgeHeight;
    SizeF centreSize;
    float top = 0, bottom, width;  // of the two bars
};

BoxPlaces PlaceBox(float w, float h, const Parts& parts) {
    const auto rect = [&](int i) { return RectF(parts.From(i).GetRect()); };
    const RectF tl = rect(0), tr = rect(2), bl = rect(6);
    // The top left corner decides for the whole box. DrawBar decides again by the first part of
    // each row, so parts 0 and 6 have to agree.
    if (tl.X < 0) {
        BoxPlaces outside{.left{0, tl.Bottom()},
                          .right{w, tr.Bottom()},
                          .edgeHeight = h,
                          .centreSize{w, h},
                          .bottom = h,
                          .width = w};
        if (parts.AreLines()) {
            outside.right.X -= tr.X;
            // DrawBar brings a line's top to the bar's y, so the part that hangs above is put
            // back: with tl.Y at -8 the bar begins 8 higher.
            outside.top = tl.Y;
        } else {
            // From the bottom of the upper corner to the top of the lower one: with tl ending at 4
            // and bl.Y at -4, a height of 60 leaves 52.
            outside.edgeHeight = bl.Y + h - tl.Bottom();
        }
        return outside;
    }

    // In 100 by 60 with corners of 8 by 8 the centre is 84 by 44, and the lower bar is at 52. A
    // box too small for its corners grows: at a width of 10 the centre is 0 wide and the bars are
    // 16.
    const SizeF centre(std::max(w - tl.Width - tr.Width, 0.0f), std::max(h - tl.Height - bl.Height, 0.0f));
    const float right = tl.Width + centre.Width;
    BoxPlaces inside{.edgeHeight = centre.Height,
                     .centreSize = centre,
                     .bottom = tl.Height + centre.Height,
                     .width = right + tr.Width};
    if (parts.AreLines()) {  // they have their places in the sheet
        inside.right = {right - rect(5).X, 0};
    } else {
        inside.left = {0, tl.Height};
        inside.centre = {tl.Width, tl.Height};
        inside.right = {right, tr.Height};
    }
    return inside;
}

/// Nine parts, row by row. Like bars, the corners lie inside the box or hang outside it.
void DrawBox(Graphics& g, float x, float y, float width, float height, const Parts& parts) {
    const Graphics::LocalCoordination together(g, x, y);
    const BoxPlaces places = PlaceBox(width, height, parts);
    const PointF at(x, y);
    // Hanging corners can bring the height down to -1, which would mean the picture's own height
    // to DrawRectLayer; this check keeps it out. The sides do use -1, for their own width.
    if (places.edgeHeight >= 1) {
        parts.From(3).Fill(g, at + places.left, -1, places.edgeHeight);
        if (places.centreSize.Width >= 1)
            parts.From(4).Fill(g, at + places.centre, places.centreSize.Width, places.centreSize.Height);
        parts.From(5).Fill(g, at + places.right, -1, places.edgeHeight);
    }
    DrawBar(g, x, y + places.top, places.width, parts, Axis::Horizontal);
    DrawBar(g, x, y + places.bottom, places.width, parts.From(6), Axis::Horizontal);
}

}  // namespace

// --- One line ----------------------------------------------------------------------------------------------

void Seb::DrawRectLayer(Graphics& g, float x, float y, float width, float height, int frame, int layer,
                        WrapModes horizontalWrap, WrapModes verticalWrap) {
    const Sprite sprite = GetSprite(frame, layer);
    const bool filled = sprite.TexId == Sprite::TEXID_FRECT;
    // The size check also guards FillAxis, which wouldn't end with a size of 0.
    if (!(filled || sprite.IsImage()) || sprite.W <= 0 || sprite.H <= 0) return;

    const auto length = [](float given, int size, WrapModes wrap) {
        // -1 stands for the picture's own size in each mode. With Ratio the value is a percentage:
        // 50 of 40 pixels is 20.
        if (given == -1) return static_cast<float>(size);
        return wrap == WrapModes::Ratio ? static_cast<float>(size) * given / 100 : given;
    };
    const Graphics::LocalCoordination together(g, x, y);
    x += static_cast<float>(sprite.TransX);
    y += static_cast<float>(sprite.TransY);
    if (filled) g.SetColor(sprite.Color | Graphics::BLACK);
    const Ref<Image>& image = GetImage(Images(), sprite.TexId);
    FillAxis(verticalWrap, length(height, sprite.H, verticalWrap), sprite.H,
             [&](float top, float drawnHeight, int v, int h) {
                 FillAxis(horizontalWrap, length(width, sprite.W, horizontalWrap), sprite.W,
                          [&](float left, float drawnWidth, int u, int w) {
                              // A last sliver can come out with no source pixels; an image then
                              // skips it, while a filled rectangle needs no source.
                              if (filled)
                                  g.FillRect(x + left, y + top, drawnWidth, drawnHeight);
                              else if (w > 0 && h > 0)
                                  g.DrawScaledImage(image, x + left, y + top, drawnWidth, drawnHeight,
                                                    sprite.U + u, sprite.V + v, w, h);
                          });
             });
}

void Seb::DrawRect(Graphics& g, float x, float y, float width, float height, int frame,
                   WrapModes horizontalWrap, WrapModes verticalWrap) {
    DrawRectLayer(g, x, y, width, height, frame, 0, horizontalWrap, verticalWrap);
}

void Seb::DrawRepeat(Graphics& g, float x, float y, float width, float height, int frame) {
    DrawRepeatLayer(g, x, y, width, height, frame, 0);
}

void Seb::DrawRepeatLayer(Graphics& g, float x, float y, float width, float height, int frame, int layer) {
    DrawRectLayer(g, x, y, width, height, frame, layer, WrapModes::Repeat, WrapModes::Repeat);
}

void Seb::DrawRatio(Graphics& g, float x, float y, float widthRatio, float heightRatio, int frame) {
    for (int layer = 0; layer < GetLayersNum(); layer++)
        DrawRatioLayer(g, x, y, widthRatio, heightRatio, frame, layer);
}

void Seb::DrawRatioLayer(Graphics& g, float x, float y, float widthRatio, float heightRatio, int frame,
                         int layer) {
    // Written this way round, the check turns NaN away, too.
    if (!(widthRatio > 0 && heightRatio > 0)) return;
    const Rect rect = GetBRect(frame, layer);
    const auto whole = [](int size, float ratio) {
        return static_cast<float>(ToInt(static_cast<float>(size) * ratio / 100));
    };
    DrawRepeatLayer(g, x, y, whole(rect.Width, widthRatio), whole(rect.Height, heightRatio), frame, layer);
}

// --- Bars and boxes ----------------------------------------------------------------------------------------

void Seb::DrawHorizontal(Graphics& g, float x, float y, float width, int head) {
    DrawBar(g, x, y, width, {*this, head}, Axis::Horizontal);
}
void Seb::DrawHorizontalRect(Graphics& g, float x, float y, float width, float height, int head) {
    DrawBar(g, x, y, width, {*this, head}, Axis::Horizontal, height);
}
void Seb::DrawHorizontalLayer(Graphics& g, float x, float y, float width, int frame, int headLayer) {
    DrawBar(g, x, y, width, {*this, frame, headLayer}, Axis::Horizontal);
}
void Seb::DrawHorizontalRectLayer(Graphics& g, float x, float y, float width, float height, int frame,
                                  int headLayer) {
    DrawBar(g, x, y, width, {*this, frame, headLayer}, Axis::Horizontal, height);
}
void Seb::DrawVertical(Graphics& g, float x, float y, float height, int head) {
    DrawBar(g, x, y, height, {*this, head}, Axis::Vertical);
}
void Seb::DrawVerticalRect(Graphics& g, float x, float y, float width, float height, int head) {
    // The height is the bar's length here and the width its thickness.
    DrawBar(g, x, y, height, {*this, head}, Axis::Vertical, width);
}
void Seb::DrawVerticalLayer(Graphics& g, float x, float y, float height, int frame, int headLayer) {
    DrawBar(g, x, y, height, {*this, frame, headLayer}, Axis::Vertical);
}
void Seb::DrawVerticalRectLayer(Graphics& g, float x, float y, float width, float height, int frame,
                                int headLayer) {
    DrawBar(g, x, y, height, {*this, frame, headLayer}, Axis::Vertical, width);
}
void Seb::DrawRect(Graphics& g, float x, float y, float width, float height, int head) {
    // Without wrap modes the same name means a box of nine frames from head on; the overload with
    // them fills from a single line.
    DrawBox(g, x, y, width, height, {*this, head});
}
void Seb::DrawRectLayer(Graphics& g, float x, float y, float width, float height, int frame, int headLayer) {
    DrawBox(g, x, y, width, height, {*this, frame, headLayer});
}

}  // namespace tarvex
