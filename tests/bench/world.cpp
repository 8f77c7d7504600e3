// A world of moving sprites, updated and drawn frame by frame: once it is steady it allocates nothing, and
// its CPU time (of the whole process, as the GPU may be software) grows in proportion to the number of
// sprites.

#include "base/app/IApplication.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/input/SurfaceManagerBase.h"
#include "base/port/Config.h"
#include "base/resources/Image.h"
#include "framework/widgets/TfUtil.h"
#include "framework/world/WorldComponent.h"
#include "framework/world/surfaces/TfGameView.h"
#include "host/Program.h"
#include "tests/support/CountAllocations.h"

#include <benchmark/benchmark.h>

#include <ctime>

namespace tarvex::framework {
namespace {

constexpr int kSize = 1000, kSprite = 16;

class Sprite : public WorldObject {
  public:
    explicit Sprite(const Ref<Image>& image)
        : WorldObject(Flags::Update | Flags::DynamicRender), image_(image) {
        Position = {static_cast<float>(TfUtil::Random(kSize)), static_cast<float>(TfUtil::Random(kSize))};
    }
    Text ClassName() const override { return u"Sprite"; }

  protected:
    void OnUpdate() override {
        // Turning before the step undoes an overstep exactly: with a way of 2 a sprite goes from
        // 999 to 1001, turns, and is back at 999 in the next frame.
        if (Position.X < 0 || Position.X > kSize) way_.X = -way_.X;
        if (Position.Y < 0 || Position.Y > kSize) way_.Y = -way_.Y;
        Position += way_;
    }
    void OnDynamicRender(Graphics& g) override { g.DrawImage(image_, Position.X, Position.Y - kSprite); }

  private:
    // Refers to the application's own image_, which the sprites share, so it can be used only as
    // long as the Application lives.
    const Ref<Image>& image_;
    PointF way_{static_cast<float>(TfUtil::Random(5) - 2), static_cast<float>(TfUtil::Random(5) - 2)};
};

class Screen : public FormBase {
  public:
    Screen() : FormBase(1) {}
    bool Update() override {
        UpdateComponents();
        return true;
    }
    void Draw(Graphics& g) override { DrawComponents(g); }
};

class Surfaces : public SurfaceManagerBase {
  public:
    Surfaces() {
        const auto view = Make<TfGameView>();
        view->SetSize(kSize, kSize);
        view->SetScaleRatio(100);
        GetSurfaceList().Add(view);
    }

  protected:
    void AdjustSurfaceLayout() override {}
};

class Application : public IApplication {
  public:
    explicit Application(int sprites) {
        host::program::StartHeadless(kSize, kSize);
        Config::ENGINE_EDITOR = Config::DEBUG = Config::PRINT = Config::SHOW_FPS = false;
        Canvas::GetInstance().SetSurfaceManager(&surfaces_);
        HostCreate();
        HostStart();
        image_->SetARGBPixels(0, 0, kSprite, kSprite, std::vector<int>(kSprite * kSprite, Graphics::LIME));
        const auto screen = Make<Screen>();
        const auto world = screen->AddComponent(Make<WorldComponent>(u"world"));
        for (int i = 0; i < sprites; i++)
            world->Add(Make<Sprite>(image_));
        forms_.Push(screen);
        // Ten frames before any measuring let the world settle, so that what is allocated only at
        // the start is not counted.
        for (int i = 0; i < 10; i++)
            Frame();
    }
    // Canvas is reached as a single instance while surfaces_ dies with this object, so the pointer
    // is withdrawn here: members are destroyed only after this body has run.
    ~Application() override { Canvas::GetInstance().SetSurfaceManager(nullptr); }

    void Frame() {
        HostUpdate();
        HostLateUpdate();
        HostRenderTargets();
        HostGui(true);
    }

  protected:
    void OnUpdate() override { forms_.Execute(); }
    void OnDraw() override { forms_.OnDraw(); }

  private:
    FormManagerBase forms_;
    Surfaces surfaces_;
    const Ref<Image> image_ = Image::CreateImage(kSprite, kSprite, Image::Format::ARGB32);
};

void UpdateAndDraw(benchmark::State& state) {
    Application application(static_cast<int>(state.range(0)));
    int allocations = 0;
    for (auto _ : state) {
        // Only the counted frame lies between the two clock readings; the building of the world
        // stays outside the loop. The difference is in clock ticks, so it is divided to give the
        // seconds that SetIterationTime expects.
        const std::clock_t begin = std::clock();
        allocations += support::CountAllocations([&] { application.Frame(); });
        state.SetIterationTime(static_cast<double>(std::clock() - begin) / CLOCKS_PER_SEC);
    }
    // The sum over all iterations and not a mean per frame, so that even a single allocation in a
    // long run shows.
    state.counters["allocations"] = allocations;
    state.SetComplexityN(state.range(0));
}
// UseManualTime makes the benchmark take the times set in the loop. Each number of sprites is
// double the one before, so under linear growth the time doubles too; the fit to oN uses the
// number given to SetComplexityN.
BENCHMARK(UpdateAndDraw)
    ->ArgsProduct({{1000, 2000, 4000, 8000}})
    ->Complexity(benchmark::oN)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace tarvex::framework

BENCHMARK_MAIN();
