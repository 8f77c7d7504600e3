/*
 * Checks the player's books, topics, logs and discoveries by setting up state by hand and
 * comparing exact figures. The fixture starts a game, SetClock puts the time where a case needs
 * it, and turn functions such as PlayerTime::Update_year are called directly. The cases about
 * profits fill the year books, let CalculateMonthlyProfit add up the stores and read the graph
 * through Profits(). Their order matters: the clock is set before a year is turned, and the
 * profits are calculated before the graph is read.
 */
#include "game/player/MonthFigures.h"
#include "game/state/Sums.h"
#include "game/store/Finds.h"
#include "game/store/Topics.h"
#include "game/turn/OldBooks.h"
#include "game/turn/PlayerTime.h"
#include "tests/game/store/map/Stores.h"

namespace game::stores {
namespace {

using testing::ElementsAre;
using PlayerDataTest = support::GameFixture;
using Topic = PlayerData::TOPICTYPE;

TEST_F(PlayerDataTest, ANewGameBeginsAtEightWithWhatTheTablesMark) {
    game.NewGame();
    const PlayerData& player = Player();
    EXPECT_EQ(CElapsedTime::GetHour(), 8);
    EXPECT_THAT(player.map_owed_areaId_, ElementsAre(0, 1, 2, 3, 4, 5, 6));
    EXPECT_EQ(std::ranges::count(player.area_bought_, true), 1);
    EXPECT_GT(player.map_maxAppearCustomer_[0], 0);
    EXPECT_EQ(player.GetBusinessGrade(), PlayerData::BUSINESS_NORMAL);
    // What is found at the start has to follow the flag in the table for each model, so a new row
    // needs no change here.
    for (const ChipModel& model : Data::chipModel)
        EXPECT_EQ(player.chipModel_find[model.id_], model.Check(ChipModel::FLAG_INIT)) << model.id_;
    for (const TypeData& type : Data::typeData)
        EXPECT_EQ(type.lv_, type.start_lv_) << type.id_;
    for (int mapId = 0; mapId < CountStores(); mapId++) {
        EXPECT_GT(player.area_expand_maxLv_[mapId], 0);
        EXPECT_GE(Topics::GetMapTopic(mapId), 1);
    }
    EXPECT_GT(player.GetSellableProductNum(0, Data::chipModel[kSmallShelf], true), 0);
    EXPECT_FALSE(player.GetProductList().empty());
}

TEST_F(PlayerDataTest, TheBooksSaturateAndKeepHiringOutOfTheProfit) {
    game.NewQuietGame();
    PlayerData& player = Player();
    constexpr int kMost = std::numeric_limits<int>::max();
    // Hiring is booked with false as its last argument and leaves the minus side of the benefit
    // row at 0.
    player.AddReportMonthMinus(0, 700, PlayerData::REPORTTYPE_CLERK_HIRE, false);
    EXPECT_EQ(player.GetMonthlyReportInfo(PlayerData::REPORTTYPE_BENEFIT, PlayerData::REPORT_MINUS, -1, -1),
              0);
    // Store 0 is booked twice and store 4 once. Two bookings make 4,000,000,000, already past the
    // 2,147,483,647 that an int holds, so sums of that type have to stop at the limit instead of
    // wrapping to a negative number.
    for (const int mapId : {0, 0, 4}) {
        player.AddReportMonthPlus(mapId, 2'000'000'000, PlayerData::REPORTTYPE_PRODUCT, true);
        player.RegistProductSales(mapId, 2'000'000'000);
    }
    player.UpdateBestMonthlySales();
    player.CalculateMonthlyProfit();
    // The annual sales of one store and the overall total are wider than an int and stay exact,
    // while the monthly figures and the records saturate.
    EXPECT_EQ(player.GetAnnualSales(0), 4'000'000'000);
    EXPECT_EQ(player.GetProductSales(-1, -1), kMost);
    EXPECT_EQ(player.player_best_monthly_sales_, kMost);
    EXPECT_EQ(player.player_best_profit, kMost);
    EXPECT_EQ(player.GetOverallProductSales(-1), 6'000'000'000);
    player.map_find_[4] = false;
    EXPECT_EQ(player.GetAnnualSales(4), 0);
    // The first argument is the month. Months run from 0 to 3, so 4 is refused, not read past the
    // end.
    EXPECT_ANY_THROW(player.GetProductSales(4, 0));
}

std::vector<std::int64_t> Profits() {
    std::vector<std::int64_t> profits;
    for (const MonthFigures& month : ThreeYearFigures())
        profits.push_back(month.Profit());
    return profits;
}

TEST_F(PlayerDataTest, TheGraphOfProfitsCoversItsThreeYears) {
    game.NewQuietGame();
    PlayerData& player = Player();
    // Year 4 opens a span of three years, 4 to 6, as the graph doesn't slide but starts over after
    // each third year.
    SetClock(4, 1, 3);
    player.AddReportMonthMinus(0, 40, PlayerData::REPORTTYPE_CLERK, true);
    SetClock(5, 0, 0);
    PlayerTime::Update_year();
    SetClock(5, 2, 3);
    player.AddReportMonthPlus(0, 90, PlayerData::REPORTTYPE_PRODUCT, true);
    player.CalculateMonthlyProfit();
    // Four months of year 4, then those of year 5 up to the current month 2. Months to come are
    // left out.
    EXPECT_THAT(Profits(), ElementsAre(0, -40, 0, 0, 0, 0, 90));
    EXPECT_EQ(player.three_years_worst_profits_, -40);
    // Year 7 opens the next span, so the three-year bounds start over from 0, while the best
    // profit of the whole game stays 90.
    SetClock(7, 0, 0);
    PlayerTime::Update_year();
    EXPECT_EQ(player.three_years_best_profit_, 0);
    EXPECT_EQ(player.player_best_profit, 90);
}

/// A year's books with sales in its spring and wages in its summer.
PlayerData::YearBook YearOf(int sales) {
    // The braces zero the whole book, so months 2 and 3 give no profit. YearOf(100) reads as 100,
    // -10, 0, 0 in the graph.
    PlayerData::YearBook year{};
    year[PlayerData::REPORTTYPE_BENEFIT][0][PlayerData::REPORT_PLUS] = sales;
    year[PlayerData::REPORTTYPE_BENEFIT][1][PlayerData::REPORT_MINUS] = sales / 10;
    return year;
}

TEST_F(PlayerDataTest, TheBooksOfAStoreThatWasLeftGrowOldToo) {
    game.NewQuietGame();
    PlayerData& player = Player();
    // Year 1 is spent in store 0, years 2 and 3 in store 1. Each turn has to move the books of
    // both, or the 100 of store 0 would still count as last year's when year 3 is drawn.
    for (const auto& [mapId, sales] : {std::pair(0, 100), {1, 200}, {1, 150}}) {
        S::CurrentMapId = mapId;
        SetClock(S::Year, 0, 1);
        player.player_income_[mapId][PlayerData::REPORTYEAR_CURRENT] = YearOf(sales);
        // The third year stays open, so its figures are still in the current book when the graph
        // is read.
        if (sales == 150) break;
        SetClock(S::Year + 1, 0, 0);
        PlayerTime::Update_year();
        EXPECT_EQ(player.annual_sales_[player.GetAreaId(mapId)], sales);
    }
    SetClock(3, 1, 1);
    player.CalculateMonthlyProfit();
    EXPECT_THAT(Profits(), ElementsAre(100, -10, 0, 0, 200, -20, 0, 0, 150, -15));
    EXPECT_EQ(player.player_best_profit, 200);

    // Year 4 starts a new span, and the graph shrinks to its single month so far.
    SetClock(4, 0, 0);
    PlayerTime::Update_year();
    player.CalculateMonthlyProfit();
    EXPECT_THAT(Profits(), ElementsAre(0));
}

TEST_F(PlayerDataTest, YearsThatAnEarlierVersionLeftInTheirStoresAreSorted) {
    game.NewQuietGame();
    PlayerData& player = Player();
    player.player_income_[0] = player.player_income_[1] = {YearOf(0), YearOf(200), YearOf(100)};
    SortOldBooks();  // not those of a game that began with this version
    EXPECT_EQ(player.player_income_[0], player.player_income_[1]);

    // With this flag cleared, SortOldBooks takes the books for unsorted ones and goes to work.
    player.reserveBool_ = false;
    S::CurrentMapId = 2;
    SetClock(6, 1, 1);
    // The numbers at the line ends are the years in which last year's book and the one before it
    // were really earned. In year 6 the graph needs year 4 two places back, so the 400 has to move
    // on by one, and years 1 to 3 drop out.
    player.player_income_[0] = {YearOf(0), YearOf(200), YearOf(100)};  // 2 and 1
    player.player_income_[1] = {YearOf(0), YearOf(400), YearOf(300)};  // 4 and 3
    player.player_income_[2] = {YearOf(600), YearOf(500), YearOf(0)};  // 6 and 5
    // This is 200 + 400 + 500, the sum of three different years that stood in the same place. Once
    // sorted, the best month is the 600 of year 6, and the award for sales is taken back.
    player.player_best_profit = 1100;
    SpecialRewardData& award = Data::specialRewardData[SpecialRewardData::SALES_OVER];
    award.SetCompleted(true);
    // The second round shows that sorting books that are already sorted moves nothing.
    for (int loads = 0; loads < 2; loads++) {
        SortOldBooks();
        EXPECT_EQ(player.player_best_profit, 600);
        EXPECT_FALSE(award.isCompleted());
        player.CalculateMonthlyProfit();
        EXPECT_THAT(Profits(), ElementsAre(400, -40, 0, 0, 500, -50, 0, 0, 600, -60));
    }
}

TEST_F(PlayerDataTest, ARiseOfTheTopicCountsAfterItsFlashAndAFallAtOnce) {
    game.NewQuietGame();
    PlayerData& player = Player();
    Topics::AddMapTopic(0, Topic::OTHER, 5, true);
    Topics::AddMapTopic(2, Topic::OTHER, 9, true);
    Topics::AddMapTopic(0, Topic::OTHER, 20, true);
    Topics::AddMapTopic(0, Topic::OTHER, -3, true);
    // The reset also drops the rise of 9 that was still waiting for store 2, so it never shows up
    // in the sum below.
    Topics::ResetMapTopic(2);
    std::vector<int> seen;
    for (int i = 0; i < 200; i++) {
        const int topic = Topics::GetMapTopic(-1, Topic::OTHER);
        // Keeps a value only when it differs from the last one. The fall counts first, then the
        // rise of 20, then the older one of 5: -3, 17, 22.
        if (seen.empty() || seen.back() != topic) seen.push_back(topic);
        Topics::UpdateMapTopicAnimation();
    }
    EXPECT_THAT(seen, ElementsAre(-3, 17, 22));

    // A tenth of the charm counts, rounded down: 155 gives 15. With false there is no flash, and
    // the value holds at once.
    player.shelfTotalCharm_[0] = 155;
    Topics::UpdateMapTopic(0, -1, false);
    EXPECT_EQ(Topics::GetMapTopic(0, Topic::BUILDING_CHARM), 15);
}

TEST_F(PlayerDataTest, ASaveDuringAFlashKeepsTheRise) {
    game.NewQuietGame();
    Topics::AddMapTopic(0, Topic::OTHER, 5, true);
    Topics::AddMapTopic(0, Topic::OTHER, 20, true);
    game.Steps(10);
    // Makes sure that the save really falls into the flash, with both rises still waiting and
    // nothing counted yet.
    ASSERT_GT(Player().offset_topic_anim_frame_, 0);
    ASSERT_EQ(Topics::GetMapTopic(0, Topic::OTHER), 0);
    game.Save();
    game.Load();
    game.Steps(200);
    EXPECT_EQ(Topics::GetMapTopic(0, Topic::OTHER), 25);
}

TEST_F(PlayerDataTest, CharmThatChangesDuringAFlashCountsOnce) {
    game.NewQuietGame();
    PlayerData& player = Player();
    // The targets are 10, 30, 30 and 20. Each update may add only the difference to what is
    // counted and waiting together; adding the full targets would end at 90 instead of 20.
    for (const int charm : {100, 300, 300, 200}) {
        player.shelfTotalCharm_[0] = charm;
        Topics::UpdateMapTopic(0, Topic::BUILDING_CHARM, true);
        Topics::UpdateMapTopicAnimation();
    }
    while (!player.offset_topic_l_.empty())
        Topics::UpdateMapTopicAnimation();
    EXPECT_EQ(Topics::GetMapTopic(0, Topic::BUILDING_CHARM), 20);
}

TEST_F(PlayerDataTest, TheBottomBarKeepsItsEntryWhileTheLogMovesOn) {
    game.NewQuietGame();
    PlayerData& player = Player();
    for (int income = 1; income <= 31; income++)
        player.RegistCustomerLog(0, 0, income, 0, -1);
    // This entry names a facility and no product. It goes into the log, but the bar stays with the
    // entry of 31.
    player.RegistCustomerLog(0, 0, 500, -1, kBaskets);
    ASSERT_EQ(player.customer_logInfo_.size(), 30);
    // The log holds 30 entries and drops the oldest. After 32 of them, those with 1 and 2 are
    // gone.
    EXPECT_EQ(player.customer_logInfo_.front().income_, 3);
    PlayerData::IncomeLogInfo shown;
    ASSERT_TRUE(player.TryGetLog(shown));
    EXPECT_EQ(shown.income_, 31);
    for (int i = 0; i < 60; i++)
        player.UpdateBottomBarCustomerLog();
    EXPECT_FALSE(player.CurrentBottomBarCustomerLog);
}

TEST_F(PlayerDataTest, DiscoveriesBringWhatBelongsToThemOnce) {
    game.NewQuietGame();
    PlayerData& player = Player();
    const ChipModel& rack = Data::chipModel[458];
    ASSERT_FALSE(player.chipModel_find[rack.id_]);
    // Stock is added before the model is found, then it is discovered. Together they may grant the
    // initial number once, not twice.
    Finds::AddChipModelMaxStock(rack.id_);
    Finds::DiscoverChipModel(rack.id_);
    EXPECT_EQ(player.chipModel_stock[rack.id_], rack.init_buildable_num_);
    EXPECT_TRUE(player.shelfType_find[rack.sellProductType_[0]]);
    Finds::AddChipModelMaxStock(rack.id_, 1000);
    EXPECT_EQ(player.chipModel_stock[rack.id_], rack.max_buildable_num_);
    Finds::DiscoverChipModel(kBaskets);
    Finds::AddChipModelMaxStock(kBaskets, 1000);
    EXPECT_GT(player.chipModel_stock[kBaskets], 1000) << "facilities have no limit";

    player.menu_find.assign(player.menu_find.size(), false);
    player.flg_newMark = 0;
    Finds::DiscoverMenu(MenuData::INCOME, true);
    EXPECT_EQ(player.flg_newMark, 0);
    // The mark goes on the entry itself and on ACTION too, so two bits are set. INCOME above
    // leaves no mark.
    Finds::DiscoverMenu(MenuData::ALLIANCE, true);
    EXPECT_EQ(player.flg_newMark, 1 << MenuData::ALLIANCE | 1 << MenuData::ACTION);
    EXPECT_TRUE(player.flg_game.Has(PlayerData::GAME_CAN_NEGOTIATE_ALLIANCE));
    EXPECT_ANY_THROW(Finds::DiscoverProduct(Data::productData.Size()));

    player.ChangeBusiness(PlayerData::BUSINESS_LOW);
    // Low business halves the reward. 1 gives 0.5 and becomes 0, 3 gives 1.5 and becomes 2.
    for (const auto& [reward, money] : {std::pair(1, 0), {3, 2}, {1000, 500}}) {
        const Temporarily row(Data::itemData[ItemData::MONEY].reward_num_, reward);
        EXPECT_EQ(player.GetMarzelMoneyTrade(), money) << "halves go to the even neighbour";
    }
}

}  // namespace
}  // namespace game::stores
