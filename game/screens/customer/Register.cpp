#include "game/screens/base/ScreenRegistry.h"

namespace game {

void RegisterCustomerScreens(ScreenRegistry& /*registry*/) {}

}  // namespace game
