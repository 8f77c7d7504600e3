/*
 * Checks how rewards reach the player: through notices for items, chip models and treasure,
 * through script lines, and through the achievement list. The tests write straight into the shared
 * game and player data, make or open a screen, and then compare stock, money and the screen on
 * top. Some notices give their reward as soon as they are made, so a few tests never open them.
 */
#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/PlayerData.h"
#include "game/screens/achieve/ObtainedNotices.h"
#include "game/screens/achieve/SubFormAchievement.h"
#include "game/screens/achieve/SubFormGetTreasure.h"
#include "game/screens/base/SubFormDialog.h"
#include "game/screens/customer/SubFormCustomerInfo.h"
#include "game/shell/GameView.h"
#include "game/shell/Screens.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/business/MenuState.h"
#include "game/store/goals/AchievementManager.h"
#include "tests/support/game/ScreenDriver.h"
#include "tests/support/game/StoreKit.h"

namespace game {
namespace {

class RewardsTest : public support::ScreenFixture {
  protected:
    void SetUp() override { game.NewQuietGame(); }

    static PlayerData& Player() { return PlayerData::GetInstance(); }
    // Adds what is held in offset_money_l_ to S::Money, so a reward counts in whichever of the two
    // it lands.
    static std::int64_t Money() { return S::Money + SumOf(Player().offset_money_l_); }
    // Gives the entry in the shared table itself, so changes made through it are seen by the game.
    // There must be an item of that type, as the result of the search is not checked.
    static ItemData& FirstItem(int type) {
        return *std::ranges::find(Data::itemData, type, &ItemData::itemType_);
    }
    // Makes an achievement ready to be collected: found and completed, but not marked as finished,
    // which is what collecting does.
    static AchievementData& Reach(int id, int rewardType, int value) {
        AchievementData& a = Data::achievementData[id];
        a.SetFound(true);
        a.SetCompleted(true);
        a.reward_type_ = rewardType;
        a.reward_value_ = value;
        return a;
    }
    void TapAnywhere() { game.Tap({20, 60}); }
    /// How many there were.
    int CloseNoticesAbove(const Ref<SubFormAchievementSub>& list) {
        int notices = 0;
        // Stops after ten, so a list that never comes to the top gives a wrong count instead of an
        // endless loop.
        for (; notices < 10 && game.Top() != list; ++notices) {
            screen.Top().Pop(false);
            screen.Settle();
        }
        return notices;
    }
};

TEST_F(RewardsTest, ATapCompletesANoticeAndTheNextClosesIt) {
    const auto typed = {screens::Create(screens::GetItem{FirstItem(ItemData::ITEMTYPE::FOR_PRODUCT).id_, 1}),
                        screens::Create(screens::GetReward{0}),
                        screens::Create(screens::NewChipModel{5, -1})};
    for (const Ref<TfFormBase>& form : typed) {
        const auto notice = screen.Open(As<SubFormEx>(form));
        // The first tap only completes what the notice shows and must leave it open.
        TapAnywhere();
        EXPECT_FALSE(notice->IsFinished()) << testing::PrintToString(notice->subFormName_);
        TapAnywhere();
        EXPECT_TRUE(notice->IsFinished()) << testing::PrintToString(notice->subFormName_);
    }
    // These two need just one key press to finish.
    for (const auto& form : {screens::Create(screens::GetProduct{0}), screens::CreateByName(u"Powerup")}) {
        const auto notice = screen.Open(As<SubFormEx>(form));
        screen.Keys("return");
        EXPECT_TRUE(notice->IsFinished()) << testing::PrintToString(notice->subFormName_);
    }
}

TEST_F(RewardsTest, ItemsAreGivenUpToTheLimit) {
    const int id = FirstItem(ItemData::ITEMTYPE::FOR_PRODUCT).id_;
    Player().item_procession[id] = 95;
    // 95 + 10 would be 105, but the stock stops at 99. The notice still names the full 10, and
    // making it is enough to give the items.
    EXPECT_EQ(Make<SubFormGetItemSub>(id, 10)->itemRewardNum_, u"10");
    EXPECT_EQ(Player().item_procession[id], 99);
    EXPECT_TRUE(Player().item_find[id]);
}

TEST_F(RewardsTest, AModelIsDiscoveredAndThenStocked) {
    // Looks for a model that is undiscovered, starts with some stock and has room for more;
    // without that room the second pass could not add one.
    const ChipModel& model = *std::ranges::find_if(Data::chipModel, [](const ChipModel& m) {
        return !Player().chipModel_find[m.id_] && m.init_buildable_num_ > 0 &&
               m.max_buildable_num_ > m.init_buildable_num_;
    });
    // The first notice discovers the model and brings its initial stock, the second adds one more
    // to it.
    for (const int more : {0, 1}) {
        Make<SubFormNewChipModelSub>(model.id_, -1);
        EXPECT_TRUE(Player().chipModel_find[model.id_]);
        EXPECT_EQ(Player().chipModel_stock[model.id_], model.init_buildable_num_ + more);
    }
}

TEST_F(RewardsTest, GiftsThatDontExistArePassedOver) {
    const auto main = game.Top();
    using enum ScriptType;
    for (const ScriptType gift : {ChipModel, Product, RegiEquipment, Item, ItemStartSell}) {
        // One id lies below every table and one far above, and the script must refuse both.
        for (const int id : {-7, 9999})
            EXPECT_FALSE(ScriptEvent::ExecuteScript(ScriptEvent::Line{static_cast<int>(gift), id, id}));
    }
    // A few frames give a screen that was asked for the time to appear, before the top is
    // compared.
    game.Frames(3);
    EXPECT_EQ(game.Top(), main);
}

TEST_F(RewardsTest, SamplesAreTakenFromTheShelfAndOfferedToTheCustomers) {
    game.NewStockedGame();
    // The comma runs 50 steps before each look, until there is a vacant customer, without whom the
    // samples could not be offered.
    ASSERT_TRUE(game.Until([&] { return game.Steps(50), MenuState::GetVacantCustomerNum() > 0; }));
    ItemData& sample = FirstItem(ItemData::ITEMTYPE::FOR_CUSTOMER);
    Building& shelf = *MapManager::GetInstance().GetShelfList(0).at(0);
    support::store::Sell(shelf, {sample.product_});
    sample.SetRewardReady(true);
    Player().flg_eventAct.Set(PlayerData::EVENT_ACT_INIT_CUSTOMER_DREAM_ITEM_BOUGHT);
    game.Resize(854, 480);  // the shelf comes into view
    game.Frames(5);
    const MapChip& chip = *shelf.GetMapChip();
    // The value of a treasure button is a base plus the index of its cell, row by row: on a map 20
    // wide, the cell at x 3, y 2 adds 2 * 20 + 3 = 43.
    ASSERT_TRUE(game.TapValue(GameView::VALUE_TREASURE_BUTTON + chip.Yi() * support::store::Map().Width() +
                              chip.Xi()));
    screen.Settle();
    const auto notice = game.Top<SubFormGetTreasureSub>();
    ASSERT_TRUE(notice) << game.Top()->ClassName().ToUtf8();
    EXPECT_EQ(Player().item_procession[sample.id_], 1);
    screen.TapButton(Key::_1);
    // Leaves what comes before the customer's screen, at most three screens, so the loop ends even
    // if that one never opens.
    for (int talks = 0; talks < 3 && !game.Top<SubFormCustomerInfoSub>(); ++talks)
        screen.Top().Pop(false), screen.Settle();
    EXPECT_TRUE(game.Top<SubFormCustomerInfoSub>());
    EXPECT_TRUE(notice->IsFinished());
}

TEST_F(RewardsTest, SamplesStayWhenNobodyCanTakeThem) {
    // Keeps the length of the list and marks every customer as not found, so there is nobody to
    // offer a sample to.
    Player().customer_find.assign(Player().customer_find.size(), false);
    const auto notice =
        screen.Open<SubFormGetTreasureSub>(std::vector{&FirstItem(ItemData::ITEMTYPE::FOR_CUSTOMER)});
    screen.TapButton(Key::_1);
    ASSERT_TRUE(game.Top<SubFormDialogOKSub>());
    // The first step back closes the dialog, the second the notice below it.
    screen.Back();
    screen.Back();
    EXPECT_TRUE(notice->IsFinished());
}

TEST_F(RewardsTest, AnAchievementIsCollectedOnce) {
    Reach(1, AchievementData::REWARD_TYPE_MONEY, 100);
    // Found but not completed, so it stays in the open list after the first one has been
    // collected.
    Data::achievementData[2].SetFound(true);
    const std::int64_t before = Money();
    const auto list = screen.Open<SubFormAchievementSub>();
    screen.TapRow(list->kOpenList, 0);
    EXPECT_EQ(CloseNoticesAbove(list), 1);
    // Row 0 is now the other achievement. Tapping it explains it and pays nothing, so the money
    // has grown by 100 only once.
    screen.TapRow(list->kOpenList, 0);
    EXPECT_EQ(Money(), before + 100);
    EXPECT_TRUE(list->showExplain_);
    EXPECT_EQ(list->open_.size(), 1u);

    screen.PressSoft(SoftLabel::HISTORY);
    EXPECT_TRUE(list->showFinish_);
    screen.TapRow(list->kFinishedList, 0);
    // Going back leaves the history first, with the list still open; only the next step closes the
    // list.
    screen.Back();
    EXPECT_FALSE(list->showFinish_ || list->IsFinished());
    screen.Back();
    EXPECT_TRUE(list->IsFinished());
}

TEST_F(RewardsTest, APlaceInTheRankingNearsItsGoalFromAbove) {
    AchievementData& goal = Data::achievementData[1];
    goal.SetFound(true);
    goal.complete_type_ = AchievementData::COMPLETE_SEASON_RANKING;
    goal.complete_value_ = 20;
    // A lower place is better, so the gauge is the goal over the place: 20 / 80 = 0.25 and 20 / 25
    // = 0.8. Without a place, -1, a sliver of 0.02 remains and the text is a dash.
    for (const auto& [place, progress] : {std::pair(-1, 0.02f), {80, 0.25f}, {25, 0.8f}}) {
        S::BestSeasonRank = place;
        const auto list = screen.Open<SubFormAchievementSub>();
        const auto& row = list->open_.at(0);
        EXPECT_NEAR(row.completeGauge_, progress, 0.01f);
        EXPECT_EQ(row.amountText_, place == -1 ? Text(u"-") : ToText(place));
        screen.Back();
    }
}

TEST_F(RewardsTest, TheHistoryCanBeReadWhenAllIsFinished) {
    // With all finished, the open list is empty and shows a message in its place, which must give
    // way to the history.
    for (AchievementData& a : Data::achievementData) {
        a.SetFound(true);
        a.SetFinish(true);
        a.finishDate = 10000;
    }
    const auto list = screen.Open<SubFormAchievementSub>();
    EXPECT_TRUE(screen.Shows(u"達成おめでとう！"));
    screen.PressSoft(SoftLabel::HISTORY);
    EXPECT_FALSE(screen.Shows(u"達成おめでとう！"));
    screen.Back();
    screen.Back();
    EXPECT_TRUE(list->IsFinished());
}

TEST_F(RewardsTest, CollectingAllSumsEachCurrency) {
    Reach(1, AchievementData::REWARD_TYPE_MONEY, 100);
    Reach(2, AchievementData::REWARD_TYPE_IDEA, 5);
    Reach(3, AchievementData::REWARD_TYPE_MONEY, 250);
    const std::int64_t before = Money();
    const auto list = screen.Open<SubFormAchievementSub>();
    screen.TapButton(Key::USER1);
    // The two money rewards are summed, 100 + 250 = 350, and the idea reward stays apart. That
    // makes one notice for each currency, two in all.
    EXPECT_TRUE(game.Until([&] { return screen.Shows(u"350"); }, 100));
    EXPECT_EQ(CloseNoticesAbove(list), 2);
    EXPECT_EQ(Money(), before + 350);
    EXPECT_FALSE(list->CanCollect());
    EXPECT_EQ(list->finished_.size(), 3u);
    screen.Back();
    EXPECT_TRUE(list->IsFinished());
}

TEST_F(RewardsTest, ARewardWithoutANoticeLeavesTheListToo) {
    // No notice comes for a reward of type -1, so the list itself must drop the row at once.
    Reach(1, -1, 0);
    Reach(2, AchievementData::REWARD_TYPE_MONEY, 100);
    const auto list = screen.Open<SubFormAchievementSub>();
    screen.TapRow(list->kOpenList, 0);
    ASSERT_EQ(list->open_.size(), 1u);
    EXPECT_FALSE(Data::achievementData[2].isFinish());
    // The remaining row must still answer to keys after the list has shrunk, and it is collected
    // only now.
    screen.Keys("down return");
    EXPECT_TRUE(Data::achievementData[2].isFinish());
}

}  // namespace
}  // namespace game
