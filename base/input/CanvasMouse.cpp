// What the mouse can do and a finger can't: its wheel presses arrow keys, or moves two fingers apart.

#include "base/app/forms/FormManagerBase.h"
#include "base/app/forms/UIComponent.h"
#include "base/input/Canvas.h"
#include "base/input/KInput.h"
#include "base/input/SurfaceManagerBase.h"
#include "host/Clock.h"
#include "host/Display.h"

#include <algorithm>
#include <utility>

namespace tarvex {
namespace {

namespace key = host::input::key;

constexpr float kPinchWidth = 500, kPinchPerTurn = 200;
constexpr float kPinchShare = 0.95f;  // of a narrow surface
constexpr std::int64_t kPinchEndMs = 500;

Ref<SurfaceBase> GetFirstSurface(SurfaceManagerBase* surfaces) {
    return surfaces ? surfaces->GetSurfaceList().FirstElement() : nullptr;
}

}  // namespace

/// Over the game's world, unless the surface decides.
bool Canvas::IsWheelZooming() const {
    const Ref<SurfaceBase> surface = GetFirstSurface(surfaceManager_);
    const int mode = surface ? surface->GetMouseWheelMode() : 0;
    if (mode != 0) return mode == 2;
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    return forms && forms->GetFormsNum() == 1 &&
           std::ranges::any_of(forms->GetTopForm()->Components.List(), [](const Ref<UIComponent>& component) {
               return component->ClassName() == u"WorldComponent";
           });
}

/// Up and down where the forms ask for these, else left and right; these also while control and shift are
/// held.
int Canvas::GetWheelKey() {
    const float wheel = KInput::GetMouseWheel();
    if (wheel == 0 || IsWheelZooming()) return 0;
    const bool forced = (KInput::GetKey(key::LeftShift) && KInput::GetKey(key::LeftControl)) ||
                        (KInput::GetKey(key::RightShift) && KInput::GetKey(key::RightControl));
    if (!forced && checkUpDownKeyCount_ > 0 && wheelScrollForm_.expired())
        return wheel < 0 ? key::Down : key::Up;
    if (!forced) {
        const FormManagerBase* forms = FormManagerBase::GetInstance();
        if (forms) wheelScrollForm_ = forms->GetTopForm();
    }
    return wheel < 0 ? key::Right : key::Left;
}

void Canvas::RunMouseSteps() {
    if (std::exchange(cpatureStart_, false)) TakeScreenshot();
    if (IsFingerTouch()) {
        mousePinch_.active = false;
    } else if (!host::input::IsMouseHeld(1)) {
        PinchByWheel();
    }
}

void Canvas::TakeScreenshot() {
    FormManagerBase* forms = FormManagerBase::GetInstance();
    const Ref<SurfaceBase> surface = GetFirstSurface(surfaceManager_);
    if (!forms) return;
    forms->SetPause(false);
    if (forms->IsCapturing() || !surface) return;
    std::optional<std::vector<Text>> sizes;
    if (host::display::Width() == 1280 && host::display::Height() == 720)
        sizes.emplace(1, u"1280:720,_1280_720_switch");
    forms->Capture(surface, sizes, nullptr, false, true);
}

void Canvas::PinchByWheel() {
    const auto send = [this](int action, bool both) {
        MotionEvent evt{action, {{.id = 0, .x = mousePinch_.x0, .y = mousePinch_.y}}, true};
        if (both) evt.pointers.push_back({.id = 1, .x = mousePinch_.x1, .y = mousePinch_.y});
        OnTouchEvent(evt);
    };
    const std::int64_t now = host::clock::MonotonicMs();
    const float wheel = KInput::GetMouseWheel();
    if (wheel != 0 && IsWheelZooming()) {
        if (!mousePinch_.active) {
            // Both fingers have to begin on the surface.
            const Ref<SurfaceBase> surface = GetFirstSurface(surfaceManager_);
            const auto left = static_cast<float>(surface ? std::max(surface->GetX(), 0) : 0);
            const auto width = static_cast<float>(surface ? surface->GetWidth() : host::display::Width());
            mousePinch_ = {true, static_cast<float>(host::display::Height()) - host::input::Mouse().y, left,
                           left + std::min(kPinchWidth, width * kPinchShare), now};
            send(MotionEvent::ACTION_DOWN, false);
            send(MotionEvent::ACTION_POINTER_2_DOWN, true);
        }
        mousePinch_.x1 = std::max(mousePinch_.x1 + wheel * kPinchPerTurn, mousePinch_.x0);
        mousePinch_.time = now;
        send(MotionEvent::ACTION_MOVE, true);
    } else if (mousePinch_.active && now - mousePinch_.time >= kPinchEndMs) {
        send(MotionEvent::ACTION_POINTER_2_UP, true);
        mousePinch_.active = false;
    }
}

}  // namespace tarvex
