/*
 * Works out and carries out a level raise for the products of one shelf. GetChoices lists what can
 * be used, the choice goes to the constructor with the shelf, and the queries then give target
 * levels, cost and useful count. Pay has to come before Apply, because the cost is worked out from
 * the current levels and Apply changes them. RefreshStores belongs after Apply.
 */
#include "game/store/business/ProductUpgrade.h"

#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/Util.h"
#include "game/store/map/Building.h"
#include "game/store/map/MapManager.h"

namespace game {

std::vector<ItemData*> ProductUpgrade::GetChoices(const Building& shelf) {
    if (shelf.GetSellingProductList().empty()) return {};
    const PlayerData& player = PlayerData::GetInstance();
    std::vector<ItemData*> items;
    for (ItemData& item : Data::itemData) {
        if (item.itemType_ == ItemData::ITEMTYPE::FOR_PRODUCT && port::At(player.item_find, item.id_) &&
            player.item_procession[item.id_] > 0 && shelf.CanApplyItem(item))
            items.push_back(&item);
    }
    // Added without a stock test, so a shelf with products has a choice even when no item fits.
    items.push_back(&Data::itemData[ItemData::MONEY]);
    return items;
}

void ProductUpgrade::RefreshStores() {
    PlayerData& player = PlayerData::GetInstance();
    // All maps, because the level belongs to the product and other stores may sell it too.
    for (int mapId = 0; mapId < std::ssize(player.sellProductMaxQuality_); ++mapId)
        player.sellProductMaxQuality_[mapId] = player.GetMaxSellingProductQuality(mapId);
    MapManager& maps = MapManager::GetInstance();
    maps.UpdateMapBuildingParameter();
    maps.UpdateAreaGarbageCanDrop();
    maps.UpdateAreaNotCareRegiQueue();
}

// The item is kept by reference and must outlive this object. A negative gain becomes 0, and then
// Affects is false for every product.
ProductUpgrade::ProductUpgrade(const Building& shelf, const ItemData& item)
    : products_(shelf.GetSellingProductList()),
      item_(item),
      gain_(std::clamp(item.GetItemAddLevel(), 0, ProductData::MAX_LV)) {}

bool ProductUpgrade::IsMoney() const {
    return item_.itemType_ == ItemData::ITEMTYPE::MONEY;
}

int ProductUpgrade::GetHeld() const {
    return port::At(PlayerData::GetInstance().item_procession, item_.id_);
}

bool ProductUpgrade::Affects(const ProductData& product) const {
    return gain_ > 0 && (IsMoney() || item_.productType_ == product.type_);
}

bool ProductUpgrade::CanRaise(const ProductData& product) const {
    return Affects(product) && !product.isMaxLv();
}

int ProductUpgrade::GetTargetLv(const ProductData& product, int count) const {
    return Affects(product) ? std::min(product.lv_ + gain_ * count, ProductData::MAX_LV) : product.lv_;
}

std::int64_t ProductUpgrade::CalcLevelUpMoney(int count) const {
    std::int64_t cost = 0;
    for (const ProductData* product : products_) {
        const std::vector<int>& range = Data::typeData[product->type_].productLevelUP_cost_;
        // Each use is priced at the first level it adds: from level 3 with a gain of 2, two uses
        // are priced at levels 4 and 6. Beyond MAX_LV the loop ends, so a use that raises nothing
        // costs nothing.
        for (int use = 0, lv = product->lv_ + 1; use < count && lv <= ProductData::MAX_LV; ++use, lv += gain_)
            cost +=
                Util::RateConvert(lv, 0, ProductData::MAX_LV, port::At(range, 0), port::At(range, 1), true);
    }
    return cost;
}

void ProductUpgrade::Pay(int count) const {
    AppData::SubMoney(CalcLevelUpMoney(count));
}

int ProductUpgrade::GetMaxItemUseNum() const {
    int room = 0;
    for (const ProductData* product : products_)
        room = std::max(room, ProductData::MAX_LV - product->lv_);
    // Rounded up, so a partial last step counts: a room of 5 with a gain of 2 takes 3 uses. A gain
    // of 0 must not reach the division.
    return gain_ > 0 ? (room + gain_ - 1) / gain_ : 0;
}

bool ProductUpgrade::IsAllProductMaxLv() const {
    return std::ranges::all_of(products_, &ProductData::isMaxLv);
}

bool ProductUpgrade::IsUseNumOver(int count) const {
    // Products that aren't affected are ignored, so without an affected one the answer is true for
    // any count.
    return std::ranges::none_of(products_, [&](const ProductData* product) {
        return Affects(*product) && GetTargetLv(*product, count) < ProductData::MAX_LV;
    });
}

std::vector<ProductUpgrade::Change> ProductUpgrade::Apply(int count) const {
    PlayerData& player = PlayerData::GetInstance();
    player.item_procession[item_.id_] = std::max(GetHeld() - count, 0);
    player.item_use_cnt_ = port::SaturatingAdd(player.item_use_cnt_, count);
    std::vector<Change> changes;
    for (ProductData* product : products_) {
        // The target comes from the live level, so a product in two slots goes on from its first
        // raise: with a gain of 2 and one use, 3 to 5, then 5 to 7.
        changes.push_back({product, product->lv_, GetTargetLv(*product, count), Affects(*product)});
        product->lv_ = changes.back().toLv;
    }
    return changes;
}

}  // namespace game
