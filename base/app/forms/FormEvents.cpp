// What comes to the forms from outside their own steps.

#include "base/app/IApplication.h"
#include "base/app/dialogs/Dialog.h"
#include "base/app/dialogs/WebBox.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/app/saving/SaveRecorderBase.h"
#include "base/input/Canvas.h"
#include "base/input/SurfaceManagerBase.h"
#include "base/port/Config.h"
#include "base/text/Language.h"

#include <utility>

namespace tarvex {
namespace {

// Without a save recorder the state stays NoGame and the message unset, so a question built from
// it gives no warning.
struct Ending {
    SaveRecorderBase::AtEnd state = SaveRecorderBase::AtEnd::NoGame;
    Text message;
};

/// All is saved that can be.
Ending SaveAll() {
    Ending ending;
    if (SaveRecorderBase* saver = SaveRecorderBase::GetInstance())
        ending.state = saver->SaveForEnd(&ending.message);
    return ending;
}

/// Tells what a Yes would lose and why, or what else there is to know.
Ref<Dialog> MakeQuestion(const Ending& ending) {
    const Text text = ending.state == SaveRecorderBase::AtEnd::NotSaved
                          ? Text(u"ゲームを終了します\nお店はセーブされていません。")
                          : Text(u"ゲームを終了します");
    const auto question = Make<Dialog>(Dialog::DIALOG_YESNO, u"確認");
    question->SetText(ending.message ? Concat(Language::LT(text), u"\n", ending.message) : text);
    return question;
}

}  // namespace

void FormManagerBase::ProcessEvent(AppEventType type, std::vector<Text> args) {
    IApplication* app = IApplication::GetCurrentApp();
    FormManagerBase* forms = app ? app->GetFormManager() : nullptr;
    if (forms) forms->ProcessEvent(AppEvent{type, std::move(args)});
}

void FormManagerBase::ProcessEvent(const AppEvent& evt) {
    // The exit is announced once. Later ones end here, before the hook and the forms; other events
    // pass each time.
    if (evt.Type == AppEventType::Exit && std::exchange(notifiedExitEvent_, true)) return;
    OnProcessEvent(evt);
    for (int i = formStack_.Size(); --i >= 0;) {
        // A form may remove others while it handles the event, so the index is checked against the
        // current size.
        if (i >= formStack_.Size()) continue;
        const Ref<FormBase> form = formStack_[i];
        if (form->IsAlive() && form->ProcessEvent(evt)) return;
    }
}

void FormManagerBase::ProcessBackKey(bool terminate) {
    const std::vector<WebBox*>& pages = WebBox::WebList();
    // The pages come before the forms, the last in the list first. One that takes the key goes
    // back, and no form hears of it.
    for (auto page = pages.rbegin(); page != pages.rend(); ++page) {
        if (!(*page)->Fullscreen || !(*page)->IsGree() || (*page)->IsDispose()) continue;
        (*page)->Back();
        return;
    }
    for (int i = formStack_.Size(); --i >= 0;) {
        if (i >= formStack_.Size()) continue;
        const Ref<FormBase> form = formStack_[i];
        if (form->IsAlive() && form->ProcessBackKey()) return;
    }
    if (terminate) ShowTerminationDialog();
}

void FormManagerBase::ShowTerminationDialog() {
    // Saving and the question take time, and this keeps updates from catching up for it. The
    // question itself waits for AskTermination in a later update.
    Deactivate();
    showTerminationDialog_ = true;
}

/// False when the update ends here.
bool FormManagerBase::AskTermination() {
    if (!std::exchange(showTerminationDialog_, false)) return true;
    if (Config::GUI_DIALOG) {
        // The answer arrives later through the callback, which holds `this`. The update ends here
        // meanwhile, and anything but Yes leaves the application running.
        MakeQuestion(SaveAll())->Show([this](int answer) {
            if (answer == Dialog::BUTTON_YES) Quit();
        });
        return false;
    }
    // Here the answer is known at once: a No lets the same update go on, a Yes quits and ends it.
    if (!DoTerminationDialog()) return true;
    Quit();
    return false;
}

bool FormManagerBase::DoTerminationDialog() {
    return MakeQuestion(SaveAll())->ShowSelection() == Dialog::BUTTON_YES;
}

// Only NotSaved leaves the decision to the player. In the other states a message is merely shown,
// and the end goes ahead.
bool FormManagerBase::SaveOrAsk() {
    const Ending ending = SaveAll();
    if (ending.state == SaveRecorderBase::AtEnd::NotSaved)
        return MakeQuestion(ending)->ShowSelection() == Dialog::BUTTON_YES;
    if (ending.message) Dialog::Ask(Dialog::DIALOG_INFO, u"確認", ending.message);
    return true;
}

void FormManagerBase::Quit() {
    // The order matters. Forms marked as finishing no longer receive events, so the exit must
    // reach them before RemoveAllForms. termination_ is set in between, so that Push can't refill
    // the stack.
    ProcessEvent(AppEventType::Exit);
    termination_ = true;
    RemoveAllForms();
}

void FormManagerBase::Resume() {
    resume_ = true;
    Canvas& canvas = Canvas::GetInstance();
    // Touch areas and keys from before the pause are dropped, so they don't act on the resumed
    // form.
    if (SurfaceManagerBase* surfaces = canvas.GetSurfaceManager()) surfaces->ClearTouchComponent();
    canvas.ClearKeyBuffer();
}

void FormManagerBase::DoTouchEvents() {
    SurfaceManagerBase* surfaces = Canvas::GetInstance().GetSurfaceManager();
    if (!surfaces) return;
    // OnDraw sets MODE_PREUPDATE on a live top form, so touches normally wait until its picture
    // has been handled.
    if (formStack_.IsEmpty() || GetTopForm()->GetProcessMode() == MODE_PREUPDATE) surfaces->DoEvents();
    // A touch may have pushed or popped a form; its Init or Finish runs now and not a frame later.
    if (CheckInitOrFinish()) ExecuteInitAndFinish();
}

}  // namespace tarvex
