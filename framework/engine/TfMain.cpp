/*
 * Runs the forms once a frame and decides what happens when an exception leaves them. The engine
 * awakes before the game binds its classes, and its Init follows in OnCreate. A NotPermitException
 * in an update shows its message and closes the forms. Any other std::exception is logged, and the
 * first of a run is also saved as a report before the forms close. The application ends after that
 * unless a last form was opened, while a failed draw is merely counted and logged.
 */
#include "framework/engine/TfMain.h"

#include "base/app/dialogs/Dialog.h"
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/port/TarvexException.h"
#include "base/text/Language.h"
#include "framework/core/ServiceHub.h"
#include "framework/engine/TarvexEngine.h"
#include "framework/engine/TfSpFormEngine.h"
#include "host/Display.h"
#include "host/Program.h"
#include "host/Settings.h"

#include <utility>

namespace tarvex::framework {

TfMain::TfMain(std::function<void()> bindClasses)
    : bindClasses_(std::move(bindClasses)), formManager_(std::make_unique<FormManager>()) {
    // The shared list holds plain addresses of these two members, so the destructor has to take
    // the same two out before they die.
    for (InterfaceBase* settings :
         {static_cast<InterfaceBase*>(&engineSettings_), static_cast<InterfaceBase*>(&gameSettings_)})
        InterfaceBase::GetAll().push_back(settings);
}

TfMain::~TfMain() {
    std::erase_if(InterfaceBase::GetAll(), [this](const InterfaceBase* settings) {
        return settings == &engineSettings_ || settings == &gameSettings_;
    });
    TarvexEngine::GetInstance().Finish();
}

void TfMain::OnAwake() {
    TarvexEngine::GetInstance().Awake();
    if (bindClasses_) bindClasses_();
    engineSettings_.RefreshIdentity();
}

void TfMain::OnCreate() {
    TarvexEngine::GetInstance().Init();
}

// --- The frame ---------------------------------------------------------------------------------------------

void TfMain::OnUpdate() {
    try {
        RunForms();
    } catch (const NotPermitException& error) {
        host::program::NoteFailure();
        Dialog::Ask(Dialog::DIALOG_INFO, u"確認",
                    Concat(Language::LT(u"起動できません。"), u"<br>", error.DisplayMessage()));
        CloseForms();
    } catch (const std::exception& error) {
        Log::Error(error);
        host::program::NoteFailure();
        // The flag is set before the report is made, so an error in a later frame is logged and
        // noted but neither asks again nor closes the forms.
        if (!std::exchange(crash_, true)) ReportCrash(error);
    }
}

void TfMain::RunForms() {
    // The target is set back to FrameRate before the forms run. A rate that a form sets in Execute
    // therefore reaches the display below but doesn't outlast the frame.
    formManager_->SetTargetFps(formManager_->FrameRate);
    formManager_->Execute();
    if (Config::FPS_UNLIMITED) formManager_->SetTargetFps(120);
    host::display::SetVSyncCount(0);
    host::display::SetTargetFrameRate(formManager_->GetTargetFps());
}

/// A frame without its picture is no reason to end the game.
void TfMain::OnDraw() {
    try {
        formManager_->OnDraw();
        ClearErrorInfo();
    } catch (const std::exception& error) {
        ++FailedPaints;
        Log::Info(u"Draw", error);
    }
}

// --- Crashes -----------------------------------------------------------------------------------------------

/// The report is saved before the player is asked: the program may not live that long.
void TfMain::ReportCrash(const std::exception& error) {
    host::settings::SetText(PREF_ERROR, MakeReport(error).ToUtf8());
    host::settings::Save();
    int answer = Dialog::BUTTON_NO;
    if (ServiceHub::GetInstance().OfflineMode())
        Dialog::Ask(Dialog::DIALOG_ERROR, u"ｴﾗｰ", u"エラーが発生しました。\nゲームは終了します。");
    else
        answer = Dialog::Ask(Dialog::DIALOG_YESNO, u"ｴﾗｰ",
                             u"エラーが発生しました。\n問題解決の為にエラー情報を送信して頂けませんか？\n"
                             u"（※個人情報は送信されません）");
    // The lambda runs inside the catch block of OnUpdate, which is why current_exception still
    // yields the error.
    CloseForms([&] {
        if (answer == Dialog::BUTTON_YES) TfSpFormEngine::Show(std::current_exception());
    });
}

Text TfMain::MakeReport(const std::exception& error) {
    port::TextBuilder report;
    if (errorExtention_) report.Add(std::exchange(errorExtention_, nullptr)).Add(u"\n");
    report.Add(port::Describe(error)).Add(u"\nForm Stack Trace:\n");
    // The stack must be listed before CloseForms empties it.
    for (int i = 0; i < formManager_->GetFormsNum(); i++)
        report.Add(formManager_->GetForm(i)->ToString()).Add(u"\n");
    return report.Build();
}

void TfMain::CloseForms(const std::function<void()>& openLast) {
    formManager_->RemoveAllForms();
    if (openLast) openLast();
    // A form opened by openLast keeps the application running.
    if (formManager_->GetFormsNum() == 0) Terminate();
}

}  // namespace tarvex::framework
