/*
 * Shows the contests from choosing one, through entry and the show itself, to the rewards. State
 * is written to the contest tables and CompetitionManager before a screen opens. PlayShowUntil
 * starts a real contest and plays it to a given phase, and OfferEquipment prepares the reward used
 * by both equipment variants.
 */
#include "game/data/Data.h"
#include "game/screens/compe/SubFormCompeSelect.h"
#include "game/screens/compe/SubFormCompetitionGetReward.h"
#include "game/screens/compe/SubFormCompetitionList.h"
#include "game/screens/compe/SubFormCompetitionResult.h"
#include "game/screens/compe/SubFormCompetitionReward.h"
#include "game/state/S.h"
#include "game/store/business/CompetitionManager.h"
#include "tests/game/gallery/Gallery.h"

namespace game::gallery {
namespace {

void PlayShowUntil(support::Game& game, support::ScreenDriver& screen, int phase) {
    // The entry screen is opened for its lists: the first shelf and the first clerk in them enter
    // the contest, so neither list may be empty. The contest must be started before the result
    // screen opens.
    const auto entry = screen.Open<SubFormCompetitionListSub>(0);
    CompetitionManager::GetInstance().StartCompetition(*entry->shelf_l_[0], *entry->clerkList_[0]);
    const auto show = screen.Open<SubFormCompetitionResultSub>();
    // Stops at the first frame id at or past the phase, so a phase that is jumped over still ends
    // the loop.
    while (show->currentTimeLineFrameId_ < phase)
        game.Press(Canvas::KEY_SELECT);
    game.Frames(40);
}

void OfferEquipment() {
    // Row 13 gives up its chip reward, -1, for register 1. The equipment variant of
    // CompetitionGetReward passes the same 13.
    Data::compeRewardData[13].winReward_ChipId_ = -1;
    Data::compeRewardData[13].winReward_RegiId_ = 1;
    CompetitionManager::GetInstance().SetCurrentCompetition(Data::compeData[13]);
}

}  // namespace

SAMPLE(CompeSelect) {
    for (CompeData& contest : Data::compeData) {
        contest.SetFound(true);
        // Odd ids are new: 1 and 3 are, 0 and 2 are not.
        contest.SetNew(contest.id_ % 2 == 1);
    }
    Data::compeData[0].LastRank = 2;
    screen.Open<SubFormCompeSelectSub>();
}
VARIANT(CompeSelect, none) {
    S::Rank = 9;
    Data::compeData[0].SetFound(true);
    Data::compeData[0].SetFinish(true);
    screen.Open<SubFormCompeSelectSub>();
}
SAMPLE(CompetitionReward) {
    CompetitionManager::GetInstance().SetCurrentCompetition(Data::compeData[1]);
    screen.Open<SubFormCompetitionRewardSub>();
}
VARIANT(CompetitionReward, equipment) {
    OfferEquipment();
    screen.Open<SubFormCompetitionRewardSub>();
}
VARIANT(CompetitionGetReward, equipment) {
    OfferEquipment();
    screen.Open<SubFormCompetitionGetRewardSub>(true, 13, 0);
    game.Frames(90);
}
VARIANT(CompetitionList, won) {
    for (ClerkData& clerk : Data::clerkData)
        clerk.SetFlag2(ClerkData::FLAG2_WIN_COMPETITION);
    screen.Open<SubFormCompetitionListSub>(1);
}
// clang-format off
SAMPLE(CompetitionList) { screen.Open<SubFormCompetitionListSub>(0); }
SAMPLE(CompetitionResult) { PlayShowUntil(game, screen, SubFormCompetitionResult::Result); }
VARIANT(CompetitionResult, lights) { PlayShowUntil(game, screen, SubFormCompetitionResult::LightMove); }
SAMPLE(CompetitionGetReward) { screen.Open<SubFormCompetitionGetRewardSub>(true, 0, 0); game.Frames(90); }
VARIANT(CompetitionGetReward, ideas) { screen.Open<SubFormCompetitionGetRewardSub>(false, 0, 2); game.Frames(70); }
// clang-format on

}  // namespace game::gallery
