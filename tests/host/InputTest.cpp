/*
 * Feeds touches, keys, mouse and text into the input module, by script or as SDL events, and
 * checks what each following frame reports. Events are queued first and become visible when a
 * frame begins; some wait for a later frame so that a press and its release are both seen. Sources
 * count y from the top, while the module reports it from the bottom of a screen 200 wide and 100
 * high. The module's state is shared by all tests, so the fixture brings it to rest before each
 * one.
 */
#include "host/Input.h"

#include "host/Error.h"
#include "host/Files.h"
#include "host/sdl/InputEvents.h"

#include <SDL.h>
#include <gmock/gmock.h>

namespace host::input {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

void Frame() {
    BeginFrame(200, 100, 0.02f);
}

// "id:phase@x,y" for each touch.
std::vector<std::string> Seen() {
    // The number of the phase picks the letter, so the string must keep the order of the enum.
    std::vector<std::string> seen;
    for (const Touch& touch : Touches())
        seen.push_back(std::to_string(touch.id) + ":" + "BMSEC"[static_cast<int>(touch.phase)] + "@" +
                       std::to_string(static_cast<int>(touch.x)) + "," +
                       std::to_string(static_cast<int>(touch.y)));
    return seen;
}

class InputTest : public testing::Test {
  protected:
    InputTest() {
        // Letting go takes effect over the following frames, so frames are run until nothing is
        // held. The last one clears the releases that would still be reported.
        ReleaseAll();
        while (!Touches().empty() || IsAnyHeld())
            Frame();
        Frame();
    }

    // Frame numbers in the script count from here: the first frame begun after loading is 0.
    static void Play(std::string_view script) {
        files::Write("script.txt", script);
        LoadScript("script.txt");
    }
};

TEST_F(InputTest, ScriptedFingersGoThroughTheirPhases) {
    Play(
        "# comment\n\n"
        "0 tap 10 20\n"
        "2 press 10 20 1\n"
        "2 press 50 60 2\n"
        "3 move 15 10 1\n"
        "4 release 1\r\n"
        "5 cancel 2\n");
    // Heights are turned over, so 20 from the top becomes 100 - 20 = 80. A tap is pressed in its
    // own frame and released in the next.
    const std::vector<std::vector<std::string>> kFrames = {{"0:B@10,80"},
                                                           {"0:E@10,80"},
                                                           {"1:B@10,80", "2:B@50,40"},
                                                           {"1:M@15,90", "2:S@50,40"},
                                                           {"1:E@15,90", "2:S@50,40"},
                                                           {"2:C@50,40"},
                                                           {}};
    for (const auto& expected : kFrames) {
        Frame();
        EXPECT_EQ(Seen(), expected);
        // Touch 0 doubles as the left mouse button; scripted fingers 1 and 2 leave the mouse
        // alone.
        EXPECT_EQ(IsMouseHeld(0), expected == kFrames[0]);
        EXPECT_EQ(IsMouseReleased(0), expected == kFrames[1]);
    }
}

TEST_F(InputTest, ScriptedKeysAreHeldForAFrameAtLeast) {
    // A key may also be given by number: 304 releases left_shift. Spaces before the text are
    // skipped, those within it are kept.
    Play(
        "0 key a\n"
        "0 text  こんにちは 世界\n"
        "1 wheel -2\n"
        "1 keydown left_shift\n"
        "1 keydown f3\n"
        "1 keydown keypad_5\n"
        "3 keyup 304\n"
        "3 button l\n"
        "3 click middle 5 5\n");
    Frame();
    EXPECT_TRUE(IsKeyPressed('a') && IsKeyHeld('a') && !IsKeyReleased('a') && IsAnyHeld());
    EXPECT_EQ(TypedText(), "");  // waits behind the key's release
    Frame();
    EXPECT_TRUE(!IsKeyPressed('a') && !IsKeyHeld('a') && IsKeyReleased('a'));
    EXPECT_EQ(TypedText(), "こんにちは 世界");
    EXPECT_EQ(Wheel().y, -2);
    EXPECT_TRUE(IsKeyHeld(key::LeftShift) && IsKeyHeld(key::F1 + 2) && IsKeyHeld(key::Keypad0 + 5));
    Frame();
    EXPECT_EQ(TypedText(), "");
    EXPECT_EQ(Wheel().y, 0);
    EXPECT_TRUE(IsKeyHeld(key::LeftShift) && !IsKeyPressed(key::LeftShift));
    Frame();
    EXPECT_TRUE(IsKeyReleased(key::LeftShift));
    EXPECT_TRUE(IsButtonPressed(Button::L));
    Frame();
    // The click is scripted for frame 3 but shows in frame 4, since it waits behind the release of
    // the button pressed in that frame. The middle button is number 2 and makes no touch.
    EXPECT_TRUE(IsMousePressed(2) && !IsMousePressed(0));
    EXPECT_THAT(Touches(), IsEmpty());
    // Codes outside the range of keys count as not held.
    EXPECT_FALSE(IsKeyHeld(-1) || IsKeyHeld(100'000));
}

TEST_F(InputTest, AScriptThatMakesNoSenseIsRefused) {
    // Among these are missing and surplus arguments, a negative frame and unknown names. They are
    // refused on loading, before any frame has run.
    for (const char* line : {"tap 1 2", "1 tap 1", "1 press 1 2 x", "1 jump", "1 key no_such_key", "-1 key a",
                             "1 key f16", "1 key a b", "1 click up 1 2", "1 answer", "1 tap 1 2 3 4"}) {
        EXPECT_THROW(Play(std::string("0 key a\n") + line + "\n"), Error) << line;
    }
    EXPECT_THROW(LoadScript("missing.txt"), Error);
}

void Mouse(std::uint32_t type, int button, int x, int y) {
    SDL_Event event{};
    event.type = type;
    if (type == SDL_MOUSEMOTION) {
        event.motion.x = x;
        event.motion.y = y;
    } else {
        event.button.button = static_cast<std::uint8_t>(button);
        event.button.x = x;
        event.button.y = y;
    }
    EXPECT_TRUE(Collect(event));
}

// SDL gives finger positions as fractions of the window, so 0.25 across is 50 of 200.
void Finger(std::uint32_t type, SDL_FingerID id, float x, float y) {
    SDL_Event event{};
    event.tfinger.type = type;
    event.tfinger.fingerId = id;
    event.tfinger.x = x;
    event.tfinger.y = y;
    EXPECT_TRUE(Collect(event));
}

TEST_F(InputTest, TakesLongCompositions) {
    SDL_Event event{};
    event.type = SDL_TEXTEDITING_EXT;
    // Twenty letters of three bytes make 60 bytes, more than the 32 that SDL's ordinary editing
    // event can carry.
    const std::string text = "にほんごのながいぶんしょうをへんかんする";
    // The receiver of this event has to release its text with SDL_free, so it gets a copy of its
    // own from SDL_strdup.
    event.editExt.text = SDL_strdup(text.c_str());
    EXPECT_TRUE(Collect(event));
    Frame();
    EXPECT_EQ(Composition(), text);
    // The composition ends at once, without waiting for a frame.
    StopText();
    EXPECT_FALSE(IsComposing());
}

TEST_F(InputTest, TheMouseIsAFinger) {
    Mouse(SDL_MOUSEMOTION, 0, 5, 5);
    Frame();
    EXPECT_THAT(Seen(), IsEmpty());
    EXPECT_EQ(input::Mouse().y, 95);
    EXPECT_TRUE(IsPointedByMouse());

    // Two clicks within one frame are seen one after the other.
    for (const int x : {10, 20}) {
        Mouse(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, x, 30);
        Mouse(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT, x, 30);
    }
    // Four events arrived together and are spread over four frames, or the two clicks would merge
    // or vanish.
    for (const char* expected : {"0:B@10,70", "0:E@10,70", "0:B@20,70", "0:E@20,70"}) {
        Frame();
        EXPECT_THAT(Seen(), ElementsAre(expected));
    }
    Frame();
    // The right button is number 1 and, unlike the left one, makes no touch.
    Mouse(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_RIGHT, 10, 30);
    Frame();
    EXPECT_THAT(Seen(), IsEmpty());
    EXPECT_TRUE(IsMousePressed(1));
}

TEST_F(InputTest, TheFirstFingerIsTheMouse) {
    // SDL's ids are replaced by small ones in order of arrival: 900 becomes 0 and 901 becomes 1.
    Finger(SDL_FINGERDOWN, 900, 0.25f, 0.5f);
    Finger(SDL_FINGERDOWN, 901, 0.5f, 0.5f);
    Frame();
    EXPECT_THAT(Seen(), ElementsAre("0:B@50,50", "1:B@100,50"));
    EXPECT_TRUE(IsMousePressed(0));
    // The finger moves from (50, 50) to (100, 75). Moving up on the screen gives a positive dy.
    Finger(SDL_FINGERMOTION, 900, 0.5f, 0.25f);
    Frame();
    EXPECT_THAT(Seen(), ElementsAre("0:M@100,75", "1:S@100,50"));
    EXPECT_EQ(Touches()[0].dx, 50);
    EXPECT_EQ(Touches()[0].dy, 25);
    EXPECT_EQ(input::Mouse().x, 100);
    EXPECT_FALSE(IsPointedByMouse());
    // Fingers let go this way are reported as cancelled, not ended, at their last positions.
    ReleaseAll();
    Frame();
    EXPECT_THAT(Seen(), ElementsAre("0:C@100,75", "1:C@100,50"));
    EXPECT_FALSE(IsMouseHeld(0));
}

}  // namespace
}  // namespace host::input
