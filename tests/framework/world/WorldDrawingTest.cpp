/*
 * Draws small worlds of coloured squares in the running application and compares single pixels of
 * the screen with the expected colours. The fixture puts one world into the form. Each picture
 * test then changes boxes, camera, size or static picture, lets frames pass and reads the result
 * back, so a look belongs after the frames that draw the change. Two tests also ask the world
 * whether it covers the view, and the last one counts allocations instead of looking at pixels.
 */
#include "framework/widgets/TfUtil.h"
#include "host/Gpu.h"
#include "tests/framework/world/Stage.h"
#include "tests/support/CountAllocations.h"

namespace tarvex::framework {
namespace {

/// Stands on its position, 20 wide and high.
class Box : public WorldObject {
  public:
    explicit Box(int color = Graphics::RED, int flags = Flags::Update | Flags::DynamicRender)
        : WorldObject(flags), color_(color) {}
    Text ClassName() const override { return u"Box"; }
    float GetFriction() const override { return 0; }

  protected:
    void OnStaticRender(Graphics& g) override { Fill(g); }
    void OnDynamicRender(Graphics& g) override { Fill(g); }
    void OnDraw(Graphics& g) override { Fill(g); }

  private:
    void Fill(Graphics& g) const {
        // Position is the middle of the lower edge, and H lifts the square. At (100, 100) with H =
        // 0 it fills x from 90 to 109 and y from 80 to 99.
        g.FillRect(Position.X - 10, Position.Y - Position.H - 20, 20, 20, color_);
    }

    int color_;
};

class WorldPicture : public Stage {
  protected:
    WorldPicture() {
        world_->BackColor = Graphics::GREEN;
        form_->AddComponent(world_);
        Frames(2);
    }
    // The flags choose which of the three drawing methods paints the box. All three paint the same
    // square, so a test sees a difference in place or order but not in the way of drawing.
    Ref<Box> AddBox(float x, float y, int color, int flags = WorldObject::Flags::DynamicRender) {
        const auto box = world_->Add(Make<Box>(color, flags));
        box->Position = {x, y};
        return box;
    }
    int At(int x, int y) const {
        // Rows are read from the other end: y = 0 reads row 239 and y = 239 reads row 0. This
        // holds for a screen 240 high.
        const auto pixel = host::gpu::ReadPixels(host::gpu::kScreen, {x, 239 - y, 1, 1});
        const host::Pixel p = pixel.At(0, 0);
        return Graphics::GetColorOfRGB(p.r, p.g, p.b);
    }

    const Ref<WorldComponent> world_ = Make<WorldComponent>(u"world");
};

TEST_F(WorldPicture, ShowsWhatTheCameraSees) {
    const auto far = AddBox(100, 100, Graphics::RED), near = AddBox(110, 110, Graphics::BLUE);
    AddBox(60, 60, Graphics::YELLOW, WorldObject::Flags::StaticRender);
    AddBox(160, 60, Graphics::WHITE, WorldObject::Flags::Draw);
    world_->Refresh();
    Frames(2);
    EXPECT_EQ(At(95, 85), Graphics::RED);
    // The point (105, 95) lies in both squares. Blue wins because its Y of 110 is greater than
    // red's 100.
    EXPECT_EQ(At(105, 95), Graphics::BLUE);  // both are there
    EXPECT_EQ(At(60, 50), Graphics::YELLOW);
    EXPECT_EQ(At(160, 50), Graphics::WHITE);
    EXPECT_EQ(At(10, 10), Graphics::GREEN);

    // Red now fills y from 95 to 114. With the camera at (40, 30), the screen's (65, 70) is the
    // world's (105, 100), which again lies in both squares, and 115 beats 110.
    far->Position.Y = 115;  // comes in front
    world_->Camera.SetPosition(PointF(40, 30));
    Frames(1);
    EXPECT_EQ(At(65, 70), Graphics::RED);
    EXPECT_EQ(At(78, 65), Graphics::BLUE);
    EXPECT_EQ(At(20, 20), Graphics::YELLOW);
    EXPECT_EQ(At(120, 20), Graphics::WHITE);

    // At 200 the distance from the camera doubles: the yellow middle (60, 50) comes to ((60 - 40)
    // * 2, (50 - 30) * 2) = (40, 40). Its right edge at 70 comes to 60, so 59 is still yellow and
    // 61 is not.
    world_->Camera.SetZoom(200);
    world_->Camera.SetPosition(PointF(40, 30));
    Frames(1);
    EXPECT_EQ(At(40, 40), Graphics::YELLOW);
    EXPECT_EQ(At(59, 21), Graphics::YELLOW);
    EXPECT_EQ(At(61, 21), Graphics::GREEN);
    EXPECT_EQ(At(225, 40), Graphics::WHITE);
    near->SetVisible(false);
    Frames(1);
    // This is the world's (118, 95), which lies in the blue square alone, so hiding it must show
    // the background.
    EXPECT_EQ(At(156, 130), Graphics::GREEN);
}

TEST_F(WorldPicture, HasWholePixelsAndReachesTheEndOfTheScreen) {
    // Columns one unit wide alternate between blue and red, so a unit drawn too wide or too narrow
    // shifts the stripes after it.
    world_->SetStaticRender([](Graphics& g) {
        g.FillRect(0, 0, 500, 500, Graphics::BLUE);
        for (float x = 1; x < 500; x += 2)
            g.FillRect(x, 0, 1, 500, Graphics::RED);
    });
    view_->SetSize(239, 240);  // which ends within a unit
    // A unit takes scale times zoom, rounded to whole pixels: 300 with 67 gives 2.01 and so 2, and
    // 700 with 57 gives 3.99 and so 4.
    const struct {
        float scale;
        int zoom, pixel;
    } cases[] = {{200, 100, 2}, {300, 67, 2},  {300, 100, 3}, {400, 75, 3},
                 {400, 125, 5}, {700, 100, 7}, {700, 57, 4}};
    for (const auto& c : cases) {
        // The scale is set first, because the world's size is taken from GameSize right after it.
        view_->SetScaleRatio(c.scale);
        world_->SetSize(SizeF(TfGameView::GameSize()));
        world_->Camera.SetZoom(c.zoom);
        world_->Camera.SetPosition(PointF(0, 0));
        world_->Refresh();
        Frames(3);
        int wrong = 0;
        // With 5 pixels to a unit, x from 0 to 4 is blue and from 5 to 9 red. The loop includes
        // the last column, 238, where a unit may be cut off.
        for (int x = 0; x < 239; ++x)
            wrong += At(x, 239) != (x / c.pixel % 2 == 0 ? Graphics::BLUE : Graphics::RED);
        EXPECT_EQ(wrong, 0) << c.scale << ", " << c.zoom;
    }
}

TEST_F(WorldPicture, GrowsUnderAnotherForm) {
    // The box fills y from 180 to 199, outside the world while that is 140 high. It can show only
    // if the growth is taken up while another form lies on top.
    AddBox(100, 200, Graphics::RED);
    world_->SetSize({240, 140});
    Frames(2);
    app_.forms_.Push(Make<StageForm>());
    Frames(2);
    world_->SetSize({240, 240});
    Frames(2);
    EXPECT_EQ(At(100, 190), Graphics::RED);
}

TEST_F(WorldPicture, CoversWhatIsBehindItOnceItStandsStillWithoutAHole) {
    // Without a back colour, covering the view depends on what the static picture paints.
    world_->BackColor = 0;
    float width = 500;
    world_->SetStaticRender([&](Graphics& g) { g.FillRect(0, 0, width, 500, Graphics::BLUE); });
    const auto box = AddBox(100, 100, Graphics::RED);
    // The box moves in each frame, so the world keeps changing while its static picture stands
    // still. Whether it covers is asked once, after the last frame.
    const auto covers = [&](int frames) {
        for (int i = 0; i < frames; i++) {
            box->Position.X += 1;
            Frames(1);
        }
        return world_->CoversView();
    };
    world_->Refresh();
    EXPECT_FALSE(covers(5));
    EXPECT_TRUE(covers(60));
    world_->Camera.SetPosition(PointF(20, 0));
    EXPECT_FALSE(covers(1));
    EXPECT_TRUE(covers(60));
    // The static picture reads width by reference, so the new value counts from the next Refresh.
    // It then ends at 200 while the camera at 20 looks further, and no number of frames closes
    // that gap.
    width = 200;
    world_->Refresh();
    EXPECT_FALSE(covers(60));
}

TEST_F(WorldPicture, HidesNothingWhereItHasJustGrown) {
    world_->BackColor = 0;
    world_->SetStaticRender([](Graphics& g) { g.FillRect(0, 0, 500, 500, Graphics::BLUE); });
    world_->SetSize({240, 100});
    Frames(60);
    // The rest means something only if the world already counts as covering before it grows.
    ASSERT_TRUE(world_->CoversView());
    // The world grows in the middle of a frame. In that frame its old 100 rows are blue and the
    // green behind must still show at 220; one frame later the blue reaches there too.
    form_->beforeDraw = [&](Graphics& g) {
        world_->SetSize({240, 240});  // its picture is already made
        g.FillRect(0, 0, 240, 240, Graphics::GREEN);
    };
    Frames(1);
    EXPECT_EQ(At(100, 90), Graphics::BLUE);
    EXPECT_EQ(At(100, 220), Graphics::GREEN);
    Frames(1);
    EXPECT_EQ(At(100, 220), Graphics::BLUE);
}

TEST_F(WorldPicture, NeedsNoMemoryWhileItIsSteady) {
    for (int i = 0; i < 300; i++) {
        const auto box =
            AddBox(static_cast<float>(TfUtil::Random(240)), static_cast<float>(TfUtil::Random(240)),
                   i % 2 ? Graphics::RED : Graphics::BLUE,
                   WorldObject::Flags::Update | WorldObject::Flags::DynamicRender);
        // The speeds down the screen run from 0 to 0.8, so boxes overtake each other and the
        // drawing order keeps changing during the count.
        box->Speed = {0.2f, static_cast<float>(i % 5) * 0.2f};
    }
    // These frames let the lists reach their size before allocations are counted.
    Frames(10);
    const Temporarily fps(Config::SHOW_FPS, false);
    EXPECT_EQ(support::CountAllocations([&] { Frames(3); }), 0);
}

}  // namespace
}  // namespace tarvex::framework
