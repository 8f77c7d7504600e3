/*
 * Takes the player through building, moving and demolishing: a mode method sets the held model and
 * the form's state, then works out for each cell of the map whether the deed is permitted there.
 * The held model and that grid are kept in BuildPreview::Current(), while the frame, the first
 * corner of a range and the place a building is moved from are fields here. The rules turn the
 * cursor into a cell, a range or a price. BuildRun then changes the map through Construction, and
 * BuildAfter brings the grid up to date, since it describes the map only as it was when last
 * filled.
 */
#include "game/screens/main/Builder.h"

#include "framework/world/WorldComponent.h"
#include "game/data/Data.h"
#include "game/data/SoundDefine.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/screens/main/GameForm.h"
#include "game/shell/Screens.h"
#include "game/store/map/BuildPreview.h"
#include "game/store/map/Construction.h"
#include "game/store/map/GameMap.h"

namespace game {

ChipModel*& Builder::Model() const noexcept {
    // A reference to the shared preview's pointer, so that an assignment to Model() changes what
    // the preview holds.
    return BuildPreview::Current().buildModel_;
}

void Builder::Reset() {
    Model() = nullptr;
    BuildPreview::Current().buildPermissions_.clear();
    buildRoadStart_ = replaceFrom_ = Location::Null;
    grip_.reset();
    ahead_.reset();
    isTouchDrag_ = false;
    PlayerData::GetInstance().flg_game.Clear(PlayerData::GAME_IN_REPLACE_STATE);
}

// --- Modes -------------------------------------------------------------------------------------------------

void Builder::BeginMode() {
    // Only on the way in from play. A switch from one build mode to another leaves the view and
    // the cursor where they are.
    if (form_.InState(GameForm::STATE_MAIN)) {
        // The cursor is the centre of the view, so a camera that went on following somebody would
        // carry it away.
        GameForm::GetCamera().SetFollowTarget(nullptr, 1, 0, 0);
        GameForm::World().ResetCursor();
        form_.ForgetTouch();
        ahead_.reset();
    }
    buildRoadStart_ = Location::Null;
}

void Builder::BuildMode(ChipModel* model, int buildFrame) {
    BeginMode();
    Model() = model;
    // -1 takes the model's own frame, or 0 without a model. Any other number is kept: 2 stays 2.
    buildFrame_ = buildFrame != -1 ? buildFrame : model ? model->frame_ : 0;
    constructBlinkWait_ = 0;
    const bool byRange = model && model->Check(ChipModel::FLAG_CONTINUE);
    form_.ChangeState(byRange ? GameForm::STATE_BUILD_RANGE : GameForm::STATE_BUILD);
    // Needs the model, the frame and the state set above. With the state still at STATE_DESTRUCT,
    // the grid would tell what can be demolished.
    UpdateBuildPermission();
    form_.ResetOffscreen();
}

void Builder::DestructMode() {
    BeginMode();
    // Before the grid is filled, which asks for this state to choose between its two rules.
    form_.ChangeState(GameForm::STATE_DESTRUCT);
    Model() = nullptr;
    UpdateBuildPermission();
}

void Builder::ReplaceMode(MapChip* from) {
    BeginMode();
    PlayerData::GetInstance().flg_game.Put(PlayerData::GAME_IN_REPLACE_STATE, from != nullptr);
    if (from) {
        // Set before BuildMode, whose permissions are worked out with the building that Moved()
        // finds from this place.
        replaceFrom_ = from->GetBuilding()->RightBottom();
        BuildMode(from->Model(), from->Frame());
    } else {
        Model() = nullptr;
        replaceFrom_ = Location::Null;
    }
    // Last, because BuildMode has just put the form into one of the build states.
    form_.ChangeState(GameForm::STATE_REPLACE);
}

// --- Rules -------------------------------------------------------------------------------------------------

Rect Builder::Footprint(const Location& anchor) const {
    // Without a held model the footprint is a single cell.
    return FootprintOf(anchor.Xi, anchor.Yi, Model() ? Model()->GetSize(buildFrame_) : Size(1, 1));
}

Building* Builder::Moved() const {
    // Looked up anew from the cell each time, so no pointer to the building is kept between
    // frames.
    return replaceFrom_.IsEmpty() ? nullptr
                                  : GameForm::Map().GetBuildingFromLocation(replaceFrom_.Xi, replaceFrom_.Yi);
}

bool Builder::IsBuildPossible(const ChipModel& model, int xi, int yi, int frame) const {
    return Construction::IsBuildPossible(model, {xi, yi}, frame == -1 ? buildFrame_ : frame, Moved());
}

void Builder::UpdateBuildPermission() {
    if (form_.InState(GameForm::STATE_EXPAND)) return;
    const GameMap& map = GameForm::Map();
    auto& permitted = BuildPreview::Current().buildPermissions_;
    // One row for each Yi, with Xi inside it: a map 30 wide and 20 high gives 20 rows of 30. Cells
    // start as false, and so nothing is permitted where the walk below finds no chip.
    permitted.assign(map.Height(), std::vector<bool>(map.Width()));
    const auto isDemolishable = [](const ChipModel* model) {
        return model && model->Check(ChipModel::FLAG_DESTRUCT);
    };
    map.ForMapChips(map.WholeMap(), [&](const MapChip& chip) {
        permitted[chip.Yi()][chip.Xi()] = form_.InState(GameForm::STATE_DESTRUCT)
                                              ? isDemolishable(Construction::GetDemolished(chip))
                                              : Model() && IsBuildPossible(*Model(), chip.Xi(), chip.Yi());
    });
}

bool Builder::IsPermitted(const Location& cell) const {
    return BuildPreview::Current().IsPermitted(cell);
}

Point Builder::GetAnchorPoint() const {
    const Point& cursor = GameForm::World().Cursor();
    // The first that is set wins: the fixed point the view is still on its way to, then the
    // finger's hold, then the bare cursor. With the cursor at (200, 150) and a grip of (12, -8)
    // the anchor is at (212, 142).
    return ahead_ ? *ahead_ : grip_ ? cursor + *grip_ : cursor;
}

bool Builder::IsChoosing() const {
    // Demolishing is a choice until a range has its first corner, moving until a building is held.
    return form_.InState(GameForm::STATE_DESTRUCT) ? buildRoadStart_.IsEmpty()
                                                   : form_.InState(GameForm::STATE_REPLACE) && !Model();
}

Location Builder::GetLocation(const Point& at) const {
    if (IsChoosing()) {
        const MapChip* seen = GameForm::Look(at).chip;
        // The building's own anchor cell, whichever part of it was pointed at. What can't be
        // replaced falls through to the ground below.
        if (Construction::CanReplace(seen)) return seen->GetBuilding()->RightBottom();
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
    // std::minmax returns references, so the end has to be a named local. Corners at 7 and 4 give
    // left 4 and right 7, a width of 7 - 4 + 1 = 4, whichever was set first.
    const auto [left, right] = std::minmax(buildRoadStart_.Xi, end.Xi);
    const auto [top, bottom] = std::minmax(buildRoadStart_.Yi, end.Yi);
    GameForm::Map().ForMapChips({left, top, right - left + 1, bottom - top + 1}, [&](MapChip& chip) {
        if (chip.Model()) chips.push_back(&chip);
    });
    return chips;
}

int Builder::GetBuildPrice(const ChipModel& model) const {
    const auto fits = [&](const MapChip* chip) { return IsBuildPossible(model, chip->Xi(), chip->Yi()); };
    // Pays only for the cells where the model fits: with 6 chips in the range, 4 of them fit and a
    // cost of 50, the price is 200. Without a first corner the range is empty and the price 0.
    return Construction::BuildCost(model) * static_cast<int>(std::ranges::count_if(GetBuildRange(), fits));
}

// --- Changes to the map ------------------------------------------------------------------------------------

void Builder::BuildRun(const Location& loc) {
    if (form_.InState(GameForm::STATE_REPLACE)) {
        // Before ReplaceMode(nullptr), which clears the place from which Moved() finds the
        // building.
        Construction::Move(Checked(Moved()), loc, buildFrame_);
        ReplaceMode(nullptr);
    } else {
        ChipModel& model = *Model();
        Construction::Build(model, loc, buildFrame_);
        // Enters the same mode again with the same model and frame, so that the player can go on
        // placing it.
        BuildMode(&model, buildFrame_);
    }
    AppData::PlaySe(SoundDefine::Built);
    BuildAfter();
    MapChip* chip = GameForm::Map().Mapchip(loc.Xi, loc.Yi);
    // Only a shelf placed singly goes on to the choice of its product; moves and ranges end here.
    if (!form_.InState(GameForm::STATE_BUILD) || chip->Type() != ChipModel::TYPE_SHELF) return;
    form_.ChangeState(GameForm::STATE_MAIN);
    GameForm::PackForEnd();
    screens::Open(screens::ChipSelectProduct{chip});
}

void Builder::BuildAfter() {
    if (Model() && !form_.InState(GameForm::STATE_DESTRUCT, GameForm::STATE_EXPAND)) Model()->new_ = false;
    constructBlinkWait_ = 10;
    form_.packForEnd_ = true;
    // After a move nothing is held any more, and a refill would mark all cells as forbidden.
    if (!form_.InState(GameForm::STATE_REPLACE)) UpdateBuildPermission();
}

}  // namespace game
