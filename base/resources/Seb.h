#pragma once

#include "base/graphics/DepthInfo.h"
#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "base/port/InputStream.h"
#include "base/resources/Sprite.h"
#include "base/types/Point.h"
#include "base/types/Rect.h"

#include <functional>
#include <memory>
#include <span>
#include <unordered_map>
#include <vector>

namespace tarvex {

class Graphics;
class Image;
class ResourceManager;
struct SebData;

/// Pictures that stand in for a package's images, by their index.
using ImageMap = std::unordered_map<int, Ref<Image>>;

/// A sprite sheet: a keyed animation of frames, each drawn from several lines, line 0 first. A frame number
/// plus 10000 means the frame mirrored. UI thread.
class Seb {
  public:
    enum class WrapModes { Repeat, Magnify, Scale, Ratio, Clamp };

    /// Throws EOFException for data that ends early, IllegalFileException for other damage.
    explicit Seb(ByteView data);
    explicit Seb(InputStream& stream);
    /// The same frames with a current frame, an offset and mirrors of its own.
    explicit Seb(const Ref<Seb>& seb);
    Seb(const Seb&) = delete;
    Seb& operator=(const Seb&) = delete;
    ~Seb();
    /// Leaves no frames.
    void Dispose();

    const Text& GetName() const noexcept { return name_; }
    void SetName(Text name) { name_ = std::move(name); }
    Text ToString() const { return Concat(u"[", name_, u"] tarvex.core.ui.Seb"); }
    ResourceManager* Resource = nullptr;  // the package it belongs to
    /// The package goes: copies of its sheets outlive it.
    static void ForgetResource(const ResourceManager& package) noexcept;

    int GetMaxFrame() const noexcept;
    int GetLayersNum() const noexcept;
    int GetCurFrame() const noexcept { return currentFrame_; }
    void SetCurFrame(int frame) noexcept { currentFrame_ = frame; }

    static constexpr bool IsFlipFrame(int frame) noexcept { return frame > 9999; }
    static constexpr int GetRemoveFlipFrame(int frame) noexcept { return frame % 10000; }
    static constexpr int GetFlipFrame(int frame, bool flip) noexcept {
        return frame % 10000 + (flip ? 10000 : 0);
    }
    /// Mirrors the whole sheet.
    void Reverse(bool u, bool v) noexcept {
        flipU_ = u;
        flipV_ = v;
        depthInfoList_.clear();
    }
    bool IsFlipHorizontal() const noexcept { return flipU_; }
    bool IsFlipVertical() const noexcept { return flipV_; }
    /// Kept in the lists of packages; lookups are fast without it.
    void SetCacheSize(int) noexcept {}

    // --- What it shows -----------------------------------------------------------------------------------

    /// Nothing outside the frames and lines, too.
    Sprite GetSprite(int frame, int line) const;
    /// Of all lines.
    struct Sprites;
    Sprites GetSprites(int frame) const noexcept;
    /// The package's picture, or what stands in for it. Null without a package.
    Ref<Image> GetImage(int texId) const;
    /// Null, and a line in the log, for a number outside the list.
    const Ref<Image>& GetImage(std::span<const Ref<Image>> images, int texId,
                               const ImageMap* customImages = nullptr) const;
    /// ARGB.
    int GetPixel(int frame, int layer, int x, int y) const;
    bool CheckEmpty(int frame) const;

    /// Around a frame, all frames, or one line of a frame, as the mirrors show them.
    Rect GetBRect(int frame) const;
    Rect GetBRect() const;
    Rect GetBRect(int frame, int layer) const;
    Rect GetBoundingRect(int frame) const { return GetBRect(frame); }
    Rect GetBoundingRect() const { return GetBRect(); }
    /// Around the visible pixels, where the sheet tells.
    Rect GetPixelRect(int frame) const;
    Rect GetPixelRect() const;
    /// A rectangle of the sheet as the sheet's mirrors show it; `flip` mirrors it once more.
    Rect Mirror(Rect rect, bool flip = false) const noexcept;

    // --- Drawing; layer -1 means all lines --------------------------------------------------------------

    void Draw(Graphics& g, float x, float y, std::span<const Ref<Image>> images, const ImageMap* customImages,
              const Sprite& sprite);
    void DrawFrame(Graphics& g, float x, float y, std::span<const Ref<Image>> images,
                   const ImageMap* customImages, int frame, int layer = -1);
    void Draw(Graphics& g, float x, float y, int frame, int layer = -1);
    /// The current frame, which then goes on by itself.
    void Draw(Graphics& g, float x, float y);
    void Draw(Graphics& g, float x, float y, std::span<const Ref<Image>> images,
              const ImageMap* customImages = nullptr, int layer = -1);
    // The same without replacements; a literal 0 is a line or a frame here.
    void Draw(Graphics& g, float x, float y, std::span<const Ref<Image>> images, int layer) {
        Draw(g, x, y, images, nullptr, layer);
    }
    void Draw(Graphics& g, float x, float y, std::span<const Ref<Image>> images, const Sprite& sprite) {
        Draw(g, x, y, images, nullptr, sprite);
    }
    void DrawFrame(Graphics& g, float x, float y, std::span<const Ref<Image>> images, int frame,
                   int layer = -1) {
        DrawFrame(g, x, y, images, nullptr, frame, layer);
    }

    // The context's clip is that of sheets, too.
    static void SetClip(int /*x*/, int /*y*/, int /*width*/, int /*height*/) noexcept {}
    static void ClearClip() noexcept {}
    static constexpr std::nullptr_t GetClip() noexcept { return nullptr; }

    /// Added to where lines are drawn.
    void SetOffset(float x, float y) noexcept { offset_ = {x, y}; }
    void ClearOffset() noexcept { offset_ = {}; }
    /// Where to draw the frame so that its rectangle lies at (x, y) by the anchor.
    PointF GetAnchorPosition(float x, float y, int frame, int anchor) const;
    void DrawAnchor(Graphics& g, float x, float y, int anchor);
    void DrawAnchor(Graphics& g, float x, float y, int frame, int anchor);
    void DrawAnchor(Graphics& g, float x, float y, int frame, int layer, int anchor);

    // In another size. Bars are made of three frames or lines from `head` on, boxes of nine.
    void DrawRatio(Graphics& g, float x, float y, float widthRatio, float heightRatio, int frame);
    void DrawRatioLayer(Graphics& g, float x, float y, float widthRatio, float heightRatio, int frame,
                        int layer);
    void DrawRepeat(Graphics& g, float x, float y, float width, float height, int frame);
    void DrawRepeatLayer(Graphics& g, float x, float y, float width, float height, int frame, int layer);
    void DrawRect(Graphics& g, float x, float y, float width, float height, int frame,
                  WrapModes horizontalWrap, WrapModes verticalWrap);
    void DrawRectLayer(Graphics& g, float x, float y, float width, float height, int frame, int layer,
                       WrapModes horizontalWrap, WrapModes verticalWrap);
    void DrawHorizontal(Graphics& g, float x, float y, float width, int head);
    void DrawHorizontalRect(Graphics& g, float x, float y, float width, float height, int head);
    void DrawHorizontalLayer(Graphics& g, float x, float y, float width, int frame, int headLayer);
    void DrawHorizontalRectLayer(Graphics& g, float x, float y, float width, float height, int frame,
                                 int headLayer);
    void DrawVertical(Graphics& g, float x, float y, float height, int head);
    void DrawVerticalRect(Graphics& g, float x, float y, float width, float height, int head);
    void DrawVerticalLayer(Graphics& g, float x, float y, float height, int frame, int headLayer);
    void DrawVerticalRectLayer(Graphics& g, float x, float y, float width, float height, int frame,
                               int headLayer);
    void DrawRect(Graphics& g, float x, float y, float width, float height, int head);
    void DrawRectLayer(Graphics& g, float x, float y, float width, float height, int frame, int headLayer);

    // The same for a rectangle or a point, whose height plays no part.
    void Draw(Graphics& g, const PointF& p, int frame, int layer = -1) { Draw(g, p.X, p.Y, frame, layer); }
    void DrawAnchor(Graphics& g, const PointF& p, int frame, int anchor) {
        DrawAnchor(g, p.X, p.Y, frame, anchor);
    }
    void DrawRepeat(Graphics& g, const RectF& r, int frame) {
        DrawRepeat(g, r.X, r.Y, r.Width, r.Height, frame);
    }
    void DrawRect(Graphics& g, const RectF& r, int frame, WrapModes horizontalWrap, WrapModes verticalWrap) {
        DrawRect(g, r.X, r.Y, r.Width, r.Height, frame, horizontalWrap, verticalWrap);
    }
    void DrawRectLayer(Graphics& g, const RectF& r, int frame, int headLayer) {
        DrawRectLayer(g, r.X, r.Y, r.Width, r.Height, frame, headLayer);
    }
    /// As high as the sheet has it.
    void DrawHorizontalLayer(Graphics& g, const RectF& r, int frame, int headLayer) {
        DrawHorizontalLayer(g, r.X, r.Y, r.Width, frame, headLayer);
    }
    void DrawHorizontalRectLayer(Graphics& g, const RectF& r, int frame, int headLayer) {
        DrawHorizontalRectLayer(g, r.X, r.Y, r.Width, r.Height, frame, headLayer);
    }

    // --- Sorted by depth: the sheet stands at (X, Y) on the ground and is drawn H higher ----------------

    using DepthDelegate = std::function<float(float x, float y)>;
    /// The depth of a point on the ground; without it depths are the sheet's own.
    static inline DepthDelegate DepthMethod;
    static void SetDefaultDepth(int depth) noexcept { defaultDepth_ = depth; }

    static constexpr int kNoDepth = std::numeric_limits<int>::max();
    /// The frame's groups, empty outside the frames. Kept from the first call on: later ones change only the
    /// scale.
    std::span<const DepthInfo> GetDepthInfo(int frame, int scale, int defaultDepth = kNoDepth,
                                            int ignoreDepth = kNoDepth);
    /// Without a depth it is that of the point.
    void Render(Graphics& g, const PointF& pos, int frame) { RenderLayer(g, pos, frame, -1); }
    void Render(Graphics& g, const PointF& pos, float depth, int frame) {
        RenderLayer(g, pos, depth, frame, -1);
    }
    void Render(Graphics& g, const PointF& pos, float depth, int frame, const DepthInfo& group);
    void RenderLayer(Graphics& g, const PointF& pos, int frame, int layer);
    void RenderLayer(Graphics& g, const PointF& pos, float depth, int frame, int layer);
    void RenderAnchor(Graphics& g, const PointF& pos, float depth, int anchor);
    void RenderAnchor(Graphics& g, const PointF& pos, float depth, int frame, int anchor);
    void RenderAnchor(Graphics& g, const PointF& pos, float depth, int frame, int layer, int anchor);

    // --- Animation ---------------------------------------------------------------------------------------

    /// The next frame, unless sheets go on by themselves.
    void Frame();
    /// Sheets whose current frame is drawn go on by themselves.
    static inline bool AutoAnimation = false;
    /// The sheet is drawn in this engine frame. False when that was known.
    bool PushThisFrameRender();
    static void ThisFrameRenderAnimation();
    static void ResetThisFrameRender();

  private:
    std::span<const Ref<Image>> Images() const noexcept;
    /// Frames start again after the last one.
    int WrapFrame(int frame) const noexcept;
    void DrawLines(Graphics& g, float x, float y, int frame, int layer);
    template <class DrawLine>
    void RenderGroups(Graphics& g, const PointF& pos, float depth, int frame, DrawLine drawLine);
    std::vector<DepthInfo> MakeDepthInfo(int frame, int scale, int defaultDepth, int ignoreDepth) const;

    Text name_ = u"";
    std::shared_ptr<const SebData> data_;
    int currentFrame_ = 0;
    bool isCopy_ = false;
    static std::vector<Seb*>& Copies();
    bool flipU_ = false, flipV_ = false;
    PointF offset_;
    std::vector<std::vector<DepthInfo>> depthInfoList_;  // of each frame
    static inline int defaultDepth_ = 0;

    // Engine frames are counted by their paints.
    int lastRenderFrame_ = -2;
    static inline int renderFrame_ = 0;
    static inline std::vector<Seb*> thisFrameRenderSebs_;
};

struct Seb::Sprites {
    struct Iterator {
        const Sprites& sprites;
        int line;

        Sprite operator*() const { return sprites[line]; }
        void operator++() noexcept { ++line; }
        bool operator!=(const Iterator& other) const noexcept { return line != other.line; }
    };

    const Seb& seb;
    int frame;

    Sprite operator[](int line) const { return seb.GetSprite(frame, line); }
    int size() const noexcept { return seb.GetLayersNum(); }
    Iterator begin() const noexcept { return {*this, 0}; }
    Iterator end() const noexcept { return {*this, size()}; }
};

inline Seb::Sprites Seb::GetSprites(int frame) const noexcept {
    return {*this, frame};
}

}  // namespace tarvex
