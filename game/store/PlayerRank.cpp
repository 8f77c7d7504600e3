// The store's rank and the year's score.

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/shell/Screens.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/business/CompetitionManager.h"
#include "game/store/goals/AchievementManager.h"
#include "game/store/map/MapManager.h"

#include <cmath>

namespace game {
namespace {

// S::FrameToRankUp is -1 when no rank-up is under way, counts from 0, and at 60 waits for
// ShowRankUp.
constexpr int kFramesToRankUp = 60;

bool IsTopRank() {
    return S::Rank() >= Data::rankingData.Size() - 1;
}

}  // namespace

void PlayerData::RegistRankUpSales(int mapId, int sales) {
    if (IsTopRank()) return;
    Accumulate(port::At(currentRankUpSales_, mapId), sales);
    // The -1 adds up the sales of all stores, so they earn the rank together.
    Ch_RankUp(-1, false);
}

void PlayerData::Ch_RankUp(int mapId, bool force) const {
    // A rank-up that has reached 60 is left waiting to be shown and is not started over.
    if (IsTopRank() || S::FrameToRankUp() >= kFramesToRankUp) return;
    if (force || SumOf(currentRankUpSales_, mapId) >= Data::rankingData[S::Rank].requireSales_)
        S::FrameToRankUp = 0;
}

void PlayerData::UpdateRankUp() {
    // The lower bound keeps the idle -1 from counting up by itself.
    if (S::FrameToRankUp() >= 0 && S::FrameToRankUp() < kFramesToRankUp) ++S::FrameToRankUp;
}

void PlayerData::ShowRankUp() {
    if (S::FrameToRankUp() < kFramesToRankUp) return;
    RankUp();
    // Back to idle, or the next call would raise the rank again.
    S::FrameToRankUp = -1;
}

void PlayerData::RankUp() {
    if (IsTopRank()) return;
    screens::Open(screens::RankUp{});  // which reads the old rank
    ++S::Rank;
    // Sales beyond the requirement are not carried over: with 1200 made and 1000 needed, the next
    // rank still starts from 0.
    currentRankUpSales_ = {};
    CompetitionManager::GetInstance().CheckNewCompetition();
    if (IsCleanMiniGameReleased()) ++S::CleanMiniGameRemainingNum;
}

int PlayerData::GetCurrentRankUpSales(int mapId) const {
    return SaturatedInt(SumOf(currentRankUpSales_, mapId));
}

std::array<double, PlayerData::ANNUAL_CATEGOTY::MAX> PlayerData::GetAnnualScore() const {
    // Each category is rounded by itself. In the default mode halves go to the even number, so 5
    // at a weight of 0.5 gives 2 and 7 gives 4.
    const auto points = [](std::int64_t amount, double weight) { return std::nearbyint(amount * weight); };
    return {points(GetAnnualSales(S::CurrentMapId), Define::SCORE_SALES_MULTIPLIER),
            points(MapManager::GetAnnualSharesSales(-1), Define::SCORE_SHARES_SALES_MULTIPLIER),
            points(S::Rank, Define::SCORE_RANK_MULTIPLIER),
            points(AchievementManager::GetInstance().GetTotalFinishAchievement(-1),
                   Define::SCORE_ACHIEVEMENT_MULTIPLIER),
            points(GetTotalRegularCustomer(), Define::SCORE_REGULAR_MULTIPLIER)};
}

}  // namespace game
