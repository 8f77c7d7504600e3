/*
 * Registers the contest screens by name, each as a pair of layout class and working class. Two of
 * them are also tied to request types, so that other code can open them by filling in a request.
 */
#include "game/screens/base/ScreenRegistry.h"
#include "game/screens/compe/SubFormCompeSelect.h"
#include "game/screens/compe/SubFormCompetitionGetReward.h"
#include "game/screens/compe/SubFormCompetitionList.h"
#include "game/screens/compe/SubFormCompetitionResult.h"
#include "game/screens/compe/SubFormCompetitionReward.h"

namespace game {

void RegisterCompeScreens(ScreenRegistry& registry) {
    registry.Add<SubFormCompeSelect, SubFormCompeSelectSub>(u"CompeSelect");
    registry.Add<SubFormCompetitionList, SubFormCompetitionListSub>(u"CompetitionList");
    registry.Add<SubFormCompetitionResult, SubFormCompetitionResultSub>(u"CompetitionResult");
    registry.Add<SubFormCompetitionReward, SubFormCompetitionRewardSub>(u"CompetitionReward");
    registry.Add<SubFormCompetitionGetReward, SubFormCompetitionGetRewardSub>(u"CompetitionGetReward");

    // Passing the id picks the constructor for a given contest; the one without arguments takes
    // the player's current contest.
    registry.Opens<screens::CompetitionList>(
        [](auto& a) { return Make<SubFormCompetitionListSub>(a.competitionId); });
    registry.Opens<screens::CompetitionGetReward>(
        [](auto& a) { return Make<SubFormCompetitionGetRewardSub>(a.isWinner, a.rewardId, a.rewardType); });
}

}  // namespace game
