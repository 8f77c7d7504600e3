/*
 * Decides what may be built, moved or taken away on the map now shown, and carries it out. The
 * rules at the top change nothing. Build, Move and Demolish don't ask them, so the caller must do
 * so first, while Lay and TakeUp test each cell and pass over those that don't suit. Building,
 * laying and demolishing are paid for in ideas. All the deeds bring the map's totals up to date
 * once the chips have changed.
 */
#include "game/store/map/Construction.h"

#include "framework/world/BalloonObject.h"
#include "framework/world/WorldComponent.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/map/GameMap.h"
#include "game/store/map/MapManager.h"
#include "game/store/map/MyEffect.h"
#include "game/store/people/BreakRoom.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"

namespace game {
namespace {

constexpr int kTopicRemark = 37;

GameMap& ShownMap() {
    return MapManager::GetInstance().currentMap_();
}

int TypeAt(const GameMap& map, int xi, int yi) {
    const MapChip* chip = map.GetMapChipFromLocation(xi, yi);
    // Off the map the answer is -1, so the caller can compare types at the border without a test
    // for null.
    return chip ? chip->Type() : -1;
}

bool FitsIndoors(const ChipModel& model, const GameMap& map, const MapChip& chip, const ChipModel& there) {
    const int xi = chip.Xi(), yi = chip.Yi();
    // The cell next to an entrance on these two sides is kept clear, so that nothing blocks the
    // door.
    const bool atDoor = TypeAt(map, xi + 1, yi) == ChipModel::TYPE_ENTRANCE_SIDE ||
                        TypeAt(map, xi, yi + 1) == ChipModel::TYPE_ENTRANCE_FRONT;
    if (!map.CheckLot(xi, yi) || atDoor) return false;
    if (there.Check(ChipModel::FLAG_CLERK_ONLY) || there.type_ == ChipModel::TYPE_ROOF) return false;
    // Decided before the test for a building below, because a floor may be laid under what already
    // stands there.
    if (model.type_ == ChipModel::TYPE_FLOOR) return there.Check(ChipModel::FLAG_INDOOR);
    const bool needsWall =
        model.type_ == ChipModel::TYPE_FACILITY && model.proc_id_ == ChipModel::CHIP_USESPACE_EAT;
    // The comparison relies on the order of BUILD_LOCATION: WINDOW and the values before it will
    // do for a place to eat.
    return !chip.GetBuilding() &&
           (!needsWall || map.GetBuildLocation(xi, yi) <= ChipModel::BUILD_LOCATION::WINDOW);
}

bool FitsOutdoors(const ChipModel& model, const GameMap& map, const MapChip& chip, const ChipModel& there) {
    // A model other than a floor isn't put onto itself. This compares addresses, so `model` must
    // be the very object that the chip refers to, not a copy.
    return map.Ch_InBuildableOutDoorRange(chip.Xi(), chip.Yi()) &&
           !there.Check(ChipModel::FLAG_INDOOR | ChipModel::FLAG_BACKGROUND) &&
           there.type_ != ChipModel::TYPE_ENTRANCE_FRONT && there.type_ != ChipModel::TYPE_ENTRANCE_SIDE &&
           (model.type_ == ChipModel::TYPE_FLOOR || &there != &model) && there.Check(ChipModel::FLAG_WALK);
}

bool MayCover(const ChipModel& model, const GameMap& map, int xi, int yi) {
    const MapChip* chip = map.GetMapChipFromLocation(xi, yi);
    // A cell off the map or without a model refuses everything, which keeps a footprint from
    // reaching over the edge.
    if (!chip || !chip->Model()) return false;
    return model.Check(ChipModel::FLAG_INDOOR) ? FitsIndoors(model, map, *chip, *chip->Model())
                                               : FitsOutdoors(model, map, *chip, *chip->Model());
}

/// What people talk about gets a remark and glitters; the rest comes out of a cloud of dust.
void ShowFinished(const Building& building) {
    ChipModel& model = *building.Model();
    const bool talkedAbout = !model.Check(ChipModel::FLAG_INDOOR) && model.topic_up_ > 0;
    building.map_()->ForMapChips(building.Footprint(), [&](const MapChip& chip) {
        const Point at = chip.GetCenter();
        // The cast to void lets the lambda leave early with the same return type as at its end.
        if (!talkedAbout) return void(MyEffect::AddSmoke(at.X, at.Y, chip.GetGroundHeight()));

        const FukidashiData& remark = Data::fukidashiData[kTopicRemark];
        const auto balloon = Make<BalloonObject>(Balloon(remark.text, remark.color), 30, 0,
                                                 static_cast<BalloonStyles>(remark.style));
        // Raised by the height of the sprite, so the balloon hangs above the building and not over
        // its foot.
        balloon->Position = PointF(Point(at.X, at.Y - model.GetSeb()->GetSprite(0, 0).H));
        MapManager::GetInstance().world_->Add(balloon);
        MyEffect::AddKirakira(at.X, at.Y, chip.GetGroundHeight());
    });
}

void SetUp(Building& building) {
    // -1 marks a building without a number. One that already has a number keeps it.
    if (building.building_number == -1) building.building_number = MapManager::GetBuildingNumber(building);
    // Move() keeps the same order of location first and charm bonus second.
    building.SetBuildingLeftTopLocation();
    building.SetPlacementCharmBonus();
    building.Init();
    MapManager::GetInstance().TakeIntoUse(building);
    ShowFinished(building);
}

/// A floor goes under what stands there, and a wall is built again on anything else.
void LayOn(GameMap& map, MapChip& chip, const ChipModel& model) {
    if (model.type_ == ChipModel::TYPE_FLOOR) return map.Pave(chip, model.id_);
    const auto found = std::ranges::find_if(chip.Layers(), [](const Layer& layer) {
        return layer.Core() && layer.Core()->type_ == ChipModel::TYPE_WALL;
    });
    // A copy, not a reference, since the Build call below may change the layers that `found`
    // points into. Model id -1 stands for no wall.
    const Layer wall = found == chip.Layers().end() ? Layer(nullptr, -1, 0) : *found;
    map.Build(model.id_, chip.Xi(), chip.Yi(), model.frame_, false);
    if (wall.ModelId() == -1) return;
    Trace(u"Rebuild wall");
    // The wall goes on last and so ends up above what was just built.
    map.Build(wall.ModelId(), chip.Xi(), chip.Yi(), wall.Frame(), false);
}

void UpdateTotals() {
    MapManager::GetInstance().UpdateMapTotals(S::CurrentMapId);
}

}  // namespace

// --- Rules -------------------------------------------------------------------------------------------------

bool Construction::IsBuildPossible(const ChipModel& model, const Location& anchor, int frame,
                                   const Building* moved) {
    const GameMap& map = ShownMap();
    const Rect cells = FootprintOf(anchor.Xi, anchor.Yi, model.GetSize(frame));
    for (int y = cells.Top(); y < cells.Bottom(); ++y) {
        for (int x = cells.Left(); x < cells.Right(); ++x) {
            // A building doesn't stand in its own way, so it can be moved by a single cell and
            // overlap its old place. Without `moved` no cell gets this exemption.
            const bool itsOwn = moved && map.GetBuildingFromLocation(x, y) == moved;
            if (!itsOwn && !MayCover(model, map, x, y)) return false;
        }
    }
    return true;
}

bool Construction::CanMoveTo(const Building& moved, const Location& anchor, int frame) {
    const ChipModel& model = *moved.Model();
    // A move is held to more than a new building: the loop below also refuses cells with another
    // building and indoor cells with anything but a floor. It can only turn the answer to false,
    // never back to true.
    bool free = IsBuildPossible(model, anchor, frame, &moved);
    ShownMap().ForMapChips(FootprintOf(anchor.Xi, anchor.Yi, model.GetSize(frame)), [&](const MapChip& cell) {
        const bool wall = cell.Check(ChipModel::FLAG_INDOOR) && cell.Type() != ChipModel::TYPE_FLOOR;
        // A cell with a building is judged by whose it is, and the wall test applies to cells
        // without one.
        if (cell.GetBuilding() ? cell.GetBuilding() != &moved : wall) free = false;
    });
    return free;
}

bool Construction::CanReplace(const MapChip* mc) {
    return mc && mc->GetBuilding() && mc->Model()->Check(ChipModel::FLAG_REPLACEABLE);
}

const ChipModel* Construction::GetDemolished(const MapChip& chip) {
    const ChipModel* top = chip.Model();
    // A bare wall isn't taken down itself. The floor below it is named instead, or null if there
    // is none, so callers must be ready for null.
    if (!top || chip.GetBuilding() || top->type_ != ChipModel::TYPE_WALL) return top;
    return chip.FindLayer([](const ChipModel& model) { return model.type_ == ChipModel::TYPE_FLOOR; });
}

// Gives the reason why the chip has to stay, or null if it may go. Fewer than 2 means that this
// one is the last of its kind.
Text Construction::WhyIndispensable(const MapChip& chip) {
    if (chip.Type() == ChipModel::TYPE_BREAK_ROOM && ShownMap().breakRoom_.size() < 2)
        return u"店内に休憩室が1つは必要です。";
    if (chip.Type() == ChipModel::TYPE_REGISTER &&
        MapManager::GetInstance().GetCashRegisterList(S::CurrentMapId).size() < 2)
        return u"店内にレジ1台は必要です。";
    return nullptr;
}

// Building is free during the tutorial, and a negative price counts as 0, so building never pays
// ideas out.
int Construction::BuildCost(const ChipModel& model) {
    return PlayerData::GetInstance().flg_game.Has(PlayerData::GAME_TUTORIAL)
               ? 0
               : std::max(model.build_price_, 0);
}

// --- Deeds -------------------------------------------------------------------------------------------------

Building* Construction::Build(const ChipModel& model, const Location& anchor, int frame) {
    GameMap& map = ShownMap();
    // Held until the method returns, so that the clearing, the building and the totals fall within
    // one batch.
    const MapBatch batch(map);
    // Paid once for the whole building, whatever its size, while Lay() pays for each cell.
    AppData::SubIdea(BuildCost(model));
    if (model.Core->CheckSpace(frame) && !model.Check(ChipModel::FLAG_INDOOR)) {
        map.ForMapChips(FootprintOf(anchor.Xi, anchor.Yi, model.GetSize(frame)), [&](MapChip& chip) {
            // Takes off layer after layer while the chip can still be destroyed. The chip may go
            // on saying so, and the count then ends the loop: a chip of 3 layers gets 4 rounds at
            // most.
            for (int layers = chip.Length() + 1; layers > 0 && chip.Check(ChipModel::FLAG_DESTRUCT); --layers)
                map.Destruct(chip, true);
        });
    }
    const auto* chip = static_cast<const MapChip*>(map.Build(model.id_, anchor.Xi, anchor.Yi, frame, false));
    Building* building = model.Check(ChipModel::FLAG_BUILDING) ? chip->GetBuilding() : nullptr;
    // A model with a building time is returned without being set up.
    if (building && model.buildTime_ == 0) SetUp(*building);
    UpdateTotals();
    return building;
}

void Construction::Lay(const ChipModel& model, std::span<MapChip* const> cells) {
    GameMap& map = ShownMap();
    const MapBatch batch(map);
    for (MapChip* chip : cells) {
        // Tested just before each cell is laid, since the cells before it may have changed the
        // map. One that fails costs nothing: 4 cells at 5 ideas with one refused cost 15.
        if (!IsBuildPossible(model, chip->GetLocation(), model.frame_)) continue;
        AppData::SubIdea(BuildCost(model));
        LayOn(map, *chip, model);
    }
    UpdateTotals();
}

void Construction::Move(Building& building, const Location& to, int frame) {
    GameMap& map = ShownMap();
    const MapBatch batch(map);
    // Read before Replace, because the people, the break room and the chip itself are all found by
    // the old location.
    const Location from = building.RightBottom();
    // People let go of the building while it still stands in its old place.
    building.ClearHuman();
    BreakRoom* room =
        building.Type() == ChipModel::TYPE_BREAK_ROOM ? map.GetBreakRoom(from.Xi, from.Yi) : nullptr;
    if (room) {
        for (const Ref<Clerk>& clerk :
             HumanManager::GetInstance().GetClerkInBreakList(map.MapId(), from.Xi, from.Yi))
            clerk->MoveToBreakRoom(to);
    }
    map.Replace(from.Xi, from.Yi, to.Xi, to.Yi, frame);
    // From here on the building stands in its new place. Its corner, its own bonus and those
    // around it follow in that order, and the break room is updated from the building after them.
    building.SetBuildingLeftTopLocation();
    building.SetPlacementCharmBonus();
    MapManager::UpdateBonusesAround(building);
    if (room) room->UpdateInfo(building);
    UpdateTotals();
}

void Construction::Demolish(MapChip& chip) {
    GameMap& map = ShownMap();
    // There must be something to demolish here: null from GetDemolished() is not handled.
    const ChipModel& model = *GetDemolished(chip);
    AppData::SubIdea(model.break_price_);
    if (Building* building = chip.GetBuilding()) {
        // Goods, break room and people are dealt with while the building still exists. After
        // Destruct the pointer must not be used.
        building->InitSellProduct(-1);
        if (model.type_ == ChipModel::TYPE_BREAK_ROOM)
            MapManager::GetInstance().RemoveMapBreakRoom(map.MapId(), *building);
        building->ClearHuman();
    }
    map.Destruct(chip, true);
    UpdateTotals();
    // Taking something away can open new ways, so the costs are worked out over the whole lot and
    // after the chip has changed.
    map.UpdateNeighborRouteCost(map.Lot.Range());
}

void Construction::TakeUp(int modelId, std::span<MapChip* const> cells) {
    GameMap& map = ShownMap();
    const MapBatch batch(map);
    for (MapChip* chip : cells) {
        const ChipModel* model = GetDemolished(*chip);
        // Cells that hold something else are left alone, so a stretch dragged across several
        // models takes up just the chosen one.
        if (!model || model->id_ != modelId) continue;
        if (model->Check(ChipModel::FLAG_INDOOR)) {
            map.Destruct(*chip, true);
        } else {
            // Shown before Pave puts the forecourt in place of what was there. Indoors the layer
            // is simply removed, while outdoors the ground gets a new surface.
            map.ShowDemolition(*chip);
            map.Pave(*chip, ChipModel::ID_FORECOURT);
        }
    }
    UpdateTotals();
}

}  // namespace game
