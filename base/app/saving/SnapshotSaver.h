#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "base/port/JThread.h"

#include <atomic>
#include <cstdint>
#include <functional>
#include <mutex>
#include <vector>

namespace tarvex {

/// Saves while the game goes on: packs between two updates of the forms and writes on a worker. UI thread,
/// unless a function says otherwise.
class SnapshotSaver {
  public:
    struct Routines {
        std::function<Bytes()> pack;       // all of it; UI thread
        std::function<void(Bytes)> write;  // a worker, or the caller of SaveNow
        bool log = false;                  // tells the player's developer how long it took
    };

    SnapshotSaver() = default;
    SnapshotSaver(const SnapshotSaver&) = delete;
    SnapshotSaver& operator=(const SnapshotSaver&) = delete;
    ~SnapshotSaver();

    /// After this frame's update. It waits while a form that came later covers the present ones, and fails
    /// when they are gone. Asked for while it writes, it saves once more after that.
    void Start(Routines routines);
    /// Packs and writes before it returns.
    void SaveNow(const Routines& routines);
    /// Gives up what isn't being written yet, and waits for what is.
    void Cancel();
    /// No more updates come: packs now what only waited for another save. What a form covers is given up.
    void Finish();

    /// Something is still to be packed, and no form covers those that it belongs to.
    bool IsSaving() const { return waiting_ && CheckSaveForm(); }
    /// The program may not end yet. Any thread.
    bool IsWriting() const noexcept { return writing_; }

    /// Logs it and tells the player. Any thread.
    static void TellFailure(const std::exception& error);

  private:
    void Step();
    void WaitForWriter();
    bool CheckSaveForm() const;
    void Write(Bytes data, const Routines& routines, std::int64_t start, std::int64_t packed);

    Routines routines_;
    std::vector<std::int64_t> forms_;  // live when the save was asked for
    bool waiting_ = false;
    std::atomic<bool> writing_ = false;
};

}  // namespace tarvex
