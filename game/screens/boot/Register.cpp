/*
 * Enters the boot screens in the registry under short names. Each entry pairs a screen class with
 * its Sub counterpart: SubFormBoot, for one, brings the layout, and SubFormBootSub derives from it
 * and adds the behaviour.
 */
#include "game/screens/base/ScreenRegistry.h"
#include "game/screens/boot/SubFormBoot.h"
#include "game/screens/boot/SubFormSaveSlot.h"
#include "game/screens/boot/SubFormSecondGameSelect.h"
#include "game/screens/boot/SubFormSetting.h"
#include "game/screens/boot/SubFormSlotSelect.h"
#include "game/screens/boot/SubFormStatusBar.h"
#include "game/screens/boot/SubFormTitle.h"

namespace game {

// The screen class comes first in each pair, its Sub class second.
void RegisterBootScreens(ScreenRegistry& registry) {
    registry.Add<SubFormBoot, SubFormBootSub>(u"Boot");
    registry.Add<SubFormTitle, SubFormTitleSub>(u"Title");
    registry.Add<SubFormSaveSlot, SubFormSaveSlotSub>(u"SaveSlot");
    registry.Add<SubFormSlotSelect, SubFormSlotSelectSub>(u"SlotSelect");
    registry.Add<SubFormSecondGameSelect, SubFormSecondGameSelectSub>(u"SecondGameSelect");
    registry.Add<SubFormSetting, SubFormSettingSub>(u"Setting");
    registry.Add<SubFormStatusBar, SubFormStatusBarSub>(u"StatusBar");
}

}  // namespace game
