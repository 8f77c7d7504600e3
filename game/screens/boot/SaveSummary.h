#pragma once

#include "game/shell/Prelude.h"

#include <cstdint>
#include <optional>

namespace game {

/// What the system's record tells of a saved game. Files 0 and 1 are the two slots' saves by hand, 2 and 3
/// their automatic ones.
struct SaveSummary {
    static constexpr int kSlots = 2;

    /// None when there is nothing to continue.
    static std::optional<SaveSummary> Read(int file);
    /// The file itself stays until the next save. Throws, and forgets nothing, when that can't be stored.
    static void Forget(int file);

    int year, season, hour;
    Text storeName;
    std::int64_t money;
};

}  // namespace game
