#include "game/screens/base/ScreenRegistry.h"
#include "game/screens/menu/SubFormNewGame.h"

namespace game {

void RegisterMenuScreens(ScreenRegistry& registry) {
    registry.Add<SubFormNewGame, SubFormNewGameSub>(u"NewGame");
}

}  // namespace game
