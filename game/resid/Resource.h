#pragma once

#include "base/resources/ResourceManager.h"
#include "game/Prelude.h"
#include "game/resid/Package.h"

namespace game {

/// The game's packages, each null until it is loaded, and the numbers of their files in the resource store.
struct Resource {
#define F(name, record)                      \
    static inline Ref<ResourceManager> name; \
    static constexpr int record = static_cast<int>(Res::Package::name) - 1;
    GAME_PACKAGES(F)
#undef F

    /// Gives the files their record numbers.
    static void Regist();
    static constexpr int RecordOf(Res::Package package) noexcept {
        return static_cast<int>(package) - 1;
    }
    static Ref<ResourceManager>& Slot(Res::Package package);
    /// Replaces what the slot holds, at once and on this thread.
    static void Load(Res::Package package);
    static void DisposeAll();
};

}  // namespace game
