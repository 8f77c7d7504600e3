// The program's start, its frame loop and its end. Main thread only, except RequestQuit.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace host::program {

struct Options {
    bool headless = false;  // no window and no sound; the clock moves one frame at a time
    int width = 540, height = 960;
    bool isSizeAsked = false;           // or the window opens as it was closed
    int frames = 0;                     // quit after so many; 0 goes on
    std::optional<std::uint32_t> seed;  // of all chance
    bool pixels = true;                 // false: only the frames for `shot` are rasterised
    bool help = false;
    std::string input;    // a file of scripted input
    std::string shot;     // where the picture of the last frame goes (PNG)
    std::string data;     // the player's files; "" for the usual folder
    std::string content;  // the game's own files; "" for those beside the program
};

// What the host calls, always on the main thread and one at a time. An exception that leaves one is logged,
// and the program goes on.
class Application {
  public:
    virtual ~Application() = default;

    virtual void OnCreate() {}
    virtual void OnStart() {}  // before the first update

    // Every frame, in this order.
    virtual void OnUpdate() {}
    virtual void OnLateUpdate() {}
    virtual void OnRenderTargets() {}  // each active off-screen target, once
    // First once with `input` in a frame that has touches, then always once to paint the screen, which is
    // black, with depth and stencil clear.
    enum class Gui { Input, Repaint };
    virtual void OnGui(Gui /*event*/) {}
    virtual bool KeepsPicture() { return false; }  // nothing will be painted: the last picture stays

    // The window is minimised, or has the focus. Of a player who turns away it hears once it has arrived.
    virtual void OnPause(bool /*paused*/) {}
    virtual void OnFocus(bool /*focused*/) {}
    virtual bool IsArriving() { return false; }  // it loads, or its first picture comes up
    virtual bool OnClose() { return true; }      // the player closes the window; false goes on
    virtual void OnQuit() {}                     // once, after RequestQuit or OnClose
};

// Runs the program: reads the options, opens the display, calls `make` for the application and loops until
// it ends. Returns the exit status. What can't be done is told in one line on stderr.
int Run(int argc, char** argv, const std::function<std::unique_ptr<Application>()>& make);

// The same frame by frame, for tests that play. Start throws what can't be done, Step is false when the
// program is to end, and Finish gives the exit status.
void Start(Options options, const std::function<std::unique_ptr<Application>()>& make);
bool Step();
int Finish();

const Options& GetOptions();

// Only a request: OnQuit comes after the current callback.
void RequestQuit(int status = 0);
bool IsQuitting();
// Whenever the program ends, it does so with a status other than 0. Any thread.
void NoteFailure();
bool HasFailed();

// The next frame comes at once, also while the game rests behind another window. Any thread.
void Wake();

// Frames begun since the start.
int TotalFrames();
// Seconds since the start, at the beginning of this frame.
float TimeSinceStart();

// Called once a frame, before OnUpdate, until it returns true.
void StartStep(std::function<bool()> step);

// For code that has to wait within a callback: takes input, calls `paint` for the whole screen, shows the
// result and waits for the next frame. False when the program is to end, or the player closes the window.
bool RunInnerFrame(const std::function<void()>& paint);
// The same while it is ending. False when it is told to end once more.
bool RunLastFrame(const std::function<void()>& paint);

// Writes the picture of this frame as PNG when it is finished.
void SaveScreenshot(std::string_view path);

// A set-up without window or loop for tests and tools that draw: headless, with these options. Calling it
// again only changes the screen's size.
void StartHeadless(int width = 540, int height = 960);

}  // namespace host::program
