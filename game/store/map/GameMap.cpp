/*
 * Keeps what a store's map adds to the plain map: lists of its special places, its block of a
 * save, and what follows when something is torn down. OnSetup rebuilds the lists from the
 * buildings and makes the break rooms and the garbage manager only where OnDeserialize hasn't
 * supplied them. Destruct lets the plain map remove the chip, then brings topics and sales figures
 * up to date. The lists point at buildings they don't look after, so Forget strikes a building
 * from them.
 */
#include "game/store/map/GameMap.h"

#include "game/data/SaveStream.h"
#include "game/data/SoundDefine.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/resid/Resource.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/StoreFigures.h"
#include "game/store/Topics.h"
#include "game/store/business/PatternManager.h"
#include "game/store/map/MapManager.h"
#include "game/store/map/MyEffect.h"
#include "game/store/people/BreakRoom.h"

namespace game {
namespace {

constexpr int kFeverPointsOfLostShelf = -5;

/// Whether the store sells or attracts differently without it.
bool MattersToStore(const ChipModel& model) {
    // For these types Destruct skips the refresh of patterns, products and charm. A new type
    // counts as mattering until it is listed here.
    switch (model.type_) {
        case ChipModel::TYPE_ENTRANCE_FRONT:
        case ChipModel::TYPE_ENTRANCE_SIDE:
        case ChipModel::TYPE_EXPAND_FLOOR:
        case ChipModel::TYPE_EXPAND_POINT:
        case ChipModel::TYPE_FLOOR:
            return false;
        default:
            return true;
    }
}

}  // namespace

// On a temporary map OnSetup returns at once and Destruct stops after the removal, so it can be
// loaded and changed without touching the player's figures.
Ref<GameMap> GameMap::LoadTemporary(const Text& mapName) {
    const auto map = Make<GameMap>(true);
    map->Load(ChipModel::FOLDER, mapName);
    return map;
}

ResourceManager* GameMap::GetResource(int /*seb*/) const {
    return Resource::chip.Get();
}

void GameMap::SetGrid(bool grid) {
    // exchange returns the old value, so the world is refreshed only on a real change.
    if (std::exchange(grid_, grid) != grid) RefreshWorld();
}

void GameMap::OnUpdate() {
    if (MapId() == S::CurrentMapId()) TfMap::OnUpdate();  // the other stores stand still
}

// --- Setting it up -----------------------------------------------------------------------------------------

void GameMap::OnInitialLoad() {
    for (Building* building : Buildings())
        building->TakeUid();
}

void GameMap::OnLoaded() {
    Trace(u"MAP LOAD ID : ", MapId());
    SIZE_W = TfMap::SIZE_W();
    SIZE_H = TfMap::SIZE_H();
    STEP_X = SIZE_W / 2;
    // Rounds up where STEP_X rounds down: a height of 25 gives 13, not 12.
    STEP_Y = (SIZE_H + 1) / 2;
}

void GameMap::OnSetup(int /*stage*/) {
    if (isTmp_) return;
    Trace(u"[GameMap] ONSETUP MAP ID ", MapId());
    // SetUpBuilding only appends, so without this a second setup would list each building twice.
    spawnPoints_ = vehicleIn_ = vehicleOut_ = vehicleStop_ = {};
    rival_expandFloor_.clear();
    for (Building* building : Buildings())
        SetUpBuilding(*building);

    CreateExpandFloor();
    UpdateLot();
    CreateEntranceList();
    CreateFloorList();
    Trace(u"MAP ID [", MapId(), u"] Spawn List = ", spawnPoints_.size(), u" Entrance list = ",
          entrances_.size(), u" Floor List = ", floorList_.size(), u" Clerk Floor List = ",
          clerkfloorList_.size(), u" Expand list = ", expandFloor_.size());

    CreateRivalExpandFloor(false);
    UpdateRivalLot(false);
    CreateRivalEntranceList();
    CreateRivalFloorList();
    SetRivalMapChipFlag();
    CreateRivalFlagMapchipList();

    SetNearbyRegiEquipList();
    OpenNeededRegisters();
    // A save has brought these along.
    if (breakRoom_.empty()) CreateBreakRooms();
    // A new manager here would throw away the state read from a save.
    if (!garbageManager_) CreateGarbageManager();
}

void GameMap::SetUpBuilding(Building& building) {
    building.SetBuildingLeftTopLocation();
    building.SetPlacementCharmBonus();
    if (building.Type() == ChipModel::TYPE_SPAWN_IN || building.Type() == ChipModel::TYPE_SPAWN_OUT)
        spawnPoints_.push_back(&building);
    // These go by model, the spawn points by type, and the tests are independent, so one building
    // can be in more than one list.
    if (building.ModelId() == ChipModel::ID_VEHICLE_IN) vehicleIn_.push_back(&building);
    if (building.ModelId() == ChipModel::ID_VEHICLE_OUT) vehicleOut_.push_back(&building);
    if (building.ModelId() == ChipModel::ID_VEHICLE_STOP) vehicleStop_.push_back(&building);
    // -1 means no number yet; a building that already has one keeps it.
    if (building.building_number == -1) building.building_number = MapManager::GetBuildingNumber(building);
    const MapChip* chip = GetMapChipFromLocation(building.xi_, building.yi_);
    if (!chip || !chip->GetBuilding())
        Trace(u"[MAP ", MapId(), u" Building at xi ", building.xi_, u", yi ", building.yi_,
              u" is missing ! Add it again ");
}

void GameMap::CreateBreakRooms() {
    breakRoom_.clear();
    for (Building* building : GetBreakRoomList())
        breakRoom_.push_back(Make<BreakRoom>(*this, building));
}

void GameMap::CreateGarbageManager() {
    garbageManager_ = Make<GarbageManager>(*this);
    garbageManager_->Init();
}

// --- Its block of a save -----------------------------------------------------------------------------------

void GameMap::OnSerialize(OutputStream& stream) const {
    // OnDeserialize reads in exactly this order: the count, the rooms, the garbage, then the two
    // values. Change both together. The garbage manager must exist by now, which OnSetup sees to.
    WriteValues(stream, static_cast<int>(breakRoom_.size()));
    for (const Ref<BreakRoom>& room : breakRoom_)
        room->Serialize(stream);
    garbageManager_->Serialize(stream);
    WriteValues(stream, maxHashigo_, flag_);
}

void GameMap::OnDeserialize(InputStream& stream) {
    breakRoom_.clear();
    for (int count = SaveStream::ReadLength(stream); count > 0; count--) {
        const auto room = Make<BreakRoom>(*this);
        room->Deserialize(stream);
        // Looked up only after the room has been read in full. A room whose building is gone is
        // dropped, yet its bytes are consumed and the rest of the stream stays in step.
        Building* building = GetBuildingFromLocation(room->xi_, room->yi_);
        if (!building || building->Type() != ChipModel::TYPE_BREAK_ROOM) continue;
        room->parentBuilding_ = Self(building);
        breakRoom_.push_back(room);
    }
    // Unlike CreateGarbageManager this doesn't call Init, since the state comes from the stream.
    garbageManager_ = Make<GarbageManager>(*this);
    garbageManager_->Deserialize(stream);
    ReadValues(stream, maxHashigo_, flag_);
}

// --- Demolition --------------------------------------------------------------------------------------------

void GameMap::ShowDemolition(const MapChip& chip) const {
    const Point center = chip.GetCenter();
    MyEffect::AddDestruct(center.X, center.Y + STEP_Y, GetGroundHeight(center.X, center.Y));
    AppData::PlaySe(SoundDefine::Demolish);
}

void GameMap::Destruct(MapChip& chip, bool showEffect) {
    // Fetched before the removal, because everything after TfMap::Destruct still goes by the model
    // that stood here.
    const ChipModel* model = chip.Model();
    if (!model) return;
    if (showEffect) ShowDemolition(chip);
    chip.procession_.fill(-1);
    // Must come before TfMap::Destruct, while the chip still leads to its building.
    if (Building* building = chip.GetBuilding()) building->ReleasePlaces();
    TfMap::Destruct(chip);
    // The rival's things and temporary maps end here: what follows changes the player's own topics
    // and figures.
    if (isTmp_ || model->Check(ChipModel::FLAG_RIVAL)) return;

    if (model->type_ == ChipModel::TYPE_REGISTER) OpenNeededRegisters();
    PlayerData& player = PlayerData::GetInstance();
    if (model->type_ == ChipModel::TYPE_SHELF)
        player.AddFeverPoint(PlayerData::FEVERID_DESTROYSHELF, kFeverPointsOfLostShelf);
    // Takes back what the model gave: a topic_up_ of 3 is entered as -3.
    if (model->topic_up_ > 0)
        Topics::AddMapTopic(MapId(), PlayerData::TOPICTYPE::BUILDING_TOPIC, -model->topic_up_, true);
    if (!MattersToStore(*model)) return;
    PatternManager::GetInstance().UpdateMapPatternBonus(MapId(), nullptr);
    StoreFigures::UpdateMapSellingProduct(MapId());
    StoreFigures::UpdateMapShelfTotalCharm(MapId());
    Topics::UpdateMapTopic(MapId(), PlayerData::TOPICTYPE::BUILDING_CHARM, true);
}

// Compares addresses only and strikes every match, also from the restockable shelves that
// MapManager keeps and from the other buildings' lists of nearby equipment. A pointer left in one
// of them would dangle once the building is freed.
void GameMap::Forget(const Building& building) {
    for (auto* list : {&spawnPoints_, &vehicleIn_, &vehicleOut_, &vehicleStop_, &entrances_,
                       &rival_entrances_, &rival_breakEntrances_, &rival_toiletEntrances_,
                       &MapManager::GetInstance().temp_restockableShelfList_})
        std::erase(*list, &building);
    for (Building* other : Buildings())
        std::erase(other->tmp_nearbyRegiEquip_l, &building);
}

}  // namespace game
