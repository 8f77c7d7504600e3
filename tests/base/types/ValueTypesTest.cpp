#include "base/types/Circle.h"
#include "base/types/Color.h"
#include "base/types/Dir.h"
#include "base/types/Hit.h"
#include "base/types/Location.h"
#include "base/types/Matrix.h"
#include "base/types/Padding.h"
#include "base/types/Point.h"
#include "base/types/Rect.h"
#include "base/types/Size.h"

#include <gtest/gtest.h>

using namespace tarvex;

namespace {

TEST(ValueType, EmptyFlagStandsForAbsence) {
    EXPECT_TRUE(Point::Null == nullptr);
    EXPECT_FALSE(Point() == nullptr);
    EXPECT_FALSE(Point() == Point::Null);
    Point point = Point::Null;
    point.Set(1, 2, 3);
    EXPECT_EQ(point.ToString(), u"null");
    EXPECT_TRUE(point == Point::Null);
    EXPECT_TRUE((++point).IsEmpty());
    EXPECT_EQ(point.X, 2);
    EXPECT_EQ(Point::Null + Point(1, 1, 1), Point(1, 1, 1));
    EXPECT_FALSE((+Point::Null).IsEmpty());
    EXPECT_FALSE((Rect::Null * 2).IsEmpty());
}

TEST(ValueType, ConversionsTruncateAndCarryTheFlag) {
    EXPECT_EQ(Point(PointF(-1.7f, 2.9f, 0)), Point(-1, 2, 0));
    EXPECT_FALSE(Point(PointF::Null).IsEmpty());
    EXPECT_TRUE(PointF(Point::Null).IsEmpty());
    EXPECT_TRUE(Point(Location::Null).IsEmpty());
    EXPECT_TRUE(Location(Point::Null).IsEmpty());
    EXPECT_EQ(Rect(RectF(1.9f, -1.9f, 2.5f, 0.5f)), Rect(1, -1, 2, 0));
    EXPECT_TRUE(Rect(RectF::Null).IsEmpty());
    EXPECT_TRUE(CircleF(Circle::Null).IsEmpty());
    const Size size(2, 3), copy = size;
    EXPECT_EQ(SizeF(copy), SizeF(2, 3));
    EXPECT_EQ(Cylinder(CylinderF(1.5f, 2.5f, 3.5f, 4.9f, 7.9f)), Cylinder(1, 2, 3, 4, 7));
    EXPECT_EQ(PointF(Vector3D(1, 2, 3)), PointF(1, 3, 2));
}

TEST(ValueType, Texts) {
    EXPECT_EQ(Point(3, -1, 0).ToString(), u"( X:3 Y:-1 H:0 )");
    EXPECT_EQ(Location(4, -2, 0).ToString(), u"( Xi:4 Yi:-2 Hi:0 )");
    EXPECT_EQ(Size(4, 5).ToString(), u"( Width:4 Height:5 )");
    EXPECT_EQ(Rect(1, 2, 3, 4).ToString(), u"( X:1 Y:2 Width:3 Height:4 )");
    EXPECT_EQ(Padding(1, 2, 3, 4).ToString(), u"( Left:1 Top:2 Right:3 Bottom:4 )");
    EXPECT_EQ(Cylinder(1, 2, 3, 4, 5).ToString(), u"( X:1 Y:2 H:3 Height:5 Radius:4 )");
    EXPECT_EQ(Color(300, -5, 128).ToString(), u"ARGB(255,255,0,128)");
}

TEST(Point, Arithmetic) {
    EXPECT_EQ(Point(-7, 7, 9) / 2, Point(-3, 3, 4));
    EXPECT_EQ(Point(1, 2, 3) * 1.5f, PointF(1.5f, 3, 4.5f));
    EXPECT_EQ(Point(1, 2, 3) + PointF(0.5f, 0, 0), PointF(1.5f, 2, 3));
    EXPECT_THROW(Point(1, 2, 3) / 0, port::DivideByZeroException);
    EXPECT_EQ(Point(3, 4, 9).Normalize(), PointF(0.6f, 0.8f, 9));
    EXPECT_EQ(Point(0, 0, 5).Normalize(), PointF(0, 0, 5));
    EXPECT_EQ(Point(3, 4, 0).Length(), 5);
    EXPECT_EQ(Point(1, 0, 0).Cross(Point(0, 1, 0)), 1);
    PointF point(3, 4, 1);
    point.SetLength(10);
    EXPECT_EQ(point, PointF(6, 8, 10));
}

TEST(Rect, EdgesAndCenter) {
    Rect rect(10, 20, 30, 40);
    EXPECT_EQ(rect.Center(), Point(25, 40, 0));
    EXPECT_EQ(Rect(0, 0, -3, -3).Center(), Point(-1, -1, 0));
    rect.SetRight(5);
    EXPECT_EQ(rect.Width, -5);
    EXPECT_EQ(Rect(1, 2, 3, 4) * 2.5f, RectF(2.5f, 5, 7.5f, 10));

    const Rect area(0, 0, 10, 10);
    EXPECT_TRUE(area.Contains(0, 0));
    EXPECT_FALSE(area.Contains(10, 5) || area.Contains(5, 10) || area.Contains(-1, 5));
    Rect empty = Rect::Null;
    empty.Set(0, 0, 10, 10);
    EXPECT_FALSE(empty.Contains(1, 1));
}

TEST(Circle, ComparesComponentsButNotTheFlagInside) {
    Point position = Point::Null;
    position.Set(1, 2, 3);
    Circle circle(position, 4);
    EXPECT_EQ(circle, Circle(1, 2, 3, 4));
    EXPECT_TRUE(circle.Position.IsEmpty());
    circle.Set(1, 2, 3, 4);
    EXPECT_FALSE(circle.Position.IsEmpty());
}

TEST(Color, Components) {
    EXPECT_EQ(int(Color(1, 2, 3, 0)), 0x00010203);
    Color color(-1);
    color.SetA(128);
    EXPECT_EQ(std::uint32_t(color.GetArgb()), 0x80FFFFFFu);
    color.SetR(256);
    EXPECT_EQ(color.R(), 0);
    EXPECT_EQ(std::uint32_t(int(Color(ColorF{1, 0.5f, 0, 1}))), 0xFFFF7F00u);
    for (int level = 0; level < 256; level++)
        EXPECT_EQ(Color(Color(level, 0, 0).GetColor()).R(), level);
}

TEST(Dir, FromCellToCell) {
    const struct {
        int x, y;
        bool adjacentOnly;
        int expected;
    } cases[] = {{5, 4, true, Dir::UP},     {5, 1, true, -1},  {5, 1, false, Dir::UP},
                 {9, 5, false, Dir::RIGHT}, {6, 6, false, -1}, {5, 5, false, -1}};
    for (const auto& c : cases)
        EXPECT_EQ(Dir::GetDirect(5, 5, c.x, c.y, c.adjacentOnly), c.expected) << c.x << "," << c.y;
}

TEST(Hit, MissAndHit) {
    EXPECT_TRUE(Hit(true));
    EXPECT_FALSE(Hit(false));
    EXPECT_FALSE(Hit());
    EXPECT_TRUE(Hit(PointF::Null, 0.5f));
}

TEST(Matrix, MapsPoints) {
    const struct {
        Matrix matrix;
        float x, y, toX, toY;
    } cases[] = {
        {Matrix(), 3, 4, 3, 4},
        {Matrix().PostTranslate(10, 20), 3, 4, 13, 24},
        {Matrix::Rotate(90), 1, 0, 0, 1},
        {Matrix::Rotate(90, 1, 1), 2, 1, 1, 2},
        {Matrix().PreRotate(90, 1, 1), 2, 1, 1, 2},
        {Matrix::Scale(2, 3).PostTranslate(5, 0), 1, 1, 7, 3},
        {Matrix::Scale(2, 3).PreTranslate(5, 0), 1, 1, 12, 3},
        {Matrix::Scale(2, 2, 10, 10), 11, 10, 12, 10},
        {Matrix().PreScale(2, 2, 10, 10), 11, 10, 12, 10},
        {Matrix().SetConcat(Matrix::Translate(1, 0), Matrix::Scale(2, 2)), 0, 0, 2, 0},
    };
    for (const auto& c : cases) {
        float x = c.x, y = c.y;
        c.matrix.MapPoints(x, y);
        EXPECT_NEAR(x, c.toX, 1e-5) << &c - cases;
        EXPECT_NEAR(y, c.toY, 1e-5) << &c - cases;
    }
}

TEST(Matrix, RefusesNaNAndStaysAsItWas) {
    Matrix matrix = Matrix::Translate(1, 2);
    const Matrix before = matrix;
    EXPECT_THROW(matrix.PostRotate(NAN, 1, 1), port::ArgumentException);
    EXPECT_THROW(matrix.PreScale(1, NAN, 1, 1), port::ArgumentException);
    EXPECT_EQ(matrix, before);
}

}  // namespace
