#pragma once

#include "base/port/Core.h"

namespace tarvex {

class Graphics;

/// A label with its size, colour and style. Remembers which of them its maker left to the owner.
/// Nothing in this game uses it.
class TextContents {
  public:
    enum class Styles { Plain, Bold, Shadow };

    TextContents(tarvex::Text text = nullptr);
    TextContents(tarvex::Text text, int color);
    TextContents(tarvex::Text text, int color, int size);
    /// A second colour of 0 is the usual one of the style.
    TextContents(tarvex::Text text, int color, Styles style, int color2);
    TextContents(tarvex::Text text, int color, Styles style, int color2, int size);
    /// In the colour and the font size of the context.
    TextContents(const Graphics& g, tarvex::Text label);
    TextContents(const Graphics& g, tarvex::Text label, Styles style, int color2 = 0);

    tarvex::Text Text;
    int Color2 = kBlack;  // of the outline or the shadow
    int WidthMax = 0;     // a wider text is drawn smaller; below 1: no limit

    int FontSize() const noexcept { return fontSize_; }
    void SetFontSize(int size) noexcept {
        fontSize_ = size;
        isSizeDefault_ = false;
    }
    int Color() const noexcept { return color_; }
    void SetColor(int argb) noexcept {
        color_ = argb;
        isColorDefault_ = false;
    }
    Styles Style() const noexcept {
        return isBold_ ? Styles::Bold : isShadow_ ? Styles::Shadow : Styles::Plain;
    }
    void SetStyle(Styles style) noexcept;
    /// Each by itself, and without a change of Color2: a text may have both.
    bool IsBold() const noexcept { return isBold_; }
    void SetBold(bool bold) noexcept { isBold_ = bold; }
    bool IsShadow() const noexcept { return isShadow_; }
    void SetShadow(bool shadow) noexcept { isShadow_ = shadow; }

    bool IsSizeDefault() const noexcept { return isSizeDefault_; }
    bool IsColorDefault() const noexcept { return isColorDefault_; }
    bool IsStyleDefault() const noexcept { return isStyleDefault_; }

    friend bool operator==(const TextContents& a, const tarvex::Text& b) noexcept { return a.Text == b; }
    tarvex::Text ToString() const { return Text ? Text : tarvex::Text(u""); }

    void Draw(Graphics& g, float x, float y, int anchor) const;

  private:
    static constexpr int kBlack = 0xFF << 24, kShadow = 64 << 24;

    int fontSize_ = 12, color_ = kBlack;
    bool isBold_ = false, isShadow_ = false;
    bool isSizeDefault_ = false, isColorDefault_ = false, isStyleDefault_ = false;
};

}  // namespace tarvex
