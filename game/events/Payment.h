#pragma once

#include "game/Prelude.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace game {

/// A sum that an event message tells of. The message's kind says of what.
struct Payment {
    int message = -1;  // of EventMsgData
    std::int64_t amount = 0;

    /// What a line of a script pays; none for any other line.
    static std::optional<Payment> Of(const std::vector<int>& line);

    /// As a sign and a number: "<pic=idea>+8".
    Text Describe() const;
    /// Unless it rewards an achievement, the town hears of it.
    void Settle(bool isAchievement = false) const;
};

}  // namespace game
