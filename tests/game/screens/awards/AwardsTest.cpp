#include "game/business/RivalManager.h"
#include "game/player/PlayerData.h"
#include "game/save/S.h"
#include "game/screens/area/SubFormMapSelect.h"
#include "game/screens/awards/RivalNotices.h"
#include "game/screens/awards/SubFormRivalbattle.h"
#include "game/screens/awards/SubFormSalesRanking.h"
#include "game/screens/awards/SubFormSeasonRanking.h"
#include "game/screens/awards/SubFormStoreLocation.h"
#include "tests/support/game/ScreenDriver.h"
#include "tests/support/game/StoreKit.h"

namespace game {
namespace {

class AwardsTest : public support::ScreenFixture {
  protected:
    void SetUp() override { game.NewQuietGame(); }
    static PlayerData& Player() { return PlayerData::GetInstance(); }

    /// False when taps don't close it.
    bool TapAway(
        const Ref<SubFormEx>& form, const std::function<void()>& watch = [] {}) {
        for (int taps = 0; taps < 200 && !form->IsFinished(); ++taps) {
            watch();
            game.Tap({120, 180});
        }
        return form->IsFinished();
    }
    void LetCurrenciesCountUp() {
        game.CloseScreens();
        game.Frames(200);
    }
};

TEST(SeasonRewardTest, FallsByTensOfPlaces) {
    for (const auto& [rank, points] :
         {std::pair{1, 10}, {2, 9}, {10, 9}, {11, 8}, {80, 2}, {81, 1}, {100, 1}, {101, 0}, {-1, 0}})
        EXPECT_EQ(SubFormSeasonRankingSub::GetRewardNum(rank), points) << rank;
}

TEST_F(AwardsTest, TheRankingClimbsToTheBestSellerAndPaysOnce) {
    Player().DiscoverProduct(0);
    Data::productData[0].season_sell_count_ = 1234567;
    const std::int64_t points = S::Kpoint();
    const auto ranking = screen.Open<SubFormSeasonRankingSub>();
    game.Press(Canvas::KEY_SELECT);
    EXPECT_FALSE(ranking->IsFinished());
    game.Frames(SubFormSeasonRankingSub::LIST_ANIM);
    EXPECT_EQ(ranking->rows_.size(), 100u);
    EXPECT_EQ(ranking->GetList(SubFormSeasonRanking::kList).GetTopContentsNum(), 0);
    EXPECT_TRUE(screen.Shows(u"販売 1,234,567個 "));
    screen.Tap(48);
    ASSERT_TRUE(ranking->IsFinished());

    LetCurrenciesCountUp();
    EXPECT_EQ(S::Kpoint(), points + 10);
    EXPECT_EQ(S::BestSeasonRank, 1);
    EXPECT_EQ(Player().product_hitName_win_cnt_, 1);
}

TEST_F(AwardsTest, WithoutSalesTheRankingHasNoEntryAndTheSelectKeyClosesIt) {
    const auto ranking = screen.Open<SubFormSeasonRankingSub>();
    EXPECT_TRUE(screen.Shows(u"エントリーなし"));
    game.Key("return");
    EXPECT_TRUE(ranking->IsFinished());
    EXPECT_EQ(S::BestSeasonRank, -1);
}

TEST_F(AwardsTest, TheCeremonyAnnouncesInOrderWithTheSpecialPrizeBeforeTheLast) {
    using Ceremony = SubFormSalesRankingSub;
    Player().annualHighScore_ = 5'000'000'000;
    SpecialRewardData &special = Data::specialRewardData[SpecialRewardData::DIRTY_STORE],
                      &nextYears = Data::specialRewardData[SpecialRewardData::COMPETITION_WIN];
    special.SetCompleted(true);
    nextYears.SetCompleted(true);
    const auto ceremony = screen.Open<Ceremony>();
    std::vector<int> events;
    ASSERT_TRUE(TapAway(ceremony, [&] {
        const int event = ceremony->GetCurrentFrameEvent();
        if (event >= 0 && event < Ceremony::opening && (events.empty() || events.back() != event))
            events.push_back(event);
    }));
    EXPECT_THAT(events, testing::ElementsAre(Ceremony::preReward1, Ceremony::reward1, Ceremony::preReward2,
                                             Ceremony::reward2, Ceremony::preReward3, Ceremony::preSpecial,
                                             Ceremony::special, Ceremony::preReward3, Ceremony::reward3));
    EXPECT_EQ(ceremony->point_, u"5,000,000,000pt");
    EXPECT_TRUE(special.isFinish());
    EXPECT_FALSE(nextYears.isFinish());
    EXPECT_EQ(S::GrandprixWinCount, 1);
}

TEST_F(AwardsTest, BelowEveryThresholdTheOpponentsWin) {
    const auto ceremony = screen.Open<SubFormSalesRankingSub>();
    for (const auto& winner : ceremony->winners_)
        EXPECT_NE(winner.storeName, S::strName());
    EXPECT_TRUE(TapAway(ceremony));
    EXPECT_EQ(S::GrandprixWinCount, 0);
}

TEST_F(AwardsTest, TiesWinRoundsAndTheThirdDrivesTheRivalOut) {
    RivalManager& rivals = RivalManager::GetInstance();
    rivals.Appear(S::CurrentMapId, 0, false);
    rivals.StartBattle();
    for (const int rivalSales : {0, 1, 0, 0}) {
        rivals.monthly_rival_sales_[S::CurrentMapId].fill(rivalSales);
        const auto round = screen.Open<SubFormRivalbattleSub>();
        EXPECT_EQ(round->isWin_, rivalSales == 0);
        ASSERT_TRUE(TapAway(round));
    }
    const auto notice = game.Top<SubFormRivalWithdrawSub>();
    ASSERT_TRUE(notice);
    EXPECT_EQ(rivals.rival_win_num_[Player().GetAreaId(S::CurrentMapId)], 1);
    game.Frames(20);
    game.Tap({120, 180});
    EXPECT_FALSE(notice->IsFinished());
    EXPECT_TRUE(TapAway(notice));
}

TEST_F(AwardsTest, TheOpeningNoticeNamesTheRivalOfTheArea) {
    RivalManager::GetInstance().CloseRivalStore(S::CurrentMapId);
    RivalManager::GetInstance().Appear(S::CurrentMapId, 2, false);
    const auto notice = screen.Open<SubFormRivalEventSub>();
    EXPECT_TRUE(notice->explain_.Contains(Data::rivalData[2].name_));
    EXPECT_TRUE(TapAway(notice));
    EXPECT_TRUE(Player().flg_eventAct & PlayerData::EVENT_ACT_INIT_RIVAL_APPEAR);
}

TEST_F(AwardsTest, AtTheEndOfTheYearOnlyAYesLeavesTheAreas) {
    const auto areas = screen.Open<SubFormStoreLocationSub>(true);
    screen.ChooseRow(SubFormStoreLocation::kList, 6);
    EXPECT_TRUE(areas->IsTop());
    screen.ChooseRow(SubFormStoreLocation::kList, Player().GetAreaId(S::CurrentMapId));
    EXPECT_TRUE(game.Top<SubFormMapSelectSub>());
    screen.Back();
    for (const Key::ID answer : {Key::_1, Key::_0}) {
        ASSERT_TRUE(areas->IsTop());
        screen.Back();
        screen.TapButton(answer);
    }
    EXPECT_TRUE(areas->IsFinished());
}

}  // namespace
}  // namespace game
