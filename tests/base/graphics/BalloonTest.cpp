/*
 * Checks where balloons land on the screen, how large they become and what hides them. The balloon
 * is built from plain coloured boxes, so its parts can be found by colour, and the tests compare
 * the bounds of what was painted with sums of box sizes. The later tests draw into images and
 * offscreen layers, where a balloon is stored as a task and only appears once the image itself is
 * drawn. Frame goes up with each draw of a balloon, whether or not anything of it shows.
 */
#include "base/graphics/Balloon.h"
#include "base/graphics/Offscreen.h"
#include "tests/base/graphics/TextPicture.h"

namespace tarvex {

using G = Graphics;

class Balloons : public TextPictureTest {
  protected:
    /// Grey sides, white between them, and a red tail.
    Balloons() {
        // The sizes of the three rows of the frame: all columns are 4 wide, the rows 8, 4 and 6
        // high. The nine boxes go row by row from the left, and the tail comes tenth.
        const Rect top(0, 0, 4, 8), middle(0, 0, 4, 4), bottom(0, 0, 4, 6);
        balloon_.Seb = MakeBoxes({{G::GRAY, top},
                                  {G::WHITE, top},
                                  {G::GRAY, top},
                                  {G::GRAY, middle},
                                  {G::WHITE, middle},
                                  {G::GRAY, middle},
                                  {G::GRAY, bottom},
                                  {G::WHITE, bottom},
                                  {G::GRAY, bottom},
                                  {G::RED, {3, 4, 4, 2}}});
    }
    void Draw(float x = 60, float y = 60) {
        TextPictureTest::Draw([&](G& g) { balloon_.Draw(g, x, y); });
    }

    Balloon balloon_{u"凸凹", Balloon::Blue};
};

TEST_F(Balloons, FitTheirTexts) {
    Draw();
    // 18 pixels of text give an inner width of 14.
    EXPECT_EQ(Around(), Rect(60 - 12, 60 - 16, 22, 16));
    // The box starts at 48, 44: 4 grey + 14 white + 4 grey make 22 across, and 8 + 6 for the rows
    // + 2 for the tail make 16 down. The tail holds the last rows above y = 60.
    EXPECT_EQ(At(48, 44), G::GRAY);
    EXPECT_EQ(At(52, 44), G::WHITE);
    EXPECT_EQ(At(60, 59), G::RED);
    // Only blue has far more blue than red in it, so grey, white and the red tail are left out.
    const Rect text = Around([](Color c) { return c.B() > c.R() + 100; });
    EXPECT_GT(text.Width, 10);
    EXPECT_GE(text.Y, 46);
    EXPECT_LE(text.Bottom(), 58);
    EXPECT_EQ(balloon_.Frame, 1);

    balloon_.SetTail(false);
    // Adds 10 to the width, 22 + 10 = 32, half of it to each side. The height is 14 without the
    // tail, and 14 + 2 + 3 = 19. The bottom stays at 58, where the tail would begin.
    balloon_.SetSpace(10, 0, 2, 3, nullptr);
    Draw();
    EXPECT_EQ(Around(), Rect(60 - 17, 60 - 21, 32, 19));
}

TEST_F(Balloons, ShowPicturesAndCallbacksBesideTheText) {
    balloon_.SetText(u"");
    balloon_.SetSpace(MakeBoxes({{G::LIME, {0, 0, 8, 9}}}), 0, nullptr, 0, 0, 0,
                      [](G& g, float y, const RectangleF& left, const RectangleF&, int frame) {
                          // The space is one pixel wider than the picture of 8.
                          EXPECT_EQ(left.Width(), 9);
                          // The callback sees the count from before this draw; it is 1 afterwards.
                          EXPECT_EQ(frame, 0);
                          g.FillRect(left.left, y - 3, 2, 2, G::YELLOW);
                      });
    Draw();
    const Rect picture = Around([](Color c) { return c == G::LIME; });
    EXPECT_EQ(picture.Width, 8);
    EXPECT_EQ(picture.Height, 9);
    EXPECT_EQ(Around([](Color c) { return c == G::YELLOW; }).Width, 2);
    EXPECT_EQ(balloon_.Frame, 1);
}

TEST_F(Balloons, KeepOutOfMasks) {
    struct Row {
        const char* what;
        Rect mask, around;
    };
    const Rect all(48, 44, 22, 16);
    // Masks cut by whole edges. The first covers rows 44 to 49 across the full width, so 6 of 16
    // rows go; the second covers columns 48 to 51, so 4 of 22 go. A mask that lies wholly inside
    // would leave a hole, and the balloon is hidden altogether.
    const Row rows[] = {
        {"covers the top", {40, 40, 40, 10}, {48, 50, 22, 10}},
        {"covers the left", {40, 40, 12, 30}, {52, 44, 18, 16}},
        {"lies inside", {55, 50, 2, 2}, {}},
        {"lies far away", {0, 0, 10, 10}, all},
    };
    for (const Row& row : rows) {
        // A copy for each row, so that masks don't add up and balloon_ itself stays free of them.
        Balloon masked = balloon_;
        masked.AddMask(row.mask.X, row.mask.Y, row.mask.Width, row.mask.Height);
        TextPictureTest::Draw([&](G& g) { masked.Draw(g, 60, 60); });
        if (row.around == Rect())
            EXPECT_EQ(Count(), 0) << row.what;
        else
            EXPECT_EQ(Around(), row.around) << row.what;
        EXPECT_EQ(masked.Frame, 1);
    }
    balloon_.SetClip(50, 0, 10, 80);
    Draw();
    // The clip spans x from 50 to 60 and the full height, so 10 columns of the balloon are left.
    EXPECT_EQ(Around(), Rect(50, 44, 10, 16));
}

TEST_F(Balloons, FollowTheLanguageAndTheirGreatestWidth) {
    balloon_.SetText(u"りんご");
    Draw();
    const int japanese = Around().Width;
    // The text isn't set again: the balloon has to notice the new language when it is drawn.
    SetLanguage(Language::TARVEX_ENGLISH);
    Draw();
    const int english = Around().Width;
    EXPECT_GT(english, japanese + 20);
    balloon_.WidthMax = 45;
    Draw();
    EXPECT_LT(Around().Width, english);
    // A copy doesn't take over the greatest width; it starts at 0 again.
    EXPECT_EQ(Balloon(balloon_).WidthMax, 0);
}

TEST_F(Balloons, InImagesAreDrawnWithThem) {
    const auto target = Make<Image>(host::gpu::CreateTarget(60, 40));
    G layer(target);
    balloon_.Draw(layer, 30, 30);
    balloon_.Draw(layer, 30, 30);
    EXPECT_EQ(balloon_.Frame, 2);
    // Each draw into an image leaves a task of its own, even for the same balloon. One is removed
    // below so that a single balloon gets drawn.
    ASSERT_EQ(target->Tasks.balloons.size(), 2u);
    target->Tasks.balloons.pop_back();
    TextPictureTest::Draw([&](G& g) { g.DrawScaledImage(target, 0, 0, 120, 80, 0, 0, 60, 40); });
    // The image is shown at twice its size, so 30, 30 becomes 60, 60 and the 22 x 16 balloon
    // becomes 44 x 32.
    EXPECT_EQ(Around(), Rect(60 - 24, 60 - 32, 44, 32));

    layer.MaskBalloon(0, 0, 60, 20);
    TextPictureTest::Draw([&](G& g) { g.DrawScaledImage(target, 0, 0, 120, 80, 0, 0, 60, 40); });
    // The mask is given in the pixels of the layer. Doubled, it reaches down to y = 40, and of the
    // rows 28 to 59 the last 20 remain.
    EXPECT_EQ(Around(), Rect(60 - 24, 40, 44, 20));
}

TEST_F(Balloons, TakeTheirMasksThroughTheTransformOfTheirLayer) {
    const auto layer = Offscreen::CreateOffscreen(
        [&](G& g, Offscreen& offscreen) {
            // Moves by 10 down and doubles positions: 30, 25 becomes 30 * 2 = 60 and 25 * 2 + 10 =
            // 60.
            offscreen.SetDynamicsTransform(0, 10, 0, 2, 2);
            balloon_.Draw(g, 30, 25);
            g.MaskBalloon(0, 0, 60, 20);
            return true;
        },
        nullptr, [](int& width, int& height, int&, int&) { width = height = 128; }, 0, 1);
    layer->Render();
    TextPictureTest::Draw([&](G& g) { g.DrawImage(layer->Image(), 0, 0); });
    // The mask ends at 20 * 2 + 10 = 50, which leaves 10 of 16 rows. The balloon keeps its width
    // of 22, as this transform scales its place and not its size.
    EXPECT_EQ(Around(), Rect(60 - 12, 50, 22, 10));
}

}  // namespace tarvex
