#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "base/resources/AtlasRegion.h"
#include "base/resources/ImageFile.h"
#include "base/resources/ImagePieces.h"
#include "base/resources/ImageTasks.h"
#include "base/types/Color.h"
#include "host/Gpu.h"

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <vector>

namespace port {
class InputStream;
}

namespace tarvex {

class ResourceManager;

/// A picture: its texture, its size and what the drawing context has to know about it. One that knows where
/// it came from drops its texture when it hasn't been drawn for a while and makes it again when it is.
///
/// From any thread, unless noted; whatever touches a texture is handed over to the UI thread.
class Image : public ImageFile, public std::enable_shared_from_this<Image> {
  public:
    enum class Format { Default = -1, ARGB4444 = 2, RGB24 = 3, ARGB32 = 5, RGB565 = 7 };
    enum class Filter { Default = -1, Point = 0, Bilinear = 1, Trilinear = 2 };
    static constexpr Format DEFAULT_FORMAT = Format::ARGB32;
    static constexpr Filter DEFAULT_FILTER = Filter::Point;
    static constexpr int kMaxAtlases = 64;
    /// Over: the atlas had no room.
    enum class Result { Success, Failure, Over };

    Image();
    /// Takes over the texture or target.
    explicit Image(host::gpu::TextureId texture);
    /// From an encoded file, which it keeps.
    explicit Image(Bytes src);
    /// From a packaged file. The palette file, if any, gives a picture with a colour table other colours.
    explicit Image(Text file, Text paletteFile = nullptr);
    /// From a file in a record that is an archive.
    Image(int rsId, int rcId, Text file, Text paletteFile = nullptr);
    Image(const Image&) = delete;
    Image& operator=(const Image&) = delete;
    ~Image();

    /// An empty picture to be painted. It doesn't expire unless SetExpiration says so.
    static Ref<Image> CreateImage(int width, int height, Format format = Format::Default,
                                  Filter filter = Filter::Default);
    /// The same with opaque colours in it, rows from the top.
    static Ref<Image> CreateImage(std::span<const int> rgb, int width, int height,
                                  Format format = Format::Default, Filter filter = Filter::Default);
    /// Decodes a PNG or JPEG file, which isn't kept. Throws IllegalFileException when it is neither.
    static Ref<Image> Load(ByteView data, Format format = Format::Default, Filter filter = Filter::Default);
    static Ref<Image> Load(port::InputStream& stream, Format format = Format::Default,
                           Filter filter = Filter::Default);
    /// A packaged file; throws IOException for a missing one.
    static Ref<Image> Load(const Text& path, Format format = Format::Default,
                           Filter filter = Filter::Default);
    /// The same in two steps. The first takes longer, and no other thread.
    struct Decoded {
        host::Bitmap bitmap;
        int alphaType;
    };
    static Decoded Decode(ByteView data);
    static Ref<Image> Load(const Decoded& picture, Format format = Format::Default,
                           Filter filter = Filter::Default);
    /// The bare texture of a PNG or JPEG file, for the caller to destroy. UI thread.
    static host::gpu::TextureId DecodeByteArray(ByteView data, Format format = Format::Default,
                                                Filter filter = Filter::Default);
    /// Empty at first; the method makes the picture on the UI thread, when there is time.
    static Ref<Image> CreateAsyncImage(std::function<Ref<Image>()> method);
    /// Each update has a little time for that. UI thread.
    static void ResetAsyncImageTime() noexcept { asyncImageTime_ = 0; }

    // --- What it is --------------------------------------------------------------------------------------

    /// None while it is released or lies in an atlas.
    host::gpu::TextureId GetImage() const noexcept { return image_; }
    /// The same, but throws when it is a render target.
    host::gpu::TextureId GetTexture2D() const;
    /// A context that draws into it; null without a texture.
    Ref<Graphics> GetGraphics();
    int GetWidth() const noexcept { return width_; }
    int GetHeight() const noexcept { return height_; }
    /// Of the texture; that of new ones while there is none.
    Format GetFormat() const;
    Filter GetFilter() const;
    const Text& GetName() const noexcept { return name_; }
    void SetName(Text name) { name_ = std::move(name); }
    /// With the folder of its package before it.
    Text GetFullName() const;
    Text ToString() const { return Concat(u"[", name_, u"] tarvex.core.ui.Image"); }
    bool IsDisposed() const noexcept { return isDisposed_; }
    static bool IsAlphaFormat(Format format) noexcept {
        return format != Format::RGB24 && format != Format::RGB565;
    }
    static Format GetRenderTextureFormat(Format format) noexcept {
        return format == Format::ARGB4444 || format == Format::RGB565 ? format : Format::ARGB32;
    }
    /// The smallest power of two not below the value.
    static int GetPowerOf2Value(int value) noexcept;
    /// Every image that hasn't been disposed, in the order they were made.
    static std::vector<Image*> All();

    /// The size in which callers give source rectangles; below 1 it is the size in pixels.
    void SetStandardResolution(int width, int height) noexcept { standard_ = {width, height}; }
    const AreaSize& GetStandardResolution() const noexcept { return standard_; }
    /// Added to the context's while this image is drawn.
    int GetRenderQueue() const noexcept { return renderQueue_; }

    ResourceManager* Resource = nullptr;  // the package it came from
    ImageTasks Tasks;

    /// What a package's list says about one of its images.
    struct ListOptions {
        bool bin = false;  // the package keeps its encoded file
        int atlasId = -1, renderQueue = 0;
    };
    void SetListOptions(const ListOptions& options) noexcept;

    // --- Texture -----------------------------------------------------------------------------------------

    /// Makes the texture again when it was released. Called before each draw.
    void CheckUse() {
        if (image_ == host::gpu::TextureId::None && !IsInAtlas()) UseOrLog();
    }
    /// It was drawn in this frame.
    void MarkUsed() noexcept;
    int GetLastUse() const noexcept { return checkCount_; }
    void Use();
    /// Drops the texture if it can be made again, or was created empty.
    void Unuse();
    /// From now on it is made without its archive: it keeps its files if its list says so, else its texture.
    void KeepLoaded();
    /// Drops both again.
    void DropLoaded();
    /// For good.
    void Dispose();

    /// Whether it may drop its texture after so many frames without use (-1: the number for all images). One
    /// that can't make it again is disposed instead.
    void SetExpiration(bool yes, int validateFrames = -1);
    bool IsExpiration() const noexcept { return !lockExpiration_; }
    /// Once after each painted frame.
    static void UnuseExpirationImages();
    // Limits for all images together; 0 means none.
    static void SetSourceImageMaxCount(int max) noexcept { sourceImageMaxCount_ = max; }
    static void SetSourceImageMaxPixels(int max) noexcept { sourceImageMaxPixels_ = max; }
    static void SetSourceImageValidateFrames(int frames) noexcept { sourceImageValidateFrames_ = frames; }
    // Without memory, decoding tries again by itself. There are no other pictures to give back.
    static void SetCopeOutOfMemoryEnable(bool /*enable*/) noexcept {}
    static void CopeOutOfMemory(int /*tryCount*/, const std::exception& /*error*/) noexcept {}
    static void DisposeBrightnessImages() noexcept {}

    /// Takes over a texture in place of its own, and with it the size. UI thread, like Release.
    void SetTexture(host::gpu::TextureId texture);
    void Release();

    // --- In an atlas: the region alone knows where the pixels lie ------------------------------------------

    /// Moves it to an atlas (-1: out of any).
    Result SetImageAtlasId(int id);
    /// Where it belongs, also before it has got there.
    int ImageAtlasId() const noexcept { return imageAtlasId_; }
    /// Null unless an atlas knows it; not valid while it waits for a place.
    const AtlasRegion* GetAtlasRegion() const noexcept { return atlasRegion_; }
    bool IsInAtlas() const noexcept { return atlasRegion_ && atlasRegion_->Valid; }
    /// For the atlas that owns the region; null when it lets go of the image.
    void SetAtlasRegion(const AtlasRegion* region) noexcept;

    // --- Transparency ------------------------------------------------------------------------------------

    /// -1 until it has been worked out.
    void SetAlphaType(int type) noexcept { alphaType_ = type; }
    int GetAlphaType();
    using ImageFile::GetAlphaType;
    /// Gives all pixels this alpha, 0 to 255.
    void SetAlpha(int alpha);
    int GetAlpha() const noexcept { return alpha_; }
    void SetTransparentColor(int argb) noexcept { transparentColor_ = argb; }
    int GetTransparentColor() const noexcept { return transparentColor_; }
    /// Makes the pixels of the transparent colour clear, or all of them opaque.
    void SetTransparentEnabled(bool enabled);

    // --- Pixels: x and y from the top-left corner --------------------------------------------------------
    // Reading follows the image into its atlas, writing needs its own texture. Without pixels, reading gives
    // white or an empty list and writing does nothing. A block has to lie inside the picture.

    ColorF GetPixel(int x, int y) const;
    int GetARGBPixel(int x, int y) const { return Color(GetPixel(x, y)); }
    int GetRGBPixel(int x, int y) const { return GetARGBPixel(x, y) | kOpaque; }
    ColorF GetPixelBilinear(float x, float y) const;
    int GetARGBPixelBilinear(float x, float y) const { return Color(GetPixelBilinear(x, y)); }
    int GetRGBPixelBilinear(float x, float y) const { return GetARGBPixelBilinear(x, y) | kOpaque; }
    void SetPixel(int x, int y, const ColorF& color);
    void SetARGBPixel(int x, int y, int argb) { SetPixel(x, y, Color(argb)); }
    void SetRGBPixel(int x, int y, int rgb) { SetARGBPixel(x, y, rgb | kOpaque); }

    // Rows from the top.
    std::vector<host::Pixel> GetPixels(int x, int y, int width, int height) const;
    std::vector<int> GetARGBPixels(int x, int y, int width, int height) const;
    std::vector<int> GetRGBPixels(int x, int y, int width, int height) const;
    void SetPixels(int x, int y, int width, int height, std::span<const host::Pixel> pixels);
    void SetARGBPixels(int x, int y, int width, int height, std::span<const int> pixels);
    void SetRGBPixels(int x, int y, int width, int height, std::span<const int> pixels);

    /// Rows from the bottom, as textures keep them.
    std::vector<host::Pixel> GetNativePixels(int x, int y, int width, int height) const;
    void SetNativePixels(int x, int y, int width, int height, std::span<const host::Pixel> pixels);
    void Apply();

    void Clear(int argb) { Clear(0, 0, width_, height_, argb); }
    void Clear(int x, int y, int width, int height, int argb);
    void EraseColor(int argb) { Clear(argb); }
    void EraseColor(int r, int g, int b, int a) { Clear(Color(r, g, b, a)); }
    void SetFilterMode(Filter filter);
    void SetWrapMode(bool repeat);

    /// Scales a part of the picture, or all of it, to a new size. Throws for an image in an atlas.
    void Resize(int width, int height, int srcX, int srcY, int srcWidth, int srcHeight);
    void Resize(int width, int height) { Resize(width, height, 0, 0, width_, height_); }
    void Resize(float percent);
    /// Scales a large texture in place with the help of all processors. UI thread.
    static void Resize(host::gpu::TextureId texture, int width, int height, Filter filter);

    // --- Stored in pieces of other pictures ----------------------------------------------------------------

    void LoadOptimize(ByteView data, std::span<const Ref<Image>> images);
    void SetOptimize(std::shared_ptr<const ImagePieces> pieces) noexcept { optimized_ = std::move(pieces); }
    /// Null for a plain picture.
    const ImagePieces* GetOptimize() const noexcept { return optimized_.get(); }
    bool HasOptimize() const noexcept { return optimized_ != nullptr; }

  private:
    static constexpr int kOpaque = 0xFF << 24;

    /// What the texture can be made from.
    struct Source {
        std::optional<Bytes> data;       // an encoded file
        std::optional<Bytes> optimized;  // its option file
        Text file, paletteFile;
        int rsId = -1, rcId = -1;  // the archive that holds the files; -1: they are packaged

        bool IsEmpty() const noexcept { return !data && !file; }
    };
    struct Files {
        std::optional<Bytes> image, optimized;
    };
    Files ReadSource() const;
    static int GetAlphaType(std::span<const host::Pixel> pixels);
    void UseOrLog();
    void AddToSourceImages(bool countPixels);
    void RemoveFromSourceImages();
    void Expire();
    static void KeepBudget();
    int Area() const noexcept { return width_ * height_; }
    void TakeOver(Image& from);
    /// The texture that holds the pixels, and the place in it.
    host::gpu::TextureId MoveToPixels(int& x, int& y) const;
    template <class T, class Convert>
    std::vector<T> ReadPixels(int x, int y, int width, int height, bool fromTop, Convert convert) const;
    template <class T, class Convert>
    void WritePixels(int x, int y, int width, int height, std::span<const T> pixels, Convert convert);

    host::gpu::TextureId image_ = host::gpu::TextureId::None;
    Text name_ = u"";
    int width_ = 0, height_ = 0;
    Source source_;
    AreaSize standard_;
    std::shared_ptr<const ImagePieces> optimized_;
    const AtlasRegion* atlasRegion_ = nullptr;
    int imageAtlasId_ = -1;
    int renderQueue_ = 0;
    int checkCount_ = 0;   // the frame that used it last
    bool useBin_ = false;  // the package keeps its encoded file
    bool lockExpiration_ = false;
    bool isCreateImage_ = false;
    bool isForceExpiration_ = false;  // can't be made again, but may expire
    bool isCounted_ = false;          // its pixels are in the sum of the source images
    bool isDisposed_ = false;
    int localSourceImageValidateFrames_ = -1;
    int transparentColor_ = 0;
    int alpha_ = 255;
    int alphaType_ = -1;

    static inline std::vector<Image*> sourceImageList_;  // with a texture, and able to expire
    static inline std::int64_t asyncImageTime_ = 0;      // milliseconds of the present update
    static inline std::int64_t sourceImagePixels_ = 0;
    static inline int sourceImageMaxCount_ = 0, sourceImageMaxPixels_ = 0, sourceImageValidateFrames_ = 0;
};

}  // namespace tarvex
