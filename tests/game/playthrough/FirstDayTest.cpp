// How much of the store somebody sees who plays for the first time and reads whatever opens.
#include "game/screens/main/GameForm.h"
#include "game/state/CElapsedTime.h"
#include "tests/game/playthrough/AutoPlayer.h"

namespace game::playthrough {
namespace {

constexpr int kSecond = 30;  // frames

/// Reads each page for three seconds, and counts those that follow each other: until the store has been seen
/// for as long, or the player does something himself.
class Reader {
  public:
    explicit Reader(AutoPlayer& player) : player_(player) {
        player.hands.onStep = [this, step = player.hands.onStep] {
            step();
            Glance();
        };
        player.hands.onPage = [this] {
            if (Letters() == read_) return;
            row_.push_back(Hands::TopName());
            if (row_.size() > longest.size()) longest = row_;
            player_.hands.game.Frames(3 * kSecond);
            read_ = Letters();
        };
    }

    std::vector<std::string> longest;
    int store = 0, windows = 0;  // frames in which the one or the others were seen

  private:
    void Glance() {
        const Ref<TfFormBase> top = support::Game::Top();
        const bool isStore = bool(support::Game::Top<GameForm>());
        const bool isUnasked = !isStore && top && top->opensByItself_;
        store += isStore;
        windows += isUnasked;
        seen_ = isStore ? seen_ + 1 : 0;
        if (seen_ >= 3 * kSecond || (!isStore && !isUnasked)) row_.clear();
    }
    Text Letters() {
        player_.hands.screen.record.TakeLetters();
        player_.hands.game.Frames();
        return player_.hands.screen.record.TakeLetters();
    }

    AutoPlayer& player_;
    std::vector<std::string> row_;
    int seen_ = 0;
    Text read_ = u"";
};

TEST(FirstDay, HasMoreOfTheStoreThanOfWindows) {
    support::Game game({.english = true});
    AutoPlayer player(game, AutoPlayer::Style::Careless, "first-day");
    player.StartGame();
    Reader reader(player);
    player.FollowTutorial();
    player.PlayUntil(1, 1);
    std::printf("store %d s, windows %d s, longest row %zu pages\n", reader.store / kSecond,
                reader.windows / kSecond, reader.longest.size());
    EXPECT_LE(reader.longest.size(), 8u) << testing::PrintToString(reader.longest);
    EXPECT_GT(reader.store, reader.windows);
}

}  // namespace
}  // namespace game::playthrough
