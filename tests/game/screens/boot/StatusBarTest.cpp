/*
 * Checks how gains count up in the status bar, how popups wait behind a dialog, and where the
 * counters stand beside a window. A gain handed to AppData is played by Gains::Step() and booked
 * in S at the end of its run, while the bar refreshes its texts in UpdateInfo(). The tests
 * therefore set the balances first, advance by an exact number of steps, and then compare bar and
 * state.
 */
#include "framework/world/surfaces/TfGameView.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/Gains.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/SubFormDialog.h"
#include "game/screens/boot/SubFormStatusBar.h"
#include "game/screens/develop/SubFormDevlist.h"
#include "game/state/S.h"
#include "tests/support/game/ScreenDriver.h"

namespace game {
namespace {

class StatusBarTest : public support::ScreenFixture {
  protected:
    StatusBarTest() { game.NewQuietGame(); }

    // Moves the gains on without running frames. One refresh after the loop is enough, as the bar
    // is read only afterwards.
    void Step(int times) {
        for (; times > 0; --times)
            Gains::Step();
        bar->UpdateInfo();
    }

    Ref<SubFormStatusBarSub> bar = Make<SubFormStatusBarSub>();
};

TEST_F(StatusBarTest, GainsStandFlowInAndAreBookedOneAfterTheOther) {
    S::Money = -100;
    S::Idea = 5'000'000'000;
    AppData::AddMoney(1500, true);
    AppData::AddMoney(30, true);
    AppData::AddIdea(7, true);
    Step(17);
    EXPECT_EQ(std::tuple(bar->money_.text, bar->money_.offsetText),
              std::tuple(Text(u"-100"), Text(u"1,500円")));
    EXPECT_EQ(bar->GetMoneyColor(), Color(234, 52, 52));
    // After 30 steps 1,300 of the 1,500 have moved across: -100 + 1,300 = 1,200, with 200 still to
    // come. S::Money keeps -100 until step 31 books the whole sum.
    Step(13);
    EXPECT_EQ(std::tuple(bar->money_.text, bar->money_.offsetText),
              std::tuple(Text(u"1,200"), Text(u"200円")));
    EXPECT_EQ(S::Money(), -100);
    Step(1);
    EXPECT_EQ(std::tuple(S::Money(), bar->ideaPoint_.text), std::tuple(1400, Text(u"5,000,000,007")));
    // The second gain needs 31 steps of its own, 1,400 + 30 = 1,430; one step later the offset
    // disappears.
    Step(31);
    EXPECT_EQ(S::Money(), 1430);
    Step(1);
    EXPECT_FALSE(bar->money_.showOffset);
}

TEST_F(StatusBarTest, UnderADialogMoneyCountsOnAndPopupsWait) {
    PlayerData& player = PlayerData::GetInstance();
    const std::int64_t money = S::Money;
    screen.Open<SubFormDialogOKSub>(u"OK");
    AppData::AddMoney(10, true);
    player.AddCustomerDreamPopup(0, 0, 1);
    player.AddPlayerGarbagePopup(2, -1, 5);
    player.AddPlayerGarbagePopup(0, 1, 1);
    game.Frames(130);
    EXPECT_EQ(S::Money(), money + 10);

    // With the dialog gone the popups may start, the dream and the points first, the item later.
    screen.TapButton(Key::_0);
    EXPECT_TRUE(screen.Shows(u"達成") && screen.Shows(u"5ポイントをゲット！"));
    game.Frames(55);
    EXPECT_TRUE(screen.Shows(Data::itemData[1].name_ + u"をゲット！"));
    game.Frames(65);
    EXPECT_FALSE(screen.Shows(u"達成"));
    EXPECT_TRUE(player.dream_popup_l_.empty() && player.garbage_popup_l_.empty());
}

TEST_F(StatusBarTest, ShowsIdeasAndPointsBesideAWindowThatSpendsThem) {
    constexpr int kWindow = 3, kCounter = 40, kNumber = 15;  // wide, and where its number begins
    for (const auto& [width, height] : {std::pair{540, 960},
                                        {480, 800},
                                        {800, 600},
                                        {1280, 720},
                                        {1280, 800},
                                        {1440, 960},
                                        {1120, 800},
                                        {1120, 740},
                                        {900, 900},
                                        {700, 740}}) {
        game.Resize(width, height);
        const auto list = screen.Open<SubFormDevlistSub>();
        game.Frames(20);
        const Rect window = list->GetRect(kWindow);
        // The idea counter is placed from the right edge: at a width of 240 and an idea x of 0,
        // its number begins at 240 - 40 + 0 + 15 = 215.
        const int x = TfGameView::GameSize().Width - kCounter + bar->GetIdeaX() + kNumber;
        EXPECT_TRUE(x >= window.Right() || bar->GetCountersY() + kNumber <= window.Y)
            << width << "x" << height << ": " << x << " and " << bar->GetCountersY();
        game.CloseScreens();
    }
}

}  // namespace
}  // namespace game
