/*
 * Drives a headless application by hand, frame by frame, and compares the steps it noted with the
 * expected order. The tests cover the order within a frame, jobs that come from other threads,
 * pausing and focus, scale and resolution, and the canvas. The test's own thread is the UI thread,
 * so a job that a worker waits for is served only while the test runs a frame, an update or Wait.
 * Most forms write into a list of steps that has to outlive the application holding them.
 */
#include "tests/base/app/App.h"

#include "base/app/OnlineServices.h"
#include "base/app/saving/SaveRecorderBase.h"
#include "base/port/UiThread.h"
#include "base/text/Language.h"

#include <array>
#include <atomic>
#include <chrono>
#include <thread>

namespace tarvex {
namespace {

/// Notes what the frame does, hooks and neighbours included.
struct Watch : TestApp, SaveRecorderBase, OnlineServices {
    // Notes the hooks around the update and the drawing in the same list as the forms, so that one
    // comparison covers both.
    struct Forms : FormManagerBase {
        explicit Forms(Steps& steps) : steps_(steps) {}
        void PreUpdate() override { steps_.push_back("PreUpdate"); }
        void Updated() override { steps_.push_back("Updated"); }
        void PreDraw() override { steps_.push_back("PreDraw"); }
        void Drawn() override { steps_.push_back("Drawn"); }
        Steps& steps_;
    };

    Watch() {
        // The destructor withdraws this again, so that no pointer to a dead object stays behind
        // for the next test.
        SetInstance(this);
        AddUpdated(this, [this] { steps.push_back("event"); });
    }
    ~Watch() override { SetInstance(nullptr); }

    void Lock() override { steps.push_back("lock"); }
    void Unlock(bool forced) override { steps.push_back(forced ? "unlock all" : "unlock"); }
    void UpdateNotifications() override { steps.push_back("notifications"); }
    void Update() override { steps.push_back("service"); }
    void DrawAdLoading(Graphics& /*g*/) override { steps.push_back("advert"); }

    // Runs the noting manager in place of the `forms_` that TestApp would run.
    void OnUpdate() override { forms.Execute(); }
    void OnDraw() override { forms.OnDraw(); }

    Steps steps;
    // Declared after `steps`, to whose list it holds a reference: it is made later and destroyed
    // earlier.
    Forms forms{steps};
};

// The first frame, with the form's Init, is cleared away, so the list shows an ordinary frame. The
// form cycle runs twice, as the second pass has to find out that nothing is left to do; hence
// "notifications" and "lock" appear twice, but "unlock all" once.
TEST(Frame, KeepsItsOrder) {
    Watch app;
    app.Start();
    const auto form = Make<TestForm>("form", app.steps);
    app.forms.Push(form);
    app.Frame();
    app.steps.clear();
    RunOnUiThread([&] { app.steps.push_back("at once"); });
    app.RunOnUpdate([&] { app.steps.push_back("update job"); });
    // From another thread the job is queued, while "at once" ran within the call on this one. The
    // false keeps the worker from waiting for the job; otherwise join would block the thread that
    // has to serve it.
    std::thread([&] { RunOnUiThread([&] { app.steps.push_back("UI job"); }, false); }).join();
    app.Frame();
    EXPECT_EQ(app.steps, (Steps{
                             "at once",
                             // update
                             "UI job", "update job",              //
                             "notifications", "lock", "service",  //
                             "PreUpdate", "form.Update",          //
                             "notifications", "lock",             // the cycle that finds nothing more to do
                             "unlock all", "Updated", "event",    //
                             // paint
                             "PreDraw", "form.Draw", "advert", "Drawn",  //
                         }));
}

class FrameOfAForm : public ::testing::Test {
  protected:
    FrameOfAForm() {
        app.Start();
        app.forms_.Push(Make<TestForm>("form", steps));
        app.Frame();
        steps.clear();
    }
    // Before `app`, so that the forms are destroyed while the list they refer to still exists.
    Steps steps;
    TestApp app;
};

// The update is locked twice and the worker releases it in two steps, with a UI job between them
// that it waits for. The frame must therefore serve jobs while it is held up: if it only blocked,
// the worker would never reach its second unlock and both would hang.
TEST_F(FrameOfAForm, WaitsForAWorkerThatHoldsTheUpdate) {
    app.forms_.LockUpdate();
    app.forms_.LockUpdate();
    std::thread worker;
    // Started from within the update, after the frame's usual turn for UI jobs, so it is the
    // waiting itself that has to serve the worker's job.
    app.RunOnUpdate([&] {
        worker = std::thread([&] {
            app.forms_.UnlockUpdate();
            RunOnUiThread([&] { steps.push_back("served meanwhile"); });
            app.forms_.UnlockUpdate();
        });
    });
    app.Frame();
    worker.join();
    EXPECT_EQ(steps, (Steps{"served meanwhile", "form.Update", "form.Draw"}));
}

TEST_F(FrameOfAForm, StandsStillForAWorkerThatChangesTheStack) {
    const auto top = Make<TestForm>("top", steps);
    app.forms_.Push(top);
    // On the UI thread this must return at once, as waiting for the update to stop would mean
    // waiting for itself.
    app.forms_.BeginSynchronize();  // nothing to wait for on this thread
    app.forms_.EndSynchronize();
    std::atomic<bool> done = false;
    std::thread worker([&] {
        app.forms_.BeginSynchronize();
        // The list has no lock of its own. The worker may read it here because the UI thread
        // stands still between Begin and End.
        const Steps before = steps;
        app.forms_.MoveToDown(top);
        // Gives the other thread 20 ms in which a wrongly running update would add steps.
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        EXPECT_EQ(steps, before);
        app.forms_.EndSynchronize();
        done = true;
    });
    // The updates have to go on, since the worker's BeginSynchronize waits for the UI thread to
    // come to its stopping point.
    while (!done) {
        app.HostUpdate();
    }
    worker.join();
    EXPECT_EQ(app.forms_.GetDownForm(), top);
}

TEST_F(FrameOfAForm, IsWholeBeforeAMessageThatCameWhileItWasPainted) {
    // The message is already queued when HostGui begins, and still the form is drawn to the end
    // before it runs.
    std::thread([&] { RunOnUiThread([&] { steps.push_back("message"); }, false); }).join();
    app.HostGui(true);
    EXPECT_EQ(steps, (Steps{"form.Draw", "message"}));
}

class Jobs : public ::testing::Test {
  protected:
    Jobs() { app.Start(); }
    TestApp app;
};

TEST_F(Jobs, BringResultsAndErrorsBackToTheirThread) {
    int result = 0;
    std::string error;
    std::atomic<bool> done = false;
    std::thread worker([&] {
        // Waits for the job and hands back its value; the 7 shows that it ran on the UI thread.
        result = RunOnUiThread([&] { return app.CheckUiThread() ? 7 : 0; });
        try {
            // What the job throws on the UI thread comes out of this call on the worker, where it
            // can be caught.
            RunOnUiThread([] { throw port::FormatException(u"broken"); });
        } catch (const port::FormatException& e) {
            error = e.Message().ToUtf8();
        }
        done = true;
    });
    // Wait serves the queued jobs while it checks the condition. A plain join here would hang, as
    // the worker waits for those jobs.
    EXPECT_TRUE(app.Wait([&] { return done.load(); }, 1, 10'000));
    worker.join();
    EXPECT_EQ(result, 7);
    EXPECT_EQ(error, "broken");
}

TEST_F(Jobs, RunWhatJobsAddAndGoOnAfterAFailure) {
    Steps steps;
    std::thread([&] {
        RunOnUiThread(
            [&] {
                // The join inside a job also shows that the queue is not locked while a job runs,
                // or the other thread could not add to it.
                steps.push_back("first");
                // From another thread, as on this one it would run at once.
                std::thread([&] { RunOnUiThread([&] { steps.push_back("added"); }, false); }).join();
            },
            false);
        RunOnUiThread([] { throw port::Exception(u"lost"); }, false);
        RunOnUiThread([&] { steps.push_back("last"); }, false);
    }).join();
    // One call runs all four jobs, the added one last, and the failure does not stop those behind
    // it. The count it returns is 3.
    EXPECT_EQ(app.ExecuteUIMethods(), 3);
    EXPECT_EQ(steps, (Steps{"first", "last", "added"}));
}

TEST_F(Jobs, WaitGivesUpAfterItsTime) {
    EXPECT_FALSE(app.Wait([] { return false; }, 1, 20));
    // A condition that holds from the start gives true, however short the time allowed.
    EXPECT_TRUE(app.Wait([] { return true; }, 1000, 1));
}

TEST_F(Jobs, ComeWhenTheyAreDue) {
    Steps steps;
    const auto a = Make<TestForm>("a", steps);
    app.forms_.Push(a);
    bool ran = false, waited = false;
    // Both jobs are due at the same time, and the first waits for the second. It can succeed only
    // if a Wait within a job serves other due jobs too.
    app.GetHandler().PostDelayed([&] { waited = app.Wait([&] { return ran; }, 1, 1'000); }, 100);
    app.GetHandler().PostDelayed([&] { ran = true; }, 100);
    // Two frames move the virtual clock by about 67 ms, short of the 100 ms; the tenth of a second
    // added below makes both jobs due.
    app.Frame();
    app.Frame();
    EXPECT_FALSE(ran);
    host::clock::Advance(host::clock::kTicksPerSecond / 10);
    EXPECT_TRUE(app.Wait([&] { return ran; }, 1, 10'000));
    EXPECT_TRUE(waited) << "for another one that was due";
}

TEST(Application, TellsOfEachUpdateOnce) {
    Steps steps;
    TestApp app;
    app.Start();
    app.forms_.Push(Make<TestForm>("a", steps));
    app.Frame();
    const int first = 0, second = 0;
    // Changes the list while it is being gone through: the entry replaces itself under its own key
    // and removes the one behind it. Neither the new entry nor the removed one may run in this
    // update; the new one has its turn in the next.
    app.AddUpdated(&first, [&] {
        app.AddUpdated(&first, [&] { steps.push_back("again"); });
        app.RemoveUpdated(&second);
    });
    app.AddUpdated(&second, [&] { steps.push_back("removed"); });
    steps.clear();
    app.HostUpdate();
    EXPECT_EQ(steps, Steps{"a.Update"});
    app.HostUpdate();
    EXPECT_EQ(steps, (Steps{"a.Update", "again"}));
}

TEST(Application, SuspendsAndResumesFromTheTopDown) {
    Steps steps;
    TestApp app;
    app.Start();
    app.forms_.Push(Make<TestForm>("below", steps));
    app.forms_.Push(Make<TestForm>("top", steps));
    app.Frame();
    steps.clear();
    // Each change goes through the forms twice: first all get the event, then all are suspended or
    // resumed, from the top down both times.
    app.HostPause(true);
    app.HostPause(false);
    EXPECT_EQ(steps, (Steps{"top.Event", "below.Event", "top.Suspend", "below.Suspend",  //
                            "top.Event", "below.Event", "top.Resume", "below.Resume"}));
}

TEST(Application, LeavesTheFormsAloneWhileItCannotBeSeen) {
    Steps steps;
    TestApp app;
    app.Start();
    app.forms_.Push(Make<TestForm>("a", steps));
    // Focus is lost before the first update, so even Init has to wait; once it is back, Init and
    // Update come in a single update.
    app.HostFocus(false);
    EXPECT_FALSE(app.Focus());
    app.HostUpdate();
    EXPECT_EQ(steps, Steps{});
    app.HostFocus(true);
    app.HostUpdate();
    EXPECT_EQ(steps, (Steps{"a.Init", "a.Update"}));
}

TEST(Application, ChangesItsResolutionWhenTheScreenHasTheSize) {
    Steps steps;
    TestApp app;
    app.Start();
    app.forms_.Push(Make<TestForm>("a", steps));
    app.Frame();
    app.SetScaleRatio(200);
    EXPECT_EQ(app.GetScaleRatio(), 200);
    EXPECT_EQ(app.GetScaleRatio(true), 100);
    // Only a request: the ratio stays 100 until a paint finds the screen at 120 by 120, half of
    // 240. Then the scale falls from 200 to 100, while GetWidth2 still tells 240.
    app.SetResolutionScaleRatio(50);
    EXPECT_EQ(app.GetResolutionScaleRatio(), 100);  // a test's screen takes a size between frames
    host::program::StartHeadless(120, 120);
    steps.clear();
    app.HostGui(true);
    EXPECT_EQ(app.GetResolutionScaleRatio(), 50);
    EXPECT_EQ(app.GetScaleRatio(), 100);
    EXPECT_EQ(app.GetWidth2(), 240);
    // With the paint that took up the new size these make ten without a form drawn; the eleventh
    // draws again.
    for (int i = 0; i < 9; ++i) {
        app.HostGui(true);
    }
    EXPECT_EQ(steps, Steps{});
    app.HostGui(true);
    EXPECT_EQ(steps, (Steps{"a.Draw"}));
}

// The scale follows from the window's size alone, without a frame. A window 1080 high gets 400, as
// does one 1080 wide and 1920 high; 1366 by 768 gets 300, but 1366 by 700 only 200. The 150 of the
// last case is the one scale that is not a multiple of 100.
TEST(Application, DrawsWholePixelsInEveryUsualWindow) {
    const struct {
        int width, height;
        float scale;
    } cases[] = {{1280, 720, 300},  {1366, 768, 300},  {1440, 900, 300}, {1440, 960, 400}, {1920, 1080, 400},
                 {2560, 1440, 600}, {3840, 2160, 900}, {1366, 700, 200}, {540, 960, 200},  {1080, 1920, 400},
                 {480, 480, 200},   {360, 640, 150}};  // where letters would be too small
    TestApp app;
    for (const auto& c : cases) {
        host::program::StartHeadless(c.width, c.height);
        EXPECT_EQ(app.GetScaleRatio(), c.scale) << c.width << "x" << c.height;
    }
}

TEST(Application, ShowsAsMuchAtALowerResolution) {
    Steps steps;
    TestApp app;
    app.Start();
    app.forms_.Push(Make<TestForm>("a", steps));
    host::program::StartHeadless(1920, 1080);
    app.Frame();
    // 80 percent of 1920 by 1080 is 1536 by 864, and the scale of 400 becomes 320. The width shown
    // stays the same: 1920 / 4 and 1536 / 3.2 are both 480.
    app.SetResolutionScaleRatio(80);
    host::program::StartHeadless(1536, 864);
    app.HostGui(true);
    EXPECT_EQ(app.GetResolutionScaleRatio(), 80);
    EXPECT_FLOAT_EQ(app.GetScaleRatio(), 320);
}

// The ratio is chosen so that the shorter side lands on a multiple of 240: 1080 becomes 720, 720
// becomes 480, 480 becomes 240. A side of 400 goes to 240 at 60 percent, and one of 200, already
// below that, stays as it is.
TEST(Application, HalvesTheResolutionInWholeSteps) {
    const struct {
        int side;
        float ratio;
    } cases[] = {{1080, 66.67f}, {720, 66.67f}, {480, 50}, {1440, 50}, {400, 60}, {200, 100}};
    TestApp app;
    for (const auto& c : cases) {
        host::program::StartHeadless(c.side, c.side * 2);
        EXPECT_NEAR(app.GetHalfResolutionScaleRatio(), c.ratio, 0.01f) << c.side;
    }
}

TEST(Screen, ShowsSoftLabelsWhenTheyAreUpdated) {
    TestApp app;
    Canvas& canvas = Canvas::GetInstance();
    // The canvas is shared by the tests, so the labels are first brought to a known state.
    canvas.SetSoftLabel(u"", u"", nullptr, nullptr);
    canvas.UpdateSoftLabel();
    canvas.SetSoftLabel(u"BACK", u"menu", nullptr, nullptr);
    EXPECT_EQ(canvas.GetSoftLabelL(), u"");
    canvas.UpdateSoftLabel();
    EXPECT_EQ(canvas.GetShowBackSoftKey(), Canvas::KEY_SOFT1);
    EXPECT_EQ(canvas.GetShowMenuSoftKey(), Canvas::KEY_SOFT2);
    // Setting a single label by its index takes effect without UpdateSoftLabel: "BACK" is gone at
    // once, and -1 says that no key shows it.
    canvas.SetSoftLabel(0, u"ok");
    EXPECT_EQ(canvas.GetShowBackSoftKey(), -1);
    EXPECT_THROW(canvas.SetSoftLabel(4, u"x"), port::IndexOutOfRangeException);
}

TEST(Screen, PaintsOnceAtATime) {
    TestApp app;
    Canvas& canvas = Canvas::GetInstance();
    Graphics* g = canvas.BeginPaint();
    ASSERT_TRUE(g);
    // While a paint is open a second one gets null; after EndPaint the same Graphics is handed out
    // again.
    EXPECT_EQ(canvas.BeginPaint(), nullptr);
    canvas.EndPaint();
    EXPECT_EQ(canvas.BeginPaint(), g);
    canvas.EndPaint();
    EXPECT_THROW(canvas.EndPaint(), port::NullReferenceException);

    canvas.SetAspectRatio(1280, 720);
    // 240 * 720 / 1280 = 135. The call without arguments gives the full height back, also for the
    // tests that follow on the shared canvas.
    EXPECT_EQ(canvas.GetHeight(), 135);  // of a width of 240
    canvas.SetAspectRatio();
    EXPECT_EQ(canvas.GetHeight(), 240);
}

}  // namespace
}  // namespace tarvex
