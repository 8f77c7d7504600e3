#pragma once

#include "framework/data/TfSaveManager.h"
#include "game/data/SaveStream.h"
#include "game/state/S.h"
#include "game/turn/SaveSummary.h"
#include "game/turn/Visit.h"

namespace game {

/// Sets a new game up, and packs and unpacks the blocks of a saved one. Slots 0 and 1 are the player's two
/// saves, 2 and 3 their automatic ones.
///
/// `NewGame(slot, true)` starts a second playthrough; `false` or nothing, a first one.
class SaveManager : public SaveManagerOf<SystemData, SaveData>, public SaveStream {
  public:
    /// Null before there is one.
    static SaveManager* GetInstance();
    static void ChangeSlot(int slot) { Checked(GetInstance()).Slot = slot; }
    /// A finished playthrough has left something to carry over.
    static bool IsSecondDataExist();

    /// The state of a table's records, each under its id and with its length: the table may have grown or
    /// shrunk by the time it is read.
    template <class Table>
    static void SerializeData(OutputStream& stream, const Table& table) {
        StreamUtil::WriteInt(stream, static_cast<int>(std::distance(table.begin(), table.end())));
        ByteArrayOutputStream state;
        for (const auto& record : table) {
            state.Reset();
            record.Serialize(state);
            StreamUtil::WriteInt(stream, record.id_);
            StreamUtil::WriteBytes(stream, state.View());
        }
    }
    template <class Table>
    static void DeserializeData(InputStream& stream, const Table& table) {
        for (int count = ReadLength(stream); count > 0; count--) {
            const int id = StreamUtil::ReadInt(stream);
            if (id < 0) throw port::IndexOutOfRangeException(Concat(u"a saved record has the id ", id));
            InputStream state(stream.Take(ReadLength(stream)));
            if (auto* record = table.Find(id)) {
                record->Deserialize(state);
                record->OnDeserialized();
            }
        }
    }

    void DeleteGame(int slot) override;
    void GoBackToKept(int slot) override;

    struct SlotSave {
        Text isNewer;  // "The autosave is newer:"
        int file;
        bool isKept;  // set aside from there
        SaveSummary summary;
    };
    /// All of a slot that can be read.
    static std::vector<SlotSave> FindSaves(int slot);
    /// The newest of the slot, if it isn't the one that the player means to go on with.
    static std::optional<SlotSave> FindNewer(int file, const SaveSummary& than);

    Visit& CurrentVisit() noexcept { return visit_; }

  protected:
    void OnInitGame() override;
    void OnNewGame(const std::any& arguments) override;
    void OnLoadGame() override;
    Text DescribeBackup(int slot) const override;
    Text GetDayIfNewer(TfSaveData& other) const override;
    void OnPrePack() override;
    Bytes OnPack(int index) override;
    void OnPostPack(std::vector<std::optional<Bytes>>& bins) override;
    void OnPostSaveGame() override;
    GameState GetGameState() const override;
    bool IsOnlySeen() const override { return visit_.IsOnlyLook(); }
    std::vector<SaveSlotInfo> GetSaveSlotInfo() const override {
        return {{0, false}, {1, false}, {0, true}, {1, true}};
    }

  private:
    /// Of what is saved. It is the first one as long as that holds all.
    static int GetVersion();
    /// From now on no other save of the slot counts as newer than this game's.
    void BecomeNewest() const;

    /// As it was packed: the game goes on while an automatic save is written.
    SaveSummary packed_;
    SaveSummary begun_;          // as it was loaded, or began
    bool hasNewerSave_ = false;  // beside that one, until the game is played on
    Visit visit_;
};

}  // namespace game
