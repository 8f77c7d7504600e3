/*
 * Plays the hiring screens, the clerk lists and the training game in a stocked store, and checks
 * who is hired, what is paid and which row is selected. Opened recorders keep the arguments of
 * requested screens, so a test can count the requests. The training is tested on two levels:
 * through its screen, from the explanation to the payment, and through CleaningWorld alone,
 * stepped by Update without a screen.
 */
#include "game/screens/base/SubFormDialog.h"
#include "game/screens/clerk/SubFormAvailableClerkList.h"
#include "game/screens/clerk/SubFormClerkCard.h"
#include "game/screens/clerk/SubFormLevelUp.h"
#include "game/screens/hire/SubFormClerkHire.h"
#include "game/screens/hire/SubFormClerkList.h"
#include "game/screens/hire/SubFormClerkMission.h"
#include "game/shell/GameView.h"
#include "game/state/S.h"
#include "game/store/Finds.h"
#include "game/turn/SaveManager.h"
#include "tests/support/game/ScreenDriver.h"
#include "tests/support/game/StoreKit.h"

namespace game {
namespace {

namespace store = support::store;

class HireScreensTest : public support::ScreenFixture {
  protected:
    HireScreensTest() { game.NewStockedGame(); }

    // The clerk whose experience the training tests watch; at(0) throws if the list is empty.
    static Clerk& FirstOnShift() {
        return *HumanManager::GetInstance().GetClerkList(S::CurrentMapId, false, false, false, true).at(0);
    }
    Ref<SubFormClerkMissionSub> OpenTraining(bool test = false) {
        // Two runs left let a test tell a spent run, which leaves 1, from one that cost nothing.
        // Each call puts the number back to 2.
        S::CleanMiniGameRemainingNum = 2;
        const auto training = screen.Open<SubFormClerkMissionSub>(test);
        game.Frames(90);  // the explanation is typed
        return training;
    }
};

TEST_F(HireScreensTest, AClerkIsHiredOnlyWithTheWholeFee) {
    // Without true the recorder puts no screen up, so the offer is still on top after the refusal.
    const store::Opened<screens::Talk> talks;
    const store::Opened<screens::NewClerk> welcomes;
    ClerkData& clerk = *std::ranges::max_element(Data::clerkData, {}, &ClerkData::contract_);
    S::Money = clerk.GetContract() - 1;
    const auto offer = screen.Open<SubFormClerkHireSub>(clerk);
    screen.TapButton(Key::USER1);
    EXPECT_EQ(S::Money(), clerk.GetContract() - 1);
    ASSERT_EQ(game.Top(), offer);

    S::Money = clerk.GetContract();
    // Two touches with no frame run between them: the fee may go once, which leaves 0, and one
    // welcome may be requested.
    game.TapValue(Key::USER1);
    game.TapValue(Key::USER1);
    game.Frames(20);
    EXPECT_EQ(offer->result_, 0);
    EXPECT_EQ(S::Money(), 0);
    ASSERT_EQ(welcomes.size(), 1u);
    EXPECT_EQ(welcomes[0].mapId, S::CurrentMapId());
}

TEST_F(HireScreensTest, TheCrossClosesTheListAndLeavesThePagesArrowFree) {
    const auto list = screen.Open<SubFormClerkListSub>();
    const Rect window = list->GetRect(3);
    // The arrow lies 17 units left of the cross, 28 against 11 from the right edge, so too wide a
    // touch area for the cross would close the list here.
    game.Tap({window.Right() - 28, window.Y + 14});  // the arrow's point
    screen.Settle();
    ASSERT_EQ(game.Top(), list);
    EXPECT_EQ(list->pageNum_, 1);
    game.Tap({window.Right() - 11, window.Y + 11});
    screen.Settle();
    EXPECT_NE(game.Top(), list);
}

TEST_F(HireScreensTest, TheListFollowsTheClerkThatTheCardShowedLast) {
    const store::Opened<screens::ClerkCard> cards(true);
    const auto list = screen.Open<SubFormClerkListSub>();
    ASSERT_GE(list->GetClerkNum(), 2);
    screen.TapButton(Key::USER1);
    ASSERT_EQ(cards.size(), 1u);
    const int last = list->GetClerkNum() - 1, clerkId = cards[0].clerkIds.at(last);
    // The level rises while the card is open, so the list is in a new order on return: the clerk
    // moves from the last row to row 0, and the selection must follow the clerk, not the old row
    // number.
    Data::clerkData[clerkId].lv_ = 50;
    game.Top()->result_ = last;
    game.Top()->Pop();
    game.Frames(3);
    EXPECT_EQ(list->rows_[0].clerkId, clerkId);
    EXPECT_EQ(list->GetList(SubFormClerkList::kList).GetSelectId(), 0);
}

TEST_F(HireScreensTest, AHiredClerkIsWelcomedAndHasACardWithoutAShift) {
    ClerkData& clerk = *std::ranges::find_if_not(Data::clerkData, &ClerkData::IsInContract);
    Finds::DiscoverClerk(clerk.id_);
    const auto candidates = screen.Open<SubFormAvailableClerkListSub>(-1, 0);
    // Presses the select key until the condition holds, giving up after 40 presses; the last call
    // reports whether it was reached.
    const auto confirmUntil = [&](const auto& isThere) {
        for (int press = 0; press < 40 && !isThere(); ++press)
            game.Key("return"), game.Frames(20);
        return isThere();
    };
    ASSERT_TRUE(confirmUntil([&] { return candidates->IsTop(); }));
    screen.Settle();
    const auto& rows = candidates->rows_;
    screen.ChooseRow(candidates->kList,
                     static_cast<int>(std::ranges::find(rows, clerk.id_, &ClerkRow::id_) - rows.begin()));
    ASSERT_TRUE(game.Top<SubFormClerkHireSub>());
    const std::int64_t before = S::Money();
    screen.TapButton(Key::USER1);
    EXPECT_EQ(before - S::Money(), clerk.GetContract());
    EXPECT_TRUE(clerk.IsInContract());
    ASSERT_TRUE(confirmUntil([&] { return !!game.Top<SubFormDialogOKSub>(); })) << "which shift?";
    // The question is left unanswered, so the clerk is under contract but has no shift when the
    // list opens.
    game.CloseScreens();

    const auto list = screen.Open<SubFormClerkListSub>();
    const int row = static_cast<int>(
        std::ranges::find(list->rows_, clerk.id_, &SubFormClerkList::Row::clerkId) - list->rows_.begin());
    screen.ChooseRow(list->kList, row);
    ASSERT_TRUE(game.Top<SubFormClerkCardSub>());
    // Turns the card to another clerk, so that the selection after closing can be seen to come
    // from the card and not from the row that opened it.
    screen.TapButton(Key::_9);
    const int shown = screen.Top().pageNum_;
    EXPECT_NE(shown, row);
    screen.Back();
    EXPECT_EQ(list->GetList(list->kList).GetSelectId(), shown);
}

TEST_F(HireScreensTest, TheTrainerOnTheMapLeadsThroughTheTrainingAndBackByKeys) {
    S::CleanMiniGameRemainingNum = 1;
    game.Frames(30);
    const MapChip& room = *store::Map().GetTypeMapChips(ChipModel::TYPE_BREAK_ROOM)[0]->GetMapChip();
    // The value joins the constant with the cell number, x plus y times the map width: cell 3, 2
    // on a map 20 wide is 43.
    ASSERT_TRUE(
        game.TapValue(GameView::VALUE_MINIGAME_PEMKO | (room.Xi() + room.Yi() * store::Map().Width())));
    const auto training = game.Top<SubFormClerkMissionSub>();
    ASSERT_TRUE(training);
    game.Frames(120);
    for (int press = 0; press < 2 && training->IsOnTimeLineFrame(training->START); ++press)
        screen.Keys("return");
    ASSERT_TRUE(game.Until([&] { return training->IsOnTimeLineFrame(training->END); }, 6000));
    bool reported = false;
    for (int press = 0; press < 40 && !training->IsFinished(); ++press) {
        game.Key("return");
        game.Frames(20);
        // Remembered once seen, because the report has to close again before the training
        // finishes.
        reported = reported || game.Top<SubFormLevelUpSub>();
    }
    EXPECT_TRUE(reported && training->IsFinished());
    EXPECT_EQ(S::CleanMiniGameRemainingNum(), 0);
}

TEST_F(HireScreensTest, TheTrainingIsPlayedToItsEndAndPaysOnce) {
    const store::Opened<screens::LevelUp> reports(true);
    // A reference into the live table, so it shows the experience gained later, while before keeps
    // the old value.
    const ClerkData& clerk = Data::clerkData[FirstOnShift().cl_data_id];
    const int before = clerk.cl_totalExp_;
    const auto training = OpenTraining();
    screen.TapButton(Key::USER1);
    const float start = training->world_.Runner()->Position.X;
    screen.Keys("left left escape");
    EXPECT_LT(training->world_.Runner()->Position.X, start);
    screen.TapButton(Key::_1);
    EXPECT_GT(training->world_.Runner()->Velocity.X, -2);
    // Litter under the runner makes sure that something is collected; otherwise the payment check
    // could pass as 0 equals 0.
    training->world_.CreateGarbage(training->world_.Runner()->Position);
    ASSERT_TRUE(game.Until([&] { return training->IsOnTimeLineFrame(SubFormClerkMission::END); }, 6000));

    game.Frames(2);
    screen.TapButton(Key::USER2);
    EXPECT_TRUE(reports.empty()) << "the first touch comes too early";
    screen.TapButton(Key::USER2);
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_GT(training->collectedGarbageNum_, 0);
    EXPECT_EQ(clerk.cl_totalExp_ - before, training->collectedGarbageNum_);
    EXPECT_EQ(S::System::CleanMiniGameBestDistance(), training->distance_);
    EXPECT_EQ(S::CleanMiniGameRemainingNum(), 1);
    game.Top()->Pop();
    game.Frames(3);
    EXPECT_TRUE(training->IsFinished());
}

TEST_F(HireScreensTest, ATrainingPaysThoughTheWindowClosesOnItsResult) {
    const ClerkData& clerk = Data::clerkData[FirstOnShift().cl_data_id];
    const int before = clerk.cl_totalExp_;
    const auto training = OpenTraining();
    screen.TapButton(Key::USER1);
    training->world_.CreateGarbage(training->world_.Runner()->Position);
    ASSERT_TRUE(game.Until([&] { return training->IsOnTimeLineFrame(SubFormClerkMission::END); }, 6000));
    // The result has not been touched yet, so the payment has to come from this save.
    SaveManager::GetInstance()->SaveForEnd();
    EXPECT_GT(clerk.cl_totalExp_, before);
    EXPECT_EQ(S::CleanMiniGameRemainingNum(), 1);
}

TEST_F(HireScreensTest, SkippingPaysALittleAndLeavingOrTestingNothing) {
    const store::Opened<screens::LevelUp> reports;
    const ClerkData& clerk = Data::clerkData[FirstOnShift().cl_data_id];
    const int before = clerk.cl_totalExp_;
    OpenTraining();
    screen.Back();
    const auto test = OpenTraining(true);
    // OpenTraining has put the number back to 2, so finding 2 shows that skipping a test run
    // spends nothing.
    screen.TapButton(Key::USER3);
    EXPECT_TRUE(test->IsFinished());
    EXPECT_EQ(S::CleanMiniGameRemainingNum(), 2);

    const auto skipped = OpenTraining();
    screen.TapButton(Key::USER3);
    // before was read ahead of all three runs, so leaving and testing must have paid nothing.
    // Skipping pays 2 for each remaining clerk, 6 for three of them.
    EXPECT_EQ(clerk.cl_totalExp_ - before, 2 * skipped->remainingClerksNum_);
    EXPECT_EQ(S::CleanMiniGameRemainingNum(), 1);
    EXPECT_EQ(S::System::CleanMiniGameBestExp(), 0);
}

TEST_F(HireScreensTest, TheRoadKeepsTheClerkBetweenItsWallsAndSpeedsUp) {
    CleaningWorld world({0});
    for (int frame = 1; world.distance_ < 1300; ++frame) {
        // Renewed in each frame so that the runner is not pushed out on the way.
        world.Runner()->InvincibleFrame = 2;
        // Right is held throughout, and Left joins it in alternate stretches of 90 frames.
        world.Update({.Left = frame / 90 % 2 == 0, .Right = true}, frame);
        const float across = CleaningWorld::IsometricToTopViewX(world.Runner()->Position);
        ASSERT_NEAR(across, CleaningWorld::TopViewCenterX, CleaningWorld::RoadWidth / 2 + 0.01);
        // Whole-number division: 0 up to 199, 1 from 200 and 5 from 1000 on, which the loop passes
        // to see the speed stop rising.
        ASSERT_EQ(world.scrollSpeed_, std::min(world.distance_ / 200, 5));
        // Objects left behind have to be removed, or their number would grow with the distance.
        ASSERT_LT(world.missionObjects_.size(), 30u);
    }
}

TEST_F(HireScreensTest, LitterCountsInTheFrameOfAPushOut) {
    CleaningWorld world({0, 1});
    world.Runner()->InvincibleFrame = 0;
    // Both objects sit on the runner, so a single update has to count the litter, bring in the
    // second clerk and remove the Brugo.
    world.CreateBrugo(world.Runner()->Position);
    world.CreateGarbage(world.Runner()->Position);
    world.Update({}, 1);
    EXPECT_EQ(world.collectedGarbageNum_, 1);
    EXPECT_EQ(world.Runner()->CharaId, 1);
    EXPECT_EQ(std::ranges::count(world.missionObjects_, CleaningWorld::Kind::Brugo,
                                 &CleaningWorld::MissionObject::kind),
              0);
}

}  // namespace
}  // namespace game
