#pragma once

#include "base/graphics/DrawingBasics.h"
#include "base/graphics/Material.h"
#include "base/graphics/StateStack.h"
#include "base/types/Rect.h"

#include <limits>
#include <optional>

namespace tarvex {

/// How a Graphics draws: what its primitives do to the target, and what happens to images on the way.
class DrawingModes : public DrawingBasics {
  public:
    /// OP_ADD gives target * dstRatio + source * srcRatio (of 255), OP_SUB subtracts the source, OP_REPL
    /// darkens it.
    void SetRenderMode() noexcept { SetRenderMode(OP_REPL, 255, 0); }
    void SetRenderMode(int op, int srcRatio) noexcept {
        SetRenderMode(op, srcRatio, op == OP_ADD ? 255 - srcRatio : 255);
    }
    void SetRenderMode(int op, int srcRatio, int dstRatio) noexcept;
    int GetRenderModeOperator() const noexcept { return renderMode_.op; }
    int GetRenderModeSrcRatio() const noexcept { return renderMode_.src; }
    int GetRenderModeDstRatio() const noexcept { return renderMode_.dst; }
    void PushRenderMode() { renderModeStack_.Push(renderMode_); }
    void PushRenderMode(int op, int srcRatio, int dstRatio) {
        PushRenderMode();
        SetRenderMode(op, srcRatio, dstRatio);
    }
    void PopRenderMode();

    /// BLEND_COLOR mixes what is drawn with the colour, BLEND_LIGHT multiplies by it. Throws
    /// ArgumentException for an unknown mode.
    void SetBlendMode(int mode, int color);
    void SetBlendMode(int mode, int r, int g, int b, int a) { SetBlendMode(mode, GetColorOfRGB(r, g, b, a)); }
    int GetBlendMode() const noexcept { return blend_.mode; }
    int GetBlendColor() const noexcept { return blend_.color; }
    void PushBlendMode() { blendModeStack_.Push(blend_); }
    void PushBlendMode(int mode, int color) {
        PushBlendMode();
        SetBlendMode(mode, color);
    }
    void PushBlendMode(int mode, int r, int g, int b, int a) {
        PushBlendMode(mode, GetColorOfRGB(r, g, b, a));
    }
    void PopBlendMode();

    /// Where drawing is collected, higher queues come later.
    void SetRenderQueue(int queue) noexcept;
    int GetRenderQueue() const noexcept { return renderQueue_; }
    void PushRenderQueue() { renderQueueStack_.Push(renderQueue_); }
    void PushRenderQueue(int queue) {
        PushRenderQueue();
        SetRenderQueue(queue);
    }
    void PopRenderQueue();

    /// For everything drawn from now on, with each draw's own picture. Without one it is chosen by the state.
    void SetMaterial(std::optional<Material> material) noexcept;

    /// Images that lie outside are left out.
    void SetCulling(float x, float y, float width, float height) { culling_ = {x, y, width, height}; }
    void ClearCulling() noexcept { culling_ = RectF::Null; }
    const RectF& GetCulling() const noexcept { return culling_; }
    void PushCulling() { cullingStack_.Push(culling_); }
    void PushCulling(float x, float y, float width, float height) {
        PushCulling();
        SetCulling(x, y, width, height);
    }
    void PopCulling();

    /// FLIP_*, for all images until it is set again.
    void SetFlipMode(int flipmode) noexcept { flipmode_ = flipmode; }

    /// Crops images only. NaN leaves an axis open.
    void SetImageClip(float x, float y, float width, float height) { imageClip_ = {x, y, width, height}; }
    void ClearImageClip() noexcept { imageClip_ = kNoImageClip; }
    /// Null when x is open.
    const RectF* GetImageClip() const noexcept {
        return imageClip_.X == imageClip_.X ? &imageClip_ : nullptr;
    }
    void PushImageClip() { imageClipStack_.Push(imageClip_); }
    void PushImageClip(float x, float y, float width, float height) {
        PushImageClip();
        SetImageClip(x, y, width, height);
    }
    void PopImageClip();

    /// By how much images are swollen, so that neighbours leave no gap. One value for all contexts.
    static void SetImageExpand(float expand) noexcept { imageExpand_ = expand; }
    static float GetImageExpand() noexcept { return imageExpand_; }
    void PushImageExpand() { imageExpandStack_.Push(imageExpand_); }
    void PushImageExpand(float expand) {
        PushImageExpand();
        SetImageExpand(expand);
    }
    void PopImageExpand();

    // Only remembered: each image has its own filter, and equal draws are always joined.
    void LinearFilter(bool enable) noexcept { linearFilter_ = enable; }
    bool IsLinearFilter() const noexcept { return linearFilter_; }
    static void SetRenderCache(bool enable) noexcept { renderCacheEnable_ = enable; }
    static bool IsRenderCache() noexcept { return renderCacheEnable_; }

  protected:
    /// All but the forced material, which outlasts a paint.
    void ResetModes() noexcept;
    /// Materials that were worked out before no longer hold.
    void StateChanged() noexcept { isStateChanged_ = true; }

    static constexpr float kOpen = std::numeric_limits<float>::quiet_NaN();
    static constexpr RectF kNoImageClip{kOpen, kOpen, kOpen, kOpen};

    static inline float imageExpand_ = DefaultImageExpand;
    static inline bool renderCacheEnable_ = true;

    bool isStateChanged_ = true;
    bool linearFilter_ = true;
    struct RenderMode {
        int op = OP_REPL, src = 255, dst = 0;
        bool isReplace = true;
    };
    RenderMode renderMode_;
    StateStack<RenderMode> renderModeStack_;
    struct BlendState {
        int mode = BLEND_NONE, color = 0;
    };
    BlendState blend_;
    StateStack<BlendState> blendModeStack_;
    int renderQueue_ = 0;
    StateStack<int> renderQueueStack_;
    std::optional<Material> renderForceMaterial_;
    RectF culling_ = RectF::Null;
    StateStack<RectF> cullingStack_;

    int flipmode_ = FLIP_NONE;
    RectF imageClip_ = kNoImageClip;
    StateStack<RectF> imageClipStack_;
    StateStack<float> imageExpandStack_;
};

}  // namespace tarvex
