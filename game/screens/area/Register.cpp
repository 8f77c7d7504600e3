/*
 * Makes this folder's screens known to the registry, first by name, each as a form with its Sub
 * class. Three of them also get a function that builds the screen from the arguments of a typed
 * request.
 */
#include "game/data/Data.h"
#include "game/screens/area/SubFormMapSelect.h"
#include "game/screens/area/SubFormNewAlliance.h"
#include "game/screens/area/SubFormNewAreaClerk.h"
#include "game/screens/area/SubFormNewCompetition.h"
#include "game/screens/area/SubFormNewOpen.h"
#include "game/screens/area/SubFormNomination.h"
#include "game/screens/base/ScreenRegistry.h"

namespace game {

void RegisterAreaScreens(ScreenRegistry& registry) {
    // Must come before the erase below, which takes this name out again.
    registry.Add<SubFormMapSelect, SubFormMapSelectSub>(u"MapSelect");
    registry.Add<SubFormNewAreaClerk, SubFormNewAreaClerkSub>(u"NewAreaClerk");
    registry.Add<SubFormNewOpen, SubFormNewOpenSub>(u"NewOpen");
    registry.Add<SubFormNewAlliance, SubFormNewAllianceSub>(u"NewAlliance");
    registry.Add<SubFormNewCompetition, SubFormNewCompetitionSub>(u"NewCompetition");
    registry.Add<SubFormNomination, SubFormNominationSub>(u"Nomination");
    // Without arguments it begins a new game, which no script may do to a running one.
    screens::byName.erase(u"MapSelect");

    registry.Opens<screens::NewAreaClerk>([](auto& a) { return Make<SubFormNewAreaClerkSub>(a.mapId); });
    // The request carries an id, while the screen wants the record. The id must therefore exist in
    // the table, here and for competitions.
    registry.Opens<screens::NewAlliance>(
        [](auto& a) { return Make<SubFormNewAllianceSub>(Data::allianceData[a.allianceId]); });
    registry.Opens<screens::NewCompetition>(
        [](auto& a) { return Make<SubFormNewCompetitionSub>(Data::compeData[a.competitionId]); });
}

}  // namespace game
