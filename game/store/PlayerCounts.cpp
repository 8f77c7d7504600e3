// Counts over what has been found.

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/map/MapManager.h"

namespace game {
namespace {

/// Of value(row) over the found rows of a table.
template <class Table, class Value>
int SumFound(const Table& table, const std::vector<bool>& found, Value value) {
    // A value that returns a bool adds 1 for true, so the same helper counts rows as well as
    // adding up numbers.
    int sum = 0;
    // The flags are looked up by the row's id_, not by its position, so they must reach the
    // highest id in the table.
    for (const auto& row : table)
        sum += found[row.id_] ? value(row) : 0;
    return sum;
}

int BestFoundProduct(const std::vector<bool>& found, int (ProductData::*value)() const) {
    // Starts from 0, which is also the answer when nothing is found; a negative value never comes
    // out.
    int best = 0;
    for (const ProductData& product : Data::productData) {
        if (found[product.id_]) best = std::max(best, (product.*value)());
    }
    return best;
}

// Counts over the whole product table, found or not. The comparer is a place in the list below: 0
// is >, 1 is >=, 2 is <=, 3 is <, 4 is == and 5 is !=. With value 3 and comparer 2, products whose
// column is 3 or less are counted.
int CountProductsBy(int ProductData::*column, int value, int comparer) {
    return std::ranges::count_if(Data::productData, [&](const ProductData& product) {
        const int own = product.*column;
        const bool holds[] = {own > value, own >= value, own <= value,
                              own < value, own == value, own != value};
        // The length check must come first, as it keeps a comparer outside 0 to 5 from reading
        // past the list. Such a comparer counts nothing.
        return Lib::CheckLength(holds, comparer) && holds[comparer];
    });
}

}  // namespace

int PlayerData::GetTotalStoreUnlock() const {
    return std::ranges::count(map_find_, true);
}

int PlayerData::GetTotalStoreOwned() const {
    // The -1 asks for all stores, and an open one adds 1.
    return SaturatedInt(SumOver(-1, CountStores(), [&](int mapId) { return IsOpen(mapId); }));
}

int PlayerData::GetTotalAreaGoalPassed() const {
    return SumFound(Data::areaData, area_find, [](const AreaData& area) {
        // The two goals count separately, so an area with both passed adds 2. Without a rival
        // (rival_ of -1) only the sales goal can count.
        return area.goal_passed_[AreaData::SALES] +
               (area.rival_ != -1 && area.goal_passed_[AreaData::RIVAL_WIN]);
    });
}

int PlayerData::GetAreaGoalCompltedNum() const {
    return SumFound(Data::areaData, area_find, [](const AreaData& area) {
        // Here an area counts once, when nothing is left to pass. An area without a rival needs
        // just its sales goal.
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
        // In either column -1 means that there is no challenge, so both must be filled in.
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
    // Reads the lists kept by UpdateMapSellingProduct, so the result is as fresh as its last run.
    // With mapId -1 the stores are all compared; with nothing on sale the result is 0.
    int best = 0;
    for (int store = 0; store < CountStores(); store++) {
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

int PlayerData::GetTotalSoldOut() {
    return MapManager::GetInstance().SumBuildings(S::CurrentMapId, [](const Building& b) {
        // A shelf that is being set up or has no product is not sold out, merely unfilled. One
        // with a restock left this month is not counted either.
        return b.IsShelf() && !b.IsNowProductSetting() && !b.isNoProductSetShelf() && b.isOutOfStockShelf() &&
               b.monthly_restockLeft_ < 1;
    });
}

}  // namespace game
