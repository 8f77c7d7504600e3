#include "game/screens/base/ScreenRegistry.h"

namespace game {

void RegisterDreamScreens(ScreenRegistry& /*registry*/) {}

}  // namespace game
