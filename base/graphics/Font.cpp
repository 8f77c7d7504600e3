/*
 * Works out the pixel size of a font, finds the typeface for the current language and measures
 * text. Scale, offset, screen scale, typeface and localization settings are shared by all fonts,
 * while a Font holds its own size and a copy of the scale that it was sized with. Measuring
 * translates the text first, then either hands it to TextLayout or takes the plain width of the
 * run. Changes of the font scale or the screen scale also empty the layout cache, whose
 * measurements rest on them.
 */
#include "base/graphics/Font.h"

#include "base/graphics/Graphics.h"
#include "base/graphics/StateStack.h"
#include "base/graphics/text/TextFormat.h"
#include "base/graphics/text/TextLayout.h"
#include "base/port/Config.h"
#include "base/port/UiThread.h"
#include "base/text/Language.h"

#include <algorithm>
#include <array>

namespace tarvex {

namespace {

int requestFontScale = 100;
float requestFontOffset = 0, screenScale = 100;
StateStack<bool> localizeSettings;
int localizeLocks = 0;
std::optional<host::fonts::FontId> typeface;  // of the current language

host::fonts::FontId LoadTypeface() {
    using namespace host::fonts;
    static constexpr char kPath[] = "Fonts/default";
    const std::string code = Language::GetLanguageCode().ToLower().Trim().ToUtf8();
    // For "zh-hant-tw" the tries are Fonts/default-zh-hant, Fonts/default-zh and Fonts/default. A
    // code without a hyphen makes the first suffix empty, and it is skipped.
    const std::size_t region = code.find('-');
    // The most specific one first.
    for (const std::string& suffix :
         {region == code.npos ? "" : code.substr(0, code.find('-', region + 1)), code.substr(0, region)}) {
        if (suffix.empty()) continue;
        if (const FontId font = Load(kPath + ("-" + suffix)); font != FontId::None) return font;
    }
    return Load(kPath);
}

bool IsKoreanOrChinese() {
    const Text code = Language::GetLanguageCode();
    if (code.Length() < 2) return false;
    const Text language = code.Substring(0, 2).ToLower();  // no copy, as one of "en-US" would be
    return language == u"ko" || language == u"zh";
}

}  // namespace

Font::Font() : fontScale_(requestFontScale) {
    SetSize(SIZE_SMALL);
}

void Font::SetSize(int size, bool usePreset) {
    static constexpr std::array kHeights{12, 24, 30};
    size_ = size;
    usePreset_ = usePreset;
    // Sizes 0 to 2 pick a preset height, others are heights themselves. At a scale of 150, size 1
    // gives 24 * 150 / 100 = 36 and size 20 gives 30; fractions are cut off.
    const bool preset = usePreset && size >= 0 && size < static_cast<int>(kHeights.size());
    usedSize_ = (preset ? kHeights[size] : size) * fontScale_ / 100;
}

void Font::SetHeight(int pixels) noexcept {
    // The height is taken as it is, without the font scale that SetSize multiplies in.
    size_ = usedSize_ = pixels;
    usePreset_ = false;
}

void Font::AdjustFontSize() {
    // SetScale changes only the shared request. A font that already exists keeps its old size
    // until it comes through here.
    if (fontScale_ == requestFontScale) return;
    fontScale_ = requestFontScale;
    SetSize(size_);
}

host::fonts::Style Font::GetHostStyle() const {
    // Loaded on first use and kept for all fonts; after ReloadTypeface the next call picks one for
    // the language of that moment.
    if (!typeface) typeface = LoadTypeface();
    host::fonts::Style style;
    style.font = *typeface;
    style.size = usedSize_;
    style.bold = style_ == STYLE_BOLD;
    style.italic = style_ == STYLE_ITALIC;
    return style;
}

void Font::ReloadTypeface() {
    typeface.reset();
}

void Font::Draw(Graphics& g, const Text& text, float x, float y) const {
    RunOnUiThread([&] {
        g.PushFont(*this);
        const Finally pop([&] { g.PopFont(); });
        g.DrawString(text, x, y);
    });
}

// --- Widths ------------------------------------------------------------------------------------------------

float Font::PlainWidth(std::u16string_view text) const {
    host::fonts::Style style = GetHostStyle();
    // Letters are measured at the size they have on the screen, and the width is scaled back. At
    // 150 percent a size of 12 is measured at 18, and a result of 90 is returned as 60. The small
    // addend keeps a float just under a whole number from losing a pixel.
    style.size = ToInt(screenScale * static_cast<float>(style.size) / 100 + 0.001f);
    return host::fonts::Width(style, text) * 100 / screenScale;
}

int Font::StringWidth(const TextFormat* lf, const Text& text) const {
    return ToInt(StringWidthF(lf, text) + 0.01f);
}

float Font::StringWidthF(const TextFormat* lf, const Text& text) const {
    if (!text) return 0;
    const Text translated = Language::TranslateText(text);
    if (Graphics::PeekAutoTextLayout() && translated.Contains(u"<")) return StringWidthF2(lf, translated);
    return RunOnUiThread([&] {
        // The placement gets a copy, so this font stays unchanged, and the width is taken from
        // that copy while the placement is alive.
        Font font = *this;
        const TextPlacement placement(font, lf);
        return font.PlainWidth(Language::UnicodeToChanakya(translated));
    });
}

int Font::StringWidth2(const TextFormat* lf, const Text& text) const {
    return ToInt(StringWidthF2(lf, text) + 0.01f);
}

float Font::StringWidthF2(const TextFormat* lf, const Text& text) const {
    return text ? RunOnUiThread([&] { return TextLayout::StringWidthF(lf, *this, text); }) : 0;
}

void Font::SetScreenScale(float percent) {
    // Written as a negation so that NaN is turned away along with zero and negative values.
    if (!(percent > 0) || percent == screenScale) return;
    screenScale = percent;
    TextLayout::ClearCache();
}

// --- What languages ask for --------------------------------------------------------------------------------

void Font::SetScale(int percent) {
    percent = std::clamp(percent, 1, 1000);
    if (percent == requestFontScale) return;
    requestFontScale = percent;
    TextLayout::ClearCache();
}

void Font::SetOffset(float offset) {
    requestFontOffset = offset;
}

float Font::GetOffset() const {
    // The offset is meant for letters of 12 pixels and grows with the size: 2 becomes 4 at 24
    // pixels.
    return requestFontOffset * static_cast<float>(usedSize_) / 12;
}

bool Font::IsNeedLocalizeScale() const {
    // A lock overrules everything else; without one the innermost pushed setting goes before the
    // one in Config.
    return localizeLocks == 0 && usedSize_ > 5 &&
           localizeSettings.Top().value_or(Config::LOCALIZE_FONT_SCALE) && !Language::Japanese();
}

int Font::GetLocalizeScale() const {
    const float factor = Config::ASIA_FONT_SCALE && IsKoreanOrChinese() ? 0.98f : 0.83f;
    // A size of 12 gives 0.83 * 12 + 0.1 = 10.06, so 10. A size of 9 may not fall below 8.
    const int size = ToInt(factor * static_cast<float>(usedSize_) + 0.1f);
    return usedSize_ <= 9 ? std::max(size, usedSize_ - 1) : size;  // small letters stay legible
}

void Font::PushLocalizeSetting(bool on) {
    localizeSettings.Push(on);
}

void Font::PopLocalizeSetting() {
    localizeSettings.Pop();
}

void Font::LockLocalizeSetting() {
    localizeLocks++;
}

void Font::UnlockLocalizeSetting() {
    // Held at zero because a negative count would fail the test in IsNeedLocalizeScale and act
    // like a lock.
    localizeLocks = std::max(localizeLocks - 1, 0);
}

void Font::ClearLocalizeSettings() {
    localizeSettings.Clear();
    localizeLocks = 0;
}

}  // namespace tarvex
