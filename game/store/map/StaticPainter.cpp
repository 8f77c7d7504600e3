// The part of the map's picture that is kept until something changes: ground, walls, shelves, scenery.

#include "game/data/Data.h"
#include "game/resid/Res.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/store/map/BuildPreview.h"
#include "game/store/map/ChipPainter.h"
#include "game/store/map/MapManager.h"
#include "resid/game.h"

namespace game {
namespace {

constexpr float kLampDepthOffset = 13.5f;
constexpr Color kLampGlow{64, 64, 64};

/// Where the parts of a store lie, so that people pass them on the right side.
struct StoreDepths {
    // The first two place the indoor partitions, where innerPartition counts just for those marked
    // as inner walls. innerWall is for the same kind of wall outdoors, and lamp for scenery that
    // gives light.
    DepthLayer partition;
    float innerPartition, innerWall;
    float lamp;
};
constexpr StoreDepths kPlayersDepths{DepthLayer::Back, 0, 0, kLampDepthOffset};
constexpr StoreDepths kRivalsDepths{DepthLayer::Normal, GameMap::DEPTH_OFFSET_WALL_INNER, -0.1f, 0};

/// The rival's store is drawn like the player's, in its own layout and without what only the player can do.
class StaticPainter : ChipPainter {
  public:
    using ChipPainter::ChipPainter;

    // A model without a sheet is skipped. In a rival's store that isn't open, floors and locked
    // strips are the only cells that leave a picture; its walls, doors and shelves are left out.
    // Otherwise the indoor flag decides between two separate sets of rules.
    void Draw() {
        const bool indoor = model_.Check(ChipModel::FLAG_INDOOR);
        if (model_.seb_ == -1) return;
        const auto body = Body();
        if (rival_ && !map_.IsRivalOpen()) {
            if (model_.type_ == ChipModel::TYPE_FLOOR || model_.type_ == ChipModel::TYPE_EXPAND_FLOOR)
                DrawEmptyPlot();
        } else if (indoor) {
            DrawIndoor();
        } else {
            DrawOutdoor();
        }
    }

  private:
    bool IsInside() const { return rival_ ? map_.CheckRivalLot(xi_, yi_) : map_.CheckLot(xi_, yi_); }
    bool IsOnWalls() const {
        return rival_ ? map_.CheckRivalLotBorder(xi_, yi_) : map_.CheckLotBorder(xi_, yi_);
    }
    const LayoutData& Style() const { return Layout(rival_); }
    Seb& Sheet() const { return Checked(model_.GetSeb()); }

    void Render() const { model_.Render(g_, chip_, ground_, frame_); }
    void Shade(ShadeStyles style, int emissive = 0) const {
        model_.RenderShading(g_, chip_, ground_, frame_, style, emissive);
    }
    /// The model's shape with a picture of the layout.
    void DrawStyled(DepthLayer layer, float offset, int img) const {
        SetDepth(layer, offset);
        DrawSheet(Sheet(), frame_, img);
    }
    /// In the light of the hour until the result goes.
    auto Lit(bool lit = true) const {
        const int light = chip_.GetLigtingColor(0);
        // The push is made even when no tint follows, since the returned guard pops in either
        // case. Callers have to keep that guard in a local variable: if it were dropped, the mode
        // would be popped before anything is drawn.
        g_.PushBlendMode();
        if (lit && light != -1) g_.SetBlendMode(Graphics::BLEND_LIGHT, light);
        return Finally([&g = g_] { g.PopBlendMode(); });
    }

    // --- Indoors, where it is never dark -----------------------------------------------------------------

    void DrawIndoor() const {
        switch (model_.type_) {
            case ChipModel::TYPE_ENTRANCE_FRONT:
                // A front door for customers is drawn as its own model. One for clerks belongs to
                // the partition and falls through, to get the layout's picture as the side doors
                // and walls do.
                if (!model_.Check(ChipModel::FLAG_CLERK_ONLY)) return Render();
                [[fallthrough]];
            case ChipModel::TYPE_ENTRANCE_SIDE:
            case ChipModel::TYPE_WALL:
                return DrawPartition();
            case ChipModel::TYPE_FLOOR:
                return DrawFloor();
            case ChipModel::TYPE_REGISTER:
                return DrawRegister();
            case ChipModel::TYPE_SHELF:
            case ChipModel::TYPE_FACILITY:
                return DrawShelf();
            case ChipModel::TYPE_ROOF:
                if (IsInside()) DrawStyled(DepthLayer::Top, 0, Style().roofImg_);
                return;
            case ChipModel::TYPE_BREAK_ROOM:
            case ChipModel::TYPE_TOILET:
                return rival_ ? Render() : DrawRoom(DepthLayer::Back, 0);
            default:
                return Render();
        }
    }

    void DrawPartition() const {
        if (!IsInside()) return;
        // The player's offset is 0 as well, so the flag makes a difference only in the rival's
        // store, where partitions share the Normal layer with other things.
        const float offset = model_.Check(ChipModel::FLAG_INNER_WALL) ? depths_.innerPartition : 0;
        DrawStyled(depths_.partition, offset, Style().waitWallImg_);
    }

    void DrawFloor() const {
        if (model_.Check(ChipModel::FLAG_CLERK_ONLY))
            return DrawStyled(DepthLayer::Back, 0, Style().waitFloorImg_);
        // The sales floor takes sheet, frame and picture from the layout's default floor and not
        // from the cell's own model, so a change of layout changes the whole floor at once. It
        // lies in Under, while the clerks' floor above goes to Back.
        const ChipModel& floor = Data::chipModel[Style().default_floorId_];
        SetDepth(DepthLayer::Under);
        DrawSheet(Checked(floor.GetSeb()), floor.frame_, floor.img_);
    }

    void DrawShelf() const {
        if (!IsInside()) return;
        // While it is being filled it is the other pass's.
        if (building_ && building_->IsNowProductSetting() && MainScreen::IsIn(MainScreen::STATE_MAIN)) return;
        const auto nearer = Nearer(ShelfDepthOffset(chip_.GetRotation()));
        // An altSebId_ of -1 means that the shelf has no special look, and its model is drawn as
        // it is. Both looks come after the depth offset has been set, so they sit equally deep.
        if (!building_ || building_->altSebId_ == -1) return Render();
        RenderSheet(ChipSheet(building_->altSebId_), AltLookFrame(chip_.GetRotation()));
    }

    void DrawRegister() const {
        if (!rival_ && !IsInside()) return;
        const bool twoCells = !rival_ && model_.id_ == ChipModel::ID_2MASK_REGISTER;
        // The two-cell register isn't rendered in one piece, because its layers need different
        // depths. The one-cell register is, and its equipment is then laid on top if it faces the
        // front.
        if (!twoCells) Render();
        if (!building_ || !FacesFront(chip_.GetRotation())) return;
        const bool mirrored = chip_.GetRotation() == Dir::DOWN;
        if (twoCells)
            DrawTwoCellRegister(mirrored);
        else if (building_->equipmentId_ != -1)
            DrawEquipment(mirrored);
    }

    /// The clerk stands between its first two layers; the third is the sign of a closed one.
    void DrawTwoCellRegister(bool mirrored) const {
        // Without a look of its own a filled register uses frame 1, and one with no product set
        // uses frame 0 whatever altFrame_ says. So -1 gives 1 when filled, 3 gives 3, and either
        // gives 0 when nothing is set.
        const int filled = building_->altFrame_ == -1 ? 1 : building_->altFrame_;
        const int frame = Seb::GetFlipFrame(building_->isNoProductSetShelf() ? 0 : filled, mirrored);
        SetDepth(DepthLayer::Normal, GameMap::DEPTH_OFFSET_REGISTER_BACK);
        DrawSheet(Sheet(), frame, -1, 0);
        SetDepth(DepthLayer::Normal, -2);
        DrawSheet(Sheet(), frame, -1, 1);
        // The sign has no depth of its own: it takes over the one set for layer 1, so no other
        // SetDepth may come between the two.
        if (building_->IsClosedNow()) DrawSheet(Sheet(), frame, -1, 2);
    }

    /// It stands where a counter's sheet has a line without a picture, from the third on.
    void DrawEquipment(bool mirrored) const {
        const RegiEquipmentData& equipment = Data::regiEquipmentData[building_->equipmentId_];
        const bool special = !rival_ && building_->altSebId_ != -1;
        // A rival's equipment shows its first layer alone, as does an open plain register of the
        // player's. Other equipment of the player's, a closed register and any special look are
        // drawn with all their layers.
        const bool allLayers =
            !rival_ && (equipment.id_ != RegiEquipmentData::REGISTER || building_->IsClosedNow());
        Seb& sheet = ChipSheet(special ? building_->altSebId_ : equipment.seb_);
        const int frame = Seb::GetFlipFrame(special ? sheet.GetCurFrame() : equipment.equipFrame_, mirrored);
        SetDepth(DepthLayer::Normal, 0.1f);
        for (int line = 2; line < Sheet().GetLayersNum(); line++) {
            // The marks are read from the unmirrored frame, so the flip is taken off the frame
            // number first and made up for by turning the sign of the x offset. A mark at 12, -8
            // puts mirrored equipment at -12, -8.
            const Sprite mark = Sheet().GetSprite(Seb::GetRemoveFlipFrame(frame_), line);
            if (mark && !mark.IsImage())
                DrawSheet(sheet, frame, -1, special || allLayers ? -1 : 0,
                          {mirrored ? -mark.TransX : mark.TransX, mark.TransY});
        }
    }

    // --- Outdoors ----------------------------------------------------------------------------------------

    /// Each season has a quarter of the sheet. A damaged save may name a frame beyond the first.
    void FollowSeason() {
        const int quarter = model_.Check(ChipModel::FLAG_SEASONCHANGE) ? Sheet().GetMaxFrame() / 4 : 0;
        if (quarter == 0) return;
        // In a sheet of 8 frames a quarter is 2. Frame 1 in season 2 becomes 1 + 2 * 2 = 5, and a
        // stored frame 5 is first brought back to 1. The flip is removed before the sum and put
        // back after it, as it would upset the remainder.
        const int inSpring = std::max(Seb::GetRemoveFlipFrame(frame_), 0) % quarter;
        frame_ =
            Seb::GetFlipFrame(inSpring + CElapsedTime::GetSeasonId() * quarter, Seb::IsFlipFrame(frame_));
    }

    /// A store that has never been open still has its floor, which mustn't leave a hole in the town.
    void DrawEmptyPlot() {
        FollowSeason();
        const auto lit = Lit();
        // Outdoor ground keeps its own look. Indoor floors and the strips for expansion are
        // replaced by the model of a closed plot, drawn with that model's frame and not the
        // cell's.
        if (model_.type_ == ChipModel::TYPE_FLOOR && !model_.Check(ChipModel::FLAG_INDOOR)) return Render();
        ChipModel& plot = Data::chipModel[ChipModel::ID_RIVAL_FLOOR_CLOSE];
        plot.Render(g_, chip_, ground_, plot.frame_);
    }

    void DrawOutdoor() {
        FollowSeason();
        const bool door =
            model_.type_ == ChipModel::TYPE_ENTRANCE_FRONT || model_.type_ == ChipModel::TYPE_ENTRANCE_SIDE;
        // A clerks' door doesn't pass this test and runs on down the chain, where it ends up as
        // scenery unless one of the special ids matches.
        if (door && !model_.Check(ChipModel::FLAG_CLERK_ONLY)) {
            if (IsOnWalls() && (rival_ || GameMap::Ch_drawOutdoorWall()))
                DrawStyled(DepthLayer::Top, 0, FrontImage());
        } else if (model_.type_ == ChipModel::TYPE_WALL) {
            if (IsOnWalls()) DrawWall();
        } else if (model_.type_ == ChipModel::TYPE_EXPAND_FLOOR) {
            DrawLockedStrip();
        } else if (!rival_ && model_.id_ == ChipModel::ID_STREETLIGHT2) {
            // The night adds 1 to the layout's frame, so the sheet needs the lit picture right
            // after the dark one.
            RenderSheet(Sheet(), Style().streetlightSebFrame_ + GameMap::IsNight());
        } else if (!rival_ && model_.id_ == ChipModel::ID_SIGNBOARD) {
            RenderSheet(Sheet(), Style().signBoardSebFrame_, -0.2f);
        } else {
            DrawScenery();
        }
        // This comes after the chain, so a lamp gets its lit look on top of whatever was drawn for
        // it above.
        if (ShowsLights()) RenderSheet(Sheet(), 1, kLampDepthOffset);
    }

    int FrontImage() const { return GameMap::IsNight() ? Style().wallImgNight_ : Style().wallImg_; }

    void DrawWall() const {
        if (model_.Check(ChipModel::FLAG_INNER_WALL)) {
            // Inner walls use the day picture at any hour, unlike the outer ones, which go through
            // FrontImage. The player's stop short of the lot's right edge.
            if (rival_ || xi_ < map_.Lot.Range().Right())
                DrawStyled(DepthLayer::Normal, depths_.innerWall, Style().wallImg_);
        } else if (rival_) {
            DrawStyled(DepthLayer::Normal, -0.2f, FrontImage());
        } else if (GameMap::Ch_drawOutdoorWall() || HidesBackRoom()) {
            // Frames 4 and 5 are pulled to depths of their own, -3 and -1; the remaining ones stay
            // at 0. While the player builds, this is reached only for walls that HidesBackRoom
            // keeps.
            DrawStyled(DepthLayer::Normal, frame_ == 5 ? -1 : frame_ == 4 ? -3 : 0, FrontImage());
        }
    }

    /// Such a wall stays while the player builds.
    bool HidesBackRoom() const {
        // The cell behind is the one a row up. On the map's edge there may be none, and a cell may
        // have no layers, so both are checked before the first layer is read.
        const MapChip* behind = map_.GetMapChipFromLocation(xi_, yi_ - 1);
        return behind && (behind->Type() == ChipModel::TYPE_ROOF ||
                          (behind->Length() > 0 && behind->Layers()[0].Check(ChipModel::FLAG_CLERK_ONLY)));
    }

    void DrawLockedStrip() const {
        const Rect lot = rival_ ? map_.rivalRect : map_.Lot.Range();
        // Strips above or to the left of the lot lie behind the store and go to Back. With the
        // lot's left edge at 10, a strip in column 9 is behind it, and one past the right edge is
        // drawn in Normal.
        const bool behind = yi_ < lot.Top() || xi_ < lot.Left();
        const auto lit = Lit();
        DrawStyled(behind ? DepthLayer::Back : DepthLayer::Normal, 0, -1);
    }

    void DrawScenery() const {
        const auto lit = Lit(!model_.Check(ChipModel::FLAG_NO_DARK_AT_NIGHT));
        // The order of the tests decides for models with several flags: a building that also gives
        // light is shaded as a lamp, with the glow added.
        if (model_.Check(ChipModel::FLAG_LIGHT)) {
            const auto nearer = Nearer(depths_.lamp);
            Shade(ShadeStyles::Surface, kLampGlow);
        } else if (model_.type_ == ChipModel::TYPE_FLOOR) {
            Shade(ShadeStyles::Point);
            DrawOutskirts();
        } else if (model_.Check(ChipModel::FLAG_BUILDING)) {
            const auto nearer = Nearer(-0.2f);
            Render();
        } else {
            // The range test needs the ids of the four fences to follow one another without a gap.
            const bool fence =
                !rival_ && model_.id_ >= ChipModel::ID_FENCE_1 && model_.id_ <= ChipModel::ID_FENCE_4;
            const auto nearer = Nearer(fence ? GameMap::DEPTH_OFFSET_FENCE : 0);
            Shade(ShadeStyles::Surface);
        }
    }

    /// The camera's corners reach beyond the map's edges: there the ground of the last cells goes on.
    void DrawOutskirts() const {
        constexpr int kCells = 10;
        // An inner cell gets empty ranges and draws nothing more. A cell on one edge repeats
        // itself 10 times outwards, and a corner cell fills a square of 11 by 11 less itself,
        // which makes 120 copies.
        const int left = xi_ == 0 ? -kCells : 0, right = xi_ == map_.Width() - 1 ? kCells : 0;
        const int top = yi_ == 0 ? -kCells : 0, bottom = yi_ == map_.Height() - 1 ? kCells : 0;
        for (int dy = top; dy <= bottom; dy++) {
            for (int dx = left; dx <= right; dx++) {
                if (dx == 0 && dy == 0) continue;
                SetDepth(DepthLayer::Under);
                // A step in x goes right and down on the screen, a step in y left and down, hence
                // the difference and the sum.
                DrawSheet(Sheet(), frame_, -1, -1,
                          {(dx - dy) * GameMap::STEP_X, (dx + dy) * GameMap::STEP_Y});
            }
        }
    }

    /// Frame 1 of a lamp is its lit look.
    bool ShowsLights() const { return GameMap::IsLampOn(model_) && Sheet().GetMaxFrame() >= 2; }

    // The last column of the rival's lot, where its left wall ends up, bears no mark.
    const bool rival_ = chip_.isRival() || (model_.type_ == ChipModel::TYPE_WALL &&
                                            map_.CheckRivalLotBorder(chip_.Xi(), chip_.Yi()));
    // Members are set up in the order of their declaration. rival_ has to stand before depths_,
    // which depends on it, and it asks chip_ for the position because xi_ and yi_ have no values
    // yet at that point.
    const StoreDepths& depths_ = rival_ ? kRivalsDepths : kPlayersDepths;
    const int xi_ = chip_.Xi(), yi_ = chip_.Yi();
};

}  // namespace

// False in the five states in which the player builds, replaces or tears down. The player's front
// doors and outer walls are then left out, while the rival's stay.
bool GameMap::Ch_drawOutdoorWall() {
    using M = MainScreen;
    return std::ranges::none_of(std::array{&M::STATE_BUILD, &M::STATE_BUILD_AREA, &M::STATE_BUILD_RANGE,
                                           &M::STATE_REPLACE, &M::STATE_DESTRUCT},
                                [](const FormState* state) { return M::IsIn(*state); });
}

void GameMap::OnStaticRenderMapChip(Graphics& g, MapChip& chip, ChipModel& model, int frame, int groundHeight,
                                    int /*floorHeight*/, Building* building) {
    StaticPainter(g, *this, chip, model, frame, groundHeight, building).Draw();
}

/// The grid of where the player may build: over the lot and its two near walls.
void GameMap::OnPostStaticRender(Graphics& g) {
    Trace(u"POST STATIC RENDER");
    const BuildPreview& preview = BuildPreview::Current();
    // While replacing, the grid waits until a model has been chosen, since there is nothing yet to
    // judge the cells by.
    if (!grid_ || !MainScreen::Current() ||
        (MainScreen::IsIn(MainScreen::STATE_REPLACE) && !preview.buildModel_))
        return;
    Seb& sheet = *Res::GetSeb(Res::RESGAME_SEB::BUILD_ENABLE);
    const Rect lot = Lot.Range();
    // One column and one row more than the lot takes in the walls on its near sides: a lot of 5 by
    // 4 gives a grid of 6 by 5.
    ForMapChips({lot.X, lot.Y, lot.Width + 1, lot.Height + 1}, [&](const MapChip& chip) {
        const float depth = chip.ChIsIndoor()
                                ? ToInt(chip.GetDepth(DepthLayer::Under))
                                : ToInt(chip.GetDepth(DepthLayer::Normal)) + DEPTH_OFFSET_OUTDOOR;
        // Frame 0 marks a cell where building is permitted, frame 1 one where it isn't. The mark
        // is raised by the floor's height so that it lies on the floor.
        sheet.Render(g, PointF(chip.X(), chip.Y() - chip.GetFloorHeight()), depth,
                     preview.IsPermitted(chip.GetLocation()) ? 0 : 1);
    });
}

}  // namespace game
