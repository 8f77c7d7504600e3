#pragma once

#include "base/app/CommonControl.h"
#include "base/app/LaunchFacts.h"
#include "base/app/ScreenScale.h"
#include "base/app/UiJobs.h"
#include "base/app/dialogs/GuiDialogs.h"
#include "base/port/Core.h"

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

namespace host::program {
class Application;
}

namespace tarvex {

class FormManagerBase;
class SplashScreen;

/// The running application. The host calls the Host functions; a game derives from this class and fills the
/// On functions.
class IApplication : public UiJobs, public ScreenScale, public LaunchFacts, public GuiDialogs {
  public:
    /// Makes this the running application.
    IApplication();
    ~IApplication() override;

    /// Null when none runs.
    static IApplication* GetCurrentApp() noexcept { return instance_; }

    virtual FormManagerBase* GetFormManager();

    /// Frames since the start.
    int GetTotalFrames() const noexcept { return totalFrames_; }
    static int TotalFrames() noexcept { return instance_ ? instance_->GetTotalFrames() : 0; }
    bool IsTermination() const noexcept { return termination_; }
    bool Visibe() const noexcept { return visible_; }
    bool HasWindowFocus() const noexcept { return isFocus_; }
    bool Focus() const noexcept { return visible_ && isFocus_; }
    /// The screen or an off-screen picture is being painted.
    bool IsRendering() const noexcept;
    /// The screen only.
    bool IsPainting() const noexcept { return rendering_; }
    /// Milliseconds that the last frame took.
    std::int64_t GetRenderTime() const noexcept { return renderTime_; }
    std::int64_t GetUpdateTime() const noexcept { return updateTime_; }

    /// Called after each frame's update. The receiver tells the handlers apart; a second one of the same
    /// receiver replaces its first. Any thread.
    void AddUpdated(const void* receiver, std::function<void()> handler);
    void RemoveUpdated(const void* receiver);

    CommonControl& GetCommonControl() noexcept { return *commonControl_; }
    void SetCommonControl(Ref<CommonControl> c) { commonControl_ = std::move(c); }

    /// Shows the error and ends the application, with a status that tells of the failure.
    void Error(const std::exception& e);
    /// Ends workers and forms. The host then quits.
    void Terminate();
    /// True when no form is left and the application ends.
    bool TerminateCheck();
    /// The time that passes now isn't made up for: a dialog held the UI thread.
    void Deactivate();

    /// Paints, of the screen or of a target, that an error has ended. The game goes on after these.
    static inline int FailedPaints = 0;

    /// Fingers mean a point above the one they touch.
    bool TouchOffset = false;

    // --- The host's calls, on the UI thread ----------------------------------------------------------------

    void HostCreate();
    void HostStart();
    void HostUpdate();
    void HostLateUpdate();
    void HostRenderTargets();
    /// With fingers on the screen, first an input event and then the repaint.
    void HostGui(bool repaint);
    bool HostKeepsPicture() const noexcept { return IsResolutionChanging(); }
    void HostPause(bool paused);
    void HostFocus(bool focused);
    /// The window is being closed. False when the player would rather stay than lose the game.
    bool HostClose();
    bool HostIsArriving() const;
    void HostQuit();
    /// Another application takes its place.
    void HostReplace();

  protected:
    virtual void OnAwake() {}
    virtual void OnCreate() {}
    virtual void OnStart() {}
    /// The application gains and loses the focus.
    virtual void OnRestart() {}
    virtual void OnStop() {}
    /// It comes back from the background and goes there.
    virtual void OnResume() {}
    virtual void OnSuspend() {}
    /// Every frame: runs the forms, and draws them.
    virtual void OnUpdate() = 0;
    virtual void OnDraw() = 0;
    virtual void OnRender() {}  // nothing calls it
    virtual void OnDestroy() {}

  private:
    void StopWorkers();
    void StopLoading();
    void WatchScreenHeight();
    void RunJobSection();
    void RaiseUpdated();
    void MeasureDevice();
    void Paint();
    void LogDrawing();
    void LoadFast();
    void FillLanguageHooks();

    static inline IApplication* instance_ = nullptr;

    Ref<CommonControl> commonControl_;
    std::unique_ptr<SplashScreen> splash_;
    std::atomic<bool> termination_ = false;  // workers read these two
    std::atomic<int> totalFrames_ = 0;
    bool visible_ = false, isFocus_ = false, isPause_ = false, rendering_ = false;
    std::int64_t measureCPUTime_ = 0, renderBeginTime_ = 0, renderTime_ = 0, updateTime_ = 0;
    std::int64_t lastUpdateDisplayMetrics_ = 0;
    bool advertisingIdComes_ = false;
    int delayQuitFrames_ = 0;
    int lastScreenHeight_ = 0;

    struct UpdatedHandler {
        const void* receiver;
        std::function<void()> handler;
        std::int64_t number;
    };
    std::mutex updatedLock_;
    std::vector<UpdatedHandler> updated_;  // by number
    std::int64_t lastUpdated_ = 0;
};

/// The program: hands the application to the host's loop. Returns the exit status.
int RunApplication(int argc, char** argv, const std::function<std::unique_ptr<IApplication>()>& make);
/// What the host runs in its place.
std::unique_ptr<host::program::Application> HostedApplication(
    std::function<std::unique_ptr<IApplication>()> make);

/// From the next frame on another application runs, or with null the first one again. `prepare` is called
/// between the end of the old one and the making of the new one.
void ReplaceApplication(std::function<std::unique_ptr<IApplication>()> make, std::function<void()> prepare);

}  // namespace tarvex
