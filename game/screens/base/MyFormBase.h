#pragma once

#include "framework/core/TfFormBase.h"
#include "game/Prelude.h"

#include <any>
#include <concepts>
#include <cstdint>

namespace tarvex {
class TextFormat;
}
namespace tarvex::framework {
class FormManager;
class TfGameView;
}  // namespace tarvex::framework

namespace game {

class AppData;
class GamePad;
class SubForm;

/// The base of every form of the game: its ways to the application, its texts and numbers, and the settings
/// that touch areas read and write.
class MyFormBase : public TfFormBase {
  public:
    explicit MyFormBase(FormStyles style) : TfFormBase(style) {}

    Text ClassName() const override { return u"MyFormBase"; }
    bool Init() override;

    int GetTouchValue(int type, int index) override;
    void SetTouchValue(int type, int value) override;

    // --- Dialogs -----------------------------------------------------------------------------------------

    using TfFormBase::Push;
    /// The framework's plain message.
    bool Push(const Text& text);
    /// With buttons between TABs. It is kept in dialog_.
    bool Push(const Text& text, const Text& cmds, int defaultSelect, std::any args = {});
    bool Push(const Text& name, const Text& text, const Text& cmds, int defaultSelect, std::any args = {});
    /// dialog_, if it is one of the game's screens.
    Ref<SubForm> sub_() const;

    /// On top, with the application in front.
    bool Active() const;
    /// A touch value.
    static constexpr int Tv(int type, int value) noexcept { return type | (value & 0xFFFF); }

    // --- The screen --------------------------------------------------------------------------------------

    /// Its middle, from the present drawing origin.
    static int CenterX_();
    static int CenterY_();
    static bool IsLandscape_();
    static bool IsPortrait_();

    // --- Texts -------------------------------------------------------------------------------------------

    static bool Korea() { return IsLanguage(u"ko"); }
    static bool Zh() { return IsLanguage(u"zh"); }
    static bool Zh_CN() { return IsLanguage(u"zh-CN"); }
    static bool TH() { return IsLanguage(u"th"); }

    /// Translated, with <0>, <1>… filled by the arguments between TABs, which are translated too.
    static Text LT(const Text& text, const Text& arg = nullptr);
    static Text LT(const Text& text, std::int64_t arg);
    /// Fills the placeholders of a text that is taken as it is.
    static Text Replace(const Text& text, const Text& arg);
    static Text Replace(const Text& text, const Text& oldStr, const Text& newStr);

    static const TextFormat* LF(const Text& format);
    /// One under which the text fits the width; null in Japanese. The format may be null.
    static const TextFormat* LF(const Text& format, const Graphics& g, const Text& text, int width);

    /// Padded on the left to so many bytes of UTF-8.
    static Text Format(const Text& str, int len, char16_t padding = u' ');
    static Text Format(std::int64_t v, int len, char16_t padding = u' ') {
        return Format(ToText(v), len, padding);
    }

    /// With commas when cs is 1.
    static Text Unit(std::int64_t value, int cs);
    static Text Comma(std::int64_t value) { return Unit(value, 1); }
    /// In groups of three, between commas in Japanese and blanks otherwise.
    static Text FIXED(std::int64_t value);
    static Text FIXED(double value, int digits);
    /// Money in the language's currency, or with the given unit.
    static Text YEN(const Text& text, std::int64_t value, bool comma = true);
    static Text YEN(std::int64_t value, const Text& text, bool comma = true) {
        return YEN(text, value, comma);
    }
    static Text YEN(std::int64_t value) { return YEN(value, true); }
    static Text YEN(std::int64_t value, std::same_as<bool> auto comma) {
        return YEN(Currency(), value, comma);
    }
    /// Points of any kind.
    static Text Points(std::int64_t value, const Text& unit = u"pt");
    /// A count. Only Japanese shows its unit; ten-thousands become thousands elsewhere.
    static Text UNI(const Text& text, std::int64_t value, bool comma = true);

  protected:
    void FindServices();

    // From Init on
    AppData* apdat_ = nullptr;
    FormManager* formMan_ = nullptr;
    TfGameView* view_ = nullptr;
    GamePad* pad_ = nullptr;

  private:
    static bool IsLanguage(const Text& code);
    static Text Currency();
};

}  // namespace game
