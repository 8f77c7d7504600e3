#include "game/data/Data.h"
#include "game/data/ScriptType.h"
#include "game/events/Lull.h"
#include "game/events/ScriptEvent.h"
#include "game/screens/main/GameForm.h"
#include "game/shell/Screens.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "tests/support/game/GameFixture.h"
#include "tests/support/game/StoreKit.h"

namespace game {
namespace {

class NewsTest : public support::GameFixture {
  protected:
    NewsTest() { game.NewStockedGame(1); }

    /// That says these talks, a moment after each other.
    static int Event(int id, std::initializer_list<int> talkIds) {
        EventData& event = Data::eventData[id];
        event.NewGame();
        event.execsScript_.clear();
        for (const int talk : talkIds) {
            if (!event.execsScript_.empty()) event.execsScript_.push_back({int(ScriptType::Delay), 2});
            event.execsScript_.push_back({int(ScriptType::Talk), talk});
        }
        return id;
    }
    /// Of the store, until the next talk. Those that are read are closed.
    int FramesUntilNext() {
        const std::size_t before = talks.size();
        game.CloseScreens();
        int frames = 0;
        for (; frames < 3 * Lull::STEPS && talks.size() == before; ++frames)
            game.Frames();
        return frames;
    }

    const support::store::Opened<screens::Talk> talks{true};
};

TEST_F(NewsTest, WhatBelongsTogetherFollowsAtOnceAndTheRestAfterALookAtTheStore) {
    ScriptEvent::Tell(Event(29, {1, 2}));
    ScriptEvent::Tell(Event(30, {3}));
    EXPECT_LT(FramesUntilNext(), 5);
    EXPECT_LT(FramesUntilNext(), 5);
    game.CloseScreens();
    game.Frames(10);
    game.Save();
    game.Load();
    EXPECT_GT(FramesUntilNext(), Lull::STEPS - 20);
    std::vector<int> said;
    std::ranges::transform(talks, std::back_inserter(said), &screens::Talk::talkId);
    EXPECT_THAT(said, testing::ElementsAre(1, 2, 3));
}

TEST_F(NewsTest, WhatTheOwnDeedLeadsToWaitsUntilTheHandRests) {
    ScriptEvent::Tell(Event(29, {1}));
    FramesUntilNext();
    game.CloseScreens();
    game.Frames(3);
    screens::Open(screens::GameMenu{});
    game.Frames(20);
    Script& script = Data::eventData[Event(30, {2})].execsScript_;
    script.insert(script.begin(), {int(ScriptType::Delay), 2});
    ScriptEvent::ExecEvent(30);
    EXPECT_GT(FramesUntilNext(), 15);
    EXPECT_EQ(talks.size(), 2u);
}

TEST_F(NewsTest, NothingOpensWhileAFingerHoldsTheStoreAndTheDayWaitsForIt) {
    game.Input("1 press 200 400");
    game.Frames(2);
    ScriptEvent::Tell(Event(29, {1}));
    game.Frames(Lull::STEPS);
    EXPECT_TRUE(talks.empty());
    game.Input("1 release");
    EXPECT_GT(FramesUntilNext(), 10);
    EXPECT_EQ(talks.size(), 1u);

    game.CloseScreens();
    game.Input("1 press 200 400");
    S::ElapsedTime = CElapsedTime::MONTH_FRAME - 10;
    game.Frames(60);
    EXPECT_TRUE(game.Top<GameForm>());
    EXPECT_EQ(S::Month(), 0);
    game.Input("1 release");
    game.Frames(5);
    EXPECT_TRUE(game.Top<GameForm>());
    EXPECT_TRUE(game.Until([&] { return !game.Top<GameForm>(); }, 30)) << "its ranking";
    game.CloseScreens();
    game.Frames(3);
    EXPECT_EQ(S::Month(), 1);
}

}  // namespace
}  // namespace game
