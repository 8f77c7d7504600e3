/*
 * Keeps the program alive when its X server or its window goes, and remembers that loss.
 * OutliveErrors replaces Xlib's handler for refused requests before there is a window; Outlive
 * then notes the window and its socket and replaces the handlers for a broken connection. They and
 * IsLost all end in Lose, which logs the first reason only. Without X11 in SDL nothing is ever
 * lost.
 */
#include "host/sdl/XServer.h"

#include <SDL_syswm.h>
#include <poll.h>

#include <string>
#include <string_view>

#include "host/Log.h"

namespace host::xserver {

#ifdef SDL_VIDEO_DRIVER_X11

namespace {

Window own = 0;
int connection = -1;
bool isLost = false;

constexpr char kGone[] = "The display is gone: the game ends.";

void Lose(const char* why) {
    if (!isLost) log::Line(why);
    isLost = true;
}

/// Any other request that fails has done nothing, and nothing depends on it.
int OnError(Display* server, XErrorEvent* error) {
    char what[100] = "";
    XGetErrorText(server, error->error_code, what, sizeof what);
    log::Line("The X server refused request " + std::to_string(error->request_code) + ": " + what);
    const bool isAbsent = error->error_code == BadWindow || error->error_code == BadDrawable;
    if (own && isAbsent && error->resourceid == own) Lose("The window was destroyed: the game ends.");
    return 0;
}

}  // namespace

void OutliveErrors() {
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    if (driver == "x11") XSetErrorHandler(OnError);
}

void Outlive(SDL_Window* window) {
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    isLost = false;
    connection = -1;
    if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return;
    own = info.info.x11.window;
    connection = ConnectionNumber(info.info.x11.display);
    // Xlib calls this one first and then the exit handler, which would end the process by default.
    XSetIOErrorHandler([](Display*) { return 0; });
    XSetIOErrorExitHandler(
        info.info.x11.display, [](Display*, void*) { Lose(kGone); }, nullptr);
}

bool IsLost() {
    // Asks without waiting, and only for a hang-up: events that wait to be read don't count.
    pollfd server{connection, POLLRDHUP, 0};
    if (!isLost && connection >= 0 && poll(&server, 1, 0) > 0) Lose(kGone);
    return isLost;
}

int Connection() {
    return connection;
}

#else

void OutliveErrors() {}
void Outlive(SDL_Window*) {}
bool IsLost() {
    return false;
}
int Connection() {
    return -1;
}

#endif

}  // namespace host::xserver
