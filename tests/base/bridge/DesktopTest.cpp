/*
 * Tests the plugin layer as it answers on a desktop host: packing text lists into one string,
 * checking versions, converting pictures, answering phone-only queries, and handling files in the
 * data folder. The host functions hold state for the whole process: StartHeadless sets the screen
 * size, OpenDataFolder the folder for files, SetScreenLimit a switch. That state stays for tests
 * that run later, apart from the screen limit, which is put back.
 */
#include "base/app/Bundle.h"
#include "base/app/IApplication.h"
#include "base/bridge/AdMobPlugin.h"
#include "base/bridge/EngineUtil.h"
#include "base/bridge/TarvexPlugin.h"
#include "host/Files.h"
#include "host/Images.h"
#include "host/Program.h"

#include <gtest/gtest.h>

namespace tarvex {
namespace {

using namespace native;

TEST(TextLists, KeepEveryItem) {
    // The round trip must keep null apart from empty text, and must survive commas, quotes,
    // backslashes and the separators & and @ inside an item.
    const std::vector<Text> lists[] = {
        {u"a", u"b,c"}, {u"x", nullptr}, {u""}, {nullptr}, {u"&@\\\"", u"", nullptr, u"\\"},
    };
    for (const std::vector<Text>& list : lists) {
        EXPECT_EQ(StringUtil::GetStrArray(StringUtil::GetString(list)), list);
    }
    // A comma inside an item gets a backslash, so it can't be taken for the comma between two
    // items.
    EXPECT_EQ(StringUtil::GetString({u"a", u"b,c"}), u"\"a\",\"b\\,c\"");
    EXPECT_EQ(StringUtil::GetStrArray(nullptr), std::vector<Text>());
    // & parts one list from the next, and @ below parts groups of lists.
    EXPECT_EQ(StringUtil::GetStrArray2(u"\"a\",\"b\"&\"c\""),
              (std::vector<std::vector<Text>>{{u"a", u"b"}, {u"c"}}));
    EXPECT_EQ(StringUtil::GetString3({{{u"a", u"b"}, {u"c"}}, {{u"d"}}}), u"\"a\",\"b\"&\"c\"@\"d\"");
    // Damaged ones
    for (const char16_t* item : {u"\"", u"\"\\\"", u"\"\\"}) {
        // A lone quote, or a backslash with nothing usable after it, gives empty text and doesn't
        // read past the end.
        EXPECT_EQ(StringUtil::Unescape(Text(std::u16string_view(item))), u"");
    }
}

TEST(Host, HasTheVersionThatIsAskedFor) {
    // The host passes for 2018.4.2 but not for 2018.4.3. Missing parts don't count against it, so
    // 2018 alone passes, and the ending f9 is no obstacle.
    const std::pair<Text, bool> cases[] = {{u"2018.1.0", true}, {u"5.6.4", true},     {u"2018.4.2f9", true},
                                           {u"2018", true},     {u"2018.4.3", false}, {u"2019.1", false}};
    for (const auto& [version, expected] : cases) {
        EXPECT_EQ(EngineUtil::CheckEngineVersion(version), expected) << version.ToUtf8();
    }
    EXPECT_THROW(EngineUtil::CheckEngineVersion(u"x"), port::FormatException);
    EXPECT_GT(TarvexPlugin::GetEngineVarsion(), 529);
}

TEST(Host, TurnsTexturesIntoFilesAndBack) {
    host::program::StartHeadless(8, 8);
    const Bytes file = host::images::EncodePng({2, 1, {{1, 2, 3, 255}, {4, 5, 6, 255}}});
    // Starts at 1 x 1 although the file holds 2 x 1 pixels, so the last check only holds if
    // LoadImage also changes the size. It also shows that the failed load in between left the
    // texture as it was.
    const host::gpu::TextureId texture = host::gpu::CreateTexture(1, 1);
    EXPECT_TRUE(EngineUtil::LoadImage(texture, file));
    EXPECT_FALSE(EngineUtil::LoadImage(texture, Bytes{1, 2}));
    EXPECT_EQ(EngineUtil::EncodeToPNG(texture), file);
}

TEST(Desktop, AnswersAsAPhoneWithoutWhatOnlyPhonesHave) {
    using namespace TarvexPlugin;
    EXPECT_TRUE(HasPermission(u"p"));
    // Parameters that aren't there come back as empty text, while preferences, SQL rows and cloud
    // data come back as nullopt; callers can tell the two apart.
    EXPECT_EQ(GetParam(u"n"), u"");
    EXPECT_EQ(GetLaunchArguments(), u"");
    EXPECT_EQ(GetPreference(u"k"), std::nullopt);
    EXPECT_EQ(SelectSQL(u"t"), std::nullopt);
    EXPECT_FALSE(GetIntentExtras());
    EXPECT_EQ(GetCloudData(), std::nullopt);
    EXPECT_EQ(GetReleaseNumber(), u"5.0");
    EXPECT_EQ(GetSafeArea(), std::nullopt);
    EXPECT_EQ(GetBatteryInfo().level, 0);
    EXPECT_EQ(AdMobPlugin::GetInterstitialAdState(AdMobPlugin::LoadInterstitialAd(u"u")), -1);
}

TEST(Pictures, StayInTheirFolder) {
    host::files::OpenDataFolder("data");
    const Bytes data{1, 2, 3};
    // The steps up are dropped, so the file lands in the sd folder and not two folders above it.
    EXPECT_EQ(TarvexPlugin::SaveToSd(u"../../a.png", data),
              Text::FromUtf8(host::files::DataFolder() + "/sd/a.png"));
    const Text stamped = TarvexPlugin::SaveToTmpCaptureDirectory(u"png", data);
    const Text name = stamped.Substring(stamped.LastIndexOf(u'/') + 1);
    // 8 digits, a dash, 6 digits and the 4 characters of .png make 19.
    EXPECT_EQ(name.Length(), 19) << name.ToUtf8();  // 20240305-070809.png
    EXPECT_EQ(host::files::Read(stamped.ToUtf8()), data);
    TarvexPlugin::DeleteTmpCaptureDirectory();
    EXPECT_FALSE(host::files::IsFile(stamped.ToUtf8()));
}

TEST(Folders, ACopyTakesThePlaceOfWhatIsThere) {
    const std::string root = host::files::DataFolder() + "/copies";
    const auto copy = [&](const char* from, const char* to) {
        TarvexPlugin::CopyDirectory(Text::FromUtf8(root + from), Text::FromUtf8(root + to));
    };
    using Names = std::vector<std::string>;
    host::files::Write(root + "/a/sub/new", "1");
    host::files::Write(root + "/b/old", "2");
    // A missing source must leave the target alone and not empty it.
    copy("/missing", "/b");
    EXPECT_EQ(host::files::List(root + "/b"), Names{"old"});
    copy("/a", "/b");
    // The target is replaced, not merged: old is gone.
    EXPECT_EQ(host::files::List(root + "/b"), Names{"sub/new"});
    copy("/a/sub", "/a");  // over its own folder
    // The source lies inside the folder it replaces, so its contents have to outlive the removal
    // of that folder. What was a/sub/new is now a/new, and a/sub no longer exists.
    EXPECT_EQ(TarvexPlugin::ReadFile(Text::FromUtf8(root + "/a/new")), Bytes{'1'});
    EXPECT_FALSE(TarvexPlugin::ExistsSaveDirectory(u"copies/a/sub"));
}

TEST(Desktop, GamesTakeAPartOfAnOddScreen) {
    // Declared before the limit is switched on, so the switch is reset however the test ends.
    const Finally unlimited([] { IApplication::SetScreenLimit(false); });
    IApplication::SetScreenLimit(true);
    // The shape is held between 4:3 and 5:2 by cutting the longer side: 300 high allows 300 * 5 /
    // 2 = 750 wide, and 400 wide allows 400 * 3 / 4 = 300 high. 640 x 360 lies between and stays
    // whole.
    const std::pair<Size, Size> cases[] = {
        {{900, 300}, {750, 300}}, {{640, 360}, {640, 360}}, {{400, 400}, {400, 300}}};
    for (const auto& [screen, part] : cases) {
        host::program::StartHeadless(screen.Width, screen.Height);
        EXPECT_EQ(TarvexPlugin::GetSteamScreenSize(), part);
    }
}

}  // namespace
}  // namespace tarvex
