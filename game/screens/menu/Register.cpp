/*
 * Ties the menu screens to the registry, five by name as a pair of base and derived form, two by
 * the typed arguments that open them. Of those arguments only the game menu's tutorialId is passed
 * on.
 */
#include "game/screens/base/ScreenRegistry.h"
#include "game/screens/menu/DebugForm.h"
#include "game/screens/menu/SubFormGameMenu.h"
#include "game/screens/menu/SubFormManual.h"
#include "game/screens/menu/SubFormNewGame.h"
#include "game/screens/menu/SubFormReview.h"
#include "game/screens/menu/SubFormShare.h"
#include "game/shell/GamePad.h"

namespace game {

void RegisterMenuScreens(ScreenRegistry& registry) {
    registry.Add<SubFormGameMenu, SubFormGameMenuSub>(u"GameMenu");
    registry.Add<SubFormManual, SubFormManualSub>(u"Manual");
    registry.Add<SubFormNewGame, SubFormNewGameSub>(u"NewGame");
    registry.Add<SubFormReview, SubFormReviewSub>(u"Review");
    registry.Add<SubFormShare, SubFormShareSub>(u"Share");
    registry.Opens<screens::GameMenu>([](auto& a) { return Make<SubFormGameMenuSub>(a.tutorialId); });
    registry.Opens<screens::Debug>([](auto&) { return Make<DebugForm>(); });
    // The function is stored, not its result, so the mark is worked out at the call.
    GamePad::HasMenuNew = SubFormGameMenuSub::GetMenuNew;
}

}  // namespace game
