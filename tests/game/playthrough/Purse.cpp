/*
 * Works out what can be spent without touching what is owed or saved up. Wages, restocking and
 * upkeep come off the cash first, then a reserve and, from autumn on, the price of the next area;
 * ideas are held back for the move likewise. Everything is read afresh from the game's state, and
 * results may be negative.
 */
#include "tests/game/playthrough/Purse.h"

#include "game/player/PlayerData.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/HumanManager.h"
#include "tests/game/playthrough/Assortment.h"

namespace game::playthrough::purse {
namespace {

bool SavesForMove() {
    return NextArea() && S::Month() >= CElapsedTime::SEASON_ID::AUTUMN;
}

}  // namespace

const AreaData* NextArea() {
    // Null in the last area, which also ends the saving for a move.
    return Data::areaData.Find(PlayerData::GetInstance().CurrentArea().id_ + 1);
}

bool IsTruckDue() {
    return CElapsedTime::GetHour() < 2;
}

std::int64_t FreeMoney() {
    std::int64_t bills = HumanManager::GetInstance().GetClerkMonthlySalary();
    for (const Building* shelf : Shelves()) {
        const int units = shelf->report_month_sellCount[0].at(S::Month()) + S::AutoPurchaseAdditionNum;
        // Before two o'clock a shelf is charged for at least its whole monthly purchase, later
        // only for its sales and the addition: with 30 against 50 units, 50 and then 30.
        bills += std::int64_t{shelf->GetPurchaseAverage()} *
                 std::max(units, IsTruckDue() ? shelf->GetMonthlyPurchaseNum() : 0);
        bills += shelf->GetUpkeep();
    }
    return S::Money() - bills;
}

std::int64_t SpareMoney() {
    const PlayerData& player = PlayerData::GetInstance();
    // Adding kMonths keeps month 0 from giving -1; it wraps to the last month.
    const int yesterday = (S::Month() + kMonths - 1) % kMonths;
    const int units =
        std::max(player.GetSellProductNum(yesterday, -1), player.GetSellProductNum(S::Month(), -1));
    // The stricter of two estimates counts: 60 for each unit of the busier month, or the actual
    // bills.
    return std::min(S::Money() - 60 * units, FreeMoney()) - 60'000 -
           (SavesForMove() ? NextArea()->GetPrice() : 0);
}

std::int64_t SpareIdeas() {
    return S::Idea() - (SavesForMove() ? 5 * MapManager::GetInstance().GetTotalShelf(S::CurrentMapId) : 0);
}

}  // namespace game::playthrough::purse
