/*
 * Tests that a frame and a function are drawn together, tinted and scaled.
 */
#include "base/graphics/RenderContents.h"
#include "tests/base/graphics/TextPicture.h"

namespace tarvex {

class RenderContentsTest : public TextPictureTest {};

TEST_F(RenderContentsTest, DrawAFrameAndAFunction) {
    // Frame 1 is the one used, so its box is expected and red must not appear.
    const Ref<Seb> seb = MakeBoxes({{Graphics::RED, {-2, -3, 8, 8}}, {Graphics::WHITE, {1, 2, 10, 6}}});
    seb->SetName(u"boxes");
    // The lime light turns the white frame lime and leaves nothing of blue.
    const RenderContents contents(
        seb, 1, [](Graphics& g, const RectF& r) { g.FillRect(r.X, r.Y, 2, r.Height, Graphics::BLUE); },
        Graphics::BLEND_LIGHT, Graphics::LIME);
    EXPECT_EQ(contents.Rectangle, Rect(1, 2, 10, 6));
    EXPECT_EQ(contents.ToString(), u"boxes");
    // The matrix enlarges the contents but not their place: the origin stays at (20, 20) at both
    // scales.
    for (const float scale : {1.0f, 2.0f}) {
        Draw([&](Graphics& g) {
            if (scale != 1) g.PushMatrix(Matrix::Scale(scale, scale));
            contents.Draw(g, 20, 20);
        });
        const int size = static_cast<int>(scale);
        EXPECT_EQ(At(20 + 4 * size, 20 + 3 * size), Graphics::LIME);
        EXPECT_EQ(At(20 + 2 * size, 20 + 3 * size), Graphics::BLACK) << "blue light on lime";
        EXPECT_EQ(At(20 + 10 * size, 20 + 7 * size), Graphics::LIME);
    }
    EXPECT_THROW(RenderContents(nullptr, 0), port::NullReferenceException);
}

}  // namespace tarvex
