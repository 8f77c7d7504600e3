// The books, the counters and their records.

#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/MonthFigures.h"
#include "game/player/PlayerData.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/Sums.h"

namespace game {
namespace {

// Writes the income and expense books and the monthly counters of each store, and sums them up for
// reports and records. Writers go through Book or CountThisMonth, which add to the current month
// of one store; readers go through SumCells, where a store or month of -1 stands for all.
// REPORTTYPE_BENEFIT is a total kept beside the categories: a value reaches it only if benefit is
// set, and the annual sales, the profits and the monthly sales record read nothing else.
void Book(PlayerState& player, int mapId, int side, std::int64_t value, int category, bool benefit) {
    PlayerState::YearBook& book = port::At(player.player_income_, mapId)[PlayerState::REPORTYEAR_CURRENT];
    const int month = CElapsedTime::GetMonth();
    Accumulate(port::At(book, category)[month][side], value);
    if (benefit) Accumulate(book[PlayerState::REPORTTYPE_BENEFIT][month][side], value);
}

/// Of cell(store, month).
template <class Cell>
std::int64_t SumCells(int mapId, int month, Cell cell) {
    return SumOver(mapId, CountStores(), [&](int store) {
        return SumOver(month, kMonths, [&](int each) { return cell(store, each); });
    });
}

/// The income of the found stores in four months; yearOf(month) says which year's.
template <class YearOf>
std::int64_t SalesOfYear(const PlayerState& player, int mapId, YearOf yearOf) {
    // The month is fixed at -1 to cover the whole year, so yearOf is asked for each month and can
    // mix two years in one sum.
    return SumCells(mapId, -1, [&](int store, int month) {
        const auto& sales = player.player_income_[store][yearOf(month)][PlayerState::REPORTTYPE_BENEFIT];
        // A store that is not found adds 0, whatever its books hold.
        return player.map_find_[store] ? sales[month][PlayerState::REPORT_PLUS] : 0;
    });
}

void CountThisMonth(PlayerState::MonthlyCounter& counter, int mapId, int amount) {
    Accumulate(port::At(counter, mapId)[CElapsedTime::GetMonth()], amount);
}

int ReadCounter(const PlayerState::MonthlyCounter& counter, int month, int mapId) {
    // The cells are added up in 64 bits and cut to the range of an int only at the end.
    return SaturatedInt(SumCells(mapId, month, [&](int store, int each) { return counter[store][each]; }));
}

}  // namespace

// --- The books ---------------------------------------------------------------------------------------------

void PlayerData::AddReportMonthPlus(int mapId, std::int64_t value, int category, bool benefit) {
    Book(*this, mapId, REPORT_PLUS, value, category, benefit);
}

void PlayerData::AddReportMonthMinus(int mapId, std::int64_t value, int category, bool benefit) {
    // The value is passed as a positive amount; the side makes it an expense, and
    // MonthFigures::Profit does the subtracting.
    Book(*this, mapId, REPORT_MINUS, value, category, benefit);
}

void PlayerData::Invest(std::int64_t price, int category) {
    AppData::SubMoney(price);
    // The last argument keeps the price out of REPORTTYPE_BENEFIT: it shows up in its own category
    // of the current store but does not lower the monthly profit.
    AddReportMonthMinus(S::CurrentMapId, price, category, false);
}

std::int64_t PlayerData::GetMonthlyReportInfo(int category, int side, int month, int mapId) const {
    // Only the current year is read, so a month later than the present one gives what that year's
    // book holds for it so far.
    return SumCells(mapId, month, [&](int store, int each) {
        return port::At(port::At(player_income_[store][REPORTYEAR_CURRENT], category)[each], side);
    });
}

std::int64_t PlayerData::GetAnnualSales(int mapId, int startMonth) const {
    return SalesOfYear(*this, mapId, [&](int month) {
        // With a startMonth of 1, months 0 and 1 come from the current year and the later ones
        // from the previous year, which makes a full year ending at that month. With -1 all come
        // from the current year.
        return startMonth == -1 || month <= startMonth ? REPORTYEAR_CURRENT : REPORTYEAR_PREVIOUS;
    });
}

std::int64_t PlayerData::GetLastYearAnnualSales(int mapId) const {
    return SalesOfYear(*this, mapId, [](int) { return REPORTYEAR_PREVIOUS; });
}

void PlayerData::CalculateMonthlyProfit() {
    // The last entry is the current month with what it has booked so far, so an unfinished month
    // takes part in the best and the worst as well.
    for (const MonthFigures& month : ThreeYearFigures()) {
        const int profit = SaturatedInt(month.Profit());
        three_years_best_profit_ = std::max(three_years_best_profit_, profit);
        three_years_worst_profits_ = std::min(three_years_worst_profits_, profit);
    }
    // This record follows the best of the three years and is never lowered here.
    player_best_profit = std::max(player_best_profit, three_years_best_profit_);
}

// --- Counters ----------------------------------------------------------------------------------------------

void PlayerData::RegistIdeaGet(int mapId, int num) {
    CountThisMonth(monthly_ideaGet_, mapId, num);
}

void PlayerData::RegistKPointGet(int mapId, int num) {
    CountThisMonth(monthly_kPpointGet_, mapId, num);
}

void PlayerData::RegistCustomerCome(int mapId) {
    CountThisMonth(monthly_customerCome_, mapId, 1);
    // Has to follow the counting, since the record is compared with the counter that was just
    // raised.
    UpdateBestMonthlyCustomerCome(mapId);
}

void PlayerData::RegistSellProductNum(int mapId, int num) {
    // mapId must name one store here, as it is used as an index; -1 for all stores is understood
    // only by the reading functions.
    CountThisMonth(monthly_allProduct_sell_num_, mapId, num);
    Accumulate(overall_allProduct_sell_num_[mapId], num);
}

void PlayerData::RegistProductSales(int mapId, int sales) {
    CountThisMonth(monthly_allProduct_sales_, mapId, sales);
    Accumulate(overall_allProduct_sales_[mapId], sales);
}

int PlayerData::GetIdeaGet(int month, int mapId) const {
    return ReadCounter(monthly_ideaGet_, month, mapId);
}

int PlayerData::GetKPointGet(int month, int mapId) const {
    return ReadCounter(monthly_kPpointGet_, month, mapId);
}

int PlayerData::GetCustomerComeNum(int month, int mapId) const {
    return ReadCounter(monthly_customerCome_, month, mapId);
}

int PlayerData::GetSellProductNum(int month, int mapId) const {
    return ReadCounter(monthly_allProduct_sell_num_, month, mapId);
}

int PlayerData::GetProductSales(int month, int mapId) const {
    return ReadCounter(monthly_allProduct_sales_, month, mapId);
}

std::int64_t PlayerData::GetOverallSellProductNum(int mapId) const {
    return SumOf(overall_allProduct_sell_num_, mapId);
}

std::int64_t PlayerData::GetOverallProductSales(int mapId) const {
    return SumOf(overall_allProduct_sales_, mapId);
}

void PlayerData::AddProductMonthlyParamUpgrade(int param, int value) {
    Accumulate(port::At(port::At(product_monthly_param_upgrade_, S::Month()), param), value);
}

void PlayerData::AddProductOverallParamUpgrade(int param, int value) {
    Accumulate(port::At(product_overall_param_upgrade_, param), value);
}

int PlayerData::GetProductMonthlyParamUpgrade(int param) const {
    return SaturatedInt(SumOf(port::At(product_monthly_param_upgrade_, S::Month()), param));
}

int PlayerData::GetProductAnnualParamUpgrade(int param) const {
    // All months are added before the cut to an int, so that a single large month does not distort
    // the sum.
    return SaturatedInt(
        SumOver(-1, kMonths, [&](int month) { return SumOf(product_monthly_param_upgrade_[month], param); }));
}

int PlayerData::GetProductOverallParamUpgrade(int param) const {
    return SaturatedInt(SumOf(product_overall_param_upgrade_, param));
}

void PlayerData::IncreaseEnterStoreRate(int duration, int rate) {
    // Duration and rate are raised separately and never added up: a rate of 10 for 50 followed by
    // a rate of 20 for 30 leaves a rate of 20 for 50.
    customerEnterStoreRateOffsetTime_ = std::max(customerEnterStoreRateOffsetTime_, duration);
    customerEnterStoreRateOffset_ = std::max(customerEnterStoreRateOffset_, rate);
}

// --- Records -----------------------------------------------------------------------------------------------

void PlayerData::UpdateBestSales(int income) {
    player_best_regi_sales_ = std::max(player_best_regi_sales_, income);
}

void PlayerData::UpdateBestMonthlySales() {
    // The record is held against the month of the current store alone, not against all stores
    // together.
    player_best_monthly_sales_ = std::max(
        player_best_monthly_sales_,
        SaturatedInt(GetMonthlyReportInfo(REPORTTYPE_BENEFIT, REPORT_PLUS, S::Month, S::CurrentMapId)));
}

void PlayerData::UpdateBestMonthlyCustomerCome(int mapId) {
    player_best_monthly_customerCome_ =
        std::max(player_best_monthly_customerCome_, GetCustomerComeNum(S::Month, mapId));
}

}  // namespace game
