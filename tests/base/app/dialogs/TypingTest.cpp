/*
 * Types into the name panel with scripts of keys, text and touches, and compares the names it
 * answers with. Ask opens a panel, plays one script and returns what the callback has put into
 * results_ by then. An empty vector means that the panel is still open, a single empty Text that
 * it was cancelled, and a \b at the end marks a changed name. The last test calls TarvexPlugin
 * instead, which holds its caller until there is an answer.
 */
#include "base/app/dialogs/MainPanel.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/text/Language.h"
#include "tests/base/app/Phone.h"

namespace tarvex {
namespace {

class Typing : public Phone {
  protected:
    Typing() { Config::GUI_INPUTPANEL = true; }

    /// Opens the panel, plays the script, and gives the name, once there is one.
    std::vector<Text> Ask(const Text& name, const std::string& script, int inputMode = 2) {
        results_.clear();
        const auto panel = Make<MainPanel>(u"お店の名前", name, 24, inputMode, nullptr);
        // Captures this rather than a local of Ask, which would be gone if the panel answered
        // later.
        panel->Show(Canvas::GetInstance(), [this](const Text& result) { results_.push_back(result); });
        Play(script, 30);
        return results_;
    }

  private:
    std::vector<Text> results_;  // a panel may answer after Ask
};

TEST_F(Typing, TakesJapaneseAndLatinLetters) {
    // Letters, digits, blanks and the backspace key aren't keys of the game meanwhile.
    EXPECT_EQ(Ask(u"店",
                  "1 text まつり Shop\n1 keydown w\n1 key space\n2 text wasd m12\n2 keyup w\n"
                  "4 key backspace\n8 key return\n"),
              std::vector<Text>{u"店まつり Shopwasd m1\b"});
    // Each 𠮷 is two UTF-16 units, and one backspace must remove both, never half a character.
    EXPECT_EQ(Ask(u"", "1 text 𠮷𠮷\n4 key backspace\n8 key return\n"), std::vector<Text>{u"𠮷\b"});
}

TEST_F(Typing, EditsAnywhere) {
    // Each script starts with the cursor behind abcd, so two steps left put X between b and c.
    // Control that is released in the same frame as the a still selects everything, and X replaces
    // it. Tab and Return reach the button that cancels; down, right and Return the one that
    // confirms.
    const struct {
        const char* script;
        std::u16string_view name;
    } kCases[] = {
        {"2 key left\n4 key left\n6 text X\n8 key return\n", u"abXcd\b"},
        {"2 key home\n4 key delete\n6 key end\n8 key backspace\n10 key return\n", u"bc\b"},
        {"2 keydown left_shift\n3 key left\n5 key left\n7 keyup left_shift\n8 text é\n10 key return\n",
         u"abé\b"},
        {"2 keydown left_control\n3 key a\n5 key x\n7 key v\n9 key v\n11 keyup left_control\n13 key return\n",
         u"abcdabcd\b"},
        {"2 keydown left_control\n4 keyup left_control\n4 key a\n6 text X\n8 key return\n", u"X\b"},
        {"2 press 60 395\n3 release\n5 text X\n8 key return\n", u"Xabcd\b"},
        {"2 press 300 395\n4 move 60 395\n6 release\n8 text X\n10 key return\n", u"X\b"},
        {"2 key left\n4 key down\n6 text X\n8 key return\n", u"abcXd\b"},
        {"2 text a\n4 key tab\n6 key return\n", {}},
        {"2 text a\n4 key down\n6 key right\n8 key return\n", u"abcda\b"},
    };
    for (const auto& c : kCases)
        EXPECT_EQ(Ask(u"abcd", c.script), std::vector<Text>{c.name.empty() ? Text() : Text(c.name)})
            << c.script;
}

/// The key that opened it confirms nothing and types nothing.
TEST_F(Typing, WaitsForTheKeyThatOpenedIt) {
    Play("0 keydown return\n", 1);
    EXPECT_EQ(Ask(u"店", "5 keyup return\n"), std::vector<Text>());
    // The panel of the line before is still open, as nothing has answered it, and is closed before
    // the next one.
    Play("1 key escape\n", 5);
    Play("0 keydown space\n", 1);
    EXPECT_EQ(Ask(u"店", "0 text  \n5 keyup space\n7 text a\n9 key return\n"), std::vector<Text>{u"店a\b"});
}

/// What was typed last counts, however fast Return follows.
TEST_F(Typing, LosesNoLetter) {
    // b and Return fall into the same frame, 2, and b must still be part of the name.
    EXPECT_EQ(Ask(u"", "1 text a\n2 text b\n2 key return\n"), std::vector<Text>{u"ab\b"});
}

TEST_F(Typing, EndsByFingerAndEscape) {
    EXPECT_EQ(Ask(u"店", "2 text a\n4 press 360 480\n6 release\n"), std::vector<Text>{u"店a\b"});
    EXPECT_EQ(Ask(u"店", "2 text a\n4 press 120 480\n6 release\n"), std::vector<Text>{Text()});
    // The finger went down outside and only slid onto the button that cancels, so lifting it there
    // answers nothing.
    EXPECT_EQ(Ask(u"店", "2 press 20 20\n4 move 120 480\n6 release\n"), std::vector<Text>());
    Play("1 key escape\n", 5);
    EXPECT_EQ(Ask(u"店", "2 text a\n4 key escape\n"), std::vector<Text>{Text()});
    EXPECT_EQ(app_.forms_.GetTopForm(), below_);
}

TEST_F(Typing, Pictures) {
    Ask(u"まつり Shop", "1 text  & Café\n");
    KeepPicture("typing");
    Play("1 key escape\n", 10);
    app_.StartGUI_Dialog(
        4, u"確認", u"お店の名前を変えますか？<br>Once it is changed, guests need a while to find it again.",
        nullptr);
    Frames(2);
    KeepPicture("gui-dialog");
    Play("15 press 240 500\n16 release\n", 18);
    // The code of the second button, not its position.
    EXPECT_EQ(app_.GetGUI_Result(), 8);
}

TEST_F(Typing, MayHoldTheGameUntilItIsAnswered) {
    Config::GUI_INPUTPANEL = false;
    const auto ask = [this](const std::string& script) {
        // With 0 frames the script is only laid ready. The call below doesn't return before the
        // answer, so its events have to be waiting already.
        Play(script, 0);
        return TarvexPlugin::ShowFepPanel(u"名前", u"店", 2, u"OK", u"No", 24).confirmed;
    };
    EXPECT_EQ(ask("1 text 屋\n4 key return\n"), u"店屋");
    EXPECT_EQ(ask("1 text 屋\n4 key escape\n"), nullptr);
    EXPECT_EQ(ask(""), nullptr) << "nobody is there";
    Play("1 text b\n4 key return\n", 0);
    EXPECT_EQ(TarvexPlugin::ImeOnBlock(u"a", 0, 2), u"ab");
}

}  // namespace
}  // namespace tarvex
