/*
 * Fills the game's books by hand and checks what the report windows make of them, from the month's
 * panels to the ending and the store information. Some tests create a window with Make and read
 * its fields straight away, while others open it through the screen driver and then tap, press
 * keys and let frames pass. Shared state such as S::Month, S::Score and the high score feeds the
 * windows, so a test sets it before it creates one. SetUp empties the player's income, which
 * leaves the totals to what the test itself enters.
 */
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/screens/report/SubFormAnnualPoints.h"
#include "game/screens/report/SubFormAnnualSales.h"
#include "game/screens/report/SubFormConvenienceInfo.h"
#include "game/screens/report/SubFormEnding.h"
#include "game/screens/report/SubFormHighScore.h"
#include "game/screens/report/SubFormInterimReport.h"
#include "game/screens/report/SubFormProductSalesRanking.h"
#include "game/screens/report/SubFormSalesReport.h"
#include "game/shell/Screens.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/goals/AnnualSalesManager.h"
#include "game/store/map/MapManager.h"
#include "tests/support/game/ScreenDriver.h"

namespace game {
namespace {

class ReportsTest : public support::ScreenFixture {
  protected:
    void SetUp() override {
        game.NewQuietGame();
        Player().player_income_ = {};
    }
    static PlayerData& Player() { return PlayerData::GetInstance(); }
    // Returns a reference, so assigning to the call writes the books. The first figure is sales
    // and the second is costs. Year counts backwards, 0 being the current one. The default month
    // is read anew at every call, so a change of S::Month also moves later calls that leave it
    // out.
    static auto& Books(int mapId, int month = S::Month, int year = 0) {
        return Player().player_income_[mapId][year][PlayerData::REPORTTYPE_BENEFIT][month];
    }
    void TapAnywhere() { game.Tap({20, 60}); }
};

TEST_F(ReportsTest, OnlyAHigherScoreBeforeTheEndingIsARecord) {
    Books(S::CurrentMapId) = {12'345'000, 0};
    // The sales give a point for each full 10'000: 12'345'000 makes 1234, and the odd 5'000 is
    // dropped. The rank adds 50 points a step.
    const std::int64_t total = 1234 + 50 * S::Rank;
    const struct {
        std::int64_t before;
        int stopped;
        bool isRecord;
    } cases[] = {{-1, 0, true}, {total - 1, 0, true}, {total, 0, false}, {-1, 1, false}};
    // An equal score is no record, nor is a higher one once StopRecordHiscore is set. The high
    // score is compared and stored while the window is being made, as no frame is run before the
    // expectations.
    for (const auto& c : cases) {
        S::System::Highscore = c.before;
        S::StopRecordHiscore = c.stopped;
        const auto report = Make<SubFormAnnualPointsSub>(Player());
        EXPECT_EQ(report->totalScore_, total);
        EXPECT_EQ(report->isNewRecord_, c.isRecord);
        EXPECT_EQ(AppData::GetHighScore(), c.isRecord ? total : c.before);
    }
}

// Three taps do three things: the first moves the rows to their places, the second comes too early
// to close the window, and the third closes it after the total and the record mark have appeared.
TEST_F(ReportsTest, ATapSkipsTheRowsOfTheEvaluationButNotItsTotal) {
    const auto report = screen.Open<SubFormAnnualPointsSub>(Player());
    TapAnywhere();
    game.Frames(2);
    EXPECT_EQ(report->rows_.back().scorePosX_, 0);
    TapAnywhere();
    EXPECT_FALSE(report->IsFinished());
    game.Frames(115);
    EXPECT_TRUE(report->showNewRecord_);
    TapAnywhere();
    EXPECT_TRUE(report->IsFinished());
}

TEST_F(ReportsTest, TheEndingCountsUpToTheHighScoreAndCannotBeSkipped) {
    // The count ends at the stored high score of 5000, not at S::Score. With 4999 in S::Score the
    // record mark shows, with 5000 it doesn't.
    for (const std::int64_t before : {5000, 4999}) {
        S::System::Highscore = 5000;
        S::Score = before;
        const auto ending = screen.Open(As<SubFormEndingSub>(screens::CreateByName(u"Ending")));
        game.Frames(200);
        EXPECT_EQ(ending->score_, u"5,000pt");
        EXPECT_EQ(ending->showNewRecord_, before < 5000);
        screen.Keys("return escape");
        TapAnywhere();
        // Keys and taps don't hurry the count, so the test waits for isFixed_ before it presses
        // the soft key that closes the window.
        ASSERT_TRUE(game.Until([&] { return ending->isFixed_; }));
        game.Frames(2);
        screen.PressSoft(SoftLabel::NEXT);
        EXPECT_TRUE(ending->IsFinished());
    }
}

TEST_F(ReportsTest, TheMonthsPanelsAgreeWithTheBooksOfAllStores) {
    Books(0) = {3'000'000'000, 1000};
    Books(1) = {500, 2000};
    // Both products sell the same, so the lower id comes first although 7 is entered before 4.
    // Nothing else was sold, which leaves the third place as dashes.
    for (const int id : {7, 4}) {
        Data::productData[id].monthly_sell_count_[S::Month] = 1;
        Data::productData[id].monthly_sales_[S::Month] = 1200;
    }
    const auto ranking = Make<SubFormProductSalesRankingSub>();
    EXPECT_THAT(ranking->productName_,
                testing::ElementsAre(Data::productData[4].name_, Data::productData[7].name_, Text(u"---")));
    // Both stores count: 3'000'000'500 of sales less 3000 of costs.
    EXPECT_EQ(ranking->profit_, u"2,999,997,500円");

    // Store 1 keeps its 500 and 2000 from above, so the profit is 2000 + 500 - 2000 = 500. The
    // first panel stores this as the record, and the second only equals it.
    Books(0) = {2000, 0};
    for (const bool isRecord : {true, false}) {
        const auto interim = Make<SubFormInterimReportSub>();
        interim->UpdatePanel();
        EXPECT_EQ(interim->profit_, 500);
        EXPECT_EQ(interim->showNewRecord_, isRecord);
    }
}

TEST_F(ReportsTest, BothPanelsTellTheSameProfitThoughTheStoreSellsOn) {
    Books(0) = {2000, 500};
    MiddleWindowManager::GetInstance().Regist_middleWindow();
    const auto ranking = Make<SubFormProductSalesRankingSub>();
    // Sales after the first panel must not reach the second: both show 2000 - 500 = 1500, where a
    // fresh look at the books would give 8500.
    Books(0) = {9000, 500};
    const auto interim = Make<SubFormInterimReportSub>();
    interim->UpdatePanel();
    EXPECT_EQ(ranking->profit_, MyFormBase::YEN(interim->profit_));
}

TEST_F(ReportsTest, TheMonthEndsWithBothPanelsOverTheRunningGame) {
    // Runs to 600 steps before the period of 12960 ends. At an ElapsedTime of 1000 that is 11360
    // steps. The start must lie before the last 600 steps of a period, or the count turns
    // negative.
    game.Steps(12960 - 600 - S::ElapsedTime % 12960);
    // Every try first closes what is open, so that other windows can't hold the panels back.
    for (const Text& title : {Text(u"商品売上トップ3"), Text(u"年間目標")})
        EXPECT_TRUE(game.Until([&] { return game.CloseScreens(), screen.Shows(title); }, 900))
            << testing::PrintToString(title);
}

TEST_F(ReportsTest, TheGraphBeginsWithEachBlockOfThreeYears) {
    Books(0, 0, 1) = {10, 0};
    Books(1, 0, 1) = {5, 0};
    Books(0, 1, 0) = {7, 0};
    S::Month = 1;
    const auto sales = [] {
        std::vector<std::int64_t> all;
        for (const MonthFigures& month : ThreeYearFigures())
            all.push_back(month.sales);
        return all;
    };
    // Blocks begin with years 1, 4 and so on, and a year has four months. In year 5 the graph
    // holds last year's four and two of this one: 10 + 5 from both stores first, 7 last. In year 4
    // a new block has just begun, so last year's 15 drops out.
    S::Year = 5;
    EXPECT_THAT(sales(), testing::ElementsAre(15, 0, 0, 0, 0, 7));
    S::Year = 4;
    EXPECT_THAT(sales(), testing::ElementsAre(0, 7));
}

TEST_F(ReportsTest, AHugeProfitIsNoLoss) {
    S::Month = 1;
    // These sums don't fit into 32 bits. Cut down to that, 3'000'000'000 would turn negative and
    // its bar red. The larger month sets the scale, so half its profit gives half the height.
    Books(0, 0) = {3'000'000'000, 0};
    Books(0, 1) = {6'000'000'000, 0};
    const auto interim = Make<SubFormInterimReportSub>();
    for (int frame = 0; frame < 20; ++frame)
        interim->UpdatePanel();
    EXPECT_EQ(interim->profit_, 6'000'000'000);
    ASSERT_EQ(interim->bars_.size(), 2u);
    EXPECT_EQ(interim->bars_[0].height, report::kBarHeight / 2);
    EXPECT_EQ(interim->bars_[1].height, report::kBarHeight);
    EXPECT_FALSE(interim->bars_[0].isRed);
}

TEST_F(ReportsTest, AStoreWithoutAnAreaIsReportedToo) {
    // The former area is kept and put back at the end, because the player data is shared.
    const int area = std::exchange(Player().map_owed_areaId_[S::CurrentMapId], -1);
    Make<SubFormAnnualPointsSub>(Player());
    Make<SubFormInterimReportSub>()->UpdatePanel();
    EXPECT_FALSE(screen.Open<SubFormConvenienceInfoSub>()->otherItems_.empty());
    Player().map_owed_areaId_[S::CurrentMapId] = area;
}

TEST_F(ReportsTest, WhereNoMusicPlayedNoneGoesOnAfterAScreen) {
    for (const Ref<SubFormEx>& shown :
         std::vector<Ref<SubFormEx>>{Make<SubFormConvenienceInfoSub>(), Make<SubFormEndingSub>()}) {
        screen.Open<SubFormHighScoreSub>();  // keeps the store from playing its own
        AppData::StopBgm();
        screen.Open(shown);
        // The window's own music has to start first, or the -1 after Pop would prove nothing.
        ASSERT_TRUE(game.Until([] { return AppData::GetPlayingBgm() != -1; }));
        shown->Pop(false);
        EXPECT_EQ(AppData::GetPlayingBgm(), -1);
    }
}

TEST_F(ReportsTest, TheStoreInformationTurnsItsPagesAndSwitchesThePeriod) {
    auto& sales = Player().player_income_[S::CurrentMapId][0][PlayerData::REPORTTYPE_PRODUCT];
    sales[S::Month][0] = 1000;
    // The year's sum is 1000 + 4'000'000'234, beyond 32 bits. It holds as long as the current
    // month isn't 3, whose entry would overwrite the 1000.
    sales[3][0] = 4'000'000'234;
    const int music = AppData::GetPlayingBgm();
    const auto info = screen.Open<SubFormConvenienceInfoSub>();
    screen.Keys("right");
    EXPECT_EQ(info->balanceItems_[0].balanceValueText_, u"<co=4040ff>1,000円</co>");
    screen.PressSoft(SoftLabel::KIRIKAE);
    EXPECT_EQ(info->balanceItems_[0].balanceValueText_, u"<co=4040ff>4,000,001,234円</co>");
    screen.Keys("left left");
    screen.ChooseRow(390, 24);
    EXPECT_TRUE(screen.Shows(info->otherItems_.back().name_));
    screen.Back();
    EXPECT_TRUE(info->IsFinished());
    EXPECT_EQ(AppData::GetPlayingBgm(), music);
}

TEST_F(ReportsTest, SharesArePaidOnceAndNotBeforeTheReportMayClose) {
    // Counts the amounts still waiting in offset_money_l_ too, so it doesn't matter whether a
    // payment has reached S::Money yet.
    const auto money = [] { return S::Money + SumOf(Player().offset_money_l_); };
    const std::int64_t before = money();
    // Each amount fits into an int, but their sum of 3'000'000'000 doesn't. At 100 percent the
    // whole of it is paid out.
    for (const auto& [id, sales] : {std::pair(1, 1'400'000'000), std::pair(2, 1'600'000'000)}) {
        Data::areaData[id].SetGoalCleared(true);
        Data::areaData[id].annualSalesPercent_ = 100;
        Player().annual_sales_[id] = sales;
    }
    MapManager::GetAreaShareMoney();
    screen.Settle();
    const auto report = game.Top<SubFormSalesReportSub>();
    ASSERT_TRUE(report);
    TapAnywhere();
    EXPECT_FALSE(report->IsFinished());
    game.Frames(SubFormSalesReportSub::FIXED_SPAN);
    TapAnywhere();
    EXPECT_TRUE(report->IsFinished());
    report->Pop(false);
    EXPECT_EQ(money(), before + 3'000'000'000);
}

TEST_F(ReportsTest, TheSalesTargetIsReadPageByPageByTouchOrKey) {
    for (const bool byKey : {false, true}) {
        game.CloseScreens();
        // Goes back to the first target, so that the second round reaches it again and can read it
        // with the other kind of input.
        Player().current_annualSalesId_ = 0;
        Books(S::CurrentMapId) = {Data::annualSalesData[0].requireSales_, 0};
        AnnualSalesManager::GetInstance().UpdateHour();
        screen.Settle();
        const auto event = game.Top<SubFormAnnualSalesSub>();
        ASSERT_TRUE(event) << game.Top()->ClassName().ToUtf8();
        const auto press = [&] { byKey ? screen.Keys("return") : TapAnywhere(); };
        press();
        EXPECT_EQ(event->page_, 0) << "it only completes the page";
        // The limit of 20 presses turns a window that never ends into a failure instead of an
        // endless loop.
        for (int i = 0; i < 20 && !event->IsFinished(); ++i)
            press();
        EXPECT_TRUE(event->IsFinished());
    }
}

TEST_F(ReportsTest, TheHighScoreShowsWithoutARecordOrCustomers) {
    // Marks all customers as not found but keeps the length of the list.
    Player().customer_find.assign(Player().customer_find.size(), false);
    const auto score = screen.Open<SubFormHighScoreSub>();
    EXPECT_TRUE(screen.Shows(u"まだ記録がありません"));
    TapAnywhere();
    EXPECT_TRUE(score->IsFinished());
}

}  // namespace
}  // namespace game
