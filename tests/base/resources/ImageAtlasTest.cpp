/*
 * Packs small images into shared textures and checks after each kind of change that their pixels
 * are still right. Packed ties an image to the size and seed it was made from, New makes one
 * outside an atlas and Pack tries to move it into one. The tests cover free places, reuse,
 * compaction and batches, then the hint, a text that lets a later atlas give the same places
 * again. The manager is a single shared object, so the fixture empties it after each test.
 */
#include "base/resources/ImageAtlasManager.h"
#include "tests/base/resources/Fixture.h"

#include <random>

namespace tarvex {
namespace {

using Result = Image::Result;

class AtlasTest : public ResourcesTest {
  protected:
    // A test may leave the manager switched off, which would make the next one fail.
    ~AtlasTest() override {
        atlases_.SetEnable(true);
        atlases_.Dispose();
    }

    struct Packed {
        Ref<Image> image;
        int width, height, seed;

        bool IsWhole() const { return HasPattern(*image, width, height, seed); }
        bool IsIn(int x, int y) const {
            return image->IsInAtlas() && image->GetAtlasRegion()->X == x && image->GetAtlasRegion()->Y == y;
        }
    };
    Packed New(int width, int height) {
        // The pattern holds the seed in one byte, so it wraps at 256. The name uses the full
        // counter and stays unique within a test, which matters because hints find images by name.
        const int seed = ++seed_ % 256;
        Packed packed{Image::Load(MakePng(width, height, seed)), width, height, seed};
        packed.image->SetName(Concat(u"image", seed_, u".png"));
        return packed;
    }
    Packed Pack(int width, int height, int atlas = 0) {
        const Packed packed = New(width, height);
        // The result is ignored on purpose: an image that finds no place keeps its own texture and
        // must still be whole.
        packed.image->SetImageAtlasId(atlas);
        return packed;
    }

    ImageAtlasManager& atlases_ = ImageAtlasManager::GetInstance();
    int seed_ = 0;
};

TEST_F(AtlasTest, FindsPlacesBelowTheSkyline) {
    EXPECT_TRUE(Pack(10, 10).IsIn(0, 0));  // gone at once: its place stays taken below the skyline
    atlases_.CreateImageAtlas(0, 512, 512);
    // Neighbours stay one pixel apart: 10 + 1 gives 11, and 11 + 10 + 1 gives 22.
    const std::vector<Packed> images{Pack(10, 10), Pack(10, 10), Pack(20, 5)};
    EXPECT_TRUE(images[0].IsIn(0, 0));
    EXPECT_TRUE(images[1].IsIn(11, 0));
    EXPECT_TRUE(images[2].IsIn(22, 0));
    for (const Packed& packed : images) {
        EXPECT_TRUE(packed.IsWhole());
        // Once in the atlas an image no longer has a texture of its own.
        EXPECT_EQ(packed.image->GetImage(), host::gpu::TextureId::None);
    }
    // Afterwards the space beside the row counts as taken as well, so the next image starts below
    // the tallest one, at 10 + 1.
    atlases_.GetAtlas(0)->RaiseHeightMap();
    EXPECT_TRUE(Pack(4, 4).IsIn(0, 11));
}

TEST_F(AtlasTest, TakesNothingWhileItIsSwitchedOff) {
    atlases_.SetEnable(false);
    EXPECT_EQ(atlases_.ImageToAtlas(0, *New(4, 4).image), Result::Failure);
}

TEST_F(AtlasTest, ReusesASpaceThatFitsWell) {
    // A freed place of 40x40 is taken again when little is wasted: 38x38 leaves 2 pixels each way
    // and 40x12 fits the width exactly. 37x37 leaves 3 each way and goes elsewhere.
    const struct {
        int width, height;
        bool taken;
    } rows[] = {{38, 38, true}, {40, 12, true}, {37, 37, false}};
    for (const auto& row : rows) {
        atlases_.Dispose();
        Packed first = Pack(40, 40);
        const Packed second = Pack(40, 40);
        // Drops the last reference and so frees the place at 0,0. The second image keeps the atlas
        // in use.
        first.image = nullptr;
        const Packed third = Pack(row.width, row.height);
        EXPECT_EQ(third.IsIn(0, 0), row.taken) << row.width;
        EXPECT_TRUE(third.IsWhole() && second.IsWhole());
    }
}

TEST_F(AtlasTest, NeverLosesAPixel) {
    atlases_.CreateImageAtlas(0, 256, 256);
    // The fixed seed repeats the same run each time. The numbers are taken by remainder because
    // the standard distributions may differ between libraries.
    std::mt19937 random(5);
    const auto number = [&](int low, int high) {
        return static_cast<int>(random() % static_cast<unsigned>(high - low + 1)) + low;
    };
    std::vector<Packed> images;
    int left = 0;
    for (int round = 0; round < 400; round++) {
        // Removes one image in about three rounds, and always once there are more than 60, so the
        // atlas moves between full and partly free.
        if (images.size() > 60 || (!images.empty() && number(0, 2) == 0)) {
            const int victim = number(0, static_cast<int>(images.size()) - 1);
            if (number(0, 1) == 0) {  // leaves the atlas, but lives on
                images[static_cast<std::size_t>(victim)].image->SetImageAtlasId(-1);
                ASSERT_TRUE(images[static_cast<std::size_t>(victim)].IsWhole());
            }
            images.erase(images.begin() + victim);
        } else {
            images.push_back(Pack(number(1, 60), number(1, 60)));
            // An own texture after Pack means that the atlas had no room.
            left += images.back().image->GetImage() != host::gpu::TextureId::None;
        }
        // Round 49 and each fiftieth after it also pass the next condition, so a compaction is
        // checked at once.
        if (round % 50 == 49) atlases_.Compaction();
        if (round % 10 == 9) {
            for (const Packed& packed : images)
                ASSERT_TRUE(packed.IsWhole()) << round;
        }
    }
    EXPECT_GT(left, 0);  // it was full at times
    const ImageAtlas::Info info = atlases_.GetAtlas(0)->GetAtlasInfo();
    // The total also counts images that belong to the atlas but found no place in it.
    EXPECT_EQ(info.totalImages, std::ssize(images));
    EXPECT_GT(info.atlasImages, 20);

    // Asks for another size than the 256 it was made with, which must not cost an image its
    // pixels.
    atlases_.CheckAtlas(0, 128);
    for (const Packed& packed : images)
        EXPECT_TRUE(packed.IsWhole());
}

TEST_F(AtlasTest, TakesABatchIntoSeveralAtlases) {
    std::vector<Packed> packed;
    // The list starts with a null, which the batch has to skip.
    std::vector<Ref<Image>> images{nullptr};
    for (int i = 0; i < 12; i++) {
        packed.push_back(New(60, 60));
        images.push_back(packed.back().image);
    }
    packed.push_back(New(200, 10));
    images.push_back(packed.back().image);
    // Two atlases from number 2 on, 128 wide. Each takes four images, as 60 + 1 + 60 is 121, so
    // four of the twelve are left over. The one 200 wide fits nowhere.
    atlases_.ImageToAtlas(2, 2, 128, images);
    // The count is the highest number plus one, so the numbers below 2 exist without an atlas and
    // give null. 70 is out of range and throws.
    EXPECT_EQ(atlases_.GetAtlasCount(), 4);
    EXPECT_EQ(atlases_.GetAtlas(0), nullptr);
    EXPECT_EQ(atlases_.GetAtlas(2)->GetAtlasInfo().atlasImages, 4);
    EXPECT_EQ(atlases_.GetAtlas(3)->GetAtlasInfo().atlasImages, 4);
    for (const Packed& one : packed)
        EXPECT_TRUE(one.IsWhole());

    atlases_.SetEnable(false);
    EXPECT_EQ(packed[0].image->SetImageAtlasId(0), Result::Failure);
    EXPECT_THROW(atlases_.GetAtlas(70), port::IndexOutOfRangeException);
}

TEST_F(AtlasTest, ImagesExpireOutOfItAndComeBack) {
    const Ref<Image> image = Make<Image>(MakePng(20, 20, 9));
    image->SetListOptions({.atlasId = 0});
    // The image is loaded at its first use, and only then goes into the atlas named in its
    // options.
    image->CheckUse();
    EXPECT_TRUE(image->IsInAtlas());
    EXPECT_TRUE(HasPattern(*image, 20, 20, 9));
    atlases_.Dispose();  // gives it its own texture
    EXPECT_TRUE(HasPattern(*image, 20, 20, 9));
    // Gives up the texture. The next CheckUse makes it again from the PNG.
    image->Unuse();
    EXPECT_EQ(image->GetImage(), host::gpu::TextureId::None);
    image->CheckUse();
    EXPECT_TRUE(HasPattern(*image, 20, 20, 9));
}

class AtlasLayoutTest : public AtlasTest {
  protected:
    static Text PlaceOf(const Packed& packed) {
        const AtlasRegion* place = packed.image->GetAtlasRegion();
        return packed.image->IsInAtlas() ? Concat(place->X, u",", place->Y) : Text(u"none");
    }
    // One line of a hint: name, place and size.
    static Text Line(const Packed& packed, int x, int y) {
        return Concat(packed.image->GetName(), u",", x, u",", y, u",", packed.width, u",", packed.height);
    }
};

TEST_F(AtlasLayoutTest, GivesTheSamePlacesAgain) {
    std::vector<Packed> images;
    for (const int size : {30, 7, 52, 18})
        images.push_back(Pack(size, size + 3));
    std::vector<Text> places;
    for (const Packed& packed : images)
        places.push_back(PlaceOf(packed));
    // Must be fetched before Dispose, which ends the atlas.
    const Text hint = atlases_.GetAtlas(0)->GetHint();
    atlases_.Dispose();

    // With the order turned round, the places can only match because of the hint and not because
    // of the order of arrival.
    std::ranges::reverse(images);
    std::ranges::reverse(places);
    atlases_.CheckAtlas(0, -1);
    atlases_.GetAtlas(0)->SetHint(hint);
    const Packed other = Pack(30, 30);  // keeps off the places of those that come later
    for (std::size_t i = 0; i < images.size(); i++) {
        images[i].image->SetImageAtlasId(0);
        EXPECT_EQ(PlaceOf(images[i]), places[i]);
    }
    // The first round checks the images as they were placed, the second after a compaction has
    // moved them.
    for (int round = 0; round < 2; round++) {
        for (const Packed& packed : images)
            EXPECT_TRUE(packed.IsWhole());
        EXPECT_TRUE(other.IsWhole());
        atlases_.Compaction();
    }
    images[0].image->SetImageAtlasId(-1);
    const Packed late = Pack(images[0].width, images[0].height);  // another image, so another place
    images[0].image->SetImageAtlasId(0);
    EXPECT_TRUE(late.IsWhole() && images[0].IsWhole());
}

TEST_F(AtlasLayoutTest, LeavesOutWhatItSays) {
    atlases_.CheckAtlas(0, -1);
    const Packed out = New(40, 40), excluded = New(9, 9);
    // A hint holds a count with that many points, then a count with that many images. The place
    // -1,-1 says that the image stays outside, which still counts as a success. The second
    // argument names images, without .png, whose line is ignored, so this one gets the first free
    // place and not 100,100.
    atlases_.GetAtlas(0)->SetHint(
        Concat(u"1\n0,0\n2\n", Line(out, -1, -1), u"\n", Line(excluded, 100, 100)),
        std::array{excluded.image->GetName().Substring(0, excluded.image->GetName().Length() - 4)});
    EXPECT_EQ(out.image->SetImageAtlasId(0), Result::Success);
    EXPECT_EQ(PlaceOf(out), u"none");
    EXPECT_EQ(excluded.image->SetImageAtlasId(0), Result::Success);
    EXPECT_EQ(PlaceOf(excluded), u"0,0");
    EXPECT_TRUE(out.IsWhole() && excluded.IsWhole());
}

TEST_F(AtlasLayoutTest, CountsAsNoneWhenDamaged) {
    atlases_.CheckAtlas(0, -1);
    const Packed packed = Pack(10, 10);
    // Among them are a negative and a huge count, a point without its second number, places that
    // leave the atlas (505 + 10 is more than 512) and a count of two with only one line. Each must
    // act like no hint, so the image lands at 0,0 again.
    for (const Text& hint :
         {Text(u""), Text(u"x"), Text(u"-1\n0"), Text(u"2000000000\n0,0"), Text(u"1\n0\n0"),
          Concat(u"0\n1\n", Line(packed, 505, 0)), Concat(u"0\n1\n", Line(packed, -5, 0)),
          Concat(u"0\n2\n", Line(packed, 60, 60))}) {
        atlases_.GetAtlas(0)->SetHint(hint);
        EXPECT_TRUE(packed.IsWhole());
        EXPECT_EQ(packed.image->SetImageAtlasId(0), Result::Success);
        EXPECT_EQ(PlaceOf(packed), u"0,0") << hint.ToUtf8();
    }
}

TEST_F(AtlasLayoutTest, AFinishedAtlasHoldsImages) {
    std::vector<Packed> images{Pack(30, 20), Pack(12, 40)};
    const Bytes png = atlases_.GetAtlas(0)->GetPng(true);
    const Text hint = atlases_.GetAtlas(0)->GetHint();
    // The picture is cut to what is used: 30 + 1 + 12 is 43.
    EXPECT_EQ(Image::GetAreaSize(png).width, 43);
    atlases_.Dispose();

    atlases_.LoadImageAtlas(1, Image::Load(png), hint);
    for (const Packed& packed : images) {
        // The other seed proves that the pixels come from the atlas and not from this file.
        const Bytes file = MakePng(packed.width, packed.height, 77);  // only its size counts
        const Ref<Image> image = atlases_.LoadImageFromAtlas(packed.image->GetName(), file);
        ASSERT_TRUE(image);
        EXPECT_TRUE(HasPattern(*image, packed.width, packed.height, packed.seed));
        // Out of the finished atlas the image gets its own copy of the pixels. The place stays
        // known, so the name can be loaded again below.
        image->SetImageAtlasId(-1);
        EXPECT_FALSE(image->IsInAtlas());
        EXPECT_TRUE(HasPattern(*image, packed.width, packed.height, packed.seed));
        EXPECT_TRUE(atlases_.LoadImageFromAtlas(packed.image->GetName(), file));
    }
    // The name is known but the size differs from the hint, so no image is given.
    EXPECT_FALSE(atlases_.LoadImageFromAtlas(images[0].image->GetName(), MakePng(1, 1)));
}

TEST_F(AtlasLayoutTest, IsSavedForChecking) {
    const Packed fits = Pack(30, 20), tooLarge = Pack(600, 4);
    const Packed same = New(30, 20);
    // Two images of the same name cannot be told apart in a hint, so the name has to turn up in
    // the list of duplicates.
    same.image->SetName(fits.image->GetName());
    same.image->SetImageAtlasId(0);
    atlases_.SavePng();
    const auto read = [](const Text& name) {
        const auto data = Storage::Read(Storage::MEDIA_DATAFOLDER, Concat(u"atlas/ImageAtlas0", name));
        // A file that was not written reads as "none", so a missing list fails the comparison
        // instead of crashing.
        return data ? std::string(data->begin(), data->end()) : "none";
    };
    // 20 and not 512, as the picture ends below the lowest image. The one 600 wide has no place
    // and is listed in the file for those that did not fit.
    EXPECT_EQ(Image::GetAreaSize(*Storage::Read(Storage::MEDIA_DATAFOLDER, u"atlas/ImageAtlas0.png")).height,
              20);
    EXPECT_TRUE(read(u".txt").starts_with("512\n"));
    EXPECT_EQ(read(u"_over.txt"), tooLarge.image->GetName().ToUtf8());
    EXPECT_EQ(read(u"_重複.txt"), fits.image->GetName().ToUtf8() + " (30x20)\n");
}

}  // namespace
}  // namespace tarvex
