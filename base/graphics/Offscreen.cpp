/*
 * Paints callbacks into an image of its own: a dynamic layer, painted at each render, and static
 * layers, whose meshes are kept until something asks for them anew. RenderTargets checks the
 * layout of the listed targets and then renders them in rising order. PostRender runs the static
 * paint if needed and then the dynamic one; if the dynamic callback has drawn, Compose merges the
 * layers through MeshManager, otherwise the old picture stays. isEmpty_ says that the old picture
 * can't be built upon, staticRendered_ that the static meshes are current. Rendering, clearing and
 * disposal go through RunOnUiThread.
 */
#include "base/graphics/Offscreen.h"

#include "base/graphics/Repaint.h"
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/port/Profiler.h"
#include "base/port/UiThread.h"

#include <algorithm>

namespace tarvex {

namespace {

using LayerMatrix = host::gpu::Matrix;

/// The largest side that pictures may have here.
int ResolutionMax() {
    int side = 8192;
    while (side > 1024 && side > host::gpu::MaxSide())
        side /= 2;
    return side;
}

/// Makes an image the target of all drawing.
class Target {
  public:
    explicit Target(const Image& image) : before_(host::gpu::GetTarget()) {
        host::gpu::SetTarget(image.GetImage());
    }
    Target(const Target&) = delete;
    Target& operator=(const Target&) = delete;
    ~Target() { host::gpu::SetTarget(host::gpu::IsAlive(before_) ? before_ : host::gpu::kScreen); }

  private:
    const host::gpu::TextureId before_;
};

/// A paint of a layer, which may lie inside another paint.
class Paint {
  public:
    // Makes g current until the end of the scope; what was current before comes back even after an
    // exception. A Finally declared after it runs first, so the mesh is ended while g is still
    // current. Density 2 scales by 200, so callbacks go on drawing in units.
    Paint(Graphics& g, int density)
        : before_(Graphics::GetCurrent()), imageExpand_(Graphics::GetImageExpand()) {
        g.ResetRender();
        g.SetFont(Font());
        if (density > 1) g.Scale(static_cast<float>(density) * 100);
        Graphics::SetCurrent(&g);
    }
    Paint(const Paint&) = delete;
    Paint& operator=(const Paint&) = delete;
    ~Paint() {
        Graphics::SetCurrent(before_);
        Graphics::SetImageExpand(imageExpand_);
    }

  private:
    Graphics* const before_;
    const float imageExpand_;
};

/// How many pictures it takes to be sure that the next ones will be like them.
constexpr int kMoment = 30;

int AlphaTypeOf(Image::Format format) {
    return Image::IsAlphaFormat(format) ? Image::ALPHATYPE_ALPHATEST : Image::ALPHATYPE_OPAQUE;
}

}  // namespace

// --- Life --------------------------------------------------------------------------------------------------

Offscreen::Offscreen(Key, RenderMethod dynamicRender, RenderMethod staticRender, GetLayoutMethod layout,
                     int order, int density)
    : dynamicRender_(std::move(dynamicRender)),
      staticRender_(std::move(staticRender)),
      getLayout_(std::move(layout)),
      order_(order),
      density_(std::max(density, 1)),
      useDensity_(density_),
      graDynamics_(*this, true),
      graStatics_(*this, false),
      repaint_(std::make_unique<Repaint>()) {}

Offscreen::~Offscreen() {
    try {
        Dispose();
    } catch (const std::exception& error) {
        Log::Info(u"~Offscreen", error);
    } catch (const port::ThreadAbort&) {
        // On a worker while the program ends, which gives everything back.
    }
}

Ref<Offscreen> Offscreen::CreateOffscreen(RenderMethod dynamicRender, RenderMethod staticRender,
                                          GetLayoutMethod layout, int order, int density) {
    if (!layout) throw port::ArgumentException();
    return RunOnUiThread([&] {
        const auto target = Make<Offscreen>(Key{}, std::move(dynamicRender), std::move(staticRender),
                                            std::move(layout), order, density);
        // Laid out before it joins the list, so a layout that throws leaves no unfinished target
        // there.
        target->CheckLayout();
        // Finds the first live target with a higher order, so equals stay in order of creation: 5
        // put into 0, 5, 9 lands before the 9.
        const auto place = std::ranges::find_if(offscreenList_, [order](const Weak<Offscreen>& other) {
            const auto offscreen = Lock(other);
            return offscreen && offscreen->order_ > order;
        });
        offscreenList_.insert(place, target);
        return target;
    });
}

bool Offscreen::IsLaidOutBy(const FormBase* owner) {
    return std::ranges::any_of(offscreenList_, [owner](const Weak<Offscreen>& other) {
        const auto offscreen = Lock(other);
        return offscreen && offscreen->LayoutOwner == owner;
    });
}

// A second call does nothing. dispose_ is set before image_ becomes null, so methods that use the
// image have to test it first.
void Offscreen::Dispose() {
    if (dispose_) return;
    RunOnUiThread([this] {
        dispose_ = isEmpty_ = true;
        std::erase_if(offscreenList_, [this](const Weak<Offscreen>& other) {
            const auto offscreen = Lock(other);
            return !offscreen || offscreen == this;
        });
        if (image_) image_->Dispose();
        image_ = nullptr;
        images_.clear();
        graDynamics_.Dispose(false);
        graStatics_.Dispose(false);
    });
}

void Offscreen::DisposeAll() {
    while (!offscreenList_.empty()) {
        const auto last = Lock(offscreenList_.back());
        offscreenList_.pop_back();
        if (last) last->Dispose();
    }
}

// --- Size --------------------------------------------------------------------------------------------------

int Offscreen::AdjustDensity(int width, int height, int density, int resolutionMax) {
    // Only the larger side counts, and 64 bits keep the product from overflowing. A side of 3000
    // with density 4 and a limit of 8192 gives 12000, 9000 and then 6000, so 2 comes out. Density
    // 1 is returned even if the side is too large.
    const std::int64_t side = std::max(width, height);
    int adjusted = density;
    while (adjusted > 1 && side * adjusted > resolutionMax)
        adjusted--;
    static bool warned = false;
    if (adjusted != density && Config::DEBUG && !std::exchange(warned, true)) {
        Log::Info(Concat(u"オフスクリーンの解像度が最大サイズを超えたため、density が ", density, u" から ",
                         adjusted, u" へ低下しました。"));
    }
    return adjusted;
}

void Offscreen::CheckLayout() {
    if (dispose_) return;
    int width = 0, height = 0, format = -1, filter = -1;
    getLayout_(width, height, format, filter);
    const int density = AdjustDensity(width, height, density_, ResolutionMax());
    // Static meshes hold coordinates already scaled by the density, so another density needs a new
    // static paint, even if the image keeps its size.
    if (std::exchange(useDensity_, density) != density) staticRendered_ = false;
    Resize(width * density, height * density, static_cast<Image::Format>(format),
           static_cast<Image::Filter>(filter));
    // It is drawn in its size in units.
    if (density > 1)
        image_->SetStandardResolution(Width() / density, Height() / density);
    else
        image_->SetStandardResolution(0, 0);
}

void Offscreen::Resize(int width, int height, Image::Format format, Image::Filter filter) {
    if (format == Image::Format::Default) format = Image::Format::ARGB32;
    if (filter == Image::Filter::Default) filter = Image::DEFAULT_FILTER;
    width = std::max(Image::GetPowerOf2Value(width), 32);
    height = std::max(Image::GetPowerOf2Value(height), 32);
    // The image has the converted format, so the asked one is converted before it is compared;
    // otherwise a format that converts to another would make a new image at each check. If nothing
    // differs, the picture stays.
    if (width != Width() || height != Height() ||
        image_->GetFormat() != Image::GetRenderTextureFormat(format)) {
        MakeImage(width, height, format, filter);
    } else {
        host::gpu::SetFilter(image_->GetImage(), static_cast<host::gpu::Filter>(filter));
    }
    image_->SetAlphaType(AlphaTypeOf(format));
}

void Offscreen::MakeImage(int width, int height, Image::Format format, Image::Filter filter) {
    if (image_) image_->Dispose();
    image_ = Make<tarvex::Image>(host::gpu::CreateTarget(
        width, height, static_cast<host::gpu::Format>(Image::GetRenderTextureFormat(format)),
        static_cast<host::gpu::Filter>(filter)));
    image_->SetName(u"Offscreen");
    image_->SetAlphaType(AlphaTypeOf(format));
    graDynamics_.Init(image_);
    graStatics_.Init(image_);
    isEmpty_ = true;
}

// --- Layers ------------------------------------------------------------------------------------------------

LayerMatrix Offscreen::Transform(float x, float y, float depth, float scaleX, float scaleY) const {
    // y runs down here and up on the GPU, and a greater depth lies at a smaller z: with density 2,
    // x 10, y 5 and depth 3 shift by (20, -10, -3). Scaling is applied first, so it leaves the
    // shift alone.
    const auto density = static_cast<float>(useDensity_);
    return LayerMatrix::Translation(density * x, -density * y, -depth) *
           LayerMatrix::Scaling(scaleX, scaleY, 1);
}

void Offscreen::SetDynamicsTransform(float x, float y, float depth, float scaleX, float scaleY) {
    SetDynamicsTransform(Transform(x, y, depth, scaleX, scaleY));
}

void Offscreen::SetStaticsTransform(float x, float y, float depth, float scaleX, float scaleY) {
    SetStaticsTransform(Transform(x, y, depth, scaleX, scaleY));
}

void Offscreen::SetStaticsTransform(const LayerMatrix& matrix) {
    staticTransformGen_ = matrix;
    std::ranges::fill(staticTransform_, matrix);
}

void Offscreen::SetMultiStaticsTransform(int id, float x, float y, float depth, float scaleX, float scaleY) {
    SetMultiStaticsTransform(id, Transform(x, y, depth, scaleX, scaleY));
}

void Offscreen::SetMultiStaticsTransform(int id, const LayerMatrix& matrix) {
    if (id < 0) throw port::IndexOutOfRangeException();
    if (id >= static_cast<int>(staticTransform_.size())) staticTransform_.resize(id + 1, staticTransformGen_);
    staticTransform_[id] = matrix;
}

void Offscreen::RenderStatics() {
    if (dispose_) return;
    if (staticRender_) {
        graStatics_.BeginMesh();
        const Paint paint(graStatics_, useDensity_);
        const Finally end([this] { graStatics_.EndMesh(); });
        staticRender_(graStatics_, *this);
    }
    // Set even without a callback, so that PostRender doesn't come here each time. isEmpty_ makes
    // the next dynamic paint start afresh.
    isEmpty_ = staticRendered_ = true;
}

void Offscreen::RenderMultiStatics(int id, const MultiRenderMethod& method) {
    if (dispose_) return;
    const Paint paint(graStatics_, useDensity_);
    graStatics_.SetCurrentMeshManager(id);
    graStatics_.BeginMesh(id);
    const Finally end([this, id] {
        graStatics_.EndMesh(id);
        isEmpty_ = true;
    });
    method(graStatics_, *this, id);
}

// There is no BeginMesh here: what the static layers hold stays, and the method adds to it.
// PostRender calls it without a method just to carry out pending deletions.
void Offscreen::RenderAlterStatics(const RenderMethod& method) {
    if (dispose_) return;
    const Paint paint(graStatics_, useDensity_);
    const Finally end([this] { graStatics_.EndAlterRender(); });
    if (method) method(graStatics_, *this);
}

// --- Rendering ---------------------------------------------------------------------------------------------

void Offscreen::RenderTargets() {
    // Any of them may be disposed, and others made, by the callbacks.
    static std::vector<Ref<Offscreen>> targets;
    const Finally clear([] { targets.clear(); });
    for (const Weak<Offscreen>& target : offscreenList_) {
        if (auto offscreen = Lock(target)) targets.push_back(std::move(offscreen));
    }
    static bool hadPixels = true;
    // True only in the round where rasterizing comes back: the old value was false and the new one
    // is true. Pictures composed in between have no pixels to build on.
    const bool lost = !std::exchange(hadPixels, host::gpu::IsRasterizing()) && hadPixels;
    for (const auto& target : targets) {
        if (lost) target->isEmpty_ = true;
        target->CheckLayout();
    }
    // All layouts are checked before the first target is rendered, so one that draws another finds
    // it in its new size.
    for (const auto& target : targets)
        target->Render();
}

void Offscreen::Render() {
    const Ref<Offscreen> self = Self(this);
    RunOnUiThread([this] {
        if (!IsFormChanging()) PostRender();
    });
}

void Offscreen::Render(const Ref<tarvex::Image>& image, RenderMethod render) {
    RunOnUiThread([&] {
        if (IsRendering() || IsScreenPainting())
            Log::Info(u"Offscreen#Render:アプリケーションがレンダリング中の為、この関数は実行出来ません。");
        // A target for one use: it isn't listed and has no layout, so MakeImage gives it exactly
        // the image's size, without the rounding of Resize.
        const auto target = Make<Offscreen>(Key{}, std::move(render), nullptr, nullptr, 0, 1);
        const int width = image->GetWidth(), height = image->GetHeight();
        target->MakeImage(width, height, image->GetFormat(), image->GetFilter());
        // The image keeps these pixels for good.
        const Finally restore([was = host::gpu::IsRasterizing()] { host::gpu::SetRasterizing(was); });
        host::gpu::SetRasterizing(true);
        target->PostRender();
        const host::Bitmap picture = host::gpu::ReadPixels(target->image_->GetImage(), {0, 0, width, height});
        image->SetNativePixels(0, 0, width, height, picture.pixels);
        image->Apply();
    });
}

void Offscreen::PostRender() {
    if (dispose_) return;
    const auto sample = Profiler::BeginSample(u"Offscreen");
    const Target target(*image_);
    const Temporarily rendering(rendering_, rendering_ + 1);
    // The colour stays, because the picture of the last time is kept if the dynamic callback draws
    // nothing.
    host::gpu::Clear({.depth = true, .stencil = true});

    // The order matters: CheckImages can call for a new static paint, and both can set isEmpty_,
    // which RenderDynamics reads and clears.
    CheckImages();
    if (!staticRendered_) RenderStatics();
    if (std::ranges::any_of(graStatics_.GetMeshManagers(),
                            [](const auto& meshes) { return meshes && meshes->HasPendingDeletions(); }))
        RenderAlterStatics();

    const bool drew = RenderDynamics();
    // The callback may have disposed this target, which leaves image_ null.
    if (dispose_) return;
    if (drew) {
        Compose();
        PlaceTasks();
        if (blur_ && !std::exchange(blurEnabled_, true)) blurFrame_ = 0;
    } else {
        KeepImages();
        // Counts the kept pictures since the blur was switched on: the first and second are still
        // blurred, each on top of the last, and the third ends it.
        if (blurEnabled_ && ++blurFrame_ > 2) blurEnabled_ = false;
    }
    if (blurEnabled_) {
        constexpr tarvex::Blur kEffect{.iterations = 1, .blurSpread = 1};
        kEffect.Render(image_->GetImage(), image_->GetImage());
        // The blurred pixels no longer match what was drawn, so the next picture can't be made by
        // repainting a part.
        repaint_->Forget();
    }
}

/// A disposed image can't be replayed.
void Offscreen::CheckImages() {
    if (std::ranges::any_of(images_, [](const auto& image) { return image->IsDisposed(); })) isEmpty_ = true;
    if (std::ranges::any_of(graStatics_.GetMeshManagers(),
                            [](const auto& meshes) { return meshes && meshes->CheckBrokenMesh(); })) {
        isEmpty_ = true;
        staticRendered_ = false;
    }
}

bool Offscreen::RenderDynamics() {
    bool drew = false;
    // The callback fills an empty set of tasks. If it returns false or throws, the old ones are
    // swapped back; otherwise they are dropped.
    std::swap(tasks_, image_->Tasks);
    const Finally keep([&] {
        if (!drew && image_) std::swap(tasks_, image_->Tasks);
        tasks_.Clear();
    });
    composed_ = false;
    ground_ = std::nullopt;
    graDynamics_.BeginMesh();
    const Paint paint(graDynamics_, useDensity_);
    if (isEmpty_) repaint_->Forget();
    // Runs before paint and keep are undone. isEmpty_ is cleared whether or not the callback drew,
    // but stays set if it has disposed the target.
    const Finally end([this] {
        graDynamics_.EndMesh();
        isEmpty_ = dispose_;
    });
    drew = !dynamicRender_ || dynamicRender_(graDynamics_, *this);
    return drew;
}

MeshManager::Layer Offscreen::DynamicLayer() const {
    return {&graDynamics_.GetMeshManager(0),
            dynamicTransform_ *
                LayerMatrix::Translation(0, 0, static_cast<float>(graDynamics_.GetCameraDepth()))};
}

void Offscreen::AddStaticLayers(std::vector<MeshManager::Layer>& layers) const {
    // Their positions count from the picture's top, which moves with its height.
    const LayerMatrix top = LayerMatrix::Translation(0, static_cast<float>(Height()),
                                                     static_cast<float>(graDynamics_.GetCameraDepth()));
    std::size_t id = 0;
    for (const auto& meshes : graStatics_.GetMeshManagers()) {
        const LayerMatrix& place = id < staticTransform_.size() ? staticTransform_[id] : staticTransformGen_;
        if (meshes) layers.push_back({meshes.get(), place * top});
        id++;
    }
}

void Offscreen::Compose() {
    layers_.clear();
    layers_.push_back(DynamicLayer());
    Region* changed = nullptr;
    // The first composition of a paint takes in the static layers; those after a Flush add only
    // the dynamic rest. A part alone can be repainted only when the ground is known and nothing
    // was composed before.
    if (!std::exchange(composed_, true)) {
        images_.clear();
        AddStaticLayers(layers_);
        if (ground_) changed = repaint_->Next(layers_, {{Width(), Height()}, shown_, *ground_});
        if (!host::gpu::IsRasterizing()) repaint_->Forget();
    } else {
        repaint_->Forget();
    }
    RenderLayers(changed);
    // The pixels are read back while the count stands at 30, not for each picture after that.
    // Covers asks for at least 30, so a result from before a change isn't used.
    if (repaint_->Steady() == kMoment) isOpaque_ = IsOpaque();
    graDynamics_.GetMeshManager(0).ForEachImage([this](const Ref<tarvex::Image>& image) {
        if (images_.empty() || images_.back() != image) images_.push_back(image);
    });
}

Size Offscreen::ShownPixels() const noexcept {
    constexpr int kMargin = 4;  // for whoever smooths or blurs it
    return {std::min(shown_->Width * useDensity_ + kMargin, Width()),
            std::min(shown_->Height * useDensity_ + kMargin, Height())};
}

bool Offscreen::IsOpaque() const {
    if (!shown_) return false;
    const Size shown = ShownPixels();
    const host::Bitmap picture =
        host::gpu::ReadPixels(image_->GetImage(), {0, Height() - shown.Height, shown.Width, shown.Height});
    return std::ranges::all_of(picture.pixels, [](const host::Pixel& pixel) { return pixel.a == 255; });
}

bool Offscreen::Covers(int width, int height) const noexcept {
    return isOpaque_ && !isEmpty_ && repaint_->Steady() >= kMoment && width <= shown_->Width &&
           height <= shown_->Height;
}

/// Without a changed part, into all of the picture.
void Offscreen::RenderLayers(Region* changed) {
    if (shown_) {
        const Size shown = ShownPixels();
        host::gpu::SetWindow({0, Height() - shown.Height, shown.Width, shown.Height});
    }
    // The ground is used up here, so a second composition in the same paint doesn't clear what the
    // first has drawn. Compose asks for a changed part only with a ground, so *ground is set
    // below.
    const std::optional<int> ground = std::exchange(ground_, std::nullopt);
    if (ground && !changed) graDynamics_.GLClear(true, true, true, *ground);
    if (changed) {
        const ColorF color = Graphics::ArgbToColor(*ground);
        changed->Open({color.r, color.g, color.b, color.a});
    }
    const auto sample = Profiler::BeginSample(u"DrawMesh");
    MeshManager::Render(layers_, host::gpu::kLayerDepth, changed);
}

MeshManager::Sight Offscreen::Look(float x, float y) const {
    if (dispose_) return {};
    std::vector<MeshManager::Layer> layers{DynamicLayer()};
    AddStaticLayers(layers);
    const auto density = static_cast<float>(useDensity_);
    // The point comes in units from the top left: with density 2 and height 1024, (10, 20) becomes
    // (20, 984). It is then moved with the dynamic layer, and all layers are searched at the
    // resulting place.
    const auto at = layers[0].matrix.Apply(density * x, static_cast<float>(Height()) - density * y, 0);
    return MeshManager::Look(layers, at[0], at[1]);
}

// Draws what has been collected so far into the current target, so it belongs inside the dynamic
// callback. Keeping the depth lets the rest of the paint lie in front of it.
void Offscreen::Flush() {
    if (dispose_) return;
    const auto sample = Profiler::BeginSample(u"Offscreen.Flush");
    MeshManager& meshes = graDynamics_.GetMeshManager(0);
    meshes.EndMesh();
    Compose();
    meshes.BeginMesh(true);
}

/// The texts and balloons that were drawn go with the dynamic layer.
void Offscreen::PlaceTasks() {
    static const LayerMatrix kFlip = LayerMatrix::Scaling(1, -1, 1);  // their y runs downwards
    // Flipping the matrix on both sides turns the sign of its y shift and leaves the scales: (20,
    // -10) becomes (20, 10).
    if (blur_)
        image_->Tasks.ClearDrawings();
    else
        image_->Tasks.Place(kFlip * dynamicTransform_ * kFlip);
}

/// What the picture shows doesn't expire.
void Offscreen::KeepImages() const {
    // Stands in for MeshManager::Render, which marks images while it draws and isn't run for a
    // kept picture.
    const auto use = [](const Ref<tarvex::Image>& image) { image->MarkUsed(); };
    std::ranges::for_each(images_, use);
    for (const auto& meshes : graStatics_.GetMeshManagers()) {
        if (meshes) meshes->ForEachImage(use);
    }
}

void Offscreen::DrawAnew(int ground) {
    // What has been composed in this paint will be cleared away, so no later picture can build on
    // it. The clearing itself waits for RenderLayers, which takes ground_.
    if (composed_) repaint_->Forget();
    ground_ = ground == -1 ? Graphics::BLACK : ground;  // as GLClear takes it
}

void Offscreen::Clear(int color) {
    if (dispose_) return;
    isEmpty_ = true;
    repaint_->Forget();
    ground_ = std::nullopt;
    RunOnUiThread([this, color] {
        const Target target(*image_);
        const ColorF c = Graphics::ArgbToColor(color);
        // An opaque picture gets alpha 1 whatever the colour says, so color 0 gives solid black
        // there.
        const bool opaque = image_->GetAlphaType() == Image::ALPHATYPE_OPAQUE;
        host::gpu::Clear({.color = true}, {c.r, c.g, c.b, opaque ? 1 : c.a});
    });
}

void Offscreen::SetBlur(bool blur) {
    if (blur == blur_) return;
    // Switching off ends the blur at once; switching on blurs from the next render, even if the
    // callback draws nothing.
    blur_ = blurEnabled_ = blur;
    blurFrame_ = 0;
    if (blur && image_) image_->Tasks.Clear();
}

}  // namespace tarvex
