/*
 * Draws a frame of a sheet and then what a function draws, both under one blend mode; either may
 * be absent. The constructors all end in the one that takes a rectangle.
 */
#include "base/graphics/RenderContents.h"

#include "base/graphics/Graphics.h"

namespace tarvex {

RenderContents::RenderContents(Ref<tarvex::Seb> seb, int frame, int blendMode, int blendColor)
    : RenderContents(std::move(seb), frame, nullptr, blendMode, blendColor) {}

RenderContents::RenderContents(RenderMethodDelegate method, const Rect& rect, int blendMode, int blendColor)
    : BlendMode(blendMode), BlendColor(blendColor), Rectangle(rect), renderMethod_(std::move(method)) {}

RenderContents::RenderContents(Ref<tarvex::Seb> seb, int frame, RenderMethodDelegate method, int blendMode,
                               int blendColor)
    : RenderContents(std::move(method), seb->GetBoundingRect(frame), blendMode, blendColor) {
    // Moved only now, because the constructor called first still needed the sheet for the bounding
    // rectangle.
    Seb = std::move(seb);
    Frame = frame;
}

void RenderContents::Draw(Graphics& g, float x, float y) const {
    if (BlendMode != Graphics::BLEND_NONE) g.PushBlendMode(BlendMode, BlendColor);
    // Also runs on the early return and when drawing throws. BlendMode is read again here, so the
    // function mustn't change it meanwhile, or push and pop no longer match.
    const Finally pop([&] {
        if (BlendMode != Graphics::BLEND_NONE) g.PopBlendMode();
    });
    if (Seb) Seb->Draw(g, x, y, Frame);
    if (!renderMethod_) return;
    const Graphics::LocalCoordination together(g, x, y);
    const RectF rect(Rectangle);
    renderMethod_(g, {x + rect.X, y + rect.Y, rect.Width, rect.Height});
}

Text RenderContents::ToString() const {
    if (!Seb) return u"tarvex.core.ui.RenderContents";
    return Seb->GetName() ? Seb->GetName() : Text(u"");
}

}  // namespace tarvex
