// How the keys move through a list.
#include "game/formkit/lists/ScrollList.h"

#include <algorithm>

namespace MyFormEditor {

int ScrollList::GetMaxFocus() const {
    // One past the last cell that keys may aim at. A scrolling list allows the empty cells of its
    // last line too, and SetKeyFocusId() then brings the id back to the last item.
    return isScrollEnable_ || IsKeyFocusSelectEnableOverAllNum_ ? GetMaxNum() : allNum_;
}

void ScrollList::SetKeyFocusId(int id) {
    keyFocusId_ = IsKeyFocusSelectEnableOverAllNum_ ? id : std::min(id, allNum_ - 1);
}

void ScrollList::SetIsKeyFocus(bool holds) {
    isKeyFocus_ = holds;
    if (holds) SetKeyFocus(keyFocusId_);
}

void ScrollList::SetKeyFocus(int keyFocusId) {
    const int top = GetTopContentsNum(), before = keyFocusId_;
    // First into the view, then to 0 or above, then below the limit; the last step wins if the
    // view reaches beyond the cells.
    SetKeyFocusId(std::min(std::max(std::clamp(keyFocusId, top, top + Shown() - 1), 0), GetMaxFocus() - 1));
    // The screen's mark moves only for a new id, but the selection is brought along below in
    // either case.
    if (keyFocusId_ != before) UpdateKeyFocus();
    FollowKeyFocus();
}

Rect ScrollList::GetFocusArea() const {
    // Without a focus the first cell stands in for it.
    const Rect cell = Padded(GetCell(std::max(keyFocusId_, 0)));
    return touchRect_ ? cell.Moved(touchRect_->x, touchRect_->y) : cell;
}

RESULT_ONCLICK ScrollList::UpdateKeyFocus() {
    // This leaves the selection alone too, so callers that need it to follow call FollowKeyFocus()
    // or set it themselves.
    if (keyFocusId_ == -1 || !touchRect_ || !keyFocus_) return RESULT_ONCLICK::NONE;
    keyFocus_->SetFocus({.area = GetFocusArea(), .uId = UId, .scrollList = this});
    keyFocus_->IsVisible = true;
    return FollowKeyFocus();
}

RESULT_ONCLICK ScrollList::FollowKeyFocus() {
    if (!isAutoSelectKeyFocus) return RESULT_ONCLICK::NONE;
    SelectedId = SelectingId = keyFocusId_;
    return isAutoSelected ? RESULT_ONCLICK::SELECTED : RESULT_ONCLICK::CHANGE_SELECT;
}

RESULT_ONCLICK ScrollList::OnClickNew(Key::ID keyId) {
    if (!isTouchEnable_ || !isKeyFocus_ || !Key::IsDirectionOrSelect(keyId)) return RESULT_ONCLICK::NONE;
    // The first key only makes the focus appear, on the selection or at the top of the view; it
    // moves nothing.
    if (keyFocusId_ == -1) {
        SetKeyFocusId(SelectedId != -1 ? SelectedId : GetTopContentsNum());
        return UpdateKeyFocus();
    }
    if (keyId == Key::SELECT) return PressSelect();
    const bool forward = keyId == Key::RIGHT || keyId == Key::DOWN;
    // In a vertical list UP and DOWN change the line; in a horizontal one LEFT and RIGHT do.
    const bool byLines = (keyId == Key::LEFT || keyId == Key::RIGHT) == IsHorizontal();
    if (!(byLines ? MoveToLine(forward) : MoveInLine(forward, keyId))) return FollowKeyFocus();
    // The key serves as an index, so LEFT, UP, RIGHT and DOWN must have consecutive values in that
    // order.
    if (isEnableMoveToOtherFocus[keyId - Key::LEFT]) {
        isKeyFocus_ = false;
        if (IsDesselectWhenOutForcus) SelectedId = -1;
        return RESULT_ONCLICK::NONE;
    }
    RESULT_ONCLICK result = RESULT_ONCLICK::NONE;
    // The way out is closed, so the focus comes in again at the other side of this list.
    UpdateFocusId(keyId, result);
    return result;
}

RESULT_ONCLICK ScrollList::PressSelect() {
    if (!IsEnableInputBySelectButton) return FollowKeyFocus();
    // The first press selects and the next one chooses. Where the selection follows the keys, the
    // cell is usually selected already and one press is enough.
    const bool wasSelected = std::exchange(SelectedId, keyFocusId_) == keyFocusId_;
    return wasSelected || isOneTouchSelect ? RESULT_ONCLICK::SELECTED : RESULT_ONCLICK::CHANGE_SELECT;
}

bool ScrollList::MoveToLine(bool forward) {
    const int next = keyFocusId_ + (forward ? Across() : -Across());
    // Nothing has changed yet when the move leads out, so the caller can still wrap from the old
    // cell.
    if (next < 0 || next >= GetMaxFocus()) return true;
    SetKeyFocusId(next);
    // A drag may have left it anywhere.
    const int line = keyFocusId_ / Across();
    // Equality counts as well: the first line may be partly cut off, and this aligns it.
    if (line <= GetScrollNum()) SetScroll(line);
    if (line >= GetScrollNum() + ShownLines()) SetScroll(line - ShownLines() + 1);
    // Must follow the scrolling, because the marked area depends on the offset.
    UpdateKeyFocus();
    return false;
}

bool ScrollList::MoveInLine(bool forward, Key::ID keyId) {
    const int first = keyFocusId_ - keyFocusId_ % Across(), last = first + Across() - 1;
    // Going forward, the line may end early at the last cell in reach.
    bool out = forward ? keyFocusId_ >= std::min(last, GetMaxFocus() - 1) : keyFocusId_ == first;
    if (!out) {
        SetKeyFocusId(keyFocusId_ + (forward ? 1 : -1));
    } else {
        if (OnLoopedKeyFocus_) OnLoopedKeyFocus_(keyId);
        // With several pages, or when the keys should leave, the focus keeps its cell and the move
        // counts as out.
        if (!IsGotoOutFocusWhenLoop && maxPageNum_ <= 1) {
            SetKeyFocusId(forward ? first : last);
            // A line of one cell has nowhere to go round to.
            out = Across() < 2;
        }
    }
    UpdateKeyFocus();
    return out;
}

bool ScrollList::UpdateFocusId(Key::ID keyId, RESULT_ONCLICK& resultClick) {
    const bool forward = keyId == Key::RIGHT || keyId == Key::DOWN;
    if (Key::IsDirection(keyId)) {
        if ((keyId == Key::LEFT || keyId == Key::RIGHT) == IsHorizontal()) {
            WrapLines(forward);
        } else {
            const int first = std::max(keyFocusId_, 0) / Across() * Across();
            SetKeyFocusId(forward ? first : first + Across() - 1);
        }
    }
    resultClick = UpdateKeyFocus();
    // Repeated because UpdateKeyFocus() returns early without a touch area or a KeyFocus.
    if (isAutoSelectKeyFocus) SelectedId = keyFocusId_;
    return isAutoSelectKeyFocus && isAutoSelected;
}

void ScrollList::WrapLines(bool forward) {
    if (LoopKind == SCROLL_ALL_NUM) {
        // Keeps the place in the line: with 3 across and 12 cells, going back from 1 leads to 1 +
        // 12 - 3 = 10.
        int id = std::max(keyFocusId_, 0) % Across() + (forward ? 0 : GetMaxNum() - Across());
        // If only 10 cells are in reach, 10 is empty and the line before it gives 7.
        if (id >= GetMaxFocus() && id >= Across()) id -= Across();
        SetKeyFocusId(id);
        SetScroll(forward ? 0 : GetMaxScrollNum());
    } else if (LoopKind == SCROLL_DISP_NUM || keyFocusId_ == -1) {
        SetKeyFocusId(forward ? GetTopContentsNum()
                              : std::min(GetTopContentsNum() + Shown(), GetMaxFocus()) - 1);
    }
}

}  // namespace MyFormEditor
