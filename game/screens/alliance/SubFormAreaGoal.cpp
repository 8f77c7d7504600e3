/*
 * Shows how far the current store's area has come towards its goal: the year's sales, the rival,
 * and the battles season by season. The constructor fixes the year and the area, and the first
 * Update fills the fields that the layout reads and then picks one of three pages. Until that
 * Update, Draw paints nothing. The best clerks are fetched in the same step and painted later
 * through a drawing hook. A showing at the year's end also moves the rival on when it closes.
 */
#include "game/screens/alliance/SubFormAreaGoal.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/report/Figures.h"
#include "game/store/business/RivalManager.h"
#include "game/store/people/BodySet.h"

#include <numbers>

namespace game::layout::area_goal {

using S = SubFormAreaGoal;
using R = S::Season;
constexpr Pen kGoal{10, kBlack, LM}, kBand{10, kWhite};
constexpr ListStyle kSeasons{
    .columns = 4, .cellW = 18, .cellH = 18, .items = Rows<&S::seasons_>, .input = false, .clip = false};
constexpr EmitterStyle kPaper{.every = 3, .life = 60, .step = 2 * std::numbers::pi / 15, .swayX = 10};

// clang-format off
constexpr Element kElements[] = {
  Image(67, kScreen, Win::CURTAIN00).Early(),
  Window(3, {2, LT, 0, 0, 240, 224}, Kit::WINDOW_BASE, u"<0>の目標").Args(Var<&S::areaName_>),
    Group(33, {3, CM, 0, 0, 230, 220}),
      TextBox(25, {33, CB, 0, -181, 216, 14}, u"条件を達成しましょう"),
      Panel(5, {33, CT, 0, 59, 225, 160}, Win::NINE_SLICE_00).Clip(),
        Sprite(21, {5, LT, 14, 115, 17, 16}, IconSeb::GOAL_SMALL).Frame(Var<&S::goalSebFrame_, 0>).If(Var<&S::showCondition_, 0>),
          TextBox(19, {21, LM, 22, 0, 170, 18}, u"年間売上 <0>", kGoal).Args(Var<&S::requireSales_>),
          Sprite(22, {21, LT, 0, 21, 17, 16}, IconSeb::GOAL_SMALL).Frame(Var<&S::goalSebFrame_, 1>).If(Var<&S::showCondition_, 1>),
            TextBox(17, {22, LM, 22, 1, 110, 18}, u"ライバルを撃破する", kGoal),
        TextBox(27, {5, CT, 0, 103, 60, 12}, u"条件"),
        Image(62, {5, LT, 3, 3, 218, 96}, Ev::EV05),
          Sprite(63, {62, LT, 172, 74}, ComSeb::FIGURE_CLERK).Every(6),
            Balloon(74, {63, LT, 1, -29}, u"来年がんばろう").Hidden(),
          Sprite(65, {62, LT, 195, 74}, ComSeb::FIGURE_FOUNDER).Every(7),
          Sprite(66, {62, LT, 42, 44, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(22).Flip(),
        Group(39, {5, LT, 3, 3, 218, 96}).Clip().Hidden(),
          Sprite(41, {39, LT, 109, 48, 218, 96}, EvSeb::EV05).Every(1),
        Hook(45, {5, LT, 50, 73, 110, 2}, Call<&S::OnDrawClerk>).Hidden(),
        List(75, {5, LT, 150, 137}, kSeasons).If(Var<&S::showWinNum_>),
          Sprite(76, {75, LM, 0, 0, 18, 18}, UiSeb::ICON_SEASON).Frame(Var<&R::seasonSebFrame_>),
            Box(77, {76, LT, 0, 0, 18, 18}, {19, 19, 19}).Mode(Fade).Alpha(Var<&R::seasonAlpha_>),
          Sprite(80, {75, LT, 1, 1, 10, 10}, IconSeb::SEASON_LOST).If(Var<&R::isSeasonLose_>),
          Sprite(81, {75, LT, 0, 0, 14, 14}, IconSeb::CONDITION).If(Var<&R::isSeasonWin_>),
        TextBox(82, {5, LT, 151, 140, 72, 14}, u"また来年", {8, kWhite}).Outline(kDark).If(Var<&S::isAnnualBattleEnd_>),
      Emitter(69, {33, CT, 0, 44, 205, 107}, kPaper).Hidden(),
        Sprite(68, {69, LT, -7, 2, 8, 6}, FxSeb::PAPER_STORM).Every(5),
        Sprite(71, {69, LT, -5, -1, 8, 6}, FxSeb::PAPER_STORM).Every(6),
        Sprite(73, {69, LT, -3, 0, 8, 6}, FxSeb::PAPER_STORM).Every(8),
      Panel(30, {33, CT, 0, 40, 232, 35}, Win::NINE_SLICE_25),
        Label(29, {30, CT, 0, 10}, u"今年の売上", kBand),
        TextBox(23, {30, CT, 0, 17, 197, 14}, u"<0>", kBand).Args(Var<&S::annualSales_>),
};
// Elements marked Hidden() in the table appear only on a page where a Hold names them: 39, 45 and
// 69 on Page2, the balloon 74 on Page3. Page2 also hides picture 62, because group 39 takes the
// same place.
constexpr KeyFrame kKeys[] = {
  Hide(67, S::Page1),
  Hold(25, S::Page2).At(5, -180).Say(u"見事に達成!"), Hold(5, S::Page2).Size(226, 160), Hold(27, S::Page2).At(-1, 101), Hide(62, S::Page2), Hold(39, S::Page2), Hold(45, S::Page2), Hold(69, S::Page2),
  Hold(25, S::Page3).Say(u"今年は達成できませんでした"), Hold(74, S::Page3),
};
// clang-format on
constexpr MyFrameEvent kEvents[] = {{0, S::Page1}, {1, S::Page2}, {2, S::Page3}};
constexpr Layout kLayout = For<S>(
    {.name = u"SubFormAreaGoal", .elements = kElements, .keys = kKeys, .events = kEvents, .frames = 3});

}  // namespace game::layout::area_goal

namespace game {

SubFormAreaGoal::SubFormAreaGoal() : SubFormEx(layout::area_goal::kLayout) {}

// A showing at the year's end deals with the year just over, so it sets isLastYears_ whatever the
// second argument says. areaId_ is worked out from mapId_, which must therefore stay declared
// before it.
SubFormAreaGoalSub::SubFormAreaGoalSub(bool isYearEnd, bool isLastYears)
    : isYearEnd_(isYearEnd),
      isLastYears_(isYearEnd || isLastYears),
      mapId_(S::CurrentMapId),
      areaId_(PlayerData::GetInstance().GetAreaId(mapId_)) {}

bool SubFormAreaGoalSub::Update() {
    // exchange gives back the old value, so FirstUpdate runs once, ahead of the base Update. The
    // flag is set even if no area is found, and drawing begins then as well.
    if (!std::exchange(isFirstUpdated_, true)) FirstUpdate();
    return SubFormAreaGoal::Update();
}

void SubFormAreaGoalSub::FirstUpdate() {
    const AreaData* area = Data::areaData.Find(areaId_);
    // Without an area the fields keep their defaults and no clerks are fetched.
    if (!area) return GotoTimeLineFrame(Page1);
    clerk_l = report::BestClerks(mapId_, 5, false);
    ShowGoal(*area);
    // Needs ShowGoal to have run, since that decides showWinNum_.
    if (showWinNum_) ShowBattle();
    const bool cleared = area->isGoalCleared();
    if (isYearEnd_)
        AppData::GetInstance().PlayJingle(cleared ? SoundDefine::JingleRivalEvent : SoundDefine::EventSad);
    // A goal already reached gets its page at any time of year. One not reached counts as missed
    // only at the year's end.
    GotoTimeLineFrame(cleared ? Page2 : isYearEnd_ ? Page3 : Page1);
}

void SubFormAreaGoalSub::ShowGoal(const AreaData& area) {
    const PlayerData& player = PlayerData::GetInstance();
    areaName_ = area.name_;
    // The two figures have different keys: last year's goes by area id, the running one by map id.
    annualSales_ =
        YEN(isLastYears_ ? port::At(player.annual_sales_, area.id_) : player.GetAnnualSales(mapId_));
    requireSales_ = YEN(area.annualSales_);
    // Sales of 0 mean that none are asked for, and a rival of -1 that there is none. An area with
    // sales of 0 and rival 3 shows the second condition alone.
    showCondition_ = {area.annualSales_ > 0, area.rival_ != -1};
    // The flags serve as frame numbers, an unmet goal giving frame 0. The target has two places
    // and the copy checks no bounds, so goal_passed_ may not grow beyond two without it.
    std::ranges::copy(area.goal_passed_, goalSebFrame_.begin());
    showWinNum_ = area.rival_ != -1 && !area.isGoalCleared() && !area.goal_passed_[AreaData::RIVAL_WIN];
}

void SubFormAreaGoalSub::ShowBattle() {
    constexpr int kDimmed = 128;
    const RivalManager& rival = RivalManager::GetInstance();
    isAnnualBattleEnd_ = rival.flag_.Has(RivalManager::FLAG_ANNUAL_BATTLE_END);
    for (int season = 0; season < std::ssize(seasons_); ++season) {
        // Once the annual battle is over the stored results are passed over, and all four seasons
        // are dimmed without a mark. Otherwise a win in season 2 gives {2, 0, true, false}, and a
        // season without a result {2, 128, false, false}.
        const int result = isAnnualBattleEnd_ ? RivalManager::NONE : rival.winLose_[season];
        seasons_[season] = {season, result == RivalManager::NONE ? kDimmed : 0, result == RivalManager::WIN,
                            result == RivalManager::LOSE};
    }
}

void SubFormAreaGoalSub::Draw(Graphics& g) {
    if (isFirstUpdated_) SubFormAreaGoal::Draw(g);
}

void SubFormAreaGoalSub::OnDrawClerk(const OnDrawData& data) {
    // One body frame, taken from frame_, is passed for the whole group.
    report::DrawClerks(data.g_, clerk_l, data.x_, data.y_, 25, R::Body::HAPPY_D_U,
                       BodySet::GetFrame(R::Body::HAPPY_D_U, frame_, true));
}

void SubFormAreaGoalSub::OnFinish() {
    // Waits for the close, so that the battle shown is still that of the old year. A showing
    // during the year must leave the rival's year alone.
    if (isYearEnd_) RivalManager::GetInstance().UpdateYear();
}

}  // namespace game
