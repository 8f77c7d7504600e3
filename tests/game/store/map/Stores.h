// Short ways to the stores and to what stands in them.
#pragma once

#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "game/store/map/MapManager.h"
#include "tests/support/game/GameFixture.h"

namespace game::stores {

constexpr int kSmallShelf = 440, kBaskets = 420;

inline PlayerData& Player() {
    return PlayerData::GetInstance();
}
inline MapManager& Maps() {
    return MapManager::GetInstance();
}
inline GameMap& Shown() {
    return Maps().currentMap_();
}

/// Without the updates that belong to it.
inline void SetClock(int year, int month, int hour, int frame = 0) {
    S::Year = year;
    S::ElapsedTime = month * CElapsedTime::MONTH_FRAME + hour * CElapsedTime::HOUR_FRAME + frame;
    S::Month = month;
    S::Week = CElapsedTime::GetWeek();
    S::Hour = hour;
}

/// So many cells from the lot's far corner.
inline Building& Place(int modelId, int dx, int dy, int frame = -1) {
    GameMap& map = Shown();
    const int xi = map.Lot.Range().X + dx, yi = map.Lot.Range().Y + dy;
    EXPECT_EQ(map.GetBuildingFromLocation(xi, yi), nullptr) << "the cell is taken";
    map.Build(modelId, xi, yi, frame == -1 ? Data::chipModel[modelId].frame_ : frame, true);
    Building& building = Checked(map.GetBuildingFromLocation(xi, yi));
    building.SetBuildingLeftTopLocation();
    building.building_number = MapManager::GetBuildingNumber(building);
    building.Init();
    return building;
}

/// The first products of the table on its first slots, with these stocks.
inline void Stock(Building& shelf, const std::vector<int>& stocks) {
    for (int slot = 0; slot < std::ssize(stocks); slot++) {
        port::At(shelf.sellProductId, slot) = slot;
        shelf.stock[slot] = stocks[slot];
    }
    shelf.SetPlacementCharmBonus();
    shelf.SetParamData(true);
}

}  // namespace game::stores
