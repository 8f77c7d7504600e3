/*
 * Draws one frame of a sprite sheet, layer by layer from the lowest, optionally with another
 * image, scale, anchor or flip. Missing sheets end the call early, and a layer without a usable
 * image is skipped.
 */
#include "game/shell/ResourceManagerExtension.h"

#include "base/graphics/Graphics.h"
#include "base/resources/ResourceManager.h"
#include "game/shell/Util.h"

namespace game::ResourceManagerExtension {

void DrawSebImg(const Ref<ResourceManager>& source, Graphics& g, float x, float y, int sebId, int frame,
                int imgId, int layer, int scale, int anchor, int flipMode) {
    if (!source || !Lib::CheckLength(source->seb, sebId) || !source->seb[sebId]) return;
    const Seb& seb = *source->seb[sebId];
    if (seb.GetMaxFrame() < 1) return;
    // Wraps, so a running counter will do: 7 on a sheet of 3 frames draws frame 1.
    frame %= seb.GetMaxFrame();

    // The flip mode stays set on the Graphics, so it is reset on leaving or later drawing would be
    // mirrored too.
    const Finally unflip([&] { g.SetFlipMode(Graphics::FLIP_NONE); });
    const auto scaled = [scale](int length) { return static_cast<float>(length * scale) / 100; };
    // Layer -1 runs from 0 to the top one; layer 2 runs from 2 to 2.
    const int last = layer == -1 ? seb.GetLayersNum() - 1 : layer;
    for (int line = std::max(layer, 0); line <= last; ++line) {
        const Sprite sprite = seb.GetSprite(frame, line);
        const int image = imgId == -1 ? sprite.TexId : imgId;
        if (!sprite || !sprite.IsImage() || !Lib::CheckLength(source->img, image)) continue;

        const float width = scaled(sprite.W), height = scaled(sprite.H);
        const PointF at = Graphics::GetAnchorPositionF(x + scaled(sprite.TransX), y + scaled(sprite.TransY),
                                                       width, height, anchor);
        // Exclusive or lets two flips cancel: a sprite already mirrored sideways comes out
        // unmirrored under a horizontal flip.
        g.SetFlipMode(flipMode ^ (sprite.ReverseU ? Graphics::FLIP_HORIZONTAL : 0) ^
                      (sprite.ReverseV ? Graphics::FLIP_VERTICAL : 0));
        g.DrawScaledImage(source->img[image], at.X, at.Y, width, height, sprite.U, sprite.V, sprite.W,
                          sprite.H);
    }
}

}  // namespace game::ResourceManagerExtension
