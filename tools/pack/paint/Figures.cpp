/*
 * Draws geometric marks by working out a colour for the middle of each pixel in the mark's box.
 * Shade runs over the pixels, Cover turns a yes-or-no test into one colour or clear, and
 * CoverOrEdge can hollow the shape out. Ovals, balls, stars and glows are measured in Centred
 * coordinates and so stretch with the box, while polygons and lines take their points in pixels of
 * the box. The colour words are read before the pixel loop starts.
 */
#include "tools/pack/paint/Figures.h"

#include <cmath>
#include <numbers>

namespace pack::figures {
namespace {

constexpr float kTurn = 2 * std::numbers::pi_v<float>;

/// colour(place) for the middle of each pixel.
template <class Colouring>
Picture Shade(const Mark& mark, Colouring colour) {
    Picture picture(mark.width, mark.height);
    for (int y = 0; y < mark.height; y++) {
        for (int x = 0; x < mark.width; x++)
            picture.Set(x, y, colour(Place{static_cast<float>(x) + .5f, static_cast<float>(y) + .5f}));
    }
    return picture;
}

template <class Test>
Picture Cover(const Mark& mark, Test isInside) {
    const host::Pixel colour = mark.InkOf(mark.line.Word(1, "the colour")).ToPixel();
    return Shade(mark, [&](Place p) { return isInside(p) ? colour : host::Pixel(); });
}

Place HalfOf(const Mark& mark) {
    return {static_cast<float>(mark.width) / 2, static_cast<float>(mark.height) / 2};
}

/// From -1 to 1 across the box less an inset.
Place Centred(const Mark& mark, Place p, float inset = 0) {
    // In a box 10 wide with an inset of 2, x = 8 gives (8 - 5) / 3 = 1. The floor of .01 prevents
    // a division by zero once the inset uses up half the box.
    const Place half = HalfOf(mark);
    return {(p.x - half.x) / std::max(half.x - inset, .01f), (p.y - half.y) / std::max(half.y - inset, .01f)};
}

float Norm(Place p) {
    return std::sqrt(p.x * p.x + p.y * p.y);
}

/// All of it, or with a width only its edge.
template <class Test>
Picture CoverOrEdge(const Mark& mark, Test isInside) {
    // The edge is what lies in the shape but not in the same shape drawn `width` further in.
    const float width = mark.Number("width", 0);
    return Cover(mark, [&](Place p) { return isInside(p, 0) && !(width > 0 && isInside(p, width)); });
}

std::vector<Place> ReadPlaces(const Mark& mark) {
    std::vector<Place> places;
    // Words 0 and 1 are the kind and the colour. The lower limit of 4 asks for at least two
    // points, however short the line is.
    for (std::size_t i = 2; i < std::max<std::size_t>(mark.line.words.size(), 4); i++) {
        const std::vector<float> xy = mark.Lengths(mark.line.Word(i, "a point"), mark.width, mark.height, 2);
        places.push_back({xy[0], xy[1]});
    }
    return places;
}

// Counts the edges that a ray to the right of p crosses; an odd count means inside, so parts that
// an outline covers twice stay clear. Starting from the last corner closes the outline, which
// therefore mustn't be empty. The comparison of heights comes first and rules out level edges, for
// which the division would be by zero.
bool IsWithin(Place p, const std::vector<Place>& corners) {
    bool inside = false;
    Place b = corners.back();
    for (const Place a : corners) {
        inside ^= (a.y > p.y) != (b.y > p.y) && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x;
        b = a;
    }
    return inside;
}

// The alpha is cut down to a whole number, so .5 gives 127. Results below 0, as Glow has outside
// its oval, are clamped and become the plain clear pixel.
host::Pixel WithAlpha(host::Pixel colour, float alpha) {
    colour.a = static_cast<std::uint8_t>(std::clamp(alpha, 0.f, 1.f) * 255);
    return colour.a ? colour : host::Pixel();
}

}  // namespace

float DistanceToSegment(Place p, Place from, Place to) {
    const float dx = to.x - from.x, dy = to.y - from.y, x = p.x - from.x, y = p.y - from.y;
    // How far along the segment the nearest point lies. Clamping it to the ends is what makes
    // thick lines round there, and the tiny minimum lets a segment of no length act as a point.
    const float part = std::clamp((x * dx + y * dy) / std::max(dx * dx + dy * dy, 1e-6f), 0.f, 1.f);
    return Norm({x - dx * part, y - dy * part});
}

Picture Box(const Mark& mark) {
    const Place half = HalfOf(mark);
    // A corner can't be rounder than half the shorter side.
    const float round = std::min({mark.Number("round", 0), half.x, half.y});
    return CoverOrEdge(mark, [&](Place p, float inset) {
        const float radius = std::max(round - inset, 0.f);
        // Measures from the rectangle of the corners' centres. In a 10x10 box with round 3, the
        // pixel at .5,.5 is 2.5 beyond it both ways, 3.5 in all, and stays clear; at .5,5 it is
        // 2.5 beyond one way and is covered. An inset reduces the radius too, so that both sides
        // of an edge share these centres.
        const Place beyond{std::max(std::abs(p.x - half.x) - half.x + inset + radius, 0.f),
                           std::max(std::abs(p.y - half.y) - half.y + inset + radius, 0.f)};
        return Norm(beyond) <= radius;
    });
}

Picture Oval(const Mark& mark) {
    return CoverOrEdge(mark, [&](Place p, float inset) { return Norm(Centred(mark, p, inset)) <= 1; });
}

Picture Ball(const Mark& mark) {
    const Colour colour = ReadColour(mark.line, mark.line.Word(1, "the colour"));
    return Shade(mark, [&](Place p) {
        p = Centred(mark, p);
        if (Norm(p) > 1) return host::Pixel();
        // The slope of a sphere against a light from the upper left in front; the root is the
        // height of the surface at p.
        const float light =
            -.4f * p.x - .55f * p.y + .73f * std::sqrt(std::max(0.f, 1 - p.x * p.x - p.y * p.y));
        // Yields tones 2 to 5: the middle has light .73 and gets tone 3.
        return colour[2 + (light > .25f) + (light > .78f) + (light > .97f)].ToPixel();
    });
}

Picture Polygon(const Mark& mark) {
    const std::vector<Place> corners = ReadPlaces(mark);
    return Cover(mark, [&](Place p) { return IsWithin(p, corners); });
}

Picture Lines(const Mark& mark) {
    const std::vector<Place> places = ReadPlaces(mark);
    const float radius = mark.Number("width", 1) / 2;
    // An odd width runs through the middles of pixels, an even one between them.
    const float offset = std::fmod(radius, 1.f);
    return Cover(mark, [&](Place p) {
        const auto touches = [&](Place from, Place to) {
            return DistanceToSegment({p.x - offset, p.y - offset}, from, to) < radius + .01f;
        };
        // Neighbouring points form the segments; the last isn't joined to the first.
        return std::ranges::adjacent_find(places, touches) != places.end();
    });
}

Picture Star(const Mark& mark) {
    const int corners = 2 * std::clamp(static_cast<int>(mark.Number("points", 5)), 2, 99);
    const float inner = mark.Number("inner", 48) / 100, start = mark.Number("angle", 0) / 360 * kTurn;
    std::vector<Place> outline;
    for (int i = 0; i < corners; i++) {
        const float angle = start + kTurn * static_cast<float>(i) / static_cast<float>(corners);
        const float radius = i % 2 ? inner : 1.1f;  // the tips are too thin to cover a pixel
        // Angle 0 points up, because y grows downwards, and larger angles go clockwise. Even
        // points are tips, odd ones the notches between them.
        outline.push_back({radius * std::sin(angle), -radius * std::cos(angle)});
    }
    return Cover(mark, [&](Place p) { return IsWithin(Centred(mark, p), outline); });
}

Picture Rays(const Mark& mark) {
    const float count = mark.Number("points", 12), start = mark.Number("angle", 0) / 360;
    const float share = mark.Number("inner", 50) / 100;
    const Place half = HalfOf(mark);
    return Cover(mark, [&](Place p) {
        // Position counted in rays, whose fraction tells ray from gap: 12 points with inner 50
        // give 15 degrees of each. Subtracting the floor keeps the fraction from 0 to 1 for
        // negative angles too. Here angle 0 points right.
        const float turns = (std::atan2(p.y - half.y, p.x - half.x) / kTurn - start) * count;
        return turns - std::floor(turns) < share;
    });
}

/// Bands from top to bottom, which meet in a chequered seam.
Picture Fade(const Mark& mark) {
    std::vector<host::Pixel> bands;
    for (std::size_t i = 1; i < std::max<std::size_t>(mark.line.words.size(), 3); i++)
        bands.push_back(mark.InkOf(mark.line.Word(i, "a colour")).ToPixel());
    const float seam = mark.Number("width", 2), count = static_cast<float>(bands.size());
    return Shade(mark, [&](Place p) {
        // Neighbouring pixels are looked up half a seam higher and lower by turns. With width 2,
        // two bands and height 8, the rows at 3.5 and 4.5 both alternate between the bands. The
        // clamp below holds the first and last rows within the bands.
        const float y = p.y + (static_cast<int>(p.x + p.y) % 2 ? seam : -seam) / 2;
        return bands[static_cast<std::size_t>(
            std::clamp(y * count / static_cast<float>(mark.height), 0.f, count - 1))];
    });
}

Picture Glow(const Mark& mark) {
    constexpr float kSteps = 6;
    const host::Pixel colour = mark.InkOf(mark.line.Word(1, "the colour")).ToPixel();
    // Kept below 1, since the distance from core to rim is a divisor.
    const float core = std::min(mark.Number("inner", 0) / 100, .99f);
    return Shade(mark, [&](Place p) {
        // Falls from the core to the rim in six steps. With inner 50, a point at .75 gives .25 /
        // .5 * 6 = 3 steps, hence half the opacity; inside the core the value passes 1 and is
        // clamped.
        return WithAlpha(colour, std::ceil((1 - Norm(Centred(mark, p))) / (1 - core) * kSteps) / kSteps);
    });
}

/// From clear at the top to opaque at the bottom.
Picture Haze(const Mark& mark) {
    const host::Pixel colour = mark.InkOf(mark.line.Word(1, "the colour")).ToPixel();
    return Shade(mark, [&](Place p) { return WithAlpha(colour, p.y / static_cast<float>(mark.height)); });
}

}  // namespace pack::figures
