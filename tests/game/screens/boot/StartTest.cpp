#include "game/shell/GameView.h"
#include "game/data/Data.h"
#include "game/events/SecondGameManager.h"
#include "game/people/HumanManager.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/save/SaveManager.h"
#include "game/screens/area/SubFormMapSelect.h"
#include "game/screens/boot/SubFormSaveSlot.h"
#include "tests/support/game/ScreenDriver.h"

namespace game {
namespace {
class Look : public support::ScreenFixture {};
TEST_F(Look, Around) {
    game.Frames(330);
    game.Shot("/tmp/bs/01.png");
    game.TapValue(Key::_0);
    screen.Settle();
    game.Shot("/tmp/bs/02.png");
    game.Input("1 tap 240 450");
    for (int i=0;i<3;i++){ game.Frames(); auto& f=FormManager::GetInstance(); for(int k=0;k<f.GetFormsNum();k++) printf("%s ", f.GetForm(k)->ClassName().ToUtf8().c_str()); auto& v=*TfGameView::GetInstance(); for(int k=0;k<v.GetComponentLength();k++){auto&c=*v.GetComponent(k); printf("[%d %x %d,%d %dx%d]",c.id,c.value,c.x,c.y,c.width,c.height);} puts("");}
    screen.Settle();
    game.Shot("/tmp/bs/03.png");
    screen.TapButton(Key::_1);
    game.Frames(10);
    game.Shot("/tmp/bs/04.png");
    game.Key("escape");
    game.Frames(10);
    screen.TapButton(Key::_0);
    game.Shot("/tmp/bs/05.png");
    screen.TapButton(Key::USER1);
    game.Shot("/tmp/bs/06.png");
    game.TapValue(Key::USER1);
    game.Frames(100);
    game.Shot("/tmp/bs/07.png");
}
}
}
