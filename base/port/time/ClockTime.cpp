/*
 * Answers with the device's clock until SetTime stores an offset, then with the monotonic clock
 * plus that offset. UpdateServerTime starts one worker that repeats the callback from SetServer
 * until it returns, is interrupted or fails with "404". The mutex in Refresh guards the callback
 * and the thread handle, while the time itself is read through atomics without it.
 */
#include "base/port/time/ClockTime.h"

#include "base/port/JSystem.h"
#include "base/port/JThread.h"
#include "base/port/Log.h"
#include "host/Clock.h"

#include <algorithm>
#include <atomic>
#include <mutex>

namespace tarvex {
namespace {

/// The server's time minus the clock that never jumps.
std::atomic<std::int64_t> offset_ = 0;
std::atomic<bool> isSetTime_ = false;

struct Refresh {
    std::mutex mutex;
    std::function<void()> connectTime;
    JThread thread;  // while it runs
    std::atomic<bool> isRefused = false;

    static Refresh& Get() {
        static Refresh& refresh = *new Refresh;  // outlives its thread
        return refresh;
    }
};

/// False when the server knows no such question.
bool AskServer(const std::function<void()>& connectTime) {
    // Failures wait 5, 15, 30 and then 60 seconds; the last wait repeats for later attempts.
    static constexpr std::int64_t kWaits[] = {5'000, 15'000, 30'000, 60'000};
    for (std::size_t attempt = 0;; ++attempt) {
        try {
            connectTime();
            return true;
        } catch (const InterruptedException&) {
            // Caught ahead of the general handler, so that an interrupt ends the retries.
            throw;
        } catch (const std::exception& error) {
            const auto* known = dynamic_cast<const Exception*>(&error);
            const Text message = known ? known->Message() : Text::FromUtf8(error.what());
            if (message.Contains(u"404")) {
                Log::Info(u"time.php : " + message);
                return false;
            }
        }
        JThread::Sleep(kWaits[std::min(attempt, std::size(kWaits) - 1)]);
    }
}

}  // namespace

std::int64_t ClockTime::GetTime() {
    return isSetTime_ ? host::clock::MonotonicMs() + offset_ : JSystem::CurrentTimeMillis();
}

void ClockTime::SetTime(std::int64_t time) {
    // Stored before the flag, so a reader that sees isSetTime_ true also finds an offset.
    offset_ = time - host::clock::MonotonicMs();
    isSetTime_ = true;
}

void ClockTime::SetServer(std::function<void()> connectTime) {
    const std::lock_guard lock(Refresh::Get().mutex);
    Refresh::Get().connectTime = std::move(connectTime);
    Refresh::Get().isRefused = false;
}

void ClockTime::UpdateServerTime() {
    Refresh& refresh = Refresh::Get();
    const std::lock_guard lock(refresh.mutex);
    if (!isSetTime_ || !refresh.connectTime || refresh.isRefused || refresh.thread) return;
    // The worker has its own copy, so SetServer can replace the callback meanwhile.
    refresh.thread = JThread([&refresh, connectTime = refresh.connectTime] {
        const port::Finally ended([&refresh] {
            // Waits until UpdateServerTime releases the mutex, so the handle is cleared only after
            // Start has returned. An empty handle lets a later update begin.
            const std::lock_guard endLock(refresh.mutex);
            refresh.thread = JThread();
        });
        try {
            if (!AskServer(connectTime)) refresh.isRefused = true;
        } catch (const InterruptedException&) {
        }
    });
    refresh.thread.Start();
}

void ClockTime::Destroy() {
    const std::lock_guard lock(Refresh::Get().mutex);
    Refresh::Get().thread.Interrupt();
}

}  // namespace tarvex
