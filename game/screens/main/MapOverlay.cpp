// What the main screen lays over the map, and the taps on it.

#include "game/screens/main/MapOverlay.h"

#include "framework/world/WorldComponent.h"
#include "game/data/SoundDefine.h"
#include "game/player/PlayerData.h"
#include "game/screens/main/GameForm.h"
#include "game/screens/main/MainDrawing.h"
#include "game/shell/GameView.h"
#include "game/shell/Screens.h"
#include "game/state/S.h"
#include "game/store/business/GarbageManager.h"
#include "game/store/map/GameMap.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/BreakRoom.h"
#include "game/store/people/Human.h"
#include "resid/bg.h"
#include "resid/icon.h"

namespace game {
namespace {

// Used both for drawing the trainer and for the touch area, so that the two stay together.
constexpr Point kBicycleShift{0, -30};
// A touch value holds the cell number in its low 16 bits and the kind of sign above them. Kinds
// must leave these bits clear, and a map may have at most 65536 cells.
constexpr int kCellBits = 0xFFFF;

Point MiddleOf(const MapChip& chip) {
    return {chip.X() + GameMap::STEP_X, chip.Y() + GameMap::STEP_Y};
}

/// fn(const MapChip&) for the break rooms, while the trainer waits there.
template <class Fn>
void ForTrainers(Fn fn) {
    // The trainer's picture and touch area both come through here, so they vanish together when no
    // games remain.
    if (S::CleanMiniGameRemainingNum < 1) return;
    for (const Building* room : GameForm::Map().GetTypeMapChips(ChipModel::TYPE_BREAK_ROOM)) {
        if (!room->IsRival()) fn(*room->GetMapChip());
    }
}

void RenderTrainers(Graphics& g, int steps) {
    // Changes between 0 and 1 every 15 steps. It picks the frame and also shifts the number by a
    // pixel, so both move in time.
    const int beat = steps / 15 % 2;
    ForTrainers([&](const MapChip& chip) {
        g.SetDepth(chip.GetDepth(DepthLayer::Top) + 10);
        drawing::Sheet(g, Res::RESBG_SEB::BICYCLE_PEMKO1, MiddleOf(chip) + kBicycleShift, beat);
        drawing::Number(g, drawing::kSmallOrange, ToText(S::CleanMiniGameRemainingNum()),
                        MiddleOf(chip) + Point(-1, beat - 55), drawing::CENTER);
    });
}

void DrawShelvesEmptySellProductNum(Graphics& g, int frame) {
    for (const Building* shelf : GameForm::Map().GetTypeMapChips(ChipModel::TYPE_SHELF)) {
        const int empty = shelf->CountEmptySellProduct();
        // Full shelves and those of a rival get no sign.
        if (empty < 1 || shelf->IsRival()) continue;
        const Point at = MiddleOf(*shelf->GetMapChip()) + Point(0, frame / 15 % 2);
        g.SetDepth(shelf->GetMapChip()->GetDepth(DepthLayer::Top) + 80);
        drawing::Sheet(g, Res::RESICON_SEB::ICON_EMPTY_FRAME0, at);
        drawing::Number(g, drawing::kBlueDigits, ToText(empty), at + Point(0, -13), drawing::CENTER);
    }
}

/// A soft light that comes and goes.
void RenderGlow(Graphics& g, const Building& building, int frame) {
    constexpr int kPeriod = 30, kLeast = 40, kMost = 120;
    // Falls from 30 to 0 and rises again over 60 frames. Frame 0 gives a strength of 120, frame 30
    // gives 40 and frame 45 gives 80.
    const int phase = std::abs(frame % (2 * kPeriod) - kPeriod);
    g.PushRenderMode(Graphics::OP_ADD, kLeast + (kMost - kLeast) * phase / kPeriod, 255);
    g.PushBlendMode();
    // The modes are popped in the reverse order of their pushes. The depth offset below is
    // declared later and so is undone before them.
    const Finally pop([&] {
        g.PopBlendMode();
        g.PopRenderMode();
    });
    g.SetBlendMode(Graphics::BLEND_COLOR, Graphics::WHITE);
    const auto nearer = drawing::WithDepthOffset(g, GameMap::DEPTH_OFFSET_SHELF_UP_LEFT + 1);
    const MapChip& chip = *building.GetMapChip();
    building.Model()->Render(g, chip, chip.GetFloorHeight(), building.GetFrame());
}

void RenderSelection(Graphics& g, const MapChip& chip) {
    if (!chip.Check(ChipModel::FLAG_SELECT)) return;
    const Building* building = chip.GetBuilding();
    // A building is marked over its whole footprint, whichever of its chips is selected; bare
    // ground gets a single cell.
    Builder::DrawMapChipRangeOnTop(g, building ? building->Footprint() : Rect(chip.Xi(), chip.Yi(), 1, 1),
                                   chip.GetFloorHeight());
}

// --- Signs that can be tapped ------------------------------------------------------------------------------

void OnTapShelfSign(int kind, Building& shelf) {
    // The flag is looked at again on the tap, since the touch area was laid down by an earlier
    // drawing. Clearing it takes the sign away, so the slot opens once for each time the flag is
    // set.
    if (kind == GameView::VALUE_SLOT_BUTTON && shelf.flag_.Has(Building::FLAG_SLOT_AVAILABLE)) {
        AppData::PlaySe(SoundDefine::Present);
        screens::Open(screens::Slot{shelf.GetMapChip()});
        shelf.flag_.Clear(Building::FLAG_SLOT_AVAILABLE);
    } else if (kind == GameView::VALUE_TREASURE_BUTTON && shelf.HasItemReward()) {
        AppData::PlaySe(SoundDefine::Present);
        // This call isn't told which shelf was tapped; it works for the store.
        GameForm::GetInstance().GetRewardItemsOfStore();
    } else if (kind == GameView::VALUE_NO_PRODUCT_SET_BUTTON) {
        AppData::PlaySe(SoundDefine::ClickAndOpen);
        screens::Open(screens::ChipProductSetting{shelf.GetMapChip()});
    }
}

void OnTouchSign(TouchEvent& e) {
    if (e.type != TouchEvent::TYPE_CLICK || !GameForm::GetInstance().IsTop()) return;
    // Undoes the packing of AddSignTouch. On a map 40 wide, chip (5, 3) is cell 125, and 125 % 40
    // and 125 / 40 give 5 and 3 back.
    const int kind = e.component->value & ~kCellBits, cell = e.component->value & kCellBits;
    GameMap& map = GameForm::Map();
    MapChip& chip = Checked(map.GetMapChipFromLocation(cell % map.Width(), cell / map.Width()));

    // Sweeping litter opens no screen and leaves the form as it is; the other signs call this
    // before they act.
    if (kind != GameView::VALUE_GARBAGE_BUTTON) GameForm::PackForEnd();
    if (kind == GameView::VALUE_MINIGAME_PEMKO) {
        screens::Open(screens::ClerkMission{});
    } else if (kind != GameView::VALUE_GARBAGE_BUTTON) {
        // The building may have gone since the sign was drawn, so the tap then does nothing.
        if (chip.GetBuilding()) OnTapShelfSign(kind, *chip.GetBuilding());
    } else if (chip.HasGarbage()) {
        GameForm::NoteDeed();
        AppData::PlaySe(SoundDefine::Sweep);
        // The idea is fetched while the litter still lies on the chip, so this comes before the
        // removal.
        map.garbageManager_->GetIdea(chip, true, true);
        map.garbageManager_->RemoveGarbage(&chip);
    }
}

/// Over an area of the world.
void AddSignTouch(Graphics& g, const Rect& area, int kind, const MapChip& chip) {
    // Signs are placed in world coordinates but touches are taken on the screen, so the area is
    // converted at each drawing and follows the camera.
    const RectF onScreen = GameForm::World().GetScreenPosition(RectF(area));
    TfGameView::AddTouch(
        &g, TfGameView::ID_DLGCMD, onScreen.X, onScreen.Y, onScreen.Width, onScreen.Height,
        kind | (chip.Xi() + chip.Yi() * GameForm::Map().Width()),
        TouchOption::Create(TouchOption::FLAG_MAX_PRIORITY)->Margin(0, 0, 0, 0)->OnTouchEvent(&OnTouchSign));
}

/// Where a sign is that hops over a chip.
Rect SignArea(Res::RESICON_IMG::Id sign, const MapChip& chip) {
    const Image& image = *Res::GetImage(sign);
    // The height is stored in ten-thousandths of a pixel: 50000 lifts the sign by 5. The touch
    // area hops by the same amount.
    const int hop = PlayerData::GetInstance().tBonus_jump.py / 10000;
    return {chip.X() + (GameMap::SIZE_W - image.GetWidth()) / 2, chip.Y() - image.GetHeight() - hop,
            image.GetWidth(), image.GetHeight()};
}

void AddShelfTouch(Graphics& g, const Building& shelf) {
    using Icon = Res::RESICON_IMG;
    const bool slot = shelf.flag_.Has(Building::FLAG_SLOT_AVAILABLE), bare = shelf.isNoProductSetShelf();
    const bool sample = shelf.HasItemReward() && PlayerData::GetInstance().flg_eventAct.Has(
                                                     PlayerData::EVENT_ACT_INIT_CUSTOMER_DREAM_ITEM_BOUGHT);
    // A reward alone isn't enough for a sign; the event flag must be set as well.
    if (!slot && !bare && !sample) return;

    // One shelf offers one sign at a time. The slot goes before the missing product, and that
    // before the reward.
    const auto [sign, kind] = slot   ? std::pair(Icon::ICON_SLOT, GameView::VALUE_SLOT_BUTTON)
                              : bare ? std::pair(Icon::INDICATE_ICON, GameView::VALUE_NO_PRODUCT_SET_BUTTON)
                                     : std::pair(Icon::ICON_ITEMREWARD, GameView::VALUE_TREASURE_BUTTON);
    Rect area = SignArea(sign, *shelf.GetMapChip());
    area.X += shelf.GetRotation() == Dir::UP || shelf.GetRotation() == Dir::RIGHT ? -10 : 10;
    area.Y -= bare ? 10 : shelf.GetSignLift();
    // With the chip at y 200, an image 20 high and a hop of 5, the top is at 165 and the height
    // becomes 35, so the lower edge stays at 200.
    if (bare) area.Height = shelf.GetMapChip()->Y() - area.Y;  // only its arrow hops; the mark stays below
    AddSignTouch(g, area, kind, *shelf.GetMapChip());
}

}  // namespace

void AddMapButtons(Graphics& g, GameForm& form) {
    // The list serves one drawing only. It is emptied on the early return too, so no chip pointers
    // are left over for the next one.
    const Finally forget([&] { form.garbageButton_l_.clear(); });
    const bool running = form.InState(GameForm::STATE_MAIN) && form.IsActive();
    if (!running && !form.InState(GameForm::STATE_TUTORIAL)) return;

    MapManager::GetInstance().ForBuildings(S::CurrentMapId, [&](const Building& building) {
        if (building.IsShelf() || building.IsRegiEquipment()) AddShelfTouch(g, building);
    });
    // During the tutorial shelves and litter can be tapped, but not the trainer, who comes after
    // the next check.
    for (const MapChip* chip : form.garbageButton_l_)
        AddSignTouch(g, SignArea(Res::RESICON_IMG::ICON_GOMI_0, *chip), GameView::VALUE_GARBAGE_BUTTON,
                     *chip);
    if (!running) return;
    ForTrainers([&](const MapChip& chip) {
        const Rect bounds = Res::GetSeb(Res::RESBG_SEB::BICYCLE_PEMKO1)->GetBRect();
        const Point at = MiddleOf(chip) + kBicycleShift;
        // The sheet's bounds are relative to the point it is drawn at, so they are moved to where
        // RenderTrainers puts the bicycle.
        AddSignTouch(g, {at.X + bounds.X, at.Y + bounds.Y, bounds.Width, bounds.Height},
                     GameView::VALUE_MINIGAME_PEMKO, chip);
    });
}

void GameForm::OnDynamicRender(Graphics& g) {
    // The form doesn't keep the touched person alive, so the reference is locked first and dropped
    // once they are disposed of or hidden.
    if (const Ref<Human> human = Lock(onTouchHuman_); human && (human->IsDisposed() || !human->Visible()))
        onTouchHuman_.reset();

    // The position remembered for a touch holds only while the camera stands still. After a move
    // the selection needs a touched chip or the key cursor to stay visible.
    if (selectTouchCamera_ != GetCamera().Position()) selectTouchCamera_.reset();

    // The numbers of empty places matter only while a shelf is held in build mode.
    if (InState(STATE_BUILD) && showShelvesEmptyNum_ && Held() && Held()->type_ == ChipModel::TYPE_SHELF)
        DrawShelvesEmptySellProductNum(g, frame_);
    // The builder draws before the state check, as building can go on outside the main state.
    if (IsBuilding()) builder_.Render(g);
    if (!InState(STATE_MAIN)) return;

    RenderTrainers(g, loopCounter_);
    if (const MapChip* chip = SavedCursorChip()) {
        if (selectTouchCamera_ || onTouchChip_ || isKeyCursor_) RenderSelection(g, *chip);
        const Building* building = chip->GetBuilding();
        // The glow is for the key cursor alone; a selection by touch shows just the marked range.
        if (isKeyCursor_ && building && chip->Check(ChipModel::FLAG_SELECT)) RenderGlow(g, *building, frame_);
        if (cursorHideWait_ > 0)
            Builder::DrawCursor(g, MiddleOf(*chip) - Point(0, chip->GetFloorHeight()), *chip);
    }
    for (const Ref<BreakRoom>& room : Map().breakRoom_)
        room->DrawBreakRoomInfo(g);
}

}  // namespace game
