// What touches on the pad's keys do.

#include "base/app/forms/FormManagerBase.h"
#include "base/input/Canvas.h"
#include "base/port/Config.h"
#include "base/port/JSystem.h"
#include "base/port/Profiler.h"
#include "base/text/Language.h"
#include "framework/core/EngineTypes.h"
#include "framework/core/R.h"
#include "framework/core/TfFormBase.h"
#include "framework/world/surfaces/PadKeys.h"
#include "framework/world/surfaces/TfGameView.h"
#include "framework/world/surfaces/TfTouchEffect.h"
#include "host/Display.h"
#include "host/Program.h"

#include <limits>
#include <utility>

namespace tarvex::framework {
namespace {

constexpr std::int64_t kSupportTime = 5001;  // ms on the web site's key that open the support screen

void CaptureView(const std::optional<std::vector<Text>>& sizes) {
    FormManagerBase* forms = FormManagerBase::GetInstance();
    TfGameView* view = TfGameView::GetInstance();
    if (forms && view) forms->Capture(Self(view), sizes, nullptr, false, true);
}

void SetAdverts(bool enable) {
    Config::ADMOB_ENABLE = enable;
    Canvas::GetInstance().UpdateAdMobView();
}

/// The pictures are taken once the advert has gone, which comes back after them.
void CaptureWithoutAdverts() {
    SetAdverts(false);
    // The step runs again until it returns true. It waits until the advert's view is gone, starts
    // the capture, waits for its end and turns the adverts on again. begun keeps later calls from
    // starting a second capture.
    host::program::StartStep([begun = false]() mutable {
        if (!begun) {
            if (Canvas::GetInstance().GetAdMobView()) return false;
            begun = true;
            CaptureView(std::nullopt);
        }
        const FormManagerBase* forms = FormManagerBase::GetInstance();
        if (forms && forms->IsCapturing()) return false;
        SetAdverts(true);
        return true;
    });
}

}  // namespace

// Areas with a Method of their own are served by it alone. The rest go to HandleKey as key input
// and, on a click, get a press effect.
void TfGamePad::OnTouchEvent(TouchEvent& e) {
    const Ref<TouchComponent> area = e.component;
    if (!area) return;
    if (const TouchKind* kind = Touches().Find(area->id); kind && kind->Method) {
        kind->Method({}, e);
        return;
    }
    {
        Canvas& canvas = Canvas::GetInstance();
        canvas.BeginPhysicalInput();
        // The block closes the physical input before the effect is added, and Finally does so on
        // an exception as well.
        const Finally end([&] { canvas.EndPhysicalInput(); });
        HandleKey(*area, e.type);
    }
    if (e.type == TouchEvent::TYPE_CLICK) AddPressEffect(*area);
}

void TfGamePad::HandleKey(const TouchComponent& area, int type) {
    Canvas& canvas = Canvas::GetInstance();
    FormManagerBase* forms = FormManagerBase::GetInstance();
    const bool isDown = type == TouchEvent::TYPE_DOWN, isClick = type == TouchEvent::TYPE_CLICK;
    const bool isReleased = type == TouchEvent::TYPE_LOST || type == TouchEvent::TYPE_CANCEL;
    switch (area.id) {
        case ID_WEB:
            HoldWebKey(area, type);
            if (isClick) canvas.KeyClick(area.value);
            break;
        case ID_SKIP:
        case ID_SKIP2:
        case ID_DIALOG:
            // The key goes down with the finger, or later while the finger rests on the area if
            // the key is up by then. CheckKeyState keeps a held key from going down again at each
            // event.
            if (isDown || (type == TouchEvent::TYPE_ON && !canvas.CheckKeyState(area.value) &&
                           CheckFirstTouch(area.id, area.value)))
                canvas.KeyDown(area.value, true);
            if (isReleased) canvas.KeyUp(area.value);
            break;
        case ID_UP:
        case ID_DOWN:
        case ID_LEFT:
        case ID_RIGHT:
            HoldArrow(area, type);
            break;
        case ID_PAD:
        case ID_PAD_MINI:
            if (!isClick) break;
            PullFullPad = !PullFullPad;
            SaveSetting();
            break;

        case ID_HITTEST:
            if (isClick) visibleTouchRange_ = !visibleTouchRange_;
            break;
        case ID_SLOW:
            if (isClick && forms) forms->SetSlow(!forms->IsSlow());
            break;
        case ID_OPTION:
            if (isClick) optionPage_ = (optionPage_ + 1) % kOptionPages;
            break;
        case ID_LAYOUT:
            // Switches between the modes 0 and 1.
            if (isClick) SetLayoutMode(1 - layoutMode_);
            break;
        case ID_PAUSE:
            if (!isDown || !forms) break;
            forms->SetPause(!forms->IsPause());
            TouchEffectManager::GetInstance().Clear();
            break;
        case ID_CAPTCHA:
            if (isClick) Capture();
            break;
        case ID_HIDE:
            if (isClick) hide_ = !hide_;
            break;
        case ID_TRANSLATE:
            if (isDown) Language::SetTranslateEnable(!Language::TranslateEnable());
            break;
        case ID_PROFILE:
            if (isDown) Profiler::ChangePattern();
            break;
        default:
            // The soft keys, select and the other ids send a whole click with the value their area
            // was registered with.
            if (isClick) canvas.KeyClick(area.value);
            break;
    }
}

void TfGamePad::Capture() {
    // Adverts come first: while they are on, the editor's size for a 1280 by 720 display is not
    // used.
    if (Config::ADMOB_ENABLE) return CaptureWithoutAdverts();
    const bool likeConsole =
        Config::ENGINE_EDITOR && host::display::Width() == 1280 && host::display::Height() == 720;
    if (likeConsole) return CaptureView(std::vector<Text>{u"1280:720,_1280_720_switch"});
    CaptureView(std::nullopt);
}

// webTouchBegin_ is the time of the touch, or 0 while no hold is measured. Down starts it, and the
// later on events compare the clock with it.
void TfGamePad::HoldWebKey(const TouchComponent& area, int type) {
    if (type == TouchEvent::TYPE_DOWN) webTouchBegin_ = JSystem::CurrentTimeMillis();
    if (type == TouchEvent::TYPE_LOST || type == TouchEvent::TYPE_CANCEL) webTouchBegin_ = 0;
    if (type != TouchEvent::TYPE_ON || webTouchBegin_ == 0 || !CheckFirstTouch(area.id, area.value)) return;
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    const Ref<TfFormBase> top = forms ? As<TfFormBase>(forms->GetTopForm()) : nullptr;
    if (!top || top->FormStyle != FormStyles::Title) return;
    // A touch begun at 10000 does nothing at 15000 and opens the dialog at 15001.
    if (JSystem::CurrentTimeMillis() - webTouchBegin_ < kSupportTime) return;
    // Set back before the form is shown, so one hold opens it once.
    webTouchBegin_ = 0;
    EngineTypes::FormEngine::Sp.Create()->ShowForm(FormStyles::Dialog);
}

/// The keys follow a finger that slides from one arrow to the next.
void TfGamePad::HoldArrow(const TouchComponent& area, int type) {
    Canvas& canvas = Canvas::GetInstance();
    // One bit for each arrow, from 1 for up to 8 for right. A slide from up to right takes
    // heldArrows_ from 1 to 8, by way of 9 if the enter event comes before the leave.
    const int bit = 1 << (area.id - ID_UP);
    const bool held = (heldArrows_ & bit) != 0;
    // From now on AddKeyArea registers arrows alone, and with wider areas.
    if (type == TouchEvent::TYPE_DOWN) TapCursorKey = true;
    // Entering an arrow counts just during such a slide, and just if that arrow is not down yet.
    if (type == TouchEvent::TYPE_DOWN || (type == TouchEvent::TYPE_ENTER && TapCursorKey && !held)) {
        canvas.KeyDown(area.value, true);
        heldArrows_ |= bit;
    } else if (held && (type == TouchEvent::TYPE_LEAVE || type == TouchEvent::TYPE_LOST ||
                        type == TouchEvent::TYPE_CANCEL)) {
        // held ties this to an earlier press, so a key that was not pressed here is not let go.
        canvas.KeyUp(area.value);
        heldArrows_ &= ~bit;
    }
}

void TfGamePad::AddPressEffect(const TouchComponent& area) {
    // The largest int marks an area without a paint position, so the effect would have no place.
    if (area.paintX == std::numeric_limits<int>::max()) return;
    namespace System = R::Framework::System;
    const PadKeys::Key& key = PadKeys::Get(area.id);
    // DrawTiny squeezes the keys across but not in height, so the effect does the same.
    const float scaleX = Style == Styles::Tiny ? IMAGE_SCALE * TINY_SCALE : IMAGE_SCALE;
    // The pressed frame, as in AddTouch: 3 * 2 + 2 = 8 for the set SKIP. An arrow has one picture,
    // for up 101 - 100 = 1.
    TfTouchEffect::Picture picture{System::Get(key.IsButton() ? System::BUTTON : System::FULLPAD),
                                   key.Frame() + (key.IsButton() ? 2 : 0), scaleX, IMAGE_SCALE};
    TouchEffectManager::GetInstance().AddEffect(*this, TfTouchEffect::ID_BUTTON,
                                                static_cast<float>(area.paintX),
                                                static_cast<float>(area.paintY), &area, std::move(picture));
}

}  // namespace tarvex::framework
