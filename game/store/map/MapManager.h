#pragma once

#include "game/state/PlayerState.h"
#include "game/store/map/GameMap.h"

#include <span>
#include <vector>

namespace game {

class AreaData;

/// Owns the world with the stores' maps, runs the one that is shown, and answers questions about them.
///
/// Where a map id may be -1, that means all of them, open or not. The rival's buildings don't count unless it
/// says so.
class MapManager {
  public:
    enum class SPACE { INDOOR, OUTDOOR, BOTH };
    enum class PlayerStatus { DISABLE, LIMITED, ENABLE };
    enum class Status { NOTFOUND, CURRENT, CLEARED, ENABLE, DISABLE, NOTCLEARED };

    static MapManager& GetInstance();

    Ref<WorldComponent> world_;                         // null without a game
    PerStore<int> mapFrame_, spawnFrame_;               // until the next vehicle and the next customer
    std::vector<Building*> temp_restockableShelfList_;  // of the shown map, as of the last step
    // By the area in which customers live
    PerStore<bool> customerAreaStopDropGarbageBonus, customerAreaNotCareRegiQueue;
    int oldHour_ = 0;

    /// Throws for anything that is none.
    GameMap& GetMap(int mapId) const;
    WorldList<GameMap> maps_() const { return world_->GetObjects<GameMap>(); }
    GameMap& currentMap_() const;
    /// fn(GameMap&)
    template <class Fn>
    void ForMaps(int mapId, Fn&& fn) const {
        if (mapId != -1) return fn(GetMap(mapId));
        for (const Ref<GameMap>& map : maps_())
            fn(*map);
    }
    /// fn(Building&) for the player's, map by map in the order in which they were built.
    template <class Fn>
    void ForBuildings(int mapId, Fn&& fn) const {
        ForMaps(mapId, [&](GameMap& map) {
            for (Building* building : map.Buildings()) {
                if (!building->IsRival()) fn(*building);
            }
        });
    }
    /// Those of them that pass test(const Building&).
    template <class Test>
    std::vector<Building*> FindBuildings(int mapId, Test test) const {
        std::vector<Building*> found;
        ForBuildings(mapId, [&](Building& building) {
            if (test(building)) found.push_back(&building);
        });
        return found;
    }
    /// Of value(const Building&) over them; it saturates.
    template <class Value>
    int SumBuildings(int mapId, Value value) const {
        int sum = 0;
        ForBuildings(mapId, [&](const Building& b) { sum = port::SaturatingAdd<int>(sum, value(b)); });
        return sum;
    }

    // --- The maps (MapManager.cpp) -----------------------------------------------------------------------

    /// Lets the world go and forgets all.
    void Reset();
    void NewGame();
    /// The next store's, as its area's file has it.
    void AddMap() const;
    /// When the main screen starts: hooks the world to it and shows the current map.
    void Init();
    /// Refused for a closed store, though the people have been cleared by then.
    void ChangeMap(int mapId, bool clearHuman, bool camToCenter);
    void SetCameraCenterStore() const;
    /// -1 for none.
    static int GetMapId(const AreaData& area);
    static int GetBuildableMapIndex();
    static void UnlockMap();
    /// PointF::Null without a vehicle stop.
    PointF GetMiniGamePemkoPosition(int mapId) const;
    // The first free number among those of its kind, or -1
    static int GetBuildingNumber(const Building& building);
    static int GetEquipmentNumber(const Building& building);

    /// The manager's own block; the world has another.
    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);

    // --- Each step (MapStep.cpp) -------------------------------------------------------------------------

    void Update();
    void UpdateSky();
    static int GetRespawnTime(int mapId, const AreaData& area);
    /// Null when nobody may come.
    static Customer* Appear(int mapId);

    // --- Areas (MapAreas.cpp) ----------------------------------------------------------------------------

    void UpdateHour() const;
    static void UpdateMonth();
    void UpdateYear() const;
    static PlayerStatus GetPlayerStatus();
    static bool CanChangeLocation() { return GetPlayerStatus() != PlayerStatus::DISABLE; }
    static Status GetStatus(const AreaData& area, const AreaData& currentArea);
    /// When the player has agreed to move there, debts or not.
    static void PayForStore(const AreaData& area);
    /// Staffs it, and opens the rivals' stores.
    void StartFirstStore(AreaData& area) const;
    /// To the area's store, which is staffed if it is a new one.
    void MoveStore(AreaData& area);
    /// Pays the shares of the cleared areas. The year's first ones come when their report closes.
    static void GetAreaShareMoney();
    static void ReceiveShares(std::int64_t total);
    static int GetAnnualSharesSales(int areaId);
    void UpdateAreaGarbageCanDrop();
    void UpdateAreaNotCareRegiQueue();
    /// Loads the area's map into the slot, which the caller has given to the area.
    void UpdateAreaData(int mapId, const AreaData& area, bool isAlreadyBoughtBefore);
    void CloseStore(int mapId) const;
    void RemoveAllShelfStock(int mapId) const;

    // --- Keeping a store in step (MapUpkeep.cpp) ---------------------------------------------------------

    /// Makes a new building a part of its store.
    void TakeIntoUse(Building& building) const;
    /// After it has been built or moved.
    static void UpdateBonusesAround(Building& building);
    static void InitBuildingParameter(int mapId);
    static void InitPurchase(int mapId);
    /// What follows from all that stands in the store.
    void UpdateMapTotals(int mapId) const;

    static void AreaExpandLvUp(int mapId);
    void UnlockExpandChip(int mapId) const;
    void UnlockRivalExpandChip(int mapId) const;
    void AddMapBreakRoom(int mapId, Building& b) const;
    void RemoveMapBreakRoom(int mapId, const Building& b) const;
    void UpdateMapBuildingParameter(int mapId = -1) const;

    int GetTotalTrashCanChip(int mapId, SPACE space) const;
    int GetTotalBasketChip(int mapId) const;
    std::vector<Building*> GetAddMaxHashigoBuilding(int mapId, bool uniqueOnly) const;
    void UpdateMapTrashCan(int mapId, SPACE space) const;
    void UpdateMapBasket() const;
    void UpdateMapMaxHashigo(int mapId) const;

    // --- Questions (MapQueries.cpp) ----------------------------------------------------------------------

    int GetTotalBuilding(int chipId = -1, int mapId = -1) const;
    /// In any store, the rivals' too.
    static bool ChChipExist(int chipId);
    /// How many more may be placed, at least 0; ChipModel::BULID_UNLIMIT: any number.
    int GetBuildingStock(int chipId, int mapId) const;
    int GetTotalShelf(int mapId = -1) const;
    /// Shelves of the shown store that stay empty until the next delivery.
    static int GetTotalSoldOut();
    std::vector<Building*> GetBuildingListByType(int type, int mapId = -1) const;
    /// The rival's too. Null for none.
    Building* GetBuildingByUid(std::int64_t uId, int mapId = -1) const;
    /// Restockable: sold out, with stock in the back room.
    std::vector<Building*> GetShelfList(int mapId = -1, bool includeRegiEquip = false,
                                        bool onlyRestockable = false) const;
    /// By model.
    std::vector<Building*> GetShelfListSorted(int mapId = -1, bool includeRegiEquip = false,
                                              bool onlyRestockable = false) const;
    std::vector<Building*> GetProductSellingBuilding(int mapId = -1, bool haveProductOnly = false) const;
    /// The rival's too. Unique: the first of each model.
    std::vector<Building*> GetUseableOutDoorBuildingList(int mapId, bool uniqueOnly = true) const;
    static bool CanApplyItemToAnyShelves(std::span<Building* const> shelves, const ItemData& item);

    /// One entry for each slot, by id. Takes the NEW marks off these products.
    std::vector<ProductData*> GetSellingProductList(int productId = -1, int mapId = -1) const;
    int GetSellingProductNum(int productId = -1, int mapId = -1, bool hasStockOnly = false) const;
    // In the store that is shown
    static int GetSellingProductNumBySubType(int subTypeId);
    std::int64_t GetBuildingUidFromSellProduct(int productId, std::int64_t notCheckUid = -1) const;
    bool Ch_ProductInOtherShelf(const Building& b, int productId) const;

    std::vector<Building*> GetCashRegisterList(int mapId = -1) const;
    std::vector<Building*> GetEquipedRegisterList(int mapId = -1) const;
    /// With customers and without a clerk.
    std::vector<Building*> GetQueueingCashRegister(int mapId = -1) const;
    int GetTotalRegisterQueueNum(int mapId = -1) const;
    int GetMaxRegisterQueueNum(int mapId = -1) const;
    /// Units held, and units fitted.
    static int GetTotalRegiEquipment(int regiEqipId = -1, int mapId = -1);
    int GetTotalRegiEquipped(int regiEqipId = -1, int mapId = -1) const;
    /// There is equipment left to fit.
    bool Ch_availableEquipmentRegi(int mapId) const;

    int GetTotalShelfCharm(int mapId = -1, bool includeRegiEquip = false) const;
    int GetShelfMaxCharm(int mapId = -1, bool includeRegiEquip = false) const;
    int GetTotalShelfQuality(int mapId = -1, bool includeRegiEquip = false) const;
    int GetShelfMaxQuality(int mapId = -1, bool includeRegiEquip = false) const;
    int GetSellingProductCharm(int productId = -1, int mapId = -1) const;
    /// Of the whole monthly orders, or of what tops the back rooms up to them.
    std::int64_t GetTotalMonthlyPurchasePrice(int mapId = -1, bool maxStock = false) const;

  private:
    MapManager() = default;

    static std::vector<Building*> FirstOfEachModel(const std::vector<Building*>& buildings);
    /// Nobody may point at its chips and buildings any longer.
    void ForgetShownMap();
    void ClearPeople(int mapId) const;
    void ShowOnly(int mapId) const;
    void StepCustomers(int mapId, const AreaData& area);
    void StepVehicles(int mapId, const AreaData& area);
};

}  // namespace game
