// The whole game, played from the title by touches and keys.
#include "game/player/PlayerData.h"
#include "game/save/S.h"
#include "tests/game/playthrough/AutoPlayer.h"

namespace game::playthrough {
namespace {

using namespace testing;

struct Sitting {
    explicit Sitting(AutoPlayer::Style style, const std::string& data = "")
        : game({.english = true,
                .seed = std::getenv("PLAY_SEED") ? std::atoi(std::getenv("PLAY_SEED")) : 1,
                .data = data}),
          player(game, style) {}
    ~Sitting() { EXPECT_THAT(player.hands.screen.record.TakeFaults(), IsEmpty()); }

    void Begin(int slot = 0) {
        player.StartGame(slot);
        player.FollowTutorial();
    }

    support::Game game;
    AutoPlayer player;
};

TEST(Playthrough, TheTutorialLeadsIntoAFirstDayOfBusiness) {
    Sitting s(AutoPlayer::Style::Careful);
    s.Begin();
    EXPECT_EQ(4,
              std::ranges::count(Data::tutorialData, TutorialData::COMPLETE, &TutorialData::tutorialState_));
    s.player.PlayUntil(1, 1);
    EXPECT_GE(S::Rank(), 2);
    EXPECT_EQ(1, s.player.chronicle.screens["SeasonRanking"]);
}

TEST(Playthrough, TenYears) {
    Sitting s(AutoPlayer::Style::Careful);
    s.Begin();
    s.player.PlayUntil(std::getenv("PLAY_YEARS") ? std::atoi(std::getenv("PLAY_YEARS")) + 1 : 11);
    std::printf("Never seen:%s\n", s.player.chronicle.UnseenScreens().c_str());
}

}  // namespace
}  // namespace game::playthrough
