// The shape of a list, its place in the scrolling, and its drawing.
#include "game/formkit/lists/ScrollList.h"

#include "base/graphics/Graphics.h"
#include "base/input/TouchOption.h"
#include "game/formkit/MyMath.h"
#include "resid/form_editor.h"

#include <algorithm>

namespace MyFormEditor {

// Members are initialised in the order of the class, not of this list. GetAreaWidth() and
// GetAreaHeight() already read the counts, cell sizes and spaces here, so those must stay declared
// above listAreaWidthMax.
ScrollList::ScrollList(const Setup& setup)
    : dispXNum(std::max(setup.dispXNum, 1)),
      dispYNum(std::max(setup.dispYNum, 1)),
      elementWidth(setup.elementWidth),
      elementHeight(setup.elementHeight),
      listAreaWidthMax(GetAreaWidth()),
      listAreaHeightMax(GetAreaHeight()),
      Orientation(setup.orientation),
      UId(setup.uid),
      EffectData(dispYNum),
      effectSelect_(Res::RESFORMEDITOR_IMG::EFFECT_SELECT, true, setup.maxSizeEffectSelect),
      keyFocus_(setup.keyFocus) {
    effectSelect_.isVisible = false;
    SetItemCount(setup.allNum);
}

void ScrollList::SetNum(int xNum, int yNum, int allNum) {
    XNum = xNum;
    YNum = yNum;
    allNum_ = allNum == -1 ? GetMaxNum() : allNum;
    // Offsets run from 0 down to -GetMaxScroll(), so a list that became shorter is pulled back to
    // its new end.
    touchScroll_ = std::max(touchScroll_, -GetMaxScroll());
    if (IsFocseRelaseSelect()) {
        SelectedId = keyFocusId_ = -1;
        isKeyFocus_ = false;
    }
    // Set again to bring the focus within the new item count; with no items it becomes -1.
    SetKeyFocusId(keyFocusId_);
}

void ScrollList::SetItemCount(int count) {
    // Rounds up so that a part-filled line counts: 10 items, 3 across, give (10 + 2) / 3 = 4
    // lines.
    const int across = std::max(IsHorizontal() ? dispYNum : dispXNum, 1),
              lines = (count + across - 1) / across;
    SetNum(IsHorizontal() ? lines : across, IsHorizontal() ? across : lines, count);
    SetDrawsScrollBar(lines > ShownLines());
}

Rect ScrollList::GetCell(int elementId) const {
    const int line = elementId / Across() * LineHeight() + touchScroll_, place = elementId % Across();
    if (IsHorizontal()) return {line, place * elementHeight, elementWidth, elementHeight};
    return {place * elementWidth, line, elementWidth, elementHeight};
}

Rect ScrollList::Padded(const Rect& cell) const {
    return cell.Grown(-padding_.left, -padding_.top, -padding_.right, -padding_.bottom);
}

// --- Scrolling ---------------------------------------------------------------------------------------------

int ScrollList::SetScroll(int contentsNum) {
    if (!isScrollEnable_) return touchScroll_ = 0;
    // A jump replaces whatever drag or automatic scroll was going on.
    state_.Set(STATE::STAY);
    // The last lines can't come to the top, as the offset stops at GetMaxScroll().
    const int offset = -std::min(std::clamp(contentsNum, 0, Lines()) * LineHeight(), GetMaxScroll());
    // Positive for a move towards the end: from -40 to -80 gives 40.
    return std::exchange(touchScroll_, offset) - offset;
}

bool ScrollList::AddScroll(int addNum) {
    const int line = GetScrollNum() + addNum;
    const bool wraps = line < 0 || line > GetMaxScrollNum();
    SetScroll(!wraps ? line : line < 0 ? GetMaxScrollNum() : 0);
    return wraps;
}

void ScrollList::RequestAutoScroll(int scrollId) {
    // Only the wanted line is noted here; the offset hasn't moved yet when this returns.
    requestScroll_ = scrollId;
    state_.Set(STATE::AUTO_SCROLL);
}

int ScrollList::SetScrollForKeyFocus(int elementId) {
    const int top = GetTopContentsNum();
    // An item at the top gets one line of view before it, except item 0, which has none.
    const int moved = elementId >= 1 && elementId == top ? SetScroll(elementId - 1) : 0;
    // An item at the bottom gets one after it: with 5 lines shown from item 3, item 7 scrolls to 7
    // - 5 + 2 = 4.
    return elementId - top + 1 == ShownLines() ? SetScroll(elementId - ShownLines() + 2) : moved;
}

void ScrollList::SetDrawsScrollBar(bool draws) {
    isDrawsScrollBar_ = isScrollEnable_ = draws;
    if (draws) return;
    touchScroll_ = 0;
    // DrawScrollBar() returns early from now on and wouldn't renew this area, so the bar's last
    // place must be cleared here.
    touchRectBar_ = {};
}

// --- Selection ---------------------------------------------------------------------------------------------

int ScrollList::GetSelectId(bool isPlusStartTouchId) const {
    // SelectedId is public and can be written without a check, so its range is tested on reading.
    if (SelectedId < 0 || SelectedId >= allNum_) return -1;
    return SelectedId + (isPlusStartTouchId ? startTouchId_ : 0);
}

void ScrollList::SetSelectId(int selectId) {
    SelectedId = selectId;
    // The focus follows only if there is one; selecting doesn't create it.
    if (keyFocusId_ != -1) SetKeyFocusId(selectId);
    if (selectId == -1) isKeyFocus_ = false;
    if (selectId >= Shown() + GetTopContentsNum())
        touchScroll_ = std::max(-(selectId / Across() - ShownLines() + 1) * LineHeight(), -GetMaxScroll());
}

bool ScrollList::IsFocseRelaseSelect() const {
    // With the flag, the empty cells of the last line can stay selected: in a grid of 12 cells
    // with 10 items, 11 is kept, otherwise dropped.
    return SelectedId >= (IsKeyFocusSelectEnableOverAllNum_ ? GetMaxNum() : allNum_);
}

int ScrollList::GetLineElementsNum(int lineNo) const {
    // dispYNum counts elements here, not rows: 10 in lines of 4 leave 2 for the last line, while 8
    // leave no rest and the last line is full.
    const int rest = port::Remainder(dispYNum, XNum);
    return lineNo < GetLinesNum() - 1 || rest == 0 ? XNum : rest;
}

int ScrollList::GetCurrentColumnElementsNum() const {
    // A column that the last line doesn't reach is one shorter: 10 elements in lines of 4 make 3
    // lines, but column 3 has only 2 elements.
    return GetLinesNum() - (cursor_.x >= GetLineElementsNum(GetLinesNum() - 1) ? 1 : 0);
}

// --- Each frame --------------------------------------------------------------------------------------------

bool ScrollList::Update(bool isTouchEnable, bool isTopForm) {
    constexpr int kRowDelay = 7;
    // Rows start one after another, timed by row 0: row 2 begins to count once row 0 has reached
    // 14.
    for (int row = 0; row < std::ssize(EffectData) && EffectData[0].frame_ >= kRowDelay * row; ++row)
        ++EffectData[row].frame_;
    effectSelect_.Update(isTopForm);
    isTouchEnable_ = isTouchEnable;
    // Read before UpdateMotion() can change the state, so the frame in which a drag or automatic
    // scroll ends doesn't count as rest yet.
    const bool wasMoving = state_.Get() == STATE::DRAG || state_.Get() == STATE::AUTO_SCROLL;
    UpdateMotion();
    return !wasMoving && state_.Get() == STATE::STAY;
}

void ScrollList::AddTouch(Graphics& g) {
    // Draw() and DrawBg() depend on this flag, so the frame stays hidden unless the selected cell
    // is handled below.
    effectSelect_.isVisible = false;
    if (!touchRect_) return;
    // The stored areas are in screen coordinates, while touches are added relative to the origin
    // of the graphics.
    const auto local = [&](const Rect& area) { return area.Moved(-g.GetOriginX(), -g.GetOriginY()); };
    // The whole screen takes the touch during a drag, so the finger may leave the list without
    // ending it.
    if (state_.Get() == STATE::DRAG || state_.Get() == STATE::DRAG_BAR)
        return Key::AddScreenTouch(g, Key::SCROLL_LIST_DRAG);
    Key::AddTouch(g, local(*touchRect_), Key::SCROLL_LIST_DRAG);
    if (isScrollEnable_ && GetMaxScroll() > 0) Key::AddTouch(g, local(touchRectBar_), Key::SCROLL_LIST_DRAG);
    if (!isShowSelectEffect) return;
    if (isOneTouchSelect) {
        // One line more than fits, since a view stopped between lines shows parts of two. Pulled
        // past its start, the list has a negative top item, hence the 0.
        const int first = std::max(GetTopContentsNum(), 0),
                  end = std::min(first + Shown() + Across(), allNum_);
        for (int id = first; id < end; ++id)
            AddCellTouch(g, id);
    } else if (const int id = GetSelectId(); id != -1) {
        AddCellTouch(g, id);
        const Rect cell = GetCell(id).Moved(touchRect_->x, touchRect_->y);
        effectSelect_.isVisible = MyMath::IsHit(*touchRect_, cell);
        effectSelect_.SetPos(local(Padded(cell)));
    }
}

/// As much of it as is in view.
void ScrollList::AddCellTouch(Graphics& g, int id) const {
    const Rect cell = GetCell(id);
    // Cut to the view: a cell of height 40 at y = -15 keeps 0 to 25. Needs touchRect_, which
    // AddTouch() has checked.
    const int left = std::max(cell.x, 0), right = std::min(cell.x + cell.width, touchRect_->width);
    const int top = std::max(cell.y, 0), bottom = std::min(cell.y + cell.height, touchRect_->height);
    if (left >= right || top >= bottom) return;
    const Rect seen{left, top, right - left, bottom - top};
    // The item number is merged in by OR, so it must not reach the bits of the key value.
    Key::AddTouch(g, seen.Moved(touchRect_->x - g.GetOriginX(), touchRect_->y - g.GetOriginY()),
                  Key::VALUE_KEY_SCROLL_LIST | (id + startTouchId_));
}

void ScrollList::Draw(Graphics& g) const {
    effectSelect_.Draw(g);
}

void ScrollList::DrawBg(Graphics& g, int x, int y, int color) const {
    // SelectingId picks the cell, but the visibility is that of the selected one, as AddTouch()
    // left it.
    if (SelectingId == -1 || !effectSelect_.isVisible) return;
    const Rect cell = Padded(GetCell(SelectingId)).Moved(x, y);
    g.FillRect(cell.x, cell.y, cell.width, cell.height, color);
}

void ScrollList::DrawScrollBar(Graphics& g, int x, int y, const BarColors& colors, int padding) {
    if (!isDrawsScrollBar_) return;
    const int length = SeenLength();
    const Rect track = IsHorizontal() ? Rect{x, y, length, ScrollBarSize} : Rect{x, y, ScrollBarSize, length};
    const int knob = GetMaxScroll() > 0 ? GetScrollBarSize(length, Lines(), ShownLines()) : 0;
    // Scales the offset to the track: with length 200 and 20 lines of 40, an offset of -400 puts
    // the knob at 400 * 198 / 800 = 99.
    const int at = knob > 0 ? -touchScroll_ * (length - 2) / (Lines() * LineHeight()) : 0;
    DrawBar(g, track, IsHorizontal(), std::min(at, length - knob - (IsHorizontal() ? 1 : 2)), knob, colors);
    const Rect onScreen = track.Moved(g.GetOriginX(), g.GetOriginY());
    // Taken before the padding is added, so it marks the track itself and not the larger touch
    // area.
    barStart_ = Along(onScreen.x, onScreen.y);
    touchRectBar_ = onScreen.Grown(padding, padding, padding, padding);
}

void ScrollList::DrawBar(Graphics& g, const Rect& track, bool horizontal, int knobAt, int knobSize,
                         const BarColors& colors) {
    const Rect inner = track.Grown(-1, -1, -1, -1);
    g.FillRect(inner.x, inner.y, inner.width, inner.height, colors.back);
    // A list pulled past its start gives a negative place; the knob then rests at the start.
    knobAt = std::max(knobAt, 0);
    if (knobSize > 0 && horizontal) g.FillRect(inner.x + knobAt, inner.y, knobSize, inner.height, colors.bar);
    if (knobSize > 0 && !horizontal) g.FillRect(inner.x, inner.y + knobAt, inner.width, knobSize, colors.bar);
    // The border comes last, over the edges of the track and knob.
    g.DrawRect2(track.x, track.y, track.width, track.height, colors.border);
}

int ScrollList::GetScrollBarSize(int height, int maxNum, int numView) {
    // The knob is the visible share of the track: 200 / 20 * 5 = 50. It keeps at least one pixel,
    // even in a very long list or one with no items.
    return std::max(maxNum > 0 ? ToInt(static_cast<float>(height) / maxNum * numView) : 0, 1);
}

}  // namespace MyFormEditor
