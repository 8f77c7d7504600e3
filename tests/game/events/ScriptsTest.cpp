/*
 * Checks how event scripts are tested and run. A script is a list of lines of numbers: as terms,
 * CheckTerm answers whether they hold; as actions, ExecuteScript or ExecEvent opens screens and
 * changes the game. The tests write scripts into rows of the shared event table, run them, then
 * read which talks and payments were opened. A script that waits leaves a record in AppData's
 * delayEvents_, and Wait steps such records on, also after a save and load.
 */
#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/events/SeasonEventManager.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "game/store/business/RivalManager.h"
#include "game/store/map/MapManager.h"
#include "online/http/Servers.h"
#include "tests/support/game/GameFixture.h"
#include "tests/support/game/StoreKit.h"

namespace game {
namespace {

using support::store::Opened;
using Line = ScriptEvent::Line;

class Scripts : public support::GameFixture {
  protected:
    Scripts() { game.NewStockedGame(2); }

    /// One that has never run.
    static EventData& Event(int id, Script script, Script terms = {}, int flags = 0) {
        EventData& event = Data::eventData[id];
        // The reset comes before the fields are set, so nothing an earlier test left in this
        // shared row counts. The reference returned is to the row itself: a test can still change
        // the script after the event has started.
        event.NewGame();
        event.execsScript_ = std::move(script);
        event.termsScript_ = std::move(terms);
        event.flag_ = flags;
        event.onceLimit_ = false;
        return event;
    }
    // Screens are closed before each update, so whatever the last update opened is still open on
    // return.
    void Wait(int steps) {
        while (steps-- > 0) {
            game.CloseScreens();
            ScriptEvent::UpdateDelayEvents();
        }
    }
    // Talks that Wait has closed stay in the list, which lets a test read the order over many
    // steps.
    std::vector<int> Said() const {
        std::vector<int> ids;
        std::ranges::transform(talks, std::back_inserter(ids), &screens::Talk::talkId);
        return ids;
    }

    PlayerData& player = PlayerData::GetInstance();
    Opened<screens::Talk> talks{true};
    Opened<screens::Event> payments;
};

TEST_F(Scripts, TermsCompareTheGamesValues) {
    S::Money = 1000;
    // This is beyond 32 bits, and its low 32 bits are 0. The line {18, INT32_MAX, 0} below
    // therefore holds only if the whole value is compared.
    S::Idea = 1LL << 40;
    S::Year = 5;
    RivalManager::GetInstance().rival_win_num_[0] = 1;
    RivalManager::GetInstance().rival_win_num_[2] = 2;
    Data::customerData[2].regular_info_ = CustomerData::CUSTOMER_ID_REGULAR;
    const int shelf = MapManager::GetInstance().GetShelfList(0).at(0)->ModelId();
    // The third number picks the comparison. With money at exactly 1000, choices 1, 2 and 4 hold,
    // while 0, 3, 5 and 6 do not. Some opcodes answer false to an id such as 9999 and do not
    // throw.
    const std::pair<Line, bool> cases[] = {
        {{1, 1000, 0}, false},   {{1, 1000, 1}, true},
        {{1, 1000, 2}, true},    {{1, 1000, 3}, false},
        {{1, 1000, 4}, true},    {{1, 1000, 5}, false},
        {{1, 1000, 6}, false},   {{18, INT32_MAX, 0}, true},
        {{15, 1, 4}, true},      {{17, 8, 4}, true},
        {{29, 3, 4}, true},      {{108, 3, 0, 2}, true},
        {{108, 7, 0, 2}, true},  {{108, 2, 0, 2}, false},
        {{108, 3, 0, 0}, false}, {{30, shelf, 0, 2, 4}, true},
        {{41, 1, 1}, true},      {{44, 0, 4}, true},
        {{48, 0, 0}, true},      {{76, 2}, true},
        {{76, 1}, false},        {{86, player.GetAreaId(0)}, true},
        {{95, 6}, false},        {{94, 5, 2}, false},  // no rank yet
        {{2, 9999}, false},      {{66, 9999}, false},
        {{70, -1}, false},       {{55}, false},
        {{3, 12}, true},         {{31, 4, 0}, true},
        {{31, 4, 1}, false},     {{31, 4, 0, -1}, false},  // actions as terms
    };
    for (const auto& [line, holds] : cases)
        EXPECT_EQ(ScriptEvent::CheckTerm(line), holds) << testing::PrintToString(line);
    // These lines do throw: {1, 5} lacks the number that picks the comparison, and for opcode 76
    // an id of 9999 is an error, not a false.
    for (const Line& line : {Line{}, Line{1, 5}, Line{76, 9999}, Line{47, 1, 1, -1}})
        EXPECT_THROW(ScriptEvent::CheckTerm(line), port::IndexOutOfRangeException);
    EXPECT_FALSE(ScriptEvent::CheckTerm(Script{}));
    // All lines of a script must hold together. Money is 1000, so the first line is true and the
    // second false; joined by "or" they would pass.
    EXPECT_FALSE(ScriptEvent::CheckTerm(Script{{1, 0, 1}, {1, 0, 3}}));
}

TEST_F(Scripts, AReviewIsAskedForOnlyWhenItsPageCanBeOpened) {
    // Rank and time are set so that the remaining terms already hold. Between the two checks only
    // the server base changes, so it alone decides.
    S::Rank = 30;
    S::ElapsedTime = 12 * CElapsedTime::HOUR_FRAME + 1;
    const Script& terms = Data::eventData[EventData::REVIEW].termsScript_;
    EXPECT_FALSE(ScriptEvent::CheckTerm(terms));
    const Temporarily online(Servers::Base, Text(u"https://example.org"));
    EXPECT_TRUE(ScriptEvent::CheckTerm(terms));
}

TEST_F(Scripts, EveryOpcodeCanBeTestedAndRun) {
    for (int opcode = 0; opcode <= 113; opcode++) {
        // Opcodes 30 and 106 look their id up among the chip models and opcode 9 runs another
        // event, so they need ids that exist there. The others get by with 1. All opcodes run in
        // one game, each on the state the ones before it left.
        const bool namesModel = opcode == 30 || opcode == 106;
        const int id = namesModel ? ChipModel::ID_SIGNBOARD : opcode == 9 ? EventData::NOT_ENOUGH_MONEY : 1;
        EXPECT_NO_THROW(ScriptEvent::CheckTerm(Line{opcode, id, 1, 1, 1})) << opcode;
        EXPECT_NO_THROW(ScriptEvent::ExecuteScript(Line{opcode, id, 1})) << opcode;
    }
}

TEST_F(Scripts, ActionsPayByMessagesAndUnlockOnce) {
    Opened<screens::TownNewCustomer> newcomers;
    Opened<screens::GetItem> items;
    Opened<screens::GetProduct> products;
    const int stranger = Data::customerData.Size() - 1, product = Data::productData.Size() - 1;
    player.product_find[product] = false;
    ScriptEvent::ExecuteScript(Script{{1, -300},
                                      {28, 4},
                                      {40, product},
                                      {40, product},
                                      {71, stranger},
                                      {71, stranger},
                                      {61, 3, 2},
                                      {50, 6},
                                      {93, 5},
                                      {93, 2}});
    ASSERT_EQ(payments.size(), 2U);
    EXPECT_EQ(std::pair(payments[0].id, payments[0].amount), std::pair(3, std::int64_t{300}));
    EXPECT_EQ(std::pair(payments[1].id, payments[1].amount), std::pair(5, std::int64_t{4}));
    // Both {40, product} lines open a window, but the second {71, stranger} line opens none, as
    // the customer has been found by then.
    EXPECT_EQ(std::pair(products.size(), newcomers.size()), std::pair(2UL, 1UL));
    EXPECT_EQ(std::pair(items.at(0).itemId, items.at(0).rewardNum), std::pair(2, 3));
    EXPECT_TRUE(player.customer_find[stranger] && player.area_find[6]);
    // The two lines with opcode 93 add up, 5 + 2 = 7; the later one does not replace the earlier.
    EXPECT_EQ(S::StockDisposalDownRate(), 7);
}

TEST_F(Scripts, ArgumentsReachNestedEvents) {
    // INT32_MIN stands for the first argument and INT32_MIN + 1 for the second. With {7, 30},
    // event 29 starts event 30, which gets the same list and so opens talk 7. With {7} alone there
    // is no second argument, hence the exception below.
    Event(29, {{9, INT32_MIN + 1}});
    Event(30, {{3, INT32_MIN}});
    EXPECT_TRUE(ScriptEvent::ExecEvent(29, nullptr, {7, 30}));
    EXPECT_EQ(talks.at(0).talkId, 7);
    EXPECT_EQ(talks.at(0).args, S::strName());
    EXPECT_THROW(ScriptEvent::ExecEvent(29, nullptr, {7}), port::IndexOutOfRangeException);
}

TEST_F(Scripts, TheSearchForEventsEndsAtTheFirstScreenAndHeedsTheirLimits) {
    const Script always{{1, 0, 1}};
    constexpr int kSilent = 108, kOnce = 115, kSlow = 116;  // with these flags in the table, too
    EventData& silent = Event(kSilent, {}, always, 3);
    EventData& once = Event(kOnce, {{3, 1}}, always, 3);
    EventData& slow = Event(kSlow, {{3, 1}}, always, 1);
    once.onceLimit_ = true;
    EXPECT_FALSE(ScriptEvent::ExecEvent(false));
    EXPECT_TRUE(ScriptEvent::ExecEvent());
    EXPECT_FALSE(ScriptEvent::ExecEvent(true));
    EXPECT_FALSE(ScriptEvent::ExecEvent(kOnce));
    // The silent event opens no screen, so it cannot end a search. The second one runs only once
    // although its terms still hold, because of onceLimit_. The slow one, with flag 1 instead of
    // 3, is not run by these searches.
    EXPECT_EQ(std::tuple(silent.execNum_, once.execNum_, slow.execNum_), std::tuple(2, 1, 0));
    EXPECT_FALSE(ScriptEvent::ExecEvent(-1) || ScriptEvent::IsFirstExecEvent(9999));
}

TEST_F(Scripts, ADelayedScriptGoesOnAfterALoad) {
    // Opcode 8 waits for the given number of steps. Even a wait of 0 ends the current step, so
    // talk 9 comes one step after talk 7.
    Event(29, {{8, 30}, {3, INT32_MIN}, {8, 0}, {3, 9}});
    ScriptEvent::ExecEvent(29, u"Ann", {7});
    Wait(10);
    game.Save();
    game.Load();
    // The record is read again after the load, and its remaining wait tells when the talk is due.
    // The text and the argument 7 must have been saved with it.
    const int left = AppData::GetInstance().delayEvents_.at(0).wait_;
    Wait(left - 1);
    EXPECT_TRUE(talks.empty());
    Wait(1);
    ASSERT_EQ(talks.size(), 1U);
    EXPECT_EQ(std::pair(talks[0].talkId, talks[0].args), std::pair(7, Text(u"Ann")));
    Wait(1);
    EXPECT_EQ(talks.size(), 2U);
}

TEST_F(Scripts, EventsThatBeginTogetherShowTheirWindowsOneAfterTheOther) {
    Event(29, {{8, 20}, {3, 7}, {8, 2}, {3, 8}});
    Event(30, {{8, 2}, {3, 1}, {8, 2}, {3, 2}, {8, 2}, {3, 3}});
    Event(31, {{8, 2}, {3, 4}, {8, 2}, {3, 5}});
    ScriptEvent::ExecEvent(29);
    // One step of the first wait is left when events 30 and 31 begin, yet their talks come first,
    // and no event's talks are split by another's. The waits left add up to 3 + 6 + 4 = 13 steps,
    // but 7 are enough, so they are not served one by one.
    Wait(19);
    ScriptEvent::ExecEvent(30);
    ScriptEvent::ExecEvent(31);
    Wait(7);
    EXPECT_THAT(Said(), testing::ElementsAre(1, 2, 3, 4, 5, 7, 8));
}

TEST_F(Scripts, AScriptThatGotShorterWhileItWaitedIsOver) {
    EventData& event = Event(29, {{3, 1}, {8, 10}, {3, 2}});
    ScriptEvent::ExecEvent(29);
    // The place where the script was to go on now lies past its end. The record goes at the next
    // step, without sitting out the wait of 10.
    event.execsScript_.resize(1);
    Wait(1);
    EXPECT_EQ(talks.size(), 1U);
    EXPECT_TRUE(AppData::GetInstance().delayEvents_.empty());
}

TEST_F(Scripts, AScriptOfNoTableIsDroppedWhenItsWaitIsOver) {
    // This script is a temporary that belongs to no table row, so talk 1 is never reached after
    // the wait.
    ScriptEvent::ExecuteScript(Script{{8, 1}, {3, 1}});
    Wait(1);
    EXPECT_TRUE(talks.empty() && AppData::GetInstance().delayEvents_.empty());
}

TEST_F(Scripts, ASeasonEventGoesOnWithItsOwnOutcomeAfterOthersAndALoad) {
    SeasonEventData& event = Data::seasonEventData[0];
    // The rates are stacked: a roll below 20 is a big success, below 20 + 50 = 70 a success, and
    // from 70 on a failure. The rolls 19, 20, 69 and 70 stand on both sides of each border.
    event.successRate_ = {20, 50};
    event.execsScriptBigSuccess_ = {{8, 100}, {3, 1}};
    event.execsScriptSuccess_ = {{8, 100}, {3, 2}};
    event.execsScriptFail_ = {{8, 100}, {3, 3}};
    for (const int roll : {19, 20, 69, 70}) {
        // Each pass overwrites the roll while the earlier scripts still wait, so every record has
        // to keep its own outcome and cannot work it out again later.
        SeasonEventManager::GetInstance().randSuccessRate_ = roll;
        SeasonEventManager::GetInstance().ExecuteScript(0);
    }
    game.Save();
    game.Load();
    Wait(110);  // one begins after the other
    EXPECT_THAT(Said(), testing::ElementsAre(1, 2, 2, 3));
}

}  // namespace
}  // namespace game
