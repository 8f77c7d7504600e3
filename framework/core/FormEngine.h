#pragma once

#include "base/input/TouchEvent.h"
#include "base/input/TouchValue.h"
#include "base/port/Core.h"
#include "framework/core/TfSoftLabel.h"
#include "framework/core/ThreadController.h"

#include <memory>
#include <optional>

namespace tarvex {
class Graphics;
}

namespace tarvex::framework {

class TfFormBase;
enum class FormStyles;

/// What forms of one style have in common: the form manager calls it before and after each step of its form.
class FormEngine : public std::enable_shared_from_this<FormEngine> {
  public:
    FormEngine() = default;
    FormEngine(const FormEngine&) = delete;
    FormEngine& operator=(const FormEngine&) = delete;
    virtual ~FormEngine() = default;

    virtual void PreInit() {}
    virtual void PostInit() {}
    /// False: the form isn't updated.
    virtual bool PreUpdate() { return true; }
    virtual void PostUpdate() {}
    /// False: the form isn't drawn.
    virtual bool PreDraw(Graphics& /*g*/) { return true; }
    virtual void PostDraw(Graphics& /*g*/) {}
    virtual void PreFinish() {}
    virtual void PostFinish() {}

    /// Before the form is asked.
    virtual TouchValue GetTouchValue(int /*type*/, int /*index*/) { return TouchValue::Empty; }
    /// True when it took the value.
    virtual bool SetTouchValue(int /*type*/, int /*value*/) { return false; }
    /// False keeps the touch from the form.
    virtual bool OnTouchEvent(TouchEvent& /*e*/) { return true; }
    /// Replaces the soft keys that it gives.
    virtual void GetSoftLabels(std::optional<int>& /*left*/, std::optional<int>& /*right*/) {}

    /// On top, as a form that has nothing but this engine.
    void ShowForm(FormStyles style);

    TfFormBase* Form = nullptr;
    Ref<ThreadController> Thread;  // null for an engine without jobs
    ThreadController::States ThreadState() const {
        return Thread ? Thread->State() : ThreadController::States::None;
    }
    int Frame = 0;            // frames in which the form was updated before this one
    bool CustomSoft = false;  // leaves the soft keys to the form
    bool OwnerDraw = false;   // for engines that draw their form themselves
    bool updated_ = false;    // the last step updated the form
};

/// The engine of forms of style Action. A game may have its own.
class TfActionFormEngine : public FormEngine {};
/// Of the styles Dialog, FullDialog and Popup.
class TfDialogFormEngine : public FormEngine {};

}  // namespace tarvex::framework
