// How touches and keys become the calls of a screen's hooks.
#include "game/screens/base/SubFormEx.h"

#include "base/input/Keypad.h"
#include "base/port/Log.h"
#include "game/formkit/Sound.h"
#include "game/screens/base/View.h"
#include "game/shell/GameView.h"
#include "host/Display.h"
#include "host/Input.h"

namespace game {

using MyFormEditor::RESULT_ONCLICK;

// Reads touches, keys and the wheel on an update and turns them into the screen's hooks.
// SetTouchValue stores a tapped row or custom key, which ReadKeys takes before it looks at the
// canvas keys. InputKey and InputCustomKey ask OnClick first: false passes the key to OnTouch at
// once, true starts the press effect and sets waitSelectCounter_, and RunDelayedKey calls OnTouch
// when that has run down. Ordinary keys wait for SetOnTouch in listKeyIds_, and a true from
// OnTouch closes the screen through Final. UpdateInput keeps the order: delayed key, back, new
// keys, key focus.
void SubFormEx::SetTouchValue(int type, int value) {
    if (type == VALUE_KEY_SCROLL_LIST) {
        clickedRow_ = value;
    } else if (type == VALUE_KEY_CUSTOM) {
        clickedCustomKey_ = static_cast<CUSTOM_KEY_ID>(value);
    } else {
        SubForm::SetTouchValue(type, value);
    }
}

bool SubFormEx::OnTouchEvent(TouchEvent& e) {
    if (!IsClosing()) elements_->OnTouchEvent(e);
    return true;
}

// On the top screen, when the focus has at most one place to go and that isn't a list, back is
// sent on as a select click. With a single button it acts as select on that button; with two
// buttons, or one list, SubForm decides.
bool SubFormEx::ProcessBackKey() {
    const auto choices = keyFocus_.ListKeyFocusRects();
    if (!IsTop() || choices.size() > 1 || (choices.size() == 1 && choices.front().scrollList))
        return SubForm::ProcessBackKey();
    canvas_().KeyClick(Canvas::KEY_SELECT);
    return true;
}

Ref<TouchComponent> SubFormEx::FindArea(int value) {
    const TfGameView* view = GameView::GetInstance();
    for (const Key::STATE state : Key::kStates) {
        if (Ref<TouchComponent> area = view ? view->GetComponent(Key::KeyIds[state], value) : nullptr)
            return area;
    }
    return nullptr;
}

// --- Each update -------------------------------------------------------------------------------------------

void SubFormEx::UpdateInput() {
    // Both return true when the screen is closing, and then no further input may reach its hooks.
    // GoBack isn't run if the delayed key has closed the screen.
    if (RunDelayedKey() || (isSubForm_ && GoBack())) return;
    try {
        if (isTouchEnableByLayoutText_) ReadKeys();
    } catch (const std::exception& error) {
        Log::Error(subFormName_, error);
    }
    if (!IsClosing()) UpdateKeyFocus();
}

/// True when the screen closes.
bool SubFormEx::RunDelayedKey() {
    // Runs the key on the one update that takes the counter from 1 to 0. From 3, two calls return
    // false and the third goes on; at 0 nothing waits.
    if (waitSelectCounter_ <= 0 || --waitSelectCounter_ > 0) return false;
    if (isSubForm_ && keyId_ == Key::BACK && OnSelectBack()) isSelectBack_ = true;
    if (isSelectBack_ || SetOnTouch() || (customKeyId_ != CUSTOM_KEY_ID::MAX && OnTouch(customKeyId_)))
        Final(false);
    return IsClosing();
}

/// The handlers hear of the key even when it has closed the screen.
bool SubFormEx::GoBack() {
    bool pushed = MyFormEditor::SoftLabelControll::IsPushSoftLabel(SoftLabel::MODORU);
    const bool closes = pushed && IsCloseBySoftKeyModoru && OnSelectBack();
    if (closes) {
        PlaySe(Key::BACK);
        isSelectBack_ = true;
        keyFocus_.IsVisible = false;
        // A picture on SOFT2 gets time to swell: the close is left to RunDelayedKey, which sees
        // isSelectBack_. Without one the screen closes now.
        if (elements_->HasPress(Key::SOFT2)) {
            UpdateEffect(Key::SOFT2);
            waitSelectCounter_ = WAIT_SELECT_FRAME;
        } else {
            Final(false);
        }
    }
    // Replaces the label test by the back key's own pulse, whatever the label says. When the
    // screen closes, the back sound has been played above, so InputKey is told to be silent.
    if (IsEnableBackKeyByAnySoftLabel) pushed = canvas_().CheckKeyPulse(Canvas::KEY_BACK);
    if (pushed) InputKey(Key::BACK, false, !closes);
    return IsClosing();
}

void SubFormEx::ReadKeys() {
    if (clickedRow_ != -1) {
        touchedKeyId_ = Key::MAX;
        touchedScrollListId_ = clickedRow_;
        OnHold(clickedRow_);
        return ChooseRow(clickedRow_);
    }
    if (clickedCustomKey_) {
        OnHold(*clickedCustomKey_);
        if (!InputCustomKey(*clickedCustomKey_) && IsClearCustomKeyBuffer) canvas_().ClearKeyBuffer();
        return;
    }
    const bool byKeyboard = host::input::IsAnyHeld() && !Canvas::IsFingerTouch();
    for (int number = Key::_0; number <= Key::BACK; ++number) {
        const auto keyId = static_cast<Key::ID>(number);
        // A digit of the keyboard presses only a button that is there.
        if (byKeyboard && keyId <= Key::POUND && canvas_().CheckKeyState(Key::MaskOf(keyId)) &&
            !FindArea(keyId))
            continue;
        if (canvas_().CheckKeyState(Key::MaskOf(keyId))) OnHold(keyId);
        if (canvas_().CheckKeyRepeat(Key::MaskOf(keyId))) return ReadKey(keyId);
    }
}

/// The mouse's wheel comes as an arrow key, too, but doesn't move the key focus: that one goes, and the next
/// key finds it in view. Where no list scrolls, the wheel turns the pages.
void SubFormEx::ReadKey(Key::ID keyId) {
    if (tarvex::Keypad::InvalidKeyRepeat) {
        const host::input::Position mouse = host::input::Mouse();
        const Point at = Checked(GameView::GetInstance())
                             .ScreenTouchToLocal(ToInt(mouse.x), host::display::Height() - ToInt(mouse.y));
        keyFocus_.ResetFocus(keyFocus_.GetFocusUId());
        const bool back = keyId == Key::UP || keyId == Key::LEFT;
        const Key::ID pageKey = back ? keyIdPageLeft_ : keyIdPageRight_;
        // A list that scrolls uses up the wheel. Otherwise the page key is input if its button is
        // on the screen, and the return keeps keyId from turning a second page below.
        if (!elements_->TurnWheel(at, back ? -1 : 1) && FindArea(pageKey) && InputKeyIdForPage(pageKey))
            return;
    } else {
        InputFocusKey(keyId);
        keyFocus_.OnKeyRepeat(keyId);
    }
    // A page key isn't passed on as an ordinary one. If the focus has just chosen a button with a
    // press effect, the counter isn't 0 and the key is dropped here.
    if (!IsClosing() && !InputKeyIdForPage(keyId) && waitSelectCounter_ == 0) InputKey(keyId);
}

void SubFormEx::ChooseRow(int id) {
    PlaySeScrollList();
    if (OnSelectedScrollList(id, elements_->GetListIdOf(id))) Final(false);
}

// --- The key focus -----------------------------------------------------------------------------------------

void SubFormEx::InputFocusKey(Key::ID keyId) {
    if (waitSelectCounter_ != 0) return;
    if (keyFocus_.IsEnterOnly && keyId != Key::SELECT) {
        if (keyId == Key::LEFT || keyId == Key::RIGHT) TurnPage(keyId == Key::LEFT ? -1 : 1);
    } else if (const std::optional<KeyFocusRect> chosen = keyFocus_.OnTouch(keyId)) {
        Choose(*chosen);
    }
}

void SubFormEx::UpdateKeyFocus() {
    const bool isFirst = IsShowKeyForcusAtFirst && loopCounterEx_ == 10;
    if (waitSelectCounter_ == 0 && (isFirst || canvas_().IsPlayedByKeys())) keyFocus_.Appear();
    const KeyFocus::Result result = keyFocus_.Update(maxPage_ > 1 && isDispPageButton_);
    if (const ScrollList* list = keyFocus_.RectFocus ? keyFocus_.RectFocus->scrollList : nullptr) {
        const int listId = GetElement(list->UId).list->id;
        if (result.isChangedScrollListSelect) OnSelectedScrollList(list->GetSelectId(true), listId);
        if (result.selectScrollListId != -1) OnChangeSelectScrollList(result.selectScrollListId, listId);
    }
    // The list hooks above have run for the old page. KeyId is cleared as it is read, so the arrow
    // is spent on this one turn; left gives -1 and other keys give 1.
    if (result.isLooped) {
        keyFocus_.ResetFocus(keyFocus_.GetFocusUId());
        TurnPage(std::exchange(keyFocus_.KeyId, Key::MAX) == Key::LEFT ? -1 : 1);
    }
    if (result.chosen) Choose(*result.chosen);
}

void SubFormEx::Choose(const KeyFocusRect& rect) {
    if (rect.keyId != Key::MAX) {
        InputKey(rect.keyId, rect.isHiddenKeyFocusAfterSelect);
    } else if (rect.HasKey()) {
        InputCustomKey(rect.CustomKeyId(), rect.isHiddenKeyFocusAfterSelect);
    }
}

// --- One key -----------------------------------------------------------------------------------------------

bool SubFormEx::InputKey(Key::ID keyId, bool isHideAfterSelect, bool isPlaySe) {
    if (!isTouchEnableByLayoutText_) return false;
    keyId_ = keyId;
    customKeyId_ = CUSTOM_KEY_ID::MAX;
    listKeyIds_.push_back(keyId);
    OnTouchTextInput(keyId);
    const int uid = elements_->GetUidOf(keyId);
    if (std::ranges::count(keyFocus_.ListKeyFocusRects(), uid, &KeyFocusRect::uId) > 0)
        keyFocus_.FirstFocusUid = uid;
    if (isPlaySe && !Key::IsDirection(keyId)) PlaySe(keyId);
    if (isHideAfterSelect && !Key::IsDirectionOrSelect(keyId)) keyFocus_.IsVisible = false;
    if (!OnClick(keyId)) return SetOnTouch() && Final(false);
    UpdateEffect(keyId);
    waitSelectCounter_ = WAIT_SELECT_FRAME;
    return false;
}

bool SubFormEx::InputCustomKey(CUSTOM_KEY_ID keyId, bool isHideAfterSelect) {
    if (!isTouchEnableByLayoutText_) return false;
    keyId_ = Key::MAX;
    customKeyId_ = keyId;
    if (isHideAfterSelect) keyFocus_.IsVisible = false;
    PlaySe(keyId);
    if (!OnClick(keyId)) return OnTouch(keyId) && Final(false);
    UpdateEffect(keyId);
    waitSelectCounter_ = WAIT_SELECT_FRAME;
    return false;
}

bool SubFormEx::SetOnTouch() {
    bool closes = false;
    // The list is emptied before the handlers run, so a key that a handler inputs goes into a new
    // list and doesn't disturb this loop.
    for (const Key::ID keyId : std::exchange(listKeyIds_, {})) {
        // Without anything to focus, select stands for the right soft key and isn't passed to
        // OnTouch. That needs a label there and at least 10 loops, and the click is sent only when
        // there is no second page.
        if (isSelectSoftKey_ && keyId == Key::SELECT && keyFocus_.ListKeyFocusRects().empty() &&
            !GetRightSoftLabel().IsEmpty() && loopCounterEx_ >= 10) {
            // It doesn't go back while more is to come.
            const bool isEarly = isPlayTimeLine_ && softId2_ == SoftLabel::MODORU;
            if (maxPage_ < 2 && !isEarly) canvas_().KeyClick(Canvas::KEY_SOFT2);
        } else if (keyId != Key::MAX && (isIncludeKeyInputOnTouch_ || !Key::IsDirectionOrSelect(keyId))) {
            // OnTouch is on the left of the || so that it runs for the remaining keys even when an
            // earlier one asked to close.
            closes = OnTouch(keyId) || closes;
        }
    }
    keyId_ = Key::MAX;
    return closes;
}

bool SubFormEx::InputKeyIdForPage(Key::ID keyId) {
    if (maxPage_ < 2 || keyId == Key::MAX || (keyId != keyIdPageLeft_ && keyId != keyIdPageRight_))
        return false;
    // maxPage_ is added so that the remainder can't be negative: of 3 pages, left from page 0
    // gives (0 + 3 - 1) % 3 = 2, and right from page 2 gives 0.
    pageNum_ = (pageNum_ + maxPage_ + (keyId == keyIdPageLeft_ ? -1 : 1)) % maxPage_;
    UpdateEffect(keyId);
    PlaySe(keyId);
    OnClick(keyId);
    TurnPage(0);
    return true;
}

void SubFormEx::TurnPage(int step) {
    const Temporarily turning(isTurningPage_, true);
    pageNum_ = maxPage_ < 1 ? 0 : (pageNum_ + maxPage_ + step) % maxPage_;
    UpdatePage();
    OnChangedPage(pageNum_);
}

// --- What the hooks do unless they are overridden ----------------------------------------------------------

bool SubFormEx::OnClick(Key::ID keyId) {
    elements_->ForModules([&](SubFormEx& part) { part.OnClickForModule(keyId); });
    if (const auto click = elements_->ClickLists(keyId); click.result == RESULT_ONCLICK::SELECTED) {
        ChooseRow(click.row);
        // True stops InputKey from calling SetOnTouch, and with it Final, at once on a screen that
        // is closing already.
        if (IsClosing()) return true;
    } else if (click.result == RESULT_ONCLICK::CHANGE_SELECT) {
        OnChangeSelectScrollList(click.row, click.listId);
    }
    touchedKeyId_ = keyId;
    touchedScrollListId_ = -1;
    return elements_->HasPress(keyId);
}

bool SubFormEx::OnClick(CUSTOM_KEY_ID keyId) {
    return elements_->HasPress(TouchValueOf(keyId));
}

bool SubFormEx::OnTouch(Key::ID keyId) {
    // The results of the modules are dropped, so a module's answer can't close the screen from
    // here.
    elements_->ForModules([&](SubFormEx& part) { part.OnTouch(keyId); });
    return false;
}

bool SubFormEx::OnTouch(CUSTOM_KEY_ID keyId) {
    elements_->ForModules([&](SubFormEx& part) { part.OnTouch(keyId); });
    return false;
}

void SubFormEx::PlaySe(Key::ID keyId) {
    if (keyId == Key::BACK) MyFormEditor::Sound::PlaySe(layout_.backSound);
}

void SubFormEx::UpdateEffect(Key::ID keyId) {
    elements_->StartPress(keyId);
}

void SubFormEx::UpdateEffect(CUSTOM_KEY_ID keyId) {
    elements_->StartPress(TouchValueOf(keyId));
}

// --- Soft labels -------------------------------------------------------------------------------------------

void SubFormEx::SetSoftLabel(SoftLabel::SOFT soft1, SoftLabel::SOFT soft2) {
    softId1_ = IsOpenEffect() ? SoftLabel::NONE : soft1;
    softId2_ = IsOpenEffect() ? SoftLabel::NONE : soft2;
    FormBase::SetSoftLabel(SoftLabel::Caption(softId1_), SoftLabel::Caption(softId2_));
}

void SubFormEx::OnUpdateSoftLabel(int& softL, int& softR, int& /*softM*/) {
    softL = SoftLabel::SoftButton(softId1_);
    softR = SoftLabel::SoftButton(softId2_);
}

bool SubFormEx::IsPushSoftLabel(SoftLabel::SOFT softlabel) {
    for (const int key : {Canvas::SOFT_KEY_1, Canvas::SOFT_KEY_2, Canvas::SOFT_KEY_3}) {
        // Compares captions, not ids, so two labels with the same caption match alike. The shift
        // relies on the soft keys' bits following KEY_SOFT1 in the order of the key numbers.
        if (canvas_().GetSoftLabel(key) == SoftLabel::Caption(softlabel) &&
            canvas_().GetKeyPulse(Canvas::KEY_SOFT1 << key))
            return true;
    }
    return false;
}

}  // namespace game
