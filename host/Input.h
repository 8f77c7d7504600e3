#pragma once

#include <span>
#include <string>
#include <string_view>

/// What the player does, polled: everything here stays the same within a frame. Positions are pixels from the
/// bottom left corner, y up. No press gets lost: what began and ended within one frame ends in the next.
///
/// The mouse is a finger (id 0) while its left button is held, and the first finger moves the mouse.
///
/// A run can take its input from a script, one event a line, "#" begins a comment:
///
///     # frame  event
///     10  tap 120 300           press, and release in the next frame; x y from the TOP left, as in a picture
///     20  press 100 200 1       the number at the end is the finger, 0 when left out
///     22  move 110 220 1
///     25  release 1
///     26  cancel 1              as when the system takes the touch away
///     30  click right 50 60     left, right or middle mouse button
///     31  wheel -1
///     40  key a                 press, and release in the next frame
///     41  keydown left_shift    a letter, a digit, a name of `key` in lower case (f1, keypad_5), or the code
///     44  keyup left_shift
///     50  text こんにちは         typed text, to the end of the line
///     60  button a              game controller: press, and release in the next frame
///     61  answer 1              for the next message box: the button's index from 0
namespace host::input {

enum class Phase { Began, Moved, Stationary, Ended, Cancelled };

struct Touch {
    int id;
    float x, y;
    float dx, dy;   // since the last frame
    float seconds;  // since the last frame
    Phase phase;    // Ended and Cancelled are seen in one frame only
};
std::span<const Touch> Touches();

struct Position {
    float x, y;
};
/// Buttons: 0 left, 1 right, 2 middle.
bool IsMouseHeld(int button);
bool IsMousePressed(int button);   // went down in this frame
bool IsMouseReleased(int button);  // went up in this frame
Position Mouse();
Position Wheel();  // steps of this frame; y > 0 = away from the player

/// Makes the mouse of this frame, and its finger, that of a recording. The player's own mouse and fingers
/// aren't heard until StopPlayingMouse.
void PlayMouse(Position at, bool left, bool right, Position wheel);
void StopPlayingMouse();

/// Key codes. Where a key has a character, its code is that of the character: 'a', '0', ' '.
namespace key {
inline constexpr int Backspace = 8, Tab = 9, Return = 13, Escape = 27, Space = 32, Delete = 127;
inline constexpr int Keypad0 = 256;  // .. Keypad9 = 265
inline constexpr int KeypadPeriod = 266, KeypadDivide = 267, KeypadMultiply = 268, KeypadMinus = 269,
                     KeypadPlus = 270, KeypadEnter = 271;
inline constexpr int Up = 273, Down = 274, Right = 275, Left = 276;
inline constexpr int Insert = 277, Home = 278, End = 279, PageUp = 280, PageDown = 281;
inline constexpr int F1 = 282;  // .. F15 = 296
inline constexpr int RightShift = 303, LeftShift = 304, RightControl = 305, LeftControl = 306, RightAlt = 307,
                     LeftAlt = 308;
inline constexpr int Count = 512;
}  // namespace key
bool IsKeyHeld(int code);
bool IsKeyPressed(int code);
bool IsKeyReleased(int code);
/// A key or mouse button is held.
bool IsAnyHeld();

/// The last press was one of the keyboard, not of a finger or the mouse.
bool IsPlayedByKeys();
/// The player points with the mouse, which hits what it is aimed at, as a finger doesn't.
bool IsPointedByMouse();

/// Typed text arrives only between these two, through the player's input method.
void StartText();
void StopText();
/// Where the text appears, in pixels from the bottom left corner: the input method shows its choices beside
/// it.
void PlaceText(float x, float y, float width, float height);
/// UTF-8 typed in this frame. Backspace, Return and the arrows come as keys.
const std::string& TypedText();
/// What the input method is still composing; not part of the text yet.
const std::string& Composition();
inline bool IsComposing() {
    return !Composition().empty();
}

/// What the player copied, here or in another program; UTF-8.
std::string Clipboard();
void SetClipboard(const std::string& text);

/// Game controllers, all as one. None is heard before OpenControllers.
enum class Button { A, B, X, Y, Minus, Home, Plus, StickL, StickR, L, R, Up, Down, Left, Right, Count };
void OpenControllers();
bool IsButtonHeld(Button button);
bool IsButtonPressed(Button button);

/// Takes the input of this run from the script. Throws Error with the line that can't be
/// understood.
void LoadScript(std::string_view path);

}  // namespace host::input
