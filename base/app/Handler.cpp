/*
 * Holds jobs with their due times under one lock, and Run passes the due ones to Post, which
 * bypasses the queue. Each entry's flag tells which of two clocks its time belongs to, so a
 * changed device clock doesn't shift a delay.
 */
#include "base/app/Handler.h"

#include "base/port/JSystem.h"
#include "host/Clock.h"

#include <algorithm>
#include <utility>

namespace tarvex {

bool Handler::Post(const Job& job) {
    RunOnUiThread(job, false);
    return true;
}

bool Handler::PostAtTime(Job job, std::int64_t uptimeMillis) {
    const std::lock_guard lock(lock_);
    postQueue_.push_back({std::move(job), uptimeMillis, false});
    return true;
}

bool Handler::PostDelayed(Job job, std::int64_t delayMillis) {
    const std::lock_guard lock(lock_);
    postQueue_.push_back({std::move(job), host::clock::MonotonicMs() + delayMillis, true});
    return true;
}

/// One at a time: a job may wait for another one that is due.
void Handler::Run() {
    std::unique_lock lock(lock_);
    if (postQueue_.empty()) return;
    const auto isDue = [now = JSystem::CurrentTimeMillis(), elapsed = host::clock::MonotonicMs()](
                           const PostData& data) { return (data.monotonic ? elapsed : now) >= data.time; };
    // Counted once, so what a job adds doesn't prolong this call. The lock is open during Post and
    // the queue may change there, hence the new search each time.
    for (auto left = std::ranges::count_if(postQueue_, isDue); left > 0; --left) {
        const auto due = std::ranges::find_if(postQueue_, isDue);
        if (due == postQueue_.end()) return;
        const Job job = std::move(due->start);
        postQueue_.erase(due);
        lock.unlock();
        Post(job);
        lock.lock();
    }
}

}  // namespace tarvex
