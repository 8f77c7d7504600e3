/*
 * Checks what moves a game forward: achievements, rewards for regulars, sales targets, the slot
 * machine, the month's report and, at greatest length, the tutorial. The tests change records and
 * global state directly, call a manager or let frames pass, and read the outcome from flags, from
 * the screens noted by Opened or from the forms on top. The Tutorial fixture switches every step
 * off, and Step turns chosen ones on with start and end conditions that a test meets through
 * S::Money and S::Kpoint.
 */
#include "game/data/Data.h"
#include "game/data/ScriptType.h"
#include "game/events/ScriptEvent.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/SubFormDialog.h"
#include "game/screens/event/SubFormTalk.h"
#include "game/shell/MainScreen.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "game/store/Finds.h"
#include "game/store/business/ProductUpgrade.h"
#include "game/store/goals/AchievementManager.h"
#include "game/store/goals/AnnualSalesManager.h"
#include "game/store/goals/MiddleWindowManager.h"
#include "game/store/goals/RegularRewardManager.h"
#include "game/store/goals/SlotManager.h"
#include "game/store/map/MapManager.h"
#include "game/turn/SaveManager.h"
#include "game/turn/TutorialManager.h"
#include "tests/support/game/GameFixture.h"
#include "tests/support/game/StoreKit.h"

namespace game {
namespace {

using support::store::Opened;

class Progress : public support::GameFixture {
  protected:
    Progress() { game.NewStockedGame(1); }

    // Both references are bound before the constructor's body runs, so their objects have to
    // survive the start of the new game.
    PlayerData& player = PlayerData::GetInstance();
    MainScreen& main = *MainScreen::Current();
};

TEST_F(Progress, AnAchievementIsRevealedCompletedAndFinishedOnce) {
    // The others are switched off, or they would show up in the list and the percentage below.
    for (AchievementData& other : Data::achievementData)
        other.flag_ = 0;
    const auto make = [](int id, int type, int amount, int after) -> AchievementData& {
        AchievementData& a = Data::achievementData[id];
        a.NewGame();
        a.flag_ = AchievementData::FLG_ENABLE;
        a.difficulty_ = 0;
        // -1 switches a condition off, which leaves the achievement given in after as the one
        // thing to wait for. With that at -1 too, nothing holds it back but the menu.
        a.appear_rank_ = a.appear_year_ = a.appear_month_ = a.appear_week_ = a.appear_money_ =
            a.appear_idea_ = a.appear_FinishQuestNum_ = -1;
        a.appear_FinishAchievement_ = after;
        a.complete_type_ = type;
        a.complete_value_ = amount;
        return a;
    };
    AchievementData& ranked = make(0, AchievementData::COMPLETE_SEASON_RANKING, 3, -1);
    AchievementData& wins = make(1, AchievementData::COMPLETE_COMPETITION_WIN_NUM, 2, -1);
    AchievementData& next = make(2, AchievementData::COMPLETE_NONE, 1, 1);
    AchievementManager& manager = AchievementManager::GetInstance();
    const auto update = [&] { manager.Update(true, AchievementManager::TermsCheckMode::AppearAndComplete); };

    player.competition_win_num_ = 5;
    player.menu_find[MenuData::ACHIEVEMENT] = false;
    update();
    EXPECT_FALSE(wins.isFound());
    player.menu_find[MenuData::ACHIEVEMENT] = true;
    update();
    // wins can be completed and ranked can't yet, so wins comes first despite its higher id. Its
    // five wins are counted as 2, the amount asked for.
    EXPECT_THAT(manager.available_archievement_l, testing::ElementsAre(&wins, &ranked));
    EXPECT_EQ(wins.currentValue_, 2);
    EXPECT_EQ(manager.GetCompletableNum(), 1);

    manager.UpdateAfterCompleted(1);
    S::Year = 3;
    // The second call comes in another year, so a repeated finish would show in the date as well
    // as in the number.
    manager.UpdateAfterCompleted(1);
    EXPECT_EQ(std::pair(wins.finishDate, player.achievement_finish_num_), std::pair(10008, 1));
    // One of three is finished: 100 / 3, rounded down.
    EXPECT_EQ(manager.GetCompletePercent(0), 33);
    S::BestSeasonRank = 3;
    update();
    // next appeared because achievement 1 is finished; as its type is COMPLETE_NONE, it stays
    // open.
    EXPECT_TRUE(ranked.isCompleted() && next.isFound() && !next.isCompleted());
}

TEST_F(Progress, ThreeRegularsBringOneNoticeAndOneReward) {
    Opened<screens::Satisfaction> notices{true};
    RegularRewardManager& rewards = RegularRewardManager::GetInstance();
    // Customer 1 comes twice but counts once, so the third regular is 2, and the notice opens
    // there. 3, 4 and 5 don't open a second one while the first is unsettled.
    for (const int customer : {0, 1, 1, 2, 3, 4, 5}) {
        Data::customerData[customer].regular_info_ = CustomerData::CUSTOMER_ID_REGULAR;
        rewards.RegistRegularBonusQueue(customer);
        rewards.Ch_RegularBonus();
        EXPECT_EQ(notices.size(), customer < 2 ? 0U : 1U);
    }
    RegularRewardData& reward = Data::regularRewardData[0];
    reward.execScript_.clear();
    EXPECT_TRUE(reward.IsAvailable());
    rewards.ExecuteScript(0);
    rewards.RemoveRegularBonusQueue();
    rewards.Ch_RegularBonus();
    EXPECT_FALSE(reward.IsAvailable());
    EXPECT_EQ(notices.size(), 2U);
    // The first three have left the queue, and the second notice stands for the other three. The
    // calls below take those off as well and then meet an empty queue.
    EXPECT_THAT(player.customer_regularBonus_queue_l_, testing::ElementsAre(3, 4, 5));
    rewards.RemoveRegularBonusQueue();
    EXPECT_NO_THROW(rewards.RemoveRegularBonusQueue());
}

TEST_F(Progress, ASalesTargetIsMetExactlyAndTheNextFollows) {
    Opened<screens::AnnualSales> celebrations;
    const int first = player.current_annualSalesId_;
    Data::annualSalesData[first].execScript_.clear();
    // One short of the target nothing happens. Lowering it by one makes sales and target equal,
    // and that is enough.
    Data::annualSalesData[first].requireSales_ = player.GetAnnualSales(0) + 1;
    AnnualSalesManager::GetInstance().UpdateHour();
    EXPECT_TRUE(celebrations.empty());
    Data::annualSalesData[first].requireSales_--;
    AnnualSalesManager::GetInstance().UpdateHour();
    EXPECT_EQ(celebrations.at(0).annualSalesId, first);
    EXPECT_THAT(player.current_annualSalesId_, testing::Not(testing::AnyOf(first, -1)));
}

TEST_F(Progress, OnlyAFullShelfEarnsTheSlotMachineAndABigWinComesOnceAMonth) {
    SlotManager& slots = SlotManager::GetInstance();
    Building& shelf = *MapManager::GetInstance().GetShelfList(0).at(0);
    shelf.Model()->slot_require_charm_ = 1;
    const int product = shelf.sellProductId.at(0);
    // A single empty place keeps the machine away; the same product in all places is enough to
    // earn it.
    shelf.sellProductId.back() = -1;
    slots.Ch_IsSlotActivate(shelf);
    EXPECT_FALSE(shelf.flag_.Has(Building::FLAG_SLOT_AVAILABLE));
    std::ranges::fill(shelf.sellProductId, product);
    slots.Ch_IsSlotActivate(shelf);
    EXPECT_TRUE(shelf.flag_.Has(Building::FLAG_SLOT_AVAILABLE));

    const std::size_t all = slots.GetSlotIdList().size();
    for (SlotData& prize : Data::slotData)
        prize.HitToday = true;
    // Prizes already hit drop out of the list, but some can be won again, so it gets shorter
    // without running empty. UpdateMonth brings the others back.
    EXPECT_THAT(slots.GetSlotIdList().size(), testing::AllOf(testing::Gt(0U), testing::Lt(all)));
    slots.UpdateMonth();
    EXPECT_EQ(slots.GetSlotIdList().size(), all);
}

TEST_F(Progress, TheMonthsReportRunsThroughItsStagesAndLeadsToTheBattle) {
    using PHASE = MiddleWindowManager::PHASE;
    Opened<screens::Rivalbattle> battles;
    MiddleWindowManager& window = MiddleWindowManager::GetInstance();
    // The report is due 370 frames before the end of the month: at 371 there is no mode yet, one
    // frame later there is.
    S::ElapsedTime = CElapsedTime::MONTH_FRAME - 371;
    EXPECT_EQ(window.GetMiddleWindowMode(), -1);
    ++S::ElapsedTime;
    ASSERT_EQ(window.GetMiddleWindowMode(), PlayerData::MIDDLEWINDOW_MODE_REPORT);
    window.Regist_middleWindow();
    player.flg_game.Set(PlayerData::GAME_SHOW_RIVAL_BATTLE);
    EXPECT_FALSE(ScriptEvent::CheckTerm(ScriptEvent::Line{97, 0, 1}));

    std::map<PHASE, int> counts;
    // Counts the steps spent in each phase, 59 + 180 + 120 = 359 together. By the time the loop
    // ends, the battle has been opened once.
    while (window.Update() && window.Ch_DrawMiddleWindow())
        counts[window.phase_]++;
    EXPECT_EQ(counts, (std::map<PHASE, int>{
                          {PHASE::PRODUCT_RANKING, 59}, {PHASE::PROFIT, 180}, {PHASE::WEATHER, 120}}));
    EXPECT_EQ(battles.size(), 1U);
}

TEST_F(Progress, TapsLeadThroughTheMonthsReport) {
    player.flg_game.Set(PlayerData::GAME_SHOW_MIDDLE_WINDOW);
    MiddleWindowManager::GetInstance().max_middleWindowCnt_ = 360;
    player.cnt_middleWindow = 5;
    for (const int mark : {20, 60, 121, 240}) {
        game.Press(Canvas::KEY_SELECT);
        // A press jumps to the next mark. The counter may run on during the press, so it is
        // accepted up to 18 past the mark.
        EXPECT_THAT(player.cnt_middleWindow, testing::AllOf(testing::Ge(mark), testing::Lt(mark + 19)));
    }
}

TEST_F(Progress, EachParameterThatAClerksLevelRaisesCounts) {
    ClerkData& clerk = Data::clerkData[0];
    clerk.preLvUpAddParam_ = {2, 0, 1};
    clerk.LevelUp(false, false);
    EXPECT_TRUE(ScriptEvent::CheckTerm(ScriptEvent::Line{64, 2, 4}));
}

TEST_F(Progress, OnlyAnEmptyRegisterIsRecommended) {
    constexpr int kTimeToSpeakOfIt = 79, kRecommends = 80, kRecommendation = 6, kBuns = 30;
    const Opened<screens::Talk> talks(true);
    Building& counter = *MapManager::GetInstance().GetCashRegisterList(0).at(0);
    S::Rank = 0;
    // A later game knows more than the first buns from its start.
    const auto other = std::ranges::find_if(Data::productData, [&](const ProductData& product) {
        return std::ranges::count(counter.Model()->sellProductType_, product.type_) > 0 &&
               product.subType_ != kBuns;
    });
    support::store::Sell(counter, {other->id_});
    EXPECT_TRUE(ScriptEvent::CheckTerm(Data::tutorialData[TutorialData::TUTORIAL_REGI].endScript_));
    Data::eventData[kRecommends].isExecuted_ = false;
    // The event is started once. While a product is on sale its talk is held back, and emptying
    // the register lets it through without another ExecEvent.
    ScriptEvent::ExecEvent(kTimeToSpeakOfIt);
    game.Frames(5);
    EXPECT_TRUE(talks.empty());
    support::store::Sell(counter, {});
    game.Frames(5);
    ASSERT_EQ(talks.size(), 1U);
    EXPECT_EQ(talks[0].talkId, kRecommendation);
}

class Tutorial : public Progress {
  protected:
    // The loaded steps are switched off so that those a test enables are the ones that run. The
    // flag is cleared too, as a tutorial marked complete would have nothing more to start.
    Tutorial() {
        for (TutorialData& step : Data::tutorialData)
            step.flag_ = 0;
        player.flg_game.Clear(PlayerData::GAME_COMPLETE_ALL_TUTORIAL);
    }
    /// It starts at once and ends with the first point.
    static TutorialData& Step(int id) {
        TutorialData& step = Data::tutorialData[id];
        step.NewGame();
        step.flag_ = TutorialData::FLAG_ENABLE;
        // The middle number is the amount needed: 0 money starts the step at once, and 1 in
        // S::Kpoint ends it.
        step.startScript_ = {{1, 0, 1}};
        step.endScript_ = {{28, 1, 1}};
        step.execScript_ = {};
        step.chipId_ = -1;
        return step;
    }

    TutorialManager& tutorial = TutorialManager::GetInstance();
    Opened<screens::GameMenu> menus{true};
};

TEST_F(Tutorial, StepsRunOneAtATimeAndCloseTheirScreens) {
    TutorialData &first = Step(TutorialData::TUTORIAL_BUILD_SHELF),
                 &second = Step(TutorialData::TUTORIAL_USE_ITEM);
    // Both steps could start, and the second call shows that a running step keeps the other back.
    tutorial.Ch_Tutorial();
    tutorial.Ch_Tutorial();
    EXPECT_EQ(std::pair(TutorialManager::GetInstance().tutorialId_, second.tutorialState_),
              std::pair(0, TutorialData::NOT_EXECUTE));
    EXPECT_EQ(menus.at(0).tutorialId, 0);
    EXPECT_FALSE(tutorial.Update());

    // The point meets the end condition of both steps, so the second follows without further help
    // and the tutorial is complete within a few frames.
    S::Kpoint = 1;
    EXPECT_TRUE(tutorial.Update());
    EXPECT_TRUE(game.Until([&] { return first.tutorialState_ == TutorialData::COMPLETE; }, 10));
    EXPECT_TRUE(game.Until([&] { return player.flg_game.Has(PlayerData::GAME_COMPLETE_ALL_TUTORIAL); }, 30));
    EXPECT_TRUE(main.IsState(MainScreen::STATE_MAIN) && game.Top().Get() == &main.Form());
}

TEST_F(Tutorial, AnEventWaitsForTheEndOfTheStep) {
    const Opened<screens::Talk> talks(true);
    EventData& event = Data::eventData[EventData::GAME_START];
    event.isExecuted_ = false;
    // The event is due at every check and its term holds from the start, so the running step is
    // what delays it.
    event.flag_ = EventData::FLAG_ENABLE | EventData::FLAG_EVERY_CHECK;
    event.termsScript_ = {{1, 0, 1}};
    event.execsScript_ = {{3, 3}};
    Step(TutorialData::TUTORIAL_BUILD_SHELF);
    game.Frames(3);
    EXPECT_EQ(menus.size(), 1U);
    EXPECT_TRUE(talks.empty());
    S::Kpoint = 1;
    EXPECT_TRUE(tutorial.Update());
    EXPECT_TRUE(game.Until(
        [&] {
            game.CloseScreens();
            return talks.size() == 1;
        },
        10));
}

TEST_F(Tutorial, AStepWithNothingToDoLocksNobodyIn) {
    TutorialData& training = Step(TutorialData::TUTORIAL_CLERK_PARAM_UP);
    TutorialData& setting = Step(TutorialData::TUTORIAL_SET_PRODUCT);
    setting.chipId_ = ChipModel::ID_LESS_DISPOSAL;  // there is none
    tutorial.Ch_Tutorial();
    tutorial.Ch_Tutorial();
    // With no such chip in the store the step counts as done instead of waiting for a touch that
    // can't come, and training hasn't begun.
    EXPECT_EQ(std::pair(setting.tutorialState_, training.tutorialState_),
              std::pair(TutorialData::COMPLETE, TutorialData::NOT_EXECUTE));
    EXPECT_TRUE(main.IsState(MainScreen::STATE_MAIN));
}

TEST_F(Tutorial, AStepWaitsForTheMoneyThatWasSpentDuringIt) {
    TutorialData& step = Step(TutorialData::TUTORIAL_REGI);
    step.startScript_ = {{1, 20000, 1}};
    game.Frames(3);
    ASSERT_EQ(TutorialManager::GetInstance().tutorialId_, step.id_);
    // One below the 20000 that the step starts with: it goes back to not executed, not to
    // complete, and begins again once there is enough.
    S::Money = 19999;
    game.Frames(3);
    EXPECT_TRUE(main.IsState(MainScreen::STATE_MAIN));
    EXPECT_EQ(step.tutorialState_, TutorialData::NOT_EXECUTE);
    S::Money = 50000;
    EXPECT_TRUE(game.Until([&] { return TutorialManager::GetInstance().tutorialId_ == step.id_; }, 10));
}

TEST_F(Tutorial, AnUpgradeIsExplainedToWhoCanPayIt) {
    const TutorialData& step = Step(TutorialData::TUTORIAL_USE_ITEM);
    std::int64_t price = std::numeric_limits<std::int64_t>::max();
    for (Building* shelf : MapManager::GetInstance().GetShelfList(0)) {
        support::store::SellAnything(*shelf);
        // Finds the cheapest upgrade on the shelves, the least money with which the step can be
        // followed.
        price = std::min(price, ProductUpgrade(*shelf, Data::itemData[ItemData::MONEY]).CalcLevelUpMoney(1));
    }
    for (const bool canPay : {false, true, false}) {
        // !canPay counts as 1, so the money is either one short of the price or exactly the price.
        // The last false shows that a running step is given up when the money goes.
        S::Money = price - !canPay;
        game.Frames(10);
        EXPECT_EQ(tutorial.tutorialId_ == step.id_, canPay);
        EXPECT_EQ(main.IsState(MainScreen::STATE_TUTORIAL), canPay);
    }
}

TEST_F(Tutorial, FillingAShelfIsExplainedToWhoCanPayForAProduct) {
    TutorialData& step = Step(TutorialData::TUTORIAL_SET_PRODUCT);
    step.chipId_ = MapManager::GetInstance().GetShelfList(0).at(0)->ModelId();
    for (const bool canPay : {false, true, false}) {
        S::Money = canPay ? 50000 : 0;
        game.Frames(10);
        EXPECT_EQ(tutorial.tutorialId_ == step.id_, canPay);
        EXPECT_EQ(main.IsState(MainScreen::STATE_TUTORIAL), canPay);
    }
}

TEST_F(Tutorial, ATouchOrAKeyOpensTheTarget) {
    Opened<screens::ChipProductSetting> settings;
    Building& shelf = *MapManager::GetInstance().GetShelfList(0).at(0);
    Step(TutorialData::TUTORIAL_SET_PRODUCT).chipId_ = shelf.ModelId();
    game.Frames(60);
    // The touch below would mean nothing before the step has chosen this shelf, so the test stops
    // if it hasn't.
    ASSERT_EQ(TutorialManager::GetInstance().tutorialChip_, shelf.GetMapChip());
    game.Tap(game.ToView(shelf.GetMapChip()->GetCenter()));
    EXPECT_EQ(settings.at(0).tutorialId, TutorialData::TUTORIAL_SET_PRODUCT);
    game.Key("return");
    EXPECT_EQ(settings.at(1).mapChip, shelf.GetMapChip());
}

TEST_F(Tutorial, OneKeyOpensOneScreen) {
    Step(TutorialData::TUTORIAL_SET_PRODUCT).chipId_ =
        MapManager::GetInstance().GetShelfList(0).at(0)->ModelId();
    game.Frames(60);
    game.Key("return");
    EXPECT_EQ(game.Top()->ClassName(), u"SubFormChipProductSetting");
    // The main form and the settings; a key handled twice would have stacked a third.
    EXPECT_EQ(FormManager::GetInstance().GetFormsNum(), 2);
}

/// What was only tried on a shelf would count as done, and its screen would be closed.
TEST_F(Tutorial, NoStepEndsBeforeItsScreenHasAnAnswer) {
    TutorialData& step = Step(TutorialData::TUTORIAL_SET_PRODUCT);
    step.chipId_ = MapManager::GetInstance().GetShelfList(0).at(0)->ModelId();
    game.Frames(3);
    TfFormBase& opener = main.Form();
    // Puts a dialog on the main form and a remark on top of that, so two answers are outstanding
    // when the step's end is met.
    opener.Push(opener.dialog_ = SubFormDialogSub::MakeDialog(u"?"));
    game.Frames(3);
    const Ref<SubFormDialogSub> remark = SubFormDialogSub::MakeDialog(u"!");
    game.Top()->Push(remark);
    // From here the end condition holds, yet the step has to stay in execution until both are
    // closed.
    S::Kpoint = 1;
    game.Frames(20);
    EXPECT_TRUE(remark->IsTop());
    EXPECT_EQ(step.tutorialState_, TutorialData::EXCUTING);
    game.CloseScreens();
    game.Frames(3);
    EXPECT_EQ(step.tutorialState_, TutorialData::COMPLETE);
}

TEST_F(Tutorial, WhatAStepAskedForIsSavedThoughTheWindowClosesOnTheNextPage) {
    TutorialData& step = Step(TutorialData::TUTORIAL_SET_PRODUCT);
    step.chipId_ = MapManager::GetInstance().GetShelfList(0).at(0)->ModelId();
    step.execScript_ = {{static_cast<int>(ScriptType::Talk), 5}};
    game.Frames(60);
    game.Key("return");
    ASSERT_EQ(game.Top()->ClassName(), u"SubFormChipProductSetting");
    S::Kpoint = 1;
    S::Money = 0;  // the last of it was spent on that
    ASSERT_TRUE(game.Until([&] { return bool(game.Top<SubFormTalkSub>()); }, 30));
    // Saved while the talk is still open: the point must be in the save, and after loading the
    // talk has to open again.
    SaveManager::GetInstance()->SaveForEnd();
    game.Load(2);
    EXPECT_EQ(S::Kpoint(), 1);
    EXPECT_TRUE(game.Until([&] { return bool(game.Top<SubFormTalkSub>()); })) << "nobody has read it";
}

/// Those that show where something is done.
TEST_F(Tutorial, WhoGoesBackToTheStoreHasLeftTheStep) {
    TutorialData& hiring = Step(TutorialData::TUTORIAL_HIRE_CLERK);
    Finds::DiscoverClerk(5, false);
    S::Money = 0;
    game.Frames(3);
    EXPECT_EQ(TutorialManager::GetInstance().tutorialId_, -1) << "nobody can be paid";
    // Exactly the clerk's contract, which is enough; with 0 the step didn't start.
    S::Money = Data::clerkData[5].GetContract();
    game.Frames(3);
    EXPECT_EQ(TutorialManager::GetInstance().tutorialId_, hiring.id_);
    EXPECT_EQ(menus.at(0).tutorialId, hiring.id_);
    // Nobody was hired, yet leaving the menu ends the step.
    game.CloseScreens();
    game.Frames(3);
    EXPECT_TRUE(main.IsState(MainScreen::STATE_MAIN));
    EXPECT_EQ(hiring.tutorialState_, TutorialData::COMPLETE);

    TutorialData& training = Step(TutorialData::TUTORIAL_CLERK_PARAM_UP);
    // The flag is set once no step is left to do, so it has to be cleared before another can run.
    player.flg_game.Clear(PlayerData::GAME_COMPLETE_ALL_TUTORIAL);
    S::Kpoint = 100;  // which are its end, too: the player has found it alone
    game.Frames(3);
    EXPECT_EQ(training.tutorialState_, TutorialData::COMPLETE);
    // The step's end was met before it began, so it is complete without having opened a menu.
    EXPECT_EQ(menus.size(), 1U);
}

TEST_F(Tutorial, AStepInWhichTheProgramEndedIsExplainedAndBeginsAgain) {
    for (const int id : {TutorialData::TUTORIAL_USE_ITEM, TutorialData::TUTORIAL_BUILD_SHELF}) {
        SCOPED_TRACE(id);
        // The point left from the round before would end the new step at once.
        S::Kpoint = 0;
        player.flg_game.Clear(PlayerData::GAME_COMPLETE_ALL_TUTORIAL);
        TutorialData& step = Step(id);
        tutorial.Ch_Tutorial();
        SaveManager::GetInstance()->SaveForEnd();
        // step is used after loading as well, so loading has to refill the records in place.
        game.Load(2);
        game.Frames(3);
        const auto words = game.Top<SubFormTalkSub>();
        ASSERT_TRUE(words);
        // The window may hold just the first page, so the full text is compared by its beginning.
        EXPECT_TRUE(Data::talkData[step.talkId_].text.StartsWith(words->message_));
        game.CloseScreens();
        game.Frames(3);
        EXPECT_EQ(TutorialManager::GetInstance().tutorialId_, step.id_);
        S::Kpoint = 1;
        EXPECT_TRUE(tutorial.Update());
        EXPECT_TRUE(game.Until([&] { return step.tutorialState_ == TutorialData::COMPLETE; }, 10));
        game.CloseScreens();
    }
}

}  // namespace
}  // namespace game
