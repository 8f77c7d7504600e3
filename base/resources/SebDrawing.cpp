/*
 * Draws the lines of a frame as images, rectangles and straight lines. The overloads settle the
 * frame, the layer and the set of images and pass them down to DrawFrame, which hands each sprite
 * to the one Draw that sets up the graphics state. Drawing by an anchor goes the same way, with
 * offset_ holding the shift while the call lasts. Overloads that show the current frame register
 * the sheet for animation before they read currentFrame_.
 */
#include "base/graphics/Graphics.h"
#include "base/resources/Image.h"
#include "base/resources/ResourceManager.h"
#include "base/resources/Seb.h"
#include "base/resources/SpriteBlend.h"

namespace tarvex {

namespace {

int Opaque(int color) noexcept {
    return color | Graphics::BLACK;
}

}  // namespace

void Seb::Draw(Graphics& g, float x, float y, std::span<const Ref<Image>> images,
               const ImageMap* customImages, const Sprite& sprite) {
    if (!sprite || !(sprite.IsImage() || sprite.IsShape())) return;

    const float dx = offset_.X + static_cast<float>(sprite.TransX),
                dy = offset_.Y + static_cast<float>(sprite.TransY);
    // With a local matrix in force the line's place goes into the matrix and x and y stay as
    // given; otherwise it is added to them.
    const bool moved = g.CheckLocalMatrix();
    if (moved) {
        g.PushMatrix(Matrix::Translate(dx, dy));
    } else {
        x += dx;
        y += dy;
    }
    const SpriteBlend blend(g, sprite);
    const int flip =
        (sprite.ReverseU ? Graphics::FLIP_HORIZONTAL : 0) | (sprite.ReverseV ? Graphics::FLIP_VERTICAL : 0);
    if (sprite.IsImage() && flip != 0) g.SetFlipMode(flip);
    // Runs on the early return for images, too, so that neither the flip nor the matrix reaches
    // the next sprite.
    const Finally restore([&] {
        if (sprite.IsImage() && flip != 0) g.SetFlipMode(Graphics::FLIP_NONE);
        if (moved) g.PopMatrix();
    });

    const auto width = static_cast<float>(sprite.W), height = static_cast<float>(sprite.H);
    if (sprite.IsImage()) {
        g.DrawImage(GetImage(images, sprite.TexId, customImages), x, y, sprite.U, sprite.V, sprite.W,
                    sprite.H);
        return;
    }
    // For a straight line W and H are the way to its far end: 10 and 0 draw a level one.
    g.SetColor(Opaque(sprite.Color));
    if (sprite.TexId == Sprite::TEXID_FRECT)
        g.FillRect(x, y, width, height);
    else if (sprite.TexId == Sprite::TEXID_RECT)
        g.DrawRect(x, y, width, height);
    else
        g.DrawLine(x, y, x + width, y + height, 1);
}

void Seb::DrawFrame(Graphics& g, float x, float y, std::span<const Ref<Image>> images,
                    const ImageMap* customImages, int frame, int layer) {
    // The frame is used as it comes, so callers wrap it beforehand where it needs that.
    if (layer != -1) {
        Draw(g, x, y, images, customImages, GetSprite(frame, layer));
        return;
    }
    for (const Sprite sprite : GetSprites(frame))
        Draw(g, x, y, images, customImages, sprite);
}

void Seb::DrawLines(Graphics& g, float x, float y, int frame, int layer) {
    DrawFrame(g, x, y, Images(), Resource ? &Resource->CustomImages : nullptr, frame, layer);
}

void Seb::Draw(Graphics& g, float x, float y, int frame, int layer) {
    DrawLines(g, x, y, WrapFrame(frame), layer);
}

void Seb::Draw(Graphics& g, float x, float y) {
    PushThisFrameRender();
    DrawLines(g, x, y, currentFrame_, -1);
}

void Seb::Draw(Graphics& g, float x, float y, std::span<const Ref<Image>> images,
               const ImageMap* customImages, int layer) {
    PushThisFrameRender();
    DrawFrame(g, x, y, images, customImages, currentFrame_, layer);
}

// --- By an anchor ------------------------------------------------------------------------------------------

PointF Seb::GetAnchorPosition(float x, float y, int frame, int anchor) const {
    // Taking off the rect's corner makes the anchor count from the frame's edges instead of the
    // sheet's origin: with rect.X at -8, an x of 0 becomes 8. An axis without a flag isn't shifted
    // here.
    const RectF rect(GetBRect(frame));
    constexpr int kHorizontal = Graphics::ANCHOR_LEFT | Graphics::ANCHOR_CENTER | Graphics::ANCHOR_RIGHT;
    constexpr int kVertical = Graphics::ANCHOR_TOP | Graphics::ANCHOR_MIDDLE | Graphics::ANCHOR_BOTTOM;
    if ((anchor & kHorizontal) != 0) x -= rect.X;
    if ((anchor & kVertical) != 0) y -= rect.Y;
    return Graphics::GetAnchorPositionF(x, y, rect.Width, rect.Height, anchor);
}

void Seb::DrawAnchor(Graphics& g, float x, float y, int anchor) {
    PushThisFrameRender();
    DrawAnchor(g, x, y, currentFrame_, -1, anchor);
}

void Seb::DrawAnchor(Graphics& g, float x, float y, int frame, int anchor) {
    DrawAnchor(g, x, y, frame, -1, anchor);
}

void Seb::DrawAnchor(Graphics& g, float x, float y, int frame, int layer, int anchor) {
    // Wrapped first, so that the frame measured is the frame drawn.
    frame = WrapFrame(frame);
    // Worked out for (0, 0), because Draw adds offset_ to x and y itself.
    offset_ = GetAnchorPosition(0, 0, frame, anchor);
    // Runs on exceptions, too; a shift left behind would move what the sheet draws later.
    const Finally clear([&] { ClearOffset(); });
    DrawLines(g, x, y, frame, layer);
}

}  // namespace tarvex
