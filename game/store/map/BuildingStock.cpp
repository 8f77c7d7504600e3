// Goods come by a delivery into the back room, from there onto the slots, and what is left is thrown away.

#include "base/text/Language.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/business/SpRackManager.h"
#include "game/store/map/MapChip.h"
#include "game/store/map/Purchasing.h"
#include "game/store/people/Customer.h"

namespace game {
namespace {

/// Whether test(slot) holds for a slot with a product, of a row or for -1 of all.
template <class Test>
bool AnyFilledSlot(const Building& building, int row, Test test) {
    // Row -1 makes one stretch of all slots. With 3 columns and 5 slots, row 1 starts at 3 and
    // ends at 5, so a last row that is cut short is not overrun.
    const int columns = row == -1 ? building.totalSellProduct_ : building.GetSellProductColumn();
    const int first = std::max(row, 0) * columns;
    for (int slot = first; slot < std::min(first + columns, building.totalSellProduct_); slot++) {
        if (building.sellProductId[slot] != -1 && test(slot)) return true;
    }
    return false;
}

bool KeepsStock(const Building& building) {
    // A rival's shelf passes even with no product set, because isNoProductSetShelf() answers false
    // for it.
    return (building.IsShelf() || building.IsRegister()) && !building.isNoProductSetShelf();
}

}  // namespace

// --- What it holds -----------------------------------------------------------------------------------------

std::vector<ProductData*> Building::GetSellingProductList() const {
    std::vector<ProductData*> products;
    // Empty slots are skipped, so a place in this list is not a slot number. A product set in two
    // slots is listed twice.
    for (const int productId : sellProductId) {
        if (productId != -1) products.push_back(&Data::productData[productId]);
    }
    return products;
}

int Building::CountEmptySellProduct() const noexcept {
    return std::ranges::count(sellProductId, -1);
}

bool Building::isNoProductSetShelf(int row) const {
    if (const MapChip* chip = GetMapChip(); chip && chip->isRival()) return false;
    return !AnyFilledSlot(*this, row, [](int) { return true; });
}

bool Building::isOutOfStockShelf(int row) const {
    // A shelf or row with no product at all counts as out of stock too.
    return !AnyFilledSlot(*this, row, [&](int slot) { return stock[slot] > 0; });
}

bool Building::IsFullShelf(bool ignoreStock) const {
    return IsShelf() && CountEmptySellProduct() == 0 && (ignoreStock || stock == stock_max);
}

bool Building::IsDuplicateSellProduct(const Customer& human) const {
    // True when the customer has bought all that is sold here, and also when nothing is set, since
    // no slot is then left to object.
    return !AnyFilledSlot(*this, -1,
                          [&](int slot) { return !human.IsAlreadyBoughtProduct(sellProductId[slot]); });
}

bool Building::CanApplyItem(const ItemData& item) const {
    return AnyFilledSlot(*this, -1, [&](int slot) {
        return Data::productData[sellProductId[slot]].type_ == item.productType_;
    });
}

bool Building::HasItemReward() const {
    return AnyFilledSlot(*this, -1, [&](int slot) {
        // A product without a known reward gives null here and is passed over.
        const ItemData* reward = Data::itemData.Find(Data::productData[sellProductId[slot]].soldReward_);
        return reward && reward->isRewardReady();
    });
}

int Building::GetSignLift() const {
    if (equipmentId_ != -1) return 28;
    return IsShelf() && Model()->Check(ChipModel::FLAG_DRAW_STOCK) && isOutOfStockShelf() ? 24 : 10;
}

bool Building::NeedsRestock(int slot) const {
    // The check for a product comes first, and stock is then measured against stock_max on a scale
    // of 0 to 100. With 19 of 20 the slot stands at 95 and is refilled, with 20 of 20 it isn't.
    return port::At(sellProductId, slot) != -1 &&
           Util::RateConvert(stock[slot], 0, stock_max[slot], 0, 100, true) <= 95;
}

void Building::RemoveSellingProduct(int productId) {
    for (int slot = 0; slot < totalSellProduct_; slot++) {
        if (sellProductId[slot] != productId) continue;
        // The slot is emptied before the looks and bonuses are worked out, as they go by what is
        // still set. The loop runs on because the product may be in more than one slot.
        InitSellProduct(slot);
        SpRackManager::GetInstance().Ch_spRackMain(*this, -1, true);
        UpdateShelfAppearance();
        SetPlacementCharmBonus();
        SetParamData(true);
        Trace(u"Remove Product Id ", productId, u" at index ", slot);
    }
}

// --- How it flows ------------------------------------------------------------------------------------------

void Building::RestockProduct() {
    // Counts the round even if nothing is moved. Update_month() sets it back to 0.
    ++monthlyRestockCnt_;
    std::vector<int> low;
    for (int slot = 0; slot < totalSellProduct_; slot++) {
        if (!NeedsRestock(slot)) continue;
        Trace(u"Restock index ", slot);
        low.push_back(slot);
    }
    if (low.empty() || monthly_restockLeft_ <= 0) return;
    // The share is rounded up: 10 units for 3 low slots give (10 - 1) / 3 + 1 = 4, and the slots
    // get 4, 4 and 2. Rounded down, units would stay behind while slots still had room.
    const int share = (monthly_restockLeft_ - 1) / static_cast<int>(low.size()) + 1;
    for (const int slot : low) {
        // A slot takes no more than its gap, its share and what is left in the back room. The
        // floor of 0 keeps a slot that is over its limit from handing goods back.
        const int units = std::max(std::min({stock_max[slot] - stock[slot], share, monthly_restockLeft_}), 0);
        stock[slot] += units;
        monthly_restockLeft_ -= units;
    }
}

int Building::GetMonthlyPurchaseNum() const {
    // Without Auto there is nothing to work out: Manual gives the number that was set, and another
    // mode orders nothing.
    if (S::CurrentPurchaseMode() != PurchaseMode::Auto)
        return S::CurrentPurchaseMode() == PurchaseMode::Manual ? monthly_purchase_ : 0;
    // In month 0 the month before is the last of the old year. Its sales are in row 1, so
    // Update_year() must have moved them there first.
    const int lastMonth = (S::Month() + kMonths - 1) % kMonths;
    const int sold = port::At(report_month_sellCount[lastMonth == kMonths - 1 ? 1 : 0], lastMonth);
    const int wanted =
        SaturatedInt(S::AutoPurchaseAdditionNum() - SumOf(stock) + sold - monthly_restockLeft_);
    // Rounded down to tens. With 60 sold, an addition of 20, 35 on the slots and 8 in the back
    // room, 37 are wanted and 30 ordered. Fewer than 10 become 0.
    const int ordered = std::max(wanted, 0) / 10 * 10;
    if (Config::DEBUG)
        Trace(u"[", xi_, u",", yi_, u"] 入荷数 = (", sold, u" + ", S::AutoPurchaseAdditionNum(), u") - (",
              SumOf(stock), u" + ", monthly_restockLeft_, u") = ", ordered);
    return ordered;
}

Text Building::GetMonthlyPurchaseText(bool withUnit) const {
    if (S::CurrentPurchaseMode() == PurchaseMode::Auto) return u"おまかせ";
    const Text number = AppData::CommaSeparate(monthly_purchase_);
    return withUnit ? Language::LT(u"<0>個", number) : number;
}

void Building::Proc_productUpkeep() {
    if (!KeepsStock(*this)) return;
    // Noted before the delivery changes the back room, and also when nothing is delivered.
    monthly_stockBeforeRestock_ = monthly_restockLeft_;
    monthly_deliveredPurchase_ = GetMonthlyPurchaseNum();
    // The number ordered is the level to fill up to: with 30 left and 50 ordered, 20 come.
    if (monthly_restockLeft_ >= monthly_deliveredPurchase_)
        return Trace(u"monthly_restockLeft_  is more than monthly_purchase : do noting");
    const int units = std::min(monthly_deliveredPurchase_ - monthly_restockLeft_, Define::SHELF_MAX_PURCHASE);
    monthly_restockLeft_ += units;
    // Units are not told apart by product here, so each costs the average of the slots' prices.
    const std::int64_t price = std::int64_t{GetPurchaseAverage()} * units;
    Trace(xi_, u" : ", yi_, u" total restock ", units, u" payment ", price);
    Pay(price, PlayerData::REPORTTYPE_PRODUCT);
}

int Building::DisposeStock() {
    if (!KeepsStock(*this)) return 0;
    // The lambda below adds to this count, so it must start from 0.
    lastMonthDisposalNum_ = 0;
    const auto dispose = [&](int& units) {
        const int waste = CalcStockDisposalNum(units);
        units = std::max(units - waste, 0);
        Accumulate(lastMonthDisposalNum_, waste);
    };
    // Each slot and the back room are rounded down on their own. At a rate of 10 percent, two
    // slots of 9 lose nothing, while one of 18 would lose 1.
    std::ranges::for_each(stock, dispose);
    dispose(monthly_restockLeft_);
    return lastMonthDisposalNum_;
}

int Building::CalcStockDisposalNum(int stock) {
    // The product is taken in 64 bits so that a large stock can't overflow. A negative stock
    // counts as 0.
    return static_cast<int>(std::max<std::int64_t>(stock, 0) * GetStockDisposalRate() / 100);
}

int Building::GetStockDisposalRate() {
    // The clamp keeps the rate between 0 and STOCK_DISPOSAL_RATE, however large the reduction is.
    return Define::STOCK_DISPOSAL_RATE -
           std::clamp(S::StockDisposalDownRate(), 0, Define::STOCK_DISPOSAL_RATE);
}

}  // namespace game
