// The window, or in a headless run the picture that stands for it. Main thread only.
#pragma once

#include <string_view>

namespace host::display {

// The window can't be made smaller.
constexpr int kLeastSide = 240;

// Pixels of the picture. Constant during a frame.
int Width();
int Height();

// Pixels to draw, stretched over the window; they come into force in a later frame. When the player changes
// the window, the picture changes in proportion.
void SetResolution(int width, int height, bool fullScreen);

bool FullScreen();
void SetFullScreen(bool on);

// Follows the window's shape, so it always agrees with its size.
enum class Orientation {
    Automatic = -1,
    Portrait = 0,
    LandscapeRight = 1,
    UpsideDown = 2,
    LandscapeLeft = 3
};
Orientation GetOrientation();
// Swaps the window's sides when it has the other shape. Automatic leaves it as it is.
void SetOrientation(Orientation orientation);

// Frames a second that the loop aims at; 0 or less means as many as the screen shows.
int TargetFrameRate();
void SetTargetFrameRate(int framesPerSecond);
// How many refreshes of the screen a frame waits for: 0 is none.
int VSyncCount();
void SetVSyncCount(int count);

void SetTitle(std::string_view title);

}  // namespace host::display
