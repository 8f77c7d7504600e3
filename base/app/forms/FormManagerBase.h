#pragma once

#include "base/app/forms/AppEvent.h"
#include "base/app/forms/FormBase.h"
#include "base/app/forms/UpdateLock.h"
#include "base/port/Core.h"
#include "base/port/JThread.h"
#include "base/port/Vector.h"

#include <atomic>
#include <cstdint>
#include <exception>
#include <functional>
#include <map>
#include <optional>
#include <vector>

namespace tarvex {

class Graphics;
class SurfaceBase;

/// The stack of forms: each frame it updates the top one, initialises what was pushed, finishes what was
/// popped and draws what is visible. A package above derives its own and hooks into the steps.
class FormManagerBase : public FormModes, public UpdateLock {
  public:
    enum class CallMethodType { Init, Update, Draw, Resume, Suspend, Finish };
    /// Draws the loading display; the time since it began, in milliseconds.
    using AsyncMethod = std::function<void(Graphics&, std::int64_t)>;
    /// The files of the screenshots.
    using OnCaptureCompleted = std::function<void(const std::vector<Text>&)>;

    FormManagerBase();
    FormManagerBase(const FormManagerBase&) = delete;
    FormManagerBase& operator=(const FormManagerBase&) = delete;
    virtual ~FormManagerBase();

    /// The last one made, or null.
    static FormManagerBase* GetInstance() noexcept { return instance_; }

    // --- The stack. Any thread may push, pop, move and change forms, or remove all of them. ---------------

    /// On top, or right above (with `before` below) a live position.
    bool Push(const Ref<FormBase>& form) { return Push(nullptr, form); }
    bool Push(const Ref<FormBase>& position, const Ref<FormBase>& form, bool before = false);
    /// Marks it, or the top form, finishing. It leaves the stack when its Finish is done.
    bool Pop(const Ref<FormBase>& form = nullptr);
    /// Makes it the only one. With async it is initialised on a worker, behind a loading display.
    bool ChangeCurrentForm(const Ref<FormBase>& form, bool async = false);
    /// But for the library's dialogs.
    bool RemoveAllForms();
    void RemoveAllDialogs();
    /// Closes what the player has opened above the main form, and what came of it. What opened by itself
    /// over that form stays, and all above it.
    void LeaveScreens();
    void MoveToTop(const Ref<FormBase>& form);
    void MoveToDown(const Ref<FormBase>& form);

    /// Null for an empty stack.
    Ref<FormBase> GetTopForm() const { return formStack_.LastElement(); }
    Ref<FormBase> GetDownForm() const { return formStack_.FirstElement(); }
    /// The one whose step runs, else the top form.
    Ref<FormBase> GetCurrentForm() const { return currentForm_ ? currentForm_ : GetTopForm(); }
    const Ref<FormBase>& GetForm(int index) const { return formStack_.ElementAt(index); }
    int GetFormsNum() const noexcept { return formStack_.Size(); }
    int GetFormIndex(const Ref<FormBase>& form) const { return formStack_.IndexOf(form); }
    static bool CheckUsable(const Ref<FormBase>& form) { return form->GetProcessMode() != MODE_FINISH; }
    bool IsFormChanging() const noexcept { return asyncRunning_ || asyncChange_; }
    /// Waits until no worker initialises forms any more.
    void StopAsyncThread();
    /// Null for the built-in one.
    void SetAsyncMethod(AsyncMethod method) { asyncMethod_ = std::move(method); }

    // --- The frame ----------------------------------------------------------------------------------------

    /// The update of all forms.
    bool Execute();
    virtual void OnDraw();
    /// The visible forms and the floating components, or the loading display. Called by the surface that
    /// shows them.
    void Draw(Graphics& g);
    /// For forms with a loading screen of their own.
    void DrawLoading(Graphics& g, int screenAlpha, int screenColor, const Text& text);
    void DrawAllForms() noexcept { drawall_ = true; }
    /// The next paint is left out.
    void DrawSkip() noexcept { drawskip_ = true; }
    bool IsDrawSkip() const noexcept { return drawskip_; }
    void SurfaceChanged() noexcept { surfaceChanged_ = true; }
    /// Drawn above everything, outside the stack; null for none.
    void SetPrintForm(const Ref<FormBase>& form);
    /// Dispatches the touches that wait for the top form.
    void DoTouchEvents();

    /// Frames a second
    int GetTargetFps() const;
    void SetTargetFps(int fps) noexcept { tagFps_ = fps; }
    int GetFps() const noexcept { return fps_; }

    void SetPause(bool b);
    bool IsPause() const noexcept { return pause_; }
    /// Runs one frame of a pause.
    void FrameAdvance();
    void SetSlow(bool b);
    bool IsSlow() const noexcept { return slow_; }
    bool IsFrameSkipped() const noexcept { return frameSkipped_; }
    /// No updates catch up for the time that is passing now.
    void Deactivate() noexcept { endUpdateForm_ = {}; }

    /// Holds all forms for so many frames.
    virtual void SetWait(int frame);
    bool IsWait() const noexcept { return wait_ > 0; }
    Ref<FormBase> GetWaitForm() const { return wait_ > 0 ? Lock(waitForm_) : nullptr; }

    void StartVibrator(int ms) noexcept { vibeTime_ = ms, vibeFlag_ = 1; }
    void StopVibrator() noexcept { vibeFlag_ = 0; }

    // --- Events --------------------------------------------------------------------------------------------

    /// To the forms of the running application, if there is one.
    static void ProcessEvent(AppEventType type, std::vector<Text> args = {});
    void ProcessEvent(const AppEvent& evt);
    /// To the forms; when none takes it and `terminate` is set, the player is asked whether to quit.
    void ProcessBackKey(bool terminate = true);
    void ShowTerminationDialog();
    bool CheckShowTerminationDialog() const noexcept { return showTerminationDialog_; }
    /// The program is to end: saves the game, and asks only if that fails. False when the player stays.
    bool SaveOrAsk();
    /// Makes the next update resume the top form.
    virtual void Resume();

    /// Runs a step of a form. Every call of one goes through here.
    virtual bool DoMethod(const Ref<FormBase>& form, CallMethodType method, Graphics* g = nullptr);

    // --- Screenshots ---------------------------------------------------------------------------------------

    /// One for each entry "width:height,suffix" of the table (null: the default ones), on a worker. Asks for
    /// the permission first.
    void Capture(const Ref<SurfaceBase>& view, const std::optional<std::vector<Text>>& captureTables,
                 OnCaptureCompleted method, bool saveToTmpDirectory, bool fullscreen);
    void Capture2(const Ref<SurfaceBase>& view, const std::optional<std::vector<Text>>& captureTables,
                  OnCaptureCompleted method, bool saveToTmpDirectory, bool fullscreen);
    bool IsCapturing() const noexcept { return capturing_; }

  protected:
    // Hooks, in the order of the frame
    virtual void OnProcessEvent(const AppEvent& /*evt*/) {}
    virtual void OnWaitFinished() {}
    /// Before a form is updated: fixes the keys.
    virtual void PreUpdate();
    virtual void Updated() {}
    virtual void PreDraw() {}
    virtual void Drawn() {}
    /// True when the player wants to quit.
    virtual bool DoTerminationDialog();

    bool CheckInitOrFinish() const;
    void ExecuteInitAndFinish();

    Vector<Ref<FormBase>> formStack_;  // the last is the top
    Ref<FormBase> currentForm_;        // whose step runs
    /// The manager waits for the end of each frame itself.
    bool manualFpsControl_ = false;

  private:
    // The update. Each returns whether the cycle goes on.
    bool _execute();
    bool CheckTermination();
    bool CheckVisible();
    void BeginUpdate();
    void ResumeTopForm();
    bool AskTermination();
    void Quit();
    bool UpdateOnlyInput();
    bool UpdateService();
    bool UpdatePanels();
    /// True when it updated a form.
    bool UpdateTopForm();
    bool PrepareUpdate(const Ref<FormBase>& form);
    /// True when the form is finishing.
    bool RunUpdates(const Ref<FormBase>& form);
    int CountUpdates(const Ref<FormBase>& form);
    void EndUpdate();
    void OnUpdated();
    void ProcWait();
    void RunReservedServiceSave() noexcept;

    void _executeInitAndFinish();
    void RunPassStep(const Ref<FormBase>& form, CallMethodType method, const char16_t* name,
                     const std::function<void()>& done);
    void WarnOnce(const Ref<FormBase>& form, const char16_t* step);

    static void ShowSoftLabels(const Ref<FormBase>& form);
    void PaintFrame();
    void Paint(Graphics& g);
    void DrawForms(Graphics& g);
    void DrawForm(Graphics& g, const Ref<FormBase>& form, bool regist);
    void DrawFloats(Graphics& g);
    void DrawAsyncLoading(Graphics& g);
    void DrawLoadingMark(Graphics& g, std::int64_t time, const Text& text);
    void DrawPrintForm(Graphics& g);

    static inline FormManagerBase* instance_ = nullptr;

    // Drawing
    bool drawall_ = true, drawskip_ = false, surfaceChanged_ = false, surfaceInitialized_ = false;
    Ref<FormBase> printForm_;

    // Soft keys and requests
    bool softlabel_ = true;
    bool resume_ = false;
    std::atomic<bool> termination_ = false;  // Push reads it on any thread
    bool showTerminationDialog_ = false, notifiedExitEvent_ = false;
    bool warning_ = false;  // the one notice for developers was shown
    std::map<std::int64_t, bool> formIsGame_;

    // Pace
    bool pause_ = false, frameAdvance_ = false, frameSkipped_ = false;
    bool slow_ = false;
    int slowCount_ = 0;
    bool serviceUpdate_ = false;
    std::int64_t serviceRetryTime_ = 0;
    int wait_ = 0;
    Weak<FormBase> waitForm_;
    Weak<FormBase> endUpdateForm_;
    std::int64_t endUpdateTime_ = 0;
    int frameRateBuf_ = 0;
    int tagFps_ = 0, fps_ = 0, frameCount_ = 0;
    std::int64_t oldTime_ = 0, fpsTime_ = 0, profilerTime_ = 0;
    int vibeTime_ = 0, vibeFlag_ = 0;

    // The worker that initialises and finishes forms
    bool asyncChange_ = false;
    std::atomic<bool> asyncRunning_ = false;
    JThread asyncThread_;
    std::exception_ptr asyncException_;
    std::int64_t asyncBeginTime_ = 0;  // of its loading display
    AsyncMethod asyncMethod_;

    std::atomic<bool> capturing_ = false;
};

}  // namespace tarvex
