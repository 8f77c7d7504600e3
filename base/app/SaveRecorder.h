#pragma once

#include "base/app/SaveRecorderBase.h"
#include "base/app/SnapshotSaver.h"
#include "base/io/Property.h"
#include "base/port/JThread.h"

#include <array>
#include <condition_variable>
#include <mutex>

namespace tarvex {

/// Saves the game: at once, at the end of this frame's update, or automatically while the game goes on. What
/// a save holds is up to the derived class.
class SaveRecorder : public SaveRecorderBase {
  public:
    /// Not immediate: after the update of this frame. Any thread.
    void SaveGame(bool automatic = false, bool immediate = true);
    void SaveSystem();

    void Lock() override;
    void Unlock(bool forced = false) override;
    bool IsWriting() const override { return saver_.IsWriting(); }

    void CancelAutoSave() { saver_.Cancel(); }
    bool IsAutoSaving() const { return saver_.IsSaving(); }
    bool IsBreak() const noexcept { return saver_.IsBreak(); }

  protected:
    /// Prepares the table and calls Save.
    virtual void OnSaveGame(bool automatic) = 0;
    virtual void OnSaveSystem() = 0;
    virtual void PreSaveGame() {}
    virtual void PostSaveGame() {}

    void Save(bool automatic, int blocks, SnapshotSaver::Routines routines);

  private:
    void SaveNow(bool automatic);

    std::array<bool, 2> saveReserve_{};  // a manual save, an automatic one
    std::recursive_mutex saveGameLock_;
    std::mutex lock_;
    std::condition_variable free_;
    JThread lockThread_;
    int lockThreadCount_ = 0;
    SnapshotSaver saver_;
};

}  // namespace tarvex
