#include "game/screens/base/MyFormBase.h"

#include "base/app/IApplication.h"
#include "base/graphics/Graphics.h"
#include "base/graphics/text/TextFormat.h"
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/port/strings/StringUtil.h"
#include "base/resources/SoundPlayer.h"
#include "base/text/Language.h"
#include "framework/core/FormManager.h"
#include "framework/world/surfaces/SurfaceManager.h"
#include "game/data/SoundDefine.h"
#include "game/player/AppData.h"
#include "game/screens/base/SubForm.h"
#include "game/shell/GamePad.h"
#include "game/shell/GameView.h"
#include "game/state/S.h"

#include <cmath>

namespace game {
namespace {

constexpr int kValueKind = ~0xFFFF;

void ApplySoundLevel(int type, int level) {
    SoundPlayer& player = SoundPlayer::GetInstance();
    player.SetVolume(type, level * AppData::kFullVolumn);
    player.SetMute(type, level == 0);
    player.ReflectVolumeAndMute();
}

/// -1 follows the device, anything else keeps the screen as it is now.
void ApplyOrientation(int value) {
    if (Config::ADMOB_ENABLE) return;
    S::System::ScreenOrientation = value;
    SurfaceManager::SetAutoRotation(value == -1);
    IApplication& app = TfFormBase::app_();
    app.SetOrientation(value == -1 ? -1 : app.GetOrientation());
    FormManager::GetInstance().DrawAllForms();
    SurfaceManager::CheckScreenRotation(true);
}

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

// --- Settings ----------------------------------------------------------------------------------------------

int MyFormBase::GetTouchValue(int type, int /*index*/) {
    switch (type & kValueKind) {
        case TfGameView::VALUE_KEY:
            return 0;
        case TfGameView::VALUE_QUALITY:
            return S::System::Quality;
        case TfGameView::VALUE_GAMESPEED:
            return S::System::GameSpeed;
        case TfGameView::VALUE_BGM_VOLUME:
            return S::System::BgmLevel;
        case TfGameView::VALUE_SE_VOLUME:
            return S::System::SeLevel;
        case TfGameView::VALUE_CURRENCY:
            return S::System::Currency;
        case TfGameView::VALUE_ORIENTATION:
            return S::System::ScreenOrientation;
        default:
            Log::Info(Concat(u"getTouchValue() : not found value type (", type & kValueKind, u")"));
            return 0;
    }
}

void MyFormBase::SetTouchValue(int type, int value) {
    switch (type & kValueKind) {
        case TfGameView::VALUE_KEY:
            return canvas_().KeyClick(1 << (value & 31));
        case TfGameView::VALUE_QUALITY:
        case TfGameView::VALUE_GAMESPEED:
            return;
        case TfGameView::VALUE_BGM_VOLUME:
            if (S::System::BgmLevel() == value) return;
            S::System::BgmLevel = value;
            return ApplySoundLevel(SoundPlayer::TYPE_BGM, value);
        case TfGameView::VALUE_SE_VOLUME:
            if (S::System::SeLevel() == value) return;
            S::System::SeLevel = value;
            ApplySoundLevel(SoundPlayer::TYPE_SE, value);
            return AppData::PlaySe(SoundDefine::ClickButton);
        case TfGameView::VALUE_CURRENCY:
            S::System::Currency = value;
            return FormManager::GetInstance().DrawAllForms();
        case TfGameView::VALUE_ORIENTATION:
            return ApplyOrientation(value);
        default:
            Log::Info(Concat(u"setTouchValue() : not found value type (", type & kValueKind, u")"));
    }
}

// --- Dialogs -----------------------------------------------------------------------------------------------

bool MyFormBase::Push(const Text& text) {
    return Push(SubForm::MakeDialog(text));
}

bool MyFormBase::Push(const Text& text, const Text& cmds, int defaultSelect, std::any args) {
    return Push(nullptr, text, cmds, defaultSelect, std::move(args));
}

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
    const Graphics* g = Graphics::GetCurrent();
    return (GameView::GetGameWidth() + 1) / 2 - (g ? g->GetOriginX() : 0);
}

int MyFormBase::CenterY_() {
    const Graphics* g = Graphics::GetCurrent();
    return (GameView::GetGameHeight() + 1) / 2 - (g ? g->GetOriginY() : 0);
}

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
    const Text sign = value < 0 && parts > 0 ? Text(u"-") : Text(u"");
    return Concat(sign, FIXED(parts / unit), u".", Format(parts % unit, digits, u'0'));
}

Text MyFormBase::Currency() {
    return Jp() ? Text(u"円") : Text(u"G");
}

Text MyFormBase::YEN(const Text& text, std::int64_t value, bool comma) {
    if (text == u"\\") return text + Unit(value, comma);
    const bool inHundredMillions = !text.IsEmpty() && text == LT(u"億");  // Not translated: Japanese only
    return Unit(inHundredMillions ? value / 10000 : value, comma) + text;
}

Text MyFormBase::UNI(const Text& text, std::int64_t value, bool comma) {
    if (Jp()) return Unit(value, comma) + text;
    if (!text.Contains(u"万")) return Unit(value, comma);  // Not translated: Japanese only
    return Concat(Unit(port::SaturatingMultiply<std::int64_t>(value, 10), comma), u"k");
}

}  // namespace game
