// A steady frame of each screen: its update and its drawing up to the GPU. It may cost 0.5 ms of one core. A
// screen whose logic needs arguments runs without it. The argument `english` times that language.

#include "base/graphics/Graphics.h"
#include "game/screens/base/Layout.h"
#include "game/screens/base/ScreenRegistry.h"
#include "tests/support/game/GameFixture.h"

#include <benchmark/benchmark.h>

#include <ctime>

namespace game {
namespace {

/// Runs a screen and times it, apart from the rest of the frame and from whatever else the machine does.
class Stopwatch : public SubForm {
  public:
    explicit Stopwatch(Ref<SubFormEx> screen) : screen_(std::move(screen)) {}

    bool Init() override { return SubForm::Init() && screen_->Init(); }
    bool Update() override {
        return Time([&] { screen_->Update(); }), true;
    }
    void Draw(Graphics& g) override {
        Time([&] { screen_->Draw(g); });
    }
    double TakeSeconds() { return std::exchange(spent_, 0); }

  private:
    static double CpuSeconds() {
        timespec now;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
        return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) / 1e9;
    }
    void Time(auto action) {
        const double start = CpuSeconds();
        action();
        spent_ += CpuSeconds() - start;
    }

    Ref<SubFormEx> screen_;
    double spent_ = 0;
};

void SteadyFrame(benchmark::State& state, support::Game& game, ScreenRegistry::Factory make) {
    game.CloseScreens();
    game.Load();
    const Ref<SubFormEx> screen = make();
    const auto watch = Make<Stopwatch>(screen);
    support::Game::Top()->Push(watch);
    game.Frames(60);
    watch->TakeSeconds();
    for (auto _ : state) {
        game.Frames();
        state.SetIterationTime(watch->TakeSeconds());
    }
    state.counters["elements"] = static_cast<double>(screen->GetLayout().elements.size());
}

}  // namespace
}  // namespace game

int main(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    support::Game game({.english = argc > 1 && std::string_view(argv[1]) == "english"});
    game.NewStockedGame();
    game.Save();
    for (const auto& entry : game::ScreenRegistry::GetInstance().Entries()) {
        benchmark::RegisterBenchmark(entry.name.ToUtf8().c_str(), game::SteadyFrame, std::ref(game),
                                     entry.logic ? entry.logic : entry.bare)
            ->Iterations(300)
            ->UseManualTime()
            ->Unit(benchmark::kMicrosecond);
    }
    benchmark::RunSpecifiedBenchmarks();
}
