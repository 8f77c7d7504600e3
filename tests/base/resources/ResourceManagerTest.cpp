/*
 * Loads whole packages from archives, records and folders and checks the images, sheets and sounds
 * that come out. A list in the package names the files and decides their indexes, and several
 * images wait for their first use before they get a texture. Wrong lists and options end a load
 * with an exception, while a single bad picture or sheet is logged and leaves its place empty. A
 * manager can load again, which adds files that its lists expect from elsewhere.
 */
#include "base/graphics/Graphics.h"
#include "base/port/Log.h"
#include "base/resources/ImageAtlasManager.h"
#include "base/resources/SoundPlayer.h"
#include "tests/base/resources/Fixture.h"
#include "tests/support/SoundFiles.h"
#include "tools/pack/SebWriter.h"

namespace tarvex {
namespace {

using host::gpu::TextureId;

class PackageTest : public ResourcesTest {
  protected:
    using Files = std::vector<std::pair<Text, Bytes>>;

    static Bytes Archive(const Files& files) {
        JarWriter writer;
        for (const auto& [name, content] : files)
            writer.Add(name, content);
        return writer.Build();
    }
    // One sprite, shown from frame 0 with texture 0, is enough for a valid sheet; the tests look
    // at the number of frames.
    static Bytes Sheet(int frames) { return WriteSeb(frames, {{Sprite{.FrameNo = 0, .TexId = 0}}}); }

    /// Errors that are logged as lines for the developer.
    struct Errors : LogListener {
        std::vector<std::string> lines;
        Errors() { Log::SetListener(this); }
        // The log holds a pointer to this object, which lives on the stack of a test, so it must
        // be taken back before the object is gone.
        ~Errors() override { Log::SetListener(nullptr); }
        void OnRecvLog(const Text& line) override { lines.push_back(line.ToUtf8()); }
    };
};

TEST_F(PackageTest, LoadsWhatItsListsName) {
    Package("bgm_01.ogg", support::MakeOgg(800));
    OpenPackaged();
    // In img.inf both a.png and c.png ask for index 2. b.png and icon.png take the free 0 and 1,
    // and the empty last line takes 3.
    const Bytes archive = Archive({
        {u"img.inf", ToBytes("2\ta.png,4x4,q+3\r\nb.png,bin,bi\n2\tc.png\n../common/icon.png\n")},
        {u"seb.inf", ToBytes("man.seb,u\nman.seb\nbroken.seb")},
        {u"snd.inf", ToBytes("BGM_01.MLD\nse.aac\nmissing.ogg")},
        {u"a.png", MakePng(8, 8, 1)},
        {u"b.png", MakePng(6, 6, 2)},
        {u"c.png", MakePng(5, 5, 3)},
        {u"man.seb", Sheet(3)},
        {u"broken.seb", Bytes{0xFF, 0, 1}},
    });
    Errors errors;
    ResourceManager package;
    EXPECT_EQ(package.GetProgLevel(), 0);
    package.Load(archive);

    // Five lines give five places, though the highest index given is 3.
    ASSERT_EQ(package.img.size(), 5);
    EXPECT_TRUE(HasPattern(*package.img[2], 5, 5, 3));  // the later of the two
    // The option bin leaves the file undecoded until Use.
    EXPECT_EQ(package.img[0]->GetImage(), TextureId::None);
    package.img[0]->Use();
    EXPECT_TRUE(HasPattern(*package.img[0], 6, 6, 2));
    EXPECT_EQ(package.img[0]->GetFullName(), u"b.png");
    EXPECT_EQ(package.img[0]->Resource, &package);
    // Place 1 waits for an icon from ../common, which this archive does not have.
    EXPECT_FALSE(package.img[1] || package.img[3] || package.img[4]);
    EXPECT_EQ(package.GetProgLevel(), 100);

    ASSERT_EQ(package.seb.size(), 3);
    EXPECT_EQ(package.seb[1]->GetMaxFrame(), 3);
    // The same file listed twice gives two sheets, each with the options of its own line.
    EXPECT_TRUE(package.seb[0]->IsFlipHorizontal() && !package.seb[1]->IsFlipHorizontal());
    EXPECT_FALSE(package.seb[2]);
    ASSERT_EQ(package.sound.size(), 3);
    EXPECT_EQ(package.sound[0]->GetState(), SoundBase::PAUSED);
    // BGM_01.MLD in the list finds bgm_01.ogg of the opened package, in spite of its case and
    // extension.
    EXPECT_EQ(package.sound[0]->GetName(), u"bgm_01.ogg");
    // A sound of the kind se.aac leaves its place empty, while a missing ogg gives a sound without
    // data.
    EXPECT_FALSE(package.sound[1]);
    EXPECT_EQ(package.sound[2]->GetState(), SoundBase::NO_DATA);
    // Neither the absent icon nor the absent sounds are logged.
    ASSERT_EQ(errors.lines.size(), 1);
    EXPECT_NE(errors.lines[0].find("loadSebに失敗:broken.seb"), std::string::npos);

    // Another archive brings the files from outside, and one without them takes none away.
    package.Load(Archive({{u"icon.png", MakePng(7, 7, 4)}}));
    package.Load(Archive({{u"other.png", MakePng(1, 1)}}));
    EXPECT_TRUE(HasPattern(*package.img[1], 7, 7, 4));
    EXPECT_TRUE(HasPattern(*package.img[2], 5, 5, 3));

    // A second reference shows that Dispose ends the images themselves, not just the manager's
    // hold on them.
    const Ref<Image> kept = package.img[1];
    package.Dispose();
    EXPECT_TRUE(kept->IsDisposed() && package.img.empty());
    EXPECT_THAT(ResourceManager::All(), testing::Not(testing::Contains(&package)));
    package.Load(archive);
    // A disposed manager can be loaded again from the start.
    EXPECT_TRUE(HasPattern(*package.img[2], 5, 5, 3));
}

TEST_F(PackageTest, DamageIsAnError) {
    const struct {
        const char* name;
        Bytes archive;
    } rows[] = {
        {"no archive", ToBytes("x")},
        {"index", Archive({{u"img.inf", ToBytes("x\ta.png")}})},
        {"wild index", Archive({{u"seb.inf", ToBytes("2000000000\ta.seb")}})},
        {"option", Archive({{u"img.inf", ToBytes("a.png,q+x")}, {u"a.png", MakePng(1, 1)}})},
        {"pieces",
         Archive({{u"img.inf", ToBytes("a.png")}, {u"a.png", MakePng(1, 1)}, {u"a.opt", {16, 16}}})},
    };
    // Each row gets a manager of its own, so nothing remains from the load that failed before.
    for (const auto& row : rows)
        EXPECT_THROW(ResourceManager().Load(row.archive), Exception) << row.name;

    Errors errors;
    ResourceManager package;
    package.Load(Archive({{u"img.inf", ToBytes("a.png\nb.png\nc.png")},
                          {u"a.png", ToBytes("no picture")},
                          {u"c.png", MakePng(2, 2)}}));
    // The damaged a.png and the absent b.png cost their own places, and c.png behind them is still
    // loaded.
    EXPECT_FALSE(package.img[0] || package.img[1]);
    EXPECT_TRUE(package.img[2]);
    EXPECT_EQ(errors.lines.size(), 2);
}

TEST_F(PackageTest, LoadsInSlicesWhileFramesGoOn) {
    std::string list;
    Files files;
    for (int i = 0; i < 20; i++) {
        const Text name = Concat(u"image", i, u".png");
        list += name.ToUtf8() + "\n";
        files.emplace_back(name, MakePng(4, 4, i));
    }
    // The list is the last entry of the archive, so images must be found by name and not by order.
    files.emplace_back(u"img.inf", ToBytes(list));
    // With no time allowed per slice, the load gives way after each step, which is why 20 images
    // take at least 20 frames.
    const Temporarily<int> slice(ResourceManager::YieldTime, 0);
    ResourceManager package;
    UiThread ui;
    EXPECT_GE(ui.RunWhile([&] { package.Load(Archive(files)); }), 20);
    for (int i = 0; i < 20; i++)
        EXPECT_TRUE(HasPattern(*package.img[static_cast<std::size_t>(i)], 4, 4, i));
}

TEST_F(PackageTest, ReadsARecordsImagesWhenTheyAreUsed) {
    RecordStore::WriteRecord(0, 7,
                             Archive({{u"img.inf", ToBytes("a.png\nb.png,bin")},
                                      {u"a.png", MakePng(4, 4, 1)},
                                      {u"b.png", MakePng(5, 5, 2)}}));
    ResourceManager package;
    package.Load(0, 7);
    const Ref<Image> a = package.img[0], b = package.img[1];
    // Loading from a record makes no texture yet; UseAllImages does, and UnuseAllImages takes it
    // away again.
    EXPECT_EQ(a->GetImage(), TextureId::None);
    package.UseAllImages();
    EXPECT_TRUE(HasPattern(*a, 4, 4, 1) && HasPattern(*b, 5, 5, 2));
    package.UnuseAllImages();
    EXPECT_EQ(a->GetImage(), TextureId::None);

    package.LoadJarImages();
    // With the cache closed and the record overwritten, nothing can be read from there any more.
    // What still works must already be in memory.
    ResourceManager::CloseJarCache();
    RecordStore::WriteRecord(0, 7, {});
    EXPECT_TRUE(HasPattern(*a, 4, 4, 1));
    b->Use();  // holds its file
    EXPECT_TRUE(HasPattern(*b, 5, 5, 2));
    package.DisposeJarImages();
    // After DisposeJarImages there is no source left, so CheckUse cannot bring the textures back.
    a->CheckUse();
    b->CheckUse();
    EXPECT_TRUE(a->GetImage() == TextureId::None && b->GetImage() == TextureId::None);

    package.CustomImages[1] = Image::CreateImage(1, 1);
    // A custom image goes before the loaded one with the same index until it is disposed.
    EXPECT_EQ(package.GetImage(1), package.CustomImages[1]);
    package.CustomImages[1]->Dispose();
    EXPECT_EQ(package.GetImage(1), b);
    EXPECT_THROW(package.GetImage(2), port::IndexOutOfRangeException);
}

TEST_F(PackageTest, ReadsAFolderOfFiles) {
    // A folder has its lists in txt files, where an archive has inf. The @2 puts b.png into an
    // atlas.
    Package("Data/town/img.txt", "a.png,res\nb.png,@2");
    Package("Data/town/a.png", MakePng(4, 4, 1));
    Package("Data/town/b.png", MakePng(5, 5, 2));
    // The second line climbs out of the folder; the load has to get past it without an exception.
    Package("Data/town/snd.txt", "tune.ogg\n../../../tune.ogg");
    Package("Data/town/tune.ogg", support::MakeOgg(800));
    OpenPackaged();
    ResourceManager package;
    package.Load(u"town");
    package.img[0]->Use();
    EXPECT_TRUE(HasPattern(*package.img[0], 4, 4, 1));
    // The name includes the folder, unlike that of an image from an archive.
    EXPECT_EQ(package.img[0]->GetFullName(), u"town/a.png");
    EXPECT_TRUE(package.img[1]->IsInAtlas());
    EXPECT_TRUE(HasPattern(*package.img[1], 5, 5, 2));
    EXPECT_EQ(package.sound[0]->GetState(), SoundBase::PAUSED);
    package.Dispose();
    // The atlases belong to a shared instance and would outlast this package.
    ImageAtlasManager::GetInstance().Dispose();
}

TEST_F(PackageTest, DrawsPiecesOfAnImageThatComesLater) {
    const Bytes option{8, 8, 1, 1, 1, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 8, 0, 8};  // one block: all of image 1
    ResourceManager package;
    package.Load(Archive({{u"img.inf", ToBytes("a.png\n../common/b.png\n2\ta.png\n2\tmissing.png")},
                          {u"a.png", MakePng(8, 8, 1)},
                          {u"a.opt", option}}));
    EXPECT_FALSE(package.img[2]) << "the later line counts";
    package.Load(Archive({{u"b.png", MakePng(8, 8, 200)}}));
    Graphics().DrawImage(package.img[0], 0, 0);
    // The red part holds the seed of the pattern: 200 comes from b.png, while a.png itself would
    // give 1.
    EXPECT_EQ(host::gpu::ReadPixels(host::gpu::kScreen, {4, 60, 1, 1}).At(0, 0).r, 200);
}

TEST_F(PackageTest, ACopyOfASheetOutlivesIt) {
    Ref<Seb> copy;
    {
        ResourceManager package;
        package.Load(Archive({{u"seb.inf", ToBytes("man.seb")}, {u"man.seb", Sheet(3)}}));
        copy = Make<Seb>(package.seb[0]);
        // The copy points back to the package while that lives. The pointer has to be cleared when
        // the package goes, or it would dangle.
        EXPECT_EQ(copy->Resource, &package);
    }
    EXPECT_EQ(copy->Resource, nullptr);
    // The frames belong to the copy and stay readable.
    EXPECT_EQ(copy->GetMaxFrame(), 3);
}

}  // namespace
}  // namespace tarvex
