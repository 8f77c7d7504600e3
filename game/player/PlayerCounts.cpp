// Counts over what has been found, and lists of it.

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/Sums.h"

namespace game {
namespace {

/// Of value(row) over the found rows of a table.
template <class Table, class Value>
int SumFound(const Table& table, const std::vector<bool>& found, Value value) {
    // Answers questions about stores, areas, customers, products and models by walking the tables
    // in Data and checking each row against the found flags in PlayerData. SumFound and
    // BestFoundProduct serve the functions that look at found rows only, and use a row's id_ as
    // the index into the flags. CountProductsBy and GetTotalProductType count over the whole
    // table, found or not. The functions change no game state; GetProductList hands out pointers
    // into Data::productData, not copies.
    int sum = 0;
    for (const auto& row : table)
        sum += found[row.id_] ? value(row) : 0;
    return sum;
}

int BestFoundProduct(const std::vector<bool>& found, int (ProductData::*value)() const) {
    // Starting from 0 gives 0 when nothing is found, and no result below it.
    int best = 0;
    for (const ProductData& product : Data::productData) {
        if (found[product.id_]) best = std::max(best, (product.*value)());
    }
    return best;
}

int CountProductsBy(int ProductData::*column, int value, int comparer) {
    return std::ranges::count_if(Data::productData, [&](const ProductData& product) {
        const int own = product.*column;
        // The comparer is the index into this list, so the order must stay: with a value of 50,
        // comparer 2 counts the products at 50 or less and comparer 4 those at exactly 50.
        const bool holds[] = {own > value, own >= value, own <= value,
                              own < value, own == value, own != value};
        return Lib::CheckLength(holds, comparer) && holds[comparer];
    });
}

}  // namespace

int PlayerData::GetTotalStoreUnlock() const {
    return std::ranges::count(map_find_, true);
}

int PlayerData::GetTotalStoreOwned() const {
    return SaturatedInt(SumOver(-1, CountStores(), [&](int mapId) { return IsOpen(mapId); }));
}

int PlayerData::GetTotalAreaGoalPassed() const {
    return SumFound(Data::areaData, area_find, [](const AreaData& area) {
        // Counts goals, so an area can add 2. The rival's goal is left out where rival_ is -1, as
        // there is no rival to beat.
        return area.goal_passed_[AreaData::SALES] +
               (area.rival_ != -1 && area.goal_passed_[AreaData::RIVAL_WIN]);
    });
}

int PlayerData::GetAreaGoalCompltedNum() const {
    return SumFound(Data::areaData, area_find, [](const AreaData& area) {
        // Counts areas, each at most once: one with its sales goal passed but its rival unbeaten
        // adds 1 to the sum of goals above and 0 here.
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
        // A -1 in either column takes the product out of the count.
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
        // -1 looks at every store, any other number at that one alone; a number without a store
        // gives 0.
        if (mapId != -1 && mapId != store) continue;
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

// --- Products and models -----------------------------------------------------------------------------------

bool PlayerData::Ch_ProductUnlock(int productId) const {
    // A found product is still locked until the shelf type it belongs to is found as well.
    return port::At(product_find, productId) && port::At(shelfType_find, Data::productData[productId].type_);
}

int PlayerData::GetTotalProductType() {
    return std::ranges::count(Data::typeData, TypeData::IDEA_CATEGORY_PRODUCT, &TypeData::ideaCategory_);
}

std::vector<ProductData*> PlayerData::GetProductList(bool /*caller*/) const {
    // The settings 1 to 15 stand for the types 0 to 14, so 3 lists type 2. Any other setting lists
    // all types.
    const bool filtered = sort_productList >= 1 && sort_productList <= 15;
    std::vector<ProductData*> list;
    for (ProductData& product : Data::productData) {
        if (Ch_ProductUnlock(product.id_) && (!filtered || product.type_ == sort_productList - 1))
            list.push_back(&product);
    }
    // Products with equal names keep their order from the table, so the list does not jump between
    // calls.
    std::ranges::stable_sort(list, {}, [](const ProductData* product) { return product->name_.View(); });
    return list;
}

int PlayerData::GetSellableProductNum(int mapId, const ChipModel& model, bool excludeNowSelling) const {
    return std::ranges::count_if(Data::productData, [&](const ProductData& product) {
        // The shift binds tighter than the &, so temperature 2 tests the bit of value 4 in the
        // model's flags. The store matters only with excludeNowSelling, and the search there
        // compares addresses, which works because the store's list points to the rows of
        // Data::productData.
        return product_find[product.id_] &&
               IListExtension::IndexOf(model.sellProductType_, product.type_) != -1 &&
               (model.flag_temperature_ & 1 << product.temperature_) != 0 &&
               !(excludeNowSelling && IListExtension::IndexOf(port::At(sellProduct_, mapId), &product) != -1);
    });
}

int PlayerData::GetNewAvailableProductNum(const ChipModel& model) const {
    int count = 0;
    for (const ProductData& product : Data::productData) {
        // Adds how often the product's type occurs among the model's types, so a type listed twice
        // counts its product twice.
        if (product_find[product.id_] && product.Check2(ProductData::FLAG2_NEW_PRODUCT))
            count += std::ranges::count(model.SellTypes(), product.type_);
    }
    return count;
}

bool PlayerData::IsCanAddChipMaxStock(int chipId) const {
    const int held = port::At(chipModel_stock, chipId);
    // An unlimited stock has nothing to be added to it, so the answer is no.
    if (held == ChipModel::BULID_UNLIMIT) return false;
    // A facility may be added whatever its number; other types only below their limit.
    return Data::chipModel[chipId].type_ == ChipModel::TYPE_FACILITY || held < GetMaxChipModelStock(chipId);
}

int PlayerData::GetMaxChipModelStock(int chipId) const {
    const int held = port::At(chipModel_stock, chipId);
    // BULID_UNLIMIT is handed on as the maximum, so callers must test for it before they compare
    // it with a number.
    return held == ChipModel::BULID_UNLIMIT ? held : Data::chipModel[chipId].max_buildable_num_;
}

}  // namespace game
