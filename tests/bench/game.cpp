// The whole game against its limits, on one core: the automatic player plays ten years, and the store of the
// last winter is then watched for a day. Pictures are drawn only where their cost is measured. Times are
// those of the CPU, so that other programs count for little. Ends with 1 when a figure is over its limit.

#include "base/graphics/DrawingWatch.h"
#include "game/player/AppData.h"
#include "game/screens/main/GameForm.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "game/store/people/HumanManager.h"
#include "game/turn/SaveManager.h"
#include "host/Files.h"
#include "host/Gpu.h"
#include "host/sdl/Screen.h"
#include "tests/game/playthrough/AutoPlayer.h"
#include "tests/support/CountAllocations.h"

#include <malloc.h>
#include <sched.h>

#include <cstdio>
#include <ctime>
#include <fstream>
#include <numeric>
#include <thread>

namespace game {
namespace {

constexpr char kUsage[] =
    "bench_game          plays ten years, then watches the store for a day\n"
    "bench_game FOLDER   only watches the first saved game of this data folder\n"
    "bench_game --brief  a little of everything, without limits\n";

constexpr int kWidth = 540, kHeight = 960, kYears = 10;
bool isBrief = false;

// --- Measuring ---------------------------------------------------------------------------------------------

double Milliseconds(clockid_t clock) {
    timespec now;
    clock_gettime(clock, &now);
    return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) / 1e6;
}

double Time(auto action, clockid_t clock = CLOCK_THREAD_CPUTIME_ID) {
    const double start = Milliseconds(clock);
    action();
    return Milliseconds(clock) - start;
}

/// "VmRSS:" is what the process has in memory, "VmHWM:" the most that it ever had.
double Megabytes(std::string_view field = "VmRSS:") {
    std::ifstream status("/proc/self/status");
    for (std::string word; status >> word && word != field;) {
    }
    double kilobytes = 0;
    status >> kilobytes;
    return kilobytes / 1024;
}

void KeepToOneCore() {
    cpu_set_t cores;
    CPU_ZERO(&cores);
    CPU_SET(sched_getcpu(), &cores);
    sched_setaffinity(0, sizeof cores, &cores);
    setenv("LP_NUM_THREADS", "0", 1);
}

struct Series {
    std::vector<double> values;

    double Mean() const { return std::reduce(values.begin(), values.end()) / std::ssize(values); }
    /// What this share of the values doesn't exceed.
    double Quantile(double share) const {
        std::vector<double> sorted = values;
        std::ranges::sort(sorted);
        return sorted.at(static_cast<std::size_t>(share * static_cast<double>(sorted.size() - 1)));
    }
    double Worst() const { return Quantile(1); }
};

bool isOverLimit = false;

void Report(const char* what, double figure, const char* unit, double limit) {
    isOverLimit |= figure >= limit;
    std::printf("%-52s %8.2f %-2s  limit %g%s\n", what, figure, unit, limit, figure < limit ? "" : "  OVER");
    std::fflush(stdout);
}

void Detail(const char* what, double figure, const char* unit = "") {
    std::printf("  %-50s %8.2f %s\n", what, figure, unit);
}

// --- The start ---------------------------------------------------------------------------------------------

/// Opens the display and draws once. A software driver loads its compiler for that.
void StartDriver() {
    host::display::Open(kWidth, kHeight, true);
    host::gpu::DrawRect({}, {});
    host::gpu::ReadPixels(host::gpu::kScreen, {0, 0, 1, 1});
}

// --- The years ---------------------------------------------------------------------------------------------

/// Leaves the records of the last winter's beginning, or briefly of the first day, in `winter`. Returns the
/// memory at the end of each year.
Series PlayYears(support::Game& game, const std::string& winter) {
    using playthrough::AutoPlayer;
    Series memory;
    AutoPlayer player(game, AutoPlayer::Style::Careful, "bench");
    player.StartGame();
    player.FollowTutorial();
    const auto keep = [&] {
        player.Save();
        host::files::Copy(host::files::DataFolder() + "/rs", winter);
    };
    if (isBrief) {
        keep();
        return memory;
    }
    for (int year = 1; year <= kYears; ++year) {
        if (year == kYears) {
            player.PlayUntil(year, CElapsedTime::SEASON_ID::WINTER);
            keep();
        }
        player.PlayUntil(year + 1);
        player.hands.screen.record.TakeLaidOut();  // it would keep every text that it has seen
        player.hands.screen.record.TakeFaults();
        malloc_trim(0);  // what is free for the next use isn't kept
        memory.values.push_back(Megabytes());
    }
    return memory;
}

void ReportMemory(const Series& years, double driver) {
    constexpr int kSettledYear = 5;  // by then the stores have their size, and most pictures have been seen
    constexpr double kLevel = 25;
    Report("Memory, the most", Megabytes("VmHWM:"), "MB", 250);
    Detail("of it the GL driver, before the game has a picture", driver, "MB");
    if (years.values.empty()) return;
    Report("  growth from year 5 to year 10", years.values.back() - years.values[kSettledYear - 1], "MB",
           kLevel);
    std::printf("  at the end of each year:");
    for (const double megabytes : years.values)
        std::printf(" %.0f", megabytes);
    std::printf("\n");
}

// --- A day in the store ------------------------------------------------------------------------------------

void LoadRecords(support::Game& game, const std::string& records) {
    const std::string ours = host::files::DataFolder() + "/rs";
    SaveManager::GetInstance()->CancelAutoSave();
    host::files::RemoveTree(ours);
    host::files::Copy(records, ours);
    game.Load();
}

struct Day {
    Series times, allocations, layouts;
    double busiestHour = 0;  // its mean time
    int mostPeople = 0;
};

/// Frames that open a screen or save the game aren't the store's.
Day WatchDay(support::Game& game) {
    static int layouts = 0;
    const port::Temporarily watch(
        DrawingWatch::OnLayout, +[](const Text&) { ++layouts; });
    Day day;
    const int hours = isBrief ? 1 : CElapsedTime::MONTH_FRAME / CElapsedTime::HOUR_FRAME;
    for (int hour = 0; hour < hours; ++hour) {
        Series times;
        for (int i = 0; i < CElapsedTime::HOUR_FRAME; ++i) {
            game.CloseScreens();
            layouts = support::allocations = 0;
            const double time = Time([&] { game.Frames(); });
            const int allocations = support::allocations;
            if (SaveManager& saves = *SaveManager::GetInstance(); saves.IsWriting()) {
                saves.Finish();
            } else if (support::Game::Top<GameForm>()) {
                times.values.push_back(time);
                day.allocations.values.push_back(allocations);
                day.layouts.values.push_back(layouts);
            }
        }
        day.times.values.insert(day.times.values.end(), times.values.begin(), times.values.end());
        day.busiestHour = std::max(day.busiestHour, times.Mean());
        day.mostPeople = std::max<int>(day.mostPeople, std::ranges::distance(HumanManager::Everybody()));
    }
    return day;
}

/// The driver draws with the CPU, and only what somebody wants to see.
void ReportPictures(support::Game& game, const char* what, double limit) {
    constexpr int kFrames = 200;
    host::gpu::SetRasterizing(true);
    game.Frames(5);  // the first ones are whole
    Series times;
    for (int i = 0; i < kFrames; ++i) {
        game.CloseScreens();
        times.values.push_back(Time(
            [&] {
                game.Frames();
                host::gpu::ReadPixels(host::gpu::kScreen, {0, 0, 1, 1});
            },
            CLOCK_PROCESS_CPUTIME_ID));
    }
    host::gpu::SetRasterizing(false);
    Report(what, times.Quantile(0.5), "ms", limit);
    Detail("99 of 100 stay under", times.Quantile(0.99), "ms");
    Detail("draw calls", host::gpu::DrawCalls());
}

void ReportFrames(support::Game& game) {
    const Day day = WatchDay(game);
    Report("Update and paint, mean of the busiest hour", day.busiestHour, "ms", 1.5);
    Detail("mean of the day", day.times.Mean(), "ms");
    Detail("99 of 100 frames stay under", day.times.Quantile(0.99), "ms");
    Detail("the worst frame", day.times.Worst(), "ms");
    Detail("people, the most", day.mostPeople);
    Detail("allocations a frame, median", day.allocations.Quantile(0.5));
    Detail("allocations a frame, mean", day.allocations.Mean());
    Detail("texts laid out a frame, mean", day.layouts.Mean());
}

/// The day has brought the ending, and with it the largest system record, which the main thread writes.
void ReportAutoSaves(support::Game& game) {
    SaveManager& saves = *SaveManager::GetInstance();
    Series shares;
    for (int i = 0; i < 20; ++i) {
        game.Frames(10);
        game.CloseScreens();
        saves.Finish();
        const double packing = Time([&] {
            AppData::AutoSave();
            saves.Finish();
        });
        // The game would go on until the writer hands the rest back.
        std::this_thread::sleep_for(std::chrono::milliseconds(200));
        shares.values.push_back(packing + Time([&] { saves.Finish(); }));
    }
    Report("The main thread's share of an automatic save, mean", shares.Mean(), "ms", 10);
    Detail("the worst", shares.Worst(), "ms");
}

int Run(const char* folder) {
    KeepToOneCore();
    const double bare = Megabytes();
    const double driverTime = Time(StartDriver, CLOCK_PROCESS_CPUTIME_ID);
    const double driverMemory = Megabytes() - bare;
    support::Game game({.english = true, .width = kWidth, .height = kHeight});
    Report("Loading until the title, all threads", Milliseconds(CLOCK_PROCESS_CPUTIME_ID), "ms", 1000);
    Detail("of it the GL driver's start", driverTime, "ms");

    game.Frames(250);  // until all rays of its light have come
    ReportPictures(game, "A frame of the title with its picture, median", 15);

    const support::TempFolder temp;
    const std::string records = folder ? folder + std::string("/rs") : (temp.Path() / "winter").string();
    Series memory;
    if (!folder) {
        const double time = Time([&] { memory = PlayYears(game, records); }, CLOCK_PROCESS_CPUTIME_ID);
        // The player looks at many frames and opens many screens: painting takes a third of this, and packing
        // the game for its saves nearly as much.
        Report("Ten years, all threads and the player", time / 1000, "s", 300);
    }
    LoadRecords(game, records);
    ReportPictures(game, "A frame of the store with its picture, median", 12);
    ReportFrames(game);
    ReportAutoSaves(game);
    ReportMemory(memory, driverMemory);
    return isOverLimit && !isBrief;
}

}  // namespace
}  // namespace game

int main(int argc, char** argv) {
    game::isBrief = argc == 2 && std::string_view(argv[1]) == "--brief";
    const std::string folder = argc > 1 && !game::isBrief ? std::filesystem::absolute(argv[1]).string() : "";
    if (argc > 2 || (!folder.empty() && !host::files::IsFolder(folder + "/rs"))) {
        const bool asks = argc == 2 && std::string_view(argv[1]) == "--help";
        std::fputs(game::kUsage, asks ? stdout : stderr);
        return asks ? 0 : 2;
    }
    const support::TempFolder scripts;  // of input
    std::filesystem::current_path(scripts.Path());
    return game::Run(folder.empty() ? nullptr : folder.c_str());
}
