/*
 * Gives the program its time, either from the system or from a virtual clock that moves by
 * Advance. Both are read through the same functions, which look at isOn on each call. UseVirtual
 * must be called on the UI thread, because Sleep moves the clock for that thread and makes the
 * others wait for it.
 */
#include "host/Clock.h"

#include "host/Device.h"

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <ctime>
#include <mutex>
#include <thread>

namespace host::clock {
namespace {

using Steady = std::chrono::steady_clock;
using std::chrono::nanoseconds;

constexpr std::int64_t kTicksPerMs = kTicksPerSecond / 1000;

// startMs and uiThread are plain fields, written before isOn is set; a thread that sees isOn as
// true sees them as well.
struct Virtual {
    std::atomic<bool> isOn = false;
    std::atomic<std::int64_t> ticks = 0;
    std::int64_t startMs = 0;
    std::thread::id uiThread;
    std::mutex lock;
    std::condition_variable_any moved;
};

Virtual& TheVirtual() {
    static Virtual clock;
    return clock;
}

}  // namespace

std::int64_t NowMs() {
    const Virtual& clock = TheVirtual();
    if (clock.isOn) return clock.startMs + clock.ticks / kTicksPerMs;
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

std::int64_t Ticks() {
    // Real ticks count from the first call, which fixes `start` even if the virtual clock is on.
    static const Steady::time_point start = Steady::now();
    const Virtual& clock = TheVirtual();
    if (clock.isOn) return clock.ticks;
    return std::chrono::duration_cast<nanoseconds>(Steady::now() - start).count();
}

std::int64_t MonotonicMs() {
    return Ticks() / kTicksPerMs;
}

LocalTime Local() {
    const std::int64_t ms = NowMs();
    std::time_t seconds = ms / 1000;
    std::tm time{};
    if (IsVirtual()) {  // the same on every machine
        // Adds the fixed zone's offset and then reads the result as UTC, which keeps the machine's
        // own zone out.
        seconds += device::UtcOffset(device::kTimeZone) / 1000;
        gmtime_r(&seconds, &time);
    } else {
        localtime_r(&seconds, &time);
    }
    return {
        time.tm_year + 1900,         time.tm_mon + 1, time.tm_mday, time.tm_hour, time.tm_min, time.tm_sec,
        static_cast<int>(ms % 1000), time.tm_wday};
}

bool Sleep(std::int64_t ms, std::stop_token stop) {
    if (ms <= 0) return !stop.stop_requested();
    Virtual& clock = TheVirtual();
    if (clock.isOn && std::this_thread::get_id() == clock.uiThread) {
        Advance(ms * kTicksPerMs);
        // What is waited for may need real time, such as a worker or the network.
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return !stop.stop_requested();
    }
    const std::int64_t end = Ticks() + ms * kTicksPerMs;
    std::unique_lock lock(clock.lock);
    // With the real clock the condition stays false and the wait runs its full time. With the
    // virtual one, reaching `end` finishes it early. The stop token wakes it in both cases.
    clock.moved.wait_for(lock, stop, std::chrono::milliseconds(ms),
                         [&] { return clock.isOn && clock.ticks >= end; });
    return !stop.stop_requested();
}

void UseVirtual(std::int64_t startMs) {
    Virtual& clock = TheVirtual();
    // With 5 ms on the ticks and a wanted start of 1000, this stores 995, and NowMs gives 995 + 5
    // = 1000.
    clock.startMs = startMs - clock.ticks / kTicksPerMs;  // the ticks never go back
    clock.uiThread = std::this_thread::get_id();
    clock.isOn = true;
}

void UseReal() {
    TheVirtual().isOn = false;
}

bool IsVirtual() {
    return TheVirtual().isOn;
}

void Advance(std::int64_t ticks) {
    Virtual& clock = TheVirtual();
    if (!clock.isOn) return;
    {
        // Without the lock, the ticks could move between a sleeper's test and its wait, and it
        // would miss the notification.
        const std::lock_guard lock(clock.lock);
        clock.ticks += ticks;
    }
    clock.moved.notify_all();
}

}  // namespace host::clock
