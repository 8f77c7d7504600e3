#pragma once

#include "base/app/Handler.h"
#include "base/port/Core.h"
#include "base/port/JThread.h"
#include "base/port/UiThread.h"

#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <deque>
#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <span>
#include <vector>

namespace tarvex {

/// How other threads get into the UI thread, and how that one waits without shutting them out. Code that
/// wants something done there calls the function RunOnUiThread.
class UiJobs {
  public:
    using WaitMethod = std::function<bool()>;

    UiJobs(const UiJobs&) = delete;
    UiJobs& operator=(const UiJobs&) = delete;

    bool CheckUiThread() const;
    /// Runs the job within the update of the forms: now (true), or in the next update. UI thread.
    bool RunOnUpdate(Job job);

    /// Until the condition holds; false when that took longer than the time-out, if there is one. On the UI
    /// thread the jobs of others run meanwhile.
    bool Wait(const WaitMethod& condition, std::int64_t interval, std::int64_t timeout = 0);
    /// The UI thread is inside Wait.
    bool IsWaiting() const noexcept { return isWaiting_; }
    /// Runs what is due and what other threads have handed over, also while it runs. How many of the latter
    /// ran without an exception.
    int ExecuteUIMethods();
    /// Lets time pass on the UI thread while the layout of the screen is kept up to date.
    static void Sleep(int ms);

    Handler& GetHandler() noexcept { return handler_; }

    /// Sends what the online service has queued, on a worker, unless one is at it.
    void StartAsyncConnectThread();
    /// Posts the keys as keyword1, keyword2 … Polled: false until the reply is there. The reply is empty
    /// after a failure and after 10 seconds.
    static std::function<bool(Text& reply)> DoProcOnSrv(const Text& url, std::span<const Text> keys);

  protected:
    UiJobs();
    ~UiJobs();

    /// This is the UI thread from now on, and RunOnUiThread leads here.
    void BindUiThread();
    /// An exception leaves the rest for the next frame.
    int ExecuteUpdateMethods();

    bool update_ = false;  // within the update of the forms

  private:
    struct MethodTask {
        Job job;
        std::exception_ptr error;
        enum State { Queued, Running, Finished, Cancelled } state = Queued;
    };
    void RunOnUiThread(const Job& job, bool wait);

    JThread uiThread_;
    std::mutex lockUITask_;
    std::condition_variable finished_;
    std::deque<std::shared_ptr<MethodTask>> uiMethodTasks_;
    std::deque<Job> updateMethodTasks_;
    std::atomic<bool> isWaiting_ = false;
    Handler handler_;
};

}  // namespace tarvex
