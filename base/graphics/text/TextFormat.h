#pragma once

#include "base/graphics/Font.h"
#include "base/port/Core.h"

#include <optional>

namespace tarvex {

/// Another size and place for a text in all languages but Japanese, written as "size,x,y,anchor". Parts may
/// be empty. A sign before x or y changes the place that the screen gives: "16,+10,*1.5,2".
class TextFormat {
  public:
    TextFormat() = default;
    /// Throws FormatException for a part that is no number.
    explicit TextFormat(const Text& format);
    /// Each format is read once and kept.
    static const TextFormat* Create(const Text& format);

    /// -1: keeps the size.
    int GetFont() const noexcept { return font_; }
    float GetX(float x) const { return x_ ? x_->Apply(x) : x; }
    float GetY(float y) const { return y_ ? y_->Apply(y) : y; }
    /// Replaces the directions that the format names.
    int GetAnchor(int anchor) const noexcept;

  private:
    struct Place {
        char16_t operation;  // 0: the value itself
        int value;           // tenths

        float Apply(float given) const;
    };
    static std::optional<Place> ReadPlace(const Text& part);

    int font_ = -1;
    std::optional<Place> x_, y_;
    int anchor_ = -1;
};

/// While it lives, the font has the size that a text gets in this language: that of its format, or the
/// smaller one of translated texts. Nothing drawn meanwhile shrinks once more.
class [[nodiscard]] TextPlacement {
  public:
    TextPlacement(Font& font, const TextFormat* lf);
    /// Moves the text accordingly.
    TextPlacement(Font& font, const TextFormat* lf, float& x, float& y, int& anchor);
    TextPlacement(const TextPlacement&) = delete;
    TextPlacement& operator=(const TextPlacement&) = delete;
    ~TextPlacement();

  private:
    Font& font_;
    const Font saved_;
    float lowered_ = 0;  // to the middle of the line
    bool locked_ = false;
};

}  // namespace tarvex
