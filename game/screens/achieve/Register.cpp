#include "game/screens/achieve/SubFormItemList.h"
#include "game/screens/base/ScreenRegistry.h"

namespace game {

void RegisterAchieveScreens(ScreenRegistry& registry) {
    registry.Add<SubFormItemList, SubFormItemListSub>(u"ItemList");
}

}  // namespace game
