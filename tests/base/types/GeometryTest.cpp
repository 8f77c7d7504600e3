#include "base/types/Dir.h"
#include "base/types/Graph.h"
#include "base/types/PassFinder.h"
#include "base/types/TarvexMath.h"

#include <gtest/gtest.h>

#include <random>

using namespace tarvex;
using namespace tarvex::TarvexMath;

namespace {

constexpr float kInfinity = std::numeric_limits<float>::infinity();

TEST(HitTests, Edges) {
    EXPECT_TRUE(CheckHitPointRect(5, 5, 0, 0, 10, 10));
    EXPECT_FALSE(CheckHitPointRect(0, 5, 0, 0, 10, 10));
    EXPECT_FALSE(CheckHitPointRect(Point(10, 5), Rect(0, 0, 10, 10)));
    EXPECT_TRUE(CheckHitRect(0, 0, 10, 10, 10, 0, 5, 5));
    EXPECT_FALSE(CheckHitRect(0, 0, 10, 10, 11, 0, 5, 5));
    EXPECT_TRUE(CheckHitPointCircle({3, 4}, {0, 0, 0, 5}));
    EXPECT_TRUE(CheckHitCircle({0, 0, 0, 2}, {5, 0, 0, 3}));
    EXPECT_TRUE(CheckHitPointBox({1, 1, 5}, {0, 0, 0}, {1, 1, 5}));
    EXPECT_FALSE(CheckHitPointBox({1, 1, 6}, {0, 0, 0}, {1, 1, 5}));
    for (const PointF& p : {PointF(0, 0), PointF(2, 0), PointF(1, 1)}) {
        EXPECT_TRUE(CheckHitPointTriangle(p, {0, 0}, {4, 0}, {0, 4}));
        EXPECT_TRUE(CheckHitPointTriangle(p, {0, 0}, {0, 4}, {4, 0}));
    }
    EXPECT_FALSE(CheckHitPointTriangle({3, 3}, {0, 0}, {4, 0}, {0, 4}));
}

TEST(HitTests, PolygonCountsAllEdgesButTheFirst) {
    const PointF square[] = {{0, 0}, {10, 0}, {10, 10}, {0, 10}};
    EXPECT_TRUE(IsContainPoint(square, 5, 5));
    EXPECT_FALSE(IsContainPoint(square, 5, 0));
    EXPECT_TRUE(IsContainPoint(square, 10, 5));
    EXPECT_FALSE(IsContainPoint(square, 11, 5));
    EXPECT_TRUE(IsContainPoint({}, 1, 1));
}

TEST(HitTests, SegmentsAndCircles) {
    const CircleF circle(10, 0, 0, 2);
    const Hit hit = CheckHitLineCircle({0, 0, 4}, {16, 0, 8}, circle);
    EXPECT_EQ(hit.CrossPoint, PointF(8, 0, 6));
    EXPECT_EQ(hit.DeltaTime, 0.5f);
    EXPECT_EQ(CheckHitLineCircle({0, 0}, {8, 0}, circle).DeltaTime, 1);
    EXPECT_FALSE(CheckHitLineCircle({10, 0}, {20, 0}, circle));
    EXPECT_FALSE(CheckHitLineCircle({8, 0}, {8, 0}, circle));
    EXPECT_FALSE(CheckHitLineCircle({0, 3}, {20, 3}, circle));
}

TEST(HitTests, SegmentsAndSegments) {
    EXPECT_EQ(CheckHitLine({0, 0, 7}, {10, 10}, {0, 10}, {10, 0}).CrossPoint, PointF(5, 5, 7));
    EXPECT_TRUE(CheckHitLine({0, 0}, {5, 5}, {5, 5}, {9, 0}));
    EXPECT_FALSE(CheckHitLine({0, 0}, {10, 0}, {5, 0}, {15, 0}));
    Point cross;
    EXPECT_TRUE(CheckHitLine(0, 0, 3, 1, 0, 1, 3, 0, &cross));
    EXPECT_EQ(cross, Point(1, 0));
    EXPECT_TRUE(CheckHitLine(0, 0, 7, 5, 3, 0, 3, 9, &cross));
    EXPECT_EQ(cross.X, 3);

    EXPECT_FALSE(CheckHitLinePlane({0, 0}, {4, 0}, {5, 0}, {9, 0}));
    EXPECT_TRUE(CheckHitLinePlane({0, 0}, {4, 0}, {4, 0}, {9, 0}));
    EXPECT_TRUE(CheckHitLineRect({2, 2}, {3, 3}, 0, 0, 10, 10));
    EXPECT_TRUE(CheckHitLineRect({-5, 5}, {15, 5}, 0, 0, 10, 10));
    EXPECT_TRUE(CheckHitLineRect({2, 0}, {8, 0}, 0, 0, 10, 10));
    EXPECT_FALSE(CheckHitLineRect({-5, 5}, {5, 25}, 0, 0, 10, 10));

    EXPECT_EQ(GetCrossLine({0, 0}, {1, 0}, {2, 5}, {2, 9}), PointF(2, 0));
    EXPECT_FALSE(std::isfinite(GetCrossLine({0, 0}, {1, 0}, {0, 1}, {1, 1}).X));
    EXPECT_EQ(GetCrossPlane({0, 0}, {2, 0}, {5, 3}).CrossPoint, PointF(5, 0));
    EXPECT_FALSE(GetCrossPlane({1, 1}, {1, 1}, {5, 3}));
}

TEST(Measures, Angles) {
    const struct {
        float x, z, angle;
    } bearings[] = {{0, 1, 0}, {1, 0, 90}, {0, -1, 180}, {-1, 0, 270}, {0, 0, 0}, {-1, 1, 315}};
    for (const auto& b : bearings)
        EXPECT_FLOAT_EQ(VecToAngle(b.x, b.z), b.angle) << b.x << "," << b.z;
    EXPECT_FLOAT_EQ(VecToAngle(1, 0, 0, 1), 90);
    EXPECT_FLOAT_EQ(VecToAngle(0, 1, 1, 0), 270);
    EXPECT_EQ(VecToAngle(2, 0, 5, 0), 0);
    EXPECT_TRUE(std::isnan(VecToAngle(0, 0, 1, 0)));
    EXPECT_EQ(GetDifferenceAngle(350, 10), 20);
    EXPECT_EQ(GetDifferenceAngle(10, 350), 20);
    EXPECT_EQ(GetLineSide(0, 1, 0, 0, 1, 0), 1);
    EXPECT_EQ(GetLineSide(0, -1, 0, 0, 1, 0), -1);
    EXPECT_FLOAT_EQ(GetArrivalDistance(GetArrivalSpeed(9.8f, 30, 50), 9.8f, 30), 50);
    EXPECT_NEAR(GetArrivalAngle(GetArrivalSpeed(9.8f, 30, 50), 9.8f, 50), 30, 0.01);
    EXPECT_TRUE(std::isnan(GetArrivalAngle(1, 9.8f, 50)));
}

TEST(Measures, CirclesOfATriangle) {
    const PointF a(0, 0), b(4, 0), c(0, 3);
    EXPECT_EQ(GetTriangleArea(0, 0, 4, 0, 0, 3), 6);
    EXPECT_EQ(GetInscribedCircle(a, b, c), CircleF(1, 1, 0, 1));
    EXPECT_EQ(GetCircumscribedCircle(a, b, c), CircleF(2, 1.5f, 0, 2.5f));
    EXPECT_EQ(GetEscribedCircle(a, b, c, 1), CircleF(6, 6, 0, 6));
    EXPECT_EQ(GetNormalVector2D({0, 0}, {2, 0}), PointF(0, -1));
    EXPECT_EQ(GetNormalVector2D({0, 0}, {0, 0}), PointF(0, 0));
}

TEST(Numbers, Roots) {
    const std::int64_t cases[][2] = {{0, 0},
                                     {1, 1},
                                     {3, 2},
                                     {8, 3},
                                     {10, 3},
                                     {15, 4},
                                     {16, 4},
                                     {99, 10},
                                     {1000000, 1000},
                                     {INT64_MAX, 3037000499},
                                     {3037000499LL * 3037000499LL, 3037000499},
                                     {-4, 0}};
    for (const auto& [c, root] : cases)
        EXPECT_EQ(TarvexMath::Sqrt(c), root) << c;
    EXPECT_EQ(Cbrt(-8), -2);
    EXPECT_EQ(Cbrt(kInfinity), kInfinity);
    EXPECT_EQ(Pow(2, 10), 1024);
    EXPECT_EQ(Pow(5, -3), 1);
}

TEST(Numbers, QSortKeepsItsOrderOfEqualRows) {
    Rows rows{{2, 10}, {1, 20}, {2, 30}};
    EXPECT_EQ(QSort(rows, 0, false), (Rows{{2, 30}, {2, 10}, {1, 20}}));
    EXPECT_EQ(rows, (Rows{{1, 20}, {2, 10}, {2, 30}}));
    Rows none;
    EXPECT_TRUE(QSort(none, 0, true).empty());

    std::minstd_rand random;
    Rows many(300);
    for (auto& row : many)
        row = {static_cast<int>(random() % 50)};
    QSort(many, 0, true);
    EXPECT_TRUE(std::ranges::is_sorted(many));
    EXPECT_THROW(QSort(many, 1, true), port::IndexOutOfRangeException);
}

TEST(Lines, GoFromCellToCell) {
    bool isXInc = false;
    EXPECT_EQ(GetLine(0, 0, 3, 1, &isXInc), (std::vector<Point>{{0, 0}, {1, 0}, {2, 1}, {3, 1}}));
    EXPECT_TRUE(isXInc);
    EXPECT_EQ(GetLine(0, 0, 1, 3, &isXInc), (std::vector<Point>{{0, 0}, {0, 1}, {1, 2}, {1, 3}}));
    EXPECT_FALSE(isXInc);
    EXPECT_EQ(GetLine(2, 2, 2, 2), std::vector<Point>{Point(2, 2)});
    EXPECT_EQ(GetLine(3, 3, 0, 0).back(), Point(0, 0));
}

TEST(Transform, MapsVectors) {
    const auto expectNear = [](const Vector3D& v, float x, float y, float z) {
        EXPECT_NEAR(v.x, x, 1e-5);
        EXPECT_NEAR(v.y, y, 1e-5);
        EXPECT_NEAR(v.z, z, 1e-5);
    };
    Transform scaled;
    scaled.Translate({1, 0, 0});
    scaled.Scale({2, 2, 2});
    expectNear(scaled.TransVector({1, 0, 0}), 3, 0, 0);

    Transform turned;
    turned.Rotate({0, 0, 2}, 90);
    expectNear(turned.TransVector({1, 0, 0}), 0, 1, 0);
    const Transform::Values before = turned.Get();
    EXPECT_THROW(turned.Rotate({0, 0, 0}, 30), port::ArgumentException);
    EXPECT_THROW(turned.Translate({kInfinity, 0, 0}), port::ArgumentException);
    EXPECT_EQ(turned.Get(), before);

    Transform view;
    Vector3D up(0, 3, 0);
    view.LookAt({0, 0, -10}, {0, 0, 0}, up);
    expectNear(view.TransVector({0, 0, 0}), 0, 0, 10);
    expectNear(view.TransVector({0, 1, 0}), 0, -1, 10);
    expectNear(TransPoint({0, 0, 0}, view, 91), 120, 120, 10);
}

TEST(FastMath, Angles) {
    EXPECT_EQ(FastMath::Sin(90), 1);
    EXPECT_EQ(FastMath::Cos(180), -1);
    EXPECT_EQ(FastMath::Tan(kInfinity), 0);
    EXPECT_EQ(FastMath::Atan2(1, 1), 45);
    EXPECT_EQ(FastMath::Atan2(1, -1), 135);
    EXPECT_THROW(FastMath::Asin(1.5f), port::ArithmeticException);
    EXPECT_EQ(FastMath::FloatToInnerInt(-1.5f), -6144);
    EXPECT_THROW(FastMath::FloatToInnerInt(600000), port::ArgumentException);
}

TEST(Graph, Easing) {
    const struct {
        int v0, v1, frame, edging, expected;
    } cases[] = {{0, 100, 5, 0, 50},    {0, 100, -1, 0, 0},   {0, 100, 10, 0, 100},
                 {0, 100, 11, 0, 100},  {0, 100, 5, 100, 81}, {100, 0, 5, 0, 50},
                 {0, 100, 5, 300, 100}, {100, 0, 5, 300, 0},  {0, 100, 5, -100, 18}};
    for (const auto& c : cases)
        EXPECT_EQ(Graph::Easing(c.v0, c.v1, 10, c.frame, c.edging), c.expected) << &c - cases;
    static_assert(std::same_as<decltype(Graph::Easing(0, 1, 10, 0.5f, 0)), float>);
    static_assert(std::same_as<decltype(Graph::Easing(std::int64_t{0}, 1, 10, 5, 0)), std::int64_t>);
    EXPECT_EQ(Graph::Easing(0, 1, 10, 2.5f), 0.25f);
}

TEST(Graph, LerpAndBezier) {
    const int steps[] = {0, 40, 70, 90, 90, 90};
    for (int frame = 0; frame < 6; frame++)
        EXPECT_EQ(Graph::Lerp(0, 100, 4, frame), steps[frame]);
    EXPECT_EQ(Graph::Lerp(10, 10, 5, 3), 10);
    EXPECT_EQ(Graph::Lerp(10, 20, 0, 3), 10);
    EXPECT_EQ(Graph::Bezier({0, 0}, {2048, 4096}, {4096, 0}, 2048), Point(2048, 2048));
    EXPECT_EQ(Graph::Bezier({1, 2}, {2048, 4096}, {4096, 0}, 4096), Point(4096, 0));
    EXPECT_EQ(Graph::BezierF({0, 0}, {2048, 4096}, {4096, 0}, 2048), PointF(2048, 2048));
}

using Route = std::vector<Location>;
PassFinder::Grid Open(int size) {
    return PassFinder::Grid(size, std::vector<int>(size, 1));
}

TEST(PassFinder, PrefersStraightRoutes) {
    PassFinder finder;
    EXPECT_THROW(finder.Search(Location(0, 0), Location(1, 0), -1), Exception);
    finder.Init(Open(5));
    const Route downFirst{{0, 0}, {0, 1}, {0, 2}, {1, 2}, {2, 2}},
        rightFirst{{0, 0}, {1, 0}, {2, 0}, {2, 1}, {2, 2}};
    const struct {
        Location from, to;
        int priority;
        Route route;
    } cases[] = {
        {{0, 0}, {4, 0}, -1, {{0, 0}, {1, 0}, {2, 0}, {3, 0}, {4, 0}}},
        {{0, 0}, {0, 0}, -1, {{0, 0}}},
        {{0, 0}, {2, 2}, -1, downFirst},
        {{0, 0}, {2, 2}, Dir::RIGHT, rightFirst},
        {{0, 0}, {2, 2}, Dir::DOWN, downFirst},
        {{2, 2}, {2, 0}, Dir::DOWN, {{2, 2}, {2, 1}, {2, 0}}},
        {{0, 0}, {9, 0}, -1, {}},
        {{-1, 0}, {2, 0}, -1, {}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(finder.Search(c.from, c.to, c.priority), c.route) << &c - cases;
    const Location goals[] = {{3, 3}, {4, 4}};
    EXPECT_EQ(finder.Search(Location(0, 0), goals, -1),
              (Route{{0, 0}, {0, 1}, {0, 2}, {0, 3}, {1, 3}, {2, 3}, {3, 3}}));
    EXPECT_EQ(finder.Search(Location(0, 0), Rect(3, 0, 2, 2), -1).back(), Location(3, 0));
    EXPECT_TRUE(finder.Search(Location(0, 0), Rect(3, 0, 0, 2), -1).empty());

    finder.Init({{1, -1, 1}, {1, -1, 1}, {1, 1, 1}});
    EXPECT_EQ(finder.Search(Location(0, 0), Location(2, 0), -1).size(), 7u);
    finder.Init({{1, -1, 1}});
    EXPECT_TRUE(finder.Search(Location(0, 0), Location(2, 0), -1).empty());
}

TEST(PassFinder, FindsTheCheapestWayOnLargeGrids) {
    std::minstd_rand random;
    PassFinder::Grid grid(60, std::vector<int>(60));
    for (auto& row : grid) {
        for (int& cost : row)
            cost = random() % 3 == 0 ? 100 : 1;
    }
    PassFinder finder;
    finder.Init(grid);
    const Route route = finder.Search(Location(0, 0), Location(59, 59), -1);
    ASSERT_FALSE(route.empty());

    // The least sum of cell costs, by relaxing until nothing changes.
    std::vector<std::vector<int>> least(60, std::vector<int>(60, 1 << 28));
    least[0][0] = 0;
    for (bool changed = true; changed;) {
        changed = false;
        for (int y = 0; y < 60; y++) {
            for (int x = 0; x < 60; x++) {
                for (const auto& [dx, dy] : Dir::VECTOR) {
                    const int nx = x + dx, ny = y + dy;
                    if (nx < 0 || ny < 0 || nx >= 60 || ny >= 60 ||
                        least[ny][nx] <= least[y][x] + grid[ny][nx])
                        continue;
                    least[ny][nx] = least[y][x] + grid[ny][nx];
                    changed = true;
                }
            }
        }
    }
    int cost = 0, turns = 0;
    for (std::size_t i = 1; i < route.size(); i++) {
        EXPECT_EQ(std::abs(route[i].Xi - route[i - 1].Xi) + std::abs(route[i].Yi - route[i - 1].Yi), 1);
        cost += grid[route[i].Yi][route[i].Xi];
        turns += i > 1 && route[i].Xi - route[i - 1].Xi != route[i - 1].Xi - route[i - 2].Xi;
    }
    EXPECT_LE(cost, least[59][59] + turns / 10 + 1);
}

}  // namespace
