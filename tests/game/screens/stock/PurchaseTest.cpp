/*
 * Follows goods from an order to their arrival: emergency restocking of one shelf, the automatic
 * addition, and quantities set by hand in the list or on a shelf's own page. Stock must run first
 * in tests that use shelves, because it starts the game and fills the shelf list that the helpers
 * and checks index. The screens write to the shelves and to the global state, and AwaitTruck then
 * plays the game until the delivery shows up. Prices, money and quantities are set right beside
 * their limits, so that one step too many or one yen too few shows.
 */
#include "framework/world/Camera.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/SubFormDialog.h"
#include "game/screens/main/GameForm.h"
#include "game/screens/stock/SubFormHowToPurchase.h"
#include "game/screens/stock/SubFormInstock.h"
#include "game/screens/stock/SubFormInstockConfirm.h"
#include "game/screens/stock/SubFormPurchase.h"
#include "game/screens/stock/SubFormPurchaseList.h"
#include "game/screens/stock/SubFormPurchaseSelect.h"
#include "game/state/S.h"
#include "game/store/map/Purchasing.h"
#include "tests/support/game/ScreenDriver.h"
#include "tests/support/game/StoreKit.h"

namespace game {
namespace {

class PurchaseTest : public support::ScreenFixture {
  protected:
    static constexpr int kList = 4;

    void Stock(int count = 3) {
        game.NewStockedGame(count);
        // The sorted order is that of the rows on the screen, so shelves[n] belongs to row n. The
        // common quantity of 100 makes a change of 10 in any row stand out.
        shelves = MapManager::GetInstance().GetShelfListSorted(S::CurrentMapId);
        for (Building* shelf : shelves)
            shelf->monthly_purchase_ = 100;
    }
    // The place is worked out from the row's number and tapped whether or not the row is in view.
    // One tap changes the quantity by 10.
    void TapArrow(int row, bool more) {
        const Point middle = screen.RowPlace(kList, row);
        game.Tap({middle.X + (more ? 101 : 28), middle.Y - 5});
        screen.Settle();
    }
    /// In the middle of the view, with nothing on display or in the back room, at 85 a unit.
    Building& DryShelf() {
        Building& shelf = *shelves.at(0);
        // A later tap on the shelf needs it inside the view, so the camera is moved there first.
        const Point center = shelf.GetMapChip()->GetCenter();
        GameForm::GetCamera().SetCenter(center.X, center.Y);
        std::ranges::fill(shelf.stock, 0);
        std::ranges::fill(shelf.purchase, 85);
        shelf.monthly_restockLeft_ = 0;
        // The empty shelf has to be noticed before the screens are closed. Otherwise the remark
        // would come up later, on top of the screen under test.
        game.Frames(3);
        game.CloseScreens();  // the secretary remarks on it
        return shelf;
    }
    /// Until the truck has filled the empty back room of that shelf; what it brought.
    int AwaitTruck(Building& shelf) {
        // The mark of -1 is set after midnight has passed, so that a number from an earlier
        // delivery is not taken for this one. If no truck comes within 3000 steps, -1 is returned.
        game.Steps(support::store::StepsUntilHour(0) + 1);
        shelf.monthly_deliveredPurchase_ = -1;
        for (int i = 0; i < 3000 && shelf.monthly_deliveredPurchase_ == -1; ++i)
            game.Steps(1);
        return shelf.monthly_deliveredPurchase_;
    }

    std::vector<Building*> shelves;
};

TEST_F(PurchaseTest, AnEmergencyRestockIsPaidOnce) {
    Stock();
    Building& shelf = DryShelf();
    const auto main = game.Top();
    // Enough for two restocks, so a second payment would succeed and be seen. For 100 units at 85
    // the goods are worth 8,500, and the emergency price is one and a half times that, 12,750.
    S::Money = 2 * 12750;
    game.Tap(game.ToView(shelf.GetMapChip()->GetCenter()));
    screen.Settle();
    ASSERT_TRUE(game.Top<SubFormInstockSub>());
    EXPECT_TRUE(screen.Shows(u"12,750円"));
    // The place is kept from before the first tap, since the offer has given way to the notice
    // when both taps are done.
    const Rect button = screen.Top().GetRect(6);
    for (int tap = 0; tap < 2; ++tap)
        game.Tap({button.X + 90, button.Y + 20});
    EXPECT_EQ(S::Money(), 12750);
    EXPECT_EQ(shelf.monthly_restockLeft_, 100);
    const auto notice = game.Top<SubFormInstockConfirmSub>();
    ASSERT_TRUE(notice);

    // The window has to come to rest before its reach is tested. A tap 50 above its edge still
    // closes it, one at the top of the screen does not.
    ASSERT_TRUE(game.Until([&] { return notice->isFixed_; }));
    game.Frames(5);
    game.Tap({120, 10});
    game.Frames(30);
    EXPECT_EQ(game.Top(), notice) << "too far from the window";
    const Rect window = notice->GetRect(3);
    game.Tap({window.X + 100, window.Y - 50});
    EXPECT_TRUE(game.Until([&] { return game.Top() == main; }, 30));
}

TEST_F(PurchaseTest, AnEmergencyRestockIsRefusedWithoutTheMoneyOrWhenBarred) {
    Stock();
    Building& shelf = DryShelf();
    S::Money = 12749;
    const auto offer = screen.Open<SubFormInstockSub>(&shelf);
    screen.TapButton(Key::_0);
    EXPECT_NE(game.Top(), offer) << "the secretary says why";
    // The remark may take several presses. Return is pressed only while something covers the
    // offer, so that it does not reach the offer itself.
    ASSERT_TRUE(game.Until(
        [&] {
            if (game.Top() != offer) game.Key("return");
            return game.Top() == offer;
        },
        60));

    // Exactly the price this time, so the refusal can come only from the flag.
    S::Money = 12750;
    shelf.flag_.Set(Building::FLAG_MONTHLY_EMERGENCY_PURCHASE);
    screen.TapButton(Key::_0);
    EXPECT_TRUE(game.Top<SubFormDialogOKSub>());
    EXPECT_EQ(S::Money(), 12750);
    EXPECT_EQ(shelf.monthly_restockLeft_, 0);
}

TEST_F(PurchaseTest, TheOfferLeadsToTheShelf) {
    Stock();
    support::store::Opened<screens::ChipProductSetting> opened(true);
    const auto offer = screen.Open<SubFormInstockSub>(shelves[1]);
    const Rect button = offer->GetRect(4);
    game.Tap({button.X + 90, button.Y + 20});
    ASSERT_EQ(opened.size(), 1u);
    EXPECT_EQ(opened[0].mapChip, shelves[1]->GetMapChip());
    EXPECT_TRUE(offer->IsFinished());
}

TEST_F(PurchaseTest, TheAutomaticAdditionHasLimitsAndComesWithTheTruck) {
    Stock();
    // Two presses from -90 end at -100, and further down one press from 990 ends at 1000, so both
    // starts lie close to a limit.
    S::AutoPurchaseAdditionNum = -90;
    screen.Open<SubFormPurchaseSelectSub>();
    EXPECT_THAT(screen.OutOfReach(), testing::IsEmpty());
    for (int tap = 0; tap < 2; ++tap)
        screen.TapButton(Key::_2);
    EXPECT_TRUE(screen.Shows(u"-100個"));
    screen.Back();
    EXPECT_EQ(S::AutoPurchaseAdditionNum(), -100);

    S::AutoPurchaseAdditionNum = 990;
    S::CurrentPurchaseMode = PurchaseMode::Manual;
    const auto select = screen.Open<SubFormPurchaseSelectSub>();
    screen.TapButton(Key::_3);
    screen.Tap(24);
    EXPECT_NE(game.Top(), select);
    EXPECT_EQ(S::CurrentPurchaseMode(), PurchaseMode::Auto);
    EXPECT_EQ(S::AutoPurchaseAdditionNum(), 1000);
    // The 100 set by hand could not explain so much, so the addition of 1000 must have gone into
    // the order.
    EXPECT_GT(AwaitTruck(*shelves[0]), 700);
}

TEST_F(PurchaseTest, WhatIsSetByHandComesWithTheTruck) {
    Stock();
    const auto select = screen.Open<SubFormPurchaseSelectSub>();
    screen.TapButton(Key::_1);
    const auto list = game.Top<SubFormPurchaseListSub>();
    ASSERT_TRUE(list);
    EXPECT_EQ(S::CurrentPurchaseMode(), PurchaseMode::Manual);
    TapArrow(1, true);
    screen.Back();
    EXPECT_EQ(shelves[1]->monthly_purchase_, 110) << "a change stays";

    // The list is opened again on what the first visit left: 110 becomes 120 in row 1, and row 2
    // goes from 100 to 90.
    screen.TapButton(Key::_1);
    TapArrow(1, true);
    TapArrow(2, false);
    EXPECT_EQ(shelves[0]->monthly_purchase_, 100);
    EXPECT_EQ(shelves[1]->monthly_purchase_, 120);
    EXPECT_EQ(shelves[2]->monthly_purchase_, 90);

    screen.PressSoft(SoftLabel::HELP);
    EXPECT_TRUE(game.Top<SubFormHowToPurchaseSub>());
    screen.Back();
    screen.TapButton(Key::USER1);
    EXPECT_EQ(game.Top(), select);
    screen.Back();
    EXPECT_EQ(AwaitTruck(*shelves[1]), 120);
}

TEST_F(PurchaseTest, TheListIsWorkedByKeysWithinItsLimits) {
    Stock();
    shelves[0]->monthly_purchase_ = 5;
    shelves[1]->monthly_purchase_ = 9990;
    // At the limit of 10,000 units this makes 10,000,000,000, far more than 32 bits can hold. The
    // text looked for below is its beginning.
    std::ranges::fill(shelves[1]->purchase, 1'000'000);
    const auto list = screen.Open<SubFormPurchaseListSub>();
    // One step down from 5 stops at 0 instead of -5, and two steps up from 9990 stop at 10000.
    screen.Keys("down left left down right right return");
    EXPECT_EQ(game.Top(), list);
    EXPECT_EQ(shelves[0]->monthly_purchase_, 0);
    EXPECT_EQ(shelves[1]->monthly_purchase_, 10000);
    EXPECT_TRUE(screen.Shows(u"10,000,0")) << "a total beyond 32 bits";

    screen.TapButton(Key::_8);
    EXPECT_TRUE(screen.Shows(u"本日売上"));
    EXPECT_FALSE(screen.Shows(u"陳列合計"));
    screen.Keys("up right");
    EXPECT_TRUE(screen.Shows(u"陳列合計")) << "beside the button the keys turn the page";
    screen.Keys("left");
    EXPECT_TRUE(screen.Shows(u"本日売上"));
    EXPECT_EQ(shelves[0]->monthly_purchase_, 0);
    screen.Keys("down down down down");
    EXPECT_THAT(screen.OutOfReach(), testing::Not(testing::Contains(20)));
}

TEST_F(PurchaseTest, ScreensWithoutShelvesCanBeLeft) {
    game.NewQuietGame();
    const auto main = game.Top();
    screen.Open<SubFormPurchaseListSub>();
    screen.Keys("right left down");
    screen.Back();
    EXPECT_EQ(game.Top(), main);

    // A request without a shelf must leave no screen behind, be it an index of -1 with an empty
    // list or a null shelf.
    screens::Open(screens::Purchase{-1, {}});
    screens::Open(screens::Instock{nullptr});
    game.Frames(5);
    EXPECT_EQ(game.Top(), main);
}

TEST_F(PurchaseTest, AShelfsQuantityCountsOnlyOnceItIsConfirmed) {
    Stock();
    const auto page = screen.Open<SubFormPurchaseSub>(1, shelves);
    screen.TapButton(Key::USER1);
    EXPECT_TRUE(screen.Shows(u"確定"));
    // Turning the page drops the pending change: the confirming label goes and the shelf keeps its
    // 100.
    screen.TapButton(Key::_9);
    EXPECT_FALSE(screen.Shows(u"確定"));
    EXPECT_EQ(shelves[1]->monthly_purchase_, 100);

    screen.TapButton(Key::USER2);
    EXPECT_THAT(screen.OutOfReach(), testing::IsEmpty());
    // The page number is assigned before the call, so the screen already stands on shelf 2 when it
    // is told.
    page->OnChangedPage(page->pageNum_ = 2);
    screen.TapButton(Key::USER2);
    screen.TapButton(Key::USER3);
    EXPECT_EQ(shelves[2]->monthly_purchase_, 90);
    screen.Back();
    EXPECT_EQ(page->result_, 1002);
}

TEST_F(PurchaseTest, InAScrolledListAnArrowChangesOnlyItsOwnRow) {
    Stock();
    for (int more = 0; more < 4; ++more)
        support::store::PlaceAnywhere(support::store::kShelf).monthly_purchase_ = 100;
    // The list is fetched again because the new shelves are sorted in among the old ones, and row
    // numbers must match once more.
    shelves = MapManager::GetInstance().GetShelfListSorted(S::CurrentMapId);
    ASSERT_EQ(shelves.size(), 7u);
    const auto list = screen.Open<SubFormPurchaseListSub>();
    // Going to the last of seven rows scrolls the list, which puts row 1 above the visible part
    // while rows 2 and 5 stay in it.
    screen.TapRow(kList, 6);
    game.Frames(30);
    TapArrow(5, true);
    TapArrow(2, false);
    TapArrow(1, true);  // out of sight, where the arrow for the next page is
    EXPECT_TRUE(screen.Shows(u"本日売上"));
    screen.Tap(20);
    EXPECT_NE(game.Top(), list);
    for (int row = 0; row < 7; ++row)
        EXPECT_EQ(shelves[row]->monthly_purchase_, row == 5 ? 110 : row == 2 ? 90 : 100) << row;
}

}  // namespace
}  // namespace game
