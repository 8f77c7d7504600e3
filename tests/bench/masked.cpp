/*
 * Times a million additions to XLong and XInt, and a million reads of each, with a volatile 64-bit
 * integer as the yardstick for adding.
 */
#include "base/types/Masked.h"

#include <benchmark/benchmark.h>

namespace {

constexpr int kAdditions = 1'000'000;

template <class Number>
void AddAMillionTimes(benchmark::State& state) {
    // Static, so the run with four threads has them all add to one shared total.
    static Number total;
    for (auto _ : state) {
        for (int i = 0; i < kAdditions; i++)
            total += 1;
    }
    benchmark::DoNotOptimize(static_cast<std::int64_t>(total));
}

// Being volatile, the value is loaded and stored at each addition. Otherwise the compiler could
// fold the loop into a single += 1,000,000.
struct Volatile {
    void operator+=(int n) { value = value + n; }
    explicit operator std::int64_t() const { return value; }
    volatile std::int64_t value;
};

BENCHMARK_TEMPLATE(AddAMillionTimes, Volatile);
BENCHMARK_TEMPLATE(AddAMillionTimes, tarvex::XLong);
BENCHMARK_TEMPLATE(AddAMillionTimes, tarvex::XInt);
BENCHMARK_TEMPLATE(AddAMillionTimes, tarvex::XLong)->Threads(4)->UseRealTime();

template <class Number>
void ReadAMillionTimes(benchmark::State& state) {
    const Number number = 5;
    for (auto _ : state) {
        for (int i = 0; i < kAdditions; i++)
            benchmark::DoNotOptimize(number.Value());
    }
}
BENCHMARK_TEMPLATE(ReadAMillionTimes, tarvex::XLong);
BENCHMARK_TEMPLATE(ReadAMillionTimes, tarvex::XInt);

}  // namespace

BENCHMARK_MAIN();
