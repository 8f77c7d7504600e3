// How the light on a chip colours what is drawn there.

#include "base/graphics/Graphics.h"
#include "base/resources/Image.h"
#include "base/resources/Seb.h"
#include "framework/map/TfMap.h"

namespace tarvex::framework {

// Tells whether a blend mode was pushed, and the caller must pop it exactly then. White is skipped
// only while no blend mode is set; under another mode it is pushed as well.
bool ModelCore::PushLight(Graphics& g, const TfMapChip& mc, ShadeStyles style, int emissiveColor) {
    if (style != ShadeStyles::Surface ||
        (g.GetBlendMode() == Graphics::BLEND_NONE && mc.SurfaceColor == Graphics::WHITE))
        return false;
    g.PushBlendMode(Graphics::BLEND_LIGHT, mc.GetSurfaceColor(emissiveColor));
    return true;
}

// Draws the lines from start up to, but not including, start + length: 4 and 3 give 4, 5 and 6.
// Shading without a chip always ends in plain drawing, whatever its style.
void ModelCore::DrawLines(Graphics& g, Seb& seb, float x, float y, int frame, int start, int length,
                          const Shading& shading) {
    for (int line = start; line < start + length; ++line) {
        if (shading.mc && shading.style == ShadeStyles::Point)
            DrawShadeChip(g, seb, x, y, frame, line, shading);
        else
            seb.Draw(g, x, y, frame, line);
    }
}

void ModelCore::DrawShadeChip(Graphics& g, float x, float y, const TfMapChip& mc, int frame, int line,
                              bool left, bool right) {
    Seb* seb = GetSeb();
    if (!seb) return;
    // A line of -1 stands for all layers of the frame.
    const int first = line == -1 ? 0 : line, count = line == -1 ? seb->GetLayersNum() : 1;
    DrawLines(g, *seb, x, y, frame, first, count, {&mc, ShadeStyles::Point, left, right});
}

/// A diamond whose corners have the colours of the chips that meet there, so that light runs on from chip to
/// chip.
void ModelCore::DrawShadeChip(Graphics& g, const Seb& seb, float x, float y, int frame, int line,
                              const Shading& shading) {
    if (!shading.left && !shading.right) return;
    Sprite sprite = seb.GetSprite(frame, line);
    if (!sprite || !sprite.IsImage()) return;
    const TfMapChip& mc = *shading.mc;
    const TfMap& map = *mc.Map;

    // What reaches to the left of the chip or above it is cut off.
    if (sprite.TransX != 0 || sprite.TransY != 0) {
        // The right and lower edges stay where they are. A sprite 80 wide on a map cell of 64
        // loses 16 on the left: U and TransX grow by 16 and W becomes 64. A sprite that is no
        // larger than the cell loses nothing.
        const int left = std::max(sprite.W - map.SIZE_W(), 0), top = std::max(sprite.H - map.SIZE_H(), 0);
        sprite.U += left, sprite.TransX += left, sprite.W -= left;
        sprite.V += top, sprite.TransY += top, sprite.H -= top;
    }
    const auto width = static_cast<float>(sprite.W);
    // The diamond is at most half as high as it is wide, less one: for a width of 64, a sprite 40
    // high is used up to 31, and one 20 high stays at 20.
    const auto height = static_cast<float>(sprite.H < sprite.W / 2 ? sprite.H : sprite.W / 2 - 1);

    struct Corner {
        float x, y;  // of the diamond, from 0 to 1
        int xi, yi;  // the chip that has it at its top
    };
    // The corners run clockwise from the top. The right corner of a chip is the top of the one at
    // xi + 1, so both take the same colour there and no seam shows.
    static constexpr Corner kTop{0.5f, 0, 0, 0}, kRight{1, 0.5f, 1, 0}, kBottom{0.5f, 1, 1, 1},
        kLeft{0, 0.5f, 0, 1};
    static constexpr Corner kBoth[] = {kTop, kRight, kBottom, kLeft}, kLeftHalf[] = {kTop, kBottom, kLeft},
                            kRightHalf[] = {kTop, kRight, kBottom};
    // Both triangles start at the top corner and share the line down to the bottom one. A half has
    // only three corners and uses just the first three indices.
    static constexpr int kTriangles[] = {0, 1, 2, 0, 2, 3};
    const bool both = shading.left && shading.right;
    const std::span<const Corner> corners = both           ? std::span<const Corner>(kBoth)
                                            : shading.left ? std::span<const Corner>(kLeftHalf)
                                                           : std::span<const Corner>(kRightHalf);

    constexpr float kSwell = 0.6f;  // so that neighbours leave no gap
    std::array<float, 12> vertices{};
    std::array<float, 8> texture{};
    std::array<int, 4> colors{};
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const Corner& corner = corners[i];
        // The swell pushes outer corners out by 0.5 * 0.6 = 0.3 and leaves the middle in place.
        // The texture coordinates below don't swell with it.
        vertices[3 * i] =
            x + static_cast<float>(sprite.TransX) + corner.x * width + (corner.x - 0.5f) * kSwell;
        vertices[3 * i + 1] =
            y + static_cast<float>(sprite.TransY) + corner.y * height + (corner.y - 0.5f) * kSwell;
        // Halves are never upside down.
        texture[2 * i] = static_cast<float>(sprite.U) + (sprite.ReverseU ? 1 - corner.x : corner.x) * width;
        texture[2 * i + 1] =
            static_cast<float>(sprite.V) + (sprite.ReverseV && both ? 1 - corner.y : corner.y) * height;
        // At the edge of the map there may be no chip for a corner, which then takes the colour of
        // the chip itself.
        const TfMapChip* chip = map.GetChipFromLocation(mc.Xi() + corner.xi, mc.Yi() + corner.yi);
        colors[i] = (chip ? *chip : mc).PointColor;
    }

    // The light is already in the corner colours, so other modes are put aside while the polygons
    // are drawn. The two flags remember which were pushed, so that only those are popped.
    const bool mode = g.GetRenderModeOperator() != Graphics::OP_REPL || g.GetRenderModeSrcRatio() != 255;
    const bool blend = g.GetBlendMode() != Graphics::BLEND_NONE;
    if (mode) g.PushRenderMode(Graphics::OP_REPL, 255, 0);
    if (blend) g.PushBlendMode(Graphics::BLEND_NONE, 0);
    const Finally pop([&] {
        if (mode) g.PopRenderMode();
        if (blend) g.PopBlendMode();
    });
    // The arrays have room for four corners. A half hands over 9 vertex values, 6 texture values
    // and 3 colours, so that the unused rest isn't drawn.
    const std::size_t count = corners.size();
    g.DrawPolygons(seb.GetImage(sprite.TexId), std::span(vertices).first(3 * count),
                   std::span(texture).first(2 * count), std::span(colors).first(count),
                   std::span(kTriangles).first(both ? 6 : 3));
}

// Draws all layers in one go, without strips, culling or objects. It sets no depth, so the one
// already set on g applies.
void ModelCore::DrawShading(Graphics& g, const TfMapChip& mc, float h, int frame, ShadeStyles shadeStyle,
                            int emissiveColor) {
    Seb* seb = GetSeb();
    if (!seb) return;
    const bool lit = PushLight(g, mc, shadeStyle, emissiveColor);
    const Finally pop([&] {
        if (lit) g.PopBlendMode();
    });
    // A flipped frame is drawn from one map cell further right, as in Render.
    const int x = mc.X() + (Seb::IsFlipFrame(frame) ? mc.Map->SIZE_W() : 0);
    DrawLines(g, *seb, static_cast<float>(x), static_cast<float>(mc.Y()) - h, frame, 0, seb->GetLayersNum(),
              {&mc, shadeStyle});
}

}  // namespace tarvex::framework
