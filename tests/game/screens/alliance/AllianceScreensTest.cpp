/*
 * Plays the alliance screens and the area goal by touches, keys and direct calls, and checks what
 * happens to money, gauge and screens. Most tests put three method ids into negotiation_id_, with
 * -1 for an empty slot, open the challenge with partner 0, wait in Ready and press the start
 * button. The methods are then presented in turn; a gauge that fills wins at once, and one that
 * stays short leads to the reel. The tables and managers are shared with the game, so the tests
 * set their values directly.
 */
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/screens/alliance/SubFormAlliance.h"
#include "game/screens/alliance/SubFormAllianceChallenge.h"
#include "game/screens/alliance/SubFormAllianceNegotiationList.h"
#include "game/screens/alliance/SubFormAreaGoal.h"
#include "game/screens/base/Element.h"
#include "game/screens/event/SubFormTalk.h"
#include "game/state/S.h"
#include "game/store/Topics.h"
#include "game/store/business/AllianceManager.h"
#include "game/store/business/RivalManager.h"
#include "game/turn/SaveManager.h"
#include "tests/support/game/ScreenDriver.h"

#include <map>

namespace game {
namespace {

using Challenge = SubFormAllianceChallengeSub;
using Picker = SubFormAllianceNegotiationListSub;
using testing::ElementsAre;
// Ids of the scroll lists, as the screen driver takes them to choose a row.
constexpr int kPartnerList = 90, kMethodList = 4;

class AllianceScreens : public support::ScreenFixture {
  protected:
    // A million covers the costs, so money matters only where a test sets it lower.
    AllianceScreens() {
        game.NewQuietGame();
        SetMoney(1'000'000);
    }

    static PlayerData& Player() { return PlayerData::GetInstance(); }
    // Adding nothing gives the present total.
    static std::int64_t Money() { return AppData::AddMoney(0); }
    // Adds the difference: with 1,000,000 held and 300 wanted, that is -999,700.
    static void SetMoney(std::int64_t amount) { AppData::AddMoney(amount - Money()); }
    static int OpeningCost(int id = 0) { return AllianceManager::GetInstance().GetInitAllianceCost(id); }
    static int PriceOf(int method) { return Data::allianceNegotiationData[method].requireMoney_; }
    static AllianceData& Partner() { return Data::allianceData[0]; }
    bool IsOnMainScreen() const { return game.Top() == AppData::GetInstance().gameForm_; }

    /// Until the message is typed and the covers have slid.
    Ref<Challenge> Ready() {
        game.Frames(30);
        // Null when another screen is on top, so tests also use the result to check that the
        // negotiation is back.
        return game.Top<Challenge>();
    }
    void ReadTalks() {
        // Does nothing when no talk is open, and gives up after 60 taps.
        for (int i = 0; i < 60 && game.Top()->ClassName() == u"SubFormTalk"; ++i) {
            game.Tap({120, 200});
            game.Frames(10);
        }
    }
    /// An attempt by three methods, up to the first one.
    Ref<Challenge> PresentThrice() {
        Player().negotiation_id_ = {0, 0, 0};
        screen.Open<Challenge>(0);
        const auto negotiation = Ready();
        screen.TapButton(Key::_0);
        // The wait returns as soon as the first method is being presented, so a test can step in
        // from there.
        game.Until([&] { return negotiation->GetPhase() == Challenge::Phase::Present; });
        return negotiation;
    }
    /// Touches and keys on the way change nothing, but for stopping the reel. True when there was one.
    bool PlayToEnd(const Ref<Challenge>& negotiation) {
        bool spun = false;
        for (int i = 0; i < 200 && negotiation->IsTop(); ++i) {
            // Looked at before the input below, because that input can stop the reel and end the
            // phase.
            spun = spun || negotiation->GetPhase() == Challenge::Phase::Reel;
            negotiation->InputKey(Key::_0);
            // The button for going back must be refused while the attempt runs.
            EXPECT_FALSE(game.PressSoft(SoftLabel::SoftButton(SoftLabel::MODORU)));
            game.Tap({120, 200});
            game.Frames(5);
        }
        return spun;
    }
};

TEST(NegotiationReel, RestsOnACellJustAheadAndWinsAtItsRate) {
    // Stopping is tried from the start and from several later offsets, since the reel may have to
    // pass its end on the way to a cell.
    for (const int steps : {0, 1, 395, 396, 399}) {
        NegotiationReel reel(37);
        int wins = 0;
        for (int cell = 0; cell < NegotiationReel::kCells; ++cell)
            wins += reel.Wins(cell);
        EXPECT_EQ(wins, 37);
        for (int i = 0; i < steps; ++i)
            reel.Step();
        const int from = reel.Offset();
        reel.Stop();
        // Coming to rest takes 47 steps, no fewer: it is still moving before each of them and at
        // rest after the last.
        for (int i = 0; i < 47; ++i) {
            EXPECT_FALSE(reel.IsAtRest());
            reel.Step();
        }
        EXPECT_TRUE(reel.IsAtRest());
        EXPECT_EQ(reel.Offset() % 24, 0);
        // Adding 2400 keeps the difference positive when the reel has passed its end: from 2390 to
        // 24 gives 34. It must move on, but by no more than 72, which is three cells of 24.
        EXPECT_THAT((reel.Offset() - from + 2400) % 2400, testing::AllOf(testing::Ge(1), testing::Le(72)));
    }
}

TEST_F(AllianceScreens, APartnerIsLostAndThenWon) {
    Partner().SetFound(true);
    Partner().currentValue_ = 0;
    Partner().gaugeMax_ = 10'000;  // no cell of the reel wins
    const int music = AppData::GetPlayingBgm();
    const auto list = port::As<SubFormAllianceSub>(screens::Open(screens::Alliance{-1}));
    screen.Settle();
    screen.ChooseRow(kPartnerList, 0);
    const auto negotiation = Ready();
    ASSERT_TRUE(negotiation);
    // All slots are empty, so starting must not count as an attempt.
    negotiation->InputKey(Key::_0);
    EXPECT_EQ(Player().alliance_nego_num, 0) << "nothing to present";

    screen.ChooseRow(Challenge::kSlotList, 2);
    // Row 0 of the methods empties the slot, so row 1 is method 0. It lands in the third slot and
    // leaves the others at -1.
    screen.ChooseRow(kMethodList, 1);
    ASSERT_EQ(Ready(), negotiation);
    EXPECT_THAT(Player().negotiation_id_, ElementsAre(-1, -1, 0));
    // Just enough for one attempt, so a balance of 0 afterwards shows that it was paid once.
    SetMoney(OpeningCost());
    screen.TapButton(Key::_0);
    EXPECT_TRUE(PlayToEnd(negotiation));
    EXPECT_EQ(Money(), 0);
    EXPECT_EQ(Player().alliance_nego_num, 1);
    EXPECT_EQ(Partner().NegotiationChallengeCount, 1);
    EXPECT_EQ(Partner().currentValue_, Data::allianceNegotiationData[0].favoritePlusValue_);
    EXPECT_EQ(game.Top<SubFormTalk>()->charaName_, Data::eventCustomerData[Partner().eventCustomerId_].name_)
        << "nobody consoles before the partner has refused";
    ReadTalks();
    ASSERT_EQ(Ready(), negotiation);
    EXPECT_NE(negotiation->negotiationTextColor_, layout::kBlack);
    // With no money left, the start button leads at most to a talk and the count of attempts stays
    // at 1.
    screen.TapButton(Key::_0);
    ReadTalks();
    EXPECT_EQ(Player().alliance_nego_num, 1) << "short of money";

    SetMoney(OpeningCost());
    // One short of full, so a single method wins and no reel is spun.
    Partner().currentValue_ = Partner().gaugeMax_ - 1;
    ASSERT_EQ(Ready(), negotiation);
    screen.TapButton(Key::_0);
    EXPECT_FALSE(PlayToEnd(negotiation));
    EXPECT_TRUE(Partner().isCompleted());
    EXPECT_FALSE(Partner().isNew());
    // The music from before the negotiation must be back after the win.
    EXPECT_EQ(AppData::GetPlayingBgm(), music);
    ReadTalks();
    // Once the partner is won, the list below closes by itself too.
    EXPECT_TRUE(game.Until([&] { return list->IsFinished(); }));
}

TEST_F(AllianceScreens, OnlyWhatWasPresentedIsPaid) {
    const struct {
        std::array<int, 3> slots;
        int gauge, paid;
    } cases[] = {
        {{1, 2, 3}, 99, PriceOf(1)}, {{1, -1, 3}, 99, PriceOf(1)}, {{77, 2, 3}, 80, PriceOf(2) + PriceOf(3)}};
    // Without scripts to run on success, nothing they might give can blur the money compared
    // below.
    Partner().execScriptSuccess_ = Partner().execScriptSuccessRate100_ = {};
    for (const auto& c : cases) {
        Player().negotiation_id_ = c.slots;
        Partner().currentValue_ = c.gauge;
        const std::int64_t before = Money();
        screen.Open<Challenge>(0);
        const auto negotiation = Ready();
        screen.TapButton(Key::_0);
        EXPECT_FALSE(PlayToEnd(negotiation));
        EXPECT_EQ(negotiation->result_, AppData::Yes);
        EXPECT_EQ(before - Money(), OpeningCost() + c.paid);
        // Clears the screens that a win has left open, so the next case starts from the store.
        game.CloseScreens();
    }
}

TEST_F(AllianceScreens, ClosingTheWindowEndsAnAttemptWithWhatWasPresentedAndWon) {
    using Phase = Challenge::Phase;
    const struct {
        Phase phase;
        int gauge, gaugeMax, presented;
        // While the partner is still on the way nothing has been presented. From 99 one method
        // fills the gauge; with 10 of 10,000 all three are used up before the reel.
        bool isWon;
    } cases[] = {{Phase::Travel, 10, 100, 0, false},
                 {Phase::Curtain, 99, 100, 1, true},
                 {Phase::Reel, 10, 10'000, 3, false},  // no cell of the reel wins
                 {Phase::Result, 99, 100, 1, true}};
    for (const auto& c : cases) {
        Player().negotiation_id_ = {1, 1, 1};
        // An earlier case may have won this partner, which would spoil the check of the next.
        Partner().SetCompleted(false);
        Partner().currentValue_ = c.gauge;
        Partner().gaugeMax_ = c.gaugeMax;
        const std::int64_t before = Money();
        screen.Open<Challenge>(0);
        const auto negotiation = Ready();
        screen.TapButton(Key::_0);
        ASSERT_TRUE(game.Until([&] { return negotiation->GetPhase() == c.phase; }));
        // Saving for the end settles the attempt on the spot and closes its screens.
        SaveManager::GetInstance()->SaveForEnd();
        EXPECT_TRUE(IsOnMainScreen());
        // The opening cost is due only once something has been presented: nothing for the first
        // case, and the opening cost plus three times the price of method 1 for the reel.
        EXPECT_EQ(before - Money(), c.presented > 0 ? OpeningCost() + c.presented * PriceOf(1) : 0);
        EXPECT_EQ(Partner().currentValue_ > c.gauge, c.presented > 0);
        EXPECT_EQ(Partner().isCompleted(), c.isWon);
    }
}

TEST_F(AllianceScreens, AnAllianceIsSavedThoughTheWindowClosesOnThePartnersThanks) {
    Player().negotiation_id_ = {1, 1, 1};
    Partner().currentValue_ = 99;
    screen.Open<Challenge>(0);
    Ready();
    screen.TapButton(Key::_0);
    ASSERT_TRUE(game.Until([&] { return bool(game.Top<SubFormTalkSub>()); }));
    SaveManager::GetInstance()->SaveForEnd();
    // Reads the saved game back, so the check is on what was written and not on what is still in
    // memory.
    game.Load(2);
    EXPECT_TRUE(Partner().isCompleted());
}

TEST_F(AllianceScreens, ANegotiationIsPlayedByKeys) {
    screen.Open<Challenge>(0);
    const auto negotiation = Ready();
    // The first press of down selects the first slot, and return opens the choice of methods for
    // it.
    screen.Keys("down return");
    screen.Settle();
    ASSERT_TRUE(game.Top<Picker>());
    // Two presses reach the second row, which is method 0, as the first row empties the slot.
    screen.Keys("down down return");
    ASSERT_EQ(Ready(), negotiation);
    EXPECT_EQ(Player().negotiation_id_[0], 0);
    screen.Keys("down return");
    ASSERT_TRUE(game.Until([&] { return negotiation->GetPhase() == Challenge::Phase::Reel; }));
    screen.Keys("return");
    EXPECT_TRUE(game.Until([&] { return negotiation->GetPhase() == Challenge::Phase::Result; }));
    EXPECT_EQ(Player().alliance_nego_num, 1);
}

TEST_F(AllianceScreens, ARunningAttemptIgnoresArrowsAndEscape) {
    Player().negotiation_id_ = {0, 0, 0};
    screen.Open<Challenge>(0);
    const auto negotiation = Ready();
    // Selects the first slot, so an arrow that was not ignored would show as a changed selection
    // below.
    screen.Keys("down");
    negotiation->InputKey(Key::_0);
    ASSERT_TRUE(game.Until([&] { return negotiation->GetPhase() == Challenge::Phase::Gauge; }));
    screen.Keys("right escape");
    game.Frames(10);
    ASSERT_EQ(game.Top(), negotiation) << "the raised gauge is not yet paid for";
    EXPECT_EQ(negotiation->GetList(Challenge::kSlotList).GetSelectId(), 0);
}

TEST_F(AllianceScreens, ItsMusicEndsWithTheNegotiationWhenNonePlayedBefore) {
    // With no music to return to, the negotiation must still stop its own when it is left.
    AppData::StopBgm();
    screen.Open<Challenge>(0);
    Ready();
    ASSERT_EQ(AppData::GetPlayingBgm(), SoundDefine::BgmAllianceChallenge);
    screen.Back();
    EXPECT_NE(AppData::GetPlayingBgm(), SoundDefine::BgmAllianceChallenge);
}

TEST_F(AllianceScreens, TheGaugeNeverFallsBelowZeroAndMayHaveNoRange) {
    Player().negotiation_id_ = {1, -1, -1};
    Data::allianceNegotiationData[1].plusValue_ = -50;
    for (const int gaugeMax : {100, 0}) {
        Partner().gaugeMax_ = gaugeMax;
        // 10 - 50 would be -40, so the gauge must stop at 0. With a maximum of 0 it starts at 0 of
        // 0, which must not pass for a full gauge.
        Partner().currentValue_ = std::min(10, gaugeMax);
        screen.Open<Challenge>(0);
        const auto negotiation = Ready();
        screen.TapButton(Key::_0);
        EXPECT_TRUE(PlayToEnd(negotiation));
        EXPECT_EQ(Partner().currentValue_, 0);
        EXPECT_FALSE(Partner().isCompleted());
        game.CloseScreens();
    }
}

TEST_F(AllianceScreens, HoldingTheScreenHurries) {
    const auto negotiation = PresentThrice();
    // A drag from a point to itself is a finger held still.
    game.Drag({120, 200}, {120, 200}, 75);
    // The phases are declared in the order in which they are passed, so this accepts the curtain
    // or anything later.
    EXPECT_GE(negotiation->GetPhase(), Challenge::Phase::Curtain);
}

TEST_F(AllianceScreens, AFingerThatHurriedDoesNotStopTheReel) {
    Partner().gaugeMax_ = 10'000;
    const auto negotiation = PresentThrice();
    // Pressed and not released, so the finger is still down when the reel begins.
    game.Input("1 press 240 400");
    ASSERT_TRUE(game.Until([&] { return negotiation->GetPhase() == Challenge::Phase::Reel; }));
    game.Frames(10);
    game.Input("1 release");
    // Lifting that finger must not stop the reel; the wait leaves enough time for it to show if it
    // did. Only the fresh tap below does.
    game.Frames(120);
    EXPECT_EQ(negotiation->GetPhase(), Challenge::Phase::Reel);
    game.Tap({120, 200});
    EXPECT_TRUE(game.Until([&] { return negotiation->GetPhase() == Challenge::Phase::Result; }));
}

TEST_F(AllianceScreens, AHurriedAttemptPlaysNoSoundTwice) {
    constexpr int kLiked = 8, kPlain = 37, kDrumRoll = 32;
    Partner().gaugeMax_ = 10'000;
    const auto negotiation = PresentThrice();
    game.Input("1 press 240 400");
    std::map<int, int> starts;
    ASSERT_TRUE(game.Until(
        [&] {
            for (const int sound : {kLiked, kPlain, kDrumRoll}) {
                // Each sound is stopped as soon as it has been counted, so one that plays on is
                // not counted twice, and a higher count means that it was started again.
                starts[sound] += AppData::IsPlaying(sound);
                AppData::GetInstance().StopSe(sound);
            }
            return negotiation->GetPhase() == Challenge::Phase::Reel;
        },
        200));
    // Three methods are presented, each with one of the two sounds at most.
    EXPECT_LE(starts[kLiked] + starts[kPlain], 3);
    EXPECT_EQ(starts[kDrumRoll], 1);
}

TEST_F(AllianceScreens, ARepeatedChoiceOpensOneScreen) {
    Partner().SetFound(true);
    const auto forms = [] { return FormManager::GetInstance().GetFormsNum(); };
    const auto chooseTwice = [&](SubFormEx& list) {
        const int before = forms();
        // Two calls with no frame between them, as when a choice is repeated before the new screen
        // is up.
        list.OnSelectedScrollList(0);
        list.OnSelectedScrollList(0);
        screen.Settle();
        EXPECT_EQ(forms(), before + 1) << list.ClassName().ToUtf8();
    };
    chooseTwice(*screen.Open<SubFormAllianceSub>());
    // The negotiation opened by the first choice is on top now, and the same is asked of its list
    // of slots.
    chooseTwice(*Ready());
}

TEST_F(AllianceScreens, SalesBeyondThirtyTwoBitsReachTheGoal) {
    AreaData& area = Player().CurrentArea();
    area.rival_ = -1;
    // Twice 2,000,000,000 is 4,000,000,000, beyond the 2,147,483,647 that a signed 32-bit number
    // holds.
    for (int i = 0; i < 2; ++i) {
        Player().AddReportMonthPlus(S::CurrentMapId, 2'000'000'000, PlayerData::REPORTTYPE_PRODUCT, true);
        Player().RegistProductSales(S::CurrentMapId, 2'000'000'000);
    }
    area.Ch_Goal(S::CurrentMapId, false);
    EXPECT_TRUE(area.isGoalCleared());
}

TEST_F(AllianceScreens, AMethodNeedsMoreThanItsTopic) {
    const int topic = Topics::GetMapTopic(S::CurrentMapId);
    // Method 1 asks for exactly the topic that the map has, which is not enough; method 2 asks for
    // one less and can be chosen.
    Data::allianceNegotiationData[1].requireTopic_ = topic;
    Data::allianceNegotiationData[2].requireTopic_ = topic - 1;
    Player().negotiation_id_ = {0, 0, 0};
    screen.Open<Challenge>(0);
    for (const int slot : {0, 1, 2}) {
        Ready();
        screen.ChooseRow(Challenge::kSlotList, slot);
        // Row 2 is method 1, which is refused, so the choice of methods stays open.
        screen.TapRow(kMethodList, 2);
        ASSERT_TRUE(game.Top<Picker>());
        if (slot == 2) break;
        // The first slot gets method 2 from row 3 and the second is emptied. The third is left by
        // going back, so it keeps its method 0.
        screen.ChooseRow(kMethodList, slot == 0 ? 3 : Picker::REMOVE_INDEX);
    }
    screen.Back();
    Ready();
    EXPECT_THAT(Player().negotiation_id_, ElementsAre(2, -1, 0));
    screen.Back();
    EXPECT_TRUE(IsOnMainScreen());
}

TEST_F(AllianceScreens, TheListPutsImportantPartnersFirstAndAsksForTheOpeningCost) {
    screen.Open<SubFormAllianceSub>();
    EXPECT_TRUE(screen.Shows(u"現在は交渉相手がいません"));
    screen.Back();

    for (const int id : {0, 1, 28})
        Data::allianceData[id].SetFound(true);
    // One short of the cost: choosing a partner leads to no negotiation, and the list is on top
    // again after the talk.
    SetMoney(OpeningCost() - 1);
    const auto list = screen.Open<SubFormAllianceSub>(1);
    ASSERT_EQ(list->rows_.size(), 3u);
    // Partner 28 comes first although its id is the highest of the three.
    EXPECT_EQ(list->selectAlliance_, Data::allianceData[28].GetName());
    const Color tooDear = list->rows_[1].negotiationTextColor_;
    screen.ChooseRow(kPartnerList, 1);
    ReadTalks();
    ASSERT_EQ(game.Top(), list);
    SetMoney(OpeningCost());
    screen.ChooseRow(kPartnerList, 1);
    ASSERT_TRUE(Ready());
    screen.Back();
    EXPECT_FALSE(list->rows_[1].showNew_);
    // The list was not opened again, so its rows must have been renewed on the way back: the mark
    // for new is gone and the colour has changed with the money.
    EXPECT_NE(list->rows_[1].negotiationTextColor_, tooDear);
}

TEST_F(AllianceScreens, ATutorialThatCannotBePaidCanBeLeft) {
    Partner().SetFound(true);
    SetMoney(0);
    screen.Open<SubFormAllianceSub>(0, 2);
    screen.ChooseRow(kPartnerList, 0);
    ASSERT_TRUE(Ready());
    // The first step back leaves the negotiation, the second the list, although nothing was paid.
    screen.Back();
    screen.Back();
    EXPECT_TRUE(IsOnMainScreen());
}

TEST_F(AllianceScreens, AGoalShowsItsProgressAndItsVerdict) {
    AreaData& area = Player().CurrentArea();
    RivalManager& rival = RivalManager::GetInstance();
    area.rival_ = 0;
    area.goal_passed_ = {};
    // The first season is won and the second lost, and the screen must mark each accordingly.
    rival.winLose_ = {RivalManager::WIN, RivalManager::LOSE, -1, -1};
    const auto progress = screen.Open<SubFormAreaGoalSub>();
    EXPECT_TRUE(progress->showWinNum_ && progress->seasons_[0].isSeasonWin_ &&
                progress->seasons_[1].isSeasonLose_);
    screen.Tap(75);
    EXPECT_EQ(game.Top(), progress);
    screen.Back();

    // The verdict on the year is shown while this flag is set, and closing the screen must clear
    // it.
    rival.flag_ = RivalManager::FLAG_ANNUAL_BATTLE_END;
    Player().annual_sales_[area.id_] = 1234;
    screen.Open<SubFormAreaGoalSub>(true);
    for (const Text& text : {Text(u"今年は達成できませんでした"), Text(u"また来年"), Text(u"1,234円")})
        EXPECT_TRUE(screen.Shows(text));
    screen.Back();
    EXPECT_FALSE(rival.flag_.Has(RivalManager::FLAG_ANNUAL_BATTLE_END));

    area.rival_ = -1;
    // Sales equal to the goal are enough when there is no rival. Ch_Goal brings up the verdict
    // itself here, with no screen opened by the test.
    Player().annual_sales_[area.id_] = area.annualSales_;
    area.Ch_Goal(S::CurrentMapId, true);
    screen.Settle();
    EXPECT_TRUE(screen.Shows(u"見事に達成!"));
    EXPECT_TRUE(screen.Shows(MyFormBase::YEN(area.annualSales_))) << "those of the year that has ended";
    screen.Back();
    EXPECT_TRUE(IsOnMainScreen());
}

}  // namespace
}  // namespace game
