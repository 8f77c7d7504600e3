#include "game/screens/base/ScreenRegistry.h"

namespace game {

void RegisterDevelopScreens(ScreenRegistry& /*registry*/) {}

}  // namespace game
