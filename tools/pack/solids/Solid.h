#pragma once

#include "tools/pack/art/Picture.h"
#include "tools/pack/solids/Vec.h"

#include <optional>

namespace pack::solids {

enum class Pattern { None, Siding, Vent, Slats, Ribs, Brick, Shingle, Tile, Leaf, Grain };

/// The tones that a pattern adds at a point. Periods divide the cell, so that chips join.
int ShiftOf(Pattern pattern, Vec point, Vec normal);
/// From 0 to 1, the same for the same whole numbers.
double Noise(double a, double b);

/// What a surface looks like.
struct Coat {
    Colour colour;
    Pattern pattern = Pattern::None;
    bool glow = false;  // unshaded
    bool pane = false;  // a window
    bool lit = false;   // shines at night
};

/// Another coat for a volume of a solid, from the solid's corner.
struct Paint {
    Vec pos, size;
    Coat coat;
    bool sidesOnly = false;
    int sectors = 0;  // only every other one of so many around the upright axis
};

struct Decal {
    Tones tones;
    int face = 0;  // the axis that it looks along
    double u = 0, v = 0;
    Coat coat;
    bool frontOnly = false;  // else on the face opposite too
};

/// The inside is where normal · point < distance.
struct Plane {
    Vec normal;
    double distance = 0;
};

/// Where a ray, origin + t * way, is inside a solid.
struct Span {
    double in = 0, out = 0;
    Vec normal;  // where it comes out

    explicit operator bool() const { return in < out; }
};

/// A convex body, or a stamp: a small picture that stands upright on a point and is never sheared.
struct Solid {
    enum class Kind { Box, Facets, Cylinder, Ball, Stamp };
    struct Crown {
        Vec centre, radii;
    };

    Kind kind = Kind::Box;
    Vec pos, size;
    std::vector<Plane> planes = {};  // from pos
    int axis = 2;                    // of a cylinder
    Coat coat = {};
    std::vector<Paint> paints = {};
    std::vector<Decal> decals = {};
    Tones stamp = {};
    std::optional<Crown> crown = {};  // the foliage that it is a clump of
    int row = 0;                      // of goods
    bool glass = false;               // seen through
    bool fine = false;                // no shadow and no inner line
    bool bare = false;                // no outline
    bool frontOnly = false;           // left out from behind

    /// `inset` draws the top in at -x, +x, -y and +y.
    static Solid Box(Vec pos, Vec size, const std::array<double, 4>& inset, double bevel);
    static Solid Cylinder(Vec pos, Vec size, int axis);
    /// `tip` is the width of its top, as a part of that of its foot.
    static Solid Cone(Vec pos, Vec size, double tip);
    static Solid Rod(Vec from, Vec to, double thickness);

    Span Hit(Vec origin, Vec way) const;
};

}  // namespace pack::solids
