/*
 * Turns sales into rank. Sales gather per store until their sum reaches what the current rank's
 * row asks. That sets S::FrameToRankUp to 0, and UpdateRankUp counts it up call by call and then
 * raises the rank. A negative counter means that no rise is due. The annual score is worked out
 * apart from this.
 */
#include "game/store/StoreRank.h"

#include "game/data/Data.h"
#include "game/shell/Screens.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/Shorthand.h"
#include "game/store/business/CompetitionManager.h"
#include "game/store/goals/AchievementManager.h"

#include <cmath>

namespace game {
namespace {

constexpr int kFramesToRankUp = 60;

bool IsTopRank() {
    // Ranks count from 0: with 5 rows, rank 4 is the top.
    return S::Rank() >= Data::rankingData.Size() - 1;
}

}  // namespace

void StoreRank::RegistRankUpSales(int mapId, int sales) {
    if (IsTopRank()) return;
    Accumulate(port::At(Player().currentRankUpSales_, mapId), sales);
    Ch_RankUp(-1, false);
}

void StoreRank::Ch_RankUp(int mapId, bool force) {
    if (IsTopRank()) return;
    if (force || SumOf(Player().currentRankUpSales_, mapId) >= Data::rankingData[S::Rank].requireSales_)
        S::FrameToRankUp = 0;
}

void StoreRank::UpdateRankUp() {
    if (S::FrameToRankUp() < 0) return;
    ++S::FrameToRankUp;
    // Counted from 0, the 60th call gets past this line.
    if (S::FrameToRankUp() < kFramesToRankUp) return;
    RankUp();
    S::FrameToRankUp = -1;
}

void StoreRank::RankUp() {
    if (IsTopRank()) return;
    screens::Open(screens::RankUp{});  // which reads the old rank
    ++S::Rank;
    Player().currentRankUpSales_ = {};
    // Needs the raised rank, since it compares the contests' required level with it.
    CompetitionManager::GetInstance().CheckNewCompetition();
    if (PlayerData::IsCleanMiniGameReleased()) ++S::CleanMiniGameRemainingNum;
}

int StoreRank::GetCurrentRankUpSales(int mapId) {
    return SaturatedInt(SumOf(Player().currentRankUpSales_, mapId));
}

std::array<double, PlayerData::ANNUAL_CATEGOTY::MAX> StoreRank::GetAnnualScore() {
    // Rounds each part by itself to a whole number, halves to the even one: 5 at a weight of 0.5
    // gives 2.
    const auto points = [](std::int64_t amount, double weight) { return std::nearbyint(amount * weight); };
    return {points(Player().GetAnnualSales(S::CurrentMapId), Define::SCORE_SALES_MULTIPLIER),
            points(MapManager::GetAnnualSharesSales(-1), Define::SCORE_SHARES_SALES_MULTIPLIER),
            points(S::Rank, Define::SCORE_RANK_MULTIPLIER),
            points(AchievementManager::GetInstance().GetTotalFinishAchievement(-1),
                   Define::SCORE_ACHIEVEMENT_MULTIPLIER),
            points(Player().GetTotalRegularCustomer(), Define::SCORE_REGULAR_MULTIPLIER)};
}

}  // namespace game
