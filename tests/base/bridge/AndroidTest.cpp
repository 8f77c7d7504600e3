/*
 * Checks what the bridge asks of Android and how it turns the answers into its own types, with no
 * device. A test puts values into the fake's answers under the name of a method or field, runs an
 * operation, and compares the texts of the calls that TakeCalls hands over. TakeCalls also empties
 * the list, so each comparison covers just the calls since the last one; an empty list proves that
 * a value was already known or that there was nothing to ask. A name without an answer plays the
 * platform that returns nothing.
 */
#include "tests/base/app/App.h"
#include "tests/base/bridge/FakeAndroid.h"

#include "base/app/Bundle.h"
#include "base/bridge/AdMobPlugin.h"
#include "base/bridge/DisplayMetrics.h"
#include "base/bridge/WebBoxPlugin.h"
#include "base/port/time/JCalendar.h"
#include "base/resources/Image.h"

#include <thread>

namespace tarvex {
namespace {

using namespace TarvexPlugin;
using Calls = std::vector<std::string>;

class OnAndroid : public ::testing::Test {
  protected:
    OnAndroid() {
        app.Start();
        // Starting the app asks the platform too; those calls are dropped so that tests count from
        // nothing.
        android.TakeCalls();
    }
    // ROOT_FOLDER is static and would otherwise reach the next test as a prefix of its preference
    // keys.
    ~OnAndroid() override { Config::ROOT_FOLDER = u""; }

    TestApp app;
    FakeAndroid android;
};

TEST_F(OnAndroid, ShowsTheBannerThatTheSettingsWant) {
    Canvas& canvas = Canvas::GetInstance();
    EXPECT_FALSE(canvas.UpdateAdMobView());
    android.answers["createAdMobView"] = android.MakeObject("banner");
    Config::ADMOB_ENABLE = true;
    // The part after @ja is taken, without the two spaces before it, which is why the call below
    // names the unit as one.
    Config::AD_UNIT_ID = u"@en two @ja  one";
    EXPECT_TRUE(canvas.UpdateAdMobView());
    // The result tells whether something changed: with the banner up and the settings the same, it
    // is false.
    EXPECT_FALSE(canvas.UpdateAdMobView());
    EXPECT_TRUE(canvas.GetAdMobView());
    EXPECT_EQ(android.TakeCalls().at(1), "AdMobView.createAdMobView(0, one, False, 1)");

    android.answers["getParam"] = u"1280";  // the screen had another size then
    // The settings are as before, so it is the new answer of getParam alone that counts as a
    // change here.
    EXPECT_TRUE(canvas.UpdateAdMobView());
    Config::ADMOB_ENABLE = false;
    EXPECT_TRUE(canvas.UpdateAdMobView());
    EXPECT_FALSE(canvas.GetAdMobView());
    EXPECT_EQ(android.TakeCalls().back(), "AdMobView.removeAdMobView()");
}

TEST_F(OnAndroid, MovesFingersWhenTheStatusBarGoes) {
    app.forms_.Push(Make<FormBase>(1));
    app.HostUpdate();
    EXPECT_FALSE(app.TouchOffset);
    host::program::StartHeadless(240, 260);
    // A new size is noticed by an update, with no touch needed, so TouchOffset is looked at only
    // after this.
    app.HostUpdate();
    EXPECT_TRUE(app.TouchOffset);
}

TEST_F(OnAndroid, EachOperationIsOneCall) {
    // Put before preference keys, so 0001 becomes g1/0001 in the rows below. SaveToSd gets no such
    // prefix and loses the ../ of its name.
    Config::ROOT_FOLDER = u"g1/";
    const Bytes data{1, 2};
    const std::int64_t pattern[] = {0, 50};
    const RecordMap record{{u"a", 1}};
    const Ref<PlatformObject> advert = android.MakeObject("advert");
    android.answers["isStart"] = true;
    // With existPreference false, GetPreference gives nullopt; with saveToSd false, SaveToSd gives
    // null instead of a path.
    android.answers["existPreference"] = android.answers["saveToSd"] = false;
    // Each row pairs an operation with the text of the first call it must make. Some arguments are
    // worked out on the way: SendNotification(5, ...) sends 1600000000005, the 5 added to
    // 1600000000000, and ExistsSQL takes the column to select from its condition, id out of id=?.
    const struct {
        const char* call;
        std::function<void()> operation;
    } rows[] = {
        {"Config.init(1, True)", [] { Init(1, true); }},
        {"Config.finish()", [] { Finish(); }},
        {"Utility.vibrator([0 50])", [&] { Vibrator(pattern); }},
        {"Utility.showToast(t, 0)", [] { ShowToast(u"t"); }},
        {"Utility.showDialog(3, t, m, a,b)",
         [&] {
             android.answers["showDialog"] = 4;
             EXPECT_EQ(ShowDialog(3, u"t", u"m", u"a,b"), 4);
         }},
        {"Utility.startInputPanel(t, x, 1, y, n, 8)", [] { StartFepPanel(u"t", u"x", 1, u"y", u"n", 8); }},
        {"Utility.startLanguagePanel([a b], 1, null, 0)",
         [] {
             StartLanguagePanel({u"a", u"b"}, 1, nullptr, 0);
         }},
        {"Utility.putPreference(g1/0001, [1 2])", [&] { PutPreference(u"0001", data); }},
        {"Utility.existPreference(g1/0001)", [] { EXPECT_EQ(GetPreference(u"0001"), std::nullopt); }},
        {"Utility.removePreference(g1/0001)", [] { RemovePreference(u"0001"); }},
        {"Utility.saveToSd(a.png, [1 2])", [&] { EXPECT_EQ(SaveToSd(u"../a.png", data), nullptr); }},
        {"Utility.sendNotification(1600000000005, t, @id 1)", [] { SendNotification(5, u"t", u"@id 1"); }},
        {"Utility.cancelNotifications(True, False)", [] { CancelNotifications(true, false); }},
        {"Utility.requestPermission(p)", [] { RequestPermission2(u"p"); }},
        {"Utility.launchApplication(a.b, x)",
         [&] {
             android.answers["launchApplication"] = true;
             EXPECT_TRUE(LaunchApplication(u"a.b", u"x", true));
         }},
        {"Utility.setResult(1, a = \"x\\\"\\\\\"  , b = \"\" )",
         [] {
             const std::pair<Text, Text> extras[] = {{u"a", u"x\"\\"}, {u"b", u""}};
             SetResult(1, extras);
         }},
        {"Utility.setParam(n, v)", [] { SetParam(u"n", u"v"); }},
        {"Utility.InsertSQL(t, [0 0 0 1 97 0 0 0 0 1])", [&] { InsertSQL(u"t", record); }},
        {"Utility.DeleteSQL(t, id=?, [7])", [] { DeleteSQL(u"t", u"id=?", {u"7"}); }},
        {"Utility.SelectSQL(t, id, id=?)", [] { EXPECT_FALSE(ExistsSQL(u"t", u"id=?")); }},
        {"Interstitial.startInterstitialAd(u)",
         [] { EXPECT_EQ(AdMobPlugin::LoadInterstitialAd(u"u"), nullptr); }},
        {"advert.isStart()", [&] { EXPECT_TRUE(AdMobPlugin::IsStart(advert)); }},
        {"WebBox.setViewRect(1, 2, 3, 4)", [] { WebBoxPluginOld::SetViewRect(1, 2, 3, 4); }},
    };
    for (const auto& row : rows) {
        android.TakeCalls();
        row.operation();
        const Calls calls = android.TakeCalls();
        // Has to stop the test, as front() of an empty vector is undefined.
        ASSERT_FALSE(calls.empty()) << row.call;
        // Looks at the first call alone; an operation may make others after it.
        EXPECT_EQ(calls.front(), row.call);
    }
    // These settle the matter without the platform: nothing to cancel, no permission named, and a
    // condition without =? that is refused before a query is made.
    CancelNotifications(false, false);
    EXPECT_TRUE(HasPermission(nullptr));
    EXPECT_FALSE(CheckPermissionConfirmAfter(u""));
    EXPECT_THROW(ExistsSQL(u"t", u"id"), port::ArgumentException);
    EXPECT_EQ(android.TakeCalls(), Calls()) << "nothing to ask";
}

TEST_F(OnAndroid, AnswersAreTurnedIntoOurs) {
    android.answers["getPreferenceKeys"] = u"\"0001\",\"g1/0001\",,\"g1/0002\"";
    // With no root folder, keys that lie in a folder are left out, and so is the empty entry
    // between the two commas.
    EXPECT_EQ(GetPreferenceKeys(), std::vector<Text>{u"0001"});
    Config::ROOT_FOLDER = u"g1/";
    // With a root folder, only keys that begin with it are given, and they keep the prefix.
    EXPECT_EQ(GetPreferenceKeys(), (std::vector<Text>{u"g1/0001", u"g1/0002"}));

    android.answers["getInputPanelResult"] = u",\"name\"";
    // The part before the comma is empty and has no quotes, which gives null and not an empty
    // text.
    EXPECT_EQ(GetFepPanelResult().confirmed, nullptr);
    EXPECT_EQ(GetFepPanelResult().text, u"name");

    // No answers are set for these three, and each takes that its own way: an empty list, null, or
    // an exception.
    EXPECT_EQ(GetNotificationData(), std::vector<Text>());
    EXPECT_EQ(GetGCMRegistrationId(), nullptr);
    EXPECT_THROW(GetNotificationFilter(), port::InvalidCastException);

    android.answers["hasIntent"] = true;
    // The same format that SetResult writes, spaces included, so this checks the way back.
    android.answers["getIntentExtras"] = u"a = \"x\\\"\\\\\"  , b = \"\" ";
    const std::optional<Bundle> extras = GetIntentExtras();
    // Must stop the test when it fails, since extras is dereferenced below.
    ASSERT_TRUE(extras);
    EXPECT_EQ(extras->GetString(u"a"), u"x\"\\");
    EXPECT_EQ(extras->GetString(u"b"), u"");
}

TEST_F(OnAndroid, FactsAreAskedOnceAndSizesAfterAChange) {
    EXPECT_EQ(GetSDK(), 25);
    EXPECT_TRUE(IsTablet());
    EXPECT_EQ(GetSystemBarHeight(), 48);
    // The three facts above were learned while the app started, so asking for them makes no call.
    EXPECT_EQ(android.TakeCalls(), Calls());

    EXPECT_EQ(GetStatusBarHeight(), 24);
    EXPECT_EQ(GetAppWidth(), 240);
    EXPECT_EQ(GetScaleRatio(240, 240), 150);
    // Width and height are fetched together, though only the width was wanted; that is why
    // GetAppHeight below costs nothing.
    EXPECT_EQ(android.TakeCalls(),
              (Calls{"Utility.getStatusBarHeight()", "Utility.getAppWidth()", "Utility.getAppHeight()",
                     "Utility.getScaleRatio(240, 240, 0, 0)"}));
    GetScaleRatio(240, 240);
    GetAppHeight();
    GetStatusBarHeight();
    EXPECT_EQ(android.TakeCalls(), Calls());
    ResetResolution();
    GetStatusBarHeight();
    GetAppHeight();
    // One call for the status bar and two for the size, as the first time.
    EXPECT_EQ(android.TakeCalls().size(), 3u);

    host::program::StartHeadless(200, 240);  // turned
    // The size is kept, so a turned screen shows in GetAppWidth only after this.
    UpdateAppSize();
    EXPECT_EQ(GetAppWidth(), 200);
    EXPECT_EQ(GetSafeArea(), Padding(0, 44, 0, 34));
    EXPECT_EQ(GetSensorHousing(), Alignment::Top);

    android.answers["SDK_INT"] = 26;
    // Reads the facts again, without which the SDK would stay at 25. The calls this makes are
    // dropped by the next line.
    Init(0, false);
    android.TakeCalls();
    // With 25 the height was asked for and came as 24; with 26 both values are known to be
    // nothing, and no call is made.
    EXPECT_EQ(GetStatusBarHeight() + GetStatusBarPosition(), 0);
    EXPECT_EQ(android.TakeCalls(), Calls());
    // Puts BUILD_TYPE back at the end of the test, as Config is static.
    const Temporarily build(Config::BUILD_TYPE, Config::BUILDTYPE_SUGO);
    EXPECT_EQ(GetAppHeight(), 240);
    // With this build type the height is had without asking getAppHeight.
    EXPECT_EQ(android.TakeCalls(), Calls{"Utility.getAppWidth()"});
}

TEST_F(OnAndroid, SharesWhatThereIs) {
    android.answers["FLAG_GRANT_READ_URI_PERMISSION"] = 1;
    // Text and address are joined by a tab, which stays even though the text is empty. The picture
    // makes the type image/png and needs the flag for reading, answered as 1 above. Calls without
    // an answer give null, which is then passed on, as to startActivity.
    ShowShareChooser(u"", u"https://x", u"/p.png");
    EXPECT_EQ(
        android.TakeCalls(),
        (Calls{"Intent.new()", "Intent.setAction(android.intent.action.SEND)", "Intent.setType(image/png)",
               "Intent.putExtra(android.intent.extra.TEXT, \thttps://x)", "activity.getApplicationContext()",
               "File.new(/p.png)", "FileProvider.getUriForFile(null, a.b.fileprovider, <File>)",
               "Intent.addFlags(1)", "Intent.putExtra(android.intent.extra.STREAM, null)",
               "Intent.createChooser(<Intent>, )", "activity.startActivity(null)"}));
}

TEST_F(OnAndroid, ReadsTheRecordsItPacks) {
    const RecordMap record{{u"a", 1}, {u"b", {}}, {u"c", u"x"}, {u"d", Bytes{1, 2}}};
    const Bytes packed = PackRecords(record);
    EXPECT_EQ(packed, (Bytes{0,   0, 0, 1, 'a', 0, 0,   0, 0, 1, 0, 0,   0, 1, 'b', 3, 0, 0, 0, 1,
                             'c', 1, 0, 0, 0,   1, 'x', 0, 0, 0, 1, 'd', 2, 0, 0,   0, 2, 1, 2}));
    // A row is a record with its length before it in four bytes, highest first. The record here
    // has 39 bytes, so the last of the four is enough; a test record of more than 255 would need
    // the others too.
    Bytes rows{0, 0, 0, static_cast<std::uint8_t>(packed.size())};
    rows.insert(rows.end(), packed.begin(), packed.end());
    android.answers["SelectSQL"] = rows;
    EXPECT_EQ(SelectSQL(u"t"), std::vector<RecordMap>{record});
    rows[3] = 200;  // more than there is
    android.answers["SelectSQL"] = rows;
    // The length now says 200 where 39 bytes follow, and reading must stop with an exception
    // instead of running past the end.
    EXPECT_THROW(SelectSQL(u"t"), port::EndOfStreamException);
}

TEST_F(OnAndroid, FindsTheReferrerOfAKey) {
    android.answers["getInstallReferrer"] = u"a=1&b= x%20&c&d=4&e";
    // No key gives the whole text. Values come as they are, with the space and %20 of b left in.
    // The key c&d is looked for as plain text and finds 4. Case counts, so A is not a, and e has
    // no equals sign and so no value.
    const std::pair<Text, Text> cases[] = {{nullptr, u"a=1&b= x%20&c&d=4&e"},
                                           {u"a", u"1"},
                                           {u"b", u" x%20"},
                                           {u"c&d", u"4"},
                                           {u"A", nullptr},
                                           {u"e", nullptr}};
    for (const auto& [key, value] : cases) {
        EXPECT_EQ(GetInstallReferrer(key), value);
    }
}

TEST_F(OnAndroid, LongWorkIsAskedFromAnotherThread) {
    android.answers["work"] = android.MakeObject("worker");
    android.answers["isRunning"] = true;
    android.answers["getResult"] = u"done";
    Text result;
    std::atomic<bool> ended = false;
    // CallStatic does not return until the work has ended, so it needs a thread of its own while
    // this one serves the calls.
    std::thread caller([&] {
        result = AsyncThread::CallStatic(u"x.Y", u"work", {});
        ended = true;
    });
    // Lets the calls run on this thread until the first is noted; from then on isRunning keeps the
    // caller waiting.
    while (android.TakeCalls().empty()) {
        app.ExecuteUIMethods();
    }
    EXPECT_FALSE(ended);
    android.answers["isRunning"] = false;
    while (!ended) {
        app.ExecuteUIMethods();
    }
    // Comes before result is read, as result is no atomic. A return before the join would end the
    // process, so the checks above are EXPECT and not ASSERT.
    caller.join();
    EXPECT_EQ(result, u"done");
}

TEST_F(OnAndroid, MeasuresTheDisplay) {
    android.answers["getWindowManager"] = android.MakeObject("windows");
    android.answers["getDefaultDisplay"] = android.MakeObject("display");
    // These are answered as floats and the fields of the next loop as whole numbers, as they are
    // typed in Android.
    for (const char* field : {"density", "scaledDensity", "xdpi", "ydpi"}) {
        android.answers[field] = 2.0f;
    }
    for (const char* field : {"densityDpi", "widthPixels", "heightPixels"}) {
        android.answers[field] = 320;
    }
    // Reads the fields, so the answers have to be in place before it.
    DisplayMetrics::Update();
    EXPECT_EQ(DisplayMetrics::Density, 2);
    EXPECT_EQ(DisplayMetrics::WidthPixels(), 320);
}

TEST_F(OnAndroid, DrawsTextsAsPictures) {
    // With no answer there is no picture, and the result is empty rather than an error.
    EXPECT_FALSE(MakeFontTexture(u"a", 0, 12));
    Bytes picture{0, 0, 0, 1, 0, 0, 0, 2, 0x80, 1, 2, 3, 0xFF, 4, 5, 6};
    android.answers["makeFontTextureBold"] = picture;
    const Ref<Image> image = MakeFontTextureBold(u"a", -1, 12, 2, 1);
    EXPECT_EQ(android.TakeCalls().back(), "Utility.makeFontTextureBold(a, -1, 12, 2, 1)");
    // The first byte of each pixel moves to its end: 0x80, 1, 2, 3 comes out as 1, 2, 3, 0x80. The
    // order of the two pixels is turned round as well.
    EXPECT_EQ(image->GetNativePixels(0, 0, 1, 2),
              (std::vector<host::Pixel>{{4, 5, 6, 0xFF}, {1, 2, 3, 0x80}}))
        << "an image's rows count from the bottom";
    picture[0] = 0x7F;  // wider than its pixels
    EXPECT_THROW(MakeFontTexture(picture), port::EOFException);

    // Two floats with the highest byte first: 0x41200000 is 10 and 0x3FC00000 is 1.5.
    android.answers["getFontTextureSize"] = Bytes{0x41, 0x20, 0, 0, 0x3F, 0xC0, 0, 0};
    EXPECT_EQ(GetFontTextureSize(u"a", 12), SizeF(10, 1.5f));
}

TEST_F(OnAndroid, TellsOfItsZoneItsUserAndItsDepthBuffer) {
    Init(0, false);
    android.answers["getDefault"] = android.answers["getTimeZone"] = android.MakeObject("zone");
    // No real zone has this name, so its offset can only come from the platform, which the four
    // calls below show.
    android.answers["getID"] = u"Mars/Base";
    android.answers["getRawOffset"] = 1234;
    android.TakeCalls();
    JTimeZone::GetDefault();
    EXPECT_EQ(android.TakeCalls(), (Calls{"TimeZone.getDefault()", "zone.getID()",
                                          "TimeZone.getTimeZone(Mars/Base)", "zone.getRawOffset()"}));

    // One object serves as both the context and the service, since the calls are told apart by
    // their method names.
    android.answers["getApplicationContext"] = android.answers["getSystemService"] =
        android.MakeObject("users");
    android.answers["getSerialNumberForUser"] = std::int64_t{10};
    EXPECT_FALSE(IsOwner());

    android.answers["GL_EXTENSIONS"] = 1;
    // There is no answer for glGetString yet, which must count as an extension that is not there.
    EXPECT_FALSE(SupportsDepth24());
    android.answers["glGetString"] = u"GL_a GL_OES_Depth24";
    // The answer writes Depth24 with a capital where the extension's name has a small letter, so
    // case must not matter. The false from before must not be remembered either.
    EXPECT_TRUE(SupportsDepth24());
}

}  // namespace
}  // namespace tarvex
