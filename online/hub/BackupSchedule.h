#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "online/hub/Gate.h"

#include <functional>
#include <mutex>
#include <optional>

namespace tarvex {

/// When the save is uploaded, and what of it. The reservation stands until an upload has succeeded.
class BackupSchedule {
  public:
    /// Runs on a worker; none: not now.
    using Delegate = std::function<std::optional<Bytes>()>;

    /// The interval is in milliseconds.
    void SetMethod(Delegate method, std::int64_t interval);
    std::optional<Bytes> GetData() const;

    /// On the UI thread, in each frame. True when an upload is due.
    bool Update();
    /// On a worker. The pause after it keeps the next one away.
    void Start(std::function<bool()> upload);

    // In the settings
    static bool IsAuto();
    static void SetAuto(bool on);
    static void ReserveNow();
    static void NoteUpload();
    /// 0: never.
    static std::int64_t GetLastTime();

  private:
    void Reserve() const;
    void Attempt(const std::function<bool()>& upload);

    mutable std::mutex lock_;
    Delegate backupMethod_;
    std::int64_t autoBackupInterval_ = 0;

    Gate backingUp_;
    int failedBackupCount_ = 0;
};

}  // namespace tarvex
