/*
 * Shows the screens from boot and title through save slots and settings to the second game's
 * bonuses, and the status bar. Samples that need a save or a finished game make one first, then
 * open the screen.
 */
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/screens/boot/SubFormBoot.h"
#include "game/screens/boot/SubFormSaveSlot.h"
#include "game/screens/boot/SubFormSecondGameSelect.h"
#include "game/screens/boot/SubFormSetting.h"
#include "game/screens/boot/SubFormSlotSelect.h"
#include "game/screens/boot/SubFormStatusBar.h"
#include "game/screens/boot/SubFormTitle.h"
#include "game/state/S.h"
#include "game/store/map/MapManager.h"
#include "game/turn/SecondGameManager.h"
#include "tests/game/gallery/Gallery.h"

namespace game::gallery {
namespace {

// The ending and the high score are in place before the parameters are created, and those before
// the screen opens. The rows are tapped in the order given, so 0 comes last.
void ChooseBonuses(support::ScreenDriver& screen) {
    S::System::GameEnding = 1;
    S::System::Highscore = 6000;
    SecondGameManager::GetInstance().CreateSecondGameParam();
    screen.Open<SubFormSecondGameSelectSub>();
    for (const int row : {13, 17, 26, 28, 0})
        screen.TapRow(4, row);
}

}  // namespace

SAMPLE(Boot) {
    screen.Open<SubFormBootSub>();
    game.Frames(70);
}
SAMPLE(Title) {
    screen.Open<SubFormTitleSub>();
    game.Frames(330);
}
SAMPLE(SaveSlot) {
    // Saves first, so that there is a game to list.
    game.Save();
    screen.Open<SubFormSaveSlotSub>();
}
SAMPLE(SlotSelect) {
    game.Save();
    screen.Open<SubFormSlotSelectSub>(0);
}
SAMPLE(SecondGameSelect) {
    ChooseBonuses(screen);
}
VARIANT(SecondGameSelect, nothing) {
    screen.Open<SubFormSecondGameSelectSub>();
    screen.TapButton(Key::USER1);
}
VARIANT(SecondGameSelect, results) {
    ChooseBonuses(screen);
    screen.TapButton(Key::USER1);
}
SAMPLE(Setting) {
    screen.Open<SubFormSettingSub>();
    screen.TapButton(CUSTOM_KEY_ID::CONFIG2_L);
}
/// The main screen's own, with all that it can show.
SAMPLE(StatusBar) {
    PlayerData& player = PlayerData::GetInstance();
    S::Rank = 3;
    AppData::AddMoney(12345, true);
    AppData::AddIdea(25, true);
    AppData::AddKPoint(120, true);
    player.AddCustomerDreamPopup(0, 0, 1);
    player.AddPlayerGarbagePopup(2, -1, 5);
    // Gives the money and the popups 18 frames before the bar opens.
    game.Frames(18);
    // Put after those frames, so nothing they run can alter the flag before UpdateInfo.
    MapManager::GetInstance().currentMap_().flag_.Put(GameMap::FLAG_HAS_RESOCKABLE_SHELF, true);
    // Called by hand, because no frame runs after the opening in this sample.
    screen.Open<SubFormStatusBarSub>()->UpdateInfo();
}

}  // namespace game::gallery
