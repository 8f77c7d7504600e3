#include "game/screens/base/ScreenRegistry.h"

namespace game {

void RegisterEventScreens(ScreenRegistry& /*registry*/) {}

}  // namespace game
