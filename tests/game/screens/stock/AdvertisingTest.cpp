/*
 * Drives the promotion screens with taps and keys and checks what they leave in the promotion
 * manager, the product table and the player's data. Each test starts from the main screen of a
 * stocked store. Open brings up the slots, and Choose goes from a slot to the list of products and
 * back, so a cell can be reached only by way of its slot. The choices live in singletons and
 * shared tables, and the tests read them there as well as on the screen.
 */
#include "game/player/PlayerData.h"
#include "game/screens/stock/SubFormNewProduct.h"
#include "game/screens/stock/SubFormProductList.h"
#include "game/screens/stock/SubFormProductList2.h"
#include "game/state/S.h"
#include "game/store/business/PRManager.h"
#include "tests/support/game/ScreenDriver.h"
#include "tests/support/game/StoreKit.h"

#include <set>

namespace game {
namespace {

class AdvertisingTest : public support::ScreenFixture {
  protected:
    static constexpr int kList = 6;

    void SetUp() override {
        game.NewStockedGame(1);
        S::Rank = 5;
        main = game.Top();
    }
    /// And waits for the explanation.
    Ref<SubFormProductListSub> Open() {
        const auto promotions = screen.Open<SubFormProductListSub>();
        game.Frames(60);
        return promotions;
    }
    /// Returns the product of that cell.
    int Choose(int slot, int cell) {
        // Both screens answer to the same list id, so the first call picks the slot and the second
        // a cell of the list that has opened on top. The product is read in between, because the
        // second choice closes that list.
        screen.ChooseRow(kList, slot);
        const int product = game.Top<SubFormProductList2Sub>()->rows_.at(cell).productId_;
        screen.ChooseRow(kList, cell);
        return product;
    }
    static int Slot(int index) { return PRManager::GetInstance().productIds[0][index]; }

    Ref<TfFormBase> main;
};

TEST_F(AdvertisingTest, AnAdvertisedProductGainsALevelAtMidnight) {
    Open();
    const ProductData& product = Data::productData[Choose(2, 1)];
    EXPECT_EQ(Slot(2), product.id_);
    EXPECT_TRUE(screen.Shows(u"合計費用 2,000円/季節"));
    screen.TapButton(Key::USER1);
    EXPECT_TRUE(screen.Shows(u"0時毎に2,000円かかります"));
    screen.TapButton(Key::USER2);
    EXPECT_EQ(game.Top(), main);

    // The product is a reference into the table, so only the old level needs a copy. The steps run
    // past midnight, when the fee falls due and the level rises.
    const int level = product.lv_;
    game.Steps(support::store::StepsUntilHour(2));
    EXPECT_EQ(product.lv_, level + 1);
}

TEST_F(AdvertisingTest, AProductIsReplacedRemovedAndNeverOfferedTwice) {
    Open();
    // Cell 1 is picked twice for slot 0 and gives two products, since the one in use is not
    // offered again. Once replaced, the first has -1 as its promotion and is back in cell 1 for
    // slot 1.
    const int first = Choose(0, 1), second = Choose(0, 1);
    EXPECT_NE(first, second);
    EXPECT_EQ(Data::productData[first].current_pr_, -1);
    EXPECT_EQ(Choose(1, 1), first);
    Choose(0, SubFormProductList2Sub::REMOVE_INDEX);
    EXPECT_EQ(Slot(0), -1);
    EXPECT_EQ(Slot(1), first);
    EXPECT_EQ(Data::productData[second].current_pr_, -1);
}

TEST_F(AdvertisingTest, TheKeysConfirmTheSummaryOrLeadBackToASlot) {
    const auto promotions = Open();
    Choose(0, 1);
    screen.PressSoft(SoftLabel::NEXT);
    // Two steps up lead from the summary's button to a slot, so return opens the list of products
    // instead of confirming.
    screen.Keys("up up return");
    ASSERT_TRUE(game.Top<SubFormProductList2Sub>());
    screen.Back();
    ASSERT_EQ(game.Top(), promotions);
    screen.Keys("down return");
    EXPECT_EQ(game.Top(), main);

    Open();
    screen.PressSoft(SoftLabel::NEXT);
    screen.Keys("return");
    EXPECT_EQ(game.Top(), main);
}

TEST_F(AdvertisingTest, ThePageThatIsShownIsTheChosenPromotion) {
    PlayerData::GetInstance().pr_find_[2] = true;
    Data::promoteData[0].SetNew(true);
    Data::promoteData[2].SetNew(true);
    Open();
    const int product = Choose(0, 1);
    screen.TapButton(Key::_9);
    game.Frames(60);
    // One turn of the page selects promotion 2, so a page number is not a promotion id. The
    // product chosen before the turn moves along to the new promotion.
    EXPECT_EQ(PRManager::GetInstance().GetSelectedPR(0), 2);
    EXPECT_EQ(Data::productData[product].current_pr_, 2);
    const int added = Choose(3, 1);
    EXPECT_EQ(Slot(3), added);
    EXPECT_EQ(Data::productData[added].current_pr_, 2);
    EXPECT_EQ(PRManager::GetInstance().GetSelectedPR(0), 2);
    game.Frames(60);
    // A value other than 0, so that the 0 found below proves that leaving the summary restarted
    // the count.
    PRManager::GetInstance().elapsedMonth_ = 3;
    screen.PressSoft(SoftLabel::NEXT);
    EXPECT_TRUE(screen.Shows(u"2件の商品を宣伝します。"));
    screen.Keys("escape");
    EXPECT_EQ(game.Top(), main);
    EXPECT_EQ(PRManager::GetInstance().elapsedMonth_, 0);
    EXPECT_TRUE(Data::promoteData[0].isNew());
    EXPECT_FALSE(Data::promoteData[2].isNew());
    EXPECT_EQ(Open()->pageNum_, 1);
}

TEST_F(AdvertisingTest, TheChoicePutsWhatIsOnSaleFirstAndFiltersByType) {
    Open();
    screen.Keys("down return");
    const auto choice = game.Top<SubFormProductList2Sub>();
    ASSERT_TRUE(choice);
    EXPECT_FALSE(choice->rows_.at(1).showNoSetting_);
    EXPECT_TRUE(choice->rows_.back().showNoSetting_);
    // False sorts before true, so products on sale must come first. The two checks above make sure
    // that both values occur.
    EXPECT_TRUE(std::ranges::is_sorted(choice->rows_, {}, &SubFormProductList2::Row::showNoSetting_));

    const auto types = [&] {
        std::set<int> shown;
        for (const auto& row : choice->rows_) {
            if (row.HasProduct()) shown.insert(Data::productData[row.productId_].type_);
        }
        return shown;
    };
    const std::set<int> all = types();
    EXPECT_GT(all.size(), 2u);
    std::set<int> seen;
    // One press of the key per kind goes through them all, and one more returns to the unfiltered
    // list.
    const auto kinds =
        std::ranges::count(Data::typeData, TypeData::IDEA_CATEGORY_PRODUCT, &TypeData::ideaCategory_);
    for (int kind = 0; kind < kinds; ++kind) {
        screen.PressSoft(SoftLabel::KIRIKAE);
        std::set<int> shown = types();
        // A kind may have nothing to show, hence at most one type. The size is checked before the
        // merge, which moves the elements out of the set.
        EXPECT_LE(shown.size(), 1u);
        seen.merge(shown);
    }
    EXPECT_EQ(seen, all);
    screen.PressSoft(SoftLabel::KIRIKAE);
    EXPECT_TRUE(screen.Shows(u"全て"));
}

TEST_F(AdvertisingTest, WithoutAnyPromotionNothingIsChosenAndItCanBeLeft) {
    PlayerData::GetInstance().pr_find_.assign(Data::promoteData.Size(), false);
    const auto promotions = Open();
    screen.TapRow(kList, 0);
    EXPECT_EQ(game.Top(), promotions);
    screen.PressSoft(SoftLabel::NEXT);
    EXPECT_EQ(game.Top(), main);
}

TEST_F(AdvertisingTest, ATapOrTheSelectKeyClosesTheNewProduct) {
    screen.Open<SubFormNewProductSub>(0);
    screen.Tap(17);
    EXPECT_EQ(game.Top(), main);
    screen.Open<SubFormNewProductSub>(0);
    screen.Keys("return");
    EXPECT_EQ(game.Top(), main);
}

}  // namespace
}  // namespace game
