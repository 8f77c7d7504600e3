/*
 * Checks how forms update, draw, find and release their components. Part writes its steps into a
 * log shared with the fixture, and Screen passes its own Update and Draw on to its components, so
 * a test adds parts, runs a frame and compares the order in the log. A part can sit in several
 * containers at once and is disposed when the last one lets go of it; its Form pointer must not
 * outlast the form.
 */
#include "tests/base/app/App.h"

#include "base/app/forms/UIComponent.h"

namespace tarvex {
namespace {

class Part : public UIComponent {
  public:
    Part(Text name, Steps& steps) : UIComponent(std::move(name)), steps_(steps) { Enable = true; }

    bool registers = false, seenEnabled = false;

  protected:
    void OnDraw(Graphics& /*g*/, float, float, float, float) override {
        // Noted while drawing, because under another form Enable is off just for the draw and is
        // back on when the test looks at it afterwards.
        seenEnabled = Enable;
        registers = SurfaceManagerBase::CurrentSurface()->registTouch();
        steps_.push_back(Name.ToUtf8() + ".Draw");
        EXPECT_EQ(Current, this);
    }
    void OnUpdate() override { steps_.push_back(Name.ToUtf8() + ".Update"); }
    void OnDispose() override { steps_.push_back(Name.ToUtf8() + ".Dispose"); }

  private:
    Steps& steps_;
};
// Adds nothing but a type of its own, to tell lookups by exact type from those that accept derived
// ones.
class SpecialPart : public Part {
  public:
    using Part::Part;
};

class Screen : public FormBase {
  public:
    Screen() : FormBase(1) {}
    bool Update() override {
        UpdateComponents();
        return true;
    }
    void Draw(Graphics& g) override { DrawComponents(g); }
    // Keeps the screen beneath drawn. Otherwise its parts would keep the values noted in the frame
    // before, and TakeNoTouchesUnderAnotherForm would see no change.
    bool IsShowLowerForm() const override { return true; }
};

class Components : public ::testing::Test {
  protected:
    Components() {
        app.Start();
        app.forms_.Push(screen);
        app.Frame();
    }
    template <class T = Part>
    Ref<T> MakePart(const char16_t* name) {
        return Make<T>(Text(std::u16string_view(name)), steps);
    }
    Steps RunFrame() {
        steps.clear();
        app.Frame();
        return std::exchange(steps, {});
    }

    // Parts hold a reference to this log and write to it when disposed, so it comes before the app
    // and the screen and is destroyed after them.
    Steps steps;
    TestApp app;
    const Ref<Screen> screen = Make<Screen>();
};

TEST_F(Components, UpdateTheLastFirstAndDrawTheFirstFirst) {
    const auto a = screen->AddComponent(MakePart(u"a"), DisplayModes::Form);
    const auto b = screen->AddComponent(MakePart(u"b"), DisplayModes::Form);
    a->AddComponent(MakePart(u"child"), DisplayModes::Form);
    screen->AddComponent(MakePart(u"manual"), DisplayModes::Manual);
    screen->AddComponent(MakePart(u"float"), DisplayModes::Float);
    // In their first frame the parts are updated right before their own draw, in the order they
    // were added. The manual one takes part in neither.
    EXPECT_EQ(RunFrame(), (Steps{"a.Update", "a.Draw", "child.Update", "child.Draw", "b.Update", "b.Draw",
                                 "float.Update", "float.Draw"}));
    // From now on all updates come before all draws. b goes before a, but child still follows its
    // parent, and float is only drawn.
    EXPECT_EQ(RunFrame(), (Steps{"b.Update", "a.Update", "child.Update",  //
                                 "a.Draw", "child.Draw", "b.Draw", "float.Draw"}));
    b->SetVisible(false);
    a->Alpha = 0;
    // Invisible, b drops out altogether. An alpha of 0 stops only the drawing, for a as well as
    // its child, and both are still updated.
    EXPECT_EQ(RunFrame(), (Steps{"a.Update", "child.Update", "float.Draw"}));
}

TEST_F(Components, TakeNoTouchesUnderAnotherForm) {
    const auto a = screen->AddComponent(MakePart(u"a"));
    const auto child = a->AddComponent(MakePart(u"child"));
    RunFrame();
    EXPECT_TRUE(child->registers && child->seenEnabled);
    app.forms_.Push(Make<Screen>());
    RunFrame();
    EXPECT_FALSE(child->registers || child->seenEnabled);
    EXPECT_TRUE(a->Enable && child->Enable);
    EXPECT_EQ(UIComponent::Current, nullptr);
}

TEST_F(Components, EndWithTheirLastContainer) {
    const auto a = MakePart(u"a"), other = MakePart(u"other"), child = MakePart(u"child");
    a->AddComponent(child);
    screen->AddComponent(a);
    screen->AddComponent(other);
    // a now sits in two containers, so leaving the screen doesn't dispose it yet.
    other->AddComponent(a);
    screen->RemoveComponent(a);
    EXPECT_FALSE(a->IsDispose());
    other->RemoveComponent(a);
    // Children go before their parent.
    EXPECT_EQ(steps, (Steps{"child.Dispose", "a.Dispose"}));
    EXPECT_TRUE(a->IsDispose() && other->Components.IsEmpty());
    EXPECT_EQ(screen->Components.Size(), 1);
    EXPECT_EQ(a->Form, nullptr);

    // The test's own reference keeps the part alive beyond the form. Form is a plain pointer, so
    // it has to be cleared down to the child when the form is destroyed.
    const auto orphan = MakePart(u"orphan");
    {
        const auto form = Make<Screen>();
        form->AddComponent(orphan)->AddComponent(child);
        EXPECT_EQ(child->Form, form.Get());
    }
    EXPECT_EQ(orphan->Form, nullptr);
    EXPECT_EQ(child->Form, nullptr);
}

TEST_F(Components, AreFoundByKindAndName) {
    const auto a = screen->AddComponent(MakePart(u"x"));
    const auto special = screen->AddComponent(MakePart<SpecialPart>(u"x"));
    const auto top = Make<Screen>();
    app.forms_.Push(top);
    EXPECT_EQ(top->GetComponent<Part>(), nullptr);
    // A floating part of a part belongs to the form, and every form finds it.
    const auto toast = a->AddComponent(MakePart<SpecialPart>(u"toast"), DisplayModes::Float);
    EXPECT_TRUE(a->Components.IsEmpty());
    EXPECT_EQ(top->GetComponent(u"toast"), toast);
    EXPECT_EQ(top->GetComponent<Part>(), toast);
    // A lookup by typeid wants the exact type. The toast is a SpecialPart, so it isn't found here,
    // though GetComponent<Part> accepts it.
    EXPECT_EQ(top->GetComponent(typeid(Part)), nullptr);

    EXPECT_EQ(screen->GetComponent<SpecialPart>(u"x"), special);
    EXPECT_EQ(screen->GetComponent(typeid(Part), u"x"), a);
    // Both parts named x and the floating toast, which belongs to this form.
    EXPECT_EQ(screen->GetComponents<Part>().size(), 3u);
    EXPECT_EQ(screen->GetComponents(typeid(SpecialPart)).size(), 2u);
}

TEST_F(Components, MayRemoveThemselvesWhileTheyRun) {
    const auto a = screen->AddComponent(MakePart(u"a"));
    const auto b = screen->AddComponent(MakePart(u"b"));
    RunFrame();
    // Each part leaves the list while the screen is walking through it, and the walk must neither
    // skip the other nor touch a part that is gone.
    a->PreUpdate = [&](UIComponent& c) { screen->RemoveComponent(c.shared_from_this()); };
    b->PreUpdate = [&](UIComponent&) { screen->RemoveComponent(b); };
    RunFrame();
    EXPECT_TRUE(screen->Components.IsEmpty());
}

TEST_F(Components, OutliveTheContainersThatTheyHaveLeft) {
    const auto child = MakePart(u"child");
    screen->AddComponent(MakePart(u"parent"))->AddComponent(child);
    // Nothing but the screen held the parent, so it ends here, while the test still holds the
    // child.
    screen->RemoveComponent(screen->GetComponent(u"parent"));
    child->Dispose();
    // The form of the first round is gone in the second, and the child must not reach for it when
    // it is added again.
    for (int i = 0; i < 2; i++) {
        const auto form = Make<Screen>();
        form->RemoveComponent(form->AddComponent(child));
        EXPECT_TRUE(form->Components.IsEmpty());
    }
}

}  // namespace
}  // namespace tarvex
