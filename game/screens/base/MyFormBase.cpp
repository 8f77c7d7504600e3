/*
 * Gives screens their shared helpers: access to the game's services, touch values, dialogs, screen
 * measures, and texts and numbers in the form that the current language wants. Init fetches the
 * services and resets the result. Touch values pass through to Settings, apart from key presses,
 * which go to the canvas. The dialog overloads end in the one that fills dialog_, from which sub_
 * later reads. The number helpers build on GroupDigits, and several of them choose separator or
 * unit by language.
 */
#include "game/screens/base/MyFormBase.h"

#include "base/app/IApplication.h"
#include "base/graphics/Graphics.h"
#include "base/graphics/text/TextFormat.h"
#include "base/port/Config.h"
#include "base/port/strings/StringUtil.h"
#include "base/text/Language.h"
#include "framework/core/FormManager.h"
#include "game/player/AppData.h"
#include "game/player/Settings.h"
#include "game/screens/base/SubForm.h"
#include "game/shell/GamePad.h"
#include "game/shell/GameView.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"

#include <cmath>

namespace game {
namespace {

// Clears the low 16 bits of a touch type, so that types differing only there count as the same
// kind.
constexpr int kValueKind = ~0xFFFF;

// Works from the right, so an insertion never shifts the places still to come: 1234567 gets
// separators at 4 and then 1. For negative values the loop stops before index 1, or -123456 would
// become "-,123,456".
Text GroupDigits(std::int64_t value, char16_t separator) {
    if (value > -1000 && value < 1000) return ToText(value);
    std::u16string text(ToText(value).View());
    for (int at = static_cast<int>(text.size()) - 3; at > (value < 0 ? 1 : 0); at -= 3)
        text.insert(at, 1, separator);
    return Text(text);
}

}  // namespace

bool MyFormBase::Init() {
    // Keys and touch effects were settled by DoInit.
    FindServices();
    result_ = -1;
    return true;
}

void MyFormBase::FindServices() {
    apdat_ = &AppData::GetInstance();
    formMan_ = &FormManager::GetInstance();
    view_ = GameView::GetInstance();
    pad_ = GamePad::GetInstance();
}

// --- Touch values ------------------------------------------------------------------------------------------

int MyFormBase::GetTouchValue(int type, int /*index*/) {
    // The low bits are dropped before the lookup. An unknown kind is only traced; Settings is
    // asked for it all the same.
    const int kind = type & kValueKind;
    if (kind != TfGameView::VALUE_KEY && !Settings::IsSetting(kind))
        Trace(u"getTouchValue() : not found value type (", kind, u")");
    return Settings::Get(kind);
}

void MyFormBase::SetTouchValue(int type, int value) {
    Trace(u"★type=", type);
    const int kind = type & kValueKind;
    // The mask keeps the shift within 0 to 31: a value of 35 presses bit 3.
    if (kind == TfGameView::VALUE_KEY) return canvas_().KeyClick(1 << (value & 31));
    // These two kinds are ignored here and never reach Settings.
    if (kind == TfGameView::VALUE_QUALITY || kind == TfGameView::VALUE_GAMESPEED) return;
    if (!Settings::IsSetting(kind)) Trace(u"setTouchValue() : not found value type (", kind, u")");
    Settings::Set(kind, value);
}

// --- Dialogs -----------------------------------------------------------------------------------------------

bool MyFormBase::Push(const Text& text) {
    return Push(SubForm::MakeDialog(text, u"了解"));
}

bool MyFormBase::Push(const Text& text, const Text& cmds, int defaultSelect, std::any args) {
    return Push(nullptr, text, cmds, defaultSelect, std::move(args));
}

// Name and arguments are set before the form is pushed, so that they are in place once it is on
// the stack. dialog_ holds just the latest dialog made here; a further call replaces it.
bool MyFormBase::Push(const Text& name, const Text& text, const Text& cmds, int defaultSelect,
                      std::any args) {
    dialog_ = SubForm::MakeDialog(text, cmds, defaultSelect);
    dialog_->name_ = name;
    dialog_->arguments_ = std::move(args);
    return Push(dialog_);
}

Ref<SubForm> MyFormBase::sub_() const {
    return As<SubForm>(dialog_);
}

bool MyFormBase::Active() const {
    return IsTop() && app_().Focus();
}

// --- The screen --------------------------------------------------------------------------------------------

int MyFormBase::CenterX_() {
    // Subtracting the origin gives a centre in the coordinates of the current Graphics, even when
    // it is translated. Odd widths round up: 801 gives 401.
    const Graphics* g = Graphics::GetCurrent();
    return (GameView::GetGameWidth() + 1) / 2 - (g ? g->GetOriginX() : 0);
}

int MyFormBase::CenterY_() {
    const Graphics* g = Graphics::GetCurrent();
    return (GameView::GetGameHeight() + 1) / 2 - (g ? g->GetOriginY() : 0);
}

// A square screen is neither landscape nor portrait, as both comparisons are strict.
bool MyFormBase::IsLandscape_() {
    return GameView::GetGameWidth() > Checked(GamePad::GetInstance()).GetGameHeight();
}

bool MyFormBase::IsPortrait_() {
    return GameView::GetGameWidth() < Checked(GamePad::GetInstance()).GetGameHeight();
}

// --- Texts -------------------------------------------------------------------------------------------------

bool MyFormBase::IsLanguage(const Text& code) {
    return Language::GetLanguageCode() == code;
}

Text MyFormBase::LT(const Text& text, const Text& arg) {
    return Language::LT(text, arg);
}

Text MyFormBase::LT(const Text& text, std::int64_t arg) {
    return Language::LT(text, arg);
}

Text MyFormBase::Replace(const Text& text, const Text& arg) {
    return arg.IsEmpty() ? text : StringUtil::Replace(text, arg);
}

Text MyFormBase::Replace(const Text& text, const Text& oldStr, const Text& newStr) {
    return text && !oldStr.IsEmpty() && newStr ? text.Replace(oldStr, newStr) : text;
}

const TextFormat* MyFormBase::LF(const Text& format) {
    return TextFormat::Create(format);
}

// Finds a format in which the text fits the width, or returns null for Japanese. The given format
// is tried first, then ever smaller sizes, starting one below its font or, if it names none, at
// the current font's height. If nothing fits, the result is size 2, still too wide.
const TextFormat* MyFormBase::LF(const Text& format, const Graphics& g, const Text& text, int width) {
    if (Jp()) return nullptr;
    int size = g.GetFont().GetHeight();
    Text x = u"";
    if (format) {
        const TextFormat* given = LF(format);
        if (g.StringWidth(given, text) <= width) return given;
        if (given->GetFont() != -1) size = given->GetFont() - 1;
        if (const std::vector<Text> parts = format.Split(u","); parts.size() > 1) x = parts[1];
    }
    const TextFormat* smaller = nullptr;
    for (; size > 1; --size) {
        // Keeps the second field of the given format and shifts the text as it shrinks: size 9
        // gives an offset of 2.
        smaller = LF(Concat(size, u",", x, u",+", (13 - size) / 2));
        if (g.StringWidth(smaller, text) <= width) break;
    }
    return smaller;
}

Text MyFormBase::Format(const Text& str, int len, char16_t padding) {
    return StringUtil::FormatString(str, len, padding);
}

// --- Numbers -----------------------------------------------------------------------------------------------

Text MyFormBase::Unit(std::int64_t value, int cs) {
    return cs == 1 ? GroupDigits(value, u',') : ToText(value);
}

Text MyFormBase::FIXED(std::int64_t value) {
    return GroupDigits(value, Jp() ? u',' : u' ');
}

Text MyFormBase::FIXED(double value, int digits) {
    if (digits < 1) return FIXED(ToLong(value));
    // 1.2 is a little less than that in binary.
    const std::int64_t unit = ToLong(std::pow(10.0, digits)), parts = ToLong(std::abs(value) * unit + 1e-4);
    // The sign is added separately because -0.5 has a whole part of 0, which would lose it. A
    // value that shrinks to zero gets none: -0.04 with one digit is "0.0".
    const Text sign = value < 0 && parts > 0 ? Text(u"-") : Text(u"");
    return Concat(sign, FIXED(parts / unit), u".", Format(parts % unit, digits, u'0'));
}

Text MyFormBase::Currency() {
    return Jp() ? Text(u"円") : Text(u"G");
}

Text MyFormBase::YEN(const Text& text, std::int64_t value, bool comma) {
    if (text == u"\\") return text + Unit(value, comma);
    // The value counts ten thousands, so 250000 becomes 25 of this unit; the remainder is dropped.
    const bool inHundredMillions = !text.IsEmpty() && text == LT(u"億");  // Not translated: Japanese only
    return Unit(inHundredMillions ? value / 10000 : value, comma) + text;
}

Text MyFormBase::Points(std::int64_t value, const Text& unit) {
    return Comma(value) + (Zh_CN() ? Text(u"点") : unit);  // Not translated: Chinese
}

// Outside Japanese, ten thousands turn into thousands: 25 with 万 becomes "250k". Other unit texts
// are left out there. The multiplication saturates, so a huge value can't overflow.
Text MyFormBase::UNI(const Text& text, std::int64_t value, bool comma) {
    if (Jp()) return Unit(value, comma) + text;
    if (!text.Contains(u"万")) return Unit(value, comma);  // Not translated: Japanese only
    return Concat(Unit(port::SaturatingMultiply<std::int64_t>(value, 10), comma), u"k");
}

}  // namespace game
