// What a building earns and costs.

#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/map/Building.h"

namespace game {

// The special racks' income is summed over all rows and cut by kRows, and that same share is added
// whichever slot is asked for. The sum is narrowed before the floor of 0, so a loss shows as 0.
int Building::GetIncome(int slot) const {
    return std::max(SaturatedInt(SumOf(income, slot) + SumOf(spIncomeSum_) / kRows), 0);
}

int Building::GetPurchase(int slot) const {
    return std::max(SaturatedInt(SumOf(purchase, slot)), 0);
}

// Unpriced slots are left out of the average. Slots at 100, 0 and 200 with an added product of 300
// give 600 / 3 = 200.
int Building::GetPurchaseAverage(const ProductData* add, const ProductData* remove) const {
    std::vector<int> prices;
    std::ranges::copy_if(purchase, std::back_inserter(prices), [](int price) { return price > 0; });
    if (add) prices.push_back(add->GetPurchase());
    if (remove) {
        // The match is by price, not by product, and one entry goes even if several slots cost the
        // same. A price that isn't found leaves the list as it is.
        if (const auto price = std::ranges::find(prices, remove->GetPurchase()); price != prices.end())
            prices.erase(price);
    }
    return prices.empty() ? 0 : static_cast<int>(SumOf(prices) / std::ssize(prices));
}

int Building::GetProductSettingPayment(SETTING_TYPE setType, int slot, int productId,
                                       bool fullPurchase) const {
    using enum SETTING_TYPE;
    // These settings buy nothing, so they cost nothing.
    if (setType == NONE || setType == REMOVE || setType == SWAP || productId == -1) return 0;
    if (!port::At(PlayerData::GetInstance().product_find, productId)) return 0;
    const ProductData& product = Data::productData[productId];
    // A plain ADDNEW pays for the gap in the slot at the slot's own price: 50 each with 5 of 20 in
    // stock is 750. Other cases pay for GetMaxStock() units at the product's price. The product is
    // worked out in 64 bits before SaturatedInt narrows it.
    const std::int64_t goods = setType == ADDNEW && !fullPurchase
                                   ? std::int64_t{port::At(purchase, slot)} * (stock_max[slot] - stock[slot])
                                   : std::int64_t{product.GetPurchase()} * GetMaxStock();
    return SaturatedInt(product.moneyChallenge_ + goods);
}

// Money and the player's report change together here, so a cost that goes through Pay can't miss
// one of them.
void Building::Pay(std::int64_t price, int category) const {
    AppData::SubMoney(price);
    PlayerData::GetInstance().AddReportMonthMinus(MapId(), price, category, true);
}

void Building::Proc_payment(int payment) const {
    Pay(payment, PlayerData::REPORTTYPE_PRODUCT_INIT);
}

void Building::Proc_purchase(int slot, bool fullPurchase) const {
    const ProductData& product = Data::productData[port::At(sellProductId, slot)];
    const std::int64_t units = stock_max[slot] - (fullPurchase ? 0 : stock[slot]);
    const std::int64_t cost = purchase[slot] * units + product.moneyChallenge_;
    Trace(u"[仕入れ+費用] ", product.name_, u" ", stock[slot], u"/", stock_max[slot], u" purchase ",
          purchase[slot], u" total ", cost);
    Pay(cost, PlayerData::REPORTTYPE_PRODUCT_INIT);
}

void Building::Proc_report(int sale) {
    Accumulate(report_month_plus[0][CElapsedTime::GetMonth()], sale);
    PlayerData::GetInstance().AddReportMonthPlus(MapId(), sale, PlayerData::REPORTTYPE_PRODUCT, true);
}

void Building::AddMonthlySellCount(int buyNum) {
    Accumulate(port::At(report_month_sellCount[0], S::Month()), buyNum);
}

void Building::Proc_upkeep() {
    if (MapId() != S::CurrentMapId() || !PlayerData::GetInstance().IsOpen(MapId())) return;
    // Pay writes to the player's report but not to the building's own, so that one is kept here.
    Accumulate(report_month_minus[0][CElapsedTime::GetMonth()], GetUpkeep());
    Pay(GetUpkeep(), PlayerData::REPORTTYPE_BUILDING);
}

void Building::Update_month() {
    Proc_upkeep();
    flag_.Clear(FLAG_REGIEQUIP_INIT_CHANGE, FLAG_MONTHLY_EMERGENCY_PURCHASE);
    monthlyRestockCnt_ = 0;
}

void Building::Update_year() {
    // Row 0 is the running year and row 1 the one before. What row 1 held is lost, and row 0
    // starts empty.
    for (Report* report : {&report_month_plus, &report_month_minus, &report_month_heart,
                           &report_month_customer, &report_month_sellCount})
        (*report)[1] = std::exchange((*report)[0], {});
}

int Building::GetReportMonth(int month) const {
    // A month of -1 means the present one.
    return port::At(report_month_plus[0], month == -1 ? S::Month() : month);
}

int Building::GetReportYear(int year) const {
    return SaturatedInt(SumOf(port::At(report_month_plus, year)) - SumOf(report_month_minus[year]));
}

}  // namespace game
