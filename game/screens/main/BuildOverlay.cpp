// What is drawn while the player builds: markers and the preview in the world, the bar and buttons above it.

#include "base/text/Language.h"
#include "base/types/Graph.h"
#include "framework/world/WorldComponent.h"
#include "game/data/Data.h"
#include "game/formkit/Key.h"
#include "game/player/PlayerData.h"
#include "game/screens/main/GameForm.h"
#include "game/screens/main/MainDrawing.h"
#include "game/shell/GameView.h"
#include "game/shell/Util.h"
#include "game/store/business/PatternManager.h"
#include "game/store/map/Construction.h"
#include "game/store/map/GameMap.h"
#include "game/store/map/MapManager.h"
#include "resid/com.h"
#include "resid/game.h"
#include "resid/icon.h"
#include "resid/uisozai.h"

namespace game {
namespace {

using GameSheet = Res::RESGAME_SEB;

// A full blink takes kBlinkFrames: the preview shows at counts 0 to 9 and not at 10 to 19. The
// others are frames within their sheets; the toggle uses the confirm frame for on and the rotate
// frame for off.
constexpr int kBlinkFrames = 20, kConfirmFrame = 1, kRotateFrame = 2, kRangeFrame = 6, kIdeaFrame = 1;

/// From a cell to the next one in this direction.
Point ToNeighbour(int dir) {
    // Directions on the map run slantwise on the screen: UP goes right and up, RIGHT right and
    // down, DOWN left and down, LEFT left and up.
    return {dir == Dir::UP || dir == Dir::RIGHT ? GameMap::STEP_X : -GameMap::STEP_X,
            dir == Dir::RIGHT || dir == Dir::DOWN ? GameMap::STEP_Y : -GameMap::STEP_Y};
}

/// Of the marker's sheet for a cell on the border of an area; -1 inside it.
int MarkerFrame(const Rect& cells, int xi, int yi) {
    if (cells.Width == 1 && cells.Height == 1) return 8;
    const bool left = xi == cells.Left(), right = xi == cells.Right() - 1;
    const bool top = yi == cells.Top(), bottom = yi == cells.Bottom() - 1;
    const bool across = !left && !right, along = !top && !bottom;
    // The place in this list is the frame, so the order must follow the sheet. For an area 3 wide
    // and 2 high at (4, 7), cell (4, 7) is left and top and gets 6, and (5, 7) gets 1. In a strip
    // one cell wide several entries match and the first wins: 5 at the top, 0 between, 4 at the
    // bottom.
    const bool matches[] = {left && along,  top && across, right && along, bottom && across,
                            left && bottom, top && right,  top && left,    bottom && right};
    return IListExtension::IndexOf(matches, true);
}

/// Away from the wall that the cell lies at; -1 when there is none.
int FacingAtWall(const GameMap& map, const Location& cell) {
    const Rect lot = map.Lot.Range();
    int facing = -1;
    // Right() and Bottom() lie one past the last cell, hence the -1. In a corner of the lot the
    // first match decides, so left and right go before top and bottom.
    if (cell.Xi == lot.Left())
        facing = Dir::RIGHT;
    else if (cell.Xi == lot.Right() - 1)
        facing = Dir::LEFT;
    else if (cell.Yi == lot.Top())
        facing = Dir::DOWN;
    else if (cell.Yi == lot.Bottom() - 1)
        facing = Dir::UP;

    // A wall standing in the cell overrules the edge of the lot, and of several walls the last
    // layer's counts.
    for (const Layer& layer : map.Mapchip(cell.Xi, cell.Yi)->Layers()) {
        const int wall = layer.ModelId();
        if (wall == ChipModel::ID_WALL_DOWN_1 || wall == ChipModel::ID_WALL_DOWN_2) facing = Dir::DOWN;
        if (wall == ChipModel::ID_WALL_RIGHT_1 || wall == ChipModel::ID_WALL_RIGHT_2) facing = Dir::RIGHT;
    }
    return facing;
}

// Confirm and rotate are passed on as key presses, so a touch runs through the same checks as the
// keyboard in the next update. The toggle has no such checks and is switched directly. Clicks are
// dropped while another form lies on top.
void OnTouchButton(TouchEvent& e) {
    if (e.type != TouchEvent::TYPE_CLICK || !GameForm::GetInstance().IsTop()) return;
    const int button = e.component->value;
    if (button == GameForm::ButtonIdShowEmptyToggle)
        GameForm::GetInstance().showShelvesEmptyNum_ ^= true;
    else
        Canvas::GetInstance().KeyClick(button == GameForm::ButtonIdSelect ? Canvas::KEY_SELECT
                                                                          : Canvas::KEY_USER6);
}

void AddButtonTouch(Graphics& g, const Rect& picture, int button, const Padding& room) {
    // The room is already part of this area, which is why the touch option gets margins of zero.
    const MyFormEditor::Rect area = MyFormEditor::Key::WithRoom(
        {picture.X, picture.Y, picture.Width, picture.Height}, room.Left, room.Top, room.Right, room.Bottom);
    TfGameView::AddTouch(&g, TfGameView::ID_DLGCMD, Rect(area.x, area.y, area.width, area.height), button,
                         TouchOption::Create()->Margin(0, 0, 0, 0)->OnTouchEvent(&OnTouchButton));
}

const Seb& BarSheet() {
    return *Res::GetSeb(Res::RESUISOZAI_SEB::UNDER_BAR_FRAME);
}

/// Under the restock button, if that shows and a narrow window has no room for both side by side.
int BarTop() {
    constexpr int kButtonWidth = 50, kButtonBottom = 80;
    // The bar is centred, so a button's width is kept free on both sides. In a window 320 wide
    // that leaves 220: a wider bar moves down to 80 when the restock button shows, and others stay
    // at 60 upright or 45 across.
    const int room = GameView::GetGameWidth() - 2 * kButtonWidth;
    if (GameForm::Map().hasRestockableShelf() && BarSheet().GetBRect().Width > room) return kButtonBottom;
    return AppData::IsPortrait() ? 60 : 45;
}

/// In ideas, over the cell that it is for.
void DrawPrice(Graphics& g, const MapChip& chip, int price) {
    // What costs nothing gets no sign.
    if (price <= 0) return;
    const Point at(chip.X(), chip.Y() - chip.GetFloorHeight());
    const float depth = chip.GetDepth(DepthLayer::Normal) + 1000;
    drawing::SheetAtDepth(g, Res::RESICON_SEB::ICON_PITOGRAPH, at + Point(12, 22), depth, kIdeaFrame);
    g.SetDepth(depth);
    drawing::Number(g, drawing::kYellowDigits, Concat(u"X", Util::Comma(price)), at + Point(30, 25),
                    drawing::LEFT_MIDDLE);
}

}  // namespace

// --- In the world ------------------------------------------------------------------------------------------

void Builder::DrawMapChipRange(Graphics& g, const Rect& cells, int height) {
    const GameMap& map = GameForm::Map();
    map.ForMapChips(cells, [&](const MapChip& chip) {
        const int frame = MarkerFrame(cells, chip.Xi(), chip.Yi());
        // Skips the inside of the area and what lies off the lot. The frame is reckoned from the
        // whole area, so where that hangs over the lot's edge the border stays open and does not
        // close along it.
        if (frame == -1 || !map.CheckLot(chip.Xi(), chip.Yi())) return;
        drawing::SheetAtDepth(g, GameSheet::BLUE_RANGE, {chip.X(), chip.Y() - height},
                              chip.GetDepth(DepthLayer::Back), frame);
    });
}

// Draws the same border once more, faint and further forward, so that it shows through whatever
// stands over the solid one at the back. Both settings last to the end of this function.
void Builder::DrawMapChipRangeOnTop(Graphics& g, const Rect& cells, int height) {
    const auto translucent = drawing::WithAlpha(g, 96);
    const auto above = drawing::WithDepthOffset(g, 100);
    DrawMapChipRange(g, cells, height);
}

void Builder::DrawCursor(Graphics& g, const Point& at, const MapChip& chip) {
    drawing::SheetAtDepth(g, Res::RESCOM_SEB::CURSOR, at, chip.GetDepth(DepthLayer::Normal) + 1000);
}

// Draws nothing, and lets the blink stand still, while the cursor is on no chip. The markers need
// the chip for its height and depth, the preview for its cell.
void Builder::Render(Graphics& g) {
    MapChip* chip = GetCursorChip();
    if (!chip) return;
    // Runs from 0 to 19 and round again. Demolishing has no preview to blink, so the count rests
    // there.
    if (!form_.InState(GameForm::STATE_DESTRUCT))
        constructBlinkWait_ = (constructBlinkWait_ + 1) % kBlinkFrames;

    RenderMarkers(g, *chip);
    for (const MapChip* cell : GetBuildRange()) {
        drawing::SheetAtDepth(g, GameSheet::RANGE, {cell->X(), cell->Y() - cell->GetFloorHeight()},
                              cell->GetDepth(DepthLayer::Normal) + 1, kRangeFrame);
    }
    // While a range is being built the range itself shows what will come, so preview and cursor
    // are left out.
    if (!form_.InState(GameForm::STATE_BUILD_RANGE)) {
        if (Model()) RenderPreview(g, chip->GetLocation());
        DrawCursor(g, GetAnchorPoint(), *chip);
    }
    if (IsDragging()) RenderDragArrows(g, *chip);
}

// Shows what a press would act on: the cells of the held model, the thing that could be picked up,
// or the thing that could be demolished.
void Builder::RenderMarkers(Graphics& g, const MapChip& marked) const {
    const int height = marked.GetFloorHeight();
    const auto mark = [&](const Rect& cells) {
        DrawMapChipRange(g, cells, height);
        DrawMapChipRangeOnTop(g, cells, height);
    };
    const Point center = marked.GetCenter();
    const float depth = marked.GetDepth(DepthLayer::Normal);

    if (Model()) {
        // It takes turns with the preview, unless the ground shows through that.
        const bool hidden = !form_.InState(GameForm::STATE_BUILD_RANGE) &&
                            constructBlinkWait_ < kBlinkFrames / 2 && !Model()->Core->CheckSpace(buildFrame_);
        if (!hidden) mark(Footprint(marked.GetLocation()));
    } else if (form_.InState(GameForm::STATE_REPLACE)) {
        // Marks the whole building and not just the cell under the cursor, as the whole of it
        // would be picked up. A cell without a building falls back on the cursor's own footprint.
        mark(marked.GetBuilding() ? marked.GetBuilding()->Footprint() : Footprint(marked.GetLocation()));
        drawing::SheetAtDepth(g, GameSheet::CHANGE, {center.X, center.Y - height - 10}, depth + 102);
    } else if (marked.Type() != ChipModel::TYPE_WALL || !marked.Check(ChipModel::FLAG_INNER_WALL)) {
        // Inner walls are the one thing that gets no demolition mark. The offset of half a cell
        // leads from the middle to the corner that the sheet is drawn from.
        drawing::SheetAtDepth(g, GameSheet::DESTRUCT,
                              {center.X - GameMap::SIZE_W / 2, center.Y - GameMap::SIZE_H / 2 - height},
                              depth + 10);
    }
}

/// What stands outside faces the street, and eating places turn their back to the wall.
void Builder::FaceAutomatically(const Location& cell) {
    const ChipModel& model = *Model();
    const GameMap& map = GameForm::Map();
    int facing = -1;
    // Outside, the side of the lot decides: if its cells run from 10 to 17, Right() is 18, so
    // column 17 still faces DOWN and column 18 faces RIGHT.
    if (!model.Check(ChipModel::FLAG_INDOOR))
        facing = cell.Xi < map.Lot.Range().Right() ? Dir::DOWN : Dir::RIGHT;
    else if (model.proc_id_ == ChipModel::CHIP_USESPACE_EAT && !map.Ch_IsIndoorCorner(cell.Xi, cell.Yi))
        facing = FacingAtWall(map, cell);

    // A model that cannot turn, or has no frame for this direction, gives -1 and keeps the frame
    // that the player chose.
    const int frame = facing != -1 && model.rotation_ ? model.rotation_->Frames[facing] : -1;
    if (frame == -1 || frame == buildFrame_) return;
    // Compared before buildFrame_ is overwritten, as the old size could not be found afterwards.
    const bool resized = model.GetSize(frame) != model.GetSize(buildFrame_);
    buildFrame_ = frame;
    // This runs with each preview drawn, so the permission is worked out again only when the turn
    // changes the size, as from 2 by 1 to 1 by 2.
    if (!resized) return;
    UpdateBuildPermission();
    form_.ResetOffscreen();
}

void Builder::RenderPreview(Graphics& g, const Location& cell) {
    // Comes first because it may change buildFrame_, which the picture and the arrow below depend
    // on.
    FaceAutomatically(cell);
    ChipModel& model = *Model();
    GameMap& map = GameForm::Map();
    const MapChip& chip = *map.Mapchip(cell.Xi, cell.Yi);
    const Point at(chip.X(), chip.Y() - chip.GetFloorHeight());
    const float depth = chip.GetDepth(DepthLayer::Normal);

    // Just the picture blinks. Price, pattern bonus and arrow stay visible through both halves.
    if (constructBlinkWait_ < kBlinkFrames / 2) {
        const auto above = drawing::WithDepthOffset(g, 100);
        // The signboard's look is the player's choice, kept in the layout of this map, so it needs
        // its own sheet frame besides the rotation.
        if (model.id_ == ChipModel::ID_SIGNBOARD) {
            const int look = PlayerData::GetInstance().GetLayout(map.MapId()).signBoardSebFrame_;
            model.Core->RenderSeb(g, at.X, at.Y, 0, buildFrame_, *model.GetSeb(), look, map,
                                  DepthLayer::Normal, 0);
        } else {
            model.Render(g, at.X, at.Y, 0, buildFrame_, map);
        }
    }
    // Shown for new things alone; while something is being moved no price appears.
    if (form_.InState(GameForm::STATE_BUILD)) DrawPrice(g, chip, Construction::BuildCost(model));
    if (model.patternId_ != -1) {
        // The place that the moved thing came from, or null when it is new.
        const MapChip* from =
            replaceFrom_.IsEmpty() ? nullptr : map.Mapchip(replaceFrom_.Xi, replaceFrom_.Yi);
        // True for the one draw after the cursor has reached another cell: with (4, 7) stored and
        // the cursor at (5, 7) it is true now and false next time, since the exchange has stored
        // the new cell.
        const bool moved = std::exchange(tmp_loc_, cell) != cell;
        PatternManager::GetInstance().DrawPatternBonus(g, map.MapId(), cell, model, from, moved);
    }
    // One step in x and y from the corner is the middle of the cell, and ToNeighbour leads on to
    // the next cell that it faces. The rotation is also the arrow's frame; a frame without one
    // gets no arrow.
    if (const int rotation = model.Core->GetRotation(buildFrame_); rotation != -1)
        drawing::SheetAtDepth(g, Res::RESICON_SEB::ICON_ARROW,
                              at + Point(GameMap::STEP_X, GameMap::STEP_Y) + ToNeighbour(rotation),
                              depth + 1000, rotation);
}

void Builder::RenderDragArrows(Graphics& g, const MapChip& chip) {
    // OnTouchDown sets the count to zero. The time passed on is -19 at the first draw, 0 at the
    // 20th and 20 at the 40th, so the arrows stay for a while before they fade out.
    const int alpha = Graph::Easing(255, 0, 20, ++touchBuildDragFrame_ - 20);
    if (alpha < 1) return;
    const auto fading = drawing::WithAlpha(g, alpha);

    const GameMap& map = GameForm::Map();
    const Rect cells = Footprint(chip.GetLocation());
    const int x = GameMap::STEP_X, y = GameMap::STEP_Y;
    // The top, right, bottom and left points of the slanted footprint. This relies on the cursor's
    // cell being the one with the highest x and y in it, with cells.X and cells.Y at the other
    // end.
    const Point corners[] = {map.GetCellPosition(cells.X, cells.Y) + Point(x, 0),
                             map.GetCellPosition(chip.Xi(), cells.Y) + Point(2 * x, y),
                             map.GetCellPosition(chip.Xi(), chip.Yi()) + Point(x, 2 * y),
                             map.GetCellPosition(cells.X, chip.Yi()) + Point(0, y)};
    g.SetDepth(chip.GetDepth(DepthLayer::Normal) + 100);
    // Each arrow stands halfway along its side and one step outwards. As side is both the
    // direction and the frame, the corners must keep the order of Dir: the first two enclose the
    // side towards UP.
    for (int side = 0; side < 4; ++side)
        drawing::Sheet(g, GameSheet::TOUCH_ARROW,
                       (corners[side] + corners[(side + 1) % 4]) / 2 + ToNeighbour(side), side);
}

// --- On the screen -----------------------------------------------------------------------------------------

bool Builder::ShowsBar() const {
    return Model() && form_.IsActive() && form_.InState(GameForm::STATE_BUILD, GameForm::STATE_REPLACE);
}

// Zero means that there is no bar, so a caller can keep clear of it without asking ShowsBar.
int Builder::BarBottom() const {
    return ShowsBar() ? BarTop() + BarSheet().GetBRect().Height : 0;
}

void Builder::DrawBuildInfo(Graphics& g) const {
    if (ShowsBar()) {
        DrawBuildBar(g);
        DrawButtons(g);
    }
    if (HasShowEmptyToggle()) DrawShowEmptyToggleButton(g);
}

// Needs a held model, which ShowsBar makes sure of in DrawBuildInfo.
void Builder::DrawBuildBar(Graphics& g) const {
    const ChipModel& model = *Model();
    const GameMap& map = GameForm::Map();
    const Location cell = GetCursorLocation();
    const int location = map.CheckDataRange(cell) ? map.GetBuildLocation(cell.Xi, cell.Yi) : -1;
    // Only the places from 0 to CENTER are looked up in charm_up_. A cell off the map gives -1
    // and, like the places beyond CENTER, counts as no charm.
    const bool indoors = location >= 0 && location <= ChipModel::BUILD_LOCATION::CENTER;
    // The comparison gives 0 or 1, which picks the bar's frame: 1 is the one used with the second
    // line, about the charm.
    const int charm = indoors ? model.charm_up_[location] : 0, frame = charm > 0;

    const Seb& bar = BarSheet();
    const Point at((GameView::GetGameWidth() - bar.GetBRect().Width) / 2, BarTop());
    drawing::Sheet(g, Res::RESUISOZAI_SEB::UNDER_BAR_FRAME, at, frame);
    // Takes the box for a line from the bar's sheet and splits it: in a box 150 wide the left text
    // gets 100, the right one the last 46, with 4 between them.
    const auto line = [&](int layer, int size, int color, const Text& left, const Text& right) {
        const Rect box = bar.GetBRect(frame, layer);
        const auto font = drawing::WithFont(g, size);
        const int x = at.X + box.X, y = at.Y + box.Y;
        drawing::Label(g, left, {x, y, box.Width - 50, box.Height}, color, drawing::LEFT_MIDDLE);
        drawing::Label(g, right, {x + box.Width - 46, y, 46, box.Height}, color, drawing::RIGHT_MIDDLE);
    };

    const Building* moved = Moved();
    // Both numbers count from zero here: with three already standing, the new one is shown as the
    // fourth. A moved building keeps its own number, and below also the name it was given.
    const int number =
        moved ? moved->building_number : MapManager::GetInstance().GetTotalBuilding(model.id_, map.MapId());
    const Text name = moved && !moved->altName_.IsEmpty() ? moved->GetAltName() : Language::LT(model.name_);
    line(1, 12, Graphics::WHITE, name, Language::LT(u"<0>個目", number + 1));
    if (charm > 0)
        line(2, 9, Color(71, 190, 255), Language::LT(u"配置の相性 ◎"), Language::LT(u"魅力 +<0>", charm));
}

void Builder::DrawButtons(Graphics& g) const {
    const ChipModel& model = *Model();
    const Location cell = GetCursorLocation();
    // Eating places can be turned by hand only in the corners, which FaceAutomatically leaves
    // alone. Beside a wall it would undo the turn at the next draw.
    const bool turns = model.proc_id_ == ChipModel::CHIP_USESPACE_EAT
                           ? GameForm::Map().Ch_IsIndoorCorner(cell.Xi, cell.Yi)
                           : model.Core->CheckRotate() && model.Check(ChipModel::FLAG_INDOOR);

    Seb& sheet = *Res::GetSeb(GameSheet::BUTTON);
    const RectF bounds(sheet.GetBRect());
    const float width = bounds.Width, height = bounds.Height;
    // Two buttons stand 20 apart about the middle: 80 wide in a window of 320, their middles are
    // at 110 and 210. A single one has no shift and stands at 160.
    const float middle = GameView::GetGameWidth() / 2, shift = turns ? (width + 20) / 2 : 0;
    const int center = GameView::GetGameHeight() / 2;
    // Upright, the button gives way to the boxes above the bottom bar. In a window 480 high it
    // would be at 310, but with the boxes at 330 and a button 30 high it moves up to 296.
    const float top = AppData::IsPortrait()
                          ? std::min(center + 70, form_.bottomBar_.BoxTop() - ToInt(height) - 4)
                          : center + 50;
    const auto font = drawing::WithFont(g, 12);
    const auto button = [&](float x, int frame, const Text& label, int id) {
        AddButtonTouch(g, Rect(x - width / 2, top, width, height), id, {10, 20, 10, 10});
        sheet.DrawAnchor(g, x, top + height / 2, frame, drawing::CENTER_MIDDLE);
        drawing::Label(g, label, Grow(Rect(x - width / 2, top, width, height), -3), Graphics::BLACK,
                       drawing::CENTER_MIDDLE);
    };
    if (turns)
        button(middle - shift, kRotateFrame, MyFormBase::Zh() ? u"旋轉" : Language::LT(u"回転"),
               GameForm::ButtonIdRotate);
    button(middle + shift, kConfirmFrame, Language::LT(u"決定"), GameForm::ButtonIdSelect);
}

// Asked by the drawing and by the key in UpdateBuild alike, so the key works just where the button
// can be seen.
bool Builder::HasShowEmptyToggle() const {
    return form_.InState(GameForm::STATE_BUILD) && Model() && Model()->type_ == ChipModel::TYPE_SHELF;
}

void Builder::DrawShowEmptyToggleButton(Graphics& g) const {
    const bool on = form_.showShelvesEmptyNum_;
    const int frame = on ? kConfirmFrame : kRotateFrame;
    const Rect bounds = Res::GetSeb(GameSheet::BUTTON_WIDE)->GetBRect(frame);
    const int width = bounds.Width, height = bounds.Height;
    // Stands on CornerTop and not on the bar itself, so that soft keys lying over the view do not
    // cover it.
    const int y = form_.bottomBar_.CornerTop() - height;
    drawing::Sheet(g, GameSheet::BUTTON_WIDE, {0, y}, frame);
    const Rect area(0, y, width, height);
    drawing::Label(g, Language::LT(on ? Text(u"空き ON") : Text(u"空き OFF")), Grow(area, -3),
                   Graphics::BLACK, drawing::CENTER_MIDDLE, 2);
    AddButtonTouch(g, area, GameForm::ButtonIdShowEmptyToggle, {0, 10, 10, 0});
    // The name of the key is a help for those who play by keys, and is left out while the form is
    // not active.
    if (!Canvas::GetInstance().IsPlayedByKeys() || !form_.IsActive()) return;
    g.PushFont(7);
    // Gives the font back however the function ends.
    const Finally pop([&] { g.PopFont(); });
    g.SetColor(Graphics::WHITE);
    g.DrawStringBold(u"Tab", Point(width / 2, y), Graphics::BLACK, drawing::CENTER | Graphics::ANCHOR_BOTTOM);
}

}  // namespace game
