// The fingers on the screen, and the ripples they leave.

#include "base/app/IApplication.h"
#include "base/input/Canvas.h"
#include "base/input/SurfaceManagerBase.h"
#include "base/input/TarvexlibInput.h"
#include "base/input/developer/PaintMode.h"
#include "base/port/Config.h"
#include "host/Display.h"
#include "host/Input.h"

#include <utility>

namespace tarvex {
namespace {

using host::input::Phase;
using host::input::Touch;
using Pointers = std::vector<MotionEvent::Pointer>;

/// Whoever starts the game often still has a finger on the screen.
constexpr int kDeafFrames = 10;

MotionEvent::Pointer ToPointer(const Touch& touch) {
    return {touch.id,
            static_cast<float>(ToInt(touch.x)),
            static_cast<float>(host::display::Height() - ToInt(touch.y)),
            touch.dx,
            touch.dy,
            touch.seconds};
}

}  // namespace

bool Canvas::IsFingerTouch() {
    return !host::input::Touches().empty();
}

/// What moved by less than a pixel reports how it moved in the time.
MotionEvent::Pointer Canvas::FollowFinger(const Touch& touch) {
    MotionEvent::Pointer pointer = ToPointer(touch);
    if (touch.phase == Phase::Began) onTouchPointer_[touch.id] = {};
    const auto known = onTouchPointer_.find(touch.id);
    if (known == onTouchPointer_.end()) return pointer;
    TouchPointer& last = known->second;
    if (touch.dx * touch.dx + touch.dy * touch.dy < 1) {
        pointer.dx = (touch.x - last.x) * touch.seconds;
        pointer.dy = (touch.y - last.y) * touch.seconds;
    }
    last = {touch.x, touch.y};
    if (touch.phase == Phase::Ended || touch.phase == Phase::Cancelled) onTouchPointer_.erase(known);
    return pointer;
}

void Canvas::OnInputUpdate() {
    const std::span<const Touch> touches = host::input::Touches();
    if (invalidTouch_ || touchCancel_ || touches.empty() || IApplication::TotalFrames() <= kDeafFrames)
        return;
    if (PaintMode::HasMouse()) return;

    std::array<Pointers, 5> fingers;  // by phase
    const auto in = [&](Phase phase) -> Pointers& { return fingers[static_cast<std::size_t>(phase)]; };
    for (const Touch& touch : touches) {
        const MotionEvent::Pointer pointer = FollowFinger(touch);
        if (touch.phase != Phase::Stationary) in(touch.phase).push_back(pointer);
    }
    if (Config::DEBUG && touches.size() > 2) {
        // Three fingers let go of everything.
        touchCancel_ = true;
        fingers = {};
        for (const Touch& touch : touches) {
            if (touch.phase == Phase::Began) continue;
            in(Phase::Cancelled).push_back(ToPointer(touch));
            onTouchPointer_.erase(touch.id);
        }
    }

    const Pointers &down = in(Phase::Began), &up = in(Phase::Ended);
    const bool moving = !in(Phase::Moved).empty();
    const std::size_t further = moving ? 0 : 1;  // the first one has an event of its own unless some move
    if (!down.empty()) {
        if (!moving) {
            AddTouchEffect(down[0].x, down[0].y);
            OnTouchEvent({MotionEvent::ACTION_DOWN, {down[0]}});
        }
        DeliverFurther(MotionEvent::ACTION_POINTER_DOWN, std::span(down).subspan(further));
    }
    if (moving) OnTouchEvent({MotionEvent::ACTION_MOVE, std::move(in(Phase::Moved))});
    if (!in(Phase::Cancelled).empty())
        OnTouchEvent({MotionEvent::ACTION_CANCEL, std::move(in(Phase::Cancelled))});
    if (!up.empty()) {
        DeliverFurther(MotionEvent::ACTION_POINTER_UP, std::span(up).subspan(further));
        if (!moving) OnTouchEvent({MotionEvent::ACTION_UP, {up[0]}});
    }
}

void Canvas::DeliverFurther(int action, std::span<const MotionEvent::Pointer> fingers) {
    if (fingers.empty()) return;
    std::uint64_t bits = 0;
    for (const MotionEvent::Pointer& finger : fingers) {
        bits |= std::uint64_t{256} << (finger.id & 31);
    }
    OnTouchEvent({action | static_cast<int>(bits), {fingers.begin(), fingers.end()}});
}

void Canvas::OnTouchEvent(const MotionEvent& evt) {
    if (!surfaceManager_) return;
    const std::vector<Ref<SurfaceBase>>& surfaces = surfaceManager_->GetSurfaceList().List();
    for (auto surface = surfaces.rbegin(); surface != surfaces.rend(); ++surface) {
        (*surface)->OnReceiveTouchEvent(evt);
    }
}

bool Canvas::OnTrackballEvent(const MotionEvent& evt) {
    for (int i = surfaceManager_ ? surfaceManager_->GetSurfaceList().Size() : 0; --i >= 0;)
        surfaceManager_->GetSurfaceList()[i]->OnReceiveTrackballEvent(evt);
    return true;
}

void Canvas::CancelTouches() {
    Pointers cancelled;
    for (const Touch& touch : host::input::Touches()) {
        if (touch.phase != Phase::Cancelled) continue;
        MotionEvent::Pointer pointer = ToPointer(touch);
        pointer.dx = pointer.dy = pointer.dt = 0;
        cancelled.push_back(pointer);
        onTouchPointer_.erase(touch.id);
    }
    if (!cancelled.empty()) OnTouchEvent({MotionEvent::ACTION_CANCEL, std::move(cancelled)});
}

// --- Ripples -----------------------------------------------------------------------------------------------

void Canvas::AddTouchEffect(float x, float y) {
    if (Config::TOUCH_EFFECT_FPS > 0) touchEffects_.push_back({ToInt(x), ToInt(y), 0});
}

void Canvas::DrawTouchEffect(Graphics& g) {
    const int end = Config::TOUCH_EFFECT_FPS / 2;
    std::erase_if(touchEffects_, [end](TouchEffect& effect) { return ++effect.frame >= end; });
    for (auto effect = touchEffects_.rbegin(); effect != touchEffects_.rend(); ++effect) {
        Tarvexlib::DrawTouchEffect(g, static_cast<float>(effect->x), static_cast<float>(effect->y),
                                   effect->frame, end);
    }
}

}  // namespace tarvex
