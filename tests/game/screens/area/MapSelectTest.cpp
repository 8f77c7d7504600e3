/*
 * Drives the map selection the way a player does, by button taps and page turns, and checks what a
 * move does to the money, the current map and the rival battle. The fixture prepares the areas,
 * Open shows the form for one of them, and Arrive clears away whatever covers it until the move
 * has closed it. The tests keep the reference to the form, so they can still read its result_
 * after it has finished.
 */
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/screens/area/SubFormMapSelect.h"
#include "game/state/S.h"
#include "game/store/Finds.h"
#include "game/store/business/RivalManager.h"
#include "game/store/people/HumanManager.h"
#include "game/turn/SaveManager.h"
#include "tests/support/game/ScreenDriver.h"

namespace game {
namespace {

/// The first area's goal is cleared, and the second is known.
class MapSelectTest : public support::ScreenFixture {
  protected:
    MapSelectTest() {
        game.NewQuietGame();
        Data::areaData[0].SetGoalCleared(true);
        Finds::DiscoverArea(1);
        for (AreaData& area : Data::areaData)
            areas.push_back(&area);
    }

    Ref<SubFormMapSelectSub> Open(int area, bool canMove = true) {
        return screen.Open<SubFormMapSelectSub>(area, areas, canMove);
    }
    /// What the move has to say is dismissed.
    void Arrive(const Ref<SubFormMapSelectSub>& select) {
        game.Until([&] {
            // The selection itself is never popped, so the wait ends only when the move closes it.
            // Without IsAlive, the form beneath would be popped once the selection has gone, since
            // top differs from select then too.
            if (const auto top = game.Top(); top != select && select->IsAlive()) top->Pop();
            return !select->IsAlive();
        });
        game.Frames(2);
        game.CloseScreens();
    }

    std::vector<AreaData*> areas;
};

TEST_F(MapSelectTest, ANewStoreIsPaidOnceAndAnOldOneReopensForNothing) {
    S::Money = 100;
    auto select = Open(1);
    screen.TapButton(Key::USER1);
    screen.TapButton(Key::_1);  // no debts
    EXPECT_TRUE(select->IsOnTimeLineFrame(select->Page1));
    screen.TapButton(Key::USER1);
    screen.TapButton(Key::_0);
    EXPECT_TRUE(screen.Shows(u"ライバルを撃破"));
    game.TapValue(Key::USER1);
    game.TapValue(Key::USER1);
    Arrive(select);
    // Just one price may be gone, although USER1 was tapped several times and the first question
    // was turned down.
    const std::int64_t left = 100 - Data::areaData[1].GetPrice();
    EXPECT_EQ(std::tuple(S::CurrentMapId(), S::Money()), std::tuple(1, left));
    EXPECT_TRUE(RivalManager::GetInstance().isBattle_);
    EXPECT_THAT(HumanManager::GetInstance().GetAllHumanInMap(1), testing::SizeIs(testing::Ge(4)));
    game.Steps(300);

    // Read afresh, because 300 steps of play may have changed the money. The way back is compared
    // with this amount, not with left.
    const std::int64_t money = S::Money;
    select = Open(0);
    screen.TapButton(Key::USER1);
    game.TapValue(Key::_0);
    Arrive(select);
    EXPECT_EQ(std::tuple(S::CurrentMapId(), S::Money()), std::tuple(0, money));
    EXPECT_FALSE(RivalManager::GetInstance().isBattle_);
    game.Frames(100);
}

TEST_F(MapSelectTest, AMoveThatIsPaidIsMadeThoughTheWindowClosesAtOnce) {
    S::Money = 2 * Data::areaData[1].GetPrice();
    Open(1);
    screen.TapButton(Key::USER1);
    game.TapValue(Key::USER1);
    // There is no Arrive here: the save comes while the move is still under way, and map and money
    // must both show it afterwards. Two prices less one leaves one.
    SaveManager::GetInstance()->SaveForEnd();
    EXPECT_EQ(std::tuple(S::CurrentMapId(), S::Money()), std::tuple(1, Data::areaData[1].GetPrice()));
}

TEST_F(MapSelectTest, StayingCostsNothingAndTurningThePageStartsOver) {
    const std::int64_t money = S::Money;
    const auto select = Open(0);
    screen.TapButton(Key::USER1);
    EXPECT_TRUE(screen.Shows(u"達成済みです"));
    screen.TapButton(Key::_9);
    // The page count covers the known areas 0 and 1 only, though the list holds every area. So the
    // next _9 leads back to the first page, where USER1 has to be tapped twice again.
    EXPECT_TRUE(screen.Shows(u"新規出店") && screen.Shows(u"出店場所 2 / 2"));
    screen.TapButton(Key::_9);
    screen.TapButton(Key::USER1);
    screen.TapButton(Key::USER1);
    EXPECT_TRUE(select->IsFinished());
    EXPECT_EQ(std::tuple(select->result_, S::Money()), std::tuple(0, money));
}

TEST_F(MapSelectTest, AnAreaWithoutAMapOffersNoButton) {
    // The index is the map and the value its area; -1 leaves map 1 without one.
    PlayerData::GetInstance().map_owed_areaId_[1] = -1;
    Open(1);
    EXPECT_FALSE(SubFormEx::GetTouchComponent(Key::USER1));
}

TEST_F(MapSelectTest, WithoutLeaveToMoveItOnlyInformsAndWithoutAreasItCloses) {
    const auto select = Open(5, false);  // not known yet
    EXPECT_EQ(select->pageNum_, 0);
    EXPECT_FALSE(SubFormEx::GetTouchComponent(Key::USER1));
    screen.Back();
    // Leaving gives -1, which sets it apart from the 0 that staying gives.
    EXPECT_EQ(select->result_, -1);
    areas.clear();
    EXPECT_TRUE(Open(0)->IsFinished());
}

}  // namespace
}  // namespace game
