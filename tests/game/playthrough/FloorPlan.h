#pragma once

#include "base/types/Location.h"
#include "game/data/Data.h"
#include "tests/game/playthrough/Memory.h"

#include <optional>

namespace game::playthrough {

/// Where a careful player puts things in and around the store that is shown.
class FloorPlan {
  public:
    explicit FloorPlan(Memory& memory) : memory_(memory) {}

    /// The anchor's cell. None when it would bar a way wherever it stood.
    std::optional<Location> FindCell(const ChipModel& model) const;
    /// The game didn't let it be built there.
    void Avoid(const Location& cell);

  private:
    bool IsAvoided(const Location& cell) const;
    std::optional<Location> FindIndoors(const ChipModel& model) const;
    std::optional<Location> FindOutdoors(const ChipModel& model) const;

    Memory& memory_;
};

}  // namespace game::playthrough
