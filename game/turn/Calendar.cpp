// What happens when an hour, a week, a month or a year begins, in this order. Where several begin: week,
// hour, year, month.

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/events/SeasonEventManager.h"
#include "game/player/AppData.h"
#include "game/shell/MainScreen.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/Shorthand.h"
#include "game/store/StoreFigures.h"
#include "game/store/Topics.h"
#include "game/store/business/CompetitionManager.h"
#include "game/store/business/CustomerGroupManager.h"
#include "game/store/business/DemandManager.h"
#include "game/store/business/PRManager.h"
#include "game/store/business/PeddlerManager.h"
#include "game/store/business/SaleRankingManager.h"
#include "game/store/business/SeasonRankingManager.h"
#include "game/store/business/VehicleManager.h"
#include "game/store/goals/AchievementManager.h"
#include "game/store/goals/AnnualSalesManager.h"
#include "game/store/goals/SlotManager.h"
#include "game/store/people/Vehicle.h"
#include "game/turn/PlayerTime.h"

#include <span>

namespace game {
namespace {

// One row of a calendar table: act runs only when its condition holds. Plain function pointers let
// the tables be constexpr, so lambdas placed here can't capture anything.
struct Entry {
    bool (*when)();
    void (*act)();
};

// Each condition is tested just before its own act, not all of them up front. An act can therefore
// change what the conditions of later rows see, which makes the order of a table part of its
// logic.
void Turn(std::span<const Entry> entries) {
    for (const Entry& entry : entries) {
        if (entry.when()) entry.act();
    }
}

// Deduces the class from the type of a member pointer; the pointer itself isn't used. For a step
// inherited from a base, the language gives the base as Owner, so it is the base's GetInstance
// that is called.
template <class Owner, class Function>
Owner& GetOwner(Function Owner::*) {
    return Owner::GetInstance();
}

/// The own step of a manager, or of the player.
template <auto Step>
constexpr void (*kStep)() = [] { (GetOwner(Step).*Step)(); };

// --- When ------------------------------------------------------------------------------------------------

bool Always() {
    return true;
}

// Until the hour's end, S::Hour is the one before.
bool IsNewTimeZone() {
    return CElapsedTime::GetTimeZone(S::Hour) != CElapsedTime::GetTimeZone();
}

// Compares shifts, not hours, so it holds just in the hour in which the shift changes.
bool IsNewShift() {
    return CElapsedTime::GetShift(S::Hour) != CElapsedTime::GetShift();
}

// True at 0, 4, 8 and so on; midnight is one of these hours.
bool IsFourthHour() {
    return CElapsedTime::GetHour() % 4 == 0;
}

bool IsMidnight() {
    return CElapsedTime::GetHour() == 0;
}

// Weeks count from 0.
bool IsFirstWeek() {
    return CElapsedTime::GetWeek() == 0;
}

// PlayerStart::InitStore sets this mark for each store of a new game.
bool IsStoreFound() {
    return port::At(Player().map_find_, S::CurrentMapId);
}

// --- Hours -----------------------------------------------------------------------------------------------

void DrawCrowds() {
    Trace(u"-----Change time zone ------");
    for (int mapId = 0; mapId < CountStores(); mapId++) {
        // A store whose area isn't in the table keeps the limit it had.
        const AreaData* area = Data::areaData.Find(Player().GetAreaId(mapId));
        if (!area) continue;
        // Drawn anew for each store in every time zone. Until the first draw a store has the -1 of
        // PlayerStart::InitStore, except store 0, which gets its number in NewGame.
        Player().map_maxAppearCustomer_[mapId] = area->GetRandomAppearNum();
        Trace(u"Change max customer appear num to ", Player().map_maxAppearCustomer_[mapId]);
    }
}

// Goes from the single shelves to the store's total charm and then to the topic about charm, so
// that each step comes after the values it sums up have been renewed.
void RefreshShelves() {
    for (int mapId = 0; mapId < CountStores(); mapId++) {
        // An area id of -1 means that the store has no area, so there is nothing to refresh.
        if (Player().GetAreaId(mapId) == -1) continue;
        Trace(u"Update shelf parameter in Map id ", mapId);
        for (Building* shelf : Maps().GetShelfList(mapId, true))
            shelf->SetParamData(false);
        StoreFigures::UpdateMapShelfTotalCharm(mapId);
        Topics::UpdateMapTopic(mapId, PlayerData::TOPICTYPE::BUILDING_CHARM, true);
    }
}

// By now the clock stands in the new shift, while S::Hour still belongs to the one that ends.
void EndShift() {
    Trace(u"======== Update Shift ========");
    People().UpdateClerkShiftEnd();
    Player().flg_initClerkShiftStart = false;
}

void CheckAchievements() {
    AchievementManager::GetInstance().Update(true, AchievementManager::TermsCheckMode::AppearAndComplete);
}

void CheckAnnualSales() {
    // The exchange raises the flag and returns its old value. The first hour that finds it down
    // does the work, and later hours return here until something lowers it again.
    if (std::exchange(Player().flg_initAnnualSales, true)) return;
    Trace(u"> Update AnnualSales");
    AnnualSalesManager::GetInstance().UpdateHour();
}

// The counters of the seasons lie side by side, beginning with spring, so the season id is an
// offset from it: id 2 is the third counter. The units replace the old value and aren't added to
// it.
void SetDisposedUnits(int seasonId, int units) {
    S::ints()[SaveData::SAVEI_STOCK_DISPOSAL_NUM_SPRING + seasonId] = units;
}

// Covers the shelves of the current store only, unlike the deliveries, which go to every open
// store.
void DisposeStock() {
    int units = 0;
    for (Building* shelf : Maps().GetShelfList(S::CurrentMapId, true))
        Accumulate(units, shelf->DisposeStock());
    // Booked under the season that an offset of -1 gives. BeginSeason clears the counter of the
    // season without an offset, and the hourly turn comes before the monthly one.
    SetDisposedUnits(CElapsedTime::GetSeasonId(-1), units);
    // The tab parts the two values of the one message: the units with their commas, then the
    // disposal rate.
    MainScreen::ShowInfo(PopupData::STOCK_DISPOSAL,
                         Concat(AppData::CommaSeparate(units), u"\t", Building::GetStockDisposalRate()));
}

// The trucks still around are taken away before new ones appear, so they don't pile up from day to
// day. Each is freed of its task before it is disposed of.
void SendDeliveries() {
    VehicleManager& vehicles = VehicleManager::GetInstance();
    for (int mapId = 0; mapId < CountStores(); mapId++) {
        // A store that isn't open is passed over entirely: it gets no new trucks, and its old ones
        // aren't cleared either.
        if (!Player().IsOpen(mapId)) continue;
        for (const Ref<Vehicle>& truck :
             vehicles.GetVehicleList(VehicleManager::VEHICLE_TYPE::DELIVERY_TRUCK, mapId)) {
            truck->ClearTask();
            truck->Dispose();
        }
        vehicles.DeliveryAppear(mapId);
    }
}

// Counts the hours of the offset down and drops it with the last one. With 2 hours left, the first
// call leaves 1 and keeps the offset; the second leaves 0 and clears it. An offset set without
// hours is gone at the next call.
void EndEnterStoreRate() {
    int& hours = Player().customerEnterStoreRateOffsetTime_;
    if (hours > 0) --hours;
    if (hours < 1) Player().customerEnterStoreRateOffset_ = 0;
}

// Has to stay the last row of the hour. Earlier, it would make both hours equal, and the rows for
// a new time zone or shift would never run.
void NoteHour() {
    S::Hour = CElapsedTime::GetHour();
}

// Crowd limits and shelf values are renewed before the managers take their hour. At midnight the
// stock is disposed of before the new trucks are sent, so what they bring isn't part of it.
constexpr Entry kEachHour[] = {
    {IsNewTimeZone, DrawCrowds},
    {IsNewTimeZone, RefreshShelves},
    {IsNewShift, EndShift},
    {Always, kStep<&DemandManager::UpdateHour>},
    {IsFourthHour, CheckAchievements},
    {Always, CheckAnnualSales},
    {IsMidnight, DisposeStock},
    {IsMidnight, SendDeliveries},
    {Always, kStep<&PeddlerManager::UpdateHour>},
    {Always, kStep<&HumanManager::UpdateHour>},
    {Always, kStep<&SeasonEventManager::UpdateHour>},
    {Always, kStep<&CustomerGroupManager::UpdateHour>},
    {Always, kStep<&MapManager::UpdateHour>},
    {Always, EndEnterStoreRate},
    {Always, NoteHour},
};

// --- Weeks -----------------------------------------------------------------------------------------------

void MoveEconomy() {
    Player().Update_business();
    Trace(u"[BUSINESS] business_goalValue : ", Player().businessGoalValue_, u" business_value : ",
          Player().businessValue_, u" business_week : ", Player().businessWeek_, u" businessAdd_ : ",
          Player().businessAdd_);
}

// The week turns before the hour, so the visits are renewed before HumanManager takes the first
// hour of that week.
void RenewVisits() {
    for (CustomerData& customer : Data::customerData)
        customer.SetMonthlyCustomerComeLeft();
}

// Only the economy moves every week. The other rows wait for week 0, so the UpdateWeek steps
// called here don't run in the weeks between.
constexpr Entry kEachWeek[] = {
    {Always, MoveEconomy},
    {IsFirstWeek, RenewVisits},
    {IsFirstWeek, kStep<&PRManager::UpdateWeek>},
    {IsFirstWeek, kStep<&DemandManager::UpdateWeek>},
};

// --- Months ----------------------------------------------------------------------------------------------

void PayUpkeep() {
    for (Building* building : Maps().currentMap_().Buildings())
        building->Update_month();
}

// Only lowers the flags; nothing is paid here, and ReportUpkeep relies on that.
void RenewPayments() {
    Player().flg_initClerkSalary = Player().flg_initAreaShare = false;
}

/// Nothing else has been paid in the new month yet.
void ReportUpkeep() {
    const std::int64_t upkeep = Player().GetMonthlyReportInfo(
        PlayerData::REPORTTYPE_BENEFIT, PlayerData::REPORT_MINUS, CElapsedTime::GetMonth(), S::CurrentMapId);
    MainScreen::ShowInfo(PopupData::MAINTE_COST,
                         Concat(u"<co=ff0000>", AppData::GetYenText(upkeep), u"</co>"));
}

// Runs every month, not only when the season changes, so the current season's counter goes back to
// 0 each time.
void BeginSeason() {
    Player().flg_game.Clear(PlayerData::GAME_MONTHLY_DELIVERED, PlayerData::GAME_SHOW_MIDDLE_WINDOW);
    SetDisposedUnits(CElapsedTime::GetSeasonId(), 0);
    MainScreen::RedrawMap();
}

// PayUpkeep has to come before ReportUpkeep, which reads the costs back from the month's report,
// and nothing that pays may be put between them.
constexpr Entry kEachMonth[] = {
    {Always, kStep<&PlayerData::SetNowWeather>},
    {IsStoreFound, PayUpkeep},
    {Always, RenewPayments},
    {Always, kStep<&HumanManager::UpdateMonth>},
    {Always, ReportUpkeep},
    {Always, kStep<&CompetitionManager::UpdateMonth>},
    {Always, kStep<&RivalManager::UpdateMonth>},
    {Always, kStep<&SaleRankingManager::UpdateMonth>},
    {Always, kStep<&SeasonRankingManager::UpdateMonth>},
    {Always, kStep<&PRManager::UpdateMonth>},
    {Always, MapManager::UpdateMonth},
    {Always, kStep<&SlotManager::UpdateMonth>},
    {Always, BeginSeason},
};

// --- Years -----------------------------------------------------------------------------------------------

/// The area pays its shares by them, and its goal is judged by them.
void BookAnnualSales() {
    // Kept by area, not by store. A total too large for an int is clamped instead of wrapping
    // around.
    port::At(Player().annual_sales_, Player().CurrentArea().id_) =
        SaturatedInt(Player().GetAnnualSales(S::CurrentMapId));
    Player().flg_game.Set(PlayerData::GAME_ANNUAL_SALES_REGISTERED);
}

void TurnBooks() {
    PlayerData& p = Player();
    for (auto& years : p.player_income_) {
        // The oldest page is overwritten first, or the previous year would be lost. Pages of 30
        // (current), 20 (previous) and 10 (two years ago) become 0, 30 and 20; the 10 is dropped.
        // This is done for every store, whether it is shown or not.
        years[PlayerData::REPORTYEAR_TWO_YEARS_AGO] = years[PlayerData::REPORTYEAR_PREVIOUS];
        years[PlayerData::REPORTYEAR_PREVIOUS] = std::exchange(years[PlayerData::REPORTYEAR_CURRENT], {});
    }
    // The records of profit start again in years 1, 4, 7 and so on: for year 4, 3 % 3 is 0, while
    // for year 5, 4 % 3 is 1 and they stay.
    if ((S::Year() - 1) % 3 == 0) p.three_years_best_profit_ = p.three_years_worst_profits_ = 0;
    p.monthly_ideaGet_ = p.monthly_kPpointGet_ = p.monthly_customerCome_ = {};
    p.monthly_allProduct_sell_num_ = p.monthly_allProduct_sales_ = {};
    p.product_monthly_param_upgrade_ = {};
    for (Building* building : Maps().currentMap_().Buildings())
        building->Update_year();
    for (ProductData& product : Data::productData)
        product.monthly_sell_count_ = product.monthly_sales_ = {};
}

void RenewAnnualReport() {
    Player().flg_initAnnualReport = false;
}

// The sales have to be booked first, while the closing year still has its page, since TurnBooks
// empties it. The opponents are chosen before their scores are set, as in PlayerStart::NewGame.
constexpr Entry kEachYear[] = {
    {Always, BookAnnualSales},
    {Always, TurnBooks},
    {Always, RenewAnnualReport},
    {Always, kStep<&SaleRankingManager::UpdateYear>},
    {Always, kStep<&HumanManager::UpdateYear>},
    {Always, kStep<&AnnualSalesManager::UpdateYear>},
    {Always, kStep<&MapManager::UpdateYear>},
    {Always, SaleRankingManager::InitSaleRankingOpponentId},
    {Always, SaleRankingManager::InitSaleRankingOppnentScore},
};

}  // namespace

void PlayerTime::Update_hour() {
    Trace(u"-----Update hour-----");
    Turn(kEachHour);
}

void PlayerTime::Update_week() {
    Trace(u"UPDATE WEEK");
    Turn(kEachWeek);
}

// When a year begins as well, its turn has already been made, so the upkeep of the first month
// goes into the new page and not into the year just closed.
void PlayerTime::Update_month() {
    Trace(u"UPDATE MONTH");
    Turn(kEachMonth);
}

void PlayerTime::Update_year() {
    Trace(u"UPDATE YEAR");
    Turn(kEachYear);
}

}  // namespace game
