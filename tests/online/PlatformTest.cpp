// What the services ask of a phone, and of its player.
#include "host/Settings.h"
#include "online/client/LanguageForm.h"
#include "online/hub/LobiManager.h"
#include "online/hub/NotifyManager.h"
#include "online/platform/Adverts.h"
#include "online/platform/SNSShareUtil.h"
#include "tests/base/bridge/FakeAndroid.h"
#include "tests/online/Online.h"

namespace tarvex::framework {
namespace {

using testing::Contains;
using testing::HasSubstr;

// A booted game with a FakeAndroid beneath it. The answers are looked up by the bare name of the
// Java method or field, and the test changes them to let the phone move on. The phone is put in
// place after Boot, so the start itself runs without it.
class PhoneTest : public Online {
  protected:
    PhoneTest() {
        for (const char* file : {"language_pack_template_ja.txt", "language_pack_template_en.txt"})
            Package(std::string("Data/") + file,
                    StringOf(host::files::Read(support::PackedContent() + "/Data/" + file).value()));
        Boot();
        auto& answers = phone_.emplace().answers;
        for (const char* number : {"density", "scaledDensity", "xdpi", "ydpi"})
            answers[number] = 2.0f;
        for (const char* number :
             {"densityDpi", "widthPixels", "heightPixels", "getNotificationFilter", "showDialog",
              "FLAG_GRANT_READ_URI_PERMISSION", "FLAG_ACTIVITY_NEW_TASK", "FLAG_ACTIVITY_CLEAR_TASK"})
            answers[number] = 1;
    }
    /// Frames until the phone gets such a call.
    void AwaitCall(const std::string& part) {
        // Value gives a plain bool and records no failure, so the matcher can be asked again after
        // each frame.
        AwaitFrames([&] { return testing::Value(phone_->TakeCalls(), Contains(HasSubstr(part))); });
    }
    // Plays a player who closes the language panel with a choice. The result is two quoted fields,
    // for example "-2","ja".
    void ChooseInLanguagePanel(const Text& code, const Text& parameter) {
        Config::FORM_LANGUAGESELECT = false;
        phone_->answers["isLanguagePanelFinish"] = true;
        phone_->answers["getLanguagePanelResult"] = Concat(u"\"", code, u"\",\"", parameter, u"\"");
        TestGame::Forms().Push(Make<LanguageForm>());
        game_->Frames(2);
        // Taken back after the two frames, so that a panel opened again doesn't count as finished
        // at once.
        phone_->answers["isLanguagePanelFinish"] = false;
    }

    std::optional<FakeAndroid> phone_;
};

TEST_F(PhoneTest, AnAdvertLoadsCountsDownAndIsShownUntilItIsClosed) {
    using State = InterstitialAd::State;
    InterstitialAd advert;
    EXPECT_THROW(advert.Load(), port::ArgumentException);
    advert.SetAdUnitId(u"unit");
    // Load needs both an advert object and the state Load from the phone; with the unit id alone
    // it returns false.
    EXPECT_FALSE(advert.Load());
    phone_->answers["startInterstitialAd"] = phone_->MakeObject("advert");
    phone_->answers["getState"] = static_cast<int>(State::Load);
    ASSERT_TRUE(advert.Load());

    // Show doesn't return until the advert is closed, so it runs on a thread while the test draws
    // frames.
    auto shown = Begin([&] { advert.Show(); });
    // The state may change once Show has been seen asking for it. The phone then goes from Load to
    // Show to Close, one step after each awaited call.
    AwaitCall("advert.getState");
    game_->Frames(3);
    phone_->answers["getState"] = static_cast<int>(State::Show);
    AwaitCall("advert.show");
    phone_->answers["getState"] = static_cast<int>(State::Close);
    AwaitFrames([&] { return shown.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
    // The phone still answers Close, yet the advert counts itself as None and could be loaded
    // anew.
    EXPECT_EQ(advert.GetState(), State::None);
    EXPECT_EQ(IApplication::FailedPaints, 0);
}

TEST_F(PhoneTest, APictureIsSharedWhenItIsThereButNotAwaitedForEver) {
    const auto path = [&](const char* name) { return (content_.Path() / name).string(); };
    SNSShareUtil::Share(u"text", u"link", Text::FromUtf8(path("late.png")));
    // After 220 frames without the file this share has been given up; writing late.png afterwards
    // must not bring it back.
    game_->Frames(220);
    host::files::Write(path("late.png"), "png");
    SNSShareUtil::Share(u"text", u"link", Text::FromUtf8(path("soon.png")));
    game_->Frames(5);
    EXPECT_THAT(phone_->TakeCalls(), testing::Not(Contains(HasSubstr("startActivity"))));
    host::files::Write(path("soon.png"), "png");
    game_->Frames(5);
    const auto calls = phone_->TakeCalls();
    EXPECT_THAT(calls, Contains(HasSubstr("soon.png")));
    // Exactly one start: soon.png appeared after 5 frames and is shared, while late.png is not.
    EXPECT_THAT(calls, Contains(HasSubstr("startActivity")).Times(1));
}

TEST_F(PhoneTest, NotificationsAreScheduledReceivedAndKept) {
    // DoNotify calls OnNotify, which schedules the reminder; the id 7 turns up in the text handed
    // to the phone.
    struct Reminding : NotifyManager {
        void OnNotify() override { SendString(7, 1000, u"Come back", u""); }
    };
    {
        Reminding notify;
        Hub().SetGameState(true);
        notify.DoNotify();
        EXPECT_THAT(phone_->TakeCalls(), Contains(HasSubstr("Come back, @id 7 @level 0")));
        // Two values arrive, "a" and "b". The answer is erased before a second manager exists, so
        // that it can't receive them again.
        phone_->answers["getNotificationData"] = uR"("a","b")";
        notify.UpdateValues();
        phone_->answers.erase("getNotificationData");
        // Removing index 0 moves "b" to the front, where the next manager finds it.
        notify.RemoveValues(std::array{0});
    }
    // The first manager is gone at this point, so what this one reads must have been stored.
    const NotifyManager later;
    EXPECT_EQ(std::tuple(later.GetValuesNum(), later.GetValue(0)), std::tuple(1, Text(u"b")));

    phone_->answers["getGCMRegistrationId"] = u"token";
    NotifyManager::RegistFcmToken();
    // The token is stored some time after the call returns, hence the wait.
    Await([] { return host::settings::GetText("@GCM_ID") == "token"; });
}

TEST_F(PhoneTest, TheChatGetsTheScores) {
    struct Chat : LobiManager {
        std::vector<std::vector<std::int64_t>> GetScoreList() const override { return {{5, 6}}; }
        bool IsGlobal() const override { return true; }
    } chat;
    EXPECT_EQ(chat.WriteSendData(Chat::TYPE_CHAT, 3).size(), 12);
    // A ranking adds 24 bytes to the 12 of a chat; 16 of them are the two 64-bit scores 5 and 6.
    EXPECT_EQ(chat.WriteSendData(Chat::TYPE_RANKING, 3).size(), 12 + 4 + 4 + 16);
    phone_->answers["getPackageManager"] = phone_->MakeObject("packages");
    phone_->answers["queryIntentActivities"] = phone_->MakeObject("found");
    // The phone claims to have found one matching activity, as if the chat app were installed.
    phone_->answers["size"] = 1;
    TfSaveManager::GetInstance()->NewGame(0, {});
    chat.Open(Chat::TYPE_RANKING, 3);
    EXPECT_THAT(phone_->TakeCalls(),
                testing::AllOf(Contains(HasSubstr("RANKING")), Contains(HasSubstr("startActivity"))));
}

TEST_F(PhoneTest, APackThatCannotBeFetchedOpensTheLanguagesAgain) {
    ChooseInLanguagePanel(u"-1", u"file:///etc/passwd");
    // The address chosen in the panel comes back to the phone in a new call, with 1 as its last
    // argument.
    AwaitCall("file:///etc/passwd, 1)");
}

TEST_F(PhoneTest, ATemplateForTranslatorsIsUploaded) {
    // The check is answered with 1 and anything else with a bare OK. The last request must then be
    // the set that carries the template.
    server_.On("langpack", [](const StandIn::Request& r) { return r["mode"] == "check" ? "OK\n1" : "OK\n"; });
    ChooseInLanguagePanel(u"-2", u"ja");
    AwaitFrames([] { return TestGame::Forms().GetFormsNum() == 1; });
    EXPECT_EQ(server_.Last("langpack")["mode"], "set");
    EXPECT_FALSE(server_.Last("langpack").body.empty());
}

using PlatformTest = Online;

TEST_F(PlatformTest, ADebugBuildAsksBeforeItUsesAPlayersIdentity) {
    constexpr int kYes = 0, kNo = 1, kCancel = 2;
    Boot("developHost = " + server_.Url() + "/dev");
    // Holds the identity given by Boot; each start below begins from these same bytes.
    const Bytes state = Hub().Write();
    const auto start = [&](std::initializer_list<int> answers) {
        // Launch would initialise the hub at once. Here DEBUG must be on and the answers queued
        // before Init, which asks the questions.
        Quit();
        game_.emplace();
        Config::DEBUG = true;
        for (const int answer : answers)
            host::dialogs::AddAnswer(answer);
        Hub().Init(100, state);
    };
    const auto loginPath = [&] {
        OnWorker([] { Hub().ConnectLogin(true, false); });
        return server_.Last("login").path;
    };
    start({kYes, kYes});
    EXPECT_THAT(loginPath(), testing::StartsWith("/android"));
    // With these answers the login goes to developHost, whose path starts with /dev, and not to
    // the public one.
    start({kYes, kNo, kNo, kYes});
    EXPECT_THAT(loginPath(), testing::StartsWith("/dev"));
    start({kCancel});
    // Cancelling ends the game, which shows after one more frame.
    game_->Frame();
    EXPECT_TRUE(game_->IsTermination());
}

}  // namespace
}  // namespace tarvex::framework
