/*
 * Opens the developers' menu from the store with a key and checks its navigation, its commands and
 * its layout previews. Open switches on the global debug flag, gets the menu to the top and then
 * sets page and row directly, so a test can start at any command. The longer tests run through
 * many rows and bring the game back to the store after each.
 */
#include "base/port/Config.h"
#include "framework/world/surfaces/TfGameView.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/ScreenRegistry.h"
#include "game/screens/main/GameForm.h"
#include "game/screens/menu/DebugForm.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "tests/support/game/ScreenDriver.h"

namespace game {
namespace {

class DebugFormTest : public support::GameFixture {
  protected:
    void SetUp() override { game.NewStockedGame(); }

    Ref<DebugForm> Open(int page = 0, int row = 0) {
        // The flag is global and stays on, so a check that the key does nothing without it has to
        // come before the first call.
        Config::DEBUG = true;
        // The store may have something to tell in that very frame.
        for (int tries = 0; tries < 5 && !game.Top<DebugForm>(); ++tries) {
            game.CloseScreens();
            game.Press(Canvas::KEY_0);
        }
        const Ref<DebugForm> menu = game.Top<DebugForm>();
        // Assigning the fields skips the key presses that would otherwise lead to this page and
        // row.
        menu->page_ = page;
        menu->select_ = row;
        return menu;
    }
};

TEST_F(DebugFormTest, IsOnlyThereForDevelopers) {
    game.Press(Canvas::KEY_0);
    EXPECT_TRUE(game.Top<GameForm>());
    Open();
    game.Press(Canvas::KEY_0);
    EXPECT_TRUE(game.Top<GameForm>());
    Open();
    EXPECT_TRUE(game.PressSoft(TfSoftLabel::MODORU));
    EXPECT_TRUE(game.Top<GameForm>());
}

TEST_F(DebugFormTest, PagesRowsAndValuesGoRound) {
    const auto menu = Open();
    // Going left from page 0 visits the pages backwards, so the last count, 29, belongs to page 0
    // again and 34 to page 1. Up from row 0 wraps to the last row, and down wraps back and resets
    // the scroll.
    for (const int rows : {2, 2, 6, 34, 29}) {
        game.Key("left");
        game.Key("up");
        EXPECT_EQ(menu->select_, rows - 1);
        game.Key("down");
        EXPECT_EQ(menu->scrollValue_, 0);
    }
    const std::int64_t money = S::Money;
    EXPECT_TRUE(game.TapValue(TfGameView::VALUE_SELECT | 5));
    game.Key("right");
    EXPECT_EQ(S::Money(), money + 100000);
    menu->select_ = 2;
    game.Key("left");
    EXPECT_EQ(CElapsedTime::GetMonth(), 0);
    game.Key("right");
    EXPECT_EQ(CElapsedTime::GetMonth(), 1);
}

TEST_F(DebugFormTest, TheGameGoesOnAfterEveryCommand) {
    for (const auto& [page, rows] : {std::pair{0, 29}, {1, 34}}) {
        // Row 0 is left out. The trace packs both numbers: 107 is page 1, row 7.
        for (int row = 1; row < rows; ++row) {
            SCOPED_TRACE(page * 100 + row);
            Open(page, row);
            game.Key("right");
            game.Key("return");
            game.Frames(12);
            game.CloseScreens();
            // A command can open further screens after a delay, so they are closed on every
            // attempt until the main form is back in its usual state.
            ASSERT_TRUE(game.Until([&] {
                game.CloseScreens();
                return GameForm::GetInstance().InState(GameForm::STATE_MAIN);
            }));
            game.Steps(5);
            game.Frames(2);
        }
    }
    EXPECT_THAT(PlayerData::GetInstance().product_find, testing::Each(true));
    // A round trip through the save checks that the state left by all those commands can still be
    // stored and read.
    game.Save();
    game.Load();
}

TEST_F(DebugFormTest, PreviewsEveryLayout) {
    for (int id = 0; id < std::ssize(ScreenRegistry::FormEditorNames()); ++id) {
        SCOPED_TRACE(id);
        const auto menu = Open(0, 8);
        DebugForm::formEditorId_ = id;
        game.Key("return");
        // The registry decides what to expect: an id without a form must leave the menu on top.
        const bool exists = ScreenRegistry::GetInstance().MakeFormEditor(id) != nullptr;
        // Those of a contest close again at once, as none is running.
        EXPECT_EQ(game.Top() != menu, exists && id != 24 && id != 25);
        game.Frames(8);
        game.CloseScreens();
        game.Frames(2);
    }
}

}  // namespace
}  // namespace game
