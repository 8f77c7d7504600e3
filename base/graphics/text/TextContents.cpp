/*
 * Holds a label with its own size, colours and style, and draws it through a Graphics. The
 * constructors hand over to the longest one, and those that fill in a default mark it in their own
 * bodies. Draw leaves the label as it is: it shrinks a copy of the context's font, pushes it for
 * the drawing and pops it on the way out.
 */
#include "base/graphics/text/TextContents.h"

#include "base/graphics/Graphics.h"

namespace tarvex {

TextContents::TextContents(tarvex::Text text) : TextContents(std::move(text), kBlack) {
    isColorDefault_ = true;
}

TextContents::TextContents(tarvex::Text text, int color) : TextContents(std::move(text), color, 12) {
    isSizeDefault_ = true;
}

TextContents::TextContents(tarvex::Text text, int color, int size)
    : TextContents(std::move(text), color, Styles::Plain, 0, size) {
    isStyleDefault_ = true;
}

TextContents::TextContents(tarvex::Text text, int color, Styles style, int color2)
    : TextContents(std::move(text), color, style, color2, 12) {
    isSizeDefault_ = true;
}

TextContents::TextContents(tarvex::Text text, int color, Styles style, int color2, int size)
    : Text(std::move(text)), fontSize_(size), color_(color) {
    // Clears isStyleDefault_ and overwrites Color2. So the given second colour has to follow it,
    // and a shorter constructor sets its mark only after this one has finished.
    SetStyle(style);
    if (color2 != 0) Color2 = color2;
}

TextContents::TextContents(const Graphics& g, tarvex::Text label)
    : TextContents(std::move(label), g.GetColor(), g.GetFont().GetSize()) {}

TextContents::TextContents(const Graphics& g, tarvex::Text label, Styles style, int color2)
    : TextContents(std::move(label), g.GetColor(), style, color2, g.GetFont().GetSize()) {}

void TextContents::SetStyle(Styles style) noexcept {
    isBold_ = style == Styles::Bold;
    isShadow_ = style == Styles::Shadow;
    isStyleDefault_ = false;
    Color2 = style == Styles::Bold ? kBlack : style == Styles::Shadow ? kShadow : 0;
}

void TextContents::Draw(Graphics& g, float x, float y, int anchor) const {
    if (!Text) return;
    Font font = g.GetFont();
    font.SetSize(fontSize_);
    // Sizes below 3 are presets, and larger.
    for (int size = fontSize_ < 3 ? font.GetHeight() : fontSize_;
         WidthMax > 0 && size > 3 && font.StringWidth(Text) > WidthMax;) {
        font.SetSize(--size);
        // Half a unit for each size lost keeps a text placed by its top near the middle of its
        // line: from 12 down to 9, it moves 1.5 down.
        if ((anchor & (Graphics::ANCHOR_MIDDLE | Graphics::ANCHOR_BOTTOM)) == 0) y += 0.5f;
    }
    g.PushFont(font);
    const Finally pop([&] { g.PopFont(); });
    if (isShadow_) {
        for (const PointF& offset : {PointF(1, 0), PointF(1, 1), PointF(0, 1)})
            g.DrawString(Text, x + offset.X, y + offset.Y, anchor, kShadow);
    }
    g.SetColor(color_);
    if (isBold_)
        g.DrawStringBold(Text, x, y, Color2, anchor);
    else
        g.DrawString(Text, x, y, anchor);
}

}  // namespace tarvex
