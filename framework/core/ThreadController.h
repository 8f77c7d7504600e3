#pragma once

#include "base/port/Core.h"
#include "base/resources/Id.h"

#include <any>
#include <atomic>
#include <exception>
#include <functional>
#include <memory>

namespace tarvex::framework {

/// A kind of background job. Its owner declares it as a constant:
/// `static constexpr ThreadMode THMODE_SEND{0, u"THMODE_SEND", u"game.MailForm", {.Draw = true}};`
struct ThreadMode : Id {
    struct Setting {
        bool Draw = false;          // with the connecting animation over the form
        bool Background = false;    // the form goes on; a failure is only logged
        bool Interruption = false;  // the right soft key leads back
    } setting;

    constexpr ThreadMode() noexcept = default;
    constexpr ThreadMode(int value, Text name, Text type, Setting setting) noexcept
        : Id(value, std::move(name), std::move(type)), setting(setting) {}
};

/// Does the work of jobs and takes their outcome.
class ThreadInterface {
  public:
    virtual ~ThreadInterface() = default;

    /// On a worker.
    virtual std::any OnThreadExecute(const ThreadMode& mode, const std::any& args) = 0;
    /// On the UI thread. Either may start the next job.
    virtual void OnThreadSuccess(const ThreadMode& mode, const std::any& args, const std::any& result) = 0;
    /// False leaves it to the player: the usual message is shown.
    virtual bool OnThreadFailure(const ThreadMode& mode, const std::any& args,
                                 const std::exception_ptr& error) = 0;
};

/// The background job of a form or a form engine, one at a time. UI thread.
class ThreadController {
  public:
    enum class States { None, Running, Succeed, Failed };

    /// The owner lives until the job has ended.
    template <class Owner>
    explicit ThreadController(Owner* owner)
        : threadInterface_(owner),
          hold_([owner] { return std::shared_ptr<const void>(owner->shared_from_this()); }) {}
    ThreadController(const ThreadController&) = delete;
    ThreadController& operator=(const ThreadController&) = delete;

    /// Ignored while a job runs.
    void Start(const ThreadMode& mode, std::any args = {});
    /// Hands over what has ended; whether the owner's form may update.
    bool Update();
    /// What happens to a failure that the owner leaves alone: a message, or in the background a line of the
    /// log.
    static void DefaultFailure(const ThreadMode& mode, const std::exception_ptr& error);

    States State() const noexcept {
        return job_ ? job_->state.load(std::memory_order_acquire) : States::None;
    }
    const ThreadMode& Mode() const noexcept { return mode_; }
    /// It runs and wants the connecting animation.
    bool IsDrawing() const noexcept { return State() == States::Running && mode_.setting.Draw; }

  private:
    /// Shared with the worker, which writes the state last.
    struct Job {
        std::any args, result;
        std::exception_ptr error;
        std::atomic<States> state = States::Running;
    };

    ThreadInterface* threadInterface_;
    std::function<std::shared_ptr<const void>()> hold_;
    ThreadMode mode_;
    std::shared_ptr<Job> job_;
};

}  // namespace tarvex::framework
