/*
 * Drives forms through a headless game one frame at a time and checks the order in which forms,
 * engines, dialogs and jobs are called. The noting form and engine append to one shared list of
 * steps, so calls on different objects can be compared as a single sequence. Tests clear that list
 * between phases, so that an expectation covers just the frames since then. The job tests hold a
 * worker thread in a loop until they release it, which lets them look at the form while a job is
 * certainly still running.
 */
#include "tests/framework/engine/Game.h"

#include <gmock/gmock.h>

#include <thread>

namespace tarvex::framework {
namespace {

using testing::ElementsAre;

// Records each hook in the list it is given and lets a test refuse the form's update or drawing
// through the values that PreUpdate and PreDraw return. The list is held by reference and is
// shared with the form, which is what makes the interleaving visible.
class NotingEngine : public FormEngine {
  public:
    explicit NotingEngine(Steps& steps) : steps_(steps) {}

    void PreInit() override { steps_.push_back("PreInit"); }
    void PostInit() override { steps_.push_back("PostInit"); }
    bool PreUpdate() override {
        // The counter is part of the text, so a test also sees whether a refused update has
        // advanced it.
        steps_.push_back("PreUpdate " + std::to_string(Frame));
        return updates;
    }
    void PostUpdate() override { steps_.push_back("PostUpdate"); }
    bool PreDraw(Graphics& /*g*/) override {
        steps_.push_back("PreDraw");
        return draws;
    }
    void PostDraw(Graphics& /*g*/) override { steps_.push_back("PostDraw"); }
    void PreFinish() override { steps_.push_back("PreFinish"); }
    void PostFinish() override { steps_.push_back("PostFinish"); }
    // Assigns softR even when it is empty, which clears whatever was in right, and leaves left as
    // it came.
    void GetSoftLabels(std::optional<int>& /*left*/, std::optional<int>& right) override { right = softR; }

    bool updates = true, draws = true;
    std::optional<int> softR;

  private:
    Steps& steps_;
};

TEST(FormsTest, EachStepRunsBetweenTheHooksOfTheEngine) {
    TestGame game;
    Steps steps;
    const auto form = Make<NotingForm>("form", steps);
    const auto engine = form->SetEngine(Make<NotingEngine>(steps));
    game.Forms().Push(form);
    game.Frame();
    EXPECT_THAT(steps, ElementsAre("PreInit", "form.Init", "PostInit", "PreUpdate 0", "form.Update",
                                   "PostUpdate", "PreDraw", "form.Draw", "PostDraw"));

    // Refusing in PreUpdate drops both form.Update and PostUpdate, while the drawing of the same
    // frame goes on. The counter reads 1 because the first frame was updated in full.
    steps.clear();
    engine->updates = false;
    game.Frame();
    EXPECT_THAT(steps, ElementsAre("PreUpdate 1", "PreDraw", "form.Draw", "PostDraw"));

    // The counter is still 1, as the refused update did not advance it. Refusing in PreDraw drops
    // form.Draw and PostDraw in the same way.
    steps.clear();
    engine->draws = false;
    game.Frame();
    EXPECT_THAT(steps, ElementsAre("PreUpdate 1", "PreDraw"));

    // Both flags are still false here, so this also shows that they hold back neither the
    // finishing of the form nor its hooks.
    steps.clear();
    form->Pop();
    game.Frame();
    EXPECT_THAT(steps, ElementsAre("PreFinish", "form.Finish", "PostFinish"));
}

TEST(FormsTest, ADialogIsDrawnOnTopAndUnderPopups) {
    TestGame game;
    Steps steps;
    const auto dialog = Make<NotingForm>("dialog", steps, FormStyles::Dialog);
    PointF origin;
    dialog->onDraw = [&](Graphics& g) { origin = PointF(g.GetOriginX(), g.GetOriginY()); };
    // Clears the list first, so the count is about this one frame and not about an earlier
    // drawing.
    const auto drawn = [&] {
        steps.clear();
        game.Frame();
        return std::ranges::count(steps, "dialog.Draw") > 0;
    };
    // Offset and Position add up in the origin of the graphics: 5 + 30 = 35 and 7 + 40 = 47 once
    // both are set. Before that the origin is the offset alone.
    dialog->Offset = Point(5, 7);
    game.Forms().Push(dialog);
    EXPECT_TRUE(drawn());
    EXPECT_EQ(PointF(5, 7), origin);
    dialog->Position = Point(30, 40);
    EXPECT_TRUE(drawn());
    EXPECT_EQ(PointF(35, 47), origin);

    // A popup above the dialog leaves it visible, but a second dialog hides it until that one is
    // gone.
    const auto popup = Make<TfFormBase>(FormStyles::Popup);
    game.Forms().Push(popup);
    EXPECT_TRUE(drawn());
    const auto another = Make<TfFormBase>(FormStyles::Dialog);
    game.Forms().Push(another);
    EXPECT_FALSE(drawn());
    another->Pop();
    // Lets the pop take effect in a frame of its own before the drawing is measured.
    game.Frame();
    EXPECT_TRUE(drawn());
}

TEST(FormsTest, TheOpenerHearsOnceOfADialogThatClosed) {
    TestGame game;
    Steps steps;
    const auto opener = Make<NotingForm>("opener", steps);
    game.Forms().Push(opener);
    game.Frame();

    const auto dialog = Make<TfFormBase>(FormStyles::Dialog);
    opener->Push(dialog,
                 [&](TfFormBase& form) { steps.push_back("result " + std::to_string(form.result_)); });
    // The opener refers to the dialog as soon as Push returns, before any frame has run.
    EXPECT_EQ(opener->dialog_, dialog);
    game.Frame();
    // A form that has not been popped with a value reports -1.
    EXPECT_EQ(-1, dialog->result_);
    dialog->Pop(3);
    // Cleared after Pop, so the expected "result 3" proves that the handler runs in the next frame
    // and not inside Pop. It comes before the opener's update, and the second frame shows that it
    // is not called again.
    steps.clear();
    game.Frames(2);
    EXPECT_THAT(steps,
                ElementsAre("result 3", "opener.Update", "opener.Draw", "opener.Update", "opener.Draw"));
    EXPECT_FALSE(opener->dialog_);
}

TEST(FormsTest, AHandlerThatOpensAFormEndsTheUpdate) {
    TestGame game;
    Steps steps;
    const auto opener = Make<NotingForm>("opener", steps);
    game.Forms().Push(opener);
    game.Frame();
    const auto first = Make<TfFormBase>(FormStyles::Dialog), second = Make<TfFormBase>(FormStyles::Dialog);
    // The handler runs in the frame after first is popped and puts another form on top of the
    // opener. The opener must then not update in that frame, since it is no longer the top form.
    opener->Push(first, [&](TfFormBase&) { opener->Push(second); });
    game.Frame();
    first->Pop(0);
    steps.clear();
    game.Frame();
    EXPECT_EQ(0, std::ranges::count(steps, "opener.Update"));
    EXPECT_TRUE(second->IsTop());
}

TEST(FormsTest, AFinishingFormHandsItsResultHandlerDown) {
    TestGame game;
    Steps steps;
    const auto below = Make<NotingForm>("below", steps), dialog = Make<NotingForm>("dialog", steps);
    auto form = Make<NotingForm>("form", steps);
    // Watches the form without keeping it alive, so the handler can tell whether the form still
    // exists when it is called.
    const Weak<NotingForm> closed = form;
    game.Forms().Push(below);
    game.Forms().Push(form);
    game.Frame();
    // Captures a plain pointer, because a counted reference stored in the form's own callback
    // would keep the form alive for good and closed would never expire.
    form->onFinish = [&, self = form.Get()] {
        self->Push(dialog, [&](TfFormBase&) { steps.push_back(closed.expired() ? "gone" : "result"); });
    };
    form->Pop();
    // Gives up the test's own reference, so from here on only the framework can keep the form
    // alive until the handler of its dialog has run.
    form = nullptr;
    game.Frame();
    ASSERT_TRUE(dialog->IsTop());
    dialog->Pop(0);
    game.Frame();
    EXPECT_EQ(1, std::ranges::count(steps, "result"));
    // The form has to outlive its handler but no longer than that: one more frame and it is
    // released.
    game.Frame();
    EXPECT_TRUE(closed.expired());
}

TEST(FormsTest, AWindowTurnsAPageWhenAnArrowIsPressedAndThenWhileItIsHeld) {
    TestGame game;
    Steps steps;
    const auto form = Make<NotingForm>("form", steps);
    std::vector<int> turns;
    form->onUpdate = [&] { turns.push_back(form->windowPage_->add_); };
    // Has to be filled before the first frame, because onUpdate reads through it.
    form->windowPage_.emplace();
    game.Forms().Push(form);
    game.Frame();

    TouchEvent touch;
    touch.component = Make<TouchComponent>();
    touch.component->id = 124;
    form->OnTouchPagePress(touch);
    // A frame lasts 50 ms. The press turns one page in the first held frame, the next nine stay at
    // 0, and the eleventh and twelfth turn again, so repeating starts 500 ms after the first turn.
    // The leading 0 is the frame before the press and the last one follows the release.
    game.Frames(12);  // 600 ms
    touch.type = TouchEvent::TYPE_LEAVE;
    form->OnTouchPagePress(touch);
    game.Frame();
    EXPECT_THAT(turns, ElementsAre(0, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 1, 0));
}

// --- Soft keys ---------------------------------------------------------------------------------------------

class LabelForm : public TfFormBase {
  public:
    // The type names both soft keys and the state below only the left one, so a test can tell
    // whether the right label of the type shows through.
    static constexpr FormState TYPE_LIST{0, u"TYPE_LIST", u"LabelForm", TfSoftLabel::MENU,
                                         TfSoftLabel::MODORU};
    static constexpr FormState STATE_EDIT{0, u"STATE_EDIT", u"LabelForm", TfSoftLabel::KETTEI};

    LabelForm() : TfFormBase(FormStyles::Game) {}
    Text ClassName() const override { return u"LabelForm"; }
    // Keeps the value of the state that is being left, not of the new one.
    void OnChangeState(const FormState& before) override { changes.push_back(before.Value); }

    std::vector<int> changes;
};

TEST(FormsTest, SoftKeysFollowTheStateThenTheTypeAndTheEngine) {
    TestGame game;
    const auto form = Make<LabelForm>();
    game.Forms().Push(form);
    const auto labels = [&] {
        game.Frame();
        return Concat(form->GetLeftSoftLabel(), u"|", form->GetRightSoftLabel());
    };
    EXPECT_EQ(u"|", labels());
    form->type_ = LabelForm::TYPE_LIST;
    EXPECT_EQ(u"メニュー|戻る", labels());
    form->ChangeState(LabelForm::STATE_EDIT);
    // Changing to the state that is already set is not reported, so there is one entry. Its -1 is
    // the value of the state the form starts with.
    form->ChangeState(LabelForm::STATE_EDIT);
    EXPECT_THAT(form->changes, ElementsAre(-1));
    // The state replaces both labels of the type: it has no right one, and the 戻る of the type does
    // not come back.
    EXPECT_EQ(u"決定|", labels());
    EXPECT_EQ(u"LabelForm type=TYPE_LIST(0),state=STATE_EDIT(0)", form->ToString());

    Steps steps;
    const auto engine = form->SetEngine(Make<NotingEngine>(steps));
    engine->softR = TfSoftLabel::HELP;
    EXPECT_EQ(u"決定|ヘルプ", labels());
    // With CustomSoft the label of the engine no longer counts, although softR is still set, and
    // those of the state are shown again.
    engine->CustomSoft = true;
    EXPECT_EQ(u"決定|", labels());
}

// --- Jobs --------------------------------------------------------------------------------------------------

class JobForm : public TfFormBase, public ThreadInterface {
  public:
    // LOAD holds back the updates of the form while it runs and may be interrupted. WATCH runs in
    // the background and leaves the form updating.
    static constexpr ThreadMode LOAD{0, u"LOAD", u"JobForm", {.Draw = true, .Interruption = true}};
    static constexpr ThreadMode WATCH{1, u"WATCH", u"JobForm", {.Background = true}};

    JobForm() : TfFormBase(FormStyles::Game) { Thread = Make<ThreadController>(this); }

    bool Update() override {
        updates++;
        return true;
    }
    std::any OnThreadExecute(const ThreadMode& /*mode*/, const std::any& args) override {
        // Runs on the worker and waits here until the test lets it go, so the job cannot end
        // before the test has looked at the form.
        while (!release)
            std::this_thread::yield();
        const int number = std::any_cast<int>(args);
        // A negative argument is the way to make a job fail, which ends in OnThreadFailure instead
        // of OnThreadSuccess.
        if (number < 0) throw port::IOException(u"no line");
        return number * 2;
    }
    void OnThreadSuccess(const ThreadMode& mode, const std::any& /*args*/, const std::any& result) override {
        const int number = std::any_cast<int>(result);
        results.push_back(number);
        // Starts the next job from within the outcome of the last one. From 3 the results are 6
        // and then 12, where the chain ends because 12 is not below 10.
        if (number < 10) Thread->Start(mode, number);
    }
    bool OnThreadFailure(const ThreadMode& /*mode*/, const std::any& /*args*/,
                         const std::exception_ptr& /*error*/) override {
        failures++;
        return true;
    }

    int updates = 0, failures = 0;
    std::vector<int> results;
    // Atomic, because the test sets it while the worker is reading it.
    std::atomic<bool> release = false;
};

TEST(FormsTest, AJobHoldsItsFormBackUntilItsOutcomeIsTaken) {
    TestGame game;
    const auto form = Make<JobForm>();
    game.Forms().Push(form);
    game.Frame();
    form->Thread->Start(JobForm::LOAD, 3);
    form->Thread->Start(JobForm::LOAD, 100);  // one at a time
    const int before = form->updates;
    game.Frames(3);
    EXPECT_EQ(before, form->updates);
    form->release = true;
    EXPECT_TRUE(game.Until([&] { return form->updates > before; }));
    // The refused start with 100 would have given 200, which is missing here.
    EXPECT_THAT(form->results, ElementsAre(6, 12));  // the first outcome started the second job
    // Until stops after the first frame that updates the form, so exactly one update means that
    // the second job held the form back as well.
    EXPECT_EQ(before + 1, form->updates);
    EXPECT_EQ(ThreadController::States::None, form->ThreadState());
}

TEST(FormsTest, TheRightSoftKeyLeadsBackFromAJobThatMayBeInterrupted) {
    TestGame game;
    const auto form = Make<JobForm>();
    game.Forms().Push(form);
    game.Frame();
    // 5 gives 10, which starts no further job, so the label belongs to a single run and is gone
    // once that has ended.
    form->Thread->Start(JobForm::LOAD, 5);
    form->UpdateSoftLabel();
    EXPECT_EQ(u"戻る", form->GetRightSoftLabel());
    form->release = true;
    EXPECT_TRUE(game.Until([&] { return form->ThreadState() == ThreadController::States::None; }));
    EXPECT_EQ(u"", form->GetRightSoftLabel());
}

TEST(FormsTest, AFormGoesOnBesideABackgroundJobAndHearsOfItsFailure) {
    TestGame game;
    const auto form = Make<JobForm>();
    game.Forms().Push(form);
    game.Frame();
    form->Thread->Start(JobForm::WATCH, -1);
    const int before = form->updates;
    game.Frames(3);
    // Three frames give three updates although the worker is still waiting for its release.
    EXPECT_EQ(before + 3, form->updates);
    form->release = true;
    EXPECT_TRUE(game.Until([&] { return form->failures > 0; }));
    EXPECT_EQ(1, form->failures);
}

}  // namespace
}  // namespace tarvex::framework
