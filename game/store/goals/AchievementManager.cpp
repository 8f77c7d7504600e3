/*
 * Takes achievements from hidden to found, completed and finished, with the state kept in their
 * records. Update first reveals those whose conditions hold, then measures the open ones against
 * their targets, so one revealed in a call can be completed in the same call. Finishing is a
 * separate step: GetCompleteReward builds the reward's screen without marking anything, and
 * UpdateAfterCompleted does the marking. The two public lists are snapshots that hold pointers
 * into the data and must be made again to show later changes.
 */
#include "game/store/goals/AchievementManager.h"

#include "game/data/Data.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/Shorthand.h"
#include "game/store/business/SpRackManager.h"

namespace game {
namespace {

// All conditions must hold, and -1 switches one off. Rank, money, ideas and the number finished
// are minimums, while year, month and week must match exactly. The clock counts months and weeks
// from 0 and the data from 1, so an appear_month_ of 4 fits when GetMonth() gives 3.
bool MayAppear(const AchievementData& a) {
    const auto reaches = [](std::int64_t value, int least) { return least == -1 || value >= least; };
    const auto is = [](int value, int wanted) { return wanted == -1 || value == wanted; };
    return reaches(S::Rank, a.appear_rank_) && is(CElapsedTime::GetYear(), a.appear_year_) &&
           is(CElapsedTime::GetMonth() + 1, a.appear_month_) &&
           is(CElapsedTime::GetWeek() + 1, a.appear_week_) && reaches(S::Money, a.appear_money_) &&
           reaches(S::Idea, a.appear_idea_) &&
           reaches(Player().achievement_finish_num_, a.appear_FinishQuestNum_) &&
           (a.appear_FinishAchievement_ == -1 ||
            Data::achievementData[a.appear_FinishAchievement_].isFinish());
}

// period_ is an index: 0 for the month, 1 for the year, 2 for ever. With figures of 5, 40 and 300,
// a period_ of 1 gives 40. Any other period gives 0.
std::int64_t ByPeriod(const AchievementData& a, std::int64_t month, std::int64_t year, std::int64_t ever) {
    const std::array figures{month, year, ever};
    return Lib::CheckLength(figures, a.period_) ? figures[a.period_] : 0;
}

// Hands the figure back unchanged, so that it can be logged within a return.
std::int64_t LoggedFigure(const AchievementData& a, const Text& what, std::int64_t figure) {
    Trace(u"[QUESTID ", a.id_, u"] ", what, figure);
    return figure;
}

std::int64_t UnitsSold(const AchievementData& a) {
    const PlayerData& player = Player();
    const ProductData* product = Data::productData.Find(a.complete_productid_);
    // When no product has the id, the player's own totals are used in place of one product's
    // counters.
    if (!product)
        return ByPeriod(a, player.GetSellProductNum(S::Month, -1), player.GetSellProductNum(-1, -1),
                        player.GetOverallSellProductNum(-1));
    return LoggedFigure(
        a, Concat(product->name_, u" Total sell num "),
        ByPeriod(a, product->GetMonthlySellNum(), product->GetAnnualSellNum(), product->overall_sell_count_));
}

// The present figure for the achievement's type. Units sold, sales and parameter upgrades follow
// period_, and the other types ignore it. An unknown type measures 0, which falls short of a
// positive target unless lower is better.
std::int64_t MeasureAchievement(const AchievementData& a) {
    using A = AchievementData;
    const PlayerData& player = Player();
    const int param = a.complete_productParam_;
    switch (a.complete_type_) {
        case A::COMPLETE_PRODUCT_NUM:
            return UnitsSold(a);
        case A::COMPLETE_SALES:
            return ByPeriod(a, player.GetProductSales(S::Month, -1), player.GetProductSales(-1, -1),
                            player.GetOverallProductSales(-1));
        case A::COMPLETE_UNLOCK_SP_RACK:
            return SpRackManager::GetInstance().GetTotalUnlockSpRack();
        case A::COMPLETE_COMPETITION_WIN_NUM:
            return LoggedFigure(a, u"Total competition win num  : ", player.competition_win_num_);
        case A::COMPLETE_CLERK_NUM:
            return LoggedFigure(a, u"Total clerk num : ", People().GetClerkInContractNum());
        case A::COMPLETE_REGULAR_NUM:
            return LoggedFigure(a, u"Total regular num : ", People().GetTotalRegularCustomer());
        case A::COMPLETE_DEVELOP_PRODUCT_NUM:
            return LoggedFigure(a, u"Total product develop num : ", player.GetTotalProductDevelop());
        case A::COMPLETE_RIVAL_WIN_NUM:
            return LoggedFigure(a, u"Total rival win num : ", RivalWins());
        case A::COMPLETE_PRODUCT_PARAM_UPGRADE:
            return ByPeriod(a, player.GetProductMonthlyParamUpgrade(param),
                            player.GetProductAnnualParamUpgrade(param),
                            player.GetProductOverallParamUpgrade(param));
        case A::COMPLETE_CLERK_MAX_LEVEL:
            return People().GetClerkMaxLevel();
        case A::COMPLETE_SHELF_MAX_QUALITY:
            // Looks at the current map, so this figure and the charm below can change when the
            // player moves to another store.
            return Maps().GetShelfMaxQuality(S::CurrentMapId, true);
        case A::COMPLETE_SHELF_MAX_CHARM:
            return Maps().GetShelfMaxCharm(S::CurrentMapId, true);
        case A::COMPLETE_TOTAL_CUSTOMER_TYPE_VISITED:
            return People().GetTotalCustomerTypeVisited();
        case A::COMPLETE_TOTAL_AREA_GOAL_PASSED:
            return player.GetAreaGoalCompltedNum();
        case A::COMPLETE_SPECIAL_REWARD_NUM:
            return S::GrandprixWinCount();
        case A::COMPLETE_SEASON_RANKING:
            // A rank below 1 is no place at all. Where lower is better, a 0 would pass a target of
            // 3, so UNRANKED is measured instead.
            return S::BestSeasonRank < 1 ? AchievementData::UNRANKED : S::BestSeasonRank();
        case A::COMPLETE_ALLIANCE_NUM:
            return CountRows(Data::allianceData, &AllianceData::isCompleted);
        case A::COMPLETE_DREAM_COME_TRUE_NUM:
            return CountRows(Data::customerData, &CustomerData::isFinishDreamEvent);
        default:
            return 0;
    }
}

/// True when it has reached its amount.
bool UpdateAchievement(AchievementData& a) {
    // Stored even when the target is missed, so the record shows the progress so far.
    a.currentValue_ = MeasureAchievement(a);
    // Meeting the target exactly is enough either way. For a target of 10, 9 fails and 10 passes.
    // Where lower is better and the target is 3, 4 fails and 3 passes.
    if (a.IsLowerBetter() ? a.currentValue_ > a.complete_value_ : a.currentValue_ < a.complete_value_)
        return false;
    // Held at the target from here on: 12 against a target of 10 is kept as 10.
    a.currentValue_ = a.complete_value_;
    a.SetCompleted(true);
    return true;
}

// In the order of the data. The pointers lead into Data::achievementData, so they are good only as
// long as its records stay where they are.
template <class Test>
std::vector<AchievementData*> FoundAchievements(Test test) {
    std::vector<AchievementData*> list;
    for (AchievementData& a : Data::achievementData) {
        if (a.isFound() && test(a)) list.push_back(&a);
    }
    return list;
}

}  // namespace

AchievementManager& AchievementManager::GetInstance() {
    static AchievementManager instance;
    return instance;
}

void AchievementManager::Update(bool showInfoBar, TermsCheckMode checkMode) {
    if (!port::At(Player().menu_find, MenuData::ACHIEVEMENT)) return;
    if (checkMode != TermsCheckMode::CompleteOnly) CheckNewAchievement(showInfoBar);
    if (checkMode != TermsCheckMode::AppearOnly) CheckCompleteAchievement(showInfoBar);
}

void AchievementManager::CheckNewAchievement(bool showBar) {
    int revealed = 0;
    for (AchievementData& a : Data::achievementData) {
        if (!a.isEnable() || a.isFound() || !MayAppear(a)) continue;
        // FOUND keeps it from being revealed again by the next check. NEW stays until
        // UpdateAfterCompleted clears it.
        a.SetChecked(AchievementData::FLG_FOUND | AchievementData::FLG_NEW);
        revealed++;
    }
    // One bar for all that were revealed. They count as found even when no bar can be shown, and
    // it isn't made up for later.
    if (MainScreen* main = MainScreen::Current(); main && showBar && revealed > 0)
        main->AddInfoBar(PopupData::NEW_ACHIEVEMENT, ToText(revealed));
}

void AchievementManager::CheckCompleteAchievement(bool showBar) {
    // The list may date from before the last reveal, so it is made again before anything is
    // measured.
    CreateUnFinishAchievementList();
    if (available_archievement_l.empty()) return;
    Trace(u">>> START checking complete Achievement");
    int completed = 0;
    for (AchievementData* a : available_archievement_l) {
        // Completed ones are passed over before measuring, so their figure stays at the target and
        // they aren't announced twice.
        if (!a->isCompleted() && a->complete_type_ != AchievementData::COMPLETE_NONE && UpdateAchievement(*a))
            completed++;
    }
    Trace(u"Total new complete quest  : ", completed);
    if (completed == 0) return;
    // Brings the newly completed ones to the front of the list.
    CreateUnFinishAchievementList();
    if (MainScreen* main = MainScreen::Current(); main && showBar)
        main->AddNotice(PopupData::NOTICE_ACHIEVEMENT, -1, -1, -1, completed, u"");
}

void AchievementManager::UpdateAfterCompleted(int id) {
    AchievementData& a = Data::achievementData[id];
    a.SetFinish(true);
    a.SetNew(false);
    // -1 means it was never finished. A second call for the same id sets the flags again but
    // neither counts it twice nor moves its date.
    if (a.finishDate != -1) return;
    Player().achievement_finish_num_++;
    // Packed into one number for sorting, with the year weighing most: GetYear() 2, GetMonth() 3
    // and GetHour() 5 give 20305.
    a.finishDate = CElapsedTime::GetYear() * 10000 + CElapsedTime::GetMonth() * 100 + CElapsedTime::GetHour();
}

Ref<TfFormBase> AchievementManager::GetCompleteReward(int id) const {
    const AchievementData& a = Data::achievementData[id];
    // The three payments share a screen and differ only in their message.
    const auto payment = [&](int message) {
        return screens::Create(screens::Event{message, a.reward_value_, true});
    };
    switch (a.reward_type_) {
        case AchievementData::REWARD_TYPE_CUSTOMER:
            return screens::Create(screens::CustomerVisit{a.rewardId_});
        case AchievementData::REWARD_TYPE_MONEY:
            return payment(EventMsgData::PLUS_MONEY);
        case AchievementData::REWARD_TYPE_IDEA:
            return payment(EventMsgData::GET_IDEA);
        case AchievementData::REWARD_TYPE_POINT:
            return payment(EventMsgData::GET_POINT);
        case AchievementData::REWARD_TYPE_CHIPMODEL:
            // With the stock of this chip full there is no screen. Null can therefore also mean a
            // reward that can't be taken now.
            if (Player().IsCanAddChipMaxStock(a.reward_chipId_))
                return screens::Create(screens::NewChipModel{a.reward_chipId_, -1});
            Trace(u"ID", a.reward_chipId_, u"  can not add anymore stock");
            return nullptr;
        default:
            return nullptr;
    }
}

void AchievementManager::CreateUnFinishAchievementList() {
    available_archievement_l = FoundAchievements([](const AchievementData& a) { return !a.isFinish(); });
    // Stable, so both groups keep the data's order: of ids 1 to 4 with 3 completed, the list reads
    // 3, 1, 2, 4.
    std::stable_partition(available_archievement_l.begin(), available_archievement_l.end(),
                          std::mem_fn(&AchievementData::isCompleted));
}

void AchievementManager::CreateFinishAchievementList() {
    finish_achievement_l = FoundAchievements([](const AchievementData& a) { return a.finishDate != -1; });
    // Those with the same date stay in the order of the data.
    std::ranges::stable_sort(finish_achievement_l, std::greater(), &AchievementData::finishDate);
    Trace(u"Finish : ", finish_achievement_l.size());
}

int AchievementManager::GetTotalFinishAchievement(int difficulty) const {
    return CountRows(Data::achievementData, [&](const AchievementData& a) {
        return a.isEnable() && a.isFinish() && (difficulty == -1 || a.difficulty_ == difficulty);
    });
}

int AchievementManager::GetCompletableNum() {
    return CountRows(available_archievement_l, &AchievementData::isCompleted);
}

// Rounded down: 3 finished of 8 give 37. A difficulty without enabled rows gives 0 rather than a
// division by zero. Unlike in GetTotalFinishAchievement, -1 doesn't stand for all when the rows
// are counted.
int AchievementManager::GetCompletePercent(int difficulty) const {
    const int rows = CountRows(Data::achievementData, [&](const AchievementData& a) {
        return a.isEnable() && a.difficulty_ == difficulty;
    });
    return rows == 0 ? 0 : GetTotalFinishAchievement(difficulty) * 100 / rows;
}

}  // namespace game
