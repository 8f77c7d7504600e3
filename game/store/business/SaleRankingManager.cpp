/*
 * Judges the yearly prizes and the special awards and hands them out. The progress is kept in
 * Data::specialRewardData and PlayerData, so the manager itself has no fields. The monthly check
 * marks special awards as completed, while the two for cleanliness are judged only when
 * GetSpecialRewardList is called. An award that is completed but not finished is earned and still
 * waits to be handed out. UpdateYear opens finished awards again, except those that can be had
 * only once.
 */
#include "game/store/business/SaleRankingManager.h"

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/PlayerData.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/goals/AchievementManager.h"
#include "game/store/map/MapManager.h"

namespace game {
namespace {

bool IsMain(const SpecialRewardData& award) {
    return award.Check(SpecialRewardData::FLG_MAIN);
}

/// Of all stores. When a year begins, the books have been turned already.
std::int64_t LastMonthsSales() {
    const PlayerData& player = PlayerData::GetInstance();
    // Months count from 0, so month 3 reads month 2 of the running year, while month 0 has no
    // earlier month there.
    if (S::Month > 0)
        return player.GetMonthlyReportInfo(PlayerData::REPORTTYPE_BENEFIT, PlayerData::REPORT_PLUS,
                                           S::Month - 1, -1);
    // The last month of the previous year is added up over the entries of player_income_.
    std::int64_t sales = 0;
    for (const auto& years : player.player_income_)
        Accumulate(sales, years[PlayerData::REPORTYEAR_PREVIOUS][PlayerData::REPORTTYPE_BENEFIT]
                              .back()[PlayerData::REPORT_PLUS]);
    return sales;
}

// A single difficulty below 100 percent is enough to fail.
bool HasAllAchievements() {
    for (int difficulty = 0; difficulty < AchievementData::DIFFICULTY_MAX; ++difficulty) {
        if (AchievementManager::GetInstance().GetCompletePercent(difficulty) < 100) return false;
    }
    return true;
}

// Awards without a case here are never completed by the monthly check; DIRTY_STORE and
// BEAUTY_STORE are judged in GetSpecialRewardList instead.
bool IsEarnedThisMonth(const SpecialRewardData& award) {
    switch (award.id_) {
        case SpecialRewardData::COMPETITION_WIN:
            return SaleRankingManager::Compare(PlayerData::GetInstance().competition_win_num_,
                                               award.condition_, award.eva_customer_);
        case SpecialRewardData::SALES_OVER:
            return SaleRankingManager::Compare(LastMonthsSales(), award.condition_, award.eva_customer_);
        case SpecialRewardData::COMPLETED_TROPHY:
            return HasAllAchievements();
        default:
            return false;
    }
}

bool Reaches(int awardId) {
    return PlayerData::GetInstance().annualHighScore_ >= Data::specialRewardData[awardId].ConditionValue();
}

}  // namespace

SaleRankingManager& SaleRankingManager::GetInstance() {
    static SaleRankingManager instance;
    return instance;
}

// Clearing flag2_ drops both the completed and the finished mark.
void SaleRankingManager::NewGame() {
    for (SpecialRewardData& award : Data::specialRewardData)
        award.achieve_cnt = award.flag2_ = 0;
}

void SaleRankingManager::InitSaleRankingOpponentId() {
    std::vector<int> ids;
    for (const OpponentData& opponent : Data::opponentData)
        ids.push_back(opponent.id_);
    // Taking the first ids after the shuffle keeps the rivals different from each other. There
    // must be at least as many opponents as places in saleRanking_opponentId_.
    MyExtensions::Shuffle(ids);
    auto& chosen = PlayerData::GetInstance().saleRanking_opponentId_;
    for (int i = 0; i < std::ssize(chosen); i++)
        chosen[i] = port::At(ids, i);
    Trace(u"SaleRanking opponent id ", chosen[0], u" , ", chosen[1], u" , ", chosen[2]);
}

void SaleRankingManager::InitSaleRankingOppnentScore() {
    auto& scores = PlayerData::GetInstance().saleRanking_oppenent_score_;
    for (int i = 0; i < std::ssize(scores); i++) {
        // Rival i is measured against prize GOOD + i, so the prizes must lie in consecutive rows.
        // With a condition of 1000, rivalMin_ 50 and rivalMax_ 80, the score is 1050 plus a random
        // part drawn from 30.
        const SpecialRewardData& prize = Data::specialRewardData[SpecialRewardData::GOOD + i];
        scores[i] =
            prize.ConditionValue() + prize.rivalMin_ + Util::Random(prize.rivalMax_ - prize.rivalMin_);
    }
    Trace(u"SaleRanking score offset ", scores[0], u" , ", scores[1], u" , ", scores[2]);
}

void SaleRankingManager::UpdateMonthSpecial() {
    Trace(u"Check special reward : month ", S::Month());
    for (SpecialRewardData& award : Data::specialRewardData) {
        // Main prizes depend on the year's score and are left out. A completed award isn't judged
        // again, so it stays earned even if a later month falls short.
        if (!IsMain(award) && !award.isCompleted() && IsEarnedThisMonth(award)) award.SetCompleted(true);
    }
}

void SaleRankingManager::UpdateYear() {
    for (SpecialRewardData& award : Data::specialRewardData) {
        // This must come before the count is reset: a repeatable award is no longer finished by
        // then, so its count starts over too. A one-time award keeps its marks and its count.
        if (award.isFinish() && !award.Check(SpecialRewardData::FLG_ONE_TIME_ONLY))
            award.SetFlag2(SpecialRewardData::FLAG2_COMPLETED | SpecialRewardData::FLAG2_FINISH, false);
        if (!IsMain(award) && !award.isFinish()) award.achieve_cnt = 0;
    }
}

bool SaleRankingManager::Ch_canAppear() const {
    return Reaches(SpecialRewardData::APPEARABLE);
}

int SaleRankingManager::GetWinnerResult2() const {
    // The best prize is tried first, because a high score also reaches the lower ones. With
    // conditions of 100, 300 and 900, a score of 500 fails the grand prix and returns
    // WINNER_EXCELLENCE.
    for (int winner = WINNER_GRANDPRIX; winner >= WINNER_GOOD; --winner) {
        const SpecialRewardData& prize = Data::specialRewardData[SpecialRewardData::GOOD + winner];
        if (prize.Check(SpecialRewardData::FLG_ENABLE) && IsMain(prize) && Reaches(prize.id_)) return winner;
    }
    return WINNER_NONE;
}

std::vector<int> SaleRankingManager::GetSpecialRewardList() {
    // Only the current map is judged.
    const int cleanliness = MapManager::GetInstance().currentMap_().garbageManager_->GetAverageCleanliness();
    for (const int id : {SpecialRewardData::DIRTY_STORE, SpecialRewardData::BEAUTY_STORE}) {
        SpecialRewardData& award = Data::specialRewardData[id];
        // A store that was never inspected is neither dirty nor clean.
        if (S::CleanlinessRecordCount > 0 && Compare(cleanliness, award.percent_, award.eva_customer_))
            award.SetCompleted(true);
    }
    std::vector<int> earned;
    for (const SpecialRewardData& award : Data::specialRewardData) {
        if (!IsMain(award) && award.isCompleted() && !award.isFinish()) earned.push_back(award.id_);
    }
    return earned;
}

// The winner must be WINNER_NONE or from WINNER_GOOD to WINNER_GRANDPRIX, since it indexes kEvents
// and the prize rows.
void SaleRankingManager::HandOver(int winner, int specialId, const Text& storeName) const {
    constexpr int kEvents[] = {EventData::ANNUAL_REWARD_1, EventData::ANNUAL_REWARD_2,
                               EventData::ANNUAL_REWARD_3};
    const auto reward = [](int id) { ScriptEvent::ExecuteScript(Data::specialRewardData[id].execScript_); };
    if (specialId != -1) reward(specialId);
    // Just one ceremony event runs. With both a prize and a special award, both reward scripts
    // run, but the event is that of the prize.
    if (winner == WINNER_NONE) {
        ScriptEvent::ExecEvent(
            specialId != -1 ? EventData::ANNUAL_REWARD_SPECIAL : EventData::ANNUAL_REWARD_NONE, storeName);
    } else {
        reward(SpecialRewardData::GOOD + winner);
        ScriptEvent::ExecEvent(kEvents[winner], storeName);
    }
    if (winner == WINNER_GRANDPRIX) S::GrandprixWinCount += 1;
}

int SaleRankingManager::GetRewardMoney(int winner) const {
    return winner >= WINNER_GOOD && winner <= WINNER_GRANDPRIX
               ? Data::specialRewardData[SpecialRewardData::GOOD + winner].reward_
               : 0;
}

// Both directions include the limit itself, so 80 against 80 holds for OVER and for UNDER. Another
// kind gives false.
bool SaleRankingManager::Compare(std::int64_t a, std::int64_t b, int kind) noexcept {
    return (kind == SpecialRewardData::OVER && a >= b) || (kind == SpecialRewardData::UNDER && a <= b);
}

}  // namespace game
