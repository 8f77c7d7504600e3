#include "base/graphics/Font.h"

#include "base/graphics/StateStack.h"

#include <array>

namespace tarvex {

namespace {

int requestFontScale = 100;
StateStack<bool> localizeSettings;

}  // namespace

Font::Font() : fontScale_(requestFontScale) {
    SetSize(SIZE_SMALL);
}

void Font::SetSize(int size, bool usePreset) {
    static constexpr std::array kHeights{12, 24, 30};
    size_ = size;
    usePreset_ = usePreset;
    const bool preset = usePreset && size >= 0 && size < static_cast<int>(kHeights.size());
    usedSize_ = (preset ? kHeights[size] : size) * fontScale_ / 100;
}

void Font::AdjustFontSize() {
    if (fontScale_ == requestFontScale) return;
    fontScale_ = requestFontScale;
    SetSize(size_);
}

host::fonts::Style Font::GetHostStyle() const {
    host::fonts::Style style;
    style.size = usedSize_;
    style.bold = style_ == STYLE_BOLD;
    style.italic = style_ == STYLE_ITALIC;
    return style;
}

void Font::SetScale(int percent) {
    requestFontScale = percent;
}

void Font::PushLocalizeSetting(bool on) {
    localizeSettings.Push(on);
}

void Font::PopLocalizeSetting() {
    localizeSettings.Pop();
}

void Font::ClearLocalizeSettings() {
    localizeSettings.Clear();
}

}  // namespace tarvex
