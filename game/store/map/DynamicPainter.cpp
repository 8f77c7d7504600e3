// The part of the map's picture that is drawn anew each frame: doors, goods, and the icons that call the
// player.

#include "base/app/IApplication.h"
#include "base/graphics/text/TextLayout.h"
#include "base/text/Language.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/resid/Res.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "game/store/AppDraw.h"
#include "game/store/business/RivalManager.h"
#include "game/store/map/ChipPainter.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/Entrance.h"
#include "resid/chip.h"
#include "resid/com.h"
#include "resid/effect.h"
#include "resid/game.h"
#include "resid/gauge.h"
#include "resid/icon.h"
#include "resid/num.h"

namespace game {
namespace {

// One painter serves one chip for one call, and Draw is its whole use. DrawByType picks the
// routine by the model's type, and the overlays follow. Past the checks in Draw and DrawByType the
// routines read building_ without testing it, so a new one must be called behind them too; garbage
// is the one thing drawn without a building.
class DynamicPainter : ChipPainter {
  public:
    using ChipPainter::ChipPainter;

    // The rival's panel and the debug text come after DrawDimmed has popped its render mode, so
    // they aren't darkened along with the chip. Both read the building, hence the return before
    // them.
    void Draw() const {
        DrawDimmed();
        if (!building_) return;
        if (model_.id_ == ChipModel::ID_RIVAL_CENTER_COUNTER && building_->equipmentId_ == 0 &&
            map_.IsRivalOpen())
            DrawRivalInfo();
        if (player_.showDebugInfo[3] && MainScreen::IsDrawDebug()) DrawDebugInfo();
    }

  private:
    // Without a main screen this is 0, which leaves the loops on their first frame.
    static int Tick() { return MainScreen::Current() ? MainScreen::Current()->frame_ : 0; }
    // Goes by whether the outdoor walls are drawn, not by the screen's states as DrawDimmed does,
    // so the two need not agree.
    static bool IsEditing() { return !GameMap::Ch_drawOutdoorWall(); }
    // The jump is kept in ten-thousandths of a pixel: 35000 gives 3. Most callers subtract it from
    // y, so a larger value lifts the icon.
    int Bounce() const { return player_.tBonus_jump.py / 10000; }
    int Rotation() const { return building_->GetRotation(); }
    /// Toward the side from which it is used.
    int SideShift() const { return Rotation() >= Dir::DOWN ? 10 : -10; }

    void DrawDimmed() const {
        using M = MainScreen;
        const bool dim = M::IsIn(M::STATE_BUILD) || M::IsIn(M::STATE_BUILD_RANGE) ||
                         M::IsIn(M::STATE_DESTRUCT) || M::IsIn(M::STATE_EXPAND);
        // In these states 96 replaces the chip's own brightness even where that is lower: a chip
        // at 60 is drawn at 96. From 255 up no render mode is pushed at all.
        const int brightness = dim ? 96 : chip_.GetBrightness();
        if (brightness >= 255) return DrawByType();
        g_.PushRenderMode(Graphics::OP_REPL, brightness, 0);
        // Pops when the scope is left, so the mode holds for the whole of DrawByType and can't
        // leak into the next chip.
        const Finally pop([&] { g_.PopRenderMode(); });
        DrawByType();
    }

    void DrawByType() const {
        // OnDynamicRenderMapChip lets a chip through for its garbage alone. Such a chip has no
        // building, and unless its model is a floor nothing is drawn.
        if (!building_) {
            if (model_.type_ == ChipModel::TYPE_FLOOR && chip_.HasGarbage()) DrawGarbage();
            return;
        }
        // A type without a case draws nothing here, even if its model carries the dynamic flag.
        switch (model_.type_) {
            case ChipModel::TYPE_ENTRANCE_FRONT:
            case ChipModel::TYPE_ENTRANCE_SIDE:
                return model_.Check(ChipModel::FLAG_INDOOR) ? DrawIndoorDoor() : DrawEntrance();
            case ChipModel::TYPE_REGISTER:
                return DrawRegister();
            case ChipModel::TYPE_SHELF:
                return DrawShelf();
            case ChipModel::TYPE_FACILITY:
                return DrawFacility();
            case ChipModel::TYPE_BREAK_ROOM:
            case ChipModel::TYPE_TOILET:
                // Its door, unless somebody is passing
                if (building_->entrance_frame_ == 0 && FacesFront(Rotation())) {
                    const auto body = Body();
                    DrawRoom(DepthLayer::Normal, 1);
                }
        }
    }

    // --- Doors -------------------------------------------------------------------------------------------

    bool IsSideDoor() const { return model_.type_ == ChipModel::TYPE_ENTRANCE_SIDE; }

    // The frame is the entrance's own animation frame, flipped for side doors, so one sheet serves
    // both directions. entrance_ is read without a test: call this for buildings that have one.
    void DrawDoor(int sheet, int img) const {
        SetDepth(DepthLayer::Back);
        DrawSheet(ChipSheet(sheet), Seb::GetFlipFrame(building_->entrance_->animeF, IsSideDoor()), img);
    }

    // A door shows on the border of the player's lot, or on that of the rival's lot while the
    // rival is open; an entrance on neither gets none. Editing hides the player's doors but not
    // the rival's.
    void DrawEntrance() const {
        if (!chip_.isRival() && IsEditing()) return;
        const bool own = map_.CheckLotBorder(chip_.Xi(), chip_.Yi());
        if (!own && !(map_.CheckRivalLotBorder(chip_.Xi(), chip_.Yi()) && map_.IsRivalOpen())) return;
        DrawDoor(Res::RESCHIP_SEB::ENTRANCE_DOOR, GameMap::IsNight() ? Res::RESCHIP_IMG::ENTRANCE_DOOR_NIGHT
                                                                     : Res::RESCHIP_IMG::ENTRANCE_DOOR);
        if (own) DrawBoom();
    }

    /// While the area is in a boom.
    void DrawBoom() const {
        // A boom is an increase effect with at least 1 of its duration left. An unknown area,
        // another effect or a spent duration draws nothing.
        const AreaData* area = Data::areaData.Find(player_.GetAreaId(map_.MapId()));
        if (!area || area->script_effect_type_ != AreaData::EFFECT_INCREASE ||
            area->script_effect_duraion_ < 1)
            return;
        const Sprite front = ChipSheet(Res::RESCHIP_SEB::ENTRANCE).GetSprite(0, 0);
        SetDepth(DepthLayer::Top, GameMap::DEPTH_OFFSET_FEVER);
        // Centred on half the width of the entrance's sprite, to the left for a side door: a
        // sprite 40 wide shifts it by -20, else by 20. Its y lies 12 below the sprite's height
        // above the chip.
        Loop(Res::RESGAME_SEB::FEVER_EFFECT00, x_ + (IsSideDoor() ? -front.W : front.W) / 2,
             y_ - front.H + 12, Tick());
    }

    // Indoor doors are tested against the lot itself, where DrawEntrance tests its border. The
    // rival's again need the rival to be open.
    void DrawIndoorDoor() const {
        if (!map_.CheckLot(chip_.Xi(), chip_.Yi()) &&
            !(map_.CheckRivalLot(chip_.Xi(), chip_.Yi()) && map_.IsRivalOpen()))
            return;
        // The images follow the layout of the building's owner. FLAG_CLERK_ONLY then tells the
        // waiting room's door from the toilet's.
        const LayoutData& style = Layout(building_->IsRival());
        if (model_.Check(ChipModel::FLAG_CLERK_ONLY))
            DrawDoor(Res::RESCHIP_SEB::WAITING_ROOM_DOOR, style.waitDoorImg_);
        else
            DrawDoor(Res::RESCHIP_SEB::WAITING_ROOM_TOILET, style.toiletDoorImg_);
    }

    // --- Icons -------------------------------------------------------------------------------------------

    void Loop(auto sheetId, int x, int y, int tick) const {
        // The remainder folds the growing tick into the sheet: tick 25 on a sheet of 10 frames
        // shows frame 5. Callers slow a loop by dividing the tick before they pass it.
        Seb& sheet = *Res::GetSeb(sheetId);
        sheet.Draw(g_, x, y, port::Remainder(tick, sheet.GetMaxFrame()));
    }

    /// Bouncing over the chip, and over the roofs of the rooms in front of it.
    void DrawIcon(auto imageId, int shift, int lift) const {
        constexpr float kRoom = 5 * GameMap::DEPTH_BAND;
        const Ref<Image>& icon = Res::GetImage(imageId);
        SetDepth(DepthLayer::Top, GameMap::DEPTH_OFFSET_ITEM_ICON + kRoom);
        // Centred on the chip, with its foot on y_ less bounce and lift: 20 high, with a bounce of
        // 3 and a lift of 4, its top is at y_ - 27.
        g_.DrawImage(icon, x_ + (GameMap::SIZE_W - icon->GetWidth()) / 2 + shift,
                     y_ - Bounce() - icon->GetHeight() - lift);
    }

    /// The top left corner of a picture that stands over the clerk's place at a register.
    Point OverRegister(int width, int height) const {
        // The clerk's place comes from the offsets of the register's sprite; facing down, x is the
        // chip's full width instead. The picture is centred on that x with its foot on the
        // sprite's y: facing down, with a chip 60 wide and a picture 20 wide, its left edge is x_
        // + 50.
        const Sprite spot = ChipSheet(Res::RESCHIP_SEB::CASH_REGISTER).GetSprite(0, 1);
        return {x_ + (Rotation() == Dir::DOWN ? GameMap::SIZE_W : spot.TransX) - width / 2,
                y_ + spot.TransY - height};
    }

    void DrawRegisterIcon(auto imageId) const {
        const Ref<Image>& icon = Res::GetImage(imageId);
        constexpr int kClerkHeight = 32;
        // The clerk's height is added for the placing only, so the icon's foot ends 32 above the
        // spot, clear of the clerk's head, and the bounce lifts it further.
        const Point at = OverRegister(icon->GetWidth(), icon->GetHeight() + kClerkHeight);
        SetDepth(DepthLayer::Top, 1);
        g_.DrawImage(icon, at.X, at.Y - Bounce());
    }

    // Until the event flag is set, a reward in the building shows no icon.
    void DrawItemRewardIcon() const {
        if (player_.flg_eventAct.Has(PlayerData::EVENT_ACT_INIT_CUSTOMER_DREAM_ITEM_BOUGHT) &&
            building_->HasItemReward())
            DrawIcon(Res::RESICON_IMG::ICON_ITEMREWARD, SideShift(), building_->GetSignLift());
    }

    void DrawGarbage() const {
        // The icon waits until the garbage has lain for HOUR_FRAME frames, and stays away while
        // cleaning is under way or a present is there. The garbage itself is drawn in any case.
        const bool waiting = !chip_.flag_.Has(MapChip::FLAG_CLEAN_ON_PROCESS) && !chip_.HasPresent();
        if (waiting && GarbageManager::GetGarbageFrames(chip_) >= CElapsedTime::HOUR_FRAME) {
            DrawIcon(Res::RESICON_IMG::ICON_GOMI_0, 0, 0);
            // Added on the same draws as the icon, so both stand under one condition. Without a
            // main screen there is only the icon.
            if (MainScreen* screen = MainScreen::Current()) screen->AddGarbageButton(chip_);
        }
        map_.garbageManager_->DrawGarbage(g_, chip_);
    }

    // --- Registers, shelves and facilities ---------------------------------------------------------------

    void DrawRegister() const {
        if (!chip_.isRival()) {
            const bool hints = player_.flg_game.Has(PlayerData::GAME_SHOW_AVAILABLE_REGI_EQUIP) &&
                               !player_.flg_game.Has(PlayerData::GAME_TUTORIAL);
            // This icon needs an equipmentId_ of -1 and the next one 0, so the two never cover
            // each other at the clerk's place.
            if (hints && building_->equipmentId_ == -1 && building_->isNoProductSetShelf() &&
                MapManager::GetInstance().Ch_availableEquipmentRegi(map_.MapId()))
                DrawRegisterIcon(Res::RESICON_IMG::CALLOUT_SMALL);
            if (building_->equipmentId_ == 0 && building_->IsClosedNow())
                DrawRegisterIcon(Res::RESICON_IMG::SLEEP_SMALL);
        }
        DrawItemRewardIcon();
        // While products are being set, the gauge takes the place of the purchase balloon.
        if (building_->IsNowProductSetting())
            DrawProductSetting();
        else
            DrawMonthlyPurchase();
    }

    void DrawShelf() const {
        if (building_->IsNowProductSetting()) {
            DrawProductSetting();
        } else {
            DrawStock();
            if (!IsEditing()) {
                // A free slot goes before an item reward: both icons use the same shift and lift
                // and would lie on each other.
                if (building_->flag_.Has(Building::FLAG_SLOT_AVAILABLE))
                    DrawIcon(Res::RESICON_IMG::ICON_SLOT, SideShift(), building_->GetSignLift());
                else
                    DrawItemRewardIcon();
                DrawMonthlyPurchase();
            }
            // Unlike the icons above, this effect also runs while editing.
            if (building_->flag_.Has(Building::FLAG_HAS_DEMAND_PRODUCT)) {
                SetDepth(DepthLayer::Top);
                Loop(Res::RESEFFECT_SEB::SHELF_EFFECT, x_ + GameMap::SIZE_W / 2, y_ - GameMap::SIZE_H / 2,
                     Tick() / 5);
            }
        }
        // Stands outside both branches because the effect has a counter of its own and may run
        // whichever of them was drawn.
        if (building_->effect_cnt_ > 0) DrawProductSettingEffect();
    }

    void DrawStock() const {
        // Leaves the whole method, so a model that doesn't draw its stock gets no out-of-stock
        // icons either.
        if (!model_.Check(ChipModel::FLAG_DRAW_STOCK)) return;
        {
            // `nearer` and `body` are never read; they work by their lifetime. The braces end it
            // before the icons below set their own depth.
            const auto nearer = Nearer(ShelfDepthOffset(Rotation()) + 0.1f);
            const auto body = Body();
            AppDraw::DrawShelfProduct(g_, x_, y_, ground_, model_, Rotation(), building_, &map_,
                                      chip_.isRival() && map_.IsRivalOpen());
        }
        // What follows calls the player to an empty shelf, so the rival's shelves and the editing
        // view stop here. No product set is tested first, as refilling means nothing without one.
        if (chip_.isRival() || IsEditing() || !building_->isOutOfStockShelf()) return;
        if (building_->isNoProductSetShelf()) return DrawNoProductIcon();
        // With 1 or more left to restock, the shelf can still be refilled and says so; at 0 the
        // other icon is shown.
        if (building_->monthly_restockLeft_ > 0)
            return DrawIcon(Res::RESICON_IMG::ICON_RESTOCK, SideShift(), 0);
        DrawIcon(Res::RESCOM_IMG::OUT_PROCESS, SideShift(), 0);
    }

    void DrawNoProductIcon() const {
        constexpr int kSize = 14, kNoProductFrame = 3;
        SetDepth(DepthLayer::Top, GameMap::DEPTH_OFFSET_ITEM_ICON);
        Res::GetSeb(Res::RESICON_SEB::ICON_PITOGRAPH)
            ->Draw(g_, x_ + SideShift() + (GameMap::SIZE_W - kSize) / 2, y_ - kSize, kNoProductFrame);
        const int width = Res::GetSeb(Res::RESICON_SEB::INDICATE_ICON)->GetSprite(0, 0).W;
        // The pointer moves right by its own width where the shift is positive and stays centred
        // otherwise. Its bounce is added, not subtracted, so it goes down while the other icons go
        // up. Tick() / 2 runs it at half speed.
        Loop(Res::RESICON_SEB::INDICATE_ICON,
             x_ + (GameMap::SIZE_W - width) / 2 + (SideShift() > 0 ? width : 0), y_ + Bounce() - kSize,
             Tick() / 2);
    }

    /// First what has come, then the back room's stock counting up.
    void DrawMonthlyPurchase() const {
        // One counter of the player's drives every balloon, so all change from arrival to stock on
        // the same frame, when it falls below 75. At 0 or less there are none.
        const int left = player_.purchaseAnim_frame_;
        if (left <= 0 || chip_.isRival() || building_->isNoProductSetShelf()) return;
        const Building& b = *building_;
        const bool arriving = left >= 75;
        // The arrival is what was delivered beyond the earlier stock, never below zero: 30
        // delivered over 12 shows +18, 5 over 12 shows +0. Afterwards the number goes from the
        // earlier stock at frame 75 to what is left to restock at frame 50.
        const Text number =
            arriving ? Concat(u"+", Util::Comma(std::max(
                                        b.monthly_deliveredPurchase_ - b.monthly_stockBeforeRestock_, 0)))
                     : Util::Comma(Util::RateConvert(left, 75, 50, b.monthly_stockBeforeRestock_,
                                                     b.monthly_restockLeft_, true));
        // Facing right, a wide building has its balloon over its far end. Each cell back is half a
        // chip left and half a chip up: with a width of 3, cellsBack is 2, so x is half a chip
        // left of x_ and y three half chips above y_.
        const int cellsBack = Rotation() == Dir::RIGHT ? model_.sizeWidth_ - 1 : 0;
        const int x = x_ + (1 - cellsBack) * (GameMap::SIZE_W / 2),
                  y = y_ - Bounce() - (1 + cellsBack) * (GameMap::SIZE_H / 2);

        Seb& balloon = *Res::GetSeb(Res::RESICON_SEB::ICON_PURCHASE);
        const Sprite box = balloon.GetSprite(0, 0);
        SetDepth(DepthLayer::Top, GameMap::DEPTH_OFFSET_MONTHLY_PURCHASE);
        balloon.Draw(g_, x, y, arriving ? 0 : 1);
        DrawCaption(arriving ? u"入荷" : u"在庫", x - box.W / 2 + 3, y - box.H + 7, box.W - 6);
        AppData::DrawNumImage(g_, Res::RESNUM_SEB::NUM_8X10, Res::RESNUM_IMG::NUM_8X10_B, number, x - 2,
                              y - box.H + 17, Graphics::ANCHOR_CENTER, 7);
    }

    void DrawCaption(const Text& text, int x, int y, int width) const {
        constexpr int kSize = 8;
        g_.PushFont(kSize);
        const Finally pop([&] { g_.PopFont(); });
        // The translation happens here, so callers pass the untranslated text.
        TextLayout::Draw(g_, Language::LT(text), x, y, width, kSize, Color(149, 150, 155), 0,
                         Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
    }

    void DrawProductSetting() const {
        if (!MainScreen::IsIn(MainScreen::STATE_MAIN)) return;
        // The separate counts are added up, so cover and gauge both run on the total that remains.
        const int left = Util::Sum(building_->product_setting_cnt_);
        // A register gets the gauge without a cover.
        if (!building_->IsRegister()) {
            Seb& cover = ChipSheet(FacesFront(Rotation()) ? Res::RESCHIP_SEB::STANDBYCHIP_D
                                                          : Res::RESCHIP_SEB::STANDBYCHIP_L);
            const auto nearer = Nearer(ShelfDepthOffset(Rotation()));
            const auto body = Body();
            RenderSheet(cover, port::Remainder(left, cover.GetMaxFrame()));
        }
        const Ref<Image>& gauge = Res::GetImage(Res::RESGAUGE_IMG::GAUGE_17);
        const int width = gauge->GetWidth();
        SetDepth(DepthLayer::Top, GameMap::DEPTH_OFFSET_ITEM_ICON);
        // Fills as the count runs out: the full setting time gives a width of 0, nothing left
        // gives the gauge's whole width.
        AppData::DrawGauge(
            g_, gauge, x_ + (GameMap::SIZE_W - width) / 2, y_ - 25,
            Util::RateConvert(left, building_->GetTotalProductSettingFrame(), 0, 0, width, true));
    }

    void DrawProductSettingEffect() const {
        if (!MainScreen::IsIn(MainScreen::STATE_MAIN)) return;
        Seb& sheet = *Res::GetSeb(FacesFront(Rotation()) ? Res::RESEFFECT_SEB::STANDBYCHIP_EFFECT_D
                                                         : Res::RESEFFECT_SEB::STANDBYCHIP_EFFECT_L);
        const auto nearer = Nearer(ShelfDepthOffset(Rotation()));
        // The count is what remains, so a smaller one is a later frame: on a sheet of 20, a count
        // of 5 shows frame 15. A count above the sheet's length is held at frame 0.
        RenderSheet(sheet, std::max(sheet.GetMaxFrame() - building_->effect_cnt_, 0));
    }

    /// Those outside run their sheet as a loop.
    void DrawFacility() const {
        if (model_.Check(ChipModel::FLAG_INDOOR)) return;
        const int frames = Checked(model_.GetSeb()).GetMaxFrame();
        // The flip mark is taken off before the tick is added, since it would spoil the remainder,
        // and put back when drawing. On a sheet of 8, frame 2 at tick 9 gives 3. Starting from
        // frame_ keeps each facility's own offset in the loop.
        const int frame = port::Remainder(Seb::GetRemoveFlipFrame(frame_) + Tick(), frames);
        const auto nearer = Nearer(-0.1f);
        const auto body = Body();
        model_.RenderShading(
            g_, chip_, ground_, Seb::GetFlipFrame(frame, Seb::IsFlipFrame(frame_)),
            model_.Check(ChipModel::FLAG_NO_DARK_AT_NIGHT) ? ShadeStyles::None : ShadeStyles::Surface, 0);
    }

    // --- Overlays ----------------------------------------------------------------------------------------

    void DrawRivalInfo() const {
        const RivalManager& rivals = RivalManager::GetInstance();
        const Ref<Image>& panel = Res::GetImage(Res::RESCOM_IMG::RIVAL_FRAME);
        const int width = panel->GetWidth();
        const Point at = OverRegister(width, panel->GetHeight());
        const auto line = [&](const Text& text, int dx, int dy, int room, int anchor) {
            TextLayout::Draw(g_, text, at.X + dx, at.Y + dy, room, 12, Graphics::BLACK, 0,
                             anchor | Graphics::ANCHOR_MIDDLE);
        };
        SetDepth(DepthLayer::Top, 1);
        // The panel is raised by 30 but the lines are placed from at.Y, so their negative offsets
        // lie inside it: the heading at -25 is 5 below the panel's top.
        g_.DrawImage(panel, at.X, at.Y - 30);
        line(Language::LT(u"ライバル"), 15, -25, width - 5, Graphics::ANCHOR_LEFT);
        line(
            Language::LT(u"今月　<0>人", Util::Comma(rivals.GetRivalCustomerComeNum(S::Month, map_.MapId()))),
            0, -11, width - 12, Graphics::ANCHOR_RIGHT);
        line(AppData::GetYenText(rivals.GetRivalSales(S::Month, map_.MapId())), 0, 2, width - 12,
             Graphics::ANCHOR_RIGHT);
    }

    // Each text begins with a line break because DrawDebugInfo puts the UID before it. A type not
    // handled gives null, and then not even the UID is drawn.
    Text DebugText() const {
        const Building& b = *building_;
        // Needs at least one id, as the first is read before the loop.
        const auto joined = [](std::span<const int> ids) {
            Text text = ToText(ids[0]);
            for (const int id : ids.subspan(1))
                text = Concat(text, u" : ", id);
            return text;
        };
        if (b.IsRegister()) return Concat(u"\ncl: ", b.inChargeClerkId_);
        if (b.IsShelf()) return Concat(u"\ncl: ", b.inChargeClerkId_, u"\nLa: ", chip_.Length());
        if (b.IsEntrance())
            return Concat(u"\nUS ", joined(b.userSpace), u"\nsxi: ", b.Lxi_, u" syi ", b.Tyi_, u"\nCN",
                          b.chip_numCustomer, u" : ", b.chip_TotalCustomer);
        if (b.Type() != ChipModel::TYPE_FACILITY) return nullptr;
        return Concat(u"\np ", joined(std::span(chip_.procession_).first(5)), u"\nUS ", joined(b.userSpace));
    }

    void DrawDebugInfo() const {
        const Point center = chip_.GetCenter();
        if (const Text text = DebugText(); !text.IsEmpty())
            g_.DrawStringBold(Concat(u"UID:", building_->uId_, text), center.X - 30, center.Y - 40,
                              Graphics::WHITE);
    }

    const PlayerData& player_ = PlayerData::GetInstance();
};

}  // namespace

void GameMap::OnDynamicRenderMapChip(Graphics& g, MapChip& chip, ChipModel& model, int frame,
                                     int groundHeight, int /*floorHeight*/, Building* building) {
    // A chip with neither building nor garbage gets no painter. The painter is a temporary that
    // ends with this statement, so nothing may keep hold of it.
    if (model.Check(ChipModel::FLAG_DYNAMIC) && (building || chip.HasGarbage()))
        DynamicPainter(g, *this, chip, model, frame, groundHeight, building).Draw();
}

}  // namespace game
