/*
 * Builds convex solids out of planes and finds where a ray passes through them. The makers set up
 * planes measured from the solid's corner; Hit cuts the ray down plane by plane, after HitRound
 * has done the curved part of balls and cylinders. ShiftOf and Noise depend on nothing but their
 * arguments, so a surface looks the same each time it is drawn.
 */
#include "tools/pack/solids/Solid.h"

#include <numbers>

namespace pack::solids {
namespace {

constexpr double kEndless = 1e9;

int Wrapped(double value, int period) {
    // The remainder of a negative number is negative in C++, so the period is added once more: -1
    // with period 4 gives 3, and patterns run on across zero.
    return (static_cast<int>(std::floor(value)) % period + period) % period;
}

Plane Facing(Vec normal, Vec through) {
    normal = Unit(normal);
    return {normal, Dot(normal, through)};
}

/// A ball, or a cylinder without its ends.
Span HitRound(const Solid& solid, Vec origin, Vec way) {
    const Vec radii = solid.size * .5;
    Vec curved = All(1);
    // Without its part along the axis the ray meets an endless cylinder; the two end planes cut it
    // to length in Hit.
    if (solid.kind == Solid::Kind::Cylinder) curved[solid.axis] = 0;
    const Vec o = (origin - radii) / radii * curved, d = way / radii * curved;
    // Scaled to a ball of radius 1. The small term keeps a from being zero for a ray along a
    // cylinder's axis: in its middle the span is then -1e6 to 1e6, and the ends decide.
    const double a = Dot(d, d) + 1e-12, b = Dot(o, d), square = b * b - a * (Dot(o, o) - 1);
    if (square <= 0) return {};
    const double root = std::sqrt(square), out = (root - b) / a;
    // Dividing by the radii a second time gives the true normal of a stretched ball.
    return {(-b - root) / a, out, Unit((o + d * out) / radii)};
}

}  // namespace

double Noise(double a, double b) {
    std::uint32_t hash = 17;
    for (const double value : {a, b}) {
        hash = (hash ^ static_cast<std::uint32_t>(static_cast<int>(std::floor(value)))) * 0x9e3779b1u;
        hash = (hash ^ hash >> 15) * 0x85ebca6bu;
    }
    // Steps of a thousandth, from 0 to .999.
    return (hash >> 12) % 1000 / 1000.0;
}

int ShiftOf(Pattern pattern, Vec point, Vec normal) {
    const auto [x, y, z] = point;
    const double u = std::floor(std::abs(normal.y) >= std::abs(normal.x) ? x : y), v = std::floor(z);
    // Joints lie 6 apart and move by 3 from course to course: at u 0 and 6 for v 0 to 2, at 3 and
    // 9 for v 3 to 5.
    const bool side = normal.z < .95, joint = Wrapped(u + std::floor(v / 3) * 3, 6) == 0;
    const double noise = Noise((x - y) / 2, (x + y) / 2 - z);
    switch (pattern) {
        case Pattern::None:
            return 0;
        case Pattern::Siding:
            return -(side && Wrapped(v, 4) == 0);
        case Pattern::Vent:
            return -(side && Wrapped(v, 2) == 0);
        case Pattern::Slats:
            return -(side && Wrapped(u, 3) == 0);
        case Pattern::Ribs:
            return -(side && Wrapped(u, 5) == 0);
        case Pattern::Brick:
            return -(side && (Wrapped(v, 3) == 0 || joint));
        case Pattern::Shingle:
            return -(Wrapped(v, 3) == 0 || (joint && Wrapped(v, 3) == 1));
        case Pattern::Tile:
            return -(Wrapped(u, 6) == 0 || Wrapped(side ? v : x, 6) == 0);
        case Pattern::Leaf:
            return (noise > .9) - (noise < .1);
        case Pattern::Grain:
            return -(noise < .04);
    }
    return 0;
}

Solid Solid::Box(Vec pos, Vec size, const std::array<double, 4>& inset, double bevel) {
    const auto [w, d, h] = size;
    Solid box{Kind::Box, pos, size};
    // The z part of a side's normal tilts it inward: with inset 6 and height 12, x starts at 0 at
    // the foot and at 6 at the top. The height must not be zero.
    box.planes = {{{0, 0, -1}, 0},
                  {{0, 0, 1}, h},
                  {{-1, 0, inset[0] / h}, 0},
                  {{1, 0, inset[1] / h}, w},
                  {{0, -1, inset[2] / h}, 0},
                  {{0, 1, inset[3] / h}, d}};
    if (bevel > 0) {
        constexpr std::pair<std::size_t, std::size_t> kEdges[] = {{1, 2}, {1, 3}, {1, 4}, {1, 5},
                                                                  {2, 4}, {2, 5}, {3, 4}, {3, 5}};
        // The sum of two planes runs through their common edge, and the bevel moves it inward. The
        // edges of the underside stay sharp.
        for (const auto& [i, j] : kEdges) {
            const Plane a = box.planes[i], b = box.planes[j];
            box.planes.push_back({a.normal + b.normal, a.distance + b.distance - bevel});
        }
    }
    return box;
}

Solid Solid::Cylinder(Vec pos, Vec size, int axis) {
    Vec along;
    along[axis] = 1;
    return {Kind::Cylinder, pos, size, {{along * -1, 0}, {along, size[axis]}}, axis};
}

Solid Solid::Cone(Vec pos, Vec size, double tip) {
    constexpr int kSides = 32;
    Solid cone{Kind::Facets, pos, size, {{{0, 0, -1}, 0}, {{0, 0, 1}, size.z}}};
    const double a = size.x / 2, b = size.y / 2;
    for (int i = 0; i < kSides; i++) {
        const double angle = 2 * std::numbers::pi * (i + .5) / kSides, c = std::cos(angle),
                     s = std::sin(angle);
        // Each facet touches the foot's ellipse and leans so that the width at the top is the part
        // `tip` of it: 0 ends in a point, 1 gives upright walls.
        cone.planes.push_back(Facing({c / a, s / b, (1 - tip) / size.z}, {a + a * c, b + b * s, 0}));
    }
    return cone;
}

Solid Solid::Rod(Vec from, Vec to, double thickness) {
    // The margin keeps the whole rod within pos and size, which the renderer uses as its bounding
    // box.
    const Vec pos = Min(from, to) - All(thickness), along = Unit(to - from);
    // An upright rod is parallel to the z axis, and their cross product would be zero.
    const Vec across = Unit(Cross(along, std::abs(along.z) > .99 ? Vec{1, 0, 0} : Vec{0, 0, 1}));
    Solid rod{Kind::Facets, pos, Max(from, to) + All(thickness) - pos};
    rod.planes = {Facing(along * -1, from - pos), Facing(along, to - pos)};
    for (const Vec side : {across, across * -1, Cross(along, across), Cross(across, along)})
        rod.planes.push_back(Facing(side, from - pos + side * (thickness / 2)));
    return rod;
}

Span Solid::Hit(Vec origin, Vec way) const {
    origin = origin - pos;
    const bool isRound = kind == Kind::Ball || kind == Kind::Cylinder;
    // A body of planes starts with an endless span. Planes that the ray enters through raise `in`,
    // those it leaves through lower `out`, and the last of these gives the normal. An empty span
    // means a miss.
    Span span = isRound ? HitRound(*this, origin, way) : Span{-kEndless, kEndless, {}};
    for (const Plane& plane : planes) {
        if (!span) return {};
        const double speed = Dot(plane.normal, way), gap = plane.distance - Dot(origin, plane.normal);
        if (std::abs(speed) < 1e-9) {
            // The ray runs along this plane, and is outside it for its whole length.
            if (gap < 0) return {};
        } else if (speed < 0) {
            span.in = std::max(span.in, gap / speed);
        } else if (gap / speed < span.out) {
            span.out = gap / speed;
            span.normal = plane.normal;
        }
    }
    span.normal = Unit(span.normal);
    return span;
}

}  // namespace pack::solids
