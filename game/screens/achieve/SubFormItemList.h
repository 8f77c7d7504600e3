#pragma once

#include "game/screens/base/SubFormEx.h"

#include <vector>

namespace game {

class SubFormItemList : public SubFormEx {
  public:
    struct Row {
        int iconSebFrames_ = 0;
        Text itemNames_;
        int itemProcessions_ = 0;
        Text shelfStates_;
    };

    SubFormItemList();

    bool HasItems() const { return !rows_.empty(); }

    std::vector<Row> rows_;
};

/// The items for products that the player holds, and whether this store has a shelf for them.
class SubFormItemListSub : public SubFormItemList {
  public:
    bool Init() override;
    bool OnSelectedScrollList(int /*id*/) override { return false; }
};

}  // namespace game
