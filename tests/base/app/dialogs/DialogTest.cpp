/*
 * Drives dialogs, the language list and the name panel of a TestApp by pressing keys frame by
 * frame and comparing the answers. The fixture pushes a form called below first, so that a closing
 * dialog has something to uncover. A dialog shown without a callback returns its answer directly,
 * while those drawn by the game answer through a callback in a later frame. The name tests hand a
 * text to the open panel, confirm it, and look at what the callback has collected.
 */
#include "tests/base/app/App.h"

#include "base/app/dialogs/Dialog.h"
#include "base/app/dialogs/DialogForm.h"
#include "base/app/dialogs/LanguageSelectForm.h"
#include "base/app/dialogs/MainPanel.h"
#include "base/text/Language.h"
#include "host/Dialogs.h"

namespace tarvex {
namespace {

class Dialogs : public ::testing::Test {
  protected:
    Dialogs() {
        app.Start();
        app.forms_.Push(below);
        app.Frame();
    }
    // The switches are static and outlive the fixture, so they are put back here or a later test
    // would start in the wrong mode.
    ~Dialogs() override { Config::GUI_DIALOG = Config::GUI_INPUTPANEL = false; }

    /// Presses a key in the coming frame.
    void Press(int key) {
        Canvas::GetInstance().KeyClick(key);
        app.Frame();
    }

    // Declared first because below is built with it. Members are destroyed in reverse order, so
    // the log is still there when the app and the form go.
    Steps steps;
    TestApp app;
    const Ref<TestForm> below = Make<TestForm>("below", steps);
};

TEST_F(Dialogs, AnswerWithTheCodesOfTheirType) {
    // The named types have fixed codes, so two captions on an error give 1 twice. For the bare
    // type 5 the captions decide: three give 0, 1 and 2, none gives a single 1.
    const struct {
        int type;
        const char16_t* captions;
        std::vector<int> results;
    } cases[] = {
        {Dialog::DIALOG_INFO, nullptr, {1}},
        {Dialog::DIALOG_ERROR, u"a,b", {1, 1}},
        {Dialog::DIALOG_YESNO, nullptr, {4, 8}},
        {Dialog::DIALOG_YESNOCANCEL, u"a,b,c", {4, 8, 2}},
        {5, u"a,b,c", {0, 1, 2}},
        {5, nullptr, {1}},
    };
    for (const auto& c : cases) {
        const Text captions = c.captions ? Text(std::u16string_view(c.captions)) : Text();
        const Dialog::Buttons buttons = Dialog::GetButtons(c.type, captions);
        EXPECT_EQ(buttons.results, c.results);
        EXPECT_EQ(buttons.captions.size(), c.results.size());
    }
}

TEST_F(Dialogs, OfThePlatformWaitForTheAnswer) {
    // Queued before Show, which has no callback here and returns the answer itself. 0 is the
    // position of the button, and comes back as its code.
    host::dialogs::AddAnswer(0);
    const auto dialog = Make<Dialog>(Dialog::DIALOG_YESNO, u"確認");
    dialog->SetText(u"Open?<br>Really?");
    EXPECT_EQ(dialog->Show(), Dialog::BUTTON_YES);
}

TEST_F(Dialogs, OfTheGameAnswerLaterAndEachItsOwnCaller) {
    Config::GUI_DIALOG = true;
    std::vector<int> answers;
    // The id is added to the code to tell the callers apart: 108 is caller 100 with code 8, and
    // 304 is caller 300 with code 4.
    const auto ask = [&](int id) {
        const auto dialog = Make<Dialog>(Dialog::DIALOG_YESNO, u"確認");
        dialog->SetText(u"?");
        dialog->Show([&answers, id](int answer) { answers.push_back(id + answer); });
    };
    ask(100);
    app.Frame();
    EXPECT_EQ(answers, std::vector<int>());
    Press(Canvas::KEY_RIGHT);
    Press(Canvas::KEY_SELECT);
    app.Frame();
    EXPECT_EQ(answers, std::vector<int>({108}));

    ask(200);
    app.Frame();
    ask(300);  // over the other
    app.Frame();
    Press(Canvas::KEY_SELECT);
    app.Frame();
    EXPECT_EQ(answers, std::vector<int>({108, 304}));
    // The upper dialog is gone by now, so the key reaches the one of caller 200. Going back
    // answers -1, hence 199.
    Press(Canvas::KEY_SOFT2);
    app.Frame();
    EXPECT_EQ(answers, std::vector<int>({108, 304, 199}));
    EXPECT_EQ(Dialog::Current(), nullptr);
    EXPECT_EQ(app.forms_.GetTopForm(), below);
}

TEST_F(Dialogs, TurnTheirSelectionAndGoBack) {
    const auto form = Make<DialogForm>(Dialog::DIALOG_YESNOCANCEL, u"t", u"m", nullptr, true);
    app.forms_.Push(form);
    app.Frame();
    // The selection starts at 0, so up wraps to the last of three buttons, 2, and down wraps from
    // there to 0.
    Press(Canvas::KEY_UP);
    EXPECT_EQ(form->GetTouchValue(DialogForm::VALUE_SELECT, 0), 2);
    Press(Canvas::KEY_DOWN);
    EXPECT_EQ(form->GetTouchValue(DialogForm::VALUE_SELECT, 0), 0);
    Press(Canvas::KEY_SOFT2);  // "戻る"
    EXPECT_EQ(form->Result(), -1);
    app.Frame();
    EXPECT_TRUE(form->IsClosed());
}

TEST_F(Dialogs, OfLanguagesWrapRoundTwoColumns) {
    const std::vector<Text> names{u"1", u"2", u"3", u"4", u"5", u"6", u"7"};
    // The list starts at index 5. One row of two further down would be 7, past the last index, 6,
    // and the selection comes round to 0.
    const auto form = Make<LanguageSelectForm>(names, 5, nullptr);
    app.forms_.Push(form);
    app.Frame();
    Press(Canvas::KEY_DOWN);
    Press(Canvas::KEY_SELECT);
    EXPECT_EQ(form->GetResults()[0], u"0");
}

// --- Entering a text ---------------------------------------------------------------------------------------

struct NameCase {
    const char16_t* typed;
    int maxLength, inputMode;
    const char16_t* result;  // null: refused
    // The name the panel opens with. Entering it again gives it back without the mark, but an
    // empty name is refused even if it was empty before.
    const char16_t* before = u"店";
};

TEST_F(Dialogs, CheckNames) {
    Config::GUI_INPUTPANEL = true;
    // Refused are names that are too wide, blank, or contain such signs as the slash. 𠮷 takes two
    // UTF-16 units and must pass as one character.
    const NameCase cases[] = {
        {u"abcdefgh", 8, 2, u"abcdefgh\b"},  // eight half-width cells, and the mark of a change
        {u"あいうえお", 8, 2, nullptr},      // ten
        {u"店", 8, 2, u"店"},                // as it was: what the caller gave
        {u"a/b", 8, 2, nullptr},
        {u"  ", 8, 2, nullptr},
        {u"", 8, 2, nullptr, u""},
        {u"x';", 8, 2, nullptr},
        {u"𠮷", 8, 2, u"𠮷\b"},
        {u"店🍎", 8, 2, nullptr},  // no font has it
        {u" ab ", 8, 1, u"ab"},   // Latin letters are trimmed and bear no mark
    };
    for (const NameCase& c : cases) {
        const auto panel = Make<MainPanel>(u"店の名前", Text(std::u16string_view(c.before)), c.maxLength,
                                           c.inputMode, nullptr);
        std::vector<Text> results;
        panel->Show(Canvas::GetInstance(), [&](const Text& name) { results.push_back(name); });
        ASSERT_EQ(FepPanel::Current(), panel);
        // This text takes the place of the old name: abcdefgh comes back alone, without 店 in
        // front.
        app.StartGUI_Input(u"", Text(std::u16string_view(c.typed)), 0, u"", u"");
        app.Frame();
        Press(Canvas::KEY_SELECT);
        app.Frame();
        if (c.result) {
            EXPECT_EQ(results, std::vector<Text>{Text(std::u16string_view(c.result))});
            EXPECT_EQ(FepPanel::Current(), nullptr);
        } else {
            EXPECT_EQ(results, std::vector<Text>());
            EXPECT_EQ(FepPanel::Current(), panel);  // the player tries again
            // The clock stands still unless it is moved by hand, and without this second the guard
            // could swallow the key.
            host::clock::Advance(host::clock::kTicksPerSecond);
            Press(Canvas::KEY_B_BACK);
            app.Frame();
            // Cancelling answers as well, with an empty Text, so the caller isn't left waiting.
            EXPECT_EQ(results, std::vector<Text>{Text()});
        }
        host::clock::Advance(host::clock::kTicksPerSecond);  // past the guard of the keys
    }
}

TEST_F(Dialogs, RefuseNamesThatNobodyCanSee) {
    Config::GUI_INPUTPANEL = true;
    // Runs on each way out of the test, also when the ASSERT below returns early, so that later
    // tests find Japanese again.
    const Finally japanese([] { Language::SetLanguagePack(Language::TARVEX_JAPANESE, std::nullopt, false); });
    for (const Text& language : std::vector<Text>{Language::TARVEX_JAPANESE, Language::TARVEX_ENGLISH}) {
        ASSERT_TRUE(Language::SetLanguagePack(language, std::nullopt, false));
        // Control characters, a zero-width space, wide blanks and bare combining accents leave
        // nothing to read. The runs of 10'000 make sure that sheer length doesn't get them
        // through.
        for (const auto& [letter, count] : std::initializer_list<std::pair<char16_t, int>>{
                 {0, 3}, {1, 1}, {0x200B, 10'000}, {0x3000, 2}, {0x301, 1}, {0x301, 10'000}}) {
            const auto panel = Make<MainPanel>(u"店の名前", u"店", 8, 2, nullptr);
            bool answered = false;
            panel->Show(Canvas::GetInstance(), [&](const Text&) { answered = true; });
            app.StartGUI_Input(u"", Text(std::u16string(static_cast<std::size_t>(count), letter)), 0, u"",
                               u"");
            app.Frame();
            Press(Canvas::KEY_SELECT);
            app.Frame();
            EXPECT_FALSE(answered) << count << " of " << static_cast<int>(letter);
            host::clock::Advance(host::clock::kTicksPerSecond);
            Press(Canvas::KEY_B_BACK);
            app.Frame();
            EXPECT_TRUE(answered);
            host::clock::Advance(host::clock::kTicksPerSecond);
        }
    }
}

TEST(TextPanel, CountsHalfWidthCells) {
    EXPECT_EQ(FepPanel::GetStringLength(u"abc"), 3);
    EXPECT_EQ(FepPanel::GetStringLength(u"店名"), 4);
    // With one cell for each half-width kana, the tab takes the other two.
    EXPECT_EQ(FepPanel::GetStringLength(u"ｱｲ\t"), 4);
}

}  // namespace
}  // namespace tarvex
