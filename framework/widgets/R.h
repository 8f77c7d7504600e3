#pragma once

#include "base/port/Core.h"
#include "base/resources/Seb.h"

namespace tarvex {
class Graphics;
class ResourceManager;
}  // namespace tarvex

/// The pictures of the framework's own windows, keys and marks, in two packages. A package or a sheet that is
/// missing gives sheets without frames, which draw nothing.
namespace R::Framework {

/// Loads both, or logs why not.
void Load();
void Dispose();

/// Frames and lines are listed from 0 on. "3 parts" are the left, the stretchable and the right one, "9
/// parts" those of a box, row by row.
namespace Component {

enum Sheet : int {
    POPUP_MSG = 0,    // frame n and n + 10: bars of popup messages in the styles Float and BottomUp, 3 parts
    POPUP_BTN = 1,    // a frame for each picture
    WINDOW = 2,       // frame 0: lines 0-8 the frame, 9-11 the title bar; 1, 2: command bars; 3: colours
    BOX = 3,          // frame 0: 9 parts; 1, 2: selection bars; 3: colours
    FINGER = 4,       // a frame for each Dir
    SCROLL = 5,       // frames 0-2: top, bottom and middle of the track; 3-5: thumb; 6-8: touched thumb
    TALK = 6,         // lines 0-8 the box, 9-12 its tail for each Dir
    PUSH = 7,         // animated: goes on
    TOUCH_GUIDE = 8,  // animated
    MENU = 9,         // frames 0-3: tiles, 3 parts; 4: colours
    CONFETTI = 10,    // a frame for each colour
    NOTICE_BG = 11,
    NOTICE_EFFECT = 12,
    GET = 13,
    CHARA1 = 14,
    CHARA_SHADOW = 15,
    INFO_BAR = 16,
    SIDE_FUKIDASHI = 18,  // 3 parts
};

tarvex::ResourceManager* GetResource() noexcept;
const tarvex::Ref<tarvex::Seb>& Get(Sheet sheet);
/// The colour in the middle of a line of a frame, opaque; of its left edge when `edge` is set.
int GetColor(Sheet sheet, int frame, int line, bool edge = false);

/// The hand nudges in its direction.
void DrawFinger(tarvex::Graphics& g, float x, float y, int dir);

}  // namespace Component

namespace System {

enum Sheet : int {
    ARROW = 0,       // frames 0 left, 2 right, each with its pressed one behind it; 4 up, 5 down
    BUTTON = 1,      // sets of 3 frames: off, normal, pressed. Soft keys, developers' keys, skip, pull key
    COPYRIGHT = 2,   // frames: Japanese, other languages
    TARVEX = 3,      // the logo, 2 frames
    KEYPAD = 4,      // frame 0: the strip above the view, 1: 9 parts
    MARKER = 5,      // frames 0-3: corners from the top left on; 4-7: left, right, top and bottom edge
    PLUS_MINUS = 6,  // plus, pressed, minus, pressed
    SOFT = 7,        // what lies under the left and the right soft key
    TRACK = 8,       // the thumb of track bars
    FULLPAD = 9,     // frame 0: 9 parts; touched: 1 up, 2 right, 3 down, 4 left, 5 select
    PAD_ON = 10,     // off, on
    BATTERY = 11,    // levels, then charging
    WATCH = 12,      // digits, then the colon
};

tarvex::ResourceManager* GetResource() noexcept;
const tarvex::Ref<tarvex::Seb>& Get(Sheet sheet);

/// Centred; an animated one moves in its direction.
void DrawArrow(tarvex::Graphics& g, float cx, float cy, int dir, bool animation);

}  // namespace System

}  // namespace R::Framework
