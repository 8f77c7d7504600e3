/*
 * Answers dialogs by touch and by keys and checks the result that a form keeps after it has
 * closed. Answer opens a new question each time, runs the given input and expects the dialog to be
 * gone from the top before it returns result_: 0 or 1 for the buttons, -1 for leaving without
 * either. The remaining tests cover notices, saving, the plain message and the formatting of
 * numbers.
 */
#include "game/screens/base/SubFormDialog.h"
#include "game/turn/SaveManager.h"
#include "tests/support/game/ScreenDriver.h"

namespace game {
namespace {

class DialogTest : public support::ScreenFixture {
  protected:
    DialogTest() { game.NewQuietGame(); }

    /// The result of a question that is answered so.
    int Answer(const std::function<void()>& answer) {
        const auto dialog = screen.Open(SubFormDialogSub::MakeEndDialog());
        answer();
        EXPECT_NE(game.Top(), dialog);
        return dialog->result_;
    }
};

TEST_F(DialogTest, IsAnsweredByTouch) {
    EXPECT_EQ(Answer([&] { screen.TapButton(Key::_0); }), 0);
    EXPECT_EQ(Answer([&] { screen.TapButton(Key::_1); }), 1);
    EXPECT_EQ(Answer([&] { screen.Back(); }), -1);
}

TEST_F(DialogTest, IsAnsweredByKeys) {
    EXPECT_EQ(Answer([&] { screen.Keys("down return"); }), 1) << "the first key shows the focus";
    EXPECT_EQ(Answer([&] { screen.Keys("return"); }), 1) << "which then is there from the start";
    // Relies on the lines before it. The focus is already visible and starts on 1, so left moves
    // it to 0; as the very first key it would only have shown the focus.
    EXPECT_EQ(Answer([&] { screen.Keys("left return"); }), 0);
    EXPECT_EQ(Answer([&] { screen.Keys("escape"); }), -1);
}

TEST_F(DialogTest, AQuickHandChoosesWhereItsArrowLeads) {
    Answer([&] { screen.Keys("down return"); });  // from now on the focus is shown at once
    // The number before return grows from 1 to 3 while the one before left stays. In each case the
    // arrow has to take effect first, or the answer would be the 1 where the focus starts.
    for (const char* keys :
         {"1 key left\n1 key return", "1 key left\n2 key return", "1 key left\n3 key return"}) {
        const auto hurry = [&] {
            game.Frames(10);
            game.Input(keys);
            game.Frames(30);
        };
        EXPECT_EQ(Answer(hurry), 0) << keys;
    }
}

TEST_F(DialogTest, StaysForATouchBesideItsButtons) {
    const auto dialog = screen.Open(SubFormDialogSub::MakeEndDialog());
    EXPECT_TRUE(screen.Shows(u"ゲームを終了します"));
    game.Tap({5, 5});
    screen.Keys("7");
    EXPECT_EQ(game.Top(), dialog);
}

TEST_F(DialogTest, ANoticeHasOneButton) {
    const auto notice = screen.Open<SubFormDialogOKSub>(u"ゲームセーブ完了");
    EXPECT_FALSE(SubFormEx::GetTouchComponent(Key::_1));
    screen.TapButton(Key::_0);
    EXPECT_EQ(notice->result_, 0);
    EXPECT_NE(game.Top(), notice);
}

TEST_F(DialogTest, SavesAndSaysSo) {
    const auto main = game.Top();
    screen.Open(SubFormDialogSaveSub::MakeSaveDialog());
    EXPECT_TRUE(screen.Shows(u"ゲームセーブ完了"));
    EXPECT_TRUE(SaveManager::GetInstance()->ExistsGame(0));
    screen.TapButton(Key::_0);
    EXPECT_EQ(game.Top(), main);
}

TEST_F(DialogTest, ThePlainMessageGivesItsButton) {
    // The tab parts the labels, which are numbered from 0, so いいえ gives 1.
    const auto plain = screen.Open(SubForm::MakeDialog(u"ゲームを終了します", u"はい\tいいえ"));
    game.Frames(20);
    EXPECT_TRUE(screen.Shows(u"いいえ"));
    screen.Keys("right return");
    EXPECT_EQ(plain->result_, 1);
    EXPECT_NE(game.Top(), plain);
}

TEST_F(DialogTest, NumbersAreGrouped) {
    EXPECT_EQ(MyFormBase::Comma(-1234567), u"-1,234,567");
    // Three digits need no comma, and the sign must not count as a fourth.
    EXPECT_EQ(MyFormBase::Comma(-123), u"-123");
    // The smallest 64-bit number has no positive counterpart, so simply negating it before
    // grouping would overflow.
    EXPECT_EQ(MyFormBase::Comma(std::numeric_limits<std::int64_t>::min()), u"-9,223,372,036,854,775,808");
    EXPECT_EQ(MyFormBase::FIXED(-0.5, 1), u"-0.5");
    EXPECT_EQ(MyFormBase::FIXED(1234.05, 2), u"1,234.05");
    EXPECT_EQ(MyFormBase::Format(7, 3, u'0'), u"007");
    EXPECT_EQ(SubFormEx::ExchangePlusAndComma(1000), u"+1,000");
    // The tab parts the replacements: a is number 0 and b number 1, whatever their order in the
    // text.
    EXPECT_EQ(MyFormBase::Replace(u"<1>と<0>", u"a\tb"), u"bとa");
}

}  // namespace
}  // namespace game
