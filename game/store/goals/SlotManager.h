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
    /// For that shelf's turn at the machine.
    void HandOver(int slotId, Building& b);
    void UpdateMonth();
};

}  // namespace game
