#pragma once

#include "base/app/saving/SaveRecorderBase.h"
#include "base/port/Bytes.h"
#include "base/port/JThread.h"

#include <array>
#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <memory>
#include <mutex>
#include <optional>
#include <utility>
#include <vector>

namespace tarvex {

/// Saves the game. Every save takes the same steps, Pack and Store; the kinds differ in when and where:
///
///     manual      both at once, or at the end of this frame's update
///     automatic   Pack after this frame's update, Store on a worker while the game goes on
///     at the end  both at once, without the player's screens. If another covers it, what was packed last.
///
/// The last two leave a game alone that was only looked at, and one in the middle of a change.
///
/// What a save holds is up to the derived class. UI thread, unless a function says otherwise.
class SaveRecorder : public SaveRecorderBase {
  public:
    /// A derived class cancels before it goes: the writer calls it.
    ~SaveRecorder() override { CancelAutoSave(); }

    int Slot = -1;  // of the game that is played

    /// Not immediate: after the update of this frame, if there is to be one. Whoever gives a message tells
    /// the player what there is to know beside a failure. Any thread.
    ///
    /// An automatic one waits while a form that came later covers the present ones, or until the game is
    /// ready for it, and is given up when those forms are gone. Asked for while one is written, it follows
    /// that.
    void SaveGame(bool automatic = false, bool immediate = true, Text* message = nullptr);
    /// Any thread.
    void SaveSystem();

    /// Gives up what isn't being written yet, and waits for what is.
    void CancelAutoSave();
    /// One is still to be packed, and nothing speaks against it.
    bool IsAutoSaving() const {
        return request_ && CheckSaveForm() && GetGameState() != GameState::Covered && !IsOnlySeen();
    }

    void Lock() override;
    void Unlock(bool forced = false) override;
    void Finish() override;
    AtEnd SaveForEnd(Text* message = nullptr) override;
    /// Packs the game, which may soon be covered when the program ends.
    void PackForEnd();
    bool IsWriting() const override { return writing_; }

    /// Logs it and tells the player. Any thread.
    static void TellFailure(const std::exception& error);

  protected:
    // The hooks, in the order of a save

    /// When it is asked for: the slot that it goes to. Throws when there is nothing to save.
    virtual int GetSaveSlot(bool /*automatic*/) const { return Slot; }
    virtual void OnPreSaveGame() {}
    /// All of the game.
    virtual Bytes PackGame() = 0;
    /// On a worker for an automatic save. Returns what the player should know of it, or null.
    virtual Text WriteSaveGame(int slot, ByteView record) = 0;
    /// It is written; meanwhile Slot is where.
    virtual void OnPostSaveGame() {}
    /// The record beside the games'. It is packed on the UI thread and written by whoever saves it.
    virtual Bytes PackSystem() { return {}; }
    virtual void WriteSystem(ByteView /*record*/) {}

    /// Covered: by screens that may still change it, or by a change of its own that isn't over.
    enum class GameState { None, Covered, Ready };
    virtual GameState GetGameState() const { return GameState::None; }
    /// Since it was loaded, or saved by hand, nothing has happened that the player would miss.
    virtual bool IsOnlySeen() const { return false; }

  private:
    struct Record {
        explicit Record(Bytes packed) : bytes(std::move(packed)) {}

        Bytes bytes;
        std::atomic<bool> isStored = false;
    };

    std::shared_ptr<Record> Pack();
    /// Any thread. Returns what WriteSaveGame does.
    Text Store(int slot, Record& record);

    /// What the player mustn't miss: it stays until it has been seen, also while the program ends. Any
    /// thread.
    static void Tell(const Text& message, const Text& title = u"確認");
    static void PassOn(const Text& told, Text* message);

    void SaveNow(bool automatic, Text* message = nullptr);
    void RunReservedSaves();

    // Automatic saves
    struct Request {
        int slot;
        std::vector<std::int64_t> forms;  // that were live, by their serials
    };
    void RequestAutoSave(int slot);
    void DropRequest();
    bool CheckSaveForm() const;
    void StartAutoSave();
    void WaitForWriter();

    std::array<bool, 2> saveReserve_{};  // a manual save, an automatic one
    std::optional<Request> request_;     // waits to be packed
    std::atomic<bool> writing_ = false;
    std::shared_ptr<Record> packed_;  // the newest of this game

    std::mutex systemMutex_;
    int packedSystems_ = 0, writtenSystem_ = 0;  // the number of the newest

    std::mutex mutex_;  // of the lock's owner and depth
    std::condition_variable free_;
    JThread lockThread_;
    int lockThreadCount_ = 0;
};

}  // namespace tarvex
