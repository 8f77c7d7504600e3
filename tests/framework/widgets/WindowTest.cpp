/*
 * Draws windows from inside a form's paint and checks where they land and what areas they offer to
 * touch. A form runs a given function in each paint, so a test changes the drawing by changing
 * that function. Geometry is returned by the draw call itself, while touch areas are read back
 * from the view. Both are valid only after frames have been played.
 */
#include "framework/widgets/Window.h"
#include "framework/widgets/components/MessageDialogComponent.h"
#include "tests/framework/engine/Screens.h"

#include <gmock/gmock.h>

namespace tarvex::framework {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// Draws something in each paint.
class DrawingForm : public TfFormBase {
  public:
    explicit DrawingForm(std::function<void(Graphics&)> draw)
        : TfFormBase(FormStyles::Game), draw_(std::move(draw)) {
        state_ = FormState(0, u"STATE", u"DrawingForm", TfSoftLabel::NONE, TfSoftLabel::MODORU);
    }
    void Draw(Graphics& g) override { draw_(g); }

  private:
    std::function<void(Graphics&)> draw_;
};

std::vector<int> TouchIds() {
    // Collects the ids of the touch areas that the view holds now, in their order there.
    std::vector<int> ids;
    const TfGameView& view = *TfGameView::GetInstance();
    for (int i = 0; i < view.GetComponentLength(); i++)
        ids.push_back(view.GetComponent(i)->id);
    return ids;
}

TEST(WindowTest, AWindowLiesInTheMiddleAndStaysOnTheScreen) {
    ScreenGame game;
    // The view is 240 by 240, so a window of 100 by 80 starts at 70, 80. The box loses the sides,
    // header and footer and 3 more in height: 80 - 10 - 20 - 3 = 47. A window pushed down stops at
    // 235, so its top is at 235 - 80 = 155.
    const struct {
        int width, height;
        Window::Style style;
        Rect window, box;
    } cases[] = {
        {100, 80, {}, {70, 80, 100, 80}, {70, 80, 100, 77}},
        {100, 80, {.side = 8, .header = 10, .footer = 20}, {70, 80, 100, 80}, {78, 90, 84, 47}},
        {100, 80, {.offset = {5, 60}}, {75, 140, 100, 80}, {75, 140, 100, 77}},
        // Moved up from the lower edge; too high for that
        {100, 80, {.offset = {0, 100}}, {70, 155, 100, 80}, {70, 155, 100, 77}},
        {100, 230, {.offset = {0, 100}}, {70, 5, 100, 230}, {70, 5, 100, 227}},
    };
    std::vector<WindowInfo> drawn;
    game.Forms().Push(Make<DrawingForm>([&](Graphics& g) {
        // The form paints several times, so the list is emptied first and ends up holding just the
        // latest paint.
        drawn.clear();
        for (const auto& c : cases)
            drawn.push_back(Window::Draw(&g, c.width, c.height, c.style));
    }));
    game.Frames(3);
    // Must stop the test when it fails, as the loop below uses one index for both lists.
    ASSERT_EQ(std::size(cases), drawn.size());
    for (std::size_t i = 0; i < drawn.size(); i++) {
        SCOPED_TRACE(i);
        const WindowInfo& w = drawn[i];
        EXPECT_EQ(cases[i].window, Rect(w.Left, w.Top, w.Width(), w.Height()));
        EXPECT_EQ(cases[i].box, Rect(w.Box.Left, w.Box.Top, w.Box.Width(), w.Box.Height()));
    }
}

TEST(WindowTest, ATouchBesideItIsTheBackKeyUnlessThereIsAChoice) {
    ScreenGame game;
    const auto form = Make<DrawingForm>([](Graphics& g) { Window::Draw2(&g, {.title = u"x"}); });
    game.Forms().Push(form);
    game.Frames(3);
    constexpr int kBack = TfGameView::ID_BACK;
    EXPECT_THAT(TouchIds(), ElementsAre(kBack, kBack, kBack));

    const auto message = form->AddComponent(Make<MessageDialogComponent>(u"message"), DisplayModes::Manual);
    message->SetText(u"sure?", std::vector<Text>{u"yes", u"no"});
    // The areas change with the next paint. This form does not draw its components, so a message
    // with answers takes the back areas away merely by being on the form.
    game.Frame();
    EXPECT_THAT(TouchIds(), IsEmpty());
}

}  // namespace
}  // namespace tarvex::framework
