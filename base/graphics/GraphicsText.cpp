#include "base/graphics/Graphics.h"

namespace tarvex {

void Graphics::ResetText() {
    fontStack_.Clear();
    Font::ClearLocalizeSettings();
    font_.Init();
}

void Graphics::SetFont(const Font& font) {
    font_ = font;
    font_.AdjustFontSize();
}

void Graphics::PushFont(int fontSize) {
    Font font = font_;
    font.SetSize(fontSize);
    PushFont(font);
}

void Graphics::PopFont() {
    if (const auto saved = fontStack_.Pop()) SetFont(*saved);
}

void Graphics::DrawString(const TextFormat*, const Text& text, float x, float y, int, OptionalColor color) {
    host::fonts::Style style = font_.GetHostStyle();
    const ColorF c = ArgbToColor(color.value_or(color_));
    style.color = {c.r, c.g, c.b, c.a};
    const PointF p = GetTransPoint(x, y);
    DrawLabel(style, text, p.X, p.Y);
}

}  // namespace tarvex
