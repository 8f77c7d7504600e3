/*
 * Runs an application from the command line to the exit status. Run reads the options, Start opens
 * what the program needs and makes the application, Step plays one frame at a time until someone
 * asks to quit, and Finish saves and closes. A frame takes the events, runs steps and updates,
 * paints if a picture is due, and waits for its time. The functions share `run`, while the wish to
 * quit lies in atomics. What a callback of the application throws is logged and the run goes on;
 * an error in opening ends it.
 */
#include "host/Program.h"

#define SDL_MAIN_HANDLED
#include <SDL.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <charconv>
#include <cstdio>
#include <deque>
#include <utility>
#include <vector>

#include "host/Assets.h"
#include "host/Clock.h"
#include "host/Display.h"
#include "host/Error.h"
#include "host/Files.h"
#include "host/Fonts.h"
#include "host/Gpu.h"
#include "host/Images.h"
#include "host/Input.h"
#include "host/Log.h"
#include "host/Settings.h"
#include "host/Sound.h"
#include "host/sdl/InputEvents.h"
#include "host/sdl/Notices.h"
#include "host/sdl/Screen.h"
#include "host/sdl/Signals.h"

namespace host::program {
namespace {

constexpr char kHelp[] = R"(Options:
  --size WxH     the size of the window (as it was closed last, or 540x960)
  --data DIR     where the player's files lie
  --content DIR  where the game's own files lie
  --seed S       the number that all chance follows
  --headless     without window and sound, as fast as it goes
  --frames N     end after so many frames
  --input FILE   take the input from a script
  --shot FILE    write the last frame as PNG
  --no-pixels    with --headless: make no pictures but that of --shot, which is much faster
  --help         print this
)";

// A headless run always starts at the same moment: 2020-01-01, 9 o'clock in Japan.
constexpr std::int64_t kVirtualStart = 1'577'836'800'000;
constexpr int kMaxSide = 8192;
// The game fills the shorter side; the longer one has to fit into a texture.
constexpr int kMaxAspect = 20;
// A picture may show what was drawn into a target a frame earlier.
constexpr int kShotFrames = 3;
// For drivers that don't wait for the screen.
constexpr int kMostFramesPerSecond = 250;

struct Session {
    Options options;
    std::unique_ptr<Application> application;
    // A deque, since push_back leaves references to its elements valid: the step that is running
    // stays where it is when it adds another.
    std::deque<std::function<bool()>> steps;  // one may add others while it runs
    std::vector<std::string> shots;
    int frames = 0;
    std::int64_t start = 0, frameStart = 0, nextFrame = 0, focusStart = 0;
    bool hasFocus = false, isMinimised = false;  // the window
    bool focused = false, paused = false;        // as the application was told
    bool closing = false;                        // the player wants the window closed
    int unchanged = 0;                           // frames since the last event
} run;

// Kept outside `run`, which Start replaces as a whole. quitRequests only rises: RunLastFrame
// compares it to notice a request made while the program is quitting already.
std::atomic<bool> quitting = false, failed = false;
std::atomic<int> status = 0, quitRequests = 0;

// Counts the calls of Wake until Rest reads it, so a Wake just before the wait isn't lost.
// Non-blocking, or that read would hang after a wait that ended for another reason.
const int wakeUp = eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC);

// The whole text has to be digits: "60x", "-1" and an empty text are refused, and so is
// 4294967296, which doesn't fit into 32 bits.
std::uint32_t ParseNumber(std::string_view option, std::string_view text, std::uint32_t least) {
    std::uint32_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size() || number < least) {
        throw Error(std::string(option) + " needs a number of at least " + std::to_string(least) +
                    ", not \"" + std::string(text) + "\".");
    }
    return number;
}

// Caps the number so that it fits an int: 3000000000 gives 1000000000 rather than a negative
// count. 0 is refused.
int ParseCount(std::string_view option, std::string_view text) {
    return static_cast<int>(std::min(ParseNumber(option, text, 1), 1'000'000'000u));
}

void ParseSize(std::string_view value, Options& options) {
    const std::size_t cross = value.find('x');
    if (cross == std::string_view::npos) throw Error("--size needs width x height, as in 540x960.");
    options.width = ParseCount("--size", value.substr(0, cross));
    options.height = ParseCount("--size", value.substr(cross + 1));
    options.isSizeAsked = true;
    const auto [shorter, longer] = std::minmax(options.width, options.height);
    if (longer > kMaxSide) {
        throw Error("--size allows sides of up to " + std::to_string(kMaxSide) + " pixels, not " +
                    std::string(value) + ".");
    }
    if (longer > shorter * kMaxAspect)
        throw Error("--size " + std::string(value) + " is too thin to play in.");
}

Options ParseOptions(int argc, char** argv) {
    Options options;
    for (int i = 1; i < argc; i++) {
        const std::string_view option = argv[i];
        if (option == "--headless") {
            options.headless = true;
            continue;
        }
        if (option == "--no-pixels") {
            options.pixels = false;
            continue;
        }
        if (option == "--help" || option == "-h") {
            options.help = true;
            return options;
        }
        const std::string_view known[] = {"--size", "--frames", "--seed",   "--input",
                                          "--shot", "--data",   "--content"};
        if (std::ranges::find(known, option) == std::end(known)) {
            throw Error("Unknown option " + std::string(option) + ". --help lists them.");
        }
        if (i + 1 == argc || !*argv[i + 1])
            throw Error(std::string(option) + " needs a value. --help tells which.");
        const std::string_view value = argv[++i];
        if (option == "--size") {
            ParseSize(value, options);
        } else if (option == "--frames") {
            options.frames = ParseCount(option, value);
        } else if (option == "--seed") {
            options.seed = ParseNumber(option, value, 0);
        } else {
            (option == "--input"  ? options.input
             : option == "--shot" ? options.shot
             : option == "--data" ? options.data
                                  : options.content) = value;
        }
    }
    // Only the last frames before the shot are rasterized, and BeginFrame can tell which they are
    // only when it knows the number of frames.
    if (!options.pixels && (!options.headless || (!options.shot.empty() && options.frames == 0)))
        throw Error("--no-pixels needs --headless, and --frames for a --shot.");
    return options;
}

// The folder beside the program, where the build puts it; "" when there is none.
std::string FindContent() {
    char* base = SDL_GetBasePath();
    const std::string folder = std::string(base ? base : "./") + "content";
    SDL_free(base);
    return files::IsFolder(folder) ? folder : "";
}

// Opens all that the program needs, in the order in which one needs the other.
void Open(const Options& options) {
    if (options.headless) {
        clock::UseVirtual(kVirtualStart);
    } else {
        signals::Catch();  // a test that hangs can be ended; only players need time to save
    }
    // A headless run must not depend on what the player has, and not touch it.
    files::OpenDataFolder(options.headless && options.data.empty() ? files::TempFolder() + "/data"
                                                                   : options.data);
    settings::Open();
    const std::string content = options.content.empty() ? FindContent() : options.content;
    if (!content.empty()) assets::Open(content);
    if (!options.input.empty()) input::LoadScript(options.input);
    const bool opensAgain = !options.headless && !options.isSizeAsked;
    display::Open(options.width, options.height, options.headless,
                  opensAgain ? display::ReadPlacement() : std::nullopt);
    fonts::LineHeight({});  // tells at once when there is no font
    sound::Open(options.headless);
}

// Run calls this after any exception that reaches it, even one about the options, so each part has
// to bear being closed without having been opened. Rasterizing may be off and the clock virtual by
// then; both are put back.
void Close() {
    gpu::SetRasterizing(true);
    sound::Close();
    display::Close();
    clock::UseReal();
}

// Lets no exception out, so the frame goes on after a callback that fails. A result needs its
// value for that case before the call, as `done` has in RunSteps.
template <typename Callback>
void Call(Callback callback) {
    try {
        callback();
    } catch (const std::exception& error) {
        log::Line(std::string("error: ") + error.what());
    } catch (...) {
        log::Line("error: something unknown was thrown");
    }
}

void SetFocus(bool focused) {
    if (run.focused == focused) return;
    run.focused = focused;
    run.unchanged = 0;
    Call([&] { run.application->OnFocus(focused); });
}

void SetPaused(bool paused) {
    if (run.paused == paused) return;
    run.paused = paused;
    Call([&] { run.application->OnPause(paused); });
}

void NoteFocus(bool hasFocus) {
    run.hasFocus = hasFocus;
    // A key lifted over another window may never be reported to this one, so losing the focus lets
    // go of what is held.
    if (hasFocus)
        run.focusStart = clock::Ticks();
    else
        input::ReleaseAll();
    sound::SetPaused(!hasFocus);
}

void NoteMinimised(bool isMinimised) {
    run.isMinimised = isMinimised;
    gpu::SetRasterizing(!isMinimised);
}

/// Who turns away while the game loads finds it ready.
void TellWindow() {
    if (run.focused == run.hasFocus && run.paused == run.isMinimised) return;
    // While the application arrives, only a gained focus or a restored window is passed on. The
    // rest stays a difference between the flags, and is looked at again with the next TakeEvents.
    const bool arrives = run.application->IsArriving();
    if (run.hasFocus || !arrives) SetFocus(run.hasFocus);
    if (!run.isMinimised || !arrives) SetPaused(run.isMinimised);
}

/// The press that brings the focus back does nothing else. It comes a moment after the focus, and is seen
/// when the frame that has begun with it is over.
bool BringsFocus(const SDL_Event& event) {
    constexpr std::int64_t kMoment = clock::kTicksPerSecond / 20;
    if (event.type != SDL_MOUSEBUTTONDOWN && event.type != SDL_FINGERDOWN) return false;
    // frameStart is still that of the frame before, as BeginFrame takes the events first. With the
    // focus gained at 1000 ms, presses are dropped as long as that frame began before 1050 ms.
    return !run.options.headless && (!run.hasFocus || run.frameStart < run.focusStart + kMoment);
}

/// Alt and Enter switch between the window and the full screen.
bool SwitchesFullScreen(const SDL_Event& event) {
    const SDL_Keysym& key = event.key.keysym;
    if (event.type != SDL_KEYDOWN || key.sym != SDLK_RETURN || !(key.mod & KMOD_ALT)) return false;
    // A repeat is swallowed too but switches nothing, or holding the keys would flip the window to
    // and fro.
    if (!event.key.repeat) display::SetFullScreen(!display::FullScreen());
    return true;
}

/// Where no window manager gives the focus to the window that is pressed.
void TakeFocus(Uint32 windowId) {
    SDL_Window* window = SDL_GetWindowFromID(windowId);
    if (window && window != SDL_GetKeyboardFocus()) SDL_SetWindowInputFocus(window);
}

void TakeEvents() {
    SDL_Event event;
    while (!display::IsLost() && SDL_PollEvent(&event)) {
        run.unchanged = 0;
        display::Collect(event);
        if (event.type == SDL_QUIT) {
            run.closing = true;
            // While the program quits, AnswerClosing no longer listens. A new request with the
            // same status makes RunLastFrame return false, so whoever loops on it can stop.
            if (IsQuitting()) RequestQuit(status);
        }
        if (event.type == SDL_MOUSEBUTTONDOWN && !run.options.headless) TakeFocus(event.button.windowID);
        if (event.type == SDL_WINDOWEVENT && !run.options.headless) {
            switch (event.window.event) {
                case SDL_WINDOWEVENT_FOCUS_GAINED:
                    NoteFocus(true);
                    break;
                case SDL_WINDOWEVENT_FOCUS_LOST:
                    NoteFocus(false);
                    break;
                case SDL_WINDOWEVENT_MINIMIZED:
                    NoteMinimised(true);
                    break;
                case SDL_WINDOWEVENT_RESTORED:
                    NoteMinimised(false);
                    break;
            }
        }
        if (!BringsFocus(event) && !SwitchesFullScreen(event)) input::Collect(event);
    }
    if (signals::Take() || display::IsLost()) RequestQuit();
    if (!IsQuitting() && run.application) TellWindow();
}

void BeginFrame() {
    TakeEvents();
    const std::int64_t now = clock::Ticks();
    const float seconds = static_cast<float>(now - run.frameStart) / clock::kTicksPerSecond;
    run.frameStart = now;
    run.frames++;
    run.unchanged++;
    // With --frames 10 and a shot, frames 8, 9 and 10 are rasterized, the others not.
    if (const Options& options = run.options; !options.pixels)
        gpu::SetRasterizing(!options.shot.empty() && run.frames > options.frames - kShotFrames);
    display::BeginFrame();
    input::BeginFrame(display::Width(), display::Height(), seconds);
}

/// A game that stands still behind another window isn't painted again, until the system or the player asks.
bool IsPictureDue() {
    constexpr int kLastPictures = 3;
    // BeginFrame counts after it has taken the events, so the frame that took one is number 1.
    // Without the focus, 1, 2 and 3 are painted; once the count is 4, Step rests unless steps are
    // left.
    return run.options.headless || run.focused || !run.shots.empty() || run.unchanged <= kLastPictures;
}

/// Until an event comes or Wake is called. What goes by the clock looks at it now and then.
///
/// SDL could wait by itself. But then Wake would reach it through the X server, from any thread, and the end
/// of the server would end the program there.
void Rest() {
    constexpr int kMost = 1000, kMostWhenUntold = 100;
    if (display::IsLost()) return;
    // Events that SDL has already read from the connection lie in its queue, where poll doesn't
    // see them: without this look they could wait for the whole timeout.
    SDL_PumpEvents();
    if (SDL_HasEvents(SDL_FIRSTEVENT, SDL_LASTEVENT)) return;
    pollfd sources[] = {{wakeUp, POLLIN, 0}, {display::Connection(), POLLIN, 0}};
    // poll passes over a negative descriptor, so without a connection only the timeout leads back
    // to the events, hence the shorter one.
    const bool isTold = display::Connection() >= 0 && SDL_NumJoysticks() <= 0;  // pads have to be asked
    poll(sources, std::size(sources), isTold ? kMost : kMostWhenUntold);
    eventfd_t count;
    // Sets the counter back to 0, however many Wakes came. Left as it is, it would end each later
    // poll at once.
    eventfd_read(wakeUp, &count);
}

void ClearScreen() {
    gpu::SetTarget(gpu::kScreen);
    gpu::Clear({.depth = true, .color = true, .stencil = true});
}

void WriteShot(const std::string& path) {
    const Bitmap picture =
        gpu::ReadPixels(gpu::kScreen, {0, 0, gpu::Width(gpu::kScreen), gpu::Height(gpu::kScreen)});
    files::Write(path, images::EncodePng(picture));
}

void WaitForNextFrame() {
    // When the display waits for the screen, the asked rate doesn't count and only the cap
    // remains. Otherwise an asked 60 gives 60, and an asked 300 or none gives 250.
    const int asked = display::VSyncCount() > 0 ? 0 : display::TargetFrameRate();
    const int rate = asked > 0 ? std::min(asked, kMostFramesPerSecond) : kMostFramesPerSecond;
    if (clock::IsVirtual()) {
        clock::Advance(clock::kTicksPerSecond /
                       (display::TargetFrameRate() > 0 ? display::TargetFrameRate() : 60));
        return;
    }
    // With a step of 4 ms and nextFrame at 1000, a frame done at 1003 moves it to 1004 and waits 1
    // ms. One done at 1050 moves it to 1046, not 1004, so at most one step is made up.
    const std::int64_t step = clock::kTicksPerSecond / rate, now = clock::Ticks();
    // After a slow frame the next ones don't hurry to catch up.
    run.nextFrame = std::max(run.nextFrame + step, now - step);
    if (run.nextFrame > now)
        SDL_Delay(static_cast<Uint32>((run.nextFrame - now) * 1000 / clock::kTicksPerSecond));
}

void ShowPicture() {
    // The pictures are read before PaintNotices runs, so its work isn't in them. The list is
    // emptied first: a shot that fails isn't tried again.
    for (const std::string& path : std::exchange(run.shots, {})) {
        Call([&] { WriteShot(path); });
    }
    Call(dialogs::PaintNotices);
    if (!run.isMinimised) display::Present();
}

void EndFrame() {
    WaitForNextFrame();
    if (run.options.frames > 0 && run.frames >= run.options.frames) RequestQuit(status);
}

void RunSteps() {
    // Goes by index and reads the size anew, since push_back makes the iterators of a deque
    // invalid; a step added now runs in this same frame. Erasing moves the next one to i, so i
    // stays.
    for (std::size_t i = 0; i < run.steps.size();) {
        bool done = true;  // one that fails isn't tried again
        Call([&] { done = run.steps[i](); });
        if (done) {
            run.steps.erase(run.steps.begin() + static_cast<std::ptrdiff_t>(i));
        } else {
            i++;
        }
    }
}

// Each part may ask to quit, after which no further one is begun. The render targets come before
// the screen, which may use them, and the input pass is left out when there is no finger.
void Paint(Application& application) {
    const std::function<void()> parts[] = {
        [&] { application.OnRenderTargets(); },
        [&] {
            if (!input::Touches().empty()) application.OnGui(Application::Gui::Input);
        },
        [&] {
            if (!application.KeepsPicture()) ClearScreen();
            application.OnGui(Application::Gui::Repaint);
        },
    };
    for (const auto& part : parts) {
        if (IsQuitting()) return;
        Call(part);
    }
    ShowPicture();
}

void AnswerClosing() {
    // Takes the wish back as it is answered: when OnClose refuses, the game goes on until the
    // player asks again.
    if (IsQuitting() || !std::exchange(run.closing, false)) return;
    bool ends = true;  // whatever fails
    Call([&] { ends = run.application->OnClose(); });
    if (ends && !IsQuitting()) RequestQuit();
}

void RunFrame() {
    Application& application = *run.application;
    BeginFrame();
    const std::function<void()> parts[] = {
        RunSteps,
        [&] { application.OnUpdate(); },
        [&] { application.OnLateUpdate(); },
    };
    for (const auto& part : parts) {
        if (IsQuitting()) return;
        Call(part);
    }
    if (IsPictureDue()) Paint(application);
    if (!IsQuitting()) EndFrame();
}

/// Who starts the program by an icon sees no terminal.
void ShowError(const char* what, bool hasWindow) {
    std::fprintf(stderr, "%s\n", what);
    if (hasWindow && !isatty(STDERR_FILENO))
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "", what, nullptr);
}

}  // namespace

void Start(Options options, const std::function<std::unique_ptr<Application>()>& make) {
    quitting = failed = false;
    status = 0;
    run = {};
    run.options = std::move(options);
    Open(run.options);
    run.application = make();
    run.start = run.frameStart = run.nextFrame = clock::Ticks();
    Call([] { run.application->OnCreate(); });
    if (!IsQuitting()) Call([] { run.application->OnStart(); });
    display::FillScreenAgain();
    NoteFocus(display::HasFocus());
    if (!IsQuitting()) SetFocus(true);
}

bool Step() {
    if (IsQuitting()) return false;
    // Waits when there is nothing to paint and no step to run. While paused it waits in any case
    // and then only takes events: nothing is updated and no frame is counted.
    if (run.paused || (!IsPictureDue() && run.steps.empty())) Rest();
    if (run.paused)
        TakeEvents();
    else
        RunFrame();
    AnswerClosing();
    return !IsQuitting();
}

int Finish() {
    quitting = true;
    if (!run.options.headless) signals::WatchTheEnd();
    if (!run.options.shot.empty()) {
        try {
            WriteShot(run.options.shot);
        } catch (const std::exception& error) {
            log::Line(std::string("The picture wasn't written: ") + error.what());
            status = 1;
        }
    }
    Call([] { run.application->OnQuit(); });
    run.application = nullptr;
    if (const auto placement = display::GetPlacement()) display::WritePlacement(*placement);
    // Comes after OnQuit and the application's destructor, so what they set is saved too.
    settings::Save();
    Close();
    signals::StopWatching();
    // A status that was asked for stays; 0 becomes 1 when NoteFailure was called or the display is
    // lost.
    return status == 0 && (failed || display::IsLost()) ? 1 : status.load();
}

int Run(int argc, char** argv, const std::function<std::unique_ptr<Application>()>& make) {
    bool hasWindow = false;
    try {
        Options options = ParseOptions(argc, argv);
        if (options.help) {
            std::fputs(kHelp, stdout);
            return 0;
        }
        hasWindow = !options.headless;
        Start(std::move(options), make);
        while (Step()) {
        }
        return Finish();
    } catch (const std::exception& error) {
        // As in Finish, the application goes first, because its destructor may still use what
        // Close closes.
        run.application = nullptr;
        Close();
        ShowError(error.what(), hasWindow);
        return 2;
    }
}

const Options& GetOptions() {
    return run.options;
}

// The last caller's status counts. This doesn't end a Rest: without Wake, a request from another
// thread may be noticed up to 1000 ms later.
void RequestQuit(int exitStatus) {
    status = exitStatus;
    quitting = true;
    ++quitRequests;
}

bool IsQuitting() {
    return quitting;
}

void NoteFailure() {
    failed = true;
}

bool HasFailed() {
    return failed;
}

void Wake() {
    eventfd_write(wakeUp, 1);
}

int TotalFrames() {
    return run.frames;
}

float TimeSinceStart() {
    // Subtracts whole ticks and divides as double, since a float holds every whole number only up
    // to 16,777,216. The result stays the same until the next frame begins.
    return static_cast<float>(static_cast<double>(run.frameStart - run.start) / clock::kTicksPerSecond);
}

void StartStep(std::function<bool()> step) {
    run.steps.push_back(std::move(step));
}

bool RunInnerFrame(const std::function<void()>& paint) {
    // run.closing is left set, so the loop around this can end and AnswerClosing then asks
    // OnClose.
    return !IsQuitting() && RunLastFrame(paint) && !run.closing;
}

// Paints a frame of its own, without steps or updates, even while quitting. As IsQuitting may be
// true already, a new request shows only in the count; reaching the limit of --frames makes one
// too.
bool RunLastFrame(const std::function<void()>& paint) {
    const int requests = quitRequests;
    if (!run.options.headless && IsQuitting()) signals::WatchTheEnd();  // the player reads
    // The caller may be in the midst of drawing into another target, and ClearScreen changes it.
    const gpu::TextureId target = gpu::GetTarget();
    if (!IsPictureDue()) Rest();
    BeginFrame();
    ClearScreen();
    Call(paint);
    ShowPicture();
    EndFrame();
    gpu::SetTarget(target);
    return quitRequests == requests;
}

void SaveScreenshot(std::string_view path) {
    run.shots.emplace_back(path);
}

// Makes no application, so frames can come only from RunInnerFrame and RunLastFrame; Step would
// need one.
void StartHeadless(int width, int height) {
    run = {};  // an earlier one may have ended
    run.options.headless = true;
    run.start = run.frameStart = clock::Ticks();
    quitting = failed = false;
    display::Open(width, height, true);
}

}  // namespace host::program
