/*
 * Opens the store's main menu and follows its entries to their screens and back, and checks its
 * layout, its new marks, its counters and its remembered column. OpenMenu presses the soft key in
 * the store, and Choose builds on it to reach an entry by id. The menu has a main list and a
 * column of sub rows that is refilled for each main row, so row numbers are looked up at the
 * moment of use. Naming a new store, the manual, the review and sharing are tested here too.
 */
#include "base/text/Language.h"
#include "base/text/TypedText.h"
#include "framework/core/FormManager.h"
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/boot/SubFormStatusBar.h"
#include "game/screens/main/GameForm.h"
#include "game/screens/menu/SubFormGameMenu.h"
#include "game/screens/menu/SubFormManual.h"
#include "game/screens/menu/SubFormNewGame.h"
#include "game/screens/menu/SubFormReview.h"
#include "game/shell/GamePad.h"
#include "game/state/S.h"
#include "game/store/business/MenuState.h"
#include "game/store/business/PRManager.h"
#include "tests/support/game/ScreenDriver.h"
#include "tests/support/game/StoreKit.h"

namespace game {
namespace {

class GameMenuTest : public support::ScreenFixture {
  protected:
    // These are the ids of the two lists, as the driver and GetRect take them.
    static constexpr int kMain = 4, kSub = 10;

    void SetUp() override { game.NewStockedGame(); }
    static PlayerData& Player() { return PlayerData::GetInstance(); }
    bool IsBackInStore() const { return game.Top<GameForm>() != nullptr; }

    Ref<SubFormGameMenuSub> OpenMenu() {
        game.Frames(2);
        // EXPECT is used because a fatal assertion needs a function that returns void. If another
        // form is on top afterwards, the result is null.
        EXPECT_TRUE(game.PressSoft(TfSoftLabel::MENU));
        screen.Settle();
        return game.Top<SubFormGameMenuSub>();
    }
    /// With the whole menu discovered.
    void Choose(int id) {
        Player().menu_find.assign(Player().menu_find.size(), true);
        const auto menu = OpenMenu();
        // Searches again on each call, since choosing a main row replaces subRows_ and would leave
        // an earlier iterator dangling.
        const auto rowOfEntry = [&] {
            return std::ranges::find(menu->subRows_, id, &SubFormGameMenu::Row::id_);
        };
        // Main rows run against the categories: category 4 is row 1. The row is tapped only if the
        // entry isn't listed yet, because a tap on the row of an open column closes it.
        if (rowOfEntry() == menu->subRows_.end()) screen.ChooseRow(kMain, 5 - Data::menuData[id].category_);
        screen.ChooseRow(kSub, static_cast<int>(rowOfEntry() - menu->subRows_.begin()));
    }
};

TEST_F(GameMenuTest, EveryEntryOpensItsScreenWhichLeadsBackToTheStore) {
    // The names lack the common prefix "SubForm", which is added at the comparison.
    const std::pair<MenuData::ID, Text> entries[] = {
        {MenuData::DEVELOP, u"Devlist"},
        {MenuData::ALLIANCE, u"Alliance"},
        {MenuData::PR, u"ProductList"},
        {MenuData::PURCHASE, u"PurchaseSelect"},
        {MenuData::ACHIEVEMENT, u"Achievement"},
        {MenuData::MARZEL, u"MarzelItem"},
        {MenuData::INCOME, u"ConvenienceInfo"},
        {MenuData::ARRANGEMENT, u"ClerkList"},
        {MenuData::CUSTOMERLIST, u"CustomerInfo"},
        {MenuData::SHELFLIST, u"ShelfList"},
        {MenuData::SPRACK, u"SpRackList"},
        {MenuData::MANUAL, u"Manual"},
        {MenuData::SETTING, u"Setting"},
        {MenuData::HIGHSCORE, u"HighScore"},
        {MenuData::SHIFT, u"ClerkAllList"},
        {MenuData::AREA, u"StoreLocation"},
        {MenuData::ITEM_LIST, u"ItemList"},
    };
    for (const auto& [id, name] : entries) {
        Choose(id);
        const Ref<SubFormEx> opened = game.Top<SubFormEx>();
        // When no such screen is on top, the empty name makes this fail with a readable message
        // instead of dereferencing null.
        EXPECT_EQ(opened ? opened->subFormName_ : u"", u"SubForm" + name);
        if (opened) opened->Pop(false);
        // Closing the screen may take some frames, so the return to the store is awaited and not
        // checked at once.
        EXPECT_TRUE(game.Until([&] { return IsBackInStore(); }, 10)) << id;
        game.CloseScreens();
    }
}

TEST_F(GameMenuTest, ItsPanelsAndTheContestsLeadBackToTheStore) {
    // Expects the named screen on top, goes back once and waits for the store, so every panel is
    // held to the same rule.
    const auto leave = [&](const Text& name) {
        EXPECT_EQ(screen.Top().subFormName_, name);
        screen.Back();
        EXPECT_TRUE(game.Until([&] { return IsBackInStore(); }, 10));
    };
    OpenMenu();
    screen.TapButton(Key::USER2);
    leave(u"SubFormAreaGoal");
    OpenMenu();
    screen.ChooseRow(kMain, 0);
    leave(u"SubFormBuild");
    Player().FirstTime(PlayerData::EVENT_ACT_INIT_COMPETITION);
    Choose(MenuData::CONPE);
    leave(u"SubFormCompeSelect");

    game.Resize(854, 480);
    Player().customer_regularBonus_queue_l_ = {0};
    // No main row is tapped here: the menu reopens with the column of the contest entry chosen
    // just before, and that column has seven rows.
    ASSERT_EQ(OpenMenu()->subRows_.size(), 7u);
    game.Frames(12);
    screen.TapButton(CUSTOM_KEY_ID::LOG);
    leave(u"SubFormCustomerLog");
}

TEST_F(GameMenuTest, TheCardCountsTheRegularsWhoWaitForABonus) {
    // Three regulars are needed. Two in the queue leave one to go, and with three the condition is
    // met.
    const std::pair<std::vector<int>, Text> cases[] = {{{0, 1}, u"ボーナスまであと1人"},
                                                       {{0, 1, 2}, u"ボーナス条件を達成しました！"}};
    for (const auto& [queue, text] : cases) {
        Player().customer_regularBonus_queue_l_ = queue;
        OpenMenu();
        EXPECT_TRUE(screen.Shows(text)) << queue.size();
        screen.Back();
    }
}

TEST_F(GameMenuTest, ComesBackWithTheLastColumn) {
    Choose(MenuData::SAVE);
    // Saving runs over several frames, so its message is awaited before the screens are closed.
    ASSERT_TRUE(game.Until([&] { return screen.Shows(u"ゲームセーブ完了"); }));
    game.CloseScreens();
    const auto menu = OpenMenu();
    EXPECT_EQ(menu->subRows_.size(), 4u) << "and never the entry that quits";
    // The column is already open, so choosing its main row again closes it. Leaving in that state
    // also clears the memory for the next opening.
    screen.ChooseRow(kMain, 4);
    EXPECT_FALSE(menu->showSubMenu_);
    EXPECT_EQ(menu->mainRows_[4].buttonFrame_, 1);
    screen.Back();
    EXPECT_FALSE(OpenMenu()->showSubMenu_) << "only when an entry of it was chosen";
    screen.Back();

    Choose(MenuData::MANUAL);
    screen.Back();
    game.Load();
    // The column of the manual is still remembered after loading, so the memory isn't lost with
    // the running game.
    EXPECT_TRUE(OpenMenu()->showSubMenu_);
}

TEST_F(GameMenuTest, StandsClearOfTheClockAndTheCard) {
    constexpr int kCard = 113;
    Player().menu_find.assign(Player().menu_find.size(), true);
    Player().customer_regularBonus_queue_l_ = {0};
    // Covers portrait, square and landscape, because the column may be placed differently in each.
    for (const auto& [width, height] :
         {std::pair{480, 854}, {600, 600}, {800, 600}, {854, 480}, {1120, 480}}) {
        game.Resize(width, height);
        const auto menu = OpenMenu();
        game.Frames(12);
        EXPECT_GT(menu->GetRect(kMain).Y, SubFormStatusBar::CLOCK_HEIGHT) << width;
        // Row 0 is left out because it leads to building and has no column.
        for (int row = 1; row < 5; ++row) {
            screen.ChooseRow(kMain, row);
            game.Frames(6);
            const Rect column = menu->GetRect(kSub), card = menu->GetRect(kCard);
            // The top of the chosen main row: row 2 lies two entry heights below the first.
            const int first = menu->GetRect(kMain).Y, beside = first + row * menu->MAINMENU_HEIGHT;
            EXPECT_LE(column.Bottom(), card.Y) << width << " row " << row;
            // Three places are allowed: level with the first main row, beside the chosen row
            // unless the screen is wider than high, or pushed up against the card. Together with
            // the check before, the last means a gap of 0 to 4 pixels: for a card at 600 the
            // column ends between 596 and 600.
            EXPECT_TRUE(column.Y == first || (height >= width && column.Y == beside) ||
                        column.Bottom() > card.Y - 5)
                << width << " row " << row;
            EXPECT_GT(column.Y, SubFormStatusBar::CLOCK_HEIGHT) << width << " row " << row;
            EXPECT_TRUE(menu->cardFrameY_ == 9 || menu->cardFrameY_ == 47) << "nobody is cut at the waist";
        }
        screen.Back();
    }
}

TEST_F(GameMenuTest, MarksGoOnceTheEntryWasChosen) {
    // Removes marks a new game may carry, so that those set below are the only cause of a change.
    for (ChipModel& model : Data::chipModel)
        model.new_ = false;
    Player().flg_newMark = 0;
    // IsMenuNew reports what the last update found, so data written directly needs this call
    // first.
    GamePad::UpdateMenuNew();
    ASSERT_FALSE(GamePad::IsMenuNew());

    // Two sources are set: a new type under an entry that is hidden, and a bit of flg_newMark for
    // purchasing, which is visible. The mark on the menu therefore comes from purchasing alone.
    Data::typeData[0].SetNew(true);
    Player().menu_find[MenuData::DEVELOP] = false;
    Player().flg_newMark = 1 << MenuData::PURCHASE;
    GamePad::UpdateMenuNew();
    EXPECT_TRUE(GamePad::IsMenuNew());
    EXPECT_TRUE(OpenMenu()->mainRows_[1].showNew_);
    screen.ChooseRow(kMain, 1);
    screen.ChooseRow(kSub, 0);
    screen.Back();
    // No update is called by hand here; choosing the entry has refreshed the mark itself.
    EXPECT_FALSE(GamePad::IsMenuNew()) << "an entry that is still hidden marks nothing";

    Data::typeData[0].SetNew(false);
    Player().pr_find_[0] = true;
    Data::promoteData[0].SetNew(true);
    Player().menu_find[MenuData::PR] = true;
    GamePad::UpdateMenuNew();
    EXPECT_TRUE(GamePad::IsMenuNew());
    Choose(MenuData::PR);
    // Choose discovers the whole menu, which would let other entries bring marks of their own.
    // Hiding all but this one again keeps the result about the campaign.
    Player().menu_find.assign(Player().menu_find.size(), false);
    Player().menu_find[MenuData::PR] = true;
    game.Frames(60);  // the explanation is typed
    screen.PressSoft(SoftLabel::NEXT);
    EXPECT_FALSE(GamePad::IsMenuNew()) << "the news was seen";
}

TEST_F(GameMenuTest, CountsWhatCanBeDone) {
    Player().customer_regularBonus_queue_l_ = {0};
    EXPECT_EQ(OpenMenu()->nextBonusNum_, u"ボーナスまであと2人");

    // Five ideas allow one thing and four allow none; a point adds another, so 5 and 1 make 2.
    for (const auto& [ideas, points, count] : {std::array{4, 0, 0}, {5, 0, 1}, {5, 1, 2}}) {
        S::Idea = ideas, S::Kpoint = points;
        EXPECT_EQ(MenuState::GetCount(MenuData::MARZEL), count);
    }
    PRManager& pr = PRManager::GetInstance();
    // The campaign holds products 0, 1 and 2, and -1 is an empty place.
    pr.productIds[0] = {0, 1, 2, -1};
    pr.SetCurrentPR(-1);
    EXPECT_EQ(MenuState::GetCount(MenuData::PR), 4);
    pr.SetCurrentPR(0);
    S::Rank = 5;
    // Product 0 now has a level equal to the rank, so with this campaign running two of its three
    // products are counted.
    Data::productData[0].lv_ = 5;
    EXPECT_EQ(MenuState::GetCount(MenuData::PR), 2);

    // Plenty of ideas keep the cost from limiting the count. A type with time left on its level-up
    // is already being worked on, so the count falls by one.
    S::Idea = 9999;
    const int types = MenuState::GetCount(MenuData::DEVELOP);
    Data::typeData[0].lvUpTimeLeft_ = 1;
    EXPECT_EQ(MenuState::GetCount(MenuData::DEVELOP), types - 1);
}

TEST_F(GameMenuTest, TheCampaignsCardComesAndGoesWithItsColumn) {
    Player().menu_find[MenuData::PR] = true;
    PRManager::GetInstance().SetCurrentPR(0);
    const auto menu = OpenMenu();
    // The same row is chosen twice: the first time opens the column and shows the card, the second
    // closes both.
    for (const bool isOpen : {true, false}) {
        screen.ChooseRow(kMain, 1);
        EXPECT_EQ(menu->showPR_, isOpen);
    }
}

TEST_F(GameMenuTest, TheTutorialAllowsOnlyBuilding) {
    support::store::Opened<screens::Build> builds;
    const auto menu = screen.Open<SubFormGameMenuSub>(0);
    // None of these inputs may have an effect during the tutorial, escape included. Choosing row 0
    // afterwards is the one that goes through.
    screen.ChooseRow(kMain, 1);
    screen.TapButton(Key::USER2);
    screen.TapButton(CUSTOM_KEY_ID::LOG);
    screen.Keys("escape");
    EXPECT_FALSE(menu->showSubMenu_);
    screen.ChooseRow(kMain, 0);
    EXPECT_EQ(game.Top(), menu);
    // Exactly one request shows that the ignored inputs asked for nothing. It carries the shelf
    // and the tutorial step on to the build menu.
    ASSERT_EQ(builds.size(), 1u);
    EXPECT_EQ(builds[0].modelId, support::store::kShelf);
    EXPECT_EQ(builds[0].tutorialId, 0);
}

TEST_F(GameMenuTest, KeysReachEverything) {
    const auto menu = OpenMenu();
    screen.Keys("down down return");
    ASSERT_EQ(game.Top(), menu);
    EXPECT_TRUE(menu->showSubMenu_);
    EXPECT_THAT(screen.OutOfReach(), testing::IsEmpty());
    screen.Back();
    // The routes differ in how they get to the entry: down the list, sideways into the column, or
    // upwards past the top and round.
    for (const char* way :
         {"down return return", "down return right return", "up up up up return up return"}) {
        OpenMenu();
        screen.Keys(way);
        EXPECT_EQ(screen.Top().subFormName_, u"SubFormPurchaseSelect") << way;
        screen.Back();
        OpenMenu();
        screen.Keys("return");  // its column is open, and the keys are in it
        EXPECT_EQ(screen.Top().subFormName_, u"SubFormPurchaseSelect") << way;
        screen.Back();
        // Opening and leaving without a choice drops the remembered column, so the next route
        // starts from a closed one. Without this its first return would already choose an entry.
        OpenMenu();
        screen.Back();
    }
}

TEST_F(GameMenuTest, KeysReachTheGoalWhereTheCampaignHidesTheLog) {
    game.Resize(800, 600);
    PRManager::GetInstance().SetCurrentPR(0);
    Player().menu_find.assign(Player().menu_find.size(), true);
    const auto menu = OpenMenu();
    screen.ChooseRow(kMain, 1);
    // The card must be showing, otherwise the next check would say nothing about the crowded
    // layout.
    ASSERT_TRUE(menu->showPR_);
    EXPECT_THAT(screen.OutOfReach(), testing::IsEmpty());
}

TEST(NewGame, ANameThatIsConfirmedStaysAsItWasShown) {
    // Needs a game of its own in English, so it doesn't use the fixture, which has already started
    // one.
    support::Game game({.english = true});
    game.NewQuietGame();
    support::ScreenDriver screen(game);
    const auto setup = screen.Open<SubFormNewGameSub>();
    // Opens the name field, types if there is anything to type, confirms and returns the resulting
    // name. Empty text therefore means confirming what the field offers.
    const auto type = [&](const char* text) {
        game.TapValue(Key::_1);
        game.Frames(10);
        if (*text) game.Input(std::string("1 text ") + text);
        game.Frames(3);
        game.Key("return");
        game.Frames(30);
        return setup->userName_;
    };
    EXPECT_EQ(type(""), Language::LT(u"すこやかコンビニ"));
    const Text typed = type("24");
    // Typing appends to the offered name, and AsTyped gives the form in which the field shows it.
    // Confirming that name once more must not convert it a second time.
    EXPECT_EQ(typed, AsTyped(Language::LT(u"すこやかコンビニ") + u"24"));
    EXPECT_EQ(type(""), typed);
}

TEST_F(GameMenuTest, TheManualTurnsItsPagesRound) {
    const auto manual = screen.Open<SubFormManualSub>();
    screen.Keys("left");
    EXPECT_TRUE(screen.Shows(u"このゲームについて"));
    screen.TapButton(Key::_9);
    screen.Keys("right");
    EXPECT_EQ(manual->pageNum_, 1);
    // Turning the wheel by -1 goes from page 1 to 2, and by 1 back to 1. The pointer is moved onto
    // the screen before the wheel turns.
    for (const auto& [turn, page] : {std::pair{-1, 2}, {1, 1}}) {
        game.Input("1 move 240 400\n2 wheel " + std::to_string(turn));
        game.Frames(4);
        EXPECT_EQ(manual->pageNum_, page);
    }
    screen.Back();
    EXPECT_TRUE(IsBackInStore());
}

TEST_F(GameMenuTest, AReviewIsRewardedOnce) {
    support::store::Opened<screens::Event> payments;
    // The recorder isn't cleared between rounds, so the counts add up: declining pays nothing, the
    // first acceptance pays once, and the second adds nothing.
    for (const auto& [key, count] : {std::pair{Key::_1, 0u}, {Key::_0, 1u}, {Key::_0, 1u}}) {
        const auto review = screen.Open<SubFormReviewSub>();
        game.Frames(60);
        screen.TapButton(key);
        EXPECT_TRUE(review->IsFinished());
        ASSERT_EQ(payments.size(), count);
    }
    EXPECT_EQ(payments[0].amount, SubFormReview().GetRewardAmount());
    const auto review = screen.Open<SubFormReviewSub>();
    screen.Keys("escape");
    EXPECT_TRUE(review->IsFinished());
}

TEST_F(GameMenuTest, SharingEndsInTheStore) {
    GameForm& main = GameForm::GetInstance();
    main.ChangeState(GameForm::STATE_SHARE);
    EXPECT_TRUE(screen.Shows(u"撮影"));
    EXPECT_TRUE(game.PressSoft(TfSoftLabel::MODORU));
    EXPECT_TRUE(main.InState(GameForm::STATE_MAIN));

    main.ChangeState(GameForm::STATE_SHARE);
    game.Frames(2);
    // Aims at the middle, 74 above the lower edge: in a game of 480 by 854 that is 240, 780. The
    // place is computed from the game's size so that it fits other sizes as well.
    game.Tap({SubFormEx::GetGameWidth() / 2, SubFormEx::GetGameHeight() - 74});
    EXPECT_TRUE(main.InState(GameForm::STATE_CAPTURE));
}

}  // namespace
}  // namespace game
