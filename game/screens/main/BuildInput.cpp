// What keys and touches do while the player builds.

#include "base/text/Language.h"
#include "framework/world/WorldComponent.h"
#include "game/data/Data.h"
#include "game/data/SoundDefine.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/screens/base/SubFormDialog.h"
#include "game/screens/main/GameForm.h"
#include "game/shell/GamePad.h"
#include "game/shell/Screens.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/map/Construction.h"
#include "game/store/map/GameMap.h"
#include "game/store/map/MapManager.h"

namespace game {
namespace {

constexpr Text kCannotBuildThere = u"そこには建てられません";

// Touches come through here as well: a tap on the cursor's cell and the confirm button both reach
// it as KEY_SELECT by way of KeyClick.
bool IsSelectPressed() {
    return Canvas::GetInstance().CheckKeyPulse(Canvas::KEY_SELECT);
}

// Tries the three other directions in turn and takes the first that has a frame. A model with
// frames for directions 0 and 2 alone goes from 0 past 1 to 2, and from there back to 0. A frame
// without a rotation (-1), or a model with no other direction, keeps the frame it has.
int NextRotation(const ModelCore& core, int frame) {
    const int rotation = core.GetRotation(frame);
    for (int turn = 1; rotation != -1 && turn < 4; ++turn) {
        if (const int next = core.GetRotationFrame((rotation + turn) % 4); next != -1) return next;
    }
    return frame;
}

}  // namespace

void Builder::Update() {
    // BringView sets ahead_ together with the camera's track point, so it is dropped as soon as
    // the camera tracks no point any more.
    if (!GameForm::GetCamera().IsTrackingPoint()) ahead_.reset();
    ScrollAtEdges();
    if (form_.InState(GameForm::STATE_BUILD))
        UpdateBuild();
    else if (form_.InState(GameForm::STATE_BUILD_RANGE))
        UpdateRange();
    else if (form_.InState(GameForm::STATE_DESTRUCT))
        UpdateDestruct();
    else
        UpdateReplace();
}

// The id comes by value because the model is let go here first: the caller reads it from Model()
// before the call. UpdateBuild passes -1 when nothing is held.
void Builder::Leave(int modelId) {
    Model() = nullptr;
    form_.ChangeState(GameForm::STATE_MAIN);
    screens::Open(screens::Build{modelId});
}

void Builder::Refuse(const Text& message) {
    AppData::PlaySe(SoundDefine::Warn);
    form_.Push(SubFormDialogOKSub::MakeOKDialog(message));
}

/// Turns what is held, or shows what it is.
void Builder::UpdateHeld(bool quiet) {
    ChipModel* model = Model();
    if (!model) return;
    if (TfSoftLabel::IsPushSoftLabel(Soft::ROTATE, Canvas::KEY_USER6)) {
        AppData::PlaySe(SoundDefine::Rotate, quiet);
        buildFrame_ = NextRotation(*model->Core, buildFrame_);
        // Puts the blink back to the half that shows the preview, so the turned picture is seen at
        // once and not after up to ten frames.
        constructBlinkWait_ = 0;
        // A turned model may cover other cells, so the permission found for the old frame no
        // longer counts.
        UpdateBuildPermission();
        form_.ResetOffscreen();
    } else if (Soft::DETAIL.IsPush()) {
        if (model->Check(ChipModel::FLAG_INDOOR))
            screens::Open(screens::ChipInfo2{.model = model});
        else
            screens::Open(screens::ChipInfoOutside{.model = model});
    }
}

// --- Placing -----------------------------------------------------------------------------------------------

void Builder::UpdateBuild() {
    if (HasShowEmptyToggle() && Canvas::GetInstance().CheckKeyPulse(GameForm::VIEW_BUTTON_KEY))
        form_.showShelvesEmptyNum_ ^= true;
    if (IsSelectPressed() && Model()) {
        SelectToBuild();
    } else if (Soft::MODORU.IsPush()) {
        AppData::PlaySe(SoundDefine::CloseSubForm);
        Leave(Model() ? Model()->id_ : -1);
    } else {
        UpdateHeld(false);
    }
}

// The checks go from the cell to the cost: an unfinished shelf of this model opens its products,
// then come the place, the stock and last the ideas. DemandIdea is thus called only when nothing
// else stands in the way.
void Builder::SelectToBuild() {
    Trace(u"KEY_SELECT");
    const GameMap& map = GameForm::Map();
    const ChipModel& model = *Model();
    const Location cell = GetCursorLocation();
    // The cursor may lie outside the map's data; the press is then dropped without a sound or
    // message.
    if (!map.CheckDataRange(cell)) return;

    if (MapChip* unfinished = FindUnfinishedShelf(cell)) {
        screens::Open(screens::ChipProductSetting{unfinished});
    } else if (!IsPermitted(cell)) {
        Refuse(kCannotBuildThere);
    } else if (MapManager::GetInstance().GetBuildingStock(model.id_, S::CurrentMapId) == 0) {
        AppData::PlaySe(SoundDefine::Warn);
        ScriptEvent::ExecEvent(EventData::CHIP_OUT_OF_STOCK, Language::LT(model.name_));
    } else if (AppData::DemandIdea(Construction::BuildCost(model))) {
        BuildRun(cell);
    }
}

// Looks at each cell that the held model would cover, not just the cursor's. The callback cannot
// end the walk, so the test of found keeps the first match from being replaced by a later one.
MapChip* Builder::FindUnfinishedShelf(const Location& cell) const {
    MapChip* found = nullptr;
    GameForm::Map().ForMapChips(Footprint(cell), [&](MapChip& chip) {
        if (chip.Model() == Model() && chip.IsConstructing() && chip.GetBuilding()->IsShelf() && !found)
            found = &chip;
    });
    return found;
}

// Works in two presses, told apart by buildRoadStart_: while it is empty a press stores the
// corner, and once it is set the next press builds. Going back leaves from either stage.
void Builder::UpdateRange() {
    if (!IsSelectPressed()) {
        if (Soft::MODORU.IsPush()) Leave();
    } else if (!buildRoadStart_.IsEmpty()) {
        BuildRange();
    } else if (const MapChip* corner = GetCursorChip()) {
        buildRoadStart_ = corner->GetLocation();
    }
}

void Builder::BuildRange() {
    ChipModel& model = *Model();
    const auto fits = [&](const MapChip* chip) { return IsBuildPossible(model, chip->Xi(), chip->Yi()); };
    // One fitting cell is enough to go on: of five cells with two that fit, the range is accepted,
    // and it is refused when none of the five does.
    if (std::ranges::none_of(GetBuildRange(), fits)) {
        BuildMode(&model, -1);
        return Refuse(kCannotBuildThere);
    }
    const int price = GetBuildPrice(model);
    Trace(u"build range ", price);
    // Returns before anything is laid and before BuildMode, so the start corner stays as it was
    // and the player can press again.
    if (!AppData::DemandIdea(price)) return;
    Construction::Lay(model, GetBuildRange());
    BuildMode(&model, -1);
    AppData::PlaySe(SoundDefine::Built);
    BuildAfter();
}

// --- Demolishing -------------------------------------------------------------------------------------------

void Builder::UpdateDestruct() {
    // Counts down once an update and ends below zero: a wait of 2 becomes 1, then 0, and the third
    // update clears gone_.
    if (gone_ && --gone_->wait < 0) gone_.reset();
    if (!IsSelectPressed()) {
        if (Soft::MODORU.IsPush()) Leave();
        return;
    }
    const Location cell = GetCursorLocation();
    // Once something is gone, the same point can fall on another cell. Such a press is ignored
    // while gone_ lasts, so that pressing on does not take down what has come under the cursor.
    // Moving the cursor, or pressing on the same cell, gets through.
    if (gone_ && gone_->at == GetAnchorPoint() && gone_->cell != cell) return;
    if (buildRoadStart_.IsEmpty()) {
        // The chip is dereferenced without a test of its own, so IsPermitted has to come first and
        // must refuse where there is no chip.
        if (IsPermitted(cell)) Demolish(*GetCursorChip());
        return;
    }
    Construction::TakeUp(destructRoadModel_, GetBuildRange());
    form_.ResetOffscreen();
    DestructMode();
    BuildAfter();
}

// What cannot be spared is turned away before anything else. A model with FLAG_CONTINUE is not
// removed yet: the press just notes its id and cell, and the next one in UpdateDestruct takes up
// the range. Anything else goes at once if DemandIdea agrees to its price.
void Builder::Demolish(MapChip& chip) {
    const ChipModel& model = *Construction::GetDemolished(chip);
    if (const Text reason = Construction::WhyIndispensable(chip)) {
        form_.Push(SubFormDialogOKSub::MakeOKDialog(reason));
        return;
    }
    if (model.Check(ChipModel::FLAG_CONTINUE)) {
        destructRoadModel_ = model.id_;
        buildRoadStart_ = chip.GetLocation();
        return;
    }
    if (!AppData::DemandIdea(model.break_price_)) return;
    // Must be noted before the demolition, since afterwards the cursor may lie on another cell and
    // UpdateDestruct could not tell the two apart.
    gone_ = {GetAnchorPoint(), GetCursorLocation()};
    Construction::Demolish(chip);
    DestructMode();
    BuildAfter();
}

// --- Moving ------------------------------------------------------------------------------------------------

void Builder::UpdateReplace() {
    if (IsSelectPressed()) {
        if (MapChip* chip = GetCursorChip()) SelectToMove(*chip);
    } else if (!Soft::MODORU.IsPush()) {
        UpdateHeld(true);
    } else {
        // Going back has two steps: with something held it is put back and the mode goes on, and
        // with empty hands the mode is left.
        AppData::PlaySe(SoundDefine::CloseSubForm);
        if (Model())
            PutBack();
        else
            Leave();
    }
}

// The first press picks up and the second puts down. A press at the old cell counts as putting
// back only if the rotation is the old one too: picked up with rotation 1, the same cell with
// rotation 2 goes on to CanMoveTo as a real move.
void Builder::SelectToMove(MapChip& chip) {
    if (!Model()) {
        if (!Construction::CanReplace(&chip)) return;
        AppData::PlaySe(SoundDefine::ClickAndOpen);
        ReplaceMode(&chip);
        BringView(GameForm::Map().GetCellCenter(replaceFrom_));
    } else if (chip.GetLocation() == replaceFrom_ &&
               chip.GetRotation() == Model()->Core->GetRotation(buildFrame_)) {
        PutBack();
    } else if (Construction::CanMoveTo(Checked(Moved()), chip.GetLocation(), buildFrame_)) {
        BuildRun(chip.GetLocation());
    } else {
        Refuse(kCannotBuildThere);
    }
}

void Builder::PutBack() {
    ReplaceMode(nullptr);
    form_.ResetOffscreen();
}

// --- Touches -----------------------------------------------------------------------------------------------

bool Builder::IsDragging() const {
    return grip_ && form_.IsBuilding() && GameForm::GetCamera().IsTouch();
}

/// By its cells or by its picture.
bool Builder::IsHeldAt(const Point& at) const {
    // Dragging is for moving alone. In the other states nothing counts as held, so OnTouchDown
    // sets no grip.
    if (!Model() || !form_.InState(GameForm::STATE_REPLACE)) return false;
    const GameMap& map = GameForm::Map();
    const Location cell = GetCursorLocation();
    const Rect cells = Footprint(cell);
    const PointF point(at);
    if (map.CheckCellTouch(cells.X, cells.Y, cells.Width, cells.Height, point.X, point.Y)) return true;
    const Seb* sheet = Model()->GetSeb();
    if (!sheet) return false;
    const Point corner = map.GetCellPosition(cell);
    const Rect picture = sheet->GetBRect(buildFrame_);
    // A flipped frame is drawn one cell's width further right, so the touched point is shifted
    // back by as much before it is compared with the picture.
    const int shift = Seb::IsFlipFrame(buildFrame_) ? GameMap::SIZE_W : 0;
    return picture.Contains(at.X - corner.X - shift, at.Y - corner.Y);
}

void Builder::BringView(const Point& at) {
    ahead_ = at;
    GameForm::GetCamera().SetTrackPoint(at.X, at.Y, 6, 0);
}

void Builder::ScrollAtEdges() {
    if (!IsDragging()) return;
    const int edges = form_.CheckTouchScreenEnd();
    // Bit number dir of edges is set when the finger is at that edge. Opposite edges cancel each
    // other in x and y.
    const auto at = [edges](int dir) { return edges >> dir & 1; };
    const int x = at(Dir::RIGHT) - at(Dir::LEFT), y = at(Dir::DOWN) - at(Dir::UP);
    if (edges == 0) {
        // Leaving the edge starts the next scroll at the slowest speed again.
        cursorPressCnt_ = 0;
        return;
    }
    constexpr int kStraight[] = {3, 6, 12}, kDiagonal[] = {4, 8, 10};
    // The longer the finger stays, the faster it goes: counts 0 to 3 give the first step of the
    // tables, 4 to 20 the second, and from 21 on the third.
    const int gear = (cursorPressCnt_ > 3) + (cursorPressCnt_ > 20);
    // On a diagonal y is halved, to run along the slanted rows of cells: the second gear gives 8
    // by 4, while straight up or down it gives the full 6.
    const Point step = x != 0 && y != 0 ? Point(x * kDiagonal[gear], y * kDiagonal[gear] / 2)
                                        : Point(x * kStraight[gear], y * kStraight[gear]);
    WorldComponent& world = GameForm::World();
    const Point before(world.Camera.Position());
    world.Camera.SetPosition(world.Camera.Position() + PointF(step));
    // The cursor is moved by the difference in the camera's position and not by step, so it keeps
    // its place on the screen even when the camera has moved by less.
    world.PlaceCursor(world.Cursor() + Point(world.Camera.Position()) - before);  // stays under the finger
    ++cursorPressCnt_;
}

void Builder::OnTouchDown(const Point& at, bool building) {
    touchBuildDragFrame_ = 0;
    isTouchDrag_ = false;
    grip_.reset();
    if (!building) return;
    Camera& camera = GameForm::GetCamera();
    // A touch does not confirm by itself while building; OnTouchUp allows the click again when the
    // tap hits the cursor's cell.
    camera.ClickEnable = false;
    if (!IsHeldAt(at)) return;
    Trace(u"-*-*-*-*-*-* DRAG OFFSET -*-*-*-*-*-*- ");
    // The way from the finger to the middle of the cell: with the middle at (120, 80) and the
    // finger at (110, 95) it is (10, -15). Added to the finger's point it gives the middle again,
    // so what is held need not jump to the finger.
    grip_ = GameForm::Map().GetCellCenter(GetCursorLocation()) - at;
    // A trip that BringView began must not go on pulling the view while the finger leads.
    ahead_.reset();
    camera.SetFollowTarget(nullptr, 1, 0, 0);
    camera.SwipeEnable = false;  // the cursor follows the finger
}

/// A tap on the cursor's cell confirms; one on another cell takes the cursor there.
void Builder::OnTouchUp(const Point& at) {
    const Location tapped = GetLocation(at);
    if (!GameForm::Map().Ch_InBuildableOutDoorRange(tapped.Xi, tapped.Yi)) return Trace(u"OUT OF RANGE");
    // The end of a drag is no tap, or letting go would confirm or send the view elsewhere.
    if (isTouchDrag_) return;

    Camera& camera = GameForm::GetCamera();
    camera.ClickEnable = tapped == GetCursorLocation();
    Trace(camera.ClickEnable ? u"Enable click " : u"----");
    if (camera.ClickEnable)
        Canvas::GetInstance().KeyClick(Canvas::KEY_SELECT);
    else
        BringView(at);
}

void Builder::OnTouchEnd() {
    // Has to be asked before grip_ is cleared below, since IsDragging depends on it. The view then
    // settles on the middle of the cell and not wherever the finger let go.
    if (IsDragging()) {
        Trace(u"DRAG LEAVE");
        BringView(GameForm::Map().GetCellCenter(GetCursorLocation()));
    }
    grip_.reset();
    isTouchDrag_ = false;
}

}  // namespace game
