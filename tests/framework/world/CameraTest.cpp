/*
 * Drives a world's camera by touches, wheel, keys and direct calls, then checks its position, zoom
 * and cursor. Touch events go straight into TouchCamera, and movement that takes time, such as a
 * fling or a tracked point, is stepped by Update. The camera belongs to the world component, whose
 * borders limit it and whose cursor it moves. Tests that use keys also go through the shared
 * canvas and must empty its buffer afterwards.
 */
#include "framework/world/Camera.h"

#include "tests/framework/world/Stage.h"

namespace tarvex::framework {
namespace {

using Border = WorldComponent::Border;

class CameraTest : public Stage {
  protected:
    void Send(int type, int x = 0, int y = 0, int dx = 0, int dy = 0, int pinch = 0) {
        TouchEvent e;
        e.type = type;
        e.x = x;
        e.y = y;
        e.dx = dx;
        e.dy = dy;
        e.pinch = pinch;
        camera_.TouchCamera(e);
    }
    void SetBorders(float left, float top, float right, float bottom) {
        // The borders are set one after another, and the camera reacts to a changed border at
        // once. For a moment it may therefore be held by a mix of old and new ones.
        world_->SetBorder(Border::Left, left);
        world_->SetBorder(Border::Top, top);
        world_->SetBorder(Border::Right, right);
        world_->SetBorder(Border::Bottom, bottom);
    }

    const Ref<WorldComponent> world_ = Make<WorldComponent>(u"world");
    // Refers into world_, so it has to be declared after it.
    Camera& camera_ = world_->Camera;
};

TEST_F(CameraTest, KeepsItsCentreWhenItZooms) {
    camera_.Viewport = {0, 0, 240, 320};
    camera_.SetPosition(PointF(100, 100));
    // The zoom stops at 200, where the view shows 120 by 160 units. The centre stays at 220, 260,
    // so the corner moves to 220 - 60 and 260 - 80.
    camera_.SetZoom(300);
    EXPECT_EQ(camera_.Zoom(), 200);
    EXPECT_EQ(camera_.Position(), PointF(160, 180));
    EXPECT_EQ(camera_.Center(), PointF(220, 260));
    EXPECT_EQ(world_->Cursor(), Point(220, 260));
    camera_.SetZoomMin(80);
    camera_.SetZoom(10);
    EXPECT_EQ(camera_.Zoom(), 80);
    EXPECT_EQ(world_->GetWorldPosition(0, 0), camera_.Position());
}

TEST_F(CameraTest, StaysInsideTheBorder) {
    SetBorders(0, 0, 1000, 1000);
    camera_.SetPosition(PointF(900, -50));
    // The view is 240 wide, so its left edge can go no further than 1000 - 240 = 760.
    EXPECT_EQ(camera_.Position(), PointF(760, 0));
    world_->SetBorder(Border::Right, 200);  // narrower than the view
    // A world of 200 cannot fill a view of 240. It is centred, with half of the missing 40 on each
    // side.
    EXPECT_EQ(camera_.Position(), PointF(-20, 0));
    SetBorders(WorldComponent::kOpen, WorldComponent::kOpen, WorldComponent::kOpen, WorldComponent::kOpen);
    camera_.SetPosition(PointF(10.5f, 20.25f));
    EXPECT_EQ(camera_.Position(), PointF(10.5f, 20.25f));
}

TEST_F(CameraTest, IsDraggedAndFlung) {
    camera_.SetPosition(PointF(100, 100));
    Send(TouchEvent::TYPE_DOWN, 50, 50);
    EXPECT_EQ(world_->Cursor(), Point(150, 150));
    // Three units are ignored as long as no drag has begun. Once one has, smaller moves count too,
    // such as the 4 further down.
    Send(TouchEvent::TYPE_GRID_DRAG, 53, 50, 3, 0);  // a trembling finger
    EXPECT_EQ(camera_.Position(), PointF(100, 100));
    Send(TouchEvent::TYPE_GRID_DRAG, 60, 50, 10, 0);
    EXPECT_EQ(camera_.Position(), PointF(90, 100));
    Send(TouchEvent::TYPE_GRID_DRAG, 64, 50, 4, 0);
    // One event without movement before the release still leaves the fling its speed.
    Send(TouchEvent::TYPE_ON, 64, 50);
    Send(TouchEvent::TYPE_UP, 64, 50);
    std::vector<float> way;
    for (int i = 0; i < 5; i++) {
        camera_.Update();
        way.push_back(camera_.Position().X);
    }
    // The last drag put the camera at 86 with a speed of 4. The steps then shrink: 4, 2, 1, 1 and
    // 0.
    EXPECT_EQ(way, (std::vector<float>{82, 80, 79, 78, 78}));

    Send(TouchEvent::TYPE_DOWN, 50, 50);
    Send(TouchEvent::TYPE_GRID_DRAG, 60, 50, 10, 0);
    Send(TouchEvent::TYPE_ON, 60, 50);
    // A second event without movement ends the fling. The camera stays where the drag left it, at
    // 78 - 10 = 68.
    Send(TouchEvent::TYPE_ON, 60, 50);  // rests
    Send(TouchEvent::TYPE_UP, 60, 50);
    camera_.Update();
    EXPECT_EQ(camera_.Position().X, 68);
}

TEST_F(CameraTest, NeedsALongerPinchAroundTheUsualZoom) {
    // The figures fit a running sum with a dead stretch of 20 on either side of 100. 100 + 30 =
    // 130 shows as 110, then 130 - 50 = 80 still shows as 100, and 80 - 30 = 50 shows as 70.
    // Limits are 50 and 200; from 200 a pinch of -55 counts in full. The steps build on one
    // another, so their order matters.
    const struct {
        int pinch, zoom;
    } kSteps[] = {{30, 110}, {-50, 100}, {-30, 70}, {-100, 50}, {500, 200}, {-55, 145}};
    for (const auto& step : kSteps) {
        Send(TouchEvent::TYPE_PINCH, 0, 0, 0, 0, step.pinch);
        EXPECT_EQ(camera_.Zoom(), step.zoom) << step.pinch;
    }
}

TEST_F(CameraTest, TheWheelStopsWherePixelsAreWhole) {
    const auto turn = [&](float notches) {
        TouchEvent e;
        e.type = TouchEvent::TYPE_WHEEL;
        e.x = 180;
        e.y = 80;
        e.wheel = notches;
        camera_.TouchCamera(e);
        return camera_.Zoom();
    };
    // A stop is a zoom at which a unit covers whole pixels. Scale 200 gives one every 50, scale
    // 400 every 25, and scale 300 every third of 100, rounded to 67, 133 and 167. The limit of 50
    // is a stop even where it does not fit, and at scale 150 there is just 50, 100 and 200.
    const struct {
        float scale;
        std::vector<int> zooms;  // from the smallest on
    } cases[] = {{150, {50, 100, 200}},
                 {200, {50, 100, 150, 200}},
                 {300, {50, 67, 100, 133, 167, 200}},
                 {400, {50, 75, 100, 125, 150, 175, 200}}};
    for (const auto& c : cases) {
        view_->SetScaleRatio(c.scale);
        // Brings the zoom to its lower end first, so each case starts from a known stop whatever
        // the last one left.
        EXPECT_EQ(turn(-20), 50);
        std::vector<int> zooms{50};
        // The count ends the loop should the wheel get stuck below 200.
        while (zooms.back() < 200 && zooms.size() < 20)
            zooms.push_back(turn(1));
        EXPECT_EQ(zooms, c.zooms);
        EXPECT_EQ(turn(1), 200);
        for (std::size_t i = zooms.size() - 1; i > 0; --i)
            EXPECT_EQ(turn(-1), zooms[i - 1]);
    }

    camera_.SetZoom(100);  // by the game
    // Zooming by wheel keeps the point beneath the pointer in place, within one unit. It is noted
    // before the turn for that comparison. The scale is still 400 from the last case.
    const PointF under = world_->GetWorldPosition(180, 80);
    EXPECT_EQ(turn(2), 150);
    EXPECT_NEAR(world_->GetWorldPosition(180, 80).X, under.X, 1);
    EXPECT_NEAR(world_->GetWorldPosition(180, 80).Y, under.Y, 1);
    // Parts of a notch add up: four quarters make one step, from 150 to 125.
    for (int i = 0; i < 4; i++)
        turn(-0.25f);  // a touchpad
    EXPECT_EQ(camera_.Zoom(), 125);
    EXPECT_EQ(turn(-2), 75);
    // A pinch may leave the zoom between stops, here at 80. The next notch goes on to the nearest
    // stop in its direction, 100.
    Send(TouchEvent::TYPE_PINCH, 0, 0, 0, 0, 5);
    EXPECT_EQ(camera_.Zoom(), 80);
    EXPECT_EQ(turn(1), 100);
}

TEST_F(CameraTest, KeepsPixelsWholeInAWindowOfAnotherSize) {
    // Each case starts from the zoom that the one before left. At scale 300, 150 moves to 167; at
    // 400 that goes to the nearer 175 and not back to 150; at 100 it becomes 200.
    const struct {
        float scale;
        int zoom;
    } cases[] = {{200, 150}, {300, 167}, {400, 175}, {100, 200}, {300, 200}};
    camera_.SetZoom(150);
    for (const auto& c : cases) {
        view_->SetScaleRatio(c.scale);
        camera_.Update();
        EXPECT_EQ(camera_.Zoom(), c.zoom) << c.scale;
    }
    view_->SetScaleRatio(100);
    camera_.SetZoom(50);
    // Half a pixel per unit is not whole, yet 50 stays, as it is the lower limit.
    camera_.Update();
    EXPECT_EQ(camera_.Zoom(), 50);
}

TEST_F(CameraTest, TakesAPinchForNoClick) {
    Send(TouchEvent::TYPE_DOWN, 50, 50);
    Send(TouchEvent::TYPE_PINCH, 50, 50, 0, 0, 40);
    Send(TouchEvent::TYPE_CLICK, 50, 50);
    Send(TouchEvent::TYPE_UP, 50, 50);
    Canvas& canvas = Canvas::GetInstance();
    // Turns what the events put into the key buffer into the state of this frame. Without it the
    // check below would pass even if a click had been sent.
    canvas.DecideKeyState();
    EXPECT_FALSE(canvas.CheckKeyPulse(Canvas::KEY_SELECT));
    canvas.ClearKeyBuffer();
}

TEST_F(CameraTest, GoesToAPointAndStaysWithAnObject) {
    bool finished = false;
    // The way takes 6 updates. The callback is not called on arrival but in the update after it,
    // so the test looks both before and after that one.
    camera_.SetTrackPoint(500, 300, 6, 0, [&] { finished = true; });
    for (int i = 0; i < 6; i++)
        camera_.Update();
    EXPECT_EQ(camera_.Center(), PointF(500, 300));
    EXPECT_FALSE(finished);
    camera_.Update();
    EXPECT_TRUE(finished);

    // The floor and the height lift what is seen.
    world_->Add(Make<Ground>());
    const auto thing = world_->Add(Make<Thing>());
    thing->Position = {800, 400, 10};
    camera_.SetFollowTarget(thing, 1, 6, 0);
    for (int i = 0; i < 8; i++)
        camera_.Update();
    // The seen height is 400 less the 10 of the object's own height and 5 for the floor.
    EXPECT_EQ(camera_.Center(), PointF(800, 385));
    // Once the first approach is over, the camera keeps up with its target at once, even over 100
    // units in one update.
    thing->Position.X = 900;
    camera_.Update();
    EXPECT_EQ(camera_.Center().X, 900);
    Send(TouchEvent::TYPE_DOWN, 50, 50);
    // A drag by hand ends the following and drops the target too.
    Send(TouchEvent::TYPE_GRID_DRAG, 90, 50, 40, 0);
    EXPECT_FALSE(camera_.IsFollowingTarget());
    EXPECT_EQ(camera_.FollowTarget(), nullptr);
}

TEST_F(CameraTest, MovesTheCursorFasterWhileAKeyIsHeld) {
    Canvas& canvas = Canvas::GetInstance();
    // Wide enough that the cursor meets no border in 23 frames, which would cut the measured ways
    // short.
    SetBorders(-5000, -5000, 5000, 5000);
    world_->SetCursor(0, 0);
    std::vector<int> ways;
    for (int i = 0; i < 23; i++) {
        canvas.KeyDown(Canvas::KEY_UP, true);
        canvas.DecideKeyState();
        app_.HostUpdate();
        const int before = world_->Cursor().Y;
        EXPECT_TRUE(camera_.MoveCursor({0, 0, 240, 240}, true).IsMove);
        EXPECT_TRUE(camera_.MoveCursor({0, 0, 240, 240}, true).IsMove);  // the same frame
        // Measured across both calls, so a second call that moved the cursor again in the same
        // frame would show here.
        ways.push_back(before - world_->Cursor().Y);
    }
    canvas.ClearKeyBuffer();
    // The step doubles twice while the key stays down: 3 up to the fourth frame, 6 from the fifth,
    // 12 from the twenty-second.
    EXPECT_EQ(ways[3], 3);
    EXPECT_EQ(ways[4], 6);
    EXPECT_EQ(ways[20], 6);
    EXPECT_EQ(ways[21], 12);
    EXPECT_EQ(camera_.Center(), PointF(world_->Cursor()));
}

TEST_F(CameraTest, KeepsToTheBottomOfALowWorldWhenAnEdgeMovesIt) {
    SetBorders(0, 0, 1000, 100);
    camera_.SwipeEnable = false;
    view_->lastTouchX = 120;
    // Close to the lower edge of the 240 high area, which is what makes the camera move down.
    view_->lastTouchY = 235;
    EXPECT_TRUE(camera_.MoveCursor({0, 0, 240, 240}, false).TouchScreenDown);
    // The world is lower than the view, but here it is not centred: its lower border lies on the
    // view's lower edge, at 100 - 240 = -140.
    EXPECT_EQ(camera_.Position().Y, 100 - 240);
}

TEST_F(CameraTest, AnEdgeMovesItByWholeUnitsToAFractionOfABorder) {
    SetBorders(-300.5f, 0.5f, 100.5f, 100.5f);
    camera_.SwipeEnable = false;
    // A corner touches two edges, so the camera is pushed right and down together.
    view_->lastTouchX = view_->lastTouchY = 235;
    for (int i = 0; i < 60; i++) {
        Frames(1);
        camera_.MoveCursor({0, 0, 240, 240}, false);
    }
    // The borders allow 100.5 - 240 = -139.5, but moving by whole units ends at -140. The sixty
    // frames are there to reach that end.
    EXPECT_EQ(camera_.Position(), PointF(100 - 240, 100 - 240));
    EXPECT_EQ(world_->Cursor(), Point(94, 94));
}

}  // namespace
}  // namespace tarvex::framework
