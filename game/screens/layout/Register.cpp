#include "game/screens/base/ScreenRegistry.h"

namespace game {

void RegisterLayoutScreens(ScreenRegistry& /*registry*/) {}

}  // namespace game
