/*
 * Checks the state of a drawing context and the order in which shapes cover each other. The first
 * tests ask the context for clips, origins, matrices and modes after pushes and pops; the later
 * ones paint through Draw of the fixture and read pixels back with At and Count. State is kept on
 * stacks, and a pop without a push must change nothing. The last test works on a mesh that is kept
 * between renderings and from which recorded shapes can be taken out again.
 */
#include "tests/base/graphics/Picture.h"

namespace tarvex {

using G = Graphics;

TEST(GraphicsColors, AreClampedAndPacked) {
    // Channels are limited to 0 to 255, so -5 becomes 00 and 300 becomes FF, with full alpha in
    // front. Fractions are cut below: 0.5 * 255 = 127.5 gives 7F.
    EXPECT_EQ(G::GetColorOfRGB(-5, 300, 128), static_cast<int>(0xFF00FF80));
    EXPECT_EQ(G::ColorToArgb({1, 0.5f, 0, 1}), static_cast<int>(0xFFFF7F00));
    EXPECT_EQ(G::GetColorElements(G::AQUA).A, 255);
}

TEST(GraphicsAnchors, PreferTheMiddle) {
    // Where the middle and an edge are both asked for on one axis, the middle wins. Half of 5 is
    // cut to 2, so x is 10 - 2 = 8, and the bottom edge gives y = 10 - 5 = 5.
    EXPECT_EQ(G::GetAnchorPosition(10, 10, 5, 5, G::ANCHOR_CENTER | G::ANCHOR_BOTTOM), Point(8, 5));
    EXPECT_EQ(G::GetAnchorPosition(10, 10, 5, 5, G::ANCHOR_CENTER | G::ANCHOR_RIGHT), Point(8, 10));
    EXPECT_EQ(G::GetAnchorPosition(10, 10, 5, 5, G::ANCHOR_RIGHT | G::ANCHOR_TOP), Point(5, 10));
    // The version for floats halves in whole numbers too: 8 and not 7.5.
    EXPECT_EQ(G::GetAnchorPositionF(10, 10, 5, 5, G::ANCHOR_CENTER), PointF(8, 10));
}

class Context : public PictureTest {
  protected:
    Graphics g;
};

TEST_F(Context, StoresRenderModes) {
    const struct {
        int op, src, dst, expected;
    } rows[] = {{G::OP_ADD, 128, 128, 127}, {G::OP_ADD, 100, 156, 155}, {G::OP_SUB, 128, 128, 128}};
    // When adding, ratios that sum to 256 are brought down to 255 through the second one: 128 +
    // 128 stores 127, and 100 + 156 stores 155. Subtracting keeps the ratio as given.
    for (const auto& row : rows) {
        g.SetRenderMode(row.op, row.src, row.dst);
        EXPECT_EQ(g.GetRenderModeDstRatio(), row.expected);
    }
    g.SetBlendMode(G::BLEND_LIGHT, 5);
    EXPECT_THROW(g.SetBlendMode(4, 0), port::ArgumentException);
    EXPECT_THROW(g.SetBlendMode(-1, 0), port::ArgumentException);
    // A mode that was refused leaves the last valid one in force.
    EXPECT_EQ(g.GetBlendMode(), G::BLEND_LIGHT);
}

TEST_F(Context, RoundsTheClipToPixels) {
    g.SetClip(10.995f, 0, 5, 5);
    // Both edges are rounded, not the width: 10.995 goes to 11 and 15.995 to 16. Below, 9.99 and
    // 9.994 meet on the same pixel and nothing is left.
    EXPECT_EQ(g.GetClipRegion(), Rectangle(11, 0, 16, 5));
    g.SetClip(9.99f, 0, 0.004f, 1);
    EXPECT_EQ(g.GetClipRegion().Width(), 0);
    g.SetClip(10, 10, 20, 20);
    // Columns 10 to 30 and 40 to 90 don't meet, so the width becomes 0 and not negative. The last
    // argument keeps the old clip on the stack for PopClip.
    g.ClipRect(40, 0, 50, 15, true);
    EXPECT_EQ(g.GetClip().Width, 0);
    g.PopClip();
    g.PopClip();  // one too many
    EXPECT_EQ(g.GetClip(), Rect(10, 10, 20, 20));
}

TEST_F(Context, UnwindsToASavedState) {
    // Pushed before BeginState, so it must outlast the unwinding, while all that is pushed after
    // it goes.
    g.PushDepthOffset(2);
    g.BeginState();
    g.PushClip(1, 1, 5, 5);
    g.PushClip(2, 2, 2, 2);
    g.PushMatrix(Matrix::Scale(2, 2));
    g.PushOrigin(5, 5, true);
    g.PushRenderMode(G::OP_ADD, 5, 5);
    g.PushFont(20);
    g.EndState();
    // Has no BeginState of its own and must not undo the depth offset.
    g.EndState();
    EXPECT_EQ(g.GetClip(), Rect(0, 0, kWidth, kHeight));
    EXPECT_FALSE(g.CheckLocalMatrix());
    EXPECT_EQ(g.GetOriginX(), 0);
    EXPECT_EQ(g.GetRenderModeOperator(), G::OP_REPL);
    EXPECT_EQ(g.GetFont().GetHeight(), 12);
    EXPECT_EQ(g.GetDepthOffset(), 2);
}

TEST_F(Context, MapsThroughOriginScaleAndRenderRectangle) {
    g.Scale(150);
    g.SetRenderRect(10, 10, 101, 51);
    // Scale is in percent, and the sizes are cut to whole pixels: 101 * 1.5 = 151.5 gives 151, and
    // 51 * 1.5 = 76.5 gives 76.
    EXPECT_EQ(g.GetClip(), Rect(15, 15, 151, 76));
    g.Scale(200);
    g.SetOrigin(5, 5);
    // The corner of the rectangle stays at 15 pixels, where the earlier scale put it; only origin
    // and point use the new one: 15 + (5 + 1) * 2 = 27.
    EXPECT_EQ(g.GetTransPoint(1, 1), PointF(27, 27));
}

TEST_F(Context, LocalMatricesActAboutTheDrawPosition) {
    const auto map = [&](float x, float y, PointF point) {
        // The matrix is in force as long as this object lives, so the point has to be asked for
        // before the lambda returns.
        const G::RenderMatrix matrix(g, x, y);
        return g.GetTransPoint(x + point.X, y + point.Y);
    };
    g.PushMatrix(Matrix::Scale(2, 2));
    // Scaling leaves the draw position itself in place: 10 + 2 * 1 = 12, not 22.
    EXPECT_EQ(map(10, 0, {1, 0}), PointF(12, 0));
    // Inside a system, matrices from before it act on the whole of it.
    g.BeginLocalCoordination();
    g.PushMatrix(Matrix::Translate(-3, -4));
    EXPECT_EQ(map(10, 20, {1, 1}), PointF(2 * (10 + 1 - 3), 2 * (20 + 1 - 4)));
    EXPECT_EQ(map(10, 20, {1, 1}), PointF(16, 34));
    g.PopMatrix();
    g.EndLocalCoordination();
    g.PopMatrix();
    g.PopMatrix();  // one too many
    EXPECT_EQ(map(10, 20, {1, 1}), PointF(11, 21));
}

TEST_F(Context, ClipConfinesAndFiguresConfineFurther) {
    for (const Output output : {Output::Screen, Output::Section}) {
        Draw(output, [](G& g) {
            g.PushClip(10, 10, 20, 20);
            g.FillRect(0, 0, 100, 100, G::RED);
            g.PopClip();
            g.FillRect(0, 0, 5, 5, G::RED);
        });
        // The clip leaves 20 x 20 of the red box, and after the pop 5 x 5 more are painted outside
        // it.
        EXPECT_EQ(Count(), 400 + 25);

        // A veil over all but two spared boxes.
        Draw(output, [](G& g) {
            g.FillRect(0, 0, 100, 50, G::RED);
            // Until SetFigureClipEnd, boxes shape the mask and not the picture. The first one
            // opens the area, and with the mode set to false the next two are taken out of it.
            // Blue then fills the rest of the area, and nothing below y = 50.
            g.SetFigureClipBegin(true);
            g.FillRect(0, 0, 100, 50, G::WHITE);
            g.SetFigureClipMode(false);
            g.FillRect(10, 10, 20, 20, G::WHITE);
            g.FillRect(50, 10, 20, 20, G::WHITE);
            g.SetFigureClipEnd();
            g.FillRect(0, 0, 100, 80, G::BLUE);
            // Lifts the mask; without this the lime box at y = 60 would be lost.
            g.ClearFigureClip();
            g.FillRect(0, 60, 10, 10, G::LIME);
        });
        EXPECT_EQ(At(5, 5), G::BLUE);
        EXPECT_EQ(At(15, 15), G::RED);
        EXPECT_EQ(At(55, 15), G::RED);
        EXPECT_EQ(At(40, 15), G::BLUE);
        EXPECT_EQ(At(20, 55), G::BLACK);
        EXPECT_EQ(At(5, 65), G::LIME);

        Draw(output, [](G& g) {
            g.SetClip(0, 0, 30, 30);
            g.SetFigureClipBegin(false);
            g.FillRect(40, 0, 10, 10, G::WHITE);
            g.SetFigureClipEnd();
            g.FillRect(0, 0, 100, 80, G::BLUE);
        });
        // The 30 x 30 of the clip and the 10 x 10 of the box beside it.
        EXPECT_EQ(Count(), 900 + 100);
    }
}

TEST_F(Context, SectionsOrderByQueueAndDepth) {
    Draw(Output::Section, [](G& g) {
        g.PushRenderQueue(5000);
        g.FillRect(0, 0, 20, 20, 0x80FF0000 | 0);
        g.PopRenderQueue();
        // The nearer box is painted first and the farther one second, so the overlap only stays
        // blue if depth decides and not the order of the calls.
        g.SetDepth(3);
        g.FillRect(0, 0, 20, 20, G::BLUE);
        g.SetDepth(1);
        g.FillRect(10, 0, 20, 20, G::LIME);
    });
    EXPECT_EQ(At(25, 5), G::LIME);
    EXPECT_EQ(At(15, 5), G::BLUE) << "the greater depth lies in front";
    EXPECT_EQ(At(5, 5), G::BLUE) << "solid shapes hide farther ones of higher queues";
}

TEST_F(Context, WhatFollowsAClipCoversWhatWasBefore) {
    Draw(Output::Section, [](G& g) {
        for (int i = 0; i < 200; i++) {
            // The width swaps between 60 and 61, so the clip is new at each step. The depth falls
            // from 200 to 1, which by itself would leave the first box on top; the colour of the
            // last one must win.
            g.SetClip(0, 0, static_cast<float>(60 + i % 2), 20);
            g.SetDepth(static_cast<float>(200 - i));
            g.FillRect(0, 0, 100, 20, G::GetColorOfRGB(i, 0, 0));
        }
    });
    EXPECT_EQ(At(5, 5), G::GetColorOfRGB(199, 0, 0));
}

TEST_F(Context, LayersCoverEachOther) {
    Draw(Output::Target, [](G& g) {
        // Layers outrank depth: blue in layer 1 stays over lime in layer 0, although lime has
        // depth 100 and is painted later.
        g.GetMeshManager().SetDepthLayer(1);
        g.FillRect(0, 0, 20, 20, G::BLUE);
        g.GetMeshManager().SetDepthLayer(0);
        g.SetDepth(100);
        g.FillRect(10, 0, 20, 20, G::LIME);
    });
    EXPECT_EQ(At(15, 5), G::BLUE);
    EXPECT_EQ(At(25, 5), G::LIME);
}

TEST_F(Context, RecordsAreTakenOutOfStaticPictures) {
    const auto target = Make<Image>(host::gpu::CreateTarget(kWidth, kHeight));
    Graphics layer(target);
    // Draws the kept mesh into the target and puts the pixels in picture_, where At and Count
    // look. The screen is made the target again for whatever follows.
    const auto render = [&] {
        host::gpu::SetTarget(target->GetImage());
        host::gpu::Clear({.depth = true, .color = true});
        layer.GetMeshManager().RenderMesh();
        picture_ = host::gpu::ReadPixels(target->GetImage(), {0, 0, kWidth, kHeight});
        host::gpu::SetTarget(host::gpu::kScreen);
    };
    layer.BeginMesh();
    // Only shapes painted between begin and end of a record can be taken out through it; the lime
    // box belongs to none.
    layer.BeginMeshRecord();
    layer.FillRect(0, 0, 10, 10, G::RED);
    MeshRecord first = layer.EndMeshRecord();
    layer.FillRect(20, 0, 10, 10, G::LIME);
    layer.BeginMeshRecord();
    layer.FillRect(40, 0, 10, 10, G::BLUE);
    MeshRecord last = layer.EndMeshRecord();
    layer.EndMesh();

    EXPECT_TRUE(first.Delete());
    // A record can be deleted once; the second try reports false.
    EXPECT_FALSE(first.Delete());
    EXPECT_TRUE(layer.GetMeshManager().HasPendingDeletions());
    // Deletions wait until EndAlterRender. Adding a box before that call shows that both changes
    // can be made in one go.
    layer.FillRect(60, 0, 10, 10, G::WHITE);
    layer.EndAlterRender();
    EXPECT_FALSE(layer.GetMeshManager().HasPendingDeletions());
    render();
    // Lime, blue and white are left, 100 pixels each.
    EXPECT_EQ(Count(), 300);
    EXPECT_EQ(At(5, 5), G::BLACK);
    EXPECT_EQ(At(45, 5), G::BLUE);

    // This record was made before the first one's shapes were taken out, so it must still find its
    // own box and leave the white one alone.
    EXPECT_TRUE(last.Delete());
    layer.EndAlterRender();
    render();
    EXPECT_EQ(At(45, 5), G::BLACK);
    EXPECT_EQ(At(65, 5), G::WHITE);

    layer.BeginMeshRecord();
    MeshRecord old = layer.EndMeshRecord();
    // Beginning the mesh again makes all earlier records void.
    layer.BeginMesh();
    EXPECT_FALSE(old.Delete()) << "drawn anew since";
}

}  // namespace tarvex
