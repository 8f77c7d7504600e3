/*
 * Finds out whether two shapes meet during a span of time, and where. CheckCollision pairs the
 * shapes of two objects; IsHit hands each pair to the target's IsHitBy, where both kinds are known
 * and the fitting BoundingMath test is chosen. The tests put one shape in the origin and let only
 * one side move, by the difference of the two speeds. Points found that way are moved back to the
 * place of the first shape.
 */
#include "base/types/TarvexMath.h"
#include "framework/world/Bounding.h"
#include "framework/world/WorldObject.h"

#include <array>
#include <cmath>

namespace tarvex::framework {
namespace {

constexpr PointF kOrigin;

/// The movement of one shape against the other one in the tested time.
PointF Movement(const BoundingBase& of, const BoundingBase& against, float deltaTime) {
    // Speeds of 3 and 1 in the same direction over 2 updates give a movement of 4. Shapes with
    // equal speeds don't move against each other at all.
    return (of.Vector() - against.Vector()) * deltaTime;
}

/// A hit that was found from the place of a shape.
Hit FromPlace(const BoundingBase& shape, const PointF& cross, float deltaTime) {
    return {shape.Position() + cross, deltaTime};
}

/// A convex figure around the origin, whichever way round its corners go.
bool IsInside(const std::array<PointF, 4>& corners) {
    const auto side = [&](std::size_t i) {
        // The sign tells on which side of the edge the origin lies; the modulo joins the last
        // corner to the first.
        return corners[i].Cross(corners[(i + 1) % corners.size()] - corners[i]);
    };
    const float first = side(0);
    for (std::size_t i = 1; i < corners.size(); i++) {
        const float other = side(i);
        // Inside, all signs agree. An origin on the first edge gives 0 there, and any other side
        // that isn't 0 then counts as outside.
        if ((other < 0 && first >= 0) || (other > 0 && first <= 0)) return false;
    }
    return true;
}

/// A cylinder in the origin that moves by v, and the segment from a to b.
Hit HitSegment(const BoundingCylinder& from, const PointF& a, const PointF& b, const PointF& v) {
    const float radius = from.Radius();
    // Only a segment wholly above or wholly below is ruled out. At a height of 10, ends at 12 and
    // 8 go on, 12 and 11 don't.
    if ((a.H > from.Height() && b.H > from.Height()) || (a.H < 0 && b.H < 0)) return false;
    const PointF along(b.X - a.X, b.Y - a.Y);
    // A segment that is only a point seen from above has no direction, and the division below
    // needs a length.
    if (along.Length2() == 0) return false;
    const PointF unit = along / along.Length();
    // The direction turned by a quarter and as long as the radius. For a segment from (10, -5) to
    // (10, 5) and radius 2 it is (2, 0), so the band lies between X 8 and 12. The cylinder touches
    // the segment when its centre reaches the band or a circle around an end.
    const PointF reach = PointF(unit.Y, -unit.X) * radius;
    const std::array<PointF, 4> band{a - reach, a + reach, b + reach, b - reach};

    if (IsInside(band)) {
        // How far from a the point nearest to the centre lies along the segment: for a = (1, -5)
        // and direction (0, 1) it is 5, which gives (1, 0).
        const float foot = -(unit.X * a.X + unit.Y * a.Y);
        return FromPlace(from, a + unit * foot, 0);
    }
    // The band ends squarely at a and b, so the round parts beyond them need their own test.
    for (const PointF& end : {a, b}) {
        if (end.Length2() < radius * radius) return FromPlace(from, end / 2, 0);
    }
    const float way = v.Length();
    // Without movement nothing more can be reached, and the time below is divided by this length.
    if (way == 0) return false;
    // What is reached first of the long sides and the round ends
    Hit first = false;
    // Starts at the whole way, so anything farther off is passed over. With the band from X 8 to
    // 12 and a movement of (16, 0), the near side is hit at 8, which makes the time 0.5; the far
    // side at 12 is ignored.
    float least = way;
    for (const Hit& hit : {TarvexMath::CheckHitLine(kOrigin, v, band[0], band[3]),
                           TarvexMath::CheckHitLine(kOrigin, v, band[1], band[2]),
                           TarvexMath::CheckHitLineCircle(kOrigin, v, CircleF(a, radius)),
                           TarvexMath::CheckHitLineCircle(kOrigin, v, CircleF(b, radius))}) {
        const float distance = hit.CrossPoint.Length();
        if (!hit || distance > least) continue;
        least = distance;
        first = FromPlace(from, hit.CrossPoint, distance / way);
    }
    return first;
}

}  // namespace

Hit BoundingMath::IsHit(const BoundingCylinder& from, const BoundingCylinder& to, float deltaTime) {
    const PointF distance = to.Position() - from.Position();
    // distance.H is the foot of the second cylinder seen from the foot of the first. With a first
    // height of 10, a foot 12 higher is out of reach; one exactly 10 higher still counts.
    if (from.Height() < distance.H || to.Height() + distance.H < 0) return false;
    const PointF v = Movement(from, to, deltaTime);
    const float reach = from.Radius() + to.Radius();
    // They overlap already, so the time is 0 and the place is half the movement away from the
    // first one.
    if (distance.Length2() < reach * reach) return FromPlace(from, v / 2, 0);
    if (v.Length2() == 0) return false;
    // The first cylinder shrinks to a point and the second grows by its radius. With radii 3 and
    // 4, 20 apart, and a movement of 26 towards it, they touch after 13, at time 0.5.
    const Hit hit = TarvexMath::CheckHitLineCircle(kOrigin, v, CircleF(distance, reach));
    return hit ? FromPlace(from, v * hit.DeltaTime, hit.DeltaTime) : hit;
}

Hit BoundingMath::IsHit(const BoundingCylinder& from, const BoundingLine& to, float deltaTime) {
    const PointF place = to.Position() - from.Position(), v = Movement(from, to, deltaTime);
    const std::vector<PointF>& points = to.Lines();
    // The first segment hit in the order of the points is returned, even if a later one would be
    // reached sooner. Fewer than two points never hit.
    for (std::size_t i = 1; i < points.size(); i++) {
        if (const Hit hit = HitSegment(from, place + points[i - 1], place + points[i], v)) return hit;
    }
    return false;
}

Hit BoundingMath::IsHit(const BoundingLine& from, const BoundingLine& to, float deltaTime) {
    // Unlike in the other tests, the second line moves here and the first one stands still.
    const PointF place = to.Position() - from.Position(), v = Movement(to, from, deltaTime);
    const std::vector<PointF>&points = from.Lines(), &others = to.Lines();
    for (std::size_t i = 1; i < points.size(); i++) {
        const PointF &a = points[i - 1], &b = points[i];
        for (std::size_t k = 1; k < others.size(); k++) {
            const PointF c = place + others[k - 1], d = place + others[k];
            if (const Hit hit = TarvexMath::CheckHitLine(a, b, c, d))
                return FromPlace(from, hit.CrossPoint, 0);
            // Without movement the swept area has no width, and the crossing test above has
            // already decided.
            if (v.Length2() == 0) continue;
            // The other sides of what the moving segment sweeps
            Hit hit = TarvexMath::CheckHitLine(a, b, d, d + v);
            if (!hit) hit = TarvexMath::CheckHitLine(a, b, d + v, c + v);
            if (!hit) hit = TarvexMath::CheckHitLine(a, b, c + v, c);
            // A hit by the sweep always gets time 1, not the part of the way; 0 is kept for lines
            // that cross already.
            if (hit) return FromPlace(from, hit.CrossPoint, 1);
        }
    }
    return false;
}

// The cylinder always tests the line.

Hit BoundingCylinder::IsHit(const BoundingBase& target, float deltaTime) const {
    return target.IsHitBy(*this, deltaTime);
}
Hit BoundingCylinder::IsHitBy(const BoundingCylinder& from, float deltaTime) const {
    return BoundingMath::IsHit(from, *this, deltaTime);
}
Hit BoundingCylinder::IsHitBy(const BoundingLine& from, float deltaTime) const {
    // Swapped, so that the place and the movement are the cylinder's whichever shape asks.
    return BoundingMath::IsHit(*this, from, deltaTime);
}

Hit BoundingLine::IsHit(const BoundingBase& target, float deltaTime) const {
    return target.IsHitBy(*this, deltaTime);
}
Hit BoundingLine::IsHitBy(const BoundingCylinder& from, float deltaTime) const {
    return BoundingMath::IsHit(from, *this, deltaTime);
}
Hit BoundingLine::IsHitBy(const BoundingLine& from, float deltaTime) const {
    return BoundingMath::IsHit(from, *this, deltaTime);
}

std::vector<Collision> WorldObject::CheckCollision(const WorldObject& target, float deltaTime) const {
    std::vector<Collision> collisions;
    // Every pair is tested, so two objects can give several collisions, in the order of their
    // shapes. Each one holds plain pointers and is valid only as long as the shapes exist.
    for (const Ref<BoundingBase>& from : boundings_) {
        for (const Ref<BoundingBase>& to : target.boundings_) {
            if (const Hit hit = from->IsHit(*to, deltaTime))
                collisions.push_back({hit, from.Get(), to.Get()});
        }
    }
    return collisions;
}

}  // namespace tarvex::framework
