#pragma once

#include "base/port/Core.h"
#include "base/types/Color.h"
#include "base/types/Rect.h"

#include <cstdint>

namespace tarvex {
class Graphics;
class Image;
class ResourceManager;
class Seb;
}  // namespace tarvex

/// The library's own pictures: windows, marks and glyphs. When they are missing, windows are drawn plainly
/// and the rest isn't.
namespace tarvex::Tarvexlib {

// Images
inline constexpr int SAFEAREA_BG = 8, LANGUAGE_TITLES = 16, TOUCH_EFFECT = 25;

// Sheets
inline constexpr int BUTTON_LANGUAGE = 0, CONNECTING_BG = 1, CONNECTING_ANIM = 2, BALLOON = 3;
inline constexpr int BUTTON_CANCEL = 4;
inline constexpr int NEW_TEXT = 5;        // 16 frames
inline constexpr int SCREEN_CURSOR = 10;  // frames 0 and 1; lines: panel, stick, button
inline constexpr int BUTTONS = 12;        // a frame for each button of a controller
/// Frame 0: lines 0 to 8 the box, 9 to 11 the title bar. Lines 0 to 2 of frame 1 a bar, of 2 the selected
/// one, of 3 the one in use. Lines 0 to 8 of frames 4 to 6 what Box names.
/// Frame 7: a check mark.
inline constexpr int WINDOW = 14, CHECK_MARK = 7;
inline constexpr int TARVEXKUN = 18, STEAM_BG = 22, STEAM_BUTTON = 23, SPLASH = 24;

/// The package; null when it is missing.
ResourceManager* GetResource() noexcept;
/// Loads it, or logs why not.
void Load();
void Dispose();

/// Null when it is missing.
Ref<Image> GetImage(int index);
Ref<Seb> GetSeb(int index);

// --- Windows ---------------------------------------------------------------------------------------------

inline constexpr int COLOR_TITLE = Color(250, 250, 225);
inline constexpr int COLOR_TEXT = Color(44, 21, 10);
inline constexpr int COLOR_SELECTED = Color(48, 181, 236);

enum class Bar { Normal = 1, Selected = 2, InUse = 3 };

/// The box around an inner rectangle, 8 larger on each side, with a title bar as wide as that.
void DrawWindow(Graphics& g, float x, float y, float width, float height);
void DrawBar(Graphics& g, float x, float y, float width, Bar bar);

enum class Box { Button = 4, HeldButton = 5, Panel = 6 };
void DrawBox(Graphics& g, const RectF& area, Box box);

// --- Marks -----------------------------------------------------------------------------------------------

/// The current frame of a sheet.
void DrawSeb(Graphics& g, float x, float y, int seb);
void DrawSeb(Graphics& g, float x, float y, int seb, int frame, int layer = -1);

/// Turns 30 degrees every 100 ms.
void DrawConnectingAnim(Graphics& g, float x, float y, bool background);
/// The same at any size and from any time on.
void DrawSpinner(Graphics& g, float x, float y, float scale, std::int64_t time);
void DrawNewText(Graphics& g, float x, float y, int frame, float scale);

}  // namespace tarvex::Tarvexlib
