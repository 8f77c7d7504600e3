/*
 * Runs one job at a time on a worker and hands its outcome to the owner on the UI thread. Start
 * makes a Job that both threads share; the worker fills in the result or the error and stores the
 * state last, and Update reads them only after it has seen that state. An outcome is delivered by
 * Update alone, so the owner has to keep calling it.
 */
#include "framework/core/ThreadController.h"

#include "base/app/dialogs/Dialog.h"
#include "base/port/JThread.h"
#include "base/port/Log.h"
#include "base/port/TarvexException.h"
#include "base/port/UiThread.h"

#include <utility>

namespace tarvex::framework {
namespace {

Text MessageFor(const std::exception_ptr& error) {
    try {
        // Rethrowing is how the type behind the pointer is found. An error without a message of
        // its own gets the general text.
        std::rethrow_exception(error);
    } catch (const TarvexException& e) {
        if (!e.DisplayMessage().IsEmpty()) return e.DisplayMessage();
    } catch (const std::exception&) {
    }
    return u"通信エラーが発生しました";
}

}  // namespace

void ThreadController::Start(const ThreadMode& mode, std::any args) {
    // A job that has ended doesn't block, so OnThreadSuccess can start the next one while job_
    // still holds the old.
    if (State() == States::Running) {
        Log::Info(Concat(mode.ToString(), u" isn't started: ", mode_.ToString(), u" is running"));
        return;
    }
    mode_ = mode;
    job_ = std::make_shared<Job>();
    job_->args = std::move(args);
    // The worker has its own copies of the mode and the job pointer, so a later Start can't change
    // them under it; hold keeps the raw owner pointer valid.
    const JThread thread([mode, job = job_, owner = threadInterface_, hold = hold_()]() mutable {
        States state = States::Succeed;
        try {
            job->result = owner->OnThreadExecute(mode, job->args);
        } catch (const std::exception&) {
            job->error = std::current_exception();
            state = States::Failed;
        }
        job->state.store(state, std::memory_order_release);
        // If nobody else holds the owner, it ends where all objects do.
        RunOnUiThread([hold = std::exchange(hold, nullptr)] {}, false);
    });
    thread.Start();
}

bool ThreadController::Update() {
    if (!job_) return true;
    // Own copies, because the callbacks below may call Start, which replaces job_ and mode_.
    const std::shared_ptr<Job> job = job_;
    const ThreadMode mode = mode_;
    const States state = State();
    if (state != States::Running) {
        // Runs after the callbacks, even if one throws, so that an outcome isn't delivered twice.
        const Finally end([&] {
            // Unless the owner has started the next one.
            if (job_ == job) job_ = nullptr;
        });
        if (state == States::Succeed) {
            threadInterface_->OnThreadSuccess(mode, job->args, job->result);
        } else if (!threadInterface_->OnThreadFailure(mode, job->args, job->error)) {
            DefaultFailure(mode, job->error);
        }
    }
    // mode_ is read anew: if a callback has just started a job in the foreground, the form waits
    // for that one.
    return !job_ || mode_.setting.Background;
}

void ThreadController::DefaultFailure(const ThreadMode& mode, const std::exception_ptr& error) {
    if (mode.setting.Background) {
        Log::Info(mode.ToString(), error);
        return;
    }
    Dialog::Ask(Dialog::DIALOG_ERROR, u"ｴﾗｰ", MessageFor(error));
}

}  // namespace tarvex::framework
