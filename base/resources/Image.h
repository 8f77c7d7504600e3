#pragma once

#include "base/graphics/Font.h"
#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "host/Gpu.h"

#include <memory>
#include <span>
#include <vector>

namespace tarvex {

class Graphics;

/// A picture: its texture, its size and what the drawing context has to know about it.
class Image {
  public:
    enum class Format { Default = -1, ARGB4444 = 2, RGB24 = 3, ARGB32 = 5, RGB565 = 7 };
    enum class Filter { Default = -1, Point = 0, Bilinear = 1, Trilinear = 2 };
    static constexpr Format DEFAULT_FORMAT = Format::ARGB32;
    static constexpr Filter DEFAULT_FILTER = Filter::Point;

    static constexpr int ALPHATYPE_OPAQUE = 0;
    static constexpr int ALPHATYPE_ALPHATEST = 1;    // pixels are fully clear or fully opaque
    static constexpr int ALPHATYPE_TRANSPARENT = 2;  // no opaque pixel
    static constexpr int ALPHATYPE_OPATRANS = 3;     // opaque and partly clear pixels

    Image() = default;
    /// Takes over the texture or target.
    explicit Image(host::gpu::TextureId texture);
    Image(const Image&) = delete;
    Image& operator=(const Image&) = delete;
    ~Image();

    /// An empty picture to be painted.
    static Ref<Image> CreateImage(int width, int height, Format format = Format::Default,
                                  Filter filter = Filter::Default);

    host::gpu::TextureId GetImage() const noexcept { return image_; }
    int GetWidth() const noexcept { return width_; }
    int GetHeight() const noexcept { return height_; }
    const Text& GetName() const noexcept { return name_; }
    void SetName(Text name) { name_ = std::move(name); }
    bool IsDisposed() const noexcept { return isDisposed_; }
    void Dispose();

    /// Makes the texture again when it was released. Called before each draw.
    void CheckUse() {
        if (image_ == host::gpu::TextureId::None && !atlasPlace_.page) Use();
    }
    void Use();

    /// -1 until it has been worked out.
    void SetAlphaType(int type) noexcept { alphaType_ = type; }
    int GetAlphaType();

    /// Rows from the top, ARGB.
    void SetARGBPixels(int x, int y, int width, int height, std::span<const int> pixels);

    /// Where the pixels lie when they were moved to an atlas.
    struct AtlasPlace {
        Ref<Image> page;  // null: the image has its own texture
        int X = 0, Y = 0, Width = 0, Height = 0;
    };
    AtlasPlace atlasPlace_;

    /// A picture that is stored in pieces of others: by the blocks of a grid or by the areas of a sheet.
    struct Optimized {
        struct Piece {
            Ref<Image> image;  // null: none here
            bool own = false;  // lies in this image itself
            int X = 0, Y = 0;  // where it starts inside its block or area
            int SrcX = 0, SrcY = 0, SrcWidth = 0, SrcHeight = 0;
        };
        struct Area {
            int u, v, w, h;
        };
        int pass = 1;  // pieces for each block or area
        int widthNum = 0, heightNum = 0, blockWidth = 0, blockHeight = 0;
        std::vector<Area> areas;    // empty for a grid
        std::vector<Piece> pieces;  // `pass` of them for each block, row by row, or area
    };
    std::shared_ptr<const Optimized> optimized_;

    /// The size in which callers give source rectangles; below 1 it is the size in pixels.
    int standardWidth_ = 0, standardHeight_ = 0;
    int renderQueue_ = 0;  // added to the context's while this image is drawn
    int checkCount_ = 0;   // the frame that used it last

    // Recorded while drawing into the image, done whenever it is drawn on the screen. Positions are pixels.
    struct TextRenderTask {
        Text text;
        float X, Y;
        int Anchor, Color;
        Font font;
    };
    struct BalloonRenderTask {
        float X, Y;
        virtual ~BalloonRenderTask() = default;
        virtual void Draw(Graphics& g, float x, float y, float scale) = 0;
        /// An area of the picture that the balloon leaves free.
        virtual void AddMask(int x, int y, int width, int height) = 0;
    };
    /// A touch area on the picture. Released with the task.
    struct TouchTask {
        virtual ~TouchTask() = default;
        /// The picture's corner was drawn at (dx, dy).
        virtual void Register(float dx, float dy) = 0;
    };
    std::vector<TextRenderTask> textRenderTasks_;
    std::vector<Ref<BalloonRenderTask>> balloonRenderTasks_;
    std::vector<Ref<TouchTask>> touchTasks_;

  private:
    host::gpu::TextureId image_ = host::gpu::TextureId::None;
    Text name_ = u"";
    int width_ = 0, height_ = 0;
    int alphaType_ = -1;
    bool isDisposed_ = false;
};

}  // namespace tarvex
