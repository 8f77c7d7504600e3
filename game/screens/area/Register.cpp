#include "game/screens/base/ScreenRegistry.h"

namespace game {

void RegisterAreaScreens(ScreenRegistry& /*registry*/) {}

}  // namespace game
