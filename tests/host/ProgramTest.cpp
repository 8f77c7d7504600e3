/*
 * Runs whole programs inside the test process. Small applications note their callbacks in one
 * shared text, Run drives them until a frame limit, a quit request or an agreed close, and the
 * test compares the text with the expected order. Events are pushed into SDL's queue from inside
 * OnUpdate, so their effect shows in a later frame. Runs without --headless first open a display
 * themselves and choose a null sound driver. Options, exit codes, pixels, the locale and the lock
 * on the data folder are checked here too.
 */
#include "host/Program.h"

#include <SDL.h>
#include <gmock/gmock.h>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/prctl.h>
#include <unistd.h>
#include <csignal>
#include <filesystem>
#include <stdexcept>

#include "host/Clock.h"
#include "host/Device.h"
#include "host/Display.h"
#include "host/Files.h"
#include "host/Fonts.h"
#include "host/Gpu.h"
#include "host/Images.h"
#include "host/Input.h"
#include "host/Log.h"
#include "host/sdl/Screen.h"

namespace host::program {
namespace {

// Takes the options by value, because Run gets pointers into these strings and they must live
// until it returns. The program name goes in first: inserting it after the pointers were taken
// would move the strings and leave the pointers dangling.
int RunWith(std::vector<std::string> options, const std::function<std::unique_ptr<Application>()>& make) {
    options.insert(options.begin(), "game");
    std::vector<char*> arguments;
    for (std::string& option : options)
        arguments.push_back(option.data());
    return Run(static_cast<int>(arguments.size()), arguments.data(), make);
}

// Wraps the constructor in a function, so that Run decides when the application is made, or
// whether it is made at all.
template <typename Type>
std::function<std::unique_ptr<Application>()> Maker() {
    return [] { return std::make_unique<Type>(); };
}

// Shared by all applications here and not emptied by RunWith, so a test that compares it clears it
// first.
std::string calls;

struct Caller : Application {
    void OnCreate() override { calls += "create "; }
    void OnStart() override { calls += "start "; }
    void OnUpdate() override { calls += "| update "; }
    void OnLateUpdate() override { calls += "late "; }
    void OnRenderTargets() override { calls += "targets "; }
    void OnGui(Gui event) override { calls += event == Gui::Input ? "input " : "repaint "; }
    void OnFocus(bool focused) override { calls += focused ? "focus " : "unfocus "; }
    void OnQuit() override { calls += "quit"; }
};

TEST(ProgramTest, CallsInOrder) {
    calls.clear();
    // One tap gives two input passes, in the second and third of the four frames. Each comes
    // before the repaint of its frame, and frames without an event have no input pass.
    files::Write("script", "1 tap 10 10\n");
    EXPECT_EQ(RunWith({"--headless", "--frames", "4", "--input", "script"}, Maker<Caller>()), 0);
    EXPECT_EQ(calls,
              "create start focus "
              "| update late targets repaint "
              "| update late targets input repaint "
              "| update late targets input repaint "
              "| update late targets repaint quit");
}

TEST(ProgramTest, GoesOnAfterAnError) {
    // The first update throws and the second asks to quit. After the error the rest of that frame
    // still runs, while after the request the frame is cut short: "quit" follows "update"
    // directly, without late update or repaint.
    struct Failing : Caller {
        void OnUpdate() override {
            Caller::OnUpdate();
            if (TotalFrames() == 1) throw std::runtime_error("a bad update");
            RequestQuit(7);
        }
    };
    calls.clear();
    testing::internal::CaptureStderr();
    // The code given to RequestQuit comes back as the result of Run.
    EXPECT_EQ(RunWith({"--headless"}, Maker<Failing>()), 7);
    EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr("a bad update"));
    EXPECT_EQ(calls, "create start focus | update late targets repaint | update quit");
}

// A wrong option must end the run with code 2 before any callback of the application, whether the
// fault is in the option itself, such as a width of 0, or in the file or folder that it names.
TEST(ProgramTest, TellsWhatIsWrong) {
    // This file exists and can be read but holds no valid script, which is another case than the
    // missing nowhere.txt.
    files::Write("notes", "no script\n");
    const struct {
        std::vector<std::string> options;
        const char* message;
    } cases[] = {
        {{"--fullspeed"}, "Unknown option --fullspeed"},
        {{"--size", "540"}, "--size needs width x height"},
        {{"--size", "0x960"}, "--size needs a number"},
        {{"--headless", "--size", "1920x40"}, "too thin"},
        {{"--no-pixels"}, "needs --headless"},
        {{"--frames", "many"}, "\"many\""},
        {{"--seed"}, "--seed needs a value"},
        {{"--headless", "--content", "nowhere"}, "nowhere"},
        {{"--headless", "--input", "nowhere.txt"}, "nowhere.txt"},
        {{"--headless", "--input", "notes"}, "notes"},
        {{"--headless", "--size", "900000x900000"}, "900000"},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.message);
        testing::internal::CaptureStderr();
        calls.clear();
        EXPECT_EQ(RunWith(row.options, Maker<Caller>()), 2);
        const std::string told = testing::internal::GetCapturedStderr();
        EXPECT_THAT(told, testing::HasSubstr(row.message));
        // The message must be a single line. A second newline would mean that something else was
        // told as well, or the same thing twice.
        EXPECT_EQ(std::ranges::count(told, '\n'), 1) << told;
        EXPECT_EQ(calls, "");
    }
}

// Two headless runs must give byte for byte the same file. The square moves with the time and the
// glyph goes through the font code, so a clock or a rasterizer that differs between runs would
// show.
TEST(ProgramTest, ShowsTheSamePictureEachTime) {
    struct Painter : Application {
        void OnGui(Gui) override {
            const float x = TimeSinceStart() * 100;
            gpu::DrawRect({}, {x, 0, 10, 10}, {1, 0, 0, 1});
            fonts::Draw({.size = 30}, u"店", 0, 100);
        }
    };
    for (const char* shot : {"one.png", "two.png"}) {
        EXPECT_EQ(
            RunWith({"--headless", "--size", "80x100", "--frames", "4", "--shot", shot}, Maker<Painter>()),
            0);
    }
    const auto one = files::Read("one.png"), two = files::Read("two.png");
    ASSERT_TRUE(one && two);
    EXPECT_EQ(*one, *two);
    const auto picture = images::Decode(*one);
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->width, 80);
    EXPECT_EQ(picture->height, 100);
    // The square is 10 wide and starts at 100 times the seconds passed. The middle of column 7 is
    // covered only while it starts at 7.5 or less, so the fourth frame has to be drawn within
    // 0.075 seconds of the program's time.
    EXPECT_EQ(picture->At(7, 5), (Pixel{255, 0, 0, 255})) << "three frames after the first";
    EXPECT_EQ(picture->At(30, 5), (Pixel{0, 0, 0, 255}));
}

// Inner frames count towards --frames. The first update and its three inner frames make 4 and the
// second update makes 5. The inner frame that it then asks for meets the limit of 6, so
// RunInnerFrame returns false and the program quits without a late update.
TEST(ProgramTest, WaitsInsideACallback) {
    struct Waiting : Caller {
        void OnUpdate() override {
            Caller::OnUpdate();
            int painted = 0;
            // The count goes up inside the paint function, while "inner" is noted only after
            // RunInnerFrame has returned true, so the frame that ends the run leaves no "inner"
            // behind.
            while (painted < 3 && RunInnerFrame([&] { painted++; }))
                calls += "inner ";
        }
    };
    calls.clear();
    RunWith({"--headless", "--frames", "6"}, Maker<Waiting>());
    EXPECT_EQ(calls, "create start focus | update inner inner inner late targets repaint | update quit");
}

// Queues what SDL sends when the user closes the window. SDL copies the event, so a local one will
// do.
void CloseWindow() {
    SDL_Event event{};
    event.type = SDL_QUIT;
    SDL_PushEvent(&event);
}

// A close that arrives during an inner frame ends the waiting loop, but the application is asked
// only after the outer frame has been repainted. If it refuses, the program goes on as before.
TEST(ProgramTest, ClosesWhenTheApplicationAgrees) {
    struct Staying : Caller {
        void OnUpdate() override {
            CloseWindow();
            // Relies on RunInnerFrame returning false once a close is wanted. If it went on
            // returning true, this loop would not end.
            while (RunInnerFrame([] { calls += "asked "; })) {
            }
        }
        bool OnClose() override {
            calls += "close? ";
            // Inner frames count here as well. The first question comes after one outer and one
            // inner frame, so 2 > 3 refuses. The second comes after two of both, so 4 > 3 agrees.
            return TotalFrames() > 3;
        }
        void OnLateUpdate() override {}
        void OnRenderTargets() override {}
    };
    calls.clear();
    EXPECT_EQ(RunWith({"--headless"}, Maker<Staying>()), 0);
    EXPECT_EQ(calls, "create start focus asked repaint close? asked repaint close? quit");
}

// Queues a change of the window as the system would report it. Like any pushed event it waits
// until the program next takes its events, after the callback that sent it.
void TellWindow(SDL_WindowEventID change) {
    SDL_Event event{};
    event.type = SDL_WINDOWEVENT;
    event.window.event = static_cast<Uint8>(change);
    SDL_PushEvent(&event);
}

TEST(ProgramTest, ThePressThatBringsTheFocusBackDoesNothingElse) {
    // Static because a local class such as Covered cannot use the automatic variables of the
    // function around it.
    static const auto press = [] {
        for (const SDL_EventType type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
            SDL_Event event{};
            event.type = type;
            event.button.button = SDL_BUTTON_LEFT;
            SDL_PushEvent(&event);
        }
    };
    // The press of frame 2 arrives together with the focus and that of frame 3 shortly after it,
    // and neither may become a touch. The press of frame 5 comes after the sleep and counts: it
    // shows as a touch in frames 6 and 7, although button down and up were queued together.
    struct Covered : Application {
        void OnUpdate() override {
            if (!input::Touches().empty()) calls += "touch ";
            calls += "| ";
            switch (TotalFrames()) {
                case 1:
                    return TellWindow(SDL_WINDOWEVENT_FOCUS_LOST);
                case 2:
                    TellWindow(SDL_WINDOWEVENT_FOCUS_GAINED);
                    return press();
                case 3:
                    return press();  // as when it comes a little later
                case 4:
                    // Lets enough time pass since the focus came back for the next press to be
                    // taken as a real one.
                    clock::Sleep(100);
                    return;
                case 5:
                    return press();
            }
        }
        void OnFocus(bool focused) override { calls += focused ? "focus " : "unfocus "; }
    };
    calls.clear();
    // This run is not headless and would open a sound device. OpenAL Soft reads the variable when
    // it starts, so it has to be set before the program runs.
    setenv("ALSOFT_DRIVERS", "null", 1);
    display::Open(200, 200, true);  // the program takes it for its window
    EXPECT_EQ(RunWith({"--frames", "7", "--data", "covered"}, Maker<Covered>()), 0);
    EXPECT_EQ(calls, "focus | unfocus | focus | | | touch | touch | ");
}

TEST(ProgramTest, AltAndEnterSwitchToTheFullScreenAndPressNothing) {
    // Frames 1 and 2 send Enter with Alt, which turns the full screen on and off again without a
    // key press reaching the application. Frame 3 sends Enter alone, which is seen as pressed in
    // frame 4 and leaves the window as it is.
    struct Switching : Application {
        void OnUpdate() override {
            if (input::IsKeyPressed(input::key::Return)) calls += "pressed ";
            calls += display::FullScreen() ? "full " : "window ";
            for (const SDL_EventType type : {SDL_KEYDOWN, SDL_KEYUP}) {
                SDL_Event event{};
                event.type = type;
                event.key.keysym.sym = SDLK_RETURN;
                event.key.keysym.mod = TotalFrames() < 3 ? KMOD_LALT : KMOD_NONE;
                SDL_PushEvent(&event);
            }
        }
    };
    calls.clear();
    EXPECT_EQ(RunWith({"--headless", "--frames", "4", "--data", "switching"}, Maker<Switching>()), 0);
    EXPECT_EQ(calls, "window full window pressed window ");
}

TEST(ProgramTest, ArrivesUnseenBeforeItStandsStill) {
    // Focus and minimizing are lost in frame 1, but the application is arriving until frame 3.
    // Until then it gets no unfocus or pause and goes on with its frames, merely without
    // rasterizing. Both calls are made up for before frame 4.
    struct Loading : Application {
        void OnUpdate() override {
            calls += "| ";
            if (TotalFrames() == 1) {
                TellWindow(SDL_WINDOWEVENT_FOCUS_LOST);
                TellWindow(SDL_WINDOWEVENT_MINIMIZED);
            }
        }
        void OnGui(Gui) override { calls += gpu::IsRasterizing() ? "seen " : "unseen "; }
        bool IsArriving() override { return TotalFrames() < 3; }
        void OnFocus(bool focused) override { calls += focused ? "focus " : "unfocus "; }
        void OnPause(bool paused) override {
            calls += paused ? "pause " : "resume ";
            // Queues the restore from within the pause itself, so "resume" follows one frame later
            // and the last two frames are seen again.
            if (paused) TellWindow(SDL_WINDOWEVENT_RESTORED);
        }
    };
    calls.clear();
    setenv("ALSOFT_DRIVERS", "null", 1);
    display::Open(200, 200, true);  // the program takes it for its window
    EXPECT_EQ(RunWith({"--frames", "6", "--data", "loading"}, Maker<Loading>()), 0);
    EXPECT_EQ(calls, "focus | seen | unseen | unseen unfocus pause | unseen resume | seen | seen ");
}

/// Ends the X server that shows its window.
struct Bereaved : Application {
    // Static because Open starts the server before the application exists, and OnUpdate needs its
    // process later.
    static inline pid_t server = 0;

    // Starts a server of its own and points SDL at it. It has to run in the process that then runs
    // the program, since the environment and the server's process number are used there.
    static void Open() {
        int number[2];
        ASSERT_EQ(pipe(number), 0);
        server = fork();
        if (server == 0) {
            // Ends the server when this process dies, however that happens. The setting survives
            // the exec, so no server is left behind by a failed test.
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            const std::string to = std::to_string(number[1]);
            execlp("Xvfb", "Xvfb", "-displayfd", to.c_str(), "-nolisten", "tcp", nullptr);
            // Reached only if exec fails. _exit leaves without running the exit handlers that were
            // copied from the parent.
            _exit(1);
        }
        // The parent must give up its own writing end. Otherwise the read below would wait forever
        // when the child has ended without writing a number.
        close(number[1]);
        std::string display = ":";
        // Xvfb picks a free display and writes its number with a newline once it is ready, so
        // "7\n" becomes ":7". If the pipe closes first, the text stays ":".
        for (char digit = 0; read(number[0], &digit, 1) == 1 && digit != '\n';)
            display += digit;
        ASSERT_NE(display, ":") << "Xvfb is missing";
        setenv("DISPLAY", display.c_str(), 1);
        setenv("SDL_VIDEODRIVER", "x11", 1);
        setenv("ALSOFT_DRIVERS", "null", 1);
    }
    void OnUpdate() override {
        if (TotalFrames() == 3) kill(server, SIGKILL);
        // A way out if the loss of the display goes unnoticed: the run then ends with code 2 and
        // fails the test instead of hanging.
        if (TotalFrames() > 100) RequestQuit(2);
    }
    void OnQuit() override { log::Line("saved"); }
};

TEST(ProgramTest, SavesWhenItsDisplayHasGone) {
    // Starts the test program afresh for the child instead of going on from a fork, which would
    // carry over only one of the threads.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    // Losing the display ends the process with code 1, and OnQuit must still have run: its line
    // has to come after the message about the display.
    EXPECT_EXIT(
        {
            Bereaved::Open();
            std::exit(RunWith({"--data", "bereaved"}, Maker<Bereaved>()));
        },
        testing::ExitedWithCode(1), "display is gone.*\n.*saved");
}

TEST(ProgramTest, StepsRunUntilTheyAreDone) {
    struct Stepping : Caller {
        void OnStart() override {
            // The count lives in the closure, which is kept from frame to frame. The step runs
            // once a frame, before the repaint, and is dropped when it returns true, here at 2, so
            // the last two frames only repaint.
            StartStep([count = 0]() mutable {
                calls += std::to_string(++count);
                return count == 2;
            });
        }
        void OnUpdate() override {}
        void OnLateUpdate() override {}
        void OnRenderTargets() override {}
    };
    calls.clear();
    RunWith({"--headless", "--frames", "4"}, Maker<Stepping>());
    EXPECT_EQ(calls, "create focus 1repaint 2repaint repaint repaint quit");
}

TEST(DisplayTest, SizeAndOrientationAgree) {
    // Each change shows in the next update. Turning 320x480 to landscape swaps the sides, setting
    // 240x160 keeps the orientation, and turning back to portrait swaps the new size to 160x240,
    // not the old one.
    struct Turning : Application {
        void OnUpdate() override {
            calls += std::to_string(display::Width()) + "x" + std::to_string(display::Height()) + ":" +
                     std::to_string(static_cast<int>(display::GetOrientation())) + " ";
            if (TotalFrames() == 1) display::SetOrientation(display::Orientation::LandscapeRight);
            if (TotalFrames() == 2) display::SetResolution(240, 160, false);
            if (TotalFrames() == 3) display::SetOrientation(display::Orientation::Portrait);
        }
    };
    calls.clear();
    RunWith({"--headless", "--size", "320x480", "--frames", "4"}, Maker<Turning>());
    EXPECT_EQ(calls, "320x480:0 480x320:1 240x160:1 160x240:0 ");
}

TEST(DisplayTest, ThePictureStaysWhileNothingIsPainted) {
    // Only the first frame paints. The pixel at (200, 100) lies inside both 320x480 and 240x160,
    // so it can be read before and after the change of size and must stay red.
    struct Resting : Application {
        void OnUpdate() override {
            if (TotalFrames() == 2) display::SetResolution(240, 160, false);
        }
        bool KeepsPicture() override { return TotalFrames() > 1; }
        void OnGui(Gui) override {
            if (!KeepsPicture()) gpu::Clear({.color = true}, {1, 0, 0, 1});
            const Pixel pixel = gpu::ReadPixels(gpu::kScreen, {200, 100, 1, 1}).pixels[0];
            calls += pixel == Pixel{255, 0, 0, 255} ? "red " : "lost ";
        }
    };
    calls.clear();
    RunWith({"--headless", "--size", "320x480", "--frames", "4"}, Maker<Resting>());
    EXPECT_EQ(calls, "red red red red ");
}

TEST(ProgramTest, HelpsAndEnds) {
    calls.clear();
    testing::internal::CaptureStdout();
    // The help goes to standard output, counts as success and ends the run before an application
    // is made.
    EXPECT_EQ(RunWith({"--help"}, Maker<Caller>()), 0);
    EXPECT_THAT(testing::internal::GetCapturedStdout(), testing::HasSubstr("--seed"));
    EXPECT_EQ(calls, "");
}

TEST(ProgramTest, RefusesTheDataOfAnotherCopy) {
    files::MakeFolder("taken");
    // Locks of flock belong to the opened file, so this one stands against the program's own
    // although both are in the same process. That lets the test play the other copy.
    const int other = open("taken", O_RDONLY);
    ASSERT_EQ(flock(other, LOCK_EX), 0);
    const std::vector<std::string> options = {"--headless", "--frames", "1", "--data", "taken"};
    testing::internal::CaptureStderr();
    EXPECT_EQ(RunWith(options, Maker<Caller>()), 2);
    EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr("running already"));
    flock(other, LOCK_UN);
    EXPECT_EQ(RunWith(options, Maker<Caller>()), 0);
    // The program still holds its lock after Run has returned. LOCK_NB makes the attempt fail at
    // once instead of waiting for it.
    EXPECT_NE(flock(other, LOCK_EX | LOCK_NB), 0);
    close(other);
}

TEST(ProgramTest, MakesPixelsOnlyForThePicture) {
    // With --no-pixels and a picture wanted at the end, the first three of six frames leave the
    // pixel black and the last three are really drawn, so the saved picture is complete.
    struct Painter : Application {
        void OnGui(Gui) override {
            gpu::DrawRect({}, {0, 0, 10, 10}, {1, 0, 0, 1});
            calls += gpu::ReadPixels(gpu::kScreen, {5, 5, 1, 1}).At(0, 0).r > 0 ? "x" : ".";
        }
    };
    calls.clear();
    EXPECT_EQ(RunWith({"--headless", "--no-pixels", "--frames", "6", "--shot", "last.png"}, Maker<Painter>()),
              0);
    EXPECT_EQ(calls, "...xxx");
    const auto picture = images::Decode(*files::Read("last.png"));
    EXPECT_EQ(picture->At(5, 5).r, 255);
}

TEST(DeviceTest, TakesTheLocaleFromTheEnvironment) {
    // What follows the dot or the @ is dropped, a missing country stays empty, and C and POSIX
    // count as American English. An empty LC_ALL counts as unset, so LANG decides. As the last
    // row, it also leaves the variable harmless for later tests.
    const std::pair<const char*, std::string> cases[] = {{"de_AT.UTF-8@euro", "de AT"},
                                                         {"fr", "fr "},
                                                         {"C.UTF-8", "en US"},
                                                         {"POSIX", "en US"},
                                                         {"", "ja JP"}};
    for (const auto& [name, expected] : cases) {
        setenv("LC_ALL", name, 1);  // before LANG, which is Japanese in tests
        EXPECT_EQ(device::GetLocale().language + " " + device::GetLocale().country, expected);
    }
}

}  // namespace
}  // namespace host::program
