/*
 * Paints a text layout already cut into blocks of letters, buttons and pictographs. Draw first has
 * the blocks rebuilt if the stamp has changed, sets matrix and clip, then hands the blocks in
 * order to DrawBlock with the units still to be revealed; pictographs go on to DrawPictograph. The
 * scroll is taken off y and also passed along by itself, so that the box test can work with
 * distances from the top of the box. draw_ counts the calls and drives the animation of
 * pictographs.
 */
#include "base/graphics/Graphics.h"
#include "base/graphics/text/TextLayout.h"
#include "base/resources/Image.h"
#include "base/resources/ResourceManager.h"
#include "base/resources/Seb.h"
#include "base/resources/SpriteBlend.h"
#include "base/text/Language.h"

#include <algorithm>
#include <cmath>

namespace tarvex {

void TextLayout::Draw(Graphics& g, float dx, float dy, int scrollV) {
    if (stamp_ != currentStamp_) MakeTextBlocks();

    // Letters keep their shape when the picture is squeezed, so the way from one to the next does, too.
    const PointF scale = g.CheckLocalMatrix() ? g.GetTransScale() : PointF(1, 1);
    const bool narrow = scale.Y < scale.X;
    if (narrow) g.PushMatrix(Matrix::Scale(scale.Y / scale.X, 1));
    // These guards run in reverse order of their making, so the clip is popped before the matrix
    // it was set under.
    const Finally popMatrix([&] {
        if (narrow) g.PopMatrix();
    });
    const Graphics::LocalCoordination together(g, dx, dy);

    DrawBox(g, dx, dy);
    if (overArea_) {
        // A height of 0 or less gets no extra room, so the -1 for "no limit" reaches ClipRect
        // unchanged.
        const float room = Language::Japanese() || height_ <= 0 ? 0.0f : 2.0f;
        g.ClipRect(dx, dy, width_, height_ + room, true);
    }
    const Finally popClip([&] {
        if (overArea_) g.PopClip();
    });
    const Temporarily encoded(Language::UnicodeToChanakyaEnable, false);
    // pos_ counts thousandths of a unit: at 2500 two units show, and the third waits for 3000.
    int units = pos_ / 1000;
    for (const TextBlock& block : blocks_) {
        if (units < 1) break;
        // A block is given all the units left and afterwards uses up its own. With 5 units and
        // blocks of 3 and 4, the first is drawn whole and the second gets 2.
        DrawBlock(g, block, dx, dy - static_cast<float>(scrollV), static_cast<float>(scrollV), units);
        units -= block.Units();
    }
    // Stops at the largest int; a wrap to negative values would give DrawPictograph negative
    // frames.
    draw_ = port::SaturatingAdd(draw_, 1);
}

void TextLayout::DrawBox(Graphics& g, float x, float y) const {
    if (width_ <= 0 || height_ <= 0) return;
    const auto outline = [&](float distance, int color) {
        g.DrawRect2(x - distance, y - distance, width_ + 2 * distance, height_ + 2 * distance, color);
    };
    if (renderRectVisible_) outline(2, Graphics::LIME);
    if (textCheckSize_ == 0 || !autoScale_ || blocks_.empty()) return;
    const int own = font_.GetHeight(), size = GetRenderingFontSize();
    // A check size of -1 marks any shrinking. With a check size of 20, a font of 24 drawn at 18 is
    // marked and one drawn at 22 is not; a font of 16 drawn at 16 is not either, since nothing was
    // shrunk.
    if (size < (textCheckSize_ == -1 ? own : textCheckSize_) && size != own) {
        outline(2, Graphics::RED);
        outline(3, Graphics::RED);
    }
}

// Both distances count from the top of the box, with the scroll already taken off. Partial overlap
// is enough: in a box 100 high, a line from -10 to 14 is drawn and one from 101 on is not.
bool TextLayout::IsInBox(float top, float bottom) const noexcept {
    return height_ == -1 || (bottom >= 0 && top <= height_);
}

void TextLayout::DrawBlock(Graphics& g, const TextBlock& block, float x, float y, float scroll,
                           int units) const {
    const auto height = static_cast<float>(block.font.GetHeight());
    switch (block.kind) {
        case TextBlock::Kinds::Text: {
            const bool hidden = block.blink > 0 && block.blinkCount >= block.blink;
            if (block.text.IsEmpty() || hidden || !IsInBox(block.y - scroll, block.y - scroll + height))
                return;
            // Half of a surrogate pair is no letter yet.
            if (units > 0 && units < block.text.Length() && (block.text[units] & 0xFC00) == 0xDC00) units--;
            const Text text = units < block.text.Length() ? block.text.Substring(0, units) : block.text;
            g.PushFont(block.font);
            const Finally pop([&] { g.PopFont(); });
            const int color = onlyColor_.value_or(block.color);
            // A color forced on the whole layout, or a letter color that is not fully opaque,
            // drops the border.
            if (block.borderColor && !onlyColor_ && Color(color).A() == 255)
                g.DrawPlainStringBold(text, x + block.x, y + block.y, Graphics::kDefaultAnchor, color,
                                      *block.borderColor);
            else
                g.DrawPlainString(text, x + block.x, y + block.y, Graphics::kDefaultAnchor, color);
            return;
        }
        case TextBlock::Kinds::Button: {
            if (!DrawButton) return;
            // A font 24 high gives a shift of 13 across and 12 down and a scale of 0.5.
            g.PushMatrix(Matrix::Translate(height * 0.5f + 1, height * 0.5f));
            g.PushMatrix(Matrix::Scale(height / 48, height / 48));
            const Finally pop([&] {
                g.PopMatrix();
                g.PopMatrix();
            });
            DrawButton(g, std::trunc(x + block.x), std::trunc(y + block.y), block.params[0].value_or(0),
                       block.params[1].value_or(0));
            return;
        }
        case TextBlock::Kinds::Pictograph:
            DrawPictograph(g, block, x, y, scroll);
            return;
    }
}

void TextLayout::DrawPictograph(Graphics& g, const TextBlock& block, float x, float y, float scroll) const {
    // The block holds its pictograph weakly; the lock keeps it alive for this call, and one that
    // is gone draws nothing.
    const auto pictograph = block.pictograph.lock();
    if (!pictograph || !pictographVisible_) return;
    const Pictograph& picture = *pictograph;
    const Seb& seb = *picture.Seb;
    int frame = block.params[1].value_or(picture.Frame);
    // Frame -1 runs the animation. With a wait of 10 and 4 frames, draw count 25 shows frame 2 and
    // 40 starts again at 0. Both lower limits of 1 prevent a division by zero.
    if (frame == -1) {
        const int wait = std::max(block.params[2].value_or(picture.Wait), 1);
        frame = draw_ / wait % std::max(seb.GetMaxFrame(), 1);
    }
    const float unit = static_cast<float>(block.font.GetHeight()) / 12;
    // The letters of other languages stand one unit lower.
    const int lowered = Language::IsJapaneseStyleCalendar() ? 0 : 1;
    const float left = block.x + unit * static_cast<float>(block.params[3].value_or(picture.X));
    const float top = block.y + unit * static_cast<float>(block.params[4].value_or(picture.Y) + lowered);

    const Rect bounds = seb.GetBoundingRect(frame);
    if (!IsInBox(top - scroll + unit * static_cast<float>(bounds.Y),
                 top - scroll + unit * static_cast<float>(bounds.Bottom())))
        return;

    const bool turned = !picture.Transform.IsIdentity();
    if (turned) g.PushMatrix(picture.Transform);
    const Finally pop([&] {
        if (turned) g.PopMatrix();
    });
    // The 0.01 keeps a product just below a whole number from losing a pixel. With a unit of 1.5
    // and a Scale of 50, 16 pixels give 24 and then 12.
    const auto size = [&](int pixels) {
        return static_cast<float>(ToInt(unit * static_cast<float>(pixels) + 0.01f) * picture.Scale / 100);
    };
    for (int line = 0; line < seb.GetLayersNum(); line++) {
        const Sprite sprite = seb.GetSprite(frame, line);
        if (!sprite || !sprite.IsImage()) continue;
        const SpriteBlend blend(g, sprite);
        // Pushed and popped for each layer, so the tint of one does not reach the next.
        g.PushBlendMode();
        const Finally untint([&] { g.PopBlendMode(); });
        if (picture.EnableColor && !sprite.IsBlended()) g.SetBlendMode(Graphics::BLEND_LIGHT, block.color);
        g.DrawScaledImage(port::At(port::Checked(seb.Resource).img, sprite.TexId),
                          x + left + unit * static_cast<float>(sprite.TransX),
                          y + top + unit * static_cast<float>(sprite.TransY), size(sprite.W), size(sprite.H),
                          sprite.U, sprite.V, sprite.W, sprite.H);
    }
}

}  // namespace tarvex
