#pragma once

#include "framework/data/TfSaveManager.h"
#include "game/data/SaveStream.h"
#include "game/save/S.h"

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

  protected:
    void OnInitGame() override;
    void OnNewGame(const std::any& arguments) override;
    void OnLoadGame() override;
    void OnPrePack() override;
    Bytes OnPack(int index) override;
    void OnPostPack(std::vector<std::optional<Bytes>>& bins) override;
    void OnPostSaveGame() override;

  private:
    /// What the list of saves shows of one.
    struct Summary {
        int date = -1;
        std::int64_t money = 0;
        Text name = u"";
    };
    /// By slot, as they were packed: the game goes on while an automatic save is written.
    std::array<Summary, 4> packed_;
};

}  // namespace game
