#pragma once

#include "base/app/saving/SaveRecorderBase.h"
#include "base/app/saving/SnapshotSaver.h"
#include "base/port/JThread.h"

#include <array>
#include <condition_variable>
#include <mutex>

namespace tarvex {

/// Saves the game: at once, at the end of this frame's update, or automatically while the game goes on. What
/// a save holds is up to the derived class.
class SaveRecorder : public SaveRecorderBase {
  public:
    /// Not immediate: after the update of this frame, if there is to be one. Any thread.
    void SaveGame(bool automatic = false, bool immediate = true);
    void SaveSystem();

    void Lock() override;
    void Unlock(bool forced = false) override;
    void Finish() override;
    bool IsWriting() const override { return saver_.IsWriting(); }

    void CancelAutoSave() { saver_.Cancel(); }
    bool IsAutoSaving() const { return saver_.IsSaving(); }

  protected:
    /// Calls Save with what belongs to the game.
    virtual void OnSaveGame(bool automatic) = 0;
    virtual void OnSaveSystem() = 0;
    /// Before it is packed, and after it was written.
    virtual void PreSaveGame() {}
    virtual void PostSaveGame() {}

    /// Automatic ones are written while the game goes on, unless it is ending.
    /// The UI thread calls `written` before the services hear of the end, and `ended` after that.
    void Save(bool automatic, SnapshotSaver::Routines routines, std::function<void()> written = {},
              std::function<void()> ended = {});

  private:
    void SaveNow(bool automatic);
    void RunReservedSaves();

    std::array<bool, 2> saveReserve_{};  // a manual save, an automatic one
    std::mutex mutex_;                   // of the lock's owner and depth
    std::condition_variable free_;
    JThread lockThread_;
    int lockThreadCount_ = 0;
    SnapshotSaver saver_;
};

}  // namespace tarvex
