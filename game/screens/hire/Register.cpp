#include "game/screens/base/ScreenRegistry.h"

namespace game {

void RegisterHireScreens(ScreenRegistry& /*registry*/) {}

}  // namespace game
