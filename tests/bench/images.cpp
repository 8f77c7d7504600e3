// Drawing 20,000 images through Graphics against writing the same vertices into one buffer by hand and
// drawing it, by turns. CPU time of the whole process in milliseconds, as the GPU may be software. Through
// Graphics it may cost 3 times as much.

#include "base/graphics/Graphics.h"
#include "base/resources/Image.h"
#include "host/Program.h"

#include <benchmark/benchmark.h>

#include <ctime>

namespace tarvex {
namespace {

constexpr int kWidth = 540, kHeight = 960, kCount = 20000, kSize = 8;

// Steps of 7 and 13 pixels spread the squares, and the wrap at 532 and 952, the screen less kSize,
// keeps each one wholly visible. For i = 76, x is 532 % 532 = 0 and y is 988 % 952 = 36. All three
// ways to draw take their places from here, so they do equal work.
template <class Place>
void ForPlaces(Place place) {
    for (int i = 0; i < kCount; i++)
        place(static_cast<float>(i * 7 % (kWidth - kSize)), static_cast<float>(i * 13 % (kHeight - kSize)));
}

class Drawing {
  public:
    Drawing() {
        image_->SetARGBPixels(0, 0, kSize, kSize, std::vector<int>(kSize * kSize, Graphics::LIME));
        state_.texture = image_->GetImage();
    }

    void ByHand() {
        host::gpu::Vertex* v = vertices_.data();
        ForPlaces([&](float x, float y) {
            // Places count y from the top, the vertices from the bottom: y = 0 gives top 960 and
            // bottom 952.
            const float top = kHeight - y, bottom = top - kSize;
            *v++ = {x, top, 0, 0, 1, {}};
            *v++ = {x + kSize, top, 0, 1, 1, {}};
            *v++ = {x + kSize, bottom, 0, 1, 0, {}};
            *v++ = {x, bottom, 0, 0, 0, {}};
        });
        host::gpu::Draw(state_, host::gpu::Primitive::Quads, vertices_);
    }
    void AtOnce() {
        graphics_.ResetRender();
        ForPlaces([&](float x, float y) { graphics_.DrawImage(image_, x, y); });
    }
    void InSection() {
        graphics_.ResetRender();
        graphics_.BeginGLRender(true);
        ForPlaces([&](float x, float y) { graphics_.DrawImage(image_, x, y); });
        graphics_.EndGLRender(true);
    }

  private:
    Ref<Image> image_ = Image::CreateImage(kSize, kSize, Image::Format::ARGB32);
    Graphics graphics_;
    // Sized once, so ByHand times no allocation. It writes four vertices for each place without a
    // bounds check, so this size must follow any change to ForPlaces.
    std::vector<host::gpu::Vertex> vertices_{kCount * 4};
    host::gpu::State state_;
};

double CpuTime() {
    std::timespec time;
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

void Images(benchmark::State& state) {
    // Comes before Drawing, whose constructor already asks for a texture.
    host::program::StartHeadless(kWidth, kHeight);
    Drawing drawing;
    const auto time = [&](void (Drawing::*draw)()) {
        const double start = CpuTime();
        (drawing.*draw)();
        // Reading a pixel back waits for the drawing, so its cost falls into this span and not
        // into that of the next way.
        benchmark::DoNotOptimize(host::gpu::ReadPixels(host::gpu::kScreen, {0, 0, 1, 1}));
        return CpuTime() - start;
    };
    double byHand = 0, atOnce = 0, inSection = 0;
    for (auto _ : state) {
        byHand += time(&Drawing::ByHand);
        atOnce += time(&Drawing::AtOnce);
        inSection += time(&Drawing::InSection);
    }
    // The benchmark's own time covers all three ways together, and only these counters tell them
    // apart. Each is the mean for one pass of kCount images.
    state.counters["by_hand"] = byHand / static_cast<double>(state.iterations());
    state.counters["at_once"] = atOnce / static_cast<double>(state.iterations());
    state.counters["in_section"] = inSection / static_cast<double>(state.iterations());
}
BENCHMARK(Images)->MinWarmUpTime(0.5)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace tarvex

BENCHMARK_MAIN();
