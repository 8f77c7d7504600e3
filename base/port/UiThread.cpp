/*
 * Hands jobs to an installed runner, or calls them directly while there is none, and remembers the
 * thread that installed it.
 */
#include "base/port/UiThread.h"

#include <atomic>
#include <thread>

namespace tarvex {
namespace {

std::function<void(const Job&, bool)>& Runner() {
    // Never deleted, so jobs during static destruction still find it.
    static auto& runner = *new std::function<void(const Job&, bool)>;
    return runner;
}

std::atomic<std::thread::id> uiThread;

}  // namespace

void RunOnUiThread(const Job& job, bool wait) {
    if (Runner())
        Runner()(job, wait);
    else
        job();
}

void SetUiThreadRunner(std::function<void(const Job&, bool)> runner) {
    uiThread = runner ? std::this_thread::get_id() : std::thread::id();
    Runner() = std::move(runner);
}

bool IsUiThread() {
    return uiThread == std::this_thread::get_id();
}

}  // namespace tarvex
