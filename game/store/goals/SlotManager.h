#pragma once

#include "game/Prelude.h"

#include <vector>

namespace game {

class Building;

/// The slot machine that a full and charming shelf earns.
class SlotManager {
  public:
    static SlotManager& GetInstance();

    void Ch_IsSlotActivate(Building& b);
    /// The prizes that can come up, shuffled.
    std::vector<int> GetSlotIdList() const;
    void ExecuteScript(int id);
    void UpdateMonth();
};

}  // namespace game
