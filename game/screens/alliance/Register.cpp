#include "game/screens/base/ScreenRegistry.h"

namespace game {

void RegisterAllianceScreens(ScreenRegistry& /*registry*/) {}

}  // namespace game
