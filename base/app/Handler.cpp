#include "base/app/Handler.h"

#include "base/port/JSystem.h"
#include "host/Clock.h"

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

void Handler::Run() {
    std::vector<Job> due;
    {
        const std::lock_guard lock(lock_);
        if (postQueue_.empty()) return;
        const std::int64_t now = JSystem::CurrentTimeMillis(), elapsed = host::clock::MonotonicMs();
        std::erase_if(postQueue_, [&](PostData& data) {
            if ((data.monotonic ? elapsed : now) < data.time) return false;
            due.push_back(std::move(data.start));
            return true;
        });
    }
    for (const Job& job : due) {
        Post(job);
    }
}

}  // namespace tarvex
