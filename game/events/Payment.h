#pragma once

#include "game/Prelude.h"

#include <cstdint>
#include <vector>

namespace game {

/// A sum that an event message tells of. The message's kind says of what.
struct Payment {
    int message = -1;  // of EventMsgData
    std::int64_t amount = 0;

    /// What a script's line of money, ideas, points or knowledge pays.
    static Payment Of(const std::vector<int>& line);

    /// Unless it rewards an achievement, the town hears of it.
    void Settle(bool isAchievement = false) const;
};

}  // namespace game
