/*
 * Checks the clock and what hangs on it: the hourly, monthly and yearly turns, weather and
 * business, fever and the rise in rank. Some cases step the game or the clock frame by frame and
 * count; others set the time by hand and call one turn function directly. The calendar has 24
 * hours to a month and four months to a year, and the elapsed time starts again at 0 with each
 * year. Turns compare the clock with the hour and month stored in S, so a case that sets the time
 * has to mind both.
 */
#include "game/store/StoreRank.h"
#include "game/store/business/DemandManager.h"
#include "game/turn/PlayerTime.h"
#include "tests/game/store/map/Stores.h"

namespace game::stores {
namespace {

using Clock = CElapsedTime;
using TimeTest = support::GameFixture;

TEST(ClockTest, ZonesAndShiftsHaveBoundsOfTheirOwn) {
    std::string zones, shifts;
    for (int hour = 0; hour < 24; hour++) {
        zones += std::to_string(Clock::GetTimeZone(hour));
        shifts += std::to_string(Clock::GetShift(hour));
    }
    // The zones are of unequal length: zone 2 begins at 11 and zone 3 at 16, while the shifts
    // change every six hours. At 11 it is already zone 2 but still shift 1.
    EXPECT_EQ(zones, "000000111112222233344444");
    EXPECT_EQ(shifts, "000000111111222222333333");
}

TEST_F(TimeTest, EachSpanBeginsOnceAndEachCheckHasItsFrames) {
    game.NewQuietGame();
    SetClock(1, 0, 0);
    std::map<std::string, int> frames;
    for (int i = 0; i < Clock::YEAR_FRAME; i++) {
        // The update comes first, as the checks after it look at the clock it has just moved. A
        // bool adds 0 or 1, so each entry counts the frames in which its check held.
        frames["month"] += Clock::Update();
        frames["hour"] += Clock::isUpdateHour();
        frames["five o'clock"] += Clock::isUpdateHour(5);
        frames["week"] += Clock::isUpdateWeek();
        frames["year"] += Clock::isUpdateYear();
        frames["annual report"] += PlayerTime::ChAnnualReport();
        frames["annual sales"] += PlayerTime::Ch_AnnualSales();
        frames["season ranking"] += PlayerTime::Ch_seasonRanking();
        frames["shift"] += PlayerTime::Ch_ClerkShiftStart();
        frames["salary"] += PlayerTime::Ch_ClerkSalary();
        frames["shares"] += PlayerTime::Ch_AreaShareMoney();
        ASSERT_EQ(S::Month(), Clock::GetMonth());
        ASSERT_EQ(S::Week(), Clock::GetWeek());
    }
    // Checks for the start of a span hold for one frame each, so they count spans. The others hold
    // over a window: the shift check is true for 540 - 432 = 108 frames in each of the 16 shifts.
    const std::map<std::string, int> expected{{"month", 4},
                                              {"hour", 96},
                                              {"five o'clock", 4},
                                              {"week", 16},
                                              {"year", 1},
                                              {"annual report", 3240 - 2268},
                                              {"annual sales", 3240},
                                              {"season ranking", 4},
                                              {"shift", 16 * (540 - 432)},
                                              {"salary", 4 * (540 - 427)},
                                              {"shares", 4 * 13}};
    EXPECT_EQ(frames, expected);
    EXPECT_EQ(S::Year(), 2);
    EXPECT_EQ(S::ElapsedTime(), 0);
    // The season before the first one wraps round to winter instead of becoming negative.
    EXPECT_EQ(Clock::GetSeasonId(-1), Clock::SEASON_ID::WINTER);
}

TEST_F(TimeTest, AYearOfTradeFillsTheBooksAndItsEndTurnsThem) {
    game.NewStockedGame();
    PlayerData& player = Player();
    // Stops one frame before the year ends, when the books are as full as they get but have not
    // been turned.
    while (S::ElapsedTime() < Clock::YEAR_FRAME - 1)
        game.Steps(1);
    for (int month = 0; month < kMonths; month++) {
        const auto booked = [&](int category, int side) {
            return player.GetMonthlyReportInfo(category, side, month, 0);
        };
        EXPECT_GT(player.GetCustomerComeNum(month, 0), 0) << month;
        EXPECT_GT(player.GetProductSales(month, 0), 0) << month;
        EXPECT_EQ(booked(PlayerData::REPORTTYPE_PRODUCT, PlayerData::REPORT_PLUS),
                  player.GetProductSales(month, 0));
        EXPECT_GT(booked(PlayerData::REPORTTYPE_CLERK, PlayerData::REPORT_MINUS), 0) << month;
        // Upkeep and deliveries are asked for from the second month on; the first may pass without
        // them.
        if (month > 0) {
            EXPECT_GT(booked(PlayerData::REPORTTYPE_BUILDING, PlayerData::REPORT_MINUS), 0)
                << "upkeep " << month;
            EXPECT_GT(booked(PlayerData::REPORTTYPE_PRODUCT, PlayerData::REPORT_MINUS), 0)
                << "delivery " << month;
        }
        for (const int side : {PlayerData::REPORT_PLUS, PlayerData::REPORT_MINUS}) {
            int sum = 0;
            // The categories up to REPORTTYPE_CLERK make up the benefit. One that is added behind
            // it would stay out of this sum.
            for (int category = 0; category <= PlayerData::REPORTTYPE_CLERK; category++)
                sum += booked(category, side);
            EXPECT_EQ(booked(PlayerData::REPORTTYPE_BENEFIT, side), sum);
        }
    }
    // Read before the turn, as the same calls speak of the new year afterwards.
    const int sales = player.GetAnnualSales(0), autumn = player.GetProductSales(2, 0);
    EXPECT_EQ(player.GetAnnualSales(-1), sales) << "the other stores stand still";
    EXPECT_EQ(player.GetOverallProductSales(-1), player.GetProductSales(-1, -1));

    game.Steps(1);
    EXPECT_EQ(S::Year(), 2);
    EXPECT_EQ(player.GetLastYearAnnualSales(0), sales);
    EXPECT_EQ(player.annual_sales_[player.GetAreaId(0)], sales) << "of its last hours too";
    // The new year is one frame old, so its sales have to be below those of a single season. The
    // overall total below doesn't start over.
    EXPECT_LT(player.GetProductSales(-1, -1), autumn);
    EXPECT_GE(player.GetOverallProductSales(0), autumn);
    // The second argument reaches back into the last year: its months 2 and 3 are added to what
    // this year has sold. The indexes are store, years back, category, month and side.
    EXPECT_EQ(player.GetAnnualSales(0, 1), player.GetAnnualSales(0) + player.player_income_[0][1][7][2][0] +
                                               player.player_income_[0][1][7][3][0]);
}

TEST_F(TimeTest, EachHourTakesStockOfTheStoreThatIsShown) {
    game.NewStockedGame();
    Maps().MoveStore(Data::areaData[1]);
    Building& shelf = Place(kSmallShelf, 4, 2);
    Stock(shelf, {5});
    // Every demand asks for the kind of product 0, so the stocked shelf is sure to meet one.
    DemandManager::GetInstance().demandId_.fill(
        std::ranges::find(Data::demandData, Data::productData[0].subType_, &DemandData::subType_)->id_);
    SetClock(1, 2, 13);  // the shift goes on
    CustomerData& newcomer = *std::ranges::find(Data::customerData, 1, &CustomerData::area_);
    Player().customer_find[newcomer.id_] = false;
    // The customer has met the conditions but isn't found yet; the hourly turn has to make the
    // discovery.
    newcomer.SetFlag2(CustomerData::FLAG2_DISCOVER_CONDITION_COMPLETED);
    // Only the elapsed time moves. The hour in S stays at 13, and Update_hour sees that a new one
    // has begun.
    S::ElapsedTime += CElapsedTime::HOUR_FRAME;
    PlayerTime::Update_hour();
    EXPECT_TRUE(shelf.flag_.Has(Building::FLAG_HAS_DEMAND_PRODUCT));
    EXPECT_EQ(S::DemandUpCount(), 1);
    EXPECT_TRUE(Player().customer_find[newcomer.id_]) << "they come at 14 o'clock";
}

TEST_F(TimeTest, MidnightThrowsStockAwayAndCountsItForTheSeasonThatEnded) {
    game.NewQuietGame();
    Building& shelf = Place(kSmallShelf, 1, 2);
    Stock(shelf, {7, 10});
    shelf.monthly_restockLeft_ = 50;
    SetClock(1, 2, 0);
    // The time is already midnight of month 2, while the stored hour is still 23, as at the moment
    // of the change.
    S::Hour = 23;
    // Left from the year before; the season that begins has to clear it.
    S::StockDisposalNumAutumn = 99;
    // The hour goes first: it books the waste to summer before the month turns.
    PlayerTime::Update_hour();
    PlayerTime::Update_month();
    // A tenth stays, but at least 1: 7 and 10 leave 1 each, and 50 leaves 5. Thrown away are 6 + 9
    // + 45 = 60.
    EXPECT_EQ(shelf.stock[0] + shelf.stock[1] + shelf.monthly_restockLeft_, 1 + 1 + 5);
    EXPECT_EQ(S::StockDisposalNumSummer(), 60);
    EXPECT_EQ(S::StockDisposalNumAutumn(), 0);
}

TEST_F(TimeTest, TheFirstYearsKnowNeitherRainNorSlumps) {
    game.NewQuietGame();
    const auto seen = [](int year, int month) {
        SetClock(year, month, 1);
        std::pair<int, int> bits;
        // The draws are random, so they are repeated until each possible value is as good as
        // certain to appear. Each result sets the bit of its number: 0b0110 means that grades 1
        // and 2 came up, and 0 and 3 never did.
        for (int week = 0; week < 2000; week++) {
            Player().Update_business();
            Player().ChangeWeather();
            bits.first |= 1 << Player().GetBusinessGrade();
            bits.second |= 1 << Player().nextWeather_;
        }
        return bits;
    };
    EXPECT_EQ(seen(2, 3), std::pair(0b0110, 0b0011));
    EXPECT_EQ(seen(4, 1), std::pair(0b0110, 0b0111));
    EXPECT_EQ(seen(5, 3), std::pair(0b1111, 0b1111));
}

TEST_F(TimeTest, GatheredPointsStartAFeverAndTheNextOneTakesMore) {
    game.NewQuietGame();
    PlayerData& player = Player();
    player.total_fever_ = 2;
    // The call returns the points that really count. 150 - 60 leaves 90, too few to start a fever.
    EXPECT_EQ(player.AddFeverPoint(PlayerData::FEVERID_EVENT, 50), 150);
    EXPECT_EQ(player.AddFeverPoint(PlayerData::FEVERID_CLOSESTORE, 1), -60);
    player.UpdateFever();
    EXPECT_FALSE(player.flg_fever);

    player.AddFeverPoint(PlayerData::FEVERID_SLOT, 100);
    // One waiting event holds the fever back though there are points enough; they are kept and
    // start it once the list is empty.
    AppData::GetInstance().delayEvents_.assign(1, {});
    player.UpdateFever();
    EXPECT_FALSE(player.flg_fever) << "a script still waits";
    AppData::GetInstance().delayEvents_.clear();
    player.UpdateFever();
    // Points earned during a fever count for nothing.
    EXPECT_EQ(player.AddFeverPoint(PlayerData::FEVERID_EVENT, 50), 0);
    int frames = 0;
    for (; player.flg_fever; frames++)
        player.UpdateFever();
    EXPECT_EQ(frames, 30 * 144);
    EXPECT_EQ(player.fever_current_value_, 0);
    EXPECT_EQ(player.GetMaxFeverValue(), 400);
}

TEST_F(TimeTest, TheRankRisesSixtyStepsAfterTheLastSaleThatEarnsIt) {
    game.NewQuietGame();
    const auto run = [&](int steps) {
        for (; steps > 0; steps--)
            StoreRank::UpdateRankUp();
    };
    // Sales of all stores count together. One unit is missing here, so no countdown runs, which is
    // what -1 stands for.
    StoreRank::RegistRankUpSales(3, Data::rankingData[0].requireSales_ - 1);
    EXPECT_EQ(S::FrameToRankUp(), -1);
    StoreRank::RegistRankUpSales(0, 1);
    run(30);
    // A further sale starts the sixty steps again. Without that, the rank would rise 30 steps into
    // the next run.
    StoreRank::RegistRankUpSales(0, 1);
    run(59);
    EXPECT_EQ(S::Rank(), 0);
    run(1);
    EXPECT_EQ(S::Rank(), 1);
    EXPECT_EQ(StoreRank::GetCurrentRankUpSales(-1), 0);

    // There is nothing above the last rank, so no countdown may start even when the check is
    // forced.
    S::Rank = Data::rankingData.Size() - 1;
    StoreRank::Ch_RankUp(-1, true);
    EXPECT_EQ(S::FrameToRankUp(), -1);
}

}  // namespace
}  // namespace game::stores
