/*
 * Draws a message window with buttons and records which one was chosen. The constructor takes
 * captions and codes from Dialog::GetButtons and fits the window to the message. Update turns keys
 * into a moved selection or an answer, while Draw registers the touch areas along with the buttons
 * it paints. An answer just sets end_; the next Update pops the form, and Finish marks it closed,
 * which is what Dialog::Update waits for. The latest answer also stays in a static member that all
 * instances share.
 */
#include "base/app/dialogs/DialogForm.h"

#include "base/app/IApplication.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/graphics/Graphics.h"
#include "base/graphics/text/TextLayout.h"
#include "base/input/Canvas.h"
#include "base/io/RecordStore.h"
#include "base/port/Config.h"
#include "base/resources/Tarvexlib.h"

#include <algorithm>
#include <utility>

namespace tarvex {

DialogForm::DialogForm(int type, Text title, Text message, const Text& cmds, bool cmdsVertical)
    : LibraryFormBase(FORMID_DIALOG),
      cmdsVertical_(cmdsVertical),
      title_(std::move(title)),
      message_(std::move(message)),
      buttons_(Dialog::GetButtons(type, cmds)) {
    // A new form wipes the shared answer of the one before, so GetResult can't report a stale one.
    dialogResult_ = NO_RESULT;
    const int count = Count();
    // In a row, two buttons get (198 - 12) / 2 = 93 each and three get (198 - 18) / 3 = 60.
    buttonWidth_ = cmdsVertical_ ? 192
                   : count < 2   ? 100
                                 : std::min(100, (198 - BUTTON_PADING * count) / count);
    // With buttons in a row, one line gives 58 + 18 = 76 and eight give 58 + 8 * 15 = 178. The
    // screen then limits it, leaving 20 free if it is wider than high and 60 otherwise.
    int height = ButtonBlockHeight() + CountLines() * (LineSpace() + 12);
    if (IApplication::GetCurrentApp()) {
        const Size screen = ScreenSize();
        height = std::min(height, screen.Height - (screen.Width > screen.Height ? 20 : 60));
    }
    ResizeWindow(DEFAULT_WINDOW_W, height, LineSpace());
}

DialogForm::~DialogForm() = default;

Ref<DialogForm> DialogForm::Start(int type, const Text& title, const Text& message, const Text& cmds) {
    const auto form = Make<DialogForm>(type, title, message, cmds);
    port::Checked(port::Checked(IApplication::GetCurrentApp()).GetFormManager()).Push(form);
    return form;
}

// Judges by the id of the topmost form: a dialog form covered by one of another kind counts as
// ended, and so does having no application.
bool DialogForm::IsEnd() {
    IApplication* app = IApplication::GetCurrentApp();
    const FormManagerBase* forms = app ? app->GetFormManager() : nullptr;
    const Ref<FormBase> top = forms ? forms->GetTopForm() : nullptr;
    return !top || top->GetId() != FORMID_DIALOG;
}

/// In the window, where long ones are broken.
int DialogForm::CountLines() const {
    TextLayout lines(false, true);
    lines.SetSize(DEFAULT_WINDOW_W - 16, -1);
    lines.SetLineSpace(1);
    lines.SetText(message_);
    // At least 1, even for an empty message, since LineSpace divides by it.
    return std::max((lines.GetHeight() + 1) / std::max(lines.GetLineStep(), 1), 1);
}

int DialogForm::LineSpace() const {
    // Up to four lines get the full 6, eight get 3, and from 13 lines on it is 1.
    return std::clamp(24 / CountLines(), 1, 6);
}

int DialogForm::ButtonBlockHeight() const {
    // Draw puts the message 31 below the window's top; with these sums, row and column both leave
    // 7 between the message area and the buttons.
    return cmdsVertical_ ? Count() * BUTTON_H + 37 : 58;
}

void DialogForm::ResizeWindow(int windowW, int windowH, int lineSpace) {
    windowSize_ = {windowW, windowH};
    messageSize_ = {windowW - 16, windowH - ButtonBlockHeight()};
    textLay_ = std::make_unique<TextLayout>(true, true);
    textLay_->SetSize(static_cast<float>(messageSize_.Width), static_cast<float>(messageSize_.Height));
    textLay_->SetLineSpace(lineSpace == -1 ? LineSpace() : lineSpace);
    textLay_->SetColor(Tarvexlib::COLOR_TEXT);
    textLay_->SetText(message_);
    textLay_->Flush();
}

void DialogForm::Answer(int result) {
    result_ = dialogResult_ = result;
    end_ = true;
}

void DialogForm::Decide() {
    Answer(port::At(buttons_.results, select_));
}

void DialogForm::Back() {
    Answer(-1);
}

bool DialogForm::Init() {
    LibraryFormBase::Init();
    select_ = frame_ = 0;
    SetSoftLabel(u"", u"戻る");
    return true;
}

bool DialogForm::Update() {
    LibraryFormBase::Update();
    // Stands before the keys, so a form that has its answer takes no second one.
    if (end_) {
        Pop();
        return true;
    }
    frame_ = (frame_ + 1) % FRAME_MAX;
    if (Count() > 1) {
        MoveSelect(cmdsVertical_ ? Canvas::KEY_UP : Canvas::KEY_LEFT, -1, Count());
        MoveSelect(cmdsVertical_ ? Canvas::KEY_DOWN : Canvas::KEY_RIGHT, 1, Count());
    }
    if (Canvas::GetInstance().CheckKeyPulse(Canvas::KEY_SELECT)) {
        Decide();
        return true;
    }
    if (Config::APPLI_TYPE == Config::APPLITYPE_STEAM && Canvas::GetInstance().CheckKeyPulse(Canvas::KEY_0))
        CountRemoval();
    if (IsPushSoftLabel(u"戻る")) Back();
    return true;
}

/// The way out for a player of the desktop store whose saves keep the game from starting.
void DialogForm::CountRemoval() {
    constexpr int kPresses = 10, kWarnings = 5;
    // The first four presses show nothing, the fifth announces 5 more, and the tenth deletes.
    // Further ones make the number negative and return, so one form deletes once. Other keys in
    // between don't reset the count.
    const int left = kPresses - ++removeCount_;
    if (left < 0 || left > kWarnings) return;
    if (left == 0) RecordStore::OpenRecordStore(0).RemoveAllRecord();
    // Just the layout changes; message_ keeps the dialog's own text, which ResizeWindow would
    // bring back.
    textLay_->SetText(left == 0 ? Text(u"セーブデータを削除しました")
                                : LT(u"セーブデータ削除まで\nあと <0>回", left));
    textLay_->Flush();
}

void DialogForm::Draw(Graphics& g) {
    LibraryFormBase::Draw(g);
    if (end_) return;
    g.PushOrigin(0, 0, false);
    const Finally pop([&] { g.PopOrigin(); });
    if (bgDraw_) FillScreen(g, 192);
    const Size screen = AreaSize(g);
    const int x = screen.Width / 2 - windowSize_.Width / 2, y = screen.Height / 2 - windowSize_.Height / 2;
    Tarvexlib::DrawWindow(g, static_cast<float>(x), static_cast<float>(y),
                          static_cast<float>(windowSize_.Width), static_cast<float>(windowSize_.Height));
    DrawTitle(g, title_, screen.Width / 2, y);
    textLay_->Draw(g, static_cast<float>(x + 8), static_cast<float>(y + 31));
    DrawButtons(g, x, y + windowSize_.Height + 1);
}

void DialogForm::DrawButtons(Graphics& g, int x, int bottom) {
    const int count = Count();
    const int step = cmdsVertical_ ? 0 : buttonWidth_ + BUTTON_PADING;
    // Centres the row as a whole: two buttons of 93 in a window of 200 start at x + 53 - 49 = x +
    // 4 and at x + 103.
    const int left = x + (windowSize_.Width - buttonWidth_) / 2 - step * (count - 1) / 2;
    for (int i = 0; i < count; ++i) {
        const int buttonX = left + i * step, buttonY = bottom - BUTTON_H * (cmdsVertical_ ? count - i : 1);
        DrawButton(g, buttons_.captions[static_cast<std::size_t>(i)], buttonX, buttonY, buttonWidth_,
                   i == select_);
        if (count < 2) continue;
        // The areas of a column meet; the outer ones reach farther.
        const bool first = i == 0, last = i == count - 1;
        // In a column the first area ends 19 below its button's top, just where the second begins.
        // In a row each area reaches 12 above its button and 7 below.
        const int above = !cmdsVertical_ ? 12 : first ? 14 : 2;
        const int height = !cmdsVertical_ ? 40 : first || last ? 33 : BUTTON_H;
        AddTouch(ID_DLGCMD, buttonX, buttonY - above, buttonWidth_, height, Tv(VALUE_SELECT, i), nullptr);
    }
    if (count < 2) AddTouch(ID_DLGCMD, nullptr);
}

bool DialogForm::Finish() {
    // Set also when the form is removed unanswered; Result is then NO_RESULT, and Dialog::Update
    // can still finish.
    closed_ = true;
    return LibraryFormBase::Finish();
}

}  // namespace tarvex
