// The areas' goals and shares, and stores that open and close in them.

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Screens.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/Topics.h"
#include "game/store/business/CompetitionManager.h"
#include "game/store/business/RivalManager.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/BreakRoom.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"

namespace game {
namespace {

/// By area: somebody who lives there has a fully developed sample with that effect.
void MarkAreasWithSample(std::vector<bool>& areas, int ItemData::*effect, const Text& change) {
    // The marks are worked out from nothing on each call, so an area can also lose its mark. The
    // vector keeps its size, which must have been set before.
    areas.assign(areas.size(), false);
    for (const ItemData& item : Data::itemData) {
        // An item counts when it is meant for customers, has the effect at exactly 1 and is fully
        // developed; failing one of these, it is skipped.
        if (item.itemType_ != ItemData::ITEMTYPE::FOR_CUSTOMER || item.*effect != 1 || !item.IsMaxLv())
            continue;
        for (const int customerId : item.inUseCustomerId_) {
            const CustomerData* user = Data::customerData.Find(customerId);
            // An unknown customer or one without an area is passed over, which keeps -1 from being
            // used as an index.
            if (!user || user->area_ == -1) continue;
            port::At(areas, user->area_) = true;
            Trace(u"The whole customers that live in area ", user->area_, change);
        }
    }
}

// Takes each person's task away while the person still exists, then disposes of the person.
void RemoveEverybody(int mapId) {
    for (const Ref<Human>& human : HumanManager::GetInstance().GetAllHumanInMap(mapId)) {
        human->ClearTask();
        human->Dispose();
    }
}

// Works on the clerks that the map still lists, so it has to run before RemoveEverybody takes them
// off the map.
void DismissClerks(int mapId) {
    const PlayerData& player = PlayerData::GetInstance();
    for (const Ref<Clerk>& clerk : HumanManager::GetInstance().GetClerkList(mapId)) {
        // The clerk who is competing just now takes the contest along: it is cancelled by event
        // and ended while the clerk is still employed.
        if (player.flg_game.Has(PlayerData::GAME_IS_COMPETING) &&
            clerk->cl_data_id == player.competition_clerkInfo_[PlayerData::COMPE_CLERK::ID]) {
            ScriptEvent::ExecEvent(EventData::COMPETTITION_CANCEL);
            CompetitionManager::GetInstance().EndCompetition(false);
        }
        clerk->cl_data_->DismissClerk();
    }
}

// The lot is widened by one cell on every side to take in its walls: cells 13 to 19 become 12 to
// 20. Shelves and facilities are demolished without effects; buildings of other types stay.
void ClearOutStore(GameMap& map) {
    const MapBatch batch(map);
    map.ForMapChips(Grow(map.Lot.Range(), 1), [&](MapChip& chip) {
        // Buildings that stay lose their equipment too, so this and the garbage come before the
        // test of the type.
        if (Building* building = chip.GetBuilding(); building && building->equipmentId_ != -1) {
            Trace(u"Remove equiment : ", building->equipmentId_);
            building->equipmentId_ = -1;
        }
        chip.RemoveGarbage();
        if (chip.Type() != ChipModel::TYPE_SHELF && chip.Type() != ChipModel::TYPE_FACILITY) return;
        Trace(u"Destruct ", chip.Model()->name_);
        map.Destruct(chip, false);
    });
    // The rooms remain in the list, so their counts have to be set back by hand now that nobody
    // will be resting in them.
    for (const Ref<BreakRoom>& room : map.breakRoom_)
        room->totalClerkInbreak = 0;
}

}  // namespace

// --- The clock ---------------------------------------------------------------------------------------------

void MapManager::UpdateHour() const {
    currentMap_().garbageManager_->UpdateHour();
}

void MapManager::UpdateYear() const {
    currentMap_().garbageManager_->UpdateYear();
}

void MapManager::UpdateMonth() {
    // Months count from 0. Everything below happens once a year, in the first month.
    if (S::Month() != 0) return;
    const PlayerData& player = PlayerData::GetInstance();
    for (AreaData& area : Data::areaData) {
        // GetAreaShareMoney adds to these sums by month, so last year's amounts would otherwise be
        // counted into the new year.
        if (player.area_find[area.id_]) area.monthly_shares_ = {};
    }
    AreaData& here = player.CurrentArea();
    // The goal check stands before the events and screens; isGoalCleared is read after it to
    // choose between the two closing events.
    here.Ch_Goal(S::CurrentMapId, true);
    ScriptEvent::ExecEvent(true);  // which opens the next area
    // The rivals' yearly update is run here just when the goal screen does not open.
    if (!screens::Open(screens::AreaGoal{true})) RivalManager::GetInstance().UpdateYear();
    ScriptEvent::ExecEvent(here.isGoalCleared() ? EventData::MOKUHYOUTASSEI0 : EventData::MOKUHYOUTASSEI1);
    if (CanChangeLocation()) screens::Open(screens::StoreLocation{true});
}

// --- Goals and shares --------------------------------------------------------------------------------------

MapManager::PlayerStatus MapManager::GetPlayerStatus() {
    // Compares the cleared areas with those ever opened. With three opened, none cleared gives
    // DISABLE, two give LIMITED and all three give ENABLE.
    const auto cleared = std::ranges::count_if(Data::areaData, &AreaData::isGoalCleared);
    if (cleared == 0) return PlayerStatus::DISABLE;
    return cleared < std::ranges::count_if(Data::areaData, &AreaData::isOpenHereBefore)
               ? PlayerStatus::LIMITED
               : PlayerStatus::ENABLE;
}

// The first match wins, so the current area is CURRENT even with its goal cleared. An area that
// was found but never opened depends on GetPlayerStatus: it is ENABLE once every opened area is
// cleared.
MapManager::Status MapManager::GetStatus(const AreaData& area, const AreaData& currentArea) {
    if (!PlayerData::GetInstance().area_find[area.id_]) return Status::NOTFOUND;
    if (area.id_ == currentArea.id_) return Status::CURRENT;
    if (area.isGoalCleared()) return Status::CLEARED;
    if (area.isOpenHereBefore()) return Status::NOTCLEARED;
    return GetPlayerStatus() == PlayerStatus::ENABLE ? Status::ENABLE : Status::DISABLE;
}

void MapManager::PayForStore(const AreaData& area) {
    AppData::SubMoney(area.GetPrice());
}

// Picks the map that this area owns as the current one and sets up the rivals on all maps. The
// battle waits until after the loop, because the current map and its rival are settled only then.
void MapManager::StartFirstStore(AreaData& area) const {
    RivalManager& rivals = RivalManager::GetInstance();
    area.SetOpenHereBefore(true);
    for (int mapId = 0; mapId < CountStores(); mapId++) {
        if (PlayerData::GetInstance().GetAreaId(mapId) == area.id_) {
            S::CurrentMapId = mapId;
            HumanManager::GetInstance().InitClerkNewMap(mapId);
        }
        rivals.Init(mapId);
    }
    if (rivals.GetMapRivalId(S::CurrentMapId) != -1) rivals.StartBattle();
    SetCameraCenterStore();
}

// Does nothing if the area has no map. The battle on the old map is cancelled before ChangeMap,
// while CurrentMapId still names that map.
void MapManager::MoveStore(AreaData& area) {
    RivalManager& rivals = RivalManager::GetInstance();
    const int mapId = GetMapId(area);
    if (mapId == -1) return;
    if (rivals.GetMapRivalId(S::CurrentMapId) != -1) rivals.CancelBattle();
    // Has to be read before the flag is set in the next line, or no area would count as new.
    const bool isNew = !area.isOpenHereBefore();
    area.SetOpenHereBefore(true);
    ChangeMap(mapId, true, true);
    if (isNew) {
        HumanManager::GetInstance().InitClerkNewMap(mapId);
    } else {
        // A store that was opened before keeps its clerks, who join the shift of the present hour.
        // Its rival is set up again unless the goal of beating it has been passed.
        HumanManager::GetInstance().UpdateClerkStartShift(mapId, CElapsedTime::GetShift());
        if (!area.goal_passed_[AreaData::RIVAL_WIN]) rivals.Init(mapId);
    }
    if (rivals.GetMapRivalId(mapId) != -1) rivals.StartBattle();
}

// Pays for cleared areas other than the one being played. Without such an area there is neither a
// payment nor a popup.
void MapManager::GetAreaShareMoney() {
    const PlayerData& player = PlayerData::GetInstance();
    screens::SalesReport report;
    for (AreaData& area : Data::areaData) {
        if (!area.isGoalCleared() || area.id_ == player.GetAreaId(S::CurrentMapId)) continue;
        // The product is formed in 64 bits: sales of 1,000,000,000 at 5 percent pass through
        // 5,000,000,000, too much for an int, before the division gives 50,000,000. Fractions are
        // dropped.
        const int share =
            SaturatedInt(std::int64_t{player.annual_sales_[area.id_]} * area.annualSalesPercent_ / 100);
        Accumulate(port::At(area.monthly_shares_, S::Month()), share);
        report.areaIds.push_back(area.id_);
        report.shares.push_back(share);
    }
    if (report.areaIds.empty()) return;
    const std::int64_t total = SumOf(report.shares);
    Trace(u"Get sales share from 2above areas total = ", total);
    // In the first month the report is offered, and if it opens, nothing is paid here. In other
    // months, or if it does not open, the total is paid at once.
    if (S::Month() != 0 || !screens::Open(report)) ReceiveShares(total);
    MainScreen::ShowInfo(PopupData::AREA_SALES, AppData::GetYenText(total));
}

void MapManager::ReceiveShares(std::int64_t total) {
    AppData::AddMoney(total, true);
}

// A sum too large for an int is capped instead of wrapping round.
int MapManager::GetAnnualSharesSales(int areaId) {
    return SaturatedInt(SumOver(areaId, Data::areaData.Size(),
                                [](int id) { return SumOf(Data::areaData[id].monthly_shares_); }));
}

void MapManager::UpdateAreaGarbageCanDrop() {
    MarkAreasWithSample(customerAreaStopDropGarbageBonus, &ItemData::stopDropGarbage_,
                        u" will now stop dropping the garbage ");
}

void MapManager::UpdateAreaNotCareRegiQueue() {
    MarkAreasWithSample(customerAreaNotCareRegiQueue, &ItemData::notCareQueue_,
                        u" will now stop caring about register's queue");
}

// --- Opening and closing -----------------------------------------------------------------------------------

void MapManager::UpdateAreaData(int mapId, const AreaData& area, bool isAlreadyBoughtBefore) {
    PlayerData& player = PlayerData::GetInstance();
    GameMap& map = GetMap(mapId);
    // The people go first, since the map they stand on is about to be loaded anew.
    RemoveEverybody(mapId);
    // If this map is the one on show, that has to be forgotten before Load replaces its chips.
    if (mapId == S::CurrentMapId()) ForgetShownMap();
    map.breakRoom_.clear();  // the set-up makes them anew
    map.garbageManager_ = nullptr;
    map.Load(ChipModel::FOLDER, area.mapName_);
    map.InitCashRegister(GameMap::OBJECT_TYPE::BOTH);
    InitBuildingParameter(mapId);
    // The map comes fresh from its file, so strips within the level that the area has already
    // reached may be locked again. They are opened here.
    if (!map.GetEarnedExpandFloor().empty()) UnlockExpandChip(mapId);

    mapFrame_[mapId] = 0;
    // The first customers come after a full waiting time, not at once.
    spawnFrame_[mapId] = GetRespawnTime(mapId, area);
    if (!isAlreadyBoughtBefore) player.area_bought_[area.id_] = true;
    Topics::InitMapTopic(mapId);
    map.UpdateBrightness();
    map.MapChanged();
}

// The order matters: the store is emptied, the clerks are dismissed while the map still lists
// them, then everybody is removed, and only after that does the map lose its area.
void MapManager::CloseStore(int mapId) const {
    PlayerData& player = PlayerData::GetInstance();
    ClearOutStore(GetMap(mapId));
    DismissClerks(mapId);
    RemoveEverybody(mapId);
    player.map_owed_areaId_[mapId] = -1;
    // A search for clerks is called off only if it was meant for this store.
    if (player.now_hiring && player.hire_mapId_ == mapId) {
        ScriptEvent::ExecEvent(EventData::HIRE_CLERK_CANCEL);
        player.EndHireClerk();
    }
    player.AddFeverPoint(PlayerData::FEVERID_CLOSESTORE, 0);
    Topics::ResetMapTopic(mapId);
}

void MapManager::RemoveAllShelfStock(int mapId) const {
    // Sets every slot to zero; the shelves themselves stay.
    for (Building* shelf : GetShelfList(mapId))
        std::ranges::fill(shelf->stock, 0);
}

}  // namespace game
