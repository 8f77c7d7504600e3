#include "game/data/Data.h"
#include "game/save/S.h"
#include "game/screens/area/SubFormNewAlliance.h"
#include "game/screens/area/SubFormNewAreaClerk.h"
#include "game/screens/area/SubFormNewCompetition.h"
#include "game/screens/area/SubFormNewOpen.h"
#include "tests/game/gallery/Gallery.h"

namespace game::gallery {

// clang-format off
SAMPLE(NewAreaClerk) { screen.Open<SubFormNewAreaClerkSub>(S::CurrentMapId); }
SAMPLE(NewOpen) { screen.Open<SubFormNewOpenSub>(); game.Frames(60); }
SAMPLE(NewAlliance) { screen.Open<SubFormNewAllianceSub>(Data::allianceData[0]); game.Frames(90); }
VARIANT(NewAlliance, intro) { screen.Open<SubFormNewAllianceSub>(Data::allianceData[0])->isPlayTimeLine_ = false; }
SAMPLE(NewCompetition) { screen.Open<SubFormNewCompetitionSub>(Data::compeData[0]); game.Frames(70); }
// clang-format on

}  // namespace game::gallery
