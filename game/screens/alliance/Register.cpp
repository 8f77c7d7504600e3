/*
 * Makes the alliance screens known to the registry, by name for all four and by request for the
 * two that can be opened from elsewhere with arguments.
 */
#include "game/screens/alliance/SubFormAlliance.h"
#include "game/screens/alliance/SubFormAllianceChallenge.h"
#include "game/screens/alliance/SubFormAllianceNegotiationList.h"
#include "game/screens/alliance/SubFormAreaGoal.h"
#include "game/screens/base/ScreenRegistry.h"

namespace game {

void RegisterAllianceScreens(ScreenRegistry& registry) {
    registry.Add<SubFormAllianceNegotiationList, SubFormAllianceNegotiationListSub>(
        u"AllianceNegotiationList");
    registry.Add<SubFormAllianceChallenge, SubFormAllianceChallengeSub>(u"AllianceChallenge");
    registry.Add<SubFormAlliance, SubFormAllianceSub>(u"Alliance");
    registry.Add<SubFormAreaGoal, SubFormAreaGoalSub>(u"AreaGoal");

    // The negotiation and its list of methods get no such entry, because their parent screens
    // build and push them directly.
    registry.Opens<screens::Alliance>(
        [](auto& a) { return Make<SubFormAllianceSub>(a.allianceId, a.tutorialId); });
    registry.Opens<screens::AreaGoal>(
        [](auto& a) { return Make<SubFormAreaGoalSub>(a.isYearEnd, a.isLastYears); });
}

}  // namespace game
