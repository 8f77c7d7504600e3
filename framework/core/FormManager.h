#pragma once

#include "base/app/forms/FormManagerBase.h"
#include "base/port/Core.h"
#include "base/resources/Id.h"

namespace tarvex::framework {

class TfFormBase;
struct DelayScript;

/// The stack of the game's forms. It runs each step of a form between the calls of its engine.
class FormManager : public FormManagerBase {
  public:
    FormManager();

    static FormManager& GetInstance();

    int FrameRate = 20;            // what the forms aim for
    int loopCounter_ = 0;          // rounds of updates
    Ref<DelayScript> waitScript_;  // goes on when the wait has ended

    using FormManagerBase::GetForm;
    /// The one nearest to the top, or null.
    template <class T>
    Ref<T> GetForm() const {
        return FindForm<T>([](const T&) { return true; });
    }
    template <class T>
    Ref<T> GetForm(const Id& type) const {
        return FindForm<T>([&](const T& form) { return form.type_ == type; });
    }

    bool DoMethod(const Ref<FormBase>& form, CallMethodType method, Graphics* g = nullptr) override;
    void SetWait(int frame) override;

  protected:
    void PreUpdate() override;
    void Updated() override;
    void OnProcessEvent(const AppEvent& evt) override;
    void OnWaitFinished() override;

  private:
    template <class T, class Test>
    Ref<T> FindForm(Test test) const {
        for (int i = GetFormsNum() - 1; i >= 0; i--) {
            if (Ref<T> form = As<T>(GetForm(i)); form && test(*form)) return form;
        }
        return nullptr;
    }

    void DoInit(TfFormBase& form);
    void DoUpdate(TfFormBase& form);
    void DoDraw(const Ref<TfFormBase>& form, Graphics& g);
    void DoFinish(TfFormBase& form);
    /// It is on top, or only popups lie above it.
    bool IsDialogShown(const Ref<TfFormBase>& form) const;

    bool onPushAsterisk_ = false;  // a developer slows the game down
};

}  // namespace tarvex::framework
