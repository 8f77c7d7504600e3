/*
 * Pairs the three clerk screens with the subclasses that do their work, and builds each form from
 * the fields of the request that opens it.
 */
#include "game/data/Data.h"
#include "game/screens/base/ScreenRegistry.h"
#include "game/screens/hire/SubFormClerkHire.h"
#include "game/screens/hire/SubFormClerkList.h"
#include "game/screens/hire/SubFormClerkMission.h"

namespace game {

void RegisterHireScreens(ScreenRegistry& registry) {
    registry.Add<SubFormClerkHire, SubFormClerkHireSub>(u"ClerkHire");
    registry.Add<SubFormClerkList, SubFormClerkListSub>(u"ClerkList");
    registry.Add<SubFormClerkMission, SubFormClerkMissionSub>(u"ClerkMission");

    // The form keeps a reference to this entry of Data::clerkData, so the entry has to outlive the
    // form.
    registry.Opens<screens::ClerkHire>(
        [](auto& a) { return Make<SubFormClerkHireSub>(Data::clerkData[a.clerkId]); });
    registry.Opens<screens::ClerkList>(
        [](auto& a) { return Make<SubFormClerkListSub>(a.shift, a.showTutorial); });
    registry.Opens<screens::ClerkMission>([](auto& a) { return Make<SubFormClerkMissionSub>(a.debug); });
}

}  // namespace game
