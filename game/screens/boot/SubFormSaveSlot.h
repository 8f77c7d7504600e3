#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/turn/SaveManager.h"

#include <array>

namespace game {

class SubFormSaveSlot : public SubFormEx {
  public:
    static constexpr int kList = 6;
    static constexpr int SAVETYPE_AUTO = 0, SAVETYPE_NORMAL = 1;  // the rows
    struct Row {
        int saveIconFrame_ = 0;
        bool isNoData_ = true, isDarkButtons_ = false;
        SaveSummary save_{};
        Text playerName_{}, playTime_{}, money_{}, nodataText_{};
    };

    SubFormSaveSlot();

    int GetNowPage() const { return pageNum_ + 1; }

    std::array<Row, 2> rows_;
};

/// A page for each slot: its suspended game, which goes on at once, and its save, which opens the slot's
/// menu. Going back starts the title anew.
class SubFormSaveSlotSub : public SubFormSaveSlot {
  public:
    /// It tells of the failure when it has opened.
    explicit SubFormSaveSlotSub(Text failure = nullptr);

    /// Loads that file (see SaveSummary) behind a transition, unless a newer save of its slot is there and
    /// the player wants that. When it fails, this screen takes the place of `from` and says so.
    static void ContinueGame(SubFormEx& from, int file);
    /// In the place of `from`, after an error that has left no game.
    static void Recover(SubFormEx& from, const Text& failure);

    bool Update() override;
    void OnChangedPage(int pageNum) override;
    void OnCreateScrollList(ScrollList& list, int scrollListId) override;
    void UpdatePage() override;
    bool OnClick(Key::ID keyId) override;
    bool OnSelectedScrollList(int id) override;
    void OnFinish() override;

  private:
    /// isKept: goes back to the save that was set aside from there.
    static void Load(SubFormEx& from, int file, bool isKept = false);
    int GetFile(int row) const;

    Text failure_;
};

}  // namespace game
