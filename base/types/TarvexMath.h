#pragma once

#include "base/types/Circle.h"
#include "base/types/Hit.h"
#include "base/types/Rect.h"
#include "base/types/Transform.h"

#include <span>
#include <vector>

/// Geometry on X and Y; H is left out unless it says otherwise. For vectors on the ground plane pass
/// PointF(vector). Angles are in degrees. Degenerate input gives a miss, an infinite number or NaN, never an
/// error.
namespace tarvex::TarvexMath {

inline constexpr float PI = 3.1415927f;

// Points in shapes and overlaps. A point on the edge of a rectangle lies outside, all else counts when it
// touches.

template <class T>
constexpr bool CheckHitPointRect(const Vec3<T>& p, const BasicRect<T>& rc) noexcept {
    return rc.Y < p.Y && rc.X < p.X && p.X < rc.Right() && p.Y < rc.Bottom();
}
constexpr bool CheckHitPointRect(float x, float y, float rcx, float rcy, float rcw, float rch) noexcept {
    return CheckHitPointRect(PointF(x, y), RectF(rcx, rcy, rcw, rch));
}
constexpr bool CheckHitRect(const RectF& a, const RectF& b) noexcept {
    return b.X <= a.Right() && a.X <= b.Right() && a.Y <= b.Bottom() && b.Y <= a.Bottom();
}
constexpr bool CheckHitRect(float x1, float y1, float w1, float h1, float x2, float y2, float w2,
                            float h2) noexcept {
    return CheckHitRect(RectF(x1, y1, w1, h1), RectF(x2, y2, w2, h2));
}
constexpr bool CheckHitPointCircle(const PointF& p, const CircleF& circle) noexcept {
    return (circle.Position - p).Length2() <= circle.Radius * circle.Radius;
}
constexpr bool CheckHitCircle(const CircleF& a, const CircleF& b) noexcept {
    const float reach = a.Radius + b.Radius;
    return (a.Position - b.Position).Length2() <= reach * reach;
}
/// H counts as well.
constexpr bool CheckHitPointBox(const PointF& p, const PointF& min, const PointF& max) noexcept {
    return min.X <= p.X && p.X <= max.X && min.Y <= p.Y && p.Y <= max.Y && min.H <= p.H && p.H <= max.H;
}
/// Takes both windings.
constexpr bool CheckHitPointTriangle(const PointF& p, const PointF& v1, const PointF& v2,
                                     const PointF& v3) noexcept {
    const PointF a = v1 - p, b = v2 - p, c = v3 - p;
    const float k1 = a.Cross(b), k2 = b.Cross(c), k3 = c.Cross(a);
    return (k1 >= 0 && k2 >= 0 && k3 >= 0) || (k1 <= 0 && k2 <= 0 && k3 <= 0);
}
/// A convex polygon. A point on the line of the first edge lies outside.
bool IsContainPoint(std::span<const PointF> polygon, float x, float y) noexcept;

// Segments.

/// Where the segment p1–p2 enters the circle; DeltaTime is the part of the way. A segment that starts inside
/// misses.
Hit CheckHitLineCircle(const PointF& p1, const PointF& p2, const CircleF& circle) noexcept;
/// The crossing of the segments a–b and c–d, ends included. Parallel ones never cross.
Hit CheckHitLine(const PointF& a, const PointF& b, const PointF& c, const PointF& d) noexcept;
/// The same on integers; the crossing is truncated.
bool CheckHitLine(int ax, int ay, int bx, int by, int cx, int cy, int dx, int dy,
                  Point* cross = nullptr) noexcept;
bool CheckHitLineRect(const PointF& p1, const PointF& p2, float rcx, float rcy, float rcw,
                      float rch) noexcept;
/// Whether the ranges that two segments span on both axes meet.
bool CheckLineCrossRough(const PointF& a1, const PointF& a2, const PointF& b1, const PointF& b2) noexcept;
/// Whether each segment has its ends on both sides of the other's line.
bool CheckLineCrossLeftRight(const PointF& a1, const PointF& a2, const PointF& b1, const PointF& b2) noexcept;
/// Whether two segments cross or touch, parallel ones too.
inline bool CheckHitLinePlane(const PointF& a1, const PointF& a2, const PointF& b1,
                              const PointF& b2) noexcept {
    return CheckLineCrossRough(a1, a2, b1, b2) && CheckLineCrossLeftRight(a1, a2, b1, b2);
}

/// The crossing of two infinite lines; not finite when they are parallel.
PointF GetCrossLine(const PointF& v1, const PointF& v2, const PointF& v3, const PointF& v4) noexcept;
/// The foot of the perpendicular from p on the infinite line a1–a2; a miss when a1 and a2 coincide.
Hit GetCrossPlane(const PointF& a1, const PointF& a2, const PointF& p) noexcept;

// Angles and measures.

/// The bearing of a vector: 0 along +z, 90 along +x, up to 360.
float VecToAngle(float x, float z) noexcept;
/// The angle turned from one vector to another, 0 to 360; NaN for a zero vector.
float VecToAngle(float v1x, float v1y, float v2x, float v2y) noexcept;
/// The smaller difference of two bearings.
float GetDifferenceAngle(float angle1, float angle2) noexcept;

/// Throwing: the angle that reaches a distance (NaN when none does), and the distance and the speed that go
/// with it.
float GetArrivalAngle(float speed, float gravity, float distance);
float GetArrivalDistance(float speed, float gravity, float angle) noexcept;
float GetArrivalSpeed(float gravity, float angle, float distance) noexcept;

/// a→b with c→d.
template <Number T>
constexpr T DotProduct(T ax, T ay, T bx, T by, T cx, T cy, T dx, T dy) noexcept {
    return (bx - ax) * (dx - cx) + (by - ay) * (dy - cy);
}
/// a→b with a→c.
template <Number T>
constexpr T DotProduct(T ax, T ay, T bx, T by, T cx, T cy) noexcept {
    return DotProduct(ax, ay, bx, by, ax, ay, cx, cy);
}
constexpr float DotProduct(float v1x, float v1y, float v2x, float v2y) noexcept {
    return v1x * v2x + v1y * v2y;
}

constexpr float GetDistanceSq(float x1, float y1, float x2, float y2) noexcept {
    return (x2 - x1) * (x2 - x1) + (y2 - y1) * (y2 - y1);
}
inline float GetDistance(float x1, float y1, float x2, float y2) noexcept {
    return FastMath::Sqrt(GetDistanceSq(x1, y1, x2, y2));
}
constexpr float GetTriangleArea(float ax, float ay, float bx, float by, float cx, float cy) noexcept {
    return FastMath::Abs((bx - ax) * (cy - ay) - (by - ay) * (cx - ax)) * 0.5f;
}
/// 1 on the left of the line from (x1, y1) to (x2, y2) with y upward, -1 on the right, 0 on it.
constexpr int GetLineSide(float px, float py, float x1, float y1, float x2, float y2) noexcept {
    const float side = (py - y1) * x2 + ((y1 - y2) * px + (y2 - py) * x1);
    return (side > 0) - (side < 0);
}
/// Throws ArithmeticException for points on one line.
Vector3D GetNormalVector(const Vector3D& p1, const Vector3D& p2, const Vector3D& p3);
/// The unit normal (dy, -dx).
PointF GetNormalVector2D(const PointF& v1, const PointF& v2) noexcept;

CircleF GetInscribedCircle(const PointF& a, const PointF& b, const PointF& c) noexcept;
CircleF GetCircumscribedCircle(const PointF& a, const PointF& b, const PointF& c) noexcept;
/// The circle outside a side: side 0 lies opposite to c, 1 to a, 2 to b; any other number gives the inscribed
/// circle.
CircleF GetEscribedCircle(const PointF& a, const PointF& b, const PointF& c, int side = 0) noexcept;

// Numbers.

/// 1 for a negative exponent.
constexpr int Pow(int x, int y) noexcept {
    int power = 1;
    for (; y > 0; y--)
        power *= x;
    return power;
}
/// Truncated, but k for k² - 1; 0 for a negative number.
std::int64_t Sqrt(std::int64_t c) noexcept;
inline float Cbrt(float c) noexcept {
    return std::cbrt(c);
}

void Sort(std::span<int> list) noexcept;
using Rows = std::vector<std::vector<int>>;
/// Sorts the rows in place by a column, ascending, and returns them in that order or the reverse. The places
/// of equal rows are always the same, but not those they had.
Rows QSort(Rows& data, int target, bool upOrDown);
/// The same for the rows i to j alone, both included. Its two steps follow.
void QuickSort(Rows& a, int i, int j, int target);
/// The row with the larger one of the first two different keys, or -1 when all keys are equal.
int Pivot(const Rows& a, int i, int j, int target);
/// Brings keys below x to the front; returns the first row behind them.
int Partition(Rows& a, int i, int j, int x, int target);

/// The cells of a straight line, both ends included. isXInc tells whether it has one for each column.
std::vector<Point> GetLine(int x1, int y1, int x2, int y2, bool* isXInc = nullptr);

/// The place on a screen with the centre (120, 120), and the depth. Translates the matrix by the point.
Vector3D TransPoint(const Vector3D& point, Transform& viewMatrix, int viewAngle);

}  // namespace tarvex::TarvexMath
