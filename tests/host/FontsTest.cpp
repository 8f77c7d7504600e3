/*
 * Checks how text is measured, drawn and rendered by comparing results with each other, so no
 * stored pictures or exact glyph sizes are needed. The drawing tests share a transparent 200 by
 * 100 target: text is drawn there, read back as a bitmap and reduced to the bounds of its ink or
 * to a sum of alpha. Heights count upwards, so a later line of text has a smaller y.
 */
#include "host/Fonts.h"

#include <gtest/gtest.h>

#include "host/Error.h"

namespace host::fonts {
namespace {

TEST(FontsTest, WidthIsTheSumOfTheLetters) {
    const Style style{.size = 20};
    const auto width = [&](std::u16string_view text) { return Width(style, text); };
    EXPECT_GT(width(u"W"), width(u"i"));
    // Kerning would pull A and V together and make the word narrower than its letters, so exact
    // equality shows that pairs aren't adjusted.
    EXPECT_EQ(width(u"AVATAR"), width(u"A") * 3 + width(u"V") + width(u"T") + width(u"R"));
    EXPECT_EQ(width(u"お店へ"), width(u"お") + width(u"店") + width(u"へ"));
    EXPECT_EQ(width(u"か\u3099"), width(u"か")) << "a combining mark";
    EXPECT_EQ(width(u"e\u0301"), width(u"e"));
    EXPECT_EQ(width(u"ab\nWWWW\nc"), width(u"WWWW"));
    EXPECT_EQ(width(u""), 0);
    EXPECT_GT(width(u"\xd83d\xde00"), 0) << "a letter of two units";
    EXPECT_EQ(width(u"\xd83d"), width(u"\xfffd")) << "half of one";
    EXPECT_EQ(Width({.size = 0}, u"abc"), 0);
    // Doubling the size must nearly double the width, which fails if large sizes are capped; 1.9
    // instead of 2 leaves room for rounding.
    EXPECT_GT(Width({.size = 1000}, u"W"), Width({.size = 500}, u"W") * 1.9f);
}

// The smallest rectangle with ink in it.
gpu::Rect Ink(const Bitmap& bitmap) {
    // The bounds start inside out so that the first inked pixel sets all four. Right and top are
    // exclusive. Without ink the size comes out negative: a 200 wide bitmap gives 0 - 200.
    int left = bitmap.width, right = 0, bottom = bitmap.height, top = 0;
    for (int y = 0; y < bitmap.height; y++) {
        for (int x = 0; x < bitmap.width; x++) {
            // Faint edge pixels from smoothing don't count as ink.
            if (bitmap.At(x, y).a < 32) continue;
            left = std::min(left, x);
            right = std::max(right, x + 1);
            bottom = std::min(bottom, y);
            top = std::max(top, y + 1);
        }
    }
    return {left, bottom, right - left, top - bottom};
}

class FontsDrawTest : public testing::Test {
  protected:
    ~FontsDrawTest() override {
        gpu::SetTarget(gpu::kScreen);
        gpu::Destroy(target_);
    }

    // Clearing to zero alpha first makes alpha in the result a measure of ink. The text's top left
    // corner is put at (10, 90).
    Bitmap Picture(const Style& style, std::u16string_view text, const gpu::State& state = {}) {
        gpu::SetTarget(target_);
        gpu::Clear({.color = true}, {0, 0, 0, 0});
        Draw(style, text, 10, 90, state);
        return gpu::ReadPixels(target_, {0, 0, 200, 100});
    }

    gpu::TextureId target_ = gpu::CreateTarget(200, 100);
};

TEST_F(FontsDrawTest, StartsAtItsTopLeftCorner) {
    const Style style{.size = 40};
    const gpu::Rect one = Ink(Picture(style, u"国"));
    EXPECT_GE(one.x, 10);
    EXPECT_LE(one.x + one.width, 10 + Width(style, u"国"));
    EXPECT_LE(one.y + one.height, 91);
    EXPECT_GE(one.y, 90 - LineHeight(style));
    EXPECT_GT(one.height, 30);

    const gpu::Rect second = Ink(Picture(style, u"\n国"));
    EXPECT_EQ(second.x, one.x);
    EXPECT_EQ(second.y, one.y - LineHeight(style));

    // The letter starts near 10 and is about 40 wide, so a scissor ending at 30 must cut through
    // it.
    const gpu::Rect clipped = Ink(Picture(style, u"国", {.scissor = gpu::Rect{0, 0, 30, 100}}));
    EXPECT_EQ(clipped.x + clipped.width, 30);
}

TEST_F(FontsDrawTest, StylesDiffer) {
    const auto ink = [](const Bitmap& bitmap) {
        int sum = 0;
        for (const Pixel& pixel : bitmap.pixels)
            sum += pixel.a;
        return sum;
    };
    const int plain = ink(Picture({.size = 30}, u"lll"));
    EXPECT_GT(ink(Picture({.size = 30, .bold = true}, u"lll")), plain * 1.1);
    EXPECT_GT(ink(Picture({.size = 30, .outline = 2}, u"lll")), plain * 1.5);
    EXPECT_GT(Ink(Picture({.size = 30, .italic = true}, u"l")).width,
              Ink(Picture({.size = 30}, u"l")).width + 2);
    const Bitmap red = Picture({.size = 30, .color = {1, 0, 0, 1}}, u"国");
    EXPECT_TRUE(std::ranges::all_of(red.pixels, [](const Pixel& p) { return p.g == 0 && p.b == 0; }));
}

TEST_F(FontsDrawTest, LettersOutliveAFullAtlas) {
    const Style style{.size = 24};
    const std::u16string_view text = u"品物を売る Shop";
    const Bitmap before = Picture(style, text);
    std::u16string many;
    // That is 96 different letters at size 240, enough to crowd out glyphs cached for the small
    // text.
    for (char16_t letter = 0x4e00; letter < 0x4e60; letter++)
        many += letter;
    Draw({.size = 240}, many, 0, 0);
    EXPECT_EQ(Picture(style, text).pixels, before.pixels);
}

TEST(FontsTest, RendersAPicture) {
    const Bitmap plain = Render({.size = 20, .color = {0, 0, 1, 1}}, u"売\n店です");
    EXPECT_GE(plain.width, Width({.size = 20}, u"店です"));
    EXPECT_GE(plain.height, 2 * LineHeight({.size = 20}));
    const gpu::Rect ink = Ink(plain);
    EXPECT_GT(ink.height, plain.height * 3 / 4);
    EXPECT_GT(Render({.size = 20, .outline = 3}, u"売").width, Render({.size = 20}, u"売").width);
    EXPECT_TRUE(Render({}, u"").pixels.empty());
}

}  // namespace
}  // namespace host::fonts
