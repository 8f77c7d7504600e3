#include "game/screens/base/ScreenRegistry.h"

namespace game {

void RegisterStockScreens(ScreenRegistry& /*registry*/) {}

}  // namespace game
