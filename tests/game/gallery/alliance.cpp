/*
 * Stages the alliance screens and the goal of an area. The negotiation is reached by playing it: a
 * helper sets up partner 0 and opens the screen, a key starts the talks, and frames run until the
 * wanted phase. The goal screens read their state from the current area and the rival manager,
 * which a common helper resets before a variant changes what it needs.
 */
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/screens/alliance/SubFormAlliance.h"
#include "game/screens/alliance/SubFormAllianceChallenge.h"
#include "game/screens/alliance/SubFormAllianceNegotiationList.h"
#include "game/screens/alliance/SubFormAreaGoal.h"
#include "game/store/business/RivalManager.h"
#include "tests/game/gallery/Gallery.h"

namespace game::gallery {
namespace {

using NegotiationPhase = SubFormAllianceChallengeSub::Phase;

void FindPartners(bool found) {
    for (AllianceData& partner : Data::allianceData)
        partner.SetFound(found);
}

/// With the partner's favourite and one more method.
Ref<SubFormAllianceChallengeSub> OpenNegotiation(support::Game& game, support::ScreenDriver& screen,
                                                 int gauge) {
    // Money, methods and gauge are set before the screen opens, so that it starts out with them.
    AppData::AddMoney(1'000'000);
    PlayerData::GetInstance().negotiation_id_ = {0, 5, -1};
    Data::allianceData[0].currentValue_ = gauge;
    const auto negotiation = screen.Open<SubFormAllianceChallengeSub>(0);
    game.Frames(30);
    return negotiation;
}

// Stops in the phase named by until and runs a few frames more, to catch the screen in the middle
// of it. The variants below differ only in the gauge they start from, the phase and these extra
// frames.
void Negotiate(support::Game& game, support::ScreenDriver& screen, int gauge, NegotiationPhase until,
               int more) {
    const auto negotiation = OpenNegotiation(game, screen, gauge);
    negotiation->InputKey(Key::_0);
    game.Until([&] { return negotiation->GetPhase() == until; });
    game.Frames(more);
}

// Returns the area itself and not a copy, so a caller can change the result in place, as the
// reached variant does.
AreaData& GoalWithRival() {
    AreaData& area = PlayerData::GetInstance().CurrentArea();
    area.rival_ = 0;
    area.SetGoalCleared(false);
    area.goal_passed_ = {true, false};
    RivalManager::GetInstance().flag_ = {};
    RivalManager::GetInstance().winLose_ = {RivalManager::WIN, RivalManager::LOSE, -1, -1};
    return area;
}

}  // namespace

// clang-format off
SAMPLE(Alliance) { FindPartners(true); screen.Open<SubFormAllianceSub>(); }
VARIANT(Alliance, empty) { FindPartners(false); screen.Open<SubFormAllianceSub>(); }
SAMPLE(AllianceNegotiationList) { screen.Open<SubFormAllianceNegotiationListSub>(0); }
SAMPLE(AllianceChallenge) { OpenNegotiation(game, screen, 10); }
VARIANT(AllianceChallenge, move) { Negotiate(game, screen, 10, NegotiationPhase::Travel, 2); }
VARIANT(AllianceChallenge, present) { Negotiate(game, screen, 10, NegotiationPhase::Present, 0); }
VARIANT(AllianceChallenge, gauge) { Negotiate(game, screen, 82, NegotiationPhase::Gauge, 5); }
VARIANT(AllianceChallenge, reel) { Negotiate(game, screen, 10, NegotiationPhase::Reel, 5); }
VARIANT(AllianceChallenge, success) { Negotiate(game, screen, 95, NegotiationPhase::Result, 20); }
SAMPLE(AreaGoal) { GoalWithRival(); screen.Open<SubFormAreaGoalSub>(); }
// clang-format on

VARIANT(AllianceChallenge, failure) {
    // The limit is raised just until the reel has run one frame, then put back, because the table
    // is shared with the samples that follow.
    const int gaugeMax = std::exchange(Data::allianceData[0].gaugeMax_, 10'000);  // no cell wins
    Negotiate(game, screen, 0, NegotiationPhase::Reel, 1);
    Data::allianceData[0].gaugeMax_ = gaugeMax;
    // Pressed only now, with the reel already turning; the frames after it carry the screen on to
    // the outcome.
    screen.Top().InputKey(Key::USER1);
    game.Frames(85);
}
VARIANT(AreaGoal, reached) {
    GoalWithRival().goal_passed_ = {true, true};
    // Has to follow GoalWithRival, which marks the goal as not cleared.
    PlayerData::GetInstance().CurrentArea().SetGoalCleared(true);
    screen.Open<SubFormAreaGoalSub>();
    game.Frames(40);
}
VARIANT(AreaGoal, missed) {
    GoalWithRival();
    // Set after the helper, which clears the flags, and before the screen opens.
    RivalManager::GetInstance().flag_ = RivalManager::FLAG_ANNUAL_BATTLE_END;
    screen.Open<SubFormAreaGoalSub>(true);
}

}  // namespace game::gallery
