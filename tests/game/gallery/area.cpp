/*
 * Puts the area, alliance and competition screens on show, each opened through the screen driver.
 * Some samples then let a fixed number of frames pass. The two map variants share OpenAreas, which
 * prepares the area list before it opens the screen.
 */
#include "game/data/Data.h"
#include "game/screens/area/SubFormMapSelect.h"
#include "game/screens/area/SubFormNewAlliance.h"
#include "game/screens/area/SubFormNewAreaClerk.h"
#include "game/screens/area/SubFormNewCompetition.h"
#include "game/screens/area/SubFormNewOpen.h"
#include "game/state/S.h"
#include "game/store/Finds.h"
#include "tests/game/gallery/Gallery.h"

namespace game::gallery {

// clang-format off
SAMPLE(NewAreaClerk) { screen.Open<SubFormNewAreaClerkSub>(S::CurrentMapId); }
SAMPLE(NewOpen) { screen.Open<SubFormNewOpenSub>(); game.Frames(60); }
SAMPLE(NewAlliance) { screen.Open<SubFormNewAllianceSub>(Data::allianceData[0]); game.Frames(90); }
VARIANT(NewAlliance, intro) { screen.Open<SubFormNewAllianceSub>(Data::allianceData[0])->isPlayTimeLine_ = false; }
VARIANT(NewAlliance, nobody) {
    // The row is shared table data, so the id is -1 while the screen is opened and back in place
    // before the 90 frames run.
    const int speaker = std::exchange(Data::allianceData[0].eventCustomerId_, -1);
    screen.Open<SubFormNewAllianceSub>(Data::allianceData[0]);
    Data::allianceData[0].eventCustomerId_ = speaker;
    game.Frames(90);
}
SAMPLE(NewCompetition) { screen.Open<SubFormNewCompetitionSub>(Data::compeData[0]); game.Frames(70); }
// clang-format on

namespace {

void OpenAreas(support::ScreenDriver& screen, bool canMove) {
    std::vector<AreaData*> areas;
    for (AreaData& area : Data::areaData) {
        // With canMove true, area 1 alone is discovered here, yet the list still gets each area.
        if (!canMove || area.id_ == 1) Finds::DiscoverArea(area.id_);
        areas.push_back(&area);
    }
    // Needs at least one area in the table.
    areas.front()->SetGoalCleared(true);
    screen.Open<SubFormMapSelectSub>(1, areas, canMove);
}

}  // namespace

SAMPLE(MapSelect) {
    screen.Open<SubFormMapSelectSub>();
}
VARIANT(MapSelect, goal) {
    OpenAreas(screen, true);
    screen.TapButton(Key::USER1);
}
VARIANT(MapSelect, browsing) {
    OpenAreas(screen, false);
}

}  // namespace game::gallery
