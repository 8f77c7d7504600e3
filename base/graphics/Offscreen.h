#pragma once

#include "base/graphics/Blur.h"
#include "base/graphics/Graphics.h"
#include "base/port/Core.h"
#include "base/resources/Image.h"
#include "base/types/Size.h"

#include <functional>
#include <memory>
#include <optional>
#include <vector>

namespace tarvex {

class FormBase;
class Repaint;

/// A picture that draws itself anew each frame and is used like any other image. It has a dynamic layer,
/// drawn each time, and static ones, which are drawn once and then only replayed, each at its place. What
/// lies in front is decided by depth among all of them.
///
/// Making, rendering, clearing and disposing work from any thread; the UI thread does it.
class Offscreen : public std::enable_shared_from_this<Offscreen> {
    struct Key {};

  public:
    /// Draws a layer in units, whatever the density. For the dynamic layer, false means that there is nothing
    /// new and the picture stays as it is.
    using RenderMethod = std::function<bool(Graphics& g, Offscreen& offscreen)>;
    using MultiRenderMethod = std::function<bool(Graphics& g, Offscreen& offscreen, int id)>;
    /// Tells the size in units, and the numbers of an Image::Format and an Image::Filter. Asked each frame.
    using GetLayoutMethod = std::function<void(int& width, int& height, int& format, int& filterMode)>;

    /// Targets of a lower order are rendered earlier, so the others can show them. `density` is pixels a
    /// unit; a lower one is used where the picture would be too large for the device. The dynamic layer
    /// clears the picture if it draws all of it anew.
    static Ref<Offscreen> CreateOffscreen(RenderMethod dynamicRender, RenderMethod staticRender,
                                          GetLayoutMethod layout, int order, int density);
    Offscreen(Key, RenderMethod dynamicRender, RenderMethod staticRender, GetLayoutMethod layout, int order,
              int density);
    Offscreen(const Offscreen&) = delete;
    Offscreen& operator=(const Offscreen&) = delete;
    ~Offscreen();

    /// Once a frame, between the late update and the paint: renders every target.
    static void RenderTargets();
    /// Draws once into an image that has pixels of its own.
    static void Render(const Ref<tarvex::Image>& image, RenderMethod render);
    /// Renders this target now as well.
    void Render();
    /// Some target is being rendered.
    static bool IsRendering() noexcept { return rendering_ > 0; }
    /// The application answers these: a worker is loading forms, the screen is being painted.
    static inline bool (*IsFormChanging)() = [] { return false; };
    static inline bool (*IsScreenPainting)() = [] { return false; };

    /// The form that tells its layout, if one does: the mouse's wheel then zooms. Only compared.
    const FormBase* LayoutOwner = nullptr;
    static bool IsLaidOutBy(const FormBase* owner);

    void Dispose();
    static void DisposeAll();

    /// Null when disposed. Another one when the size or the format has changed.
    const Ref<tarvex::Image>& Image() const noexcept { return image_; }
    /// In pixels: powers of two, and at least 32.
    int Width() const noexcept { return image_ ? image_->GetWidth() : 0; }
    int Height() const noexcept { return image_ ? image_->GetHeight() : 0; }
    int Density() const noexcept { return density_; }
    /// In units, from the top left corner: what will be shown of the next picture. The rest needn't be drawn.
    void SetShownSize(int width, int height) noexcept { shown_ = {width, height}; }
    /// Nothing behind the first `width` x `height` units of the picture can be seen. Found out when it has
    /// stood still for a moment.
    bool Covers(int width, int height) const noexcept;
    /// All of it has to be drawn anew.
    bool IsEmpty() const noexcept { return isEmpty_; }

    // Where the layers lie, in units with y downwards.
    void SetDynamicsTransform(float x, float y, float depth, float scaleX, float scaleY);
    void SetDynamicsTransform(const host::gpu::Matrix& matrix) noexcept { dynamicTransform_ = matrix; }
    void SetStaticsTransform(float x, float y, float depth, float scaleX, float scaleY);
    void SetStaticsTransform(const host::gpu::Matrix& matrix);
    /// Of one static layer.
    void SetMultiStaticsTransform(int id, float x, float y, float depth, float scaleX, float scaleY);
    void SetMultiStaticsTransform(int id, const host::gpu::Matrix& matrix);

    /// Draws the static layers anew.
    void RenderStatics();
    /// Draws one of them with a method of its own.
    void RenderMultiStatics(int id, const MultiRenderMethod& method);
    /// Adds to the static layers, and takes out what mesh records have deleted.
    void RenderAlterStatics(const RenderMethod& method = nullptr);

    /// The dynamic layer draws all of the picture, on this ground. What looks as before is kept.
    void DrawAnew(int ground);
    void Clear(int color);
    void Clear(int r, int g, int b, int a) { Clear(Graphics::GetColorOfRGB(r, g, b, a)); }
    /// Puts what the dynamic layer has drawn so far into the picture; the rest covers it.
    void Flush();

    /// What the last picture shows at a point of the dynamic layer: the subjects of Graphics::SetSubject.
    MeshManager::Sight Look(float x, float y) const;

    /// Shows the picture blurred, without its texts and balloons.
    bool Blur() const noexcept { return blur_; }
    void SetBlur(bool blur);

    /// What depths are multiplied by in depth buffers of 16 bits. Those here have more.
    static inline float LowDepthScaling = 1;

    /// The density that a picture of that size gets when no side may exceed `resolutionMax` pixels.
    static int AdjustDensity(int width, int height, int density, int resolutionMax);

  private:
    void CheckLayout();
    void Resize(int width, int height, tarvex::Image::Format format, tarvex::Image::Filter filter);
    void MakeImage(int width, int height, tarvex::Image::Format format, tarvex::Image::Filter filter);

    void PostRender();
    void CheckImages();
    bool RenderDynamics();
    void Compose();
    void RenderLayers(Region* changed);
    Size ShownPixels() const noexcept;
    bool IsOpaque() const;
    MeshManager::Layer DynamicLayer() const;
    void AddStaticLayers(std::vector<MeshManager::Layer>& layers) const;
    void PlaceTasks();
    void KeepImages() const;
    host::gpu::Matrix Transform(float x, float y, float depth, float scaleX, float scaleY) const;

    static inline std::vector<Weak<Offscreen>> offscreenList_;  // by order
    static inline int rendering_ = 0;                           // they may nest

    const RenderMethod dynamicRender_, staticRender_;
    const GetLayoutMethod getLayout_;
    const int order_, density_;
    int useDensity_;
    Ref<tarvex::Image> image_;
    bool isEmpty_ = true, dispose_ = false;
    bool staticRendered_ = false;  // the static layers are up to date

    Graphics graDynamics_, graStatics_;
    host::gpu::Matrix dynamicTransform_, staticTransformGen_;
    std::vector<host::gpu::Matrix> staticTransform_;  // of the first layers; the others have the general one

    // The picture that is shown
    std::vector<MeshManager::Layer> layers_;
    std::vector<Ref<tarvex::Image>> images_;  // in its dynamic layer
    bool composed_ = false;                   // the static layers are in it
    std::optional<Size> shown_;
    std::optional<int> ground_;  // to be put under the next one
    const std::unique_ptr<Repaint> repaint_;
    bool isOpaque_ = false;  // as long as the picture is steady

    ImageTasks tasks_;  // those of the last picture, while a new one is drawn

    bool blur_ = false;
    bool blurEnabled_ = false;  // false as well once the same picture was blurred enough
    int blurFrame_ = 0;         // renders without anything new since it was enabled
};

}  // namespace tarvex
