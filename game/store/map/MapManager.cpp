/*
 * Builds the world that holds one map per store, switches which of them is shown, and answers
 * small lookups on stores and buildings. NewGame makes world_ and fills it through AddMap; Init
 * later hooks that world to the main screen and shows the current store by way of ChangeMap. The
 * maps are read out of world_, so it must be set before any of them is asked for. S::CurrentMapId
 * says which store is shown, and ChangeMap moves it only after the old store has been dealt with.
 */
#include "game/store/map/MapManager.h"

#include "framework/world/BalloonObject.h"
#include "framework/world/surfaces/TfGameView.h"
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/SaveFields.h"
#include "game/store/StoreFigures.h"
#include "game/store/business/RivalManager.h"
#include "game/store/business/VehicleManager.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"
#include "game/store/people/RivalClerk.h"

namespace game {
namespace {

constexpr int kEquipmentHintSeconds = 30;

/// The lowest that none of the player's buildings of one kind has; -1 when there is none of that kind.
template <class SameKind>
int FirstFreeNumber(const GameMap* map, int BuildingState::*number, SameKind sameKind) {
    if (!map) return -1;
    const auto kin = map->FindBuildings([&](const Building& b) { return sameKind(b) && !b.IsRival(); });
    if (kin.empty()) return -1;
    int free = 0;
    // Counts up from 0 to the first gap: with 0, 1 and 3 taken it stops at 2. A building that
    // already stands on the map is among the kin, so its own number counts as taken.
    while (std::ranges::find(kin, free, number) != kin.end())
        free++;
    return free;
}

}  // namespace

MapManager& MapManager::GetInstance() {
    static MapManager manager;
    return manager;
}

GameMap& MapManager::GetMap(int mapId) const {
    return *port::At(maps_(), mapId);
}

GameMap& MapManager::currentMap_() const {
    return GetMap(S::CurrentMapId);
}

// --- A game begins -----------------------------------------------------------------------------------------

void MapManager::ForgetShownMap() {
    // These are plain pointers that own nothing, so they must go before the buildings can.
    temp_restockableShelfList_.clear();
    if (MainScreen* screen = MainScreen::Current()) screen->ForgetChips();
}

void MapManager::Reset() {
    // Runs while the old world is still there; the assignment that follows drops it and puts the
    // fields back to their defaults.
    ForgetShownMap();
    *this = MapManager();
}

void MapManager::NewGame() {
    S::CurrentMapId = 0;
    // Must come before the loop, since AddMap appends to this world and takes its ids from the
    // number of maps in it.
    world_ = Make<WorldComponent>(u"world");
    for (int mapId = 0; mapId < CountStores(); mapId++)
        AddMap();
}

void MapManager::AddMap() const {
    // The count before adding is the new id: with two maps present the third gets 2, which is also
    // the position GetMap looks it up by.
    const int mapId = static_cast<int>(maps_().size());
    const auto map = Make<GameMap>();
    map->Id = mapId;  // somebody may have it already, who is no map
    world_->Add(map);
    map->Load(ChipModel::FOLDER, Data::areaData[mapId].mapName_);
    map->InitCashRegister(GameMap::OBJECT_TYPE::BOTH);
}

namespace {

/// A game that goes on keeps its crowd and its topics, which a store gets anew when the player goes there.
void ShowCurrentMap() {
    constexpr int kFirstStep = CElapsedTime::YEAR_FRAME + Define::DAY_START_TIME * CElapsedTime::HOUR_FRAME;
    PlayerData& player = PlayerData::GetInstance();
    // Copies, because ChangeMap overwrites the player's values, for example by drawing a new crowd
    // size.
    const auto topics = player.map_topic_;
    const auto rises = player.offset_topic_l_;
    const auto crowds = player.map_maxAppearCustomer_;
    MapManager::GetInstance().ChangeMap(S::CurrentMapId, false, false);
    // Up to and including this frame count the game is just starting, so the values from ChangeMap
    // stay; after it the copies are put back.
    if (CElapsedTime::GetTotalFrame() <= kFirstStep) return;
    player.map_topic_ = topics;
    player.offset_topic_l_ = rises;
    player.map_maxAppearCustomer_ = crowds;
}

}  // namespace

void MapManager::Init() {
    world_->StepsByItself = false;  // its people move as time passes
    Camera& camera = world_->Camera;
    camera.ClickEnable = camera.CursorToTouchEnable = camera.SwipeEnable = true;
    camera.MoveToTouchEnable = false;
    // The game may have been saved between earning a strip and seeing it open, or while a rival arrived.
    for (const Ref<GameMap>& map : maps_()) {
        if (!map->GetEarnedExpandFloor().empty()) UnlockExpandChip(map->MapId());
    }
    RivalManager& rivals = RivalManager::GetInstance();
    if (const int here = S::CurrentMapId; rivals.GetMapRivalId(here) != -1 && !rivals.IsOpenOnMap(here))
        rivals.ReOpenRivalStore(here, false);
    // Follows the strips and the rival, so that ChangeMap refreshes its figures with both in
    // place.
    ShowCurrentMap();
    if (MainScreen* screen = MainScreen::Current()) {
        // Both handlers hold the bare screen pointer, so they are good only while this screen
        // lives.
        camera.TouchEventHandler = [screen](TouchEvent& e) { screen->OnTouchCamera(e); };
        world_->SetDynamicRender([screen](Graphics& g) { screen->OnDynamicRender(g); });
        screen->Form().AddComponent(world_);
    }
    VehicleManager::GetInstance().Init();
    // No hour equals -1, so whichever hour comes first counts as different.
    oldHour_ = -1;
}

// --- Another store is shown --------------------------------------------------------------------------------

void MapManager::ChangeMap(int mapId, bool clearHuman, bool camToCenter) {
    PlayerData& player = PlayerData::GetInstance();
    // S::CurrentMapId still names the store being left here; the id moves further down.
    if (clearHuman) ClearPeople(S::CurrentMapId);
    if (!player.IsOpen(mapId)) return Trace(u"This area is not unlock YET!");
    // Showing the same store again keeps the selection and the list of shelves.
    if (mapId != S::CurrentMapId()) {
        ForgetShownMap();
        S::CursorX = 0;  // nothing is selected there
        S::CursorY = 0;
    }
    // Has to precede the centring of the camera, which finds its store through this id.
    S::CurrentMapId = mapId;
    ShowOnly(mapId);

    player.flg_game.Set(PlayerData::GAME_SHOW_AVAILABLE_REGI_EQUIP);
    player.tmp_count_ = MainScreen::FramesIn(kEquipmentHintSeconds);
    StoreFigures::UpdateMapParameter();
    UpdateMapMaxHashigo(mapId);
    UpdateMapTrashCan(mapId, SPACE::BOTH);
    UpdateAreaGarbageCanDrop();
    UpdateAreaNotCareRegiQueue();
    if (MainScreen* screen = MainScreen::Current()) {
        for (const int bar : {PopupData::MAINTE_COST, PopupData::PR_LEVEL_UP, PopupData::STOCK_DISPOSAL})
            screen->DeleteInfoBar(bar, nullptr);
    }
    if (camToCenter) SetCameraCenterStore();
    // Drawn anew on each call, even for the store already shown.
    player.map_maxAppearCustomer_[mapId] = player.CurrentArea().GetRandomAppearNum();
}

// Clerks outlive the change and only go to the break room, rival clerks are left as they are, and
// everybody else drops their task and is disposed of.
void MapManager::ClearPeople(int mapId) const {
    for (const Ref<Human>& human : HumanManager::GetInstance().GetAllHumanInMap(mapId)) {
        if (const auto clerk = As<Clerk>(human)) {
            clerk->SendToBreakRoom();
        } else if (!As<RivalClerk>(human)) {
            human->ClearTask();
            human->Dispose();
        }
    }
    // Done for rival buildings too, so that no place stays taken by somebody who has gone.
    for (Building* building : GetMap(mapId).Buildings())
        building->ReleasePlaces();
}

void MapManager::ShowOnly(int mapId) const {
    for (const Ref<GameMap>& map : maps_()) {
        map->SetVisible(map->MapId() == mapId);
        if (!map->Visible()) Trace(u"SET VISIBLE OFF MAP ID ", map->MapId());
    }
    // Balloons hang on the world and not on a map, so hiding a map would leave them in view.
    for (const Ref<BalloonObject>& balloon : world_->GetObjects<BalloonObject>())
        balloon->Destroy();
    GetMap(mapId).UpdateBrightness();
    world_->Refresh();
}

void MapManager::SetCameraCenterStore() const {
    constexpr int kToTheRight = 30;  // where the store stands in the view
    const Point cell = currentMap_().storeRect.Center();
    const Point center = currentMap_().GetCellCenter(cell.X, cell.Y);
    world_->SetSize(SizeF(TfGameView::GameSize()));  // a new world hasn't been drawn yet
    using enum WorldComponent::Border;
    // Opened before centring, or the old limits could hold the camera away from the new store.
    for (const auto side : {Left, Top, Right, Bottom})  // those of the store that was shown before
        world_->SetBorder(side, WorldComponent::kOpen);
    Camera& camera = world_->Camera;
    camera.SetFollowTarget(nullptr, 1, 0, 0);
    camera.SetZoom(100);
    // Aiming left of the store puts it right of the middle: for a centre at X 500 the camera looks
    // at 470.
    camera.SetCenter(center.X - kToTheRight, center.Y);
}

// --- Small questions ---------------------------------------------------------------------------------------

int MapManager::GetMapId(const AreaData& area) {
    const PlayerData& player = PlayerData::GetInstance();
    for (int mapId = 0; mapId < CountStores(); mapId++) {
        // A closed store is passed over even if its area id matches.
        if (player.IsOpen(mapId) && player.GetAreaId(mapId) == area.id_) return mapId;
    }
    return -1;
}

int MapManager::GetBuildableMapIndex() {
    const PlayerData& player = PlayerData::GetInstance();
    for (int mapId = 0; mapId < CountStores(); mapId++) {
        // A slot qualifies once it has been found but has no area yet, which an area id of -1
        // marks.
        if (player.map_find_[mapId] && player.GetAreaId(mapId) == -1) return mapId;
    }
    return -1;
}

void MapManager::UnlockMap() {
    PlayerData::GetInstance().map_find_.fill(true);
    Trace(u" MAP ALREADY MAX ");
}

PointF MapManager::GetMiniGamePemkoPosition(int mapId) const {
    const GameMap& map = GetMap(mapId);
    if (map.vehicleStop_.empty()) return PointF::Null;
    const Building& stop = *map.vehicleStop_[0];
    return PointF(map.GetCellPosition(stop.xi_, stop.yi_) + Point(GameMap::STEP_X, -GameMap::STEP_Y));
}

int MapManager::GetBuildingNumber(const Building& building) {
    return FirstFreeNumber(building.map_(), &Building::building_number,
                           [&](const Building& b) { return b.ModelId() == building.ModelId(); });
}

int MapManager::GetEquipmentNumber(const Building& building) {
    return FirstFreeNumber(building.map_(), &Building::equipment_number_, [&](const Building& b) {
        // -1 means nothing is fitted, so a building without equipment finds no kin and gets -1
        // back.
        return b.IsRegister() && b.equipmentId_ != -1 && b.equipmentId_ == building.equipmentId_;
    });
}

void MapManager::Serialize(OutputStream& stream) const {
    // Deserialize reads the same rows in the same order, so a change here needs the same change
    // there.
    FieldWriter(stream).CountedRows(Define::MAX_MAP, mapFrame_, spawnFrame_);
}

void MapManager::Deserialize(InputStream& stream) {
    FieldReader(stream).CountedRows(Define::MAX_MAP, mapFrame_, spawnFrame_);
}

}  // namespace game
