// One step of the whole game with so many people on the map, in a store full of shelves. With 60 it may take
// 0.15 ms, and it grows in proportion to them.

#include "game/state/S.h"
#include "tests/support/game/GameFixture.h"
#include "tests/support/game/StoreKit.h"

#include <benchmark/benchmark.h>

namespace game {
namespace {

namespace store = support::store;

void FillStore() {
    const Rect lot = store::Map().Lot.Range();
    for (int yi = lot.Top(); yi < lot.Bottom(); yi += 2) {
        for (int xi = lot.Left(); xi < lot.Right() - 2; ++xi) {
            if (Building* shelf = store::Place(store::kBigShelf, {xi, yi})) store::SellAnything(*shelf);
        }
    }
}

void Step(benchmark::State& state, support::Game& game) {
    game.NewQuietGame();
    FillStore();
    auto step = [&, guest = 0]() mutable {
        if (std::ssize(HumanManager::Everybody()) < state.range(0)) store::Invite(guest++ % 20);
        game.Steps(1);
    };
    while (S::ElapsedTime() < 7000)
        step();
    for (auto _ : state)
        step();
    state.counters["people"] = static_cast<double>(HumanManager::Everybody().size());
}

}  // namespace
}  // namespace game

int main(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    support::Game program;
    auto* step =
        benchmark::RegisterBenchmark("Step", [&](benchmark::State& state) { game::Step(state, program); });
    step->Arg(15)->Arg(60)->Arg(240)->Arg(960)->Iterations(5000)->Unit(benchmark::kMicrosecond);
    benchmark::RunSpecifiedBenchmarks();
}
