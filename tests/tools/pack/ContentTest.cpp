/*
 * Packs small source folders with pack::MakeContent and loads the result with the game's own
 * classes, so that the packer and the loader are tested against each other. The fixture supplies a
 * shape to draw with; a test adds a manifest and perhaps art, calls Pack and looks at the loaded
 * ResourceManager or at the error. The last two tests leave the small sources aside and load the
 * content that the game comes with.
 */
#include "tools/pack/Content.h"

#include "base/io/AssetReader.h"
#include "base/resources/ImageAtlasManager.h"
#include "base/text/LanguagePack.h"
#include "tests/base/resources/Fixture.h"
#include "tests/support/PackedContent.h"

namespace tarvex {
namespace {

class ContentTest : public ResourcesTest {
  protected:
    ContentTest() {
        // This setting is static and outlives the fixture, so the destructor has to turn it off
        // again for the tests that follow.
        AssetReader::SetSecurity(true);
        // Gives the shape plain, which fills its whole picture and is red unless a manifest names
        // another colour. The tests of single pixels rest on that.
        Source("shapes.txt", "colour red #ff0000\nshape plain red\n  $ box! 0 0 100% 100%\n");
        Source("files.txt", "");
    }
    ~ContentTest() override { AssetReader::SetSecurity(false); }

    std::string Path(const std::string& name) const { return (folder_.Path() / name).string(); }
    void Source(const std::string& name, std::string_view content) {
        host::files::Write(Path("source/" + name), content);
    }
    // A mistake in the sources throws out of MakeContent, before anything is opened. A test may
    // call this again after changing a source.
    void Pack() {
        pack::MakeContent(Path("source"), Path("content"));
        OpenPackaged();
    }
    static void Load(ResourceManager& package, const Text& name) {
        package.Load(AssetReader::GetData(name).value());
    }
};

TEST_F(ContentTest, MakesPackagesThatLoad) {
    Source("manifest/shop.txt",
           "package game\n"
           "image 4 SIGN 12x8 plain          // a comment\n"
           "image 2 SIGN_BLUE like SIGN #0000ff\n"
           "sheet 1 DOOR 4x6 x3 at:-2,-6 plain\n"
           "sheet 0 BOX 9x9 nine:2,3 plain\n"
           "  + 5x5 at:1 plain\n"
           "    7x7 @3 bar:3 plain\n"
           "sheet 2 AGAIN of DOOR 2 0\n"
           "sound 1 BELL\n");
    Source("art/music/bell.txt", "instrument sine partials:1\neffect bell bar:0.2\nsine c5 e5\n");
    Pack();
    ResourceManager package;
    Load(package, u"shop.dat");

    // The highest image number is 4, which makes five slots, 0 to 4, with 0, 1 and 3 empty. DOOR
    // and BOX add a picture each; AGAIN adds none, as it reuses that of DOOR.
    ASSERT_EQ(package.img.size(), 7);  // those of the sheets come after the numbered ones
    EXPECT_FALSE(package.img[0]);
    EXPECT_EQ(package.img[4]->GetWidth(), 12);
    EXPECT_EQ(package.img[4]->GetARGBPixel(3, 3), static_cast<int>(0xFFFF0000));
    EXPECT_EQ(package.img[2]->GetARGBPixel(3, 3), static_cast<int>(0xFF0000FF));

    ASSERT_EQ(package.seb.size(), 3);
    const Seb &box = *package.seb[0], &door = *package.seb[1], &again = *package.seb[2];
    EXPECT_EQ(door.GetMaxFrame(), 3);
    EXPECT_EQ(door.GetSprite(2, 0).GetRect(), Rect(-2, -6, 4, 6));
    // The frames lie side by side in one picture: frame 2 of a sheet 4 wide begins at 2 * 4 = 8.
    // AGAIN lists the parts 2 and 0 of DOOR, so its frames begin at 8 and at 0.
    EXPECT_EQ(door.GetSprite(2, 0).U, 8);
    EXPECT_EQ(again.GetSprite(0, 0).U, 8);
    EXPECT_EQ(again.GetSprite(1, 0).U, 0);
    // BOX has one frame by itself, but the part at @3 stretches it to the frames 0 to 3. The nine
    // pieces and the 5x5 part above them make ten layers.
    EXPECT_EQ(box.GetMaxFrame(), 4);
    EXPECT_EQ(box.GetLayersNum(), 10);
    // Layer 4 is the middle of the nine. Edges of 2 and 3 leave 9 - 2 * 2 = 5 in width and 9 - 2 *
    // 3 = 3 in height.
    EXPECT_EQ(box.GetSprite(0, 4).GetRect(), Rect(2, 3, 5, 3));
    EXPECT_EQ(box.GetSprite(0, 9).GetRect(), Rect(1, 1, 5, 5));
    // Frames between the parts exist but draw nothing.
    EXPECT_EQ(box.GetSprite(1, 0).TexId, Sprite::TEXID_NONE);
    // bar:3 cuts the 7 in width into 3, 1 and 3, so the third piece begins at 4.
    EXPECT_EQ(box.GetSprite(3, 2).GetRect(), Rect(4, 0, 3, 7));

    // Sounds keep their numbers as pictures do: BELL is number 1, and slot 0 is there without
    // being used.
    ASSERT_EQ(package.sound.size(), 2);
    EXPECT_EQ(package.sound[1]->GetState(), SoundBase::PAUSED);
}

TEST_F(ContentTest, TakesWhatSomebodyHasMade) {
    Source("manifest/shop.txt", "package library\nimage 0 SIGN 12x8 plain\nsheet 0 DOOR 4x6 x2 plain\n");
    const auto png = [](int width, int height) {
        const Bytes file = MakePng(width, height, 9);
        return std::string(file.begin(), file.end());
    };
    // A file named after the picture, in small letters and in the folder of its manifest, takes
    // the place of the shape. An image may differ from the size in the manifest, here 20x10
    // instead of 12x8. For the sheet, two frames of 4x6 ask for 8x6.
    Source("art/shop/sign.png", png(20, 10));
    Source("art/shop/door.png", png(8, 6));
    Pack();
    ResourceManager package;
    package.LoadLibrary(u"shop");
    EXPECT_TRUE(HasPattern(*package.img[0], 20, 10, 9));
    EXPECT_TRUE(HasPattern(*package.img[1], 8, 6, 9));

    Source("art/shop/door.png", png(9, 6));  // its frames would be cut wrongly
    EXPECT_THROW(Pack(), std::runtime_error);
}

TEST_F(ContentTest, PacksAgainOnlyWhatHasChanged) {
    Source("manifest/shop.txt", "package game\nimage 0 SIGN 4x4 plain\nimage 1 WALL 4x4 =paint box red\n");
    Source("manifest/street.txt", "package game\nimage 0 ROAD 4x4 =paint box steel\n");
    // SIGN alone is listed: a shape draws it, while WALL and ROAD are made by a generator of their
    // own.
    EXPECT_EQ(pack::ListStandIns(Path("source")), std::vector<std::string>{"shop SIGN"});
    // Removing each file after packing shows which ones this very call has written, since Remove
    // tells whether there was a file. The second call below yields nothing although the files are
    // gone, so it is changed sources that make a package be written again, not a missing result.
    const auto packed = [&] {
        std::string names;
        pack::MakeContent(Path("source"), Path("content"));
        for (const std::string name : {"shop", "street"})
            names += host::files::Remove(Path("content/Data/" + name + ".dat")) ? name : "";
        return names;
    };
    EXPECT_EQ(packed(), "shopstreet");
    EXPECT_EQ(packed(), "");
    Source("shapes.txt", "shape plain #00ff00\n  $ box! 0 0 100% 100%\n");
    // The shape plain is used in shop but not in street, whose one picture is painted, so a change
    // to the shapes leaves street alone.
    EXPECT_EQ(packed(), "shop");
    const Bytes road = MakePng(4, 4, 9);
    // A new file counts as a change too, even for a picture that has a generator.
    Source("art/street/road.png", std::string(road.begin(), road.end()));
    EXPECT_EQ(packed(), "street");
}

TEST_F(ContentTest, MistakesTellTheirPlace) {
    // Names clash regardless of case, as "first" does with FIRST. The edges of nine:5 need 2 * 5 =
    // 10 of a picture that is 8 wide. FIRST is a single image and so has a part 0 but no part 1.
    const struct {
        const char *line, *message;
    } rows[] = {
        {"picture 0 SIGN 4x4", "expected an image, a sheet or a sound, not \"picture\""},
        {"image x SIGN 4x4", "\"x\" is no number from 0 to 65535"},
        {"image 1", "the name is missing"},
        {"image 1 SIGN", "the size is missing, or a sheet of this name"},
        {"image 1 SIGN 4xbig", "\"big\" is no number from 1 to 4096"},
        {"image 1 SIGN 4x4 cube", "there is no shape \"cube\""},
        {"image 1 SIGN 4x4 plain mauve", "there is no colour \"mauve\""},
        {"image 1 SIGN 4x4 =oil", "there is no generator \"oil\""},
        {"image 1 SIGN 4x4 =paint box mauve", "the palette has no colour \"mauve\""},
        {"image 1 SIGN like OTHER", "there is no picture OTHER above"},
        {"image 0 SIGN 4x4", "line 2 has the same name or number"},
        {"image 1 first 4x4", "line 2 has the same name or number"},
        {"sheet 0 DOOR", "the sheet has no frames"},
        {"sheet 0 DOOR 8x8 nine:5 plain", "the edges are wider than the picture"},
        {"sheet 0 DOOR of FIRST 0 1", "FIRST has no part 1"},
        {"sound 0 BELL", "there is no music, jingle or effect \"bell\" in art/music"},
    };
    for (const auto& row : rows) {
        // The faulty line is the third in each case, behind a valid picture with the number 0 and
        // the name FIRST that some of the cases refer to.
        Source("manifest/shop.txt", "package game\nimage 0 FIRST 4x4 plain\n" + std::string(row.line) + "\n");
        try {
            Pack();
            ADD_FAILURE() << row.line;
        } catch (const std::exception& error) {
            EXPECT_EQ(error.what(), std::string("manifest/shop.txt:3: ") + row.message) << row.line;
        }
    }
}

/// What the game comes with.
TEST_F(ContentTest, NothingIsMissing) {
    const std::string content = support::PackedContent();
    host::assets::Open(content);
    int packages = 0;
    for (const std::string& file : host::files::List(content + "/Data")) {
        const Text name = Text::FromUtf8(file.substr(0, file.find('.')));
        const bool isGame = file.ends_with(".dat");
        // xls.dat and language.dat are archives rather than packages; the end of this test looks
        // into them.
        if (isGame ? name == u"xls" || name == u"language"
                   : name == u"TarvexLibrary" || !file.ends_with(".bytes"))
            continue;
        ResourceManager package;
        isGame ? package.Load(AssetReader::GetData(Text::FromUtf8(file)).value()) : package.LoadLibrary(name);
        // A slot has to be null exactly where the package's own list has an empty entry. A null
        // alone proves no fault, since numbers may be left out.
        const auto check = [&](int list, const auto& loaded) {
            for (std::size_t i = 0; i < loaded.size(); i++)
                EXPECT_EQ(!loaded[i], package.list_[list][i].IsEmpty()) << file << " " << i;
        };
        check(ResourceManager::RES_IMAGE, package.img);
        check(ResourceManager::RES_SEB, package.seb);
        check(ResourceManager::RES_SOUND, package.sound);
        // A sound can be an object and still hold no data, which the comparison with the list
        // wouldn't notice.
        for (const Ref<SoundBase>& sound : package.sound)
            EXPECT_TRUE(!sound || sound->GetState() != SoundBase::NO_DATA);
        packages++;
    }
    // Without a lower bound, an empty or misplaced folder would pass with nothing checked.
    EXPECT_GT(packages, 20);
    EXPECT_FALSE(Language::GetBuiltInLanguagePack(u"ko", true).empty());
    EXPECT_TRUE(JarInflater(AssetReader::GetData(u"xls.dat")).Exist(u"english.lproj/text.txt"));
    EXPECT_TRUE(JarInflater(AssetReader::GetData(u"language.dat")).Exist(u"config.inf"));
}

/// So that a whole map is drawn from one picture.
TEST_F(ContentTest, TheMapFitsIntoItsAtlas) {
    host::assets::Open(support::PackedContent());
    ImageAtlasManager& atlases = ImageAtlasManager::GetInstance();
    // The packages load while the atlases are off; once they are on again, ImageToAtlas places all
    // the chosen images in one call.
    atlases.SetEnable(false);
    const Text names[] = {u"body", u"chip", u"com", u"gauge", u"head", u"icon", u"product"};
    ResourceManager packages[std::size(names)];
    for (std::size_t i = 0; i < std::size(names); i++)
        Load(packages[i], names[i] + u".dat");
    atlases.SetEnable(true);
    // The manager is shared by the whole program, so the atlas has to go even if the test is left
    // early by an exception.
    const Finally dispose([&] { atlases.Dispose(); });
    std::vector<Ref<Image>> images;
    for (const ResourceManager& package : packages) {
        // Leaves out empty slots and images whose atlas id is -1, which aren't meant for an atlas.
        std::ranges::copy_if(package.img, std::back_inserter(images),
                             [](const Ref<Image>& image) { return image && image->ImageAtlasId() != -1; });
    }
    EXPECT_GT(images.size(), 100);
    atlases.ImageToAtlas(0, 1, 2048, images);
    for (const Ref<Image>& image : images)
        EXPECT_TRUE(image->IsInAtlas()) << image->GetName().ToUtf8();
}

}  // namespace
}  // namespace tarvex
