#include "base/port/JThread.h"

#include "base/port/Log.h"
#include "host/Clock.h"

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <stop_token>
#include <system_error>
#include <thread>
#include <vector>

namespace port {

struct JThread::State {
    std::function<void()> body;  // null for a thread that wasn't made here
    std::atomic<int> priority = NORM_PRIORITY;
    std::atomic<bool> stopped = false;

    // Guarded by Threads::mutex.
    std::stop_source wake;
    bool started = false;
    bool interrupted = false;
};

namespace {

/// Outlives the workers, which may run on while the program ends.
template <class State>
struct Threads {
    std::mutex mutex;
    std::condition_variable ended;
    std::vector<std::shared_ptr<State>> running;

    bool IsRunning(const std::shared_ptr<State>& state) const {
        return std::find(running.begin(), running.end(), state) != running.end();
    }

    static Threads& Get() {
        static Threads& threads = *new Threads;
        return threads;
    }
    static std::shared_ptr<State>& Current() {
        thread_local std::shared_ptr<State> current;
        return current;
    }
};

void RunBody(const std::function<void()>& body) {
    try {
        body();
    } catch (const ThreadAbort&) {
    } catch (...) {
        tarvex::Log::Error(u"thread ended", std::current_exception());
    }
}

}  // namespace

JThread::JThread(std::function<void()> body) : state_(std::make_shared<State>()) {
    state_->body = std::move(body);
}

JThread::JThread(const Ref<JRunnable>& target) : JThread([target] { target->Run(); }) {}

void JThread::Start() const {
    if (!state_) return;
    auto& threads = Threads<State>::Get();
    const std::lock_guard lock(threads.mutex);
    if (std::exchange(state_->started, true)) throw InvalidOperationException(u"thread started twice");
    state_->stopped = abort_.load();
    if (state_->stopped) state_->wake.request_stop();
    std::thread([state = state_, &threads] {
        Threads<State>::Current() = state;
        RunBody(state->body);
        state->body = nullptr;  // what it holds ends with it
        const std::lock_guard lock(threads.mutex);
        std::erase(threads.running, state);
        threads.ended.notify_all();
    }).detach();
    threads.running.push_back(state_);  // only now that it runs; it can't end before the lock does
}

void JThread::StartOrRun() const {
    try {
        Start();
    } catch (const std::system_error& error) {
        tarvex::Log::Info(u"no thread", error);
        RunBody(state_->body);
    }
}

void JThread::Interrupt() const {
    if (!state_) return;
    const std::lock_guard lock(Threads<State>::Get().mutex);
    state_->interrupted = true;
    state_->wake.request_stop();
}

void JThread::Join() const {
    auto& threads = Threads<State>::Get();
    std::unique_lock lock(threads.mutex);
    threads.ended.wait(lock, [&] { return !threads.IsRunning(state_); });
}

int JThread::GetPriority() const noexcept {
    return state_ ? state_->priority.load() : NORM_PRIORITY;
}

void JThread::SetPriority(int priority) {
    if (state_) state_->priority = priority;
}

JThread JThread::CurrentThread() {
    auto& current = Threads<State>::Current();
    if (!current) {
        current = std::make_shared<State>();
        current->started = true;
    }
    return JThread(current);
}

void JThread::Sleep(std::int64_t millis) {
    const auto state = CurrentThread().state_;
    std::mutex& mutex = Threads<State>::Get().mutex;
    std::unique_lock lock(mutex);
    const std::stop_token wake = state->wake.get_token();
    lock.unlock();
    host::clock::Sleep(std::max<std::int64_t>(millis, 0), wake);
    lock.lock();
    if (state->stopped) throw ThreadAbort();
    if (std::exchange(state->interrupted, false)) {
        state->wake = std::stop_source();
        throw InterruptedException(u"sleep interrupted");
    }
}

void JThread::Yield() {
    std::this_thread::yield();
}

bool JThread::StopAll(std::int64_t millis) {
    auto& threads = Threads<State>::Get();
    std::unique_lock lock(threads.mutex);
    abort_ = true;
    for (const auto& state : threads.running) {
        state->stopped = true;
        state->wake.request_stop();
    }
    return threads.ended.wait_for(lock, std::chrono::milliseconds(millis),
                                  [&] { return threads.running.empty(); });
}

bool JThread::IsStopping() noexcept {
    const auto& current = Threads<State>::Current();
    return abort_ || (current && current->stopped);
}

}  // namespace port
