/*
 * Runs whole applications in child processes and judges them by exit status. Game shows one form,
 * which calls a given function in its twelfth update, and that function boots a package, takes
 * pictures, throws or exits. What happens is collected in steps; Play compares the list with the
 * expected one after the run and turns the result into 0 or 1. The last test forks a child for
 * each run instead and reads the statuses themselves.
 */
#include "base/app/ActionReplay.h"
#include "base/app/ApplicationManager.h"
#include "base/io/StreamUtil.h"
#include "base/port/JRandom.h"
#include "host/Files.h"
#include "host/Images.h"
#include "host/Settings.h"
#include "tests/base/app/App.h"

#include <sys/wait.h>
#include <unistd.h>
#include <cstdio>
#include <cstdlib>

namespace tarvex {
namespace {

// Filled in the child process of a test. The parent never sees it, so Play prints it and answers
// by status.
Steps steps;

/// An application of one form, which runs in the host's own loop.
class Game : public IApplication {
  public:
    class Form : public FormBase {
      public:
        explicit Form(std::function<void()> play) : FormBase(1), play_(std::move(play)) {}
        bool Update() override {
            // Equality makes this happen once for each form. A form created by a later boot counts
            // from 0 again and has its own twelfth update.
            if (++frames_ == 12) play_();
            return true;
        }
        void Draw(Graphics& g) override {
            g.FillRect(0, 0, 1000, 1000, Graphics::GetColorOfRGB(200, 30, 30));
            // Green on the top ten rows, red below: the screenshot test tells top from bottom by
            // these colours.
            g.FillRect(0, 0, 1000, 10, Graphics::GetColorOfRGB(30, 200, 30));
        }

      private:
        std::function<void()> play_;
        int frames_ = 0;
    };

    explicit Game(std::function<void()> play) : play_(std::move(play)) {
        Canvas::GetInstance().SetSurfaceManager(&surfaces_);
    }
    // Runs before surfaces_ is destroyed, so the canvas is not left with a pointer to a dead
    // manager.
    ~Game() override { Canvas::GetInstance().SetSurfaceManager(nullptr); }

    TestSurfaces surfaces_;

  protected:
    void OnCreate() override { forms_.Push(Make<Form>(play_)); }
    void OnUpdate() override { forms_.Execute(); }
    void OnDraw() override { forms_.OnDraw(); }

  private:
    std::function<void()> play_;
    FormManagerBase forms_;
};

/// Each run has a process of its own, which ends with it.
void Play(const std::function<std::unique_ptr<IApplication>()>& make, const Steps& expected) {
    // The frame limit ends a run whose form never asks to quit.
    const char* arguments[] = {"game",     "--headless", "--size", "240x320",
                               "--frames", "400",        "--data", "data"};
    // The cast only meets the signature of main's arguments. These are literals and must not be
    // written to.
    RunApplication(static_cast<int>(std::size(arguments)), const_cast<char**>(arguments), make);
    // A death test that fails shows its child's stderr, and with it the steps that were really
    // taken.
    for (const std::string& step : steps) {
        std::fprintf(stderr, "%s\n", step.c_str());
    }
    // Leaves at once, without destructors of statics or exit handlers.
    std::_Exit(steps == expected ? 0 : 1);
}

class Program : public testing::Test {
  protected:
    // In this style the child starts the test program afresh instead of going on from a fork,
    // which suits runs that start threads.
    Program() { GTEST_FLAG_SET(death_test_style, "threadsafe"); }
};

void Note(const std::string& what) {
    steps.push_back(what + " in " + Config::ROOT_FOLDER.ToUtf8() + ", " +
                    std::to_string(ApplicationManager::BootArg()));
}

TEST_F(Program, StartsAPackageAndReturns) {
    const auto run = [] {
        ApplicationManager::Register({u"noodles",
                                      [] {
                                          return std::make_unique<Game>([] {
                                              Note("package");
                                              const JThread worker([] {
                                                  JThread::Sleep(1);
                                                  steps.push_back("worker");
                                              });
                                              worker.Start();
                                              // Joined before the boot, so "worker" has a fixed
                                              // place in the list and two threads never append at
                                              // the same time.
                                              worker.Join();
                                              // A null name leads back to the root application, as
                                              // the empty one does further down.
                                              ApplicationManager::Boot(nullptr, 7);
                                          });
                                      },
                                      nullptr, [] { steps.push_back("reset"); }});
        Play(
            [] {
                return std::make_unique<Game>([] {
                    Note("root");
                    // The argument tells the root's starts apart: 0 is the first, 7 the return
                    // from the package, and 8 its own restart, which quits.
                    if (ApplicationManager::BootArg() == 0) {
                        ApplicationManager::Boot(u"", 0);
                        // Of two boots in one update the later one counts: the expected list has
                        // no second "root in , 0", but goes on with "reset" and the package.
                        ApplicationManager::Boot(u"noodles", 5);
                    } else if (ApplicationManager::BootArg() == 7) {
                        ApplicationManager::Boot(u"", 8);
                    } else {
                        host::program::RequestQuit();
                    }
                });
            },
            {"root in , 0", "reset", "package in noodles/, 5", "worker", "root in , 7", "root in , 8"});
    };
    EXPECT_EXIT(run(), testing::ExitedWithCode(0), "");
}

TEST_F(Program, TakesScreenshotsOfAnySize) {
    const auto run = [] {
        Play(
            [] {
                return std::make_unique<Game>([] {
                    FormManagerBase& forms = *FormManagerBase::GetInstance();
                    const auto& surface = Canvas::GetInstance().GetSurfaceManager()->GetSurfaceList()[0];
                    const auto note = [](const std::vector<Text>& files) {
                        for (const Text& file : files) {
                            const auto picture = host::images::Decode(*host::files::Read(file.ToUtf8()));
                            // Rows count from the bottom, so height - 2 is the second row from the
                            // top and must be green, while row 1 lies near the lower edge and must
                            // be red. The picture of 100 by 400 reaches past the screen and has 0
                            // there.
                            steps.push_back(std::to_string(picture->width) + "x" +
                                            std::to_string(picture->height) + " " +
                                            std::to_string(picture->At(5, picture->height - 2).g) + " " +
                                            std::to_string(picture->At(5, 1).r));
                        }
                        host::program::RequestQuit();
                    };
                    // Each entry is a size and an ending, parted by a comma. Blanks around the
                    // numbers are ignored, and the size may be left out.
                    forms.Capture(surface, {{u" 120 : 160 , _a", u"100:400,_b", u",_c"}}, note, true, false);
                });
            },
            // The second one is longer than the screen, the third one in units of the game.
            {"120x160 200 200", "100x400 200 0", "240x239 200 200"});
    };
    EXPECT_EXIT(run(), testing::ExitedWithCode(0), "");
}

TEST_F(Program, RepeatsTheScreenshotsOfAReplayWithoutAdverts) {
    struct Watched : Game {
        Watched() : Game([] {}) {
            ByteArrayOutputStream replay;
            constexpr int kVersion = 1, kFrames = 20;
            StreamUtil::WriteInt(replay, kVersion);
            StreamUtil::WriteInt(replay, kFrames);
            for (int i = 0; i < kFrames; ++i) {
                // A frame of version 1: five floats and eleven more bytes.
                Bytes frame(31);
                // Six floats take 24 bytes, so index 24 is the first one after them. It is set in
                // frame 15 alone, which asks for one picture in the middle of the replay.
                frame[24] = i == 15;  // after six floats
                StreamUtil::Write(replay, frame);
            }
            // No records come with this replay.
            StreamUtil::WriteInt(replay, 0);
            host::files::Write(std::string(ActionReplay::kFolder) + "/shots.bin", replay.View());
            host::settings::SetText("DEVCMD_REPLAY_PLAY", "shots");
            host::settings::SetText("DEVCMD_REPLAY_CAPTURE", "on");
            // Set in the constructor, hence before OnCreate brings up the form.
            Config::ENGINE_EDITOR = Config::ADMOB_ENABLE = true;
        }
        void OnCreate() override {
            FormManagerBase::GetInstance()->ChangeCurrentForm(Make<Form>([] {}));
        }
        void OnUpdate() override {
            Game::OnUpdate();
            const std::string step =
                std::string(FormManagerBase::GetInstance()->IsCapturing() ? "shot" : "game") +
                (Config::ADMOB_ENABLE ? " with adverts" : "");
            // Equal neighbours are merged, so the list shows changes and not frames. Three entries
            // mean that adverts went off with the capture and came back after it.
            if (steps.empty() || steps.back() != step) steps.push_back(step);
        }
    };
    const auto run = [] {
        Play([] { return std::make_unique<Watched>(); }, {"game with adverts", "shot", "game with adverts"});
    };
    EXPECT_EXIT(run(), testing::ExitedWithCode(0), "");
}

/// The exit status of a run in a process of its own.
int StatusOf(const char* seed, const std::function<std::unique_ptr<IApplication>()>& make) {
    const pid_t child = fork();
    if (child == 0) {
        const char* arguments[] = {"game", "--headless", "--size", "240x320", "--frames",
                                   "30",   "--seed",     seed,     "--data",  "data"};
        // The child must not return into the test framework, which would run the rest of the test
        // a second time.
        std::_Exit(
            RunApplication(static_cast<int>(std::size(arguments)), const_cast<char**>(arguments), make));
    }
    int status = 0;
    waitpid(child, &status, 0);
    // A child killed by a signal has no exit status. It gives -1, which none of the expected
    // values matches.
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

TEST_F(Program, FollowsItsSeedAndTellsOfFailuresByItsStatus) {
    const auto run = [] {
        const auto draw = [] {
            // Yields 2 to 251, clear of the 0 and 1 of an ordinary end and within the eight bits
            // of an exit status.
            return std::make_unique<Game>([] { std::_Exit(JRandom().NextInt(250) + 2); });
        };
        struct FullDisk : Game {
            FullDisk() : Game([] {}) {}
            // Fails only when the run is being closed down, and that has to show in the status
            // too.
            void OnDestroy() override { throw port::IOException(u"No space left on device"); }
        };
        const int first = StatusOf("1", draw);
        EXPECT_GE(first, 2);
        EXPECT_EQ(StatusOf("1", draw), first);
        EXPECT_NE(StatusOf("2", draw), first);
        // Nothing asks to quit here, so the limit of 30 frames ends the run, and that counts as
        // success.
        EXPECT_EQ(StatusOf("1", [] { return std::make_unique<Game>([] {}); }), 0);
        EXPECT_EQ(
            StatusOf("1", [] { return std::make_unique<Game>([] { throw port::IOException(u"bad"); }); }), 1);
        EXPECT_EQ(StatusOf("1", [] { return std::make_unique<FullDisk>(); }), 1);
        // Expectations that fail in this child are unknown to the parent, so the status has to
        // carry them.
        std::_Exit(HasFailure() ? 1 : 0);
    };
    // The text says that saving failed. It is looked for in the stderr of the child, which its
    // forked runs share.
    EXPECT_EXIT(run(), testing::ExitedWithCode(0), "セーブに失敗しました");
}

}  // namespace
}  // namespace tarvex
