/*
 * Plays talk windows and the manual by key presses and checks which page they are on and when they
 * close. Progress is read from outside, through the form being on top, the frame counter of the
 * engine or the last page. The talk tests depend on the clock, since a change of speaker holds the
 * next talk back for a while.
 */
#include "framework/engine/TfManualFormEngine.h"
#include "framework/engine/TfTalkFormEngine.h"
#include "tests/framework/engine/Screens.h"

#include <gmock/gmock.h>

namespace tarvex::framework {
namespace {

// Talk data that a test fills by hand. The next talk is a plain pointer that is not owned, and
// null ends the chain.
struct Talk : ITalkData {
    const ITalkData* GetNext() const override { return next; }
    std::vector<Text> GetText() const override { return pages; }
    Ref<TfDataPack> GetChara() const override { return nullptr; }

    std::vector<Text> pages;
    const ITalkData* next = nullptr;
};

/// A minute after the other tests, which talk, too
struct TalkGame : ScreenGame {
    TalkGame() { host::clock::Advance(60 * host::clock::kTicksPerSecond); }
};

bool IsOpen(const FormEngine& engine) {
    return engine.Form && engine.Form->IsTop();
}

TEST(TalkTest, SelectEndsTheTypingThenTurnsThePageAndGoesOnWithTheNextTalk) {
    TalkGame game;
    Talk first, second;
    first.pages = {u"long enough to be typed for a while", u"the second page is as long as that"};
    first.next = &second;
    second.pages = {u"and somebody else has something to say"};
    const auto engine = Make<TfTalkFormEngine>();
    engine->SetText(&first);
    game.Open(engine);
    // Three pages, two presses each
    for (int i = 0; i < 5; i++) {
        game.Press({Canvas::KEY_SELECT});
        EXPECT_TRUE(IsOpen(*engine)) << i;
    }
    // The first press on a page completes its typing and the second one leaves it, so five presses
    // end within the third page. The sixth closes the window because second has no successor.
    game.Press({Canvas::KEY_SELECT});
    EXPECT_FALSE(IsOpen(*engine));
}

TEST(TalkTest, AnotherSpeakerWaitsForAMoment) {
    TalkGame game;
    const Ref<TfDataPack> speakers[] = {TfDataPack::Of(1), TfDataPack::Of(2)};
    const auto open = [&](int speaker) {
        const auto engine = Make<TfTalkFormEngine>();
        engine->SetText(speakers[speaker - 1], {u"x"});
        return game.Open(engine);
    };
    EXPECT_GT(open(1)->Frame, 0);
    const auto second = open(2);
    // Open has already run two frames, yet the counter is 0 because the speaker has changed. Five
    // more frames are enough for it to start, and the same speaker can go on without that wait.
    EXPECT_EQ(0, second->Frame);
    game.Frames(5);
    EXPECT_GT(second->Frame, 0);
    EXPECT_GT(open(2)->Frame, 0);
}

TEST(ManualTest, PagesWrapAround) {
    ScreenGame game;
    const auto engine = game.Open(Make<TfManualFormEngine>(std::vector<Text>{u"walk", u"sell", u"about"}),
                                  FormStyles::Dialog);
    EXPECT_FALSE(engine->IsLastPage());
    // Left from the first of three pages leads to the last. Right then wraps back to the first,
    // and two selects lead over the second to the last again.
    game.Press({Canvas::KEY_LEFT});
    EXPECT_TRUE(engine->IsLastPage());
    game.Press({Canvas::KEY_RIGHT, Canvas::KEY_SELECT, Canvas::KEY_SELECT});
    EXPECT_TRUE(engine->IsLastPage());
    game.Press({Canvas::KEY_SOFT2});
}

}  // namespace
}  // namespace tarvex::framework
