/*
 * Turns a picture, such as an emoji's glyph, into a small grid of palette inks. A few inks are
 * chosen for the whole picture, and each cell then takes the one that wins a vote among its
 * samples. A second pass clears cells with too few opaque samples; it looks at neighbours on both
 * sides, so it has to wait until all are counted. Colours are compared in Oklab, through one
 * shared table that is built on first use.
 */
#include "tools/pack/paint/PixelEmoji.h"

#include "base/port/Core.h"
#include "host/Emoji.h"

#include <cmath>

namespace pack {
namespace {

constexpr int kInks = kRamps * kTones;
/// Each pixel is voted on by a square of this many samples a side, and opaque from so many of them, or from
/// fewer in a thin part.
constexpr int kSamples = 6, kQuorum = 17, kThinQuorum = 12;

/// Oklab, in which distances are what the eye sees.
struct Lab {
    float l = 0, a = 0, b = 0;

    explicit Lab(host::Pixel pixel) {
        const auto linear = [](std::uint8_t value) {
            return std::pow(static_cast<float>(value) / 255, 2.2f);
        };
        const float red = linear(pixel.r), green = linear(pixel.g), blue = linear(pixel.b);
        const float x = std::cbrt(.4122f * red + .5363f * green + .0514f * blue);
        const float y = std::cbrt(.2119f * red + .6807f * green + .1074f * blue);
        const float z = std::cbrt(.0883f * red + .2817f * green + .63f * blue);
        // The weights of l add up to 1 and those of a and of b to 0, so white has l = 1 or nearly,
        // and greys have almost no a or b.
        l = .2105f * x + .7936f * y - .0041f * z;
        a = 1.978f * x - 2.4286f * y + .4506f * z;
        b = .0259f * x + .7828f * y - .8087f * z;
    }
    /// Squared. A wrong hue counts for more than a wrong lightness.
    float DistanceTo(const Lab& other) const {
        const float dl = l - other.l, da = a - other.a, db = b - other.b;
        // 1.69 is 1.3 squared: being .1 off in a or b costs as much as being .13 off in lightness.
        return dl * dl + 1.69f * (da * da + db * db);
    }
};

Ink InkAt(int index) {
    return {static_cast<Ramp>(index / kTones), index % kTones};
}

/// The palette's colours, and all others in steps of 8 with the nearest of those.
struct ColourSpace {
    std::vector<Lab> inks, steps;
    std::vector<int> nearest;

    // The inks come first, since Nearest looks them up. Entry i has its channels in three groups
    // of 5 bits, packed as in StepOf: 16 stands for 16 * 255 / 31 = 131, and 131 >> 3 is 16 again.
    ColourSpace() {
        std::vector<int> all;
        for (int i = 0; i < kInks; i++)
            inks.emplace_back(InkAt(i).ToPixel()), all.push_back(i);
        const auto channel = [](int bits) { return static_cast<std::uint8_t>((bits & 31) * 255 / 31); };
        for (int i = 0; i < 1 << 15; i++) {
            steps.emplace_back(host::Pixel{channel(i >> 10), channel(i >> 5), channel(i), 255});
            nearest.push_back(Nearest(steps.back(), all));
        }
    }
    static const ColourSpace& Get() {
        static const ColourSpace space;
        return space;
    }
    static std::size_t StepOf(host::Pixel p) { return (p.r >> 3u << 10u) | (p.g >> 3u << 5u) | p.b >> 3u; }
    const Lab& Of(int ink) const { return inks[static_cast<std::size_t>(ink)]; }
    // Gives an index into the palette, not a place in the list, which must not be empty.
    int Nearest(const Lab& colour, const std::vector<int>& among) const {
        return std::ranges::min(among, {}, [&](int ink) { return colour.DistanceTo(Of(ink)); });
    }
};

Picture ReadGlyph(const Line& line, std::string_view emoji) {
    const tarvex::Text text = tarvex::Text::FromUtf8(emoji);
    const std::u16string_view units = text.View();
    // Beyond U+FFFF a character takes two units: D83D DE00 gives 10000 + F400 + 200 = 1F600, in
    // hex. What follows the first character is ignored.
    char32_t character = units.empty() ? 0 : units[0];
    if (units.size() > 1 && (character & 0xFC00) == 0xD800)
        character = 0x10000 + ((character & 0x3FF) << 10) + (units[1] & 0x3FF);
    std::optional<host::Bitmap> bitmap = host::emoji::Render(character);
    if (!bitmap) line.Fail("there is no emoji \"" + std::string(emoji) + "\"");
    for (host::Pixel& pixel : bitmap->pixels) {
        if (pixel.a < 128) pixel = {};
    }
    return ToPicture(*bitmap).Trimmed();
}

/// Those that are often used, and unlike the ones already kept.
std::vector<int> ChooseInks(const Picture& glyph, int most) {
    const ColourSpace& space = ColourSpace::Get();
    std::array<float, kInks> counts{};
    float all = 0;
    glyph.ForEach([&](int, int, host::Pixel pixel) {
        if (pixel.a) counts[static_cast<std::size_t>(space.nearest[ColourSpace::StepOf(pixel)])]++, all++;
    });
    std::vector<int> kept;
    while (std::ssize(kept) < most) {
        std::array<float, kInks> worth{};
        for (std::size_t i = 0; i < kInks; i++) {
            const Lab& ink = space.inks[i];
            // Of 1000 opaque pixels an ink needs more than 4 to be considered. The first choice
            // goes by count alone. A kept ink is at distance 0 from itself and so worth nothing,
            // which prevents duplicates and ends the loop early when no other is left.
            if (counts[i] > all * .004f)
                worth[i] =
                    counts[i] * (kept.empty() ? 1 : ink.DistanceTo(space.Of(space.Nearest(ink, kept))));
        }
        const auto best = std::ranges::max_element(worth);
        if (*best <= 0) break;
        kept.push_back(static_cast<int>(best - worth.begin()));
    }
    return kept;
}

/// Whether a stick or a string passes here, which would fall between two cells: the one that has more shows
/// it.
bool IsThinPart(const Raster<int>& opaque, int x, int y) {
    const int count = opaque.Get(x, y);
    const auto isThin = [&](int dx, int dy) {
        const auto beside = [&](int steps) { return opaque.Get(x + steps * dx, y + steps * dy); };
        // A stick 4 samples wide, split evenly, gives two cells 12 of 36 each. The first has 12 >
        // 0 before it and 12 >= 12 after it, so it stays; the second fails 12 > 12. The four
        // neighbours must add up to less than 24, or this is the edge of something broad.
        return beside(-2) + beside(-1) + beside(1) + beside(2) < 2 * kThinQuorum && count > beside(-1) &&
               count >= beside(1);
    };
    return count >= kThinQuorum && (isThin(1, 0) || isThin(0, 1));
}

}  // namespace

Ink NearestInk(host::Pixel pixel) {
    pixel.a = 255;
    const ColourSpace& space = ColourSpace::Get();
    for (int i = 0; i < kInks; i++) {
        // Tried before the table, whose steps of 8 could turn a palette colour into a similar ink.
        if (InkAt(i).ToPixel() == pixel) return InkAt(i);
    }
    return InkAt(space.nearest[ColourSpace::StepOf(pixel)]);
}

float Lightness(Ink ink) {
    return Lab(ink.ToPixel()).l;
}

Tones ShrinkEmoji(const Line& line, std::string_view emoji, int width, int height, int colours) {
    return Shrink(ReadGlyph(line, emoji), width, height, colours);
}

Tones Shrink(const Picture& picture, int width, int height, int colours) {
    const ColourSpace& space = ColourSpace::Get();
    const Area& from = picture.Bounds();
    // The tighter side sets the scale for both: 40x20 into 12x12 gives .3, hence 12x6.
    const double scale = std::min(static_cast<double>(width) / from.w, static_cast<double>(height) / from.h);
    const auto scaled = [scale](int side) {
        return std::max(1, static_cast<int>(std::lround(side * scale)));
    };
    const std::vector<int> kept = ChooseInks(picture, colours);

    Tones result(scaled(from.w), scaled(from.h));
    const auto sample = [](int cell, int step, int cells, int side) {
        // The middle of a sample, rounded down to a pixel: with 24 pixels for 4 cells, step 0 of
        // cell 1 reads pixel 13 * 24 / 48 = 6.
        return (2 * (cell * kSamples + step) + 1) * side / (2 * cells * kSamples);
    };
    Raster<int> opaque(result.Bounds());
    Tones(result).ForEach([&](int x, int y, Ink) {
        std::array<float, kInks> votes{};
        int count = 0;
        for (int i = 0; i < kSamples * kSamples; i++) {
            const host::Pixel pixel = picture.Get(from.x + sample(x, i % kSamples, result.Width(), from.w),
                                                  from.y + sample(y, i / kSamples, result.Height(), from.h));
            if (pixel.a == 0) continue;
            const int ink = space.Nearest(space.steps[ColourSpace::StepOf(pixel)], kept);
            // Ten samples of an ink with l = .2 make 18 and beat sixteen with l = .9, which make
            // 17.6.
            votes[static_cast<std::size_t>(ink)] += 2 - space.Of(ink).l;  // dark details win ties
            count++;
        }
        opaque.Set(x, y, count);
        if (count > 0)
            result.Set(x, y, InkAt(static_cast<int>(std::ranges::max_element(votes) - votes.begin())));
    });
    opaque.ForEach([&](int x, int y, int count) {
        if (count < kQuorum && !IsThinPart(opaque, x, y)) result.Set(x, y, {});
    });
    return result;
}

}  // namespace pack
