/*
 * Registers a package called noodles and checks that calls into it run with its own folder, key
 * and records, and that the caller's are back afterwards. Config::ROOT_FOLDER is the shared state
 * behind this: the records test changes it by hand and runs RecordStore::Setup after each change.
 * The tests at the end cover the release of images and the placing, messages and closing of web
 * pages.
 */
#include "base/app/ApplicationManager.h"
#include "base/app/dialogs/WebBox.h"
#include "base/io/Encrypter.h"
#include "base/io/RecordStore.h"
#include "base/resources/Image.h"
#include "tests/base/app/App.h"

#include <gmock/gmock.h>

namespace tarvex {
namespace {

using testing::ElementsAre;

class Plugin : public IContainerPlugin {
  public:
    std::map<Text, std::any> GetGamePlayData(const std::vector<Text>& args) override {
        if (args.empty()) throw port::ArgumentException(u"nothing asked");
        // Hands back the folder in force during the call, which shows a test whether it was
        // switched.
        return {{args[0], Config::ROOT_FOLDER}};
    }
    SecureByteArray GetEncryptionKey() override { return Bytes{7, 8, 9}; }
};

class Packages : public testing::Test {
  protected:
    // Once for the suite, as registering noodles a second time throws.
    static void SetUpTestSuite() {
        ApplicationManager::Register(
            {u"noodles", nullptr, [] { return std::make_unique<Plugin>(); }, nullptr});
    }
    // app_ is already built when this body runs, although it is declared further down.
    Packages() { RecordStore::Setup(); }

    TestApp app_;
};

TEST_F(Packages, HaveNamesThatAreFolders) {
    // Empty, leading upwards, nested, and already taken.
    for (const Text& name : {Text(u""), Text(u".."), Text(u"a/b"), Text(u"noodles")}) {
        EXPECT_THROW(ApplicationManager::Register({name, nullptr, nullptr, nullptr}),
                     port::ArgumentException);
    }
    EXPECT_THROW(ApplicationManager::Boot(u"../noodles"), port::ArgumentException);
    EXPECT_TRUE(ApplicationManager::IsRootApplication());
}

TEST_F(Packages, AnswerAmongTheirOwnFiles) {
    const Bytes key = Encrypter::GetEncryptionKey();
    const auto data = ApplicationManager::GetGamePlayData(u"noodles", {u"folder"});
    ASSERT_TRUE(data);
    EXPECT_EQ(std::any_cast<Text>(data->at(u"folder")), u"noodles/");
    // The plugin throws while its own folder is in force. The two checks that follow make sure
    // that folder and key are restored on this way out too.
    EXPECT_THROW(ApplicationManager::GetGamePlayData(u"noodles", {}), port::ArgumentException);
    EXPECT_EQ(Config::ROOT_FOLDER, u"");
    EXPECT_EQ(Encrypter::GetEncryptionKey(), key);
    EXPECT_FALSE(ApplicationManager::GetGamePlayData(u"nobody", {}));
}

TEST_F(Packages, HandOverTheirRecords) {
    EXPECT_THAT(*ApplicationManager::ReadSystemRecord(u"noodles"), ElementsAre(0, 0, 0, 0));
    RecordStore::OpenRecordStore(0).WriteRecord(0, Bytes{1});  // of the root application
    // The block is a count of records, then a length and the bytes for each, with numbers as four
    // bytes, highest first. Here two records follow: one byte, 5, and two bytes, 6 and 7.
    ApplicationManager::WriteSystemRecord(u"noodles", Bytes{0, 0, 0, 2, 0, 0, 0, 1, 5, 0, 0, 0, 2, 6, 7});
    EXPECT_THAT(RecordStore::ReadRecord(0, 0), ElementsAre(1));
    EXPECT_THAT(*ApplicationManager::ReadSystemRecord(u"noodles"),
                ElementsAre(0, 0, 0, 2, 0, 0, 0, 1, 5, 0, 0, 0, 2, 6, 7));

    // Data that ends too early replaces nothing.
    EXPECT_ANY_THROW(
        ApplicationManager::WriteSystemRecord(u"noodles", Bytes{0, 0, 0, 2, 0, 0, 0, 1, 4, 0, 0, 0, 9, 6}));
    // Index 8 is the first record's byte, after four bytes of count and four of length. The cut
    // block had a valid 4 for it, so a 5 shows that nothing was written before the whole block was
    // checked.
    EXPECT_THAT(ApplicationManager::ReadSystemRecord(u"noodles")->at(8), 5);

    // Another package's key opens what was written under it.
    const Bytes foreign{3, 4, 5, 6};
    // From here the test works inside the package's folder. It opens the records with the plugin's
    // key, then writes record 1 under a foreign one.
    Config::ROOT_FOLDER = u"noodles/";
    RecordStore::Setup();
    EXPECT_THAT(RecordStore::OpenRecordStore(0, nullptr, Bytes{7, 8, 9}).ReadRecord(1), ElementsAre(6, 7));
    RecordStore::OpenRecordStore(0, nullptr, foreign).WriteRecord(1, Bytes{8});
    Config::ROOT_FOLDER = u"";
    RecordStore::Setup();
    // The plugin's key does not open record 1 now, and the foreign key is not registered yet.
    EXPECT_THROW(ApplicationManager::ReadSystemRecord(u"noodles"), port::Exception);
    ApplicationManager::RegisterEncryptionKey(u"bakery", foreign);
    ApplicationManager::RegisterEncryptionKey(u"bakery", Bytes{1});
    ApplicationManager::RegisterEncryptionKey(u" ", Bytes{1});
    // The first key of a name stays: the later Bytes{1} for bakery is dropped, as is the one under
    // a blank name.
    EXPECT_EQ(ApplicationManager::SearchKeyAssembly(foreign), u"bakery");
    EXPECT_TRUE(ApplicationManager::SearchKeyAssembly(Bytes{1}).IsNull());
    EXPECT_EQ(ApplicationManager::ReadSystemRecord(u"noodles")->back(), 8);
}

TEST_F(Packages, AskTheRootApplicationAmongItsOwnFiles) {
    struct Purse : IRootPlugin {
        // A 0 here would mean that the root application was asked while the package's folder was
        // still set.
        int GetCoin() override { return Config::ROOT_FOLDER.IsEmpty() ? 7 : 0; }
        bool CheckCoin(int /*num*/) override { return false; }
        bool UseCoin(int /*num*/) override { return false; }
    };
    ApplicationManager::RegisterRootPlugin(std::make_unique<Purse>());
    const Temporarily<Text> package(Config::ROOT_FOLDER, u"noodles/");
    EXPECT_EQ(ApplicationManager::InvokeRootPlugin([](IRootPlugin& root) { return root.GetCoin(); }), 7);
    EXPECT_EQ(Config::ROOT_FOLDER, u"noodles/");
}

TEST(Resources, AreAllReleasedForAnotherPackage) {
    const TestApp app;
    const Ref<Image> forgotten = Image::CreateImage(4, 4);
    ApplicationManager::ReleaseAllResource();
    // Holding a reference does not keep the picture's resources: the object lives on, but
    // disposed.
    EXPECT_TRUE(forgotten->IsDisposed());
}

TEST(WebPages, ArePlacedAndClosedByThePlayer) {
    TestApp app;
    SurfaceBase& surface = *app.surfaces_.surface_;
    surface.SetLocation(5, 6);
    surface.SetScaleRatio(150);
    EXPECT_EQ(Lock(WebBox(nullptr, WebBoxFlags::Gree).DisplaySurface), &surface);
    int closed = 0;
    WebBox page([&] { ++closed; });
    page.SetViewRect(&surface, 10, 20, 100, 50);
    // Place and size are scaled by 150 percent, then the surface's location is added: 10 * 1.5 + 5
    // = 20 and 20 * 1.5 + 6 = 36. Without a surface the numbers are taken as they are.
    EXPECT_EQ(page.DisplayRect, Rect(20, 36, 150, 75));
    page.SetViewRect(nullptr, 10, 20, 100, 50);
    EXPECT_EQ(page.DisplayRect, Rect(10, 20, 100, 50));
    page.OnWebViewClose(u"");
    page.OnWebViewClose(u"");
    // Closing twice must tell the owner once.
    EXPECT_EQ(closed, 1);
    EXPECT_TRUE(page.IsDispose());
}

TEST(WebPages, TellTheirOwnerWhatTheyDo) {
    TestApp app;
    app.Start();
    std::vector<Text> messages;
    WebBox page(nullptr, WebBoxFlags::Gree);
    page.OnMessage = [&](const Text& message) { messages.push_back(message); };
    page.OnLoadFailure = [&](const Text& url) { messages.push_back(url); };
    page.LoadUrl(u"http://example.org/a?next=http://b");
    EXPECT_EQ(page.LoadingState, WebBox::LoadingStates::Loading);
    ASSERT_EQ(WebBox::WebList().size(), 1u);
    page.OnJS(u"jump@file:///etc/passwd");  // no page for the browser
    page.OnJS(u"buy@3");
    app.forms_.Push(Make<FormBase>(1));
    app.Frame();
    EXPECT_EQ(page.LoadingState, WebBox::LoadingStates::Failure);
    // The refused jump is not passed on. The failure arrives during the frame, hence after buy@3,
    // and its address has https in both places, even inside the query.
    EXPECT_EQ(messages, (std::vector<Text>{u"buy@3", u"https://example.org/a?next=https://b"}));
    page.Back();
    EXPECT_TRUE(page.IsDispose());
    EXPECT_TRUE(WebBox::WebList().empty());
}

}  // namespace
}  // namespace tarvex
