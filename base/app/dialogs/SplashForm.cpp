/*
 * Covers the screen while a small state machine runs, then hands over to the next form. Update
 * counts the frames of the current state and moves on through SetState, and Draw picks its picture
 * from the same state. Init begins the plain path, a short wait and then STATE_READY; the other
 * paths start when a caller sets their state. Questions go through Ask, which is polled over
 * several updates. The resume check runs on a worker that shares only two atomic flags with the
 * form.
 */
#include "base/app/dialogs/SplashForm.h"

#include "base/app/OnlineServices.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/port/Config.h"
#include "base/port/JThread.h"
#include "base/port/Log.h"
#include "base/resources/Tarvexlib.h"
#include "base/text/Language.h"
#include "base/types/Graph.h"

#include <utility>

namespace tarvex {

namespace {

// Presses are looked up by the label's text, so showing the label and asking for it must use the
// same constant.
constexpr std::u16string_view SOFTLABEL_CANCEL = u"ｷｬﾝｾﾙ";

}  // namespace

SplashForm::SplashForm(Ref<FormBase> nextForm)
    : LibraryFormBase(FORMID_SPLASH), nextForm_(std::move(nextForm)) {}

// Restarts the frame count even if the state stays the same; the waits in Update are measured from
// here.
void SplashForm::SetState(int state) {
    state_ = state;
    frame_ = 0;
}

void SplashForm::SetTrophyData(int trophyMax) {
    GameServices::GetInstance().SetTrophies(trophyMax);
    trophySkip_ = trophyMax == -1 && Config::DEBUG;
}

bool SplashForm::Init() {
    LibraryFormBase::Init();
    SetState(STATE_SPLASHWAIT);
    SetSoftLabel(u"", u"");
    return true;
}

bool SplashForm::Finish() {
    SetSoftLabel(u"", u"");
    return LibraryFormBase::Finish();
}

// Call it on each update until it returns something other than kNoAnswer. The first call pushes
// the dialog, the next one takes its result and clears dialogForm_, and a further call would ask
// anew. Title and message are translated here but captions are not, so the caller passes them
// translated.
int SplashForm::Ask(int type, const Text& message, const Text& captions) {
    // It left the stack when this form is updated again.
    if (const Ref<DialogForm> answered = std::exchange(dialogForm_, nullptr)) return answered->Result();
    dialogForm_ = Make<DialogForm>(type, Language::TranslateText(u"メッセージ"),
                                   Language::TranslateText(message), captions, !captions.IsEmpty());
    if (!captions.IsEmpty()) dialogForm_->SetDrawBG(false);
    Push(dialogForm_);
    return kNoAnswer;
}

bool SplashForm::Update() {
    LibraryFormBase::Update();
    // Read before it is raised, so a state's first update sees 0: STATE_SPLASHWAIT lets 60 updates
    // pass, 0 to 59, and moves on in the 61st.
    const int frame = frame_++;
    switch (state_) {
        case STATE_SPLASHWAIT:
            if (frame < 60) break;
            Graphics::SetOutlineWidth(0.5f);
            SetState(STATE_READY);
            break;
        case STATE_FADEIN:
            if (frame >= FADE_MAX) SetState(STATE_TROPHYINIT);
            break;
        case STATE_TROPHYINIT:
            InitialiseTrophies();
            SetState(STATE_CHECKBROKEN);
            break;
        case STATE_CHECKBROKEN:
        case STATE_CHECKSPACE:
        case STATE_RESTORE:
        case STATE_CLOUDLOAD:
        case STATE_CLOUDWAIT:
            SetState(STATE_READY);
            break;
        case STATE_RESTART: {
            const int answer =
                Ask(Dialog::DIALOG_YESNO, u"破損したセーブデータを削除して<br>ゲームを開始しますか？");
            if (answer != kNoAnswer) SetState(answer == Dialog::BUTTON_YES ? STATE_READY : STATE_EXITGAME);
            break;
        }
        case STATE_EXITGAME:
            // Any answer leads back to the question of STATE_RESTART, so the two states alternate
            // until the player says yes.
            if (Ask(Dialog::DIALOG_INFO, u"ゲームを終了してください。") != kNoAnswer) SetState(STATE_RESTART);
            break;
        case STATE_AUTOSAVE:
            if (frame >= 120) SetState(STATE_READY);
            break;
        case STATE_ARCADESPLASH:
            if (!TarvexPlugin::IsEndArcadeSplash()) break;
            Graphics::SetOutlineWidth(0.5f);
            SetState(STATE_CLOUDLOAD);
            break;
        case STATE_READY:
            if (nextForm_) port::Checked(formManager_).ChangeCurrentForm(std::exchange(nextForm_, nullptr));
            Pop();
            break;
        case STATE_RESUMECHECK:
            UpdateResumeCheck();
            break;
    }
    return true;
}

void SplashForm::InitialiseTrophies() {
    if (Config::PRINT) Log::Info(Concat(u"trophySkip_(", trophySkip_, u")"));
    if (trophySkip_) return;
    Log::Info(u"TarvexPlugin.TrophyInitialise[Start]");
    GameServices::GetInstance().InitialiseTrophies();
    Log::Info(u"TarvexPlugin.TrophyInitialise[End]");
}

// Has to come after Init, which would set STATE_SPLASHWAIT again and empty the soft labels.
void SplashForm::StartResumeCheck(std::function<bool()> isChanged) {
    SetState(STATE_RESUMECHECK);
    SetSoftLabel(u"", Text(SOFTLABEL_CANCEL));
    check_ = std::make_shared<ResumeCheck>();
    // Set before the thread starts, or an update in between would take the check for finished
    // without a change. The new ResumeCheck keeps a worker of an earlier call from writing into
    // this one.
    check_->running = true;
    JThread([check = check_, isChanged = std::move(isChanged)] {
        // Runs when the lambda ends, thus after the result is stored; the form reads changed only
        // once running is false.
        const Finally done([&] { check->running = false; });
        check->changed = isChanged ? isChanged() : TarvexPlugin::iCloudCheckUpdateSync();
    }).Start();
}

void SplashForm::UpdateResumeCheck() {
    if (check_->running) {
        if (IsPushSoftLabel(Text(SOFTLABEL_CANCEL))) Pop();
        return;
    }
    // If a dialog is there, it was pushed by an earlier update and Ask now fetches its answer, so
    // the result is not judged or logged twice.
    if (!dialogForm_) {
        const bool changed = check_->changed;
        Log::Info(changed ? u"STATE_RESUMECHECK    Change Dialog" : u"STATE_RESUMECHECK    No Change Pop");
        if (!changed) {
            Pop();
            return;
        }
    }
    const int answer =
        Ask(Dialog::DIALOG_YESNO,
            u"別の端末でiCloudのセーブデータが更新されました。<br>"
            u"iCloudから受信すると現在のこの端末のデータに上書きされます。"
            u"<br><br>このまま続けてプレイした後にセーブをすると、現在のデータがサーバーに上書きされます。",
            Concat(Language::TranslateText(u"データを受信してこの端末に上書きする"), u",",
                   Language::TranslateText(u"このまま続けてプレイする")));
    if (answer == kNoAnswer) return;
    if (answer == Dialog::BUTTON_YES) {
        port::Checked(formManager_).RemoveAllForms();
    } else {
        Pop();
    }
}

void SplashForm::Draw(Graphics& g) {
    LibraryFormBase::Draw(g);
    constexpr int kFont = Graphics::GetColorOfRGB(255, 255, 255), kBold = Graphics::GetColorOfRGB(30, 30, 30);
    const Size screen = AreaSize(g);
    const auto width = static_cast<float>(screen.Width), height = static_cast<float>(screen.Height);
    FillScreen(g, 255);
    if (state_ == STATE_RESUMECHECK) {
        Tarvexlib::DrawConnectingAnim(g, width / 2, height / 2 + 12, false);
    } else {
        Tarvexlib::DrawSeb(g, width - 24, height - 8, Tarvexlib::TARVEXKUN);
        g.SetColor(kFont);
        g.DrawStringBold(Language::TranslateText(u"システム準備中"), width - 48, height - 14, kBold,
                         Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_BOTTOM);
    }
    if (state_ == STATE_AUTOSAVE) {
        g.PushFont(10);
        const Finally pop([&] { g.PopFont(); });
        g.DrawString2(
            u"このゲームはオートセーブに対応しています。<br><br>このアイコンが表示されている間は<br>"
            u"電源を切らないで"
            u"ください。",
            width / 2, height / 2 - 12, Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM, kFont);
    }
    // Update has already raised frame_, so with one Draw after each Update the cover is drawn for
    // 1 to 8 and ends exactly at FADE_MAX.
    if (state_ == STATE_FADEIN) FillScreen(g, Graph::Easing(255, 0, FADE_MAX, frame_));
}

}  // namespace tarvex
