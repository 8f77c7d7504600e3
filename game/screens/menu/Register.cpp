#include "game/screens/base/ScreenRegistry.h"

namespace game {

void RegisterMenuScreens(ScreenRegistry& /*registry*/) {}

}  // namespace game
