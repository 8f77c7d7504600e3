/*
 * Holds the state of the pad that forms, settings and the surface manager steer, apart from
 * drawing its keys. SurfaceManager::Apply writes the style, the room and the strip size, and
 * GetKeyMode and GetPullPadRect answer from them. The wish for the full pad goes to and from the
 * host's settings. With Config::DEBUG an update callback samples a key for the developers' panel,
 * whose slide UpdateDebugPanel steps through by time.
 */
#include "framework/world/surfaces/TfGamePad.h"

#include "base/app/IApplication.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/port/Config.h"
#include "base/port/JSystem.h"
#include "base/resources/Image.h"
#include "framework/core/R.h"
#include "framework/widgets/components/TfMenuComponent.h"
#include "framework/world/surfaces/PadKeys.h"
#include "framework/world/surfaces/SurfaceManager.h"
#include "framework/world/surfaces/TfTouchEffect.h"
#include "host/Input.h"
#include "host/Settings.h"

#include <algorithm>
#include <charconv>
#include <limits>
#include <map>
#include <utility>

namespace tarvex::framework {
namespace {

constexpr const char* PREF_SETTING = "@GAMEPAD_SETTING";
constexpr std::int64_t kPanelTime = 200;  // ms that the developers' panel slides

}  // namespace

TfGamePad::TfGamePad() {
    instance_ = this;
    font_.SetSize(11);
    if (IApplication* app = IApplication::GetCurrentApp()) {
        SetScaleRatio(app->GetScaleRatio());
        if (Config::DEBUG) {
            // The callback captures this, so the destructor must remove it. It just samples the
            // key; UpdateDebugPanel finds the moment of pressing.
            app->AddUpdated(this, [this] {
                onDebugKey_ =
                    host::input::IsKeyPressed(host::input::key::F1) || host::input::IsMousePressed(2);
            });
        }
    }
    LoadSetting();
}

TfGamePad::~TfGamePad() {
    if (IApplication* app = IApplication::GetCurrentApp()) app->RemoveUpdated(this);
    TouchEffectManager::GetInstance().RemoveSurface(*this);
    // A newer pad may have taken the place already.
    if (instance_ == this) instance_ = nullptr;
}

// --- What the forms set ------------------------------------------------------------------------------------

bool TfGamePad::IsSoftTouchMinimum() const {
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    const Ref<FormBase> top = forms ? forms->GetTopForm() : nullptr;
    return top && top->GetComponent<TfMenuComponent>();
}

TfGamePad::KeyModes TfGamePad::GetKeyMode() const {
    // The first match wins: the full pad on show, then a joystick, then emulation in the editor,
    // then the default.
    if (GameScreen::FullPad && Style == Styles::Full) return KeyModes::Keyboard;
    if (Canvas::IsJoystickEnable()) return KeyModes::Joystick;
    if (Config::ENGINE_EDITOR) {
        const std::string emulation = host::settings::GetText("JOYSTICK_EMULATION");
        if (emulation == "keyboard") return KeyModes::Keyboard;
        if (emulation == "joystick") return KeyModes::Joystick;
    }
    return defaultKeyMode_;
}

bool PadKeys::IsWebName(const Text& label, bool ignoreCase) {
    static constexpr std::u16string_view WEB_NAMES[] = {u"ｻｲﾄ", u"site", u"web"};
    // Lowers ASCII capitals of the label, not of the names, which must be in lower case
    // themselves. The whole label has to match: "Web" does when case is ignored, "website"
    // doesn't.
    const auto lower = [=](char16_t c) { return ignoreCase && c >= u'A' && c <= u'Z' ? c - u'A' + u'a' : c; };
    return std::ranges::any_of(WEB_NAMES, [&](std::u16string_view name) {
        return std::ranges::equal(label.View(), name, {}, lower);
    });
}

Text TfGamePad::GetSoftLabel(int id) {
    const Canvas& canvas = Canvas::GetInstance();
    switch (id) {
        case ID_SOFT1:
        case ID_SOFT2:
        case ID_SOFT3:
        case ID_SOFT4:
            // Rests on the four ids being consecutive: 102 gives key 2.
            return canvas.GetSoftLabel(id - ID_SOFT1);
        case ID_SOFTM:
            return canvas.GetSoftLabel(2) ? canvas.GetSoftLabel(2) : canvas.GetSoftLabel(3);
        case ID_WEB:
            // The first of three labels that names the site is taken; without one, that of key 0.
            for (const int key : {0, 1, 2}) {
                if (PadKeys::IsWebName(canvas.GetSoftLabel(key))) return canvas.GetSoftLabel(key);
            }
            return canvas.GetSoftLabel(0);
        default:
            return nullptr;
    }
}

/// Reading pixels is slow, so each face is looked at once.
int TfGamePad::GetButtonLabelColor(int faceFrame) {
    static std::map<int, int> colors;
    const auto known = colors.find(faceFrame);
    if (known != colors.end()) return known->second;
    const Ref<Seb>& sheet = R::Framework::System::Get(R::Framework::System::BUTTON);
    const Sprite sprite = sheet->GetSprite(faceFrame, 0);
    const Ref<Image> image = sprite.IsImage() ? sheet->GetImage(sprite.TexId) : nullptr;
    const ColorF face = image ? image->GetPixel(sprite.U + sprite.W / 2, sprite.V + sprite.H / 2) : ColorF();
    // Dark up to half of the greatest sum, 3: a face with 0.5 in each channel still gets the white
    // label.
    const bool dark = face.r + face.g + face.b <= 1.5f;
    return colors[faceFrame] = dark ? Graphics::WHITE : Graphics::GetColorOfRGB(30, 30, 30);
}

// --- The full pad ------------------------------------------------------------------------------------------

void TfGamePad::LoadSetting() {
    const std::string setting = host::settings::GetText(PREF_SETTING);
    // Just the part before the first comma counts, and it must be a number to its end: "1,0" pulls
    // the pad, "1x" doesn't. An empty setting leaves PullFullPad as it was.
    const std::string_view first = std::string_view(setting).substr(0, setting.find(','));
    int value = 0;
    const auto [end, error] = std::from_chars(first.data(), first.data() + first.size(), value);
    if (!first.empty())
        PullFullPad = error == std::errc() && end == first.data() + first.size() && value == 1;
}

void TfGamePad::SaveSetting() const {
    host::settings::SetText(PREF_SETTING, PullFullPad ? "1" : "0");
    host::settings::Save();
}

Rect TfGamePad::GetPullPadRect(bool offset) const {
    // There is no key while the developers' keys are shown, while the strip is at its lowest, or
    // where the full pad has no room or is switched off.
    if ((Config::DEBUG && !hide_) || plainSize_ == PlainSize::Mini || !fullPadCapacity_ ||
        !GameScreen::FullPad)
        return Rect::Null;
    const RectF face = GetBRect(R::Framework::System::Get(R::Framework::System::BUTTON), 10);
    const int width = ToInt(face.Width), height = ToInt(face.Height);
    const Point moved = offset ? pullPadOffset_ : Point();
    // Centred, 22 above the lower end: a face of 40 by 30 in a game of 240 by 400 gives 100, 378,
    // 40, 20 without an offset.
    return {GetGameWidth() / 2 - width / 2 + moved.X, GetGameHeight() - 22 + moved.Y, width, height - 10};
}

// --- For developers ----------------------------------------------------------------------------------------

void TfGamePad::SetLayoutMode(int mode) {
    if (mode != 0 && mode != 1) return;
    layoutMode_ = mode;
    // The manager keeps its own flag, by which the next layout limits the height of the view.
    if (SurfaceManager* manager = SurfaceManager::GetInstance()) manager->SetLayoutMode(mode == 1);
    IApplication* app = IApplication::GetCurrentApp();
    if (mode == 0 && app) app->SetScaleRatio(std::numeric_limits<float>::quiet_NaN());
}

/// Three fingers, or a key, pull the panel out and push it back.
void TfGamePad::UpdateDebugPanel() {
    using host::input::Phase;
    const auto fingers = std::ranges::count_if(host::input::Touches(), [](const host::input::Touch& touch) {
        return touch.phase != Phase::Ended && touch.phase != Phase::Cancelled;
    });
    // Swapping in the new state yields the previous one, so a held key acts once, at the moment it
    // goes down.
    const bool keyWasDown = std::exchange(mouseDown_, onDebugKey_);
    const std::int64_t now = JSystem::CurrentTimeMillis();
    const bool slides = panelState_ == PanelStates::Pull || panelState_ == PanelStates::Return;
    if ((fingers >= 3 || (onDebugKey_ && !keyWasDown)) && !slides) {
        panelState_ = panelState_ == PanelStates::Hide ? PanelStates::Pull : PanelStates::Return;
        // The slide starts 50 ms in: pulled at 1000, it counts from 950 and ends at 1150. Until
        // then further pulls are ignored.
        panelBeginTime_ = now - 50;
    }
    if (now - panelBeginTime_ < kPanelTime) return;
    if (panelState_ == PanelStates::Pull) panelState_ = PanelStates::Show;
    if (panelState_ == PanelStates::Return) panelState_ = PanelStates::Hide;
}

}  // namespace tarvex::framework
