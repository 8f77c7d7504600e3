#pragma once

#include "base/graphics/DrawingModes.h"
#include "base/resources/Sprite.h"

#include <algorithm>

namespace tarvex {

/// While it lives, the context draws with the sprite's kind of blending. An opaque sprite leaves it as it is.
class [[nodiscard]] SpriteBlend {
  public:
    SpriteBlend(DrawingModes& g, const Sprite& sprite) : g_(g), isBlended_(sprite.IsBlended()) {
        if (!isBlended_) return;
        int alpha = Color(sprite.Color).A();
        if (g.GetRenderModeOperator() == DrawingModes::OP_REPL)
            alpha = std::min(alpha * g.GetRenderModeSrcRatio() / 255, 255);
        g.PushRenderMode(sprite.Blend == Sprite::kSubtractive ? DrawingModes::OP_SUB : DrawingModes::OP_ADD,
                         alpha, sprite.Blend == Sprite::kTranslucent ? 255 - alpha : 255);
    }
    SpriteBlend(const SpriteBlend&) = delete;
    SpriteBlend& operator=(const SpriteBlend&) = delete;
    ~SpriteBlend() {
        if (isBlended_) g_.PopRenderMode();
    }

  private:
    DrawingModes& g_;
    const bool isBlended_;
};

}  // namespace tarvex
