#include "host/Display.h"

#define SDL_MAIN_HANDLED
#include <SDL.h>
#include <malloc.h>

#include <algorithm>
#include <cmath>
#include <string>
#include <utility>

#include "host/Error.h"
#include "host/Gpu.h"
#include "host/sdl/Screen.h"
#include "host/sdl/XServer.h"

namespace host::display {
namespace {

struct Size {
    int width = 0, height = 0;
};

struct Display {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    bool headless = false;
    bool fullScreen = false;
    Size frame{540, 960};    // the picture in this frame
    Size picture{540, 960};  // from the next frame on
    Size shown{540, 960};    // the window
    Orientation asked = Orientation::Automatic;
    bool isAsLeft = false;    // opened where it was closed
    bool fillsAgain = false;  // the screen, once the program has started
    Placement placement;      // the last one that has settled
    Placement seen;           // in the last frame
    int steadyFrames = 0;     // since it changed
    int frameRate = 60;
    int vsync = 1;
} display;

bool IsLandscape(const Size& size) {
    return size.width > size.height;
}

bool IsLandscape(Orientation orientation) {
    return orientation == Orientation::LandscapeLeft || orientation == Orientation::LandscapeRight;
}

[[noreturn]] void Fail(const std::string& what) {
    const std::string reason = SDL_GetError();
    Close();
    throw Error(what + (reason.empty() ? "" : " (" + reason + ")"));
}

// The window keeps its shape on a screen that is too small for it.
Size FitScreen(Size size) {
    SDL_Rect screen;
    if (SDL_GetDisplayUsableBounds(0, &screen) != 0) return size;
    constexpr int kTitleBar = 40;
    const float part = std::min({1.0f, static_cast<float>(screen.w) / static_cast<float>(size.width),
                                 static_cast<float>(screen.h - kTitleBar) / static_cast<float>(size.height)});
    return {static_cast<int>(static_cast<float>(size.width) * part),
            static_cast<int>(static_cast<float>(size.height) * part)};
}

Size AtLeast(Size size) {
    return {std::max(size.width, kLeastSide), std::max(size.height, kLeastSide)};
}

void FollowWindow(Size now) {
    if (now.width < 1 || now.height < 1) return;
    const auto scale = [](int picture, int from, int to) {
        return std::max(1, static_cast<int>(std::lround(static_cast<double>(picture) * to / from)));
    };
    // Some window managers ignore the least size. Then the picture is squeezed, for it can't be any smaller.
    const auto drawn = [](Size window) { return display.headless ? window : AtLeast(window); };
    const Size from = drawn(display.shown), to = drawn(now);
    display.picture = {scale(display.picture.width, from.width, to.width),
                       scale(display.picture.height, from.height, to.height)};
    display.shown = now;
}

/// That can be seen and changed.
bool HasWindow() {
    return display.window && !display.headless && !IsLost();
}

/// A place counts after so many frames: a window that comes to fill the desktop has the size before it tells.
void WatchPlacement(int settled) {
    if (!HasWindow() || SDL_GetWindowFlags(display.window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN))
        return;
    using enum Placement::Fills;
    Placement& placement = display.placement;
    placement.fills = display.fullScreen                                          ? Screen
                      : SDL_GetWindowFlags(display.window) & SDL_WINDOW_MAXIMIZED ? Desktop
                                                                                  : Nothing;
    Placement now{.fills = placement.fills};
    int top = 0, left = 0;  // of its frame, whose corner is the place that a window is opened at
    SDL_GetWindowPosition(display.window, &now.x, &now.y);
    SDL_GetWindowBordersSize(display.window, &top, &left, nullptr, nullptr);
    now.x -= left;
    now.y -= top;
    SDL_GetWindowSize(display.window, &now.width, &now.height);
    display.steadyFrames = std::exchange(display.seen, now) == now ? display.steadyFrames + 1 : 0;
    if (now.fills == Nothing && display.steadyFrames >= settled) placement = now;
}

void ResizeWindow(Size size) {
    if (HasWindow()) {
        SDL_SetWindowSize(display.window, size.width, size.height);
        SDL_GetWindowSize(display.window, &size.width, &size.height);
    }
    FollowWindow(size);
}

}  // namespace

void Open(int width, int height, bool headless, const std::optional<Placement>& last) {
    if (width < 1 || height < 1) throw Error("The display needs a size of at least 1 x 1.");
    if (display.window) {
        display.frame = display.picture = display.shown = {width, height};
        gpu::ResizeScreen(width, height);
        return;
    }
    display = {};
    display.headless = headless;
    // A software driver takes and gives back memory with each draw. Handing it to the system every time makes
    // a draw cost a hundred times as much.
    mallopt(M_TRIM_THRESHOLD, 512 << 20);
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    // The threads that load and save would keep what they have freed in heaps of their own.
    mallopt(M_ARENA_MAX, 1);
    if (headless) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // the program has its own
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "0");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    SDL_SetHint(SDL_HINT_OPENGL_ES_DRIVER, "1");
    SDL_SetMainReady();
    SDL_ClearError();
    constexpr char kNoDisplay[] =
        "No display can be opened. Start the game on a desktop, or with --headless.";
    if (SDL_InitSubSystem(SDL_INIT_VIDEO | SDL_INIT_EVENTS) != 0) Fail(kNoDisplay);
    // Without a desktop SDL falls back on drivers that show nothing.
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    if (!headless && (driver == "offscreen" || driver == "dummy")) {
        SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_INIT_EVENTS);
        throw Error(kNoDisplay);
    }
    if (!headless) xserver::OutliveErrors();
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DOUBLEBUFFER, 1);
    // Stays loaded for the rest of the run: drivers lose memory each time they are unloaded.
    static const bool loaded = SDL_GL_LoadLibrary(nullptr) == 0;
    if (!loaded) Fail("OpenGL ES is missing. Install the graphics driver, such as the package libegl-mesa0.");

    const bool hasRoom = last && HasRoom(*last);
    const Size asked = last ? Size{last->width, last->height} : Size{width, height};
    const Size size = headless || hasRoom ? asked : AtLeast(FitScreen(asked));
    const bool fillsDesktop = last && last->fills == Placement::Fills::Desktop;
    display.window = SDL_CreateWindow(
        "", hasRoom ? last->x : SDL_WINDOWPOS_CENTERED, hasRoom ? last->y : SDL_WINDOWPOS_CENTERED,
        size.width, size.height,
        SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | (fillsDesktop ? SDL_WINDOW_MAXIMIZED : 0));
    if (!display.window)
        Fail("The window can't be opened. Check that the graphics driver offers OpenGL ES 3.");
    if (!headless) {
        xserver::Outlive(display.window);
        SDL_SetWindowMinimumSize(display.window, kLeastSide, kLeastSide);
    }
    display.context = SDL_GL_CreateContext(display.window);
    if (!display.context) Fail("OpenGL ES 3 is missing. Install or update the graphics driver.");
    SDL_GL_SetSwapInterval(headless ? 0 : display.vsync);
    // Letters are keys of the game until it asks for a text; an input method would keep them to itself.
    SDL_StopTextInput();
    display.frame = display.picture = display.shown = size;
    if (last) display.placement = *last;
    display.isAsLeft = last.has_value();
    display.fillsAgain = last && last->fills == Placement::Fills::Screen;
    gpu::Start(size.width, size.height);
}

void FillScreenAgain() {
    if (std::exchange(display.fillsAgain, false)) SetFullScreen(true);
}

std::optional<Placement> GetPlacement() {
    WatchPlacement(0);
    return display.placement.width > 0 ? std::optional(display.placement) : std::nullopt;
}

bool IsOpen() {
    return display.window && !IsLost();
}

bool IsLost() {
    return !display.headless && xserver::IsLost();
}

int Connection() {
    return display.headless ? -1 : xserver::Connection();
}

bool HasFocus() {
    return display.headless || SDL_GetWindowFlags(display.window) & SDL_WINDOW_INPUT_FOCUS;
}

void Restore() {
    if (SDL_GetWindowFlags(display.window) & SDL_WINDOW_MINIMIZED) SDL_RestoreWindow(display.window);
}

void Close() {
    if (!IsLost()) {
        if (display.context) {
            gpu::Stop();
            SDL_GL_DeleteContext(display.context);
        }
        if (display.window) SDL_DestroyWindow(display.window);
    }
    display.context = nullptr;
    display.window = nullptr;
}

void Collect(SDL_Event& event) {
    const auto place = [](Sint32& at, int picture, int shown) {
        if (picture != shown) at = static_cast<Sint32>(static_cast<std::int64_t>(at) * picture / shown);
    };
    const Size &frame = display.frame, &shown = display.shown;
    if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) {
        FollowWindow({event.window.data1, event.window.data2});
    } else if (event.type == SDL_MOUSEMOTION) {
        place(event.motion.x, frame.width, shown.width);
        place(event.motion.y, frame.height, shown.height);
    } else if (event.type == SDL_MOUSEBUTTONDOWN || event.type == SDL_MOUSEBUTTONUP) {
        place(event.button.x, frame.width, shown.width);
        place(event.button.y, frame.height, shown.height);
    }
}

void BeginFrame() {
    constexpr int kSettled = 30;
    WatchPlacement(kSettled);
    display.frame = display.picture;
    gpu::ResizeScreen(display.frame.width, display.frame.height);
    gpu::BeginFrame();
}

void Present() {
    if (!HasWindow()) return;
    Size size;
    SDL_GL_GetDrawableSize(display.window, &size.width, &size.height);
    gpu::CopyToWindow(size.width, size.height);
    if (!IsLost()) SDL_GL_SwapWindow(display.window);
}

int Width() {
    return display.frame.width;
}

int Height() {
    return display.frame.height;
}

void SetResolution(int width, int height, bool fullScreen) {
    SetFullScreen(fullScreen);
    display.picture = {std::clamp(width, 1, gpu::MaxSide()), std::clamp(height, 1, gpu::MaxSide())};
}

bool FullScreen() {
    return display.fullScreen;
}

void SetFullScreen(bool on) {
    if (display.fullScreen == on) return;
    display.fullScreen = on;
    if (HasWindow()) SDL_SetWindowFullscreen(display.window, on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}

Orientation GetOrientation() {
    const bool landscape = IsLandscape(display.frame);
    if (display.asked != Orientation::Automatic && IsLandscape(display.asked) == landscape)
        return display.asked;
    return landscape ? Orientation::LandscapeLeft : Orientation::Portrait;
}

void SetOrientation(Orientation orientation) {
    if (orientation == display.asked) return;
    display.asked = orientation;
    if (orientation == Orientation::Automatic || display.fullScreen) return;
    // What was fixed in an earlier run doesn't turn a window that has been changed since.
    if (std::exchange(display.isAsLeft, false)) return;
    if (IsLandscape(orientation) != IsLandscape(display.picture)) {
        ResizeWindow({display.shown.height, display.shown.width});
    }
}

int TargetFrameRate() {
    return display.frameRate;
}

void SetTargetFrameRate(int framesPerSecond) {
    display.frameRate = framesPerSecond;
}

int VSyncCount() {
    return display.vsync;
}

void SetVSyncCount(int count) {
    if (display.vsync == count) return;
    display.vsync = count;
    if (HasWindow()) SDL_GL_SetSwapInterval(std::clamp(count, 0, 4));
}

void SetTitle(std::string_view title) {
    if (IsOpen()) SDL_SetWindowTitle(display.window, std::string(title).c_str());
}

}  // namespace host::display
