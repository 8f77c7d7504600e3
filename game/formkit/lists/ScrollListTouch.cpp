// How a finger moves a list, and how the list glides on.
#include "game/formkit/lists/ScrollList.h"

#include "framework/world/surfaces/TfGameView.h"
#include "game/formkit/MyMath.h"

#include <algorithm>

namespace MyFormEditor {

// Press and Release return at once, so Follow gets just the events in between. Its drags never
// select a row, and the answer is then NONE.
RESULT_ONCLICK ScrollList::OnTouchEvent(const TouchEvent& e) {
    if (!isTouchEnable_) return RESULT_ONCLICK::NONE;
    if (e.type == TouchEvent::TYPE_DOWN) return Press(e);
    if (e.type == TouchEvent::TYPE_UP) return Release(e);
    // By the finger's place, as the areas under it change while it is down.
    if (e.IsPositive() || e.type == TouchEvent::TYPE_ON || e.type == TouchEvent::TYPE_LOST) Follow(e);
    return RESULT_ONCLICK::NONE;
}

RESULT_ONCLICK ScrollList::Press(const TouchEvent& e) {
    // A press brings rows that are still opening to kOpeningFrames, wherever it lands.
    for (MyFormEditor::EffectData& row : EffectData)
        row.frame_ = std::max(row.frame_, kOpeningFrames);
    // The bar is tested first, so it wins where its area overlaps the list.
    if (touchRectBar_.IsHit(e.x, e.y)) {
        SelectedId = -1;
        state_.Set(STATE::DRAG_BAR);
    } else if (touchRect_ && touchRect_->Contains(e.x, e.y)) {
        // Follow measures the finger's way from here. A pending line request is dropped, or
        // GetAutoScrollTarget would still glide to it after the release.
        oldPos_ = Along(e.x, e.y);
        requestScroll_ = -1;
        state_.Set(STATE::PUSH);
        if (SelectType == DOWN) return UpdateSelect(e);
    }
    return RESULT_ONCLICK::NONE;
}

RESULT_ONCLICK ScrollList::Release(const TouchEvent& e) {
    switch (state_.Get()) {
        case STATE::PUSH:
            dragSpeed_ = 0;
            // A tap leaves a list within its range where it is; one caught past an end still has
            // to glide back.
            state_.Set(PastEnd() == 0 ? STATE::STAY : STATE::AUTO_SCROLL);
            if (SelectType == UP && GetTouchId(e.x, e.y) != -1) return UpdateSelect(e);
            break;
        case STATE::DRAG:
            Drag(Along(e.x, e.y));
            // frameDrag_ holds the way since the last UpdateMotion. When it is 0, the speed of the
            // frame before stays, so a release between two moves still flings.
            if (frameDrag_ != 0) dragSpeed_ = frameDrag_;
            state_.Set(STATE::AUTO_SCROLL);
            break;
        case STATE::DRAG_BAR:
            DragBar(Along(e.x, e.y));
            dragSpeed_ = 0;
            state_.Set(STATE::AUTO_SCROLL);
            break;
        default:
            break;
    }
    return RESULT_ONCLICK::NONE;
}

void ScrollList::Follow(const TouchEvent& e) {
    if (!isScrollEnable_ || GetMaxScroll() == 0) return;
    const int position = Along(e.x, e.y);
    if (state_.Get() == STATE::DRAG) return Drag(position);
    if (state_.Get() == STATE::DRAG_BAR) return DragBar(position);
    if (state_.Get() != STATE::PUSH) return;
    // Small moves inside the list still count as a tap, so Release can select the row.
    if (std::abs(position - oldPos_) <= DRAG_ASOBI_DISTANCE && touchRect_->Contains(e.x, e.y)) return;
    // The drag is measured from here; otherwise the list would jump by the distance already gone.
    oldPos_ = position;
    frameDrag_ = dragSpeed_ = 0;
    state_.Set(STATE::DRAG);
}

// touchScroll_ runs from 0 at the start down to -GetMaxScroll(). With a maximum of 200, 30 gives
// 30, -240 gives 40 and -50 gives 0.
int ScrollList::PastEnd() const {
    return std::max({touchScroll_, -GetMaxScroll() - touchScroll_, 0});
}

/// Past an end the list follows less and less, both ways, and beyond 100 pixels no more.
void ScrollList::Drag(int position) {
    int delta = position - std::exchange(oldPos_, position);
    // 25 pixels past an end, a move of 8 becomes 6.
    delta = ToInt(delta * std::max(1 - PastEnd() / 100.0f, 0.0f));
    if (delta != 0) SelectedId = -1;
    // Several moves may come in one frame, so they add up until UpdateMotion takes them.
    frameDrag_ += delta;
    touchScroll_ += delta;
}

/// The middle of the knob follows the finger.
void ScrollList::DragBar(int position) {
    const int knob = GetScrollBarSize(SeenLength(), Lines(), ShownLines()), way = SeenLength() - knob;
    // With a way of 80 and a knob of 20, a finger 50 from barStart_ gives (50 - 10) / 80, half of
    // the scroll. A knob that fills the bar leaves no way, hence the test before dividing.
    const float part = way > 0 ? static_cast<float>(position - barStart_ - knob / 2) / way : 0;
    touchScroll_ = -ToInt(std::clamp(part, 0.0f, 1.0f) * GetMaxScroll());
}

void ScrollList::UpdateMotion() {
    constexpr int kGlideFrames = 16;
    const SurfaceBase* view = tarvex::framework::TfGameView::GetInstance();
    const STATE state = state_.Get();
    if (state == STATE::START || state == STATE::STAY) return;
    if (state != STATE::AUTO_SCROLL) {
        // What was gathered since the last call becomes the speed, and the next frame starts from
        // 0.
        dragSpeed_ = std::exchange(frameDrag_, 0);
        if (view && !view->IsTouch()) state_.Set(STATE::AUTO_SCROLL);  // the release went elsewhere
        return;
    }
    if (state_.IsInit(true)) {
        startAutoScroll_ = touchScroll_;
        // The clamp brings back a list that is past an end and stops a fling at the ends.
        endAutoScroll_ = std::clamp(GetAutoScrollTarget(), -GetMaxScroll(), 0);
        frameDrag_ = 0;
    }
    touchScroll_ = ToInt(
        MyMath::GetPosByCosMaxToMinSpeed(kGlideFrames, state_.counter_, startAutoScroll_, endAutoScroll_));
    // A list that is already in place needn't wait out the glide.
    if (!state_.Wait(kGlideFrames) && startAutoScroll_ != endAutoScroll_) return;
    requestScroll_ = -1;
    touchScroll_ = std::max(touchScroll_, -GetMaxScroll());
    state_.Set(STATE::STAY);
}

/// The nearer line, and as many more as the finger would have gone in five frames.
int ScrollList::GetAutoScrollTarget() const {
    const int line = LineHeight();
    if (requestScroll_ != -1) return -line * requestScroll_;
    // Lines of 20, touchScroll_ -47 and speed -9: the fling is -45 cut to -40, rest is 7, and the
    // target is -80. At -53, rest is 13, more than half a line, so it is -100.
    const int fling = 5 * dragSpeed_ / line * line, rest = -touchScroll_ % line;
    return fling + touchScroll_ + rest - (rest > line / 2 ? line : 0);
}

int ScrollList::GetTouchId(int x, int y) const {
    if (!touchRect_ || !touchRect_->Contains(x, y) || elementWidth < 1 || elementHeight < 1) return -1;
    x -= touchRect_->x;
    y -= touchRect_->y;
    const int along = Along(x, y) - touchScroll_,
              place = IsHorizontal() ? y / elementHeight : x / elementWidth;
    // With three across, lines of 20, touchScroll_ -40 and a finger 30 along in place 1, along is
    // 70, so the id is 3 * 3 + 1 = 10.
    const int id = along / LineHeight() * Across() + place;
    return along >= 0 && place < Across() && id < allNum_ ? id : -1;
}

RESULT_ONCLICK ScrollList::UpdateSelect(const TouchEvent& e) {
    const int id = GetTouchId(e.x, e.y);
    // A press on no row gives -1, which clears the selection and counts as a change too.
    if (id == SelectedId) return RESULT_ONCLICK::NONE;
    SelectedId = SelectingId = keyFocusId_ = id;
    return RESULT_ONCLICK::CHANGE_SELECT;
}

void ScrollList::OnTouchList(const TouchEvent& e) {
    if (e.component && (e.type == TouchEvent::TYPE_DOWN || e.type == TouchEvent::TYPE_ENTER))
        touchingElementIndex_ = e.component->value & 0xFFFF;
}

}  // namespace MyFormEditor
