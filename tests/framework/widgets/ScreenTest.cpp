// Widgets on the real surfaces, upright and across: what they look like, and that fingers find them.

#include "base/types/Dir.h"
#include "framework/core/R.h"
#include "framework/widgets/TfTouchGuide.h"
#include "framework/widgets/Window.h"
#include "framework/widgets/components/ButtonComponent.h"
#include "framework/widgets/components/EventDialogComponent.h"
#include "framework/widgets/components/MessageDialogComponent.h"
#include "framework/widgets/components/NewsDialogComponent.h"
#include "framework/widgets/components/PopupButtonComponent.h"
#include "framework/widgets/components/ScrollComponent.h"
#include "framework/widgets/components/SwipeComponent.h"
#include "framework/widgets/components/ToastComponent.h"
#include "framework/world/TfFukidashi.h"
#include "framework/world/surfaces/TfGameView.h"
#include "tests/framework/engine/DeviceGame.h"

#include <sstream>

namespace tarvex::framework {
namespace {

namespace Component = R::Framework::Component;

/// Draws something under its components and keeps the values that touches write.
class WidgetForm : public TfFormBase {
  public:
    WidgetForm() : TfFormBase(FormStyles::Game) {
        state_ = FormState(0, u"STATE", u"WidgetForm", TfSoftLabel::KETTEI, TfSoftLabel::MODORU);
    }
    bool Update() override {
        UpdateComponents();
        return true;
    }
    void Draw(Graphics& g) override {
        // The fill is larger than either tested view and comes first. Whatever onDraw paints lies
        // on it, and the components go on top of both.
        g.FillRect(0, 0, 2000, 2000, Graphics::GetColorOfRGB(120, 170, 90));
        if (onDraw) onDraw(g);
        DrawComponents(g);
    }
    // The index is ignored, so there is one value for each type. Reading a type that no touch has
    // written inserts and returns 0, which tests must tell apart from a stored 0.
    int GetTouchValue(int type, int /*index*/) override { return values[type]; }
    void SetTouchValue(int type, int value) override { values[type] = value; }

    // May stay empty; Draw checks it first, so a test that shows just components sets nothing.
    std::function<void(Graphics&)> onDraw;
    std::map<int, int> values;
};

// Runs each test body at both sizes of the suite below. Tests give positions in view units or take
// them from what was drawn, so one body serves an upright and an across surface.
class Screen : public testing::TestWithParam<Size> {
  protected:
    // The members are built before this body runs, so form_ can be pushed here. Fifteen frames
    // pass before a test adds its own widgets.
    Screen() : game_(GetParam().Width, GetParam().Height) {
        TfSoftLabel::LabelColor = Graphics::BLACK;
        game_.Forms().Push(form_);
        game_.Frames(15);
    }
    /// A finger goes from point to point of the view, in units.
    void Drag(std::initializer_list<Point> way) {
        // Builds a script with one step a frame: a press at the first point, a move for each
        // further one, and the release one frame after the last. Three points give a press in
        // frame 1, moves in 2 and 3 and a release in 4, played up to frame 8, so the widgets get
        // frames in which to react.
        std::ostringstream script;
        int frame = 0;
        for (const Point& p : way) {
            // The script wants screen positions, while callers think in view units. The view
            // converts each point, as the same unit lies elsewhere at another surface size.
            const Point at = TfGameView::GetInstance()->LocalTouchToScreen(p.X, p.Y);
            frame++;
            script << frame << (frame == 1 ? " press " : " move ") << at.X << " " << at.Y << "\n";
        }
        script << frame + 1 << " release\n";
        game_.Play(script.str(), frame + 5);
    }
    void Tap(int x, int y) { Drag({{x, y}}); }
    void Keep(const char* name) const {
        // The suffix keeps the two runs apart: 540 by 960 ends in -upright, 960 by 540 in -across.
        // Without it both would use the same name.
        game_.Keep(std::string(name) + (GetParam().Width > GetParam().Height ? "-across" : "-upright"));
    }

    // Declared before form_, so the game exists when the form is made and outlives the fixture's
    // own reference to it.
    DeviceGame game_;
    const Ref<WidgetForm> form_ = Make<WidgetForm>();
};
INSTANTIATE_TEST_SUITE_P(Sizes, Screen, testing::Values(Size(540, 960), Size(960, 540)));

TEST_P(Screen, ShowsWindowsWithRowsAndAScrollBar) {
    // These are filled by the paint callback, which holds them by reference. They mean nothing
    // until a frame has been painted, so the frames below must come before the first tap.
    WindowInfo window;
    std::array<Rect, 4> rows;
    Ref<ScrollComponent> bar;
    // Row 1 starts as the active one, so the later 2 can come only from the tap and not from the
    // starting state.
    form_->values[TfGameView::VALUE_SELECT] = 1;
    form_->onDraw = [&](Graphics& g) {
        window = Window::Draw2(&g, {.title = u"商品の一覧", .page = 0, .pagesNum = 3});
        for (int i = 0; i < 4; i++) {
            const bool active = form_->values[TfGameView::VALUE_SELECT] == i;
            g.SetColor(i == 3 ? Graphics::GetColorOfRGB(128, 128, 128) : Graphics::BLACK);
            // The touch value joins the type with the row number: touching row 2 stores 2 under
            // VALUE_SELECT, and the next paint reads that back as the active row. Rows are 24
            // units apart and leave 10 units free at the right.
            rows[static_cast<std::size_t>(i)] = Window::DrawSelectBox(
                g, Concat(u"商品 ", i + 1), window.Area.X, window.Area.Y + 24 * i, window.Area.Width - 10,
                {.active = active, .cursor = true, .touchValue = TfGameView::VALUE_SELECT | i});
        }
        g.SetColor(Graphics::BLACK);
        Window::DrawCommand(g, u"閉じる", window.Footer.X, window.Footer.Y, 10, {.active = true});
        // Twenty entries with four in sight leave 16 as the last position. The 0 is passed again
        // in every paint and must not pull a dragged bar back.
        bar = window.DrawScrollBar(0, 20, 4);
    };
    game_.Frames(3);
    Keep("window");
    Tap(rows[2].X + 20, rows[2].Y + 5);
    EXPECT_EQ(form_->values[TfGameView::VALUE_SELECT], 2);
    const int x = window.Box.Right, y = window.Box.Top + 8;
    // The way starts on the right edge of the box, where the bar is taken, and ends far below it.
    // The overshoot shows that the value stops at 20 - 4 = 16.
    Drag({{x, y}, {x, y + 20}, {x, y + 300}});
    EXPECT_EQ(bar->Value(), 16);
}

TEST_P(Screen, ShowsDialogs) {
    const auto message = form_->AddComponent(Make<MessageDialogComponent>(u"m"));
    message->SetText(u"この商品を仕入れますか？", std::vector<Text>{u"はい", u"いいえ"});
    game_.Frames(3);
    Keep("message");
    // The point is measured from the footer that was drawn, and lies far enough right to hit the
    // second answer, index 1.
    Tap(message->WindowInfo.Footer.X + 35, message->WindowInfo.Footer.Y + 7);
    EXPECT_EQ(message->DecidedIndex, 1);
    // Each dialog is disposed before the next one is added, so that an earlier one is not left on
    // the form for the following picture and taps.
    message->Dispose();

    const auto news = form_->AddComponent(Make<NewsDialogComponent>(u"n"));
    news->SetText(u"町に新しい店ができました。<br>お客さんが増えそうです。<br>3<br>4<br>5<br>6<br>7");
    game_.Frames(3);
    Keep("news");
    // Seven lines take two taps to get through. The point comes from the dialog's own window, so
    // it suits both surfaces.
    for (int page = 0; page < 2; page++)
        Tap(news->WindowInfo.Center(), news->WindowInfo.Area.Y + 30);
    EXPECT_TRUE(news->IsFinished());
    news->Dispose();

    const auto event = form_->AddComponent(Make<EventDialogComponent>(u"e"));
    event->Init(Component::Get(Component::NOTICE_BG), 0);
    event->SetChara(Component::Get(Component::CHARA1), EventDialogComponent::CharaStyles::LargeHappy);
    event->SetText(u"新しい商品ができました！");
    game_.Frames(40);
    Keep("event");
    // Unlike the two dialogs before, this one is tapped near the corner of the view, with no
    // regard to where its window lies.
    Tap(20, 20);
    EXPECT_TRUE(event->IsFinished());
}

TEST_P(Screen, ShowsBalloonsAndGuides) {
    form_->onDraw = [](Graphics& g) {
        // Worked out inside the paint, as the width of the view differs between the two surfaces.
        // The halving is done in whole numbers, like the one for the taps below, so both mean the
        // same column.
        const auto middle = static_cast<float>(TfGameView::GameSize().Width / 2);
        TfFukidashi::Show(g, middle, 60, 0, {.Text = u"いらっしゃいませ"});
        TfFukidashi::Show(g, middle - 60, 100, 0, {.Text = u"安い！", .Color = Balloon::Red});
        TfFukidashi::ShowSideFukidashi(g, middle - 50, 120, 100, u"新しい");
        TfTouchGuide::GetInstance().DrawTouchGuide(g, middle + 50, 70);
        Window::DrawTalk(g, ToInt(middle) - 60, 165, 120, 30, {ToInt(middle) + 20, 220});
        TfGameView::DrawArrow(g, middle - 100, 20, Dir::LEFT, TfGameView::VALUE_SELECT, false, 0);
        TfGameView::DrawArrow(g, middle + 80, 20, Dir::RIGHT, TfGameView::VALUE_SELECT | 1, false, 0);
        TfGameView::DrawTrackBar(g, middle - 50, 205, 100, TfGameView::VALUE_QUALITY, 4, 0);
        TfGameView::DrawMinusButton(g, middle - 90, 200, TfGameView::VALUE_PAGE, 0);
        TfGameView::DrawPlusButton(g, middle + 66, 200, TfGameView::VALUE_PAGE | 1, 0);
    };
    ToastComponent::Add(form_, u"売り切れました");
    game_.Frames(5);
    Keep("balloons");
    const int middle = TfGameView::GameSize().Width / 2;
    // The bar runs from middle - 50 to middle + 50, so this point is on the bar but away from its
    // thumb. The 0 that follows is what the map gives for a type that was not written.
    Tap(middle + 40, 209);
    EXPECT_EQ(form_->values[TfGameView::VALUE_QUALITY], 0);  // only its thumb is taken
    // Lies 12 units inside the plus button, which starts at middle + 66 and carries index 1. The
    // minus button carries index 0, so a 1 shows which of the two was hit.
    Tap(middle + 78, 212);
    EXPECT_EQ(form_->values[TfGameView::VALUE_PAGE], 1);
}

TEST_P(Screen, ShowsButtonsAndStrips) {
    const auto popup = form_->AddComponent(Make<PopupButtonComponent>(u"p"));
    const Size game = TfGameView::GameSize();
    // The popup gets the whole view as its area; its buttons are later tapped near the lower edge.
    popup->SetPosition(0, 0, static_cast<float>(game.Width), static_cast<float>(game.Height));
    for (const int image : {0, 1, 2})
        popup->Add(PopupButtonComponent::Regist(TextContents(u"建設"), image));
    popup->Open(true);
    // Items are 60 wide with 4 between them. Item 0 covers 4 to 64 and item 1 covers 68 to 128, so
    // the tap at x = 100 further down decides item 1.
    const auto strip = form_->AddComponent(Make<SwipeComponent>(
        u"s", 60, 40, 4, [](Graphics& g, int x, int y, int width, int height, const auto& item) {
            Window::DrawBox(g, x, y, width, height);
            g.SetColor(Graphics::BLACK);
            g.DrawText(ToText(item.Index), static_cast<float>(x), static_cast<float>(y + 14),
                       static_cast<float>(width), Graphics::ANCHOR_CENTER);
        }));
    strip->AddItems(8);
    strip->SetPosition(0, 20, static_cast<float>(game.Width), 50);
    // Set anew by each paint through the reference in the callback, so the test reads the button
    // of the latest frame.
    Ref<ButtonComponent> button;
    form_->onDraw = [&](Graphics& g) {
        button = ButtonComponent::Draw(g, u"b", 20, 90, Component::Get(Component::POPUP_BTN), 0);
    };
    game_.Frames(5);
    Keep("buttons");
    Tap(40, 110);
    EXPECT_TRUE(button->IsPressed);
    Tap(100, 45);
    EXPECT_EQ(strip->DecidedIndex(), 1);
    // Counted from the middle and the lower edge, so that it meets the last of the three buttons,
    // index 2, in both shapes of view.
    Tap(game.Width / 2 + 60, game.Height - 20);
    EXPECT_EQ(popup->DecidedIndex, 2);
}

}  // namespace
}  // namespace tarvex::framework
