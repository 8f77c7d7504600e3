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

    struct System : saved::Accessors<SystemData> {
#define SAVED(kind, index, property, start) \
    static constexpr saved::kind##Of<SystemData, SystemData::index> property{};
#include "game/state/SystemData.def"
#undef SAVED
    };
};

}  // namespace game
