/*
 * Holds the UI thread back before an update while another thread has updates locked. LockUpdate
 * and UnlockUpdate count the levels; WaitToUpdate polls that count, and its first look at a locked
 * one stamps the time. BeginSynchronize takes this stamp as the sign that the UI thread has
 * stopped.
 */
#include "base/app/forms/UpdateLock.h"

#include "base/app/IApplication.h"
#include "base/port/UiThread.h"
#include "host/Clock.h"

#include <algorithm>
#include <chrono>
#include <thread>

namespace tarvex {

bool UpdateLock::IsUpdateLocked() {
    const std::lock_guard lock(lockUpdateLock_);
    if (lockUpdateCount_ == 0) return false;
    // At least 1, since 0 means that no update is waiting.
    if (lockUpdateTime_ == 0) lockUpdateTime_ = std::max<std::int64_t>(host::clock::MonotonicMs(), 1);
    return true;
}

void UpdateLock::WaitToUpdate() {
    while (IsUpdateLocked()) {
        // Who holds it may need this thread.
        if (IApplication* app = IApplication::GetCurrentApp()) app->ExecuteUIMethods();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    // Rises even within one millisecond: after 500, a clock still at 500 gives 501.
    updateStartTime_ = std::max(host::clock::MonotonicMs(), updateStartTime_ + 1);
}

bool UpdateLock::WaitLateUpdate() {
    const IApplication* app = IApplication::GetCurrentApp();
    if (!app || app->CheckUiThread()) return true;
    waitLateUpdate_ = true;
    do {
        JThread::Sleep(1);
        if (app->IsWaiting()) {
            waitLateUpdate_ = false;
            return false;
        }
    } while (waitLateUpdate_);
    return true;
}

void UpdateLock::LockUpdate() {
    const std::lock_guard lock(lockUpdateLock_);
    // Only the first level clears the stamp; a nested one must not hide a wait that has begun.
    if (lockUpdateCount_++ == 0) lockUpdateTime_ = 0;
}

std::int64_t UpdateLock::UnlockUpdate() {
    const std::lock_guard lock(lockUpdateLock_);
    if (lockUpdateCount_ > 1) {
        --lockUpdateCount_;
        return 0;
    }
    lockUpdateCount_ = 0;
    return lockUpdateTime_ == 0 ? 0 : host::clock::MonotonicMs() - lockUpdateTime_;
}

void UpdateLock::BeginSynchronize() {
    if (IsUiThread()) return;
    synchronizing_.lock();
    LockUpdate();
    const auto isWaiting = [this] {
        const std::lock_guard lock(lockUpdateLock_);
        return lockUpdateTime_ != 0;
    };
    // A stopping thread leaves without the stamp but holds both locks, so EndSynchronize is still
    // due.
    while (!isWaiting() && !JThread::IsStopping()) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

void UpdateLock::EndSynchronize() {
    if (IsUiThread()) return;
    UnlockUpdate();
    synchronizing_.unlock();
}

}  // namespace tarvex
