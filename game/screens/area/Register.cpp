#include "game/screens/area/SubFormMapSelect.h"
#include "game/screens/base/ScreenRegistry.h"

namespace game {

void RegisterAreaScreens(ScreenRegistry& registry) {
    registry.Add<SubFormMapSelect, SubFormMapSelectSub>(u"MapSelect");
}

}  // namespace game
