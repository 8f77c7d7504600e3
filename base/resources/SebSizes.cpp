#include "base/graphics/Graphics.h"
#include "base/resources/Image.h"
#include "base/resources/Seb.h"

#include <algorithm>
#include <optional>

namespace tarvex {

namespace {

using Wrap = Seb::WrapModes;

/// While it lives, the parts of one thing are turned and scaled together.
class [[nodiscard]] Together {
  public:
    Together(Graphics& g, float& x, float& y) : g_(g), moved_(g.MoveLocalCoordination(x, y)) {}
    Together(const Together&) = delete;
    Together& operator=(const Together&) = delete;
    ~Together() {
        if (moved_) g_.EndLocalCoordination();
    }

  private:
    Graphics& g_;
    bool moved_;
};

/// Calls piece(start, length, source start, source length) for the pieces that fill one axis.
template <class Piece>
void FillAxis(Wrap wrap, float length, int size, Piece piece) {
    const bool keepsSize = wrap == Wrap::Repeat || wrap == Wrap::Clamp;
    for (float start = 0; start < length;) {
        const float rest = length - start;
        const float source =
            wrap == Wrap::Scale ? static_cast<float>(size) : std::min(rest, static_cast<float>(size));
        const float drawn = keepsSize ? source : rest;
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

/// A start, a middle that fills, and an end. Without a thickness each has its own; with one (-1: that of the
/// middle) they are scaled to it. A start that reaches before its origin hangs outside the bar, and so does
/// the end.
void DrawBar(Graphics& g, float x, float y, float length, const Parts& parts, bool vertical,
             std::optional<float> thickness = {}) {
    const Together together(g, x, y);
    const auto extent = [&](int i) -> Extent {
        const RectF r(parts.From(i).GetRect());
        return vertical ? Extent{r.Y, r.Height, r.Bottom(), r.X, r.Width}
                        : Extent{r.X, r.Width, r.Right(), r.Y, r.Height};
    };
    const Extent start = extent(0), middle = extent(1), end = extent(2);
    const bool outside = start.start < 0, lines = parts.AreLines();
    if (!outside) length = std::max(length, start.length + end.length);

    // Frames are placed by their origins, lines by their corners; but lines of a vertical bar that lies
    // inside keep their place across it, except for a middle of given thickness.
    const bool corners = lines && (outside || !vertical);
    const bool given = lines && !outside && vertical && thickness;
    float startAt = 0, middleAt = start.end, endAt = length, middleLength = length;
    if (!outside) {
        middleLength -= start.length + end.length;
        endAt -= end.length;
        if (!given) middleAt = start.length - (lines ? middle.start : 0);
        if (lines) startAt = -start.start;
    } else if (!lines) {
        middleLength += end.start - start.end;
    }
    if (lines) endAt -= end.start;

    const auto at = [&](float along, float across) -> PointF {
        return vertical ? PointF(x + across, y + along) : PointF(x + along, y + across);
    };
    const auto fill = [&](int i, const PointF& pos, float along, Wrap wrap) {
        const float across = *thickness == -1 ? middle.breadth : *thickness;
        vertical ? parts.From(i).Fill(g, pos, across, along, Wrap::Scale, wrap)
                 : parts.From(i).Fill(g, pos, along, across, wrap, Wrap::Scale);
    };

    if (middleLength > 0) {
        const PointF pos = at(middleAt, corners || given ? -middle.across : 0);
        if (thickness)
            fill(1, pos, middleLength, Wrap::Repeat);
        else
            vertical ? parts.From(1).Fill(g, pos, -1, middleLength)
                     : parts.From(1).Fill(g, pos, middleLength, -1);
    }
    const auto drawEnd = [&](int i, float along, const Extent& part) {
        const PointF pos = at(along, corners ? -part.across : 0);
        thickness ? fill(i, pos, part.length, Wrap::Scale) : parts.From(i).Draw(g, pos);
    };
    drawEnd(0, startAt, start);
    drawEnd(2, endAt, end);
}

/// Nine parts, row by row. Like bars, the corners lie inside the box or hang outside it.
void DrawBox(Graphics& g, float x, float y, float width, float height, const Parts& parts) {
    const Together together(g, x, y);
    const auto rect = [&](int i) { return RectF(parts.From(i).GetRect()); };
    const RectF topLeft = rect(0), topRight = rect(2), bottomLeft = rect(6);
    const bool lines = parts.AreLines();

    PointF left(x, y), centre(x, y), right(x + width, y);
    float centreWidth = width, centreHeight = height, edge = height;
    float top = y, bottom = y + height;
    if (topLeft.X < 0) {
        left.Y += topLeft.Bottom();
        right.Y += topRight.Bottom();
        if (lines) {
            right.X -= topRight.X;
            top += topLeft.Y;
        } else {
            edge += bottomLeft.Y - topLeft.Bottom();
        }
    } else {
        width = std::max(width, topLeft.Width + topRight.Width);
        height = std::max(height, topLeft.Height + bottomLeft.Height);
        centreWidth = width - topLeft.Width - topRight.Width;
        centreHeight = edge = height - topLeft.Height - bottomLeft.Height;
        right.X = x + width - topRight.Width;
        bottom = y + height - bottomLeft.Height;
        if (lines) {
            right.X -= rect(5).X;
        } else {
            left.Y += topLeft.Height;
            centre = {x + topLeft.Width, y + topLeft.Height};
            right.Y += topRight.Height;
        }
    }

    if (edge >= 1) {
        parts.From(3).Fill(g, left, -1, edge);
        if (centreWidth >= 1) parts.From(4).Fill(g, centre, centreWidth, centreHeight);
        parts.From(5).Fill(g, right, -1, edge);
    }
    DrawBar(g, x, top, width, parts, false);
    DrawBar(g, x, bottom, width, parts.From(6), false);
}

}  // namespace

// --- One line ----------------------------------------------------------------------------------------------

void Seb::DrawRectLayer(Graphics& g, float x, float y, float width, float height, int frame, int layer,
                        WrapModes horizontalWrap, WrapModes verticalWrap) {
    const Sprite sprite = GetSprite(frame, layer);
    const bool filled = sprite.TexId == Sprite::TEXID_FRECT;
    if (!(filled || sprite.IsImage()) || sprite.W <= 0 || sprite.H <= 0) return;

    const auto length = [](float given, int size, WrapModes wrap) {
        if (given == -1) return static_cast<float>(size);
        return wrap == WrapModes::Ratio ? static_cast<float>(size) * given / 100 : given;
    };
    const Together together(g, x, y);
    x += static_cast<float>(sprite.TransX);
    y += static_cast<float>(sprite.TransY);
    if (filled) g.SetColor(sprite.Color | Graphics::BLACK);
    const Ref<Image>& image = GetImage(Images(), sprite.TexId);
    FillAxis(verticalWrap, length(height, sprite.H, verticalWrap), sprite.H,
             [&](float top, float drawnHeight, int v, int h) {
                 FillAxis(horizontalWrap, length(width, sprite.W, horizontalWrap), sprite.W,
                          [&](float left, float drawnWidth, int u, int w) {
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
    if (!(widthRatio > 0 && heightRatio > 0)) return;
    const Rect rect = GetBRect(frame, layer);
    const auto whole = [](int size, float ratio) {
        return static_cast<float>(ToInt(static_cast<float>(size) * ratio / 100));
    };
    DrawRepeatLayer(g, x, y, whole(rect.Width, widthRatio), whole(rect.Height, heightRatio), frame, layer);
}

// --- Bars and boxes ----------------------------------------------------------------------------------------

void Seb::DrawHorizontal(Graphics& g, float x, float y, float width, int head) {
    DrawBar(g, x, y, width, {*this, head}, false);
}
void Seb::DrawHorizontalRect(Graphics& g, float x, float y, float width, float height, int head) {
    DrawBar(g, x, y, width, {*this, head}, false, height);
}
void Seb::DrawHorizontalLayer(Graphics& g, float x, float y, float width, int frame, int headLayer) {
    DrawBar(g, x, y, width, {*this, frame, headLayer}, false);
}
void Seb::DrawHorizontalRectLayer(Graphics& g, float x, float y, float width, float height, int frame,
                                  int headLayer) {
    DrawBar(g, x, y, width, {*this, frame, headLayer}, false, height);
}
void Seb::DrawVertical(Graphics& g, float x, float y, float height, int head) {
    DrawBar(g, x, y, height, {*this, head}, true);
}
void Seb::DrawVerticalRect(Graphics& g, float x, float y, float width, float height, int head) {
    DrawBar(g, x, y, height, {*this, head}, true, width);
}
void Seb::DrawVerticalLayer(Graphics& g, float x, float y, float height, int frame, int headLayer) {
    DrawBar(g, x, y, height, {*this, frame, headLayer}, true);
}
void Seb::DrawVerticalRectLayer(Graphics& g, float x, float y, float width, float height, int frame,
                                int headLayer) {
    DrawBar(g, x, y, height, {*this, frame, headLayer}, true, width);
}
void Seb::DrawRect(Graphics& g, float x, float y, float width, float height, int head) {
    DrawBox(g, x, y, width, height, {*this, head});
}
void Seb::DrawRectLayer(Graphics& g, float x, float y, float width, float height, int frame, int headLayer) {
    DrawBox(g, x, y, width, height, {*this, frame, headLayer});
}

}  // namespace tarvex
