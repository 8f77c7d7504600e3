#pragma once

#include "game/save/SaveData.h"
#include "game/save/SystemData.h"

namespace game {

/// The saved values of the game that is played: `S::Money -= price`, `S::System::BgmLevel = 3`.
struct S : saved::Accessors<SaveData> {
#define SAVED(kind, index, property, start) \
    static constexpr saved::kind##Of<SaveData, SaveData::index> property{};
#include "game/save/SaveData.def"
#undef SAVED

    struct System : saved::Accessors<SystemData> {
#define SAVED(kind, index, property, start) \
    static constexpr saved::kind##Of<SystemData, SystemData::index> property{};
#include "game/save/SystemData.def"
#undef SAVED
    };
};

}  // namespace game
