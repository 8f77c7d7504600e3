/*
 * Plays the game with random input and fails the trial when an error escapes a frame or a screen
 * has no way out. Act draws an action by weight; most actions write a short script of numbered
 * frames, which Run feeds to the game and plays to its end. Frames steps the program and throws
 * Quit once it is over, so callers must expect that from nearly every method. Leave finds the way
 * back from any screen, and both Pass and OpenMenu build on it.
 */
#include "tests/game/rough/Monkey.h"

#include "base/app/IApplication.h"
#include "base/input/TouchComponent.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/screens/main/GameForm.h"
#include "game/screens/shelf/SubFormChipProductSetting.h"
#include "game/shell/GameView.h"
#include "host/Display.h"
#include "host/Program.h"
#include "host/sdl/Screen.h"
#include "tests/game/rough/Trial.h"

namespace game::rough {
namespace {

constexpr int kPatience = 8000;  // frames

constexpr const char* kKeys[] = {
    "return", "return", "return", "up",        "down",   "down",    "left", "right",
    "escape", "space",  "tab",    "backspace", "delete", "page_up", "z",    "x",
    "q",      "e",      "w",      "a",         "s",      "d",       "0",    "1",
    "5",      "f1",     "f2",     "page_down", "home",   "end",     "c",    "left_shift"};

std::string Line(int frame, const std::string& event) {
    return std::to_string(frame) + " " + event + "\n";
}

// Finger 0 is left out of the script: a press with finger 1 reads "1 press 30 40 1", one with
// finger 0 "1 press 30 40".
std::string Line(int frame, const std::string& event, const Point& at, int finger = 0) {
    return Line(frame, event + " " + std::to_string(at.X) + " " + std::to_string(at.Y) +
                           (finger ? " " + std::to_string(finger) : ""));
}

/// A shelf that a lesson has opened is left only by selling something on it.
bool IsInTutorial() {
    return (support::Game::Top<GameForm>() || support::Game::Top<SubFormChipProductSetting>()) &&
           PlayerData::GetInstance().flg_game.Has(PlayerData::GAME_TUTORIAL);
}

}  // namespace

std::string Monkey::TopName() {
    const Ref<FormBase> top = FormManager::GetInstance().GetTopForm();
    return top ? top->ClassName().ToUtf8() : "nothing";
}

bool Monkey::IsAtTitle() {
    return support::Game::Top() == AppData::GetInstance().frmTitle_;
}

bool Monkey::IsPlaying() {
    return support::Game::Top<GameForm>() && GameForm::GetInstance().InState(GameForm::STATE_MAIN);
}

void Monkey::Frames(int count) {
    for (int i = 0; i < count; ++i) {
        const bool running = host::program::Step();
        // This comes before the check for the end, so an error in the very last frame isn't
        // mistaken for quitting.
        if (host::program::HasFailed() || IApplication::FailedPaints > 0) Fail("an error escaped a frame");
        if (!running || IApplication::GetCurrentApp()->IsTermination()) throw Quit();
        screensSeen.insert(TopName());
    }
}

void Monkey::Act() {
    static constexpr struct {
        int weight;
        void (Monkey::*act)();
    } kActions[] = {{90, &Monkey::TapArea}, {14, &Monkey::TapAnywhere}, {24, &Monkey::TapTwice},
                    {2, &Monkey::Hold},     {10, &Monkey::Drag},        {5, &Monkey::TwoFingers},
                    {5, &Monkey::Wheel},    {28, &Monkey::Key},         {2, &Monkey::HoldKey},
                    {2, &Monkey::Type},     {4, &Monkey::OtherButton},  {6, &Monkey::SoftKey},
                    {2, &Monkey::Resize},   {6, &Monkey::Wait}};
    int total = 0;
    for (const auto& action : kActions)
        total += action.weight;
    // The weights add up to 200, so 90 of 200 lots tap an area. Lot 100 is 10 after the first
    // action and below 0 after the second, which makes it TapAnywhere.
    int lot = Below(total);
    for (const auto& action : kActions) {
        if ((lot -= action.weight) < 0) return (this->*action.act)();
    }
}

void Monkey::Leave() {
    const int start = host::program::TotalFrames();
    // A lesson and the title count as arrived too, so callers that need the store have to check
    // IsPlaying themselves.
    while (!IsPlaying() && !IsInTutorial() && !IsAtTitle()) {
        if (host::program::TotalFrames() > start + kPatience) {
            game_.Shot(std::filesystem::temp_directory_path() / "no-way-out.png");
            Fail("there is no way out of " + TopName());
        }
        // If the back key shows, it is pushed three times in four. The rest is left to chance, for
        // screens that it doesn't close.
        if (TfSoftLabel::MODORU.IsShow() && Below(4) > 0) {
            TfSoftLabel::MODORU.Push();
            Frames(3);
        } else if (Below(3) == 0) {
            Run(Line(1, Below(4) == 0 ? "key escape" : "key return"), 3);
        } else {
            Below(4) == 0 ? TapAnywhere() : TapArea();
        }
    }
}

void Monkey::Pass(int steps) {
    // The way is cleared before the first step and after each one, since a step may open a screen.
    // At the title or in a lesson the time stops early.
    for (Leave(); steps > 0 && IsPlaying(); --steps) {
        GameForm::GetInstance().Update();
        // Updating directly paints nothing, so a real frame is run every 200 steps.
        if (steps % 200 == 0) Frames(1);
        Leave();
    }
}

void Monkey::OpenMenu() {
    for (int tries = 0; tries < 50; ++tries) {
        Leave();
        // Here the method returns without a menu, as there is none to open at the title or in a
        // lesson.
        if (!IsPlaying() || IsInTutorial()) return;
        if (TfSoftLabel::MENU.IsShow()) TfSoftLabel::MENU.Push();
        Frames(3);
        if (TopName() == "SubFormGameMenu") return;
    }
    Fail("the menu doesn't open");
}

// --- Places ------------------------------------------------------------------------------------------------

Point Monkey::AnyPixel() {
    return {Below(host::display::Width()), Below(host::display::Height())};
}

Point Monkey::AimedPixel() {
    const TfGameView& view = Checked(TfGameView::GetInstance());
    if (view.GetComponentLength() == 0) return AnyPixel();
    const TouchComponent& area = *view.GetComponent(Below(view.GetComponentLength()));
    // From the canvas's units to pixels of the window: at a ratio of 100, a window 960 wide and a
    // canvas of 480 give 2.
    const float scale = IApplication::GetCurrentApp()->GetScaleRatio() / 100.0f * host::display::Width() /
                        Canvas::GetInstance().GetWidth();
    const auto along = [&](int origin, int from, int length, int end) {
        // The half aims at the middle of a unit: origin 0, area from 10, lot 5 and scale 2 give
        // 31. An empty area counts as one unit wide, and the clamp keeps areas that stick out
        // within the window.
        return std::clamp(ToInt(origin + (from + Below(std::max(length, 1)) + 0.5f) * scale), 0, end - 1);
    };
    return {along(view.GetX(), area.x, area.width, host::display::Width()),
            along(view.GetY(), area.y, area.height, host::display::Height())};
}

// --- Actions -----------------------------------------------------------------------------------------------

void Monkey::Run(const std::string& script, int frames) {
    game_.Input(script);
    Frames(frames);
}

void Monkey::TapArea() {
    Run(Line(1, "tap", AimedPixel()), 2 + Below(4));
}

void Monkey::TapAnywhere() {
    Run(Line(1, "tap", AnyPixel()), 2 + Below(3));
}

/// Most lists choose a row at the second touch.
void Monkey::TapTwice() {
    const Point at = AimedPixel();
    // The second tap falls in frame 3 to 5 at the very same pixel, and the script runs on for two
    // frames after it.
    const int second = 3 + Below(3);
    Run(Line(1, "tap", at) + Line(second, "tap", at), second + 2);
}

void Monkey::Hold() {
    const int end = 5 + Below(30);
    // One time in four the touch is cancelled instead of released.
    Run(Line(1, "press", AimedPixel()) + Line(end, Below(4) ? "release" : "cancel"), end + 1);
}

void Monkey::Drag() {
    const Point from = AimedPixel(), to = AnyPixel();
    const int steps = 1 + Below(6);
    std::string script = Line(1, "press", from);
    // Each frame brings an equal share of the way, and the last one arrives: from 0 to 90 in 3
    // steps the finger is at 30, 60 and 90. The release follows a frame later.
    for (int i = 1; i <= steps; ++i)
        script += Line(1 + i, "move", from + (to - from) * i / steps);
    Run(script + Line(steps + 2, "release"), steps + 3);
}

/// A pinch, or two buttons at once.
void Monkey::TwoFingers() {
    std::string script;
    const bool moves = Below(2);
    for (int finger = 0; finger < 2; ++finger) {
        // Each finger presses in frame 1 or 2, moves in 3 or 4 and releases in 5 or 6, so the
        // order holds while the two fingers may fall in the same frame or not. Seven frames cover
        // the last release.
        script += Line(1 + Below(2), "press", AimedPixel(), finger);
        if (moves) script += Line(3 + Below(2), "move", AnyPixel(), finger);
        script += Line(5 + Below(2), "release " + std::to_string(finger));
    }
    Run(script, 7);
}

void Monkey::Wheel() {
    Run(Line(1, "wheel " + std::to_string(OneOf(std::array{-20, -3, -1, 1, 3, 20}))), 2);
}

/// Now and then in the same frame as another key or a touch.
void Monkey::Key() {
    std::string script = Line(1, std::string("key ") + OneOf(kKeys));
    // Half of these second events fall in frame 1 together with the first key, the others one
    // frame later.
    if (Below(6) == 0) script += Line(1 + Below(2), std::string("key ") + OneOf(kKeys));
    if (Below(6) == 0) script += Line(1 + Below(2), "tap", AimedPixel());
    Run(script, 3);
}

void Monkey::HoldKey() {
    const std::string key = OneOf(kKeys);
    const int end = 5 + Below(25);
    Run(Line(1, "keydown " + key) + Line(end, "keyup " + key), end + 1);
}

void Monkey::Type() {
    // Accents and wide letters, markup, characters beyond 16 bits, format signs and a long word,
    // each of which text handling may trip over.
    constexpr const char* kTexts[] = {"a",   "Ünï ｗ",   "<br><c=1>",
                                      "😀𠮷", "%s\\n,\"", "WWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWW"};
    Run(Line(1, std::string("text ") + OneOf(kTexts)), 2);
}

void Monkey::OtherButton() {
    constexpr const char* kButtons[] = {"a", "b", "x", "y", "l", "r", "up", "down", "plus", "minus"};
    Run(Below(2) ? Line(1, std::string("button ") + OneOf(kButtons))
                 : Line(1, Below(3) ? "click right" : "click middle", AnyPixel()),
        3);
}

void Monkey::SoftKey() {
    // This goes straight to the canvas and not through a script, so the key is clicked before the
    // next frame begins.
    Canvas::GetInstance().KeyClick(Below(2) ? Canvas::KEY_SOFT1 : Canvas::KEY_SOFT2);
    Frames(2);
}

void Monkey::Resize() {
    constexpr int kLeast = host::display::kLeastSide;
    constexpr Size kSizes[] = {{480, 854},       {854, 480},     {1920, 1080},
                               {kLeast, kLeast}, {kLeast, 1400}, {2000, kLeast}};
    // Half the time one of the listed shapes, otherwise any size from the least side upwards, so
    // no window is smaller than allowed.
    const Size size = Below(2) ? OneOf(kSizes) : Size(kLeast + Below(1200), kLeast + Below(1000));
    host::display::Open(size.Width, size.Height, true);
    Frames(1 + Below(12));
}

/// In the store, hours pass unpainted, so that the calendar brings its screens.
void Monkey::Wait() {
    // Unlike Pass, this stops at the first screen that opens and leaves it there for the next
    // action to meet.
    for (int steps = Below(3000); steps > 0 && IsPlaying(); --steps)
        GameForm::GetInstance().Update();
    Frames(1 + Below(12));
}

}  // namespace game::rough
