/*
 * Tests shapes for contact, measures angles, throws and circles, sorts rows by a column and traces
 * lines over cells. The functions keep no state between calls; the sorts work inside their
 * argument, and TransPoint changes the matrix it is given. A segment is tested against a rectangle
 * by its ends and then edge by edge, and the circles of a triangle share one weighted mean of the
 * corners. QSort hands its rows to QuickSort, which picks a key with Pivot and splits with
 * Partition until the keys in a range are equal.
 */
#include "base/types/TarvexMath.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace tarvex::TarvexMath {
namespace {

constexpr float kNaN = std::numeric_limits<float>::quiet_NaN();

float Sin(float angle) {
    return FastMath::Sin(angle);
}
float Cos(float angle) {
    return FastMath::Cos(angle);
}

/// Whether the ranges a1..a2 and b1..b2 don't meet.
bool AreApart(float a1, float a2, float b1, float b2) noexcept {
    // The ends may come in either order. Ranges that touch aren't apart: 0..5 and 5..9 meet.
    const float low = a1 >= a2 ? a2 : a1, high = a1 >= a2 ? a1 : a2;
    return (high < b1 && high < b2) || (low > b1 && low > b2);
}

// Holds side lengths, and also the weights made from them, which may be negative.
struct Sides {
    float a, b, c;  // opposite to the corners
};
Sides SidesOf(const PointF& a, const PointF& b, const PointF& c) noexcept {
    return {(b - c).Length(), (c - a).Length(), (a - b).Length()};
}
float AreaOf(const PointF& a, const PointF& b, const PointF& c) noexcept {
    return GetTriangleArea(a.X, a.Y, b.X, b.Y, c.X, c.Y);
}
/// The corners weighted, over a sum.
CircleF Weighted(const PointF& a, const PointF& b, const PointF& c, const Sides& weights, float sum,
                 float radius) noexcept {
    // A sum of 0, as from corners on one line, gives an infinite or NaN centre.
    return {(weights.c * c.X + (weights.a * a.X + weights.b * b.X)) / sum,
            (weights.c * c.Y + (weights.a * a.Y + weights.b * b.Y)) / sum, 0, radius};
}

int Key(const Rows& rows, int row, int target) {
    return port::At(port::At(rows, row), target);
}

}  // namespace

bool IsContainPoint(std::span<const PointF> polygon, float x, float y) noexcept {
    const PointF p(x, y);
    float first = 0;
    for (std::size_t i = 0; i < polygon.size(); i++) {
        const PointF d = p - polygon[i], next = p - polygon[(i + 1) % polygon.size()];
        // The sign tells the side of the edge that p lies on, and it has to agree for the whole
        // outline, whichever way that winds. A 0 on a later edge passes. Without corners the loop
        // doesn't run and the answer is true.
        const float k = d.Cross(next - d);
        if (i == 0)
            first = k;
        else if ((first >= 0 && k < 0) || (first <= 0 && k > 0))
            return false;
    }
    return true;
}

Hit CheckHitLineCircle(const PointF& p1, const PointF& p2, const CircleF& circle) noexcept {
    const PointF v = p2 - p1, d = p1 - circle.Position;
    // Without a length in X and Y the quotient below would divide by 0.
    if (v.X == 0 && v.Y == 0) return false;
    const float a = v.Dot(v), b = 2 * d.Dot(v), c = d.Dot(d) - circle.Radius * circle.Radius;
    const float discriminant = b * b + a * -4 * c;
    if (discriminant < 0) return false;
    // The smaller root is the entry. From (-10, 0) to (10, 0) against radius 5 around the origin,
    // a is 400, b -400 and c 75, so t = (400 - 200) / 800 = 0.25, the point (-5, 0). From a start
    // inside it is negative and misses.
    const float t = (-b - FastMath::Sqrt(discriminant)) / (2 * a);
    if (t < 0 || t > 1) return false;
    return {p1 + v * t, t};
}

Hit CheckHitLine(const PointF& a, const PointF& b, const PointF& c, const PointF& d) noexcept {
    const PointF ab = b - a, cd = d - c, ac = c - a;
    const float den = ab.X * cd.Y - ab.Y * cd.X;
    if (den == 0) return false;
    // s is the place on c–d, t below the one on a–b; both have to lie in 0..1.
    const float s = (ab.Y * ac.X - ab.X * ac.Y) / den;
    if (s > 1 || s < 0) return false;
    // The hit takes H from a, and its second value is 1, not t.
    const float t = (ac.X * cd.Y - ac.Y * cd.X) / den;
    if (t < 0 || t > 1) return false;
    // Exactly on a segment that runs along an axis.
    return {c.X == d.X   ? c.X
            : a.X == b.X ? a.X
                         : a.X + t * ab.X,
            c.Y == d.Y   ? c.Y
            : a.Y == b.Y ? a.Y
                         : a.Y + t * ab.Y,
            a.H, 1};
}

bool CheckHitLine(int ax, int ay, int bx, int by, int cx, int cy, int dx, int dy, Point* cross) noexcept {
    // The products are formed in int, so coordinates have to stay moderate: differences of 40000
    // already multiply to 1.6 billion.
    const int den = (bx - ax) * (dy - cy) - (by - ay) * (dx - cx);
    if (den == 0) return false;
    const float s =
        static_cast<float>((by - ay) * (cx - ax) - (bx - ax) * (cy - ay)) / static_cast<float>(den);
    if (s > 1 || s < 0) return false;
    const float t =
        static_cast<float>((cx - ax) * (dy - cy) - (cy - ay) * (dx - cx)) / static_cast<float>(den);
    if (t < 0 || t > 1) return false;
    // Written on a hit alone; a miss leaves the caller's point untouched.
    if (cross) {
        const auto at = [t](int a, int b) {
            return ToInt(static_cast<float>(a) + t * static_cast<float>(b - a));
        };
        *cross = Point(cx == dx ? cx : at(ax, bx), cy == dy ? cy : at(ay, by));
    }
    return true;
}

bool CheckHitLineRect(const PointF& p1, const PointF& p2, float rcx, float rcy, float rcw,
                      float rch) noexcept {
    const RectF rect(rcx, rcy, rcw, rch);
    // A segment wholly inside crosses no edge, so its ends have to be looked at first.
    if (CheckHitPointRect(p1, rect) || CheckHitPointRect(p2, rect)) return true;
    const PointF leftTop(rcx, rcy), rightTop(rect.Right(), rcy), leftBottom(rcx, rect.Bottom()),
        rightBottom(rect.Right(), rect.Bottom());
    return CheckHitLinePlane(p1, p2, leftTop, rightTop) ||
           CheckHitLinePlane(p1, p2, leftBottom, rightBottom) ||
           CheckHitLinePlane(p1, p2, leftTop, leftBottom) || CheckHitLinePlane(p1, p2, rightTop, rightBottom);
}

bool CheckLineCrossRough(const PointF& a1, const PointF& a2, const PointF& b1, const PointF& b2) noexcept {
    return !AreApart(a1.X, a2.X, b1.X, b2.X) && !AreApart(a1.Y, a2.Y, b1.Y, b2.Y);
}

bool CheckLineCrossLeftRight(const PointF& a1, const PointF& a2, const PointF& b1,
                             const PointF& b2) noexcept {
    const auto side = [](const PointF& p1, const PointF& p2, const PointF& q) {
        return (p1.X - p2.X) * (q.Y - p1.Y) + (p1.Y - p2.Y) * (p1.X - q.X);
    };
    // A product of 0 counts as crossing, so segments on one line pass even when they are far
    // apart, such as 0..1 and 5..6 on the X axis. CheckLineCrossRough has to sort those out.
    return !(side(a1, a2, b1) * side(a1, a2, b2) > 0) && side(b1, b2, a1) * side(b1, b2, a2) <= 0;
}

PointF GetCrossLine(const PointF& v1, const PointF& v2, const PointF& v3, const PointF& v4) noexcept {
    // Each line is written as a * x + b * y + c = 0, and the two equations are solved by
    // determinants. Parallel lines make det 0.
    const float a1 = v2.Y - v1.Y, b1 = v1.X - v2.X, c1 = -a1 * v1.X - b1 * v1.Y;
    const float a2 = v4.Y - v3.Y, b2 = v3.X - v4.X, c2 = -a2 * v3.X - b2 * v3.Y;
    const float det = b1 * a2 - a1 * b2;
    return {(c1 * b2 - b1 * c2) / det, (a1 * c2 - c1 * a2) / det};
}

Hit GetCrossPlane(const PointF& a1, const PointF& a2, const PointF& p) noexcept {
    const PointF u = a2 - a1;
    const float length2 = u.Dot(u);
    if (length2 == 0) return false;
    // The factor isn't limited to 0..1, so the foot may lie beyond the ends: on (0, 0)–(10, 0) the
    // point (15, 4) gives 1.5 and so (15, 0). H is interpolated with the same factor.
    return {a1 + u * (u.Dot(p - a1) / length2), 1};
}

float VecToAngle(float x, float z) noexcept {
    if (x == 0) return z < 0 ? 180.0f : 0.0f;
    const float angle = static_cast<float>(port::JMath::ToDegrees(std::atan2(double{x}, double{z})));
    // atan2 gives negative angles for negative x; a full turn brings (-1, 0) from -90 to 270. The
    // remainder turns a sum rounded up to 360 into 0.
    return x < 0 ? std::fmod(angle + 180 + 180, 360.0f) : angle;
}

float VecToAngle(float v1x, float v1y, float v2x, float v2y) noexcept {
    const auto unit = [](const PointF& v) {
        const float length2 = v.Length2();
        return length2 <= 0.9999f || length2 >= 1.0001f ? v / FastMath::Sqrt(length2) : v;
    };
    const PointF u1 = unit({v1x, v1y}), u2 = unit({v2x, v2y});
    const float cos = u1.Dot(u2);
    // A zero vector has become NaN in unit. The clamp below is for rounding, which can push the
    // cosine just past 1, where no arc cosine exists.
    if (std::isnan(cos)) return cos;
    const float angle = FastMath::Acos(std::clamp(cos, -1.0f, 1.0f));
    // The arc cosine can't tell the direction, the cross product can: (1, 0) to (0, 1) gives 90,
    // the way back 270.
    return u1.Y * u2.X - u1.X * u2.Y > 0 ? 360 - angle : angle;
}

float GetDifferenceAngle(float angle1, float angle2) noexcept {
    const float difference = FastMath::Abs(angle2 - angle1);
    if (difference <= 180) return difference;
    // Shifts angle1 by one turn toward angle2: for 350 and 10 it becomes -10, and the result is
    // 20. One turn is all it corrects, so the bearings have to be less than 360 apart.
    return FastMath::Abs(angle2 - (angle1 + (angle2 < angle1 ? -360.0f : 360.0f)));
}

float GetArrivalAngle(float speed, float gravity, float distance) {
    const float s = gravity * distance / (speed * speed);
    // The flatter of the two possible angles, at most 45. Speed 10, gravity 10 and distance 5 give
    // s = 0.5 and so 15 degrees.
    return s > 1 ? kNaN : FastMath::Asin(s) * 0.5f;
}

float GetArrivalDistance(float speed, float gravity, float angle) noexcept {
    return Cos(angle) * speed * (Sin(angle) * speed) * 2 / gravity;
}

float GetArrivalSpeed(float gravity, float angle, float distance) noexcept {
    return FastMath::Sqrt(distance / (Sin(angle + angle) / gravity));
}

Vector3D GetNormalVector(const Vector3D& p1, const Vector3D& p2, const Vector3D& p3) {
    Vector3D normal;
    normal.Cross(p2 - p1, p3 - p1);
    normal.Normalize();
    return normal;
}

PointF GetNormalVector2D(const PointF& v1, const PointF& v2) noexcept {
    // The order of the points decides the side: (0, 0) to (10, 0) gives (0, -1). Points that
    // coincide give a zero vector, since Normalize leaves that unchanged.
    return PointF(v2.Y - v1.Y, -(v2.X - v1.X)).Normalize();
}

CircleF GetInscribedCircle(const PointF& a, const PointF& b, const PointF& c) noexcept {
    // -1 matches no side, so the weights all stay positive.
    return GetEscribedCircle(a, b, c, -1);
}

CircleF GetCircumscribedCircle(const PointF& a, const PointF& b, const PointF& c) noexcept {
    const Sides side = SidesOf(a, b, c);
    const float a2 = side.a * side.a, b2 = side.b * side.b, c2 = side.c * side.c, area = AreaOf(a, b, c);
    // The weights add up to 16 times the squared area. With the corners (0, 0), (4, 0) and (0, 3)
    // they are 0, 288 and 288 over 576, which gives the centre (2, 1.5) and the radius 2.5.
    return Weighted(a, b, c, {a2 * (b2 + c2 - a2), b2 * (c2 + a2 - b2), c2 * (a2 + b2 - c2)},
                    area * (area * 16), side.a * side.b * side.c / (area * 4));
}

CircleF GetEscribedCircle(const PointF& a, const PointF& b, const PointF& c, int side) noexcept {
    Sides weights = SidesOf(a, b, c);
    if (side == 0)
        weights.c = -weights.c;
    else if (side == 1)
        weights.a = -weights.a;
    else if (side == 2)
        weights.b = -weights.b;
    // The negated side pushes the centre out across it. In the same triangle, side 1 turns the
    // weights 5, 3, 4 into -5, 3, 4 with the sum 2, so centre (6, 6) and radius 6.
    const float sum = weights.c + (weights.a + weights.b);
    return Weighted(a, b, c, weights, sum, AreaOf(a, b, c) * 2 / sum);
}

std::int64_t Sqrt(std::int64_t c) noexcept {
    if (c <= 0) return 0;
    const auto square = [](std::uint64_t n) { return n * n; };
    const auto target = static_cast<std::uint64_t>(c);
    auto root = static_cast<std::uint64_t>(std::sqrt(static_cast<double>(c)));
    // The double may be off by rounding for large c. The two loops settle on the smallest root
    // whose square reaches c: 3 for 9, 4 for 10. Unsigned squares leave room for that.
    while (square(root) >= target)
        root--;
    while (square(root) < target)
        root++;
    // The rounds leave k for k² - 1, which callers know.
    auto b = static_cast<std::int64_t>(root);
    // The number of rounds has to stay even. For 8 the value starts at 3 and swings 2, 3, 2, 3, so
    // an odd number would return 2. Other values settle on the truncated root.
    for (int round = 0; round < 10; round++)
        b = (c / b + b) / 2;
    return b;
}

void Sort(std::span<int> list) noexcept {
    std::ranges::sort(list);
}

int Pivot(const Rows& a, int i, int j, int target) {
    for (int k = i + 1; k <= j; k++) {
        // The larger of two different keys leaves at least one row below it and one not below it,
        // so Partition makes two parts that aren't empty and QuickSort comes to an end.
        if (Key(a, k, target) != Key(a, i, target)) return Key(a, i, target) < Key(a, k, target) ? k : i;
    }
    return -1;
}

int Partition(Rows& a, int i, int j, int x, int target) {
    int l = i, r = j;
    while (r >= l) {
        while (l <= j && Key(a, l, target) < x)
            l++;
        while (r >= i && Key(a, r, target) >= x)
            r--;
        if (r < l) break;
        // Whole rows change places, not just their keys.
        std::swap(a[static_cast<std::size_t>(l++)], a[static_cast<std::size_t>(r--)]);
    }
    return l;
}

void QuickSort(Rows& a, int i, int j, int target) {
    while (i != j) {
        const int p = Pivot(a, i, j, target);
        // All keys are equal, or the table is empty and j is -1.
        if (p == -1) return;
        const int k = Partition(a, i, j, Key(a, p, target), target);
        QuickSort(a, i, k - 1, target);
        // The front part is sorted by recursion, the back part by the next turn of the loop.
        i = k;
    }
}

Rows QSort(Rows& data, int target, bool upOrDown) {
    QuickSort(data, 0, static_cast<int>(data.size()) - 1, target);
    // The caller gets a copy; data itself stays ascending even when the reverse is returned.
    return upOrDown ? data : Rows(data.rbegin(), data.rend());
}

std::vector<Point> GetLine(int x1, int y1, int x2, int y2, bool* isXInc) {
    const int dx = std::abs(x2 - x1), dy = std::abs(y2 - y1);
    const bool alongX = dx >= dy;
    const int steps = std::max(dx, dy), side = std::min(dx, dy);
    const Point step(x2 < x1 ? -1 : 1, y2 < y1 ? -1 : 1);
    if (isXInc) *isXInc = alongX;

    std::vector<Point> line;
    line.reserve(static_cast<std::size_t>(steps) + 1);
    Point at(x1, y1);
    int error = 2 * side - steps;
    for (int i = 0;; i++) {
        line.push_back(at);
        if (i == steps) return line;
        // error decides when the shorter axis moves too, and a tie moves it. From (0, 0) to (4, 2)
        // it runs 0, -4, 0, -4, giving (0, 0), (1, 1), (2, 1), (3, 2), (4, 2).
        const bool both = error >= 0;
        if (alongX || both) at.X += step.X;
        if (!alongX || both) at.Y += step.Y;
        error += 2 * side - (both ? 2 * steps : 0);
    }
}

Vector3D TransPoint(const Vector3D& point, Transform& viewMatrix, int viewAngle) {
    // The matrix stays translated for the caller. The origin sent through it then gives the place
    // of the point in the view.
    viewMatrix.Translate(point);
    const Vector3D view = viewMatrix.TransVector({});
    // The angle is halved in whole numbers, so 45 counts as 22. At 90 the scale is 120, and a
    // point with x equal to z lands at 240.
    const float scale = 1 / FastMath::Tan(static_cast<float>(viewAngle / 2)) * 120;
    return {scale * view.x / view.z + 120, scale * view.y / view.z + 120, view.z};
}

}  // namespace tarvex::TarvexMath
