/*
 * Draws frames of layered sprite sheets from a resource package, with optional replacement images,
 * scaling, anchoring and mirroring. Most entry points reduce their arguments to a SebLook and a
 * small function that picks the image of a layer; DrawLayers then finds the sheet, wraps the frame
 * and passes the chosen layers to DrawLayer. DrawScaledSeb goes its own way with whole percentages
 * and calls the Graphics directly. The flip mode is state shared with other drawing, so DrawLayer
 * puts it back to none after its sprite. A pop-up scale curve and a reader of image options stand
 * apart from this path.
 */
#include "game/formkit/SebImage.h"

#include "base/graphics/DrawingWatch.h"
#include "base/graphics/Graphics.h"
#include "base/port/strings/JNumber.h"
#include "base/resources/ResourceManager.h"
#include "base/types/Graph.h"

#include <algorithm>

namespace MyFormEditor {
namespace {

using tarvex::Sprite;

// On a hit the reference points into the list itself, so it holds only while the list keeps that
// element.
template <class T>
const Ref<T>& FindIn(const std::vector<Ref<T>>& list, int id, const Text& what) {
    // A miss has to return a reference too, so it needs an object that outlives the call.
    static const Ref<T> kNone;
    // An id outside the list and an empty slot count as the same miss, and both are reported
    // below.
    if (id >= 0 && id < std::ssize(list) && list[id]) return list[id];
    if (tarvex::DrawingWatch::OnFault) tarvex::DrawingWatch::OnFault(Concat(u"missing ", what, u" ", id));
    return kNone;
}

/// From the base point to the sprite's corner.
tarvex::PointF OffsetOf(const Sprite& sprite, const SebLook& look, bool mirrorsPlace) {
    int x = sprite.TransX, y = sprite.TransY;
    // The corner of the mirrored sprite is its old right edge with the sign changed. W / 2 * 2
    // drops an odd pixel: TransX -8 and W 17 give 8 - 16 = -8, so a centred sprite stays where it
    // was.
    if (mirrorsPlace && look.origin == SEB_ORIGIN_KIND::CENTER) x = -x - sprite.W / 2 * 2;
    if (mirrorsPlace && look.origin == SEB_ORIGIN_KIND::LEFT) x = -x;
    // The fraction is cut toward zero: an offset of 7 at scale 0.5 becomes 3, and -7 becomes -3.
    if (look.scale != 1) return {std::trunc(x * look.scale), std::trunc(y * look.scale)};
    return Graphics::GetAnchorPosition(x, y, sprite.W, sprite.H - sprite.TransY, look.anchor);
}

void DrawLayer(const ResourceManager& source, Graphics& g, float x, float y, const Seb& seb, int frame,
               int layer, int img, const SebLook& look) {
    const Sprite sprite = seb.GetSprite(frame, layer);
    if (!sprite.IsImage()) return;
    // Of the negative numbers only -1 arrives here, since DrawLayers filters out kLeftOut and
    // whatever lies below it.
    const Ref<Image>& image = ResourceManagerExtension::FindImage(source, img == -1 ? sprite.TexId : img);
    if (!image) return;
    const bool mirrored = (look.flip & ResourceManagerExtension::HORIZONTAL) != 0;
    const bool flipV = look.flip == ResourceManagerExtension::VERTICAL || sprite.ReverseV;
    // A sheet that reports itself as flipped keeps its offsets as they are; only the picture is
    // turned over.
    const tarvex::PointF offset = OffsetOf(sprite, look, mirrored && !seb.IsFlipHorizontal());
    // A mirrored look and a reversed sprite cancel each other out. The vertical flip is considered
    // only when no horizontal one remains.
    g.SetFlipMode(mirrored != sprite.ReverseU ? Graphics::FLIP_HORIZONTAL
                  : flipV                     ? Graphics::FLIP_VERTICAL
                                              : Graphics::FLIP_NONE);
    const Finally reset([&] { g.SetFlipMode(Graphics::FLIP_NONE); });
    g.DrawScaledImage(image, x + offset.X, y + offset.Y, ToInt(sprite.W * look.scale),
                      ToInt(sprite.H * look.scale), sprite.U, sprite.V, sprite.W, sprite.H);
}

// Just below -1, because -1 already stands for the layer's own image.
constexpr int kLeftOut = -2;

/// imageOf(layer) gives its image, -1 for its own, or kLeftOut.
void DrawLayers(const ResourceManager& source, Graphics& g, float x, float y, int sebId, int frame,
                const SebLook& look, auto imageOf) {
    const Ref<Seb>& seb = ResourceManagerExtension::FindSeb(source, sebId);
    // A sheet without frames would make the modulo below divide by zero.
    if (!seb || seb->GetMaxFrame() < 1) return;
    // Negative frames count as 0 and the others wrap: with 4 frames, 9 becomes 1.
    frame = std::max(frame, 0) % seb->GetMaxFrame();
    // Under a matrix the layers turn together, about the base point.
    const Graphics::LocalCoordination together(g, x, y);
    for (int layer = 0; layer < seb->GetLayersNum(); ++layer) {
        if (const int img = imageOf(layer); img > kLeftOut)
            DrawLayer(source, g, x, y, *seb, frame, layer, img, look);
    }
}

}  // namespace

namespace ResourceManagerExtension {

const Ref<Image>& FindImage(const ResourceManager& source, int imgId) {
    return FindIn(source.img, imgId, u"image");
}

const Ref<Seb>& FindSeb(const ResourceManager& source, int sebId) {
    return FindIn(source.seb, sebId, u"sheet");
}

void DrawSebImg(const ResourceManager& source, Graphics& g, float x, float y, int sebId, int frame,
                const SebLook& look) {
    // Layers that the look doesn't name are left out here, whereas SebImage::Draw returns -1 for
    // them and so keeps their own images.
    DrawLayers(source, g, x, y, sebId, frame, look,
               [&](int layer) { return look.layer == -1 || look.layer == layer ? look.img : kLeftOut; });
}

void DrawSebImg(const ResourceManager& source, Graphics& g, float x, float y, int sebId, int frame,
                std::span<const int> imgIds, int scale) {
    DrawLayers(source, g, x, y, sebId, frame, {.scale = scale / 100.0f}, [&](int layer) {
        // The length is tested first because it guards the index; a layer past the end of imgIds
        // is left out like one with a negative entry.
        return layer < std::ssize(imgIds) && imgIds[layer] >= 0 ? imgIds[layer] : kLeftOut;
    });
}

void DrawSebEx(const ResourceManager& source, Graphics& g, float x, float y, int sebId, int frame, int scale,
               int anchor, SEB_ORIGIN_KIND origin) {
    // The -1 must be replaced here, since DrawLayers would turn it into frame 0. Without a sheet
    // it stays -1, and the lookup in DrawLayers ends the call.
    if (const Ref<Seb>& seb = FindSeb(source, sebId); seb && frame == -1) frame = seb->GetCurFrame();
    // 100 / 100.0f is exactly 1, so a scale of 100 still takes the path in OffsetOf that uses the
    // anchor.
    DrawSebImg(source, g, x, y, sebId, frame, {.scale = scale / 100.0f, .anchor = anchor, .origin = origin});
}

void DrawScaledSeb(const ResourceManager& source, Graphics& g, float x, float y, int sebId, int frame,
                   int layer, int scale) {
    const Ref<Seb>& seb = FindSeb(source, sebId);
    if (!seb || seb->GetMaxFrame() < 1) return;
    for (int line = 0; line < seb->GetLayersNum(); ++line) {
        // A negative frame counts by its magnitude: with 4 frames, -5 shows frame 1, where
        // DrawLayers would show frame 0.
        const Sprite sprite = seb->GetSprite(std::abs(frame % seb->GetMaxFrame()), line);
        // W and H are divisors below, so a sprite without an extent has to be skipped.
        if ((layer != -1 && layer != line) || !sprite.IsImage() || sprite.W == 0 || sprite.H == 0) continue;
        const int width = scale * sprite.W / 100, height = scale * sprite.H / 100;
        // The offset follows the rounded size, not the scale. W 15 at 50 percent gives width 7,
        // which is 46 percent of W, so a TransX of -10 moves the sprite by -4 instead of -5.
        g.DrawScaledImage(FindImage(source, sprite.TexId), x + width * 100 / sprite.W * sprite.TransX / 100,
                          y + height * 100 / sprite.H * sprite.TransY / 100, width, height, sprite.U,
                          sprite.V, sprite.W, sprite.H);
    }
}

AnimationTransform PopOut(int frame) {
    using tarvex::Graph;
    // The pieces form a chain: each starts from the value at which the one before it aims. Whoever
    // changes 110, 95 or 106 must change it in both places.
    const int scale = frame <= 6    ? Graph::Easing(60, 110, 5, frame - 2, 80)
                      : frame <= 8  ? Graph::Easing(110, 95, 2, frame - 7, 80)
                      : frame <= 10 ? Graph::Easing(95, 106, 2, frame - 9, 80)
                                    : Graph::Easing(106, 100, 7, frame - 11);
    return {.scaleX = scale, .scaleY = scale};
}

std::vector<std::array<int, 2>> LoadImageAnimationInfos(const ResourceManager& source) {
    // All entries start as zeros, which is what images without the option, or beyond the end of
    // the list, keep.
    std::vector<std::array<int, 2>> infos(source.img.size());
    const auto isAnimation = [](const Text& field) {
        // An "a" followed by at least one digit and nothing else: "a12" counts, "a" and "ab1"
        // don't.
        return field.Length() > 1 && field[0] == u'a' &&
               std::all_of(field.begin() + 1, field.end(), [](char16_t c) { return c >= u'0' && c <= u'9'; });
    };
    for (std::size_t i = 0; i < std::min(infos.size(), source.list_[0].size()); ++i) {
        const std::vector<Text> fields = source.list_[0][i].ToLower().Split(u",");
        // Field 0 is passed over, so a first field such as "a1" isn't taken for the option. The
        // first match counts, in either case of the letter: "x.png,b,A12" gives 12.
        const auto field = std::find_if(fields.begin() + 1, fields.end(), isAnimation);
        if (field != fields.end()) infos[i][0] = JInteger::ParseInt(field->Substring(1));
    }
    return infos;
}

}  // namespace ResourceManagerExtension

void SebImage::Draw(const ResourceManager& source, Graphics& g, float x, float y, int sebId, int frame,
                    const SebLook& look) {
    DrawLayers(source, g, x, y, sebId, frame, look,
               [&](int layer) { return look.layer == -1 || look.layer == layer ? look.img : -1; });
}

void SebImage::Draw(const ResourceManager& source, Graphics& g, float x, float y, int sebId, int frame,
                    std::span<const int> imgIds, const SebLook& look, std::span<const bool> isVisibleLayers) {
    DrawLayers(source, g, x, y, sebId, frame, look, [&](int layer) {
        // Without a list the layers keep their own images, and isVisibleLayers isn't consulted at
        // all.
        if (imgIds.empty()) return -1;
        // The flags may be fewer than the layers; a layer without a flag counts as visible.
        const bool hidden = layer < std::ssize(isVisibleLayers) && !isVisibleLayers[layer];
        return layer < std::ssize(imgIds) && !hidden ? imgIds[layer] : kLeftOut;
    });
}

}  // namespace MyFormEditor
