/*
 * Draws small maps of coloured blocks and judges the result by its pixels. Tests fill the legend,
 * load and show a map, let some frames pass and then read picture_ at points given in map
 * coordinates. Covered are the order of people, blocks and attached objects, the light on the
 * floor, the agreement of the static and the dynamic pass, and the placing of previews, which are
 * drawn without the world.
 */
#include "tests/framework/map/Blocks.h"

namespace tarvex::framework {
namespace {

constexpr int kFloor = Graphics::GetColorOfRGB(220, 220, 200), kBlock = Graphics::GetColorOfRGB(80, 160, 90);

// An empty mode stands for the isometric view. The value of mirrored is used as the frame of the
// block, so 10000 gives its mirrored form.
struct View {
    const char* name;
    std::optional<ViewMode> mode;
    DepthModes depth;
    int mirrored = 0;
};

class MapViews : public Blocks, public testing::WithParamInterface<View> {};

INSTANTIATE_TEST_SUITE_P(
    All, MapViews,
    testing::Values(View{"Isometric", {}, DepthModes::Delux}, View{"IsometricPlain", {}, DepthModes::Plain},
                    View{"Mirrored", {}, DepthModes::Delux, 10000},
                    View{"MirroredPlain", {}, DepthModes::Plain, 10000},
                    View{"Diagonal", ViewMode::MakeDiagonalView({48, 24}, 16, 32), DepthModes::Plain},
                    View{"Top", ViewMode::MakeTopView({32, 24}), DepthModes::Plain}),
    [](const auto& info) { return info.param.name; });

/// Who stands behind a block of several cells is hidden by it, and hides it before it.
TEST_P(MapViews, SortPeopleAndBlocks) {
    const View& view = GetParam();
    view_ = view.mode;
    setting_.depthMode = view.depth;
    legend_['.'] = {{AddBlock({1, 1}, 0, kFloor, false).Id(), 0}};
    const int block = AddBlock({3, 2}, 20, kBlock).Id();
    // The first entry of a legend lies on top, so the floor goes last.
    legend_['B'] = {{block, view.mirrored}, legend_['.'][0]};
    const auto map = Show({"......",  //
                           "......",  //
                           "......",  //
                           "....B.",  //
                           "......",  //
                           "......"});
    const Rect cells = map->Buildings()[0]->Footprint();
    // The letter marks the front cell of the footprint. From (4, 3), 3 by 2 cells reach back to
    // (2, 2); mirrored they are 2 by 3 and reach back to (3, 1).
    ASSERT_EQ(cells, view.mirrored ? Rect(3, 1, 2, 3) : Rect(2, 2, 3, 2));
    Frames(2);
    Keep(view.name);
    // Kept from before the pole is added, because later frames draw it into picture_. It tells
    // which pixels the block itself covers.
    const host::Bitmap empty = picture_;

    const auto pole = world_->Add(Make<Pole>(map.Get()));
    ForCells(Grow(cells, 1), [&](int xi, int yi) {
        // Where the rows lie across the screen, only they count.
        if (cells.Contains(xi, yi) || (view.mode && cells.Contains(cells.X, yi))) return;
        SCOPED_TRACE(Concat(xi, u",", yi).ToUtf8());
        pole->Position = PointF(map->GetCellCenter(xi, yi));
        Frames(1);
        // In the isometric view both the lower and the right side of the block face the viewer; in
        // the other views only the lower rows do.
        const bool front = yi >= cells.Bottom() || (!view.mode && xi >= cells.Right());
        // The last height is above the block, which is 20 high, so the head of a pole behind it
        // may show while its foot is hidden.
        for (const float height : {2.f, 10.f, 18.f, 28.f}) {
            const float x = pole->Position.X, y = pole->Position.Y - height;
            const int before = At(empty, x, y);
            const bool free = before == kFloor || before == Graphics::BLACK;
            // In front the pole has to show everywhere; elsewhere it shows exactly where the
            // picture without it had floor or background.
            EXPECT_EQ(At(picture_, x, y) == Pole::kColor, front || free) << height;
        }
    });
}

class MapPicture : public Blocks {
  protected:
    static int Brightness(int color) { return Color(color).R() + Color(color).G() + Color(color).B(); }
};

TEST_F(MapPicture, TakesOnTheLightOfItsChips) {
    // White tiles take the colour of the light unchanged, so pixels can be compared with light
    // values directly.
    legend_['.'] = {{AddBlock({1, 1}, 0, Graphics::WHITE, false).Id(), 0}};
    const auto map = Show({".......", ".......", ".......", ".......", ".......", ".......", "......."});
    const auto seen = [&](int xi, int yi) {
        const Point center = map->GetCellCenter(xi, yi);
        return At(picture_, static_cast<float>(center.X), static_cast<float>(center.Y));
    };
    Frames(2);
    EXPECT_EQ(seen(3, 3), Graphics::WHITE);

    constexpr int kNight = Graphics::GetColorOfRGB(60, 70, 110);
    for (const ShadeStyles style : {ShadeStyles::Surface, ShadeStyles::Point}) {
        map->style = style;
        map->Light->BeginUpdate(kNight);
        // Lamp and night add up to (210, 200, 190) at most, so no channel is capped and the fall
        // from the lamp outwards stays visible.
        map->Light->AddPointLight(map->GetCellCenter(3, 3), Graphics::GetColorOfRGB(150, 130, 80), 90);
        map->Light->EndUpdate();
        world_->Refresh();
        Frames(2);
        Keep(style == ShadeStyles::Point ? "light-point" : "light-surface");
        EXPECT_NEAR(Color(seen(0, 6)).R(), 60, 2);
        EXPECT_NEAR(Color(seen(0, 6)).B(), 110, 2);
        EXPECT_GT(Brightness(seen(3, 3)), Brightness(seen(2, 3)));
        EXPECT_GT(Brightness(seen(2, 3)), Brightness(seen(1, 3)));
        // No gaps between the chips
        for (int x = -60; x < 120; ++x)
            EXPECT_NE(At(picture_, static_cast<float>(x), 112.5f), Graphics::BLACK) << x;
    }
}

/// What the camera doesn't see is left out; nothing else is.
TEST_F(MapPicture, IsTheSameFromBothPasses) {
    legend_['.'] = {{AddBlock({1, 1}, 0, kFloor, false).Id(), 0}};
    ModelCore& sign = AddBlock({1, 1}, 6, Graphics::RED);
    ModelCore& house = AddBlock({3, 2}, 40, kBlock);
    ChipObject object;
    object.Seb = sign.seb_;
    object.Frame = 0;
    Structure(house.Id()).frames[0].objects = {object};
    legend_['H'] = {{house.Id(), 0}, legend_['.'][0]};
    legend_['M'] = {{house.Id(), 10000}, legend_['.'][0]};
    // A roof over mirrored tiles
    ModelCore& roof = AddBlock({4, 1}, 0, kBlock);
    // A frame of -1 lets what lies under the model show through for all of its frames, so the
    // tiles below the roof have to be drawn as well.
    roof.spaceFrames_ = {-1};
    legend_['t'] = {{AddBlock({1, 1}, 6, Graphics::BLUE, false).Id(), 10000}, legend_['.'][0]};
    legend_['R'] = {{roof.Id(), 0}, legend_['t'][0], legend_['.'][0]};
    const auto map = Show({"tttR..", "......", "..H..M", "tttR..", "......", "..H..M"});
    for (TestBuilding* building : map->Buildings()) {
        // Moved to the side and up, the sign sticks out of its house, so it can be in sight while
        // the house is not.
        if (building->Core() == &house) building->Objects[0].Offset = Point(-20, 0, 40);
    }
    // These centres push different parts of the map over the edge of the screen, where a pass
    // could leave out too much.
    for (const Point& camera :
         {Point(32, 96), Point(200, 250), Point(-150, 260), Point(20, -140), Point(230, 20)}) {
        world_->Camera.SetCenter(PointF(camera));
        map->dynamic = false;
        world_->Refresh();
        Frames(2);
        const host::Bitmap statics = picture_;
        map->dynamic = true;
        world_->Refresh();
        Frames(2);
        Keep("passes");
        int different = 0;
        for (int i = 0; i < kScreen * kScreen; ++i)
            different += !(picture_.At(i % kScreen, i / kScreen) == statics.At(i % kScreen, i / kScreen));
        EXPECT_EQ(different, 0) << camera.ToString().ToUtf8();
    }
}

TEST_F(MapPicture, PutsTheObjectsOfABuildingBeforeOrBehindIt) {
    ModelCore& sign = AddBlock({1, 1}, 6, Graphics::RED);
    ModelCore& house = AddBlock({2, 2}, 40, kBlock);
    ChipObject object;
    object.Seb = 1000 + sign.seb_;  // thousands tell the package
    object.Frame = 0;
    Structure(house.Id()).frames[0].objects = {object};
    legend_['.'] = {{AddBlock({1, 1}, 0, kFloor, false).Id(), 0}};
    legend_['H'] = {{house.Id(), 0}, legend_['.'][0]};
    const auto map = Show({"...", ".H.", "..."});
    ChipObject& drawn = map->Buildings()[0]->Objects[0];
    // From here on each step changes one property of the same object and draws again; earlier
    // changes stay in force.
    drawn.Offset = Point(0, -16);
    const auto seen = [&] {
        world_->Refresh();
        Frames(2);
        Keep("object");
        return At(picture_, 32, 24);
    };
    using Layers = ChipObject::Layers;
    EXPECT_EQ(seen(), Graphics::RED);
    drawn.Layer = Layers::Back;
    EXPECT_NE(seen(), Graphics::RED);
    drawn.Layer = Layers::Front;
    EXPECT_EQ(seen(), Graphics::RED);
    drawn.Alpha = 128;
    // Half of the red sign over the block's red of 80: 128 + 39 = 167, with wide room for shading.
    EXPECT_NEAR(Color(seen()).R(), 128 + 80 * 127 / 255, 40);
    drawn.Show = false;
    EXPECT_LT(Color(seen()).R(), 100);
}

/// Previews: a picture of the model by itself.
TEST_F(MapPicture, PlacesPreviewsByTheirFootprints) {
    const ModelCore& ground = AddBlock({1, 1}, 0, kFloor, false);
    ModelCore& block = AddBlock({2, 2}, 10, kBlock);
    const auto map = Show({"#"});
    const auto draw = [&](int frame, int anchor, const ModelCore* under, float scale) {
        host::gpu::Clear({.depth = true, .color = true, .stencil = true});
        Graphics g;
        if (scale != 1) g.PushMatrix(Matrix::Scale(scale, scale));
        // The point stays (200, 200) for each case; the anchor decides which part of the block
        // lands there.
        block.Draw(g, 200, 200, 0, frame, *map, anchor, under, false);
        g.EndGLRender(true);
        picture_ = host::gpu::ReadPixels(host::gpu::kScreen, {0, 0, kScreen, kScreen});
        Rect seen = Rect::Null;
        for (int y = 0; y < kScreen; ++y) {
            for (int x = 0; x < kScreen; ++x) {
                // Rows are read from the bottom up, so y is turned to count from the top like the
                // expected rectangles.
                const host::Pixel p = picture_.At(x, kScreen - 1 - y);
                if (p.r + p.g + p.b > 0) seen = Union(seen, {x, y, 1, 1});
            }
        }
        return seen;
    };
    constexpr int kMiddle = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;
    const struct {
        const char* name;
        int frame, anchor;
        bool ground;
        float scale;
        // The block is (2 + 2) * 32 = 128 wide. Its footprint is 64 high and the block adds 10
        // above it. Centred on y = 200 the footprint spans 168 to 232, so the picture starts at
        // 158. Anchored at the top left it starts at 200 - 10 = 190. Doubling works about the
        // given point: 200 - 2 * 64 = 72 and 200 - 2 * 42 = 116.
        Rect seen;
    } kCases[] = {
        {"anchor cell", 0, 0, false, 1, {168, 158, 128, 73}},
        {"mirrored", 10000, 0, false, 1, {168, 158, 128, 73}},
        {"in the middle", 0, kMiddle, false, 1, {136, 158, 128, 73}},
        {"top left", 0, Graphics::ANCHOR_LEFT | Graphics::ANCHOR_TOP, false, 1, {200, 190, 128, 73}},
        {"on ground", 0, kMiddle, true, 1, {136, 158, 128, 73}},
        {"mirrored on ground", 10000, kMiddle, true, 1, {136, 158, 128, 73}},
        {"twice as large", 0, kMiddle, true, 2, {72, 116, 256, 146}},
    };
    for (const auto& test : kCases) {
        const Rect seen = draw(test.frame, test.anchor, test.ground ? &ground : nullptr, test.scale);
        Keep(std::string("preview ") + test.name);
        EXPECT_EQ(seen, test.seen) << test.name << seen.ToString().ToUtf8();
    }
}

}  // namespace
}  // namespace tarvex::framework
