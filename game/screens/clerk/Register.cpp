/*
 * Adds the clerk screens to the registry by name, and for three of them also a maker that turns a
 * request from elsewhere into the form, so the caller needs no header of that form.
 */
#include "game/screens/base/ScreenRegistry.h"
#include "game/screens/clerk/SubFormAvailableClerkList.h"
#include "game/screens/clerk/SubFormClerkAllList.h"
#include "game/screens/clerk/SubFormClerkCard.h"
#include "game/screens/clerk/SubFormLevelUp.h"
#include "game/screens/clerk/SubFormNewClerk.h"
#include "game/screens/clerk/SubFormPreLvUp.h"

namespace game {

void RegisterClerkScreens(ScreenRegistry& registry) {
    registry.Add<SubFormClerkAllList, SubFormClerkAllListSub>(u"ClerkAllList");
    registry.Add<SubFormAvailableClerkList, SubFormAvailableClerkListSub>(u"AvailableClerkList");
    registry.Add<SubFormClerkCard, SubFormClerkCardSub>(u"ClerkCard");
    registry.Add<SubFormPreLvUp, SubFormPreLvUpSub>(u"PreLvUp");
    registry.Add<SubFormLevelUp, SubFormLevelUpSub>(u"LevelUp");
    registry.Add<SubFormNewClerk, SubFormNewClerkSub>(u"NewClerk");
    // A request that carries a person gets the card of that person. Without one, the card gets the
    // list of ids and the place in it to begin at.
    registry.Opens<screens::ClerkCard>([](auto& a) {
        return a.human ? Make<SubFormClerkCardSub>(a.human) : Make<SubFormClerkCardSub>(a.clerkIds, a.index);
    });
    registry.Opens<screens::LevelUp>(
        [](auto& a) { return Make<SubFormLevelUpSub>(a.isAllMap, a.fromMiniGame); });
    registry.Opens<screens::NewClerk>([](auto& a) { return Make<SubFormNewClerkSub>(a.mapId, a.clerkId); });
}

}  // namespace game
