// A text on the screen is translated several times a frame. That is to cost about as much as finding it in a
// table.

#include "base/text/Language.h"

#include <benchmark/benchmark.h>

#include <mutex>

using namespace tarvex;

namespace {

std::vector<Text> ScreenTexts() {
    std::vector<Text> texts;
    for (int i = 0; i < 300; ++i)
        texts.push_back(Concat(u"商品", i, u"の開発"));
    return texts;
}

// The yardstick: a lock, a lookup and a copy for each text. The table is filled from the same
// texts before the timing, so find always succeeds and its result needs no check.
void LookUp(benchmark::State& state) {
    const std::vector<Text> texts = ScreenTexts();
    std::mutex lock;
    std::unordered_map<Text, Text> table;
    for (const Text& text : texts)
        table.emplace(text, text);
    for (auto _ : state) {
        for (const Text& text : texts) {
            const std::lock_guard guard(lock);
            benchmark::DoNotOptimize(Text(table.find(text)->second));
        }
    }
    // Counts texts and not passes: one pass is 300 items, which makes the rates of the three
    // benchmarks comparable.
    state.SetItemsProcessed(state.iterations() * texts.size());
}
BENCHMARK(LookUp);

void Translate(benchmark::State& state) {
    const std::vector<Text> texts = ScreenTexts();
    int frame = 0;
    for (auto _ : state) {
        // Each pass stands for one frame, so the number must keep rising, and the cost of clearing
        // the cache is timed along with the translations.
        Language::RemoveExpiredTranslateCache(++frame);
        for (const Text& text : texts)
            benchmark::DoNotOptimize(Language::LT(text));
    }
    state.SetItemsProcessed(state.iterations() * texts.size());
}
BENCHMARK(Translate);

// One fixed text with 300 different numbers, where Translate has 300 different texts.
void TranslateWithNumber(benchmark::State& state) {
    Language::Register();
    for (auto _ : state) {
        for (int i = 0; i < 300; ++i)
            benchmark::DoNotOptimize(Language::LT(u"合計 <0>P !!", i));
    }
    state.SetItemsProcessed(state.iterations() * 300);
}
BENCHMARK(TranslateWithNumber);

}  // namespace

BENCHMARK_MAIN();
