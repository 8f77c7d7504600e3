#pragma once

#include "base/io/Property.h"
#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "base/port/JThread.h"

#include <atomic>
#include <cstdint>
#include <functional>
#include <mutex>
#include <optional>
#include <vector>

namespace tarvex {

class FormBase;

/// Saves a table on a worker while the game goes on. It packs everything twice; what changed meanwhile is
/// packed again with the updates of the forms held back, at most five tries in all.
class SnapshotSaver {
  public:
    struct Routines {
        /// The plain values of the live table, without blocks. UI thread or with the updates held back.
        std::function<Property()> copyValues;
        std::function<std::optional<Bytes>(int id)> pack;  // one block
        // Each may be missing.
        std::function<void()> preSave, prePack;
        std::function<void(const std::vector<std::optional<Bytes>>&)> postPack;
        std::function<void(Bytes)> postSave;  // writes it
        bool log = false;                     // shows how it went
    };

    SnapshotSaver() = default;
    SnapshotSaver(const SnapshotSaver&) = delete;
    SnapshotSaver& operator=(const SnapshotSaver&) = delete;
    ~SnapshotSaver();

    /// A save that runs starts over with what it has.
    void Start(int blocks, Routines routines);
    /// Returns when the worker has ended.
    void Cancel();
    /// The picture of the game is still being taken, and the forms that it shows are there.
    bool IsSaving() const;
    /// The result is being written: the program may not end yet.
    bool IsWriting() const noexcept { return writing_; }
    /// For routines that want to stop early.
    bool IsBreak() const noexcept { return cancel_ || redo_; }

  private:
    struct LogData {
        std::int64_t lockTotalTime = 0, lockTime = 0;  // milliseconds
        int tryCount = 0;
        std::vector<int> dataIds, dataMis;  // blocks by how often they changed
    };

    void Run();
    bool TakeSnapshot(LogData& log, Property& result);
    void WaitSaveForm();
    bool CheckSaveForm() const;

    Routines routines_;
    int blocks_ = 0;
    mutable std::mutex lock_;  // of the two below and the end of the worker
    JThread thread_;
    std::vector<std::int64_t> forms_;  // live when the save was asked for
    std::atomic<bool> redo_ = false, cancel_ = false, writing_ = false;
};

}  // namespace tarvex
