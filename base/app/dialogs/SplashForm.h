#pragma once

#include "base/app/dialogs/DialogForm.h"
#include "base/app/dialogs/LibraryFormBase.h"

#include <atomic>
#include <functional>
#include <memory>

namespace tarvex {

/// Covers the screen while the game prepares itself, runs through checks if it is told to, and hands over to
/// the next form.
/// Nothing in this game uses it.
class SplashForm : public LibraryFormBase {
  public:
    enum State {
        STATE_SPLASHWAIT,
        STATE_FADEIN,
        STATE_CHECKBROKEN,
        STATE_TROPHYINIT,
        STATE_CHECKSPACE,
        STATE_CHECKSPACE_C,
        STATE_RESTART,
        STATE_RESTORE,
        STATE_AUTOSAVE,
        STATE_READY,
        STATE_EXITGAME,
        STATE_ARCADESPLASH,
        STATE_CLOUDLOAD,
        STATE_CLOUDWAIT,
        STATE_RESUMECHECK,
    };

    /// Of the rating screens of a console.
    enum class TARVEX_PS4_RATING { NORMAL, vsMONSTER, vsHUMAN, vsWARS };

    /// The form that follows; without one it only goes.
    explicit SplashForm(Ref<FormBase> nextForm = nullptr);

    void SetState(int state);
    void ChangeState(int state) { SetState(state); }
    /// STATE_RESUMECHECK, with a worker that asks whether the save in the cloud was changed on another
    /// device. Null asks the platform.
    void StartResumeCheck(std::function<bool()> isChanged = nullptr);
    static void SetTarvexRating(TARVEX_PS4_RATING /*pattern*/) {}
    static void SetReserveSaveSize(int /*reserveSize*/) {}
    /// -1 leaves the trophies out, in debug builds.
    void SetTrophyData(int trophyMax);

    Text ClassName() const override { return u"SplashForm"; }
    Text ToString() const override { return Concat(u"SplashForm:", state_); }
    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;
    bool Finish() override;

  private:
    static constexpr int FADE_MAX = 8;

    static constexpr int kNoAnswer = 0;
    /// Asks, and later gives the answer once. With captions, which are joined by commas, in a column.
    int Ask(int type, const Text& message, const Text& captions = nullptr);
    void InitialiseTrophies();
    void UpdateResumeCheck();

    int frame_ = 0, state_ = -1;
    Ref<FormBase> nextForm_;
    Ref<DialogForm> dialogForm_;
    bool trophySkip_ = false;
    /// Shared with the worker, which may outlive the form.
    struct ResumeCheck {
        std::atomic<bool> running = false, changed = false;
    };
    std::shared_ptr<ResumeCheck> check_ = std::make_shared<ResumeCheck>();
};

}  // namespace tarvex
