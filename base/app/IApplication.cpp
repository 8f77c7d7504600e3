/*
 * Turns the host's calls into the life of one application: creation, start, the phases of each
 * frame, pause, focus and end. A frame's update runs waiting jobs, update methods, the game and
 * then the registered handlers; painting comes later, and jobs get further turns in between. The
 * flag termination_ ties the phases together: Terminate sets it once, and painting and saving look
 * at it. TerminateCheck opens most phases and turns the loss of the last form into a request to
 * quit. HostApplication at the end owns the application and exchanges it between two frames.
 */
#include "base/app/IApplication.h"

#include "base/app/ActionReplay.h"
#include "base/app/ApplicationManager.h"
#include "base/app/InterfaceBase.h"
#include "base/app/OnlineServices.h"
#include "base/app/SplashScreen.h"
#include "base/app/dialogs/BoxPaint.h"
#include "base/app/dialogs/Dialog.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/app/saving/SaveRecorder.h"
#include "base/bridge/AndroidPlugin.h"
#include "base/bridge/DisplayMetrics.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/graphics/Font.h"
#include "base/graphics/Offscreen.h"
#include "base/graphics/text/LanguageDrawing.h"
#include "base/graphics/text/TextImages.h"
#include "base/graphics/text/TextLayout.h"
#include "base/input/Canvas.h"
#include "base/input/FepPanel.h"
#include "base/input/KInput.h"
#include "base/input/SteamInputManager.h"
#include "base/input/TarvexlibInput.h"
#include "base/io/RecordStore.h"
#include "base/port/Config.h"
#include "base/port/JRandom.h"
#include "base/port/Log.h"
#include "base/port/Profiler.h"
#include "base/port/time/ClockTime.h"
#include "base/resources/Image.h"
#include "base/resources/Seb.h"
#include "base/resources/SoundPlayer.h"
#include "base/resources/Tarvexlib.h"
#include "base/text/Language.h"
#include "base/text/LanguageHooks.h"
#include "host/Clock.h"
#include "host/Dialogs.h"
#include "host/Display.h"
#include "host/Files.h"
#include "host/Program.h"

#include <algorithm>
#include <utility>

namespace tarvex {
namespace {

constexpr std::int64_t kWorkersMs = 1000, kMeasureMs = 1000;
constexpr int kSettledFrames = 20;

constexpr RecordStore::Preferences kPreferences{
    [] { return AndroidPlugin::GetInstance() != nullptr; }, TarvexPlugin::PutPreference,
    TarvexPlugin::GetPreference, TarvexPlugin::RemovePreference, TarvexPlugin::GetPreferenceKeys};

int ShowMessage(int type, const Text& title, const Text& message) {
    const auto dialog = Make<Dialog>(type, title);
    dialog->SetText(message);
    return dialog->ShowSelection();
}

// The hooks are static and outlast an application that is replaced, so they look up the current
// one in every call instead of capturing it.
void FillOffscreenHooks() {
    Offscreen::IsFormChanging = [] {
        IApplication* app = IApplication::GetCurrentApp();
        const FormManagerBase* forms = app ? app->GetFormManager() : nullptr;
        return forms && forms->IsFormChanging();
    };
    Offscreen::IsScreenPainting = [] {
        const IApplication* app = IApplication::GetCurrentApp();
        return app && app->IsPainting();
    };
}

// Every result but BUTTON_YES counts as no.
bool AskYesOrNo(const Text& title, const Text& question) {
    return ShowMessage(Dialog::DIALOG_YESNO, title, question) == Dialog::BUTTON_YES;
}

}  // namespace

// instance_ is set before a derived constructor's body runs, so that body can already use
// GetCurrentApp.
IApplication::IApplication() : commonControl_(Make<CommonControl>()) {
    instance_ = this;
    JThread::AllowAll();
    FillOffscreenHooks();
}

// The instance is cleared only while it is still this one, so a newer application that has
// registered itself isn't lost.
IApplication::~IApplication() {
    host::dialogs::SetPainter(nullptr);
    Tarvexlib::Dispose();
    if (instance_ == this) instance_ = nullptr;
}

FormManagerBase* IApplication::GetFormManager() {
    return FormManagerBase::GetInstance();
}

void IApplication::Deactivate() {
    if (FormManagerBase* forms = GetFormManager()) forms->Deactivate();
}

// --- Start -------------------------------------------------------------------------------------------------

void IApplication::HostCreate() {
    // The order matters to a game: OnAwake comes before the settings' OnCreate and the plugin's
    // Init, OnCreate after both. An exception skips all later steps and goes to Error, which shows
    // it and ends the application.
    try {
        BindUiThread();
        dataPath_ = Text::FromUtf8(host::files::DataFolder());
        // The destructor leaves this callback in place. It therefore asks instance_, which is null
        // between two applications, and doesn't capture this.
        host::dialogs::SetIdle([] {
            if (instance_) instance_->ExecuteUIMethods();
        });
        FillLanguageHooks();
        if (ActionReplay::Mode() != ActionReplay::Modes::None) JRandom::fix_ = true;
        RecordStore::Confirm = AskYesOrNo;
        RecordStore::DevicePreferences = &kPreferences;
        OnAwake();
        for (InterfaceBase* settings : InterfaceBase::GetAll()) {
            settings->OnCreate();
        }
        TarvexPlugin::Init(Language::Get(), Config::PRINT);
        TarvexPlugin::CancelNotifications(true, false);
        TarvexPlugin::SetNotificationBackground(false);
        OnlineServices::GetInstance().Setup();
        if (!Config::FULLSCREEN) TarvexPlugin::Fullscreen(false);
        KeepDefaultOrientation();
        if (Config::ENGINE_EDITOR) Canvas::GetInstance().LoadEditorPad();
        ActionReplay::Init();
        OnCreate();
        Tarvexlib::Load();
        // Set only after Tarvexlib has loaded; the destructor takes the two back in the opposite
        // order.
        host::dialogs::SetPainter(DrawMessageBox);
        TextLayout::DrawButton = [](Graphics& g, float x, float y, int frame, int layer) {
            Tarvexlib::DrawButtons(g, x, y, frame, layer, true);
        };
        Language::SetTranslateEnable(Config::TRANSLATE && Config::LANG_EN_ENABLE);
        // As long as splash_ is set, RunJobSection leaves out OnUpdate and Paint leaves out
        // OnDraw. Paint drops it when it is disposed or fails.
        if (Config::APPLI_TYPE == Config::APPLITYPE_STEAM) splash_ = std::make_unique<SplashScreen>();
    } catch (const std::exception& e) {
        Error(e);
    }
}

// Runs before OnAwake and before Language::Init in HostStart, so both find the hooks filled.
void IApplication::FillLanguageHooks() {
    Language::RegisterFonts();
    Language::Hooks& hooks = Language::GetHooks();
    hooks.drawNewText = Tarvexlib::DrawNewText;
    hooks.packageName = [] { return TarvexPlugin::GetPackageName(); };
    hooks.confirm = AskYesOrNo;
    hooks.showError = [](const Text& title, const Text& message) {
        ShowMessage(Dialog::DIALOG_ERROR, title, message);
    };
    hooks.showInfo = [](const Text& title, const Text& message) {
        ShowMessage(Dialog::DIALOG_INFO, title, message);
    };
}

void IApplication::HostStart() {
    try {
        Language::Init();
        if (!Config::FULLSCREEN) TarvexPlugin::Fullscreen(false);
        for (InterfaceBase* settings : InterfaceBase::GetAll()) {
            settings->OnStart();
        }
        OnStart();
        // Makes OnRestart follow OnStart without waiting for the host. If the host reports the
        // focus as well, HostFocus finds both flags set and returns early.
        HostFocus(true);
        if (Config::USE_ADVERTISING_ID) {
            TarvexPlugin::StartAdvertisingId();
            // The identifier isn't there yet; MeasureDevice asks for it in later frames.
            advertisingIdComes_ = true;
        }
    } catch (const std::exception& e) {
        Error(e);
    }
}

// --- The frame ---------------------------------------------------------------------------------------------

void IApplication::HostUpdate() {
    Profiler::FrameUpdate();
    const auto sample = Profiler::BeginSample(u"Update");
    if (!termination_ && !isPause_) ActionReplay::Update();
    KInput::Update();
    // The frame's starting time. MeasureDevice compares its interval with it, and LoadFast
    // computes from it what is left of the frame.
    measureCPUTime_ = host::clock::MonotonicMs();
    WatchScreenHeight();
    // TerminateCheck sets 3 here for a late quit. The next updates count 2, 1, 0, so the third one
    // requests the quit, and none of them runs the game.
    if (delayQuitFrames_ > 0) {
        if (--delayQuitFrames_ == 0) host::program::RequestQuit();
        return;
    }
    if (TerminateCheck()) return;
    if (Config::DEBUG && KInput::GetKeyDown('q')) Language::SetTranslateEnable(!Language::TranslateEnable());
    if (Config::ENGINE_EDITOR && isPause_) return;
    UpdateResolution();
    Font::SetScreenScale(GetScaleRatio());
    // Counted only after the checks above, so a paused editor or a delayed quit leaves the number
    // unchanged.
    ++totalFrames_;
    const std::int64_t start = host::clock::MonotonicMs();
    Image::ResetAsyncImageTime();
    MeasureDevice();
    {
        // Holds for the job section only and falls back at the end of this block.
        const Temporarily update(update_, true);
        RunJobSection();
    }
    if (Config::USE_STEAM) SteamInputManager::Update();
    updateTime_ = host::clock::MonotonicMs() - start;
}

/// A phone's status bar that goes while the game starts moves the picture away from under the fingers.
void IApplication::WatchScreenHeight() {
    if (!AndroidPlugin::GetInstance() || totalFrames_ >= kSettledFrames) return;
    // The first reading finds 0 and is only stored. Heights of 2200, 2200 and 2280 after it set
    // TouchOffset at the third, and nothing here clears it again. Once 20 frames are counted, a
    // change no longer matters.
    const int before = std::exchange(lastScreenHeight_, host::display::Height());
    if (before != 0 && before != lastScreenHeight_) TouchOffset = true;
}

void IApplication::MeasureDevice() {
    if (!splash_ && advertisingIdComes_) {
        const int state = TarvexPlugin::CheckAdvertisingId();
        // States 0 and 1 mean asking again in the next frame. Any other state ends the asking, and
        // the identifier is fetched that one time.
        advertisingIdComes_ = state != 0 && state != 1;
        if (!advertisingIdComes_) advertisingId_ = TarvexPlugin::GetAdvertisingId();
    }
    // The time is stored only with an update, so one that the panel holds up is made in the first
    // frame after the panel has gone, not a second later.
    if (measureCPUTime_ - lastUpdateDisplayMetrics_ > kMeasureMs && !FepPanel::CoversScreen()) {
        DisplayMetrics::Update();
        lastUpdateDisplayMetrics_ = measureCPUTime_;
    }
}

// An exception skips the rest of the section for this frame, the registered handlers included.
// Those handlers run even behind the splash screen, unlike jobs and OnUpdate.
void IApplication::RunJobSection() {
    try {
        if (!splash_) {
            SoundPlayer::GetInstance().UpdateJingle();
            ExecuteUIMethods();
            ExecuteUpdateMethods();
            OnUpdate();
        }
        RaiseUpdated();
        Language::RemoveExpiredTranslateCache(totalFrames_);
        TextImages::RemoveExpired();
    } catch (const std::exception& e) {
        Error(e);
    }
}

// Numbers only rise and new entries go to the back, which keeps updated_ sorted for the binary
// search in RaiseUpdated. A handler that replaces an older one gets a new number and so moves to
// the end.
void IApplication::AddUpdated(const void* receiver, std::function<void()> handler) {
    RemoveUpdated(receiver);
    const std::lock_guard lock(updatedLock_);
    updated_.push_back({receiver, std::move(handler), ++lastUpdated_});
}

void IApplication::RemoveUpdated(const void* receiver) {
    const std::lock_guard lock(updatedLock_);
    std::erase_if(updated_, [&](const UpdatedHandler& handler) { return handler.receiver == receiver; });
}

/// A handler may remove itself and others. What it adds is called from the next frame on.
void IApplication::RaiseUpdated() {
    std::unique_lock lock(updatedLock_);
    // The highest number at the start bounds the round. With 1, 2 and 3 registered, let handler 1
    // remove 2 and add 4: the search above 1 finds 3, then 4 lies beyond the bound and ends the
    // round. An index or iterator wouldn't survive such changes.
    const std::int64_t last = lastUpdated_;
    for (std::int64_t called = 0;;) {
        const auto next = std::ranges::upper_bound(updated_, called, {}, &UpdatedHandler::number);
        if (next == updated_.end() || next->number > last) return;
        called = next->number;
        // A copy, because the entry may be erased while its function runs. One removed by another
        // thread at this moment is still called once.
        const std::function<void()> handler = next->handler;
        // Handlers call AddUpdated and RemoveUpdated, which take this same lock; it isn't
        // recursive.
        lock.unlock();
        handler();
        lock.lock();
    }
}

void IApplication::HostLateUpdate() {
    if (TerminateCheck()) return;
    UpdateResolution();
    if (!splash_) ExecuteUIMethods();
    // Asked again, as the jobs just run may have closed the last form.
    if (TerminateCheck()) return;
    if (Config::ENGINE_EDITOR && KInput::GetKeyDown(host::input::key::KeypadPlus))
        port::Checked(GetFormManager()).FrameAdvance();
}

void IApplication::HostRenderTargets() {
    renderBeginTime_ = host::clock::MonotonicMs();
    // Asks the flag and not TerminateCheck, so this phase never requests the quit itself.
    if (termination_) return;
    try {
        Offscreen::RenderTargets();
    } catch (const std::exception&) {
        // Only counted here. The host gets the exception, while Paint deals with its own and calls
        // Error.
        ++FailedPaints;
        throw;
    }
}

void IApplication::HostGui(bool repaint) {
    if (TerminateCheck()) return;
    UpdateResolution();
    // HostKeepsPicture gives the host the same answer, so both agree on a frame without a new
    // picture.
    if (IsResolutionChanging()) return SkipPaint();
    const Temporarily rendering(rendering_, true);
    if (!repaint) {
        if (!splash_) ExecuteUIMethods();
        // A dialog over the game takes them itself, when it is drawn.
        if (IsEndGUI()) Canvas::GetInstance().OnInputUpdate();
        return;
    }
    if (!Canvas::IsFingerTouch()) Canvas::GetInstance().ReleaseTouchCancel();
    // During a delayed quit TerminateCheck returns false although the application has ended, so
    // the flag needs its own check.
    if (termination_) return;
    Paint();
    if (Config::GUI_INPUTPANEL) DrawGUI();
    // Covers the time since HostRenderTargets began, without the jobs and the loading below.
    renderTime_ = host::clock::MonotonicMs() - renderBeginTime_;
    LogDrawing();
    if (!splash_) ExecuteUIMethods();  // a message shows the game behind it, which must be there
    if (Config::FAST_LOADER) LoadFast();
}

void IApplication::Paint() {
    try {
        const auto sample = Profiler::BeginSample(u"OnDraw");
        Seb::ThisFrameRenderAnimation();
        Seb::ResetThisFrameRender();
        if (!splash_) {
            OnDraw();
            return;
        }
        splash_->Draw();
        if (splash_->IsDisposed()) splash_ = nullptr;
    } catch (const std::exception& e) {
        // A splash screen that fails is given up without a message, and the next paint draws the
        // game.
        if (splash_) {
            splash_ = nullptr;
            return;
        }
        if (termination_) return;
        Error(e);
        // Error returns early when a dialog is already open and then leaves the forms alone. They
        // are removed here in either case, or the same form could fail in every paint.
        if (FormManagerBase* forms = GetFormManager()) forms->RemoveAllForms();
    }
}

void IApplication::LogDrawing() {
    if (Log::IsLoggingDrawCall) {
        int sum = 0;
        port::TextBuilder lines;
        for (const auto& [name, count] : Log::EndLogDrawCall()) {
            sum += count;
            // Pads to two places: 7 gives "[ 7] name" and 12 gives "[12] name".
            lines.Add(count < 10 ? Text(u"\n[ ") : Text(u"\n[")).Add(count).Add(u"] ").Add(name);
        }
        Log::Info(Concat(u"========== DrawCallLog ==========\ncalls [", sum, u"]", lines.Build()));
    }
    if (Log::IsLoggingMesh) {
        std::vector<Log::MeshLog> meshes = Log::EndLogMesh();
        // From the highest Z to the lowest; the stable sort keeps the logged order among equals.
        std::ranges::stable_sort(meshes, std::greater<>(), &Log::MeshLog::Z);
        port::TextBuilder lines;
        const Log::MeshLog* before = nullptr;
        for (const Log::MeshLog& mesh : meshes) {
            // A new line starts when Z or the image changes. Two meshes of image a at Z 5 share
            // one: "[5] a (1,2)(3,4)".
            if (!before || before->Z != mesh.Z || before->Image != mesh.Image)
                lines.Add(u"\n[").Add(mesh.Z).Add(u"] ").Add(mesh.Image).Add(u" ");
            lines.Add(u"(").Add(mesh.X).Add(u",").Add(mesh.Y).Add(u")");
            before = &mesh;
        }
        Log::Info(Concat(u"========== Mesh ==========", lines.Build()));
    }
}

/// Spends what is left of the frame on what workers have handed over, until none comes for half a frame.
void IApplication::LoadFast() {
    const FormManagerBase* forms = GetFormManager();
    // At 60 frames a second this is 16 ms, with 8 ms as the limit for idling. The clamp keeps a
    // rate of 0 from dividing by zero and a rate above 1000 from giving a frame of 0 ms. At 1 ms
    // the idle limit is 0 and the loop doesn't run.
    const std::int64_t frame = 1000 / std::clamp(forms ? forms->GetTargetFps() : 60, 1, 1000);
    std::int64_t idleStart = host::clock::MonotonicMs();
    while (host::clock::MonotonicMs() - measureCPUTime_ < frame &&
           host::clock::MonotonicMs() - idleStart < frame / 2) {
        if (ExecuteUIMethods() > 0) {
            // Each job that arrives starts the idle time afresh; only the frame's end then stops
            // the loop.
            idleStart = host::clock::MonotonicMs();
        } else {
            JThread::Sleep(1);
        }
    }
}

bool IApplication::IsRendering() const noexcept {
    return rendering_ || Offscreen::IsRendering();
}

// --- Background and end ------------------------------------------------------------------------------------

void IApplication::HostPause(bool paused) {
    isPause_ = paused;
    OnlineServices& service = OnlineServices::GetInstance();
    if (paused) service.OnPause();
    TarvexPlugin::SetNotificationBackground(paused);
    FormManagerBase::ProcessEvent(paused ? AppEventType::Hidden : AppEventType::Resume);
    if (FormManagerBase* forms = GetFormManager()) {
        // Goes from the top down and checks the index again, since a form's method may close
        // others. If the call for form 4 of five leaves two forms, 3 and 2 are skipped and 1 is
        // next.
        for (int i = forms->GetFormsNum(); --i >= 0;) {
            if (i >= forms->GetFormsNum()) continue;
            // The reference keeps the form alive through the call and for the log, even if it is
            // removed meanwhile.
            const Ref<FormBase> form = forms->GetForm(i);
            try {
                forms->DoMethod(form, paused ? FormManagerBase::CallMethodType::Suspend
                                             : FormManagerBase::CallMethodType::Resume);
            } catch (const std::exception& e) {
                // Logged and not passed to Error, so the remaining forms are still told.
                Log::Info(form->ToString(), e);
            }
        }
    }
    if (paused) {
        Deactivate();
        OnSuspend();
        return;
    }
    service.OnResume();
    OnResume();
    StartAsyncConnectThread();
    ClockTime::UpdateServerTime();
}

void IApplication::HostFocus(bool focused) {
    if (Config::ENGINE_EDITOR) {
        // A developer's game goes on behind other windows, but for a page that it has opened itself.
        if (Canvas::LastOpenBrowserFrame() >= 0) HostPause(!focused);
        if (!focused) return;
    }
    // A repeated report does nothing, so OnRestart and OnStop alternate.
    if (focused == isFocus_ && focused == visible_) return;
    isFocus_ = focused;
    // Focus() becomes true only after OnRestart has returned, and is already false when OnStop
    // begins.
    if (focused) {
        OnRestart();
        visible_ = true;
        return;
    }
    visible_ = false;
    Deactivate();
    OnStop();
    SoundPlayer::GetInstance().Suspend();
}

bool IApplication::HostIsArriving() const {
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    // The splash screen counts as arriving; without it and without a form manager nothing does.
    if (splash_ || !forms) return splash_ != nullptr;
    const Ref<FormBase> top = forms->GetTopForm();
    return forms->IsFormChanging() || (top && (!top->IsAlive() || top->IsArriving()));
}

bool IApplication::HostClose() {
    FormManagerBase* forms = GetFormManager();
    // SaveOrAsk isn't called once the application has ended. When closing is agreed, Terminate
    // sets the flag, by which HostQuit knows that it needn't save again.
    if (forms && !termination_ && !forms->SaveOrAsk()) return false;
    Terminate();
    return true;
}

void IApplication::HostQuit() {
    SaveRecorderBase* saver = SaveRecorderBase::GetInstance();
    // Else the player has answered a question about it, or an error has ended the game.
    if (saver && !termination_) saver->SaveForEnd();
    // A failure here is reported, and the steps after it still run: the plugin, the workers and
    // the replay are finished in any case.
    try {
        OnlineServices::GetInstance().OnPause();
        TarvexPlugin::SetNotificationBackground(true);
        FormManagerBase::ProcessEvent(AppEventType::Exit);
        OnDestroy();
    } catch (const std::exception& e) {
        SaveRecorder::TellFailure(e);  // saving is what a game does on leaving
    }
    // The flag is read anew, because OnDestroy may have ended the application.
    if (saver && !termination_) saver->Finish();
    TarvexPlugin::Finish();
    Terminate();
    StopLoading();
    ActionReplay::Finish();
}

// Does less than Terminate: it sends no Exit event, doesn't finish the online services and leaves
// termination_ unset.
void IApplication::HostReplace() {
    StopWorkers();
    StopLoading();
}

void IApplication::Error(const std::exception& e) {
    Log::Error(e);
    // Noted before the early return below, so an error behind an open dialog still counts for the
    // exit status.
    host::program::NoteFailure();
    FormManagerBase* forms = GetFormManager();
    // One at a time: what broke a form may break it again in every frame.
    if (Config::GUI_DIALOG && Dialog::Current()) return;
    if (forms) forms->RemoveAllForms();
    const auto dialog = Make<Dialog>(Dialog::DIALOG_ERROR, u"ｴﾗｰ");
    const auto* told = dynamic_cast<const TarvexException*>(&e);
    dialog->SetText(told ? told->DisplayMessage() : port::Describe(e));
    // Show returns at once and the callback ends the application later, while frames go on.
    // Without dialogs of the game's own or without a form manager, ShowSelection waits for the
    // answer and Terminate follows directly.
    if (Config::GUI_DIALOG && forms) {
        dialog->Show([this](int) { Terminate(); });
        return;
    }
    dialog->ShowSelection();
    Terminate();
}

bool IApplication::TerminateCheck() {
    const FormManagerBase* forms = GetFormManager();
    // Returning false during the countdown lets the frames go on that the delayed quit needs.
    if ((forms && forms->GetFormsNum() > 0) || delayQuitFrames_ > 0) return false;
    Terminate();
    // A page that was asked for in this very frame still has to open.
    if (Canvas::LastOpenBrowserFrame() == totalFrames_) {
        delayQuitFrames_ = 3;
    } else {
        host::program::RequestQuit();
    }
    return true;
}

void IApplication::Terminate() {
    // The exchange lets just the first caller through, whichever thread it is on. The flag is set
    // before the forms go, so a call that comes back here while they are removed ends at once.
    if (termination_.exchange(true)) return;
    // Workers stop while the forms still exist.
    StopWorkers();
    if (FormManagerBase* forms = GetFormManager()) forms->RemoveAllForms();
    FormManagerBase::ProcessEvent(AppEventType::Exit);
    OnlineServices::GetInstance().Finish();
    ClockTime::Destroy();
}

/// Once a save that is being written is complete.
void IApplication::StopWorkers() {
    if (const SaveRecorderBase* saver = SaveRecorderBase::GetInstance())
        Wait([saver] { return !saver->IsWriting(); }, 1);
    // Comes after the wait, so that stopping the workers can't cut off a save halfway.
    JThread::StopAll(kWorkersMs);
}

/// The forms go with the application. Not within a job: a worker may be waiting for that.
void IApplication::StopLoading() {
    if (FormManagerBase* forms = GetFormManager()) forms->StopAsyncThread();
}

// --- The program -------------------------------------------------------------------------------------------

namespace {

using Maker = std::function<std::unique_ptr<IApplication>()>;

// Passes the host's calls on to the application it owns. The host keeps this one object
// throughout, while app_ may change.
class HostApplication final : public host::program::Application {
  public:
    explicit HostApplication(Maker make) : first_(std::move(make)), app_(first_()) {}

    // One place for a request: a second one before the next update overwrites the first.
    static inline std::function<void(HostApplication&)> replace;

    void Replace(const Maker& make, const std::function<void()>& prepare) {
        app_->HostReplace();
        // The old application is destroyed before the new one is made, so two never exist
        // together. While prepare runs, GetCurrentApp returns null. prepare is called unchecked
        // and must not be empty, whereas an empty make brings back the first application.
        app_ = nullptr;
        Offscreen::DisposeAll();
        ApplicationManager::ReleaseAllResource();
        prepare();
        app_ = make ? make() : first_();
        // The new application gets both calls here, because the host's own went to the one before
        // it.
        app_->HostCreate();
        app_->HostStart();
    }

    void OnCreate() override { app_->HostCreate(); }
    void OnStart() override { app_->HostStart(); }
    void OnUpdate() override {
        // The request is taken out before it runs, so one made during the replacement stays for
        // the next update. At this point no method of the old application called from here is
        // still running.
        if (const auto next = std::exchange(replace, nullptr)) next(*this);
        app_->HostUpdate();
    }
    void OnLateUpdate() override { app_->HostLateUpdate(); }
    void OnRenderTargets() override { app_->HostRenderTargets(); }
    void OnGui(Gui event) override { app_->HostGui(event == Gui::Repaint); }
    bool KeepsPicture() override { return app_->HostKeepsPicture(); }
    void OnPause(bool paused) override { app_->HostPause(paused); }
    void OnFocus(bool focused) override { app_->HostFocus(focused); }
    bool IsArriving() override { return app_->HostIsArriving(); }
    bool OnClose() override { return app_->HostClose(); }
    void OnQuit() override { app_->HostQuit(); }

  private:
    // Must stay declared before app_: members are initialised in this order, and the constructor
    // calls first_ to fill app_.
    Maker first_;
    std::unique_ptr<IApplication> app_;
};

}  // namespace

std::unique_ptr<host::program::Application> HostedApplication(
    std::function<std::unique_ptr<IApplication>()> make) {
    // Seeds before HostApplication is built, since its constructor makes the application at once
    // and that may already draw random numbers.
    if (const auto seed = host::program::GetOptions().seed) JRandom::SeedRun(*seed);
    return std::make_unique<HostApplication>(std::move(make));
}

int RunApplication(int argc, char** argv, const std::function<std::unique_ptr<IApplication>()>& make) {
    return host::program::Run(argc, argv, [&] { return HostedApplication(make); });
}

// Only stores the request, so the caller, often code of the old application, can return before
// that is destroyed.
void ReplaceApplication(std::function<std::unique_ptr<IApplication>()> make, std::function<void()> prepare) {
    HostApplication::replace = [make = std::move(make), prepare = std::move(prepare)](HostApplication& host) {
        host.Replace(make, prepare);
    };
}

}  // namespace tarvex
