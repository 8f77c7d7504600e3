/*
 * Drives the clerk screens by keys and taps: seating and hiring, the clerk card with its levels,
 * name and plan, and the report on growth and wages. Each fixture test begins in a quiet new game
 * with one clerk of store 0 at hand, and changes shared tables such as Data::clerkData, PlayerData
 * and S directly before it opens a screen. Hiring runs from the shift table to the list of
 * available clerks and on to the hire screen, so helpers that look at the top screen depend on
 * that order. Results are read both from the screens and from the records behind them.
 */
#include "base/text/TypedText.h"
#include "framework/world/WorldComponent.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/SubFormDialog.h"
#include "game/screens/clerk/SubFormAvailableClerkList.h"
#include "game/screens/clerk/SubFormClerkAllList.h"
#include "game/screens/clerk/SubFormClerkCard.h"
#include "game/screens/clerk/SubFormLevelUp.h"
#include "game/screens/clerk/SubFormNewClerk.h"
#include "game/screens/clerk/SubFormPreLvUp.h"
#include "game/screens/main/GameForm.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "game/store/Finds.h"
#include "game/store/map/GameMap.h"
#include "game/store/people/ClerkTraining.h"
#include "game/turn/SaveManager.h"
#include "tests/support/game/ScreenDriver.h"
#include "tests/support/game/StoreKit.h"

namespace game {
namespace {

using Available = SubFormAvailableClerkListSub;
using Shifts = SubFormClerkAllListSub;

class ClerkTest : public support::ScreenFixture {
  protected:
    void SetUp() override {
        game.NewQuietGame();
        Data::eventData[89].AddExeCount();
        clerk = People().GetClerkList(0).front();
        // Fixes the price of levels, so that the tests can count in exact points: going up from
        // level 0 costs 100, and each level after that 10 more.
        Record().lvUpCost_ = {100, 1090};
    }
    static HumanManager& People() { return HumanManager::GetInstance(); }
    ClerkData& Record() const { return *clerk->cl_data_; }
    // True when no other screen lies over the store.
    static bool IsInStore() { return support::Game::Top() == AppData::GetInstance().gameForm_; }
    /// One who may work the shift and has not been hired.
    static ClerkData& FindApplicant(int shift) {
        // The shift flags are neighbouring bits that begin with the night, so shifting by the
        // number of the shift picks its flag. The result is dereferenced at once, so the data must
        // hold such a clerk.
        return *std::ranges::find_if(Data::clerkData, [&](const ClerkData& c) {
            return c.id_ != ClerkData::MANAGER && !c.IsInContract() &&
                   c.Check(ClerkData::FLAG_SHIFT_NIGHT << shift);
        });
    }
    // Needs the list of available clerks on top. The row is looked up by id, because its place
    // depends on who else is listed.
    void ChooseClerk(int id) {
        const auto& rows = game.Top<Available>()->rows_;
        screen.ChooseRow(Available::kList, std::ranges::find(rows, id, &ClerkRow::id_) - rows.begin());
    }

    Ref<Clerk> clerk;
};

TEST_F(ClerkTest, TheTotalOfTheShiftsHasTheBonusOfThoseWhoHaveWorkedANight) {
    // The bonus goes in once. It follows the flag of a night already worked and not the present
    // shift: the flagged clerk stands at noon, while the others are put on the night shift without
    // the flag and add only their salaries.
    std::int64_t wages = Define::CLERK_NIGHT_SHIFT_BONUS;
    clerk->flag_cl_.Set(Clerk::FLAG_CL_WORK_ON_NIGHT_SHIFT);
    const auto clerks = People().GetClerkList(0);
    for (const Ref<Clerk>& each : clerks) {
        each->shift_ = each == clerk ? CElapsedTime::SHIFT::NOON : CElapsedTime::SHIFT::NIGHT;
        wages += each->cl_data_->GetSalary();
    }
    EXPECT_EQ(MyFormBase::Comma(wages), screen.Open<Shifts>()->totalSalary_);
}

TEST_F(ClerkTest, AnApplicantIsHiredForAnEmptySeatAndComesToWork) {
    // Seats are numbered six to a shift, and this is the last one of the current shift; for shift
    // 2 it is 2 * 6 + 5 = 17.
    const int shift = CElapsedTime::GetShift(), seat = shift * 6 + 5;
    ClerkData& applicant = FindApplicant(shift);
    PlayerData::GetInstance().clerk_find[applicant.id_] = true;
    // Seven more than the contract costs, so that a second payment would show.
    S::Money = applicant.GetContract() + 7;
    const auto shifts = screen.Open<Shifts>();
    screen.ChooseRow(Shifts::kSeatList, seat);
    ChooseClerk(applicant.id_);
    ASSERT_EQ(game.Top()->ClassName(), u"SubFormClerkHire");
    // Presses return each time the condition is checked, until the hire screen has given way to
    // the dialog.
    ASSERT_TRUE(
        game.Until([&] { return game.Key("return"), game.Top<SubFormDialogOKSub>() != nullptr; }, 400));
    screen.Settle();
    EXPECT_EQ(S::Money(), 7);
    screen.Back();  // hired, but not for this shift
    EXPECT_TRUE(applicant.IsInContract());
    // -1 stands for no shift. Leaving the list keeps the contract but assigns no seat.
    EXPECT_EQ(People().GetClerk(applicant.id_)->shift_, -1);

    // Choosing him again now only fills the seat, so the money stays at 7.
    ChooseClerk(applicant.id_);
    screen.TapButton(Key::_0);
    EXPECT_EQ(game.Top<Shifts>(), shifts);
    EXPECT_EQ(S::Money(), 7);
    EXPECT_EQ(std::ranges::count(shifts->seats_, applicant.id_, &Shifts::Seat::clerkId_), 1);
    screen.Back();
    // The shifts are six hours long, so shift * 6 is also the hour at which one begins. The extra
    // 300 steps give the clerk time to arrive.
    game.Steps(support::store::StepsUntilHour(shift * 6) + 300);
    EXPECT_THAT(People().GetClerkList(0, false, true), testing::Contains(People().GetClerk(applicant.id_)));
}

TEST_F(ClerkTest, WhoWasHiredForASeatHasItThoughTheWindowClosesOnHisWelcome) {
    const int shift = CElapsedTime::GetShift();
    ClerkData& applicant = FindApplicant(shift);
    S::Money = applicant.GetContract();
    const auto& bars = As<GameForm>(AppData::GetInstance().gameForm_)->infoBarController_.Bars();
    // Counted before the discovery. The vector is held by reference, so its size after the hire
    // tells whether the bar of the application is gone again.
    const std::size_t before = bars.size();
    Finds::DiscoverClerk(applicant.id_, true);
    screen.Open<Shifts>();
    screen.ChooseRow(Shifts::kSeatList, shift * 6 + 5);
    ChooseClerk(applicant.id_);
    screen.TapButton(Key::USER1);
    ASSERT_TRUE(applicant.IsInContract());
    EXPECT_EQ(bars.size(), before) << "his application is news no more";
    // Saves while the screens of the hire may still be open. The shift must be settled by then,
    // without waiting for the player to close them.
    SaveManager::GetInstance()->SaveForEnd();
    EXPECT_EQ(People().GetClerk(applicant.id_)->shift_, shift);
}

TEST_F(ClerkTest, WhoIsHiredAgainOnTheWayOutIsListedAsHiredWithoutAShift) {
    const int shift = CElapsedTime::GetShift();
    ClerkData& applicant = FindApplicant(shift);
    PlayerData::GetInstance().clerk_find[applicant.id_] = true;
    S::Money = applicant.GetContract();
    // Makes a clerk who still exists in the store but no longer has a contract, the state of one
    // who is leaving.
    People().CreateClerk(0, applicant, -1);
    applicant.SetFlag2(ClerkData::FLAG2_INCONTRACT, false);
    const auto list = screen.Open<Available>(-1, shift);
    ChooseClerk(applicant.id_);
    screen.TapButton(Key::USER1);
    // Return is pressed only while something covers the list. A press on the list itself could
    // choose a row.
    ASSERT_TRUE(game.Until([&] { return list->IsTop() || (game.Key("return"), false); }, 400));
    game.Frames(2);
    EXPECT_EQ(game.Top(), list);
    EXPECT_TRUE(std::ranges::find(list->rows_, applicant.id_, &ClerkRow::id_)->isInContract_);
}

TEST_F(ClerkTest, AHireIsAnnouncedForTheStoreThatIsShown) {
    support::store::Opened<screens::NewClerk> notices;
    support::store::Opened<screens::Talk> greetings;
    // The hire screen is given only the id of the applicant, so it has to take the store from the
    // map on show, here 3.
    MapManager::GetInstance().ChangeMap(3, true, true);
    const ClerkData& applicant = FindApplicant(0);
    S::Money = applicant.GetContract();
    screen.Open(screens::Create(screens::ClerkHire{applicant.id_}));
    screen.TapButton(Key::USER1);
    ASSERT_FALSE(notices.empty() || greetings.empty());
    EXPECT_EQ(std::tuple(notices[0].mapId, greetings[0].mapId, S::Money()), std::tuple(3, 3, 0));
}

TEST_F(ClerkTest, DetailsOpenTheSelectedClerkAndTheListFollowsTheCard) {
    PlayerData& player = PlayerData::GetInstance();
    // A second row is needed, so that the card has a page to turn to.
    player.clerk_find[FindApplicant(clerk->shift_).id_] = true;
    // Rain or snow would double the level gained, and the test expects exactly one. The 100 points
    // below pay for just that step from level 0.
    player.nowWeather_ = PlayerData::WEATHER_SUNNY;
    S::Kpoint = 100;
    const auto list = screen.Open<Available>(clerk->cl_data_id, clerk->shift_);
    const int shownLv = list->rows_[0].shownLv_;
    screen.TapButton(Key::USER1);
    ASSERT_TRUE(game.Top<SubFormClerkCardSub>());
    screen.TapButton(Key::USER1);  // a level for the seat's clerk
    game.Frames(135);
    screen.TapButton(Key::_9);
    screen.Back();
    ASSERT_EQ(game.Top<Available>(), list);
    // Two things come back from the card: the new level in row 0, and the selection on row 1, the
    // clerk whose page was shown last.
    EXPECT_EQ(list->rows_[0].shownLv_, shownLv + 1);
    EXPECT_EQ(list->GetList(Available::kList).GetSelectId(), 1);

    screen.TapRow(Available::kList, 0);
    screen.TapButton(Key::USER1);
    EXPECT_EQ(screen.Top().pageNum_, 0);
    EXPECT_TRUE(screen.Shows(Record().nickName_));
}

TEST_F(ClerkTest, OneTapOnTheMapFollowsAClerkAndTheNextOpensTheCard) {
    const Ref<Clerk> cashier = People().GetClerkList(0, false, true).front();
    // The world stands still, so the cashier is not walking away between the taps.
    GameForm::World().IsPlaying = false;
    const Rect lot = GameForm::Map().Lot.Range();
    cashier->PlaceAt(
        GameForm::Map().GetCellCenter(lot.Right() - 2, lot.Bottom() - 2));  // clear of the counter
    for (int taps = 0; taps < 2; ++taps) {
        // On the second pass this also proves that the first tap opened nothing.
        EXPECT_TRUE(IsInStore());
        // Worked out anew for each tap, since following the clerk may move the view. The tap goes
        // 4 above his position.
        game.Tap(game.ToView(Point(cashier->Position) - Point(0, 4)));
        game.Frames(10);
    }
    ASSERT_TRUE(game.Top<SubFormClerkCardSub>());
    screen.Settle();
    EXPECT_TRUE(screen.Shows(cashier->cl_data_->nickName_));
}

TEST_F(ClerkTest, EverybodyMayWorkSomeShift) {
    // The mask sets four neighbouring bits starting at the night flag, one for each shift.
    for (const ClerkData& each : Data::clerkData)
        EXPECT_TRUE(each.Check(ClerkData::FLAG_SHIFT_NIGHT * 0b1111)) << each.id_;
}

TEST_F(ClerkTest, TheSeatsClerkComesFirstAndCanBeTakenOff) {
    const auto shifts = screen.Open<Shifts>();
    const int seat = clerk->shift_ * 6;
    screen.ChooseRow(Shifts::kSeatList, seat);
    EXPECT_EQ(game.Top<Available>()->rows_[0].id_, clerk->cl_data_id);
    EXPECT_THAT(screen.OutOfReach(), testing::IsEmpty());
    // Choosing the clerk who already holds the seat offers to take him off it.
    ChooseClerk(clerk->cl_data_id);
    screen.TapButton(Key::_0);
    EXPECT_EQ(clerk->shift_, -1);
    EXPECT_NE(shifts->seats_[seat].clerkId_, clerk->cl_data_id);
}

TEST_F(ClerkTest, AnEmptyListAndACardOfNobodyCanBeLeft) {
    auto& found = PlayerData::GetInstance().clerk_find;
    // Clears the entries but keeps the length, because the vector is indexed by clerk id.
    found.assign(found.size(), false);
    screen.Open<Available>(-1, 0);
    screen.TapButton(Key::USER1);
    EXPECT_TRUE(screen.Shows(u"このシフトに入れる店員がいません"));
    screen.Back();
    // A card without a clerk has to close by itself; no key is pressed here.
    screens::Open(screens::ClerkCard{nullptr});
    game.Frames(5);
    EXPECT_TRUE(IsInStore());
}

TEST_F(ClerkTest, LevelsArePaidOnceAndDoubledInTheRain) {
    // The level and weather at the start, the presses that raise the planned levels above one, and
    // then the points paid and the level reached.
    struct Case {
        int lv, weather, presses, cost, reached;
    };
    // Two presses plan three levels: 100 + 110 + 120 = 330. In rain 100 + 110 buys two levels and
    // gives four. From 95 in snow, 1,050 + 1,060 would give four but stops at 98, so the third
    // press adds no cost. From 97 one paid level, 1,070, is likewise cut to a single step.
    for (const Case c : {Case{0, PlayerData::WEATHER_SUNNY, 2, 330, 3},
                         {0, PlayerData::WEATHER_RAIN, 1, 210, 4},
                         {95, PlayerData::WEATHER_SNOW, 3, 2110, 98},
                         {97, PlayerData::WEATHER_RAIN, 1, 1070, 98}}) {
        Record().lv_ = c.lv;
        // One point of experience that must still be there after the levels are bought.
        Record().cl_exp_ = 1;
        PlayerData::GetInstance().nowWeather_ = c.weather;
        S::Kpoint = 5000;
        const auto card = screen.Open<SubFormClerkCardSub>(clerk);
        for (int i = 0; i < c.presses; ++i)
            screen.TapButton(Key::_2);
        screen.TapButton(Key::USER1);
        // A second press sent straight to the card while the first level-up is running; it must
        // not be charged.
        card->InputKey(Key::USER1);
        game.Frames(135);
        EXPECT_EQ(std::tuple(5000 - S::Kpoint(), Record().lv_, Record().cl_exp_),
                  std::tuple(c.cost, c.reached, 1));
        screen.Back();
    }
}

TEST_F(ClerkTest, ALevelUpRunsToItsEndWhateverIsPressed) {
    S::Kpoint = 5000;
    const auto card = screen.Open<SubFormClerkCardSub>(clerk);
    screen.TapButton(Key::USER1);
    screen.Keys("escape return");
    screen.Tap(306);  // the figures
    // The level is written only when the animation ends, so the keys and the tap before this have
    // neither cut it short nor cancelled it.
    EXPECT_EQ(Record().lv_, 0);
    game.Frames(64);
    EXPECT_EQ(Record().lv_, 1);
    EXPECT_EQ(game.Top(), card);
}

TEST_F(ClerkTest, TurningThePageCompletesALevelUpOnItsOwnClerk) {
    const ClerkData& next = FindApplicant(1);
    PlayerData::GetInstance().nowWeather_ = PlayerData::WEATHER_RAIN;
    S::Kpoint = 100;
    // Opened on a list of ids, which gives the card a second page with another clerk.
    const auto card = screen.Open<SubFormClerkCardSub>(std::vector{clerk->cl_data_id, next.id_}, 0);
    screen.TapButton(Key::USER1);
    screen.TapButton(Key::_9);
    // Turning the page finishes the level-up early. Both levels of the rainy day go to the first
    // clerk and the one now shown stays at 0.
    EXPECT_EQ(std::tuple(Record().lv_, next.lv_, card->result_, card->showButton_),
              std::tuple(2, 0, 1, false));
    screen.TapButton(Key::_8);
    screen.TapButton(Key::USER1);  // too dear
    EXPECT_FALSE(game.Top<SubFormClerkCardSub>());
    EXPECT_EQ(S::Kpoint(), 0);
}

TEST_F(ClerkTest, OnlyAChangedNameCounts) {
    screen.Open<SubFormClerkCardSub>(clerk);
    // The first pass confirms the old name unchanged and must leave the flag off. The second
    // deletes it, types a new one and expects the flag.
    for (const bool types : {false, true}) {
        game.PressSoft(TfSoftLabel::RENAME);
        game.Frames(10);
        for (int i = 0; types && i < 12; ++i)
            game.Key("backspace");
        if (types) game.Input("1 text Boss");
        game.Frames(3);
        game.Key("return");
        screen.Settle();
        EXPECT_EQ(Record().Check2(ClerkData::FLAG2_CHANGE_NAME), types);
    }
    EXPECT_EQ(Record().nickName_, AsTyped(u"Boss"));
    EXPECT_TRUE(screen.Shows(u"Boss"));
}

TEST_F(ClerkTest, APlanStaysUnderTheCapsAndPointsLeftAreMentioned) {
    Record().initLevelUpParameter_ = {3, 3, 3};
    // Brings stamina with its bonus to 498, close to the cap, whatever the clerk's own figure is.
    Record().bonusParam_[0] = 498 - Record().stamina_[0];
    Record().preLvUpAddParam_ = {1, 1, 0, 0};
    screen.Open<SubFormClerkCardSub>(clerk);
    screen.TapButton(Key::_1);
    for (const Key::ID key : {Key::_2, Key::_2, Key::_6, Key::_1, Key::_1})
        screen.TapButton(key);
    // From {1, 1, 0, 0} the first figure rises by one, 498 + 2 = 500, the second goes back to zero
    // and the third gains one. Further presses change nothing, and the message tells so.
    EXPECT_THAT(Record().preLvUpAddParam_, testing::ElementsAre(2, 0, 1, 0));
    EXPECT_TRUE(screen.Shows(u"これ以上は割り振れません"));
    screen.Back();
    ASSERT_TRUE(game.Top<SubFormDialogOKSub>());
    screen.TapButton(Key::_0);
    EXPECT_TRUE(game.Top<SubFormClerkCardSub>());
}

TEST(GrowthWalk, LinesScrollAsTheClerksPass) {
    GrowthWalk walk{.clerks = 1};
    std::vector<int> steps;
    // Notes the step at which each further line scrolls. The size of the vector is the number of
    // lines already seen, so a step counts once, and the lines come 12 steps apart.
    while (walk.Step()) {
        if (walk.scrolled > std::ssize(steps)) steps.push_back(walk.step);
    }
    EXPECT_THAT(steps, testing::ElementsAre(34, 46, 58, 70));
    EXPECT_EQ(walk.step, 80);
}

TEST_F(ClerkTest, TheReportTellsLastSeasonAndForgetsTheGains) {
    using P = PlayerData;
    Record().routineAddlv_ = 1;
    Record().routineAddExp_ = 42;
    // A new game starts in spring, so the season just over is the winter of the previous year,
    // index 3.
    P::GetInstance().player_income_[0][P::REPORTYEAR_PREVIOUS][P::REPORTTYPE_CLERK][3][P::REPORT_MINUS] =
        12345;
    const auto report = screen.Open<SubFormLevelUpSub>(false, false);
    const int before = report->walk_.step;
    game.Drag({100, 150}, {100, 151}, 10);
    // Holding the screen hurries the walk by at least 20 steps. After the release it is back to
    // one step a frame.
    EXPECT_GE(report->walk_.step - before, 20);
    const int released = report->walk_.step;
    game.Frames(5);
    EXPECT_EQ(report->walk_.step, released + 5);
    ASSERT_TRUE(game.Until([&] { return !report->IsWalking(); }));
    EXPECT_TRUE(screen.Shows(u"冬の給与支払いは12,345円でした"));
    EXPECT_TRUE(screen.Shows(u"+42"));
    screen.TapButton(Key::_0);
    EXPECT_TRUE(IsInStore());
    // Closing the report clears the gains, so the next one starts from nothing.
    EXPECT_EQ(Record().routineAddExp_, 0);
}

TEST_F(ClerkTest, ANewMonthReportsWhatWasEarnedAndPaid) {
    // Just enough experience for a level when the month turns.
    Record().cl_exp_ = Record().GetRequireExp();
    support::store::Opened<screens::SeasonRanking> noRanking;
    game.Steps(support::store::StepsUntilHour(0) - 2);
    ASSERT_TRUE(game.Until([&] { return game.Top<SubFormLevelUpSub>() != nullptr; }));
    const auto report = game.Top<SubFormLevelUpSub>();
    ASSERT_TRUE(game.Until([&] { return !report->IsWalking(); }));
    ASSERT_EQ(report->rows_.size(), 4);
    // Levels are stored from 0 but shown from 1.
    for (const ClerkRow& row : report->rows_)
        EXPECT_EQ(row.shownLv_, Data::clerkData[row.id_].lv_ + 1);
    EXPECT_GE(Record().lv_, 1);
    EXPECT_EQ(report->growths_[0].addLv_, Record().lv_);
    // The game began after the night shift.
    EXPECT_TRUE(
        screen.Shows(Concat(u"春の給与支払いは", MyFormBase::Comma(3 * Record().GetSalary(0)), u"円でした")));
}

TEST_F(ClerkTest, TheClerksOfAllStoresWalkPastStoreByStore) {
    People().CreateClerk(3, FindApplicant(1), 1);
    const auto report = screen.Open<SubFormLevelUpSub>(true, false);
    // The walk counts the clerks of one store at a time: four in store 0, then the one created in
    // store 3. The rows are kept from store to store and end at five.
    EXPECT_EQ(report->walk_.clerks, 4);
    ASSERT_TRUE(game.Until([&] { return report->walk_.clerks == 1; }));
    ASSERT_TRUE(game.Until([&] { return !report->IsWalking(); }));
    EXPECT_EQ(std::tuple(report->rows_.size(), report->growths_.back().mapId_), std::tuple(5, 3));
    screen.Settle();
    screen.Back();
    EXPECT_TRUE(IsInStore());
}

TEST_F(ClerkTest, AReportOfNobodyAndANoticeCanBeLeftByKeys) {
    // Without shifts the report has nobody to show, and so no walk to wait for.
    for (const Ref<Clerk>& each : People().GetClerkList(0))
        each->SetShift(-1);
    EXPECT_FALSE(screen.Open<SubFormLevelUpSub>(false, true)->IsWalking());
    screen.Keys("down return");
    EXPECT_TRUE(IsInStore());

    screen.Open<SubFormNewClerkSub>(-1, 5);
    // A tap right after opening must not close the notice; return does so 60 frames later.
    game.Tap({100, 100});
    EXPECT_FALSE(IsInStore());
    game.Frames(60);
    screen.Keys("return");
    EXPECT_TRUE(IsInStore());
}

}  // namespace
}  // namespace game
