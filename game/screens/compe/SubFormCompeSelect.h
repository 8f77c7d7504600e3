/*
 * Declares the list of open contests in two layers: a base with the rows that the layout reads,
 * and a working class that fills them and acts on a choice.
 */
#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class CompeData;

class SubFormCompeSelect : public SubFormEx {
  public:
    struct Row {
        bool HasIcon() const { return iconSebFrames_ != -1; }
        bool HasLastRank() const { return lastRanks_ != -1; }

        Text compeNames_, rewardNames_;
        // -1 stands for no icon and for no earlier rank.
        int iconSebFrames_ = -1, difficultySebFrames_ = 0, lastRanks_ = -1;
        bool showNewMark_ = false;
    };

    SubFormCompeSelect();
    bool IsEmpty() const { return rows_.empty(); }

    std::vector<Row> rows_;
};

/// The contests that are open. It closes when one has been entered.
class SubFormCompeSelectSub : public SubFormCompeSelect {
  public:
    SubFormCompeSelectSub();

    bool Update() override;
    bool OnSelectedScrollList(int id) override;

  private:
    // Runs parallel to rows_; the pointers are not owned.
    std::vector<CompeData*> compeList_;
};

}  // namespace game
