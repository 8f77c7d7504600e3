#pragma once

#include "base/app/dialogs/DialogForm.h"
#include "base/app/dialogs/LibraryFormBase.h"

namespace tarvex {

/// Covers the screen while the game prepares itself, runs through checks if it is told to, and hands over to
/// the next form.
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

    /// The form that follows; without one it only goes.
    explicit SplashForm(Ref<FormBase> nextForm = nullptr);

    void SetState(int state);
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
};

}  // namespace tarvex
