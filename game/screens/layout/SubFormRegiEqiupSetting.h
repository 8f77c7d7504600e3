#pragma once

#include "game/screens/base/SubFormEx.h"

#include <array>
#include <vector>

namespace game {

class Building;

class SubFormRegiEqiupSetting : public SubFormEx {
  public:
    static constexpr int MAX_REGI = 6, MAX_SHIFT = 4;

    /// One register in one shift.
    struct Cell {
        bool showShift_ = false;  // there is a register
        Text equipNum_;
        int shift1SebFrame_ = 0;
        bool shift1IsClose_ = false;

        Text GetStatusText() const { return shift1IsClose_ ? Text(u"OFF") : Text(u"ON"); }
        Color GetStatusColor() const { return shift1IsClose_ ? Color(255, 0, 0) : Color(0, 176, 80); }
    };

    SubFormRegiEqiupSetting();

    std::array<Text, MAX_SHIFT> shiftText_;
    std::array<Cell, MAX_SHIFT * MAX_REGI> cells_;  // shift by shift
};

/// Turns the store's registers on and off for each shift. Every change holds at once.
class SubFormRegiEqiupSettingSub : public SubFormRegiEqiupSetting {
  public:
    bool Init() override;
    bool OnSelectedScrollList(int id) override;

  private:
    void UpdateRegiEquipList();

    std::vector<Building*> building_l_;
};

}  // namespace game
