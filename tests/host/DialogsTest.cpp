/*
 * Plays scripted input to dialogs, notices and message boxes and checks which button or key takes
 * effect. A script is written to a text file, loaded with input::LoadScript and consumed frame by
 * frame, either inside Show() or by explicit calls of input::BeginFrame. Input, clock, idle
 * callback and log sink outlive a single test, so tests and fixtures set what they need and put
 * back the clock, the callback and the sink.
 */
#include "host/Dialogs.h"

#include "host/Clock.h"
#include "host/Files.h"
#include "host/Input.h"
#include "host/Log.h"
#include "host/MessageBox.h"
#include "host/Program.h"
#include "host/sdl/InputEvents.h"

#include <gtest/gtest.h>

namespace host::dialogs {
namespace {

const std::vector<std::string> kButtons = {"はい", "いいえ", "Cancel"};

class DialogsTest : public testing::Test {
  protected:
    DialogsTest() {
        log::SetSink([](std::string_view) {});
    }
    ~DialogsTest() override { log::SetSink({}); }
};

TEST_F(DialogsTest, TakesScriptedAnswersInTheirOrder) {
    clock::UseVirtual(0);
    files::Write("answers.txt", "0 answer 1\n0 answer 0\n0 answer 99\n");
    input::LoadScript("answers.txt");
    program::StartHeadless();
    program::RunInnerFrame([] {});
    // The answer 99 lies beyond the three buttons and gives the last one, 2. The fourth call finds
    // no answer left in the script and gives 2 as well.
    for (const int expected : {1, 0, 2, 2})
        EXPECT_EQ(Show("Title", "Message", kButtons), expected);
    clock::UseReal();
}

// At namespace scope, so that the lambda given to SetIdle can count without a capture.
int idleCalls = 0;

TEST_F(DialogsTest, GoesOnWhenAButtonWasPressed) {
    program::StartHeadless(540, 960);
    SetIdle([] { idleCalls++; });
    files::Write("press.txt", "60 tap 270 550\n120 tap 270 550\n200 tap 270 550\n");
    input::LoadScript("press.txt");
    Toast("セーブしました");
    EXPECT_EQ(Show("お知らせ",
                   "The quick brown fox jumps over the lazy dog, "
                   "twice.\n吾輩は猫である。名前はまだ無い。どこで生れたかとんと見当がつかぬ。",
                   kButtons),
              1);
    // The first tap comes at frame 60, so the box must have idled at least that often while it
    // waited.
    EXPECT_GE(idleCalls, 60);
    EXPECT_TRUE(input::Touches().empty());
    SetIdle(nullptr);
}

TEST_F(DialogsTest, ANoticeThatStaysGoesByTheKeysOfMessages) {
    clock::UseVirtual(0);
    input::ReleaseAll();
    // Presses the key for one frame; if the game doesn't see it, the notice has taken it. The
    // second frame moves on past the press before the next call.
    const auto isForNotice = [](int key, const std::string& name) {
        files::Write("key.txt", "0 key " + name + "\n");
        input::LoadScript("key.txt");
        input::BeginFrame(300, 100, 0);
        const bool reachesGame = input::IsKeyPressed(key);
        input::BeginFrame(300, 100, 0);
        return !reachesGame;
    };
    for (const auto& [key, name] :
         {std::pair(input::key::Return, "return"), {input::key::Escape, "escape"}}) {
        Toast("The disk is full", true);
        EXPECT_FALSE(isForNotice(key, name)) << "not seen yet: " << name;
        // A fresh notice lets its keys through to the game. Only after this second do they close
        // it, and other keys such as Up still pass.
        clock::Advance(clock::kTicksPerSecond);
        EXPECT_FALSE(isForNotice(input::key::Up, "up"));
        EXPECT_TRUE(isForNotice(key, name)) << name;
        EXPECT_FALSE(isForNotice(key, name)) << "gone: " << name;
    }
    clock::UseReal();
}

/// What a player does on a box of three buttons, each 100 wide, and which one that presses.
class MessageBoxTest : public testing::Test {
  protected:
    MessageBoxTest() {
        clock::UseVirtual(0);
        input::ReleaseAll();
        for (int frame = 0; frame < 3; frame++)
            input::BeginFrame(300, 100, 0);
    }
    ~MessageBoxTest() override { clock::UseReal(); }

    /// In frames of a tenth of a second.
    int Play(std::string_view script) {
        files::Write("script.txt", script);
        input::LoadScript("script.txt");
        MessageBox box(u"", u"", {u"A", u"B", u"C"});
        // Button i covers x from i * 100 to i * 100 + 100 and y from 0 to 100, so x = 150 is on B
        // and y = 200 is below them all.
        for (std::size_t i = 0; i < 3; i++)
            box.Place(i, {static_cast<float>(i) * 100, 0, 100, 100});
        box.PlaceMessage(hidden_, 10);
        // Stays -1 if nothing is pressed within the 30 frames, which are three seconds.
        int answer = -1;
        for (int frame = 0; frame < 30 && answer < 0; frame++) {
            input::BeginFrame(300, 100, 0.1f);
            answer = box.Poll();
            clock::Advance(clock::kTicksPerSecond / 10);
        }
        scroll_ = box.Scroll();
        return answer;
    }

    float hidden_ = 0, scroll_ = 0;
};

TEST_F(MessageBoxTest, KnowsWhichPressIsMeant) {
    // Focus starts on C, index 2. Three times left gives 1, 0 and 0 again, as it stops at the
    // first button, whereas tab goes round from 2 to 0. Escape gives 2 even after the focus has
    // moved to 1. The press at frame 2 doesn't count although its release comes late: the moment
    // of the press decides.
    const struct {
        const char* script;
        int answer;
    } kCases[] = {
        {"5 press 50 50\n6 move 60 50\n7 release\n", 0},
        {"5 press 50 50\n6 move 150 50\n7 release\n", -1},   // slid off
        {"5 press 50 200\n6 move 150 50\n7 release\n", -1},  // came from elsewhere
        {"5 press 50 50\n7 cancel\n", -1},
        {"2 press 50 50\n8 release\n", -1},  // before anybody can have read it
        {"2 key return\n", -1},
        {"5 key return\n", 2},  // the focus begins on the last
        {"5 key left\n7 key space\n", 1},
        {"5 key left\n7 key left\n9 key left\n11 key return\n", 0},
        {"5 key tab\n7 key keypad_enter\n", 0},
        {"5 key left\n7 key escape\n", 2},
    };
    for (const auto& c : kCases)
        EXPECT_EQ(Play(c.script), c.answer) << c.script;
}

TEST_F(MessageBoxTest, ScrollsWhatFindsNoRoom) {
    hidden_ = 45;
    EXPECT_EQ(Play("5 key down\n7 key down\n9 wheel -1\n"), -1);
    // Three steps make 30, three times the 10 given to PlaceMessage, and stay below the 45 that
    // are hidden.
    EXPECT_EQ(scroll_, 30);
    // Each Play() has a new box, so scrolling starts at 0 again. Two pages stop at 45, and
    // dragging the finger down by 10 takes the text back to 35. The cancel keeps the drag from
    // pressing a button.
    Play("5 key page_down\n7 key page_down\n9 press 10 50\n10 move 10 60\n11 cancel\n");
    EXPECT_EQ(scroll_, 35) << "no further than its end, and down again by a finger";
}

}  // namespace
}  // namespace host::dialogs
