#include "game/screens/base/ScreenRegistry.h"

namespace game {

void RegisterAwardsScreens(ScreenRegistry& /*registry*/) {}

}  // namespace game
