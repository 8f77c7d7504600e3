/*
 * Checks the tools that exist for developers, such as skipping time, choosing soft keys, stepping
 * a paused game and measuring with rectangles, and that several of them end with
 * Config::ENGINE_EDITOR. Input goes in as scripts or SDL events, frames are run, and the results
 * are read from Canvas, the forms or the picture. The switches are static and the settings are
 * stored, so the fixture turns the editor on at the start and resets them all at the end.
 */
#include "base/bridge/TarvexPlugin.h"
#include "base/port/time/TimeUtil.h"
#include "host/Settings.h"
#include "tests/base/app/Phone.h"

#include <SDL.h>

namespace tarvex {
namespace {

class Developer : public Phone {
  protected:
    explicit Developer(int width = 480, int height = 800) : Phone(width, height) {
        Config::ENGINE_EDITOR = true;
    }
    ~Developer() override {
        Config::ENGINE_EDITOR = Config::DEBUG = false;
        TimeUtil::TimeOffset = 0;
        host::settings::DeleteAll();
    }

    void HoldRight(bool down, int frames) {
        SDL_Event event{};
        event.type = down ? SDL_MOUSEBUTTONDOWN : SDL_MOUSEBUTTONUP;
        event.button.button = SDL_BUTTON_RIGHT;
        host::input::Collect(event);
        Frames(frames);
    }

    /// What the forms see of that.
    int KeysOf(const std::string& events) {
        // No frame runs here; the script is just loaded, so that the loop can look at the keys
        // after each single frame. A key that shows in any of the five frames is in the result.
        Play("0 " + events + "\n", 0);
        int keys = 0;
        for (int frame = 0; frame < 5; ++frame) {
            Frames(1);
            keys |= canvas_.GetKeyState();
        }
        return keys;
    }

    Canvas& canvas_ = Canvas::GetInstance();
};

TEST_F(Developer, SkipsAheadWithTheRightButton) {
    HoldRight(true, 6);  // too long for a click
    EXPECT_TRUE(canvas_.IsGameSkip() && canvas_.CheckKeyState(Canvas::KEY_4));
    HoldRight(false, 1);
    HoldRight(true, 1);
    EXPECT_FALSE(canvas_.IsTimeSkip());
    HoldRight(false, 1);
    EXPECT_FALSE(canvas_.IsGameSkip() || canvas_.CheckKeyState(Canvas::KEY_4));
    EXPECT_EQ(TimeUtil::TimeOffset, 0);

    // The press of one frame above counts as a click, and a hold that follows a click skips time,
    // where a first hold skips through the game.
    HoldRight(true, 22);
    EXPECT_TRUE(canvas_.IsTimeSkip());
    EXPECT_FALSE(canvas_.IsGameSkip() || canvas_.CheckKeyState(Canvas::KEY_4));
    // The steps add up to 19 + 10 = 29, or 1'740'000, over 21 of the 22 frames: the step grows
    // from 1 to 5 as the button stays down.
    EXPECT_EQ(TimeUtil::TimeOffset, (19 * 1 + 2 * 5) * 60'000);
    KeepPicture("time-skip");
    // The button is still held, so it is the new form that ends the skipping.
    app_.forms_.Push(Make<FormBase>(2));
    Frames(2);
    EXPECT_FALSE(canvas_.IsTimeSkip());

    Config::ENGINE_EDITOR = false;
    EXPECT_FALSE(canvas_.IsGameSkip());
    HoldRight(false, 1);
}

TEST_F(Developer, ChoosesTheSoftKeys) {
    // With the editor on, the first setting decides whether "z" is Select or Soft1, and paint mode
    // keeps the left shift key for itself. With the editor off, "z" is Select even though the
    // first setting is "off".
    const struct {
        bool editor;
        const char *meta, *paint, *key;
        int expected;
    } kCases[] = {
        {true, "on", "off", "z", Canvas::KEY_SELECT},  {true, "on", "off", "left_shift", Canvas::KEY_SOFT1},
        {true, "off", "off", "z", Canvas::KEY_SOFT1},  {true, "off", "on", "x", Canvas::KEY_SOFT2},
        {true, "on", "on", "left_shift", 0},           {true, "on", "on", "right_control", Canvas::KEY_SOFT2},
        {false, "off", "on", "z", Canvas::KEY_SELECT},
    };
    for (const auto& test : kCases) {
        Config::ENGINE_EDITOR = test.editor;
        host::settings::SetText("DEVCMD_METAKEY", test.meta);
        host::settings::SetText("DEVCMD_PAINTMODE", test.paint);
        EXPECT_EQ(KeysOf(std::string("key ") + test.key), test.expected)
            << test.meta << test.paint << test.key;
    }
}

TEST_F(Developer, AShiftKeyIsASoftKeyOnlyAlone) {
    Config::ENGINE_EDITOR = false;
    EXPECT_EQ(KeysOf("keydown left_shift\n3 keyup left_shift"), Canvas::KEY_SOFT1);
    EXPECT_EQ(KeysOf("key right_shift"), Canvas::KEY_SOFT2);
    // The other key comes a frame after shift and the result is still 0 over all frames, so the
    // soft key can't be given at the moment shift goes down.
    EXPECT_EQ(KeysOf("keydown left_shift\n1 key b\n3 keyup left_shift"), 0) << "a capital letter";
    EXPECT_EQ(KeysOf("keydown left_alt\n1 key left_shift\n3 keyup left_alt"), 0) << "another layout";
}

TEST_F(Developer, HasSoftKeysForTheLowerShoulderButtons) {
    Play("0 key f11\n", 1);
    EXPECT_TRUE(canvas_.CheckKeyState(Canvas::KEY_ZL));
    EXPECT_FALSE(canvas_.CheckKeyState(Canvas::KEY_ZR));
    // No frame runs in between, so the answer itself depends on this switch and not just the
    // reading of the key.
    Config::ENGINE_EDITOR = false;
    EXPECT_FALSE(canvas_.CheckKeyState(Canvas::KEY_ZL));
    Frames(2);
}

TEST_F(Developer, StopsTheGameOnlyOnPurpose) {
    Steps steps;
    app_.forms_.Push(Make<TestForm>("form", steps));
    Frames(3);
    const auto updatesOf = [&](const std::string& script) {
        steps.clear();
        Play(script, 5);
        return std::ranges::count(steps, "form.Update");
    };
    app_.forms_.SetPause(true);
    EXPECT_EQ(updatesOf(""), 0);
    // While the game is paused, this key lets a single update through.
    EXPECT_EQ(updatesOf("0 key keypad_plus\n"), 1);
    app_.forms_.SetPause(false);

    app_.HostFocus(false);
    EXPECT_EQ(updatesOf(""), 5) << "behind another window";
    app_.HostFocus(true);
    // Losing the focus stops the updates only after the game has opened a page itself.
    Canvas::OpenBrowser(u"https://example.org/");
    app_.HostFocus(false);
    EXPECT_EQ(updatesOf(""), 0) << "behind a page that it has opened";
    app_.HostFocus(true);
    EXPECT_GT(updatesOf(""), 0);
}

TEST_F(Developer, PlaysWithAController) {
    const std::string file = host::files::DataFolder() + "/engine_joystick.ini";
    // Spaces, both kinds of line end, a line without "=", a missing number and an odd one are
    // mixed in, and the entries for A and Num4 still have to work.
    host::files::Write(file, "A = 1\r\nnonsense\nUp=\nMode=3\n Num4 =2\nLeft=99\n");
    canvas_.LoadEditorPad();
    EXPECT_EQ(KeysOf("button a"), Canvas::KEY_SELECT);
    EXPECT_EQ(KeysOf("button b"), Canvas::KEY_4);
    EXPECT_EQ(KeysOf("button x"), 0);
    host::files::Remove(file);
    // Loading without the file has to drop the buttons of the first load.
    canvas_.LoadEditorPad();
    EXPECT_EQ(KeysOf("button a"), 0);
}

TEST_F(Developer, MeasuresWithRectangles) {
    Config::DEBUG = true;
    host::settings::SetText("DEVCMD_PAINTMODE", "on");
    const auto& rects = app_.surfaces_.GetPaintMode().Rects();
    // Two pixels are one unit here: the press is at (20, 30), and the move to x = 900 stops at the
    // edge, 240, which gives a width of 220. Shift stays down until the last script of this test.
    Play("0 keydown left_shift\n1 press 40 60\n2 move 900 200\n", 4);
    EXPECT_FALSE(surface_->IsTouch());
    Play("0 release\n", 2);
    ASSERT_EQ(rects.size(), 1u);
    EXPECT_EQ(PaintMode::GetPaintRect(rects[0]), Rect(20, 30, 220, 70)) << "units, and inside the surface";

    // The corner is at pixel (40, 200), so a press close by takes hold of it instead of starting a
    // second rectangle. It goes to (50, 150) in units while the upper right corner stays.
    Play("0 press 42 204\n1 move 100 300\n3 release\n", 5);  // its lower left corner
    ASSERT_EQ(rects.size(), 1u);
    EXPECT_EQ(PaintMode::GetPaintRect(rects[0]), Rect(50, 30, 190, 120));
    KeepPicture("paint-mode");
    EXPECT_EQ(At(99, 200), Graphics::GetColorOfRGB(255, 0, 0));

    // Shift is up again before the tap, so the tap must not begin a new rectangle.
    Play("0 click right 1 1\n2 keyup left_shift\n3 tap 9 9\n", 6);
    EXPECT_TRUE(rects.empty());
}

struct BezellessPhone : Developer {
    BezellessPhone() : Developer(2436, 1125) {}
};

TEST_F(BezellessPhone, IsImitatedWithItsHousingOnEitherSide) {
    constexpr int kBlack = Graphics::GetColorOfRGB(0, 0, 0);
    Frames(1);
    KeepPicture("cut-out");
    EXPECT_EQ(At(30, 560), kBlack);
    // A tap on the housing moves it to the other side, so the place that was black is painted now.
    // The second tap, near the right edge, brings it back.
    Play("0 tap 30 560\n", 3);
    EXPECT_EQ(TarvexPlugin::GetSensorHousing(), Alignment::Right);
    EXPECT_NE(At(30, 560), kBlack);
    Play("0 tap 2400 560\n", 3);
    EXPECT_EQ(TarvexPlugin::GetSensorHousing(), Alignment::Left);
    Config::ENGINE_EDITOR = false;
    EXPECT_FALSE(TarvexPlugin::IsBezelless());
}

}  // namespace
}  // namespace tarvex
