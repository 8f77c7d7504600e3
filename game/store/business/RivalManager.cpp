/*
 * Keeps at most one rival per area and runs a monthly contest of sales against the one on the
 * current map. Appear fills the area's record and opens the store, ReOpenRivalStore rebuilds it
 * from the map's file, and CloseRivalStore removes its people and buildings. In a battle,
 * JudgeMonth stores a result and marks it as waiting; a later UpdateMonth counts it and ends the
 * battle at three wins or three losses. Records and open flags go by area, visits and sales by map
 * and month, so AreaOfMap translates between them.
 */
#include "game/store/business/RivalManager.h"

#include "game/data/Data.h"
#include "game/data/SoundDefine.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/SaveFields.h"
#include "game/state/Sums.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/Entrance.h"
#include "game/store/people/HumanManager.h"

namespace game {
namespace {

int AreaOfMap(int mapId) {
    return PlayerData::GetInstance().GetAreaId(mapId);
}

int SumOfMonths(const RivalManager::MonthlyTable& table, int month, int mapId) {
    return SaturatedInt(SumOver(mapId, CountStores(), [&](int map) { return SumOf(table[map], month); }));
}

Rect WithWalls(const Rect& inside) {
    // One chip more on each side: an inside with X 5 and width 4 covers 5 to 8, and the result,
    // with X 4 and width 6, covers 4 to 9.
    return {inside.X - 1, inside.Y - 1, inside.Width + 2, inside.Height + 2};
}

int CountRivalBuildings(const GameMap& map) {
    return static_cast<int>(
        map.FindBuildings([](const Building& b) { return b.GetMapChip()->isRival(); }).size());
}

/// Makes a chip of the live map like that of the map's file again.
void RestoreChip(GameMap& map, const MapChip& original) {
    const int xi = original.Xi(), yi = original.Yi();
    MapChip& chip = Checked(map.GetMapChipFromLocation(xi, yi));
    chip.Layers().clear();
    // Goes from last to first, so that pushing one layer on another ends in the original's order.
    for (auto layer = original.Layers().rbegin(); layer != original.Layers().rend(); ++layer)
        chip.PushLayer(layer->ModelId(), layer->Frame());
    map.AddUpdateArea({xi, yi, 1, 1});

    // Only the chip that carries the building itself builds it, and only where none stands yet, so
    // a building over several chips isn't built again for each of them.
    if (!original.IsSubstantialBuilding() || chip.GetBuilding()) return;
    Trace(u"Rebuild ", *original.GetBuilding(), u" at xi ", xi, u" yi ", yi);
    map.Build(original.ModelId(), xi, yi, original.Frame(), true);
    Building* building = chip.GetBuilding();
    if (!building) return;
    building->SetBuildingLeftTopLocation();
    Trace(u"SetBuildingLeftTop ", xi, u" ", yi);
}

void DemolishRivalStore(GameMap& map) {
    Trace(u"/*/*/*Before close total building ", CountRivalBuildings(map));
    // Destruct can change the map's list, so the loop runs over a copy. The copy may still hold a
    // building that was disposed of on the way, hence the IsDisposed test.
    for (Building* building : map.Buildings().Copy()) {
        const int type = building->Type();
        if (building->IsDisposed || !building->GetMapChip()->isRival() || type == ChipModel::TYPE_SPAWN_IN ||
            type == ChipModel::TYPE_SPAWN_OUT)
            continue;
        Trace(u"Destruct ", *building->Mapchip());
        map.Destruct(*building->GetMapChip(), false);
    }
    // Without a width there is no rival lot. Otherwise each chip, walls included, is stripped to
    // its bottom layer, and the route costs are updated only after that.
    if (const Rect& inside = map.rivalRect; inside.Width > 0) {
        const Rect walled = WithWalls(inside);
        map.ForMapChips(walled, [](MapChip& chip) {
            while (chip.Length() > 1)
                chip.PopLayer();
            chip.RemoveGarbage();
        });
        map.AddUpdateArea(walled);
        map.UpdateNeighborRouteCost(walled);
    }
    // Again a copy, as Destruct may change the list. The layers are counted beforehand, so a chip
    // with 3 gets exactly 2 calls and the loop is sure to end.
    for (MapChip* chip : std::vector(map.rival_expandFloor_)) {
        for (int layers = chip->Length(); layers > 1; --layers)
            map.Destruct(*chip, false);
    }
    Trace(u"After close total building ", CountRivalBuildings(map));
}

}  // namespace

RivalManager& RivalManager::GetInstance() {
    static RivalManager instance;
    return instance;
}

// Reset leaves each area's highest expansion level at 0, so ResetRecord has to follow and take it
// from the area's data.
void RivalManager::NewGame() {
    Reset();
    for (const AreaData& area : Data::areaData)
        ResetRecord(area.id_);
}

void RivalManager::ResetRecord(int areaId) {
    port::At(rivals_, areaId) = {-1, -1, 0, Data::areaData[areaId].GetMaxRivalStoreExpandLv()};
}

// --- Its stores ------------------------------------------------------------------------------------------

void RivalManager::Init(int mapId) {
    // Closing clears the open flag; with the flag still set, Appear would return at once.
    CloseRivalStore(mapId);
    if (const int rival = Data::areaData[AreaOfMap(mapId)].rival_; rival != -1) Appear(mapId, rival, false);
}

void RivalManager::Appear(int mapId, int rivalId, bool showAnimation) {
    if (IsOpenOnMap(mapId)) return Trace(u"この地域はライバルがいます。");
    const RivalData& rival = Data::rivalData[rivalId];
    Record& record = port::At(rivals_, AreaOfMap(mapId));
    // Set before the count, so the number includes this store: a rival that already holds two
    // other areas gets 3.
    record[RIVAL::ID] = rivalId;
    record[RIVAL::STORE_NUM] = GetRivalStoreNum(rival);
    // The main screen opens the store once its camera is there.
    if (MainScreen* screen = MainScreen::Current(); screen && showAnimation)
        screen->Form().ChangeState(MainScreen::STATE_RIVAL_APPEAR);
    else
        ReOpenRivalStore(mapId, false);
}

void RivalManager::ReOpenRivalStore(int mapId, bool sound) {
    GameMap& map = MapManager::GetInstance().GetMap(mapId);
    // The map must belong to an area, as -1 is no valid index.
    port::At(isOpen_, AreaOfMap(mapId)) = true;
    {
        // The batch ends with this block, before the clerks are set up and the sound is played.
        const MapBatch batch(map);
        Trace(u"Create temp world for ReOpenRivalStore");
        const Ref<GameMap> original = GameMap::LoadTemporary(Data::areaData[AreaOfMap(mapId)].mapName_);
        // Without a lot in the file no chip is restored, but the lists below are built all the
        // same.
        if (const Rect lot = original->GetRivalRect(true); lot.Width > 0) {
            original->ForMapChips(WithWalls(lot), [&](const MapChip& chip) { RestoreChip(map, chip); });
            map.UpdateNeighborRouteCost(WithWalls(lot));
        }
        map.SetRivalMapChipFlag();
        Trace(u"[REOPEN] After reopen total rival building ", CountRivalBuildings(map));

        map.CreateRivalExpandFloor(false);  // its strips go with it when it withdraws
        map.UpdateRivalLot(false);
        map.CreateRivalEntranceList();
        map.CreateRivalFloorList();
        map.InitCashRegister(GameMap::OBJECT_TYPE::RIVAL);
        // Repeated now that the expansion floor and the lot have been redone since the first pass.
        map.SetRivalMapChipFlag();
        map.InitRivalFloor();
        Trace(u"[RIVAL REOPEN] Floor = ", map.rival_floorList_.size(), u" Clerk Floor = ",
              map.rival_clerkfloorList_.size(), u" Expand = ", map.rival_expandFloor_.size(), u" Entrance = ",
              map.rival_entrances_.size(), u" Break = ", map.rival_breakEntrances_.size(), u" Toilet = ",
              map.rival_toiletEntrances_.size());
    }
    HumanManager::GetInstance().InitRivalClerkNewMap(mapId);
    if (sound) AppData::PlaySe(SoundDefine::RivalReopen);
}

// Also works when no store is open, as Init relies on. The record goes back to no rival, so the
// area is free for another, and the people are disposed of before the buildings go.
void RivalManager::CloseRivalStore(int mapId) {
    GameMap& map = MapManager::GetInstance().GetMap(mapId);
    const MapBatch batch(map);
    port::At(isOpen_, AreaOfMap(mapId)) = false;
    ResetRecord(AreaOfMap(mapId));
    for (const Ref<Human>& human : HumanManager::Everybody()) {
        if (human->mapId_ != mapId || !human->isRival()) continue;
        human->ClearTask();
        human->Dispose();
    }
    DemolishRivalStore(map);
    map.InitRivalFloor();
}

// --- The battle ------------------------------------------------------------------------------------------

void RivalManager::ClearResults() {
    battleMonth_ = 0;
    winLose_.fill(NONE);
}

void RivalManager::StartBattle() {
    // PlayerData and isBattle_ both tell that a battle is on, so StartBattle and StopBattle change
    // them together.
    PlayerData::GetInstance().flg_game.Set(PlayerData::GAME_SHOW_RIVAL_BATTLE);
    isBattle_ = true;
    ClearResults();
}

void RivalManager::StopBattle() {
    PlayerData::GetInstance().flg_game.Clear(PlayerData::GAME_SHOW_RIVAL_BATTLE);
    // A result that still waits is dropped too, or the next battle would count it.
    isBattle_ = isRegistResult_ = false;
    ClearResults();
}

void RivalManager::CancelBattle() {
    StopBattle();
    rival_appear_num_ = 0;
    // Only the store on the current map closes; rivals in other areas stay.
    if (IsOpenOnMap(S::CurrentMapId)) CloseRivalStore(S::CurrentMapId);
}

bool RivalManager::JudgeMonth() {
    // A tie goes to the player. The result is only registered here and has no effect until
    // UpdateBattleResult picks it up.
    const bool won = PlayerData::GetInstance().GetMonthlyReportInfo(PlayerData::REPORTTYPE_BENEFIT,
                                                                    PlayerData::REPORT_PLUS, S::Month, -1) >=
                     GetRivalSales(S::Month, S::CurrentMapId);
    RegistBattleResult(won);
    return won;
}

void RivalManager::RegistBattleResult(bool playerWon) {
    // All slots are filled, so a new round begins instead of an index past the end.
    if (battleMonth_ >= kMonths) ClearResults();
    // battleMonth_ moves on only in UpdateBattleResult, so registering twice before that
    // overwrites the slot and doesn't add a result.
    port::At(winLose_, battleMonth_) = playerWon ? WIN : LOSE;
    isRegistResult_ = true;
    Trace(u"[RIVAL] Battle month ", battleMonth_, u" Result ", playerWon ? WIN : LOSE);
}

void RivalManager::UpdateBattleResult() {
    // Reads and clears the mark in one step, so a registered result is counted once.
    if (!std::exchange(isRegistResult_, false)) return;
    Trace(u"[UpdateBattleResult] start checking");
    battleMonth_++;
    const bool won = GetAnnualWinCount() >= REQUIRE_WIN;
    // Two wins and two losses decide nothing and the battle goes on; the third of either kind ends
    // it.
    if (!won && GetAnnualLoseCount() < REQUIRE_WIN) return;
    flag_.Set(FLAG_ANNUAL_BATTLE_END);
    if (won) {
        screens::Open(screens::RivalWithdraw{});
        screens::Open(screens::Event{EventMsgData::RIVAL_WIN, 5});
    }
    // Clears the results, which is why won has to be worked out before.
    EndBattle(won);
    // Before the talk about the new battle
    if (!won) screens::PushAboveAll(screens::Create(screens::EventText{EventMsgData::RIVAL_LOSE}));
}

// A win ends the battle and closes the rival's store. A loss leaves the store open and starts a
// new battle at once, with no results.
void RivalManager::EndBattle(bool playerWon) {
    if (playerWon) {
        Tick(port::At(rival_win_num_, AreaOfMap(S::CurrentMapId)));
        return CancelBattle();
    }
    StopBattle();
    // Runs between the two battles, while isBattle_ is false, and only for the first loss.
    if (PlayerData::GetInstance().FirstTime(PlayerData::EVENT_ACT_INIT_RIVAL_LOSE))
        ScriptEvent::ExecEvent(EventData::INIT_RIVAL_LOSE);
    StartBattle();
}

int RivalManager::GetAnnualWinCount() const {
    // Months without a result hold NONE, so they count for neither side.
    return static_cast<int>(std::ranges::count(winLose_, WIN));
}

int RivalManager::GetAnnualLoseCount() const {
    return static_cast<int>(std::ranges::count(winLose_, LOSE));
}

void RivalManager::UpdateMonth() {
    // With no rival on the current map, a waiting result keeps waiting.
    if (isBattle_ && GetMapRivalId(S::CurrentMapId) != -1) UpdateBattleResult();
}

void RivalManager::UpdateYear() {
    monthly_rival_customerCome_ = monthly_rival_sales_ = {};
    // An undecided battle starts over with the year. The battles won per area, in rival_win_num_,
    // are kept.
    if (isBattle_) ClearResults();
    flag_.Clear(FLAG_ANNUAL_BATTLE_END);
}

// --- Its visits and sales --------------------------------------------------------------------------------

void RivalManager::RegistRivalCustomerCome(int mapId) {
    Accumulate(port::At(port::At(monthly_rival_customerCome_, mapId), S::Month()), 1);
}

int RivalManager::GetRivalRandomSales(int mapId) const {
    const std::vector<int>& range = Data::areaData[AreaOfMap(mapId)].rival_sales_;
    // The two entries are the lower and the upper bound: with 100 and 300, Random(200) is added to
    // 100.
    return port::At(range, 0) + Util::Random(port::At(range, 1) - port::At(range, 0));
}

void RivalManager::RegisterRivalSales(int mapId, int amount) {
    Accumulate(port::At(port::At(monthly_rival_sales_, mapId), S::Month()), amount);
}

int RivalManager::GetRivalCustomerComeNum(int month, int mapId) const {
    return SumOfMonths(monthly_rival_customerCome_, month, mapId);
}

int RivalManager::GetRivalSales(int month, int mapId) const {
    return SumOfMonths(monthly_rival_sales_, month, mapId);
}

// --- Who stands where ------------------------------------------------------------------------------------

int RivalManager::GetMapRivalId(int mapId) const {
    // Also -1 for a map that the player hasn't opened, even if its area has a rival on record.
    return PlayerData::GetInstance().IsOpen(mapId) ? port::At(rivals_, AreaOfMap(mapId))[RIVAL::ID] : -1;
}

bool RivalManager::IsOpenOnMap(int mapId) const {
    // The test for -1 comes first, since it can't be used as an index.
    return AreaOfMap(mapId) != -1 && port::At(isOpen_, AreaOfMap(mapId));
}

int RivalManager::GetRivalStoreNum(const RivalData& rival) const {
    return static_cast<int>(
        std::ranges::count_if(rivals_, [&](const Record& record) { return record[RIVAL::ID] == rival.id_; }));
}

std::vector<RivalData*> RivalManager::GatAppearRivalList() const {
    return RecordsOf(Data::rivalData,
                     [](const RivalData& rival) { return rival.min_appearRank_ <= S::Rank; });
}

int RivalManager::SetRivalInfo(const RivalData& rival) {
    // An area is free when the player owns nothing there and no rival is on record.
    const std::vector<AreaData*> free = RecordsOf(Data::areaData, [&](const AreaData& area) {
        return !Contains(PlayerData::GetInstance().map_owed_areaId_, area.id_) &&
               port::At(rivals_, area.id_)[RIVAL::ID] == -1;
    });
    if (free.empty()) return -1;
    const int area = IListExtension::Random(free)->id_, number = GetRivalStoreNum(rival);
    // Only the record is written; isOpen_ stays as it is, so this alone doesn't open a store.
    port::At(rivals_, area) = {rival.id_, number, 0, 0};
    Trace(u"[SetRivalInfo] Set rival at area ", area, u", rivalId : ", rival.id_, u" storenum ", number);
    return area;
}

std::vector<int> RivalManager::GetBattlingRivalId() const {
    // Gives one id at most, and doesn't ask whether a battle is on.
    const int rival = GetMapRivalId(S::CurrentMapId);
    return rival == -1 ? std::vector<int>() : std::vector{rival};
}

std::vector<std::vector<int>> RivalManager::GetBattlingRivalClerkId() const {
    std::vector<std::vector<int>> clerks;
    for (const int rival : GetBattlingRivalId())
        clerks.push_back(Data::rivalData[rival].clerk_);
    return clerks;
}

// --- Its record ------------------------------------------------------------------------------------------

namespace {

// One list of fields serves both writing and reading, so their order can't drift apart. The writer
// passes a const object and the reader a mutable one, hence auto&. Moving, adding or removing a
// field changes the layout of the saved data.
void RivalFields(auto& r, auto io) {
    io(r.rival_appear_num_);
    io.Rows(r.rival_win_num_);
    io.CountedRows(Define::MAX_MAP, r.monthly_rival_customerCome_, r.monthly_rival_sales_);
    io.Rows(r.isOpen_, r.rivals_);
    io(r.isBattle_, r.battleMonth_, r.winLose_, r.isRegistResult_, r.flag_);
}

}  // namespace

void RivalManager::Serialize(OutputStream& stream) const {
    RivalFields(*this, FieldWriter(stream));
}

void RivalManager::Deserialize(InputStream& stream) {
    RivalFields(*this, FieldReader(stream));
    // kMonths itself is allowed: it means that all slots are filled, and RegistBattleResult then
    // starts a new round.
    battleMonth_ = std::clamp(battleMonth_, 0, kMonths);
    for (const AreaData& area : Data::areaData) {
        int& rival = rivals_[area.id_][RIVAL::ID];
        // An id that the rival data doesn't know becomes -1, and the store is then marked closed
        // as well, so that no area is open without a rival.
        rival = Data::rivalData.IdOrNone(rival);
        if (rival == -1) isOpen_[area.id_] = false;
    }
}

}  // namespace game
