#pragma once

#include "base/port/Core.h"
#include "base/resources/Seb.h"
#include "base/types/Rect.h"

#include <functional>

namespace tarvex {

class Graphics;

/// Something to draw: a frame of a sheet, what a function draws, or both.
/// Nothing in this game uses it.
class RenderContents {
  public:
    /// Draws into the rectangle.
    using RenderMethodDelegate = std::function<void(Graphics& g, const RectF& rect)>;

    RenderContents(Ref<tarvex::Seb> seb, int frame = 0, int blendMode = 0, int blendColor = 0);
    RenderContents(RenderMethodDelegate method, const Rect& rect, int blendMode, int blendColor);
    RenderContents(Ref<tarvex::Seb> seb, int frame, RenderMethodDelegate method, int blendMode,
                   int blendColor);

    Ref<tarvex::Seb> Seb;  // may be null
    int Frame = 0;
    int BlendMode = 0, BlendColor = 0;  // Graphics::BLEND_*
    Rect Rectangle;                     // around the frame it was made with, or the function's

    void Draw(Graphics& g, float x, float y) const;
    Text ToString() const;

  private:
    RenderMethodDelegate renderMethod_;
};

}  // namespace tarvex
