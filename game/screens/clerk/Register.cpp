#include "game/screens/base/ScreenRegistry.h"

namespace game {

void RegisterClerkScreens(ScreenRegistry& /*registry*/) {}

}  // namespace game
