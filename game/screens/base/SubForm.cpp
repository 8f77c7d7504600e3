/*
 * Does the frame work that screens inherit: it updates components, the music volume and the
 * running gains, and handles the plain message dialog. Touch areas and keys meet in the same four
 * numbers, which FindTouchValue picks by kind and the list helpers keep in range. A dialog is
 * built by MakeDialog, decided in its message component and closed from Update.
 */
#include "game/screens/base/SubForm.h"

#include "framework/widgets/Window.h"
#include "framework/widgets/components/MessageDialogComponent.h"
#include "framework/world/surfaces/TfGameView.h"
#include "game/player/AppData.h"
#include "game/player/Gains.h"
#include "game/shell/MainScreen.h"
#include "game/state/Helpers.h"

#include <algorithm>
#include <limits>

namespace game {

Ref<SubForm> SubForm::MakeDialog(const Text& text, const Text& buttons, int defaultSelect) {
    Ref<SubForm> dialog = Make<SubForm>(TYPE_DIALOG);
    dialog->SetDialog(text, buttons);
    // Must follow SetDialog, which sets the selection back to 0.
    dialog->select_ = defaultSelect;
    return dialog;
}

void SubForm::SetDialog(const Text& text, const Text& buttons) {
    text_ = text;
    select_ = 0;
    selectButtons_ = buttons.Split(u"\t");
    // An existing message component is reused, so a second call changes the text and buttons
    // instead of laying another message over the first.
    Ref<MessageDialogComponent> message = GetComponent<MessageDialogComponent>();
    if (!message) message = AddComponent(Make<MessageDialogComponent>(u"msg"));
    message->SetText(text, selectButtons_);
}

bool SubForm::Update() {
    constexpr int kDirections[] = {Canvas::KEY_LEFT, Canvas::KEY_UP, Canvas::KEY_RIGHT, Canvas::KEY_DOWN};
    if (std::ranges::count_if(kDirections, [](int key) { return canvas_().CheckKeyState(key); }) > 1)
        canvas_().ClearKeyBuffer();
    // Stays between 0 and one less than the largest int, so adding 1 can't overflow.
    loopCounter_ = (loopCounter_ + 1) % std::numeric_limits<int>::max();
    UpdateComponents();
    if (IsTop()) AppData::GetInstance().UpdateBGMVolumn();
    // Money goes on counting up under a screen, as long as a game is being played.
    if (MainScreen* main = MainScreen::Current(); main && main->Form().IsAlive()) {
        Gains::Step();
        main->UpdateStatusBar();
    }
    if (type_ == TYPE_DIALOG) UpdateDialog();
    return true;
}

void SubForm::UpdateDialog() {
    const Ref<MessageDialogComponent> message = GetComponent<MessageDialogComponent>();
    // -1 means that no button has been chosen yet. Going back is only looked at then, so a
    // decision wins if both fall into one frame.
    if (message && message->DecidedIndex != -1) {
        Pop(message->DecidedIndex);
    } else if (TfSoftLabel::MODORU.IsPush()) {
        Pop();
    }
}

void SubForm::Draw(Graphics& g) {
    DrawComponents(g, -1);
    DrawComponents(g, 0, 9);
}

// --- Touch values ------------------------------------------------------------------------------------------

int* SubForm::FindTouchValue(int type) {
    // The low 16 bits may carry a value put there by Tv; only the bits above them tell the kind.
    switch (type & ~0xFFFF) {
        case TfGameView::VALUE_SELECT:
            return &select_;
        case TfGameView::VALUE_SELECT2:
            return &select2_;
        case TfGameView::VALUE_SCROLL:
            return &scrollValue_;
        case TfGameView::VALUE_PAGE:
            return &page_;
        default:
            return nullptr;
    }
}

int SubForm::GetTouchValue(int type, int index) {
    const int* own = FindTouchValue(type);
    return own ? *own : MyFormBase::GetTouchValue(type, index);
}

void SubForm::SetTouchValue(int type, int value) {
    Trace(u"★type=", type & ~0xFFFF);
    int* own = FindTouchValue(type);
    if (!own) return MyFormBase::SetTouchValue(type, value);
    *own = value;
}

// --- Lists -------------------------------------------------------------------------------------------------

void SubForm::ScrollControl(int num, int showMax) {
    if (num < 1) return;
    if (canvas_().CheckKeyRepeat(Canvas::KEY_UP)) {
        // Adding num first keeps the remainder from going negative: with 5 rows, up from row 0
        // gives (0 + 5 - 1) % 5 = 4, the last row.
        select_ = (select_ + num - 1) % num;
    } else if (canvas_().CheckKeyRepeat(Canvas::KEY_DOWN)) {
        select_ = (select_ + 1) % num;
    }
    ScrollUpdate(num, showMax);
}

void SubForm::ScrollUpdate(int num, int showMax, int row) {
    if (num < 1) return;
    // Moves the view only as far as the row needs: with 5 rows showing from 0, row 7 gives max(0,
    // 3) = 3, and rows 3 to 7 are seen.
    scrollValue_ = std::min(std::max(scrollValue_, row - showMax + 1), row);
    // Leaves no blank rows at the end after a list has become shorter: 6 rows with 5 showing allow
    // at most 1. The inner 0 is for lists that fit the window whole.
    scrollValue_ = std::min(scrollValue_, std::max(num - showMax, 0));
}

void SubForm::DrawScroll(Graphics& g, const WindowInfo& window, int num, int showMax, int expand,
                         int selectValueType) {
    // Under VALUE_SCROLL the bar reads and writes scrollValue_ through the touch value methods. It
    // stands 2 to the right of the box and is 3 wide.
    TfGameView::AddTouch(&g, TfGameView::ID_VSCROLLBAR, window.Box.Right + 2, window.Box.Top + 1, 3,
                         window.Box.Height() - 2 + expand, TfGameView::VALUE_SCROLL,
                         TouchOption::Create({num, showMax, selectValueType}));
}

}  // namespace game
