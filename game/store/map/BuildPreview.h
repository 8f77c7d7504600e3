#pragma once

#include "base/types/Location.h"
#include "game/Prelude.h"

#include <vector>

namespace game {

class ChipModel;

/// What the player is about to place or move, and the cells that would take it: the map shows them as a grid.
struct BuildPreview {
    ChipModel* buildModel_ = nullptr;
    std::vector<std::vector<bool>> buildPermissions_;  // [y][x]

    static BuildPreview& Current() {
        static BuildPreview preview;
        return preview;
    }
    /// False outside the map, too.
    bool IsPermitted(const Location& cell) const {
        const auto holds = [](const auto& list, int index) { return index >= 0 && index < std::ssize(list); };
        return holds(buildPermissions_, cell.Yi) && holds(buildPermissions_[cell.Yi], cell.Xi) &&
               buildPermissions_[cell.Yi][cell.Xi];
    }
};

}  // namespace game
