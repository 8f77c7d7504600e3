/*
 * Holds what a staff list by shift shows: MAX_SHIFT * SHIFT_COLUMN = 24 seats in one flat array,
 * one name text and one salary text per shift, and a total.
 */
#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class SubFormClerkAllList : public SubFormEx {
  public:
    static constexpr int MAX_SHIFT = 4, SHIFT_COLUMN = 6, kSeatList = 77;
    struct Seat {
        bool IsTaken() const { return clerkId_ != -1; }

        // -1 marks an empty seat, and a seat starts that way.
        int clerkId_ = -1;
        Text clerkName_;  // its level
        bool showTrophy_ = false;
    };

    SubFormClerkAllList();

    void OnDrawClerk(const OnDrawData& d);

    std::array<Seat, MAX_SHIFT * SHIFT_COLUMN> seats_;
    std::array<Text, MAX_SHIFT> shiftText_, salaryText_;
    Text totalSalary_;
};

/// Who works which shift in this store, and what that costs.
class SubFormClerkAllListSub : public SubFormClerkAllList {
  public:
    bool Init() override;
    bool OnSelectedScrollList(int id) override;

  private:
    void UpdateClerkList();
};

}  // namespace game
