// Questions about what stands in the stores. Nothing is kept: each answer is fresh.

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/map/MapManager.h"
#include "game/store/map/Purchasing.h"

namespace game {
namespace {

// Works out lists, counts and totals for the stores' buildings and products by walking the
// buildings again on each call. Most methods hand a condition or a per-building number to
// FindBuildings, SumBuildings or ForBuildings, which take the store from the map id. The helpers
// here settle what counts as a shelf, a sales point or a filled slot, so that related figures
// agree. An id of -1 means an empty slot or no equipment when stored, but any of them when asked
// for. GetSellingProductList also clears a flag on the products it finds, so it is more than a
// read.
bool CountsAsShelf(const Building& b, bool includeRegiEquip) {
    return b.IsShelf() || (includeRegiEquip && b.IsRegiEquipment());
}

// Registers have product slots too, so the product lists and counts take them along with the
// shelves.
bool IsSalesPoint(const Building& b) {
    return b.IsShelf() || b.IsRegister();
}

/// fn(building, slot) for the player's slots with that product, or for -1 with any.
template <class Fn>
void ForSlotsWith(const MapManager& maps, int productId, int mapId, Fn fn) {
    maps.ForBuildings(mapId, [&](const Building& b) {
        for (int slot = 0; slot < b.totalSellProduct_; slot++) {
            const int held = b.sellProductId[slot];
            // Empty slots are passed over even when any product will do. With slots 7, -1 and 9,
            // asking for 7 calls fn once and asking for -1 calls it twice.
            if (held != -1 && (productId == -1 || held == productId)) fn(b, slot);
        }
    });
}

template <class Value>
int HighestOf(const std::vector<Building*>& buildings, Value value) {
    // Starting at 0 makes an empty list give 0, and a negative value never comes out as the
    // highest.
    int highest = 0;
    for (const Building* building : buildings)
        highest = std::max(highest, value(*building));
    return highest;
}

}  // namespace

// --- Buildings and shelves ---------------------------------------------------------------------------------

std::vector<Building*> MapManager::FirstOfEachModel(const std::vector<Building*>& buildings) {
    std::vector<Building*> firsts;
    for (Building* building : buildings) {
        // Keeps the order of the input: models 12, 30, 12 give the first 12 and the 30.
        if (std::ranges::find(firsts, building->ModelId(), &Building::ModelId) == firsts.end())
            firsts.push_back(building);
    }
    return firsts;
}

int MapManager::GetTotalBuilding(int chipId, int mapId) const {
    // The condition adds 1 for each building that fits, so the sum is a count.
    return SumBuildings(mapId, [&](const Building& b) { return chipId == -1 || b.ModelId() == chipId; });
}

bool MapManager::ChChipExist(int chipId) {
    // Looks through every store, whichever is shown, and stops at the first match.
    return std::ranges::any_of(GetInstance().maps_(), [&](const Ref<GameMap>& map) {
        return std::ranges::any_of(map->AllBuildings(),
                                   [&](const auto& b) { return b->ModelId() == chipId; });
    });
}

int MapManager::GetBuildingStock(int chipId, int mapId) const {
    const int held = port::At(PlayerData::GetInstance().chipModel_stock, chipId);
    // What is placed in the given store comes off what is held: 5 held and 3 placed leave 2, while
    // 5 held and 7 placed give 0 rather than -2. The unlimited mark is handed back as it is, so
    // callers have to test for it before they reckon with the result.
    return held == ChipModel::BULID_UNLIMIT ? held : std::max(held - GetTotalBuilding(chipId, mapId), 0);
}

int MapManager::GetTotalShelf(int mapId) const {
    const int count = SumBuildings(mapId, [](const Building& b) { return b.IsShelf(); });
    Trace(u"Total shelf : ", count);
    return count;
}

std::vector<Building*> MapManager::GetBuildingListByType(int type, int mapId) const {
    return FindBuildings(mapId, [&](const Building& b) { return b.Type() == type; });
}

Building* MapManager::GetBuildingByUid(std::int64_t uId, int mapId) const {
    Building* found = nullptr;
    ForMaps(mapId, [&](const GameMap& map) {
        for (Building* building : map.Buildings()) {
            // A return here leaves only this store's turn, not the walk over the stores. Testing
            // found first keeps later stores from searching on once there is a hit.
            if (found) return;
            if (building->uId_ == uId) found = building;
        }
    });
    return found;
}

std::vector<Building*> MapManager::GetShelfList(int mapId, bool includeRegiEquip,
                                                bool onlyRestockable) const {
    return FindBuildings(mapId, [&](const Building& b) {
        // CanFill is also the test behind the restockable list that Update builds.
        return CountsAsShelf(b, includeRegiEquip) && (!onlyRestockable || BackRoom::CanFill(b));
    });
}

int MapManager::GetTotalSoldOut() {
    return GetInstance().SumBuildings(S::CurrentMapId, [](const Building& b) {
        // Counts shelves that have a product but can't be refilled: nothing in stock and nothing
        // left of the month's restock. A shelf whose product is just being set isn't counted.
        return b.IsShelf() && !b.IsNowProductSetting() && !b.isNoProductSetShelf() && b.isOutOfStockShelf() &&
               b.monthly_restockLeft_ < 1;
    });
}

std::vector<Building*> MapManager::GetShelfListSorted(int mapId, bool includeRegiEquip,
                                                      bool onlyRestockable) const {
    std::vector<Building*> shelves = GetShelfList(mapId, includeRegiEquip, onlyRestockable);
    // Stable, so shelves of one model keep their order from the map and the list comes out alike
    // on each call.
    std::ranges::stable_sort(shelves, {}, &Building::ModelId);
    return shelves;
}

std::vector<Building*> MapManager::GetProductSellingBuilding(int mapId, bool haveProductOnly) const {
    return FindBuildings(mapId, [&](const Building& b) {
        return haveProductOnly && IsSalesPoint(b) && !b.isNoProductSetShelf();
    });
}

std::vector<Building*> MapManager::GetUseableOutDoorBuildingList(int mapId, bool uniqueOnly) const {
    auto list =
        GetMap(mapId).FindBuildings([](const Building& b) { return b.Model()->IsUseableOutdoorChip(); });
    return uniqueOnly ? FirstOfEachModel(list) : list;
}

bool MapManager::CanApplyItemToAnyShelves(std::span<Building* const> shelves, const ItemData& item) {
    // One shelf that takes the item is enough, and with no shelves the answer is false.
    return std::ranges::any_of(shelves, [&](const Building* shelf) { return shelf->CanApplyItem(item); });
}

// --- Products ----------------------------------------------------------------------------------------------

std::vector<ProductData*> MapManager::GetSellingProductList(int productId, int mapId) const {
    std::vector<ProductData*> products;
    ForSlotsWith(*this, productId, mapId, [&](const Building& b, int slot) {
        // One entry for each slot, so a product sold in three slots is listed three times. The
        // pointers lead into the shared product data, not to copies.
        if (IsSalesPoint(b)) products.push_back(&Data::productData[b.sellProductId[slot]]);
    });
    std::ranges::sort(products, {}, &ProductData::id_);
    for (ProductData* product : products) {
        // The flag is cleared on the shared data, so the caller already sees it off in the
        // returned list. For a product listed twice, the second entry finds it off and is skipped.
        if (!product->Check2(ProductData::FLAG2_NEW_PRODUCT)) continue;
        product->SetFlag2(ProductData::FLAG2_NEW_PRODUCT, false);
        Trace(u"FLAG OFF NEW ", product->name_);
    }
    return products;
}

int MapManager::GetSellingProductNum(int productId, int mapId, bool hasStockOnly) const {
    int count = 0;
    ForSlotsWith(*this, productId, mapId, [&](const Building& b, int slot) {
        // Adds 1 for each fitting slot, so a product in two slots counts twice. With hasStockOnly,
        // a slot that has run out adds nothing.
        count += IsSalesPoint(b) && (!hasStockOnly || b.stock[slot] > 0);
    });
    return count;
}

int MapManager::GetSellingProductNumBySubType(int subTypeId) {
    // Counts in the player's product list for the current store, not in the slots of its buildings
    // as the neighbouring methods do.
    return std::ranges::count(port::At(PlayerData::GetInstance().sellProduct_, S::CurrentMapId()), subTypeId,
                              &ProductData::subType_);
}

// Gives the first match in the current store, register equipment included, or -1 when there is
// none. notCheckUid is the building to leave out of the search.
std::int64_t MapManager::GetBuildingUidFromSellProduct(int productId, std::int64_t notCheckUid) const {
    for (const Building* shelf : GetShelfList(S::CurrentMapId, true)) {
        if (shelf->uId_ != notCheckUid && std::ranges::count(shelf->sellProductId, productId) > 0)
            return shelf->uId_;
    }
    return -1;
}

bool MapManager::Ch_ProductInOtherShelf(const Building& b, int productId) const {
    // Passing b's own uid keeps b from being found as its own duplicate.
    return GetBuildingUidFromSellProduct(productId, b.uId_) != -1;
}

// --- Registers ---------------------------------------------------------------------------------------------

std::vector<Building*> MapManager::GetCashRegisterList(int mapId) const {
    return FindBuildings(mapId, [](const Building& b) { return b.IsCashRegister(); });
}

std::vector<Building*> MapManager::GetEquipedRegisterList(int mapId) const {
    // Tests every kind of register piece, not just cash registers, because the fitted id is kept
    // on whichever piece carries the equipment.
    return FindBuildings(mapId, [](const Building& b) { return b.IsRegister() && b.equipmentId_ != -1; });
}

std::vector<Building*> MapManager::GetQueueingCashRegister(int mapId) const {
    return FindBuildings(mapId, [](const Building& b) {
        // Customers are waiting here and no clerk is in charge.
        return b.IsCashRegister() && b.inChargeClerkId_ == -1 && b.GetTotalCustomerInChip() > 0;
    });
}

int MapManager::GetTotalRegisterQueueNum(int mapId) const {
    return SumBuildings(
        mapId, [](const Building& b) { return b.IsCashRegister() ? b.GetTotalCustomerInChip() : 0; });
}

int MapManager::GetMaxRegisterQueueNum(int mapId) const {
    return HighestOf(GetCashRegisterList(mapId),
                     [](const Building& b) { return b.GetTotalCustomerInChip(); });
}

int MapManager::GetTotalRegiEquipment(int regiEqipId, int mapId) {
    const auto& held = PlayerData::GetInstance().regi_equip_process;
    return SaturatedInt(
        SumOver(mapId, CountStores(), [&](int store) { return SumOf(held[store], regiEqipId); }));
}

int MapManager::GetTotalRegiEquipped(int regiEqipId, int mapId) const {
    return SumBuildings(mapId, [&](const Building& b) {
        // With -1, any fitted piece counts and bare ones don't. Without this case the comparison
        // would count exactly those that have nothing fitted.
        return regiEqipId == -1 ? b.equipmentId_ != -1 : b.equipmentId_ == regiEqipId;
    });
}

bool MapManager::Ch_availableEquipmentRegi(int mapId) const {
    return std::ranges::any_of(Data::regiEquipmentData, [&](const RegiEquipmentData& equipment) {
        // The equipment must have been found, and fewer be fitted than held: 3 held and 2 fitted
        // leave one to fit, 3 and 3 leave none.
        return PlayerData::GetInstance().regi_equip_find[equipment.id_] &&
               GetTotalRegiEquipped(equipment.id_, mapId) < GetTotalRegiEquipment(equipment.id_, mapId);
    });
}

// --- Totals ------------------------------------------------------------------------------------------------

int MapManager::GetTotalShelfCharm(int mapId, bool includeRegiEquip) const {
    // Buildings that don't count add 0, so one pass gives the total without building a list.
    return SumBuildings(
        mapId, [&](const Building& b) { return CountsAsShelf(b, includeRegiEquip) ? b.GetCharm() : 0; });
}

int MapManager::GetShelfMaxCharm(int mapId, bool includeRegiEquip) const {
    return HighestOf(GetShelfList(mapId, includeRegiEquip), [](const Building& b) { return b.GetCharm(); });
}

int MapManager::GetTotalShelfQuality(int mapId, bool includeRegiEquip) const {
    return SumBuildings(
        mapId, [&](const Building& b) { return CountsAsShelf(b, includeRegiEquip) ? b.GetQuality() : 0; });
}

int MapManager::GetShelfMaxQuality(int mapId, bool includeRegiEquip) const {
    return HighestOf(GetShelfList(mapId, includeRegiEquip), [](const Building& b) { return b.GetQuality(); });
}

int MapManager::GetSellingProductCharm(int productId, int mapId) const {
    // Any product means the whole charm of each building, with no look at its slots. For a given
    // product only the charm of the slots that hold it is added.
    if (productId == -1) return SumBuildings(mapId, [](const Building& b) { return b.GetCharm(); });
    int charm = 0;
    ForSlotsWith(*this, productId, mapId,
                 [&](const Building& b, int slot) { Accumulate(charm, b.GetCharm(slot)); });
    return charm;
}

std::int64_t MapManager::GetTotalMonthlyPurchasePrice(int mapId, bool maxStock) const {
    std::int64_t total = 0;
    ForBuildings(mapId, [&](const Building& b) {
        // maxStock prices the whole month's purchase, otherwise just the part already used: with
        // 100 purchased and 30 left, 70 units are priced. The lower bound stops a remainder larger
        // than the purchase from making the cost negative.
        const std::int64_t units =
            maxStock ? b.monthly_purchase_ : std::max(b.monthly_purchase_ - b.monthly_restockLeft_, 0);
        // The 64-bit units make the multiplication 64-bit too, so a large purchase doesn't
        // overflow an int. With no units the average isn't asked for.
        if (units != 0) total += units * b.GetPurchaseAverage();
    });
    return total;
}

}  // namespace game
