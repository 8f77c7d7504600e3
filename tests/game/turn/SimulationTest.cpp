#include "game/turn/Simulation.h"

#include "game/data/ScriptType.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/shell/MainScreen.h"
#include "game/state/S.h"
#include "game/store/business/RivalManager.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/HumanManager.h"
#include "tests/support/game/GameFixture.h"
#include "tests/support/game/StoreKit.h"

namespace game {
namespace {

using Line = ScriptEvent::Line;
using SimulationTest = support::GameFixture;

TEST_F(SimulationTest, AYearPassesWithoutAMainScreen) {
    game.NewStockedGame();
    FormManager::GetInstance().ChangeCurrentForm(AppData::GetInstance().frmTitle_);
    game.Frames();
    MainScreen* const screen = std::exchange(MainScreen::Current(), nullptr);

    support::store::SellAnything(support::store::PlaceAnywhere(support::store::kShelf));
    const std::int64_t money = S::Money;
    RivalManager::GetInstance().RegisterRivalSales(S::CurrentMapId, 5);
    int hours = 0, saves = 0;
    for (Simulation::Turned turned; !turned.year; hours += turned.hour, saves += turned.isSaveDue) {
        MapManager::GetInstance().world_->Update();
        turned = Simulation::Step();
    }
    const std::vector<MapChip*>& locked = MapManager::GetInstance().currentMap_().expandFloor_;
    const std::size_t before = locked.size();
    ScriptEvent::ExecuteScript(Line{static_cast<int>(ScriptType::ExpandStore), 1});
    EXPECT_LT(locked.size(), before) << "the strip stays closed";
    MainScreen::Current() = screen;

    EXPECT_EQ(S::Year(), 2);
    EXPECT_NEAR(hours, 4 * 24, 12);
    EXPECT_NEAR(saves, 4 * 3, 2);
    EXPECT_GT(HumanManager::GetInstance().GetTotalCustomerCome(), 50);
    EXPECT_NE(S::Money, money) << "what they paid was never booked";
    EXPECT_EQ(RivalManager::GetInstance().GetRivalSales(-1, -1), 0) << "the rivals' books weren't turned";
}

}  // namespace
}  // namespace game
