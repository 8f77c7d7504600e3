#include "game/store/map/Purchasing.h"

#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/store/map/Building.h"

namespace game {

std::int64_t EmergencyPurchase::GetPrice(const Building& shelf) {
    return std::int64_t{shelf.GetPurchaseAverage()} * kUnits * 3 / 2;
}

void EmergencyPurchase::Buy(Building& shelf) {
    const std::int64_t price = GetPrice(shelf);
    AppData::SubMoney(price);
    shelf.monthly_restockLeft_ = port::SaturatingAdd(shelf.monthly_restockLeft_, kUnits);
    PlayerData::GetInstance().AddReportMonthMinus(shelf.MapId(), price, PlayerData::REPORTTYPE_PRODUCT, true);
}

}  // namespace game
