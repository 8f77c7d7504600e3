/*
 * Checks how images reach the screen: flipped, cut, scaled, cropped, blended, read from an atlas,
 * put together from pieces, cut into slices and repeated. The tests of the Images fixture run once
 * for each kind of output, and all kinds must give the same pixels. Most draw a picture with four
 * differently coloured quarters, so the colours show where its parts went, and Count tells how
 * much was painted. The sums in the expected counts name the boxes they are made of.
 */
#include "base/resources/ImageAtlas.h"
#include "host/Assets.h"
#include "host/Files.h"
#include "tests/base/graphics/Picture.h"
#include "tests/support/TempFolder.h"

namespace tarvex {

using G = Graphics;

class Images : public PictureTest, public testing::WithParamInterface<Output> {
  protected:
    // Hides the Draw of the base class, so the tests needn't name the output they run with.
    template <class Paint>
    void Draw(Paint paint) {
        PictureTest::Draw(GetParam(), paint);
    }
    /// The colours of the quarters of a box, clockwise from the top left.
    std::array<int, 4> Quarters(int x, int y, int size) const {
        // Reads well inside the quarters, so edges can't disturb the result: a size of 16 is read
        // at 4 and 12.
        const int near = size / 4, far = size * 3 / 4;
        return {At(x + near, y + near), At(x + far, y + near), At(x + far, y + far), At(x + near, y + far)};
    }

    // Red, lime, blue and white, clockwise from the top left; all expected colours below go back
    // to this.
    const Ref<Image> image_ = MakeQuarters(16);
};
INSTANTIATE_TEST_SUITE_P(, Images, testing::ValuesIn(kOutputs));

using Colors = std::array<int, 4>;

TEST_P(Images, AreFlippedInPlace) {
    // Turning left brings lime from the top right to the top left. The box is the same for all
    // flips, so only the colours change places.
    const struct {
        int flip;
        Colors expected;
    } rows[] = {
        {G::FLIP_NONE, {G::RED, G::LIME, G::BLUE, G::WHITE}},
        {G::FLIP_HORIZONTAL, {G::LIME, G::RED, G::WHITE, G::BLUE}},
        {G::FLIP_VERTICAL, {G::WHITE, G::BLUE, G::LIME, G::RED}},
        {G::FLIP_ROTATE, {G::BLUE, G::WHITE, G::RED, G::LIME}},
        {G::FLIP_ROTATE_LEFT, {G::LIME, G::BLUE, G::WHITE, G::RED}},
        {G::FLIP_ROTATE_RIGHT, {G::WHITE, G::RED, G::LIME, G::BLUE}},
    };
    for (const auto& row : rows) {
        Draw([&](G& g) {
            g.SetFlipMode(row.flip);
            g.DrawImage(image_, 20, 30);
        });
        EXPECT_EQ(Quarters(20, 30, 16), row.expected) << row.flip;
        EXPECT_EQ(Count(), 256);
    }
}

TEST_P(Images, AreCutAndScaled) {
    Draw([&](G& g) {
        g.DrawImage(image_, 10, 10, 8, 0, 8, 8);
        g.DrawScaledImage(image_, 40, 10, 32, 32, 0, 0, 16, 16);
    });
    // First and last pixel of the cut are both lime, so nothing of the neighbouring quarters gets
    // in.
    EXPECT_EQ(At(10, 10), G::LIME);
    EXPECT_EQ(At(17, 17), G::LIME);
    EXPECT_EQ(Quarters(40, 10, 32), (Colors{G::RED, G::LIME, G::BLUE, G::WHITE}));
    EXPECT_EQ(Count(), 64 + 1024);

    // Only 4 x 4 pixels of the picture lie behind 12, 12; they must show although 30 x 30 are
    // asked for.
    Draw([&](G& g) { g.DrawImage(image_, 10, 10, 12, 12, 30, 30); });  // past its edge
    EXPECT_EQ(At(11, 11), G::BLUE);
}

TEST_P(Images, AreCroppedByTheImageClip) {
    Draw([&](G& g) {
        // NAN leaves a side open. The image spans x from 20 to 36, so 4 columns are lost and 12 x
        // 16 remain.
        g.SetImageClip(24, NAN, 100, NAN);
        g.DrawImage(image_, 20, 30);
        g.FillRect(0, 0, 5, 5, G::WHITE);  // shapes aren't
    });
    EXPECT_EQ(Count(), 12 * 16 + 25);
    // Column 24 is still red: the image is cropped where it stands, not squeezed into the clip.
    EXPECT_EQ(At(24, 30), G::RED);
    EXPECT_EQ(At(35, 30), G::LIME);

    Draw([&](G& g) {
        g.SetImageClip(0, 0, 24, 100);
        // The crop applies to the screen and not to the source, so the 4 columns left over show
        // lime, which the flip brought to the left.
        g.SetFlipMode(G::FLIP_HORIZONTAL);
        g.DrawImage(image_, 20, 30);
    });
    EXPECT_EQ(Count(), 4 * 16);
    EXPECT_EQ(At(21, 31), G::LIME);

    Draw([&](G& g) {
        g.SetImageClip(0, 0, 10, 10);
        g.DrawImage(image_, 20, 30);
    });
    EXPECT_EQ(Count(), 0);
}

TEST_P(Images, AreLeftOutOutsideTheCulling) {
    Draw([&](G& g) {
        g.SetCulling(0, 0, 40, 40);
        g.DrawImage(image_, 60, 20);
        // Reaches from 30 to 46, across the edge at 40, and is still painted whole: culling drops
        // images but doesn't cut them.
        g.DrawImage(image_, 30, 20);
    });
    EXPECT_EQ(Count(), 256);
}

TEST_P(Images, AreTintedFadedAndGrey) {
    const auto draw = [&](auto change) {
        Draw([&](G& g) {
            change(g);
            g.DrawImage(image_, 0, 0);
        });
        return At(4, 4);  // the red quarter
    };
    // Allows 2 steps for each channel, as rounding may differ between outputs.
    const auto expect = [](int color, int r, int g, int b) {
        const auto c = G::GetColorElements(color);
        EXPECT_NEAR(c.R, r, 2);
        EXPECT_NEAR(c.G, g, 2);
        EXPECT_NEAR(c.B, b, 2);
    };
    // Alpha 0x80 mixes about half of the blue in: 255 - 128 = 127 red and 128 blue.
    expect(draw([](G& g) { g.SetBlendMode(G::BLEND_COLOR, 0x800000FF); }), 127, 0, 128);
    expect(draw([](G& g) { g.SetBlendMode(G::BLEND_LIGHT, static_cast<int>(0xFF808080)); }), 128, 0, 0);
    // Grey is the plain average of the channels: 255 / 3 = 85.
    expect(draw([](G& g) { g.SetBlendMode(G::BLEND_GRAYSCALE, 0); }), 85, 85, 85);
    expect(draw([](G& g) { g.SetRenderMode(G::OP_ADD, 64); }), 64, 0, 0);
    // With one ratio given, the ground keeps the rest: 64 of red over 255 - 64 = 191 of blue.
    expect(draw([](G& g) {
               g.FillRect(0, 0, 16, 16, G::BLUE);
               g.SetRenderMode(G::OP_ADD, 64);
           }),
           64, 0, 191);
    // Red is taken away from white, which leaves green and blue.
    expect(draw([](G& g) {
               g.FillRect(0, 0, 16, 16, G::WHITE);
               g.SetRenderMode(G::OP_SUB, 255);
           }),
           0, 255, 255);
}

TEST_P(Images, CoverWhatWasDrawnBefore) {
    // One half solid, one half clear, and a sheer one over both.
    const auto half = Image::CreateImage(2, 1, Image::Format::ARGB32);
    // Lime on the left, fully clear on the right.
    half->SetARGBPixels(0, 0, 2, 1, std::array{G::LIME, 0});
    const auto mixed = Image::CreateImage(2, 1, Image::Format::ARGB32);
    // Solid red on the left, white at about half alpha on the right.
    mixed->SetARGBPixels(0, 0, 2, 1, std::array{G::RED, static_cast<int>(0x80FFFFFF)});
    Draw([&](G& g) {
        g.DrawScaledImage(mixed, 0, 0, 20, 10, 0, 0, 2, 1);
        g.DrawScaledImage(half, 0, 0, 20, 10, 0, 0, 2, 1);
        g.DrawScaledImage(mixed, 0, 20, 20, 10, 0, 0, 2, 1);
        g.FillRect(0, 20, 20, 10, static_cast<int>(0x800000FF));
    });
    // Lime covers the red, while the clear half leaves the sheer white, 128 on black, as it was.
    EXPECT_EQ(At(4, 4), G::LIME);
    EXPECT_NEAR(At(15, 4) & 0xFF, 128, 2);
    EXPECT_NEAR(At(4, 24) & 0xFF, 128, 2);
    EXPECT_NEAR(At(4, 24) >> 16 & 0xFF, 127, 2);
    // The sheer blue lies over the sheer white: 128 * 127 / 255 + 128 is about 191.
    EXPECT_NEAR(At(15, 24) & 0xFF, 191, 2);
}

TEST_P(Images, AreReadFromAnAtlas) {
    const auto atlas = ImageAtlas::CreateImageAtlas(0, 64, 64, Image::Format::ARGB32, Image::Filter::Point);
    const auto wide = MakeQuarters(64), first = MakeQuarters(30);
    // Takes the full width of the atlas, and the next image sits to the left, so image_ gets a
    // place away from both edges. At 0, 0 a forgotten offset would go unnoticed.
    wide->Resize(64, 20);
    atlas->ImageToAtlas(*wide);
    atlas->ImageToAtlas(*first);
    const AtlasRegion& region = atlas->ImageToAtlas(*image_);
    ASSERT_TRUE(region.X > 0 && region.Y > 0);
    // Repaints the place in the atlas only, so fuchsia on the screen proves that the pixels come
    // from there and not from a texture of the image's own.
    atlas->GetImage()->Clear(region.X, region.Y, 16, 16, G::FUCHSIA);
    Draw([&](G& g) { g.DrawImage(image_, 5, 5); });
    EXPECT_EQ(Quarters(5, 5, 16), (Colors{G::FUCHSIA, G::FUCHSIA, G::FUCHSIA, G::FUCHSIA}));
    EXPECT_EQ(Count(), 256);
}

TEST_P(Images, AreDrawnInTheirLogicalSize) {
    const auto dense = MakeQuarters(32);
    // 32 x 32 pixels count as 16 x 16. Source boxes are logical too, so 8, 0 with 8 x 8 is the
    // whole lime quarter.
    dense->SetStandardResolution(16, 16);
    Draw([&](G& g) {
        g.DrawImage(dense, 0, 0);
        g.DrawImage(dense, 40, 0, 8, 0, 8, 8);
    });
    EXPECT_EQ(Quarters(0, 0, 16), (Colors{G::RED, G::LIME, G::BLUE, G::WHITE}));
    EXPECT_EQ(At(41, 1), G::LIME);
    EXPECT_EQ(Count(), 256 + 64);
}

TEST_P(Images, HaveTheirPiecesFromTheFirstDrawOn) {
    const support::TempFolder folder;
    const auto package = [&](const char* name, const Bytes& data) {
        host::files::Write((folder.Path() / "Data" / name).string(), data);
    };
    package("a.png", host::images::EncodePng({16, 16, std::vector<host::Pixel>(256, {255, 0, 0, 255})}));
    // A block of 16 x 16 that shows 8 x 8 pixels of the picture itself
    package("a.opt", Bytes{16, 16, 1, 1, 1, 0xFF, 0xFF, 0, 0, 0, 0, 0, 8, 0, 8, 0, 8, 0, 8});
    host::assets::Open(folder.Path().string());
    // The image is made from its name alone and drawn at once. 256 pixels would mean that the
    // first draw came before its pieces were known.
    Draw([image = Make<Image>(Text(u"a.png"))](G& g) { g.DrawImage(image, 0, 0, 0, 0, 16, 16); });
    EXPECT_EQ(Count(), 64);
}

TEST_P(Images, AreMadeUpOfPieces) {
    const auto whole = Make<Image>();
    // Its own single pixel plays no part; the size comes from the grid, 2 blocks of 16 side by
    // side.
    whole->CreateImage(1, 1);
    auto grid = std::make_shared<ImagePieces>();
    grid->widthNum = 2;
    grid->heightNum = 1;
    grid->blockWidth = grid->blockHeight = 16;
    grid->pieces.resize(2);
    grid->pieces[0] = {.image = image_, .SrcWidth = 16, .SrcHeight = 16};
    // Only the blue quarter, set 4, 4 into the second block. On the screen it starts at 10 + 16 +
    // 4 = 30, 10 + 4 = 14 and ends at 37, 21.
    grid->pieces[1] = {.image = image_, .X = 4, .Y = 4, .SrcX = 8, .SrcY = 8, .SrcWidth = 8, .SrcHeight = 8};
    whole->SetOptimize(grid);
    Draw([&](G& g) { g.DrawImage(whole, 10, 10); });
    EXPECT_EQ(Quarters(10, 10, 16), (Colors{G::RED, G::LIME, G::BLUE, G::WHITE}));
    EXPECT_EQ(At(30, 14), G::BLUE);
    EXPECT_EQ(At(37, 21), G::BLUE);
    EXPECT_EQ(Count(), 256 + 64);

    Draw([&](G& g) {
        g.SetFlipMode(G::FLIP_HORIZONTAL);
        g.DrawImage(whole, 10, 10);
    });
    // The whole of 32 x 16 is mirrored, not block by block: the first block moves to 10 + 16 = 26,
    // and the blue piece to 10 + 32 - 28 = 14.
    EXPECT_EQ(Quarters(26, 10, 16), (Colors{G::LIME, G::RED, G::WHITE, G::BLUE}));
    EXPECT_EQ(At(14, 14), G::BLUE);
    Draw([&](G& g) {
        g.PushMatrix(Matrix::Scale(2, 2));
        g.DrawImage(whole, 10, 10);
        g.PopMatrix();
    });
    EXPECT_EQ(Quarters(10, 10, 32), (Colors{G::RED, G::LIME, G::BLUE, G::WHITE}));
    // The matrix scales about the draw position, so the blue piece starts at 10 + 2 * 20 = 50, 10
    // + 2 * 4 = 18.
    EXPECT_EQ(At(51, 19), G::BLUE);
    EXPECT_EQ(Count(), 4 * (256 + 64));
}

TEST_P(Images, AreCutIntoSlices) {
    // Angles start at the right and run against the clock, so 0 to 90 is the top right quarter, 64
    // of 256 pixels. A negative arc runs back: 90 and -90 give the same slice. An arc as small as
    // 0.05 paints nothing.
    const struct {
        float start, arc;
        int count;
        Colors quarters;
    } rows[] = {
        {0, 90, 64, {G::BLACK, G::LIME, G::BLACK, G::BLACK}},
        {90, -90, 64, {G::BLACK, G::LIME, G::BLACK, G::BLACK}},
        {-90, 180, 128, {G::BLACK, G::LIME, G::BLUE, G::BLACK}},
        {30, 360, 256, {G::RED, G::LIME, G::BLUE, G::WHITE}},
        {0, 0.05f, 0, {G::BLACK, G::BLACK, G::BLACK, G::BLACK}},
    };
    for (const auto& row : rows) {
        Draw([&](G& g) {
            g.PushImageExpand(0);
            g.DrawImageArc(image_, 20, 20, row.start, row.arc);
        });
        EXPECT_EQ(Quarters(20, 20, 16), row.quarters) << row.start;
        EXPECT_NEAR(Count(), row.count, 2) << row.start;
    }
}

TEST_P(Images, Repeat) {
    const auto atlas = ImageAtlas::CreateImageAtlas(0, 64, 64, Image::Format::ARGB32, Image::Filter::Point);
    for (const bool isInAtlas : {false, true}) {
        // Stays in the atlas from here on, so the run without it has to come first. Inside an
        // atlas the repeat must wrap at the edges of the image and not at those of the texture.
        if (isInAtlas) atlas->ImageToAtlas(*image_);
        // Starts 8 columns into the image, so lime comes before red, and the pattern begins again
        // after 16.
        Draw([&](G& g) { g.DrawImageRepeat(image_, 0, 0, 8, 0, 32, 16); });
        EXPECT_EQ(Quarters(0, 0, 16), (Colors{G::LIME, G::RED, G::WHITE, G::BLUE}));
        EXPECT_EQ(Quarters(16, 0, 16), (Colors{G::LIME, G::RED, G::WHITE, G::BLUE}));
    }
}

TEST_F(PictureTest, TasksFollowTheirImageOnTheScreen) {
    struct Balloon : ImageTasks::Balloon {
        void Draw(Graphics&, float x, float y, float scale) override { drawn = {x, y, scale}; }
        void AddMask(int, int, int, int) override {}
        std::array<float, 3> drawn{};
    };
    struct Touch : ImageTasks::Touch {
        void Register(float dx, float dy) override { corner = {dx, dy}; }
        std::array<float, 2> corner{};
    };
    const auto image = MakeQuarters(20);
    const auto balloon = Make<Balloon>();
    balloon->X = balloon->Y = 10;
    image->Tasks.balloons.push_back(balloon);
    const auto touch = Make<Touch>();
    image->Tasks.touches.push_back(touch);

    Draw(Output::Target, [&](G& g) { g.DrawImage(image, 5, 5); });
    // Painting into another target must not set off the tasks; they are meant for the screen.
    EXPECT_EQ(balloon->drawn[2], 0);
    Draw(Output::Screen, [&](G& g) { g.DrawScaledImage(image, 50, 0, 30, 30, 5, 5, 15, 15); });
    // 30 pixels show 15 of the source, a scale of 2, so the balloon at 10, 10 lands at 50 + (10 -
    // 5) * 2 = 60 and 0 + (10 - 5) * 2 = 10.
    EXPECT_EQ(balloon->drawn, (std::array<float, 3>{60, 10, 2}));
    // The touch area gets the source offset without the scale: 50 - 5 = 45 and 0 - 5 = -5.
    EXPECT_EQ(touch->corner, (std::array<float, 2>{45, -5}));
}

TEST_P(Images, MissingOnesDrawNothing) {
    Draw([](G& g) {
        g.DrawImage(nullptr, 0, 0);
        g.DrawScaledImage(nullptr, 0, 0, 5, 5, 0, 0, 5, 5);
        g.DrawImageArc(nullptr, 0, 0, 0, 90);
        // An image without pixels is passed over just like a null one.
        g.DrawImage(Make<Image>(), 0, 0);
    });
    EXPECT_EQ(Count(), 0);
}

}  // namespace tarvex
