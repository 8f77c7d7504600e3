/*
 * Runs the player's countdowns at each step and tells whether the calendar has come to a report, a
 * ranking, a shift, a salary or a share. The checks change nothing: they take the place within a
 * month, week or hour as a remainder of S::ElapsedTime. The ranking holds on a single frame, the
 * others over a stretch of them.
 */
#include "game/turn/PlayerTime.h"

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/Shorthand.h"
#include "game/store/StoreRank.h"
#include "game/store/goals/RegularRewardManager.h"
#include "game/turn/TutorialManager.h"

namespace game {
namespace {

/// True on the step on which it reaches 0.
bool RunsOut(int& frames) {
    // A counter at 0 or below is left alone, so 1 gives true once and later steps give false.
    return frames > 0 && --frames == 0;
}

int FrameWithin(int span) {
    return static_cast<int>(S::ElapsedTime() % span);
}

int PercentWithin(int span) {
    return 100 * FrameWithin(span) / span;
}

/// From week * 100 + percent of the year's last month on.
bool IsYearEndDue(int point) {
    // A point of 250 would hold in week 2, counted from 0, from its half to its end.
    return CElapsedTime::GetMonth() == kMonths - 1 && CElapsedTime::GetWeek() == point / 100 &&
           PercentWithin(CElapsedTime::WEEK_FRAME) >= point % 100;
}

/// Once the store of a second game has been set up: until then the tutorial has the word.
void RewardCarriedOverRegulars() {
    PlayerData& player = Player();
    if (player.carryOverRegularCustomer_l.empty() || ScriptEvent::IsNextDue() ||
        Data::tutorialData[TutorialData::TUTORIAL_REGI].tutorialState_ != TutorialData::COMPLETE ||
        TutorialManager::IsRunning())
        return;
    RegularRewardManager& rewards = RegularRewardManager::GetInstance();
    // The list is emptied before the scripts run, so whatever they may add to it waits for a later
    // step.
    for (CustomerData* customer : std::exchange(player.carryOverRegularCustomer_l, {})) {
        if (customer->regular_info_ == CustomerData::CUSTOMER_ID_REGULAR)
            ScriptEvent::ExecuteScript(customer->rewardExecScript_);
        // Loading puts regulars without this flag back among the waiting, so without it they would
        // be rewarded again.
        customer->SetFlag2(CustomerData::FLAG2_ALREADY_REGULAR_BONUS_QUEUE);
        rewards.RegistRegularBonusQueue(customer->id_);
    }
    rewards.Ch_RegularBonus();
}

}  // namespace

// --- Each step ---------------------------------------------------------------------------------------------

void PlayerTime::Update(int /*add*/) {
    PlayerData& player = Player();
    if (player.tBonus_jump.Update()) player.tBonus_jumpCnt = (player.tBonus_jumpCnt + 1) % 5;
    if (RunsOut(player.tmp_count_)) player.flg_game.Clear(PlayerData::GAME_SHOW_AVAILABLE_REGI_EQUIP);
    RunsOut(player.purchaseAnim_frame_);
    if (player.alt_layout_ != -1 && RunsOut(player.alt_layout_cnt_)) player.ResetMapAltLayOut();
    RewardCarriedOverRegulars();
    player.UpdateFever();
    player.UpdateBottomBarCustomerLog();
    StoreRank::UpdateRankUp();
}

// --- What is due -------------------------------------------------------------------------------------------

bool PlayerTime::ChAnnualReport() {
    return IsYearEndDue(PlayerData::ANNUALREPORT);
}

bool PlayerTime::Ch_AnnualSales() {
    return IsYearEndDue(PlayerData::ANNUALSALES);
}

bool PlayerTime::Ch_seasonRanking() {
    // Frames count from 0, hence the 1: a point of 300 would hold on the last frame of the third
    // week.
    return FrameWithin(CElapsedTime::MONTH_FRAME) + 1 ==
           PlayerData::SEASONRANKING / 100 * CElapsedTime::WEEK_FRAME;
}

bool PlayerTime::Ch_ClerkShiftStart() {
    // In hours 5, 11, 17 and 23, from 80 percent on.
    return (CElapsedTime::GetHour() + 1) % 6 == 0 && PercentWithin(CElapsedTime::HOUR_FRAME) > 79;
}

bool PlayerTime::Ch_ClerkSalary() {
    return CElapsedTime::GetHour() == 23 && PercentWithin(CElapsedTime::HOUR_FRAME) > 78;
}

bool PlayerTime::Ch_AreaShareMoney() {
    constexpr int kMonth = CElapsedTime::MONTH_FRAME;
    const int thousandths = 1000 * FrameWithin(kMonth);
    // Both ends count: a month of 5000 frames would give frames 5 to 10.
    return thousandths >= kMonth && thousandths <= 2 * kMonth;
}

}  // namespace game
