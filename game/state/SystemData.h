#pragma once

#include "framework/data/TfSystemData.h"
#include "game/state/SavedValue.h"

namespace game {

/// The record that outlives every game: settings, what the slots hold, records, and what a second playthrough
/// takes over. Its values are listed in SystemData.def and reached through `S::System`.
class SystemData : public TfSystemData {
  private:
    enum Place {
#define SAVED(kind, index, property, start) AT_##index,
#include "game/state/SystemData.def"
#undef SAVED
    };
    static constexpr saved::Kind kKinds[] = {
#define SAVED(kind, index, property, start) saved::kind,
#include "game/state/SystemData.def"
#undef SAVED
    };

  public:
#define SAVED(kind, index, property, start) static constexpr int index = saved::IndexOf(kKinds, AT_##index);
#include "game/state/SystemData.def"
#undef SAVED

    SystemData();
};

}  // namespace game
