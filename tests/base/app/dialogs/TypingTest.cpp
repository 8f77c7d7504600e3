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
    EXPECT_EQ(Ask(u"", "1 text 🍎🍎\n4 key backspace\n8 key return\n"), std::vector<Text>{u"🍎\b"});
}

/// What was typed last counts, however fast Return follows.
TEST_F(Typing, LosesNoLetter) {
    EXPECT_EQ(Ask(u"", "1 text a\n2 text b\n2 key return\n"), std::vector<Text>{u"ab\b"});
}

TEST_F(Typing, EndsByFingerAndEscape) {
    EXPECT_EQ(Ask(u"店", "2 text a\n4 press 360 480\n6 release\n"), std::vector<Text>{u"店a\b"});
    EXPECT_EQ(Ask(u"店", "2 text a\n4 press 120 480\n6 release\n"), std::vector<Text>{Text()});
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
    Play("1 press 240 500\n2 release\n", 4);
    EXPECT_EQ(app_.GetGUI_Result(), 8);
}

TEST_F(Typing, MayHoldTheGameUntilItIsAnswered) {
    Config::GUI_INPUTPANEL = false;
    const auto ask = [this](const std::string& script) {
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
