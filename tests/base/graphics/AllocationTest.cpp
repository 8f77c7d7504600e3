/*
 * Checks that drawing the same picture again takes no memory from the heap. Each test paints the
 * same scene twice, which lets buffers and caches grow to the size they need, and then counts the
 * allocations of a third pass. The scenes cover shapes and images, texts with balloons and
 * layouts, and offscreen targets. Anything in a scene that grew from pass to pass would make the
 * count fail.
 */
#include "base/graphics/Balloon.h"
#include "base/graphics/Offscreen.h"
#include "base/graphics/text/TextLayout.h"
#include "base/port/Config.h"
#include "tests/base/graphics/Picture.h"
#include "tests/support/CountAllocations.h"

namespace tarvex {

class Allocation : public PictureTest {};

TEST_F(Allocation, ASteadyScreenNeedsNone) {
    const Ref<Image> images[] = {MakeQuarters(16), MakeQuarters(8)};
    Graphics g;
    const auto frame = [&] {
        g.ResetRender();
        // The same shapes are drawn once before BeginGLRender and once after it, so both ways of
        // output are counted.
        for (const bool section : {false, true}) {
            if (section) g.BeginGLRender(true);
            for (int i = 0; i < 50; i++) {
                g.PushClip(0, 0, 60, 60);
                g.PushMatrix(Matrix::Rotate(static_cast<float>(i)));
                // Two images take turns, so the texture changes from one step to the next.
                // Positions and angles depend on i alone and are therefore equal in all frames.
                g.DrawImage(images[i % 2], static_cast<float>(i % 100), 10);
                g.PopMatrix();
                g.PopClip();
                g.PushRenderMode(Graphics::OP_ADD, 100, 200);
                g.FillRoundRect(static_cast<float>(i % 100), 30, 40, 20, 5, Graphics::RED);
                g.PopRenderMode();
            }
            g.EndGLRender(true);
        }
    };
    frame();
    frame();
    EXPECT_EQ(support::CountAllocations(frame), 0);
}

TEST_F(Allocation, SteadyTextsNeedNone) {
    // One text is plain and one holds colour tags, as the drawing methods without and with a 2 in
    // their names are both exercised.
    const Text plain = u"凸凹 ABC", tagged = u"<co=FF0000>凸</co>凹 <bo=00FF00>ABC</bo>";
    Graphics g;
    Balloon balloon(u"凸凹", Balloon::Blue);
    balloon.WidthMax = 15;
    TextLayout layout;
    layout.SetText(tagged);
    const auto frame = [&] {
        Config::checkCount_++;
        host::gpu::Clear({.color = true});  // sends what was drawn before
        g.ResetRender();
        g.DrawString(plain, 10, 10, Graphics::ANCHOR_CENTER);
        g.DrawString2(tagged, 10, 30);
        g.DrawStringBold(plain, 10, 10, Graphics::RED);
        g.DrawStringShadow2(tagged, 10, 10, Graphics::RED);
        g.DrawText(plain, 10, 10, 30, Graphics::ANCHOR_LEFT);
        balloon.Draw(g, 60, 60);
        layout.Frame();
        layout.Draw(g, 10, 50);
        // Measuring is counted along with drawing; the sum only gives the results a use.
        return g.StringWidth(plain) + g.GetFont().StringWidth2(tagged);
    };
    // Done once outside the frame, so its cost isn't part of the count.
    layout.Flush();
    frame();
    // The second pass meets what the first one left behind, which is the state the counted pass
    // starts from.
    frame();
    EXPECT_EQ(support::CountAllocations(frame), 0);
}

TEST_F(Allocation, ATargetWithASteadyPictureNeedsNone) {
    const Ref<Image> images[] = {MakeQuarters(16), MakeQuarters(8)};
    // Serves as both painting callbacks of the target below. It draws the same 50 images whenever
    // it is called, so the picture is steady.
    const auto paint = [&](Graphics& g, Offscreen&) {
        g.GLClear(true, true, true, -1);
        for (int i = 0; i < 50; i++) {
            // Depths run from 0 to 6 over and over, so the images don't arrive in order of depth.
            g.SetDepth(static_cast<float>(i % 7));
            g.DrawImage(images[i % 2], static_cast<float>(i), 10);
        }
        return true;
    };
    const auto target = Offscreen::CreateOffscreen(
        paint, paint,
        [](int& width, int& height, int& /*format*/, int& /*filterMode*/) { width = height = 64; }, 0, 1);
    Offscreen::RenderTargets();
    Offscreen::RenderTargets();
    // RenderTargets takes no arguments and can be handed over as it is, where the other tests need
    // a lambda.
    EXPECT_EQ(support::CountAllocations(Offscreen::RenderTargets), 0);
}

}  // namespace tarvex
