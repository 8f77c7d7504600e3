#pragma once

#include "game/Prelude.h"

namespace game {

/// The secretary's advice to a player who leaves something lying: what helps most just now, at most once a
/// day, and never the same twice in a row.
class Advisor {
  public:
    /// Rows of the talks.
    enum Subject : int {
        NONE,
        RESTOCK = 319,
        ADDITION,
        CLERKS,
        REGISTER,
        LEVELS,
        DEVELOP,
        ADVERT,
        PARTNER,
        RACK,
        NOBODY
    };

    static void UpdateHour();
    /// That to which the order's addition should be raised.
    static int GetWantedAddition();
};

}  // namespace game
