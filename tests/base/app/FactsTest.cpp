/*
 * Feeds small texts, files and folders to the services a program uses at launch and compares what
 * comes back. Most tests call static functions or build one object directly. Those for links and
 * display facts build a TestApp first, and the settings test writes its own content file and opens
 * that folder before the settings object looks for it.
 */
#include "base/app/Bundle.h"
#include "base/app/InterfaceBase.h"
#include "base/app/LaunchFacts.h"
#include "tests/base/app/App.h"

#include "base/app/dialogs/WebBox.h"
#include "base/bridge/DisplayMetrics.h"
#include "host/Assets.h"
#include "host/Files.h"

#include <gtest/gtest.h>

namespace tarvex {
namespace {

TEST(Bundle, ReadsPairs) {
    // Blanks, commas and equals signs all separate outside quotes, so "a 1, b 2" reads like "a=1
    // b=2". Inside quotes they belong to the value, though a leading blank is trimmed. For a
    // repeated key the last value wins: "a=1 a=3" gives 3.
    const struct {
        const char16_t *line, *key, *value;
    } cases[] = {
        {u"a=1 b=2", u"b", u"2"},
        {u"a 1, b 2", u"b", u"2"},
        {u"k=\"x y,z=w\" b=2", u"k", u"x y,z=w"},
        {u"k=\"say \\\"hi\\\"\"", u"k", u"say \"hi\""},
        {u"k=\" x\"", u"k", u"x"},
        {u"k=\"\" b=2", u"b", u"2"},  // an empty value ends at its quote
        {u"a=1 a=3", u"a", u"3"},
        {u"word", u"word", u""},
    };
    for (const auto& c : cases) {
        const Bundle bundle{Text(std::u16string_view(c.line))};
        EXPECT_EQ(bundle.GetString(Text(std::u16string_view(c.key)), nullptr), std::u16string_view(c.value));
    }
    // Separators alone make no pair, not even one with an empty key.
    EXPECT_TRUE(Bundle(u" ,= ").IsEmpty());

    const Bundle numbers(u"n=12 bad=12x f=-1.5");
    EXPECT_EQ(numbers.GetInt(u"n"), 12);
    // The whole text has to be a number: "12x" is not read as 12 but gives the default, or throws
    // where none is passed.
    EXPECT_EQ(numbers.GetInt(u"bad", 7), 7);
    EXPECT_EQ(numbers.GetFloat(u"f"), -1.5f);
    EXPECT_THROW(numbers.GetInt(u"bad"), port::FormatException);
    EXPECT_THROW(numbers.GetLong(u"none"), port::ArgumentException);
}

TEST(Settings, AreHandedOnByField) {
    host::files::Write("content/SerializedObjects/TestInterface.txt",
                       "rate = 3\nonly at start=True\nunknown = 1\nbroken = x\nname= a b \r\n"
                       "area = (x:1.00, y:2.00, width:30.50, height:4.00)\n");
    host::assets::Open("content");
    struct Settings : InterfaceBase {
        Settings() : InterfaceBase(u"TestInterface") {
            Add<int>(u"rate", rate, [this](int value) { pushed.push_back(Concat(u"rate ", value)); });
            // The false at the end holds this field back from OnCreate, so its push comes with
            // OnStart.
            Add<bool>(
                u"only at start", late, [this](bool value) { pushed.push_back(ToText(value)); }, false);
            Add<int>(u"broken", broken, [this](int value) { pushed.push_back(Concat(u"broken ", value)); });
            Add<Text>(u"name", name, [this](const Text& value) { pushed.push_back(value); });
            Add<RectF>(u"area", area, [this](const RectF& value) { pushed.push_back(ToText(value.Width)); });
        }
        int rate = 0, broken = 9;
        bool late = false;
        Text name;
        RectF area;
        std::vector<Text> pushed;
    } settings;
    settings.OnCreate();
    settings.OnCreate();
    // Four pushes after two calls of OnCreate: the second call hands on nothing. The unreadable
    // "x" leaves broken at its 9, which is pushed all the same.
    EXPECT_EQ(settings.pushed, (std::vector<Text>{u"rate 3", u"broken 9", u"a b", u"30.5"}));
    settings.OnStart();
    EXPECT_EQ(settings.pushed.back(), u"True");
}

TEST(LaunchArguments, AreCutAtBlanksOutsideQuotes) {
    EXPECT_EQ(LaunchFacts::SplitArguments(u"-a \"b c\" d"), (std::vector<Text>{u"-a", u"b c", u"d"}));
    // A quoted nothing counts as an argument, an empty line has none.
    EXPECT_EQ(LaunchFacts::SplitArguments(u"\"\""), std::vector<Text>{u""});
    EXPECT_EQ(LaunchFacts::SplitArguments(u""), std::vector<Text>());
}

TEST(Links, CarryTheLanguageAndFindTheStore) {
    struct App : TestApp {
        App() {
            Start();
            forms_.Push(Make<TestForm>("a", steps));
            Frame();
        }
        Steps steps;
    } app;
    // A headless run only tells where it would have gone.
    testing::internal::CaptureStderr();
    EXPECT_TRUE(Canvas::OpenBrowser(u"https://shop.example/p?a=1#top"));
    EXPECT_TRUE(Canvas::OpenBrowser(u"market://details?id=a.b.c"));
    EXPECT_FALSE(Canvas::OpenBrowser(u"file:///etc/passwd"));
    const std::string log = testing::internal::GetCapturedStderr();
    // The language goes before the fragment, since a browser does not send what follows the # to
    // the server.
    EXPECT_NE(log.find("https://shop.example/p?a=1&_lh=ja-JP#top"), std::string::npos) << log;
    EXPECT_NE(log.find("/store/apps/details?id=a.b.c&referrer="), std::string::npos) << log;
    EXPECT_EQ(log.find("passwd"), std::string::npos);
}

TEST(Facts, AreKnownBeforeTheFirstFrame) {
    // Neither Start nor Frame is called, so construction alone has to supply the answers.
    const TestApp app;
    EXPECT_TRUE(app.IsAutoOrientation());
    EXPECT_GT(DisplayMetrics::WidthPixels(), 0);
    EXPECT_FALSE(WebBox(nullptr, WebBoxFlags::Old).Visible());
}

TEST(Folders, AreCopiedIntoOneThatExistsButOverNoFile) {
    host::files::Write("from/sub/a", "a");
    host::files::Write("to/b", "b");
    LaunchFacts::CopyDirectory(u"from", u"to");
    EXPECT_EQ(host::files::List("to"), (Steps{"b", "sub/a"}));
    // The first copy has put sub/a there, so the same copy now meets a file and throws.
    EXPECT_ANY_THROW(LaunchFacts::CopyDirectory(u"from", u"to"));
}

}  // namespace
}  // namespace tarvex
