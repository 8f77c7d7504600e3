#include "game/turn/Simulation.h"

#include "game/player/AppData.h"
#include "game/shell/MainScreen.h"
#include "game/state/S.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/HumanManager.h"
#include "tests/support/game/GameFixture.h"
#include "tests/support/game/StoreKit.h"

namespace game {
namespace {

using SimulationTest = support::GameFixture;

TEST_F(SimulationTest, AYearPassesWithoutAMainScreen) {
    game.NewStockedGame();
    FormManager::GetInstance().ChangeCurrentForm(AppData::GetInstance().frmTitle_);
    game.Frames();
    MainScreen* const screen = std::exchange(MainScreen::Current(), nullptr);

    support::store::SellAnything(support::store::PlaceAnywhere(support::store::kShelf));
    const std::int64_t money = S::Money;
    int hours = 0, saves = 0;
    for (Simulation::Turned turned; !turned.year; hours += turned.hour, saves += turned.isSaveDue) {
        MapManager::GetInstance().world_->Update();
        turned = Simulation::Step();
    }
    MainScreen::Current() = screen;

    EXPECT_EQ(S::Year(), 2);
    EXPECT_NEAR(hours, 4 * 24, 12);
    EXPECT_NEAR(saves, 4 * 3, 2);
    EXPECT_GT(HumanManager::GetInstance().GetTotalCustomerCome(), 50);
    EXPECT_NE(S::Money, money) << "what they paid was never booked";
}

}  // namespace
}  // namespace game
