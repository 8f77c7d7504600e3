/*
 * Changes the modes that a Graphics draws with and brings pushed ones back from their stacks.
 * Render mode, blending, queue and forced material end in StateChanged, since materials worked out
 * earlier depend on them; culling, image clip and expansion are put back directly, as their
 * setters raise no flag either. A pop that yields nothing leaves the mode as it is.
 */
#include "base/graphics/DrawingModes.h"

namespace tarvex {

void DrawingModes::ResetModes() noexcept {
    renderModeStack_.Clear();
    blendModeStack_.Clear();
    renderQueueStack_.Clear();
    cullingStack_.Clear();
    imageClipStack_.Clear();
    imageExpandStack_.Clear();
    renderMode_ = {};
    blend_ = {};
    renderQueue_ = 0;
    culling_ = RectF::Null;
    flipmode_ = FLIP_NONE;
    imageClip_ = kNoImageClip;
    // This value is static, so the reset reaches all contexts.
    imageExpand_ = DefaultImageExpand;
    StateChanged();
}

void DrawingModes::SetRenderMode(int op, int srcRatio, int dstRatio) noexcept {
    // Ratios of 128 and 128 become 128 and 127, so that they add up to 255.
    if (op == OP_ADD && srcRatio + dstRatio == 256) dstRatio--;
    // At a source ratio of 255, OP_REPL counts as a plain overwrite whatever dstRatio is, OP_ADD
    // only when dstRatio is 0.
    const bool replace = srcRatio > 254 && (op == OP_REPL || (op == OP_ADD && dstRatio == 0));
    renderMode_ = {op, srcRatio, dstRatio, replace};
    StateChanged();
}

void DrawingModes::PopRenderMode() {
    if (const auto saved = renderModeStack_.Pop()) SetRenderMode(saved->op, saved->src, saved->dst);
}

void DrawingModes::SetBlendMode(int mode, int color) {
    // Checked before anything is stored, so a throw leaves the old blend in force.
    if (mode < BLEND_NONE || mode > BLEND_GRAYSCALE) throw port::ArgumentException();
    blend_ = {mode, color};
    StateChanged();
}

void DrawingModes::PopBlendMode() {
    if (const auto saved = blendModeStack_.Pop()) SetBlendMode(saved->mode, saved->color);
}

void DrawingModes::SetRenderQueue(int queue) noexcept {
    renderQueue_ = queue;
    StateChanged();
}

void DrawingModes::PopRenderQueue() {
    if (const auto saved = renderQueueStack_.Pop()) SetRenderQueue(*saved);
}

void DrawingModes::SetMaterial(std::optional<Material> material) noexcept {
    renderForceMaterial_ = std::move(material);
    StateChanged();
}

void DrawingModes::PopCulling() {
    if (const auto saved = cullingStack_.Pop()) culling_ = *saved;
}

void DrawingModes::PopImageClip() {
    if (const auto saved = imageClipStack_.Pop()) imageClip_ = *saved;
}

void DrawingModes::PopImageExpand() {
    if (const auto saved = imageExpandStack_.Pop()) imageExpand_ = *saved;
}

}  // namespace tarvex
