/*
 * Draws small figures into an offscreen target and reads pixels back to pin down blending,
 * clipping, depth, texture and copying rules. The fixture makes a 16 by 16 target current for each
 * of its tests, and reading a pixel also forces draws that are still waiting to be carried out.
 * Rows count from the bottom everywhere. Several tests draw the same thing in two ways, one of
 * which may take a shortcut, and demand equal pixels. Textures and extra targets are destroyed by
 * the test that made them, after the target has been switched back.
 */
#include "host/Gpu.h"

#include <gmock/gmock.h>

#include <stdexcept>

#include "host/sdl/Screen.h"

namespace host::gpu {
namespace {

// Allows a difference of one per channel, since values such as 127.5 may be rounded either way by
// the graphics driver.
MATCHER_P(Near, expected, "") {
    const auto near = [](int a, int b) { return std::abs(a - b) <= 1; };
    *result_listener << "pixel " << int{arg.r} << " " << int{arg.g} << " " << int{arg.b} << " " << int{arg.a};
    return near(arg.r, expected.r) && near(arg.g, expected.g) && near(arg.b, expected.b) &&
           near(arg.a, expected.a);
}

constexpr Pixel kRed{255, 0, 0, 255}, kGreen{0, 255, 0, 255}, kBlue{0, 0, 255, 255},
    kWhite{255, 255, 255, 255};
constexpr Pixel kNothing{};

class GpuTest : public testing::Test {
  protected:
    // The member initializer of the target runs before this body, so the target exists by the time
    // it is made current.
    GpuTest() { SetTarget(target_); }
    ~GpuTest() override {
        // The target must not be current any more when it is destroyed.
        SetTarget(kScreen);
        Destroy(target_);
    }

    Pixel At(int x, int y) const { return ReadPixels(target_, {x, y, 1, 1}).pixels[0]; }

    // Four pixels: red and green below, blue and white above.
    static TextureId MakePicture() {
        return CreateTexture(Bitmap{2, 2, {kRed, kGreen, kBlue, kWhite}}, Filter::Point);
    }

    // Tests read untouched pixels as zero without clearing first, so they rely on a new target
    // starting out transparent black.
    TextureId target_ = CreateTarget(16, 16);
};

TEST_F(GpuTest, BlendsAsDocumented) {
    // Half alpha makes the sums easy to follow. Normal gives red 1 * 0.5 + 0.2 * 0.5 = 0.6, or
    // 153; Add gives 0.2 + 0.5 = 0.7, or 179; Subtract gives 0.2 - 0.5, held at 0; ScaleTarget
    // halves the old colour, 0.2 to 0.1, or 26. Over an opaque target the alpha stays 255 in all
    // of these but Off, which stores the source as it is.
    const Color source{1, 0.5f, 0, 0.5f};
    const struct {
        Blend blend;
        Color before;
        Pixel after;
    } cases[] = {
        {Blend::Off, {0.2f, 0.4f, 0.6f, 1}, {255, 128, 0, 128}},
        {Blend::Normal, {0.2f, 0.4f, 0.6f, 1}, {153, 115, 77, 255}},
        {Blend::Normal, {0, 0, 0, 0}, {128, 64, 0, 128}},
        {Blend::Add, {0.2f, 0.4f, 0.6f, 1}, {179, 166, 153, 255}},
        {Blend::Subtract, {0.2f, 0.4f, 0.6f, 1}, {0, 38, 153, 255}},
        {Blend::ScaleTarget, {0.2f, 0.4f, 0.6f, 1}, {26, 51, 77, 255}},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(static_cast<int>(row.blend));
        Clear({.color = true}, row.before);
        DrawRect({.blend = row.blend}, {0, 0, 16, 16}, source);
        EXPECT_THAT(At(8, 8), Near(row.after));
    }
}

TEST_F(GpuTest, PicturesStandUpright) {
    const TextureId picture = MakePicture();
    // The picture is enlarged four times, so its first pixel covers columns 2 to 5 and rows 4 to
    // 7. The last two checks look just left of it and just below it.
    DrawRect({.texture = picture}, {2, 4, 8, 8});
    EXPECT_EQ(At(3, 5), kRed);
    EXPECT_EQ(At(8, 5), kGreen);
    EXPECT_EQ(At(3, 10), kBlue);
    EXPECT_EQ(At(8, 10), kWhite);
    EXPECT_EQ(At(1, 5), kNothing);
    EXPECT_EQ(At(3, 3), kNothing);

    DrawRect({.texture = picture}, {8, 0, -8, 8});  // flipped, and seen from behind
    EXPECT_EQ(At(1, 1), kGreen);
    EXPECT_EQ(At(6, 1), kRed);
    Destroy(picture);
}

TEST_F(GpuTest, MatrixMovesAndTurns) {
    // A quarter turn to the left around (0, 0), then to the right by 10.
    const Matrix turn{{0, -1, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}};
    // The right factor is applied first: (3, 1) turns to (-1, 3) and then moves to (9, 3). The 8
    // by 2 rectangle drawn below therefore ends up standing, over columns 8 and 9 and rows 0 to 7.
    const Matrix matrix = Matrix::Translation(10, 0, 0) * turn;
    EXPECT_THAT(matrix.Apply(3, 1, 0), testing::ElementsAre(9, 3, 0));
    const Vertex corners[] = {
        {0, 0, 0, 0, 0, {}}, {8, 0, 0, 0, 0, {}}, {8, 2, 0, 0, 0, {}}, {0, 2, 0, 0, 0, {}}};
    Draw({}, Primitive::Quads, corners, {}, matrix);
    EXPECT_EQ(At(9, 7), kWhite);
    EXPECT_EQ(At(7, 7), kNothing);
    EXPECT_EQ(At(9, 8), kNothing);
}

TEST_F(GpuTest, FiguresInTheStencilClip) {
    // Add marks the square from 2 to 14 and Cut takes the square from 6 to 10 out again, which
    // leaves a ring. Green then lands at (3, 8) in the ring, but neither at (1, 8) outside it nor
    // at (8, 8) in the hole.
    DrawRect({.stencil = Stencil::Add}, {2, 2, 12, 12});
    DrawRect({.stencil = Stencil::Cut}, {6, 6, 4, 4});
    EXPECT_EQ(At(3, 3), kNothing) << "a figure itself is invisible";
    DrawRect({.stencil = Stencil::Inside}, {0, 0, 16, 16}, {0, 1, 0, 1});
    EXPECT_EQ(At(1, 8), kNothing);
    EXPECT_EQ(At(3, 8), kGreen);
    EXPECT_EQ(At(8, 8), kNothing);
    // With the stencil empty nothing counts as inside, so the red rectangle leaves the green ring
    // as it was.
    Clear({.stencil = true});
    DrawRect({.stencil = Stencil::Inside}, {0, 0, 16, 16}, {1, 0, 0, 1});
    EXPECT_EQ(At(3, 8), kGreen);
}

TEST_F(GpuTest, ScissorCountsFromTheBottom) {
    // Width and height are 4 and 2, so column 3 and row 1 are the last ones drawn.
    DrawRect({.scissor = Rect{0, 0, 4, 2}}, {0, 0, 16, 16});
    EXPECT_EQ(At(3, 1), kWhite);
    EXPECT_EQ(At(3, 2), kNothing);
    EXPECT_EQ(At(4, 1), kNothing);
    Clear({.color = true}, {0, 0, 1, 1});
    EXPECT_EQ(At(15, 15), kBlue) << "clearing takes no notice of it";
}

TEST_F(GpuTest, SmallerDepthIsInFront) {
    const State state{.depthTest = DepthTest::LessEqual, .depthWrite = true, .depth = kLayerDepth};
    const auto draw = [&](float z, const Color& color) {
        const Vertex corners[] = {{0, 0, z, 0, 0, color}, {16, 0, z, 0, 0, color}, {16, 16, z, 0, 0, color}};
        Draw(state, Primitive::Triangles, corners);
    };
    // Floats of this size are 0.125 apart, so adding or taking away 0.1575 moves z by exactly one
    // representable step. The depth buffer and the mapping into it must keep that difference, or
    // the order of close layers would be lost.
    draw(1498976, {1, 0, 0, 1});
    draw(1498976 + 0.1575f, {0, 1, 0, 1});
    EXPECT_EQ(At(12, 4), kRed) << "one step behind";
    draw(1498976 - 0.1575f, {0, 1, 0, 1});
    EXPECT_EQ(At(12, 4), kGreen) << "one step in front";
    // A z below the range is held at the near limit instead of being clipped away. The next draw
    // at 0 gets the same depth and still passes, because LessEqual accepts equality.
    draw(-500, {0, 0, 1, 1});
    EXPECT_EQ(At(12, 4), kBlue) << "nearer than the range, and still there";
    draw(0, {1, 0, 0, 1});
    EXPECT_EQ(At(12, 4), kRed) << "at the limit the later one wins";
}

TEST_F(GpuTest, ColoursOfATexture) {
    // The vertex colour is half grey, so it shows at once where it is used: 90 * 0.5 = 45. Grey is
    // the plain mean, (90 + 150 + 210) / 3 = 150, where a weighted brightness would be nearer 139.
    // The tint's alpha says how far to go towards it: 90 * 0.5 + 255 * 0.5 = 172.5, and the
    // texture's own alpha is kept.
    const TextureId texture = CreateTexture(Bitmap{1, 1, {{90, 150, 210, 255}}});
    const struct {
        const char* what;
        State state;
        Pixel pixel;
    } cases[] = {
        {"times the vertex colour", {}, {45, 75, 105, 255}},
        {"as it is", {.vertexColors = false}, {90, 150, 210, 255}},
        {"grey", {.vertexColors = false, .gray = true}, {150, 150, 150, 255}},
        {"tinted", {.vertexColors = false, .tint = {1, 0, 0, 0.5f}}, {173, 75, 105, 255}},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.what);
        State state = row.state;
        state.texture = texture;
        DrawRect(state, {0, 0, 16, 16}, {0.5f, 0.5f, 0.5f, 1});
        EXPECT_THAT(At(8, 8), Near(row.pixel));
    }
    Destroy(texture);
}

TEST_F(GpuTest, AlphaTestSplitsAPicture) {
    // The alphas sit on both sides of the two limits: Visible begins at 3 and Solid at 253.
    const TextureId texture = CreateTexture(
        Bitmap{4, 1, {{255, 0, 0, 2}, {255, 0, 0, 3}, {255, 0, 0, 252}, {255, 0, 0, 253}}}, Filter::Point);
    const auto drawn = [&](AlphaTest test) {
        Clear({.color = true}, {0, 0, 0, 0});
        // Without blending, a pixel that passes keeps its full red even at alpha 2, so the columns
        // tell about the alpha test alone.
        DrawRect({.texture = texture, .blend = Blend::Off, .alphaTest = test}, {0, 0, 4, 1});
        std::string columns;
        for (int x = 0; x < 4; x++)
            columns += At(x, 0).r ? 'x' : '.';
        return columns;
    };
    EXPECT_EQ(drawn(AlphaTest::Off), "xxxx");
    EXPECT_EQ(drawn(AlphaTest::Visible), ".xxx");
    EXPECT_EQ(drawn(AlphaTest::Solid), "...x");
    // Sheer takes exactly what Solid leaves, even the pixel that Visible drops, so drawing with
    // both covers every pixel once.
    EXPECT_EQ(drawn(AlphaTest::Sheer), "xxx.");
    Destroy(texture);
}

TEST_F(GpuTest, TargetsAreDrawnLikePictures) {
    const TextureId inner = CreateTarget(8, 8, Format::Rgb565);
    SetTarget(inner);
    Clear({.color = true}, {0, 0, 0, 0});
    DrawRect({}, {0, 4, 8, 4}, {1, 0, 0, 1});
    // The inner target has to stop being the current one before it is used as a texture.
    SetTarget(target_);
    DrawRect({.texture = inner}, {0, 0, 8, 8});
    EXPECT_EQ(At(4, 6), kRed);
    EXPECT_EQ(At(4, 2), (Pixel{0, 0, 0, 255})) << "a format without alpha is opaque";
    EXPECT_EQ(ReadPixels(inner, {0, 0, 1, 1}).pixels[0].a, 255);

    // The copy stretches 8 by 8 over the whole 16 by 16 target, so the red upper half now reaches
    // the right edge, which the draw before it didn't touch.
    Blit(inner, target_);
    EXPECT_EQ(At(15, 15), kRed);
    EXPECT_EQ(At(15, 1).r, 0);
    Destroy(inner);
    EXPECT_THROW(SetTarget(inner), std::invalid_argument);
}

TEST_F(GpuTest, ATargetLooksTheSameWhetherItIsDrawnOrCopied) {
    // Every pixel gets its own shade, so a shift by a single row or column shows. All are opaque,
    // so the Visible test drops none of them and the two ways of drawing may be compared.
    const TextureId source = CreateTarget(8, 8, Format::Argb32, Filter::Point);
    SetTarget(source);
    for (int i = 0; i < 64; i++) {
        const auto shade = static_cast<float>(i) / 64;
        DrawRect({}, {static_cast<float>(i % 8), static_cast<float>(i / 8), 1, 1},
                 {shade, 1 - shade, 0.5f, 1});
    }
    SetTarget(target_);
    // An empty part means the whole picture. In the second case 0.625 * 8 = 5 by 0.375 * 8 = 3
    // source pixels go to a place of 5.4 by 3.4, near enough to their own size to tempt a plain
    // copy. In the fourth the scale is exactly one, but 1.25 * 8 = 10 columns are asked of a
    // source that has 8.
    const struct {
        const char* what;
        RectF place, part;
        Rect scissor;
    } cases[] = {
        {"whole", {3, 5, 8, 8}, {}, {0, 0, 16, 16}},
        {"a part, a touch too large",
         {1.8f, 0.8f, 5.4f, 3.4f},
         {0.25f, 0.5f, 0.625f, 0.375f},
         {0, 0, 16, 16}},
        {"clipped", {-2, 4, 8, 8}, {}, {0, 6, 5, 20}},
        {"beyond its edge", {2, 2, 10, 8}, {0, 0, 1.25f, 1}, {0, 0, 16, 16}},
        {"flipped", {10, 2, -8, 8}, {}, {0, 0, 16, 16}},
        {"upside down", {2, 10, 8, -8}, {}, {0, 0, 16, 16}},
        {"stretched", {0, 0, 12, 8}, {}, {0, 0, 16, 16}},
        {"between the pixels", {2.5f, 2, 8, 8}, {}, {0, 0, 16, 16}},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.what);
        const auto draw = [&](AlphaTest test) {
            Clear({.color = true}, {0, 0, 0, 1});
            DrawRect({.texture = source, .blend = Blend::Off, .alphaTest = test, .scissor = row.scissor},
                     row.place, {}, row.part);
            return ReadPixels(target_, {0, 0, 16, 16}).pixels;
        };
        EXPECT_EQ(draw(AlphaTest::Off), draw(AlphaTest::Visible));  // what is tested has to be drawn
    }
    Destroy(source);
}

TEST_F(GpuTest, BlitTakesTheMeanOfItsTaps) {
    const TextureId picture = MakePicture();
    // Tap offsets count in source pixels. The centre of target pixel 4 lies at 4.5 / 16 * 2 = 0.56
    // in the source; one less falls off the edge and is held at pixel 0, one more reaches pixel 1.
    // Red, blue, white and green then average to 127.5 per colour channel.
    const Tap taps[] = {{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
    Blit(picture, target_, taps);
    // From the middle of the bottom left quarter the taps reach all four pixels, or the nearest edge.
    EXPECT_THAT(At(4, 4), Near(Pixel{128, 128, 128, 255}));
    Destroy(picture);
}

TEST_F(GpuTest, EachDrawSeesThePictureAsItWas) {
    const TextureId texture = CreateTexture(Bitmap{1, 1, {kRed}});
    DrawRect({.texture = texture}, {0, 0, 8, 16});
    // This changes the copy in memory; draws go on using the old picture until Apply.
    Pixels(texture)[0] = kGreen;
    DrawRect({.texture = texture}, {8, 0, 4, 16});
    EXPECT_EQ(At(9, 0), kRed) << "not applied yet";
    Apply(texture);
    DrawRect({.texture = texture}, {12, 0, 4, 16});
    EXPECT_EQ(At(1, 0), kRed);
    EXPECT_EQ(At(13, 0), kGreen);

    // No pixel is read between this draw and the destruction of its texture, so the draw may still
    // be waiting. It must come out green all the same, not blue from the texture created next.
    DrawRect({.texture = texture}, {0, 0, 4, 16});
    Destroy(texture);
    const TextureId next = CreateTexture(Bitmap{1, 1, {kBlue}});
    EXPECT_EQ(At(1, 0), kGreen);
    EXPECT_NE(next, texture);
    EXPECT_FALSE(IsAlive(texture));
    // A dead id is no error when drawing: the rectangle comes out untextured, in its own white.
    // Ids aren't handed out again at once, or this would show the new picture.
    DrawRect({.texture = texture}, {0, 0, 4, 16});
    EXPECT_EQ(At(1, 0), kWhite);
    Destroy(next);
}

TEST_F(GpuTest, JoinsNeighboursAndRecordsEach) {
    std::vector<Record> records;
    SetRecorder(&records);
    const int before = DrawCalls();
    for (int i = 0; i < 10; i++)
        DrawRect({}, {static_cast<float>(i), 0, 1, 1});
    DrawRect({.blend = Blend::Add}, {0, 0, 1, 1});
    // Reading a pixel sends off what has been gathered, so the count below is complete.
    At(0, 0);
    // The recorder points at a local vector and has to be taken away before that goes out of
    // scope.
    SetRecorder(nullptr);
    // Ten rectangles with equal state become one call and the change of blend starts a second,
    // while the recorder still gets all eleven as they were issued.
    EXPECT_EQ(DrawCalls() - before, 2);
    ASSERT_EQ(records.size(), 11u);
    EXPECT_EQ(records[3].vertices[0].x, 3);
    EXPECT_EQ(records[10].state.blend, Blend::Add);
    EXPECT_EQ(records[10].target, target_);
}

TEST_F(GpuTest, QuadsJoinWhateverTheirTranslationsAndThoseBesideTheTargetBreakNothing) {
    const auto draw = [](const State& state, float x, float y) {
        // The corners lie around 100 and the translation brings them back, so quads with different
        // matrices can share a call only if their corners are moved before joining.
        const Vertex square[] = {{100, 100}, {104, 100}, {104, 104}, {100, 104}};
        Draw(state, Primitive::Quads, square, {}, Matrix::Translation(x - 100, y - 100, 0));
    };
    const int before = DrawCalls();
    draw({}, -3, -3);
    // These four lie wholly outside the target and use another blend. If they weren't left out
    // they would split the run into three calls, where a single one is expected.
    for (const auto& [x, y] : {std::pair{-5.0f, 6.0f}, {17, 6}, {6, -5}, {6, 17}})
        draw({.blend = Blend::Add}, x, y);
    draw({}, 15, 15);
    EXPECT_EQ(At(0, 0), kWhite);
    EXPECT_EQ(At(1, 1), kNothing);
    EXPECT_EQ(At(15, 15), kWhite);
    EXPECT_EQ(DrawCalls() - before, 1);
}

TEST_F(GpuTest, WhatLiesAroundACoverIsDrawnOnce) {
    const auto draw = [&](const Rect& cover) {
        Clear({.color = true}, {0, 0, 0, 0});
        // A cover announces an area that something opaque will hide later, so draws may leave it
        // out. The result must equal the one drawn without a cover.
        SetCover(cover);
        // Adding a quarter makes mistakes visible: pieces that overlap around the cover come out
        // too bright, and gaps between them too dark.
        DrawRect({.blend = Blend::Add}, {1, 1, 14, 14}, {1, 1, 1, 0.25f});
        DrawRect({.blend = Blend::Add, .scissor = Rect{0, 0, 4, 4}}, {0, 0, 16, 16}, {1, 1, 1, 0.25f});
        // The cover has to be lifted before the covering rectangle is drawn, as that lies entirely
        // within it.
        SetCover({});
        DrawRect({}, {5, 4, 7, 6}, {0, 0, 1, 1});
        return ReadPixels(target_, {0, 0, 16, 16}).pixels;
    };
    EXPECT_EQ(draw({5, 4, 7, 6}), draw({}));
    // This cover hides the whole target, so the red below appears only if BeginFrame has dropped
    // it.
    SetCover({0, 0, 16, 16});
    BeginFrame();
    DrawRect({}, {0, 0, 16, 16}, {1, 0, 0, 1});
    EXPECT_EQ(At(8, 8), kRed) << "a cover lasts for a frame";
}

TEST_F(GpuTest, AMostlyClearPictureIsDrawnWhole) {
    constexpr int kSide = 64, kScale = 4;
    Bitmap bitmap{kSide, kSide, std::vector<Pixel>(kSide * kSide)};
    // The slope climbs to row 63 / 3 = 21.
    for (int i = 0; i < kSide; ++i)
        bitmap.At(i, i / 3) = kRed;  // a slope, and clear rows above it
    // Two corners in the top row stretch the bounds of the visible pixels to the full picture, so
    // merely trimming to those bounds would save nothing here and the clear rows between must be
    // handled correctly.
    bitmap.At(0, kSide - 1) = bitmap.At(kSide - 1, kSide - 1) = kGreen;
    const TextureId picture = CreateTexture(bitmap, Filter::Point);
    const TextureId wall = CreateTarget(kSide * kScale, kSide * kScale);
    // All pixels are either opaque or entirely zero and the wall starts at zero, so the three
    // blends must give the same result.
    for (const Blend blend : {Blend::Normal, Blend::Add, Blend::Off}) {
        for (const bool flipped : {false, true}) {
            SetTarget(wall);
            Clear({.color = true}, {0, 0, 0, 0});
            constexpr float kWidth = kSide * kScale;
            DrawRect({.texture = picture, .blend = blend},
                     {flipped ? kWidth : 0, 0, flipped ? -kWidth : kWidth, kWidth});
            const Bitmap seen = ReadPixels(wall, {0, 0, kSide * kScale, kSide * kScale});
            int wrong = 0;
            for (int y = 0; y < seen.height; ++y) {
                for (int x = 0; x < seen.width; ++x) {
                    const int column = x / kScale;
                    // When flipped, wall column 0 shows picture column 63.
                    wrong += seen.At(x, y) != bitmap.At(flipped ? kSide - 1 - column : column, y / kScale);
                }
            }
            EXPECT_EQ(wrong, 0) << static_cast<int>(blend) << flipped;
        }
    }
    const auto draw = [&](Blend blend, const RectF& part) {
        Clear({.color = true}, {0, 0, 0, 0});
        DrawRect({.texture = picture, .blend = blend}, {0, 0, kSide * kScale, kSide * kScale}, {}, part);
        return ReadPixels(wall, {0, 0, kSide * kScale, kSide * kScale}).pixels;
    };
    // The last part has negative sizes and reads the picture backwards in both directions.
    for (const RectF& part : {RectF{0.25f, 0, 0.5f, 1}, RectF{0, 0.125f, 1, 0.25f}, RectF{1, 1, -0.75f, -1}})
        EXPECT_EQ(draw(Blend::Normal, part), draw(Blend::Off, part)) << part.x << " " << part.y;
    // Index 2048 is column 0 of row 32, in the clear band. Whatever is remembered about clear
    // areas must be renewed by Apply, even for one pixel, or the blue would be skipped. On the
    // wall it covers rows 128 to 131.
    Pixels(picture)[kSide * kSide / 2] = kBlue;  // where nothing was
    Apply(picture, {0, kSide / 2, 1, 1});
    DrawRect({.texture = picture}, {0, 0, kSide * kScale, kSide * kScale});
    EXPECT_EQ(ReadPixels(wall, {1, kSide * kScale / 2 + 1, 1, 1}).pixels[0], kBlue);
    // The wall is still the current target and must be replaced before it is destroyed.
    SetTarget(target_);
    Destroy(wall);
    Destroy(picture);
}

TEST_F(GpuTest, PixelsComeBackAfterTheyWereGivenUp) {
    const TextureId picture = MakePicture();
    DrawRect({.texture = picture}, {0, 0, 16, 16});
    // A thousand frames without use are meant to be long enough for the copy in memory to be given
    // up.
    const auto wait = [] {
        for (int i = 0; i < 1000; ++i)
            BeginFrame();
    };
    wait();
    EXPECT_EQ(GetPixel(picture, 1, 0), (Color{0, 1, 0, 1}));
    wait();
    // Nothing has asked for the pixels since the second wait, so this Apply must not replace the
    // picture with emptiness. The white corner checked at the end shows that it survived.
    Apply(picture);
    Pixels(picture)[0] = kBlue;
    Apply(picture, {0, 0, 1, 1});
    DrawRect({.texture = picture}, {0, 0, 16, 16});
    EXPECT_EQ(At(1, 1), kBlue);
    EXPECT_EQ(At(15, 15), kWhite);
    Destroy(picture);
}

TEST_F(GpuTest, PartsAreReadAndWrittenWhereverThePixelsAre) {
    // Both rounds must behave alike, whether or not Prepare was called before the first draw.
    for (const bool prepared : {false, true}) {
        Clear({.color = true}, {0, 0, 0, 0});
        const TextureId picture = CreateTexture(4, 4, Format::Argb32, Filter::Point);
        if (prepared) Prepare(picture);
        DrawRect({.texture = picture}, {0, 0, 16, 16});
        const Pixel row[] = {kRed, kGreen};
        // Red goes to (1, 2) and green to (2, 2). Enlarged four times, they are found at (5, 9)
        // and (9, 9).
        WritePart(picture, {1, 2, 2, 1}, row);
        DrawRect({.texture = picture}, {0, 0, 16, 16});
        EXPECT_EQ(At(5, 9), kRed);
        EXPECT_EQ(At(9, 9), kGreen);
        EXPECT_EQ(At(5, 5), kNothing);
        EXPECT_THAT(ReadPart(picture, {2, 1, 1, 2}), testing::ElementsAre(Pixel{}, kGreen));
        EXPECT_EQ(GetPixel(picture, 1, 2), ToColor(kRed));
        EXPECT_EQ(Pixels(picture)[2 * 4 + 1], kRed);
        // Column 3 plus a width of 2 passes the edge at 4. The write after it would fit the
        // picture, but three pixels are wanted and the row holds two.
        EXPECT_THROW(ReadPart(picture, {3, 0, 2, 1}), std::out_of_range);
        EXPECT_THROW(WritePart(picture, {0, 0, 3, 1}, row), std::out_of_range);
        Destroy(picture);
    }
}

TEST_F(GpuTest, RefusesWhatIsWrong) {
    const Vertex corners[3] = {};
    const std::uint32_t indices[] = {0, 1, 3};
    EXPECT_THROW(Draw({}, Primitive::Triangles, corners, indices), std::out_of_range);
    EXPECT_ANY_THROW(CreateTexture(0, 5));
    EXPECT_ANY_THROW(CreateTexture(5, MaxSide() + 1));
    // A rectangle partly outside the target still gives a bitmap of the size asked for, 3 * 3
    // pixels, whereas a negative size gives an empty one.
    const Bitmap outside = ReadPixels(target_, {-1, 15, 3, 3});
    EXPECT_EQ(outside.pixels.size(), 9u);
    EXPECT_TRUE(ReadPixels(target_, {0, 0, -1, 5}).pixels.empty());
}

TEST(TextureTest, ReadsPixelsInMemory) {
    const TextureId texture = CreateTexture(Bitmap{2, 1, {kRed, kBlue}});
    // Coordinates outside the texture are held at the nearest edge.
    EXPECT_EQ(GetPixel(texture, -5, 9), ToColor(kRed));
    EXPECT_EQ(SampleBilinear(texture, 0, 0), ToColor(kRed));
    // The position is u times the width: 0.5 * 2 = 1 is exactly the second pixel, and 0.25 * 2 =
    // 0.5 lies halfway between the two.
    EXPECT_EQ(SampleBilinear(texture, 0.5f, 0), ToColor(kBlue)) << "no shift by half a pixel";
    EXPECT_EQ(SampleBilinear(texture, 0.25f, 0), (Color{0.5f, 0, 0.5f, 1}));
    EXPECT_EQ(SampleBilinear(texture, 1e30f, std::nanf("")), ToColor(kBlue));
    // Channels are held between 0 and 1, not-a-number becomes 0, and 0.5 is rounded up to 128.
    SetPixel(texture, 0, 0, {-1, 2, std::nanf(""), 0.5f});
    EXPECT_EQ(Pixels(texture)[0], (Pixel{0, 255, 0, 128}));
    // Resizing discards the old pixels and leaves zeros.
    Resize(texture, 3, 3);
    EXPECT_EQ(GetPixel(texture, 0, 0), (Color{0, 0, 0, 0}));
    Destroy(texture);

    const TextureId opaque = CreateTexture(1, 1, Format::Rgb24);
    SetPixel(opaque, 0, 0, {1, 1, 1, 0});
    EXPECT_EQ(GetPixel(opaque, 0, 0).a, 1);
    Destroy(opaque);
}

}  // namespace
}  // namespace host::gpu
