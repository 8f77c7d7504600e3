// What happens each step, hour, week, month and year.

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/events/SeasonEventManager.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/business/CompetitionManager.h"
#include "game/store/business/CustomerGroupManager.h"
#include "game/store/business/DemandManager.h"
#include "game/store/business/PRManager.h"
#include "game/store/business/PeddlerManager.h"
#include "game/store/business/RivalManager.h"
#include "game/store/business/SaleRankingManager.h"
#include "game/store/business/SeasonRankingManager.h"
#include "game/store/business/VehicleManager.h"
#include "game/store/goals/AchievementManager.h"
#include "game/store/goals/AnnualSalesManager.h"
#include "game/store/goals/RegularRewardManager.h"
#include "game/store/goals/SlotManager.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/HumanManager.h"

namespace game {
namespace {

/// True on the step on which it reaches 0.
bool RunsOut(int& frames) {
    return frames > 0 && --frames == 0;
}

int FrameWithin(int span) {
    return static_cast<int>(S::ElapsedTime() % span);
}

int PercentWithin(int span) {
    return 100 * FrameWithin(span) / span;
}

/// From week * 100 + percent of the year's last month on.
bool IsYearEndDue(int point) {
    return CElapsedTime::GetMonth() == kMonths - 1 && CElapsedTime::GetWeek() == point / 100 &&
           PercentWithin(CElapsedTime::WEEK_FRAME) >= point % 100;
}

void SetDisposedUnits(int seasonId, int units) {
    S::ints()[SaveData::SAVEI_STOCK_DISPOSAL_NUM_SPRING + seasonId] = units;
}

}  // namespace

// --- Each step ---------------------------------------------------------------------------------------------

void PlayerData::Update(int /*add*/) {
    if (tBonus_jump.Update()) tBonus_jumpCnt = (tBonus_jumpCnt + 1) % 5;
    if (RunsOut(tmp_count_)) flg_game.Clear(GAME_SHOW_AVAILABLE_REGI_EQUIP);
    RunsOut(purchaseAnim_frame_);
    if (alt_layout_ != -1 && RunsOut(alt_layout_cnt_)) ResetMapAltLayOut();
    RewardCarriedOverRegulars();
    UpdateFever();
    UpdateBottomBarCustomerLog();
    UpdateRankUp();
}

/// Once the game has been opened: its script waits for the first check of the events.
void PlayerData::RewardCarriedOverRegulars() {
    if (carryOverRegularCustomer_l.empty() || !AppData::GetInstance().delayEvents_.empty() ||
        ScriptEvent::IsFirstExecEvent(EventData::GAME_START))
        return;
    RegularRewardManager& rewards = RegularRewardManager::GetInstance();
    for (CustomerData* customer : std::exchange(carryOverRegularCustomer_l, {})) {
        if (customer->regular_info_ == CustomerData::CUSTOMER_ID_REGULAR)
            ScriptEvent::ExecuteScript(customer->rewardExecScript_);
        customer->SetFlag2(CustomerData::FLAG2_ALREADY_REGULAR_BONUS_QUEUE);
        rewards.RegistRegularBonusQueue(customer->id_);
    }
    rewards.Ch_RegularBonus();
}

void PlayerData::ChangeMapAltLayout(int layoutId, int duration) {
    Trace(u"Change layout of all map to ", layoutId, u" duration ", duration);
    alt_layout_ = layoutId;
    alt_layout_cnt_ = duration;
    MainScreen::RedrawMap();
}

void PlayerData::ResetMapAltLayOut() {
    ChangeMapAltLayout(-1, 0);
}

// --- Hours -------------------------------------------------------------------------------------------------

void PlayerData::Update_hour() {
    Trace(u"-----Update hour-----");
    const int before = S::Hour, hour = CElapsedTime::GetHour();
    if (CElapsedTime::GetTimeZone(before) != CElapsedTime::GetTimeZone(hour)) ChangeTimeZone();
    if (CElapsedTime::GetShift(before) != CElapsedTime::GetShift(hour)) {
        Trace(u"======== Update Shift ========");
        HumanManager::GetInstance().UpdateClerkShiftEnd();
        flg_initClerkShiftStart = false;
    }
    DemandManager::GetInstance().UpdateHour();
    UpdateClerkTotalWill();
    if (hour % 4 == 0)
        AchievementManager::GetInstance().Update(true, AchievementManager::TermsCheckMode::AppearAndComplete);
    if (!std::exchange(flg_initAnnualSales, true)) {
        Trace(u"> Update AnnualSales");
        AnnualSalesManager::GetInstance().UpdateHour();
    }
    if (hour == 0) {
        DisposeStock();
        SendDeliveries();
    }
    PeddlerManager::GetInstance().UpdateHour();
    HumanManager::GetInstance().UpdateHour();
    SeasonEventManager::GetInstance().UpdateHour();
    CustomerGroupManager::GetInstance().UpdateHour();
    MapManager::GetInstance().UpdateHour();

    RunsOut(customerEnterStoreRateOffsetTime_);
    if (customerEnterStoreRateOffsetTime_ < 1) customerEnterStoreRateOffset_ = 0;
    S::Hour = hour;
}

void PlayerData::ChangeTimeZone() {
    Trace(u"-----Change time zone ------");
    for (int mapId = 0; mapId < kStores; mapId++) {
        const AreaData* area = Data::areaData.Find(GetAreaId(mapId));
        if (!area) continue;
        map_maxAppearCustomer_[mapId] = area->GetRandomAppearNum();
        Trace(u"Change max customer appear num to ", map_maxAppearCustomer_[mapId]);
    }
    for (int mapId = 0; mapId < kStores; mapId++) {
        if (GetAreaId(mapId) == -1) continue;
        Trace(u"Update shelf parameter in Map id ", mapId);
        for (Building* shelf : MapManager::GetInstance().GetShelfList(mapId, true))
            shelf->SetParamData(false);
        UpdateMapShelfTotalCharm(mapId);
        UpdateMapTopic(mapId, TOPICTYPE::BUILDING_CHARM, true);
    }
}

void PlayerData::DisposeStock() {
    int units = 0;
    for (Building* shelf : MapManager::GetInstance().GetShelfList(S::CurrentMapId, true))
        Accumulate(units, shelf->DisposeStock());
    SetDisposedUnits(CElapsedTime::GetSeasonId(-1), units);
    MainScreen::ShowInfo(PopupData::STOCK_DISPOSAL,
                         Concat(AppData::CommaSeparate(units), u"\t", Building::GetStockDisposalRate()));
    // The first delivery, which comes next, is explained with it.
    if (units > 0 && FirstTime(EVENT_ACT_INIT_DELIVERY)) ScriptEvent::ExecEvent(EventData::INIT_DELIVERY);
}

void PlayerData::SendDeliveries() {
    VehicleManager& vehicles = VehicleManager::GetInstance();
    for (int mapId = 0; mapId < kStores; mapId++) {
        if (!IsOpen(mapId)) continue;
        for (const Ref<Human>& truck :
             vehicles.GetVehicleList(VehicleManager::VEHICLE_TYPE::DELIVERY_TRUCK, mapId)) {
            truck->ClearTask();
            truck->Dispose();
        }
        vehicles.DeliveryAppear(mapId);
    }
}

// --- Weeks, months and years -------------------------------------------------------------------------------

void PlayerData::Update_week() {
    Trace(u"UPDATE WEEK");
    Update_business();
    Trace(u"[BUSINESS] business_goalValue : ", businessGoalValue_, u" business_value : ", businessValue_,
          u" business_week : ", businessWeek_, u" businessAdd_ : ", businessAdd_);
    if (CElapsedTime::GetWeek() != 0) return;
    for (CustomerData& customer : Data::customerData)
        customer.SetMonthlyCustomerComeLeft();
    PRManager::GetInstance().UpdateWeek();
    DemandManager::GetInstance().UpdateWeek();
}

void PlayerData::Update_priMiddleWindow() {
    ChangeWeather();
    SetBusinessValue_middleWindow();
    HumanManager::GetInstance().ClerkSalaryPayment();
}

void PlayerData::Update_month() {
    Trace(u"UPDATE MONTH");
    SetNowWeather();
    const int mapId = S::CurrentMapId;
    if (port::At(map_find_, mapId)) {
        for (Building* building : MapManager::GetInstance().GetMap(mapId).Buildings())
            building->Update_month();
    }
    flg_initClerkSalary = flg_initAreaShare = false;
    HumanManager::GetInstance().UpdateMonth();
    const std::int64_t upkeep =
        GetMonthlyReportInfo(REPORTTYPE_BUILDING, REPORT_MINUS, CElapsedTime::GetMonth(), mapId);
    MainScreen::ShowInfo(PopupData::MAINTE_COST,
                         Concat(u"<co=ff0000>", AppData::GetYenText(upkeep), u"</co>"));

    CompetitionManager::GetInstance().UpdateMonth();
    RivalManager::GetInstance().UpdateMonth();
    SaleRankingManager::GetInstance().UpdateMonth();
    SeasonRankingManager::GetInstance().UpdateMonth();
    PRManager::GetInstance().UpdateMonth();
    MapManager::UpdateMonth();
    SlotManager::GetInstance().UpdateMonth();
    flg_game.Clear(GAME_MONTHLY_DELIVERED, GAME_SHOW_MIDDLE_WINDOW);
    SetDisposedUnits(CElapsedTime::GetSeasonId(), 0);
    MainScreen::RedrawMap();
}

void PlayerData::Update_year() {
    Trace(u"UPDATE YEAR");
    BookAnnualSales();
    TurnBooks();
    for (Building* building : MapManager::GetInstance().currentMap_().Buildings())
        building->Update_year();
    for (ProductData& product : Data::productData)
        product.monthly_sell_count_ = product.monthly_sales_ = {};
    flg_initAnnualReport = false;

    SaleRankingManager::GetInstance().UpdateYear();
    HumanManager::GetInstance().UpdateYear();
    AnnualSalesManager::GetInstance().UpdateYear();
    MapManager::GetInstance().UpdateYear();
    InitSaleRankingOpponentId();
    InitSaleRankingOppnentScore();
}

/// The area pays its shares by them, and its goal is judged by them.
void PlayerData::BookAnnualSales() {
    port::At(annual_sales_, CurrentArea().id_) = SaturatedInt(GetAnnualSales(S::CurrentMapId));
    flg_game.Set(GAME_ANNUAL_SALES_REGISTERED);
}

void PlayerData::TurnBooks() {
    for (auto& years : player_income_) {
        years[REPORTYEAR_TWO_YEARS_AGO] = years[REPORTYEAR_PREVIOUS];
        years[REPORTYEAR_PREVIOUS] = std::exchange(years[REPORTYEAR_CURRENT], {});
    }
    if ((S::Year() - 1) % 3 == 0) three_years_best_profit_ = three_years_worst_profits_ = 0;
    monthly_ideaGet_ = monthly_kPpointGet_ = monthly_customerCome_ = {};
    monthly_allProduct_sell_num_ = monthly_allProduct_sales_ = {};
    product_monthly_param_upgrade_ = {};
}

// --- What is due -------------------------------------------------------------------------------------------

bool PlayerData::ChAnnualReport() {
    return IsYearEndDue(ANNUALREPORT);
}

bool PlayerData::Ch_AnnualSales() {
    return IsYearEndDue(ANNUALSALES);
}

bool PlayerData::Ch_seasonRanking() {
    return FrameWithin(CElapsedTime::MONTH_FRAME) + 1 == SEASONRANKING / 100 * CElapsedTime::WEEK_FRAME;
}

bool PlayerData::Ch_ClerkShiftStart() {
    return (CElapsedTime::GetHour() + 1) % 6 == 0 && PercentWithin(CElapsedTime::HOUR_FRAME) > 79;
}

bool PlayerData::Ch_ClerkSalary() {
    return CElapsedTime::GetHour() == 23 && PercentWithin(CElapsedTime::HOUR_FRAME) > 78;
}

bool PlayerData::Ch_AreaShareMoney() {
    constexpr int kMonth = CElapsedTime::MONTH_FRAME;
    const int thousandths = 1000 * FrameWithin(kMonth);
    return thousandths >= kMonth && thousandths <= 2 * kMonth;
}

}  // namespace game
