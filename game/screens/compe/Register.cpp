#include "game/screens/base/ScreenRegistry.h"

namespace game {

void RegisterCompeScreens(ScreenRegistry& /*registry*/) {}

}  // namespace game
