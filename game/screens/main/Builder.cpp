#include "game/screens/main/Builder.h"

#include "framework/world/WorldComponent.h"
#include "game/data/Data.h"
#include "game/data/SoundDefine.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/screens/main/GameForm.h"
#include "game/shell/Screens.h"
#include "game/state/S.h"
#include "game/store/map/BuildPreview.h"
#include "game/store/map/GameMap.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/BreakRoom.h"
#include "game/store/people/Human.h"
#include "game/store/people/HumanManager.h"

namespace game {
namespace {

int TypeAt(const GameMap& map, int xi, int yi) {
    const MapChip* chip = map.GetMapChipFromLocation(xi, yi);
    return chip ? chip->Type() : -1;
}

bool FitsIndoors(const ChipModel& model, const GameMap& map, const MapChip& chip, const ChipModel& there) {
    const int xi = chip.Xi(), yi = chip.Yi();
    const bool atDoor = TypeAt(map, xi + 1, yi) == ChipModel::TYPE_ENTRANCE_SIDE ||
                        TypeAt(map, xi, yi + 1) == ChipModel::TYPE_ENTRANCE_FRONT;
    if (!map.CheckLot(xi, yi) || atDoor) return false;
    if (there.Check(ChipModel::FLAG_CLERK_ONLY) || there.type_ == ChipModel::TYPE_ROOF) return false;
    if (model.type_ == ChipModel::TYPE_FLOOR) return there.Check(ChipModel::FLAG_INDOOR);
    return !chip.GetBuilding();
}

bool FitsOutdoors(const ChipModel& model, const GameMap& map, const MapChip& chip, const ChipModel& there) {
    return map.Ch_InBuildableOutDoorRange(chip.Xi(), chip.Yi()) &&
           !there.Check(ChipModel::FLAG_INDOOR | ChipModel::FLAG_BACKGROUND) &&
           there.type_ != ChipModel::TYPE_ENTRANCE_FRONT && there.type_ != ChipModel::TYPE_ENTRANCE_SIDE &&
           (model.type_ == ChipModel::TYPE_FLOOR || &there != &model) && there.Check(ChipModel::FLAG_WALK);
}

/// Whether the model may cover this one cell.
bool _isBuildPossible(const ChipModel& model, const GameMap& map, int xi, int yi) {
    const MapChip* chip = map.GetMapChipFromLocation(xi, yi);
    if (!chip || !chip->Model()) return false;
    if (!model.Check(ChipModel::FLAG_INDOOR)) return FitsOutdoors(model, map, *chip, *chip->Model());

    const bool needsWall =
        model.type_ == ChipModel::TYPE_FACILITY && model.proc_id_ == ChipModel::CHIP_USESPACE_EAT;
    return FitsIndoors(model, map, *chip, *chip->Model()) &&
           (!needsWall || map.GetBuildLocation(xi, yi) <= ChipModel::BUILD_LOCATION::WINDOW);
}

/// One that takes time is taken into use when it is finished.
void SetUp(Building& building) {
    if (building.building_number == -1) building.building_number = MapManager::GetBuildingNumber(building);
    building.SetBuildingLeftTopLocation();
    building.SetPlacementCharmBonus();
    building.Init();
    if (!building.IsConstructing()) MapManager::GetInstance().TakeIntoUse(building);
}

}  // namespace

ChipModel*& Builder::Model() const noexcept {
    return BuildPreview::Current().buildModel_;
}

void Builder::Reset() {
    Model() = nullptr;
    BuildPreview::Current().buildPermissions_.clear();
    buildRoadStart_ = replaceFrom_ = Location::Null;
    grip_.reset();
    ahead_.reset();
    isTouchDrag_ = false;
    PlayerData::GetInstance().flg_game &= ~PlayerData::GAME_IN_REPLACE_STATE;
}

// --- Modes -------------------------------------------------------------------------------------------------

void Builder::BeginMode() {
    if (form_.InState(GameForm::STATE_MAIN)) {
        GameForm::GetCamera().SetFollowTarget(nullptr, 1, 0, 0);
        GameForm::World().ResetCursor();
        form_.onTouchChip_ = nullptr;
        ahead_.reset();
        const GameMap& map = GameForm::Map();
        const Location seen = map.GetCellLocation(GameForm::GetCamera().Center());
        if (!map.Ch_InBuildableOutDoorRange(seen.Xi, seen.Yi))
            BringView(MapManager::GetInstance().GetStoreCenter());
    }
    buildRoadStart_ = Location::Null;
}

/// The nearest one that takes what is held.
void Builder::OfferCell() {
    const Point from = GetAnchorPoint();
    const auto distance = [&](const MapChip* chip) { return (chip->GetCenter() - from).Length(); };
    const MapChip* nearest = nullptr;
    const GameMap& map = GameForm::Map();
    map.ForMapChips(map.WholeMap(), [&](const MapChip& chip) {
        if (IsPermitted(chip.GetLocation()) && (!nearest || distance(&chip) < distance(nearest)))
            nearest = &chip;
    });
    if (nearest && nearest->GetLocation() != GetCursorLocation()) BringView(nearest->GetCenter());
}

void Builder::BuildMode(ChipModel* model, int buildFrame) {
    const bool begins = form_.InState(GameForm::STATE_MAIN);
    BeginMode();
    Model() = model;
    buildFrame_ = buildFrame != -1 ? buildFrame : model ? model->frame_ : 0;
    constructBlinkWait_ = 0;
    const bool byRange = model && model->Check(ChipModel::FLAG_CONTINUE);
    form_.ChangeState(byRange ? GameForm::STATE_BUILD_RANGE : GameForm::STATE_BUILD);
    UpdateBuildPermission();
    if (begins && !byRange) OfferCell();
    form_.ResetOffscreen();
}

void Builder::DestructMode() {
    BeginMode();
    form_.ChangeState(GameForm::STATE_DESTRUCT);
    Model() = nullptr;
    UpdateBuildPermission();
}

void Builder::ReplaceMode(MapChip* from) {
    BeginMode();
    int& flags = PlayerData::GetInstance().flg_game;
    if (from) {
        flags |= PlayerData::GAME_IN_REPLACE_STATE;
        replaceFrom_ = from->GetBuilding()->RightBottom();
        BuildMode(from->Model(), from->Frame());
    } else {
        flags &= ~PlayerData::GAME_IN_REPLACE_STATE;
        Model() = nullptr;
        replaceFrom_ = Location::Null;
    }
    form_.ChangeState(GameForm::STATE_REPLACE);
}

// --- Rules -------------------------------------------------------------------------------------------------

bool Builder::CanReplace(const MapChip* mc) {
    return mc && mc->GetBuilding() && mc->Model()->Check(ChipModel::FLAG_REPLACEABLE);
}

const ChipModel* Builder::GetDemolished(const MapChip& chip) {
    const ChipModel* top = chip.Model();
    if (!top || chip.GetBuilding() || top->type_ != ChipModel::TYPE_WALL) return top;
    return chip.FindLayer([](const ChipModel& model) { return model.type_ == ChipModel::TYPE_FLOOR; });
}

Rect Builder::Footprint(const Location& anchor) const {
    return FootprintOf(anchor.Xi, anchor.Yi, Model() ? Model()->GetSize(buildFrame_) : Size(1, 1));
}

bool Builder::IsBuildPossible(const ChipModel& model, int xi, int yi, int frame) const {
    const GameMap& map = GameForm::Map();
    const Building* moved =
        replaceFrom_.IsEmpty() ? nullptr : map.GetBuildingFromLocation(replaceFrom_.Xi, replaceFrom_.Yi);
    const Rect cells = FootprintOf(xi, yi, model.GetSize(frame == -1 ? buildFrame_ : frame));
    for (int y = cells.Top(); y < cells.Bottom(); ++y) {
        for (int x = cells.Left(); x < cells.Right(); ++x) {
            const bool itsOwn = moved && map.GetBuildingFromLocation(x, y) == moved;
            if (!itsOwn && !_isBuildPossible(model, map, x, y)) return false;
        }
    }
    return true;
}

void Builder::UpdateBuildPermission() {
    if (form_.InState(GameForm::STATE_EXPAND)) return;
    const GameMap& map = GameForm::Map();
    auto& permitted = BuildPreview::Current().buildPermissions_;
    permitted.assign(map.Height(), std::vector<bool>(map.Width()));
    const auto isDemolishable = [](const ChipModel* model) {
        return model && model->Check(ChipModel::FLAG_DESTRUCT);
    };
    map.ForMapChips(map.WholeMap(), [&](const MapChip& chip) {
        permitted[chip.Yi()][chip.Xi()] = form_.InState(GameForm::STATE_DESTRUCT)
                                              ? isDemolishable(GetDemolished(chip))
                                              : Model() && IsBuildPossible(*Model(), chip.Xi(), chip.Yi());
    });
}

bool Builder::IsPermitted(const Location& cell) const {
    return BuildPreview::Current().IsPermitted(cell);
}

Point Builder::GetAnchorPoint() const {
    const Point& cursor = GameForm::World().Cursor();
    return ahead_ ? *ahead_ : grip_ ? cursor + *grip_ : cursor;
}

bool Builder::IsChoosing() const {
    return form_.InState(GameForm::STATE_DESTRUCT) ? buildRoadStart_.IsEmpty()
                                                   : form_.InState(GameForm::STATE_REPLACE) && !Model();
}

Location Builder::GetLocation(const Point& at) const {
    if (IsChoosing()) {
        const MapChip* seen = GameForm::Look(at).chip;
        if (CanReplace(seen)) return seen->GetBuilding()->RightBottom();
    }
    return GameForm::Map().GetCellLocation(PointF(at), !ahead_ && !grip_);
}

Location Builder::GetCursorLocation() const {
    return GetLocation(GetAnchorPoint());
}

MapChip* Builder::GetCursorChip() const {
    const Location cell = GetCursorLocation();
    return GameForm::Map().GetMapChipFromLocation(cell.Xi, cell.Yi);
}

std::vector<MapChip*> Builder::GetBuildRange() const {
    std::vector<MapChip*> chips;
    if (buildRoadStart_.IsEmpty()) return chips;
    const Location end = GetCursorLocation();
    const auto [left, right] = std::minmax(buildRoadStart_.Xi, end.Xi);
    const auto [top, bottom] = std::minmax(buildRoadStart_.Yi, end.Yi);
    GameForm::Map().ForMapChips({left, top, right - left + 1, bottom - top + 1}, [&](MapChip& chip) {
        if (chip.Model()) chips.push_back(&chip);
    });
    return chips;
}

int Builder::BuildCost(const ChipModel& model) {
    return PlayerData::GetInstance().flg_game & PlayerData::GAME_TUTORIAL ? 0
                                                                          : std::max(model.build_price_, 0);
}

int Builder::GetBuildPrice(const ChipModel& model) const {
    const auto fits = [&](const MapChip* chip) { return IsBuildPossible(model, chip->Xi(), chip->Yi()); };
    return BuildCost(model) * static_cast<int>(std::ranges::count_if(GetBuildRange(), fits));
}

// --- Changes to the map ------------------------------------------------------------------------------------

void Builder::BuildRun(const Location& loc) {
    GameMap& map = GameForm::Map();
    {
        const MapBatch batch(map);
        if (form_.InState(GameForm::STATE_REPLACE))
            Move(loc);
        else
            Build(loc);
        AppData::PlaySe(SoundDefine::Built);
        BuildAfter();
    }
    MapChip* chip = map.Mapchip(loc.Xi, loc.Yi);
    if (!form_.InState(GameForm::STATE_BUILD) || chip->Type() != ChipModel::TYPE_SHELF) return;
    form_.ChangeState(GameForm::STATE_MAIN);
    screens::Open(screens::ChipSelectProduct{chip});
}

void Builder::Build(const Location& loc) {
    GameMap& map = GameForm::Map();
    ChipModel& model = *Model();
    AppData::SubIdea(BuildCost(model));
    if (model.Core->CheckSpace(buildFrame_) && !model.Check(ChipModel::FLAG_INDOOR)) {
        map.ForMapChips(Footprint(loc), [&](MapChip& chip) {
            for (int layers = chip.Length() + 1; layers > 0 && chip.Check(ChipModel::FLAG_DESTRUCT); --layers)
                map.Destruct(chip, true);
        });
    }
    const auto* anchor = static_cast<MapChip*>(map.Build(model.id_, loc.Xi, loc.Yi, buildFrame_, false));
    BuildMode(&model, buildFrame_);
    if (model.Check(ChipModel::FLAG_BUILDING) && anchor->GetBuilding()) SetUp(*anchor->GetBuilding());
}

void Builder::Move(const Location& loc) {
    GameMap& map = GameForm::Map();
    const Location from = replaceFrom_;
    Building& building = Checked(map.GetBuildingFromLocation(from.Xi, from.Yi));
    building.ClearHuman();

    BreakRoom* room =
        building.Type() == ChipModel::TYPE_BREAK_ROOM ? map.GetBreakRoom(from.Xi, from.Yi) : nullptr;
    if (room) {
        for (const Ref<Human>& clerk :
             HumanManager::GetInstance().GetClerkInBreakList(map.MapId(), from.Xi, from.Yi)) {
            clerk->Position = PointF(map.GetCellCenter(loc));
            clerk->breakXi_ = loc.Xi;
            clerk->breakYi_ = loc.Yi;
        }
    }
    map.Replace(from.Xi, from.Yi, loc.Xi, loc.Yi, buildFrame_);
    ReplaceMode(nullptr);

    building.SetBuildingLeftTopLocation();
    building.SetPlacementCharmBonus();
    MapManager::UpdateBonusesAround(building);
    if (room) room->UpdateInfo(building);
}

void Builder::BuildAfter() {
    if (Model() && !form_.InState(GameForm::STATE_DESTRUCT, GameForm::STATE_EXPAND)) Model()->new_ = false;
    constructBlinkWait_ = 10;
    if (!form_.InState(GameForm::STATE_REPLACE)) UpdateBuildPermission();

    MapManager::GetInstance().UpdateMapTotals(S::CurrentMapId);
}

}  // namespace game
