#include "game/screens/base/ScreenRegistry.h"

namespace game {

void RegisterReportScreens(ScreenRegistry& /*registry*/) {}

}  // namespace game
