/*
 * Checks which advice is given at which hour and when it is held back. SetUp makes a store with
 * empty shelves, goods behind them and neither money nor ideas. Hear then jumps the clock to an
 * hour, lets Advisor work it through and reports what was said. What was said before affects what
 * comes next, so the order of the Hear calls is part of a test.
 */
#include "game/turn/Advisor.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/event/SubFormTalk.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"
#include "tests/support/game/ScreenDriver.h"

namespace game {
namespace {

class AdvisorTest : public support::ScreenFixture {
  protected:
    void SetUp() override {
        game.NewStockedGame(4);
        S::Month = 1;
        S::Money = 0;
        S::Idea = 0;
        for (Building* shelf : Shelves()) {
            std::ranges::fill(shelf->stock, 0);
            shelf->monthly_restockLeft_ = 300;
        }
        for (const Ref<Clerk>& clerk : Clerks())
            clerk->SetInvisible(false);  // time will jump
    }
    static HumanManager::ClerkList Clerks() {
        return HumanManager::GetInstance().GetClerkList(S::CurrentMapId);
    }
    static std::vector<Building*> Shelves() {
        return MapManager::GetInstance().GetShelfList(S::CurrentMapId);
    }

    /// What she says at that hour, if anything.
    int Hear(int hour) {
        // One frame past the full hour, in the month that S::Month holds, so a test moves to
        // another day by setting that first.
        S::ElapsedTime = S::Month() * CElapsedTime::MONTH_FRAME + hour * CElapsedTime::HOUR_FRAME + 1;
        Advisor::UpdateHour();
        // S::Advice keeps its value after the talk is closed, so it counts only if a talk is open
        // now.
        const bool speaks = bool(support::Game::Top<SubFormTalk>());
        game.CloseScreens();
        return speaks ? S::Advice() : Advisor::NONE;
    }
};

TEST_F(AdvisorTest, EmptyShelvesBeforeAFullBackRoomAreExplainedOnceADay) {
    EXPECT_EQ(Hear(3), Advisor::NONE) << "at night";
    // Done by hand instead of through Hear, which would close the talk before its text could be
    // read.
    S::ElapsedTime = CElapsedTime::MONTH_FRAME + 18 * CElapsedTime::HOUR_FRAME + 1;
    Advisor::UpdateHour();
    const auto talk = game.Top<SubFormTalk>();
    ASSERT_TRUE(talk);
    game.Frames(5);
    // 600 is twice the 300 that SetUp puts behind a shelf.
    EXPECT_THAT(talk->message_.ToUtf8(), testing::HasSubstr("600")) << "what lies behind them";
    game.CloseScreens();
    EXPECT_EQ(S::Advice(), Advisor::RESTOCK);
    EXPECT_EQ(Hear(19), Advisor::NONE) << "the same day";

    S::Month = 2;
    // The shelves still call for RESTOCK, but that was the last thing said. After ADDITION below
    // it may be said again.
    EXPECT_EQ(Hear(18), Advisor::NONE) << "the same twice in a row";
    for (Building* shelf : Shelves())
        shelf->monthly_restockLeft_ = 0;
    EXPECT_EQ(Hear(18), Advisor::ADDITION);
    S::Month = 3;
    Shelves().at(0)->monthly_restockLeft_ = Shelves().at(1)->monthly_restockLeft_ = 50;
    EXPECT_EQ(Hear(18), Advisor::RESTOCK);
}

TEST_F(AdvisorTest, AShiftWithoutAnybodyIsToldAtOnceAndAgainOnlyAfterwards) {
    // Full shelves keep the advice about stock out of the way.
    for (Building* shelf : Shelves())
        shelf->stock = shelf->stock_max;
    S::Rank = 60;
    S::Money = 100'000'000;
    PlayerData::GetInstance().menu_find[MenuData::SHIFT] = true;
    const Ref<Clerk> morning = Clerks().at(CElapsedTime::SHIFT::MORNING);
    ASSERT_EQ(CElapsedTime::SHIFT::MORNING, morning->shift_);
    EXPECT_EQ(Advisor::CLERKS, Hear(20));

    S::Year = 2;
    morning->SetShift(-1);
    // With nobody on the morning shift it is silent at 5 and speaks at 8, then doesn't repeat
    // itself at 9 or early in the next month.
    EXPECT_EQ(Advisor::NONE, Hear(5));
    EXPECT_EQ(Advisor::NOBODY, Hear(8));
    EXPECT_EQ(Advisor::NONE, Hear(9));
    S::Month = 2;
    EXPECT_EQ(Advisor::NONE, Hear(6));
    EXPECT_NE(Advisor::CLERKS, Hear(20)) << "that isn't what is wrong";

    morning->SetShift(CElapsedTime::SHIFT::MORNING);
    S::Month = 3;
    // A quiet hour with the shift filled again closes the first case, which is what lets the
    // second be told.
    EXPECT_EQ(Advisor::NONE, Hear(7));
    morning->flag_cl_.Set(Clerk::FLAG_CL_SHIFT_TO_BREAK);  // taken off and put back
    EXPECT_EQ(Advisor::NOBODY, Hear(8));
}

TEST_F(AdvisorTest, WhoHasEverythingInOrderHearsNothingButRumours) {
    for (Building* shelf : Shelves())
        shelf->stock = shelf->stock_max;
    PlayerData& player = PlayerData::GetInstance();
    // No menu is found and no rack is left to find, so a full day must pass in silence.
    player.menu_find.assign(player.menu_find.size(), false);
    player.spRack_find.assign(player.spRack_find.size(), true);
    for (int hour = 0; hour < 24; ++hour)
        EXPECT_EQ(Hear(hour), Advisor::NONE) << hour;

    // The first is of products that each store begins with.
    player.spRack_find[0] = false;
    EXPECT_EQ(Hear(20), Advisor::RACK);
}

}  // namespace
}  // namespace game
