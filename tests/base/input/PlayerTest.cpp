/*
 * Plays scripts of touches, keys and wheel turns through a running app and compares what arrives
 * with a string. Player::Play() writes the script to a file, loads it into the host input and runs
 * frames; the surface notes touches on the form and raw finger motions on itself, while the form
 * notes keys as it updates. Host input and Canvas are shared between tests, so the fixture
 * releases everything and lifts the input guard before it starts.
 */
#include "base/app/forms/UIComponent.h"
#include "base/graphics/Offscreen.h"
#include "base/input/KInput.h"
#include "host/Files.h"
#include "host/sdl/InputEvents.h"
#include "tests/base/app/App.h"
#include "tests/support/CountAllocations.h"

namespace tarvex {
namespace {

/// A form with one button, which notes what reaches it.
class ButtonForm : public FormBase {
  public:
    ButtonForm() : FormBase(1) {}

    // The five areas share the id 1 and differ in their value, which is the digit in the notes: a
    // touch at x = 50 lies in the second strip, from 40 to 80, and gives "down1". From x = 200 on
    // there is no area.
    void Draw(Graphics& /*g*/) override {
        SurfaceBase& surface = *SurfaceManagerBase::CurrentSurface();
        for (int i = 0; i < 5; ++i) {
            surface.AddTouchComponent(1, 40 * i, 0, 40, 200, i,
                                      TouchOption::Create(flags)->Margin(1, 1, 1, 1));
        }
    }
    bool Update() override {
        Canvas& canvas = Canvas::GetInstance();
        // The repeat is asked before the double press, so a second press is noted as "select
        // select twice".
        for (const auto& [name, key] : {std::pair("up", Keys::Up), {"select", Keys::Select}}) {
            if (canvas.CheckKeyRepeat(key)) Note(name);
            if (canvas.CheckKeyDouble(key)) Note(std::string(name) + " twice");
        }
        if (canvas.CheckKeyPulse(Keys::Soft2)) Note("soft2");
        return true;
    }
    bool ProcessBackKey() override {
        Note("back");
        return true;
    }
    void Note(const std::string& what) { noted += (noted.empty() ? "" : " ") + what; }

    std::string noted;
    // Read again at each paint, so a test can change it between two calls of Play().
    int flags = TouchOption::FLAG_SAME_ID;
};

class FormSurface : public TestSurface {
  public:
    void OnTouchEvent(TouchEvent& e) override {
        // Indexed by the event type, so the order has to be that of the type numbers in
        // TouchEvent.
        static constexpr const char* kNames[] = {"down",      "up",     "enter", "leave", "move",
                                                 "click",     "lost",   "drag",  "grid",  "cell drag",
                                                 "cancelled", "pinch+", "pinch", "on",    "wheel"};
        // ON comes again in each cycle while a finger rests, so the notes would depend on the
        // number of frames.
        if (e.type != TouchEvent::TYPE_ON && e.type != TouchEvent::TYPE_ENTER)
            form->Note(kNames[e.type] + std::to_string(e.component->value));
    }
    void OnReceiveTouchEvent(const MotionEvent& evt) override {
        if (!motions.empty()) motions += ' ';
        for (const MotionEvent::Pointer& finger : evt.pointers) {
            // The action number picks the letter, so "du-c" has to keep the order down, up, move,
            // cancel.
            motions += "du-c"[finger.action] + std::to_string(finger.id);
        }
        TestSurface::OnReceiveTouchEvent(evt);
    }
    int GetMouseWheelMode() const override { return wheelMode; }

    Ref<ButtonForm> form;
    std::string motions;  // "d0 -0d1 u0-1": finger 0 goes down, then 1, then 0 is lifted
    int wheelMode = 0;
};

class Player : public testing::Test {
  protected:
    // The surface gets its form before any frame runs, as OnTouchEvent() uses it unchecked. The 15
    // frames let the pushed form settle before the first script.
    Player() {
        app_.surfaces_.GetSurfaceList().SetElementAt(surface_, 0);
        surface_->form = form_;
        host::input::ReleaseAll();
        Canvas::GetInstance().SetInputGuard(0);
        app_.Start();
        app_.forms_.Push(form_);
        for (int i = 0; i < 15; ++i) {
            Frame();
        }
    }

    void Frame() {
        // The host input has to begin the frame first, so that the app finds the input of this
        // frame.
        host::input::BeginFrame(240, 240, 1 / 30.f);
        app_.Frame();
    }

    /// What the form noted while the player did this.
    std::string Play(const std::string& script, int frames) {
        // Only the notes are cleared. A finger or key that one script leaves down is still down in
        // the next, which some tests build on.
        form_->noted.clear();
        host::files::Write("script.txt", script);
        host::input::LoadScript("script.txt");
        for (int i = 0; i < frames; ++i) {
            Frame();
        }
        return form_->noted;
    }

    TestApp app_;
    const Ref<FormSurface> surface_ = Make<FormSurface>();
    const Ref<ButtonForm> form_ = Make<ButtonForm>();
};

TEST_F(Player, TouchesAForm) {
    EXPECT_EQ(Play("1 tap 20 20\n", 8), "down0 click0 up0 leave0 lost0");
    EXPECT_EQ(Play("1 press 20 20\n3 move 30 60\n4 move 30 90\n6 release\n", 10),
              "down0 drag0 drag0 drag0 up0 leave0 lost0");
    EXPECT_EQ(Play("1 press 20 20\n3 move 220 60\n4 release\n", 8), "down0 leave0 lost0");
    // The digit after "pinch+" and "pinch" is the area's value, not an amount. Both fingers stay
    // between x = 40 and 80 and so on area 1.
    EXPECT_EQ(
        Play("1 press 50 50\n1 press 70 50 1\n3 move 48 50\n3 move 72 50 1\n4 move 45 50\n4 move 75 50 1\n"
             "6 release\n6 release 1\n",
             12),
        "down1 drag1 pinch+1 pinch1 drag1 pinch1 click1 up1 leave1 lost1");
}

TEST_F(Player, MovesSeveralFingers) {
    // A batch is sent when something changes, and it then lists resting fingers too: "-0u1" is
    // finger 1 lifted while finger 0 stays. Frames in which all fingers rest add nothing.
    const struct {
        const char *script, *motions;
    } kCases[] = {
        {"1 press 50 50\n4 move 55 50\n6 release\n", "d0 -0 u0"},
        {"1 press 50 50\n1 press 60 60 1\n1 press 70 70 2\n3 release\n3 release 1\n3 cancel 2\n",
         "d0d1d2 u0u1c2"},
        {"1 press 50 50\n2 move 55 50\n2 press 60 60 1\n4 move 57 50\n4 release 1\n5 release\n",
         "d0 -0d1 -0u1 u0"},
        {"1 press 50 50\n2 press 60 60 1\n4 move 70 60 1\n6 release\n7 release 1\n", "d0 -0d1 -0-1 u0-1 u1"},
    };
    for (const auto& test : kCases) {
        surface_->motions.clear();
        Play(test.script, 10);
        EXPECT_EQ(surface_->motions, test.motions);
    }
}

TEST_F(Player, PressesKeys) {
    // The key is held for 12 frames; the three notes are the press and two repeats.
    EXPECT_EQ(Play("1 keydown w\n13 keyup w\n", 16), "up up up");
    // Space and return both stand for Select, so the second key counts as a second press of the
    // first.
    EXPECT_EQ(Play("1 key space\n4 key return\n", 8), "select select select twice");
    EXPECT_EQ(Play("1 key escape\n", 4), "back");
    // With a second soft label, and once the form has come back to the front, escape arrives as
    // Soft2 and no longer as back.
    form_->SetSoftLabel(u"", u"戻る");
    app_.forms_.Push(Make<FormBase>(2));
    app_.forms_.Pop();
    Frame();
    EXPECT_EQ(Play("1 key escape\n", 4), "soft2");
}

TEST_F(Player, HoldsKeysBack) {
    Canvas& canvas = Canvas::GetInstance();
    canvas.SetInputGuard(200);  // 6 frames
    // The press in frame 1 falls within the guard and is lost; the one in frame 8 comes after it.
    EXPECT_EQ(Play("1 key up\n8 key up\n", 12), "up");
}

/// Keys go to the component in front; what it got is released there too.
TEST_F(Player, TypesIntoTheComponentInFront) {
    const auto popup = form_->AddComponent(Make<UIComponent>(u"popup"), DisplayModes::Float);
    popup->KeyInputMode = UIComponent::KeyInputModes::Modal;
    popup->Enable = true;
    EXPECT_EQ(&Canvas::GetInstance().GetFocusKeypad(), popup->Keypad());
    EXPECT_EQ(Play("1 keydown up\n", 3), "");
    EXPECT_TRUE(popup->Keypad()->GetKeypadState() & Keys::Up);
    // The popup goes while its key is still down. The form must not hear of that key, so the one
    // "up" comes from the press in frame 3.
    form_->RemoveComponent(popup);
    EXPECT_EQ(Play("1 keyup up\n3 key up\n", 6), "up");
}

TEST_F(Player, IsIgnoredUntilAllFingersAreLifted) {
    Play("1 press 20 20\n", 3);
    // The finger of the first script is still down. Its move and release give no events after
    // this, and the tap in frame 6 is the first to count.
    Canvas::GetInstance().ClearKeyBuffer();
    EXPECT_EQ(Play("1 move 25 25\n3 release\n6 tap 20 20\n", 12), "down0 click0 up0 leave0 lost0");
}

TEST_F(Player, TurnsTheWheel) {
    Play("1 tap 20 20\n", 8);  // where the mouse then stays
    EXPECT_EQ(Play("1 wheel 1\n", 4), "up");
    surface_->wheelMode = 2;
    EXPECT_EQ(Play("1 wheel 1\n", 4), "");
    // An area with this flag gets the wheel itself, though wheelMode is still 2. The notes show
    // the area's value and not the amount turned.
    form_->flags = TouchOption::FLAG_WHEEL;
    EXPECT_EQ(Play("1 wheel 1\n3 wheel -2\n", 6), "wheel0 wheel0");
}

TEST_F(Player, ZoomsAFormThatLaysOutATarget) {
    form_->flags = TouchOption::FLAG_WHEEL;
    Play("1 tap 20 20\n", 8);
    const auto target = Offscreen::CreateOffscreen(
        nullptr, nullptr, [](int& w, int& h, int&, int&) { w = h = 8; }, 0, 1);
    EXPECT_EQ(Play("1 wheel 1\n", 4), "up");
    // The flag alone still gave "up" above; once a target names the form as its owner, the same
    // turn reaches the area.
    target->LayoutOwner = form_.Get();
    EXPECT_NE(Play("1 wheel 1\n", 4).find("wheel"), std::string::npos);
}

TEST_F(Player, CostsNoMemoryWhileNothingChanges) {
    Play("1 press 20 20\n", 70);
    // The finger has rested for 70 frames by now, so what a new press allocates stays out of the
    // count, which covers a single frame.
    EXPECT_EQ(support::CountAllocations([this] { Frame(); }), 0);
    Play("1 release\n", 3);
}

TEST_F(Player, HasNoControllerButKeysOfTheGamesOwn) {
    constexpr int kCustom = 0x20001000;
    Canvas& canvas = Canvas::GetInstance();
    for (const int key : {kCustom, Canvas::KEY_A}) {
        canvas.KeyClick(key);
        canvas.DecideKeyState();
        EXPECT_TRUE(canvas.GetKeyPulse(key));
        // Both keys have a pulse, but CheckKeyPulse() lets only the custom one through.
        EXPECT_EQ(canvas.CheckKeyPulse(key), key == kCustom);
        Frame();
    }
}

TEST(TouchAreas, TakeAFlagAndABracedNumberForWhatTheyAre) {
    // A bool could also pass for a number, so it must set Active and leave Value at 0. In the same
    // way {8} has to become a list of arguments and not the flag 8.
    const auto answer = [](bool active) -> TouchValue { return active; };
    EXPECT_FALSE(answer(false).Active);
    EXPECT_TRUE(answer(true).Active);
    EXPECT_EQ(answer(true).Value, 0);
    const Ref<TouchOption> option = TouchOption::Create({8});
    EXPECT_EQ(option->args, std::vector{8});
    EXPECT_EQ(option->flag, 0);
}

}  // namespace
}  // namespace tarvex
