/*
 * Checks the order in which the form stack initialises, updates, paints and finishes its forms.
 * Requests such as Push, Pop and ChangeCurrentForm take effect when Execute runs, and each
 * TestForm logs the steps it is put through. RunFrame calls Execute alone, without painting; since
 * an updated form waits until it has been painted, tests call HostGui between two updates. Further
 * tests load a form on a worker, throw from a step, or move the virtual clock to measure the pace
 * of updates.
 */
#include "base/app/forms/UIComponent.h"
#include "host/Dialogs.h"
#include "tests/base/app/App.h"

#include <atomic>
#include <thread>

namespace tarvex {
namespace {

class FormStack : public ::testing::Test {
  protected:
    Ref<TestForm> MakeForm(const char* name) { return Make<TestForm>(name, steps); }
    /// The steps since the last call.
    Steps Take() { return std::exchange(steps, {}); }
    Steps RunFrame() {
        Take();
        app.forms_.Execute();
        return Take();
    }
    // Names the forms from the bottom to the top, with a blank after each, so the last name is the
    // top form.
    std::string Stack() {
        std::string names;
        for (int i = 0; i < app.forms_.GetFormsNum(); ++i) {
            names += app.forms_.GetForm(i)->ClassName().ToUtf8() + " ";
        }
        return names;
    }

    FormStack() { app.Start(); }

    // The forms log into this by reference, so it is declared before the app and outlives it.
    Steps steps;
    TestApp app;
};

TEST_F(FormStack, InsertsRelativeToLivePositions) {
    const auto a = MakeForm("a"), b = MakeForm("b"), c = MakeForm("c"), d = MakeForm("d"), e = MakeForm("e");
    app.forms_.Push(a);
    app.forms_.Push(b);
    RunFrame();
    // Puts c directly above a; with true, as in the next call, the new form goes directly below
    // the given one.
    app.forms_.Push(a, c);
    EXPECT_EQ(Stack(), "a c b ");
    app.forms_.Push(b, d, true);
    EXPECT_EQ(Stack(), "a c d b ");
    app.forms_.Push(c, e);  // not initialised: no position to go by
    EXPECT_EQ(Stack(), "a c d b e ");
    // Again c gives no position, and true then means the bottom. e is moved there and doesn't
    // appear twice.
    app.forms_.Push(c, e, true);
    EXPECT_EQ(Stack(), "e a c d b ");
    RunFrame();
    app.forms_.Push(a);  // moves, and isn't initialised again
    EXPECT_EQ(Stack(), "e c d b a ");
    EXPECT_EQ(RunFrame(), (Steps{"a.Update"}));
}

TEST_F(FormStack, RunsAFormThroughItsSteps) {
    const auto a = MakeForm("a");
    app.forms_.Push(a);
    EXPECT_EQ(a->GetProcessMode(), FormManagerBase::MODE_INIT);
    EXPECT_EQ(RunFrame(), (Steps{"a.Init", "a.Update"}));
    EXPECT_EQ(a->GetProcessMode(), FormManagerBase::MODE_DRAW);
    EXPECT_EQ(RunFrame(), Steps{});  // waits to be painted
    app.HostGui(true);
    EXPECT_EQ(Take(), (Steps{"a.Draw"}));
    EXPECT_EQ(RunFrame(), (Steps{"a.Update"}));

    // Only a request: the form stays on top until the next run has finished it.
    a->Pop();
    EXPECT_EQ(app.forms_.GetTopForm(), a);
    EXPECT_EQ(RunFrame(), (Steps{"a.Finish"}));
    EXPECT_EQ(app.forms_.GetTopForm(), nullptr);
}

TEST_F(FormStack, FollowsChangesWithinTheFrame) {
    const auto a = MakeForm("a"), b = MakeForm("b");
    // b is pushed in the middle of a's update, and still gets its Init and first Update in the
    // same run.
    a->onUpdate = [&] { return a->Push(b); };
    app.forms_.Push(a);
    EXPECT_EQ(RunFrame(), (Steps{"a.Init", "a.Update", "b.Init", "b.Update"}));

    a->onUpdate = nullptr;
    b->onUpdate = [&] { return b->Pop(); };
    app.HostGui(true);
    // b gives way during its own update, and the form beneath it is updated without waiting for
    // another frame.
    EXPECT_EQ(RunFrame(), (Steps{"b.Update", "b.Finish", "a.Update"}));
}

TEST_F(FormStack, RepeatsStepsUntilTheyAreDone) {
    const auto a = MakeForm("a"), below = MakeForm("below");
    // A step that returns false is called again until it returns true. This happens within a run
    // too: the single RunFrame after Pop calls Finish twice.
    int inits = 0, updates = 0, finishes = 0;
    a->onInit = [&] { return ++inits == 3; };
    a->onUpdate = [&] { return ++updates == 4; };
    a->onFinish = [&] { return ++finishes == 2; };
    app.forms_.Push(below);
    app.forms_.Push(a);
    RunFrame();
    RunFrame();
    EXPECT_EQ(inits, 3);
    EXPECT_EQ(updates, 4);
    a->Pop();
    RunFrame();
    EXPECT_EQ(finishes, 2);
    EXPECT_EQ(Stack(), "below ");
}

TEST_F(FormStack, FinishesTopFirstAndInitialisesBottomFirst) {
    const auto a = MakeForm("a"), b = MakeForm("b"), c = MakeForm("c"), d = MakeForm("d");
    app.forms_.Push(a);
    app.forms_.Push(b);
    EXPECT_EQ(RunFrame(), (Steps{"a.Init", "b.Init", "b.Update"}));
    app.forms_.ChangeCurrentForm(c);
    app.forms_.Push(d);
    // The old forms leave from the top down before the new ones are initialised from the bottom
    // up. Only the top form is updated.
    EXPECT_EQ(RunFrame(), (Steps{"b.Finish", "a.Finish", "c.Init", "d.Init", "d.Update"}));
}

TEST_F(FormStack, InitialisesTheFormThatIsMadeCurrentByItself) {
    const auto a = MakeForm("a"), b = MakeForm("b");
    app.forms_.Push(a);
    RunFrame();
    app.forms_.Push(b);
    app.forms_.ChangeCurrentForm(a);  // below another: stays as it is
    EXPECT_EQ(a->GetProcessMode(), FormManagerBase::MODE_DRAW);
    app.HostGui(true);
    a->onUpdate = [&] {
        a->onUpdate = nullptr;
        return app.forms_.ChangeCurrentForm(a);
    };
    // b goes first, because a was made current beneath it. Then a asks for itself during its
    // update and is initialised again, with no Finish in between.
    EXPECT_EQ(RunFrame(), (Steps{"b.Finish", "a.Update", "a.Init", "a.Update"}));
}

TEST_F(FormStack, ShowsTheLabelsOfTheFormThatComesForward) {
    const auto a = MakeForm("a"), b = MakeForm("b");
    // Without effect, as the form isn't on the stack yet.
    a->SetSoftLabel(u"too", u"early");
    EXPECT_EQ(a->GetLeftSoftLabel(), u"");
    app.forms_.Push(a);
    app.forms_.Push(b);
    // a is covered by b, but keeps its labels and shows them when b is gone.
    a->SetSoftLabel(u"a1", u"a2");
    b->SetSoftLabel(u"b1", u"b2");
    RunFrame();
    EXPECT_EQ(Canvas::GetInstance().GetSoftLabelL(), u"b1");
    b->Pop();
    RunFrame();
    EXPECT_EQ(Canvas::GetInstance().GetSoftLabelR(), u"a2");
}

TEST_F(FormStack, LoadsOnAWorkerWhileFramesGoOn) {
    const auto a = MakeForm("a"), b = MakeForm("b"), child = MakeForm("child");
    app.forms_.Push(a);
    RunFrame();
    std::atomic<bool> loaded = false;
    // Holds the worker until the test lets go, so that the frames below certainly run during the
    // load. The child is pushed from the worker as well.
    b->onInit = [&] {
        while (!loaded) {
            std::this_thread::yield();
        }
        b->Push(child);
        return true;
    };
    app.forms_.ChangeCurrentForm(b, true);
    app.forms_.Execute();
    EXPECT_TRUE(app.forms_.IsFormChanging());
    // The target rate is raised while a form is loading.
    EXPECT_EQ(app.forms_.GetTargetFps(), 120);
    app.Frame();
    loaded = true;
    EXPECT_TRUE(app.Wait([&] { return !app.forms_.IsFormChanging(); }, 1, 10'000));
    EXPECT_EQ(Stack(), "b child ");
    // The child is on the stack but not yet initialised; this run does that.
    RunFrame();
    EXPECT_TRUE(child->IsAlive());
}

TEST_F(FormStack, TellsOfAFailureOnTheWorkerInTheNextFrame) {
    const auto a = MakeForm("a");
    a->onInit = []() -> bool { throw port::InvalidOperationException(u"no data"); };
    app.forms_.ChangeCurrentForm(a, true);
    // The exception is thrown on the worker and mustn't escape there. It is kept until the load
    // has ended, and the next Execute throws it to the caller.
    EXPECT_NO_THROW(app.forms_.Execute());
    EXPECT_TRUE(app.Wait([&] { return !app.forms_.IsFormChanging(); }, 1, 10'000));
    EXPECT_THROW(app.forms_.Execute(), port::InvalidOperationException);
}

TEST_F(FormStack, LetsGoOfAFormThatCannotFinish) {
    const auto a = MakeForm("a"), b = MakeForm("b");
    app.forms_.Push(a);
    app.forms_.Push(b);
    RunFrame();
    b->onFinish = []() -> bool { throw port::InvalidOperationException(u"still busy"); };
    b->Pop();
    EXPECT_THROW(app.forms_.Execute(), port::InvalidOperationException);
    // Though its Finish threw, b is off the stack; otherwise each further run would meet the same
    // failure.
    EXPECT_EQ(Stack(), "a ");
}

TEST_F(FormStack, MovesToEitherEnd) {
    for (const char* name : {"a", "b", "c"}) {
        app.forms_.Push(MakeForm(name));
    }
    app.forms_.MoveToTop(app.forms_.GetForm(0));
    EXPECT_EQ(Stack(), "b c a ");
    // After the first move the order is b c a, so position 1 is c.
    app.forms_.MoveToDown(app.forms_.GetForm(1));
    EXPECT_EQ(Stack(), "c b a ");
    EXPECT_EQ(app.forms_.GetFormIndex(MakeForm("x")), -1);
}

TEST_F(FormStack, OffersEventsFromTheTopDown) {
    const auto a = MakeForm("a"), b = MakeForm("b"), c = MakeForm("c");
    app.forms_.Push(a);
    app.forms_.Push(b);
    RunFrame();
    app.forms_.Push(c);  // not live yet
    // A form that doesn't take the event passes it down. c is left out because it hasn't been
    // initialised.
    FormManagerBase::ProcessEvent(AppEventType::Exit);
    EXPECT_EQ(Take(), (Steps{"b.Event", "a.Event"}));
    FormManagerBase::ProcessEvent(AppEventType::Exit);  // only once in a run
    EXPECT_EQ(Take(), Steps{});

    // If no form takes the key, the argument decides: false leaves it at that, true asks for the
    // termination dialog. A form that takes it, as b does later, ends the matter before a sees it.
    app.forms_.ProcessBackKey(false);
    EXPECT_EQ(Take(), (Steps{"b.Back", "a.Back"}));
    EXPECT_FALSE(app.forms_.CheckShowTerminationDialog());
    b->takesEvents = true;
    app.forms_.ProcessBackKey(true);
    EXPECT_EQ(Take(), (Steps{"b.Back"}));
    b->takesEvents = false;
    app.forms_.ProcessBackKey(true);
    EXPECT_TRUE(app.forms_.CheckShowTerminationDialog());
}

TEST_F(FormStack, WaitsAndResumes) {
    const auto a = MakeForm("a");
    app.forms_.Push(a);
    app.Frame();
    Take();
    // Counts the runs: two pass with nothing done, and the third updates again.
    app.forms_.SetWait(3);
    EXPECT_EQ(app.forms_.GetWaitForm(), a);
    EXPECT_EQ(RunFrame(), Steps{});
    EXPECT_EQ(RunFrame(), Steps{});
    EXPECT_EQ(RunFrame(), (Steps{"a.Update"}));
    app.HostGui(true);

    app.forms_.Resume();
    EXPECT_EQ(RunFrame(), (Steps{"a.Resume", "a.Update"}));
}

TEST_F(FormStack, PausesAndAdvancesFrameByFrame) {
    app.forms_.Push(MakeForm("a"));
    app.Frame();
    app.forms_.SetPause(true);
    EXPECT_EQ(RunFrame(), Steps{});
    // Lets a single update through and leaves the pause in force.
    app.forms_.FrameAdvance();
    EXPECT_EQ(RunFrame(), (Steps{"a.Update"}));
    EXPECT_TRUE(app.forms_.IsPause());
}

struct PaceCase {
    // -1 leaves the form at the rate of the manager, which the test sets to 30.
    int rate;
    bool frameSkip;
    int frameMs;
    std::vector<int> updates;  // in each frame
};

class Pace : public FormStack, public ::testing::WithParamInterface<PaceCase> {};

TEST_P(Pace, UpdatesAtTheFormsOwnRate) {
    const PaceCase& pace = GetParam();
    const auto a = MakeForm("a");
    a->SetFrameRate(-1, pace.rate, pace.frameSkip);
    app.forms_.SetTargetFps(30);
    app.forms_.Push(a);
    // Init and the first update happen before the count starts, and the form is painted so that it
    // can be updated again.
    RunFrame();
    app.HostGui(true);
    std::vector<int> updates;
    for (std::size_t i = 0; i < pace.updates.size(); ++i) {
        // Multiplied before it is divided, since 33 / 1000 would be 0 in integers.
        host::clock::Advance(pace.frameMs * host::clock::kTicksPerSecond / 1000);
        // RunFrame drops the Draw steps logged before it, and a is already initialised, so each
        // step left is an update.
        updates.push_back(static_cast<int>(RunFrame().size()));
        app.HostGui(true);
    }
    EXPECT_EQ(updates, pace.updates);
}

// At a target of 30, a rate of 40 makes four updates in three frames: 1, 1 and 2. With frame skip,
// 66 ms hold two frames of 33 ms, hence 2.
INSTANTIATE_TEST_SUITE_P(, Pace,
                         ::testing::Values(PaceCase{-1, false, 33, {1, 1, 1}},     //
                                           PaceCase{30, false, 33, {1, 1, 1}},     //
                                           PaceCase{40, false, 33, {1, 1, 2, 1}},  // the first frame counts
                                           PaceCase{20, false, 33, {1, 1, 1}},     // never none
                                           PaceCase{-1, true, 66, {2, 2}},         // catches up
                                           PaceCase{-1, true, 500, {2, 2}},        // by one at most
                                           PaceCase{-1, true, 1500, {1, 1}},  // and not after a long pause
                                           PaceCase{5000, false, 33, {65, 65}}));  // no division by zero

TEST_F(FormStack, AWorkersInitChangesNothingUnderTheFrames) {
    app.forms_.Push(MakeForm("a"));
    RunFrame();
    const auto loading = MakeForm("loading");
    loading->onInit = [&] {
        // Labels and components change on the worker while the test's thread goes on running
        // frames, many times over so that the two really overlap.
        for (int i = 0; i < 200; i++) {
            loading->SetSoftLabel(ToText(i), ToText(-i));
            const auto part = loading->AddComponent(Make<UIComponent>(u"part"));
            if (i % 2 == 0) loading->RemoveComponent(part);
        }
        return true;
    };
    app.forms_.ChangeCurrentForm(loading, true);
    do {
        app.Frame();
    } while (app.forms_.IsFormChanging());
    // Of the 200 parts, the 100 with an even i were removed again.
    EXPECT_EQ(loading->Components.Size(), 100);
}

/// For the thread sanitizer.
TEST_F(FormStack, AWorkerMayAskAndPushWhileTheGameEnds) {
    app.forms_.Push(MakeForm("a"));
    const auto late = MakeForm("late");
    // The number of frames that the worker has seen; -1 says that it has pushed its form and is
    // done.
    std::atomic<int> seen = 0;
    std::thread worker([&] {
        while (!app.IsTermination())
            seen = IApplication::TotalFrames();
        app.forms_.Push(late);
        seen = -1;
    });
    // Makes sure that the worker is asking while frames run before the game is brought to its end.
    while (seen < 5)
        app.Frame();
    host::dialogs::AddAnswer(0);  // yes
    app.forms_.ShowTerminationDialog();
    while (!app.IsTermination())
        app.Frame();
    app.Wait([&] { return seen == -1; }, 1);
    worker.join();
    // Pushed after the end, the form must never be initialised.
    EXPECT_FALSE(late->IsAlive());
}

}  // namespace
}  // namespace tarvex
