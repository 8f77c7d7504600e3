#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/port/Profiler.h"
#include "base/port/TarvexException.h"
#include "host/Clock.h"
#include "host/Files.h"
#include "host/Log.h"

#include <gmock/gmock.h>

using namespace tarvex;
using testing::ElementsAre;

namespace {

using Texts = std::vector<Text>;

struct Settings {
// Expands to one member per setting, initialised from the current value, so a setting added to
// CONFIG_FIELDS is saved and restored without a change here.
#define KEEP(Type, Name, Default) Type Name = Config::Name;
    CONFIG_FIELDS(KEEP)
#undef KEEP
};

/// Gives every setting back what it was.
class ConfigTest : public testing::Test {
  protected:
    void TearDown() override {
#define RESTORE(Type, Name, Default) Config::Name = before_.Name;
        CONFIG_FIELDS(RESTORE)
#undef RESTORE
    }

  private:
    // The test framework builds a new fixture for each test, so this copy is taken before the test
    // body changes anything.
    Settings before_;
};

// These constants hide the Config members of the same names, and Create reads them through the
// type it is given. Whatever is not named here is still found in Config.
struct GameConfig : Config {
    static constexpr bool DEBUG = false, PRINT = false, ENGINE_EDITOR = false, LANG_HI_ENABLE = false;
    static constexpr int APPLI_TYPE = APPLITYPE_STEAM, PID = 153;
};

TEST_F(ConfigTest, TakesTheGamesSettings) {
    Config::Create<GameConfig>();
    EXPECT_FALSE(Config::DEBUG || Config::PRINT || Config::LANG_HI_ENABLE);
    EXPECT_EQ(Config::PID, 153);
    // With ENGINE_EDITOR taken as false, the Steam type that the game asks for gives way to
    // Android. The next test keeps the editor setting and so expects Steam.
    EXPECT_EQ(Config::APPLI_TYPE, Config::APPLITYPE_ANDROID);
}

TEST_F(ConfigTest, APackageKeepsTheDeveloperSettingsOfItsRoot) {
    Config::Create<GameConfig>(false);
    EXPECT_TRUE(Config::DEBUG && Config::PRINT);
    EXPECT_TRUE(Config::LANG_HI_ENABLE);  // debug builds offer all
    EXPECT_EQ(Config::PID, 153);
    EXPECT_EQ(Config::APPLI_TYPE, Config::APPLITYPE_STEAM);  // in the editor
}

TEST_F(ConfigTest, BuildsTheServiceAddresses) {
    Config::Create<GameConfig>();
    Config::SERVER = u"https://example.org";
    // Init builds the addresses from PID and SERVER, so both must be set before it runs; 153
    // appears in the folder gm153 as well as in the query.
    Config::Init();
    EXPECT_EQ(Config::URL_RANKING, u"https://example.org/packages/gm153/ranking.php?&pid=153");
    EXPECT_EQ(Config::URL_DATA, u"https://example.org/packages/gm153/903/");
    EXPECT_EQ(Config::URL_SITE, u"https://example.org/android/?pid=153&from=on50");
    EXPECT_EQ(Config::NUMB_SERVER, u"https://example.org/ncmb/");
    Config::Init(true);
    EXPECT_EQ(Config::NUMB_SERVER, u"https://example.org/dev/ncmb/");
}

TEST_F(ConfigTest, OtherBuildsHaveTheirOwnAddressesAndFileNames) {
    Config::Create<GameConfig>();
    Config::SERVER = u"https://example.org";
    const struct {
        int type;
        Text site, ranking, file;
    } rows[] = {{Config::APPLITYPE_DOCOMO, u"http://old.example/?&from=gm153",
                 u"http://old.example/a/../../cgi/", u"a.gif"},
                {Config::APPLITYPE_IPHONE, u"https://example.org/iphone/?pid=153&from=on50",
                 u"https://example.org/packages/gm153/../../cgi/", u"a.png"},
                {Config::APPLITYPE_STEAM, u"https://example.org/steam/?pid=153",
                 u"https://example.org/packages/gm153/../../cgi/", u"a.png"}};
    for (const auto& row : rows) {
        Config::APPLI_TYPE = row.type;
        // Every row passes the same jar address, but only the DOCOMO build uses it: it takes the
        // folder a/ and climbs from there to cgi. The other two start from SERVER and the gm153
        // folder.
        Config::Init(false, u"http://old.example/a/b.jar");
        EXPECT_EQ(Config::URL_SITE, row.site);
        EXPECT_EQ(Config::URL_RANKING, row.ranking + u"ranking.php?&pid=153");
        // DOCOMO keeps gif files, while the other two builds use png.
        EXPECT_EQ(Config::ConvertExtension(u"a.gif"), row.file);
    }
}

TEST_F(ConfigTest, ReadsConfigInf) {
    host::files::OpenDataFolder("data");
    EXPECT_EQ(Config::GetConfigValue(u"key"), nullptr);
    host::files::Write("data/config.inf", "keys = no\n key=not this\r\n  key  =  abc12 \r\nkey = second\n");
    // The name must match whole, so keys does not count, and the line with key=not this is passed
    // over. Spaces and the carriage return around abc12 are cut off, and the later key line does
    // not replace it.
    EXPECT_EQ(Config::GetConfigValue(u"key"), u"abc12");
    // Extensions are replaced inside a path too, not only at its end.
    EXPECT_EQ(Config::ConvertExtension(u"a.gif/b.mld"), u"a.png/b.ogg");
}

struct Listener : LogListener {
    void OnRecvLog(const Text& line) override { lines.push_back(line); }
    std::vector<Text> lines;
};

TEST(Log, WritesWhilePrintIsOnAndTellsTheListenerAlways) {
    std::vector<std::string> written;
    host::log::SetSink([&](std::string_view line) { written.emplace_back(line); });
    Listener listener;
    Log::SetListener(&listener);
    // The sink and the listener refer to locals of this test. This guard is declared after them
    // and so runs before they are destroyed, even when the test leaves early.
    const port::Finally restore([] {
        host::log::SetSink({});
        Log::SetListener(nullptr);
    });
    const port::IOException error(u"disk full");
    {
        const port::Temporarily print(Config::PRINT, true);
        // A null text gives an empty line, which is neither written nor reported.
        EXPECT_EQ(Log::Info(Text()), u"");
        EXPECT_TRUE(written.empty());
        EXPECT_EQ(Log::Info(u"load", error), u"IO:load");
        // The kind of the exception becomes the prefix IO, and its description follows as a line
        // of its own.
        EXPECT_THAT(written, ElementsAre("IO:load", "IOException: disk full"));
        written.clear();
    }
    const port::Temporarily print(Config::PRINT, false);
    EXPECT_EQ(Log::Error(u"save", std::make_exception_ptr(error)), u"IO:save");
    EXPECT_TRUE(written.empty());
    // Only the Error line has reached the listener, although it was set during the Info calls too,
    // and it arrived while PRINT was off.
    EXPECT_EQ(listener.lines, (Texts{u"IO:save"}));
}

TEST(Log, KeepsLinesAcrossRuns) {
    const port::Temporarily print(Config::PRINT, false);
    // Clears what an earlier run may have stored. The stored lines do not depend on PRINT, which
    // is off here.
    Log::Delete();
    Log::Write(u"a");
    Log::Write(u"b");
    EXPECT_EQ(Log::Read(), u"a\nb\n");
    Log::Delete();
    EXPECT_EQ(Log::Read(), u"");
}

TEST(NotPermitException, TellsThePlayerWhatToDo) {
    const NotPermitException error(NotPermitException::PermissionType::Storage, u"write");
    EXPECT_EQ(
        error.DisplayMessage(),
        u"権限：ストレージを許可して起動し直してください。<br>※ゲームの保存に必要となります。<br>write");
}

class ProfilerTest : public testing::Test {
  protected:
    // A virtual clock moves only when Work advances it, so the times below are exact and nothing
    // sleeps.
    void SetUp() override { host::clock::UseVirtual(0); }
    void TearDown() override {
        Profiler::SetEnabled(false);
        Profiler::SetVisible(false);
    }

    static void Work(int millis) { host::clock::Advance(millis * host::clock::kTicksPerSecond / 1000); }
    /// A: 2 ms of its own and 3 ms in B, then B alone for 1 ms.
    static void RunFrame() {
        {
            // A sample lasts as long as the returned object, so it must be kept in a variable. At
            // the closing brace b ends before a, which nests B inside A.
            const auto a = Profiler::BeginSample(u"A");
            Work(2);
            const auto b = Profiler::BeginSample(u"B");
            Work(3);
        }
        const auto b = Profiler::BeginSample(u"B");
        Work(1);
    }
    static std::vector<Text> Measure(Profiler::Modes mode) {
        Profiler::SetMode(mode);
        Profiler::SetEnabled(true);
        for (int i = 0; i < 2; ++i) {
            RunFrame();
            Profiler::FrameUpdate();
        }
        // The rows are ready only after this call. They give times per frame: A shows 5.00,
        // although two frames took 10 ms.
        Profiler::SecondUpdate();
        std::vector<Text> rows;
        for (const Profiler::Row& row : Profiler::Logs()) {
            rows.push_back(row.label + row.time);
        }
        return rows;
    }
};

TEST_F(ProfilerTest, TimesSamplesByMode) {
    // Normal counts the nested time, 2 + 3 = 5 for A, and keeps the two places of B apart, the
    // inner one indented.
    EXPECT_EQ(Measure(Profiler::Modes::Normal), (Texts{u"A (1)  5.00", u"　B (1)  3.00", u"B (1)  1.00"}));
    EXPECT_EQ(Profiler::GetSampleTime(u"B"), 4);
    // Unit leaves out the nested samples, so A keeps its own 5 - 3 = 2.
    EXPECT_EQ(Measure(Profiler::Modes::Unit), (Texts{u"A (1)  2.00", u"　B (1)  3.00", u"B (1)  1.00"}));
    // Flat joins samples of one name wherever they ran: B has 2 calls and 3 + 1 = 4 ms.
    EXPECT_EQ(Measure(Profiler::Modes::Flat), (Texts{u"A (1)  2.00", u"B (2)  4.00"}));
}

TEST_F(ProfilerTest, DropsASampleLeftOpenAtTheFramesEnd) {
    Profiler::SetEnabled(true);
    auto open = Profiler::BeginSample(u"open");
    Profiler::FrameUpdate();
    const auto next = Profiler::BeginSample(u"next");
    Profiler::FrameUpdate();
    // This sample belongs to a frame that is over. Ending it late must do no harm, and next must
    // not have become its child, which would give it a depth of 1.
    open.Dispose();
    Profiler::SecondUpdate();
    for (const Profiler::Row& row : Profiler::Logs()) {
        EXPECT_EQ(row.depth, 0);
    }
}

TEST_F(ProfilerTest, StepsThroughItsStates) {
    for (const auto mode : {Profiler::Modes::Normal, Profiler::Modes::Unit, Profiler::Modes::Flat}) {
        for (const bool enabled : {true, false}) {
            // One round takes seven calls: each mode enabled and then disabled, then hidden.
            // TearDown does not reset the mode, so the step out of hiding has to choose Normal
            // itself.
            Profiler::ChangePattern();
            EXPECT_TRUE(Profiler::Visible());
            EXPECT_EQ(Profiler::Mode(), mode);
            EXPECT_EQ(Profiler::Enabled(), enabled);
        }
    }
    Profiler::ChangePattern();
    EXPECT_FALSE(Profiler::Visible() || Profiler::Enabled());
}

}  // namespace
