#pragma once

#include "game/screens/base/SubFormEx.h"

#include <vector>

namespace game {

class ItemData;

class SubFormGetTreasure : public SubFormEx {
  public:
    struct Row {
        int itemImgIds_ = 0;
        Text itemNames_;
    };

    SubFormGetTreasure();

    int GetButtonAlpha() const { return customerNum_ < 1 ? 128 : 255; }

    std::vector<Row> rows_;
    int customerNum_ = 0;  // who can take one
};

/// The samples that the player has just collected, and the way to the customers who may get them.
class SubFormGetTreasureSub : public SubFormGetTreasure {
  public:
    explicit SubFormGetTreasureSub(std::vector<ItemData*> items) : items_(std::move(items)) {}

    bool Init() override;
    bool OnSelectedScrollList(int /*id*/) override { return false; }
    bool OnTouch(Key::ID keyId) override;

  private:
    std::vector<ItemData*> items_;
};

}  // namespace game
