/*
 * Pins down when a save is packed, when it is written and on which thread, using a recorder whose
 * whole game is one number. Requests go in through SaveGame: manual ones are written during the
 * call or in the next frame, automatic ones are packed in a frame and written by another thread
 * while frames go on. Since the number is read at packing and stored at writing, the value of
 * written tells which moment was saved. SaveForEnd and the ending of the app are checked for what
 * they still bring to the disk.
 */
#include "base/app/saving/SaveRecorder.h"

#include "base/app/OnlineServices.h"
#include "base/port/JThread.h"
#include "tests/base/app/App.h"
#include "tests/support/NoThreads.h"

#include <gmock/gmock.h>
#include <atomic>
#include <system_error>
#include <thread>

namespace tarvex {

/// Saves the game's state, a number, and notes how that went.
class TestRecorder : public SaveRecorder {
  public:
    int state = 1;
    std::atomic<bool> slow = false;  // the writer waits
    std::atomic<int> written = 0;
    bool fails = false;
    GameState gameState = GameState::None;
    bool isOnlySeen = false;
    // WriteSaveGame leaves this alone and touches just the two atomics, so a test can read it
    // while a write is under way.
    mutable Steps steps;

    void Cover() { gameState = GameState::Covered; }
    void Ready() { gameState = GameState::Ready; }

    // Done here and not left to the base, whose destructor could no longer reach the overrides of
    // this class.
    ~TestRecorder() override { CancelAutoSave(); }

  protected:
    // Asked before PackGame; for an automatic save this already happens inside SaveGame, not in
    // the frame that packs.
    int GetSaveSlot(bool automatic) const override {
        steps.push_back(automatic ? "Auto" : "Manual");
        if (fails) throw port::IOException(u"disk full");
        return 0;
    }
    Bytes PackGame() override {
        steps.push_back("Pack");
        // One byte, so state must stay within 0 to 255 for written to match it.
        return {static_cast<std::uint8_t>(state)};
    }
    Text WriteSaveGame(int /*slot*/, ByteView record) override {
        while (slow)
            JThread::Sleep(1);
        written = record[0];
        return nullptr;
    }
    GameState GetGameState() const override { return gameState; }
    bool IsOnlySeen() const override { return isOnlySeen; }
};

class SaveTest : public testing::Test {
  protected:
    SaveTest() {
        app.Start();
        game = Make<TestForm>("Game", ignored);
        app.forms_.Push(game);
        app.Frame();
        app.Frame();
    }
    // Runs before the members are destroyed: a writer still looping in WriteSaveGame, say after a
    // failed check, is let out while recorder exists.
    ~SaveTest() override { recorder.slow = false; }

    void Drain() {
        app.Wait([this] { return !recorder.IsWriting(); }, 1);
    }

    TestApp app;
    Steps ignored;
    Ref<TestForm> game;
    // Declared last to be destroyed first, while the app and the game's form are still there.
    TestRecorder recorder;
};

TEST_F(SaveTest, ManualSavesAreWrittenBeforeTheyReturn) {
    recorder.SaveGame();
    EXPECT_EQ(recorder.written, 1);
    recorder.state = 2;
    recorder.SaveGame(false, false);
    // Two requests before a frame make one save: steps gain a single pair of Manual and Pack.
    recorder.SaveGame(false, false);
    EXPECT_EQ(recorder.written, 1);
    app.Frame();
    EXPECT_EQ(recorder.written, 2);
    EXPECT_EQ(recorder.steps, (Steps{"Manual", "Pack", "Manual", "Pack"}));

    recorder.fails = true;
    EXPECT_THROW(recorder.SaveGame(), port::IOException);
    // SaveGame() throws to its caller, but a save put off to the frame must not let its error out
    // of Frame.
    recorder.SaveGame(false, false);
    app.Frame();  // the game goes on
    recorder.fails = false;
    recorder.SaveGame();
}

TEST_F(SaveTest, AutomaticSavesPackBetweenUpdatesAndWriteMeanwhile) {
    recorder.slow = true;
    recorder.SaveGame(true);
    // Changed after the request but before the frame packs, so 2 is written and not 1.
    recorder.state = 2;
    EXPECT_TRUE(recorder.IsAutoSaving());
    EXPECT_EQ(recorder.steps, Steps{"Auto"});
    app.Frame();
    EXPECT_FALSE(recorder.IsAutoSaving());
    EXPECT_TRUE(recorder.IsWriting());
    recorder.state = 3;
    recorder.SaveGame(true);  // once more after this one
    recorder.SaveGame(true);
    // The first write still hangs, so nothing new is packed. The two requests wait as one, and 3
    // is packed only in the frame after Drain.
    app.Frame();
    EXPECT_EQ(recorder.written, 0);
    recorder.slow = false;
    Drain();
    EXPECT_EQ(recorder.written, 2);
    app.Frame();
    Drain();
    EXPECT_EQ(recorder.written, 3);
    // A further frame must pack nothing: the two requests gave two Auto steps but one Pack.
    app.Frame();
    EXPECT_EQ(recorder.steps, (Steps{"Auto", "Pack", "Auto", "Auto", "Pack"}));
}

TEST_F(SaveTest, QuittingLosesNothingThatCanBeSaved) {
    using AtEnd = SaveRecorderBase::AtEnd;
    EXPECT_EQ(recorder.SaveForEnd(), AtEnd::NoGame);
    recorder.Cover();
    EXPECT_EQ(recorder.SaveForEnd(), AtEnd::NotSaved) << "it was covered from the start";
    EXPECT_EQ(recorder.steps, Steps());

    recorder.Ready();
    EXPECT_EQ(recorder.SaveForEnd(), AtEnd::Saved);
    EXPECT_EQ(recorder.written, 1);

    recorder.state = 2;
    // Packs state 2 while the game is still Ready; SaveForEnd later writes this record and not the
    // 3 that is there by then.
    recorder.PackForEnd();
    recorder.Cover();
    recorder.state = 3;  // tried out on the screen that covers the game
    EXPECT_EQ(recorder.written, 1);
    EXPECT_EQ(recorder.SaveForEnd(), AtEnd::Saved);
    EXPECT_EQ(recorder.written, 2);
    // Zeroed so that a second write of the same record would show.
    recorder.written = 0;
    EXPECT_EQ(recorder.SaveForEnd(), AtEnd::Saved);
    EXPECT_EQ(recorder.written, 0) << "already there";

    recorder.CancelAutoSave();  // as before another game
    // With the packed record dropped and the game still covered, there is nothing left to write.
    EXPECT_EQ(recorder.SaveForEnd(), AtEnd::NotSaved);
    recorder.Ready();
    recorder.fails = true;
    // The failure comes back as NotSaved and is not thrown, unlike in SaveGame().
    EXPECT_EQ(recorder.SaveForEnd(), AtEnd::NotSaved);
}

TEST_F(SaveTest, NothingIsSavedByItselfWhileTheGameIsOnlySeenOrInTheMiddleOfAChange) {
    const auto isWritten = [&] {
        app.Frame();
        app.Frame();
        Drain();
        // The exchange starts the next check from 0, so each call tells only of writes since the
        // one before.
        return recorder.written.exchange(0) != 0;
    };
    recorder.Ready();
    recorder.isOnlySeen = true;
    recorder.SaveGame(true);
    EXPECT_FALSE(isWritten());
    EXPECT_EQ(recorder.SaveForEnd(), SaveRecorderBase::AtEnd::Saved) << "nothing would be lost";
    recorder.Finish();
    // Also shows that SaveForEnd wrote nothing above, although it answered Saved.
    EXPECT_FALSE(isWritten());

    recorder.isOnlySeen = false;
    recorder.Cover();
    EXPECT_FALSE(isWritten());
    recorder.Finish();
    EXPECT_FALSE(isWritten());
    recorder.Ready();
    // No SaveGame call has come since the first one, so the request outlived both states that held
    // it back.
    EXPECT_TRUE(isWritten()) << "it has waited";
}

TEST_F(SaveTest, AManualSaveStopsAnAutomaticOne) {
    recorder.SaveGame(true);
    recorder.SaveGame();
    app.Frame();
    app.Frame();
    // The automatic save had looked up its slot but must not pack any more; a second Pack would
    // mean the game was saved twice.
    EXPECT_EQ(recorder.steps, (Steps{"Auto", "Manual", "Pack"}));
}

TEST_F(SaveTest, AutomaticSavesWaitForTheGamesForms) {
    const auto other = Make<TestForm>("Other", ignored);
    recorder.SaveGame(true);
    app.forms_.Push(other);
    app.Frame();
    app.Frame();
    // False although the request is still kept: after the pop it is written with no new call of
    // SaveGame.
    EXPECT_FALSE(recorder.IsAutoSaving());
    EXPECT_EQ(recorder.steps, Steps{"Auto"});
    app.forms_.Pop(other);
    app.Frame();
    app.Frame();
    Drain();
    EXPECT_EQ(recorder.written, 1);

    recorder.state = 2;
    recorder.SaveGame(true);
    app.forms_.ChangeCurrentForm(Make<TestForm>("Title", ignored));
    // Several frames, so that a request that was merely put off would come through.
    for (int i = 0; i < 5; i++)
        app.Frame();
    Drain();
    EXPECT_EQ(recorder.written, 1) << "the game is gone";
}

TEST_F(SaveTest, AnAutomaticSaveIsWrittenThoughTheSystemRefusesAThread) {
    const support::NoThreads refused;
    // Makes sure that the refusal works before the save is tried under it.
    EXPECT_THROW(std::thread([] {}), std::system_error);
    recorder.SaveGame(true);
    app.Frame();
    EXPECT_EQ(recorder.written, 1);
    // Without a thread the frame writes the record itself, so IsWriting is already false with no
    // Drain.
    EXPECT_FALSE(recorder.IsWriting()) << "the program could never end";
}

TEST_F(SaveTest, EndingTheProgramFinishesWhatIsBeingWritten) {
    recorder.slow = true;
    recorder.SaveGame(true);
    app.Frame();
    JThread waker([this] {
        JThread::Sleep(20);
        recorder.slow = false;
    });
    // Must run before Terminate, which blocks this thread until the record is written, so that
    // slow can still be cleared.
    waker.Start();
    app.Terminate();
    EXPECT_EQ(recorder.written, 1);
    recorder.state = 2;
    recorder.SaveGame(true);
    EXPECT_EQ(recorder.written, 2) << "at once, as no more updates come";
}

TEST_F(SaveTest, QuittingSavesWhatWaitedForAnotherSave) {
    struct Broken : TestForm {
        using TestForm::TestForm;
        bool ProcessEvent(const AppEvent& /*evt*/) override {
            throw port::InvalidOperationException(u"busy");
        }
    };
    app.forms_.Push(Make<Broken>("Broken", ignored));
    app.Frame();
    recorder.slow = true;
    recorder.SaveGame(true);
    app.Frame();
    recorder.state = 2;
    // State 1 hangs in the writer, so state 2 can only wait. HostQuit must let the first finish
    // and then write the second, though the form throws at events.
    recorder.SaveGame(true);
    app.Frame();
    JThread waker([this] {
        JThread::Sleep(20);
        recorder.slow = false;
    });
    waker.Start();
    app.HostQuit();
    EXPECT_EQ(recorder.written, 2);
}

TEST_F(SaveTest, TheLockBelongsToOneThread) {
    recorder.Lock();
    recorder.Lock();
    std::atomic<bool> taken = false;
    JThread other([&] {
        recorder.Lock();
        taken = true;
        recorder.Unlock();
    });
    other.Start();
    recorder.Unlock();
    JThread::Sleep(20);
    EXPECT_FALSE(taken);
    // One Unlock of two left the lock held. This makes it two again, so Unlock(true) has to give
    // up both at once; otherwise Join would hang.
    recorder.Lock();
    recorder.Unlock(true);
    other.Join();
    EXPECT_TRUE(taken);
    recorder.Unlock();
    recorder.Unlock();  // one too many
    // Taking it again shows that the surplus unlocks left the lock usable.
    recorder.Lock();
    recorder.Unlock();
}

TEST_F(SaveTest, TheServicesHearOfTheBeginningAndTheEndAndThePlayerOfAFailure) {
    struct Noting : SaveRecorder, OnlineServices {
        Steps steps;
        std::string failing;
        std::thread::id systemWriter;

        void Note(const char* step) {
            steps.push_back(step);
            // Compares texts, not pointers, as failing is a std::string; the empty one matches no
            // step.
            if (step == failing) throw port::IOException(u"disk full");
        }
        Bytes PackGame() override { return Note("pack"), Bytes(); }
        Text WriteSaveGame(int /*slot*/, ByteView /*record*/) override { return Note("write"), nullptr; }
        void WriteSystem(ByteView /*record*/) override {
            systemWriter = std::this_thread::get_id();
            Note("system");
        }
        void OnPreSaveGame() override { Note("pre"); }
        void OnPostSaveGame() override { Note("post"); }
        void OnSaveGameBegin() override { Note("begin"); }
        void OnSaveGameEnd() override { Note("end"); }
    } saves;
    OnlineServices::SetInstance(&saves);
    // The steps begin and end come as a pair even when packing or writing fails, while post and
    // system need a written save.
    const std::pair<std::string, Steps> cases[] = {
        {"", {"begin", "pre", "pack", "write", "post", "end", "system"}},
        {"pack", {"begin", "pre", "pack", "end"}},
        {"write", {"begin", "pre", "pack", "write", "end"}},
    };
    for (const auto& [failing, expected] : cases) {
        for (const bool automatic : {false, true}) {
            saves.failing = failing;
            testing::internal::CaptureStderr();
            saves.SaveGame(automatic, automatic);
            // The second request must not show: one run of the expected steps covers both.
            saves.SaveGame(automatic, automatic);
            app.Frame();
            // An automatic save adds to steps from the writer's thread, so they may be read only
            // once it is done.
            app.Wait([&] { return !saves.IsWriting(); }, 1);
            const bool told =
                testing::internal::GetCapturedStderr().find("セーブに失敗") != std::string::npos;
            EXPECT_EQ(told, !failing.empty());
            EXPECT_EQ(std::exchange(saves.steps, {}), expected) << failing << automatic;
            if (failing.empty()) {
                EXPECT_EQ(saves.systemWriter != std::this_thread::get_id(), automatic)
                    << "the game would stand still until it is on the disk";
            }
        }
    }
    // The instance is a local object, so its address must be given up before it is destroyed.
    OnlineServices::SetInstance(nullptr);
}

}  // namespace tarvex
