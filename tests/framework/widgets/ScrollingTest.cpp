/*
 * Feeds touch events straight into a scroll list and a swipe strip and checks the positions and
 * choices that come out. The list is stepped by calling its Update, while the strip sits on a form
 * in a running game and moves on with the game's frames. That is why the strip tests play a frame
 * between sending a touch and reading a position or a decision. Expected positions follow from the
 * item size, the gap and the way the finger went.
 */
#include "framework/widgets/components/ScrollComponent.h"
#include "framework/widgets/components/SwipeComponent.h"
#include "tests/framework/engine/Screens.h"

#include <gmock/gmock.h>

namespace tarvex::framework {
namespace {

using testing::ElementsAre;

class ScrollingTest : public testing::Test {
  protected:
    /// At a point, dragged so far.
    void Touch(UIComponent& component, int id, int type, int x, int y, int dx = 0, int dy = 0) {
        TouchEvent e;
        e.type = type;
        e.x = x, e.y = y, e.dx = dx, e.dy = dy;
        // The event carries a touch component with the id of the touched area, which tells the
        // receiver what part of it was hit.
        e.component = Make<TouchComponent>();
        e.component->id = id;
        component.DoTouchEvent(e);
    }

    ScreenGame game_;
};

TEST_F(ScrollingTest, AScrolledListStaysInItsRangeAndGlidesOn) {
    const auto scroll = Make<ScrollComponent>(u"s");
    // A list that has been given no size of its own ends at 90, so 95 is cut back to that.
    scroll->SetValue(95);
    EXPECT_EQ(90, scroll->Value());
    scroll->SetValue(0);
    const auto touch = [&](int type, int y, int dy = 0) {
        Touch(*scroll, TfGameView::TID_SCROLL, type, 0, y, 0, dy);
    };
    touch(TouchEvent::TYPE_DOWN, 100);
    // Two units are too little to count as a drag, so the value stays. The next event moves by 20
    // and starts the scrolling.
    touch(TouchEvent::TYPE_GRID_DRAG, 98, -2);
    EXPECT_EQ(0, scroll->Value());
    touch(TouchEvent::TYPE_GRID_DRAG, 78, -20);
    EXPECT_TRUE(scroll->IsScrolling);
    std::vector<int> positions;
    // The value is read before each step, so the first entry is the drag itself. The steps after
    // it shrink from 20 to 15 to 12. No release is sent; the glide needs none.
    for (int i = 0; i < 4; i++) {
        positions.push_back(scroll->Value());
        scroll->Update(true);
    }
    EXPECT_THAT(positions, ElementsAre(20, 40, 55, 67));
    for (int i = 0; i < 20; i++)
        scroll->Update(true);
    EXPECT_EQ(90, scroll->Value());
}

class SwipeTest : public ScrollingTest {
  protected:
    static constexpr int kDown = TouchEvent::TYPE_DOWN, kUp = TouchEvent::TYPE_UP,
                         kDrag = TouchEvent::TYPE_DRAG;

    // Ten items of 50 with gaps of 2 are far wider than the strip's 200, so there is room to
    // swipe. Item 0 starts at x = 2, item 1 at 54, item 2 at 106. The frames lay them out before
    // the first touch.
    SwipeTest() {
        swipe_->AddItems(10);
        swipe_->SetPosition(0, 0, 200, 50);
        const auto form = Make<ComponentForm>();
        form->AddComponent(swipe_, DisplayModes::Form);
        game_.Forms().Push(form);
        game_.Frames(3);
    }
    void Touch(int type, int x, int dx = 0) {
        // This overload hides the one in the base class, so that one has to be named in full.
        ScrollingTest::Touch(*swipe_, TfGameView::TID_SWIPEBOX, type, x, 25, dx);
    }
    int FirstX() {
        // Plays a frame as a side effect, since positions are brought up to date there. Calling it
        // repeatedly therefore steps the animation.
        game_.Frame();
        return swipe_->Items[0]->x_;
    }

    Ref<SwipeComponent> swipe_ = Make<SwipeComponent>(u"s", 50, 40, 2, nullptr);
};

TEST_F(SwipeTest, ATouchDecidesAnItemUnlessItDrags) {
    Touch(kDown, 60);
    Touch(kDrag, 64, 4);
    Touch(kUp, 64);
    EXPECT_EQ(1, swipe_->SelectedIndex());
    game_.Frame();
    EXPECT_EQ(1, swipe_->DecidedIndex());
    // Clears the decision, or the -1 expected after the drag below could not be told from a
    // leftover 1.
    swipe_->CancelDecide();

    Touch(kDown, 110);
    Touch(kDrag, 50, -60);
    Touch(kUp, 50);
    // The strip follows the finger in full: 2 - 60 = -58.
    EXPECT_EQ(-58, FirstX());
    EXPECT_EQ(-1, swipe_->DecidedIndex());
}

TEST_F(SwipeTest, ItGivesWayAtTheEndsAndSpringsBack) {
    Touch(kDown, 60);
    Touch(kDrag, 100, 40);
    // Before the first item there is nothing to show, so the strip gives only half the way: 2 + 40
    // / 2 = 22.
    EXPECT_EQ(22, FirstX());
    Touch(kUp, 100);
    std::vector<int> positions;
    for (int i = 0; i < 5; i++)
        positions.push_back(FirstX());
    // The distance from the resting place at 2 halves in each frame, rounded up: 20, then 10, 5,
    // 3, 2, 1.
    EXPECT_THAT(positions, ElementsAre(12, 7, 5, 4, 3));
}

TEST_F(SwipeTest, TheHandlerTakesTheDecisionOrClosesTheStrip) {
    std::vector<int> decided;
    swipe_->OnDecided = [&](SwipeComponent& /*swipe*/, const SwipeComponent::Item& item) {
        decided.push_back(item.Index);
        // Returning false keeps the strip open for another choice, and true disposes it. The
        // second decision is the one that closes it.
        return decided.size() == 2;
    };
    for (const int x : {10, 110}) {
        EXPECT_FALSE(swipe_->IsDispose());
        Touch(kDown, x);
        Touch(kUp, x);
        game_.Frames(3);
    }
    EXPECT_THAT(decided, ElementsAre(0, 2));
    EXPECT_TRUE(swipe_->IsDispose());
}

TEST_F(SwipeTest, WithAMarkerTheSecondTouchDecides) {
    swipe_->UserMarker = true;
    // The first touch just marks item 1 and leaves -1; the second touch on the marked item decides
    // it.
    for (const int expected : {-1, 1}) {
        Touch(kDown, 60);
        Touch(kUp, 60);
        game_.Frame();
        EXPECT_EQ(expected, swipe_->DecidedIndex());
    }
}

TEST_F(SwipeTest, ARendererMayClearTheItemThatItDraws) {
    Touch(kDown, 60);
    std::vector<int> drawn;
    swipe_->ItemRenderer = [&](Graphics&, int, int, int, int, const SwipeComponent::Item& item) {
        // The strip drops its items while it is drawing one. The item must stay alive until the
        // renderer returns, as its index is read after this, and it is drawn once more for the
        // light.
        if (item.Focus) swipe_->Clear();
        drawn.push_back(item.Index);
    };
    game_.Frame();
    EXPECT_THAT(drawn, ElementsAre(0, 1, 1));  // the last is its light
}

TEST_F(SwipeTest, ItemsAreKnownByTheirIndex) {
    // Item 1 in the list now calls itself 70. Both indexes must report that number and not the
    // place, while DecidedItem still finds the same object.
    swipe_->Items[1]->Index = 70;
    Touch(kDown, 60);
    Touch(kUp, 60);
    game_.Frame();
    EXPECT_EQ(70, swipe_->SelectedIndex());
    EXPECT_EQ(70, swipe_->DecidedIndex());
    EXPECT_EQ(swipe_->Items[1], swipe_->DecidedItem());
}

}  // namespace
}  // namespace tarvex::framework
