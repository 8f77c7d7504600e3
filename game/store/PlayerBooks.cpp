// The books, the counters, and counts over what has been found.

#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/MonthFigures.h"
#include "game/player/PlayerData.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/map/MapManager.h"

namespace game {
namespace {

// Books to the current year and month of one store. With `benefit` the value goes into two lines:
// 500 adds 500 to its category and 500 to REPORTTYPE_BENEFIT, on the same side. A caller that
// books to REPORTTYPE_BENEFIT itself must pass false, or the value counts twice.
void Book(PlayerState& player, int mapId, int side, std::int64_t value, int category, bool benefit) {
    PlayerState::YearBook& book = port::At(player.player_income_, mapId)[PlayerState::REPORTYEAR_CURRENT];
    const int month = CElapsedTime::GetMonth();
    Accumulate(port::At(book, category)[month][side], value);
    if (benefit) Accumulate(book[PlayerState::REPORTTYPE_BENEFIT][month][side], value);
}

/// Of cell(store, month).
template <class Cell>
std::int64_t SumCells(int mapId, int month, Cell cell) {
    // Either index may be -1 for all, independently of the other: store 1 with month -1 gives the
    // whole year of store 1. Both levels go through SumOver, so partial sums saturate and another
    // index out of range throws.
    return SumOver(mapId, CountStores(), [&](int store) {
        return SumOver(month, kMonths, [&](int each) { return cell(store, each); });
    });
}

/// The income of the found stores in four months; yearOf(month) says which year's.
template <class YearOf>
std::int64_t SalesOfYear(const PlayerState& player, int mapId, YearOf yearOf) {
    return SumCells(mapId, -1, [&](int store, int month) {
        // Only the plus side is read, so costs booked as minus don't lower the result. A store
        // that isn't found counts as 0, even when it is asked for by its id.
        const auto& sales = player.player_income_[store][yearOf(month)][PlayerState::REPORTTYPE_BENEFIT];
        return player.map_find_[store] ? sales[month][PlayerState::REPORT_PLUS] : 0;
    });
}

void CountThisMonth(PlayerState::MonthlyCounter& counter, int mapId, int amount) {
    Accumulate(port::At(counter, mapId)[CElapsedTime::GetMonth()], amount);
}

int ReadCounter(const PlayerState::MonthlyCounter& counter, int month, int mapId) {
    // Summed in 64 bits and narrowed once at the end: three cells of 1,000,000,000 give
    // 2,147,483,647 instead of a wrapped number.
    return SaturatedInt(SumCells(mapId, month, [&](int store, int each) { return counter[store][each]; }));
}

/// Of value(row) over the found rows of a table.
template <class Table, class Value>
int SumFound(const Table& table, const std::vector<bool>& found, Value value) {
    // A value that is a bool adds 0 or 1, so the same function counts rows and sums numbers. Row
    // ids must be valid indices of `found`.
    int sum = 0;
    for (const auto& row : table)
        sum += found[row.id_] ? value(row) : 0;
    return sum;
}

int BestFoundProduct(const std::vector<bool>& found, int (ProductData::*value)() const) {
    // Starts at 0, which is the answer when nothing is found, and also when all values are
    // negative.
    int best = 0;
    for (const ProductData& product : Data::productData) {
        if (found[product.id_]) best = std::max(best, (product.*value)());
    }
    return best;
}

// Counts over the whole table, found or not. The comparer is an index into the six results: 0 is
// greater, 1 at least, 2 at most, 3 less, 4 equal, 5 unequal. So value 50 with comparer 1 counts
// products that have 50 or more.
int CountProductsBy(int ProductData::*column, int value, int comparer) {
    return std::ranges::count_if(Data::productData, [&](const ProductData& product) {
        const int own = product.*column;
        const bool holds[] = {own > value, own >= value, own <= value,
                              own < value, own == value, own != value};
        // The check must stand before the index; a comparer that it refuses counts no product.
        return Lib::CheckLength(holds, comparer) && holds[comparer];
    });
}

}  // namespace

// --- The books ---------------------------------------------------------------------------------------------

void PlayerData::AddReportMonthPlus(int mapId, std::int64_t value, int category, bool benefit) {
    Book(*this, mapId, REPORT_PLUS, value, category, benefit);
}

void PlayerData::AddReportMonthMinus(int mapId, std::int64_t value, int category, bool benefit) {
    Book(*this, mapId, REPORT_MINUS, value, category, benefit);
}

void PlayerData::Invest(std::int64_t price, int category) {
    AppData::SubMoney(price);
    // Booked without `benefit`, so an investment shows in its category but not in the benefit
    // line.
    AddReportMonthMinus(S::CurrentMapId, price, category, false);
}

std::int64_t PlayerData::GetInvestments(int month) const {
    // Over all stores, for one month or, with -1, for the whole current year. Only these two
    // categories count, so an Invest under another one doesn't appear here.
    return port::SaturatingAdd(GetMonthlyReportInfo(REPORTTYPE_CLERK_HIRE, REPORT_MINUS, month, -1),
                               GetMonthlyReportInfo(REPORTTYPE_ELSE, REPORT_MINUS, month, -1));
}

std::int64_t PlayerData::GetMonthlyReportInfo(int category, int side, int month, int mapId) const {
    return SumCells(mapId, month, [&](int store, int each) {
        // SumCells checks the store and the month, but not the category and the side, hence the
        // two At.
        return port::At(port::At(player_income_[store][REPORTYEAR_CURRENT], category)[each], side);
    });
}

std::int64_t PlayerData::GetAnnualSales(int mapId, int startMonth) const {
    // With a startMonth this is a year that runs back from it: for 2, months 0 to 2 come from the
    // current book and the later ones from the previous. With -1 all come from the current book.
    return SalesOfYear(*this, mapId, [&](int month) {
        return startMonth == -1 || month <= startMonth ? REPORTYEAR_CURRENT : REPORTYEAR_PREVIOUS;
    });
}

std::int64_t PlayerData::GetLastYearAnnualSales(int mapId) const {
    return SalesOfYear(*this, mapId, [](int) { return REPORTYEAR_PREVIOUS; });
}

// The extremes only widen here: each starts from what it held, and a figure that has left the
// three years doesn't take its value back. The overall best is raised last, since it builds on the
// new three-year best.
void PlayerData::CalculateMonthlyProfit() {
    for (const MonthFigures& month : ThreeYearFigures()) {
        const int profit = SaturatedInt(month.Profit());
        three_years_best_profit_ = std::max(three_years_best_profit_, profit);
        three_years_worst_profits_ = std::min(three_years_worst_profits_, profit);
    }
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
    // Comes after the count, so that this visit is already in the counter.
    UpdateBestMonthlyCustomerCome(mapId);
}

void PlayerData::RegistSellProductNum(int mapId, int num) {
    // Checks mapId before the next line uses it as a plain index, so the two must keep this order.
    CountThisMonth(monthly_allProduct_sell_num_, mapId, num);
    Accumulate(overall_allProduct_sell_num_[mapId], num);
}

void PlayerData::RegistProductSales(int mapId, int sales) {
    // As with the number sold, the monthly counter comes first because it checks mapId.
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
    // For -1 the sum over all stores.
    return SumOf(overall_allProduct_sell_num_, mapId);
}

std::int64_t PlayerData::GetOverallProductSales(int mapId) const {
    return SumOf(overall_allProduct_sales_, mapId);
}

void PlayerData::AddProductMonthlyParamUpgrade(int param, int value) {
    // The table has a row for each month and in it a column for each parameter.
    Accumulate(port::At(port::At(product_monthly_param_upgrade_, S::Month()), param), value);
}

void PlayerData::AddProductOverallParamUpgrade(int param, int value) {
    Accumulate(port::At(product_overall_param_upgrade_, param), value);
}

int PlayerData::GetProductMonthlyParamUpgrade(int param) const {
    // A param of -1 gives the sum over all parameters; so it does in the annual and overall
    // figures.
    return SaturatedInt(SumOf(port::At(product_monthly_param_upgrade_, S::Month()), param));
}

int PlayerData::GetProductAnnualParamUpgrade(int param) const {
    // The outer sum runs over all months, the inner one picks the parameter or sums them all.
    return SaturatedInt(
        SumOver(-1, kMonths, [&](int month) { return SumOf(product_monthly_param_upgrade_[month], param); }));
}

int PlayerData::GetProductOverallParamUpgrade(int param) const {
    return SaturatedInt(SumOf(product_overall_param_upgrade_, param));
}

void PlayerData::IncreaseEnterStoreRate(int duration, int rate) {
    // Duration and rate are raised separately, so two calls can mix: 10 with rate 5, then 3 with
    // rate 20, leave 10 with rate 20. A weaker call never shortens or lowers what is running.
    customerEnterStoreRateOffsetTime_ = std::max(customerEnterStoreRateOffsetTime_, duration);
    customerEnterStoreRateOffset_ = std::max(customerEnterStoreRateOffset_, rate);
}

// --- Counts ------------------------------------------------------------------------------------------------

int PlayerData::GetTotalStoreUnlock() const {
    return std::ranges::count(map_find_, true);
}

int PlayerData::GetTotalStoreOwned() const {
    // IsOpen gives a bool, which SumOver adds as 0 or 1.
    return SaturatedInt(SumOver(-1, CountStores(), [&](int mapId) { return IsOpen(mapId); }));
}

int PlayerData::GetTotalAreaGoalPassed() const {
    return SumFound(Data::areaData, area_find, [](const AreaData& area) {
        // An area adds 0, 1 or 2. Without a rival (-1) its flag for the win is left out, so such
        // an area adds 1 at most.
        return area.goal_passed_[AreaData::SALES] +
               (area.rival_ != -1 && area.goal_passed_[AreaData::RIVAL_WIN]);
    });
}

int PlayerData::GetAreaGoalCompltedNum() const {
    return SumFound(Data::areaData, area_find, [](const AreaData& area) {
        // Here an area counts once, when all its goals are passed. One with a rival and only the
        // sales goal passed adds 1 to GetTotalAreaGoalPassed but 0 here; without a rival the sales
        // goal is enough.
        return area.goal_passed_[AreaData::SALES] &&
               (area.rival_ == -1 || area.goal_passed_[AreaData::RIVAL_WIN]);
    });
}

int PlayerData::GetTotalRegularCustomer() const {
    return SumFound(Data::customerData, customer_find, [](const CustomerData& customer) {
        return customer.regular_info_ == CustomerData::CUSTOMER_ID_REGULAR;
    });
}

int PlayerData::GetTotalProductFind() const {
    return std::ranges::count(product_find, true);
}

int PlayerData::GetTotalProductDevelop() const {
    return SumFound(Data::productData, product_find, [](const ProductData& product) {
        // A -1 in either column keeps a product out of the count, though it is found.
        return product.moneyChallenge_ != -1 && product.challenge_difficult_ != -1;
    });
}

int PlayerData::GetMaxProductQuality() const {
    return BestFoundProduct(product_find, &ProductData::GetQuality);
}

int PlayerData::GetMaxProductCharm() const {
    return BestFoundProduct(product_find, &ProductData::GetCharm);
}

int PlayerData::GetMaxSellingProductQuality(int mapId) const {
    int best = 0;
    for (int store = 0; store < CountStores(); store++) {
        // An id that fits no store matches nothing and gives 0, where the sums above would throw.
        if (mapId != -1 && mapId != store) continue;
        // Entries are used without a test for null, so the lists must hold none.
        for (const ProductData* product : sellProduct_[store])
            best = std::max(best, product->GetQuality());
    }
    return best;
}

int PlayerData::GetTotalProductChangedName() const {
    const int count = SumFound(Data::productData, product_find, [](const ProductData& product) {
        return product.Check2(ProductData::FLAG2_CHANGE_NAME);
    });
    Trace(u"Total product changed name ", count);
    return count;
}

int PlayerData::GetTotalQualifyProductByPopularity(int value, int comparer) {
    const int count = CountProductsBy(&ProductData::popularity_, value, comparer);
    Trace(u"Quality by Popular ", count);
    return count;
}

int PlayerData::GetTotalQualifyProductBySubject(int value, int comparer) {
    const int count = CountProductsBy(&ProductData::subject_, value, comparer);
    Trace(u"Quality by Subject ", count);
    return count;
}

int PlayerData::GetTotalSoldOut() {
    return MapManager::GetInstance().SumBuildings(S::CurrentMapId, [](const Building& b) {
        // Counts shelves of the current store that have a product set, aren't just being set, are
        // out of stock and have no restock left. The order matters for the reader only: all five
        // must hold, so an empty shelf with one restock left isn't counted.
        return b.IsShelf() && !b.IsNowProductSetting() && !b.isNoProductSetShelf() && b.isOutOfStockShelf() &&
               b.monthly_restockLeft_ < 1;
    });
}

}  // namespace game
