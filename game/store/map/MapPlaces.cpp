// Where customers and clerks can go.

#include "framework/route/RouteMap.h"
#include "game/shell/Util.h"
#include "game/store/map/GameMap.h"
#include "game/store/people/BreakRoom.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"

#include <limits>

namespace game {
namespace {

// Answers where people in one store can go, by filtering the map's spawn points, buildings and
// floor chips afresh on each call. The list queries hand back pointers to everything that passes,
// in the order of the source list. The single-place queries draw one at random from what passes
// and give null when nothing does. Nothing here reserves a place, so two calls in a row can give
// the same one until a caller changes the state that the filters read.
template <class T>
T* AnyOrNull(const std::vector<T*>& list) {
    return list.empty() ? nullptr : IListExtension::Random(list);
}

/// The way off the map beside a way onto it, or null.
const Building* ExitBeside(const GameMap& map, const Building& entry) {
    // Scans the nine cells around the entry from high xi to low, and the first exit met wins.
    // Beside an entry at (4, 4), an exit at (5, 3) is taken before one at (3, 3).
    for (int xi = entry.xi_ + 1; xi >= entry.xi_ - 1; xi--) {
        for (int yi = entry.yi_ - 1; yi <= entry.yi_ + 1; yi++) {
            const Building* building = map.GetBuildingFromLocation(xi, yi);
            if (building && building->Type() == ChipModel::TYPE_SPAWN_OUT) return building;
        }
    }
    return nullptr;
}

}  // namespace

Building* GameMap::GetSpawnPointIn() const {
    // A copy, because the points that aren't ways in are struck from it and spawnPoints_ has to
    // keep them.
    std::vector<Building*> entries = spawnPoints_;
    std::erase_if(entries, [](const Building* point) { return point->Type() != ChipModel::TYPE_SPAWN_IN; });
    return AnyOrNull(entries);
}

// Without a near exit all exits qualify, with one only that exit does. notNearbyOnly turns this
// round: it wants exits that differ from the near one in both xi and yi, so with the near one at
// (10, 4) an exit at (10, 20) is refused. It also needs a near exit to compare with, and gives
// null without one.
Building* GameMap::GetSpawnPointOut(Human& human, const Building* spawnPointIn, bool notNearbyOnly) const {
    const Building* nearby = spawnPointIn ? ExitBeside(*this, *spawnPointIn) : nullptr;
    std::vector<Building*> exits;
    std::ranges::copy_if(spawnPoints_, std::back_inserter(exits), [&](const Building* point) {
        if (point->Type() != ChipModel::TYPE_SPAWN_OUT) return false;
        if (notNearbyOnly) return nearby && point->xi_ != nearby->xi_ && point->yi_ != nearby->yi_;
        return !nearby || point == nearby;
    });
    if (exits.empty()) return nullptr;
    // Only exits this human has a way to are drawn from, so the result can be null though the map
    // has exits.
    const auto reachable = human.GetPassableBuildings(exits, std::numeric_limits<int>::max());
    return reachable.empty() ? nullptr : static_cast<Building*>(IListExtension::Random(reachable).Building);
}

std::vector<Building*> GameMap::GetToiletList() const {
    return FindBuildings([](const Building& b) { return b.Type() == ChipModel::TYPE_TOILET; });
}

std::vector<Building*> GameMap::GetAvailableToilet() const {
    return FindBuildings(
        [](const Building& b) { return b.Type() == ChipModel::TYPE_TOILET && b.isFreeSpace(); });
}

std::vector<Building*> GameMap::GetBreakRoomList() const {
    return FindBuildings([](const Building& b) { return b.Type() == ChipModel::TYPE_BREAK_ROOM; });
}

BreakRoom* GameMap::GetBreakRoom(int xi, int yi) const {
    // Also checks for null, since a room may have no parent building.
    const auto isThere = [&](const auto& thing) { return thing && thing->xi_ == xi && thing->yi_ == yi; };
    for (const Ref<BreakRoom>& room : breakRoom_) {
        // A room answers to its own cell and to its parent building's, so either pair of
        // coordinates finds it.
        if (isThere(room) || isThere(room->parentBuilding_)) return room.Get();
    }
    return nullptr;
}

std::vector<Building*> GameMap::GetAvailableEatBuilding(RouteType routeType) const {
    using enum RouteType;
    return FindBuildings([&](const Building& b) {
        // The chip's own kind is worked out first and then compared: an indoor chip counts as
        // IndoorOnly, so it passes for IndoorOnly and Both but not for OutdoorOnly.
        return b.Type() == ChipModel::TYPE_FACILITY && b.Model()->proc_id_ == ChipModel::CHIP_USESPACE_EAT &&
               !b.IsRival() &&
               (routeType == Both ||
                routeType == (b.Check(ChipModel::FLAG_INDOOR) ? IndoorOnly : OutdoorOnly)) &&
               b.isFreeSpace();
    });
}

std::vector<Building*> GameMap::GetStockableBuilding(bool emptyOnly) const {
    return FindBuildings([&](const Building& b) {
        if (b.monthly_restockLeft_ <= 0 || b.IsRival() || !(b.IsShelf() || b.IsRegister())) return false;
        // An id of -1 means that no clerk has the building in charge. One that is taken is left
        // out, so that two clerks don't go to fill it.
        if (b.inChargeClerkId_ != -1 || b.IsNowProductSetting()) return false;
        for (int slot = 0; slot < b.totalSellProduct_; slot++) {
            // One slot is enough. With emptyOnly, a slot that needs restocking but still holds 3
            // doesn't count, while one at 0 does.
            if (b.NeedsRestock(slot) && (!emptyOnly || b.stock[slot] <= 0)) return true;
        }
        return false;
    });
}

std::vector<MapChip*> GameMap::GetGarbagChip(GarbageManager::GARBAGE_FIND_TYPE type) const {
    using enum GarbageManager::GARBAGE_FIND_TYPE;
    std::vector<MapChip*> chips;
    std::ranges::copy_if(floorList_, std::back_inserter(chips), [&](const MapChip* chip) {
        // A chip with a present counts as PRESENT and not as GARBAGE, but HasGarbage must be true
        // for either. Chips already being cleaned are left out whatever the type.
        return chip->HasGarbage() && !chip->flag_.Has(MapChip::FLAG_CLEAN_ON_PROCESS) &&
               (type == ALL || type == (chip->HasPresent() ? PRESENT : GARBAGE));
    });
    if (chips.empty()) return chips;
    // Another clerk is on its way there. One that isn't on its way has the place where it stands for a
    // target.
    for (const Ref<Clerk>& clerk : HumanManager::GetInstance().GetClerkList(MapId(), true, true)) {
        if (const PointF goal = clerk->GetTargetPoint(); goal && goal != clerk->Position)
            std::erase(chips, GetMapChip(goal.X, goal.Y));
    }
    return chips;
}

// Picks a chip without garbage from the nine cells around mc, mc's own included. A building rules
// out just the one cell at its Lxi_ and Tyi_; its other cells can still be chosen.
MapChip* GameMap::GetNextNearMapchip(const MapChip& mc) const {
    std::vector<MapChip*> free;
    std::ranges::copy_if(floorList_, std::back_inserter(free), [&](const MapChip* chip) {
        const Building* building = chip->GetBuilding();
        return std::abs(chip->Xi() - mc.Xi()) <= 1 && std::abs(chip->Yi() - mc.Yi()) <= 1 &&
               !chip->HasGarbage() &&
               !(building && building->Lxi_ == chip->Xi() && building->Tyi_ == chip->Yi());
    });
    return AnyOrNull(free);
}

}  // namespace game
