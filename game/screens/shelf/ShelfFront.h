// What both screens show of a shelf from the front.
#pragma once

#include "game/Prelude.h"

#include <array>
#include <vector>

namespace game {

class Building;

struct ShelfSlot {
    bool IsFilled() const { return productId_ != -1; }

    int productId_ = -1;
    int img_ = -1;
    bool isMaxLv_ = false;
    int stock_ = 0;
    Text income_;
    bool showMove_ = false;  // it still stands on another shelf
};

std::vector<ShelfSlot> GetShelfSlots(const Building& shelf);
/// Of the window package: its special look, or its own.
int GetShelfImgId(const Building& shelf);
/// By row.
std::array<int, 3> CountSpRacks(const Building& shelf);

}  // namespace game
