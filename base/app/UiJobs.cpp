/*
 * Carries jobs to the UI thread and lets that thread wait without blocking those who need it.
 * Other threads queue tasks under lockUITask_, and ExecuteUIMethods runs them, called from Wait
 * among others. Jobs for the update of the forms have a queue of their own without a lock, so it
 * belongs to the UI thread alone. BindUiThread has to come first, as it names the thread and
 * installs the runner. The rest sends queued online requests on a worker and polls a web reply.
 */
#include "base/app/UiJobs.h"

#include "base/app/OnlineServices.h"
#include "base/input/Canvas.h"
#include "base/input/SurfaceManagerBase.h"
#include "base/port/Log.h"
#include "host/Clock.h"
#include "host/Program.h"
#include "host/Web.h"

#include <chrono>
#include <system_error>
#include <thread>
#include <utility>

namespace tarvex {
namespace {

constexpr std::int64_t kReplyMs = 10'000;

void AdjustLayout() {
    if (SurfaceManagerBase* surfaces = Canvas::GetInstance().GetSurfaceManager())
        surfaces->DoAdjustSurfaceLayout();
}

}  // namespace

UiJobs::UiJobs() = default;

// The runner goes first, so that no new jobs are led here. Tasks still queued are cancelled, and a
// thread that waits for one leaves RunOnUiThread with ThreadAbort.
UiJobs::~UiJobs() {
    if (!uiThread_) return;
    SetUiThreadRunner(nullptr);
    const std::lock_guard lock(lockUITask_);
    for (const auto& task : uiMethodTasks_) {
        task->state = MethodTask::Cancelled;
    }
    finished_.notify_all();
}

void UiJobs::BindUiThread() {
    uiThread_ = JThread::CurrentThread();
    SetUiThreadRunner([this](const Job& job, bool wait) { RunOnUiThread(job, wait); });
}

// Until a thread is bound, every thread passes for the UI thread.
bool UiJobs::CheckUiThread() const {
    return !uiThread_ || JThread::IsCurrentThread(uiThread_);
}

void UiJobs::RunOnUiThread(const Job& job, bool wait) {
    if (CheckUiThread()) {
        if (wait) {
            job();
            return;
        }
        try {
            job();
        } catch (const std::exception& error) {
            Log::Info(u"RunOnUiThread", error);
        }
        return;
    }

    // Shared, because the queue lets go of the task while a waiting caller still reads its state
    // and error, and a caller that does not wait leaves before it runs.
    const auto task = std::make_shared<MethodTask>();
    task->job = job;
    std::unique_lock lock(lockUITask_);
    uiMethodTasks_.push_back(task);
    host::program::Wake();
    if (!wait) return;
    // The job may use what lies on this thread's stack: once it runs, it is waited for whatever happens.
    while (task->state < MethodTask::Finished) {
        // The time limit makes the thread look at IsStopping every 20 ms even if nobody notifies
        // it.
        finished_.wait_for(lock, std::chrono::milliseconds(20));
        if (task->state == MethodTask::Queued && JThread::IsStopping()) task->state = MethodTask::Cancelled;
    }
    if (task->state == MethodTask::Cancelled) throw port::ThreadAbort();
    if (task->error) std::rethrow_exception(task->error);
}

int UiJobs::ExecuteUIMethods() {
    handler_.Run();
    int count = 0;
    std::unique_lock lock(lockUITask_);
    while (!uiMethodTasks_.empty()) {
        const std::shared_ptr<MethodTask> task = std::move(uiMethodTasks_.front());
        uiMethodTasks_.pop_front();
        // A caller that gave up leaves its task in the queue; it is dropped here.
        if (task->state == MethodTask::Cancelled) continue;
        task->state = MethodTask::Running;
        // Without the lock, other threads can queue more during the job, and the job itself may
        // call Wait, which comes back into this method and takes the next task.
        lock.unlock();
        try {
            task->job();
            ++count;
        } catch (...) {
            task->error = std::current_exception();
            Log::Info(u"ExecuteUIMethods", task->error);
        }
        lock.lock();
        task->state = MethodTask::Finished;
        finished_.notify_all();
    }
    return count;
}

bool UiJobs::RunOnUpdate(Job job) {
    if (update_) {
        job();
        return true;
    }
    updateMethodTasks_.push_back(std::move(job));
    return false;
}

int UiJobs::ExecuteUpdateMethods() {
    int count = 0;
    while (!updateMethodTasks_.empty()) {
        const Job job = std::move(updateMethodTasks_.front());
        // Taken out before it runs, so a job that throws is not tried again in the next frame.
        updateMethodTasks_.pop_front();
        try {
            job();
        } catch (const std::exception& error) {
            Log::Info(u"ExecuteUpdateMethods", error);
            throw;
        }
        ++count;
    }
    return count;
}

bool UiJobs::Wait(const WaitMethod& condition, std::int64_t interval, std::int64_t timeout) {
    // What is waited for takes real time, also where the program's clock stands still.
    using Clock = std::chrono::steady_clock;
    const auto start = Clock::now();
    const bool onUiThread = CheckUiThread(), wasWaiting = isWaiting_;
    // A job run inside Wait may call Wait itself. Putting the earlier value back keeps the flag
    // set until the outermost one ends.
    const Finally done([&] {
        if (onUiThread) isWaiting_ = wasWaiting;
    });
    while (!condition()) {
        // Looked at only between sleeps, so the limit can be overrun: with an interval of 50 and a
        // time-out of 120, the wait fails after about 150 ms.
        if (timeout > 0 && Clock::now() - start > std::chrono::milliseconds(timeout)) return false;
        if (onUiThread) {
            isWaiting_ = true;
            ExecuteUIMethods();
            AdjustLayout();
            std::this_thread::sleep_for(std::chrono::milliseconds(interval));
        } else {
            JThread::Sleep(interval);
        }
    }
    return true;
}

void UiJobs::Sleep(int ms) {
    const std::int64_t start = host::clock::MonotonicMs();
    do {
        const std::int64_t sliceStart = host::clock::MonotonicMs();
        try {
            AdjustLayout();
        } catch (const std::exception& error) {
            Log::Info(u"Sleep", error);
        }
        // Fills the slice up to 50 ms: after 12 ms of layout it sleeps 38, after 60 not at all.
        JThread::Sleep(std::max<std::int64_t>(50 - (host::clock::MonotonicMs() - sliceStart), 0));
    } while (host::clock::MonotonicMs() - start <= ms);
}

void UiJobs::StartAsyncConnectThread() {
    // It may outlive the application.
    static std::atomic<bool> connecting = false;
    OnlineServices& service = OnlineServices::GetInstance();
    if (connecting || !service.IsLogin() || service.GetAsyncConnectNum() <= 0) return;
    connecting = true;
    const JThread connect([] {
        {
            // Clears the flag before the worker waits for the UI thread to save, so a start asked
            // for from then on is not turned away.
            const Finally done([] { connecting = false; });
            try {
                OnlineServices::GetInstance().ExecuteAsyncConnects();
            } catch (const std::exception& error) {
                Log::Info(u"ExecuteAsyncConnects", error);
            }
        }
        tarvex::RunOnUiThread([] { OnlineServices::GetInstance().Save(); }, true);
    });
    try {
        connect.Start();
    } catch (const std::system_error& error) {  // the system has none left: the next save tries again
        connecting = false;
        Log::Info(u"ExecuteAsyncConnects", error);
    }
}

std::function<bool(Text&)> UiJobs::DoProcOnSrv(const Text& url, std::span<const Text> keys) {
    host::web::Fields fields;
    for (const Text& key : keys) {
        fields.emplace_back("keyword" + std::to_string(fields.size() + 1), key.ToUtf8());
    }
    // A std::function has to be copyable; its copies share this one request.
    const auto request = std::make_shared<host::web::WebRequest>(
        host::web::PostForm(OnlineServices::GetInstance().GetHttpsUrl(url).ToUtf8(), fields));
    return [request, start = host::clock::MonotonicMs()](Text& reply) {
        const bool done = request->IsDone();
        if (!done && host::clock::MonotonicMs() - start < kReplyMs) return false;
        if (!done) Log::DebugLog(u"TimeOut");
        const std::vector<std::uint8_t>& bytes = request->Bytes();
        // An error and a time-out both give an empty text, which the caller can't tell from an
        // empty reply.
        reply = done && request->Error().empty()
                    ? Text::FromUtf8({reinterpret_cast<const char*>(bytes.data()), bytes.size()})
                    : Text(u"");
        return true;
    };
}

}  // namespace tarvex
