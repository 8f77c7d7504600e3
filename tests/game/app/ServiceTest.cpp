/*
 * Runs the whole game and checks what surrounds play: missing servers, service state, language,
 * gifts, tickets, the keyboard and sharing. The tests act through key presses, taps and direct
 * calls, let frames pass and then look at the form on top or at the service's own state. Forms
 * open and close over several frames, so the waits between the presses are part of each test.
 */
#include "base/text/Language.h"
#include "framework/core/NoServerException.h"
#include "game/app/TarvexService.h"
#include "game/screens/base/SubForm.h"
#include "game/screens/boot/TitleForm.h"
#include "game/screens/main/GameForm.h"
#include "game/screens/online/Forms.h"
#include "game/screens/online/TapjoyForm.h"
#include "host/Gpu.h"
#include "online/client/TfNoticeFormEngine.h"
#include "online/http/Servers.h"
#include "online/platform/SNSShareUtil.h"
#include "tests/support/PrintText.h"
#include "tests/support/game/GameFixture.h"

namespace game {
namespace {

class ServiceTest : public support::GameFixture {
  protected:
    /// Kept when the variable PICTURES names a folder.
    void Picture(const std::string& name) {
        // Without the variable nothing is written, and no check depends on the pictures.
        if (const char* folder = std::getenv("PICTURES")) game.Shot(folder + ("/" + name + ".png"));
    }
};

TEST_F(ServiceTest, AsShippedItIsOfflineAndSaysSo) {
    TarvexService& service = TarvexService::GetInstance();
    EXPECT_TRUE(service.IsInit() && service.OfflineMode());
    EXPECT_FALSE(Servers::Exist());

    // Holds the job back until its screen has been pictured. The job must run beside the frames,
    // since seen is set only after three of them, and so the flag is atomic.
    std::atomic<bool> seen = false;
    const auto job = [&](auto&, auto&) {
        while (!seen)
            JThread::Sleep(1);
        service.ConnectLangPackLib();
    };
    FormManager::GetInstance().Push(Make<game::HttpForm>(job, nullptr));
    game.Frames(3);
    Picture("transmission");
    seen = true;
    // Top gives null while another kind of form is on top, so that is asked before the text is
    // read.
    ASSERT_TRUE(game.Until([&] { return game.Top<SubForm>() && game.Top<SubForm>()->text_; }, 20'000));
    EXPECT_EQ(game.Top<SubForm>()->text_, NoServerException::kText);
    Picture("no-server");
}

TEST_F(ServiceTest, FriendsGoWithTheStateAndFlagsWithTheGame) {
    TarvexService& service = TarvexService::GetInstance();
    service.friend_.SetFriendName(u"Me");
    const Bytes state = service.Write();
    // The name is emptied in between, so it can only come back from the written state.
    service.friend_.SetFriendName(u"");
    service.Load(state);
    EXPECT_EQ(service.friend_.GetFriendName(), u"Me");

    game.NewQuietGame();
    service.On(1 << 16);
    // Bit 16 is 0x00010000, written with its highest byte first as 0, 1, 0, 0. The four bytes
    // after it are zero.
    EXPECT_EQ(service.WriteGame(), (Bytes{0, 1, 0, 0, 0, 0, 0, 0}));
    game.Save();
    // Switched off after saving, so the check below passes only if loading restores it.
    service.Off(1 << 16);
    game.Load();
    EXPECT_TRUE(service.Check(1 << 16));
}

TEST_F(ServiceTest, TheTitlesButtonChangesTheLanguage) {
    game.Frames(60);
    Picture("title");
    ASSERT_TRUE(game.TapValue(LanguageForm::kButtonValue));
    game.Frames(40);
    Picture("languages");
    // Moves the choice to the next language before it is confirmed.
    game.Press(Canvas::KEY_DOWN);
    // The game begins anew, since all that it has loaded is in the language before.
    game.Press(Canvas::KEY_SELECT);
    game.Frames(200);
    Picture("title-in-the-new-language");
    EXPECT_TRUE(Language::English());
    EXPECT_TRUE(game.Top<TitleForm>());
}

TEST_F(ServiceTest, GiftsAreShownInTurnAndStrangeScriptsAreSkipped) {
    game.NewQuietGame();
    // Two of the five are ordinary names. The three that begin with @ never become the shown item.
    const Text gifts[] = {u"@1,2|", u"medal_5", u"@x", u"@", u"hat"};
    TfTarvexService::AddGift(Gift::Creators::Push, gifts);
    game.Frames(10);
    const auto notice = game.Top()->GetEngine<TfNoticeFormEngine>();
    Picture("gift-arrives");
    // Added while the first notice is still open: it joins the end of the row, and the same engine
    // shows it.
    TfTarvexService::AddGift(Gift::Creators::Compensation, u"scarf");
    for (const Text& item : {Text(u"medal_5"), Text(u"hat"), Text(u"scarf")}) {
        EXPECT_EQ(notice->Item(), item);
        // Each gift takes two presses: the first ends its appearance and leaves the item in place,
        // the second closes it. Four frames later the next one is there.
        game.Press(Canvas::KEY_SELECT);  // skips to its end
        EXPECT_EQ(notice->Item(), item);
        game.Frames(10);
        Picture("gift");
        game.Press(Canvas::KEY_SELECT);
        game.Frames(4);
    }
    EXPECT_FALSE(game.Top()->GetEngine<TfNoticeFormEngine>());
}

TEST_F(ServiceTest, AGiftNeedsNoGame) {
    // No game has been started here. The notice opens over the title, takes its two presses and
    // gives the title back.
    TfTarvexService::AddGift(Gift::Creators::Compensation, u"hat");
    for (int press = 0; press < 2; ++press) {
        game.Frames(10);
        game.Press(Canvas::KEY_SELECT);
    }
    game.Frames(4);
    EXPECT_TRUE(game.Top<TitleForm>());
}

TEST_F(ServiceTest, TicketsAreReportedOnceAndUsedUp) {
    EXPECT_FALSE(TapjoyForm::AcquireBalance());
    MyTapjoy::GetInstance().AddBalance(3);
    EXPECT_TRUE(TapjoyForm::AcquireBalance());
    game.Frames(60);
    // The three tickets were reported by the call before, so the same balance is not reported
    // again.
    EXPECT_FALSE(TapjoyForm::AcquireBalance());
    Picture("tickets");
    game.Press(Canvas::KEY_SELECT);
    // The tickets are gone after the message has been confirmed.
    EXPECT_EQ(MyTapjoy::GetInstance().GetBalance(), 0);

    // With no server to reach, the wall of offers gives way to a message that the transmission
    // failed.
    TapjoyForm::ShowOfferwall();
    game.Frames(4);
    EXPECT_EQ(game.Top<SubForm>()->text_, u"通信に失敗しました");
}

TEST_F(ServiceTest, ATextThatIsNotConfirmedStaysAsItWas) {
    const auto form = KeyboardForm::MakeKeyboardForm(4, u"名前", u"abc", 8);
    FormManager::GetInstance().Push(form);
    game.Frames(30);
    Picture("keyboard");
    game.Key("escape");
    ASSERT_TRUE(game.Until([&] { return !form->IsAlive(); }));
    // The test holds the form itself, so it can be asked after it has closed.
    EXPECT_EQ(form->resultText_, u"abc");
    EXPECT_FALSE(form->isChange_);
}

TEST_F(ServiceTest, TheShutterSharesOnceAndTheStoreGoesOn) {
    game.NewQuietGame();
    GameForm& store = GameForm::GetInstance();
    store.ChangeState(MainScreen::STATE_CAPTURE);
    // The first capture has to end by itself before the second one begins.
    ASSERT_TRUE(game.Until([&] { return store.InState(MainScreen::STATE_MAIN); }, 100));
    store.ChangeState(MainScreen::STATE_CAPTURE);
    game.Frames(30);
    EXPECT_TRUE(store.InState(MainScreen::STATE_CAPTURE));  // no late answer of the first time ends it
}

TEST_F(ServiceTest, AScreenshotIsTakenForSharing) {
    game.NewQuietGame();
    host::gpu::SetRasterizing(true);
    // A count and not a flag, so that a second call during the 30 frames below would be noticed.
    int completed = 0;
    SNSShareUtil::ShareScreenshot2(u"text", u"", [&] { completed++; });
    // Sleeps a millisecond at each look, which gives work on other threads time to go on.
    EXPECT_TRUE(game.Until([&] { return JThread::Sleep(1), completed > 0; }));
    game.Frames(30);
    EXPECT_EQ(completed, 1);
    EXPECT_FALSE(FormManager::GetInstance().IsCapturing());
}

TEST(ServiceInEnglish, TheTitleOfMessagesIsTranslated) {
    // Has its own game instead of the fixture's, because the language is chosen when the game is
    // made.
    const support::Game game({.english = true});
    EXPECT_EQ(Language::TranslateText(u"確認"), u"Message");
}

}  // namespace
}  // namespace game
