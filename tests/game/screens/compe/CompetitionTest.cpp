/*
 * Plays contests from the selection screen through entry and show to the prizes, and checks what
 * each outcome leaves behind in the contest, the player's record and the store. The first contest
 * serves throughout; the fixture resets its flags, and tests steer the outcome by setting the
 * rivals' scores. Entering leads up to the result screen, and leaving taps on until no screen is
 * left, counting the prizes on the way. The later tests cover the edges: a vanished shelf, no
 * contest at all, and the order of clerks and shelves at the entry.
 */
#include "game/data/SoundDefine.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/SubFormDialog.h"
#include "game/screens/compe/SubFormCompeSelect.h"
#include "game/screens/compe/SubFormCompetitionGetReward.h"
#include "game/screens/compe/SubFormCompetitionList.h"
#include "game/screens/compe/SubFormCompetitionResult.h"
#include "game/screens/compe/SubFormCompetitionReward.h"
#include "game/screens/layout/SubFormShelfList.h"
#include "game/state/S.h"
#include "game/store/business/CompetitionManager.h"
#include "game/store/map/Building.h"
#include "game/store/people/HumanManager.h"
#include "tests/support/game/ScreenDriver.h"
#include "tests/support/game/StoreKit.h"

namespace game {
namespace {

using Entry = SubFormCompetitionListSub;
using Show = SubFormCompetitionResultSub;

class CompetitionTest : public support::ScreenFixture {
  protected:
    void SetUp() override {
        game.NewStockedGame();
        Contest().SetFound(true);
        // Marked as new, so that a test can see the mark go away once the contest is won.
        Contest().SetNew(true);
        Contest().subType_ = -1;
    }
    static CompeData& Contest() { return Data::compeData[0]; }
    static PlayerData& Player() { return PlayerData::GetInstance(); }
    // The clerks' part is zero, so the two rivals total score and score + 1: 90000 gives 90000 and
    // 90001.
    static void SetRivals(int score) {
        Contest().clerkParameter_rival_ = {0, 0};
        Contest().shelfParameter_rival_ = {score, score + 1};
    }

    /// Taps until that screen is on top.
    template <class Screen>
    Ref<Screen> TapUntil() {
        // Gives up after 100 taps. The result is then null, which is why callers assert it before
        // use.
        for (int taps = 0; taps < 100 && !game.Top<Screen>(); ++taps)
            game.Tap({120, 180});
        return game.Top<Screen>();
    }
    // Picks the first contest, enters with the clerk and shelf offered, confirms, and taps on to
    // the show. The store must be on top with no contest running.
    Ref<Show> Enter() {
        screen.Open<SubFormCompeSelectSub>();
        screen.ChooseRow(4, 0);
        screen.TapButton(Entry::ENTER);
        screen.TapButton(Key::_0);
        return TapUntil<Show>();
    }
    /// Through the show and all that follows; counts the prizes.
    int Leave() {
        std::vector<Ref<TfFormBase>> prizes;
        for (int taps = 0; taps < 200 && game.Top<SubFormEx>(); ++taps) {
            // A prize may stay on top for several taps, so it counts only when it differs from the
            // last one noted.
            if (const auto prize = game.Top<SubFormCompetitionGetRewardSub>();
                prize && (prizes.empty() || prizes.back() != prize))
                prizes.push_back(prize);
            game.Tap({120, 180});
        }
        EXPECT_FALSE(game.Top<SubFormEx>());
        return static_cast<int>(prizes.size());
    }
};

TEST_F(CompetitionTest, AWinBringsEveryPrizeOnce) {
    SetRivals(0);
    const CompeRewardData& reward = Data::compeRewardData[Contest().rewardId_];
    const std::int64_t points = S::Kpoint();
    const Ref<Show> show = Enter();
    ASSERT_TRUE(show);
    EXPECT_EQ(show->winnerIndex, show->playerIndex);
    EXPECT_EQ(Leave(), 4);
    // Points and music settle some frames after the last screen has closed.
    game.Frames(200);

    EXPECT_EQ(S::Kpoint(), points + reward.winRewardPoint_);
    EXPECT_TRUE(Player().chipModel_find[reward.winReward_ChipId_]);
    EXPECT_TRUE(Contest().isFinish());
    EXPECT_FALSE(Contest().isNew());
    EXPECT_EQ(Contest().LastRank, 1);
    EXPECT_FALSE(Player().flg_game.Has(PlayerData::GAME_IS_COMPETING));
    EXPECT_EQ(AppData::GetPlayingBgm(), AppData::ChooseMainBGM());
}

TEST_F(CompetitionTest, EquipmentIsDiscoveredAndThenAddedInEveryStoreUpToItsLimit) {
    constexpr int kCase = 1;
    CompeRewardData& reward = Data::compeRewardData[Contest().rewardId_];
    // Replaces the chip by equipment, two units to a win. As it is not yet found, the first win
    // only discovers it and the second adds the units.
    reward.winReward_ChipId_ = -1;
    reward.winReward_RegiId_ = kCase;
    reward.winReward_value_ = 2;
    Player().regi_equip_find[kCase] = false;
    const RegiEquipmentData& equipment = Data::regiEquipmentData[kCase];
    screen.Open<SubFormCompeSelectSub>();
    EXPECT_TRUE(screen.Shows(equipment.name_));
    screen.Back();

    // Opens the prize screen directly, so the same reward can be won twice without a contest.
    const auto win = [&] {
        screen.Open<SubFormCompetitionGetRewardSub>(true, reward.id_, CompeRewardData::REWARD_TYPE_CHIP);
        Leave();
    };
    win();
    EXPECT_TRUE(Player().regi_equip_find[kCase]);
    auto& held = Player().regi_equip_process;
    // Two stores on either side of the limit: the first goes from 1 to 1 + 2 = 3, the other from
    // one below the maximum only up to the maximum.
    held[0][kCase] = 1;
    held[6][kCase] = equipment.maxProcess_ - 1;
    win();
    EXPECT_EQ(std::pair(held[0][kCase], held[6][kCase]), std::pair(3, equipment.maxProcess_));
}

TEST_F(CompetitionTest, NoOtherContestCanBeChosenWhileOneRuns) {
    Player().flg_game.Set(PlayerData::GAME_IS_COMPETING);
    // Any id other than that of the first row will do; choosing the row must neither leave the
    // screen nor replace it.
    Player().competition_current_id_ = 5;
    const auto select = screen.Open<SubFormCompeSelectSub>();
    screen.ChooseRow(4, 0);
    EXPECT_TRUE(select->IsTop());
    EXPECT_EQ(Player().competition_current_id_, 5);
    screen.Back();
    EXPECT_TRUE(game.Until([] { return AppData::GetPlayingBgm() == AppData::ChooseMainBGM(); }, 30));
}

TEST_F(CompetitionTest, TakingPartIsRewardedOnceAMonth) {
    // Puts both rivals out of reach, so the player comes third each time.
    SetRivals(90000);
    // The first defeat brings the prize for taking part; the second, in the same month, brings
    // none.
    for (const int prizes : {1, 0}) {
        const Ref<Show> show = Enter();
        ASSERT_TRUE(show);
        EXPECT_EQ(show->score_[show->winnerIndex], 90001);
        EXPECT_EQ(Leave(), prizes);
    }
    EXPECT_EQ(Contest().LastRank, 3);
    EXPECT_EQ(Player().competition_lose_num_, 2);
}

TEST_F(CompetitionTest, AShelfThatIsGoneLosesWithoutPoints) {
    SetRivals(0);
    const auto entry = screen.Open<Entry>(0);
    CompetitionManager::GetInstance().StartCompetition(*entry->shelf_l_[0], *entry->clerkList_[0]);
    // Points the running contest at an id that stands for no shelf, as if the shelf had been
    // removed after the entry.
    Player().competition_shelfInfo_[PlayerData::COMPE_SHELF::UID] = 987654;
    const auto show = screen.Open<Show>();
    EXPECT_FALSE(show->isWinner_);
    EXPECT_EQ(show->score_[show->playerIndex], 0);
    // Even so the show must play to its end, or the player would be stuck in it.
    EXPECT_TRUE(game.Until([&] { return show->IsOnTimeLineFrame(Show::End); }));
}

TEST_F(CompetitionTest, WithoutAContestTheScreensCloseByThemselves) {
    // The screens are created by name alone, with no contest started. They must close without a
    // key and without counting a defeat.
    for (const Text& name : {Text(u"CompetitionList"), Text(u"CompetitionResult")}) {
        screens::Push(screens::CreateByName(name));
        game.Frames(5);
        EXPECT_FALSE(game.Top<SubFormEx>());
    }
    EXPECT_EQ(Player().competition_lose_num_, 0);
}

TEST_F(CompetitionTest, ClerksComeByTheirServiceAndWinnersLast) {
    Contest().clerkParameter_compe = ClerkData::PARAM_STAMINA;
    // Each pair sorts as the list should: false comes before true, so winners go last, and the
    // negated will puts the higher one first. A will of 30 gives (false, -30), ahead of (false,
    // -20) and of a winner's (true, -50).
    const auto order = [&] {
        std::vector<std::pair<bool, int>> clerks;
        for (const Ref<Clerk>& clerk : screen.Open<Entry>(0)->clerkList_)
            clerks.emplace_back(clerk->cl_data_->Check2(ClerkData::FLAG2_WIN_COMPETITION),
                                -clerk->cl_data_->GetWill());
        return clerks;
    };
    const auto before = order();
    ASSERT_GT(before.size(), 2u);
    EXPECT_TRUE(screen.Shows(SubFormEx::Comma(-before.front().second)));
    screen.Back();
    // Set only after the first list was read, so that the second one has to move a winner to the
    // end.
    HumanManager::GetInstance().GetClerkList(-1).at(0)->cl_data_->SetFlag2(ClerkData::FLAG2_WIN_COMPETITION);
    EXPECT_TRUE(std::ranges::is_sorted(before)) << testing::PrintToString(before);
    EXPECT_TRUE(std::ranges::is_sorted(order()));
}

TEST_F(CompetitionTest, TheEntryStepsThroughClerksAndShelvesAndRefusesAWinner) {
    const auto entry = screen.Open<Entry>(0);
    EXPECT_THAT(screen.OutOfReach(), testing::IsEmpty());
    // Read afresh at each call, as the columns follow the chosen shelf.
    const auto columns = [&] { return entry->GetList(Entry::kSlots).Across(); };
    EXPECT_EQ(columns(), 4);
    // Stepping back from the first clerk wraps round to the last index. The next step forward
    // returns to clerk 0, who has been marked a winner meanwhile and so is refused.
    screen.TapButton(Entry::PREVIOUS_CLERK);
    EXPECT_EQ(entry->clerkIndex_, entry->totalClerk_);
    entry->clerkList_[0]->cl_data_->SetFlag2(ClerkData::FLAG2_WIN_COMPETITION);
    screen.TapButton(Entry::NEXT_CLERK);
    screen.TapButton(Entry::ENTER);
    EXPECT_TRUE(screen.Shows(u"出場可能な店員が必要です"));
    game.Top<SubFormEx>()->RequestEnd();
    screen.Settle();

    screen.TapButton(Entry::REWARDS);
    EXPECT_TRUE(game.Top<SubFormCompetitionRewardSub>());
    screen.Back();
    screen.TapButton(Entry::CHOOSE_SHELF);
    screen.ChooseRow(SubFormShelfList::kList, 1);
    EXPECT_EQ(entry->shelfListIndex_, 1);
    EXPECT_EQ(columns(), entry->shelf_l_[1]->GetSellProductColumn());
    screen.Keys("6");
    EXPECT_EQ(entry->shelfListIndex_, 2);
    // One forward and two back make one back in all, from 2 to 1, even if a step wraps round.
    screen.Keys("6 5 5");
    EXPECT_EQ(entry->shelfListIndex_, 1);
    screen.Back();
    // Leaving without entering keeps the result at -1.
    EXPECT_EQ(entry->result_, -1);
}

}  // namespace
}  // namespace game
