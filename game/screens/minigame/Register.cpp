/*
 * Makes the two minigame forms known to the registry. Opened by name, the pairing game picks a
 * customer at random, or gives null when none qualifies; opened by request, it takes the customer
 * whose id the request carries.
 */
#include "game/data/Data.h"
#include "game/screens/base/ScreenRegistry.h"
#include "game/screens/minigame/SubFormMiniGame.h"
#include "game/screens/minigame/SubFormSlot.h"

namespace game {

void RegisterMinigameScreens(ScreenRegistry& registry) {
    registry.Add<SubFormMiniGame, SubFormMiniGameSub>(u"MiniGame");
    registry.Add<SubFormSlot, SubFormSlotSub>(u"Slot");
    registry.ByName(u"MiniGame", SubFormMiniGameSub::MakeForAnybody);
    registry.Opens<screens::MiniGame>(
        [](auto& a) { return Make<SubFormMiniGameSub>(Data::customerData[a.customerId]); });
    registry.Opens<screens::Slot>([](auto& a) { return Make<SubFormSlotSub>(Checked(a.mapChip)); });
}

}  // namespace game
