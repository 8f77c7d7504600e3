// The player's lot and the rival's follow the same rules: a rectangle whose outer ring is the walls, with
// strips on the left, on the right and at the back that open level by level.

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/store/business/RivalManager.h"
#include "game/store/map/MapManager.h"

namespace game {
namespace {

// Gathers the chips row by row before anything is done to them, so callers can change them without
// disturbing the walk. The map goes on owning them.
template <class Test>
std::vector<MapChip*> ChipsWhere(const GameMap& map, Test test) {
    std::vector<MapChip*> chips;
    map.ForMapChips(map.WholeMap(), [&](MapChip& chip) {
        if (test(chip)) chips.push_back(&chip);
    });
    return chips;
}

/// Of the strips from one level to another.
std::vector<MapChip*> StripChips(const GameMap& map, bool rival, int from,
                                 int to = std::numeric_limits<int>::max()) {
    return ChipsWhere(map, [&](const MapChip& chip) {
        const int level = chip.GetExpandLevel(rival);
        // Ordinary chips have level 0, so the lower bound is never below 1. An upper bound of -1,
        // from a map that no area owns, finds nothing.
        return level >= std::max(from, 1) && level <= to;
    });
}

/// The whole lot with its walls and strips; Rect::Null without one.
Rect OuterLot(const GameMap& map, bool rival) {
    Rect bounds = Rect::Null;
    const auto isLot = [&](const ChipModel& model) {
        // Both lots carry FLAG_LOT; the rival flag tells them apart.
        return model.Check(ChipModel::FLAG_LOT) && model.Check(ChipModel::FLAG_RIVAL) == rival;
    };
    map.ForMapChips(map.WholeMap(), [&](const MapChip& chip) {
        if (chip.FindLayer(isLot)) bounds = Union(bounds, {chip.Xi(), chip.Yi(), 1, 1});
    });
    return bounds;
}

/// What lies inside the present walls, which stand on the innermost line of the locked strips.
Rect InsideWalls(const GameMap& map, const Rect& outer, bool rival) {
    // For an outer lot at (10, 5) of 12 by 10 cells, the search starts with columns 11 to 20 and
    // rows 6 to 13. Two locked columns on the left, one on the right and one locked row at the
    // back leave columns 13 to 19 and rows 7 to 13.
    const Rect inside = Grow(outer, -1);
    int left = inside.Left(), right = inside.Right(), top = inside.Top();
    const int bottom = inside.Bottom();
    const auto isLocked = [&](int xi, int yi) { return map.Mapchip(xi, yi)->IsExpandMapChip(rival); };
    // The sides are measured in the front row, which the strips at the back do not reach. The
    // bounds keep the two sides from passing each other.
    while (left < right && isLocked(left, bottom - 1))
        left++;
    while (left < right && isLocked(right - 1, bottom - 1))
        right--;
    // Has to follow the sides: it looks down the first open column, since a locked side column
    // would make the back seem locked all the way.
    while (top < bottom && left < right && isLocked(left, top))
        top++;
    return {left, top, right - left, bottom - top};
}

bool HasInside(const Rect& outer) {
    // Two cells in a direction are nothing but walls; 3 by 3 is the smallest lot with a cell
    // inside.
    return outer && outer.Width > 2 && outer.Height > 2;
}

/// Beside a rectangle, but not at its corners.
bool IsOnRing(const Rect& inside, int xi, int yi) {
    // Right and Bottom lie just beyond the rectangle. For columns 13 to 19 the side walls are 12
    // and 20. A corner is neither in a column nor in a row of the inside, so both tests fail
    // there.
    const bool column = xi >= inside.Left() && xi < inside.Right(),
               row = yi >= inside.Top() && yi < inside.Bottom();
    return (column && (yi == inside.Top() - 1 || yi == inside.Bottom())) ||
           (row && (xi == inside.Left() - 1 || xi == inside.Right()));
}

// Lets the update methods run again over a list that is already filled without listing anything
// twice.
template <class T>
void AddOnce(std::vector<T*>& list, T* entry) {
    if (IListExtension::IndexOf(list, entry) == -1) list.push_back(entry);
}

// Only adds to the two lists; whoever wants them without old entries empties them first. Doors,
// cells that are not indoors and the player's locked strips are left out.
void CollectFloors(const GameMap& map, const Rect& area, std::vector<MapChip*>& customers,
                   std::vector<MapChip*>& clerks) {
    map.ForMapChips(area, [&](MapChip& chip) {
        const bool door =
            chip.Type() == ChipModel::TYPE_ENTRANCE_FRONT || chip.Type() == ChipModel::TYPE_ENTRANCE_SIDE;
        if (!chip.Check(ChipModel::FLAG_INDOOR) || door || chip.IsExpandMapChip()) return;
        // The floor is searched for among the layers, so a cell counts even when something stands
        // on it. The topmost floor decides whether it is for clerks or customers.
        if (const ChipModel* floor =
                chip.FindLayer([](const ChipModel& m) { return m.type_ == ChipModel::TYPE_FLOOR; }))
            AddOnce(floor->Check(ChipModel::FLAG_CLERK_ONLY) ? clerks : customers, &chip);
    });
    // A store that has grown lists its floors as it does after a load.
    for (auto* list : {&customers, &clerks})
        std::ranges::sort(*list, {}, [](const MapChip* chip) { return std::pair(chip->Yi(), chip->Xi()); });
}

bool IsFloorLayer(const Layer& layer) {
    return layer.Core() && layer.Core()->type_ == ChipModel::TYPE_FLOOR;
}

// Changes the model within the layer, so the order of the layers and what stands above stay as
// they are. The cell is then reported as changed and the route costs around it are renewed.
void Repave(MapChip& chip, Layer& layer, int floorId) {
    layer.SetModelId(floorId, Data::chipModel[floorId].frame_);
    chip.Map->AddUpdateArea({chip.Xi(), chip.Yi(), 1, 1});
    chip.Map->UpdateNeighborRouteCost({chip.Xi(), chip.Yi(), 1, 1});
}

// Indoor walls are kept while the other walls go, because the store's border moves outwards.
// Floors, strip points and strip covers go as well; every other type is kept.
bool SurvivesOpening(const ChipModel& model) {
    if (model.type_ == ChipModel::TYPE_WALL) return model.Check(ChipModel::FLAG_INDOOR);
    return model.type_ != ChipModel::TYPE_FLOOR && model.type_ != ChipModel::TYPE_EXPAND_POINT &&
           model.type_ != ChipModel::TYPE_EXPAND_FLOOR;
}

/// The road blocks that join a cell in its row and in its column.
Rect RoadBlockAround(const GameMap& map, int xi, int yi) {
    // Counts the road blocks in one direction, beginning beside the cell, up to the map's edge or
    // the first chip of another type.
    const auto reach = [&](int dx, int dy) {
        for (int steps = 1;; steps++) {
            const MapChip* chip = map.GetMapChipFromLocation(xi + dx * steps, yi + dy * steps);
            if (!chip || chip->Type() != ChipModel::TYPE_ROAD_BLOCK) return steps - 1;
        }
    };
    const int left = reach(-1, 0), up = reach(0, -1);
    // With two blocks to the left of (8, 4), one to the right and none above or below, this is (6,
    // 4) with 4 by 1 cells, so columns 6 to 9.
    const Rect blocks(xi - left, yi - up, left + 1 + reach(1, 0), up + 1 + reach(0, 1));
    Trace(u"[ROADBLOCK] Left ", blocks.Left(), u" , Right ", blocks.Right() - 1, u" , Up ", blocks.Top(),
          u" , Down ", blocks.Bottom() - 1);
    return blocks;
}

/// -1 for a map that no area owns.
int PlayerLevelOn(const GameMap& map) {
    // This level is the highest that is open: strips up to it are earned, those above it are still
    // locked.
    const PlayerData& player = PlayerData::GetInstance();
    const int areaId = player.GetAreaId(map.MapId());
    return areaId == -1 ? -1 : port::At(player.area_expand_lv_, areaId);
}

int RivalLevelOn(const GameMap& map) {
    const int areaId = PlayerData::GetInstance().GetAreaId(map.MapId());
    return areaId == -1
               ? -1
               : port::At(RivalManager::GetInstance().rivals_, areaId)[RivalManager::RIVAL::EXPAND_LV];
}

}  // namespace

// --- Opening strips ----------------------------------------------------------------------------------------

int GameMap::GetMaxExpandLevel(bool rival) const {
    int highest = 0;
    ForMapChips(WholeMap(),
                [&](const MapChip& chip) { highest = std::max(highest, chip.GetExpandLevel(rival)); });
    return highest;
}

// Takes a finished list because opening a chip removes the very point by which its strip is
// recognised.
void GameMap::OpenStrips(const std::vector<MapChip*>& chips, bool rival) {
    if (chips.empty()) return;
    const MapBatch batch(*this);
    for (MapChip* chip : chips)
        OpenStripChip(*chip, rival);
}

/// Down to the ground, on which comes what the strip has hidden.
void GameMap::OpenStripChip(MapChip& chip, bool rival) {
    std::vector<std::pair<int, int>> kept;
    // The framework's Destruct is called by name, which passes by what GameMap::Destruct does for
    // the store. A building standing here is not noted in the list of kept models.
    if (chip.GetBuilding()) TfMap::Destruct(chip);
    // Takes one layer off at a time and stops at the last, the ground. A chip with a cover, a
    // strip point and an indoor wall above the ground keeps just the wall.
    while (chip.Length() > 1) {
        if (chip.Type() == ChipModel::TYPE_EXPAND_FLOOR) ShowDemolition(chip);
        if (SurvivesOpening(Checked(chip.Model()))) {
            // Model and frame have to be noted now, as the layer is gone after the Destruct below.
            kept.emplace_back(chip.ModelId(), chip.Frame());
            Trace(u"Regist tmp chipmodel ", chip.ModelId(), u" at xi ", chip.Xi(), u" yi ", chip.Yi(),
                  u" frame ", chip.Frame());
        }
        TfMap::Destruct(chip);
    }
    for (const auto& [modelId, frame] : kept) {
        if (!rival) Trace(u" try rebuild tmp model ");
        Build(modelId, chip.Xi(), chip.Yi(), frame, true);
        // What was kept may be a mere layer. Only if the chip now has a building of this very
        // model is it set up, and Init is run for the player's alone.
        if (Building* building = chip.GetBuilding(); building && building->ModelId() == modelId) {
            if (!rival) building->Init();
            SetUpBuilding(*building);
        }
    }
}

// --- The player's ------------------------------------------------------------------------------------------

void GameMap::CreateExpandFloor() {
    // At level 2 the list holds the strips of levels 3 and 4. A map without an area gets an empty
    // list.
    const int level = PlayerLevelOn(*this);
    expandFloor_ = level == -1 ? std::vector<MapChip*>() : StripChips(*this, false, level + 1);
}

std::vector<MapChip*> GameMap::GetEarnedExpandFloor() const {
    // At level 2 this finds strips 1 and 2 if they are still on the map. Once opened they have
    // lost their strip points, so a second call finds nothing.
    return StripChips(*this, false, 1, PlayerLevelOn(*this));
}

void GameMap::RemoveExpandFloor() {
    OpenStrips(GetEarnedExpandFloor(), false);
}

void GameMap::UpdateLot() {
    // Cleared first, so that a map without a usable lot ends up with none instead of the old one.
    // The lists of entrances and floors go by Lot and need this to have run before them.
    Lot.Clear();
    const Rect outer = OuterLot(*this, false);
    // One cell less than the outer lot: from column 10 with a width of 12, Right becomes 21, the
    // last column, and not 22.
    storeRect = outer ? Rect(outer.X, outer.Y, outer.Width - 1, outer.Height - 1) : Rect();
    if (!HasInside(outer)) return;
    const Rect inside = InsideWalls(*this, outer, false);
    // Only the open inside belongs to Lot, so this has to be worked out again whenever strips have
    // been opened.
    ForCells(inside, [&](int xi, int yi) { Lot.Set(xi, yi, true); });
    Trace(u" Change LOT Left to ", inside.Left());
    Trace(u" Change LOT Right to ", inside.Right());
    Trace(u" Change LOT Top to ", inside.Top());
    Trace(u"[LOT]  UP", inside.Top(), u" RIGHT ", inside.Right(), u" DOWN ", inside.Bottom(), u" LEFT ",
          inside.Left());
}

void GameMap::CreateEntranceList() {
    entrances_.clear();
    UpdateEntranceList();
}

// Adds doors that stand on the ring around the present lot and drops none. CreateEntranceList
// empties the list first.
void GameMap::UpdateEntranceList() {
    for (Building* door : Buildings()) {
        if (door->IsEntrance() && !door->Check(ChipModel::FLAG_RIVAL | ChipModel::FLAG_INDOOR) &&
            CheckLotBorder(door->xi_, door->yi_))
            AddOnce(entrances_, door);
    }
    Trace(u"[UpdateEntraceList] entrances_ = ", entrances_.size());
}

void GameMap::CreateFloorList() {
    floorList_ = clerkfloorList_ = {};
    UpdateFloorList();
}

void GameMap::UpdateFloorList() {
    CollectFloors(*this, Lot.Range(), floorList_, clerkfloorList_);
    Trace(u"[UpdateFloorList]  clerkfloorList_ = ", clerkfloorList_.size(), u" , floorList_ = ",
          floorList_.size());
}

void GameMap::UpdateBuildingPlacementCharmBonus() {
    for (Building* building : Buildings())
        building->SetPlacementCharmBonus();
}

void GameMap::InitFloor() {
    // With -1 the layout has no floor of its own and the present one stays. Otherwise floorList_
    // must be filled already; the clerks' floor is not in it and is not paved.
    const int floorId = PlayerData::GetInstance().GetLayout(MapId()).default_floorId_;
    if (floorId == -1) return;
    const MapBatch batch(*this);
    for (MapChip* chip : floorList_)
        Pave(*chip, floorId);
}

// Changes every floor layer of the chip, unlike InitRivalFloor, which changes just the lowest.
void GameMap::Pave(MapChip& chip, int floorId) {
    for (Layer& layer : chip.Layers()) {
        if (IsFloorLayer(layer)) Repave(chip, layer, floorId);
    }
}

void GameMap::UnlockAllianceRoad(std::span<const int> allianceInfo, bool showEffect) {
    using Info = PlayerData::ALLIANCE_INFO;
    // Starts with the whole map and narrows to the blocks around the alliance's cell if one is
    // given.
    Rect road = WholeMap();
    if (!allianceInfo.empty()) {
        // The ally counts as still under construction until this flag is cleared, which also keeps
        // its windows dark.
        Data::allianceData[allianceInfo[Info::ALLIANCEID]].SetFlag2(AllianceData::FLAG2_POSTCONSTRUCTING,
                                                                    false);
        road = RoadBlockAround(*this, port::At(allianceInfo, Info::XI), port::At(allianceInfo, Info::YI));
    }
    const MapBatch batch(*this);
    ForMapChips(road, [&](MapChip& chip) {
        // The rectangle spans the arms of a cross and can hold other chips between them.
        if (chip.Type() != ChipModel::TYPE_ROAD_BLOCK) return;
        Destruct(chip, showEffect);
        // A spawn point has waited under it as a layer.
        const int below = chip.ModelId();
        if (chip.GetBuilding() || (below != ChipModel::ID_SPAWN_IN && below != ChipModel::ID_SPAWN_OUT))
            return;
        // A spawn point that is a mere layer is not among the buildings. It is taken off, built
        // again as a building and set up.
        TfMap::Destruct(chip);
        Build(below, chip.Xi(), chip.Yi(), true);
        SetUpBuilding(Checked(chip.GetBuilding()));
    });
    MainScreen::RedrawMap();
}

bool GameMap::CheckLotBorder(int xi, int yi) const {
    return IsOnRing(Lot.Range(), xi, yi);
}

bool GameMap::Ch_InBuildableOutDoorRange(int xi, int yi) const {
    const Rect lot = Lot.Range();
    const MapChip* chip = GetMapChipFromLocation(xi, yi);
    const bool farCorner = xi == lot.Right() && yi == lot.Bottom();
    // The lot with the wall column on its right and the wall row in front, but without the corner
    // where they meet. For columns 13 to 19 and rows 7 to 13 that is 13 to 20 by 7 to 14 without
    // (20, 14). Locked strips are excluded.
    return Rect(lot.X, lot.Y, lot.Width + 1, lot.Height + 1).Contains(xi, yi) && !farCorner && chip &&
           !chip->IsExpandMapChip();
}

bool GameMap::Ch_IsIndoorCorner(int xi, int yi) const {
    const Rect lot = Lot.Range();
    // These are the four corner cells of the floor itself, inside the walls.
    return (xi == lot.Left() || xi == lot.Right() - 1) && (yi == lot.Top() || yi == lot.Bottom() - 1);
}

// The tests go from strong to weak: outside the lot, clerks' area, indoor wall, then the place
// along the edge. Mapchip is asked only after the test of the lot.
int GameMap::GetBuildLocation(int xi, int yi) const {
    const Rect lot = Lot.Range();
    if (!lot.Contains(xi, yi)) return ChipModel::OUTDOOR;
    const MapChip& chip = *Mapchip(xi, yi);
    if (chip.Check(ChipModel::FLAG_CLERK_ONLY)) return ChipModel::CLERK_ONLY;
    // Looks beneath what the chip shows. The topmost layer that is either for clerks or an indoor
    // wall settles it.
    const ChipModel* deciding = chip.FindLayer([](const ChipModel& model) {
        return model.Check(ChipModel::FLAG_CLERK_ONLY) ||
               (model.type_ == ChipModel::TYPE_WALL && model.Check(ChipModel::FLAG_INDOOR));
    });
    if (deciding)
        return deciding->Check(ChipModel::FLAG_CLERK_ONLY) ? ChipModel::CLERK_ONLY : ChipModel::WALL;
    // The right and front edges come first, so they win at shared corners: in a lot of columns 13
    // to 19 and rows 7 to 13, (19, 7) is WINDOW, (13, 7) is WALL and (15, 9) is CENTER.
    if (xi == lot.Right() - 1 || yi == lot.Bottom() - 1) return ChipModel::WINDOW;
    return xi == lot.Left() || yi == lot.Top() ? ChipModel::WALL : ChipModel::CENTER;
}

// --- The rival's -------------------------------------------------------------------------------------------

bool GameMap::IsRivalOpen() const {
    // A temporary map belongs to no world, so the manager is not asked about its id.
    return !isTmp_ && RivalManager::GetInstance().IsOpenOnMap(MapId());
}

Rect GameMap::GetRivalRect(bool includeExpand) const {
    const Rect outer = OuterLot(*this, true);
    if (!HasInside(outer)) return {};
    // With the strips this is everything within the outermost walls; without them it ends at the
    // walls as they stand now.
    return includeExpand ? Grow(outer, -1) : InsideWalls(*this, outer, true);
}

void GameMap::UpdateRivalLot(bool includeExpand) {
    rivalRect = GetRivalRect(includeExpand);
    Trace(u"[RIVAL LOT] MAP ID", MapId(), u" UP ", rivalRect.Top(), u" RIGHT ", rivalRect.Right(), u" DOWN ",
          rivalRect.Bottom(), u" LEFT ", rivalRect.Left());
}

bool GameMap::CheckRivalLotBorder(int xi, int yi) const {
    return IsOnRing(rivalRect, xi, yi);
}

void GameMap::CreateRivalExpandFloor(bool isReOpen) {
    // A store that reopens has no locked strips. On a map that no area owns the list is left as it
    // was.
    if (const int level = RivalLevelOn(*this); level != -1)
        rival_expandFloor_ = isReOpen ? std::vector<MapChip*>() : StripChips(*this, true, level + 1);
}

void GameMap::RemoveRivalExpandFloor() {
    // At level 0 the upper bound is 0, and nothing is opened.
    OpenStrips(StripChips(*this, true, 1, RivalLevelOn(*this)), true);
}

void GameMap::CreateRivalEntranceList() {
    rival_entrances_ = rival_breakEntrances_ = rival_toiletEntrances_ = {};
    UpdateRivalEntranceList();
    Trace(u"[RIVAL] Map Id ", MapId(), u" total entrance ", rival_entrances_.size());
}

// Sorts the rival's doors: indoor ones lead to the break room if they are for clerks and otherwise
// to the toilet, while others count only on the ring around rivalRect. UpdateRivalLot must
// therefore have run before.
void GameMap::UpdateRivalEntranceList() {
    for (Building* door : Buildings()) {
        if (!door->IsEntrance() || !door->IsRival()) continue;
        if (door->Check(ChipModel::FLAG_INDOOR))
            AddOnce(door->Check(ChipModel::FLAG_CLERK_ONLY) ? rival_breakEntrances_ : rival_toiletEntrances_,
                    door);
        else if (CheckRivalLotBorder(door->xi_, door->yi_))
            AddOnce(rival_entrances_, door);
    }
    Trace(u"[UpdateRivalEntraceList]  breakEntrances_ = ", rival_breakEntrances_.size(),
          u" , toiletEntrances_ = ", rival_toiletEntrances_.size(), u" , entrances_ = ",
          rival_entrances_.size());
}

void GameMap::CreateRivalFloorList() {
    rival_floorList_ = rival_clerkfloorList_ = {};
    // The lists have been emptied by now, so on a map without an area they stay empty.
    if (RivalLevelOn(*this) != -1) UpdateRivalFloorList();
    Trace(u"[RivalFloorList]  clerkfloorList_ = ", rival_clerkfloorList_.size(), u" , floorList_ = ",
          rival_floorList_.size());
}

void GameMap::UpdateRivalFloorList() {
    CollectFloors(*this, rivalRect, rival_floorList_, rival_clerkfloorList_);
    Trace(u"[UpdateRivalFloorList]  clerkfloorList_ = ", rival_clerkfloorList_.size(), u" , floorList_ = ",
          rival_floorList_.size());
}

void GameMap::SetRivalMapChipFlag() {
    // Takes the locked strips in, so the marks do not depend on how far the rival has grown.
    const Rect inside = GetRivalRect(true);
    if (inside.Width == 0) return;
    // With its walls, but for the left one
    int added = 0;
    // From an inside of (30, 8) with 6 by 5 cells this marks columns 30 to 36 and rows 7 to 13.
    // Column 36 and rows 7 and 13 are walls.
    ForMapChips({inside.X, inside.Y - 1, inside.Width + 1, inside.Height + 2}, [&](MapChip& chip) {
        // Counts before the mark is set, so only chips that are new to the rival add to the
        // number.
        added += !chip.isRival();
        chip.SetRival(true);
    });
    Trace(u"[SetRivalMapChipFlag] MAP ID ", MapId(), u" total new rival chip ", added);
}

void GameMap::CreateRivalFlagMapchipList() {
    // Goes by the marks, so SetRivalMapChipFlag has to come first.
    rival_mapchipList_ = ChipsWhere(*this, [](const MapChip& chip) { return chip.isRival(); });
    Trace(u"Total rival flag mapchip ", rival_mapchipList_.size());
}

void GameMap::InitRivalFloor() {
    if (RivalLevelOn(*this) == -1 || IsRivalOpen()) return;
    const RivalData* rival = Data::rivalData.Find(RivalManager::GetInstance().GetMapRivalId(MapId()));
    // The id serves only to decide whether to pave, as the floor laid below is the one for closed
    // stores. Without a known rival it is 0, and paving goes ahead.
    const int floorId = rival ? Data::layoutData[rival->layout_].default_floorId_ : 0;
    if (floorId == -1) return;
    Trace(u"INIT FLOOR ID : ", floorId);
    const MapBatch batch(*this);
    const auto pave = [](MapChip& chip) {
        // Layers are listed from the top, so the search from the end finds the lowest floor.
        // Floors laid above it are not touched.
        const auto lowest = std::find_if(chip.Layers().rbegin(), chip.Layers().rend(), IsFloorLayer);
        if (lowest != chip.Layers().rend()) Repave(chip, *lowest, ChipModel::ID_RIVAL_FLOOR_CLOSE);
    };
    ForMapChips(rivalRect, pave);
    // The locked strips lie outside rivalRect when it ends at the present walls, so they are paved
    // separately.
    for (MapChip* chip : rival_expandFloor_)
        pave(*chip);
}

}  // namespace game
