// What the mouse can do and a finger can't: its wheel presses arrow keys or zooms, and
// its right button lets a developer skip ahead.

#include "base/app/IApplication.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/app/forms/UIComponent.h"
#include "base/graphics/Offscreen.h"
#include "base/input/Canvas.h"
#include "base/input/KInput.h"
#include "base/input/KeyEvent.h"
#include "base/input/SurfaceManagerBase.h"
#include "base/input/developer/PaintMode.h"
#include "base/port/Config.h"
#include "host/Display.h"

#include <algorithm>
#include <utility>

namespace tarvex {
namespace {

namespace key = host::input::key;

Ref<SurfaceBase> GetFirstSurface(SurfaceManagerBase* surfaces) {
    return surfaces ? surfaces->GetSurfaceList().FirstElement() : nullptr;
}

}  // namespace

/// Over the game's world, unless the surface decides.
bool Canvas::IsWheelZooming() const {
    const Ref<SurfaceBase> surface = GetFirstSurface(surfaceManager_);
    const int mode = surface ? surface->GetMouseWheelMode() : 0;
    // 0 leaves the choice to the forms and 2 zooms; any other mode keeps the wheel for the arrow
    // keys.
    if (mode != 0) return mode == 2;
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    // A second form, such as a dialog over the world, gives the wheel back to the keys.
    if (!forms || forms->GetFormsNum() != 1) return false;
    const Ref<FormBase> form = forms->GetTopForm();
    return Offscreen::IsLaidOutBy(form.Get()) ||
           std::ranges::any_of(form->Components.List(), [](const Ref<UIComponent>& component) {
               return component->ClassName() == u"WorldComponent";
           });
}

/// Up and down where the forms ask for these, else left and right; these also while control and shift are
/// held.
int Canvas::GetWheelKey() {
    const float wheel = KInput::GetMouseWheel();
    if (wheel == 0 || IsWheelZooming()) return 0;
    // Both keys must be on the same side of the keyboard.
    const bool forced = (KInput::GetKey(key::LeftShift) && KInput::GetKey(key::LeftControl)) ||
                        (KInput::GetKey(key::RightShift) && KInput::GetKey(key::RightControl));
    // Once the wheel has moved a form left or right it stays with that, even if the form then
    // starts to ask for up and down. RunKeyCycle ends this at a key press or a change of the top
    // form.
    if (!forced && checkUpDownKeyCount_ > 0 && wheelScrollForm_.expired())
        return wheel < 0 ? key::Down : key::Up;
    if (!forced) {
        const FormManagerBase* forms = FormManagerBase::GetInstance();
        if (forms) wheelScrollForm_ = forms->GetTopForm();
    }
    return wheel < 0 ? key::Right : key::Left;
}

void Canvas::RunMouseSteps() {
    // The request is taken back as it is read, so it yields one picture. It is served even while
    // PaintMode has the mouse.
    if (std::exchange(cpatureStart_, false)) TakeScreenshot();
    if (PaintMode::HasMouse()) return;
    FollowRightButton();
    // GetWheelKey returns 0 whenever IsWheelZooming holds, so one turn doesn't both zoom and press
    // a key.
    if (!IsFingerTouch() && !onMouseRight_) ZoomByWheel();
}

/// For developers it is also the key 4, which lets the forms run fast.
void Canvas::FollowRightButton() {
    const bool held = host::input::IsMouseHeld(1);
    // Recorded before the switch is checked, because IsGameSkip reads onMouseRight_ even where
    // time skip is off.
    const bool changed = std::exchange(onMouseRight_, held) != held;
    if (!IApplication::IsTimeSkipEnable()) return;
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    const Ref<FormBase> top = forms ? forms->GetTopForm() : nullptr;
    // Runs in each cycle, not only when the button changes.
    timeSkip_.Update(top.Get());
    if (!changed) return;
    // The first code of the row for 4; GetKeyID would find no number for '4'.
    constexpr int kKey = key::Keypad0 + 4;
    if (!held) {
        // Asked before Release, as the press below is asked after Press: the key 4 is sent only
        // while no time skip runs.
        if (!timeSkip_.IsRunning()) OnKeyUp(kKey);
        return timeSkip_.Release();
    }
    timeSkip_.Press(top.Get());
    // The canvas's own keypad, whichever component has the focus.
    Keypad* const keypad = &keypad_;
    if (!timeSkip_.IsRunning()) OnKeyDown(kKey, {KeyEvent::ACTION_DOWN, kKey}, {&keypad, 1});
}

bool Canvas::IsGameSkip() const {
    if (!Config::ENGINE_EDITOR) return false;
    if (onMouseRight_ && !timeSkip_.IsRunning()) return true;
    return (KInput::GetKey(key::LeftControl) || KInput::GetKey(key::RightControl)) &&
           IApplication::IsMetaKeyEnable();
}

bool Canvas::IsTimeSkip() const {
    return Config::ENGINE_EDITOR && onMouseRight_ && timeSkip_.IsRunning();
}

void Canvas::TakeScreenshot() {
    FormManagerBase* forms = FormManagerBase::GetInstance();
    const Ref<SurfaceBase> surface = GetFirstSurface(surfaceManager_);
    if (!forms) return;
    // The pause ends even if no picture is taken after all.
    forms->SetPause(false);
    if (forms->IsCapturing() || !surface) return;
    std::optional<std::vector<Text>> sizes;
    if (host::display::Width() == 1280 && host::display::Height() == 720)
        sizes.emplace(1, u"1280:720,_1280_720_switch");
    forms->Capture(surface, sizes, nullptr, false, true);
}

void Canvas::ZoomByWheel() {
    const float notches = host::input::Wheel().y;
    if (notches == 0 || !surfaceManager_ || !IsWheelZooming()) return;
    const host::input::Position mouse = host::input::Mouse();
    // Turned to count y from the other edge, as ToPointer does: at a height of 720 a mouse at 100
    // is reported at 620.
    surfaceManager_->TurnWheel({mouse.x, static_cast<float>(host::display::Height()) - mouse.y, notches});
}

}  // namespace tarvex
