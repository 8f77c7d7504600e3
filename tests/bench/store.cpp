// The demonstration as the player starts it: how long until its first picture, and what a frame, a save and
// the memory cost with more and more people. Times are CPU time of the main thread. The program's own cost is
// wanted, so the GPU, which may be software, is told to draw nothing.

#include "base/app/IApplication.h"
#include "framework/data/TfSaveManager.h"
#include "game/MyConfig.h"
#include "game/demo/Demo.h"
#include "host/Program.h"
#include "tests/support/PackedContent.h"

#include <GLES3/gl3.h>

#include <chrono>
#include <cstdio>
#include <ctime>
#include <fstream>

// In place of the driver's
extern "C" void glDrawElements(GLenum /*mode*/, GLsizei /*count*/, GLenum /*type*/, const void* /*indices*/) {
}
extern "C" void glDrawArrays(GLenum /*mode*/, GLint /*first*/, GLsizei /*count*/) {}

namespace game::demo {
namespace {

constexpr int kPeople[] = {50, 200, 800};
constexpr int kSettle = 200, kFrames = 200;  // until they are spread over the map; then measured

using Clock = std::chrono::steady_clock;
Clock::time_point start;

double Milliseconds(Clock::duration time) {
    return std::chrono::duration<double, std::milli>(time).count();
}

double CpuTime() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

double MemoryInMegabytes() {
    constexpr double kPages = 4096.0 / (1 << 20);
    long size = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> size >> resident;
    return static_cast<double>(resident) * kPages;
}

/// The host of the program, which measures its calls.
class Watch : public host::program::Application {
  public:
    Watch() : app_(MakeApplication()) {}

    void OnCreate() override { app_->HostCreate(); }
    void OnStart() override { app_->HostStart(); }
    void OnUpdate() override {
        const double begin = CpuTime();
        app_->HostUpdate();
        update_ += CpuTime() - begin;
        if (AppData::Get().Store) Step();
    }
    void OnLateUpdate() override { app_->HostLateUpdate(); }
    void OnRenderTargets() override {
        const double begin = CpuTime();
        app_->HostRenderTargets();
        paint_ += CpuTime() - begin;
    }
    void OnGui(Gui event) override {
        const double begin = CpuTime();
        app_->HostGui(event == Gui::Repaint);
        paint_ += CpuTime() - begin;
        Tell(firstPicture_, true, "first picture");
        Tell(store_, bool(AppData::Get().Store), "picture of the store");
    }
    void OnQuit() override { app_->HostQuit(); }

  private:
    static void Tell(bool& told, bool isThere, const char* what) {
        if (told || !isThere) return;
        told = true;
        std::printf("%s after %.0f ms\n", what, Milliseconds(Clock::now() - start));
    }
    void Step() {
        Store& store = *AppData::Get().Store;
        if (frame_ == 0) {
            const int people = kPeople[round_];
            store.MostCustomers = people;
            while (store.Customers() < people)
                store.AddCustomer();
        }
        if (frame_ == kSettle) update_ = paint_ = 0;
        if (++frame_ <= kSettle + kFrames) return;
        std::printf("%4d people: update %6.2f ms, paint %6.2f ms", kPeople[round_], update_ / kFrames,
                    paint_ / kFrames);
        const double begin = CpuTime();
        TfAppData::SaveGame();
        std::printf(", save %6.2f ms, memory %4.0f MB\n", CpuTime() - begin, MemoryInMegabytes());
        frame_ = 0;
        if (++round_ == std::ssize(kPeople)) host::program::RequestQuit();
    }

    std::unique_ptr<IApplication> app_;
    double update_ = 0, paint_ = 0;
    int round_ = 0, frame_ = 0;
    bool firstPicture_ = false, store_ = false;
};

int Run() {
    std::string options[] = {"store",  "--headless",       "--seed",    "1",
                             "--data", "bench_store.data", "--content", support::PackedContent()};
    std::vector<char*> arguments;
    for (std::string& option : options)
        arguments.push_back(option.data());
    MyConfig::Create<MyConfig>();
    return host::program::Run(static_cast<int>(arguments.size()), arguments.data(),
                              [] { return std::make_unique<Watch>(); });
}

}  // namespace
}  // namespace game::demo

int main() {
    game::demo::start = game::demo::Clock::now();
    return game::demo::Run();
}
