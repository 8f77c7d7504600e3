/*
 * Tests the pairing game in two layers and the slot machine through its screen. The board's rules
 * run without a game, on small boards drawn as text. The fixture then plays whole rounds and
 * compares ideas, items and the customer's flags before and after. Rewards reach the balance with
 * a delay, so Ideas waits for the pending amounts before it reads. For the slot, a recorder
 * collects the payments and the shelf's flag tells whether it is still on offer.
 */
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/state/S.h"
#include "game/store/business/MiniGameRules.h"
#include "game/store/map/Building.h"
#include "tests/support/game/MiniGameKit.h"
#include "tests/support/game/StoreKit.h"

#include <numeric>

namespace game {
namespace {

namespace kit = support::minigame;

/// A letter for each kind, a dot for an empty cell, a slash after each row.
PairingBoard BoardOf(std::string_view picture) {
    std::vector<PairingBoard::Tile> tiles;
    for (const char cell : picture) {
        // The character itself becomes the kind, so tests can look for 'A'. An empty cell is still
        // added, as a tile that doesn't exist, to keep the indexes in step with the picture.
        if (cell != '/') tiles.push_back({.id_ = cell, .exist_ = cell != '.'});
    }
    // The first slash gives the width: "AA/" is 2 wide. A picture therefore needs at least one
    // slash, and rows of equal length.
    return {static_cast<int>(picture.find('/')), tiles};
}

TEST(PairingBoardTest, WaysHaveTwoTurnsAtMost) {
    // The number is the length of the route with both ends, and 0 means there is none. "AbcA/"
    // takes 6: the first tile, four cells along the ring outside the board, and the last tile.
    const std::pair<std::string_view, std::size_t> cases[] = {
        {"AA/", 2},
        {"AbcA/", 6},                 // by the ring
        {"bcde/fAgh/ijAk/lmno/", 0},  // walled in
        {"bAcd/e..f/ghAi/", 4},
        {"bcdef/gA.hi/jk..l/mnoAp/qrstu/", 0},  // three turns
        {"Ab/cA/", 0},                          // round the corner takes three too
    };
    for (const auto& [picture, cells] : cases) {
        PairingBoard board = BoardOf(picture);
        std::vector<int> pair;
        for (int i = 0; i < std::ssize(board.Tiles()); ++i) {
            if (board.Tiles()[i].id_ == 'A') pair.push_back(i);
        }
        // Other letters occur once at most, so the pair of A's alone decides whether a hint
        // exists.
        EXPECT_EQ(board.IsHintExist(), cells > 0) << picture;
        board.OnClickTile(pair[0]);
        EXPECT_EQ(board.OnClickTile(pair[1]),
                  cells ? PairingBoard::Click::Paired : PairingBoard::Click::Missed);
        EXPECT_EQ(board.LastRoute().size(), cells) << picture;
        // The selection is gone after a miss just as after a pair.
        EXPECT_EQ(board.Selected(), -1);
    }
    // Both corners would give a route with a single turn. From 0, 0 to 1, 1 the one through 1, 0
    // has to win.
    EXPECT_EQ(BoardOf("A./.A/").GetConnectedRoute(0, 3)[1], Point(1, 0)) << "along the row first";
}

TEST(PairingBoardTest, AShuffleForgetsTheSelection) {
    PairingBoard board = BoardOf("Ab./bA./");
    EXPECT_EQ(board.OnClickTile(0), PairingBoard::Click::Selected);
    // Another kind takes over the selection instead of counting as a miss. Cell 2 is empty, so a
    // click there cancels it.
    EXPECT_EQ(board.OnClickTile(1), PairingBoard::Click::Selected);
    EXPECT_EQ(board.OnClickTile(2), PairingBoard::Click::Cancelled);
    board.OnClickTile(0);
    board.ShuffleProducts();
    EXPECT_EQ(board.Selected(), -1);
    // Shuffling moves the tiles about but removes none.
    EXPECT_EQ(board.CountLeftTile(), 4);
}

class MiniGameTest : public support::ScreenFixture {
  protected:
    void SetUp() override { game.NewStockedGame(); }
    static PlayerData& Player() { return PlayerData::GetInstance(); }
    // accumulate adds in the type of its start value, so the 64-bit zero keeps the sum from being
    // narrowed to int.
    static std::int64_t Sum(const auto& list) {
        return std::accumulate(list.begin(), list.end(), std::int64_t{});
    }
    /// Once the status bar has counted it all.
    std::int64_t Ideas() {
        // S::Idea lags behind while amounts are still waiting in offset_idea_l_; read too early,
        // it would miss part of a reward.
        game.Until([] { return Player().offset_idea_l_.empty(); });
        return S::Idea;
    }
};

TEST_F(MiniGameTest, EachLevelCanBeCleared) {
    const struct {
        int level, kinds, ideas, items;
    } cases[] = {{1, 12, 20, 1}, {2, 17, 40, 3}, {3, 22, 60, 5}, {4, 24, 60, 5}};
    for (const auto& [level, kinds, ideas, items] : cases) {
        // Read anew in each round, as the rewards of the earlier levels stay in the totals.
        const std::int64_t ideasBefore = Ideas(), itemsBefore = Sum(Player().item_procession);
        const auto play = kit::OpenGame(screen, level);
        // Kinds are numbered from 0, so a highest id of 11 means 12 kinds.
        EXPECT_EQ(std::ranges::max(play->Board().Tiles(), {}, &PairingBoard::Tile::id_).id_ + 1, kinds);
        kit::Start(game, screen, *play);
        kit::PlayToTheEnd(game, screen, *play);
        EXPECT_EQ(play->score_, ideas);
        // The result stays until it is tapped, and the ideas and items are compared after it has
        // closed.
        game.Tap({120, 120});
        ASSERT_TRUE(play->IsFinished());
        EXPECT_EQ(Ideas(), ideasBefore + ideas);
        EXPECT_EQ(Sum(Player().item_procession), itemsBefore + items);
        EXPECT_TRUE(Data::customerData[0].Check2(CustomerData::FLAG2_MINIGAME_PERFECT));
        EXPECT_FALSE(MiniGameRules::CanPlay(Data::customerData[0]));
    }
}

TEST_F(MiniGameTest, ABoardWithoutAPairIsShuffledForAHint) {
    const auto play = kit::OpenGame(screen, 1);
    kit::Start(game, screen, *play);
    const int hints = play->hintLeft_;
    // The length is given because the text contains zero characters, which would otherwise end it
    // at once. It is a 2 by 2 board with kinds 0 and 1 on the diagonals, where no pair can be
    // joined in two turns.
    const_cast<PairingBoard&>(play->Board()) = BoardOf({"\0\1/\1\0/", 6});
    game.Frames(2);
    ASSERT_EQ(play->GetPhase(), SubFormMiniGameSub::Phase::Shuffle);
    kit::PlayToTheEnd(game, screen, *play);
    // The shuffle adds to the hints instead of using one up.
    EXPECT_GT(play->hintLeft_, hints);
    EXPECT_EQ(play->Board().CountLeftTile(), 0);
}

TEST_F(MiniGameTest, TheClockEndsItWithTheScoreSoFar) {
    const std::int64_t before = Ideas();
    const auto play = kit::OpenGame(screen, 1);
    kit::Start(game, screen, *play);
    screen.TapButton(Key::USER2);
    EXPECT_EQ(play->hintLeft_, 2);
    EXPECT_FALSE(play->showHintButton_);
    // Some pairs are cleared first, so that the round ends with a score above zero but unfinished.
    while (play->Board().CountLeftTile() > 28)
        ASSERT_TRUE(kit::PairOnce(game, *play));
    ASSERT_TRUE(game.Until([&] { return play->GetPhase() == SubFormMiniGameSub::Phase::ResultEnd; }, 1100));
    game.Frames(2);
    screen.Back();
    // The partial score is paid, but the flag for a perfect game stays unset.
    EXPECT_EQ(Ideas(), before + 2);
    EXPECT_FALSE(Data::customerData[0].Check2(CustomerData::FLAG2_MINIGAME_PERFECT));
}

TEST_F(MiniGameTest, LeavingKeepsItOnOfferAndSkippingPaysALittle) {
    const std::int64_t before = Ideas();
    kit::OpenGame(screen, 2);
    EXPECT_THAT(screen.OutOfReach(), testing::IsEmpty());
    screen.Back();

    const auto play = kit::OpenGame(screen, 2);
    kit::Start(game, screen, *play);
    screen.Back();
    screen.Back();
    // The first Back asks whether to leave and the second takes the question away, so the game is
    // still on top. Only confirming the question ends it.
    EXPECT_EQ(game.Top(), play);
    screen.Keys("escape");
    screen.TapButton(Key::_0);
    EXPECT_TRUE(play->IsFinished());
    EXPECT_TRUE(MiniGameRules::CanPlay(Data::customerData[0]));

    kit::OpenGame(screen, 2);
    screen.TapButton(Key::USER3);
    // The balance is compared with the very start, so this also shows that leaving twice paid
    // nothing. Skipping uses up the offer, unlike leaving.
    EXPECT_EQ(Ideas(), before + 5);
    EXPECT_FALSE(MiniGameRules::CanPlay(Data::customerData[0]));
}

TEST_F(MiniGameTest, NobodyOffersItWithTooFewProducts) {
    const CustomerData& customer = kit::Challenger(1);
    EXPECT_TRUE(SubFormMiniGameSub::MakeForAnybody());
    // At most the first 17 products stay found, which is too few for this challenger. Both the
    // check of the customer and the search for anybody must then refuse.
    std::fill(Player().product_find.begin() + 17, Player().product_find.end(), false);
    EXPECT_FALSE(MiniGameRules::CanPlay(customer));
    EXPECT_FALSE(SubFormMiniGameSub::MakeForAnybody());
}

TEST_F(MiniGameTest, TheSlotPaysWhatItShowsOnce) {
    support::store::Opened<screens::Event> payments;
    // Enables the prizes with ids below the number, from a single one upwards.
    for (const int rows : {1, 2, 7, 18, 18}) {
        for (SlotData& prize : Data::slotData)
            prize.flag_ = prize.id_ < rows ? SlotData::FLAG_ENABLE : 0;
        // The round before left the shelf completed, so it has to be made available again.
        kit::FirstShelf().flag_ = Building::FLAG_SLOT_AVAILABLE;
        const int music = AppData::GetPlayingBgm();
        const auto slot = kit::OpenSlot(screen);
        if (rows == 1)
            screen.Keys("escape");  // means the only button, and doesn't leave
        else
            screen.TapButton(Key::USER1);
        ASSERT_TRUE(game.Until([&] { return slot->IsStopped(); }, 50));
        game.Frames();
        // The payment is compared with the prize that the screen shows, whichever one the spin
        // stopped at.
        const SlotData& prize = Data::slotData[slot->GetShownPrize()];
        EXPECT_TRUE(screen.Shows(SubFormEx::LT(prize.explain_, prize.rewardValue_)));
        screen.TapButton(Key::USER2);
        ASSERT_EQ(payments.size(), 1u);
        EXPECT_EQ(payments[0].amount, prize.rewardValue_);
        payments.clear();
        EXPECT_EQ(kit::FirstShelf().flag_, Building::FLAG_SLOT_COMPLETED);
        EXPECT_EQ(AppData::GetPlayingBgm(), music);
    }
    // The shelf is still marked as completed from the last round, so this spin must pay nothing.
    kit::OpenSlot(screen);
    screen.TapButton(Key::USER1);
    game.Frames(50);
    screen.TapButton(Key::USER2);
    EXPECT_TRUE(payments.empty());
}

TEST_F(MiniGameTest, ASlotThatIsClosedWhileItTurnsGivesNothing) {
    support::store::Opened<screens::Event> payments;
    kit::FirstShelf().flag_ = {};
    const auto slot = kit::OpenSlot(screen);
    // Ends the screen before the spin has stopped. No prize is paid and the shelf keeps its offer.
    slot->RequestEnd();
    game.Frames(3);
    EXPECT_TRUE(slot->IsFinished());
    EXPECT_TRUE(payments.empty());
    EXPECT_EQ(kit::FirstShelf().flag_, Building::FLAG_SLOT_AVAILABLE);
}

TEST_F(MiniGameTest, ASlotWithoutPrizesStaysOnOffer) {
    for (SlotData& prize : Data::slotData)
        prize.flag_ = 0;
    kit::FirstShelf().flag_ = {};
    // With no prize enabled the screen finishes as soon as it opens, without using up the offer.
    EXPECT_TRUE(kit::OpenSlot(screen)->IsFinished());
    EXPECT_EQ(kit::FirstShelf().flag_, Building::FLAG_SLOT_AVAILABLE);
}

}  // namespace
}  // namespace game
