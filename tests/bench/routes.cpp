// Routes between random free cells of a map of 60 by 60 with walls and shops, and the same ones by the plain
// search of the tests. The map has to find 20,000 a second.

#include "base/port/JRandom.h"
#include "tests/framework/route/PlainSearch.h"
#include "tests/support/MapFixture.h"

#include <benchmark/benchmark.h>

namespace tarvex::framework {
namespace {

constexpr int kSize = 60;

class Town : public MapTest {
  public:
    Town() {
        const int shop = AddHouse({2, 2}).Id();
        // The legend needs the house's id, so the house is added first, and both must come before
        // Load reads the rows.
        legend_['S'] = {{shop, 0}, {ground_, 0}};
        std::vector<std::string> rows;
        for (int y = 0; y < kSize; ++y) {
            rows.emplace_back();
            for (int x = 0; x < kSize; ++x)
                rows.back() += random_.NextInt(5) == 0 ? '#' : '.';
        }
        // Shops replace whatever was drawn there, wall or not: 14 rows (y = 4 to 56) of 7 (x = 4
        // to 52) make 98.
        for (int y = 4; y < kSize; y += 4) {
            for (int x = 4; x < kSize; x += 8)
                rows[static_cast<std::size_t>(y)][static_cast<std::size_t>(x)] = 'S';
        }
        map = Load({rows.begin(), rows.end()});
    }

    // Draws again until it hits bare ground, so it would never return on a map without any.
    Location FreeCell() {
        for (;;) {
            const Location cell(random_.NextInt(kSize), random_.NextInt(kSize));
            if (map->GetMapchip(cell.Xi, cell.Yi)->ModelId() == ground_) return cell;
        }
    }

    Ref<TestMap> map;

  private:
    // A test class can't be instantiated without a body, and here Town is made outside of any
    // test.
    void TestBody() override {}

    // The fixed seed gives every Town the same map and then the same sequence of cells. FindRoutes
    // and FindRoutesPlainly both take two cells a pass, so they search the same pairs in the same
    // order.
    JRandom random_{1};
};

void FindRoutes(benchmark::State& state) {
    Town town;
    for (auto _ : state) {
        // Picking the cells is timed too, here as in the plain search. Nothing makes sure that the
        // two differ or that a way joins them.
        const Location from = town.FreeCell(), to = town.FreeCell();
        benchmark::DoNotOptimize(town.map->Route->GetRoute(nullptr, from.Xi, from.Yi, to.Xi, to.Yi, -1));
    }
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(FindRoutes);

void FindRoutesPlainly(benchmark::State& state) {
    Town town;
    PlainSearch plain(*town.map, RouteGroup::Everyone());
    for (auto _ : state) {
        const Location from = town.FreeCell(), to = town.FreeCell();
        benchmark::DoNotOptimize(plain.GetRoute(from.Xi, from.Yi, {to}, -1));
    }
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(FindRoutesPlainly);

// Takes one cell a pass and no destination, so its starts aren't those of the two benchmarks
// above.
void FloodAll(benchmark::State& state) {
    Town town;
    for (auto _ : state) {
        const Location from = town.FreeCell();
        benchmark::DoNotOptimize(town.map->Route->GetWay(from.Xi, from.Yi));
    }
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(FloodAll);

}  // namespace
}  // namespace tarvex::framework

BENCHMARK_MAIN();
