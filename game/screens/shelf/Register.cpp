#include "game/screens/base/ScreenRegistry.h"

namespace game {

void RegisterShelfScreens(ScreenRegistry& /*registry*/) {}

}  // namespace game
