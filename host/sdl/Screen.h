// What the frame loop needs of the window and the GPU.
#pragma once

#include "host/sdl/Placement.h"

union SDL_Event;

namespace host::display {

// Opens the window, or with `headless` a display that nobody sees. Throws Error. A second call only changes
// the size. Where the window was `last` goes before the size.
void Open(int width, int height, bool headless, const std::optional<Placement>& last = {});
// Once the program has started, for that begins in a window.
void FillScreenAgain();
// Where the window is now, or was before the screen was lost. None for a display that nobody sees.
std::optional<Placement> GetPlacement();
bool IsOpen();
// For good, and the program has to end: nobody sees it any more.
bool IsLost();
bool HasFocus();
// The file that events come from; -1 where that isn't known.
int Connection();
// A minimised window comes back.
void Restore();
void Close();

// Takes note of a change of the window, and moves positions of the mouse from the window to the picture.
void Collect(SDL_Event& event);
// The new size, if there is one, comes into force.
void BeginFrame();
// Shows the picture in the window.
void Present();

}  // namespace host::display

namespace host::gpu {

// With the context current. The screen is a picture of this size, whatever the window has.
void Start(int width, int height);
void Stop();
void ResizeScreen(int width, int height);
void BeginFrame();
// A software driver has finished it then: showing it takes but a moment, in which the display is still there.
void CopyToWindow(int width, int height);

}  // namespace host::gpu
