/*
 * Shades, outlines and layers pictures and converts them. Work goes one way: Tones get rims and
 * outlines while their ramps are still known, ToPicture fixes the colours, and Put and Blend then
 * handle transparency. Places around the picture's point are kept until ToBitmap, which has no
 * room for them.
 */
#include "tools/pack/art/Picture.h"

namespace pack {

using host::Pixel;

// Mixes all four channels, alpha included, and rounds to the nearest. `part` has to lie within
// 0..1, or the result may not fit a byte.
Pixel Mix(Pixel from, Pixel to, float part) {
    const auto mix = [part](std::uint8_t a, std::uint8_t b) {
        return static_cast<std::uint8_t>(static_cast<float>(a) + static_cast<float>(b - a) * part + 0.5f);
    };
    return {mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), mix(from.a, to.a)};
}

void Blend(Pixel& target, Pixel colour, float cover) {
    const float a = static_cast<float>(colour.a) / 255 * cover, under = static_cast<float>(target.a) / 255;
    // Also keeps the division below from being 0 / 0 when both are clear.
    if (a <= 0) return;
    const float sum = a + under * (1 - a);
    // The new colour's share is its part of the combined alpha. Over a clear pixel that is 1, so
    // the colour is taken unchanged and no black seeps in; half cover over an opaque pixel gives
    // an even mix.
    target = Mix(target, colour, a / sum);
    target.a = static_cast<std::uint8_t>(sum * 255 + 0.5f);
}

void Put(Tones& target, const Tones& source, int x, int y) {
    source.ForEach([&](int u, int v, Ink ink) {
        if (ink) target.Set(x + u, y + v, ink);
    });
}

void Put(Picture& target, const Picture& source, int x, int y, float opacity) {
    source.ForEach([&](int u, int v, Pixel colour) {
        if (colour.a == 0) return;
        if (colour.a < 255 || opacity < 1) {
            Pixel under = target.Get(x + u, y + v);
            Blend(under, colour, opacity);
            colour = under;
        }
        target.Set(x + u, y + v, colour);
    });
}

Tones Outlined(const Tones& tones, Outline kind) {
    const Area& bounds = tones.Bounds();
    Tones result = tones.Cut({bounds.x - 1, bounds.y - 1, bounds.w + 2, bounds.h + 2});
    // The later sides win, so corners are dark.
    constexpr std::pair<int, int> kSides[] = {{0, -1}, {-1, 0}, {1, 0}, {0, 1}};
    for (const auto& [dx, dy] : kSides) {
        const bool lit = kind == Outline::Lit && dx + dy < 0;
        tones.ForEach([&, dx = dx, dy = dy](int x, int y, Ink ink) {
            // Looks at the original, not at the result, so an outline never gets an outline
            // itself. Cells that touch the shape only at a corner stay clear.
            if (!ink || tones.Get(x + dx, y + dy)) return;
            const bool pale = ink.ramp == Ramp::White || ink.ramp == Ramp::Cream;
            result.Set(x + dx, y + dy, {ink.ramp, lit && !pale});
        });
    }
    return result;
}

// Belongs before Outlined: afterwards it would lift the dark outline along the top from tone 0 to
// 1.
Tones WithRims(const Tones& tones) {
    Tones result = tones;
    tones.ForEach([&](int x, int y, Ink ink) {
        if (!ink) return;
        // The look two cells further in leaves parts that are only one or two cells high as they
        // are.
        if (ink.tone > 2 && !tones.Get(x, y + 1) && tones.Get(x, y - 2))
            result.Set(x, y, ink.Shaded(-1));
        else if (ink.tone < 4 && !tones.Get(x, y - 1) && tones.Get(x, y + 2))
            result.Set(x, y, {ink.ramp, ink.tone + 1});
    });
    return result;
}

Picture ToPicture(const Tones& tones) {
    Picture picture(tones.Bounds());
    tones.ForEach([&](int x, int y, Ink ink) { picture.Set(x, y, ink.ToPixel()); });
    return picture;
}

Picture ToPicture(const host::Bitmap& bitmap) {
    Picture picture(bitmap.width, bitmap.height);
    // Bitmap rows are counted from the bottom: with a height of 8, row 0 here is row 7 there.
    for (int y = 0; y < bitmap.height; y++) {
        for (int x = 0; x < bitmap.width; x++)
            picture.Set(x, y, bitmap.At(x, bitmap.height - 1 - y));
    }
    return picture;
}

host::Bitmap ToBitmap(const Picture& picture) {
    const Area& bounds = picture.Bounds();
    host::Bitmap bitmap{bounds.w, bounds.h, {}};
    bitmap.pixels.resize(static_cast<std::size_t>(bounds.w) * static_cast<std::size_t>(bounds.h));
    // Turns the rows over again and moves the top left corner of the bounds to column 0.
    picture.ForEach(
        [&](int x, int y, Pixel pixel) { bitmap.At(x - bounds.x, bounds.y + bounds.h - 1 - y) = pixel; });
    return bitmap;
}

}  // namespace pack
