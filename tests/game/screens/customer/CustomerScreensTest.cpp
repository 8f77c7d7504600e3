/*
 * Drives the customer list, card, sample list, dream list and log with simulated touches and keys,
 * then checks both what they show and what they write into the game. The tests share no screens,
 * but they work on the global tables in Data and the single PlayerData, which SetUp puts into a
 * known state first. Most tests make customers known with Meet and stock samples with Earn, open a
 * screen through the driver, and read the result from the rows of the screen or from the tables.
 * The central rule they check is that a copy of a sample is either in the player's stock or with
 * one customer, and that moving it keeps both records in step.
 */
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/SubFormDialog.h"
#include "game/screens/customer/SubFormCustomerCard.h"
#include "game/screens/customer/SubFormCustomerCard2.h"
#include "game/screens/customer/SubFormCustomerDreamList.h"
#include "game/screens/customer/SubFormCustomerInfo.h"
#include "game/screens/customer/SubFormCustomerItemList.h"
#include "game/screens/customer/SubFormCustomerLog.h"
#include "game/shell/Screens.h"
#include "game/store/business/SampleRules.h"
#include "game/store/people/HumanManager.h"
#include "tests/support/game/ScreenDriver.h"

namespace game {
namespace {

using testing::ElementsAre;
using Samples = SubFormCustomerItemListSub;
using Customers = SubFormCustomerInfoSub;

class CustomerScreensTest : public support::ScreenFixture {
  protected:
    void SetUp() override {
        game.NewQuietGame();
        // Done after the new game has begun, so that visits and finds come from Meet and Earn
        // alone. A customer left with the flag could turn up in lists that are compared row by
        // row.
        for (CustomerData& customer : Data::customerData)
            customer.SetFlag2(CustomerData::FLAG2_FIRST_VISIT, false);
        // Assigning the present size keeps one entry for each item id, so Earn can still index it.
        // Earn also relies on false here to tell samples it has not yet handed out.
        Player().item_find.assign(Player().item_find.size(), false);
    }

    static PlayerData& Player() { return PlayerData::GetInstance(); }
    // A reference, so that Earn can set the count and the tests can read it later. It counts only
    // the copies in stock: giving one of two to a customer leaves 1.
    static int& Held(const ItemData& item) { return Player().item_procession[item.id_]; }

    /// One who lives anywhere and has so many slots.
    static CustomerData& Meet(int id, int slots = 0) {
        CustomerData& customer = Data::customerData[id];
        Player().customer_find[id] = true;
        // Tests that need a home area overwrite this through the returned reference, as in
        // Meet(1).area_ = here.
        customer.area_ = -1;
        // Sets the new mark as well, so that a test can check that it goes away once the customer
        // has been looked at.
        customer.SetFlag2(CustomerData::FLAG2_FIRST_VISIT | CustomerData::FLAG2_NEW);
        // An entry other than -1 opens the slot of the same index. Meet(1, 2) writes 0 to entries
        // 0 and 1 and leaves the others as they are; fill_n checks no bounds, so slots must not
        // exceed the length.
        std::fill_n(customer.dreamProductIdBought_.begin(), slots, 0);
        return customer;
    }

    /// A sample of that kind that the player didn't have before.
    static ItemData& Earn(int kind, int copies = 1) {
        for (ItemData& item : Data::itemData) {
            // Passing over what is already found makes two calls with the same kind return two
            // different samples, the one earlier in the table first. Tests that address rows by
            // number depend on that order.
            if (item.GetCustomerBonusType() != kind || Player().item_find[item.id_]) continue;
            Player().item_find[item.id_] = true;
            // Sets the stock and the list of holders in one step, so that they agree. With two
            // copies the stock becomes 2 and the holders {-1, -1}, where -1 stands for a copy
            // nobody has.
            item.inUseCustomerId_.assign(Held(item) = copies, -1);
            return item;
        }
        throw std::logic_error("no more samples of that kind");
    }

    // Keeps the order of the rows, so that comparing the result checks the sorting as well as who
    // is listed.
    static std::vector<int> Listed(const Customers& list) {
        std::vector<int> ids;
        for (const auto& row : list.rows_)
            ids.push_back(row.customerId_);
        return ids;
    }

    template <class Screen>
    static Ref<Screen> Top() {
        // Tests false when the top screen is of another kind. Top<SubFormEx>() is therefore used
        // to check that no sub form is left open.
        return support::Game::Top<Screen>();
    }
};

TEST_F(CustomerScreensTest, ASampleGoesFromTheListThroughTheCardToItsSlot) {
    CustomerData& customer = Meet(1, 1);
    // Two copies, so that one is still in stock after the first is given away. Only then does
    // choosing the same row again show that a customer cannot take a second one.
    ItemData& sample = Earn(ItemData::APPEAR_RATE, 2);
    const auto list = screen.Open<Customers>();
    screen.ChooseRow(list->kList, 0);
    const auto card = Top<SubFormCustomerCardSub>();
    ASSERT_TRUE(card);
    EXPECT_TRUE(card->IsOnTimeLineFrame(card->Page2));
    // Kept as text to compare twice: it must differ while the sample is held and be the same again
    // after its removal.
    const Text before = card->appearRate_;

    screen.ChooseRow(124, 0);
    ASSERT_TRUE(Top<Samples>());
    screen.ChooseRow(Samples::kSampleList, 1);
    EXPECT_TRUE(screen.Shows(u"をおすすめした"));
    screen.Tap(49);
    EXPECT_TRUE(card->IsTop());
    // There are four slots and -1 marks an empty one. Only the first was opened by Meet(1, 1).
    EXPECT_THAT(customer.equipItemId_, ElementsAre(sample.id_, -1, -1, -1));
    EXPECT_EQ(Held(sample), 1);
    EXPECT_NE(card->appearRate_, before);

    screen.ChooseRow(124, 0);
    screen.ChooseRow(Samples::kSampleList, 1);
    EXPECT_EQ(Held(sample), 1) << "nobody gets a second copy";
    // Choosing the held sample again has left the list open, so the removal row can be chosen
    // straight away. The copy goes back to stock, 1 to 2, and the rate returns to its old text.
    screen.ChooseRow(Samples::kSampleList, Samples::REMOVE_INDEX);
    EXPECT_TRUE(card->IsTop());
    EXPECT_EQ(Held(sample), 2);
    EXPECT_EQ(card->appearRate_, before);

    // One step back leaves the card and the next leaves the list, after which the customer no
    // longer counts as new.
    screen.Back();
    screen.Back();
    EXPECT_FALSE(Top<SubFormEx>());
    EXPECT_FALSE(customer.isNew());
}

TEST_F(CustomerScreensTest, TheLastCopyIsTakenFromItsHolderByKeys) {
    CustomerData &holder = Meet(1, 1), &taker = Meet(2, 1);
    ItemData &wanted = Earn(ItemData::ENTER_RATE), &old = Earn(ItemData::SPEEDLV);
    // Takes the only copy out of stock, 1 to 0, so that the taker can get it only from the holder.
    // The second call fills the slot of the taker, to see what becomes of the sample that is
    // pushed out.
    SampleRules::AddItemToCustomer(holder, 0, wanted);
    SampleRules::AddItemToCustomer(taker, 0, old);
    const auto samples = screen.Open<Samples>(0, nullptr, taker);
    screen.ChooseRow(Samples::kSampleList, 1);
    EXPECT_TRUE(screen.Shows(u"どちらを外しますか"));
    // Leaving the question must lead back to the first page with nothing moved, so the holder
    // still has the sample.
    screen.Back();
    ASSERT_TRUE(samples->IsTop() && samples->IsOnTimeLineFrame(Samples::Page1));
    EXPECT_EQ(holder.equipItemId_[0], wanted.id_);

    screen.ChooseRow(Samples::kSampleList, 1);
    // Return has to be enough to get through the question. The loop ends when the sample list is
    // no longer on top, and the limit of six keeps a stuck screen from hanging the test.
    for (int presses = 0; presses < 6 && samples->IsTop(); ++presses)
        screen.Keys("return");
    EXPECT_FALSE(Top<Samples>());
    EXPECT_EQ(holder.equipItemId_[0], -1);
    // The copy has changed hands without passing through stock, which stays at 0, while the sample
    // the taker had before is back there with a count of 1.
    EXPECT_THAT(wanted.inUseCustomerId_, ElementsAre(taker.id_));
    EXPECT_EQ(Held(wanted), 0);
    EXPECT_EQ(Held(old), 1);
}

TEST_F(CustomerScreensTest, AnyHolderCanBeChosenByTouch) {
    CustomerData& taker = Meet(4, 1);
    ItemData& wanted = Earn(ItemData::ENTER_RATE, 3);
    // Three copies for three holders leave none in stock, so the screen has to ask which holder
    // gives one up.
    for (const int id : {1, 2, 3})
        SampleRules::AddItemToCustomer(Meet(id, 1), 0, wanted);
    const auto samples = screen.Open<Samples>(0, nullptr, taker);
    screen.ChooseRow(Samples::kSampleList, 1);
    ASSERT_TRUE(samples->IsOnTimeLineFrame(Samples::Page3));
    // Rows count from 0, so row 2 is customer 3. Only that entry changes, {1, 2, 3} to {1, 2, 4}.
    screen.ChooseRow(Samples::kHolderList, 2);
    EXPECT_THAT(wanted.inUseCustomerId_, ElementsAre(1, 2, 4));
    EXPECT_EQ(Held(wanted), 0);
}

TEST_F(CustomerScreensTest, TheKeyThatChoosesASampleDoesNotChooseItsHolderToo) {
    CustomerData& taker = Meet(4, 1);
    ItemData& wanted = Earn(ItemData::ENTER_RATE, 2);
    for (const int id : {1, 2})
        SampleRules::AddItemToCustomer(Meet(id, 1), 0, wanted);
    const auto samples = screen.Open<Samples>(0, nullptr, taker);
    // Row 0 takes a sample off, so the wanted one is in row 1. Right is pressed only until that
    // row is selected, as the selection may already stand there.
    for (int press = 0; press < 3 && samples->GetList(Samples::kSampleList).GetSelectId() != 1; ++press)
        screen.Keys("right");
    screen.Keys("return");
    // If the same press also counted on the holder list, the page would already be gone and a
    // holder would have lost the sample.
    ASSERT_TRUE(samples->IsOnTimeLineFrame(Samples::Page3));
    // Right moves from the first holder to the second, customer 2, and return takes the copy
    // there: {1, 2} becomes {1, 4}.
    screen.Keys("right return");
    EXPECT_THAT(wanted.inUseCustomerId_, ElementsAre(1, 4));
}

TEST_F(CustomerScreensTest, ASampleMayLowerARate) {
    CustomerData& customer = Meet(1, 1);
    ItemData& sample = Earn(ItemData::APPEAR_RATE);
    sample.appearRateAdd_ = -5;
    const auto samples = screen.Open<Samples>(0, nullptr, customer);
    screen.ChooseRow(Samples::kSampleList, 1);
    EXPECT_EQ(samples->rows_[1].itemParamValue_, u"-5%");
    // A loss is written in red with its own minus sign, while a gain has a plus sign and another
    // colour.
    EXPECT_TRUE(samples->appearRate_.EndsWith(u"%<co=255,0,0>-5</co>"));
    // The screens are closed before saving, and the bonus is read from the table after loading, so
    // the negative value has to survive the save with its sign.
    game.CloseScreens();
    game.Save();
    game.Load();
    EXPECT_EQ(Data::customerData[1].itemBonus_[ItemData::APPEAR_RATE], -5);
}

TEST_F(CustomerScreensTest, APageWithoutCustomersOffersNothing) {
    const int here = Player().map_owed_areaId_[0], there = here + 1;
    // Both areas must count as known and opened for the list to have a second page to turn to.
    Player().area_find[there] = true;
    Data::areaData[there].SetFlag2(AreaData::FLAG2_OPEN_HERE_BEFORE);
    Meet(1, 1).area_ = here;
    // A sample in stock and the open slot of customer 1 give the item button a reason to show on
    // the page that does have a customer.
    Earn(ItemData::APPEAR_RATE);
    const auto list = screen.Open<Customers>();
    screen.Keys("down");
    screen.TapButton(Key::_9);
    ASSERT_TRUE(list->rows_.empty());
    EXPECT_FALSE(list->showDreamButton_ || list->showItemButton_);
    // On the empty page no row is there to choose, so neither key may open a card or leave the
    // list.
    screen.Keys("return down return");
    ASSERT_TRUE(list->IsTop());
    screen.TapButton(Key::_8);
    EXPECT_TRUE(list->showDreamButton_ && list->showItemButton_);
}

TEST_F(CustomerScreensTest, AnAreaNeverVisitedLeavesTheListOnItsFirstPage) {
    Meet(1);
    // Customer 1 has no home area, so the list must still open on a page that shows them although
    // the first area lacks its flag.
    Data::areaData[Player().map_owed_areaId_[0]].SetFlag2(AreaData::FLAG2_OPEN_HERE_BEFORE, false);
    EXPECT_THAT(Listed(*screen.Open<Customers>()), ElementsAre(1));
}

TEST_F(CustomerScreensTest, ARowShowsWhatItWouldChange) {
    CustomerData& customer = Meet(1, 2);
    // The order of the two calls matters: strong comes earlier in the table and is expected in row
    // 1.
    ItemData &strong = Earn(ItemData::APPEAR_RATE), &weak = Earn(ItemData::APPEAR_RATE);
    ItemData &rich = Earn(ItemData::ASSETLV), &richer = Earn(ItemData::ASSETLV);
    strong.appearRateAdd_ = 10, weak.appearRateAdd_ = 4, rich.assetLv_ = richer.assetLv_ = 3;
    // Tapping a row only selects it, so the screen shows the change without making it, and going
    // back leaves the customer as before. The returned reference keeps the closed screen readable.
    const auto preview = [&](int row) {
        const auto samples = screen.Open<Samples>(0, nullptr, customer);
        screen.TapRow(Samples::kSampleList, row);
        screen.Back();
        return samples;
    };
    EXPECT_TRUE(preview(1)->appearRate_.EndsWith(u"%<co=204,255,196>+10</co>"));
    SampleRules::AddItemToCustomer(customer, 0, weak);
    // Compared with the sample now in the slot and not with an empty one: 10 - 4 = +6. Row 0 takes
    // the weak sample off, which costs its 4.
    EXPECT_TRUE(preview(1)->appearRate_.EndsWith(u"% <co=204,255,196>+6</co>"));
    EXPECT_TRUE(preview(0)->appearRate_.EndsWith(u"% <co=255,0,0>-4</co>"));
    SampleRules::AddItemToCustomer(customer, 0, rich);
    SampleRules::AddItemToCustomer(customer, 1, richer);
    const auto removal = preview(0);
    // Each of the two samples adds 3, yet the expected pair is 6 and 4, so the second figure is
    // not simply 6 less 3.
    EXPECT_THAT(removal->assetLv_, ElementsAre(6, 4));
    EXPECT_THAT(removal->showLv_, ElementsAre(true, false));
}

TEST_F(CustomerScreensTest, NewSamplesStandFirstAndTheFilterGoesRound) {
    Meet(1, 1);
    Earn(ItemData::APPEAR_RATE);
    const ItemData& fresh = Earn(ItemData::SPEEDLV);
    // The ids given on opening are those to be put first. The fresh sample was earned second, yet
    // it must stand in row 1 and be selected.
    screen.Open(screens::Create(screens::CustomerInfo{Customers::SortByOffer, {fresh.id_}}));
    screen.ChooseRow(Customers::kList, 0);
    screen.ChooseRow(124, 0);
    const auto samples = Top<Samples>();
    EXPECT_EQ(samples->GetList(Samples::kSampleList).GetSelectId(), 1);
    EXPECT_EQ(samples->rows_[1].itemParamText_, fresh.parameterText_);
    // The removal row stays under each filter. Two kinds with one sample each give 1 + 1 = 2 rows
    // twice, and the third press comes round to both samples, 3 rows.
    for (const std::size_t rows : {2, 2, 3}) {
        screen.PressSoft(SoftLabel::KIRIKAE);
        EXPECT_EQ(samples->rows_.size(), rows);
    }
    // Samples, card and list are closed one after another. The order asked for on opening must not
    // replace the player's own.
    for (int screens = 0; screens < 3; ++screens)
        screen.Back();
    EXPECT_EQ(Player().sort_customerList, Customers::SortById);
}

TEST_F(CustomerScreensTest, TheHandOutAsksFirstAndPrefersNewKinds) {
    CustomerData &first = Meet(1, 2), &second = Meet(2, 1), &third = Meet(3, 1);
    // The first customer now holds one speed sample and has one slot free, which is what makes the
    // hand-out prefer the other kind for them.
    SampleRules::AddItemToCustomer(first, 0, Earn(ItemData::SPEEDLV));
    ItemData &speed = Earn(ItemData::SPEEDLV), &entry = Earn(ItemData::ENTER_RATE);
    const auto list = screen.Open<Customers>();
    screen.TapButton(Key::USER2);
    // Going back answers the question with no, so both samples stay in stock.
    screen.Back();
    EXPECT_EQ(Held(speed) + Held(entry), 2);
    screen.TapButton(Key::USER2);
    screen.TapButton(Key::_0);
    // The first customer already has the speed kind and gets the entry sample, so the speed sample
    // goes to the second. Nothing is left for the third, and with empty stock the button
    // disappears.
    EXPECT_EQ(first.equipItemId_[1], entry.id_);
    EXPECT_EQ(second.equipItemId_[0], speed.id_);
    EXPECT_EQ(third.equipItemId_[0], -1);
    EXPECT_EQ(Held(speed) + Held(entry), 0);
    EXPECT_FALSE(list->showItemButton_);
}

TEST_F(CustomerScreensTest, EachAreaListsItsOwnAndTheRegulars) {
    const int here = Player().map_owed_areaId_[0], there = here + 1;
    Player().area_find[there] = true;
    Data::areaData[there].SetFlag2(AreaData::FLAG2_OPEN_HERE_BEFORE);
    Meet(1).area_ = here;
    // The slots differ on purpose: customer 2 has two, customer 4 one, and customers 1 and 3 none.
    // That fits the order 2, 4, 1 after the second change of sorting and 4, 3 on the other page.
    Meet(2, 2).area_ = here;
    Meet(3).area_ = Meet(4, 1).area_ = there;
    // Being a regular puts customer 4 on both pages, though they live in the other area.
    Data::customerData[4].regular_info_ = CustomerData::CUSTOMER_ID_REGULAR;
    const auto list = screen.Open<Customers>();
    EXPECT_THAT(Listed(*list), ElementsAre(1, 2, 4));
    EXPECT_THAT(screen.OutOfReach(), testing::IsEmpty());
    screen.PressSoft(SoftLabel::SORT);
    EXPECT_EQ(Listed(*list).front(), 4);
    screen.PressSoft(SoftLabel::SORT);
    EXPECT_THAT(Listed(*list), ElementsAre(2, 4, 1));
    if (list->pageNum_ == 0) screen.TapButton(Key::_9);
    EXPECT_THAT(Listed(*list), ElementsAre(4, 3));
    EXPECT_FALSE(Data::customerData[1].isNew());
}

TEST_F(CustomerScreensTest, OpenersFollowThePlayerThroughThePages) {
    for (const int id : {1, 2, 3})
        Meet(id);
    const auto list = screen.Open<Customers>();
    screen.ChooseRow(list->kList, 0);
    const auto card = Top<SubFormCustomerCardSub>();
    screen.TapButton(Key::_9);
    // No slot was opened for these customers, so the tap leads to the dreams and not to the
    // samples.
    screen.ChooseRow(124, 0);
    ASSERT_TRUE(Top<SubFormCustomerDreamListSub>()) << "a locked slot tells what opens it";
    // Turns from customer 2 to customer 3 in the dream list. The card beneath has to follow, which
    // its name shows after going back.
    screen.TapButton(Key::_9);
    screen.Back();
    EXPECT_EQ(card->customerName_, Data::customerData[3].nickName_);

    screen.TapButton(Key::USER2);
    game.Frames(90);
    // The two counts are shown as one sum, 600 + 600 = 1,200, so the text also checks the
    // separator.
    Data::customerData[3].buyTypeNum_[17] = Data::customerData[3].buyTypeNum_[18] = 600;
    screen.TapButton(Key::USER1);
    EXPECT_TRUE(screen.Shows(u"1,200回"));
    screen.TapButton(Key::_8);
    screen.Back();
    // Pages and rows count from 0, so 2 is customer 3 on the card and in the list it was opened
    // from.
    EXPECT_EQ(card->pageNum_, 2);
    screen.Back();
    EXPECT_EQ(list->GetList(list->kList).GetSelectId(), 2);
}

TEST_F(CustomerScreensTest, OnlyAnEditedNameIsKept) {
    CustomerData& customer = Meet(1);
    screen.Open(screens::Create(
        screens::CustomerCard{HumanManager::GetInstance().CreateCustomer(0, customer, true)}));
    game.Frames(90);
    // The unedited round comes first, because the flag would stay set after a typed name and the
    // check for false could no longer hold.
    for (const bool types : {false, true}) {
        game.PressSoft(TfSoftLabel::RENAME);
        game.Frames(10);
        if (types) game.Input("1 text Jo");
        game.Frames(3);
        game.Key("return");
        screen.Settle();
        EXPECT_EQ(customer.Check2(CustomerData::FLAG2_CHANGE_NAME), types);
    }
    EXPECT_TRUE(screen.Shows(u"Jo"));
}

TEST_F(CustomerScreensTest, ARegularOffersTheMiniGame) {
    CustomerData& customer = Meet(1);
    customer.regular_info_ = customer.minigameLevel_ = 1;
    Player().flg_game.Set(PlayerData::GAME_MINIGAME_ENABLE);
    Player().product_find.assign(Player().product_find.size(), true);
    const auto card = screen.Open<SubFormCustomerCardSub>(0, CustomerList{&customer});
    EXPECT_THAT(screen.OutOfReach(), testing::IsEmpty());
    screen.TapButton(Key::USER3);
    EXPECT_EQ(screen.Top().subFormName_, u"SubFormMiniGame");
    // Set while the game is on top, as if it had been played. The card takes the button away some
    // frames after the other form has ended, hence the wait.
    customer.SetFlag2(CustomerData::FLAG2_MINIGAME_PLAYED);
    screen.Top().RequestEnd();
    EXPECT_TRUE(game.Until([&] { return !card->showMiniGame_; }));
}

TEST_F(CustomerScreensTest, ARegularBringsFriendsOnceTheirGroupIsFound) {
    const CustomerGroupData& group = Data::customerGroupData[0];
    CustomerData& leader = Meet(group.customer_);
    leader.regular_info_ = CustomerData::CUSTOMER_ID_REGULAR;
    for (const bool found : {false, true}) {
        // The card is opened anew for each round, so it reads this value on opening. Until the
        // group is found, its hour and chance are shown as question marks.
        Player().customerGroup_find_[group.id_] = found;
        const auto card = screen.Open<SubFormCustomerCardSub>(0, CustomerList{&leader});
        EXPECT_EQ(card->showGroup_, found);
        EXPECT_EQ(screen.Shows(u"???頃 ???の確率で集団出現するかも"), !found);
        screen.Back();
    }
}

TEST_F(CustomerScreensTest, DreamsWithAGapKeepTheirMarks) {
    CustomerData& customer = Meet(1);
    // The -1 is a gap that gets no row, so three entries make two rows. The mark of row 1 must
    // come from index 2, where 5 was bought; reading index 1 would lose it.
    customer.dream_ = {0, -1, 1};
    customer.dreamProductIdBought_ = {-1, -1, 5, -1};
    const auto dreams = screen.Open<SubFormCustomerDreamListSub>(customer);
    ASSERT_EQ(dreams->rows_.size(), 2u);
    EXPECT_FALSE(dreams->rows_[0].showStar_);
    EXPECT_TRUE(dreams->rows_[1].showStar_);
    // Only one customer was given, so there is no page to turn to and the result must stay at -1.
    game.Press(Key::MaskOf(Key::_9));
    screen.Back();
    EXPECT_EQ(dreams->result_, -1);
}

TEST_F(CustomerScreensTest, TheLogShowsThisStoresEntriesNewestFirst) {
    const int here = Player().map_owed_areaId_[0];
    // Written oldest first. The entry of the next area is left out, and customer 2, who was not
    // met, keeps a row with id -1. Read backwards that gives 4, -1, 1, and the last row has no
    // entry.
    Player().customer_logInfo_ = {{here, Meet(1).id_, 100, 0, -1, -1},
                                  {here, 2, 100, 99999, -1, -1},
                                  {here + 1, 3, 100, 0, -1, -1},
                                  {here, Meet(4).id_, 1234, 0, -1, 0}};
    const auto log = screen.Open(port::As<SubFormCustomerLogSub>(screens::CreateByName(u"CustomerLog")));
    EXPECT_THAT((std::array{log->rows_[0].customerId_, log->rows_[1].customerId_, log->rows_[2].customerId_,
                            log->rows_[3].customerId_}),
                ElementsAre(4, -1, 1, -1));
    EXPECT_TRUE(screen.Shows(u"---使った"));
    // The row of the unknown customer opens nothing, while row 2 leads to the card of customer 1.
    screen.ChooseRow(4, 1);
    EXPECT_TRUE(log->IsTop());
    screen.ChooseRow(4, 2);
    EXPECT_EQ(Top<SubFormCustomerCardSub>()->customerName_, Data::customerData[1].nickName_);
}

TEST_F(CustomerScreensTest, EmptyScreensCanBeLeft) {
    for (const Ref<TfFormBase>& form : std::vector<Ref<TfFormBase>>{
             Make<Customers>(), Make<Samples>(0, nullptr, Data::customerData[1]),
             Make<SubFormCustomerLogSub>(), screens::CreateByName(u"CustomerRecommended")}) {
        screen.Open(form);
        screen.Keys("down return");
        // The keys may already have closed the form, and then another step back would act on the
        // screen beneath.
        if (form->IsTop()) screen.Back();
        EXPECT_FALSE(Top<SubFormEx>()) << testing::PrintToString(form->ClassName());
    }
}

}  // namespace
}  // namespace game
