#pragma once

#include "base/port/Text.h"
#include "base/types/Location.h"
#include "game/Prelude.h"

#include <span>

namespace game {

class Building;
class ChipModel;
class MapChip;

/// What the player builds in the store that is shown: what may stand where, what it costs, and the deeds
/// themselves, which pay and bring the store's totals up to date. Whoever orders one has asked before.
class Construction {
  public:
    // --- Rules --------------------------------------------------------------------------------------------

    /// With its anchor, the lowest of its cells, there. `moved` isn't in its own way.
    static bool IsBuildPossible(const ChipModel& model, const Location& anchor, int frame,
                                const Building* moved = nullptr);
    /// Not onto walls either.
    static bool CanMoveTo(const Building& moved, const Location& anchor, int frame);
    static bool CanReplace(const MapChip* mc);
    /// What goes when the cell is demolished: the walls at the front stand on what the player has laid.
    static const ChipModel* GetDemolished(const MapChip& chip);
    /// Why the store can't do without it; else null.
    static Text WhyIndispensable(const MapChip& chip);
    /// In ideas; nothing in a tutorial.
    static int BuildCost(const ChipModel& model);

    // --- Deeds --------------------------------------------------------------------------------------------

    /// Null for what is no building.
    static Building* Build(const ChipModel& model, const Location& anchor, int frame);
    /// On those of the cells that take it.
    static void Lay(const ChipModel& model, std::span<MapChip* const> cells);
    static void Move(Building& building, const Location& to, int frame);
    static void Demolish(MapChip& chip);
    /// What was laid there of this model, which costs nothing.
    static void TakeUp(int modelId, std::span<MapChip* const> cells);
};

}  // namespace game
