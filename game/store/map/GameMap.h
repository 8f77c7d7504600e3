#pragma once

#include "framework/map/TfMapOf.h"
#include "game/store/business/GarbageManager.h"
#include "game/store/map/MapChip.h"

#include <array>
#include <span>
#include <vector>

namespace game {

class BreakRoom;
enum class RouteType;

/// The map of one store with its surroundings and the rival's store. Its map id is its id in the world.
///
/// The lists are worked out from the chips and buildings and never saved. Demolished buildings are taken out
/// of them. "None" is an empty list.
class GameMap : public TfMapOf<MapChip, Building, ChipModel> {
  public:
    enum class OBJECT_TYPE { PLAYER, RIVAL, BOTH, MAX };

    /// Of a chip, as the map that was loaded last has it.
    static inline int SIZE_W = 60, SIZE_H = 29, STEP_X = 30, STEP_Y = 15;
    static constexpr float DEPTH_OFFSET_SHELF_UP_LEFT = 10, DEPTH_OFFSET_SHELF_DOWN_RIGHT = 3,
                           DEPTH_OFFSET_WALL_INNER = 4, DEPTH_OFFSET_ITEM_ICON = 0.1f,
                           DEPTH_OFFSET_MONTHLY_PURCHASE = 0.2f, DEPTH_OFFSET_OUTDOOR = -1,
                           DEPTH_OFFSET_FENCE = 14, DEPTH_OFFSET_REGISTER_BACK = -14.2f,
                           DEPTH_OFFSET_1X2_UP_LEFT = 1.6f, DEPTH_OFFSET_1X2_DOWN_RIGHT = 1.7f,
                           DEPTH_OFFSET_FEVER = 3;

    explicit GameMap(bool isTmp = false) : isTmp_(isTmp) {}
    /// A map as its file has it, only to be looked at: in no world, without lists, and its buildings take no
    /// ids. It is gone with the last Ref.
    static Ref<GameMap> LoadTemporary(const Text& mapName);

    Text ClassName() const override { return u"GameMap"; }
    int MapId() const noexcept { return static_cast<int>(Id); }
    ResourceManager* GetResource(int seb) const override;

    const bool isTmp_;
    Rect storeRect;  // around the whole lot; its Right and Bottom are the last cells, not those beyond
    Rect rivalRect;  // inside the rival's walls; of no size without a rival's lot

    std::vector<Building*> spawnPoints_, vehicleIn_, vehicleOut_, vehicleStop_;
    std::vector<Building*> entrances_;
    std::vector<MapChip*> floorList_, clerkfloorList_;
    std::vector<MapChip*> expandFloor_;  // of the strips still locked
    std::vector<Building*> rival_entrances_, rival_breakEntrances_, rival_toiletEntrances_;
    std::vector<MapChip*> rival_floorList_, rival_clerkfloorList_, rival_expandFloor_, rival_mapchipList_;

    // Saved
    std::vector<Ref<BreakRoom>> breakRoom_;
    Ref<GarbageManager> garbageManager_;
    int maxHashigo_ = 0;  // the most buildings that a customer visits in one trip
    enum Flag : int {
        FLAG_HAS_BASKET = 1,
        FLAG_HAS_RESOCKABLE_SHELF = 2,
        FLAG_HAS_INDOOR_TRASH_CAN = 4,
        FLAG_HAS_OUTDOOR_TRASH_CAN = 8
    };
    FlagSet<Flag> flag_;

    bool hasBasket() const noexcept { return flag_.Has(FLAG_HAS_BASKET); }
    bool hasRestockableShelf() const noexcept { return flag_.Has(FLAG_HAS_RESOCKABLE_SHELF); }
    bool hasIndoorTrashcan() const noexcept { return flag_.Has(FLAG_HAS_INDOOR_TRASH_CAN); }
    bool hasOutdoorTrashcan() const noexcept { return flag_.Has(FLAG_HAS_OUTDOOR_TRASH_CAN); }

    /// Shown while the player builds.
    bool Grid() const noexcept { return grid_; }
    void SetGrid(bool grid);

    /// fn(MapChip&) row by row; cells outside the map are left out.
    template <class Fn>
    void ForMapChips(const Rect& area, Fn&& fn) const {
        ForChips(area, [&](TfMapChip& chip) { fn(static_cast<MapChip&>(chip)); });
    }
    /// Those that pass test(const Building&), in the order in which they were built.
    template <class Test>
    std::vector<Building*> FindBuildings(Test test) const {
        std::vector<Building*> found;
        for (Building* building : Buildings()) {
            if (test(*building)) found.push_back(building);
        }
        return found;
    }

    void ShowDemolition(const MapChip& chip) const;
    /// What stands on the floor stays.
    static void Pave(MapChip& chip, int floorId);
    /// Demolishes what the chip shows, with all that follows for the store.
    void Destruct(MapChip& chip, bool showEffect);
    void Destruct(TfMapChip& chip) override { Destruct(static_cast<MapChip&>(chip), true); }
    /// Takes it out of the lists.
    void Forget(const Building& building);
    void UpdateMapChanged(bool /*show*/) {}
    /// One for each of their buildings, and an empty garbage manager.
    void CreateBreakRooms();
    void CreateGarbageManager();

    // --- The player's lot and the rival's (MapLots.cpp) --------------------------------------------------

    void CreateExpandFloor();
    void UpdateLot();
    void CreateEntranceList();
    void UpdateEntranceList();
    void CreateFloorList();
    void UpdateFloorList();
    /// Opens the strips up to the area's level.
    void RemoveExpandFloor();
    /// Their chips, as far as they are still locked.
    std::vector<MapChip*> GetEarnedExpandFloor() const;
    void UpdateBuildingPlacementCharmBonus();
    /// Lays the layout's floor.
    void InitFloor();
    /// By PlayerData::ALLIANCE_INFO; empty: all road blocks.
    void UnlockAllianceRoad(std::span<const int> allianceInfo, bool showEffect);
    /// On the walls around it, corners excepted.
    bool CheckLotBorder(int xi, int yi) const;
    bool Ch_InBuildableOutDoorRange(int xi, int yi) const;
    bool Ch_IsIndoorCorner(int xi, int yi) const;
    /// A ChipModel::BUILD_LOCATION.
    int GetBuildLocation(int xi, int yi) const;
    /// The highest level of any strip, or 0.
    int GetMaxExpandLevel(bool rival) const;

    Rect GetRivalRect(bool includeExpand) const;
    void UpdateRivalLot(bool includeExpand);
    bool CheckRivalLot(int xi, int yi) const { return rivalRect.Contains(xi, yi); }
    bool CheckRivalLotBorder(int xi, int yi) const;
    void CreateRivalExpandFloor(bool isReOpen);
    void RemoveRivalExpandFloor();
    void CreateRivalEntranceList();
    void UpdateRivalEntranceList();
    void CreateRivalFloorList();
    void UpdateRivalFloorList();
    void SetRivalMapChipFlag();
    void CreateRivalFlagMapchipList();
    /// Paves a closed rival store over.
    void InitRivalFloor();
    bool IsRivalOpen() const;

    // --- Light (MapLight.cpp) ----------------------------------------------------------------------------

    static std::array<int, 3> GetAmbientColorRGB();
    static int GetAmbientColor();
    static constexpr int GetAmbientBrightness() { return 255; }
    static bool IsNight();
    /// It is a lamp or has windows, and this is one of its hours.
    static bool IsLampOn(const ChipModel& model);
    /// For the hour. What it changes is seen when the map is drawn anew.
    void UpdateBrightness();

    // --- Registers (MapRegisters.cpp) --------------------------------------------------------------------

    void InitCashRegister(OBJECT_TYPE type);
    void SetNearbyRegiEquipList();
    /// In a shift in which all registers were closed, all open: one is needed.
    void OpenNeededRegisters();
    // Without a clerk in charge
    std::vector<Building*> GetAvailableCounter() const;
    std::vector<Building*> GetAvailableRegister() const;
    std::vector<Building*> GetAvailableRivalRegister() const;
    std::vector<Building*> GetInchargeRegisterList() const;
    // Its place in a run of counters
    bool Ch_middleCounter(const Building& b) const;
    bool Ch_mostLeftCounter(const Building& b) const;
    bool Ch_mostRightCounter(const Building& b) const;
    bool Ch_mostTopCounter(const Building& b) const;
    bool Ch_mostBottomCounter(const Building& b) const;
    void UpdateRegisterCorner();

    // --- Where people go (MapPlaces.cpp); null for none --------------------------------------------------

    Building* GetSpawnPointIn() const;
    Building* GetSpawnPointOut(Human& human, const Building* spawnPointIn, bool notNearbyOnly) const;
    std::vector<Building*> GetToiletList() const;
    std::vector<Building*> GetAvailableToilet() const;
    std::vector<Building*> GetBreakRoomList() const;
    BreakRoom* GetBreakRoom(int xi, int yi) const;
    std::vector<Building*> GetAvailableEatBuilding(RouteType routeType) const;
    std::vector<Building*> GetStockableBuilding(bool emptyOnly) const;
    /// That no clerk is seeing to.
    std::vector<MapChip*> GetGarbagChip(GarbageManager::GARBAGE_FIND_TYPE type) const;
    /// By chance a free floor chip on or beside one.
    MapChip* GetNextNearMapchip(const MapChip& mc) const;

    /// Not while the player builds, so that the inside shows.
    static bool Ch_drawOutdoorWall();

  protected:
    void OnInitialLoad() override;
    void OnLoaded() override;
    void OnSetup(int stage) override;
    void OnUpdate() override;
    void OnSerialize(OutputStream& stream) const override;
    void OnDeserialize(InputStream& stream) override;

    // StaticPainter and DynamicPainter do the work.
    void OnStaticRenderMapChip(Graphics& g, MapChip& chip, ChipModel& model, int frame, int groundHeight,
                               int floorHeight, Building* building) override;
    void OnPostStaticRender(Graphics& g) override;
    void OnDynamicRenderMapChip(Graphics& g, MapChip& chip, ChipModel& model, int frame, int groundHeight,
                                int floorHeight, Building* building) override;

  private:
    void SetUpBuilding(Building& building);
    void OpenStrips(const std::vector<MapChip*>& chips, bool rival);
    void OpenStripChip(MapChip& chip, bool rival);

    bool grid_ = false;
};

}  // namespace game
