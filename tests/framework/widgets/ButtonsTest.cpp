/*
 * Runs buttons, effects and popups in a form on a simulated screen, where time passes only by the
 * frames that a test asks for. Presses and state changes show after some frames, so the tests step
 * the game and then look. A popup keeps its buttons itself and shows them through a SwipeComponent
 * that exists only while it is up. The soft labels at the end need no screen.
 */
#include "framework/widgets/components/ButtonComponent.h"
#include "framework/widgets/components/EffectComponent.h"
#include "framework/widgets/components/PopupButtonComponent.h"
#include "tests/framework/engine/Screens.h"

#include <gmock/gmock.h>

namespace tarvex::framework {
namespace {

class ButtonsTest : public testing::Test {
  protected:
    ButtonsTest() {
        game_.Forms().Push(form_);
        game_.Frames(2);
    }

    ScreenGame game_;
    // Made after game_ and so released before it.
    Ref<ComponentForm> form_ = Make<ComponentForm>();
    const RenderContents picture_{[](Graphics& /*g*/, const RectF& /*rect*/) {}, Rect(0, 0, 40, 20), 0, 0};
};

TEST_F(ButtonsTest, AnEffectShowsThePictureThatItIsGiven) {
    int draws = 0;
    const auto effect = Make<EffectComponent>(u"e");
    effect->SetImage(RenderContents([&](Graphics&, const RectF&) { draws++; }, Rect(0, 0, 40, 20), 0, 0));
    effect->SetScale(1.5f);
    // The scale applies to the rectangle of the picture: 40 by 20 times 1.5.
    EXPECT_EQ(SizeF(60, 30), effect->Size());
    form_->AddComponent(effect, DisplayModes::Form);
    game_.Frames(3);
    EXPECT_EQ(1, draws);  // it has no length
    EXPECT_TRUE(effect->IsDispose());
}

TEST_F(ButtonsTest, APressCountsOnceUnlessItsHandlerTookIt) {
    bool taken = false;
    const auto button = Make<ButtonComponent>(
        u"b", picture_, 2.0f, 0, [&](ImageButton&) { return taken; }, Canvas::KEY_5, Canvas::KEY_0);
    EXPECT_EQ(SizeF(80, 40), button->Size());
    form_->AddComponent(button, DisplayModes::Form);
    game_.Frames(2);
    game_.Press({Canvas::KEY_0});
    EXPECT_TRUE(ButtonComponent::CheckPressed(u"b"));
    // Asking takes the press away, so a second question in a row is answered with false.
    EXPECT_FALSE(ButtonComponent::CheckPressed(u"b"));

    // The handler now returns true, which keeps the press from being noted on the button.
    taken = true;
    button->Press();
    EXPECT_FALSE(button->IsPressed);
    // Its effects go by themselves.
    EXPECT_EQ(2u, form_->GetComponents<EffectComponent>().size());
    game_.Frames(12);
    EXPECT_EQ(0u, form_->GetComponents<EffectComponent>().size());
}

TEST_F(ButtonsTest, APopupRisesAndSinks) {
    using States = PopupButtonComponent::States;
    const auto popup = Make<PopupButtonComponent>(u"p");
    popup->Add(0);
    popup->Add(1);
    form_->AddComponent(popup, DisplayModes::Form);
    EXPECT_EQ(States::Hide, popup->State());
    popup->Open();
    game_.Frames(5);
    EXPECT_EQ(States::Open, popup->State());
    // The popup passes through Open before it comes to rest in Show, and through Close before
    // Hide, so a test has to let the frames of the movement go by.
    game_.Frames(12);
    EXPECT_EQ(States::Show, popup->State());
    ASSERT_EQ(1u, popup->GetComponents<SwipeComponent>().size());
    const auto strip = popup->GetComponent<SwipeComponent>();
    strip->Items[0]->Width += 10;
    game_.Frame();
    // Places are worked out again in each frame: the second item moves along when the first one
    // grows.
    EXPECT_EQ(strip->Items[0]->x_ + strip->Items[0]->Width + strip->ItemMargin, strip->Items[1]->x_);
    popup->Close();
    game_.Frames(5);
    EXPECT_EQ(States::Close, popup->State());
    game_.Frames(6);
    EXPECT_EQ(States::Hide, popup->State());
    // Hiding removes the strip, so a reference to it must not be taken for the one of the next
    // opening.
    EXPECT_EQ(0u, popup->GetComponents<SwipeComponent>().size());
}

TEST_F(ButtonsTest, AButtonOfAPopupIsSwitchedOffWhileItIsSeen) {
    const auto popup = Make<PopupButtonComponent>(u"p");
    popup->Add(0);
    form_->AddComponent(popup, DisplayModes::Form);
    popup->Open();
    game_.Frames(2);
    // The right side is evaluated first, so Buttons[0] is set before Add changes the list. Both
    // happen after Open, and the items on the screen have to follow within a frame.
    popup->Add(1).Enable = popup->Buttons[0].Enable = false;
    game_.Frame();
    for (const auto& item : popup->GetComponent<SwipeComponent>()->Items)
        EXPECT_FALSE(item->Enable);
}

TEST(SoftLabels, ShowTheirCaptionInATextAndTheirNumberElsewhere) {
    EXPECT_EQ(u"戻る", Concat(TfSoftLabel::MODORU));
    EXPECT_EQ(3, TfSoftLabel::MODORU);
}

TEST(SoftLabels, OutlastThoseThatAreRegisteredLater) {
    // Holds a reference while a thousand more labels come in. Storage that moves its elements as
    // it grows would leave it dangling.
    const SoftButton& first = TfSoftLabel::Get(TfSoftLabel::Regist(u"first"));
    for (int i = 0; i < 1000; i++)
        TfSoftLabel::Regist(ToText(i));
    EXPECT_EQ(u"first", first.Name);
}

}  // namespace
}  // namespace tarvex::framework
