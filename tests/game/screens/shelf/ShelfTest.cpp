/*
 * Checks how products are put on shelves and what that costs, first on ShelfEdit alone and then
 * through the windows, by touch, by keys and from templates. The fixture sets up two shelves, one
 * with five rice balls and one with tea. Select opens the choice of products and notes the money,
 * Put changes a slot, and Answer replies to a question. A change shows on the shelf at once but is
 * paid for only on the second page, and leaving before that puts everything back.
 */
#include "base/text/TypedText.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/SubFormDialog.h"
#include "game/screens/event/SubFormTalk.h"
#include "game/screens/main/GameForm.h"
#include "game/screens/shelf/SubFormChipProductSetting.h"
#include "game/screens/shelf/SubFormChipSelectProduct.h"
#include "game/state/S.h"
#include "game/store/map/MapManager.h"
#include "game/turn/SaveManager.h"
#include "tests/support/game/ScreenDriver.h"
#include "tests/support/game/StoreKit.h"

namespace game {
namespace {

namespace store = support::store;
using Selection = SubFormChipSelectProductSub;
using Setting = SubFormChipProductSettingSub;
using testing::ElementsAre;

// The three make a special rack.
constexpr int kRice = 0, kTea = 121, kSnack = 190, kOther = 1;

/// A shelf with a few rice balls left, and a second one with tea.
class ShelfTest : public support::ScreenFixture {
  protected:
    void SetUp() override {
        game.NewQuietGame();
        for (const int id : {kRice, kTea, kSnack, kOther})
            PlayerData::GetInstance().product_find[id] = true;
        // Counts the event as already run, so that completing a special rack isn't its first time
        // in these tests.
        Data::eventData[EventData::INIT_SPCORNER].AddExeCount();
        shelf = &store::PlaceAnywhere(store::kShelf);
        other = &store::PlaceAnywhere(store::kShelf);
        store::Sell(*shelf, {kRice});
        store::Sell(*other, {kTea});
        // Comes after Sell and differs from a full slot, so a test can tell goods that were kept
        // from goods that were bought.
        shelf->stock[0] = 5;
    }
    void Select() {
        selection = screen.Open<Selection>(*shelf->GetMapChip());
        money = S::Money;
    }
    /// -1 takes the product off.
    void Put(int slot, int productId) {
        // Taps the slot only if it isn't the chosen one yet. The row is then found by the
        // product's picture, where -1 stands for the row that takes a product off. The product
        // must be in the list, otherwise the index lies just past its end.
        if (selection->sellProductIndex_ != slot) screen.TapRow(Selection::kSlotList, slot);
        const auto& rows = selection->rows_;
        const int img = productId == -1 ? -1 : Data::productData[productId].img_;
        screen.TapRow(Selection::kProductList,
                      std::ranges::find(rows, img, &Selection::Row::productImg_) - rows.begin());
    }
    void Answer(bool yes) {
        ASSERT_TRUE(game.Top<SubFormDialogSub>());
        screen.TapButton(yes ? Key::_0 : Key::_1);
    }
    // The price of a new product is a single charge plus a full slot of goods: with a charge of
    // 100, a purchase price of 20 and room for 6 that is 100 + 20 * 6 = 220. It reads the current
    // shelf, so it follows when a test swaps the two.
    int Cost(int productId) const {
        const ProductData& product = Data::productData[productId];
        return product.moneyChallenge_ + product.GetPurchase() * shelf->GetMaxStock();
    }
    // True when no window lies above the game form.
    static bool IsInStore() { return support::Game::Top() == AppData::GetInstance().gameForm_; }

    Building *shelf = nullptr, *other = nullptr;
    Ref<Selection> selection;
    std::int64_t money = 0;
};

TEST_F(ShelfTest, NoOrderOfChangesGivesAnythingAway) {
    // The puts run in order. After them firstRow is compared with the first three slots and
    // firstStock with the stock of slot 0.
    struct Case {
        std::vector<std::pair<int, int>> puts;
        std::vector<int> firstRow;
        int firstStock, cost;
        bool swapped;
    };
    const int full = shelf->GetMaxStock();
    // Rice that is taken off or replaced and then put back keeps its five pieces and costs
    // nothing. Putting the snack from slot 1 into slot 0 swaps it with the rice, and it is paid
    // for once. A new product that is taken off again drops out of the price, so the last case
    // pays for the tea alone.
    const Case cases[] = {
        {{{0, kSnack}}, {kSnack, -1, -1}, full, Cost(kSnack), false},
        {{{0, -1}, {0, kRice}}, {kRice, -1, -1}, 5, 0, false},
        {{{0, kSnack}, {0, kOther}, {0, kRice}}, {kRice, -1, -1}, 5, 0, false},
        {{{1, kSnack}, {0, kSnack}}, {kSnack, kRice, -1}, full, Cost(kSnack), true},
        {{{1, kSnack}, {0, kSnack}, {1, -1}}, {kSnack, -1, -1}, full, Cost(kSnack), true},
        {{{1, kSnack}, {2, kTea}, {1, -1}}, {kRice, -1, kTea}, 5, Cost(kTea), false},
    };
    for (const Case& c : cases) {
        ShelfEdit edit(*shelf);
        for (const auto& [slot, product] : c.puts)
            edit.Apply(edit.With(slot, product));
        EXPECT_EQ(std::vector(shelf->sellProductId.begin(), shelf->sellProductId.begin() + 3), c.firstRow);
        EXPECT_EQ(std::tuple(shelf->stock[0], edit.GetTotalPayment(), edit.IsSwapped()),
                  std::tuple(c.firstStock, c.cost, c.swapped));
        // Brings the five rice balls back, which the next case starts from.
        edit.Cancel();
        EXPECT_EQ(shelf->stock[0], 5);
    }
    ShelfEdit edit(*shelf);
    edit.Apply(edit.With(0, -1));
    // Moving rice by taking it off and putting it on elsewhere carries its stock along free of
    // charge.
    edit.Apply(edit.With(2, kRice));
    EXPECT_EQ(std::tuple(shelf->stock[2], edit.GetTotalPayment()), std::tuple(5, 0));
    EXPECT_TRUE(shelf->IsNowProductSetting()) << "it takes the time of a new product";
}

TEST_F(ShelfTest, ClosingTheWindowUndoesWhatIsNotPaid) {
    screen.Open<Setting>(screens::ChipProductSetting{shelf->GetMapChip()});
    screen.TapButton(Key::USER2);
    selection = game.Top<Selection>();
    money = S::Money;
    Put(1, kSnack);
    // The snack already stands on the shelf but isn't paid for. Saving with the window open must
    // record the state before the change, so after loading no shelf sells it.
    SaveManager::GetInstance()->SaveForEnd();
    game.Load(2);
    EXPECT_EQ(S::Money(), money);
    EXPECT_EQ(MapManager::GetInstance().GetSellingProductNum(kSnack), 0);
}

TEST_F(ShelfTest, AChangeIsPaidOnceAndTakesProductsOffTheirOldShelf) {
    screen.Open<Setting>(screens::ChipProductSetting{shelf->GetMapChip()});
    screen.TapButton(Key::USER2);
    selection = game.Top<Selection>();
    ASSERT_TRUE(selection);
    EXPECT_EQ(selection->sellProductIndex_, 1);  // the first empty one
    money = S::Money;
    Put(1, kTea);
    Put(2, kSnack);
    // Rice, tea and snack now fill the first row and make the special rack.
    EXPECT_TRUE(selection->showTopSpRackInfo_);
    selection->InputKey(Key::USER2);  // not on this page
    screen.TapButton(Key::USER1);
    // The question comes because the tea still stands on the other shelf. Answering no stays on
    // the first page, answering yes leads to the second, and neither takes money.
    Answer(false);
    EXPECT_TRUE(selection->IsOnTimeLineFrame(Selection::Page1));
    screen.TapButton(Key::USER1);
    Answer(true);
    EXPECT_EQ(S::Money(), money);
    // The key is sent twice in a row, as from a hasty double press, and the second must not charge
    // again.
    selection->InputKey(Key::USER2);
    selection->InputKey(Key::USER2);
    EXPECT_EQ(S::Money(), money - Cost(kTea) - Cost(kSnack));
    game.Frames(3);
    EXPECT_TRUE(IsInStore());
    EXPECT_THAT(shelf->sellProductId, ElementsAre(kRice, kTea, kSnack, -1, -1, -1));
    EXPECT_TRUE(other->isNoProductSetShelf());
    // The new products take time to set up, which passes only once the windows are closed and the
    // store runs.
    EXPECT_TRUE(game.Until([&] { return !shelf->IsNowProductSetting(); }, 2000));
}

TEST_F(ShelfTest, ASpecialRackIsAnnouncedOnce) {
    Select();
    Put(1, kTea);
    Put(2, kSnack);
    // The announcement has to be over before the rack is broken up and completed again, or the
    // last check would still see the first one.
    ASSERT_TRUE(game.Until([&] { return !selection->showTopSpRackInfo_; }, 100));
    Put(2, -1);
    Put(3, kOther);  // in another row
    Put(2, kSnack);
    EXPECT_FALSE(shelf->spRackIdList_[0].empty());
    EXPECT_FALSE(selection->showTopSpRackInfo_);
}

TEST_F(ShelfTest, CancellingChangesNothing) {
    Select();
    Put(0, kTea);
    screen.TapButton(Key::USER1);
    Answer(true);
    screen.Back();  // to the first page
    // Going back from the first page asks whether to drop the changes. No keeps the tea on the
    // shelf, and yes restores both shelves, the stock and the money.
    screen.Back();
    Answer(false);
    EXPECT_EQ(shelf->sellProductId[0], kTea);
    screen.Back();
    Answer(true);
    EXPECT_TRUE(IsInStore());
    EXPECT_EQ(std::tuple(shelf->sellProductId[0], shelf->stock[0], other->sellProductId[0], S::Money()),
              std::tuple(kRice, 5, kTea, money));
    EXPECT_FALSE(shelf->IsNowProductSetting());
}

TEST_F(ShelfTest, WithoutMoneyProductsCanOnlyBeTakenOff) {
    S::Money = -1;
    Select();
    // The first row takes a product off and costs nothing, so it is left out. The others are
    // marked as too expensive.
    EXPECT_TRUE(std::ranges::all_of(std::span(selection->rows_).subspan(1), &Selection::Row::showNoMoney_));
    Put(1, kSnack);
    EXPECT_FALSE(game.Top<Selection>());  // the refusal
    EXPECT_EQ(shelf->sellProductId[1], -1);
    screen.Top().RequestEnd();
    screen.Settle();
    Put(0, -1);
    // Emptying the shelf is asked about at once. It costs nothing, so once confirmed it stands,
    // and going back needs no further answer.
    Answer(true);
    screen.Back();
    EXPECT_TRUE(IsInStore());
    EXPECT_TRUE(shelf->isNoProductSetShelf());
}

TEST_F(ShelfTest, ATemplateIsLoadedWholeOrNotAtAll) {
    const store::Opened<screens::ShelfTemplate> templates(true);
    // Opens the template window, writes the first template of six slots and closes the window with
    // result 0, as if that template had been chosen. The second template stays empty.
    const auto load = [&] {
        game.PressSoft(SoftLabel::SoftButton(SoftLabel::TEMPLATE));
        PlayerData::GetInstance().template_productId_l = {kSnack, kRice, kTea, -1, -1, -1,
                                                          kOther, -1,    -1,   -1, -1, -1};
        game.Top()->result_ = 0;
        game.Top()->Pop();
        screen.Settle();
    };
    // One short of the price. Rice isn't counted, because it is on the shelf already and just
    // moves to slot 1 with its five pieces. The refusal must leave the whole shelf as it was.
    S::Money = Cost(kSnack) + Cost(kTea) - 1;
    Select();
    load();
    EXPECT_THAT(shelf->sellProductId, ElementsAre(kRice, -1, -1, -1, -1, -1));
    screen.Top().RequestEnd();
    screen.Settle();
    S::Money += 1;
    load();
    EXPECT_THAT(shelf->sellProductId, ElementsAre(kSnack, kRice, kTea, -1, -1, -1));
    EXPECT_EQ(shelf->stock[1], 5);
    EXPECT_FALSE(shelf->spRackIdList_[0].empty());
    EXPECT_FALSE(shelf->showSpRackEffect_) << "only what is put by hand ends with it";
}

TEST_F(ShelfTest, ATemplateCarriesAnArrangementToAnotherShelf) {
    Select();
    screen.PressSoft(SoftLabel::TEMPLATE);
    screen.TapButton(Key::USER1);
    screen.Back();
    screen.Back();

    // From here the helpers work on the shelf with the tea, while the rice to be copied stands on
    // what is now the other one.
    std::swap(shelf, other);
    Select();
    screen.PressSoft(SoftLabel::TEMPLATE);
    screen.TapButton(Key::USER2);
    Answer(true);
    screen.TapButton(Key::USER1);
    // Rice is still on the first shelf, so this question is about taking it off there. Its five
    // pieces don't come along, and the price is that of a full slot.
    Answer(true);
    screen.TapButton(Key::USER2);
    EXPECT_THAT(shelf->sellProductId, ElementsAre(kRice, -1, -1, -1, -1, -1));
    EXPECT_TRUE(other->isNoProductSetShelf());
    EXPECT_EQ(S::Money(), money - Cost(kRice));
}

TEST_F(ShelfTest, AShelfOfDrinksChangesItsLookUntilThatIsCancelled) {
    Select();
    // Tea replaces the rice, so the shelf holds nothing but a drink and takes on its other look.
    Put(0, kTea);
    EXPECT_TRUE(selection->showShelfChangeEffect_);
    ASSERT_TRUE(game.Until([&] { return game.Top<SubFormTalk>() != nullptr; }, 40))
        << "the first time is explained";
    screen.Top().RequestEnd();
    screen.Settle();
    EXPECT_EQ(selection->shelfImgId_, shelf->altImgId_);
    screen.Back();
    Answer(true);
    EXPECT_EQ(shelf->altImgId_, -1);
}

TEST_F(ShelfTest, ItsButtonsLeadToItemsAndOrdersAndBack) {
    PlayerData::GetInstance().menu_find[MenuData::PURCHASE] = true;
    const auto setting = screen.Open<Setting>(screens::ChipProductSetting{shelf->GetMapChip()});
    const std::tuple<Key::ID, int, Text> cases[] = {{Key::USER1, 0, u"SubFormUseItemConfirm"},
                                                    {Key::USER3, 0, u"SubFormPurchaseSelect"},
                                                    {Key::USER3, 1, u"SubFormPurchase"}};
    for (const auto& [key, mode, name] : cases) {
        S::CurrentPurchaseMode = mode;
        screen.TapButton(key);
        // First visits may begin with talks, so up to three of them are closed before the window
        // beneath is checked.
        for (int talks = 0; talks < 3 && screen.Top().ClassName() == u"SubFormTalk"; ++talks) {
            screen.Top().RequestEnd();
            screen.Settle();
        }
        ASSERT_EQ(screen.Top().ClassName(), name);
        // Turning the page in the orders goes on to the other shelf. On return the setting window
        // has followed, so its first slot shows tea instead of rice.
        if (mode == 1) screen.TapButton(screen.Top().keyIdPageRight_);
        screen.Back();
        ASSERT_EQ(game.Top(), setting);
    }
    EXPECT_EQ(setting->slots_[0].productId_, kTea) << "the shelf on which the orders ended";
}

TEST_F(ShelfTest, APrizeIsAnnouncedWhenItStandsOnTheShelf) {
    Data::productData[kSnack].SetFlag2(ProductData::FLAG2_IS_COMPE_SPECIAL_REWARD);
    PlayerData::GetInstance().FirstTime(PlayerData::EVENT_ACT_INIT_NEW_PRODUCT_DEVELOP);
    Select();
    Put(1, kSnack);
    // The first try is dropped before payment and leads straight back to the store without an
    // announcement. The second is paid for, and then the window for new products appears.
    screen.Back();
    Answer(true);
    EXPECT_TRUE(IsInStore());
    Select();
    Put(1, kSnack);
    screen.TapButton(Key::USER1);
    screen.TapButton(Key::USER2);
    EXPECT_EQ(game.Top()->ClassName(), u"SubFormNewProduct");
}

TEST_F(ShelfTest, KeysAloneFillAShelf) {
    Select();
    screen.Keys("down");
    // How many presses lead to a place depends on the layout, so the loops here watch the focus
    // and give up after a few tries. A focus that never arrives then fails a later check.
    for (int i = 0; i < 3 && selection->keyFocus_.GetFocusUId() != Selection::kSlotList; ++i)
        screen.Keys("left");
    screen.Keys("right return");
    EXPECT_EQ(selection->keyFocus_.GetFocusUId(), Selection::kProductList);
    screen.Keys("return");
    // The key takes whichever product has the focus, so the test checks only that the slot is
    // filled and, at the end, that money was spent.
    EXPECT_NE(shelf->sellProductId[1], -1);
    EXPECT_THAT(screen.OutOfReach(), testing::IsEmpty());

    const auto isOnDone = [&] { return selection->keyFocus_.GetFocusUId() == 347; };
    for (int i = 0; i < 8 && !isOnDone(); ++i)
        screen.Keys("down");
    ASSERT_TRUE(isOnDone());
    screen.Keys("return");
    ASSERT_TRUE(selection->IsOnTimeLineFrame(Selection::Page2));
    for (int i = 0; i < 6 && !(selection->keyFocus_.IsVisible && selection->keyFocus_.GetFocusUId() == 384);
         ++i)
        screen.Keys("down");
    screen.Keys("return");
    EXPECT_TRUE(IsInStore());
    EXPECT_LT(S::Money(), money);
}

TEST_F(ShelfTest, ShelvesArePagedAndNamed) {
    const auto setting = screen.Open<Setting>(screens::ChipProductSetting{shelf->GetMapChip()});
    const Text before = shelf->altName_;
    screen.TapButton(Key::_8);
    // Paging has moved the window from the rice shelf to the one with tea, so the new name must go
    // there and leave the first shelf's name alone.
    EXPECT_EQ(setting->slots_[0].productId_, kTea);
    game.PressSoft(TfSoftLabel::RENAME);
    game.Frames(10);
    // Clears the old name before typing, since the new text would otherwise be added to it.
    for (int i = 0; i < 20; ++i)
        game.Key("backspace");
    game.Input("1 text Drinks");
    game.Frames(3);
    game.Key("return");
    screen.Settle();
    EXPECT_EQ(other->altName_, AsTyped(u"Drinks"));
    EXPECT_EQ(shelf->altName_, before);
    EXPECT_TRUE(screen.Shows(u"Drinks"));

    screen.TapRow(Setting::kSlotList, 5);
    // The slot tapped here is chosen in the next window too, and it is still the chosen one after
    // going back.
    EXPECT_EQ(game.Top<Selection>()->sellProductIndex_, 5);
    screen.Back();
    EXPECT_EQ(setting->sellProductIndex_, 5);
    screen.Back();
    EXPECT_TRUE(IsInStore());
}

TEST_F(ShelfTest, ARegisterIsFilledFromATouchOnTheMap) {
    Building& regi = *MapManager::GetInstance().GetCashRegisterList(S::CurrentMapId).at(0);
    const Point at = regi.GetMapChip()->GetCenter();
    // The camera has to stand over the register before its place on the map is converted into a
    // point to tap. Windows that came up meanwhile are closed, or they would receive the tap.
    GameForm::GetCamera().SetCenter(at.X, at.Y);
    game.Frames(10);
    game.CloseScreens();
    game.Frames(2);
    game.Tap(game.ToView(at));
    screen.Settle();
    screen.TapButton(Key::USER1);
    screen.ChooseRow(Setting::kSlotList, 0);
    // Row 0 takes a product off, so row 1 is the first that puts one on. Which one that is gets
    // read from the register and compared again after the setup time.
    screen.TapRow(Selection::kProductList, 1);
    const int product = regi.sellProductId[0];
    ASSERT_NE(product, -1);
    screen.TapButton(Key::USER1);
    screen.TapButton(Key::USER2);
    EXPECT_TRUE(IsInStore());
    const auto isFilled = [&] {
        game.CloseScreens();  // a talk about its special look, during which it waits
        return !regi.IsNowProductSetting();
    };
    EXPECT_TRUE(game.Until(isFilled, 2000));
    EXPECT_EQ(regi.sellProductId[0], product);
}

TEST_F(ShelfTest, WhatHasNoSlotsOpensNothing) {
    // A copier has no slots to fill, so Create returns nothing instead of a window without rows.
    EXPECT_FALSE(
        screens::Create(screens::ChipProductSetting{store::PlaceAnywhere(store::kCopier).GetMapChip()}));
}

}  // namespace
}  // namespace game
