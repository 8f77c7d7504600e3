#pragma once

#include <atomic>
#include <cstdint>
#include <mutex>

namespace tarvex {

/// Lets a worker place its work between two updates of the forms. Saves don't need it: they are packed on the
/// UI thread, which is between two updates by itself.
class UpdateLock {
  public:
    /// Changes with every update.
    std::int64_t GetUpdateStartTime() const noexcept { return updateStartTime_; }
    /// Until the present update has ended; false when the UI thread is waiting for somebody.
    bool WaitLateUpdate();
    /// Holds the next update back.
    void LockUpdate();
    /// How long an update waited, in milliseconds; 0 unless it was the last level.
    std::int64_t UnlockUpdate();
    /// Returns once the UI thread waits between two updates, until the same thread ends it. One at a time.
    /// The jobs of all threads run meanwhile. On the UI thread there is nothing to wait for.
    void BeginSynchronize();
    void EndSynchronize();

  protected:
    // The UI thread calls these around an update.
    void WaitToUpdate();
    void UpdateEnded() noexcept { waitLateUpdate_ = false; }

  private:
    bool IsUpdateLocked();

    std::atomic<std::int64_t> updateStartTime_ = 0;
    std::atomic<bool> waitLateUpdate_ = false;
    std::mutex lockUpdateLock_;
    int lockUpdateCount_ = 0;
    std::int64_t lockUpdateTime_ = 0;  // when the update began to wait; 0: it doesn't
    std::mutex synchronizing_;
};

}  // namespace tarvex
