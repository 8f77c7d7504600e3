/*
 * Answers dialogs by key presses on a simulated screen: messages with buttons, news in pages,
 * events whose text uncovers bit by bit, and toasts that go by themselves. Show puts a dialog into
 * the form and lets two frames pass before the keys come. The results are read from the dialog,
 * which the test still holds.
 */
#include "framework/widgets/components/EventDialogComponent.h"
#include "framework/widgets/components/MessageDialogComponent.h"
#include "framework/widgets/components/NewsDialogComponent.h"
#include "framework/widgets/components/ToastComponent.h"
#include "tests/framework/engine/Screens.h"

#include <gmock/gmock.h>

namespace tarvex::framework {
namespace {

constexpr int kLeft = Canvas::KEY_LEFT, kRight = Canvas::KEY_RIGHT, kSelect = Canvas::KEY_SELECT;

class DialogsTest : public testing::Test {
  protected:
    DialogsTest() {
        game_.Forms().Push(form_);
        game_.Frames(2);
    }
    template <class T>
    Ref<T> Show(const Ref<T>& component) {
        form_->AddComponent(component, DisplayModes::Form);
        game_.Frames(2);
        return component;
    }

    ScreenGame game_;
    Ref<ComponentForm> form_ = Make<ComponentForm>();
};

TEST_F(DialogsTest, AMessageIsAnsweredByAButton) {
    const auto dialog = Make<MessageDialogComponent>(u"m");
    dialog->SetText(u"sure?", std::vector<Text>{u"はい", u"いいえ", u"キャンセル"});
    // The width is known from the text and the buttons alone, before the dialog is in a form.
    EXPECT_EQ(217, dialog->Size().Width);
    Show(dialog);
    const auto first =
        TfGameView::GetInstance()->GetComponent(TfGameView::ID_DLGCMD, TfGameView::VALUE_SELECT);
    ASSERT_TRUE(first);
    EXPECT_GT(first->paintX, dialog->WindowInfo.Left);
    // The selection wraps: left from the first of three buttons gives 2, and two steps right lead
    // over 0 to 1. DecidedIndex stays -1 until select is pressed.
    game_.Press({kLeft});
    EXPECT_EQ(2, dialog->SelectionIndex);
    game_.Press({kRight, kRight});
    EXPECT_EQ(-1, dialog->DecidedIndex);
    game_.Press({kSelect});
    EXPECT_EQ(1, dialog->DecidedIndex);
}

TEST_F(DialogsTest, NewsAreReadPageByPage) {
    const auto news = Make<NewsDialogComponent>(u"n");
    news->SetText(u"1<br>2<br>3<br>4<br>5<br>6<br>7<br>8<br>9<br>10<br>11<br>12<br>13");  // 3 pages
    Show(news);
    game_.Press({kLeft});  // to the last
    // Reaching the last page is not enough; select has to be pressed there.
    EXPECT_FALSE(news->IsFinished());
    game_.Press({kSelect});
    EXPECT_TRUE(news->IsFinished());
}

TEST_F(DialogsTest, SelectUncoversAPageThenTurnsIt) {
    const auto event = Make<EventDialogComponent>(u"e");
    event->Init(nullptr, 0);
    event->SetText({u"first", u"second"});
    Show(event);
    game_.Press({kSelect});
    EXPECT_EQ(0, event->TextIndex);
    game_.Press({kSelect});
    EXPECT_EQ(u"second", event->Text);
    // The text counts as finished after this third press. One more leaves TextIndex at 2, one past
    // the last of the two pages.
    game_.Press({kSelect});
    EXPECT_TRUE(event->IsFinished());
    game_.Press({kSelect});
    EXPECT_EQ(2, event->TextIndex);
}

TEST_F(DialogsTest, ToastsStackAndGo) {
    ToastComponent::Add(form_, u"one");
    ToastComponent::Add(form_, u"two");
    // A text that is already on show is refused, so the form holds two toasts and not three.
    EXPECT_FALSE(ToastComponent::TryAdd(form_, u"one"));
    const auto toasts = form_->GetComponents<ToastComponent>();
    ASSERT_EQ(2u, toasts.size());
    EXPECT_EQ(12, toasts[1]->Position().Y - toasts[0]->Position().Y);
    // Both are still there after 35 frames and gone after 45, which leaves room for small changes
    // in their timing.
    game_.Frames(35);
    EXPECT_EQ(2u, form_->GetComponents<ToastComponent>().size());
    game_.Frames(10);
    EXPECT_EQ(0u, form_->GetComponents<ToastComponent>().size());
}

}  // namespace
}  // namespace tarvex::framework
