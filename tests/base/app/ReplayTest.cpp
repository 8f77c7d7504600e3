/*
 * Records a run of a small game, plays it back and compares the two saves byte for byte. Diary
 * puts touches, frame numbers and dice throws into its save, so a drift in timing, input or random
 * numbers shows up as a different byte. Host settings choose between recording and playing, and
 * they count only while Config::ENGINE_EDITOR is on. The other tests give ActionReplay recordings
 * built by hand and check that the player's own records return afterwards.
 */
#include "base/app/ActionReplay.h"

#include "base/app/saving/SaveRecorder.h"
#include "base/io/RecordStore.h"
#include "base/io/StreamUtil.h"
#include "base/port/JRandom.h"
#include "host/Input.h"
#include "host/Settings.h"
#include "host/sdl/InputEvents.h"
#include "tests/base/app/App.h"

#include <gmock/gmock.h>

namespace tarvex {
namespace {

namespace files = host::files;
namespace settings = host::settings;

/// A game whose save tells all: what it loaded, and every touch with its frame and a throw of the dice.
class Diary : public FormBase, public SaveRecorder {
  public:
    Diary() : FormBase(1) {}

    bool Init() override {
        // The loaded record becomes the start of the save, so the first byte tells which one the
        // run was given.
        save = RecordStore::ReadRecord(0, 0);
        return true;
    }
    bool Update() override {
        ++frame_;
        // This button is asked for directly instead of arriving as a touch event, so a replay has
        // to reproduce the polled state as well.
        if (host::input::IsMousePressed(1)) Note(100);
        return true;
    }
    void Draw(Graphics& /*g*/) override {
        SurfaceManagerBase::CurrentSurface()->AddTouchComponent(1, 0, 0, 240, 240);
    }
    void Note(int what) {
        // Three bytes for each note. The dice are thrown only here, so one missing or extra note
        // also shifts the throws after it.
        for (const int value : {frame_, what, dice_.NextInt(200)})
            save.push_back(static_cast<std::uint8_t>(value));
    }

    Bytes save, written;

  protected:
    Bytes PackGame() override { return save; }
    Text WriteSaveGame(int /*slot*/, ByteView record) override {
        // record is only a view, so the bytes are copied before the call ends.
        written.assign(record.begin(), record.end());
        RecordStore::WriteRecord(0, 0, record);
        return nullptr;
    }

  private:
    int frame_ = 0;
    JRandom dice_;
};

struct DiarySurface : TestSurface {
    void OnTouchEvent(TouchEvent& e) override {
        for (const int what : {e.type, lastTouchX, lastTouchY})
            diary->Note(what);
    }
    int GetMouseWheelMode() const override { return 2; }
    // Null during the boot frames. OnTouchEvent uses it unchecked, so Run sets it before it loads
    // the script.
    Ref<Diary> diary;
};

class Replay : public testing::Test {
  protected:
    Replay() {
        const TestApp opensTheDataFolder;
        RecordStore::Setup();
    }
    ~Replay() override {
        // Settings and these statics outlive a test, and a replay left switched on would reach the
        // next one.
        settings::DeleteAll();
        JRandom::fix_ = Config::ENGINE_EDITOR = false;
    }

    /// A whole run, which boots for so many frames and ends by itself or after 60 more. Returns what it
    /// saved.
    Bytes Run(int bootFrames, const std::string& input) {
        TestApp app;
        Config::ENGINE_EDITOR = true;
        const auto surface = Make<DiarySurface>();
        app.surfaces_.GetSurfaceList().SetElementAt(surface, 0);
        const auto frame = [&] {
            host::input::BeginFrame(240, 240, 1 / 30.f);
            app.Frame();
        };
        app.Start();
        app.forms_.Push(Make<FormBase>(0));
        // The number of boot frames must not matter: the recording is made after 15 and played
        // after 23, with equal saves.
        for (int i = 0; i < bootFrames; ++i)
            frame();
        surface->diary = Make<Diary>();
        app.forms_.ChangeCurrentForm(surface->diary);
        files::Write("script.txt", input);
        host::input::LoadScript("script.txt");
        for (frames_ = 0; frames_ < 70 && !app.IsTermination(); ++frames_) {
            // A recording is cut off after 60 frames. A playback may go on to 70, which leaves it
            // room to end by itself.
            if (frames_ == 60 && ActionReplay::Mode() != ActionReplay::Modes::Play) break;
            frame();
        }
        surface->diary->SaveGame();
        app.HostQuit();
        return surface->diary->written;
    }

    /// Its frames have only a place, whose x counts them.
    static Bytes File(int version, int frames, const Text& save = nullptr) {
        // A negative version stands for the oldest layout, which has no version number, no records
        // at the end and three bytes after the floats of a frame. Version 0 has 4 + 0 + 6 = 10
        // bytes there and version 1 has 11, so a frame of version 1 takes 20 + 11 = 31.
        const bool old = version < 0;
        ByteArrayOutputStream out;
        if (!old) StreamUtil::WriteInt(out, version);
        StreamUtil::WriteInt(out, frames);
        for (int i = 0; i < frames; ++i) {
            // Five floats, of which the last three are the place: frame 4 stands at 4, 7, 0.
            for (const int value : {0, 0, i, 7, 0})
                StreamUtil::WriteFloat(out, static_cast<float>(value));
            StreamUtil::Write(out, Bytes(old ? 3 : 4 + version + 6));
        }
        // The number of records, then a name and the bytes for the one there may be.
        if (!old) StreamUtil::WriteInt(out, save ? 1 : 0);
        if (save) {
            StreamUtil::WriteString(out, save);
            StreamUtil::WriteBytes(out, Bytes{9});
        }
        return out.ToByteArray();
    }

    static std::vector<std::string> Saves() { return files::List(files::DataFolder() + "/rs"); }

    int frames_ = 0;
};

TEST_F(Replay, PlaysARecordingToTheSameSave) {
    RecordStore::WriteRecord(0, 0, Bytes{42});
    settings::SetText("DEVCMD_REPLAY_RECORD", "on");
    const Bytes recorded =
        Run(15,
            "3 tap 20 30\n10 press 50 50\n12 move 70 90\n13 move 90 95\n16 release\n16 move 5 5\n"
            "20 click right 9 9\n25 wheel -1\n");
    // Without any notes both saves would be the single loaded byte, and the comparison below would
    // prove little.
    ASSERT_GT(recorded.size(), 100u);
    EXPECT_EQ(recorded[0], 42);
    EXPECT_EQ(RecordStore::ReadRecord(0, 0), Bytes{42}) << "a recording stores nothing";
    EXPECT_EQ(ActionReplay::Mode(), ActionReplay::Modes::None);

    // The player has played on since, the boot takes longer, and somebody touches the mouse.
    RecordStore::WriteRecord(0, 0, Bytes{43});
    // Unknown to the recording, so it shows whether records outside of it survive the playback.
    RecordStore::WriteRecord(0, 1, Bytes{44});
    settings::SetText("DEVCMD_REPLAY_PLAY", "default");
    // Equal saves mean that the game was given 42 again, not the stored 43, and that the new
    // script's tap and wheel did not get through.
    EXPECT_EQ(Run(23, "5 tap 100 100\n14 wheel 3\n"), recorded);
    // Sixty frames were recorded, and it takes one more to find that none is left.
    EXPECT_EQ(frames_, 61) << "it ends with the recording";
    EXPECT_EQ(RecordStore::ReadRecord(0, 0), Bytes{43});
    EXPECT_EQ(RecordStore::ReadRecord(0, 1), Bytes{44});

    Config::ENGINE_EDITOR = false;
    EXPECT_EQ(ActionReplay::Mode(), ActionReplay::Modes::None) << "not for players";
}

TEST_F(Replay, CountsNoFramesWhileTheGameIsSuspended) {
    settings::SetText("DEVCMD_REPLAY_RECORD", "on");
    TestApp app;
    Config::ENGINE_EDITOR = true;
    app.Start();
    app.forms_.ChangeCurrentForm(Make<FormBase>(1));
    // The length of the recording serves as its frame counter: it grows with frames that count and
    // stays put for the others.
    const auto sizeAfterFrames = [&] {
        for (int i = 0; i < 5; ++i)
            app.Frame();
        return ActionReplay::Save().size();
    };
    const std::size_t before = sizeAfterFrames();
    app.HostPause(true);
    EXPECT_EQ(sizeAfterFrames(), before);
    app.HostPause(false);
    EXPECT_GT(sizeAfterFrames(), before);
    app.HostQuit();
}

TEST_F(Replay, ReadsFilesOfEveryAge) {
    RecordStore::WriteRecord(0, 0, Bytes{1});
    const std::vector<std::string> own = Saves();
    for (const int version : {-1, 0, 1}) {
        ActionReplay::Load(File(version, 11, version < 0 ? Text() : Text(u"theirs")));
        for (int i = 0; i < 11; ++i)
            EXPECT_THAT(ActionReplay::Pop()->position_, testing::ElementsAre(i, 7, 0)) << version;
        EXPECT_FALSE(ActionReplay::Pop());
        // The recording's records take the place of the player's. The oldest layout brings none
        // and leaves the folder alone.
        EXPECT_EQ(Saves(), version < 0 ? own : std::vector<std::string>{"theirs"});
    }
    ActionReplay::Finish();
    // Three loads ran without a Finish between them. What returns must be the player's records,
    // not the "theirs" of the load before.
    EXPECT_EQ(Saves(), own);
}

TEST_F(Replay, NeverCostsThePlayerASave) {
    RecordStore::WriteRecord(0, 0, Bytes{1});
    const std::vector<std::string> own = Saves();
    const Bytes whole = File(1, 2, u"theirs");
    // Tries each shorter length from 0 up to one byte less than the whole. A load has to fail
    // before it touches the player's records.
    for (std::size_t length = 0; length < whole.size(); ++length)
        EXPECT_THROW(ActionReplay::Load(ByteView(whole).first(length)), port::IOException) << length;
    // A name with a path in it would lead out of the records' folder.
    EXPECT_THROW(ActionReplay::Load(File(1, 2, u"../settings")), port::IOException);
    EXPECT_EQ(Saves(), own);

    ActionReplay::Load(whole);  // and the program is killed
    // Init brings back the records that the broken-off playback had set aside.
    ActionReplay::Init();
    EXPECT_EQ(RecordStore::ReadRecord(0, 0), Bytes{1});

    Config::ENGINE_EDITOR = true;
    settings::SetText("DEVCMD_REPLAY_RECORD", "on");
    ActionReplay::Init();
    // Even a game that deletes its records during a recording must not cost the player his.
    RecordStore::OpenRecordStore(0).RemoveAllRecord();
    ActionReplay::Finish();
    EXPECT_EQ(Saves(), own);
}

TEST_F(Replay, HoldsAnOldOneBackUntilTheTitleIsOver) {
    // Eleven frames, fewer than the 15 that boot and title each get, so a playback that began too
    // early would be over before the game form.
    files::Write(std::string(ActionReplay::kFolder) + "/old.bin", File(-1, 11));
    settings::SetText("DEVCMD_REPLAY_PLAY", "old");
    TestApp app;
    Config::ENGINE_EDITOR = true;
    Steps steps;
    const auto show = [&](const std::string& form, int frames) {
        app.forms_.ChangeCurrentForm(Make<TestForm>(form, steps));
        for (int i = 0; i < frames && !app.IsTermination(); ++i) {
            host::input::BeginFrame(240, 240, 1 / 30.f);
            app.Frame();
        }
    };
    app.Start();
    show("BootForm", 15);
    show("TitleForm", 15);
    ASSERT_FALSE(app.IsTermination());
    show("GameForm", 6);
    // The 7 is the y of each recorded place, so the playback is moving the mouse now.
    EXPECT_EQ(host::input::Mouse().y, 7);
    EXPECT_FALSE(app.IsTermination());
    // Six of the eleven frames are used up. The other five run out on this form and end the
    // program.
    show("ShopForm", 15);
    EXPECT_TRUE(app.IsTermination());
    app.HostQuit();
}

}  // namespace
}  // namespace tarvex
