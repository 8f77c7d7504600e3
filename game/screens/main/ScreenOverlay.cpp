// The main screen's picture, from the sky to the fever's banner.

#include "framework/core/FormManager.h"
#include "framework/world/WorldComponent.h"
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/boot/SubFormStatusBar.h"
#include "game/screens/event/SubFormWeatherBg.h"
#include "game/screens/main/GameForm.h"
#include "game/screens/main/MainDrawing.h"
#include "game/screens/main/MapOverlay.h"
#include "game/shell/Easing.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "game/store/business/GarbageManager.h"
#include "game/store/goals/MiddleWindowManager.h"
#include "game/store/map/GameMap.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/Customer.h"
#include "game/store/people/Human.h"
#include "game/store/people/HumanManager.h"
#include "game/turn/TutorialManager.h"
#include "resid/bg.h"
#include "resid/com.h"
#include "resid/game.h"

namespace game {

void GameForm::Draw(Graphics& g) {
    if (!world_ || world_ != MapManager::GetInstance().world_) return;  // its game has been left
    MyFormBase::Draw(g);
    Ch_ScreenSizeChange();
    _draw(g);
    DrawFeverCutIn(g);
}

void GameForm::_draw(Graphics& g) {
    FitView();
    if (!world_->CoversView()) DrawSky(g);
    DrawComponents(g);
    const bool top = IsTop();
    if (subFormWeatherBg_ && top && InState(STATE_MAIN) && AppData::IsPriorityDrawing())
        subFormWeatherBg_->Draw(g);
    if (subFormStatusBar_) subFormStatusBar_->Draw(g);
    if (InState(STATE_SHARE)) subFormShare_->Draw(g);
    if (IsDrawDebug()) DrawDebugInfo(g);
    if (builder_.IsDragging()) DrawScreenEdges(g);

    if (IsActive()) bottomBar_.DrawBottomInfo(g);
    if (top && !InState(STATE_CAPTURE, STATE_SHARE)) infoBarController_.Draw(g);
    builder_.DrawBuildInfo(g);
    MiddleWindowManager& window = MiddleWindowManager::GetInstance();
    if (top && window.Ch_DrawMiddleWindow()) window.Draw(g);
    AddMapButtons(g, *this);
    TutorialManager::GetInstance().Draw(g);
}

void GameForm::DrawSky(Graphics& g) const {
    constexpr int kDay = 4, kNight = 6;
    const auto sky = [&](int frame) {
        Res::GetSeb(Res::RESBG_SEB::BG00)
            ->DrawRect(g, VIEW_X, VIEW_Y, VIEW_W, VIEW_H, frame, Seb::WrapModes::Repeat,
                       Seb::WrapModes::Magnify);
    };
    const int night =
        Util::RateConvert(PlayerData::GetInstance().sky_frame_cnt, 0, CElapsedTime::HOUR_FRAME, 0, 255, true);
    if (night < 255) sky(kDay);
    if (night == 0) return;
    const auto dusk = drawing::WithAlpha(g, night);
    sky(kNight);
}

void GameForm::DrawScreenEdges(Graphics& g) const {
    using enum Seb::WrapModes;
    const int w = VIEW_W, h = VIEW_H, low = h - 22, edges = CheckTouchScreenEnd();
    const struct {
        Rect bar;
        Point arrow;
    } places[] = {{{0, 0, w, -1}, {w / 2, 0}},
                  {{w, 0, -1, h}, {w, low / 2}},
                  {{0, low, w, -1}, {w / 2, low}},
                  {{0, 0, -1, h}, {0, low / 2}}};
    for (int dir = 0; dir < 4; ++dir) {
        if (!(edges >> dir & 1)) continue;
        const Rect& bar = places[dir].bar;
        const bool across = bar.Height == -1;
        Res::GetSeb(Res::RESGAME_SEB::TOUCH_SCR_BAR)
            ->DrawRect(g, bar.X, bar.Y, bar.Width, bar.Height, dir, across ? Magnify : Clamp,
                       across ? Clamp : Magnify);
        drawing::Sheet(g, Res::RESGAME_SEB::TOUCH_SCR_ARROW, places[dir].arrow, dir);
    }
}

// --- Fever -------------------------------------------------------------------------------------------------

int GameForm::FeverSteps() const {
    const PlayerData& player = PlayerData::GetInstance();
    return player.flg_fever ? PlayerData::FEVER_MAX_FRAME - player.fever_frame_ : -1;
}

bool GameForm::MayShowFever() const {
    return IsTop() && InState(STATE_MAIN) && CElapsedTime::GetWeek() != 3;  // the last week has its reports
}

void GameForm::UpdateFeverMessage() {
    if (FeverSteps() < PlayerData::FEVER_CUTIN_FRAME) {
        feverAnnounced_ = false;
    } else if (!feverAnnounced_ && IsTop() && InState(STATE_MAIN)) {
        if (MayShowFever()) screens::Open(screens::EventText{EventMsgData::FEVER, S::strName()});
        feverAnnounced_ = true;  // now or never
    }
}

void GameForm::DrawFeverCutIn(Graphics& g) const {
    const int steps = FeverSteps();
    if (steps < 0 || steps > PlayerData::FEVER_CUTIN_FRAME || !MayShowFever()) return;
    const Ref<Image>& back =
        Res::GetImage(AppData::IsPortrait() ? Res::RESCOM_IMG::FEVER_CUTIN2 : Res::RESCOM_IMG::FEVER_CUTIN1);
    g.DrawImage(back, (VIEW_W - back->GetWidth()) / 2, (VIEW_H - back->GetHeight()) / 2);
    const Ref<Image>& banner = Res::GetImage(Res::RESCOM_IMG::FEVER_CUTIN);
    const int rest = (VIEW_H - banner->GetHeight()) / 2;
    g.DrawImage(banner, (VIEW_W - banner->GetWidth()) / 2,
                rest - Easing::OutBounce(steps, PlayerData::FEVER_CUTIN_FRAME, 0, rest));
}

// --- For developers ----------------------------------------------------------------------------------------

// Nothing below is translated: only developers see it.
void GameForm::DrawDebugInfo(Graphics& g) const {
    const PlayerData& player = PlayerData::GetInstance();
    const MapManager& maps = MapManager::GetInstance();
    const HumanManager& people = HumanManager::GetInstance();
    const GameMap& map = Map();
    const GarbageManager& garbage = *map.garbageManager_;
    const Camera& camera = GetCamera();
    const int id = map.MapId(), month = S::Month;

    const auto font = drawing::WithFont(g, 8);
    g.SetColor(Graphics::WHITE);
    int y = 55;
    const auto line = [&](const auto&... parts) {
        g.DrawStringBold(Concat(parts...), 5, y, Graphics::BLACK);
        y += 9;
    };
    line(camera.Zoom(), u"% FPS:", FormManager::GetInstance().GetFps(), u" 汚/平均:",
         garbage.getMapCleanPercent(), u"/", garbage.GetAverageCleanliness(), u" 列:",
         maps.GetMaxRegisterQueueNum(id), u" 廃:", Building::GetStockDisposalRate(), u" 客:",
         people.GetCustomerList(id, Human::STORE_TYPE::BOTH, false).size(), u" ｵ:", World().Objects().size());
    if (!player.showDebugInfo[0]) return;

    y = 75;
    const Location cell = builder_.GetCursorLocation();
    const Building* selected = selectedChip_ ? selectedChip_->GetBuilding() : nullptr;
    const AreaData& area = player.CurrentArea();
    line(u"Cursor X:", World().Cursor().X, u" Y:", World().Cursor().Y);
    line(u"Xi: ", cell.Xi, u" Yi: ", cell.Yi);
    line(onTouchChip_ ? Concat(onTouchChip_->ModelId(), u" : ", onTouchChip_->Length()) : u" ");
    line(selected ? selected->GetBuildingName() : u"null");
    line(state_.Name);
    line(u"Orient ", S::System::ScreenOrientation());
    line(u"MTT ", int{camera.MoveToTouchEnable}, u" CN ", int{camera.ClickEnable});
    line(u"Next ", garbage.nextCustomerCnt_, u", GNum ", garbage.garbageNum_);
    line(u"Clean ", garbage.cleanliness_, u" / ", garbage.maxCleanliness_);
    line(u"GT ", garbage.availableGarbageTypeNum_[0], u" , ", garbage.availableGarbageTypeNum_[1], u" , ",
         garbage.availableGarbageTypeNum_[2]);
    line(u"IG ", player.GetIdeaGet(month, id), u", KG ", player.GetKPointGet(month, id));
    line(u"MSN ", player.GetSellProductNum(month, id), u", MS ", player.GetProductSales(month, id));
    line(u"tmpPos ", tmp_targetPos.size());
    line(u"ClerkNum ", people.GetClerkList(id, true, true).size(), u" / ", people.GetClerkList(id).size());
    line(u"Building ", map.AllBuildings().size());
    line(u"Map ", World().GetObjects<GameMap>().size());
    line(u"OSC ", Data::productData[0].overall_sell_count_, u" : ", Data::productData[1].overall_sell_count_);
    line(u"Human ", World().GetObjects<Human>().size());
    line(u"AreaEff ", area.script_effect_type_, u" : ", area.script_effect_duraion_);
    line(u"SellProd ", player.sellProduct_[id].size());
    line(u"SellProdMaxQual ", player.GetMaxSellingProductQuality(id), u"/",
         player.GetMaxSellingProductQuality(-1));
}

}  // namespace game
