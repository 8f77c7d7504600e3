/*
 * Checks how images get and lose their textures, then their pixel access, scaling and
 * transparency, the reading of image file headers, and images put together from pieces. Many of
 * the images are lazy: they keep a source such as file bytes or a name and get a texture only when
 * used, so a test calls Use or CheckUse before it looks at pixels. The tests of expiry and budget
 * change static settings that images share, and put them back to 0 when they end. Patterns made
 * with a seed tell the pictures apart.
 */
#include "base/resources/ImageTransform.h"
#include "tests/base/resources/Fixture.h"

namespace tarvex {
namespace {

using host::gpu::TextureId;
using testing::ElementsAre;

class ImageTest : public ResourcesTest {
  protected:
    /// The frame ends without the images having been drawn.
    static void PassFrames(int frames) {
        // The counter moves before the sweep, so after n turns the last sweep sees an image that
        // was last used n frames ago.
        for (int i = 0; i < frames; i++) {
            Config::checkCount_++;
            Image::UnuseExpirationImages();
        }
    }
    // Asking for the texture does not make one, so expiry can be watched without bringing the
    // image back.
    static bool HasTexture(const Ref<Image>& image) { return image->GetImage() != TextureId::None; }
};

TEST_F(ImageTest, ExpiresAndComesBack) {
    Image::SetSourceImageValidateFrames(10);
    // The limit is static and would carry over into the next test.
    const Finally reset([] { Image::SetSourceImageValidateFrames(0); });
    Package("Data/a.png", MakePng(5, 7, 2));
    OpenPackaged();

    const Ref<Image> kept = Make<Image>(MakePng(12, 8)), packaged = Make<Image>(u"a.png");
    EXPECT_EQ(kept->GetWidth(), 12);
    // Before its first use the packaged image reports 240 and not the 5 of its file, while the one
    // made from bytes already knows its real width.
    EXPECT_EQ(packaged->GetWidth(), 240);
    // The second round starts with both textures gone, so its CheckUse has to build them again
    // from the bytes and from the package.
    for (int round = 0; round < 2; round++) {
        kept->CheckUse();
        packaged->CheckUse();
        EXPECT_TRUE(HasPattern(*kept, 12, 8, 1));
        EXPECT_TRUE(HasPattern(*packaged, 5, 7, 2));
        // With a limit of 10, a texture last used 10 frames ago still stands; the one frame more
        // that follows makes it 11 and drops it.
        PassFrames(10);
        EXPECT_TRUE(HasTexture(kept) && HasTexture(packaged));
        PassFrames(1);
        EXPECT_FALSE(HasTexture(kept) || HasTexture(packaged));
        // The size outlives the texture.
        EXPECT_EQ(kept->GetWidth(), 12);
    }
}

TEST_F(ImageTest, ExpiresByItsOwnRules) {
    Image::SetSourceImageValidateFrames(10);
    const Finally reset([] { Image::SetSourceImageValidateFrames(0); });
    // An image made from bytes has no texture until it is used, and without one the rows that
    // expect a texture from frame 1 would fail.
    const auto usable = [](Ref<Image> image) {
        image->CheckUse();
        return image;
    };
    const struct {
        const char* name;
        Ref<Image> image;
        // 0 keeps the texture for good, -1 follows the shared limit of 10, and a positive n drops
        // it in frame n + 1. With no value SetExpiration is not called, which shows what the image
        // does by default.
        std::optional<int> expiration;  // frames; none: not told anything
        int after;                      // frames until the texture goes; 0 never
        // Loaded and painted images that are allowed to go are disposed along with their texture,
        // while the one that keeps its source bytes only loses the texture.
        bool disposed;                  // and the image with it
    } rows[] = {
        {"never", usable(Make<Image>(MakePng(4, 4))), 0, 0, false},
        {"as all", usable(Make<Image>(MakePng(4, 4))), -1, 11, false},
        {"decoded", Image::Load(MakePng(4, 4)), std::nullopt, 0, false},
        {"decoded, may go", Image::Load(MakePng(4, 4)), 40, 41, true},
        {"painted", Image::CreateImage(4, 4), std::nullopt, 0, false},
        {"painted, may go", Image::CreateImage(4, 4), 5, 6, true},
    };
    for (const auto& row : rows) {
        if (row.expiration) row.image->SetExpiration(true, *row.expiration);
    }
    // Nothing is used in this loop, so the ages only grow. 49 frames reach past the latest change
    // in the table, at frame 41.
    for (int frame = 1; frame < 50; frame++) {
        PassFrames(1);
        for (const auto& row : rows) {
            const bool gone = row.after > 0 && frame >= row.after;
            EXPECT_EQ(HasTexture(row.image), !gone) << row.name << " " << frame;
            EXPECT_EQ(row.image->IsDisposed(), gone && row.disposed) << row.name << " " << frame;
        }
    }
}

TEST_F(ImageTest, KeepsABudget) {
    const Finally reset([] { Image::SetSourceImageMaxCount(0); });
    Image::SetSourceImageMaxCount(2);
    const Ref<Image> painted = Image::CreateImage(3, 3);
    std::vector<Ref<Image>> images;
    // The painted image takes one of the two places. Using image 1 therefore pushes out image 0,
    // and using image 2 pushes out image 1, which leaves the painted one and image 2.
    for (int i = 0; i < 3; i++) {
        images.push_back(Make<Image>(MakePng(4, 4, i)));
        images.back()->Use();
        // Gives each image a different frame of last use; no expiry sweep is called, so it is the
        // budget that takes textures away.
        Config::checkCount_++;
    }
    EXPECT_TRUE(HasTexture(painted));  // what was painted can't come back
    EXPECT_FALSE(HasTexture(images[0]) || HasTexture(images[1]));
    // Image 0 is decoded again from its bytes, and image 2 has to make room for it.
    images[0]->Use();
    EXPECT_TRUE(HasPattern(*images[0], 4, 4, 0));
    EXPECT_FALSE(HasTexture(images[2]));

    Image::SetSourceImageMaxCount(1);
    images[1]->Use();  // more than the budget, but nothing else can go
    EXPECT_TRUE(HasTexture(images[1]) && HasTexture(painted));
}

TEST_F(ImageTest, DamagedFilesAreErrors) {
    Bytes cut = MakePng(30, 30);
    // The signature and header of a PNG take 33 bytes, so this file starts well and breaks off in
    // the chunks after them.
    cut.resize(60);
    for (const Bytes& file : {Bytes(), ToBytes("no picture"), cut}) {
        EXPECT_THROW(Image::Load(file), port::IOException);
        // Making the image accepts the damaged bytes; the error comes with the first Use, whereas
        // Load decodes at once and throws itself.
        const Ref<Image> image = Make<Image>(file);
        EXPECT_THROW(image->Use(), port::IOException);
        // CheckUse does not pass the damage on as an exception; the image just stays without a
        // texture.
        image->CheckUse();
        EXPECT_FALSE(HasTexture(image));
    }
    Package("other", "");
    OpenPackaged();
    const Ref<Image> missing = Make<Image>(u"missing.png");
    // A file that is not there is no exception, unlike one that is damaged.
    missing->Use();
    EXPECT_FALSE(HasTexture(missing));
}

TEST_F(ImageTest, IsMadeLaterWhenThereIsTime) {
    UiThread ui;
    std::vector<Ref<Image>> images;
    for (int i = 0; i < 3; i++)
        images.push_back(Image::CreateAsyncImage([i] { return Make<Image>(MakePng(6, 4, i)); }));
    const Ref<Image> disposed = Image::CreateAsyncImage([] { return Image::CreateImage(2, 2); });
    // Disposed while it still waits to be made, so it must not end up with a texture.
    disposed->Dispose();
    EXPECT_EQ(images[0]->GetWidth(), 0);
    const auto made = [&] {
        // The width is 0 until an image is made and 6 afterwards, so it serves as the sign of
        // completion.
        return std::ranges::all_of(images, [](const auto& image) { return image->GetWidth() == 6; });
    };
    while (!made()) {
        // The time for making images is reset before each frame so that the waiting ones can go
        // on. The loop has no limit of its own: a hang here means that an image was not made.
        Image::ResetAsyncImageTime();
        ui.RunFrame();
    }
    for (int i = 0; i < 3; i++) {
        // Being made gives the image its size and source; Use makes sure that there is a texture
        // to compare.
        images[static_cast<std::size_t>(i)]->Use();
        EXPECT_TRUE(HasPattern(*images[static_cast<std::size_t>(i)], 6, 4, i));
    }
    EXPECT_FALSE(HasTexture(disposed));
}

TEST_F(ImageTest, CountsPixelsFromTheTopLeft) {
    const Ref<Image> image = Image::Load(MakePng(4, 3));
    EXPECT_EQ(image->GetARGBPixel(0, 0), PatternAt(1, 0, 0));
    EXPECT_EQ(image->GetARGBPixel(3, 2), PatternAt(1, 3, 2));
    // The area is given as x, y, width and height, and comes back row by row.
    EXPECT_THAT(image->GetARGBPixels(1, 1, 2, 2),
                ElementsAre(PatternAt(1, 1, 1), PatternAt(1, 2, 1), PatternAt(1, 1, 2), PatternAt(1, 2, 2)));
    // Native pixels start with the bottom row. The blue part of the pattern holds y, so the first
    // of three rows gives 2.
    EXPECT_EQ(image->GetNativePixels(0, 0, 1, 3)[0].b, 2);
    // Whole coordinates hit one pixel exactly, so no neighbour is mixed in.
    EXPECT_EQ(Color(image->GetPixelBilinear(1, 1)), PatternAt(1, 1, 1));

    image->SetPixel(0, 0, {1, 0, 0, 1});
    // Writes x 2 and 3 of the top row; x 1 stays as it was, which the check below relies on.
    image->SetARGBPixels(2, 0, 2, 1, std::array{5, 6});
    image->Clear(0, 2, 4, 1, 7);
    EXPECT_THAT(image->GetARGBPixels(0, 0, 4, 1), ElementsAre(0xFFFF0000, PatternAt(1, 1, 0), 5, 6));
    EXPECT_THAT(image->GetARGBPixels(0, 2, 4, 1), ElementsAre(7, 7, 7, 7));

    // 2 + 3 = 5 goes past the width of 4.
    EXPECT_THROW(image->GetARGBPixels(2, 0, 3, 1), port::ArgumentOutOfRangeException);
    EXPECT_THROW(image->Clear(0, -1, 1, 1, 0), port::ArgumentOutOfRangeException);
    // The area lies inside the image but needs four values and gets one.
    EXPECT_THROW(image->SetARGBPixels(0, 0, 2, 2, std::array{1}), port::IndexOutOfRangeException);
    // An image without a texture gives an empty result or -1 instead of an exception, even for a
    // position such as 9, 9.
    EXPECT_THAT(Make<Image>()->GetARGBPixels(0, 0, 1, 1), testing::IsEmpty());
    EXPECT_EQ(Make<Image>()->GetARGBPixel(9, 9), -1);
}

TEST_F(ImageTest, TakesAnotherSize) {
    const Ref<Image> image = Image::Load(MakePng(101, 99));
    image->Resize(101, 99);
    EXPECT_TRUE(HasPattern(*image, 101, 99, 1));
    // The new size comes first and then the source area. Both are 50 x 40, so the pixels are cut
    // out unscaled and 10, 20 becomes 0, 0.
    image->Resize(50, 40, 10, 20, 50, 40);
    EXPECT_EQ(image->GetARGBPixel(0, 0), PatternAt(1, 10, 20));
    // The overload with one float takes a percentage: half of 50 x 40 is 25 x 20.
    image->Resize(50.0f);
    EXPECT_EQ(image->GetWidth(), 25);
    EXPECT_EQ(image->GetHeight(), 20);

    for (const auto filter : {Image::Filter::Point, Image::Filter::Bilinear}) {
        // A side of 1 has no second pixel to interpolate with.
        for (const auto& [width, height] : {std::pair(1, 1), {1, 9}, {9, 1}, {5, 7}}) {
            const Ref<Image> scaled = Image::Load(MakePng(width, height));
            // Changes the texture behind the handle, so the image shows the new size without being
            // told.
            Image::Resize(scaled->GetImage(), 30, 14, filter);
            EXPECT_EQ(host::gpu::Width(scaled->GetImage()), 30);
            // The first native pixel is the bottom left one, with x 0 and y height - 1. Scaling
            // must keep the corner exact: a height of 7 gives a blue of 6 with either filter.
            EXPECT_EQ(host::gpu::Pixels(scaled->GetImage())[0],
                      (host::Pixel{1, 0, static_cast<std::uint8_t>(height - 1), 255}));
            EXPECT_THROW(Image::Resize(scaled->GetImage(), 0, 5, filter), port::ArgumentOutOfRangeException);
        }
    }
}

TEST_F(ImageTest, KnowsItsTransparency) {
    // Only the top byte, the alpha, differs: 255, 127 and 0.
    constexpr int kOpaque = 0xFF000001, kPartly = 0x7F000001, kClear = 1;
    // Clear pixels beside opaque ones need just an alpha test. A partly transparent pixel makes
    // the type TRANSPARENT beside a clear one and OPATRANS beside an opaque one.
    const struct {
        std::array<int, 2> pixels;
        int type;
    } rows[] = {
        {{kOpaque, kOpaque}, Image::ALPHATYPE_OPAQUE},
        {{kOpaque, kClear}, Image::ALPHATYPE_ALPHATEST},
        {{kPartly, kClear}, Image::ALPHATYPE_TRANSPARENT},
        {{kPartly, kOpaque}, Image::ALPHATYPE_OPATRANS},
    };
    for (const auto& row : rows) {
        const Ref<Image> image = Image::CreateImage(2, 1, Image::Format::ARGB32);
        image->SetARGBPixels(0, 0, 2, 1, row.pixels);
        EXPECT_EQ(image->GetAlphaType(), row.type);
    }

    const Ref<Image> image = Image::CreateImage(std::array{0x123456, 0xABCDEF}, 2, 1);
    // The colour is compared without its alpha, so 0x55 does not keep it from matching 0x123456.
    image->SetTransparentColor(0x55123456);
    image->SetTransparentEnabled(true);
    // The matching pixel gets alpha 0 but keeps its colour, and the other one is opaque.
    EXPECT_THAT(image->GetARGBPixels(0, 0, 2, 1), ElementsAre(0x123456, 0xFFABCDEF));
    EXPECT_EQ(image->GetAlphaType(), Image::ALPHATYPE_ALPHATEST);
    image->SetAlpha(128);
    // SetAlpha writes 128 into both pixels, so the one that was cleared shows again.
    EXPECT_THAT(image->GetARGBPixels(0, 0, 2, 1), ElementsAre(0x80123456, 0x80ABCDEF));
    EXPECT_EQ(image->GetAlphaType(), Image::ALPHATYPE_TRANSPARENT);
    // Switching the transparent colour off makes the pixels opaque, which also undoes the alpha of
    // 128.
    image->SetTransparentEnabled(false);
    EXPECT_THAT(image->GetARGBPixels(0, 0, 2, 1), ElementsAre(0xFF123456, 0xFFABCDEF));
}

/// A picture of 3 x 2 with a table of two colours, global or local after an extension.
Bytes MakeGif(bool global) {
    Bytes gif = ToBytes("GIF89a");
    const auto add = [&](std::initializer_list<std::uint8_t> bytes) { gif.insert(gif.end(), bytes); };
    // Width and height are little endian. The top bit of the flags announces a global table, and
    // size bits of 0 mean 2 colours.
    add({3, 0, 2, 0, static_cast<std::uint8_t>(global ? 0x80 : 0), 0, 0});
    // An extension with 4 bytes of data and its terminator, then the image descriptor, whose last
    // byte announces a local table.
    if (!global) add({0x21, 0xF9, 4, 1, 2, 3, 4, 0, 0x2C, 0, 0, 0, 0, 3, 0, 2, 0, 0x80});
    // The colours are the last six bytes in both forms, and there is no picture data after them.
    add({10, 11, 12, 20, 21, 22});
    return gif;
}

TEST(ImageFiles, TellTheirKindAndSize) {
    const Temporarily<bool> quiet(Config::PRINT, false);
    // The first segment has a length of 4, which counts its own two bytes, so the reader must skip
    // just 9, 9 to reach the frame header. That holds the height, 30, before the width, 40.
    const Bytes jpg{0xFF, 0xD8, 0xFF, 0xE0, 0, 4, 9, 9, 0xFF, 0xC0, 0, 17, 8, 0, 30, 0, 40};
    // A progressive frame, 0xC2, is still recognised as jpg, but its size is reported as 0 x 0.
    const Bytes progressive{0xFF, 0xD8, 0xFF, 0xC2, 0, 17, 8, 0, 30, 0, 40};
    const struct {
        Bytes data;
        Text format;
        int width, height, alphaType;
    } rows[] = {
        {MakeGif(true), u"gif", 3, 2, Image::ALPHATYPE_ALPHATEST},
        {MakePng(7, 5), u"png", 7, 5, -1},
        {jpg, u"jpg", 40, 30, Image::ALPHATYPE_OPAQUE},
        {progressive, u"jpg", 0, 0, Image::ALPHATYPE_OPAQUE},
        {ToBytes("BM"), nullptr, 0, 0, -1},
    };
    for (const auto& row : rows) {
        EXPECT_EQ(Image::GetFileFormat(row.data), row.format);
        EXPECT_EQ(Image::GetAreaSize(row.data).width, row.width);
        EXPECT_EQ(Image::GetAreaSize(row.data).height, row.height);
        EXPECT_EQ(Image::GetAlphaType(row.data), row.alphaType);
        // The results are dropped: what counts is that the readers return from each shorter piece
        // of the file, down to the empty one.
        for (std::size_t size = 0; size < row.data.size(); size++) {  // never past the end
            const Bytes cut(row.data.begin(), row.data.begin() + static_cast<std::ptrdiff_t>(size));
            Image::GetAreaSize(cut);
            Image::GetAlphaType(cut);
            Image::GetPaletteInfo(cut);
        }
    }
}

TEST(ImageFiles, TakeTheColoursOfAPalette) {
    for (const bool global : {true, false}) {
        Bytes gif = MakeGif(global);
        const std::size_t table = gif.size() - 6;
        // Three colours for a table of two: 7, 8, 9 must not be written behind it.
        Image::OverwritePaletteData(gif, Bytes{1, 2, 3, 4, 5, 6, 7, 8, 9});
        EXPECT_THAT(Bytes(gif.begin() + static_cast<std::ptrdiff_t>(table), gif.end()),
                    ElementsAre(1, 2, 3, 4, 5, 6));
        // Starts at entry 1 of the table and colour 2 of the palette. The count of 5 is more than
        // either has left, so just 7, 8, 9 are copied.
        Image::OverwritePaletteData(gif, Bytes{1, 2, 3, 4, 5, 6, 7, 8, 9}, 1, 2, 5);
        EXPECT_THAT(Bytes(gif.begin() + static_cast<std::ptrdiff_t>(table), gif.end()),
                    ElementsAre(1, 2, 3, 7, 8, 9));
    }
}

TEST_F(ImageTest, IsMadeOfPieces) {
    // Writes big endian shorts; a negative value comes out in two's complement, -3 as FF FD.
    const auto add = [](Bytes& file, std::initializer_list<int> shorts) {
        for (const int value : shorts) {
            file.push_back(static_cast<std::uint8_t>(value >> 8));
            file.push_back(static_cast<std::uint8_t>(value));
        }
    };
    const std::vector<Ref<Image>> images{nullptr, Make<Image>()};
    const Ref<Image> image = Make<Image>();

    // The blocks are 16 x 200, and 2 and 1 give their number in the two directions. Each block
    // begins with its count of pieces, so the last 2 here belongs to the first block. 200 also
    // shows that sizes are unsigned bytes.
    Bytes grid{16, 200, 2, 1, 2};  // two blocks; two pieces in the first, one in the second
    add(grid, {1, 3, 4, 300, 6, 7, 8});
    // An index of -1 stands for the image itself instead of one from the list.
    add(grid, {-1, -3, 4, 5, 6, 7, 8});
    grid.push_back(1);
    add(grid, {0, 0, 0, 0, 0, 1, 1});
    image->LoadOptimize(grid, images);
    const ImagePieces& blocks = *image->GetOptimize();
    EXPECT_EQ(blocks.blockHeight, 200);
    EXPECT_EQ(blocks.pass, 2);
    // Both blocks get as many places as the fullest one needs, 2 x 2 = 4. The second block fills
    // one of its two, so place 3 stays empty.
    ASSERT_EQ(blocks.pieces.size(), 4);
    EXPECT_EQ(blocks.pieces[0].image, images[1]);
    EXPECT_EQ(blocks.pieces[0].SrcX, 300);
    EXPECT_TRUE(blocks.pieces[1].own);
    EXPECT_EQ(blocks.pieces[1].X, -3);
    EXPECT_FALSE(blocks.pieces[3].own || blocks.pieces[3].image);

    // A first byte of 0xFF selects areas instead of a grid of blocks.
    Bytes areas{0xFF, 1, 1, 255, 2, 30, 40};
    add(areas, {-1, 1, 2, 3, 4, 5, 6});
    image->LoadOptimize(areas, images);
    ASSERT_EQ(image->GetOptimize()->areas.size(), 1);
    EXPECT_EQ(image->GetOptimize()->areas[0].u, 255);
    EXPECT_EQ(image->GetOptimize()->pieces[0].SrcHeight, 6);

    // Cuts the last short in half.
    areas.pop_back();
    EXPECT_THROW(image->LoadOptimize(areas, images), port::EndOfStreamException);
    // Announces 200 blocks and ends before the first.
    EXPECT_THROW(image->LoadOptimize(Bytes{16, 16, 200, 1}, images), port::IOException);
    EXPECT_TRUE(image->HasOptimize());

    // The options after the comma are dropped and the extension is replaced; a name without an
    // extension has no option file.
    EXPECT_EQ(Image::GetOptionFile(u"a/title.png,bi"), u"a/title.opt");
    EXPECT_EQ(Image::GetOptionFile(u"title"), nullptr);
}

TEST(ImageTransform, TurnsAboutItsPosition) {
    ImageTransform transform{.x = 10, .y = 20, .rotate = 90};
    // Two rows of three in fixed point, where 4096 is 1. A quarter turn has cosine 0 and sine 1,
    // and the position stands in the last column.
    EXPECT_THAT(transform.GetTransform(), ElementsAre(0, -4096, 10 * 4096, 4096, 0, 20 * 4096));
    transform.localX = 5;
    // The local offset is turned as well: 5 along x becomes 5 along y, so 20 + 5 = 25.
    EXPECT_EQ(transform.GetPoint(), Point(10, 25));
    EXPECT_EQ((ImageTransform{.x = -3}.GetPoint()), Point(-3, 0));
}

}  // namespace
TEST_F(ResourcesTest, AWorkerMeasuresTextsOnTheUiThread) {
    UiThread ui;
    int width = 0;
    // RunWhile returns the number of frames that ran while the worker was busy.
    EXPECT_GT(ui.RunWhile([&] { width = Font().StringWidth(u"凸凹"); }), 0);
    EXPECT_EQ(width, Font().StringWidth(u"凸凹"));
}

}  // namespace tarvex
