/*
 * Paints small scenes through Graphics and checks the result by counting lit pixels and reading
 * single ones. The Shapes cases run once for each value in kOutputs, which the fixture hands to
 * the base Draw; the plain PictureTest cases paint to the screen, apart from one that just asks a
 * Graphics for its colour. At and Count read what the latest Draw left, so expectations have to
 * stand before the next Draw. Expected counts come from geometry, with a tolerance where edges are
 * round or colours are rounded.
 */
#include "base/input/Canvas.h"
#include "tests/base/graphics/Picture.h"

namespace tarvex {

using G = Graphics;

class Shapes : public PictureTest, public testing::WithParamInterface<Output> {
  protected:
    template <class Paint>
    void Draw(Paint paint) {
        // The base has to be named here, because this one-argument Draw hides the base's version
        // and an unqualified call with two arguments wouldn't compile.
        PictureTest::Draw(GetParam(), paint);
    }
    // A stray or missing pixel changes the count, and a shifted box leaves one of the two opposite
    // corners uncovered. For (10, 20, 30, 5) that means 150 pixels and the corners (10, 20) and
    // (39, 24). Colours between the corners aren't checked.
    void ExpectBox(int x, int y, int width, int height, int color) {
        EXPECT_EQ(Count(), width * height);
        EXPECT_EQ(At(x, y), color);
        EXPECT_EQ(At(x + width - 1, y + height - 1), color);
    }
};
INSTANTIATE_TEST_SUITE_P(, Shapes, testing::ValuesIn(kOutputs));

TEST_P(Shapes, RectanglesFillWholePixels) {
    Draw([](G& g) { g.FillRect(10, 20, 30, 5, G::RED); });
    ExpectBox(10, 20, 30, 5, G::RED);
    Draw([](G& g) {
        g.SetColor(G::LIME);
        // The two points span 40 - 10 = 30 columns and 25 - 20 = 5 rows, so the larger coordinates
        // are excluded, and the order of the points doesn't matter.
        g.FillRectPoint(40, 25, 10, 20);  // mirrored
    });
    ExpectBox(10, 20, 30, 5, G::LIME);
}

TEST_P(Shapes, OutlinesAreOnePixelWide) {
    // DrawRect includes its far edge: a size of 20 by 8 covers 21 by 9 pixels, up to (30, 18),
    // hence two rows of 21 and two columns of 7 between them. DrawRect2 and DrawRectPoint stay
    // within 20 by 8 and give 52 pixels instead of 56.
    Draw([](G& g) { g.DrawRect(10, 10, 20, 8, G::WHITE); });
    EXPECT_EQ(Count(), 2 * 21 + 2 * 7);
    EXPECT_EQ(At(10, 10), G::WHITE);
    EXPECT_EQ(At(30, 18), G::WHITE);
    EXPECT_EQ(At(11, 11), G::BLACK);
    Draw([](G& g) { g.DrawRect2(10, 10, 20, 8, G::WHITE); });
    EXPECT_EQ(Count(), 2 * 20 + 2 * 6);
    Draw([](G& g) { g.DrawRectPoint(10, 10, 30, 18, G::WHITE); });
    EXPECT_EQ(Count(), 2 * 20 + 2 * 6);
}

TEST_P(Shapes, ThinLinesHoldBothEnds) {
    // The rows run rightwards, leftwards and upwards, and the last is a single point. All are
    // parallel to an axis, so the larger distance plus one is the pixel count: 5 to 15 gives 11,
    // the point gives 1.
    const struct {
        float x1, y1, x2, y2;
    } lines[] = {{5, 30, 15, 30}, {15, 30, 5, 30}, {8, 40, 8, 30}, {7, 7, 7, 7}};
    for (const auto& l : lines) {
        Draw([&](G& g) { g.DrawLine(l.x1, l.y1, l.x2, l.y2, 1, G::WHITE); });
        EXPECT_EQ(Count(), std::max(std::abs(l.x2 - l.x1), std::abs(l.y2 - l.y1)) + 1);
        EXPECT_EQ(At(static_cast<int>(l.x1), static_cast<int>(l.y1)), G::WHITE);
        EXPECT_EQ(At(static_cast<int>(l.x2), static_cast<int>(l.y2)), G::WHITE);
    }
}

// Unlike a thin line, a wide one leaves out its end: 10 to 30 covers 20 pixels. A width of 3 at y
// 20 fills rows 18 to 20, while the vertical line at x 10 is centred on columns 9 to 11.
TEST_P(Shapes, WideLinesLieMostlyAbove) {
    Draw([](G& g) { g.DrawLine(10, 20, 30, 20, 3, G::WHITE); });
    ExpectBox(10, 18, 20, 3, G::WHITE);
    Draw([](G& g) { g.DrawLine(10, 10, 10, 30, 3, G::WHITE); });
    ExpectBox(9, 10, 3, 20, G::WHITE);
}

TEST_P(Shapes, TrianglesTurnAboutTheirFirstCorner) {
    Draw([](G& g) { g.FillTriangle(40, 40, 60, 40, 40, 60, G::WHITE); });
    EXPECT_EQ(At(42, 42), G::WHITE);
    EXPECT_EQ(At(58, 58), G::BLACK);
    Draw([](G& g) {
        // Half a turn about (40, 40) moves the other corners to (20, 40) and (40, 20), so (37, 37)
        // is now inside and (42, 42) outside. A turn about the origin would carry the triangle to
        // negative coordinates.
        g.PushMatrix(Matrix::Rotate(180));
        g.FillTriangle(40, 40, 60, 40, 40, 60, G::WHITE);
        g.PopMatrix();
    });
    EXPECT_EQ(At(37, 37), G::WHITE);
    EXPECT_EQ(At(42, 42), G::BLACK);
}

TEST_P(Shapes, ArcsTurnCounterClockwise) {
    // The box gives a centre of (40, 40) and a radius of 30. A quarter of that disc has 3.1416 *
    // 900 / 4 = 707 pixels and lies at the upper right; the negative sweep below fills the lower
    // right instead.
    Draw([](G& g) { g.FillArc(10, 10, 60, 60, 0, 90, G::WHITE); });
    EXPECT_EQ(At(50, 30), G::WHITE);
    EXPECT_EQ(At(30, 30), G::BLACK);
    EXPECT_EQ(At(50, 50), G::BLACK);
    EXPECT_NEAR(Count(), 707, 20);
    Draw([](G& g) { g.FillArc(10, 10, 60, 60, 0, -90, G::WHITE); });
    EXPECT_EQ(At(50, 50), G::WHITE);

    Draw([](G& g) {
        g.SetColor(G::WHITE);
        // A sweep of 400 degrees amounts to a closed ring. The width of 4 goes inwards, from
        // radius 30 to 26, which gives 3.1416 * (900 - 676) = 704 pixels and leaves (16, 40) in
        // the hole.
        g.DrawArc(10, 10, 60, 60, -30, 400, 4);
    });
    EXPECT_EQ(At(11, 40), G::WHITE);
    EXPECT_EQ(At(40, 68), G::WHITE);
    EXPECT_EQ(At(16, 40), G::BLACK);
    EXPECT_EQ(At(40, 40), G::BLACK);
    EXPECT_NEAR(Count(), 704, 25);

    Draw([](G& g) { g.DrawArc(30, 30, -40, -40, 0, 360, 1); });  // any size ends
}

TEST_P(Shapes, RoundRectanglesLoseTheirCorners) {
    Draw([](G& g) { g.FillRoundRect(10, 10, 80, 40, 12, G::AQUA); });
    for (const auto& [x, y] : {std::pair{11, 11}, {88, 11}, {88, 48}, {11, 48}})
        EXPECT_EQ(At(x, y), G::BLACK);
    for (const auto& [x, y] : {std::pair{15, 15}, {84, 15}, {84, 44}, {15, 44}, {10, 30}, {89, 30}, {50, 10}})
        EXPECT_EQ(At(x, y), G::AQUA);
    // Four corners of radius r lose (4 - 3.1416) * r * r pixels together: about 124 for 12. Under
    // the doubling below, the radius of 5 grows to 10 with the shape, so 60 * 40 = 2400 loses 86.
    EXPECT_NEAR(Count(), 3200 - 124, 12);
    Draw([](G& g) {
        g.PushMatrix(Matrix::Scale(2, 2));
        g.FillRoundRect(10, 10, 30, 20, 5, G::AQUA);
        g.PopMatrix();
    });
    EXPECT_EQ(At(68, 30), G::AQUA);
    EXPECT_NEAR(Count(), 2400 - 86, 12);
}

TEST_P(Shapes, PolygonsShadeBetweenTheirCorners) {
    // Corners are x, y, z triples, and the two triangles share the diagonal from 0 to 2. The left
    // corners are black and the right ones white, so brightness depends on x alone: x 42 is half
    // of the 64 pixels across, hence about 128.
    const float corners[] = {10, 10, 0, 74, 10, 0, 74, 42, 0, 10, 42, 0};
    const int colors[] = {G::BLACK, G::WHITE, G::WHITE, G::BLACK};
    const int triangles[] = {0, 1, 2, 0, 2, 3};
    Draw([&](G& g) { g.DrawPolygons(nullptr, corners, {}, colors, triangles); });
    EXPECT_NEAR(At(42, 20) & 0xFF, 128, 4);
    EXPECT_NEAR(At(72, 40) & 0xFF, 250, 4);
    EXPECT_EQ(At(80, 20), G::BLACK);

    // Four corners allow the indices 0 to 3. The exception is caught inside the painting function,
    // so it doesn't travel through Draw.
    const int wild[] = {0, 1, 4};
    Draw([&](G& g) {
        EXPECT_THROW(g.DrawPolygons(nullptr, corners, {}, colors, wild), port::IndexOutOfRangeException);
    });
}

TEST_P(Shapes, RenderModesWeighSourceAndTarget) {
    // The weights are out of 255. OP_ADD gives (200 * src + 100 * dst) / 255, so 100 and 128 make
    // 78 + 50 = 129 after rounding. OP_SUB takes the source from the target and stops at 0.
    // OP_REPL ignores dst: 128 and 255 still give 100.
    const struct {
        int op, src, dst, expected;  // a source of 200 over a target of 100
    } rows[] = {
        {G::OP_REPL, 255, 0, 200},  {G::OP_REPL, 128, 255, 100}, {G::OP_ADD, 255, 0, 200},
        {G::OP_ADD, 128, 127, 150}, {G::OP_ADD, 128, 128, 150},  {G::OP_ADD, 64, 255, 150},
        {G::OP_ADD, 100, 128, 129}, {G::OP_ADD, 0, 128, 50},     {G::OP_ADD, 0, 255, 100},
        {G::OP_SUB, 64, 255, 50},   {G::OP_SUB, 32, 200, 53},    {G::OP_SUB, 255, 255, 0},
    };
    for (const auto& row : rows) {
        Draw([&](G& g) {
            g.FillRect(0, 0, 20, 20, G::GetColorOfRGB(100, 100, 100));
            g.SetRenderMode(row.op, row.src, row.dst);
            g.FillRect(0, 0, 20, 20, G::GetColorOfRGB(200, 200, 200));
        });
        EXPECT_NEAR(At(5, 5) & 0xFF, row.expected, 2) << row.op << " " << row.src << " " << row.dst;
    }
}

TEST_P(Shapes, FadingTakesInAllThatWasDrawnBefore) {
    Draw([](G& g) {
        g.FillRect(0, 0, 20, 20, static_cast<int>(0x80FFFFFF));
        g.SetRenderMode(G::OP_ADD, 64, 128);
        g.FillRect(0, 0, 20, 20, G::WHITE);
        g.FillRect(0, 0, 20, 20, G::WHITE);
    });
    // The translucent white leaves 128 on black, and each fade halves what is there and adds 64.
    // Without the first rectangle the result would be 96, which the tolerance of 2 tells apart.
    EXPECT_NEAR(At(5, 5) & 0xFF, (128 / 2 + 64) / 2 + 64, 2);
}

TEST_P(Shapes, BlendColorsMixOrMultiply) {
    const auto draw = [&](int mode, int color) {
        Draw([&](G& g) {
            g.SetBlendMode(mode, color);
            g.FillRect(0, 0, 20, 20, G::GetColorOfRGB(200, 100, 0));
        });
        return G::GetColorElements(At(5, 5));
    };
    // The alpha of the blend colour is its share: at 0x80 half of (200, 100, 0) remains and half
    // of the blue is added.
    const auto mixed = draw(G::BLEND_COLOR, 0x800000FF);
    EXPECT_NEAR(mixed.R, 100, 2);
    EXPECT_NEAR(mixed.G, 50, 2);
    EXPECT_NEAR(mixed.B, 128, 2);
    // BLEND_LIGHT multiplies by channel: red becomes 200 * 128 / 255 = 100, and green, times 255 /
    // 255, stays at 100.
    const auto lit = draw(G::BLEND_LIGHT, static_cast<int>(0xFF80FFFF));
    EXPECT_NEAR(lit.R, 100, 2);
    EXPECT_NEAR(lit.G, 100, 2);
}

TEST_F(PictureTest, ClearsWithTheBackgroundOfTheCanvas) {
    Canvas::GetInstance().SetBackground(Graphics::BLUE);
    Draw(Output::Screen, [](Graphics& g) {
        g.FillRect(0, 0, 10, 10, Graphics::RED);
        g.ClearRect(0, 0, 10, 10);
    });
    // The canvas is shared beyond this test, so its background is put back; the finished picture
    // keeps the blue.
    Canvas::GetInstance().SetBackground(0);
    EXPECT_EQ(At(5, 5), Graphics::BLUE);
}

TEST_F(PictureTest, AThinLineIsScaledFromItsStart) {
    Draw(Output::Screen, [](Graphics& g) {
        g.PushMatrix(Matrix::Scale(2, 2));
        // Doubled from its start, the line runs from x 50 to x 30. Scaled from the origin it would
        // lie between 100 and 80, and neither check would hold.
        g.DrawLine(50, 10, 40, 10, 1, Graphics::RED);
    });
    EXPECT_EQ(At(30, 10), Graphics::RED);
    EXPECT_EQ(At(53, 10), Graphics::BLACK);
}

TEST_F(PictureTest, PlainImagesStayInAClipThatIsSwitchedOff) {
    const Ref<Image> image = MakeQuarters(20);
    Draw(Output::Screen, [&](Graphics& g) {
        g.SetClip(0, 0, 10, 10);
        g.SetClipEnable(false);
        g.DrawImage(image, 0, 0);
        g.FillRect(50, 50, 2, 2, Graphics::RED);
        g.PushMatrix();  // no longer plain
        g.DrawImage(image, 60, 60);
        g.PopMatrix();
    });
    // The first image is still cut to 10 by 10 although the clip is off, the rectangle outside the
    // clip appears in full with 4 pixels, and the image under a pushed matrix shows its whole 20
    // by 20.
    EXPECT_EQ(Count(), 100 + 4 + 400);
}

TEST_F(PictureTest, DarkeningTheScreenLeavesTheColourBlack) {
    Graphics g;
    g.SetColor(Graphics::RED);
    // Screen changes the current colour as a side effect, so code that draws afterwards must set
    // its own again.
    g.Screen(10, 10);
    EXPECT_EQ(g.GetColor(), Graphics::BLACK);
}

TEST_P(Shapes, AnArcWithoutWidthIsAHairlineOnTheScreenAlone) {
    Draw([](G& g) {
        g.SetColor(G::WHITE);
        g.DrawArc(10, 10, 40, 40, 0, 360, 0);
    });
    // A hairline circle of radius 20 has about 4 * 1.414 * 20 = 113 pixels. Other outputs may show
    // at most 8.
    EXPECT_NEAR(Count(), GetParam() == Output::Screen ? 113 : 0, 8);
}

}  // namespace tarvex
