/*
 * Presents the month's profit as a blinking number and as the last of a row of bars, with what is
 * left of the area's goals below. The figures are read on the first Update and not in the
 * constructor, and ReadFigures passes the work on to ReadBars and ReadGoals. Later updates only
 * blink the number and let the last bar grow.
 */
#include "game/screens/report/SubFormInterimReport.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/store/business/RivalManager.h"

namespace game::layout::interim_report {

using S = SubFormInterimReport;
constexpr Color kRust{168, 66, 0};
constexpr Pen kGoal{10, kWhite, LT}, kLeftOver{10, kWhite, RM};

// clang-format off
constexpr Element kElements[] = {
  Group(5, kScreen).Early(),
    Image(6, {5, CM, 0, 0, 190, 190}, Win::WINDOW_MONTHLY_REPORT).OwnSize(),
      Panel(35, {6, LT, 11, 137, 168, 32}, Win::NINE_SLICE_25),
      TextBox(7, {6, CT, 0, 6, 100, 12}, u"利益", {12, kWhite}).Outline(kDark),
      Box(8, {6, CM, -1, -13, 150, 110}, kWhite),
        Image(9, {8, CM, 0, 1, 140, 100}, Com::MONTHLY_GRAPH).Draw(Call<&S::OnDrawGraph>),
      TextBox(11, {6, LT, 19, 142, 58, 12}, u"年間目標", kGoal),
      Group(16, {6, LT, 74, 19, 42, 26}).If(Var<&S::showNewRecord_>),
        Sprite(17, {16, LT, -20, -11, 80, 48}, ComSeb::MONTHLY_GRAPH3).Every(2),
        Label(18, {16, CM, 1, -1}, u"新記録!", {10, kWhite}).Outline(kRust),
      Sprite(12, {6, LT, 21, 38, 146, 14}, ComSeb::MONTHLY_GRAPH2),
        Label(13, {12, LT, 9, 7}, u"本日", {10, kWhite, LM}).Outline(kRust),
        Label(14, {12, RT, -13, 7}, u"<0>", {10, kWhite, RM}).Args(Var<&S::currency_>).Outline(kRust),
        Number(15, {12, CM}, NumSeb::NUM_8X10, CM, Var<&S::GetProfitText>).Pic(Var<&S::GetNumImgId>).If(Var<&S::showProfit_>),
      Group(26, {6, LT, 16, 1, 30, 22}).Clip(),
        Sprite(27, {26, LB, 0, 10, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(18).Flip().OriginLeft(),
      TextBox(32, {6, LT, 19, 154, 59, 12}, u"ライバル", kGoal).If(Var<&S::showRivalWinGoal_>),
      TextBox(33, {6, RT, -16, 141, 94, 12}, u"<0>", kLeftOver).Args(Var<&S::goalSalesLeftText_>),
      TextBox(34, {6, RT, -16, 154, 94, 12}, u"<0>", kLeftOver).Args(Var<&S::goalRivalWinLeftText_>).If(Var<&S::showRivalWinGoal_>),
};
// clang-format on
constexpr Layout kLayout =
    For<S>({.name = u"SubFormInterimReport", .elements = kElements, .blur = false, .subForm = false});

}  // namespace game::layout::interim_report

namespace game {

SubFormInterimReport::SubFormInterimReport() : SubFormEx(layout::interim_report::kLayout) {}

// Zero counts as a profit here; just a loss takes the other digits.
int SubFormInterimReport::GetNumImgId() const {
    return profit_ < 0 ? layout::Num::NUM_8X10_R : layout::Num::NUM_8X10_Y;
}

bool SubFormInterimReportSub::Update() {
    SubFormInterimReport::Update();
    // Has to run a single time, as ReadBars appends to bars_ without clearing it. It must also
    // come before the use of bars_.back() below.
    if (!std::exchange(isInit, true)) ReadFigures();
    // On for 20 frames, off for 10.
    showProfit_ = frame_ % 30 < 20;
    bars_.back().height = Util::RateConvert(frame_, 0, 15, 0, fullHeight_, true);
    return true;
}

void SubFormInterimReportSub::ReadFigures() {
    PlayerData& player = PlayerData::GetInstance();
    profit_ = MiddleWindowManager::GetInstance().GetFigures().Profit();
    Trace(profit_, u" : ", player.player_best_profit);
    // Compared before CalculateMonthlyProfit, which brings the best profit up to date. After that
    // call this month could no longer exceed it.
    showNewRecord_ = profit_ > player.player_best_profit;
    player.CalculateMonthlyProfit();
    ReadBars();
    currency_ = Jp() ? Text(u"円") : Text(u"G");
    if (const AreaData* area = Data::areaData.Find(player.GetAreaId(S::CurrentMapId))) ReadGoals(*area);
}

void SubFormInterimReportSub::ReadGoals(const AreaData& area) {
    const std::int64_t sales = area.annualSales_ - PlayerData::GetInstance().GetAnnualSales(S::CurrentMapId);
    // A goal once passed stays reached, whatever is left by the figures. Otherwise the rest
    // decides: a goal of 1,000,000 with 999,999 sold leaves 1 and is still open, while an exact
    // hit leaves 0 and is reached.
    const bool isReached = area.goal_passed_[AreaData::SALES] || sales < 1;
    goalSalesLeftText_ = isReached ? LT(u"達成") : LT(u"あと <0>", YEN(sales));

    // Without a rival both of its rows are hidden, so the text may stay unset.
    showRivalWinGoal_ = area.rival_ != -1;
    if (!showRivalWinGoal_) return;
    const int wins = RivalManager::REQUIRE_WIN - RivalManager::GetInstance().GetAnnualWinCount();
    const bool isBeaten = area.goal_passed_[AreaData::RIVAL_WIN] || wins < 1;
    goalRivalWinLeftText_ = isBeaten ? LT(u"撃破") : LT(u"あと <0>本先取", wins);
}

/// Losses rise too, in red.
void SubFormInterimReportSub::ReadBars() {
    const std::vector<MonthFigures> months = ThreeYearFigures();
    // The bars share one scale, the largest amount without its sign. With profits of 200 and -400
    // it is 400, so the loss gets the taller bar. There has to be at least one month, because the
    // last bar is read below.
    std::int64_t scale = 0;
    for (const MonthFigures& month : months)
        scale = std::max(scale, std::abs(month.Profit()));
    for (const MonthFigures& month : months) {
        const bool isLoss = month.Profit() < 0;
        bars_.push_back({report::BarHeight(std::abs(month.Profit()), scale), isLoss, isLoss});
    }
    // Kept apart, since Update overwrites the height of the bar while it grows.
    fullHeight_ = bars_.back().height;
}

void SubFormInterimReportSub::OnDrawGraph(const OnDrawData& data) {
    report::DrawGraph(data, bars_);
}

}  // namespace game
