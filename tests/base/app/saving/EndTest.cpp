/*
 * Checks how the program ends: after the player's answer, when the window is closed, and after an
 * error in a form. Each test body is a lambda that EXPECT_EXIT runs in a child process; there it
 * drives a TestApp frame by frame, checks with Expect and leaves through std::_Exit(0). The parent
 * sees only the exit code and what went to stderr, so the texts of errors and notes are matched
 * there.
 */
#include "tests/base/app/App.h"

#include "base/app/saving/SaveRecorder.h"
#include "host/Dialogs.h"

#include <cstdio>
#include <cstdlib>
#include <thread>

namespace tarvex {
namespace {

/// Ending stops every thread of the program for good, so each of these runs in a process of its own.
class End : public ::testing::Test {
  protected:
    // The threadsafe style starts the test program anew for the child instead of going on from a
    // fork, in which locks of other threads could stay held for ever.
    End() { GTEST_FLAG_SET(death_test_style, "threadsafe"); }
};

// Used instead of the EXPECT macros, whose failures in the child would not reach the parent. Exit
// code 1 fails ExitedWithCode(0), and the text on stderr says why.
void Expect(bool holds, const char* what) {
    if (holds) return;
    std::fprintf(stderr, "not so: %s\n", what);
    std::_Exit(1);
}

TEST_F(End, ComesAfterTheQuestionIsAnsweredWithYes) {
    const auto run = [] {
        Steps steps;
        TestApp app;
        app.Start();
        app.forms_.Push(Make<TestForm>("a", steps));
        app.Frame();
        host::dialogs::AddAnswer(1);  // no
        app.forms_.ProcessBackKey();
        app.Frame();
        Expect(!app.IsTermination() && app.forms_.GetFormsNum() == 1, "no leaves all as it was");

        host::dialogs::AddAnswer(0);
        app.forms_.ShowTerminationDialog();
        // Drops what starting the form noted, so that the comparison below holds only the ending;
        // "late" must leave no step there.
        steps.clear();
        app.Frame();
        app.forms_.Push(Make<TestForm>("late", steps));
        app.Frame();
        Expect(steps == Steps{"a.Event", "a.Finish"}, "the forms are told and finished");
        Expect(app.IsTermination() && host::program::IsQuitting(), "the program ends");
        std::_Exit(0);
    };
    EXPECT_EXIT(run(), ::testing::ExitedWithCode(0), "");
}

TEST_F(End, ByTheWindowAsksOnlyWhenTheGameCannotBeSaved) {
    const auto run = [] {
        struct Recorder : SaveRecorder {
            int written = 0;
            bool fails = false;
            Bytes PackGame() override { return {}; }
            Text WriteSaveGame(int /*slot*/, ByteView /*record*/) override {
                if (fails) throw port::IOException(u"the disk is full");
                ++written;
                return u"the old one was kept";
            }
            GameState GetGameState() const override { return GameState::Ready; }
        };
        // The failing pass comes first because the pattern at the end wants the disk error before
        // the note on the old save.
        for (const bool fails : {true, false}) {
            Steps steps;
            TestApp app;
            app.Start();
            Recorder recorder;
            app.forms_.Push(Make<TestForm>("a", steps));
            app.Frame();
            recorder.fails = fails;
            if (fails) {
                host::dialogs::AddAnswer(1);  // no
                Expect(!app.HostClose() && !app.IsTermination(), "the player stays");
                host::dialogs::AddAnswer(0);
            }
            Expect(app.HostClose() && app.IsTermination(), "the game ends");
            Expect(recorder.written == (fails ? 0 : 1), "it is saved once");
        }
        std::_Exit(0);
    };
    EXPECT_EXIT(run(), ::testing::ExitedWithCode(0), "the disk is full(.|\n)*the old one was kept");
}

TEST_F(End, FollowsAnErrorOnceTheSaveIsWritten) {
    const auto run = [] {
        struct Recorder : SaveRecorder {
            std::atomic<bool> broken = false, written = false;
            Bytes PackGame() override { return {}; }
            Text WriteSaveGame(int /*slot*/, ByteView /*record*/) override {
                // Holds the writer until the form is about to throw. The 50 ms after it keep
                // written false long enough to catch an ending that does not wait.
                broken.wait(false);
                std::this_thread::sleep_for(std::chrono::milliseconds(50));
                written = true;
                return nullptr;
            }
        };
        Steps steps;
        TestApp app;
        app.Start();
        Recorder recorder;
        const auto broken = Make<TestForm>("broken", steps);
        app.forms_.Push(broken);
        app.Frame();
        recorder.SaveGame(true);
        app.Frame();
        Expect(recorder.IsWriting(), "the save is under way");
        broken->onUpdate = [&]() -> bool {
            // Set before the notify: a woken wait looks at the value again and would go back to
            // sleep on false.
            recorder.broken = true;
            recorder.broken.notify_one();
            throw port::InvalidOperationException(u"form broke");
        };
        app.Frame();
        Expect(app.IsTermination(), "the error ends the program");
        Expect(recorder.written, "no save is lost");
        std::_Exit(0);
    };
    EXPECT_EXIT(run(), ::testing::ExitedWithCode(0), "form broke");
}

}  // namespace
}  // namespace tarvex
