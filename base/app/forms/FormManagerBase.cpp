/*
 * Keeps the order of the form stack and starts the steps of the forms. Changes run as single jobs
 * through RunOnUiThread, so a frame doesn't meet a half-changed stack. A pushed form enters in
 * MODE_INIT, and a closed one is only marked MODE_FINISH; it stays on the stack until
 * ExecuteInitAndFinish has dealt with it. Code that counts or walks the forms must therefore
 * expect finishing ones among them. The soft labels are set along with the order, mostly to those
 * of the form that is now on top.
 */
#include "base/app/forms/FormManagerBase.h"

#include "base/app/ActionReplay.h"
#include "base/app/OnlineServices.h"
#include "base/app/dialogs/DialogForm.h"
#include "base/input/Canvas.h"
#include "base/port/Profiler.h"
#include "base/port/UiThread.h"

#include <utility>

namespace tarvex {

FormManagerBase::FormManagerBase() {
    instance_ = this;
}

FormManagerBase::~FormManagerBase() {
    // A newer manager may have taken the place already, and then it stays.
    if (instance_ == this) instance_ = nullptr;
    for (const Ref<FormBase>& form : formStack_.List()) {
        // Forms can outlive the manager through other references. With null here their Push and
        // Pop do nothing instead of reaching a dead object.
        form->formManager_ = nullptr;
    }
}

void FormManagerBase::ShowSoftLabels(const Ref<FormBase>& form) {
    Canvas::GetInstance().SetSoftLabel(form->leftSoftLabel_, form->rightSoftLabel_, form->softLabel3_,
                                       form->softLabel4_);
}

bool FormManagerBase::Push(const Ref<FormBase>& position, const Ref<FormBase>& form, bool before) {
    if (termination_) return true;
    RunOnUiThread([&] {
        // A copy, because `form` may refer to the stack's own element, which RemoveElement takes
        // away.
        const Ref<FormBase> pushed = form, top = GetTopForm();
        // A form that is there already only moves.
        if (!formStack_.RemoveElement(pushed)) {
            pushed->formProcMode_ = MODE_INIT;
            // True over an overlay that the player opened, or over one that itself follows him.
            // The trait is thus handed up a chain of forms, and LeaveScreens relies on it.
            pushed->followsPlayer_ =
                top && !top->CheckMainWindow() && (!top->opensByItself_ || top->followsPlayer_);
        }
        const int anchor = position && position->IsAlive() ? formStack_.IndexOf(position) : -1;
        // In a stack A, B, C a live position B gives index 2, or 1 with `before`. Without a live
        // position the form goes to 3, the top, or with `before` to 0, the bottom.
        const int index = before ? std::max(anchor, 0) : anchor < 0 ? formStack_.Size() : anchor + 1;
        formStack_.InsertElementAt(pushed, index);
        drawall_ = true;
        ShowSoftLabels(GetTopForm());
        pushed->formManager_ = this;
    });
    return true;
}

bool FormManagerBase::Pop(const Ref<FormBase>& form) {
    RunOnUiThread([&] {
        // Reads as (form || empty) ? form : top. A given form is taken as it is, and only null on
        // a filled stack means the top form.
        const Ref<FormBase> target = form || formStack_.IsEmpty() ? form : GetTopForm();
        if (!target || formStack_.IsEmpty()) return;
        target->formProcMode_ = MODE_FINISH;
        drawall_ = true;
        if (formStack_.Size() < 2) return;
        for (int i = formStack_.Size(); --i >= 0;) {
            const Ref<FormBase>& next = formStack_[i];
            if (next->formProcMode_ == MODE_FINISH) continue;
            ShowSoftLabels(next);
            // The form that comes to light needn't wait for another picture before its update.
            if (next->formProcMode_ == MODE_DRAW) next->formProcMode_ = MODE_PREUPDATE;
            break;
        }
    });
    return true;
}

bool FormManagerBase::ChangeCurrentForm(const Ref<FormBase>& form, bool async) {
    if (termination_) return true;
    // As one job: between its steps no frame may see a stack without a form.
    RunOnUiThread([&] {
        const Ref<FormBase> next = form;
        if (!next->ClassName().Contains(u"Boot")) ActionReplay::Start(next);
        asyncChange_ = async;
        // Taken out first, so that the loop below doesn't mark it as finishing with the rest.
        const bool stacked = formStack_.RemoveElement(next);
        const Ref<FormBase> previous = GetCurrentForm();
        for (const Ref<FormBase>& other : formStack_.List()) {
            other->formProcMode_ = MODE_FINISH;
        }
        // A new form, or one that changes to itself from its own step, goes through Push and
        // starts again with Init. One that was elsewhere on the stack keeps its mode and just
        // comes to the top.
        if (!stacked || next == previous) {
            Push(next);
        } else {
            formStack_.Add(next);
            ShowSoftLabels(next);
        }

        OnlineServices& service = OnlineServices::GetInstance();
        // On its first visit the form's entry stores whether a game is playing now. When it
        // returns, that state is set again. The serial number serves as key since it isn't reused,
        // as an address could be.
        const auto [known, first] = formIsGame_.try_emplace(next->serial_, false);
        if (first) {
            known->second = service.IsGamePlaying();
        } else {
            service.SetGameState(known->second);
        }
    });
    return true;
}

bool FormManagerBase::RemoveAllForms() {
    RunOnUiThread([&] {
        for (const Ref<FormBase>& form : formStack_.List()) {
            if (!As<DialogForm>(form)) form->formProcMode_ = MODE_FINISH;
        }
    });
    return true;
}

void FormManagerBase::RemoveAllDialogs() {
    // Index 0 is never popped, and the first main form from the top ends the loop, so only the
    // overlays above it close.
    for (int i = formStack_.Size(); --i > 0;) {
        const Ref<FormBase> form = formStack_[i];
        if (form->CheckMainWindow()) break;
        form->Pop();
    }
}

void FormManagerBase::LeaveScreens() {
    constexpr int kMost = 50;  // the end of one may open another
    int main = GetFormsNum() - 1;
    while (main > 0 && !GetForm(main)->CheckMainWindow())
        --main;
    if (GetFormsNum() <= main + 1) return;
    // The lowest overlay decides for all: if it opened by itself and doesn't follow the player,
    // nothing is closed, not even what he opened above it.
    if (const FormBase& first = *GetForm(main + 1); first.opensByItself_ && !first.followsPlayer_) return;
    for (int i = 0; i < kMost && GetFormsNum() > main + 1; ++i) {
        GetTopForm()->Leave();
        // The closed form must have left the stack before the next step, or the update below would
        // go to it and not to the form that waits for its answer.
        ExecuteInitAndFinish();
        if (GetFormsNum() <= main + 1) return;
        DoMethod(GetTopForm(), CallMethodType::Update);  // it takes the answer of the one that has closed
        ExecuteInitAndFinish();
    }
}

void FormManagerBase::MoveToTop(const Ref<FormBase>& form) {
    RunOnUiThread([&] {
        const Ref<FormBase> moved = form;
        formStack_.RemoveElement(moved);
        // The mode isn't touched, so a form that is already initialised doesn't run Init again.
        formStack_.Add(moved);
        ShowSoftLabels(moved);
        softlabel_ = false;
        drawall_ = true;
    });
}

void FormManagerBase::MoveToDown(const Ref<FormBase>& form) {
    RunOnUiThread([&] {
        const Ref<FormBase> moved = form;
        formStack_.RemoveElement(moved);
        formStack_.InsertElementAt(moved, 0);
        // The moved form is at the bottom now, so the labels come from the top form, which may
        // have changed.
        ShowSoftLabels(GetTopForm());
        softlabel_ = false;
        drawall_ = true;
    });
}

bool FormManagerBase::DoMethod(const Ref<FormBase>& form, CallMethodType method, Graphics* g) {
    // The name is put together only while the profiler is on, which spares the text in normal
    // frames. The sample lives in `timed` and so covers the step up to its return.
    const auto sample = [&](const char16_t* step) {
        return Profiler::BeginSample(
            Profiler::Enabled() ? Concat(form->ClassName(), std::u16string_view(step)) : Text());
    };
    switch (method) {
        case CallMethodType::Init:
            return form->Init();
        case CallMethodType::Update: {
            const auto timed = sample(u".Update");
            // Set before the call, so it holds even if the first Update throws.
            form->updated_ = true;
            return form->Update();
        }
        case CallMethodType::Draw: {
            const auto timed = sample(u".Draw");
            // Draw is the one step that needs `g`, which is null by default. Steps without a
            // result of their own, like this one, answer true.
            form->Draw(port::Checked(g));
            return true;
        }
        case CallMethodType::Resume:
            return form->Resume();
        case CallMethodType::Suspend:
            form->Suspend();
            return true;
        case CallMethodType::Finish:
            return form->Finish();
    }
    return true;
}

}  // namespace tarvex
