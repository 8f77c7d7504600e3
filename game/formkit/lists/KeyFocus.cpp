/*
 * Moves a focus mark between the elements that a screen lists anew in each draw, and paints it.
 * OnTouch stores a direction and sets isPending_, EndRects passes that on to isGathered_, and
 * Update then lets Resolve look for the target, so a key acts on fresh rectangles. RectFocus is a
 * copy of the focused element, which EndRects keeps in step with the list. When a ScrollList holds
 * the focus itself, Update drops the pending key and leaves the moving to the list. A step that
 * first has to scroll sets isPending_ again and goes on after the next draw.
 */
#include "game/formkit/lists/KeyFocus.h"

#include "base/graphics/Graphics.h"
#include "base/graphics/TextPlaces.h"
#include "framework/world/surfaces/TfGameView.h"
#include "game/formkit/MyMath.h"
#include "game/formkit/lists/ScrollList.h"
#include "game/resid/Res.h"
#include "host/Input.h"
#include "resid/form_editor.h"

#include <algorithm>

namespace MyFormEditor {
namespace {

constexpr int kBob = 4;  // how far the hand and the arrows hop

bool IsSideways(Key::ID key) {
    return key == Key::LEFT || key == Key::RIGHT;
}

bool IsForward(Key::ID key) {
    return key == Key::RIGHT || key == Key::DOWN;
}

/// Grows in the key's direction.
int Progress(const Rect& area, Key::ID key) {
    // The sign makes a larger value lie further along the key: for LEFT, x 40 gives -40 and x 10
    // gives -10, so 10 is further.
    return (IsSideways(key) ? area.x : area.y) * (IsForward(key) ? 1 : -1);
}

// A whole list carries the area of one cell, so it is multiplied by the cells on show: 40 x 20 in
// 3 columns and 4 rows gives 120 x 80.
Rect WholeArea(const KeyFocusRect& rect) {
    if (!rect.scrollList || rect.IsRow()) return rect.area;
    return {rect.area.x, rect.area.y, rect.area.width * rect.scrollList->dispXNum,
            rect.area.height * rect.scrollList->dispYNum};
}

// Leaves out elements without a uid, empty lists and whatever lies wholly off the screen. An area
// that just touches the screen's edge still counts.
bool IsReachable(const KeyFocusRect& rect) {
    const tarvex::Size screen = tarvex::framework::TfGameView::GameSize();
    const Rect area = WholeArea(rect);
    return rect.uId != -1 && (!rect.scrollList || rect.scrollList->GetMaxNum() > 0) &&
           area.x <= screen.Width && area.y <= screen.Height && area.x + area.width >= 0 &&
           area.y + area.height >= 0;
}

/// Not a button, but all that a notice shows.
bool IsPage(const KeyFocusRect& rect) {
    constexpr int kPageHeight = 70;
    return !rect.scrollList && rect.area.height > kPageHeight;
}

}  // namespace

CUSTOM_KEY_ID KeyFocusRect::CustomKeyId() const {
    // MAX stands for no key and must not be shifted by a row. Otherwise row 3 gives the base plus
    // 3, and -1, the whole list, adds nothing.
    if (customKeyId == CUSTOM_KEY_ID::MAX) return customKeyId;
    return static_cast<CUSTOM_KEY_ID>(static_cast<int>(customKeyId) + std::max(scrollListElementId, 0));
}

KeyFocus::KeyFocus(KeyFocusOwner* owner)
    : form_(owner), effectSelect_(Res::RESFORMEDITOR_IMG::EFFECT_KEY_SELECT) {}

// The pointer leads into rects_, so it holds only until the list is cleared or added to. Elements
// with the uid -1 are not found, even if there are some.
const KeyFocusRect* KeyFocus::Find(int uid) const {
    const auto rect = std::ranges::find(rects_, uid, &KeyFocusRect::uId);
    return uid == -1 || rect == rects_.end() ? nullptr : &*rect;
}

void KeyFocus::EndRects() {
    // Only a key noted before the end of this draw is released to Update, as its rectangles are
    // now complete.
    isGathered_ = isPending_;
    if (!RectFocus || RectFocus->IsRow()) return;
    if (!Find(RectFocus->uId)) return RectFocus.reset();
    if (RectFocus->scrollList) {
        if (RectFocus->scrollList->IsKeyFocus()) RectFocus->area = RectFocus->scrollList->GetFocusArea();
        return;
    }
    // The buttons in the rows of a list share their uid.
    const auto isSame = [&](const KeyFocusRect& r) {
        return r.uId == RectFocus->uId && r.area == RectFocus->area;
    };
    // An exact match keeps the focus on its own button among those that share a uid. Without one
    // the element has moved, and the first with that uid is taken.
    if (std::ranges::none_of(rects_, isSame)) RectFocus = *Find(RectFocus->uId);
}

// --- Keys --------------------------------------------------------------------------------------------------

std::optional<KeyFocusRect> KeyFocus::OnTouch(Key::ID keyId, bool isFirst) {
    if (!IsEnable || !Key::IsDirectionOrSelect(keyId)) return {};
    const bool isOnButton = RectFocus && !RectFocus->scrollList;
    // A held direction is left to the scrolling of the screen, unless the focus is on a button.
    // The first press still gets through.
    if (!isFirst && !isOnButton && keyId != Key::SELECT &&
        (IsSideways(keyId) ? IsScrollListScrollLeftRight : IsScrollListScrollUpDown))
        return {};
    // While a scroll bar is driven, directions are swallowed here because OnKeyRepeat handles
    // them. The select key ends that mode.
    if (isSelectingScrollBar_) {
        isSelectingScrollBar_ = keyId != Key::SELECT;
        return {};
    }
    if (!IsVisible || IsEnterOnly || !RectFocus) {
        // Where there is only one button, nobody needs to be shown what the select key means.
        const KeyFocusRect* only = rects_.size() == 1 && !IsPage(rects_.front()) ? &rects_.front() : nullptr;
        if (keyId == Key::SELECT && !IsEnterOnly && only && only->HasKey() && IsReachable(*only))
            return *only;
        // With no mark on show, the select key and the vertical ones become DOWN, which brings the
        // mark up. Sideways keys stay as they are, since they may turn the page.
        if (!IsSideways(keyId)) keyId = Key::DOWN;
    } else if (keyId == Key::SELECT && isPending_ && !RectFocus->scrollList) {
        // A direction is still unresolved, so choosing now would take the old element. Update
        // chooses after the move.
        isSelectWaiting_ = true;
        return {};
    } else if (keyId == Key::SELECT) {
        isSelectingScrollBar_ = RectFocus->scrollList && RectFocus->option == KeyFocusRect::SCROLL_BAR;
        return !isSelectingScrollBar_ && RectFocus->HasKey() ? RectFocus : std::nullopt;
    }
    isAutoScroll_ = false;
    KeyId = keyId;
    isPending_ = true;
    return {};
}

void KeyFocus::OnKeyRepeat(Key::ID keyId) {
    if (!IsEnable || !isSelectingScrollBar_) return;
    ScrollList* list = RectFocus ? RectFocus->scrollList : nullptr;
    isSelectingScrollBar_ = list != nullptr;
    if (!list || !Key::IsDirection(keyId)) return;
    // Along the list it goes by one, across it by a whole page: in an upright list that shows 5
    // lines, DOWN scrolls by 1 and RIGHT by 5.
    const int step = IsSideways(keyId) == list->IsHorizontal() ? 1 : list->ShownLines();
    list->SetScroll(list->GetScrollNum() + (IsForward(keyId) ? step : -step));
}

void KeyFocus::ResetFocus(int uidFocus) {
    if (uidFocus != -1) FirstFocusUid = uidFocus;
    isSelectingScrollBar_ = false;
    // The list must be told before RectFocus is dropped, as that holds the pointer to it.
    if (RectFocus && RectFocus->scrollList) RectFocus->scrollList->SetIsKeyFocus(false);
    RectFocus.reset();
    IsVisible = isGathered_ = isPending_ = isSelectWaiting_ = false;
}

void KeyFocus::Appear() {
    if (!IsEnable || IsEnterOnly || isPending_ || (IsVisible && RectFocus)) return;
    fingerCounter_ = 0;
    IsVisible = RectFocus.has_value();
    if (IsVisible) return;
    // Without a focus it acts as if DOWN had been pressed. IsVisible stays false until then, which
    // makes Resolve try FirstFocusUid first.
    KeyId = Key::DOWN;
    isPending_ = true;
}

// --- Moving ------------------------------------------------------------------------------------------------

KeyFocus::Result KeyFocus::Update(bool isChangePageByKeyFocusOut) {
    Result result;
    if (!IsEnable) return result;
    if (host::input::IsMousePressed(0)) IsVisible = false;
    ++fingerCounter_;
    effectSelect_.Update();
    // The list has moved its own cursor already, so the key is used up here and must not move the
    // mark a second time.
    if (RectFocus && RectFocus->scrollList && !RectFocus->IsRow() && RectFocus->scrollList->IsKeyFocus()) {
        if (isPending_) IsVisible = true;
        isPending_ = isGathered_ = false;
    }
    if (!std::exchange(isGathered_, false)) return result;
    // Cleared before Resolve, which may set it again when the search has to go on after another
    // draw.
    isPending_ = false;
    if (rects_.empty()) {
        result.isLooped = isChangePageByKeyFocusOut && IsSideways(KeyId);
    } else {
        Resolve(result, isChangePageByKeyFocusOut);
    }
    // A waiting select outlasts a search that goes on. Once that has ended it is used up, and it
    // chooses nothing if the page turns or the move has already chosen something.
    if (isPending_ || !std::exchange(isSelectWaiting_, false)) return result;
    if (!result.isLooped && !result.chosen && RectFocus && RectFocus->HasKey()) result.chosen = RectFocus;
    return result;
}

void KeyFocus::Resolve(Result& result, bool changesPage) {
    // The mark was hidden, so this key shows it at the first element and doesn't move it further.
    // If that element isn't listed, the normal search follows.
    if (!std::exchange(IsVisible, true)) {
        result.isLooped = changesPage && IsSideways(KeyId);
        if (result.isLooped) return;
        if (const KeyFocusRect* first = Find(FirstFocusUid)) return Land(KeyFocusRect(*first), false, result);
    }
    if (!Key::IsDirection(KeyId) || ApplyForcedKey(result)) return;
    fingerCounter_ = 0;
    std::optional<KeyFocusRect> next = Search(changesPage);
    // Once the owner has decided, an empty `next` means that the mark stays where it is.
    if (AskOwner(next)) {
        if (next) Land(*next, false, result);
        return;
    }
    // A row of another list is entered only when AutoScroll has nothing left to scroll, so the
    // mark lands at the end nearest to it.
    if (next && RectFocus && next->scrollList != RectFocus->scrollList && AutoScroll(*next)) return;
    // Along its list, a row without a neighbouring row asks the list to scroll before the focus
    // may leave it.
    if (RectFocus && RectFocus->IsRow() && IsSideways(KeyId) == RectFocus->scrollList->IsHorizontal() &&
        !(next && next->IsRow())) {
        isPending_ = StepAlongRows();
        return;
    }
    if (RectFocus && !RectFocus->CanLeave(KeyId)) return;
    if (next) return Land(*next, false, result);
    if (!RectFocus) return;

    // Nothing lies that way: it turns the page or comes in from the other side.
    result.isLooped = changesPage && IsSideways(KeyId);
    if (result.isLooped) return;
    // With RectFocus empty, GetNextFocus no longer demands that a target lies beyond it and
    // returns the one furthest back. RIGHT from the last of three buttons at x 10, 60 and 110 thus
    // gives the one at 10. The old area still serves as the band, and the copy keeps it alive.
    const KeyFocusRect old = *std::exchange(RectFocus, std::nullopt);
    next = GetNextFocus(&old.area, KeyId);
    if (!next) next = GetNextFocus(nullptr, KeyId);
    if (!next) return;
    isPending_ = AutoScroll(*next);
    if (!isPending_) Land(*next, next->uId == old.uId, result);
}

/// True when the element has another use for the key.
bool KeyFocus::ApplyForcedKey(Result& result) {
    if (!RectFocus || !IsSideways(KeyId)) return false;
    const KeyFocusRect::Forced& forced = KeyId == Key::LEFT ? RectFocus->left : RectFocus->right;
    const KeyFocusRect press{.keyId = forced.key, .customKeyId = forced.customKey};
    // The page turn goes before a forced key. It leaves the key pending, so the same direction is
    // resolved again after the next draw.
    result.isLooped = isPending_ = forced.nextPage;
    if (!forced.nextPage && press.HasKey()) result.chosen = press;
    return forced.nextPage || press.HasKey();
}

std::optional<KeyFocusRect> KeyFocus::Search(bool changesPage) const {
    std::optional<KeyFocusRect> next;
    if (IsUseHitCheckInNextFocus || changesPage)
        next = GetNextFocus(RectFocus ? &RectFocus->area : nullptr, KeyId);
    // Here a miss must stay a miss: it lets Resolve turn the page or scroll the rows, where a
    // search without the band would jump to an element off to the side.
    const bool staysInBand = (changesPage && IsSideways(KeyId)) || (RectFocus && RectFocus->IsRow());
    return next || staysInBand ? next : GetNextFocus(nullptr, KeyId);
}

bool KeyFocus::AskOwner(std::optional<KeyFocusRect>& next) {
    if (!form_) return false;
    std::optional<KeyFocusRect> choice;
    // A uid of -1, or one that isn't listed, finds nothing, and OnNextFocus is asked instead.
    if (const KeyFocusRect* named = Find(form_->GetNextFocusUid(Current(), KeyId))) {
        choice = *named;
    } else if (!form_->OnNextFocus(rects_, Current(), KeyId, choice)) {
        return false;
    }
    KeyId = Key::USER3;
    next = choice;
    return true;
}

std::optional<KeyFocusRect> KeyFocus::GetNextFocus(const Rect* band, Key::ID keyId) const {
    if (!Key::IsDirection(keyId)) return {};
    const auto isBeside = [&](const Rect& area) {
        return IsSideways(keyId) ? MyMath::IsHit(band->y, band->height, area.y, area.height)
                                 : MyMath::IsHit(band->x, band->width, area.x, area.width);
    };
    const auto isBeyond = [&](const KeyFocusRect& rect) {
        // A list as a whole is no target from within itself. Its rows with rectangles of their own
        // still are.
        const bool isSameList = rect.scrollList && rect.scrollList == RectFocus->scrollList && !rect.IsRow();
        return !isSameList && Progress(rect.area, keyId) > Progress(RectFocus->area, keyId);
    };
    const KeyFocusRect* best = nullptr;
    for (const KeyFocusRect& rect : rects_) {
        if (!IsReachable(rect) || (band && !isBeside(WholeArea(rect))) || (RectFocus && !isBeyond(rect)))
            continue;
        // The least progress among those beyond is the nearest: RIGHT from x 10 prefers 50 to 120.
        // On a tie the one added first wins. Without a focus this gives the start of the screen,
        // so DOWN finds the topmost.
        if (!best || Progress(rect.area, keyId) < Progress(best->area, keyId)) best = &rect;
    }
    return best ? std::optional(*best) : std::nullopt;
}

bool KeyFocus::AutoScroll(const KeyFocusRect& next) const {
    if (!next.IsRow()) return false;
    ScrollList& list = *next.scrollList;
    // Going up, a list is entered from below, so its end must be in view, and going down its
    // start.
    if (KeyId == Key::UP && !list.IsScrollEnd()) return list.GotoScrollEnd(), true;
    if (KeyId == Key::DOWN && !list.IsScrollStart()) return list.GotoScrollStart(), true;
    return false;
}

/// From a row that has a rectangle of its own. True when the list has scrolled and the search goes on.
bool KeyFocus::StepAlongRows() {
    ScrollList& list = *RectFocus->scrollList;
    const int row = RectFocus->scrollListElementId;
    const bool forward = IsForward(KeyId);
    // Inside the visible rows, or once scrolling has failed, the list itself handles the key and
    // the search is over.
    if (isAutoScroll_ || (forward ? row < list.GetLastContentsNum() - 1 : row > list.GetTopContentsNum())) {
        list.UpdateKeyFocus();
        list.OnClickNew(KeyId);
        return false;
    }
    if (list.AddScroll(forward ? 1 : -1)) {
        RectFocus.reset();  // so the search begins at the other end
    } else {
        RectFocus->area.y = list.GetElementY(row);
        // The list is at its end. The flag sends the next round into the branch above; without it
        // this would fail and stay pending again and again. OnTouch clears it with the next
        // direction.
        isAutoScroll_ = true;
    }
    return true;
}

/// With `wraps` it has left this very list at one end.
void KeyFocus::Land(const KeyFocusRect& next, bool wraps, Result& result) {
    ScrollList* list = next.scrollList;
    // Taken before the list's cursor is set, to tell below whether landing has changed the
    // selection.
    const int selected = list ? list->GetSelectId(false) : -1;
    if (next.IsRow()) {
        list->SetKeyFocusId(next.scrollListElementId);
    } else if (selected != -1 && !wraps) {
        // A list is entered at its selected row. After wrapping round to the same list the cursor
        // stays at the end it left, and SetFocus gets the key to step on from there.
        list->SetKeyFocusId(selected);
    }
    if (form_) form_->OnChangedKeyFocus(next);
    result.isChangedScrollListSelect = SetFocus(next, wraps ? KeyId : Key::MAX);
    if (list && list->GetSelectId(false) != selected) result.selectScrollListId = list->GetSelectId(true);
    if (next.isSelectByFocus || IsEnterOnly) result.chosen = RectFocus;
}

bool KeyFocus::SetFocus(const KeyFocusRect& next, Key::ID keyId) {
    ScrollList* const before = RectFocus ? RectFocus->scrollList : nullptr;
    ScrollList* const list = next.scrollList;
    // The old list gives up the focus first, so that two lists don't hold it at once.
    if (before && before != list) before->SetIsKeyFocus(false);
    RectFocus = next;  // first, as the list comes back here
    fingerCounter_ = animCounter_ = 0;
    if (!list || next.IsRow() || !list->isShowSelectEffect) return false;
    if (!list->IsKeyFocus()) list->SetIsKeyFocus(true);
    RESULT_ONCLICK placed = RESULT_ONCLICK::NONE;
    const bool chosen = keyId != Key::MAX && list->UpdateFocusId(keyId, placed);
    // The list may have moved its cursor, so the mark takes the cell where it stands now.
    RectFocus->area = list->GetFocusArea();
    return chosen;
}

// --- Drawing -----------------------------------------------------------------------------------------------

void KeyFocus::Draw(Graphics& g) {
    constexpr int kFingerFrames = 120, kBobFrames = 16;
    if (!IsVisible || !RectFocus || IsEnterOnly || RectFocus->uId == -1) return;
    SurfaceBase* const window = IsWindowAutoScale ? tarvex::framework::TfGameView::GetInstance() : nullptr;
    if (window) window->BeginWindow(g);
    const Finally end([&] {
        if (window) window->EndWindow();
    });
    // The hop advances with each draw, but the hand's time runs by updates: it goes after 120 of
    // them without a new move.
    const int bob = MyMath::GetPosByCos(kBobFrames, animCounter_, 0, kBob);
    if (isSelectingScrollBar_ && RectFocus->scrollList) {
        DrawScrollArrows(g, bob);
    } else if (IsShowFinger && fingerCounter_ < kFingerFrames) {
        DrawFinger(g, bob);
    }
    DrawRect(g);
    animCounter_ = (animCounter_ + 1) % kBobFrames;
}

void KeyFocus::DrawRect(Graphics& g) {
    if (!RectFocus || !IsShowRect || RectFocus->option == KeyFocusRect::LABEL) return;
    if (RectFocus->scrollList && !IsShowKeyFocusRectInScrollList) return;
    // A frame round a sole tall element would enclose the whole notice.
    if (rects_.size() == 1 && IsPage(*RectFocus)) return;  // the hand is enough
    effectSelect_.SetPos(BesideTexts(g, RectFocus->area));
    effectSelect_.Draw(g);
}

/// The area from which no side of the frame runs through a text, as far as there is room.
Rect KeyFocus::BesideTexts(Graphics& g, const Rect& area) const {
    constexpr int kLine = EffectSelectKeyFocus::LINE, kFarthest = 4, kReach = 5;
    const int out = effectSelect_.LineDistance();
    const Rect frame = area.Grown(out, out, out, out);
    const auto shift = [&](auto&& sideAt) {
        // Tries 0, -1, 1, -2, 2 and so on, where a positive step goes outwards. A side may stand
        // out by 4 at most, so with `out` at 3 a step of 2 is refused. If no place is free, it
        // stays put.
        for (int by = 0; by <= kReach; by = by < 0 ? -by : -by - 1) {
            const Rect side = sideAt(by);
            if (out + by <= kFarthest &&
                !tarvex::TextPlaces::Touch(g, side.x, side.y, side.width, side.height))
                return by;
        }
        return 0;
    };
    const int right = frame.x + frame.width - kLine, bottom = frame.y + frame.height - kLine;
    const auto upright = [&](int x) { return Rect{x, frame.y, kLine, frame.height}; };
    const auto level = [&](int y) { return Rect{frame.x, y, frame.width, kLine}; };
    // The sides are shifted one by one, so a text on the left doesn't move the right one.
    return area.Grown(shift([&](int by) { return upright(frame.x - by); }),
                      shift([&](int by) { return level(frame.y - by); }),
                      shift([&](int by) { return upright(right + by); }),
                      shift([&](int by) { return level(bottom + by); }));
}

/// From the left, or from the right where there is no room. Where it would cover a text, the frame is enough.
void KeyFocus::DrawFinger(Graphics& g, int bob) const {
    const Ref<Image>& finger = Res::GetImage(Res::RESFORMEDITOR_IMG::FINGER);
    if (!finger) return;
    const Rect& area = RectFocus->area;
    const int width = finger->GetWidth(), height = finger->GetHeight();
    const int left = area.x - width - 4, y = area.y + (area.height - height) / 2;
    const int right =
        std::min(area.x + area.width + 4, tarvex::framework::TfGameView::GameSize().Width - width);
    // The width includes the hop, so the hand doesn't run into a text halfway. On the right it
    // hops leftwards, hence the test from kBob further left.
    const auto isFree = [&](int x) { return !tarvex::TextPlaces::Touch(g, x, y, width + kBob, height); };
    if (left >= 0 && isFree(left)) {
        g.DrawImage(finger, left + bob, y);
    } else if (isFree(right - kBob)) {
        g.SetFlipMode(Graphics::FLIP_HORIZONTAL);
        g.DrawImage(finger, right - bob, y);
        g.SetFlipMode(Graphics::FLIP_NONE);
    }
}

void KeyFocus::DrawScrollArrows(Graphics& g, int bob) const {
    const Ref<Image>& arrows = Res::GetImage(Res::RESFORMEDITOR_IMG::ARW_TATE);
    if (!arrows) return;
    const ScrollList& list = *RectFocus->scrollList;
    const Rect& area = RectFocus->area;
    const int w = arrows->GetWidth() / 2, h = arrows->GetHeight() / 2;
    g.PushMatrix(tarvex::Matrix::Rotate(list.IsHorizontal() ? 270 : 0, w / 2, h / 2));
    const Finally pop([&] { g.PopMatrix(); });
    for (const bool forward : {false, true}) {
        // The two arrows hop apart. In an upright list with the cell at y 100, 20 high, and arrows
        // 10 high, they start at 92 and 118.
        const int out = forward ? bob + 8 : -bob - 8;
        const Pos at = list.IsHorizontal()
                           ? Pos(area.x + area.width / 2 - (forward ? 0 : w) + out, area.y + 10)
                           : Pos(area.x + 16, area.y + area.height / 2 - (forward ? 0 : h) + out);
        // The right half of the image is used while the list can still scroll that way, the left
        // half at its end.
        const bool lit = forward ? !list.IsScrollEnd() : !list.IsScrollStart();
        g.DrawImage(arrows, at.x, at.y, lit ? w : 0, forward ? h : 0, w, h);
    }
}

}  // namespace MyFormEditor
