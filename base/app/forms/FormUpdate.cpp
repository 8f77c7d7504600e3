// The update of the forms in each frame.

#include "base/app/IApplication.h"
#include "base/app/OnlineServices.h"
#include "base/app/dialogs/Dialog.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/app/saving/SaveRecorderBase.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/input/Canvas.h"
#include "base/input/FepPanel.h"
#include "base/input/SurfaceManagerBase.h"
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/port/Profiler.h"
#include "base/resources/SoundPlayer.h"
#include "host/Clock.h"

#include <algorithm>
#include <utility>

namespace tarvex {
namespace {

// Bounds the cycles of one Execute, so that a form that never gets done can't hold the frame
// forever.
constexpr int kMostCycles = 1000;
constexpr int kSlowness = 20;
constexpr std::int64_t kServiceRetryMs = 10'000;

void DispatchTouches() {
    if (SurfaceManagerBase* surfaces = Canvas::GetInstance().GetSurfaceManager()) surfaces->DoEvents();
}

void ReleaseSaveLock() {
    if (SaveRecorderBase* saver = SaveRecorderBase::GetInstance()) saver->Unlock(true);
}

}  // namespace

// Repeats _execute until the update is over. The cycles before the last one return without
// EndUpdate, so giving up after 1000 of them has to call it here.
bool FormManagerBase::Execute() {
    try {
        for (int cycle = 0; !_execute();) {
            if (++cycle < kMostCycles) continue;
            const Ref<FormBase> top = GetTopForm();
            Log::Error(Concat(top ? top->ToString() : Text(u"no form"), u" never finishes its update"));
            EndUpdate();
            break;
        }
    } catch (...) {
        // The exception skipped EndUpdate, so the save lock that BeginUpdate takes is released
        // before the caller sees it.
        ReleaseSaveLock();
        UpdateEnded();
        throw;
    }
    // CountUpdates measures the next frame against this time and this form; a form that is no
    // longer alive isn't remembered.
    endUpdateTime_ = host::clock::MonotonicMs();
    const Ref<FormBase> top = GetTopForm();
    endUpdateForm_ = top && top->IsAlive() ? top : nullptr;
    // While a developer slows the game down, it doesn't catch up.
    if (Config::DEBUG_SLOW && Canvas::GetInstance().CheckKeyState(Canvas::KEY_ASTERISK)) Deactivate();
    return true;
}

/// One cycle; another one follows while it returns false. A form is updated until its Update returns true,
/// then the cycle that finds nothing more to do ends the update.
bool FormManagerBase::_execute() {
    // Runs on each way out, the early returns included, so a reserved save also goes through while
    // no form is open or the program is hidden.
    const Finally save([this] { RunReservedServiceSave(); });
    if (formStack_.IsEmpty() || !CheckTermination() || !CheckVisible()) return true;
    BeginUpdate();
    ResumeTopForm();
    ExecuteInitAndFinish();
    // This return goes past EndUpdate and must give back the save lock itself.
    if (!CheckTermination() || !AskTermination()) {
        ReleaseSaveLock();
        return true;
    }
    ExecuteInitAndFinish();
    if (!UpdateOnlyInput()) {
        // The service changed the top form: a new cycle initialises the new one before it is
        // updated. serviceUpdate_ stays set, so the service isn't asked twice in a frame.
        if (!UpdateService()) return false;
        if (UpdatePanels() && UpdateTopForm()) return false;
        // Reached only when the forms have nothing more to do, so FrameAdvance lets one whole
        // update pass before the pause returns.
        if (std::exchange(frameAdvance_, false)) SetPause(true);
    }
    EndUpdate();
    CheckTermination();
    return true;
}

// The worker has to stop first, because its pass still walks the stack that is emptied here.
// Without an application there is nothing to end, and the result is true.
bool FormManagerBase::CheckTermination() {
    const IApplication* app = IApplication::GetCurrentApp();
    if (!app || !app->IsTermination()) return true;
    StopAsyncThread();
    formStack_.RemoveAllElements();
    return false;
}

// The sleep keeps a hidden program from spinning, at about ten rounds a second. BeginUpdate
// resumes the sound once it is visible again.
bool FormManagerBase::CheckVisible() {
    const IApplication* app = IApplication::GetCurrentApp();
    if (!app || app->Visibe()) return true;
    Deactivate();
    SoundPlayer::GetInstance().Suspend();
    IApplication::Sleep(100);
    return false;
}

// Belongs to a cycle, not a frame, so Lock may be called several times before the Unlock that ends
// the update.
void FormManagerBase::BeginUpdate() {
    SoundPlayer::GetInstance().Resume();
    SurfaceManagerBase* surfaces = Canvas::GetInstance().GetSurfaceManager();
    // The flag is set only once there is a surface manager, so the first layout waits for it and
    // then happens once.
    if (surfaces && !std::exchange(surfaceInitialized_, true)) surfaces->DoAdjustSurfaceLayout();
    OnlineServices::GetInstance().UpdateNotifications();
    WaitToUpdate();
    if (SaveRecorderBase* saver = SaveRecorderBase::GetInstance()) saver->Lock();
}

// resume_ stays set until Resume returns true, so the step is tried again in later cycles. It
// waits for a running worker.
void FormManagerBase::ResumeTopForm() {
    if (!resume_ || asyncRunning_ || formStack_.IsEmpty()) return;
    const Ref<FormBase> top = GetTopForm();
    const Temporarily current(currentForm_, top);
    if (top->IsAlive() && DoMethod(top, CallMethodType::Resume)) {
        resume_ = false;
    } else {
        WarnOnce(top, u"Resume");
    }
}

/// Slow motion, a pause and a worker that loads: keys and touches are taken, forms stand still.
bool FormManagerBase::UpdateOnlyInput() {
    // Counts cycles: 1 to 19 take input only, 20 lets the forms move, and a cycle that follows it,
    // 21, ends the update here.
    if (slow_ && ++slowCount_ % kSlowness != 0) {
        Canvas::GetInstance().DecideKeyState();
    } else if (pause_ || asyncRunning_) {
        PreUpdate();
    } else {
        return false;
    }
    DispatchTouches();
    // The touches may have opened or closed a form, and no later step of this cycle would see to
    // it.
    if (CheckInitOrFinish()) ExecuteInitAndFinish();
    return true;
}

bool FormManagerBase::UpdateService() {
    if (std::exchange(serviceUpdate_, true)) return true;
    const Ref<FormBase> top = GetTopForm();
    OnlineServices::GetInstance().Update();
    return top == GetTopForm();
}

bool FormManagerBase::UpdatePanels() {
    // Only the top form keeps its count, which UpdateTopForm raises; a form that gets covered
    // starts again at 0.
    for (int i = 0; i < formStack_.Size() - 1; ++i) {
        formStack_[i]->continuousUpdate_ = 0;
    }
    // With GUI_INPUTPANEL the open panel takes the keys and the forms stand still. Otherwise the
    // cycle goes on, and RunUpdates leaves out the form's Update.
    if (const Ref<FepPanel> panel = FepPanel::Current()) {
        if (panel->Update()) ExecuteInitAndFinish();
        if (Config::GUI_INPUTPANEL) {
            PreUpdate();
            return false;
        }
    }
    if (Config::GUI_DIALOG) {
        if (const Ref<Dialog> dialog = Dialog::Current()) dialog->Update();
    }
    // The false result ends the update, so the wait goes down once a frame. From 3, two frames
    // leave 2 and 1 and hold the forms; the third reaches 0 and updates them in the same cycle.
    // wait_ is read again, as OnWaitFinished may have changed it.
    if (wait_ > 0) ProcWait();
    return wait_ <= 0;
}

void FormManagerBase::ProcWait() {
    if (--wait_ > 0) return;
    OnWaitFinished();
    ExecuteInitAndFinish();
}

// True asks for another cycle. When the top form finishes, the one below gets its turn at once. A
// form whose Finish isn't complete stays on top in MODE_FINISH, and the mode test ends the loop.
bool FormManagerBase::UpdateTopForm() {
    while (const Ref<FormBase> form = GetTopForm()) {
        if (form->formProcMode_ == MODE_PREUPDATE && !PrepareUpdate(form)) continue;
        if (form->formProcMode_ != MODE_UPDATE) return false;
        if (!RunUpdates(form)) {
            ++form->continuousUpdate_;
            return true;
        }
        ExecuteInitAndFinish();
    }
    return false;
}

/// False when touches or keys changed what is on top.
bool FormManagerBase::PrepareUpdate(const Ref<FormBase>& form) {
    DispatchTouches();
    if (CheckInitOrFinish()) ExecuteInitAndFinish();
    if (form != GetTopForm()) return false;
    // The touches already moved it on; UpdateTopForm looks at the new mode.
    if (form->formProcMode_ != MODE_PREUPDATE) return true;
    PreUpdate();
    // Tested again because PreUpdate may close the form, and MODE_UPDATE would then overwrite
    // MODE_FINISH.
    if (form->formProcMode_ == MODE_PREUPDATE) {
        form->formProcMode_ = MODE_UPDATE;
        return true;
    }
    // The back key closed it.
    ExecuteInitAndFinish();
    return form == GetTopForm();
}

// True only when the form is finishing. frameSkipped_ is set for the second and later updates and
// cleared even if one throws.
bool FormManagerBase::RunUpdates(const Ref<FormBase>& form) {
    const int count = CountUpdates(form);
    const Temporarily current(currentForm_, form);
    const Finally done([this] { frameSkipped_ = false; });
    for (int i = 1; i <= count; ++i) {
        frameSkipped_ = i > 1;
        // An open panel stands in for the Update, so the form counts as updated and the frame can
        // end.
        if ((FepPanel::Current() || DoMethod(form, CallMethodType::Update)) &&
            form->formProcMode_ == MODE_UPDATE)
            form->formProcMode_ = MODE_DRAW;
        if (form->formProcMode_ == MODE_FINISH) return true;
        if (form != GetTopForm()) break;
        // Another update follows, so the form goes back to MODE_UPDATE. After the last one
        // MODE_DRAW stays, which tells the next cycle that it is done.
        if (i < count && form->formProcMode_ == MODE_DRAW) form->formProcMode_ = MODE_UPDATE;
    }
    return false;
}

/// How often the form is updated in this cycle to keep its own pace and, if it wants to, to catch up.
int FormManagerBase::CountUpdates(const Ref<FormBase>& form) {
    // The clamps keep the divisions below from dividing by zero and each step at 1 ms or more.
    const int frameRate = std::clamp(GetTargetFps(), 1, 1000);
    const bool goesOn = Lock(endUpdateForm_) == form;
    int count = 1;
    // The time left over is carried in frameRateBuf_. A form at 40 with a target of 30 has steps
    // of 25 ms in frames of 33: the rest grows 8, 16, 24, then 32 holds one more step, so the
    // fourth frame updates twice and keeps 7.
    if (form->updateFrameRate_ != -1) {
        const int rate = std::clamp(form->updateFrameRate_, 1, 1000);
        const int whole = rate / frameRate, step = 1000 / rate;
        const int time = (goesOn ? frameRateBuf_ : 0) + 1000 / frameRate - step;
        const int more = time / step;
        frameRateBuf_ = time - more * step;
        count = more + (whole >= 2 ? whole : 1);
    }
    // A gap of a second or more isn't made up, and a shorter one counts as two frames at most. At
    // 60, 40 ms are cut to 33, and 33 / 16 + 0.1 gives 2 updates.
    const std::int64_t elapsed = host::clock::MonotonicMs() - endUpdateTime_;
    if (goesOn && form->frameSkip_ && elapsed < 1000) {
        const int rate =
            std::clamp(form->updateFrameRate_ == -1 ? frameRate : form->updateFrameRate_, 1, 1000);
        const int time = std::min(static_cast<int>(elapsed), 2000 / frameRate);
        count = std::max(count, ToInt(static_cast<float>(time) / static_cast<float>(1000 / rate) + 0.1f));
    }
    return count;
}

// The lock goes before OnUpdated, which may sleep to keep the pace.
void FormManagerBase::EndUpdate() {
    ReleaseSaveLock();
    UpdateEnded();
    OnUpdated();
    serviceUpdate_ = false;
}

void FormManagerBase::OnUpdated() {
    // Clearing softlabel_ skips the soft labels for one update only.
    if (softlabel_) Canvas::GetInstance().UpdateSoftLabel();
    softlabel_ = true;
    const std::int64_t now = host::clock::MonotonicMs();
    if (now - profilerTime_ >= 1000) {
        Profiler::SecondUpdate();
        profilerTime_ = now;
    }
    if (tagFps_ > 0) {
        // Sleeps for what is left of the frame: at 30, 12 ms after the last one, that is 21 ms.
        if (manualFpsControl_) {
            const std::int64_t left = oldTime_ + 1000 / tagFps_ - host::clock::MonotonicMs();
            if (left > 0) JThread::Sleep(left);
        }
        oldTime_ = host::clock::MonotonicMs();
        if (oldTime_ - fpsTime_ < 1000) {
            ++frameCount_;
        } else {
            fps_ = std::max(frameCount_, 1);
            frameCount_ = 0;
            fpsTime_ = oldTime_;
        }
        // 1 asks for a vibration and 2 marks it as given, so it isn't repeated in each frame.
        if (vibeFlag_ == 1) {
            Canvas::Vibrator(std::int64_t{50});
            vibeFlag_ = 2;
        }
    }
    Updated();
}

void FormManagerBase::PreUpdate() {
    Canvas::GetInstance().DecideKeyState();
}

void FormManagerBase::RunReservedServiceSave() noexcept {
    OnlineServices& service = OnlineServices::GetInstance();
    if (!service.reserveSaveEnable || service.reserveSave == OnlineServices::None ||
        host::clock::MonotonicMs() < serviceRetryTime_)
        return;
    // Taken before saving, so that a reservation made meanwhile isn't lost.
    const int what = std::exchange(service.reserveSave, OnlineServices::None);
    try {
        if (what == OnlineServices::SaveEverything) {
            service.SaveAll();
        } else {
            service.Save();
        }
    } catch (const std::exception& error) {
        Log::Error(u"The state of the online service wasn't saved", error);
        // The failed save is reserved again; if another was reserved meanwhile, the larger value
        // wins.
        service.reserveSave = std::max(service.reserveSave, what);
        serviceRetryTime_ = host::clock::MonotonicMs() + kServiceRetryMs;
    }
}

// The order matters: a change of forms overrides the form's own rate, and -1 falls back to
// tagFps_.
int FormManagerBase::GetTargetFps() const {
    if (IsFormChanging()) return 120;
    const Ref<FormBase> top = GetTopForm();
    return top && top->frameRate_ != -1 ? top->frameRate_ : tagFps_;
}

// --- Pause and pace --------------------------------------------------------------------------------------

void FormManagerBase::SetPause(bool b) {
    pause_ = b;
    if (b) Deactivate();
}

void FormManagerBase::FrameAdvance() {
    if (!pause_) return;
    frameAdvance_ = true;
    SetPause(false);
}

void FormManagerBase::SetSlow(bool b) {
    // Only switching it on needs DEBUG; switching it off works anywhere.
    if (b && !Config::DEBUG) return;
    slow_ = b;
    slowCount_ = 0;
}

// UpdatePanels counts it down; 0 or less holds nothing.
void FormManagerBase::SetWait(int frame) {
    wait_ = frame;
    waitForm_ = GetCurrentForm();
}

}  // namespace tarvex
