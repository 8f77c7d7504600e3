// What has to follow when a store grows or something in it changes.

#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/state/Helpers.h"
#include "game/store/StoreFigures.h"
#include "game/store/Topics.h"
#include "game/store/business/PatternManager.h"
#include "game/store/business/RivalManager.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/BreakRoom.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"

namespace game {

// --- What has been built -----------------------------------------------------------------------------------

void MapManager::TakeIntoUse(Building& building) const {
    const ChipModel& model = *building.Model();
    PlayerData& player = PlayerData::GetInstance();
    const int mapId = building.MapId();
    // A room already listed at this place isn't added twice, so this part can be repeated.
    if (model.type_ == ChipModel::TYPE_BREAK_ROOM) AddMapBreakRoom(mapId, building);
    // Adds to the topic on each call, so a building should be taken into use just once.
    if (model.topic_up_ > 0)
        Topics::AddMapTopic(mapId, PlayerData::TOPICTYPE::BUILDING_TOPIC, model.topic_up_, true);
    UpdateBonusesAround(building);
    if (building.IsShelf()) player.AddFeverPoint(PlayerData::FEVERID_BUILD_SHELF, 0);
}

void MapManager::UpdateBonusesAround(Building& building) {
    // While its product is being set, a building changes neither the pattern bonus nor the charm
    // topic; both stay as they were.
    if (building.IsNowProductSetting()) return;
    PatternManager::GetInstance().UpdateMapPatternBonus(building.MapId(), &building);
    Topics::UpdateMapTopic(building.MapId(), PlayerData::TOPICTYPE::BUILDING_CHARM, true);
}

void MapManager::InitBuildingParameter(int mapId) {
    GetInstance().ForBuildings(mapId, [](Building& building) { building.Init(); });
}

void MapManager::InitPurchase(int mapId) {
    // Register equipment is included, as it is bought for like a shelf.
    for (Building* shelf : GetInstance().GetShelfList(mapId, true))
        shelf->SetInitPurchase();
}

void MapManager::UpdateMapTotals(int mapId) const {
    StoreFigures::UpdateMapShelfTotalCharm(mapId);
    UpdateMapTrashCan(mapId, SPACE::BOTH);
    UpdateMapMaxHashigo(mapId);
    // Works on one map, so mapId has to name a store here, though the trash can and hashigo
    // updates above go through ForMaps.
    GetMap(mapId).SetNearbyRegiEquipList();
}

// --- Expansion ---------------------------------------------------------------------------------------------

void MapManager::AreaExpandLvUp(int mapId) {
    PlayerData& player = PlayerData::GetInstance();
    const int areaId = player.GetAreaId(mapId);
    int& level = port::At(player.area_expand_lv_, areaId);
    // Raises the level by one but not past the area's maximum: at 2 of 3 it becomes 3, and at 3 of
    // 3 it stays. The outer bound keeps it from going below 0 if the maximum is negative.
    level = std::max(std::min(level + 1, player.area_expand_maxLv_[areaId]), 0);
}

void MapManager::UnlockExpandChip(int mapId) const {
    GameMap& map = GetMap(mapId);
    // The old expansion floor goes before the new one is laid. The lot, entrances and floor list
    // are worked out after that, or they would still describe the former floor, and the redraw
    // comes last to show it all. The level isn't touched here; AreaExpandLvUp raises it.
    map.RemoveExpandFloor();
    map.CreateExpandFloor();
    map.UpdateLot();
    map.UpdateEntranceList();
    map.UpdateFloorList();
    map.UpdateBuildingPlacementCharmBonus();
    MainScreen::RedrawMap();
}

void MapManager::UnlockRivalExpandChip(int mapId) const {
    using Slot = RivalManager::RIVAL;
    auto& rival = port::At(RivalManager::GetInstance().rivals_, PlayerData::GetInstance().GetAreaId(mapId));
    // Unlike the player's side, the level goes up in the same call as the floor is laid, so
    // calling this twice raises it twice. It is bounded by the maximum and by 0 in the same way.
    rival[Slot::EXPAND_LV] = std::max(std::min(rival[Slot::EXPAND_LV] + 1, rival[Slot::EXPAND_MAXLV]), 0);
    GameMap& map = GetMap(mapId);
    // Keeps the same order as the player's expansion: old floor away, new floor down, then what is
    // worked out from it, and the redraw at the end.
    map.RemoveRivalExpandFloor();
    map.CreateRivalExpandFloor(false);
    map.UpdateRivalLot(false);
    map.UpdateRivalEntranceList();
    map.UpdateRivalFloorList();
    map.SetRivalMapChipFlag();
    map.InitRivalFloor();
    MainScreen::RedrawMap();
}

// --- Break rooms and shelves -------------------------------------------------------------------------------

void MapManager::AddMapBreakRoom(int mapId, Building& b) const {
    GameMap& map = GetMap(mapId);
    // A second room for the same place would be updated twice on each step, since Update runs
    // through the whole list.
    if (map.GetBreakRoom(b.xi_, b.yi_)) return;
    map.breakRoom_.push_back(Make<BreakRoom>(map, &b));
    Trace(u"Add breakroom at xi ", b.xi_, u" yi ", b.yi_, u" total ", map.breakRoom_.size());
}

void MapManager::RemoveMapBreakRoom(int mapId, const Building& b) const {
    GameMap& map = GetMap(mapId);
    const BreakRoom* gone = map.GetBreakRoom(b.xi_, b.yi_);
    if (!gone) return;
    // The pointer is only compared here. The room may be gone once its entry is dropped, so it
    // isn't used after this.
    std::erase_if(map.breakRoom_, [&](const Ref<BreakRoom>& room) { return room == gone; });
    Trace(u"Remove breakroom at xi ", b.xi_, u" yi ", b.yi_, u" total ", map.breakRoom_.size());
    // With no other room left there is nowhere to send the clerks, and this method leaves them as
    // they are.
    if (map.breakRoom_.empty()) return;
    // Taken after the removal, so the first entry is a room that remains. All the clerks go to
    // this one, however many rooms there are.
    const BreakRoom& other = *map.breakRoom_[0];
    // Clerks are looked up by the building's own cell, so b must still have its old coordinates
    // when this is called.
    const auto resting = HumanManager::GetInstance().GetClerkInBreakList(mapId, b.xi_, b.yi_);
    Trace(u"Totoal clerk in break ", resting.size());
    for (const Ref<Clerk>& clerk : resting)
        clerk->MoveToBreakRoom({other.xi_, other.yi_});
}

void MapManager::UpdateMapBuildingParameter(int mapId) const {
    PlayerData& player = PlayerData::GetInstance();
    for (Building* shelf : GetShelfList(mapId, true)) {
        // A store asked for by id is updated even when closed. With -1, shelves in closed stores
        // are skipped.
        if (mapId != -1 || player.IsOpen(shelf->MapId())) shelf->SetParamData(false);
    }
    // Redone for all stores even if only one was updated.
    StoreFigures::UpdateMapShelfTotalCharm(-1);
}

// --- Facilities that change how customers behave -----------------------------------------------------------

int MapManager::GetTotalTrashCanChip(int mapId, SPACE space) const {
    const int count =
        (space != SPACE::OUTDOOR ? GetTotalBuilding(ChipModel::ID_INDOOR_TRASH_CAN, mapId) : 0) +
        (space != SPACE::INDOOR ? GetTotalBuilding(ChipModel::ID_OUTDOOR_TRASH_CAN, mapId) : 0);
    // Indexed by the value of SPACE, so the names must stay in the order of that enum.
    constexpr Text kNames[] = {u"INDOOR", u"OUTDOOR", u"BOTH"};
    Trace(u"Total trashcan space ", kNames[static_cast<std::size_t>(space)], u" : ", count);
    return count;
}

int MapManager::GetTotalBasketChip(int mapId) const {
    const int count = SumBuildings(
        mapId, [](const Building& b) { return b.Model()->useType_ == ChipModel::USETYPE_TAKE_BASKET; });
    Trace(u"Total basket : ", count);
    return count;
}

std::vector<Building*> MapManager::GetAddMaxHashigoBuilding(int mapId, bool uniqueOnly) const {
    auto list = GetMap(mapId).FindBuildings([](const Building& b) {
        // Facilities on the rival's ground are left out, as they add nothing to the player's
        // limit.
        return b.Model()->rewardType_ == ChipModel::REWARD_HASHIGO && !b.GetMapChip()->isRival();
    });
    // With uniqueOnly, a second building of the same model is dropped, so building it twice
    // doesn't raise the limit twice.
    return uniqueOnly ? FirstOfEachModel(list) : list;
}

void MapManager::UpdateMapTrashCan(int mapId, SPACE space) const {
    ForMaps(mapId, [&](GameMap& map) {
        const bool open = PlayerData::GetInstance().IsOpen(map.MapId());
        const auto update = [&](SPACE where, GameMap::Flag bit) {
            // A closed store loses both bits whatever space was asked for. In an open one only the
            // bit asked for is worked out again, so INDOOR leaves the outdoor bit as it was.
            if (!open || space == where || space == SPACE::BOTH)
                map.flag_.Put(bit, open && GetTotalTrashCanChip(map.MapId(), where) > 0);
        };
        update(SPACE::INDOOR, GameMap::FLAG_HAS_INDOOR_TRASH_CAN);
        update(SPACE::OUTDOOR, GameMap::FLAG_HAS_OUTDOOR_TRASH_CAN);
        Trace(u"Set MAP ", map.MapId(), u" to have indoor trash can = ", map.hasIndoorTrashcan(),
              u" outdoor trash can = ", map.hasOutdoorTrashcan());
    });
}

void MapManager::UpdateMapBasket() const {
    for (const Ref<GameMap>& map : maps_()) {
        const int mapId = map->MapId();
        // A closed store counts as having no basket, and its buildings aren't counted at all.
        const bool hasBasket = PlayerData::GetInstance().IsOpen(mapId) && GetTotalBasketChip(mapId) > 0;
        if (hasBasket) Trace(u"Set MAP ", mapId, u" to have basket.");
        map->flag_.Put(GameMap::FLAG_HAS_BASKET, hasBasket);
    }
}

void MapManager::UpdateMapMaxHashigo(int mapId) const {
    constexpr int kLeastVisits = 3, kMostVisits = 20;
    ForMaps(mapId, [&](GameMap& map) {
        // Starts from the least and adds the reward of each different model: rewards of 2 and 5
        // give 10, and a second building of either model changes nothing.
        int visits = kLeastVisits;
        const std::vector<Building*> facilities = GetAddMaxHashigoBuilding(map.MapId(), true);
        for (const Building* facility : facilities)
            visits += facility->Model()->GetRewardNum();
        // A sum of 25 is cut to 20, and negative rewards can't bring the limit below 3.
        map.maxHashigo_ = std::clamp(visits, kLeastVisits, kMostVisits);
        Trace(u"Map id ", map.MapId(), u" total addable building = ", facilities.size(), u" MAX HASHIGO = ",
              map.maxHashigo_);
    });
}

}  // namespace game
