/*
 * Turns touches on a slider into a slot number. Draw() stores the bar's place on the screen,
 * against which OnTouchEvent() tests a press, so it has to run first. A drag moves the knob
 * freely, Update() then rounds its place to a slot, and a lost touch puts it back on the chosen
 * one.
 */
#include "game/formkit/lists/ScrollBar.h"

#include "base/graphics/Graphics.h"
#include "base/input/TouchEvent.h"

namespace MyFormEditor {

bool ScrollBar::Update() {
    // Half a slot is added to round to the nearest: with slots of 20, a knob at 30 gives 40 / 20 =
    // 2.
    const int num = std::clamp((scrollValue_ + Slot() / 2) / Slot(), 0, std::max(MaxNum - 1, 0));
    if (num == selectingNum_) return false;
    SetSelectingNum(num);
    return true;
}

void ScrollBar::OnTouchEvent(const TouchEvent& e) {
    if (e.type == TouchEvent::TYPE_DOWN) isDragged_ = touchRectBar_.IsHit(e.x, e.y);
    if (e.type == TouchEvent::TYPE_LOST) {
        scrollValue_ = KeptOnTrack(selectingNum_ * Slot());
        isDragged_ = false;
    } else if (isDragged_ && (e.type == TouchEvent::TYPE_DOWN || e.type == TouchEvent::TYPE_DRAG)) {
        scrollValue_ =
            KeptOnTrack((IsHorizontal() ? e.x - touchRectBar_.x : e.y - touchRectBar_.y) - Slot() / 2);
    }
}

void ScrollBar::Draw(Graphics& g, int x, int y, int padding) {
    const Rect track{x, y, Width, Height}, area = track.Grown(padding, padding, padding, padding);
    const int knob = MaxNum > 1 ? ScrollList::GetScrollBarSize(Length(), MaxNum, 1) : 0;
    ScrollList::DrawBar(g, track, IsHorizontal(), scrollValue_, knob, Colors);
    touchRectBar_ = area.Moved(g.GetOriginX(), g.GetOriginY());
    if (isDragged_) {
        Key::AddScreenTouch(g, Key::SCROLL_LIST_DRAG);
    } else {
        Key::AddTouch(g, area, Key::SCROLL_LIST_DRAG);
    }
}

}  // namespace MyFormEditor
