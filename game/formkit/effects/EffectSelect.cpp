/*
 * Animates frames round a rectangle with a frame counter. Update turns the counter into a distance
 * and a fade, and Draw only reads these, so a frame stands still unless its Update is called. The
 * key focus variant shares Draw but has an Update of its own.
 */
#include "game/formkit/effects/EffectSelect.h"

#include "base/graphics/Graphics.h"
#include "game/formkit/Shape.h"
#include "game/resid/Res.h"

#include <cmath>
#include <numbers>

namespace MyFormEditor {
namespace {

/// From an image of 20 x 20: corners of 8 and edges of one pixel, without a middle.
void DrawThinFrame(Graphics& g, const Ref<Image>& image, const Rect& r) {
    // A frame 30 wide is cut at 0, 8, 22 and 30, so its edge stretches one source pixel over 14.
    constexpr int kCorner = 8, kSource[] = {0, 9, 11}, kSourceSize[] = {kCorner, 1, kCorner};
    const int xs[] = {0, kCorner, r.width - kCorner, r.width},
              ys[] = {0, kCorner, r.height - kCorner, r.height};
    for (int piece = 0; piece < 9; ++piece) {
        const int i = piece % 3, j = piece / 3;
        if (i == 1 && j == 1) continue;
        Shape::DrawImageForNineSlice(g, image, r.x + xs[i], r.y + ys[j], xs[i + 1] - xs[i], ys[j + 1] - ys[j],
                                     kSource[i], kSource[j], kSourceSize[i], kSourceSize[j]);
    }
}

}  // namespace

void EffectSelect::Update(bool isTopForm) {
    constexpr int kFrames = 15;
    // With a size of 6, counter 5 gives 2 pixels and an alpha of 85, and counter 15 gives 6 and
    // 255.
    if (isUseAnim_) plusSize_ = counter_ * maxSize_ / kFrames;
    alpha_ = counter_ * 255 / kFrames;
    if (++counter_ > kFrames) counter_ = isTopForm ? 0 : kFrames;
}

void EffectSelect::Draw(Graphics& g) const {
    const Ref<Image>& image = Res::GetImage(Res::Package::form_editor, imgId_);
    if (!isVisible || !image) return;
    g.PushRenderMode(Graphics::OP_ADD, 255 - alpha_, alpha_);
    const Finally pop([&] { g.PopRenderMode(); });
    const int out = plusSize_ + MARGIN;
    const Rect outer = Grown(out, out, out, out);
    if (image->GetWidth() == 20 && image->GetHeight() == 20) return DrawThinFrame(g, image, outer);
    Shape::DrawNineSlice(g, image, outer.x, outer.y, outer.width, outer.height);
}

void EffectSelectKeyFocus::Update() {
    // Step 30 equals step 0. As alpha_ keeps its 0, this frame doesn't fade.
    counter_ = (counter_ + 1) % 31;
    plusSize_ = ToInt(2 * std::cos(counter_ * 2 * std::numbers::pi / 30));
}

}  // namespace MyFormEditor
