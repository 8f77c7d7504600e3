#pragma once

struct SDL_Window;

/// Where the desktop is an X server: when that has gone, Xlib ends the program in the middle of a call, while
/// its threads run, and drivers may hang.
namespace host::xserver {

/// Before a window is opened: requests that fail don't end the program, so that it can tell what is missing.
void OutliveErrors();
/// From here on the program outlives it, so that it can save and end by itself.
void Outlive(SDL_Window* window);
/// The server has gone, or another program destroyed the window. To be asked before anything is done with the
/// window: even a call that comes back may have harmed Xlib.
bool IsLost();
/// Its socket; -1 where there is no X server.
int Connection();

}  // namespace host::xserver
