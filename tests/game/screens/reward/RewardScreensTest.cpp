/*
 * Plays through the windows that celebrate a rank, sell items and use them on products, then
 * checks which money, ideas, items and levels remain. OpenShop and Shelf cut the stocked game down
 * to a few known items and products, so that a test can work out the result beforehand. Prices,
 * scripts and levels are written straight into the Data tables, mostly before the window that uses
 * them opens. Some tests save and load in the middle of a window to show that a gift or purchase
 * counts exactly once.
 */
#include "game/data/ScriptType.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/SubFormDialog.h"
#include "game/screens/event/SubFormTalk.h"
#include "game/screens/main/GameForm.h"
#include "game/screens/reward/SubFormMarzelItem.h"
#include "game/screens/reward/SubFormMarzelItemConfirm.h"
#include "game/screens/reward/SubFormRankUp.h"
#include "game/screens/reward/SubFormSpReward.h"
#include "game/screens/reward/SubFormUseItem.h"
#include "game/screens/reward/SubFormUseItemConfirm.h"
#include "game/state/S.h"
#include "game/store/StoreRank.h"
#include "game/store/business/ItemShop.h"
#include "game/store/business/ProductUpgrade.h"
#include "game/turn/SaveManager.h"
#include "tests/support/game/ScreenDriver.h"
#include "tests/support/game/StoreKit.h"

namespace game {
namespace {

constexpr int kStock = 3;  // an item for the products of type 0

class RewardScreens : public support::ScreenFixture {
  protected:
    void SetUp() override { game.NewStockedGame(); }
    void TapAnywhere() { game.Tap({10, 300}); }
    static PlayerData& Player() { return PlayerData::GetInstance(); }
    static ItemData& Stock() { return Data::itemData[kStock]; }

    /// A shop with nothing but these.
    Ref<SubFormMarzelItemSub> OpenShop(const std::vector<int>& itemIds, int mode) {
        for (ItemData& item : Data::itemData) {
            // Lifts the rank requirement, so that item_store alone decides what is on offer. An id
            // given twice counts like one given once.
            item.requireRank_ = ItemData::STORE_NONE;
            Player().item_store[item.id_] = std::ranges::count(itemIds, item.id_) > 0;
        }
        Player().marzelBuyMode = mode;
        return screen.Open<SubFormMarzelItemSub>();
    }
    /// With product 0, which the stock raises, and product 1, which it doesn't.
    static Building& Shelf() {
        Building& shelf = *MapManager::GetInstance().GetProductSellingBuilding(0, true).at(0);
        std::ranges::fill(shelf.sellProductId, -1);
        // Slot, product id and type are the same number here. Product 0 has type 0 and product 1
        // has type 1, which is why the stock reaches just one of them.
        for (const int id : {0, 1})
            Data::productData[shelf.sellProductId[id] = id].type_ = id;
        // The pair holds the costs at level 0 and at level 99, with even steps between: (1090 -
        // 100) / 99 = 10 a level. Reaching level 1 costs 110 and level 2 costs 120.
        Data::typeData[0].productLevelUP_cost_ = Data::typeData[1].productLevelUP_cost_ = {100, 1090};
        return shelf;
    }
};

TEST_F(RewardScreens, ARankComesWithSalesAndItsScriptRunsOnClosing) {
    const int rank = S::Rank();
    // Replaces the gifts of the next rank by a single line that puts item 5 on sale, so
    // item_store[5] tells whether the script has run.
    Data::rankingData[rank + 1].execScript_ = {{static_cast<int>(ScriptType::ItemStartSell), 5}};
    StoreRank::RegistRankUpSales(0, 1'000'000);
    ASSERT_TRUE(game.Until([&] { return S::FrameToRankUp() == 59; }));
    // Asked for while the rank is already on its way, so the save has to wait until the window is
    // closed and the script is done.
    GameForm::autoSave_ = true;
    ASSERT_TRUE(game.Until([&] { return !!game.Top<SubFormRankUpSub>(); }));
    const auto party = game.Top<SubFormRankUpSub>();
    game.Frames(12);
    EXPECT_EQ(party->level_, rank + 1);
    TapAnywhere();
    EXPECT_FALSE(party->IsFinished() || Player().item_store[5]);
    EXPECT_TRUE(GameForm::autoSave_) << "a save would hold the rank without its gifts";
    screen.Settle();
    screen.PressSoft(SoftLabel::NEXT);
    EXPECT_TRUE(party->IsFinished() && Player().item_store[5]);
    // The flag is cleared once the save has happened. Windows left open would hold it up, so every
    // try closes them.
    EXPECT_TRUE(game.Until([&] { return game.CloseScreens(), !GameForm::autoSave_; }));
}

TEST_F(RewardScreens, ARanksGiftsComeOnceThoughTheProgramEndsBetweenThem) {
    const auto line = [](ScriptType type, int value) { return std::vector{static_cast<int>(type), value}; };
    // The first line of the rank's script names an event in its second value. That event now gives
    // ideas three times, with a pause before the last, so the program can end between two gifts.
    Data::eventData[Data::rankingData[S::Rank() + 1].execScript_.at(0).at(1)].execsScript_ = {
        line(ScriptType::Idea, 9), line(ScriptType::Idea, 30), line(ScriptType::Delay, 2),
        line(ScriptType::Idea, 100)};
    const std::int64_t ideas = S::Idea();
    StoreRank::Ch_RankUp(-1, true);
    const auto closeNext = [&] {
        game.Until([&] { return !!game.Top<SubFormEx>(); }, 2000);
        const auto window = game.Top<SubFormEx>();
        // The first presses may only hurry a window along, so the key is repeated with 20 frames
        // between until another window or none is on top, nine times at most.
        for (int press = 0; press < 9 && game.Top() == window; ++press)
            game.Frames(20), game.Key("return");
    };
    // Saves and loads with a window open, after closing none, one, two and three more, which
    // interrupts the script at different points.
    for (const int closed : {0, 1, 2, 3}) {
        for (int i = 0; i < closed; ++i)
            closeNext();
        EXPECT_TRUE(game.Until([&] { return !!game.Top<SubFormEx>(); }, 2000)) << closed;
        SaveManager::GetInstance()->SaveForEnd();
        game.Load(2);
    }
    closeNext();
    // 9 + 30 + 100 = 139. A gift lost or given again by a load would change the sum.
    EXPECT_TRUE(game.Until([&] { return S::Idea() == ideas + 139; }));
    EXPECT_FALSE(game.Top<SubFormEx>());
}

TEST_F(RewardScreens, ASpecialProductIsSkippedThenClosed) {
    // The first input completes the show and the second closes it, and here a key and a tap share
    // the work.
    const auto reward = screen.Open<SubFormSpRewardSub>(100000);
    screen.Keys("return");
    EXPECT_FALSE(reward->IsFinished());
    TapAnywhere();
    EXPECT_TRUE(reward->IsFinished());
}

TEST_F(RewardScreens, OneItemIsBoughtWithEachCurrencyOrRefused) {
    // The order matches store_price_type_, so the currency serves as an index below.
    const auto wallet = [] { return std::array<std::int64_t, 3>{S::Money(), S::Idea(), S::Kpoint()}; };
    const auto shop = OpenShop({kStock}, 0);
    Stock().store_price_ = 7;
    for (const int currency : {0, 1, 2}) {
        S::Money = 10, S::Idea = 10, S::Kpoint = 10;
        Stock().store_price_type_ = currency;
        auto expected = wallet();
        expected[currency] = 3;
        // Of 10 the first purchase at 7 leaves 3, which is too little for a second. The refusal
        // must change neither the wallet nor the number held, which grows by one with each
        // currency.
        for (const bool isRefused : {false, true}) {
            screen.ChooseRow(6, 0);
            if (isRefused) {
                ASSERT_TRUE(game.Top<SubFormTalkSub>());
                screen.Top().Pop(false);
            } else {
                screen.TapButton(Key::USER2);
            }
            ASSERT_TRUE(game.Until([&] { return game.Top() == shop; }));
            screen.Settle();
            EXPECT_EQ(wallet(), expected);
            EXPECT_EQ(Player().item_procession[kStock], currency + 1);
        }
    }
    EXPECT_TRUE(Player().item_find[kStock]);
}

TEST_F(RewardScreens, ARefusalWithoutWordsLeavesTheShopUsable) {
    const auto shop = OpenShop({kStock}, 0);
    S::Kpoint = 0;
    // GetRefusal gives the event that explains the refusal. With its script empty no talk opens,
    // and the shop has to be back on top within five frames.
    Data::eventData[ItemShop::GetRefusal(Stock(), 1)].execsScript_.clear();
    screen.ChooseRow(6, 0);
    EXPECT_TRUE(game.Until([&] { return game.Top() == shop; }, 5));

    // The prices above use types 0 to 2. An item with another type isn't offered at all, and as
    // the shop has no other, the offer is empty.
    Stock().store_price_type_ = 9;
    EXPECT_THAT(ItemShop::GetOffer(), testing::IsEmpty());
}

TEST_F(RewardScreens, EachShelfIsAPageAndTheLessonHidesTheItemList) {
    const auto shelves = MapManager::GetInstance().GetShelfList(0);
    std::ranges::fill(shelves.at(1)->sellProductId, -1);
    const auto confirm = screen.Open<SubFormUseItemConfirmSub>(shelves, 0);
    EXPECT_TRUE(confirm->showItemList_);
    screen.TapButton(Key::_8);
    EXPECT_EQ(confirm->pageNum_, 1);
    EXPECT_TRUE(confirm->rows_.at(0).showNoProduct_);

    const auto lesson = screen.Open<SubFormUseItemConfirmSub>(shelves, 0, true);
    // Sent straight to the window instead of through a button. The lesson must open nothing on it,
    // while USER1 below still uses the item.
    lesson->InputKey(Key::SOFT1);
    screen.Settle();
    EXPECT_EQ(game.Top(), lesson);
    screen.TapButton(Key::USER1);
    EXPECT_TRUE(game.Top<SubFormUseItemSub>());
}

TEST_F(RewardScreens, BulkStopsAtWhatCanBeHeldAndPaysOnce) {
    S::Kpoint = 100;
    // A purchase brings two, and 99 is the most that can be held. From 96 the first leads to 98
    // and the second fills up to 99, so more than two purchases make no sense.
    Stock().reward_num_ = 2;
    Player().item_procession[kStock] = 96;
    Stock().SetFlag2(ItemData::FLAG2_NEW_MARZEL);
    Data::itemData[ItemData::MONEY].SetFlag2(ItemData::FLAG2_NEW_MARZEL, false);
    const auto shop = OpenShop({ItemData::MONEY, kStock}, 0);
    screen.TapButton(Key::USER1);
    screen.ChooseRow(6, 0);
    const auto confirm = game.Top<SubFormMarzelItemConfirmSub>();
    EXPECT_THAT(screen.OutOfReach(), testing::IsEmpty());
    if (!screen.Shows(Stock().name_)) screen.TapButton(Key::_9);  // the arrow keys turn the pages, too
    // The window must follow the number held even when it changes from outside. The last value is
    // 96 again, which the count below starts from.
    for (const int held : {95, 96}) {
        Player().item_procession[kStock] = held;
        game.Frames(2);
        EXPECT_EQ(confirm->processNumText_, Concat(held, u"個"));
    }
    // Four taps ask for more than the two purchases that are possible, and the extra ones have no
    // effect.
    for (int tap = 0; tap < 4; ++tap)
        screen.TapButton(Key::_0);
    screen.TapButton(Key::USER1);
    // These inputs arrive while the message of the purchase is up. They must not buy a second
    // time, as the price check below shows.
    game.TapValue(Key::USER1);
    game.TapValue(Key::_9);
    screen.Keys("escape");
    ASSERT_TRUE(game.Until([&] { return !confirm->ShowsPopup(); }));
    EXPECT_EQ(Player().item_procession[kStock], 99);
    EXPECT_EQ(S::Kpoint(), 100 - 2 * Stock().store_price_);
    EXPECT_FALSE(confirm->canBuy_);
    EXPECT_EQ(ItemShop::GetRefusal(Stock(), 1), 52);

    game.Frames(2);
    screen.TapButton(Key::_9);
    screen.Back();
    // Turning the page in the confirmation also moves the selection in the shop's list beneath it.
    EXPECT_EQ(shop->GetList(6).GetSelectId(), 1);
    screen.Back();
    EXPECT_FALSE(Stock().Check2(ItemData::FLAG2_NEW_MARZEL));
}

TEST_F(RewardScreens, APurchaseCountsThoughTheWindowClosesDuringItsMessage) {
    S::Kpoint = 100;
    Player().item_procession[kStock] = 0;
    const int units = ItemShop::GetUnits(Stock());
    OpenShop({kStock}, 0);
    screen.ChooseRow(6, 0);
    // Choosing the row has already bought the item, and just its message is still open. After
    // loading, both the payment and the goods must be there.
    SaveManager::GetInstance()->SaveForEnd();
    game.Load(2);
    EXPECT_EQ(S::Kpoint(), 100 - Stock().store_price_);
    EXPECT_EQ(Player().item_procession[kStock], units);
}

TEST_F(RewardScreens, EmptyShopsAndShelvesCanBeLeft) {
    const auto shop = OpenShop({}, 0);
    screen.Keys("down return");
    screen.Back();
    EXPECT_TRUE(shop->IsFinished());

    Building& shelf = Shelf();
    std::ranges::fill(shelf.sellProductId, -1);
    // With no product on the shelf there is no row to work on, so the keys that change numbers or
    // confirm must do nothing.
    const auto confirm = screen.Open<SubFormUseItemConfirmSub>(std::vector{&shelf}, 0);
    for (const Key::ID key : {Key::_0, Key::_1, Key::_2, Key::_3, Key::USER1})
        confirm->InputKey(key);
    screen.Back();
    EXPECT_TRUE(confirm->IsFinished());
}

TEST_F(RewardScreens, ItemsRaiseTheirTypeUpToTheTop) {
    Building& shelf = Shelf();
    Player().item_find[kStock] = true;
    Player().item_procession[kStock] = 3;
    // Five levels are missing to 99. One item doesn't cover them but two do, so a second tap on
    // the same button is answered with a dialog.
    Data::productData[0].lv_ = 94;
    const auto confirm = screen.Open<SubFormUseItemConfirmSub>(std::vector{&shelf}, 0);
    EXPECT_THAT(screen.OutOfReach(), testing::IsEmpty());
    screen.TapButton(Key::_1);
    EXPECT_EQ(confirm->rows_[0].productToLv_, 99);
    screen.TapButton(Key::_1);
    ASSERT_TRUE(game.Top<SubFormDialogOKSub>()) << "a third would be wasted";
    screen.Back();

    screen.TapButton(Key::USER1);
    const auto result = game.Top<SubFormUseItemSub>();
    game.Frames(150);
    // The result shows the gain first and, after a tap, the level reached. Product 1 has another
    // type, so its row has dashes and its level stays 0.
    EXPECT_EQ(result->rows_.at(0).lvText_, u"+5");
    EXPECT_EQ(result->rows_.at(1).charmText_, u"--");
    TapAnywhere();
    game.Frames(15);
    EXPECT_EQ(result->rows_[0].lvText_, u"99");
    TapAnywhere();
    screen.Settle();
    EXPECT_EQ(game.Top(), confirm);
    EXPECT_EQ(confirm->itemProcess_, 1);
    EXPECT_EQ(Data::productData[1].lv_, 0);
    // Product 0 is at the top and the item doesn't suit product 1, so there is nothing left to
    // raise and a dialog says so.
    screen.TapButton(Key::USER1);
    EXPECT_TRUE(game.Top<SubFormDialogOKSub>());
}

TEST_F(RewardScreens, TheSelectKeyHurriesWhatAnItemDidAndThenClosesIt) {
    const ItemData& money = Data::itemData[ItemData::MONEY];
    const auto result = screen.Open<SubFormUseItemSub>(Shelf(), money, 1, 100);
    // Until the index reaches MAX a press just moves the show on. Closing before that would hide
    // part of what the item did, so the loop fails if it happens.
    while (result->mpoint_index_ != SubFormUseItemSub::MAX) {
        screen.Keys("return");
        ASSERT_FALSE(result->IsFinished());
        game.Frames(2);
    }
    screen.Keys("return");
    EXPECT_TRUE(result->IsFinished());
}

TEST_F(RewardScreens, TheNextChoiceTakesTheLastItemsPlace) {
    Player().item_find[kStock] = true;
    Player().item_procession[kStock] = 1;
    const auto confirm = screen.Open<SubFormUseItemConfirmSub>(std::vector{&Shelf()}, 0);
    screen.TapButton(Key::USER1);
    while (game.Top() != confirm) {
        TapAnywhere();
        game.Frames(15);
    }
    // The one item is used up, so money takes its place. It raises product 1 as well, which the
    // item couldn't.
    ASSERT_TRUE(confirm->showMoneyBox_);
    const std::int64_t money = S::Money;
    screen.TapButton(Key::USER1);
    EXPECT_LT(S::Money(), money);
    EXPECT_EQ(Data::productData[1].lv_, 1);
}

TEST_F(RewardScreens, MoneyRaisesAllAsFarAsItGoes) {
    S::Money = 500;
    screen.Open<SubFormUseItemConfirmSub>(std::vector{&Shelf()}, 0);
    // Asks for more levels than 500 can pay. Two products cost 220 for the first level and 240 for
    // the second, 460 together. A third at 260 is more than the 40 left.
    for (int tap = 0; tap < 3; ++tap)
        screen.TapButton(Key::_1);
    screen.TapButton(Key::USER1);
    screen.Back();
    EXPECT_EQ(S::Money(), 500 - 2 * (110 + 120));
    EXPECT_EQ(Data::productData[1].lv_, 2);
    screen.TapButton(Key::USER1);
    EXPECT_TRUE(game.Top<SubFormTalkSub>());
    EXPECT_EQ(Data::productData[1].lv_, 2);
}

TEST_F(RewardScreens, HugeCostsDontWrapAndAnItemWithoutGainDoesNothing) {
    const Building& shelf = Shelf();
    // Has to follow Shelf, which sets the costs itself. At most 99 levels are possible, so asking
    // for 200 costs 2 * 99 * 1'000'000'000, far beyond 32 bits.
    Data::typeData[0].productLevelUP_cost_ =
        Data::typeData[1].productLevelUP_cost_ = {1'000'000'000, 1'000'000'000};
    EXPECT_EQ(ProductUpgrade(shelf, Data::itemData[ItemData::MONEY]).CalcLevelUpMoney(200), 198'000'000'000);
    // An item that adds no level never brings a product nearer to the top, so the number of uses
    // must come out as 0.
    Stock().addLevel_ = 0;
    EXPECT_EQ(ProductUpgrade(shelf, Stock()).GetMaxItemUseNum(), 0);
    EXPECT_FALSE(ProductUpgrade(shelf, Stock()).IsAnyProductCanLvUp());
}

}  // namespace
}  // namespace game
