#pragma once

#include "base/port/Core.h"
#include "host/Fonts.h"

namespace tarvex {

class Graphics;
class TextFormat;

/// A size, a style and a face for texts, and the measuring of texts in them. What language packs ask of all
/// fonts (their scale, smaller texts in translations) is class-wide.
class Font {
  public:
    static constexpr int SIZE_SMALL = 0, SIZE_MEDIUM = 1, SIZE_LARGE = 2;  // 12, 24 and 30 pixels
    static constexpr int STYLE_PLAIN = 0, STYLE_BOLD = 1, STYLE_ITALIC = 2;
    static constexpr int FACE_SYSTEM = 0, FACE_MONOSPACE = 1, FACE_PROPORTIONAL = 2;

    /// Small, plain and proportional.
    Font();
    void Init() { *this = Font(); }

    /// A size below 3 is one of the presets, unless these are switched off.
    void SetSize(int size, bool usePreset = true);
    /// Exactly so many pixels, whatever the language pack asks for.
    void SetHeight(int pixels) noexcept;
    int GetSize() const noexcept { return size_; }
    /// In pixels, with the scale of the language pack.
    int GetHeight() const noexcept { return usedSize_; }
    float GetWidth() const noexcept { return static_cast<float>(usedSize_) * 0.5f; }
    void SetStyle(int style) noexcept { style_ = style; }
    int GetStyle() const noexcept { return style_; }
    void SetFace(int face) noexcept { face_ = face; }
    int GetFace() const noexcept { return face_; }
    int GetFontScale() const noexcept { return fontScale_; }
    /// Follows a new scale of the language pack.
    void AdjustFontSize();
    /// For the host, in white.
    host::fonts::Style GetHostStyle() const;

    friend bool operator==(const Font& a, const Font& b) noexcept {
        return a.face_ == b.face_ && a.size_ == b.size_ && a.style_ == b.style_;
    }

    // Widths in logical pixels. Those with a 2 always take tags for tags. A worker waits for the main thread.
    int StringWidth(const TextFormat* lf, const Text& text) const;
    int StringWidth(const Text& text) const { return StringWidth(nullptr, text); }
    float StringWidthF(const TextFormat* lf, const Text& text) const;
    float StringWidthF(const Text& text) const { return StringWidthF(nullptr, text); }
    int StringWidth2(const TextFormat* lf, const Text& text) const;
    int StringWidth2(const Text& text) const { return StringWidth2(nullptr, text); }
    float StringWidthF2(const TextFormat* lf, const Text& text) const;
    float StringWidthF2(const Text& text) const { return StringWidthF2(nullptr, text); }

    /// Of a line as it stands: neither translated nor searched for tags. Main thread.
    float PlainWidth(std::u16string_view text) const;
    /// False when some letter is in no font. Main thread.
    bool CanDraw(std::u16string_view text) const { return host::fonts::CanDraw(GetHostStyle(), text); }

    /// From the top-left corner; the context keeps its own font.
    void Draw(Graphics& g, const Text& text, float x, float y) const;

    /// Asked for by the language pack. Fonts follow when they are next set.
    static void SetScale(int percent);
    static void SetOffset(float offset);
    float GetOffset() const;
    /// Percent of their size in which texts are made into pictures.
    static constexpr int GetFontTextureScale() noexcept { return 100; }
    /// Percent at which the screen is drawn. Texts are measured in the size that they have there.
    static void SetScreenScale(float percent);
    /// The typeface of the content belongs to a language.
    static void ReloadTypeface();

    /// Translated texts are drawn a little smaller, unless this is switched off for what is drawn within
    /// others.
    bool IsNeedLocalizeScale() const;
    int GetLocalizeScale() const;
    static void PushLocalizeSetting(bool on);
    static void PopLocalizeSetting();
    /// Off until as many calls of Unlock.
    static void LockLocalizeSetting();
    static void UnlockLocalizeSetting();
    static void ClearLocalizeSettings();

  private:
    int size_ = SIZE_SMALL, usedSize_ = 12;
    int style_ = STYLE_PLAIN, face_ = FACE_PROPORTIONAL;
    int fontScale_ = 100;
    bool usePreset_ = true;
};

}  // namespace tarvex
