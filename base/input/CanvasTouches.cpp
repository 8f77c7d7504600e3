// The fingers on the screen, and the ripples they leave.

#include "base/app/IApplication.h"
#include "base/input/Canvas.h"
#include "base/input/SurfaceManagerBase.h"
#include "base/input/TarvexlibInput.h"
#include "base/input/developer/PaintMode.h"
#include "base/port/Config.h"
#include "host/Display.h"
#include "host/Input.h"

#include <algorithm>

namespace tarvex {
namespace {

using host::input::Phase;
using host::input::Touch;

/// Whoever starts the game often still has a finger on the screen.
constexpr int kDeafFrames = 10;

constexpr int ToAction(Phase phase) {
    switch (phase) {
        case Phase::Began:
            return MotionEvent::ACTION_DOWN;
        case Phase::Ended:
            return MotionEvent::ACTION_UP;
        case Phase::Cancelled:
            return MotionEvent::ACTION_CANCEL;
        // Moved and Stationary both end here, so a resting finger is a move beside one that acts.
        default:
            return MotionEvent::ACTION_MOVE;
    }
}

MotionEvent::Pointer ToPointer(const Touch& touch) {
    return {touch.id,
            static_cast<float>(ToInt(touch.x)),
            static_cast<float>(host::display::Height() - ToInt(touch.y)),
            touch.dx,
            touch.dy,
            touch.seconds,
            ToAction(touch.phase)};
}

}  // namespace

bool Canvas::IsFingerTouch() {
    // Counts touches in any phase, so also one that is just ending.
    return !host::input::Touches().empty();
}

/// What moved by less than a pixel reports how it moved in the time.
MotionEvent::Pointer Canvas::FollowFinger(const Touch& touch) {
    MotionEvent::Pointer pointer = ToPointer(touch);
    if (touch.phase == Phase::Began) onTouchPointer_[touch.id] = {};
    const auto known = onTouchPointer_.find(touch.id);
    // A finger whose start wasn't heard, for instance because touches were invalid then, has no
    // entry and is passed on as the host reports it.
    if (known == onTouchPointer_.end()) return pointer;
    TouchPointer& last = known->second;
    // Compares the squared length, which needs no root: 0.6 both ways gives 0.72 and counts as
    // less than a pixel.
    if (touch.dx * touch.dx + touch.dy * touch.dy < 1) {
        pointer.dx = (touch.x - last.x) * touch.seconds;
        pointer.dy = (touch.y - last.y) * touch.seconds;
    }
    last = {touch.x, touch.y};
    // Must stay behind the line above, since last refers into the entry that is erased here.
    if (touch.phase == Phase::Ended || touch.phase == Phase::Cancelled) onTouchPointer_.erase(known);
    return pointer;
}

void Canvas::OnInputUpdate() {
    // Frame 10 is still deaf and 11 is the first that is heard. Leaving before presses_ is asked
    // also keeps these touches from it.
    if (invalidTouch_ || touchCancel_ || IApplication::TotalFrames() <= kDeafFrames) return;
    const std::span<const Touch> touches = presses_.Hear(host::input::Touches());
    if (touches.empty() || PaintMode::HasMouse()) return;

    // If one finger does something, all are sent, the resting ones included.
    if (std::ranges::all_of(touches, [](const Touch& touch) { return touch.phase == Phase::Stationary; }))
        return;

    MotionEvent evt;
    for (const Touch& touch : touches) {
        evt.pointers.push_back(FollowFinger(touch));
    }
    if (Config::DEBUG && touches.size() > 2) {
        // Three fingers let go of everything.
        touchCancel_ = true;
        // The surfaces haven't heard of a finger that only now goes down, so there is nothing to
        // cancel for it. The others are cancelled below.
        std::erase_if(evt.pointers,
                      [](const auto& finger) { return finger.action == MotionEvent::ACTION_DOWN; });
        for (MotionEvent::Pointer& finger : evt.pointers) {
            finger.action = MotionEvent::ACTION_CANCEL;
            onTouchPointer_.erase(finger.id);
        }
    }
    // Searched after the removal above, so letting go with three fingers leaves no ripple. One
    // finger moving in the same frame prevents it as well.
    const auto down =
        std::ranges::find(evt.pointers, MotionEvent::ACTION_DOWN, &MotionEvent::Pointer::action);
    const bool moving =
        std::ranges::any_of(touches, [](const Touch& touch) { return touch.phase == Phase::Moved; });
    if (down != evt.pointers.end() && !moving) AddTouchEffect(down->x, down->y);
    OnTouchEvent(evt);
}

void Canvas::OnTouchEvent(const MotionEvent& evt) {
    if (!surfaceManager_) return;
    const std::vector<Ref<SurfaceBase>>& surfaces = surfaceManager_->GetSurfaceList().List();
    // From the last surface to the first. None can stop the event, so each one hears it.
    for (auto surface = surfaces.rbegin(); surface != surfaces.rend(); ++surface) {
        (*surface)->OnReceiveTouchEvent(evt);
    }
}

bool Canvas::OnTrackballEvent(const MotionEvent& evt) {
    // Without a manager the count is 0 and the loop doesn't start; otherwise i runs from the size
    // minus 1 down to 0.
    for (int i = surfaceManager_ ? surfaceManager_->GetSurfaceList().Size() : 0; --i >= 0;)
        surfaceManager_->GetSurfaceList()[i]->OnReceiveTrackballEvent(evt);
    return true;
}

void Canvas::OnNewPage() {
    presses_.OnNewPage();
    CurrentKeypad().ClearKeyBuffer();
    if (!surfaceManager_) return;
    for (const Ref<SurfaceBase>& surface : surfaceManager_->GetSurfaceList().List()) {
        surface->ForgetClicks();
    }
}

void Canvas::CancelTouches() {
    MotionEvent cancelled;
    for (const Touch& touch : host::input::Touches()) {
        // Only what the host itself reports as cancelled; a finger that is still down is left to
        // invalidTouch_.
        if (touch.phase != Phase::Cancelled) continue;
        MotionEvent::Pointer pointer = ToPointer(touch);
        // A cancelled touch must not look like a last movement.
        pointer.dx = pointer.dy = pointer.dt = 0;
        cancelled.pointers.push_back(pointer);
        onTouchPointer_.erase(touch.id);
    }
    if (!cancelled.pointers.empty()) OnTouchEvent(cancelled);
}

// --- Ripples -----------------------------------------------------------------------------------------------

void Canvas::AddTouchEffect(float x, float y) {
    // A rate of 0 or less turns the ripples off.
    if (Config::TOUCH_EFFECT_FPS > 0) touchEffects_.push_back({ToInt(x), ToInt(y), 0});
}

void Canvas::DrawTouchEffect(Graphics& g) {
    // Half a second's worth of frames. At a rate of 30 this is 15: a ripple starts at 0, is
    // counted up before it is drawn, shows as 1 to 14 and goes at 15.
    const int end = Config::TOUCH_EFFECT_FPS / 2;
    std::erase_if(touchEffects_, [end](TouchEffect& effect) { return ++effect.frame >= end; });
    // Newest first, so older ripples are drawn over younger ones.
    for (auto effect = touchEffects_.rbegin(); effect != touchEffects_.rend(); ++effect) {
        Tarvexlib::DrawTouchEffect(g, static_cast<float>(effect->x), static_cast<float>(effect->y),
                                   effect->frame, end);
    }
}

}  // namespace tarvex
