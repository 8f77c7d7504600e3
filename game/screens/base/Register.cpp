#include "game/screens/base/ScreenRegistry.h"
#include "game/screens/base/SubFormDialog.h"

namespace game {

void RegisterBaseScreens(ScreenRegistry& registry) {
    registry.Add<SubFormDialog, SubFormDialogSub>(u"Dialog");
    registry.Add<SubFormDialog, SubFormDialogOKSub>(u"DialogOK");
    registry.Add<SubFormDialog, SubFormDialogSaveSub>(u"DialogSave");
}

}  // namespace game
