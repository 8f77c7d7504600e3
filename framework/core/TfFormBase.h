#pragma once

#include "base/app/forms/FormBase.h"
#include "base/input/Canvas.h"
#include "base/port/BitUtil.h"
#include "base/port/Core.h"
#include "base/resources/Id.h"
#include "base/types/Dir.h"
#include "base/types/Point.h"
#include "framework/core/FormEngine.h"
#include "framework/core/GameScreen.h"
#include "framework/core/TfSoftLabel.h"
#include "framework/core/ThreadController.h"

#include <any>
#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <vector>

namespace tarvex {
class IApplication;
struct TouchEvent;
}  // namespace tarvex

namespace tarvex::framework {

struct DelayScript;

enum class FormStyles { Boot, Title, Game, Action, Dialog, FullDialog, Popup };

/// The kind of screen that a form shows, or the state of its logic, with the soft keys that belong to it. A
/// form's class declares its own as constants, the types and the states each numbered from 0:
/// `static constexpr FormState STATE_MAIN{0, u"STATE_MAIN", u"game.TitleForm", TfSoftLabel::SITE};`
struct FormState : Id {
    int SoftL = TfSoftLabel::NONE, SoftR = TfSoftLabel::NONE;
    bool Show = true;             // the pad shows its soft keys
    std::span<const int> Option;  // for the game's own use; a constant of the form's class

    constexpr FormState() noexcept = default;
    constexpr FormState(int value, Text name, Text type, int softL = TfSoftLabel::NONE,
                        int softR = TfSoftLabel::NONE, bool show = true,
                        std::span<const int> option = {}) noexcept
        : Id(value, std::move(name), std::move(type)),
          SoftL(softL),
          SoftR(softR),
          Show(show),
          Option(option) {}
};

/// The base of every form of the framework and the game. Its style decides how it covers the screen and which
/// engine accompanies its steps. The form manager calls the Do functions.
class TfFormBase : public FormBase {
  public:
    using FormStyles = framework::FormStyles;
    /// Told the form that closed.
    using OnDialogResultDelegate = std::function<void(TfFormBase&)>;

    explicit TfFormBase(FormStyles style, int id = -1);
    ~TfFormBase() override;

    Text ClassName() const override { return u"TfFormBase"; }
    /// With its type and state, for the crash report.
    Text ToString() const override;

    // --- For forms and their openers -----------------------------------------------------------------------

    int result_ = 0;            // for the opener: -1 from its start until it is set
    Ref<TfFormBase> dialog_;    // the form that this one opened and waits for
    Text name_;                 // by which its opener tells it from other dialogs
    std::any arguments_;        // what it was opened with
    int loopCounter_ = 0;       // the game's forms count their frames
    int frame_ = 0, draw_ = 0;  // updates so far, with this one, and draws
    FormState type_, state_;    // empty: none

    /// Runs OnChangeState, unless it is the state already.
    void ChangeState(const FormState& state);
    /// That of the state, else of the type; null when there is neither.
    const FormState* CurrentSetting() const noexcept;

    using FormBase::Pop;
    using FormBase::Push;
    /// Waits for that form: the handler runs in the next update after it closed. From a form that is
    /// finishing, the next one below takes the handler over. Without a form nothing happens.
    bool Push(const Ref<TfFormBase>& form, OnDialogResultDelegate method);
    bool Pop(int result);

    // --- Style and engine ----------------------------------------------------------------------------------

    /// With a new engine of that style.
    void SetFormStyle(FormStyles style);
    FormStyles FormStyle;
    bool IsBootForm = false;
    /// As the one who made it knows it: `form->SetEngine(Make<TfTalkFormEngine>())->SetText(…)`
    template <class T>
    Ref<T> SetEngine(Ref<T> engine) {
        BindEngine(engine);
        return engine;
    }
    const Ref<FormEngine>& Engine() const noexcept { return engine_; }
    template <class T>
    Ref<T> GetEngine() const noexcept {
        return As<T>(engine_);
    }

    Ref<ThreadController> Thread;  // null for a form without jobs
    ThreadController::States ThreadState() const {
        return Thread ? Thread->State() : ThreadController::States::None;
    }

    Point Position = Point::Null;  // of a dialog; empty: centred
    Point Offset{0, 0};            // from there

    // --- Queries -------------------------------------------------------------------------------------------

    bool IsTop() const;
    /// On top, with the application in front and nothing that holds the forms.
    bool IsActive() const;
    bool CheckMainWindow() const override { return FormStyle <= FormStyles::Action; }
    bool IsFilledScreen() const override { return CheckMainWindow() || FormStyle == FormStyles::FullDialog; }
    bool IsShowLowerForm() const override { return FormStyle == FormStyles::Popup; }
    /// May be shown in any orientation.
    virtual bool CanRotatateScreen() const;
    /// The side of the screen with the camera.
    static Alignment GetSensorHousing();
    /// What the player steers with, beside the fingers.
    static GameScreen::KeyModes GetKeyMode() { return GameScreen::GetInstance().GetKeyMode(); }
    static bool IsKeyMode() { return GetKeyMode() != GameScreen::KeyModes::None; }
    // The present language
    static bool Jp();
    static bool En();
    /// Whether any of the bits is set.
    static constexpr bool Check(const auto& flag, const auto& bit) { return BitUtil::Check(flag, bit); }

    static Canvas& canvas_() { return Canvas::GetInstance(); }
    static IApplication& app_();

    // --- Steps ---------------------------------------------------------------------------------------------

    bool DoInit();
    bool DoUpdate();
    void DoDraw(Graphics& g);
    bool DoResume() { return Resume(); }
    bool DoFinish();

    int DoGetTouchValue(int type, int index);
    void DoSetTouchValue(int type, int value);
    /// False: the touch ends here.
    bool DoTouchEvent(TouchEvent& e);
    /// For the arrows beside a window of several pages.
    void OnTouchPagePress(const TouchEvent& e);

    void UpdateSoftLabel();
    void SetSoftLabel(int left, int right, int soft3 = TfSoftLabel::EMPTY, int soft4 = TfSoftLabel::EMPTY);

    /// How the player turns the pages of the form's window. The window makes it.
    struct WindowPage {
        struct Arrow {
            std::int64_t begin_ = 0;  // when it was pressed; 0: it isn't
            bool down_ = false;       // pressed since the last update
        };
        int add_ = 0;             // the step of this update: -1, 0 or 1
        bool keyEnable_ = false;  // the arrows press the left and the right key too
        Arrow left_, right_;

        WindowPage() noexcept {}  // not defaulted: clang wouldn't see it in time for the optional below
    };
    std::optional<WindowPage> windowPage_;

    Ref<DelayScript> script_;      // goes on when the form has finished
    bool untilActiveHide_ = true;  // a dialog isn't drawn before its first update

  protected:
    virtual bool OnTouchEvent(TouchEvent& /*e*/) { return true; }
    /// May change the labels of this frame; the third key has none.
    virtual void OnUpdateSoftLabel(int& /*softL*/, int& /*softR*/, int& /*softM*/) {}
    virtual void OnChangeState(const FormState& /*before*/) {}

  private:
    struct DialogResult {
        Ref<TfFormBase> form;
        OnDialogResultDelegate method;
    };

    void BindEngine(const Ref<FormEngine>& engine);
    /// False when a handler opened or closed a form: this one isn't updated then.
    bool HandleDialogResults();
    void TurnPage();
    bool UpdateForm();

    Ref<FormEngine> engine_;
    std::vector<DialogResult> onDialogResultTable_;  // in the order of the pushes
};

/// An empty dialog that holds the forms below it; its opener counts its frames.
/// Nothing in this game uses it.
class WaitForm : public TfFormBase {
  public:
    WaitForm() : TfFormBase(FormStyles::Dialog) {}
    Text ClassName() const override { return u"WaitForm"; }

    int wait_ = 0;
};

}  // namespace tarvex::framework
