/*
 * Buys extra restocks for a shelf at a raised price, and refills the shelves on the map manager's
 * list. Both work on a shelf's restock state: Buy raises the number left and CanFill requires at
 * least one.
 */
#include "game/store/map/Purchasing.h"

#include "game/data/SoundDefine.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/state/S.h"
#include "game/store/map/GameMap.h"
#include "game/store/map/MapManager.h"
#include "game/store/map/MyEffect.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"

namespace game {

std::int64_t EmergencyPurchase::GetPrice(const Building& shelf) {
    // Widened to 64 bits before multiplying, so the product can't overflow an int. Dividing last
    // loses the least: a product of 5 gives 15 / 2 = 7, not 6.
    return std::int64_t{shelf.GetPurchaseAverage()} * kUnits * 3 / 2;
}

void EmergencyPurchase::Buy(Building& shelf) {
    // Read once, so the sum taken from the money is the sum booked in the report of the shelf's
    // map.
    const std::int64_t price = GetPrice(shelf);
    AppData::SubMoney(price);
    // Stops at the largest value instead of wrapping around.
    shelf.monthly_restockLeft_ = port::SaturatingAdd(shelf.monthly_restockLeft_, kUnits);
    PlayerData::GetInstance().AddReportMonthMinus(shelf.MapId(), price, PlayerData::REPORTTYPE_PRODUCT, true);
}

bool BackRoom::CanFill(const Building& shelf) {
    return shelf.monthly_restockLeft_ >= 1 && shelf.isOutOfStockShelf() && !shelf.isNoProductSetShelf();
}

void BackRoom::RestockShelves() {
    MapManager& maps = MapManager::GetInstance();
    for (Building* shelf : maps.temp_restockableShelfList_) {
        shelf->RestockProduct();
        AppData::PlaySe(SoundDefine::Restock);
        MyEffect::AddRestock(shelf->GetMapChip()->X(), shelf->GetMapChip()->Y(), 0);
        // A shelf without a clerk is finished here.
        if (shelf->inChargeClerkId_ == -1) continue;
        if (const Ref<Clerk> clerk = HumanManager::GetInstance().GetClerk(shelf->inChargeClerkId_)) {
            // The clerk lets go of the shelf before the task is reset.
            clerk->inChargedBuildingUid_ = -1;
            clerk->InitChangeClerkTask();
        }
        // Cleared even if no clerk with that id was found.
        shelf->inChargeClerkId_ = -1;
    }
    maps.currentMap_().flag_.Put(GameMap::FLAG_HAS_RESOCKABLE_SHELF, false);
}

}  // namespace game
