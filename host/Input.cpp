/*
 * Gathers input from the window system and from a script into one queue, and once a frame turns it
 * into state that can be polled. Collect translates SDL events and appends them; BeginFrame adds
 * the script's events for the frame and applies the queue in order. An event that would hide a
 * change made in this frame stops the queue, so a quick press and its release are seen in two
 * frames. The polling functions read the shared `state`. PlayMouse writes to it directly, so it
 * belongs after BeginFrame.
 */
#include "host/Input.h"

#include "host/Dialogs.h"
#include "host/Error.h"
#include "host/Files.h"
#include "host/Log.h"
#include "host/sdl/InputEvents.h"
#include "host/sdl/Notices.h"
#include "host/sdl/Screen.h"

#include <SDL.h>

#include <bitset>
#include <charconv>
#include <deque>
#include <map>
#include <sstream>
#include <utility>

namespace host::input {
namespace {

constexpr int kMouseButtons = 3;
constexpr int kMouseFinger = 0;  // this finger and the left mouse button are one

// One thing that happened, whoever told of it: the window system or the script. Positions count from the top
// left.
struct Event {
    // The order counts: while the mouse is played, Apply drops every kind up to and including
    // Wheel.
    enum class Kind {
        TouchBegin,
        TouchMove,
        TouchEnd,
        TouchCancel,
        MouseDown,  // not the left button
        MouseUp,
        Wheel,  // the last of the mouse and the fingers
        KeyDown,
        KeyUp,
        Text,
        Compose,
        ButtonDown,
        ButtonUp,
        Answer,
    };
    Kind kind;
    int code = 0;  // finger, mouse button, key or controller button
    float x = 0, y = 0;
    bool isRelative = false;  // x, y are parts of the window's size
    std::string text{};
};
using Kind = Event::Kind;

// Keys and buttons: what is held, and what changed in this frame.
template <int Count>
struct Switches {
    std::bitset<Count> held, pressed, released;

    // False when this one already changed in this frame: the rest has to wait for the next.
    bool Set(int code, bool isDown) {
        // A code out of range or a switch already in that state needs no change. So releases can
        // be sent without checking what is held.
        if (code < 0 || code >= Count || held[code] == isDown) return true;
        // A key that goes down and up within one frame shows as pressed and held now; its release
        // is refused here and goes through after the next BeginFrame.
        if (pressed[code] || released[code]) return false;
        held[code] = isDown;
        (isDown ? pressed : released)[code] = true;
        return true;
    }
    void BeginFrame() {
        pressed.reset();
        released.reset();
    }
};

struct InputState {
    int width = 0, height = 0;
    float seconds = 0;  // since the last frame
    std::deque<Event> waiting;
    // A multimap keeps entries of the same frame in the order they were added, which tap and click
    // rely on.
    std::multimap<int, Event> script;  // by frame
    int frame = 0;                     // of the script

    // A touch that is over stays for the rest of its frame, so that its last phase can be polled;
    // the next BeginFrame removes it.
    std::vector<Touch> touches;
    Switches<kMouseButtons> mouse;
    Position mousePosition{0, 0}, wheel{0, 0};
    bool isMousePlayed = false, isPlayedByKeys = false, isPointedByMouse = false;
    Switches<key::Count> keys;
    std::string typed, composition;
    SDL_Rect textPlace{};
    Switches<static_cast<int>(Button::Count)> buttons;
    std::map<SDL_JoystickID, SDL_GameController*> controllers;
    std::map<std::int64_t, int> fingers;  // the window system's id → ours

    Position FromBottom(const Event& event) const {
        // In a window 720 high, a relative y of 0.25 becomes 180 from the top and 540 from the
        // bottom.
        const float x = event.isRelative ? event.x * static_cast<float>(width) : event.x;
        const float y = event.isRelative ? event.y * static_cast<float>(height) : event.y;
        return {x, static_cast<float>(height) - y};
    }
    Touch* FindTouch(int id) {
        const auto found =
            std::find_if(touches.begin(), touches.end(), [&](const Touch& t) { return t.id == id; });
        return found == touches.end() ? nullptr : &*found;
    }
};

InputState state;

template <std::size_t Count>
bool Test(const std::bitset<Count>& set, int index) {
    // Callers may ask for any code, and the bitset's operator[] doesn't check its bounds.
    return index >= 0 && index < static_cast<int>(Count) && set[static_cast<std::size_t>(index)];
}

bool IsOver(const Touch& touch) {
    return touch.phase == Phase::Ended || touch.phase == Phase::Cancelled;
}

// --- From collected events to what is polled ---------------------------------------------------------------

bool BeginTouch(int id, Position at) {
    // A second begin of a held touch is dropped. If the touch is over but still listed, the begin
    // is refused and waits until BeginFrame has removed it.
    if (const Touch* touch = state.FindTouch(id)) return !IsOver(*touch);  // an ended one is still to be seen
    state.touches.push_back({id, at.x, at.y, 0, 0, 0, Phase::Began});
    state.isPlayedByKeys = false;
    if (id == kMouseFinger) {
        // The result can be ignored: button 0 changes only together with this touch, and a release
        // in this frame would have left an ended touch, caught above.
        state.mouse.Set(0, true);
        state.mousePosition = at;
    }
    return true;
}

void MoveTouch(int id, Position at) {
    if (id == kMouseFinger) state.mousePosition = at;
    Touch* touch = state.FindTouch(id);
    if (!touch) state.isPointedByMouse = true;  // only a mouse moves while it is up
    if (!touch || IsOver(*touch)) return;
    // Several moves in one frame add up: from 10 to 13 to 18 gives a dx of 8.
    touch->dx += at.x - touch->x;
    touch->dy += at.y - touch->y;
    touch->x = at.x;
    touch->y = at.y;
    // A touch that began in this frame stays Began even if it moves, so that its start isn't
    // missed; the way it went is still in dx and dy.
    if (touch->phase == Phase::Stationary && (touch->dx != 0 || touch->dy != 0)) touch->phase = Phase::Moved;
}

bool EndTouch(int id, Phase phase) {
    Touch* touch = state.FindTouch(id);
    if (!touch || IsOver(*touch)) return true;
    // The end would overwrite Began before it could be polled. The next BeginFrame makes the touch
    // Stationary, and then the end goes through.
    if (touch->phase == Phase::Began) return false;
    touch->phase = phase;
    if (id == kMouseFinger) state.mouse.Set(0, false);
    return true;
}

// False when the event contradicts what this frame already shows; it and all after it then wait for the next
// frame.
bool Apply(const Event& event) {
    // Dropped, not kept waiting, so that these events neither disturb the played mouse nor pile up
    // behind it.
    if (state.isMousePlayed && event.kind <= Kind::Wheel) return true;
    switch (event.kind) {
        case Kind::TouchBegin: {
            const Position at = state.FromBottom(event);
            if (event.isRelative) state.isPointedByMouse = false;  // a real finger
            // When CloseNotice returns true, the touch is used up and doesn't begin; its end then
            // finds no touch and changes nothing.
            return dialogs::CloseNotice(at.x, at.y) || BeginTouch(event.code, at);
        }
        case Kind::TouchMove:
            MoveTouch(event.code, state.FromBottom(event));
            return true;
        case Kind::TouchEnd:
            return EndTouch(event.code, Phase::Ended);
        case Kind::TouchCancel:
            return EndTouch(event.code, Phase::Cancelled);
        case Kind::MouseDown:
            state.mousePosition = state.FromBottom(event);
            return state.mouse.Set(event.code, true);
        case Kind::MouseUp:
            return state.mouse.Set(event.code, false);
        case Kind::Wheel:
            state.wheel.x += event.x;
            state.wheel.y += event.y;
            return true;
        case Kind::KeyDown:
            state.isPlayedByKeys = true;
            return dialogs::CloseNotice(event.code) || state.keys.Set(event.code, true);
        case Kind::KeyUp:
            return state.keys.Set(event.code, false);
        case Kind::Text:
            state.typed += event.text;
            return true;
        case Kind::Compose:
            // Replaced, not appended, and kept across frames until another Compose event or
            // StopText; typed text lasts for one frame.
            state.composition = event.text;
            return true;
        case Kind::ButtonDown:
            return state.buttons.Set(event.code, true);
        case Kind::ButtonUp:
            return state.buttons.Set(event.code, false);
        case Kind::Answer:
            dialogs::AddAnswer(event.code);
            return true;
    }
    return true;
}

// --- The window system's events ----------------------------------------------------------------------------

int KeyCode(SDL_Keycode code) {
    // SDL codes below 128 are the ASCII characters and stay as they are. Most special keys have
    // very large codes that couldn't index `keys`, so they are mapped to the numbers in `key`.
    if (code >= 0 && code < 128) return code;
    if (code >= SDLK_F1 && code <= SDLK_F12) return key::F1 + (code - SDLK_F1);
    // SDL numbers F13 to F15 apart from F1 to F12, but here they follow on: F14 gives key::F1 +
    // 13, the same as "f14" in a script.
    if (code >= SDLK_F13 && code <= SDLK_F15) return key::F1 + 12 + (code - SDLK_F13);
    // In SDL the keypad's 0 comes after its 9, so it has a case of its own below. Keypad 5 gives
    // Keypad0 + 1 + 4.
    if (code >= SDLK_KP_1 && code <= SDLK_KP_9) return key::Keypad0 + 1 + (code - SDLK_KP_1);
    switch (code) {
        case SDLK_KP_0:
            return key::Keypad0;
        case SDLK_KP_PERIOD:
            return key::KeypadPeriod;
        case SDLK_KP_DIVIDE:
            return key::KeypadDivide;
        case SDLK_KP_MULTIPLY:
            return key::KeypadMultiply;
        case SDLK_KP_MINUS:
            return key::KeypadMinus;
        case SDLK_KP_PLUS:
            return key::KeypadPlus;
        case SDLK_KP_ENTER:
            return key::KeypadEnter;
        case SDLK_UP:
            return key::Up;
        case SDLK_DOWN:
            return key::Down;
        case SDLK_RIGHT:
            return key::Right;
        case SDLK_LEFT:
            return key::Left;
        case SDLK_INSERT:
            return key::Insert;
        case SDLK_HOME:
            return key::Home;
        case SDLK_END:
            return key::End;
        case SDLK_PAGEUP:
            return key::PageUp;
        case SDLK_PAGEDOWN:
            return key::PageDown;
        case SDLK_RSHIFT:
            return key::RightShift;
        case SDLK_LSHIFT:
            return key::LeftShift;
        case SDLK_RCTRL:
            return key::RightControl;
        case SDLK_LCTRL:
            return key::LeftControl;
        case SDLK_RALT:
            return key::RightAlt;
        case SDLK_LALT:
            return key::LeftAlt;
        default:
            return 0;
    }
}

int MouseButton(int button) {
    // SDL counts the middle button before the right one; here it comes after. Collect drops the
    // -1.
    return button == SDL_BUTTON_LEFT     ? 0
           : button == SDL_BUTTON_RIGHT  ? 1
           : button == SDL_BUTTON_MIDDLE ? 2
                                         : -1;
}

// The code is 0 for the left button as well as for its finger.
Kind MouseKind(int button, bool isDown) {
    if (button == 0) return isDown ? Kind::TouchBegin : Kind::TouchEnd;
    return isDown ? Kind::MouseDown : Kind::MouseUp;
}

// Buttons in the order of `Button`; -1 = none of ours.
int ControllerButton(int button) {
    constexpr std::array kButtons = {
        SDL_CONTROLLER_BUTTON_A,
        SDL_CONTROLLER_BUTTON_B,
        SDL_CONTROLLER_BUTTON_X,
        SDL_CONTROLLER_BUTTON_Y,
        SDL_CONTROLLER_BUTTON_BACK,
        SDL_CONTROLLER_BUTTON_GUIDE,
        SDL_CONTROLLER_BUTTON_START,
        SDL_CONTROLLER_BUTTON_LEFTSTICK,
        SDL_CONTROLLER_BUTTON_RIGHTSTICK,
        SDL_CONTROLLER_BUTTON_LEFTSHOULDER,
        SDL_CONTROLLER_BUTTON_RIGHTSHOULDER,
        SDL_CONTROLLER_BUTTON_DPAD_UP,
        SDL_CONTROLLER_BUTTON_DPAD_DOWN,
        SDL_CONTROLLER_BUTTON_DPAD_LEFT,
        SDL_CONTROLLER_BUTTON_DPAD_RIGHT,
    };
    // This compares the lengths alone; the order has to be kept by hand, here and in kButtonNames.
    static_assert(kButtons.size() == static_cast<std::size_t>(Button::Count));
    const auto found = std::find(kButtons.begin(), kButtons.end(), button);
    return found == kButtons.end() ? -1 : static_cast<int>(found - kButtons.begin());
}

void Add(Event event) {
    state.waiting.push_back(std::move(event));
}

Event At(Kind kind, int code, int x, int y) {
    return {kind, code, static_cast<float>(x), static_cast<float>(y)};
}

// Real fingers get the smallest free number, so that the first one is the mouse as well.
int FingerNumber(std::int64_t id) {
    const auto known = state.fingers.find(id);
    if (known != state.fingers.end()) return known->second;
    int number = 0;
    // With fingers 0 and 1 down, lifting the first and putting down another gives the new one 0
    // again, while the second stays 1.
    while (
        std::any_of(state.fingers.begin(), state.fingers.end(), [&](auto& f) { return f.second == number; }))
        number++;
    return state.fingers[id] = number;
}

bool CollectFinger(const SDL_TouchFingerEvent& finger) {
    const Kind kind = finger.type == SDL_FINGERDOWN ? Kind::TouchBegin
                      : finger.type == SDL_FINGERUP ? Kind::TouchEnd
                                                    : Kind::TouchMove;
    Add({kind, FingerNumber(finger.fingerId), finger.x, finger.y, true});
    // The number is free at once, although its touch may still be listed: a new begin waits behind
    // this end in the queue, and BeginTouch refuses it until the ended touch is gone.
    if (kind == Kind::TouchEnd) state.fingers.erase(finger.fingerId);
    return true;
}

// --- The script --------------------------------------------------------------------------------------------

struct Name {
    std::string_view name;
    int code;
};

constexpr Name kKeyNames[] = {
    {"backspace", key::Backspace},
    {"tab", key::Tab},
    {"return", key::Return},
    {"escape", key::Escape},
    {"space", key::Space},
    {"delete", key::Delete},
    {"keypad_period", key::KeypadPeriod},
    {"keypad_divide", key::KeypadDivide},
    {"keypad_multiply", key::KeypadMultiply},
    {"keypad_minus", key::KeypadMinus},
    {"keypad_plus", key::KeypadPlus},
    {"keypad_enter", key::KeypadEnter},
    {"up", key::Up},
    {"down", key::Down},
    {"right", key::Right},
    {"left", key::Left},
    {"insert", key::Insert},
    {"home", key::Home},
    {"end", key::End},
    {"page_up", key::PageUp},
    {"page_down", key::PageDown},
    {"right_shift", key::RightShift},
    {"left_shift", key::LeftShift},
    {"right_control", key::RightControl},
    {"left_control", key::LeftControl},
    {"right_alt", key::RightAlt},
    {"left_alt", key::LeftAlt},
};
constexpr Name kMouseNames[] = {{"left", 0}, {"right", 1}, {"middle", 2}};
constexpr Name kButtonNames[] = {
    {"a", 0},    {"b", 1},    {"x", 2},       {"y", 3},       {"minus", 4},
    {"home", 5}, {"plus", 6}, {"stick_l", 7}, {"stick_r", 8}, {"l", 9},
    {"r", 10},   {"up", 11},  {"down", 12},   {"left", 13},   {"right", 14},
};

std::optional<int> ParseInt(std::string_view text) {
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole word has to be a number: "12x", an empty word or a value too large for an int
    // gives nothing.
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}

std::optional<int> FindName(std::span<const Name> names, std::string_view name) {
    for (const Name& entry : names)
        if (entry.name == name) return entry.code;
    return std::nullopt;
}

std::optional<int> ParseKey(std::string_view word) {
    // A single character stands for itself before anything else is tried: "5" is the character
    // with code 53, whereas "13" gets to the last line and is code 13.
    if (word.size() == 1) return word[0];
    if (const auto code = FindName(kKeyNames, word)) return code;
    const auto numbered = [&](std::string_view prefix, int first, int low, int high) -> std::optional<int> {
        if (!word.starts_with(prefix)) return std::nullopt;
        const auto number = ParseInt(word.substr(prefix.size()));
        if (!number || *number < low || *number > high) return std::nullopt;
        // "f12" gives F1 + 12 - 1, and "keypad_7" gives Keypad0 + 7.
        return first + *number - low;
    };
    if (const auto code = numbered("f", key::F1, 1, 15)) return code;
    if (const auto code = numbered("keypad_", key::Keypad0, 0, 9)) return code;
    const auto code = ParseInt(word);
    return code && *code > 0 && *code < key::Count ? code : std::nullopt;
}

// Reads a frame number, a verb and its arguments, and puts the resulting events into the script.
// Events may already have been added when a line proves wrong, so the caller has to discard the
// map if Parse returns false.
class ScriptLine {
  public:
    ScriptLine(const std::string& line, std::multimap<int, Event>& script) : words_(line), script_(script) {}

    // False when the line makes no sense.
    bool Parse() {
        std::string verb;
        if (!(words_ >> frame_ >> verb) || frame_ < 0) return false;
        if (verb == "text") {
            std::string text;
            std::getline(words_ >> std::ws, text);
            return Put({Kind::Text, 0, 0, 0, false, text});
        }
        // fail() catches a finger that isn't a number, IsAtEnd() a word too many.
        return ParseVerb(verb) && !words_.fail() && IsAtEnd();
    }

  private:
    bool ParseVerb(std::string_view verb) {
        // Both events get the same frame number: "30 tap 100 200" begins in frame 30, and EndTouch
        // puts the end off to the next one. `last_` holds the finger that At has just read.
        if (verb == "tap") return At(Kind::TouchBegin) && Put({Kind::TouchEnd, last_.code});
        if (verb == "press") return At(Kind::TouchBegin);
        if (verb == "move") return At(Kind::TouchMove);
        if (verb == "release") return Put({Kind::TouchEnd, Finger()});
        if (verb == "cancel") return Put({Kind::TouchCancel, Finger()});
        if (verb == "click") return Click();
        if (verb == "wheel") {
            float steps = 0;
            return words_ >> steps && Put({Kind::Wheel, 0, 0, steps});
        }
        if (verb == "answer") {
            int button = 0;
            return words_ >> button && Put({Kind::Answer, button});
        }
        // The verbs left take a name first. An unknown verb fails on the last line at the latest.
        std::string name;
        if (!(words_ >> name)) return false;
        if (verb == "button") {
            const auto code = FindName(kButtonNames, name);
            return code && Put({Kind::ButtonDown, *code}) && Put({Kind::ButtonUp, *code});
        }
        const auto code = ParseKey(name);
        if (!code) return false;
        if (verb == "key") return Put({Kind::KeyDown, *code}) && Put({Kind::KeyUp, *code});
        if (verb == "keydown") return Put({Kind::KeyDown, *code});
        return verb == "keyup" && Put({Kind::KeyUp, *code});
    }

    bool At(Kind kind) {
        Event event{kind};
        if (!(words_ >> event.x >> event.y)) return false;
        event.code = Finger();
        return Put(event);
    }

    bool Click() {
        std::string name;
        Event event{};
        if (!(words_ >> name >> event.x >> event.y)) return false;
        const auto button = FindName(kMouseNames, name);
        if (!button) return false;
        event.code = *button;
        event.kind = MouseKind(*button, true);
        return Put(event) && Put({MouseKind(*button, false), *button});
    }

    // eof() is asked first because skipping blanks on a stream already at its end can mark it as
    // failed, and Parse would then refuse a line such as "10 tap 5 7".
    bool IsAtEnd() { return words_.eof() || (words_ >> std::ws).eof(); }

    int Finger() {
        int finger = 0;
        // Without a number it is finger 0, the one that is also the mouse.
        if (!IsAtEnd()) words_ >> finger;
        return finger;
    }

    bool Put(const Event& event) {
        last_ = event;
        script_.emplace(frame_, event);
        return true;
    }

    std::istringstream words_;
    std::multimap<int, Event>& script_;
    int frame_ = 0;
    Event last_{};
};

}  // namespace

// Queues what an SDL event means; it can be polled after a later BeginFrame. True says that the
// event belongs to the input, even if it was dropped, like the repeat of a key.
bool Collect(const SDL_Event& event) {
    switch (event.type) {
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            return CollectFinger(event.tfinger);
        case SDL_MOUSEMOTION:
            // SDL can report a finger as a mouse too. Those copies are skipped, as the finger
            // itself arrives through CollectFinger.
            if (event.motion.which != SDL_TOUCH_MOUSEID)
                Add(At(Kind::TouchMove, kMouseFinger, event.motion.x, event.motion.y));
            return true;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP: {
            const SDL_MouseButtonEvent& mouse = event.button;
            const int button = MouseButton(mouse.button);
            if (button >= 0 && mouse.which != SDL_TOUCH_MOUSEID)
                Add(At(MouseKind(button, event.type == SDL_MOUSEBUTTONDOWN), button, mouse.x, mouse.y));
            return true;
        }
        case SDL_MOUSEWHEEL:
            Add({Kind::Wheel, 0, event.wheel.preciseX, event.wheel.preciseY});
            return true;
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            // Repeats aren't presses, and a code of 0 is a key that nobody asks for.
            if (!event.key.repeat && KeyCode(event.key.keysym.sym) != 0)
                Add({event.type == SDL_KEYDOWN ? Kind::KeyDown : Kind::KeyUp, KeyCode(event.key.keysym.sym)});
            return true;
        case SDL_TEXTINPUT:
            Add({Kind::Text, 0, 0, 0, false, event.text.text});
            return true;
        case SDL_TEXTEDITING:
            Add({Kind::Compose, 0, 0, 0, false, event.edit.text});
            return true;
        case SDL_TEXTEDITING_EXT:  // a longer one
            Add({Kind::Compose, 0, 0, 0, false, event.editExt.text ? event.editExt.text : ""});
            // SDL leaves this text to the receiver, so it is freed here, after Add has stored a
            // copy. The event's pointer must not be used afterwards.
            SDL_free(event.editExt.text);
            return true;
        case SDL_CONTROLLERDEVICEADDED:
            // Here `which` is a device index, but in the removal event it is an instance id, so
            // the map is keyed by the latter.
            if (SDL_GameController* controller = SDL_GameControllerOpen(event.cdevice.which))
                state.controllers[SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(controller))] =
                    controller;
            return true;
        case SDL_CONTROLLERDEVICEREMOVED: {
            const auto found = state.controllers.find(event.cdevice.which);
            if (found == state.controllers.end()) return true;
            SDL_GameControllerClose(found->second);
            state.controllers.erase(found);
            // A removed controller reports no releases, so they are added here; Set ignores the
            // buttons that aren't held.
            for (int button = 0; button < static_cast<int>(Button::Count); button++)
                Add({Kind::ButtonUp, button});
            return true;
        }
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP:
            if (const int button = ControllerButton(event.cbutton.button); button >= 0)
                Add({event.type == SDL_CONTROLLERBUTTONDOWN ? Kind::ButtonDown : Kind::ButtonUp, button});
            return true;
        default:
            return false;
    }
}

// Call it once a frame, after the SDL events went through Collect. The size comes first because
// FromBottom needs it, and the last frame's changes are cleared before events are applied, or Set
// and BeginTouch would go on refusing them.
void BeginFrame(int width, int height, float seconds) {
    state.width = width;
    state.height = height;
    state.seconds = seconds;
    std::erase_if(state.touches, IsOver);
    for (Touch& touch : state.touches) {
        touch.phase = Phase::Stationary;
        touch.dx = touch.dy = 0;
    }
    state.mouse.BeginFrame();
    state.keys.BeginFrame();
    state.buttons.BeginFrame();
    state.wheel = {0, 0};
    state.typed.clear();

    // The script's frame number moves on even if events are still waiting; new ones queue up
    // behind them.
    const auto [begin, end] = state.script.equal_range(state.frame++);
    for (auto entry = begin; entry != end; ++entry)
        Add(entry->second);
    // A refused event stays in front, so the order is kept and it is tried first in the next
    // frame.
    while (!state.waiting.empty() && Apply(state.waiting.front()))
        state.waiting.pop_front();
    for (Touch& touch : state.touches)
        touch.seconds = seconds;
}

// Lets go by queueing events, so the releases show up from the next BeginFrame on, like real ones.
// Button 0 is left out of the mouse loop because cancelling its touch releases it.
void ReleaseAll() {
    for (const Touch& touch : state.touches)
        if (!IsOver(touch)) Add({Kind::TouchCancel, touch.id});
    state.fingers.clear();
    for (int button = 1; button < kMouseButtons; button++)
        Add({Kind::MouseUp, button});
    for (int code = 0; code < key::Count; code++)
        if (state.keys.held[code]) Add({Kind::KeyUp, code});
    for (int button = 0; button < static_cast<int>(Button::Count); button++)
        Add({Kind::ButtonUp, button});
}

std::span<const Touch> Touches() {
    return state.touches;
}

bool IsMouseHeld(int button) {
    return Test(state.mouse.held, button);
}
bool IsMousePressed(int button) {
    return Test(state.mouse.pressed, button);
}
bool IsMouseReleased(int button) {
    return Test(state.mouse.released, button);
}
Position Mouse() {
    return state.mousePosition;
}
Position Wheel() {
    return state.wheel;
}

// Sets the mouse for the current frame past the queue; from then on Apply drops mouse, finger and
// wheel events. Call it after BeginFrame, which would otherwise clear the wheel and the changes
// set here.
void PlayMouse(Position at, bool left, bool right, Position wheel) {
    state.isMousePlayed = true;
    if (left) BeginTouch(kMouseFinger, at);
    // BeginTouch leaves a held touch as it is, so this move is what carries a drag on.
    MoveTouch(kMouseFinger, at);
    if (!left) EndTouch(kMouseFinger, Phase::Ended);
    // BeginFrame handed out the seconds before this touch may have existed.
    if (Touch* finger = state.FindTouch(kMouseFinger)) finger->seconds = state.seconds;
    state.mouse.Set(1, right);
    state.wheel = wheel;
}

void StopPlayingMouse() {
    // The flag has to be down before the queued releases are applied, or Apply would drop the
    // cancelled touches. A second call does nothing.
    if (std::exchange(state.isMousePlayed, false)) ReleaseAll();
}

bool IsKeyHeld(int code) {
    return Test(state.keys.held, code);
}
bool IsKeyPressed(int code) {
    return Test(state.keys.pressed, code);
}
bool IsKeyReleased(int code) {
    return Test(state.keys.released, code);
}
bool IsAnyHeld() {
    // Controller buttons and fingers other than finger 0 don't count here.
    return state.keys.held.any() || state.mouse.held.any();
}

bool IsPlayedByKeys() {
    return state.isPlayedByKeys;
}
bool IsPointedByMouse() {
    return state.isPointedByMouse;
}

void StartText() {
    if (!display::IsLost()) SDL_StartTextInput();
}
void StopText() {
    if (!display::IsLost()) SDL_StopTextInput();
    // Done even when the display is lost, so that no unfinished text stays to be polled.
    state.composition.clear();
}
void PlaceText(float x, float y, float width, float height) {
    if (display::IsLost()) return;
    const auto pixels = [](float from, float size, int picture, int window) {
        // max() avoids a division by zero before the first BeginFrame, while the size is still 0.
        const float scale = static_cast<float>(window) / static_cast<float>(std::max(picture, 1));
        return std::pair(static_cast<int>(from * scale), static_cast<int>(size * scale));
    };
    int windowWidth = state.width, windowHeight = state.height;
    if (SDL_Window* window = SDL_GetKeyboardFocus()) SDL_GetWindowSize(window, &windowWidth, &windowHeight);
    const auto [left, w] = pixels(x, width, state.width, windowWidth);
    // The place comes from the bottom, SDL wants it from the top. With a picture 720 high and a
    // window 360 high, a field at y 100 and 40 high has its top at 580, scaled by 0.5 to 290, and
    // a height of 20.
    const auto [top, h] =
        pixels(static_cast<float>(state.height) - y - height, height, state.height, windowHeight);
    const SDL_Rect place{left, top, w, h};
    // A place that hasn't changed isn't passed on again, so this can be called in every frame.
    if (SDL_memcmp(&place, &state.textPlace, sizeof place) == 0) return;
    state.textPlace = place;
    SDL_SetTextInputRect(&place);
}
const std::string& TypedText() {
    return state.typed;
}
const std::string& Composition() {
    return state.composition;
}

std::string Clipboard() {
    char* text = display::IsLost() ? nullptr : SDL_GetClipboardText();
    const std::string copy = text ? text : "";
    // SDL allocates the text, so it is freed once copied; null, from a lost display or a failure,
    // has become an empty string.
    SDL_free(text);
    return copy;
}
void SetClipboard(const std::string& text) {
    if (!display::IsLost()) SDL_SetClipboardText(text.c_str());
}

void OpenControllers() {
    // Those that are plugged in then report like new ones.
    if (SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) != 0)
        log::Line(std::string("No game controllers: ") + SDL_GetError());
}
bool IsButtonHeld(Button button) {
    return Test(state.buttons.held, static_cast<int>(button));
}
bool IsButtonPressed(Button button) {
    return Test(state.buttons.pressed, static_cast<int>(button));
}

void LoadScript(std::string_view path) {
    const auto file = files::Read(path);
    if (!file) throw Error("The input script " + std::string(path) + " is missing");
    std::istringstream lines(std::string(file->begin(), file->end()));
    // Parsed into a map of its own and moved over at the end, so a line that throws leaves the
    // script in use untouched.
    std::multimap<int, Event> script;
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
        // Blank lines and comments count too, so that the number in the error matches the file.
        number++;
        // The text verb would otherwise take the carriage return into its text.
        if (!line.empty() && line.back() == '\r') line.pop_back();
        const std::size_t first = line.find_first_not_of(" \t");
        if (first == std::string::npos || line[first] == '#') continue;
        if (!ScriptLine(line, script).Parse())
            throw Error(std::string(path) + ", line " + std::to_string(number) +
                        " can't be understood: " + line);
    }
    state.script = std::move(script);
    // The next BeginFrame plays the entries of frame 0.
    state.frame = 0;
}

}  // namespace host::input
