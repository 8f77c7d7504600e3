/*
 * Draws a pad picture about an anchor under a scale that lasts for that one drawing, and measures
 * a frame's box after IMAGE_SCALE.
 */
#include "base/graphics/Graphics.h"
#include "framework/world/surfaces/TfGamePad.h"

namespace tarvex::framework {

void TfGamePad::Draw(Graphics& g, float x, float y, const Ref<Seb>& seb, int frame, int anchor, float scale) {
    g.PushMatrix(Matrix::Scale(scale, scale));
    const Finally pop([&] { g.PopMatrix(); });
    seb->DrawAnchor(g, x, y, frame, anchor);
}

RectF TfGamePad::GetBRect(const Ref<Seb>& seb, int frame) {
    return seb->GetBoundingRect(frame) * IMAGE_SCALE;
}

}  // namespace tarvex::framework
