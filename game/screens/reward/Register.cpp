#include "game/screens/base/ScreenRegistry.h"

namespace game {

void RegisterRewardScreens(ScreenRegistry& /*registry*/) {}

}  // namespace game
