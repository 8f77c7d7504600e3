/*
 * Draws a text in up to three layers, a background, a dark shadow and then the text, taking a
 * width of 0 to mean that x and y are an anchor point and not a box.
 */
#include "framework/widgets/components/LabelComponent.h"

#include "base/graphics/Graphics.h"

#include <utility>

namespace tarvex::framework {

LabelComponent::LabelComponent(tarvex::Text name, tarvex::Text text)
    : ComponentBase(std::move(name)), Text(std::move(text)) {
    SetSize({0, 0});
    ForeColor = Graphics::BLACK;
}

void LabelComponent::OnDraw(Graphics& g, float x, float y, float width, float /*height*/) {
    g.PushFont(FontSize);
    const Finally pop([&] { g.PopFont(); });
    // Measured after PushFont, since the width depends on the font; bold counts 2 more.
    const auto textWidth = static_cast<float>(g.StringWidth(Text) + (IsBold ? 2 : 0));
    const auto textHeight = static_cast<float>(FontSize);
    const bool boxed = width != 0;
    // Without a box the anchor is resolved here into the top left corner, because DrawString takes
    // none; DrawText gets the anchor itself.
    if (!boxed) {
        const PointF corner = Graphics::GetAnchorPositionF(x, y, textWidth, textHeight, Anchor);
        x = corner.X;
        y = corner.Y;
    }
    // An alpha of 0 means no background. With the default margin, a 40 by 12 text at (10, 10) gets
    // a 42 by 14 rectangle at (9, 9).
    if (Color(BackColor).A() != 0)
        g.FillRect(x + BackMargin.X, y + BackMargin.Y, BackMargin.Width + textWidth,
                   BackMargin.Height + textHeight, BackColor);
    const auto draw = [&](float dx, float dy) {
        if (boxed)
            g.DrawText(Text, x + dx, y + dy, width, Anchor);
        else
            g.DrawString(Text, x + dx, y + dy);
    };
    if (IsShadow) {
        g.SetColor(30, 30, 30);
        draw(1, 0);
        draw(1, 1);
        draw(0, 1);
    }
    g.SetColor(ForeColor);
    if (!IsBold)
        draw(0, 0);
    else if (boxed)
        g.DrawTextBold(Text, x, y, width, BoldColor, Anchor);
    else
        g.DrawStringBold(Text, x, y, BoldColor);
}

}  // namespace tarvex::framework
