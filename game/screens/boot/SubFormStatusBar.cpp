/*
 * Shows the clock, weather, customers, rank gauge, money and points along the top of the screen,
 * along with two kinds of popup. UpdateInfo copies the game's state into plain fields, and the
 * layout reads those through Var, while the gauge and the popup's customer are painted by hooks.
 * Amounts come from Gains, which supplies both the total to show and what is still flowing in. The
 * popup queues and their frame counters belong to PlayerData, so a popup's progress is not tied to
 * one bar. The form serves as a module of other screens or over the store, and isModule_ tells
 * which.
 */
#include "game/screens/boot/SubFormStatusBar.h"

#include "base/bridge/TarvexPlugin.h"
#include "base/types/Graph.h"
#include "game/data/Data.h"
#include "game/player/Gains.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/shell/Easing.h"
#include "game/shell/GameView.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/store/AppDraw.h"
#include "game/store/StoreRank.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/BodySet.h"

#include <cmath>

namespace game::layout::status_bar {

using S = SubFormStatusBar;
// Binds a text to one field of one Counter member, so that money, ideas and points can share the
// same description.
template <S::Counter S::*C>
constexpr auto kAmount = Var<&S::Of<C, &S::Counter::text>>;
// The small "+" amount beside a total. It is there only while the counter's showOffset is set.
template <S::Counter S::*C>
constexpr Element Gain(short uid, Place p) {
    return Label(uid, p, u"+<0>", {10, kWhite, RM})
        .Outline(kDark)
        .Args(Var<&S::Of<C, &S::Counter::offsetText>>)
        .If(Var<&S::Of<C, &S::Counter::showOffset>>);
}
constexpr Pen kPoints{12, kDark, RM};

// The main screen's bar is never updated as a screen, so nothing may wait for that.
// clang-format off
constexpr Element kElements[] = {
  Image(212, kScreen, Fx::SCREEN_EFF_01).Early(),
  Image(209, {2, LT, 0, 0, kFull, 120}, Ui::MIDNIGHT_EFFECT_00).Early().Lying(0, -18).If(Var<&S::showNightEffect_>),
  Image(189, kScreen, Fx::SCREEN_EFF_00).Early().Lying(0, -13).Mode(Light).If(Var<&S::IsDayEffectShown>),
  Image(80, {2, LT, 0, 0, 111, S::CLOCK_HEIGHT}, Ui::STATUS_BAR_04).Early().X(Var<&S::leftBarPosX_>),
    TextBox(9, {80, CT, 12, 1, 80, 12}, u"<0>年 <1> <2>:00", {10, kWhite, RM}).Args(Var<&S::year_>, Var<&S::season_>, Var<&S::hour_>),
    Hook(59, {80, LT, 41, 29}, Call<&S::OnDrawRankGauge>),
    Sprite(187, {80, LT, 0, -1}, IconSeb::WEATHER_MINI).Frame(Var<&S::weatherSebFrame_>),
    TextBox(188, {80, RT, -3, 14, 70, 12}, u"<0>/<1>", {10, {180, 180, 180}, RM}).Args(Var<&S::timeZoneText_>, Var<&S::customerNum_>),
    Sprite(199, {80, LT, 12, 18}, IconSeb::ICON_TIME_LARGE).Frame(Var<&S::timeZoneFrame_>),
  Group(82, {2, RT, 0, 0, 212, 79}).Early().X(Var<&S::rightBarPosX_>).Clip(),
    Image(64, {82, RT, 0, 0, 40, 16}, Ui::POINT_UI).X(Var<&S::GetPointX>).Y(Var<&S::GetCountersY>),
      TextBox(17, {64, CM, 6, 0, 20, 11}, u"<0>", kPoints).Args(kAmount<&S::kagoPoint_>),
      Gain<&S::kagoPoint_>(196, {64, LT, 38, 17}),
    Image(63, {82, RT, 0, 0, 40, 16}, Ui::HEART_UI).X(Var<&S::GetIdeaX>).Y(Var<&S::GetCountersY>),
      TextBox(29, {63, CM, 5, 0, 20, 11}, u"<0>", kPoints).Args(kAmount<&S::ideaPoint_>),
      Gain<&S::ideaPoint_>(198, {63, LT, 40, 17}),
    Image(78, {82, RT, 2, 0, 128, 18}, Ui::STATUS_BAR_03),
      TextBox(8, {78, RM, -4, -1, 105, 12}, u"<0>円", kPoints).Args(kAmount<&S::money_>).Tint(Var<&S::GetMoneyColor>),
      Sprite(184, {78, LT, 4, 1}, IconSeb::REGI_ICON).Frame(17),
    Box(214, {82, RT, 0, 13, 77, 8}, {18, 52, 72}).If(Var<&S::Of<&S::money_, &S::Counter::showOffset>>),
    Gain<&S::money_>(194, {82, RT, -3, 17}),
    Image(210, {82, RT, 0, 40, 50, 32}, Ui::REFILL_BUTTON_00).If(Var<&S::showRestockButton_>).Button(Key::USER3),
      TextBox(211, {210, RM, -1, -1, 26, 16}, u"補充", {9, kBlack, RM}).Outline(kWhite),
      TextBox(213, {210, RB, -2, -2, 26, 8}, u"Tab", {7, kDark, RM}).If(Var<&S::HasRestockKey>),
  Panel(200, {2, CT, 0, 0, 163, 29}, Win::NINE_SLICE_00).Early().If(Var<&S::showDreamPopup_>).Y(Var<&S::dreamOffsetY_>),
    Hook(201, {200, LT, 5, 11, 14, 16}, Call<&S::OnDrawCustomer>).Clip(),
    TextBox(202, {200, RM, -5, 0, 126, 23}, u"<0>", {10}).Args(Var<&S::dreamText_>).Space(2),
    Sprite(204, {200, LT, 15, 1}, ProductSeb::SMALL).Frame(Var<&S::dreamProductImg_>),
    TextBox(203, {200, CT, 0, -13, 52, 14}, u"達成", {10, {255, 244, 34}}).Outline(kDark).Fill(kTeal),
  Image(205, {2, CT, 0, 0, 150, 30}, Win::STORE_TAP_FRAME00).Early().If(Var<&S::showGarbagePopup_>).Y(Var<&S::garbageOffsetY_>),
    TextBox(206, {205, CM, 10, 0, 110, 12}, u"<0>").Args(Var<&S::garbageText_>),
    Sprite(207, {205, LT, 11, 8}, IconSeb::ITEM_ICON).Frame(Var<&S::garbageItemSebFrame_>).If(Var<&S::showGarbageItem_>),
    Sprite(208, {205, LT, 10, 8}, IconSeb::ICON_PITOGRAPH).Frame(Var<&S::pictoSebFrame_>).If(!Var<&S::showGarbageItem_>),
};
constexpr Layout kLayout = For<S>({.name = u"SubFormStatusBar", .elements = kElements, .right = SoftLabel::NONE, .blur = false, .subForm = false});
// clang-format on

}  // namespace game::layout::status_bar

namespace game {
namespace {

// Texts are formatted again only when their number has changed, since this runs on every refresh.
// When the flow ends, the old gain text stays in place and showOffset alone hides it. With drawing
// priority off the gain is never shown, but the total still follows.
void Show(SubFormStatusBar::Counter& counter, const Gains::Counter& now, Text (*formatGain)(std::int64_t)) {
    counter.showOffset = AppData::IsPriorityDrawing() && now.isFlowing;
    if (now.isFlowing && std::exchange(counter.offset, now.left) != now.left)
        counter.offsetText = formatGain(now.left);
    if (std::exchange(counter.shown, now.shown) != now.shown) counter.text = MyFormBase::Comma(now.shown);
}

/// One step of the first popup of a queue, which bounces up to `restY` in its first half. Returns its y.
template <class Popup>
int StepPopup(std::vector<Popup>& queue, int& frame, int frames, int restY) {
    // At 0 the counter is only loaded and nothing moves yet, so a popup starts on the following
    // call.
    if (frame < 1) return frame = frames, restY;
    const int age = frames - frame, bounce = frames / 2;
    // The entry leaves the queue as the counter reaches 0. The next call finds 0 and reloads it
    // for the next entry, which puts one hidden step between two popups. The callers rely on that
    // gap to notice that a new one has begun.
    if (--frame == 0) queue.erase(queue.begin());
    // With 115 frames the bounce takes 115 / 2 = 57: ages 0 to 57 are eased, and from 58 to 114
    // the popup rests.
    return age > bounce ? restY : Easing::OutBounce(age, bounce, restY, restY + 10);
}

/// It flashes, and a pale copy of it swells.
void DrawRankUp(Graphics& g, const Ref<Image>& gauge, float x, float y, int time) {
    // The sine is moved from -1..1 to 0..255. At 18 degrees a frame one flash takes 20 frames:
    // brightest at time 5, where the sine is 1 and the light 255, and dark at time 15. The
    // swelling below also repeats every 20 frames, so the two stay in step.
    const int light = ToInt((std::sin(AppData::ConvertToRadians(18 * time)) + 1) * 0.5 * 255);
    g.PushRenderMode(Graphics::OP_ADD, light, 255);
    g.FillRect(x, y, 62, 5, Color(255, 255, 255));
    const float scale = Graph::Easing(1.0f, 1.2f, 20, time % 20, 80);
    const int half = gauge->GetHeight() / 2;
    // This replaces the mode pushed above and does not push another, so the single pop at the end
    // restores the caller's mode.
    g.SetRenderMode(Graphics::OP_ADD, Graph::Easing(128, 0, 20, time % 20, 80));
    g.PushMatrix(Matrix::Scale(scale, 2 * scale, 31, 2));
    g.DrawImage(gauge, x, y, 0, half, gauge->GetWidth(), half);
    g.PopMatrix();
    g.PopRenderMode();
}

}  // namespace

SubFormStatusBar::SubFormStatusBar() : SubFormEx(layout::status_bar::kLayout) {}

/// While something is being built, the key belongs to that.
bool SubFormStatusBar::HasRestockKey() const {
    return canvas_().IsPlayedByKeys() && MainScreen::IsIn(MainScreen::STATE_MAIN);
}

// The threshold is 240 + 2 * 77 = 394, a window with the counters' width on either side of it. A
// landscape view of 380 by 270 is in one row. At a width of 394, or at a height under 262, it is
// not.
bool SubFormStatusBar::IsInOneRow() {
    constexpr int kWindow = 240, kCounters = 77, kAboveWindows = 262;
    return IsLandscape_() && GetGameWidth() < kWindow + 2 * kCounters && GetGameHeight() >= kAboveWindows;
}

bool SubFormStatusBarSub::Update() {
    if (isModule_) {
        Gains::Step();  // twice as fast as under other screens
        UpdateInfo();
    }
    return SubFormStatusBar::Update();
}

void SubFormStatusBarSub::Draw(Graphics& g) {
    if (isModule_ && std::exchange(updateRequest_, false)) UpdateInfo();
    if (!isModule_) {  // over the store
        GameView::Cover(g, {0, 0, 111, 40});
        const int width = IsInOneRow() ? 212 : 130, height = IsInOneRow() ? 18 : 36;
        // Measured from the right edge. One row is wider and lower, two rows are narrower and
        // higher, so these sizes have to be kept in line with where the layout puts the counters.
        GameView::Cover(g, {GameView::GetGameWidth() - width, 0, width, height});
    }
    SubFormStatusBar::Draw(g);
}

void SubFormStatusBarSub::UpdateInfo() {
    UpdateClock();
    const PlayerData& player = PlayerData::GetInstance();
    weatherSebFrame_ = player.nowWeather_;
    // The count is that of the current map. The last one is remembered, so the text is rebuilt
    // only when it differs.
    if (const int now = port::At(player.customerInStore_, S::CurrentMapId());
        std::exchange(customers_, now) != now)
        customerNum_ = LT(u"<0>人", Comma(now));
    UpdatePanelShifts();
    Show(money_, Gains::Money(), &YEN);
    Show(ideaPoint_, Gains::Idea(), &Comma);
    Show(kagoPoint_, Gains::KPoint(), &Comma);
    // The popups move on only while the main screen's form is active. Otherwise their counters
    // stand still and they resume where they were.
    if (MainScreen* main = MainScreen::Current(); main && main->Form().IsActive()) {
        StepDreamPopup();
        StepGarbagePopup();
    }
    // Restocking is offered only over the store, and only if some shelf on the current map can
    // take goods.
    showRestockButton_ = !isModule_ && MapManager::GetInstance().currentMap_().hasRestockableShelf();
}

void SubFormStatusBarSub::UpdateClock() {
    year_ = CElapsedTime::GetYear();
    hour_ = S::Hour;
    season_ = CElapsedTime::GetSeasonText();
    timeZoneText_ = CElapsedTime::GetTimeZoneText();
    timeZoneFrame_ = CElapsedTime::GetTimeZone();
    // Hours 0 to 5 are night and 6 to 18 are day. From 19 on neither effect is drawn.
    showNightEffect_ = hour_ >= 0 && hour_ < 6;
    ShowDayEffect_ = hour_ >= 6 && hour_ <= 18;
}

/// Out from under a phone's notch.
void SubFormStatusBarSub::UpdatePanelShifts() {
    if (!IsLandscape_()) {
        leftBarPosX_ = rightBarPosX_ = 0;
    } else if (const auto insets = TarvexPlugin::GetSafeArea(true)) {
        // Insets are scaled by two thirds, multiplying first so that whole numbers lose little: 90
        // becomes 60. The right one is negative, since that side has to move left. If no insets
        // are given in landscape, the former shifts remain.
        leftBarPosX_ = insets->Left * 100 / 150;
        rightBarPosX_ = insets->Right * -100 / 150;
    }
}

void SubFormStatusBarSub::StepDreamPopup() {
    PlayerData& player = PlayerData::GetInstance();
    int& frame = player.dream_popup_anim_frame_;
    // The exchange yields whether the popup was visible on the previous step. The change from
    // hidden to visible is the moment to load its contents, which also works for a bar that first
    // appears in the middle of a popup.
    const bool wasShown = std::exchange(showDreamPopup_, frame > 0 && !player.dream_popup_l_.empty());
    if (player.dream_popup_l_.empty()) return;
    // The counter is below 1 for just one step before each popup, so the sound is played once for
    // each, one step before it shows.
    if (frame < 1) AppData::PlaySe(SoundDefine::CompeToWin);
    if (showDreamPopup_ && !wasShown) {
        const PlayerData::DreamPopup& popup = player.dream_popup_l_.front();
        dreamCustomerId_ = popup.customerId;
        dreamProductImg_ = Data::productData[popup.productId].img_;
        dreamText_ =
            LT(Data::dreamData[popup.dreamIndex].popup_, Data::customerData[popup.customerId].nickName_);
    }
    // This has to come after the contents are loaded, because the last step erases the entry they
    // are read from.
    dreamOffsetY_ = StepPopup(player.dream_popup_l_, frame, 115, 65);
}

// Works like the dream popup with its own queue and counter, but is shorter at 50 frames and has
// no sound here.
void SubFormStatusBarSub::StepGarbagePopup() {
    PlayerData& player = PlayerData::GetInstance();
    int& frame = player.garbage_popup_anim_frame_;
    const bool wasShown = std::exchange(showGarbagePopup_, frame > 0 && !player.garbage_popup_l_.empty());
    if (player.garbage_popup_l_.empty()) return;
    if (showGarbagePopup_ && !wasShown) {
        const PlayerData::GarbagePopup& popup = player.garbage_popup_l_.front();
        // An item id of -1 marks a reward in points, which shows an amount and a pictograph in
        // place of an item's name and icon.
        showGarbageItem_ = popup.itemId != -1;
        if (showGarbageItem_) {
            garbageText_ = LT(u"<0>をゲット！", Data::itemData[popup.itemId].name_);
            garbageItemSebFrame_ = Data::itemData[popup.itemId].iconFrame_;
        } else {
            garbageText_ = LT(u"<0>ポイントをゲット！", Comma(popup.rewardValue));
            // Reward types 1 to 3 map to frames 0 to 2. Any other type leaves the frame as it is.
            if (popup.rewardType >= 1 && popup.rewardType <= 3) pictoSebFrame_ = popup.rewardType - 1;
        }
    }
    garbageOffsetY_ = StepPopup(player.garbage_popup_l_, frame, 50, 100);
}

void SubFormStatusBarSub::OnDrawRankGauge(const OnDrawData& d) {
    Graphics& g = d.g_;
    // The image holds two gauges of equal height, one above the other: the upper half is the
    // background, the lower half the filled bar.
    const Ref<Image>& gauge = Res::GetImage(Res::RESGAUGE_IMG::GAUGE_FEVER_DURATION);
    const int width = gauge->GetWidth(), half = gauge->GetHeight() / 2, rank = S::Rank;
    // The last rank has no further goal, so its gauge is full and the sales are not converted at
    // all.
    const bool isLast = rank >= Data::rankingData.Size() - 1;
    const int sales = StoreRank::GetCurrentRankUpSales(-1);
    const int goal = isLast ? 0 : Data::rankingData[rank].requireSales_;
    const int filled = isLast ? width : Util::RateConvert(sales, 0, goal, 0, width, true);

    g.DrawImage(gauge, d.x_, d.y_, 0, 0, width, half);
    // The filled part grows from the right edge. With a width of 62 and 31 filled, it starts 31
    // in, and the source is cut at the same offset so that the picture lines up with the
    // background.
    if (filled > 0) g.DrawImage(gauge, d.x_ + width - filled, d.y_, width - filled, half, filled, half);
    // A negative frame count means that no rank-up is being celebrated.
    if (S::FrameToRankUp >= 0) DrawRankUp(g, gauge, d.x_, d.y_, S::FrameToRankUp);
    if (MainScreen::IsDrawDebug() && !isLast) {
        g.PushFont(7);
        g.DrawString(Concat(sales, u"/", goal), d.x_, d.y_);
        g.PopFont();
    }
    // The first rank is 0 and gets neither star nor number.
    if (rank < 1) return;
    const Ref<Image>& star = Res::GetImage(Res::RESICON_IMG::ICON_STAR2);
    // The star is centred on the gauge. The number is placed from the star's left edge, so the
    // pair moves together.
    const int x = d.x_ + width / 2 - star->GetWidth() / 2;
    g.DrawImage(star, x, d.y_ - 3);
    AppData::DrawNumImage(g, Res::RESNUM_SEB::NUM_8X10, Res::RESNUM_IMG::NUM_8X10_Y, Comma(rank), x + 12,
                          d.y_ - 3);
}

void SubFormStatusBarSub::OnDrawCustomer(const OnDrawData& d) {
    constexpr int kStanding = Res::RESBODY_SEB::STAND_D_U;
    // The hook is 14 wide and 16 high, so 7 is its middle, while 25 lies below its lower edge. The
    // hook's Clip cuts off what falls outside.
    AppDraw::DrawCharacter(d.g_, AppDraw::CUSTOMER, d.x_ + 7, d.y_ + 25, dreamCustomerId_, kStanding,
                           BodySet::GetFrame(kStanding, frame_, true));
}

}  // namespace game
