/*
 * Plays through the award screens: the season ranking, the yearly ceremony, the rounds against a
 * rival with their notices, and the list of areas at the end of the year. The tests put sales,
 * scores or rival figures straight into the game's data, open a screen and tap it away, then look
 * at the form's fields and at what the game has counted. Some effects come only after a screen has
 * closed, such as prizes and follow-up forms, so several tests wait or go on with game.Top before
 * they compare.
 */
#include "base/text/TypedText.h"
#include "game/data/SoundDefine.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/screens/area/SubFormMapSelect.h"
#include "game/screens/area/SubFormNewAreaClerk.h"
#include "game/screens/awards/RivalNotices.h"
#include "game/screens/awards/SubFormRivalbattle.h"
#include "game/screens/awards/SubFormSalesRanking.h"
#include "game/screens/awards/SubFormSeasonRanking.h"
#include "game/screens/awards/SubFormStoreLocation.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "game/store/Finds.h"
#include "game/store/business/RivalManager.h"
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
        // The bound of 200 turns a form that refuses to close into a false instead of an endless
        // loop. watch runs before the tap, so it also sees the state in which the form opened.
        for (int taps = 0; taps < 200 && !form->IsFinished(); ++taps) {
            watch();
            game.Tap({120, 180});
        }
        return form->IsFinished();
    }
    // Amounts may still be counting up when a screen closes. Compared without these frames, a
    // reward could look too small.
    void LetCurrenciesCountUp() {
        game.CloseScreens();
        game.Frames(200);
    }
};

TEST(SeasonRewardTest, FallsByTensOfPlaces) {
    // First place alone gives 10 and places 2 to 10 give 9. After that a point is lost with each
    // ten places, so 11 gives 8 and 80 gives 2. The last point covers twenty places, 81 to 100,
    // where a plain step of ten would give nothing from 91 on. The -1 is the rank of a store
    // without an entry.
    for (const auto& [rank, points] :
         {std::pair{1, 10}, {2, 9}, {10, 9}, {11, 8}, {80, 2}, {81, 1}, {100, 1}, {101, 0}, {-1, 0}})
        EXPECT_EQ(SeasonRankingManager::GetRewardNum(rank), points) << rank;
}

TEST_F(AwardsTest, TheRankingClimbsToTheBestSellerAndPaysOnce) {
    Finds::DiscoverProduct(0);
    Data::productData[0].season_sell_count_ = 1234567;
    const std::int64_t points = S::Kpoint();
    const auto ranking = screen.Open<SubFormSeasonRankingSub>();
    // A key pressed during the climb must not close the ranking. After LIST_ANIM frames the list
    // has all its rows and stands at the top.
    game.Press(Canvas::KEY_SELECT);
    EXPECT_FALSE(ranking->IsFinished());
    game.Frames(SubFormSeasonRankingSub::LIST_ANIM);
    EXPECT_EQ(ranking->rows_.size(), 100u);
    EXPECT_EQ(ranking->GetList(SubFormSeasonRanking::kList).GetTopContentsNum(), 0);
    EXPECT_TRUE(screen.Shows(u"販売 1,234,567個 "));
    // Dragging upwards from row 4 scrolls the list down, so its first visible row is no longer 0.
    // The tap that follows on the same place must leave the ranking open.
    const Point middle = screen.RowPlace(SubFormSeasonRanking::kList, 4);
    game.Drag(middle, middle - Point(0, 60));
    game.Frames(20);
    EXPECT_GT(ranking->GetList(SubFormSeasonRanking::kList).GetTopContentsNum(), 0);
    game.Tap(middle);
    game.Frames(10);
    ASSERT_FALSE(ranking->IsFinished()) << "the list can be read";
    screen.Tap(48);
    ASSERT_TRUE(ranking->IsFinished());

    LetCurrenciesCountUp();
    // The 10 is GetRewardNum for first place, and it is added once.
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
    // Both prizes are earned before the ceremony, but it hands over only one: special is finished
    // by it, while nextYears stays unfinished.
    SpecialRewardData &special = Data::specialRewardData[SpecialRewardData::DIRTY_STORE],
                      &nextYears = Data::specialRewardData[SpecialRewardData::COMPETITION_WIN];
    special.SetCompleted(true);
    nextYears.SetCompleted(true);
    // Read before the ceremony opens, because that switches to its own music and has to bring this
    // one back at the end.
    const int music = AppData::GetPlayingBgm();
    const auto ceremony = screen.Open<Ceremony>();
    EXPECT_EQ(AppData::GetPlayingBgm(), SoundDefine::BgmGrandprix);
    std::vector<int> events;
    ASSERT_TRUE(TapAway(ceremony, [&] {
        const int event = ceremony->GetCurrentFrameEvent();
        // An event can outlast several taps, so a repeat of the latest one is left out. preReward3
        // still counts twice, since the special prize comes between its two appearances.
        if (event >= 0 && event < Ceremony::opening && (events.empty() || events.back() != event))
            events.push_back(event);
    }));
    EXPECT_THAT(events, testing::ElementsAre(Ceremony::preReward1, Ceremony::reward1, Ceremony::preReward2,
                                             Ceremony::reward2, Ceremony::preReward3, Ceremony::preSpecial,
                                             Ceremony::special, Ceremony::preReward3, Ceremony::reward3));
    // Five billion doesn't fit into 32 bits, so a score narrowed on its way to the stage would
    // show a different number here.
    EXPECT_EQ(ceremony->point_, u"5,000,000,000pt");
    EXPECT_TRUE(special.isFinish());
    EXPECT_FALSE(nextYears.isFinish());
    EXPECT_EQ(S::GrandprixWinCount, 1);
    EXPECT_EQ(AppData::GetPlayingBgm(), music);
}

TEST_F(AwardsTest, TheWholePrizeIsHandedOverBeforeAnybodySpeaks) {
    Player().annualHighScore_ = 5'000'000'000;
    ASSERT_TRUE(TapAway(screen.Open<SubFormSalesRankingSub>()));
    std::vector<Ref<SubFormEx>> seen;
    std::vector<Text> names;
    for (int taps = 0; taps < 100 && game.Top<SubFormEx>(); ++taps) {
        // Forms are compared by reference and not by class name, because two different
        // SubFormEvent follow each other and would otherwise count as one.
        if (seen.empty() || seen.back() != game.Top<SubFormEx>()) {
            seen.push_back(game.Top<SubFormEx>());
            names.push_back(seen.back()->ClassName());
        }
        game.Tap({120, 180});
    }
    EXPECT_EQ(names, (std::vector<Text>{u"SubFormEvent", u"SubFormEvent", u"SubFormTalk"}));
}

TEST_F(AwardsTest, BelowEveryThresholdTheOpponentsWin) {
    const auto ceremony = screen.Open<SubFormSalesRankingSub>();
    for (const auto& winner : ceremony->winners_)
        EXPECT_FALSE(winner.storeName.Contains(S::strName()));
    EXPECT_FALSE(ceremony->spReward_) << "a store that was never inspected isn't dirty";
    EXPECT_TRUE(TapAway(ceremony));
    EXPECT_EQ(S::GrandprixWinCount, 0);
}

TEST(StoreNameTest, ATypedOneIsNeverTranslatedOnStageOrAfterwards) {
    // The language is chosen when a Game is made, so this test can't use the fixture's and builds
    // its own game and driver.
    support::Game game({.english = true});
    support::ScreenDriver screen(game);
    game.NewQuietGame();
    // The name is a word whose translation is Victory, so a typed name that slips into translation
    // gives itself away by that word.
    S::strName = AsTyped(u"勝利");
    PlayerData::GetInstance().annualHighScore_ = 2345;
    Finds::DiscoverProduct(0);
    Data::productData[0].season_sell_count_ = 1234567;
    // Functions rather than finished forms, so that the second screen is created only after the
    // first has been closed.
    const std::function<Ref<TfFormBase>()> openers[] = {
        [] { return screens::Create(screens::SalesRanking{}); },
        [] { return screens::Create(screens::SeasonRanking{}); }};
    for (const auto& open : openers) {
        screen.Open(open());
        bool named = false;
        for (int taps = 0; taps < 200 && game.Top<SubFormEx>(); ++taps) {
            game.Press(Canvas::KEY_SELECT);
            const Text letters = screen.record.TakeLetters();
            // The name has to turn up at least once over all the taps, while the translated word
            // must be missing after each of them.
            named = named || letters.Contains(u"勝利");
            ASSERT_FALSE(letters.Contains(u"Victory"))
                << game.Top()->ClassName().ToUtf8() << letters.ToUtf8();
        }
        EXPECT_TRUE(named);
        game.CloseScreens();
    }
}

TEST_F(AwardsTest, TiesWinRoundsAndTheThirdDrivesTheRivalOut) {
    RivalManager& rivals = RivalManager::GetInstance();
    rivals.Appear(S::CurrentMapId, 0, false);
    rivals.StartBattle();
    // The own store sells nothing, so a rival's 0 is a tie, which counts as won, and a 1 is a lost
    // round. The wins run 1, 1, 2, 3: the loss doesn't set them back, and the last round brings
    // the notice.
    for (const int rivalSales : {0, 1, 0, 0}) {
        rivals.monthly_rival_sales_[S::CurrentMapId].fill(rivalSales);
        const auto round = screen.Open<SubFormRivalbattleSub>();
        EXPECT_EQ(round->isWin_, rivalSales == 0);
        ASSERT_TRUE(TapAway(round));
    }
    const auto notice = game.Top<SubFormRivalWithdrawSub>();
    ASSERT_TRUE(notice);
    // Counts the rival that was driven out and not the rounds, so three won rounds give 1. The
    // index is the area, not the map.
    EXPECT_EQ(rivals.rival_win_num_[Player().GetAreaId(S::CurrentMapId)], 1);
    // A tap after 20 frames comes too early to close the notice, but further taps do.
    game.Frames(20);
    game.Tap({120, 180});
    EXPECT_FALSE(notice->IsFinished());
    EXPECT_TRUE(TapAway(notice));
}

TEST_F(AwardsTest, SalesBeyond32BitsWinARoundWhoseResultNoTapCanSkip) {
    constexpr int kWonJingle = 31;
    RivalManager& rivals = RivalManager::GetInstance();
    rivals.Appear(S::CurrentMapId, 0, false);
    rivals.StartBattle();
    rivals.monthly_rival_sales_[S::CurrentMapId].fill(INT32_MAX);
    // Each map alone stays below INT32_MAX, 2,147,483,647, but together they make 4,000,000,000. A
    // signed 32-bit sum would overflow and could lose the round.
    for (const int mapId : {0, 1})
        Player().AddReportMonthPlus(mapId, 2'000'000'000, PlayerData::REPORTTYPE_PRODUCT, true);
    const auto round = screen.Open<SubFormRivalbattleSub>();
    EXPECT_TRUE(round->isWin_);
    EXPECT_EQ(round->storeSalesText_, u"4,000,000,000円");
    // Puts the animation straight at the rival's sales. A click there has to bring the result with
    // its jingle, not jump past it.
    round->anim_cnt_ = SubFormRivalbattleSub::RIVAL_SALES;
    round->OnClick(Key::_0);
    game.Frames();
    EXPECT_TRUE(AppData::IsPlaying(kWonJingle));
}

TEST_F(AwardsTest, ScreensWithNothingToShowCanBeLeft) {
    screen.Open(screens::CreateByName(u"SalesEvent"));
    screen.Back();
    EXPECT_TRUE(game.Until([&] { return !game.Top<SubFormEx>(); }, 60));

    // On a map without an area
    const int areaId = std::exchange(Player().map_owed_areaId_[S::CurrentMapId], -1);
    const auto areas = screen.Open<SubFormStoreLocationSub>(false);
    const auto notice = screen.Open<SubFormRivalWithdrawSub>();
    EXPECT_TRUE(TapAway(notice));
    // The notice can be tapped away although there is no area, and the list opened before it is on
    // top again.
    EXPECT_TRUE(areas->IsTop());
    Player().map_owed_areaId_[S::CurrentMapId] = areaId;
}

TEST_F(AwardsTest, TheOpeningNoticeNamesTheRivalOfTheArea) {
    // Closes the store of a rival that may already be there, so that rival 2 is the one the notice
    // has to name.
    RivalManager::GetInstance().CloseRivalStore(S::CurrentMapId);
    RivalManager::GetInstance().Appear(S::CurrentMapId, 2, false);
    const auto notice = screen.Open<SubFormRivalEventSub>();
    EXPECT_TRUE(notice->explain_.Contains(Data::rivalData[2].name_));
    EXPECT_TRUE(TapAway(notice));
    EXPECT_TRUE(Player().flg_eventAct.Has(PlayerData::EVENT_ACT_INIT_RIVAL_APPEAR));
}

TEST_F(AwardsTest, AtTheEndOfTheYearOnlyAYesLeavesTheAreas) {
    const auto areas = screen.Open<SubFormStoreLocationSub>(true);
    screen.ChooseRow(SubFormStoreLocation::kList, 6);
    EXPECT_TRUE(areas->IsTop());
    // Rows go by area id, so the area of the current map is also its row number.
    screen.ChooseRow(SubFormStoreLocation::kList, Player().GetAreaId(S::CurrentMapId));
    EXPECT_TRUE(game.Top<SubFormMapSelectSub>());
    screen.Back();
    // The order matters: after _1 the list must be back on top to be left a second time, and only
    // _0 finishes it.
    for (const Key::ID answer : {Key::_1, Key::_0}) {
        ASSERT_TRUE(areas->IsTop());
        screen.Back();
        screen.TapButton(answer);
    }
    EXPECT_TRUE(areas->IsFinished());
}

TEST_F(AwardsTest, TheHintNamesANewAreaOnlyWhileThereIsOne) {
    const Text hint = u"新しい地域に店舗をつくることができます";
    for (AreaData& area : Data::areaData)
        Finds::DiscoverArea(area.id_);
    Player().CurrentArea().SetGoalCleared(true);
    EXPECT_EQ(screen.Open<SubFormStoreLocationSub>(true)->explain_, hint);
    // Until here the areas are known and the goal of the current one is cleared, which brings the
    // hint. Once each area has been opened before and cleared, no new one is left to name.
    for (AreaData& area : Data::areaData) {
        area.SetOpenHereBefore(true);
        area.SetGoalCleared(true);
    }
    EXPECT_NE(screen.Open<SubFormStoreLocationSub>(true)->explain_, hint);
}

TEST_F(AwardsTest, TheNewYearLeadsFromTheAreasToANewStoreAndItsStaff) {
    constexpr int kFar = 5;
    Player().CurrentArea().SetGoalCleared(true);
    Finds::DiscoverArea(kFar);
    const std::int64_t price = Data::areaData[kFar].GetPrice();
    const auto tapUntil = [&](const Text& name) {
        for (int taps = 0; taps < 100 && game.Top()->ClassName() != name; ++taps) {
            // The form on top need not be a SubFormEx, in which case top is null, so it is tested
            // before softId2_ is read.
            if (const auto top = game.Top<SubFormEx>(); top && top->softId2_ == SoftLabel::MODORU)
                game.Key("escape");
            else
                game.Tap({120, 180});
            screen.Settle();
        }
        return game.Top()->ClassName() == name;
    };
    // Starts two frames before the year ends, so the forms come up through the normal run of the
    // game and in its own order.
    S::ElapsedTime = CElapsedTime::YEAR_FRAME - 2;
    ASSERT_TRUE(game.Until([&] { return game.Top<SubFormEx>() != nullptr; }));
    ASSERT_TRUE(tapUntil(u"SubFormStoreLocation"));
    screen.Settle();
    // Set only now, because the turn of the year may itself change the money. Paying the price
    // once then leaves exactly 7.
    S::Money = price + 7;
    screen.ChooseRow(SubFormStoreLocation::kList, kFar);
    screen.TapButton(Key::USER1);
    game.TapValue(Key::USER1);
    game.Key("escape");  // too late: it is paid
    ASSERT_TRUE(tapUntil(u"SubFormNewAreaClerk"));
    // A shift with -1 has no clerk; the new store must come with all its shifts filled.
    for (const auto& shift : game.Top<SubFormNewAreaClerkSub>()->rows_)
        EXPECT_NE(shift.clerkId_, -1);
    EXPECT_EQ(std::pair(Player().GetAreaId(S::CurrentMapId), S::Money()), std::pair(kFar, std::int64_t{7}));
    screen.Settle();
    screen.Back();
    // Once the staff form is left, no other form of the chain may remain above the game.
    EXPECT_EQ(game.Top(), AppData::GetInstance().gameForm_);

    const auto areas = screen.Open<SubFormStoreLocationSub>(false);
    EXPECT_GT(areas->GetList(SubFormStoreLocation::kList).GetLastContentsNum(), kFar);
}

}  // namespace
}  // namespace game
