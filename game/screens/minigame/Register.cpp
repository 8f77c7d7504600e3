#include "game/screens/base/ScreenRegistry.h"

namespace game {

void RegisterMinigameScreens(ScreenRegistry& /*registry*/) {}

}  // namespace game
