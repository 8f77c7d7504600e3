#include "game/screens/base/ScreenRegistry.h"

namespace game {

void RegisterBootScreens(ScreenRegistry& /*registry*/) {}

}  // namespace game
