/*
 * Runs small games frame by frame to check crash reports, packaged files and settings, booting,
 * and the turning of notifications into gifts. Tests supply forms whose callbacks throw or note
 * their steps, and a TestHub that stands in for the online service. Settings, records, language
 * and the hub's instance are shared by the process, so content, configuration and hub must be in
 * place before the TestGame is built, and tests that change lasting state put it back.
 */
#include "base/app/OnlineServices.h"
#include "base/io/RecordStore.h"
#include "base/io/Storage.h"
#include "base/port/TarvexException.h"
#include "base/resources/ResourceManager.h"
#include "base/resources/SoundPlayer.h"
#include "base/text/Language.h"
#include "framework/core/ServiceHub.h"
#include "framework/engine/TfBootFormEngine.h"
#include "framework/engine/TfGameFormEngine.h"
#include "host/Assets.h"
#include "host/Files.h"
#include "host/Settings.h"
#include "tests/framework/engine/Game.h"
#include "tests/support/TempFolder.h"

#include <gmock/gmock.h>

#include <initializer_list>
#include <string_view>
#include <thread>
#include <utility>

namespace tarvex::framework {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

std::string Report() {
    return host::settings::GetText(TfMain::PREF_ERROR);
}

// The report holds the added lines, then the exception, then the forms from the bottom of the
// stack up. The form that threw is set to finish. A second crash in the same game must leave the
// first report in place, since that one is nearest to the cause.
TEST(EngineTest, ACrashIsReportedOnceWithTheFormsAndWhatTheyDid) {
    TestGame game;
    Steps steps;
    const auto crash = [&](std::u16string_view message) {
        const auto form = Make<NotingForm>("shop", steps);
        form->onUpdate = [=] {
            TfMain::AddErrorInfo(u"route of a customer");
            TfMain::AddErrorInfo(u"room 3");
            throw port::IOException(Text(message));
        };
        game.Forms().Push(form);
        game.Frame();
        return form;
    };
    const auto form = crash(u"first");
    EXPECT_THAT(Report(), StartsWith("route of a customer\nroom 3\n"));
    EXPECT_THAT(Report(),
                HasSubstr("first\nForm Stack Trace:\nTfFormBase type=Unknown(-1),state=Unknown(-1)\n"
                          "shop type="));
    EXPECT_EQ(FormManagerBase::MODE_FINISH, form->GetProcessMode());

    crash(u"second");
    EXPECT_THAT(Report(), HasSubstr("first"));
}

// The first frame notes "route" and ends well. The second throws before noting anything, so the
// report begins with an empty line where the notes would be.
TEST(EngineTest, WhatWasDoneInAFrameThatWentWellIsForgotten) {
    TestGame game;
    Steps steps;
    const auto form = Make<NotingForm>("shop", steps);
    form->onUpdate = [&] {
        if (form->frame_ == 2) throw port::IOException(u"late");
        TfMain::AddErrorInfo(u"route");
    };
    game.Forms().Push(form);
    game.Frames(2);
    EXPECT_THAT(Report(), StartsWith("\nIOException: late\n"));
}

// Draw throws in all three frames, yet frame_ still rises by three: an error in drawing costs the
// picture but neither the update nor the program.
TEST(EngineTest, TheGameGoesOnWithoutAPictureThatFails) {
    struct Surfaces : SurfaceManagerBase {
        void AdjustSurfaceLayout() override {}
        void Draw(Graphics& /*g*/) override { throw port::IOException(u"no font"); }
    } surfaces;
    TestGame game;
    Canvas::GetInstance().SetSurfaceManager(&surfaces);
    const Ref<TfFormBase> form = As<TfFormBase>(game.Forms().GetTopForm());
    const int before = form->frame_;
    game.Frames(3);
    EXPECT_EQ(before + 3, form->frame_);
    EXPECT_FALSE(game.IsTermination());
}

// --- Start -------------------------------------------------------------------------------------------------

/// The packaged files of a game.
class Content {
  public:
    explicit Content(std::initializer_list<std::pair<std::string, std::string_view>> files) {
        for (const auto& [name, text] : files)
            host::files::Write((folder_.Path() / name).string(),
                               std::span(reinterpret_cast<const std::uint8_t*>(text.data()), text.size()));
        host::assets::Open(folder_.Path().string());
    }
    // Points the assets to an empty folder before folder_ is deleted, so later games find none of
    // these files.
    ~Content() {
        const support::TempFolder nothing;
        host::assets::Open(nothing.Path().string());
    }

  private:
    support::TempFolder folder_;
};

// Saves are copied in number order up to the first missing one, so 0004 stays behind the gap at
// 0003. A record that the player already has, here 0001, is kept, but the copying goes on to 0002.
TEST(EngineTest, ShippedSavesNeverReplaceThePlayersAndSettingsReachTheGame) {
    const Content content{
        {"Data/save/0000.dat", ""},
        {"Data/save/0001.dat", "first"},
        {"Data/save/0002.dat", "second"},
        {"Data/save/0004.dat", "beyond a gap"},
        {"SerializedObjects/TarvexGameInterface.txt", "frameRate = 30\n"},
        {"SerializedObjects/TarvexEngineInterface.txt", "bgmVolume = 5\nlandscapeGame = true\n"},
    };
    const auto record = [](const Text& name) {
        // A missing record reads as an empty text, which is how 0004 shows that it wasn't copied.
        const Bytes bytes = Storage::Read(Storage::MEDIA_RECORDSTORE, name).value_or(Bytes());
        return std::string(bytes.begin(), bytes.end());
    };
    Storage::Write(Storage::MEDIA_RECORDSTORE, u"0001", Bytes{'m', 'y'});
    {
        TestGame game;
        EXPECT_EQ("second", record(u"0002"));
        EXPECT_EQ("my", record(u"0001"));
        EXPECT_EQ("", record(u"0004"));
        EXPECT_EQ(30, game.Forms().FrameRate);
        // Settings count volume from 0 to 5 and the player from 0 to 255, so 5 is the loudest.
        EXPECT_EQ(255, SoundPlayer::GetInstance().GetVolume(SoundPlayer::TYPE_BGM));
        EXPECT_TRUE(Config::LANDSCAPE_GAME && Config::FULLSCREEN);
    }
    // The record store outlives the game, so the records are removed for the tests that follow.
    for (const Text& name : {Text(u"0000"), Text(u"0001"), Text(u"0002")})
        Storage::Delete(Storage::MEDIA_RECORDSTORE, name);
}

// Hides the APPLI_VERSION of Config, and so counts as a value that the game's own configuration
// names.
struct VersionedConfig : Config {
    static constexpr int APPLI_VERSION = 115;
};

// The file's version 300 loses to the 115 of VersionedConfig, while pid, which that class doesn't
// name, comes from the file. Create must run before the game starts and reads the settings.
TEST(EngineTest, SettingsNameTheGameUnlessItsConfigDoes) {
    const Content content{{"SerializedObjects/TarvexEngineInterface.txt", "pid = 7\nversion = 300\n"}};
    Config::Create<VersionedConfig>();
    const TestGame game;
    EXPECT_EQ(7, Config::PID);
    EXPECT_EQ(115, Config::APPLI_VERSION);
    EXPECT_EQ(u"115", TarvexEngineInterface::GetConfigValue("APPLI_VERSION"));
    EXPECT_FALSE(Config::DEBUG) << "what neither names stays";

    SoundPlayer::GetInstance().SetVolume(SoundPlayer::TYPE_BGM, 200);
    TarvexEngineInterface now;
    now.Refresh();
    // Refresh turns the current volume back into the settings' scale and cuts the fraction: 200 *
    // 5 / 255 is 3.9 and gives 3.
    EXPECT_EQ(3, now.bgmVolume);
    EXPECT_EQ(115, now.version);
}

// --- Boot --------------------------------------------------------------------------------------------------

class TestHub : public ServiceHub {
  public:
    TestHub() { SetInstance(this); }
    ~TestHub() override { SetInstance(nullptr); }

    bool AutoConnect() const override { return connects; }
    bool OfflineMode() const override { return false; }
    // Returns only when the test sets progress to 100, so a test that lets the hub connect must do
    // that.
    void Start() override {
        while (progress < 100)
            std::this_thread::yield();
    }
    int GetStartProgress() const override { return progress; }

    int GetValuesNum() const override { return static_cast<int>(values.size()); }
    Text GetValue(int index) const override { return port::At(values, index); }
    // The index must be valid, and later values move down by one, which matters to a caller that
    // removes while walking.
    void RemoveValue(int index) override { values.erase(values.begin() + index); }
    void AddPushGift(const Text& gift) override {
        gifts.push_back(gift);
        // Keeps how many values were left when the latest gift arrived, to show whether a value is
        // removed before or after its gift.
        valuesAtLastGift = GetValuesNum();
    }
    int GetGiftsNum() const override { return static_cast<int>(gifts.size()); }
    void ShowGifts() override { shown++; }

    bool connects = false;
    std::atomic<int> progress = 0;
    std::vector<Text> values, gifts;
    int shown = 0, valuesAtLastGift = 0;
};

class BootForm : public TfFormBase {
  public:
    BootForm() : TfFormBase(FormStyles::Boot) {}
    // Steps have to be added here, before loading begins, so onInit must be set before the form
    // enters the game.
    bool Init() override {
        onInit(*GetEngine<TfBootFormEngine>());
        return true;
    }
    std::function<void(TfBootFormEngine&)> onInit;
};

// The last argument of AddLoading orders the steps. Those with 0 run first, in the order added, so
// pictures comes before maps, and maps with 2 waits until the service has started. OnLoadComplete
// runs after the last step and replaces the boot form, which leaves one form on the stack.
TEST(EngineTest, TheGameBootsStepByStepThenAnotherFormTakesOver) {
    TestHub hub;
    hub.connects = true;
    // The service weighs 3, like the three steps together, and half of it counts as 1 in whole
    // numbers. With two steps done that gives (2 + 1) * 100 / 6 = 50.
    hub.progress = 50;
    Steps steps;
    const auto boot = [&] {
        auto form = Make<BootForm>();
        form->onInit = [&](TfBootFormEngine& engine) {
            const auto note = [&](const Text& name) { steps.push_back(name.ToUtf8()); };
            engine.AddLoading(note, u"tables", 0);
            engine.AddLoading(note, u"maps", 2);
            engine.AddLoading(note, u"pictures", 0);
            engine.OnLoadComplete = [&] {
                steps.push_back("done");
                TestGame::Forms().ChangeCurrentForm(Make<NotingForm>("title", steps));
            };
        };
        return form;
    };
    TestGame game(boot);
    const auto engine = As<TfFormBase>(game.Forms().GetTopForm())->GetEngine<TfBootFormEngine>();
    // Two of three steps of weight 1 and half of the service, which weighs as much as all of them.
    EXPECT_TRUE(game.Until([&] { return engine->LoadingProgress() == (2 + 1) * 100 / 6; }));
    EXPECT_THAT(steps, ElementsAre("tables", "pictures"));
    // Lets Start return, and with it the waiting step.
    hub.progress = 100;
    EXPECT_TRUE(game.Until([&] { return game.Forms().GetForm<NotingForm>() != nullptr; }));
    EXPECT_THAT(
        steps, ElementsAre("tables", "pictures", "maps", "done", "title.Init", "title.Update", "title.Draw"));
    EXPECT_EQ(1, game.Forms().GetFormsNum());
}

// The heavy step names no order and runs before light, which has 1. When light looks, 3 of the
// total weight of 4 is done, hence 75. The -1 tells that it hasn't looked yet.
TEST(EngineTest, AHeavyStepTakesMoreOfTheProgress) {
    TfBootFormEngine* engine = nullptr;
    std::atomic<int> progress = -1;
    TestGame game([&] {
        auto form = Make<BootForm>();
        form->onInit = [&](TfBootFormEngine& own) {
            engine = &own;
            own.AddLoading([&](const Text&) { progress = engine->LoadingProgress(); }, u"light", 1);
            own.AddLoading({.Method = [](const Text&) {}, .Weight = 3});
        };
        return form;
    });
    EXPECT_TRUE(game.Until([&] { return progress >= 0; }));
    EXPECT_EQ(75, progress);
}

// The exception in the first step ends the program, and the step ordered after it must not run.
TEST(EngineTest, AStepThatFailsEndsTheProgram) {
    Steps steps;
    TestGame game([&] {
        auto form = Make<BootForm>();
        form->onInit = [&](TfBootFormEngine& engine) {
            engine.AddLoading([](const Text&) { throw TarvexException(u"ファイルが壊れています"); }, u"maps",
                              0);
            engine.AddLoading([&](const Text&) { steps.push_back("next"); }, u"next", 1);
        };
        return form;
    });
    EXPECT_TRUE(game.Until([&] { return game.IsTermination(); }));
    EXPECT_TRUE(steps.empty());
}

// --- Gifts -------------------------------------------------------------------------------------------------

/// The player's message and the log of a boot that fails.
std::string TellOfBoot(const std::function<void(TfBootFormEngine&)>& onInit) {
    // Capturing starts before the game is built, so messages from its start are included too.
    testing::internal::CaptureStderr();
    TestGame game([&] {
        auto form = Make<BootForm>();
        form->onInit = onInit;
        return form;
    });
    EXPECT_TRUE(game.Until([&] { return game.IsTermination(); }));
    EXPECT_TRUE(host::program::HasFailed());
    return testing::internal::GetCapturedStderr();
}

// The package is only found missing when its step runs. The log must name the file, chip.dat, next
// to the general message for the player. package is declared outside the boot, so it outlives the
// game that loads into it.
TEST(EngineTest, ABootLogsThePackageThatIsMissing) {
    Ref<ResourceManager> package;
    const auto load = [&](TfBootFormEngine& engine) {
        Config::PRINT = true;
        engine.AddLoading(package, RecordStore::CreateResource(u"chip"), 0);
    };
    EXPECT_THAT(TellOfBoot(load), AllOf(HasSubstr("chip.dat"), HasSubstr("エラーが発生しました。")));
    // PRINT and the list of resource files are global and would otherwise reach the next tests.
    Config::PRINT = false;
    RecordStore::SetResourceFiles({});
}

// A folder is made at the path of record 0000 while booting, so the save can't be written as a
// file there. Unlike an error in a step, this is only reported: the loading completes and the game
// stays alive.
TEST(EngineTest, ABootThatCannotSaveSaysSoAndGoesOn) {
    const std::string record = host::files::DataFolder() + "/rs/0000";
    host::files::RemoveTree(host::files::DataFolder() + "/rs");
    testing::internal::CaptureStderr();
    bool isLoaded = false;
    TestGame game([&] {
        auto form = Make<BootForm>();
        form->onInit = [&](TfBootFormEngine& engine) {
            engine.AddLoading([&](const Text&) { host::files::MakeFolder(record); }, u"block", 0);
            engine.OnLoadComplete = [&] { isLoaded = true; };
        };
        return form;
    });
    EXPECT_TRUE(game.Until([&] { return isLoaded; }));
    EXPECT_FALSE(game.IsTermination());
    EXPECT_THAT(testing::internal::GetCapturedStderr(), HasSubstr("セーブに失敗しました"));
    // Frees the path again, or later saves of this record would fail too.
    host::files::RemoveTree(record);
}

// The language is set after the game is built and before the error, as the message is chosen when
// it is shown. It is global, so Japanese is put back at the end.
TEST(EngineTest, ARefusedAccessIsExplainedInThePlayersLanguage) {
    TestGame game;
    Language::SetLanguagePack(Language::TARVEX_ENGLISH, std::nullopt, false);
    Steps steps;
    const auto form = Make<NotingForm>("shop", steps);
    form->onUpdate = [] { throw NotPermitException(NotPermitException::PermissionType::Storage, u"rs"); };
    game.Forms().Push(form);
    testing::internal::CaptureStderr();
    game.Frame();
    EXPECT_THAT(testing::internal::GetCapturedStderr(), HasSubstr("Can't start."));
    EXPECT_TRUE(host::program::HasFailed());
    Language::SetLanguagePack(Language::TARVEX_JAPANESE, std::nullopt, false);
}

// A style has no class until one is named, and then gives null no more. Naming it again replaces
// WaitForm by Title, and create must build a form of that style.
TEST(EngineTest, AStylesFormsAreMadeByTheClassThatWasNamedLast) {
    struct Title : TfFormBase {
        Title() : TfFormBase(FormStyles::Title) {}
    };
    const TestGame game;
    EXPECT_EQ(TarvexEngine::GetFormType(FormStyles::Title), nullptr);
    TarvexEngine::SetFormType(FormStyles::Title, port::ClassInfo<TfFormBase>::Of<WaitForm>(u"WaitForm"));
    TarvexEngine::SetFormType(FormStyles::Title, port::ClassInfo<TfFormBase>::Of<Title>(u"Title"));
    const auto* type = TarvexEngine::GetFormType(FormStyles::Title);
    ASSERT_TRUE(type);
    EXPECT_EQ(type->name, u"Title");
    EXPECT_EQ(type->create()->FormStyle, FormStyles::Title);
}

TEST(EngineTest, AddressesAreNotLogged) {
    const TestGame game;
    EXPECT_FALSE(Config::TRACE_URL);
}

// Values are taken from the last to the first, so the event's gift comes before medal_12. evt_3_5
// becomes "@3,5", while incomplete or misplaced names such as medal_, evt_1x and x_medal_1 give
// nothing but are removed as well. Nothing is touched while the engine can't run events, and the
// gifts are shown once for the whole batch.
TEST(EngineTest, KnownNotificationsBecomeGifts) {
    // A local class can't use the automatic variables around it, so this is static and must be
    // reset before use.
    static bool executable;
    struct Engine : TfGameFormEngine {
        bool IsEventExecutable() const override { return executable; }
    };
    executable = false;
    TestHub hub;
    TestGame game;
    hub.values = {u"medal_12", u"evt_3_5", u"movie_ad", u"currencysale1",
                  u"news",     u"medal_",  u"evt_1x",   u"x_medal_1"};
    const auto form = Make<TfFormBase>(FormStyles::Game);
    form->SetEngine(Make<Engine>());
    game.Forms().Push(form);
    game.Frame();
    EXPECT_EQ(8u, hub.values.size());
    EXPECT_EQ(0, hub.shown);
    executable = true;
    game.Frame();
    EXPECT_TRUE(hub.values.empty());
    EXPECT_THAT(hub.gifts, ElementsAre(Text(u"@3,5"), Text(u"medal_12")));
    EXPECT_EQ(1, hub.valuesAtLastGift) << "its value goes only when the gift is safe";
    EXPECT_EQ(1, hub.shown);
}

}  // namespace
}  // namespace tarvex::framework
