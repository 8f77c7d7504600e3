/*
 * Sets up a building in a running store, lets the game act on it and checks the result. Each test
 * starts a new game with one small shelf at column 4, row 2, writes the fields it needs directly
 * and then calls the game's own steps. What comes out is read from the building or from what it
 * feeds: the player's record, the lists of the map and the chip it stands on.
 */
#include "game/store/map/MapManager.h"
#include "tests/game/store/map/Stores.h"

namespace game::stores {
namespace {

using testing::ElementsAre;

class BuildingTest : public support::GameFixture {
  protected:
    Building& Begin() {
        game.NewQuietGame();
        return Place(kSmallShelf, 4, 2);
    }
    Building& shelf = Begin();
};

TEST_F(BuildingTest, TheBackRoomIsSharedAmongTheSlotsThatAreLow) {
    // 19 of 20 and 38 of 40 still count as low, 39 of 40 does not. Ten units for three low slots
    // go out as 4, 4 and the last 2. For two low slots the share is 5: the slot at 19 has room for
    // 1, and the 4 it leaves stay in the back room instead of going to its neighbour.
    const struct {
        int max, backRoom;
        std::vector<int> before, after;
        int left;
    } cases[] = {{20, 10, {15, 15, 15}, {19, 19, 17}, 0},
                 {20, 10, {19, 0}, {20, 5}, 4},
                 {40, 10, {39, 38}, {39, 40}, 8},
                 {20, 0, {1, 2}, {1, 2}, 0}};
    for (const auto& c : cases) {
        shelf.InitSellProduct(-1);
        Stock(shelf, c.before);
        std::fill_n(shelf.stock_max.begin(), c.before.size(), c.max);
        shelf.monthly_restockLeft_ = c.backRoom;
        shelf.RestockProduct();
        EXPECT_EQ(std::vector(shelf.stock.begin(), shelf.stock.begin() + std::ssize(c.after)), c.after);
        EXPECT_EQ(shelf.monthly_restockLeft_, c.left);
    }
}

TEST_F(BuildingTest, ADeliveryTopsTheBackRoomUpAndIsPaid) {
    Stock(shelf, {10, 20});
    shelf.purchase[0] = 30;
    shelf.purchase[1] = 51;
    shelf.monthly_restockLeft_ = 15;
    shelf.report_month_sellCount[1][3] = 100;  // last winter
    const std::int64_t money = S::Money;
    shelf.Proc_productUpkeep();
    EXPECT_EQ(shelf.monthly_restockLeft_, 70);
    EXPECT_EQ(money - S::Money(), 55 * 40);
    EXPECT_EQ(Player().GetMonthlyReportInfo(PlayerData::REPORTTYPE_PRODUCT, PlayerData::REPORT_MINUS, 0, 0),
              55 * 40);

    S::CurrentPurchaseMode = 1;
    // In this mode the order is a level to reach. 60 lies below the 70 already held and brings
    // nothing. 25000 lacks 24930, but one delivery stops at 10000, which makes 10070. The second
    // pair builds on the first.
    for (const auto& [ordered, held] : {std::pair(60, 70), {25000, 10070}}) {
        shelf.monthly_purchase_ = ordered;
        shelf.Proc_productUpkeep();
        EXPECT_EQ(shelf.monthly_restockLeft_, held);
    }
}

TEST_F(BuildingTest, OnlyASoldOutShelfWithGoodsBehindItAsksForRestocking) {
    const auto asks = [] { return Maps().GetShelfList(0, false, true).size(); };
    EXPECT_EQ(asks(), 0);
    Stock(shelf, {0, 0, 0, 1});
    EXPECT_TRUE(shelf.isOutOfStockShelf(0));
    EXPECT_FALSE(shelf.isOutOfStockShelf(1));
    EXPECT_EQ(asks(), 0);
    EXPECT_THAT(Shown().GetStockableBuilding(true), ElementsAre(&shelf));
    // Now the shelf is bare while its back room still holds goods, so it asks. With the back room
    // empty too it leaves the list, yet it is counted as sold out.
    Maps().RemoveAllShelfStock(0);
    EXPECT_EQ(asks(), 1);
    shelf.monthly_restockLeft_ = 0;
    EXPECT_EQ(asks(), 0);
    EXPECT_EQ(MapManager::GetTotalSoldOut(), 1);
    EXPECT_THAT(Shown().GetStockableBuilding(false), ElementsAre());
}

TEST_F(BuildingTest, BonusesCountForTheWholeOrForEachSlot) {
    shelf.charm = {10, 0, 30, 0, 0, 0};
    shelf.bonusBuildCharm_ = 5;
    shelf.bonusPatternCharm_ = 3;
    shelf.bonusAltShelfCharm_ = 2;
    shelf.spCharmSum_.fill(6);
    // The slots give 40, the three bonuses 5 + 3 + 2, and 6 is added once although spCharmSum_
    // holds it in every entry. Slot 0 alone comes to 21, its own 10 and 11 more, so it does not
    // get the full 16.
    EXPECT_EQ(shelf.GetCharm(), 56);
    EXPECT_EQ(shelf.GetCharm(0), 21);
    EXPECT_EQ(shelf.GetBaseTotalCharm(), 40);
    EXPECT_EQ(Maps().GetTotalShelfCharm(0), 56);
    shelf.bonusPatternCharm_ = -500;
    EXPECT_EQ(shelf.GetCharm(), 0);
    EXPECT_EQ(shelf.GetCharmGrade().id_, 0);
    shelf.quality[0] = Data::shelfGradeData[1].qualityRequire_;
    EXPECT_EQ(shelf.GetQualityGrade().id_, 1);
}

TEST_F(BuildingTest, SlotsAreSetOneAfterTheOtherAndThenTheTopicFollows) {
    Stock(shelf, {5, 5});
    Player().shelfTotalCharm_[0] = 300;
    shelf.product_setting_cnt_ = {3, 2, 0, 0, 0, 0};
    const Temporarily passing(CElapsedTime::IsPassing, true);
    // One slot counts down at a time: three updates finish slot 0 and the fourth takes slot 1 from
    // 2 to 1. The fifth finishes that slot and starts the effect, and the topic is there once the
    // effect has run down.
    for (int i = 0; i < 4; i++)
        shelf.Update();
    EXPECT_THAT(shelf.product_setting_cnt_, ElementsAre(0, 1, 0, 0, 0, 0));
    EXPECT_EQ(shelf.effect_cnt_, 0);
    shelf.Update();
    EXPECT_GT(shelf.effect_cnt_, 0);
    EXPECT_TRUE(Player().offset_topic_l_.empty());
    while (shelf.effect_cnt_ > 0)
        shelf.Update();
    EXPECT_EQ(Player().offset_topic_l_.size(), 1);
}

TEST_F(BuildingTest, AShelfOfNothingButDrinksTakesTheirLook) {
    shelf.sellProductId[2] = std::ranges::find(Data::productData, TypeData::DRINK, &ProductData::type_)->id_;
    EXPECT_TRUE(shelf.UpdateShelfAppearance());
    EXPECT_FALSE(shelf.UpdateShelfAppearance());
    shelf.SetParamData(true);
    EXPECT_EQ(shelf.bonusAltShelfCharm_, Data::typeData[TypeData::DRINK].bonusCharm_);
    shelf.sellProductId[0] = std::ranges::find(Data::productData, TypeData::FOOD, &ProductData::type_)->id_;
    EXPECT_TRUE(shelf.UpdateShelfAppearance());
    EXPECT_EQ(shelf.altSebId_, -1);

    shelf.RemoveSellingProduct(shelf.sellProductId[0]);
    EXPECT_EQ(shelf.altTypeId_, TypeData::DRINK) << "what is left decides";
    shelf.RemoveSellingProduct(shelf.sellProductId[2]);
    EXPECT_EQ(shelf.GetCharm(), 0) << "an empty shelf keeps no bonus of its look or its place";
}

TEST_F(BuildingTest, NumbersFillGapsAndIdsAreNeverUsedAgain) {
    Building& second = Place(kSmallShelf, 2, 2);
    // Copied now, as it is looked up after the shelf is gone. The new shelf fills the gap at #2
    // but gets a uid of its own.
    const std::int64_t gone = second.uId_;
    Place(kSmallShelf, 3, 2);
    Shown().Destruct(*second.GetMapChip(), false);
    const Building& next = Place(kSmallShelf, 2, 2);
    EXPECT_EQ(next.GetBuildingName(), Concat(next.Model()->name_, u"#2"));
    EXPECT_EQ(Maps().GetBuildingByUid(gone), nullptr);
    EXPECT_EQ(Maps().GetBuildingByUid(next.uId_), &next);
    EXPECT_EQ(Maps().GetBuildingStock(kSmallShelf, 0), Player().chipModel_stock[kSmallShelf] - 3);
}

TEST_F(BuildingTest, DemolitionTakesItsGoodsAndCharmOutOfTheStore) {
    Stock(shelf, {0, 0});
    // Fills the list of restockable shelves. No update follows the demolition, so Destruct itself
    // has to take the shelf out of it.
    Maps().Update();
    Player().fever_current_value_ = 50;
    ASSERT_EQ(Player().sellProduct_[0].size(), 2);
    ASSERT_THAT(Maps().temp_restockableShelfList_, ElementsAre(&shelf));
    MapChip& chip = *shelf.GetMapChip();
    chip.procession_[9] = 4;
    Shown().Destruct(chip, true);
    EXPECT_EQ(chip.GetBuilding(), nullptr);
    EXPECT_EQ(chip.procession_[9], -1);
    EXPECT_TRUE(Player().sellProduct_[0].empty());
    EXPECT_TRUE(Maps().temp_restockableShelfList_.empty());
    EXPECT_EQ(Player().shelfTotalCharm_[0], 0);
    EXPECT_EQ(Player().fever_current_value_, 45);
}

TEST_F(BuildingTest, AMovedShelfKeepsItsGoodsAndHasTheCharmOfItsNewPlace) {
    Stock(shelf, {4});
    const std::vector<int>& byPlace = shelf.Model()->charm_up_;
    EXPECT_EQ(shelf.bonusBuildCharm_, byPlace[ChipModel::CENTER]);
    const Rect lot = Shown().Lot.Range();
    for (const auto& [row, place] :
         {std::pair(lot.Bottom() - 1, ChipModel::WINDOW), {lot.Top(), ChipModel::WALL}}) {
        // The shelf stays the same object when it moves, so the reference holds and the second
        // round starts where the first left it. Its location is set before the bonus, which
        // depends on the place.
        Shown().Replace(shelf.xi_, shelf.yi_, lot.Right() - 2, row, -1);
        shelf.SetBuildingLeftTopLocation();
        shelf.SetPlacementCharmBonus();
        EXPECT_EQ(Shown().GetBuildLocation(shelf.xi_, shelf.yi_), place);
        EXPECT_EQ(shelf.bonusBuildCharm_, byPlace[place]);
        EXPECT_EQ(Shown().GetBuildingFromLocation(lot.Right() - 2, row)->stock[0], 4);
    }
}

TEST_F(BuildingTest, OnlyTheFirstStockTerminalLowersTheWaste) {
    const Building &one = Place(ChipModel::ID_LESS_DISPOSAL, 2, 2),
                   &other = Place(ChipModel::ID_LESS_DISPOSAL, 3, 2);
    EXPECT_EQ(Building::GetStockDisposalRate(), 88);
    Shown().Destruct(*one.GetMapChip(), false);
    EXPECT_EQ(Building::GetStockDisposalRate(), 88);
    Shown().Destruct(*other.GetMapChip(), false);
    EXPECT_EQ(Building::GetStockDisposalRate(), 90);
}

TEST_F(BuildingTest, FacilitiesOfOneModelCountOnceAndGrowTogether) {
    Building& baskets = Place(kBaskets, 2, 2);
    Place(kBaskets, 3, 2);
    const ChipModel& model = *baskets.Model();
    Maps().UpdateMapMaxHashigo(0);
    EXPECT_EQ(Shown().maxHashigo_, 3 + model.rewardNum_[0]);
    // The level belongs to the model. The bound ends the loop should the level stop rising.
    for (int i = 0; i < 100000 && model.lv_ < ChipModel::MAX_LV; i++)
        baskets.AddExp();
    // Surplus experience does not lift the level past 9. UpdateMapMaxHashigo is not called again,
    // so AddExp has to bring the new maximum to the store.
    baskets.Model()->exp_ = 1'000'000;
    baskets.AddExp();
    EXPECT_EQ(model.lv_, 9);
    EXPECT_EQ(Shown().maxHashigo_, 3 + model.rewardNum_[1]);
}

TEST_F(BuildingTest, AQueueEndsAtItsFirstGap) {
    Building& till = *Maps().GetCashRegisterList(0).at(0);
    till.ReleasePlaces();
    till.inChargeClerkId_ = -1;
    till.GetMapChip()->procession_ = {7, 9, -1, 4, -1, -1, -1, -1, -1, -1};
    till.userSpace[0] = 3;
    EXPECT_FALSE(till.isFreeSpace());
    // 7 and 9 count, 4 stands behind the gap and does not, and the customer in userSpace[0] makes
    // three.
    EXPECT_EQ(Maps().GetMaxRegisterQueueNum(), 3);
    EXPECT_THAT(Maps().GetQueueingCashRegister(), ElementsAre(&till));
}

TEST_F(BuildingTest, CountersJoinIntoARunAndKeepWhatTheyHold) {
    std::vector<std::int64_t> uids;
    for (const int equipment : {1, -1, 0}) {
        Building& counter = Place(ChipModel::ID_COUNTER_END, 1 + std::ssize(uids), 4, 10000);
        counter.equipmentId_ = equipment;
        counter.InitParameter();
        uids.push_back(counter.uId_);
    }
    Stock(*Maps().GetBuildingByUid(uids[0]), {6});
    Shown().UpdateRegisterCorner();
    EXPECT_EQ(Maps().GetBuildingByUid(uids[1])->ModelId(), ChipModel::ID_COUNTER_MIDDLE);
    Building* hotCase = Maps().GetBuildingByUid(uids[0]);
    const Building& till = *Maps().GetBuildingByUid(uids[2]);
    // The till reaches the hot case across the bare counter between them. Demolishing the case
    // must also clear the till's list, or it would name a building that is gone.
    EXPECT_THAT(till.GetBuyableRegiList(), ElementsAre(hotCase));
    Shown().Destruct(*hotCase->GetMapChip(), false);
    EXPECT_TRUE(till.tmp_nearbyRegiEquip_l.empty());
}

}  // namespace
}  // namespace game::stores
