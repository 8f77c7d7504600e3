#pragma once

#include "game/state/SaveData.h"
#include "game/state/SystemData.h"

namespace game {

/// The saved values of the game that is played: `S::Money -= price`, `S::System::BgmLevel = 3`.
struct S : saved::Accessors<SaveData> {
#define SAVED(kind, index, property, start) \
    static constexpr saved::kind##Of<SaveData, SaveData::index> property{};
#include "game/state/SaveData.def"
#undef SAVED

    static inline saved::Unsaved Advice;            // the last that the secretary gave
    static inline saved::Unsaved AdviceDay;         // counted from the first year's spring
    static inline saved::Unsaved LastInterruption;  // by a screen that opened by itself; in total frames
    static inline saved::Unsaved CustomersTold;     // when customers last told their news; in total frames

    struct System : saved::Accessors<SystemData> {
#define SAVED(kind, index, property, start) \
    static constexpr saved::kind##Of<SystemData, SystemData::index> property{};
#include "game/state/SystemData.def"
#undef SAVED
    };
};

}  // namespace game
