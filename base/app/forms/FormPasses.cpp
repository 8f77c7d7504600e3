// Initialising and finishing forms, here or on a worker.

#include "base/app/IApplication.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/input/Canvas.h"
#include "base/input/SurfaceManagerBase.h"
#include "base/port/UiThread.h"

#include <utility>

namespace tarvex {
namespace {

/// A press or a touch that opened a form must not reach it.
void ForgetInput() {
    Canvas& canvas = Canvas::GetInstance();
    if (SurfaceManagerBase* surfaces = canvas.GetSurfaceManager()) {
        for (const Ref<SurfaceBase>& surface : surfaces->GetSurfaceList().List()) {
            if (surface->IsGameSurface()) surface->ClearTouchComponent();
        }
    }
    canvas.ClearKeyBuffer();
}

}  // namespace

bool FormManagerBase::CheckInitOrFinish() const {
    for (const Ref<FormBase>& form : formStack_.List()) {
        if (form->formProcMode_ == MODE_FINISH || form->formProcMode_ == MODE_INIT) return true;
    }
    return false;
}

void FormManagerBase::WarnOnce(const Ref<FormBase>& form, const char16_t* step) {
    if (std::exchange(warning_, true)) return;
    TarvexPlugin::ShowToast(
        Concat(form->ToString(), u" の ", std::u16string_view(step), u"() で false が返されました。"));
}

void FormManagerBase::ExecuteInitAndFinish() {
    if (asyncRunning_) return;
    if (asyncException_) std::rethrow_exception(std::exchange(asyncException_, nullptr));
    if (!std::exchange(asyncChange_, false)) {
        _executeInitAndFinish();
        return;
    }
    asyncBeginTime_ = 0;
    asyncRunning_ = true;
    asyncThread_ = JThread([this] {
        std::exception_ptr error;
        const Finally end([&] {
            // After the jobs that the pass posted.
            RunOnUiThread(
                [this, error] {
                    asyncException_ = error;
                    asyncRunning_ = false;
                    asyncThread_ = {};
                },
                false);
        });
        try {
            _executeInitAndFinish();
        } catch (const std::exception&) {
            error = std::current_exception();
        }
    });
    asyncThread_.Start();
}

/// The forms' own steps run on the calling thread. Everything that touches the stack is a job of the UI
/// thread, which goes on drawing the loading display meanwhile.
void FormManagerBase::_executeInitAndFinish() {
    const auto next = [&](int& index, int step, int mode) {
        return RunOnUiThread([&] {
            for (index += step; index >= 0 && index < formStack_.Size(); index += step) {
                if (formStack_[index]->formProcMode_ == mode) return formStack_[index];
            }
            return Ref<FormBase>();
        });
    };

    int index = RunOnUiThread([&] { return formStack_.Size(); });
    while (const Ref<FormBase> form = next(index, -1, MODE_FINISH)) {
        RunPassStep(form, CallMethodType::Finish, u"Finish", [=, this] {
            if (form->formProcMode_ == MODE_FINISH) formStack_.RemoveElement(form);
        });
    }
    index = -1;
    while (const Ref<FormBase> form = next(index, 1, MODE_INIT)) {
        RunPassStep(form, CallMethodType::Init, u"Init", [=] {
            if (form->formProcMode_ == MODE_INIT) form->formProcMode_ = MODE_PREUPDATE;
        });
    }
}

void FormManagerBase::RunPassStep(const Ref<FormBase>& form, CallMethodType method, const char16_t* name,
                                  const std::function<void()>& done) {
    RunOnUiThread([&] { currentForm_ = form; });
    bool complete = false;
    try {
        complete = DoMethod(form, method);
    } catch (...) {
        RunOnUiThread(
            [=, this] {
                currentForm_ = nullptr;
                // It would fail again in every frame, and the program could never end.
                if (method == CallMethodType::Finish) formStack_.RemoveElement(form);
            },
            false);
        throw;
    }
    RunOnUiThread([&] {
        if (complete) {
            done();
        } else {
            WarnOnce(form, name);
        }
        currentForm_ = nullptr;
        ForgetInput();
    });
}

void FormManagerBase::StopAsyncThread() {
    if (!asyncRunning_) return;
    // It may stand in a step of a form, so that neither may go before it ends.
    asyncThread_.Interrupt();
    if (IApplication* app = IApplication::GetCurrentApp()) app->Wait([this] { return !asyncRunning_; }, 1, 0);
}

}  // namespace tarvex
