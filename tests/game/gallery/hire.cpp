/*
 * Shows the hiring screen and the clerk mission, before the start, during a run and at its end.
 */
#include "game/data/Data.h"
#include "game/screens/hire/SubFormClerkHire.h"
#include "game/screens/hire/SubFormClerkMission.h"
#include "tests/game/gallery/Gallery.h"

namespace game::gallery {

SAMPLE(ClerkHire) {
    screen.Open<SubFormClerkHireSub>(Data::clerkData[7]);
}
SAMPLE(ClerkMission) {
    screen.Open<SubFormClerkMissionSub>();
    game.Frames(90);
}
VARIANT(ClerkMission, run) {
    const auto training = screen.Open<SubFormClerkMissionSub>();
    training->OnTouch(Key::USER1);
    auto& world = training->world_;
    // Runs until at least one object in the mission has retired.
    game.Until([&] {
        return std::ranges::any_of(world.missionObjects_, [](const auto& o) { return o.IsRetired; });
    });
    // Set after the run, so both notices still have 30 frames left. world is a reference, so this
    // changes the screen itself.
    world.remainingSpeedUpVisibleFrames_ = world.remainingAdditionExpVisibleFrames_ = 30;
}
VARIANT(ClerkMission, result) {
    const auto training = screen.Open<SubFormClerkMissionSub>();
    training->OnTouch(Key::USER1);
    training->GotoTimeLineFrame(SubFormClerkMission::END);
}

}  // namespace game::gallery
