/*
 * Steps the turn simulation while no main screen is current and checks that the store still lives:
 * customers walk and pay, topics rise, and a year's end settles the books. The fixture builds a
 * stocked game, goes to the title form and clears the current main screen. Each test then calls
 * Simulation::Step() in a loop and reads the outcome from shared game state such as S::Money.
 */
#include "game/turn/Simulation.h"

#include "game/data/ScriptType.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/state/S.h"
#include "game/store/Topics.h"
#include "game/store/business/RivalManager.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/Human.h"
#include "game/store/people/HumanManager.h"
#include "tests/support/game/GameFixture.h"
#include "tests/support/game/StoreKit.h"

#include <map>
#include <set>

namespace game {
namespace {

using Line = ScriptEvent::Line;

class SimulationTest : public support::GameFixture {
  protected:
    /// A store, and no screen that shows it.
    SimulationTest() {
        game.NewStockedGame();
        FormManager::GetInstance().ChangeCurrentForm(AppData::GetInstance().frmTitle_);
        game.Frames();
        MainScreen::Current() = nullptr;
    }
    ~SimulationTest() override { MainScreen::Current() = screen_; }

  private:
    // Initialized before the constructor body runs, so it keeps the screen that was current before
    // the body cleared it.
    MainScreen* screen_ = MainScreen::Current();
};

TEST_F(SimulationTest, CustomersComeWalkAndPayWithoutAMainScreen) {
    const std::int64_t money = S::Money, sold = PlayerData::GetInstance().GetOverallSellProductNum(-1);
    // Distinct places by customer id; standing still adds nothing, and a customer who has left
    // keeps his entry.
    std::map<std::int64_t, std::set<std::pair<float, float>>> seen;
    for (int step = 0; step < 1800; ++step) {
        Simulation::Step();
        for (const Ref<Customer>& human : HumanManager::Everybody<Customer>())
            seen[human->Id].insert({human->Position.X, human->Position.Y});
    }
    EXPECT_GT(std::ranges::count_if(seen, [](const auto& places) { return places.second.size() > 100; }), 5);
    EXPECT_GT(PlayerData::GetInstance().GetOverallSellProductNum(-1), sold);
    EXPECT_GT(S::Money, money);
}

TEST_F(SimulationTest, ARiseOfTheTopicCountsWithoutAMainScreen) {
    constexpr int kPart = PlayerData::TOPICTYPE::OTHER;
    // Both rises must add up, 5 + 20 = 25; if the second replaced the first, 20 would remain.
    Topics::AddMapTopic(0, kPart, 5, true);
    Topics::AddMapTopic(0, kPart, 20, true);
    for (int step = 0; step < 200; ++step)
        Simulation::Step();
    EXPECT_EQ(Topics::GetMapTopic(0, kPart), 25);
}

TEST_F(SimulationTest, AYearPassesWithoutAMainScreen) {
    support::store::SellAnything(support::store::PlaceAnywhere(support::store::kShelf));
    const std::int64_t money = S::Money;
    // Without these sales the zero expected at the end would prove nothing.
    RivalManager::GetInstance().RegisterRivalSales(S::CurrentMapId, 5);
    int hours = 0, saves = 0;
    // The counts are added after each step, so the step that ends the year is counted too.
    for (Simulation::Turned turned; !turned.year; hours += turned.hour, saves += turned.isSaveDue) {
        turned = Simulation::Step();
    }
    // A reference, so the size read after the script is the live one, while before keeps the old
    // number.
    const std::vector<MapChip*>& locked = MapManager::GetInstance().currentMap_().expandFloor_;
    const std::size_t before = locked.size();
    ScriptEvent::ExecuteScript(Line{static_cast<int>(ScriptType::ExpandStore), 1});
    EXPECT_LT(locked.size(), before) << "the strip stays closed";

    EXPECT_EQ(S::Year(), 2);
    // 96 hours are expected, and 84 to 108 pass.
    EXPECT_NEAR(hours, 4 * 24, 12);
    EXPECT_NEAR(saves, 4 * 3, 2);
    EXPECT_GT(HumanManager::GetInstance().GetTotalCustomerCome(), 50);
    EXPECT_NE(S::Money, money) << "what they paid was never booked";
    EXPECT_EQ(RivalManager::GetInstance().GetRivalSales(-1, -1), 0) << "the rivals' books weren't turned";
}

}  // namespace
}  // namespace game
