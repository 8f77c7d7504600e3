/*
 * Lets each screen folder enter its screens in the one ScreenRegistry. SCREEN_FOLDERS is expanded
 * twice, to declare the register functions and to call them, so a new folder is added just there.
 * BeginFolder gets the name in lower case first, as in minigame for Minigame.
 */
#include "game/screens/RegisterScreens.h"

#include "game/screens/base/ScreenRegistry.h"

namespace game {

// clang-format off
#define SCREEN_FOLDERS(F) \
    F(Base) F(Boot) F(Menu) F(Layout) F(Shelf) F(Stock) F(Develop) F(Clerk) F(Hire) F(Customer) F(Dream) \
    F(Compe) F(Awards) F(Alliance) F(Area) F(Event) F(Reward) F(Achieve) F(Report) F(Minigame)
// clang-format on

#define DECLARE(Folder) void Register##Folder##Screens(ScreenRegistry& registry);
SCREEN_FOLDERS(DECLARE)

void RegisterScreens() {
    ScreenRegistry& registry = ScreenRegistry::GetInstance();
#define REGISTER(Folder)                               \
    registry.BeginFolder(Text(u"" #Folder).ToLower()); \
    Register##Folder##Screens(registry);
    SCREEN_FOLDERS(REGISTER)
}

#undef REGISTER
#undef DECLARE
#undef SCREEN_FOLDERS

}  // namespace game
