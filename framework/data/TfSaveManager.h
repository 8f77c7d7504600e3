#pragma once

#include "base/app/saving/SaveRecorder.h"
#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "framework/data/TfSaveData.h"
#include "framework/data/TfSystemData.h"

#include <any>
#include <optional>
#include <set>
#include <vector>

namespace tarvex::framework {

/// Makes, loads and writes the system's record (0) and the games' (slot + 1). The game derives its own class
/// from SaveManagerOf. UI thread, but for SaveGame, AutoSave and SaveSystem, which lead there.
class TfSaveManager : public SaveRecorder {
  public:
    ~TfSaveManager() override { CancelAutoSave(); }

    /// Null before there is one.
    static TfSaveManager* GetInstance() noexcept {
        return static_cast<TfSaveManager*>(SaveRecorderBase::GetInstance());
    }

    /// Records that have proved good are copied, and the copy helps when a record is damaged, empty or gone.
    static inline bool UseBackup = false;
    /// A loaded game has proved good after so many frames without an error.
    static constexpr int kProvingFrames = 40;
    bool IsInitialized = false;  // the game is set up
    const Ref<TfSystemData>& System() const noexcept { return system_; }
    const Ref<TfSaveData>& Save() const noexcept { return save_; }

    // --- The system's record -------------------------------------------------------------------------------

    /// Or its backup.
    bool ExistsSystem() const;
    void NewSystem();
    /// From its backup, or anew, when it is damaged; the damaged one is kept aside.
    void LoadSystem();

    // --- Games. An error leaves no game. -------------------------------------------------------------------

    /// There is something for LoadGame: the record or its backup.
    bool ExistsGame(int slot) const;
    void NewGame(int slot, const std::any& arguments);
    /// The player may go back to the backup of a damaged record. What can't be read isn't damaged: that error
    /// goes on.
    void LoadGame(int slot);
    /// Throws unless all these could be loaded in place of the records, in their order. No game is left.
    void CheckRecords(const std::vector<ByteView>& records);
    /// Removes the record and its backup. When the system's record can't be written, they stay.
    virtual void DeleteGame(int slot);

    // A save never destroys one that is further on than the game that was loaded. It is set aside, and the
    // player may go back to it until another game of that slot is played on.

    /// The record that was set aside from this slot. Empty when there is none; throws for a damaged one.
    static Bytes ReadKept(int slot);
    /// It takes the place of the slot's record, which stays aside in turn.
    virtual void GoBackToKept(int slot);
    /// Tells the player of a file or folder beside the records.
    static Text DescribePlace(const Text& name);

    /// Into the slot that is played. With waitForUpdated, after the present update.
    void SaveGame(bool waitForUpdated = false, Text* message = nullptr) {
        SaveRecorder::SaveGame(false, !waitForUpdated, message);
    }
    /// While the game goes on.
    void AutoSave() { SaveRecorder::SaveGame(true); }

    struct SaveSlotInfo {
        int Index;  // of the save, as the player sees it
        bool Auto;
    };

  protected:
    virtual Ref<TfSystemData> MakeSystem() const = 0;
    virtual Ref<TfSaveData> MakeSave() const = 0;

    // What the game does, in the order of each action
    virtual void OnNewSystem() {}
    virtual void OnLoadSystem() {}
    virtual void OnPreSaveSystem() {}
    /// Before each new or loaded game: its tables start over.
    virtual void OnInitGame() {}
    virtual void OnNewGame(const std::any& /*arguments*/) {}
    virtual void OnLoadGame() {}
    /// Of the backup that was just loaded, in the player's language: its day, and whatever speaks against it.
    virtual Text DescribeBackup(int /*slot*/) const { return nullptr; }
    /// The day of a save that is further on than the game was when it began or was loaded, in the player's
    /// language; else null. Any thread.
    virtual Text GetDayIfNewer(TfSaveData& /*other*/) const { return nullptr; }
    // Between the recorder's OnPreSaveGame and OnPostSaveGame
    virtual void OnPrePack() {}
    /// The blocks that belong to no table.
    virtual Bytes OnPack(int index) = 0;
    virtual void OnPostPack(std::vector<std::optional<Bytes>>& /*bins*/) {}
    /// By slot; empty: every save goes to Slot.
    virtual std::vector<SaveSlotInfo> GetSaveSlotInfo() const { return {}; }

    int GetSaveSlot(bool automatic) const final;
    /// The packed blocks don't stay in memory.
    Bytes PackGame() override;
    Text WriteSaveGame(int slot, ByteView record) final;
    Bytes PackSystem() final;
    void WriteSystem(ByteView record) final;

  private:
    /// False when its bytes make no sense.
    bool ReadSystem();
    /// Sets the recorded game up.
    void Unpack(int slot, ByteView record);
    /// Puts the backup in the place of the damaged record and returns it; throws without one that loads, and
    /// when the player doesn't want it.
    Bytes GoBack(int slot, const std::exception_ptr& damage);
    struct Spared {
        Text place, message;
    };
    /// Sets aside a record that the game would replace without being its successor: one that is further on,
    /// or that can't be read here. On the writer's thread.
    Spared SpareOther(int record) const;
    void StopOffering(int slot, const Text& justKept) const;
    /// The automatic or the other one of the same save. Any thread.
    int FindSaveSlot(int slot, bool automatic) const;
    void InitGame();
    void ForgetGame() noexcept;
    Bytes Pack(int index);

    Ref<TfSystemData> system_;
    Ref<TfSaveData> save_;
    std::set<int> own_;        // the records that the game came from or has written
    bool isPlayedOn_ = false;  // it has written one
};

/// `class SaveManager : public SaveManagerOf<SystemData, SaveData>`
template <class SystemData, class SaveData>
class SaveManagerOf : public TfSaveManager {
  public:
    SystemData& System() const { return static_cast<SystemData&>(*TfSaveManager::System()); }
    /// Null without a game.
    SaveData* Save() const noexcept { return static_cast<SaveData*>(TfSaveManager::Save().Get()); }

  protected:
    Ref<TfSystemData> MakeSystem() const override { return Make<SystemData>(); }
    Ref<TfSaveData> MakeSave() const override { return Make<SaveData>(); }
};

}  // namespace tarvex::framework
