#pragma once

#include "game/Prelude.h"

#include <array>
#include <cstdint>
#include <vector>

namespace game {

/// What a finished playthrough leaves in the system record. Each list has an entry for every slot of its
/// table as it is now.
struct CarryOver {
    /// Of the game that is played.
    static CarryOver Collect();
    /// From the system record. Rows that it lacks have the values of a new game.
    static CarryOver Read();
    /// Into the system record.
    void Write() const;

    std::vector<bool> productFound, rackFound, layoutFound;
    std::vector<int> productLv;

    std::vector<int> clerkExp;
    std::vector<bool> clerkInContract, clerkFound;
    std::array<std::vector<int>, 3> clerkPlan;  // by parameter
    std::vector<Text> clerkNickname;

    std::vector<std::int64_t> money, ideas, points;  // one each
    std::vector<int> allianceGauge;
    std::vector<bool> itemFound;
    std::vector<int> itemCount;  // of a sample: the copies earned
    std::vector<bool> rewardTaken;

    std::vector<bool> regular;
    std::array<std::vector<int>, 4> dreamProduct;  // by dream
    std::vector<Text> customerNickname;

    std::vector<int> modelLv;
    std::vector<int> templates, templateRacks;  // by model, template, then slot or row
};

}  // namespace game
