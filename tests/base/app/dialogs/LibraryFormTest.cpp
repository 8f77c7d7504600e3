/*
 * Plays scripts of touches, keys and wheel turns against the library's forms and checks their
 * results, the form on top and, in places, the pixels. Show pushes a form and waits until it takes
 * touches; Play then runs a script in which each line begins with the frame of its event, followed
 * by the number of frames to run. The touches aim at fixed screen positions, so a change of layout
 * or surface size moves the buttons away from under them. Most tests end by finding below_, the
 * form under the tested one, on top again.
 */
#include "base/app/OnlineServices.h"
#include "base/app/dialogs/Dialog.h"
#include "base/app/dialogs/DialogForm.h"
#include "base/app/dialogs/LanguageSelectForm.h"
#include "base/app/dialogs/SocialForm.h"
#include "base/app/dialogs/SplashForm.h"
#include "host/Assets.h"
#include "host/Dialogs.h"
#include "tests/base/app/Phone.h"

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <thread>
#include <utility>

namespace tarvex {
namespace {

// The order matters, because the tests expect indices into this list: "3" is 中文(繁體), 4 is 한국어 and
// "7" is Deutsch.
const std::vector<Text> kLanguages{u"日本語",   u"English", u"中文(简体)", u"中文(繁體)", u"한국어",
                                   u"Français", u"Español", u"Deutsch",    u"ไทย"};

class LibraryForm : public Phone {
  protected:
    template <class Form>
    Ref<Form> Show(const Ref<Form>& form) {
        app_.forms_.Push(form);
        Frames(4);  // a new form takes no touches at first
        return form;
    }
    Ref<FormBase> Top() const { return app_.forms_.GetTopForm(); }
};

TEST_F(LibraryForm, AnswersToFingers) {
    const auto row = Show(
        Make<DialogForm>(Dialog::DIALOG_YESNO, u"メッセージ", u"お店を閉めますか？<br>Really?", nullptr));
    KeepPicture("dialog-row");
    // A finger that only passes over a button marks it.
    Play("0 press 160 445\n3 move 330 445\n5 move 20 100\n6 release\n", 10);
    // The finger was lifted at 20 100, away from the buttons, so nothing is decided. The mark
    // stays on the last button it crossed, index 1.
    EXPECT_EQ(row->Result(), DialogForm::NO_RESULT);
    EXPECT_EQ(row->GetTouchValue(DialogForm::VALUE_SELECT, 0), 1);
    Play("0 press 330 445\n3 release\n", 8);
    EXPECT_EQ(row->Result(), Dialog::BUTTON_NO);
    EXPECT_EQ(Top(), below_);

    // The last argument sets the buttons in a column. The captions replace the words but not the
    // codes, so the middle one still answers BUTTON_NO.
    const auto column = Show(Make<DialogForm>(Dialog::DIALOG_YESNOCANCEL, u"メッセージ", u"どうしますか？",
                                              u"続ける,やり直す,やめる", true));
    KeepPicture("dialog-column");
    Play("0 tap 240 440\n", 8);
    EXPECT_EQ(column->Result(), Dialog::BUTTON_NO);

    // With one button, a touch anywhere will do.
    const auto notice =
        Show(Make<DialogForm>(Dialog::DIALOG_INFO, u"お知らせ", u"セーブしました。", nullptr));
    KeepPicture("dialog-one");
    Play("0 tap 20 20\n", 8);
    EXPECT_EQ(notice->Result(), Dialog::BUTTON_OK);
}

/// Where the pad takes a part of the screen.
TEST_F(LibraryForm, LiesInTheMiddleOfTheView) {
    // In a view only 500 high the middle lies further up, and the second button is met at 285
    // instead of around 445.
    surface_->SetSize(480, 500);
    const auto question =
        Show(Make<DialogForm>(Dialog::DIALOG_YESNO, u"メッセージ", u"お店を閉めますか？", nullptr));
    KeepPicture("dialog-above-the-pad");
    Play("0 tap 330 285\n", 8);
    EXPECT_EQ(question->Result(), Dialog::BUTTON_NO);
}

TEST_F(LibraryForm, ListsTheLanguages) {
    const std::vector<Text> few(kLanguages.begin(), kLanguages.begin() + 5);
    Show(Make<LanguageSelectForm>(few, 1, nullptr));
    KeepPicture("languages-one-column");
    // The list is taken away unanswered; the frames after it let the stack finish it before the
    // next one comes.
    app_.forms_.Pop();
    Frames(2);

    const auto form = Show(Make<LanguageSelectForm>(kLanguages, 0, nullptr));
    KeepPicture("languages-two-columns");
    // Nine names need two columns. With two to a row, index 3 stands on the right of the second
    // row.
    Play("0 tap 350 370\n", 8);
    EXPECT_EQ(form->GetResults()[0], u"3");
    EXPECT_EQ(Top(), below_);
}

/// On a small screen that lies on its side, a long list is smaller than the rest.
class SmallScreen : public Phone {
  protected:
    SmallScreen() : Phone(720, 480) {}
};

TEST_F(SmallScreen, ShrinksTheLanguages) {
    const auto form = Make<LanguageSelectForm>(kLanguages, 0, nullptr);
    app_.forms_.Push(form);
    Frames(4);
    KeepPicture("languages-small");
    // 540 lies in the right half of the 720 pixels, where index 7 is the fourth name.
    Play("0 tap 540 318\n", 8);
    EXPECT_EQ(form->GetResults()[0], u"7");
}

TEST_F(LibraryForm, CoversTheStartAndHandsOver) {
    const auto next = Make<FormBase>(7);
    const auto splash = Make<SplashForm>(next);
    Show(splash);
    KeepPicture("splash");
    splash->SetState(SplashForm::STATE_AUTOSAVE);
    Frames(1);
    KeepPicture("splash-autosave");
    splash->SetState(SplashForm::STATE_SPLASHWAIT);
    // The splash must still be on top after 59 frames and have given way after 62, so the wait
    // ends in between.
    Frames(59);
    EXPECT_EQ(Top(), splash);
    Frames(3);
    EXPECT_EQ(Top(), next);
}

TEST_F(LibraryForm, AsksBeforeItDropsABrokenSave) {
    const auto next = Make<FormBase>(7);
    const auto splash = Show(Make<SplashForm>(next));
    splash->SetState(SplashForm::STATE_RESTART);
    Frames(3);
    const auto question = As<DialogForm>(Top());
    ASSERT_NE(question, nullptr);
    // Going back doesn't count as consent. A notice follows, and once it is decided the question
    // returns; only a yes leads on to the next form.
    question->Back();
    Frames(4);
    const auto notice = As<DialogForm>(Top());
    ASSERT_NE(notice, nullptr);
    EXPECT_NE(notice, question);
    notice->Decide();
    Frames(4);
    const auto again = As<DialogForm>(Top());
    ASSERT_NE(again, nullptr);
    again->Decide();  // yes
    Frames(6);
    EXPECT_EQ(Top(), next);
}

TEST_F(LibraryForm, WaitsForTheCloudUnlessThePlayerCancels) {
    // Static because the thread of the cancelled check may still read it after the test has
    // returned.
    static std::atomic<bool> answered;
    const auto check = [this](bool changed) {
        answered = false;
        const auto splash = Show(Make<SplashForm>());
        splash->StartResumeCheck([changed] {
            // Blocks until the value is no longer false. Frames go on meanwhile, so the check has
            // to run beside them, on another thread.
            answered.wait(false);
            return changed;
        });
        Frames(3);
        EXPECT_EQ(Top(), splash);
        return splash;
    };
    const auto answer = [] {
        // Stored before the notification: a woken waiter looks at the value again, and would go
        // back to sleep if it were still false.
        answered = true;
        answered.notify_all();
    };
    for (const bool changed : {false, true}) {
        const auto splash = check(changed);
        answer();
        // The other thread takes its own time, so the number of frames until the splash notices
        // the answer isn't fixed.
        while (Top() == splash)
            Frames(1);
        const auto question = As<DialogForm>(Top());
        // Only a check that returned true brings up a question.
        EXPECT_EQ(question != nullptr, changed);
        if (question) question->Back();
        Frames(4);
        EXPECT_EQ(Top(), below_);
    }
    check(true);
    // The check is still blocked here, and the splash has to leave without its result.
    Canvas::GetInstance().KeyClick(Canvas::KEY_SOFT2);
    Frames(2);
    EXPECT_EQ(Top(), below_);
    // Lets the abandoned thread run out; it would wait for good otherwise.
    answer();
}

TEST_F(LibraryForm, WritesAPackForTranslators) {
    const Temporarily editor(Config::ENGINE_EDITOR, true), debug(Config::DEBUG, true);
    host::files::Write("content/Data/language_pack_template_ja.txt", "1,text,0-0,りんご\n");
    // The path is made absolute because the current folder changes before the form reads anything.
    host::assets::Open(std::filesystem::absolute("content").string());
    host::files::MakeFolder("a/b");
    // The pack is written from another folder and looked for after the return, so its place
    // mustn't depend on the current folder.
    std::filesystem::current_path("a/b");
    Show(Make<LanguageSelectForm>(kLanguages, 4, nullptr));
    Canvas::GetInstance().KeyClick(Canvas::KEY_SOFT1);
    Frames(1);
    std::filesystem::current_path("../..");
    const std::vector<std::string> files = host::files::List("Localize");
    ASSERT_FALSE(files.empty());
    // Index 4 was selected, Korean, and the name of the file shows it.
    EXPECT_NE(files[0].find("_ko"), std::string::npos) << files[0];
    const Bytes table = *host::files::Read("Localize/" + files.back());
    EXPECT_GT(std::ranges::count(table, '\n'), 0);
    // As many \r as \n, as in a table whose lines end in both, although the template was written
    // with \n alone.
    EXPECT_EQ(std::ranges::count(table, '\r'), std::ranges::count(table, '\n'));
}

TEST_F(LibraryForm, ScrollsAMessageThatIsTooLong) {
    Config::GUI_INPUTPANEL = true;
    Text message = u"first";
    for (int line = 0; line < 20; ++line)
        message = Concat(message, u"<br>line ", line);
    app_.StartGUI_Dialog(Dialog::DIALOG_INFO, u"Notice", message, nullptr);
    Frames(1);
    // The measure for both steps below: the drag by 100 pixels must change the picture, and the
    // wheel must bring back exactly these pixels.
    const auto top = Picture().pixels;
    Play("0 press 240 440\n1 move 240 340\n2 release\n", 4);
    KeepPicture("message-scrolled");
    EXPECT_TRUE(Picture().pixels != top);
    Play("0 wheel 50\n", 2);
    EXPECT_TRUE(Picture().pixels == top) << "no further than to its beginning";
}

class FakeServices : public GameServices {
  public:
    // Only a raw pointer is registered, and the object lives on the test's stack, so the
    // destructor has to take it back.
    FakeServices() { SetInstance(this); }
    ~FakeServices() override { SetInstance(nullptr); }

    bool IsLogin() override { return login; }
    int GetLeaderboardsNum() override { return 1; }
    Text GetLeaderboardKey(int /*leaderboard*/) override { return u"sales"; }
    bool StartRankingLoad() override { return true; }
    // The first poll gives -1 and later ones -5, which the exchange leaves behind. That gives the
    // menu a wait that can be seen before the ranking ends.
    int IsEndRankingLoad() override { return std::exchange(code, -5); }
    int GetAchievementsNum() override { return 3; }
    Text GetAchievementKey(int achievement) override { return Concat(u"medal", achievement); }
    void UnlockAchievement(int achievement, int /*progress*/, bool /*checkOnetime*/) override {
        unlocked = achievement;
    }

    bool login = false;
    int code = -1, unlocked = -1;
};

TEST_F(LibraryForm, OffersTheGameService) {
    FakeServices services;
    const auto menu = Show(Make<SocialForm>());
    KeepPicture("game-service");
    Play("0 tap 240 260\n", 6);
    EXPECT_TRUE(As<DialogForm>(Top()));  // nobody is signed in
    Play("0 tap 240 260\n", 6);
    EXPECT_TRUE(As<DialogForm>(Top())) << "a double click doesn't answer it";
    // The earlier tap came too soon after the dialog opened. After these frames the same tap
    // closes it.
    Frames(20);
    Play("0 tap 240 260\n", 6);
    EXPECT_EQ(Top(), menu);

    services.login = true;
    // From the first of three medals the arrow wraps round to the last, index 2, and Return
    // unlocks that one.
    Play("0 tap 100 540\n4 key return\n", 8);  // the arrow to the left of "Unlock Achievement"
    EXPECT_EQ(services.unlocked, 2);

    Frames(20);
    Play("0 tap 240 310\n", 3);
    // The number behind the colon is the state of the menu: 3 while it waits for the ranking, 0
    // once the dialog has been closed.
    EXPECT_EQ(menu->ToString(), u"SocialForm:3");
    KeepPicture("game-service-waits");
    Frames(4);
    EXPECT_TRUE(As<DialogForm>(Top()));  // tells how the ranking came out
    Play("0 tap 240 260\n", 6);
    EXPECT_EQ(menu->ToString(), u"SocialForm:0");
}

/// A form whose data takes long to load.
class SlowForm : public FormBase {
  public:
    SlowForm() : FormBase(3) {}
    bool Init() override {
        // Runs on a worker, since the form is brought in with true below, and so holds up that
        // thread but not the frames. The flag is atomic because the test sets it from outside.
        while (!loaded) {
            std::this_thread::yield();
        }
        return true;
    }
    std::atomic<bool> loaded = false;
};

TEST_F(LibraryForm, ShowsThatItLoads) {
    const auto slow = Make<SlowForm>();
    app_.forms_.ChangeCurrentForm(slow, true);
    Frames(3);
    KeepPicture("loading");
    const host::Bitmap picture = Picture();
    const auto bright = [](const host::Pixel& pixel) { return pixel.r > 200; };
    const auto corner = picture.pixels.begin() + 480 * 70;  // the lowest rows come first
    // The sign must keep to the bottom 70 rows of 480 pixels: more than 100 bright ones among
    // these 33,600, and none above them.
    EXPECT_GT(std::count_if(picture.pixels.begin(), corner, bright), 100);
    EXPECT_EQ(std::count_if(corner, picture.pixels.end(), bright), 0);
    EXPECT_TRUE(app_.forms_.IsFormChanging());
    slow->loaded = true;
    EXPECT_TRUE(app_.Wait([&] { return !app_.forms_.IsFormChanging(); }, 1, 10'000));
    Frames(2);
    EXPECT_EQ(Top(), slow);
}

/// The game goes on when the player says no.
TEST_F(LibraryForm, AsksBeforeTheGameEnds) {
    host::clock::UseReal();
    host::dialogs::SetIdle([] {
        // The picture is taken only if the environment names a folder for it; the test itself
        // doesn't depend on it.
        if (const char* folder = std::getenv("PICTURES"))
            host::program::SaveScreenshot(std::string(folder) + "/exit-question.png");
    });
    Play("0 key escape\n60 key return\n120 key return\n200 key return\n", 4);
    // The clock is shared by the whole program, and tests that advance it by hand need it virtual
    // again.
    host::clock::UseVirtual(0);
    EXPECT_EQ(Top(), below_);
    EXPECT_FALSE(app_.IsTermination());
}

TEST_F(LibraryForm, MayStartOnAWorkerWhileFingersMove) {
    const auto form = Make<DialogForm>(Dialog::DIALOG_INFO, u"お知らせ", u"セーブしました。", nullptr);
    // This finger is down before the form is. Any touch would answer a dialog with one button, so
    // this one mustn't count; it is cancelled later, and a fresh tap 20 frames on gives the
    // answer.
    Play("0 press 20 20\n", 1);
    app_.forms_.ChangeCurrentForm(form, true);
    do {
        Play("0 move 30 30\n", 1);
    } while (app_.forms_.IsFormChanging());
    Play("0 cancel\n20 tap 20 20\n", 28);
    EXPECT_EQ(form->Result(), Dialog::BUTTON_OK);
}

}  // namespace
}  // namespace tarvex
