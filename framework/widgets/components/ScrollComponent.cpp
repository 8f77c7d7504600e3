/*
 * Holds a scroll position and moves it by a finger or by the game view's scroll bar. With the bar,
 * OnDraw only registers it, and GetTouchValue and SetTouchValue carry the position out and in.
 * Otherwise OnDraw registers a drag area, whose events go through OnTouchEvent to Drag; this moves
 * scroll_ and leaves a step in scrollFriction_, with which OnUpdate glides on after the finger has
 * gone. Between updates scroll_ may lie outside the range, so Value() clamps on its own.
 */
#include "framework/widgets/components/ScrollComponent.h"

#include "base/input/TouchEvent.h"
#include "base/input/TouchOption.h"
#include "base/types/Graph.h"
#include "framework/world/surfaces/TfGameView.h"

#include <cmath>
#include <cstdlib>
#include <utility>

namespace tarvex::framework {
namespace {

constexpr int kTremble = 3;         // by so many units a finger that taps may move
constexpr float kFriction = 0.78f;  // what is left of the glide after each update
constexpr int kBarWidth = 6;

}  // namespace

ScrollComponent::ScrollComponent(Text name, Orientations orientation, ScrollStyles style, int minimum,
                                 int maximum, int largeChange)
    : ComponentBase(std::move(name)),
      Orientation(orientation),
      Style(style),
      Minimum(minimum),
      LargeChange(largeChange),
      maximum_(maximum),
      scroll_(static_cast<float>(minimum)) {}

// std::clamp needs its limits in order, and Maximum() sees to that with at least one page. Minimum
// 0, a maximum of 5 and LargeChange 10 give 0 to 0.
float ScrollComponent::AdjustScroll(float value) const noexcept {
    return std::clamp(value, static_cast<float>(Minimum), static_cast<float>(Maximum() - LargeChange));
}

void ScrollComponent::Reset() noexcept {
    scrollFriction_ = 0;
    SetValue(Minimum);
}

void ScrollComponent::OnDraw(Graphics& g, float x, float y, float width, float height) {
    if (Style == ScrollStyles::ScrollBar) {
        TfGameView::AddTouch(&g, TfGameView::ID_VSCROLLBAR, x + width - kBarWidth, y + 1, kBarWidth,
                             height - 2, TfGameView::VALUE_SCROLL,
                             TouchOption::Create({maximum_ - Minimum, LargeChange,
                                                  AutoSelection ? TfGameView::VALUE_SELECT : -1}));
        return;
    }
    const tarvex::Size game = TfGameView::GameSize();
    const auto gameWidth = static_cast<float>(game.Width), gameHeight = static_cast<float>(game.Height);
    int flag = TouchOption::FLAG_THROUGH;
    if (Checked(TfGameView::GetInstance()).CheckTouch(TfGameView::TID_SCROLL)) {
        // A drag may leave the component; a tap still reaches what lies below.
        if (!scrollLock_) flag = 0;
        x = y = 0;
        width = gameWidth;
        height = gameHeight;
    } else {
        if (width <= 0) width = gameWidth - x;
        if (height <= 0) height = gameHeight - y;
    }
    TfGameView::AddTouch(&g, TfGameView::TID_SCROLL, x, y, width, height, 0, TouchOption::Drag(1, 1, flag));
}

void ScrollComponent::OnUpdate() {
    // Comes before the return, so that a position dragged beyond an end goes back even at rest.
    scroll_ = AdjustScroll(scroll_);
    if (scrollFriction_ == 0) return;
    if (!Checked(TfGameView::GetInstance()).CheckTouch(TfGameView::TID_SCROLL)) {
        const float before = scroll_;
        scroll_ = AdjustScroll(scroll_ + scrollFriction_);
        // The step becomes the way really gone, which ends the glide at the limit: at 88 of 90 a
        // step of 5 moves 2, and the next update moves 0.
        scrollFriction_ = scroll_ - before;
    }
    scrollFriction_ *= kFriction;
}

bool ScrollComponent::OnTouchEvent(TouchEvent& e) {
    if (e.component->id != TfGameView::TID_SCROLL) return true;
    switch (e.type) {
        case TouchEvent::TYPE_DOWN:
            scrollFriction_ = 0;
            scrollLock_ = true;
            scrollOnDown_ = {e.x, e.y};
            break;
        case TouchEvent::TYPE_LEAVE:
        case TouchEvent::TYPE_CANCEL:
            IsScrolling = false;
            break;
        case TouchEvent::TYPE_GRID_DRAG:
            Drag(e);
            break;
        default:
            break;
    }
    return false;
}

void ScrollComponent::Drag(const TouchEvent& e) {
    const bool horizontal = Orientation == Orientations::Horizontal;
    const int way = horizontal ? scrollOnDown_.X - e.x : scrollOnDown_.Y - e.y;
    // Measured from where the finger came down, so slow moves add up: 3 units are still a tap, 4
    // scroll.
    if (scrollLock_ && std::abs(way) <= kTremble) return;
    scrollLock_ = false;

    const auto step = static_cast<float>(-(horizontal ? e.dx : e.dy));
    // Keeps the faster step, which OnUpdate wears down, but a turn counts at once: with 7.8 left,
    // 5 changes nothing and -2 replaces it.
    if (scrollFriction_ * step < 0 || std::abs(scrollFriction_) < std::abs(step)) scrollFriction_ = step;
    if (step == 0) return;

    const float sign = step < 0 ? -1.0f : 1.0f;
    const auto end = static_cast<float>(step < 0 ? Minimum : Maximum() - LargeChange);
    // The part of the step before the end, 0 if already beyond. From 85 with the end at 90, a step
    // of 8 gives 5 here and leaves 3 to the loop.
    const float inside = std::max(std::min(std::abs(step), (end - scroll_) * sign), 0.0f);
    scroll_ += sign * inside;
    // Beyond the end each unit moves it less.
    for (float rest = std::abs(step) - inside; rest > 0; rest--)
        scroll_ += sign * Graph::Easing(1.0f, 0, LargeChange / 2, (scroll_ - end) * sign, 80);
    IsScrolling = true;
}

TouchValue ScrollComponent::GetTouchValue(int type, int index) {
    if (Style != ScrollStyles::ScrollBar || type != TfGameView::VALUE_SCROLL)
        return ComponentBase::GetTouchValue(type, index);
    return ToInt(scroll_);
}

bool ScrollComponent::SetTouchValue(int type, int value) {
    if (Style != ScrollStyles::ScrollBar || type != TfGameView::VALUE_SCROLL)
        return ComponentBase::SetTouchValue(type, value);
    SetValue(value);
    return true;
}

}  // namespace tarvex::framework
