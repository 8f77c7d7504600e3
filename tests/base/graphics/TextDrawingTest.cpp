/*
 * Draws strings through Graphics and checks where their pixels land, how wide they measure and
 * which state is left behind. Many cases take the bounds of what is lit and compare them with a
 * second drawing that should look the same, so glyph shapes needn't be known. Language, font
 * scale, outline and tag settings are static and reach beyond one Graphics; several tests put them
 * back through a Finally or a matching pop. Letters of the Japanese samples are as wide as the
 * font size, which is where most expected numbers come from.
 */
#include "base/graphics/TextPlaces.h"
#include "base/graphics/text/TextContents.h"
#include "base/graphics/text/TextFormat.h"
#include "base/graphics/text/TextImages.h"
#include "base/port/Config.h"
#include "base/text/LanguageState.h"
#include "tests/base/graphics/TextPicture.h"

namespace tarvex {

using G = Graphics;

// The using declaration keeps the base's Draw visible beside the overload for a single text, which
// would otherwise hide it.
class TextDrawing : public TextPictureTest {
  protected:
    using TextPictureTest::Draw;
    // Draws the text at (60, 40) and returns the bounds of what is lit. The font that the Graphics
    // holds afterwards is kept in after_, so that tests can see whether a temporary size was
    // undone.
    Rect Draw(const Text& text, int anchor, const TextFormat* lf = nullptr, int size = 24) {
        TextPictureTest::Draw([&](G& g) {
            g.SetFont(Sized(size));
            g.DrawString(lf, text, 60, 40, anchor, G::WHITE);
            after_ = g.GetFont();
        });
        return Around();
    }
    static Font Sized(int size) {
        Font font;
        font.SetSize(size);
        return font;
    }
    Font after_;
};

TEST_F(TextDrawing, StandsWhereItsAnchorSays) {
    const Rect at = Draw(u"凸凹", G::ANCHOR_LEFT | G::ANCHOR_TOP);
    // Stops the test if hardly anything was drawn, since the rows below compare against this
    // rectangle and would mean little with an empty one.
    ASSERT_GT(at.Width, 40);
    EXPECT_GE(at.X, 60);
    EXPECT_GE(at.Y, 40);
    // Two letters of 24 are 48 wide and 24 high, so centring moves the bounds by -24, right
    // alignment by -48, the middle by -12 and the bottom by -24. An anchor without a vertical part
    // acts like the top.
    const struct {
        int anchor, dx, dy;
    } rows[] = {
        {G::ANCHOR_CENTER, -24, 0},
        {G::ANCHOR_RIGHT, -48, 0},
        {G::ANCHOR_MIDDLE, 0, -12},
        {G::ANCHOR_RIGHT | G::ANCHOR_BOTTOM, -48, -24},
    };
    for (const auto& row : rows)
        EXPECT_EQ(Draw(u"凸凹", row.anchor), Rect(at.X + row.dx, at.Y + row.dy, at.Width, at.Height));
    // A new Font has size 12, so two letters measure 24. A null text has no width.
    EXPECT_EQ(Font().StringWidth(u"凸凹"), 24);
    EXPECT_EQ(Font().StringWidth(nullptr), 0);
}

TEST_F(TextDrawing, OutlinesAndShadowsSurroundIt) {
    // The second colour is red, so green tells the white text from its outline or shadow, while
    // red is present in both and gives the bounds of the whole.
    const auto isWhite = [](Color c) { return c.G() > 200; };
    const auto isLit = [](Color c) { return c.R() > 60; };
    const auto draw = [&](auto method) {
        Draw([&](G& g) {
            g.SetFont(Sized(24));
            g.SetColor(G::WHITE);
            (g.*method)(nullptr, u"凸凹", 20, 20, G::RED, G::kDefaultAnchor);
        });
        EXPECT_GT(Around(isWhite).Width, 30) << "the text itself is on top";
        return Around(isLit);
    };
    Draw([&](G& g) {
        g.SetFont(Sized(24));
        g.DrawString(u"凸凹", 20, 20, G::kDefaultAnchor, G::WHITE);
    });
    const Rect plain = Around(isLit);
    // An outline adds one pixel on all four sides; a shadow adds one at the right and one below,
    // leaving the upper left corner where it was.
    const Rect outlined(plain.X - 1, plain.Y - 1, plain.Width + 2, plain.Height + 2);
    const Rect shadowed(plain.X, plain.Y, plain.Width + 1, plain.Height + 1);
    using Method = void (G::*)(const TextFormat*, const Text&, float, float, int, int);
    // The drawing methods are overloaded, so the conversion to Method picks the version that takes
    // a format and an anchor.
    EXPECT_EQ(draw(Method(&G::DrawStringBold)), outlined);
    EXPECT_EQ(draw(Method(&G::DrawStringBold2)), outlined);
    EXPECT_EQ(draw(Method(&G::DrawStringShadow)), shadowed);
    EXPECT_EQ(draw(Method(&G::DrawStringShadow2)), shadowed);
    // The outline width is set on the class, not on one Graphics, so the next Draw takes it up:
    // two pixels on each side.
    G::SetOutlineWidth(2);
    G::SetOutlineQuality(1);
    EXPECT_EQ(draw(Method(&G::DrawStringBold)),
              Rect(plain.X - 2, plain.Y - 2, plain.Width + 4, plain.Height + 4));
}

TEST_F(TextDrawing, OutlinesOfColoredTextsHaveOneColor) {
    G::SetAutoTextLayout(true);
    Draw([&](G& g) {
        g.SetFont(Sized(24));
        g.SetColor(G::WHITE);
        g.DrawStringBold(u"■<co=0000FF>■</co>", 20, 20, G::RED);
    });
    // The second square is blue but must still have a red outline: red then reaches further right
    // than blue. If the tag coloured the outline as well, red would end after the first square.
    const Rect red = Around([](Color c) { return c.R() > 200 && c.G() < 60; });
    const Rect blue = Around([](Color c) { return c.B() > 200 && c.G() < 60; });
    EXPECT_GT(red.Width, 40);
    EXPECT_GT(red.Right(), blue.Right());
    EXPECT_GT(blue.X, red.X + 15);
}

TEST_F(TextDrawing, TagsAreTextUnlessSwitchedOn) {
    const int plain = Font().StringWidth(u"<co=FF0000>A</co>");
    EXPECT_GT(plain, 60);
    G::SetAutoTextLayout(true);
    EXPECT_LT(Font().StringWidth(u"<co=FF0000>A</co>"), 13);
    // A pop returns the value it takes off, here the pushed false. With nothing left to take, the
    // second returns the switch itself, which is true.
    G::PushAutoTextLayout(false);
    EXPECT_EQ(Font().StringWidth(u"<co=FF0000>A</co>"), plain);
    EXPECT_FALSE(G::PopAutoTextLayout());
    EXPECT_TRUE(G::PopAutoTextLayout()) << "one too many gives the global switch";
}

TEST_F(TextDrawing, FormatsApplyToOtherLanguages) {
    // The format holds size, x, y and anchor. A signed number is added and a bare one replaces: x
    // becomes 60 - 20 = 40 and y becomes 5. Japanese ignores the format, so its rectangle stays
    // the same.
    const TextFormat format(u"12,-20,5,64");
    const Rect japanese = Draw(u"なし", G::ANCHOR_TOP);
    EXPECT_EQ(Draw(u"なし", G::ANCHOR_TOP, &format), japanese);
    SetLanguage(Language::TARVEX_ENGLISH);
    const Rect english = Draw(u"なし", G::ANCHOR_TOP);
    EXPECT_NE(english, japanese) << "translated";
    const Rect placed = Draw(u"なし", G::ANCHOR_TOP, &format);
    EXPECT_LT(placed.Width, english.Width * 2 / 3);
    EXPECT_NEAR(placed.X, 40, 1);
    EXPECT_LE(placed.Bottom(), 6);
    // The size of the format holds for one drawing; the font of the Graphics is back at 24
    // afterwards.
    EXPECT_EQ(after_.GetSize(), 24);
}

TEST_F(TextDrawing, TranslationsShrinkOnce) {
    Config::LOCALIZE_FONT_SCALE = true;
    // The switch is static, so the guard turns it off on every way out of the test, including an
    // exception.
    const Finally off([] { Config::LOCALIZE_FONT_SCALE = false; });
    EXPECT_FALSE(Sized(24).IsNeedLocalizeScale());
    SetLanguage(Language::TARVEX_ENGLISH);
    // The expected sizes are five sixths, rounded to the nearest: 8 gives 6.67 and so 7, 16 gives
    // 13.33 and so 13. Size 5 is left as it is.
    for (const auto& [size, smaller] : {std::pair(8, 7), {10, 8}, {12, 10}, {16, 13}, {24, 20}, {30, 25}})
        EXPECT_EQ(Sized(size).GetLocalizeScale(), smaller);
    EXPECT_FALSE(Sized(5).IsNeedLocalizeScale());

    const float width = Sized(24).StringWidthF(u"なし");
    // The width is that of the translation at size 20. Shrinking both when translating and when
    // measuring would give a smaller size still.
    EXPECT_EQ(width, Sized(20).PlainWidth(u"A pear"));
    EXPECT_EQ(Sized(24).StringWidthF2(u"なし"), width);
    const Rect small = Draw(u"なし", G::ANCHOR_RIGHT);
    EXPECT_EQ(after_.GetSize(), 24);
    // While false is pushed the text is still translated but keeps its full size of 24.
    Font::PushLocalizeSetting(false);
    EXPECT_EQ(Sized(24).StringWidthF(u"なし"), Sized(24).PlainWidth(u"A pear"));
    Font::PopLocalizeSetting();
    // The switch must be off before this drawing, or the size of 20 would be shrunk as well and
    // couldn't serve as the reference.
    Config::LOCALIZE_FONT_SCALE = false;
    Rect same = Draw(u"なし", G::ANCHOR_RIGHT, nullptr, 20);
    same.Y += 2;  // stays in the middle of its line
    EXPECT_EQ(small, same);
}

TEST_F(TextDrawing, LanguagePacksScaleFonts) {
    Font font;
    Font::SetScale(80);
    const Finally reset([] { Font::SetScale(100); });
    EXPECT_EQ(font.GetHeight(), 12) << "until it is set";
    G g;
    g.SetFont(font);
    // Handing the font to a Graphics applies the scale: 12 * 0.8 = 9.6, cut down to 9.
    EXPECT_EQ(g.GetFont().GetHeight(), 9);
    font = Font();
    font.SetSize(Font::SIZE_MEDIUM);
    EXPECT_EQ(font.GetHeight(), 19);
    // With false the size is taken as given. Scaled and cut down, 1 would become 0.
    font.SetSize(1, false);
    EXPECT_EQ(font.GetSize(), 1);
    // A scale of 0 counts as 1, so fonts don't vanish.
    Font::SetScale(0);
    EXPECT_EQ(Font().GetFontScale(), 1);
}

TEST_F(TextDrawing, FadesWithTheRenderMode) {
    const auto brightness = [&](int op) {
        Draw([&](G& g) {
            g.SetFont(Sized(30));
            g.SetRenderMode(op, 128);
            g.DrawString(u"■", 20, 20, G::kDefaultAnchor, G::WHITE);
        });
        // The square is 30 wide and starts at 20, so (35, 37) lies near its middle, away from soft
        // edges.
        return Color(At(35, 37)).R();
    };
    EXPECT_NEAR(brightness(G::OP_REPL), 128, 2);
    EXPECT_NEAR(brightness(G::OP_ADD), 128, 2);
}

TEST_F(TextDrawing, FollowsTheMatrixUpright) {
    const auto draw = [&](const Matrix& matrix) {
        Draw([&](G& g) {
            g.PushMatrix(matrix);
            g.DrawString(u"凸", 30, 30, G::kDefaultAnchor, G::WHITE);
        });
        return Around();
    };
    // The letter stands in the middle of a cell of 12 that starts at x 30. X % 30 is the gap on
    // its left, and the same gap is on its right: starting at 31, it would be 10 wide.
    EXPECT_EQ(draw({}).Width, 12 - draw({}).X % 30 * 2);
    EXPECT_GT(draw(Matrix::Scale(2, 2)).Width, 20);
    const Rect flat = draw(Matrix::Scale(2, 1));
    // A matrix with unequal factors doesn't stretch the letter; it stays within its 12 pixels.
    EXPECT_LE(flat.Width, 12);
    EXPECT_TRUE(draw(Matrix::Scale(0, 1)).Width <= 0) << "nothing is left of it";
}

TEST_F(TextDrawing, TextsInImagesAreDrawnWithThem) {
    const auto target = Make<Image>(host::gpu::CreateTarget(60, 40));
    G layer(target);
    layer.DrawString(u"凸", 10, 10, G::kDefaultAnchor, G::WHITE);
    // The text waits in the image's task list and is drawn with the image, at the final scale.
    // Doubling the image turns size 12 at (10, 10) into size 24 at (20, 20), and the result equals
    // a direct drawing instead of enlarged pixels.
    ASSERT_EQ(target->Tasks.texts.size(), 1u);
    Draw([&](G& g) { g.DrawScaledImage(target, 0, 0, 120, 80, 0, 0, 60, 40); });
    const Rect large = Around();
    Draw([&](G& g) {
        g.SetFont(Sized(24));
        g.DrawString(u"凸", 20, 20, G::kDefaultAnchor, G::WHITE);
    });
    EXPECT_EQ(large, Around());
}

TEST_F(TextDrawing, CanBePictures) {
    const auto draw = [&](bool pictures, int alpha) {
        Config::checkCount_++;
        Draw([&](G& g) {
            g.PushFontTexture(pictures);
            g.SetFont(Sized(24));
            g.SetColor(255, 255, 255, alpha);
            g.DrawStringBold(u"■", 60, 40, G::GetColorOfRGB(255, 0, 0, alpha),
                             G::ANCHOR_RIGHT | G::ANCHOR_MIDDLE);
            g.PopFontTexture();
        });
        // Anchored at its right and middle, the square covers x 36 to 60 around y 40, so (48, 42)
        // lies inside it. Returning bounds and one pixel lets a single comparison cover both.
        return std::pair(Around([](Color c) { return c.R() > 60; }), At(48, 42));
    };
    EXPECT_EQ(draw(true, 255), draw(false, 255));
    const int faded = draw(true, 128).second;
    // The outline has no green, so this value comes from the white text alone and shows that alpha
    // was applied once.
    EXPECT_NEAR(Color(faded).G(), 128, 2);
    const int pictures = static_cast<int>(Image::All().size());
    EXPECT_EQ(draw(true, 128).second, faded);
    EXPECT_EQ(static_cast<int>(Image::All().size()), pictures) << "made once";
    // RemoveExpired goes by checkCount_: after 41 further counts without a drawing, two pictures
    // are dropped.
    Config::checkCount_ += 41;
    TextImages::RemoveExpired();
    EXPECT_EQ(static_cast<int>(Image::All().size()), pictures - 2);
}

TEST_F(TextDrawing, ContentsFitTheirWidth) {
    TextContents label(u"凸凹凸凹", G::WHITE, 24);
    EXPECT_TRUE(label.IsStyleDefault());
    EXPECT_FALSE(label.IsSizeDefault());
    EXPECT_TRUE(label == u"凸凹凸凹");
    // Four letters of 24 need 96, so a limit of 50 asks for about half the size. The smaller text
    // then begins more than 5 below y 10 instead of at the top. A limit of 1 can't be met, but the
    // text still ends up small.
    label.WidthMax = 50;
    Draw([&](G& g) { label.Draw(g, 10, 10, G::kDefaultAnchor); });
    EXPECT_LE(Around().Width, 50);
    EXPECT_GT(Around().Y, 10 + 5);
    label.WidthMax = 1;
    Draw([&](G& g) { label.Draw(g, 10, 10, G::kDefaultAnchor); });
    EXPECT_LE(Around().Width, 12);
    EXPECT_EQ(label.Color2, 0);
    Draw([&](G& g) {
        g.SetColor(G::WHITE);
        TextContents preset(g, u"凸凹凸凹凸凹凸凹");
        preset.WidthMax = 50;
        preset.Draw(g, 10, 10, G::kDefaultAnchor);
    });
    EXPECT_LE(Around().Width, 50);
    // Choosing the shadow style fills in a second colour, black with an alpha of 0x40, where there
    // was none.
    label.SetStyle(TextContents::Styles::Shadow);
    EXPECT_EQ(label.Color2, 0x40000000);
}

TEST(TextFormats, ChangeWhatTheScreenGives) {
    // Size 16 replaces, x becomes 5 + 10, and y becomes 10 * 1.5. The anchor 2 turns 17, which is
    // 16 + 1, into 18, which is 16 + 2, so the 16 survives.
    const TextFormat format(u"16,+10,*1.5,2");
    EXPECT_EQ(format.GetFont(), 16);
    EXPECT_EQ(format.GetX(5), 15);
    EXPECT_EQ(format.GetY(10), 15);
    EXPECT_EQ(format.GetAnchor(17), 18);
    // An empty or absent field leaves the caller's value alone, and so does a division by zero
    // below. A missing format has the size -1, while a size that isn't a number throws.
    const TextFormat partly(u"11,,-4");
    EXPECT_EQ(partly.GetX(7), 7);
    EXPECT_EQ(partly.GetY(7), 3);
    EXPECT_EQ(partly.GetAnchor(17), 17);
    EXPECT_EQ(TextFormat(u"12,/0").GetX(7), 7);
    EXPECT_EQ(TextFormat(nullptr).GetFont(), -1);
    EXPECT_THROW(TextFormat(u"big"), port::FormatException);
}

TEST_F(TextDrawing, StaysAtItsAnchorUnderAMirror) {
    Draw([](G& g) {
        g.PushMatrix(Matrix::Scale(-1, 1));
        g.DrawString(u"HHH", 60, 40, G::ANCHOR_CENTER, G::WHITE);
    });
    // The middle of the bounds is compared, since mirroring about the anchor must leave a centred
    // text where it was; rounding may move it by one.
    EXPECT_NEAR(Around().X + Around().Width / 2, 60, 1);
}

TEST_F(TextDrawing, OutlinesAndLayoutsShrinkTheSizeOfAFormatToo) {
    SetLanguage(Language::TARVEX_ENGLISH);
    const TextFormat format(u"20"), moved(u"20,+0.9");
    const int small = Draw(u"HHHH", G::ANCHOR_CENTER, nullptr, 20).Width;
    Draw([&](G& g) {
        g.SetColor(G::WHITE);
        // The outline is black on a black picture, so the bounds are those of the text alone and
        // can be compared with the plain drawing at size 20.
        g.DrawStringBold(&format, u"HHHH", 10, 10, G::BLACK);
    });
    EXPECT_NEAR(Around().Width, small, 1);
    const auto layOut = [&](const TextFormat& lf, float scale) {
        Draw([&](G& g) {
            g.Scale(scale);
            g.DrawString2(&lf, u"HHHH", 2, 2, G::kDefaultAnchor, G::WHITE);
        });
        return Around();
    };
    EXPECT_NEAR(layOut(format, 100).Width, small, 1);
    // The offset makes x 2.9, which must count as 2. At a scale of 400 a remaining 0.9 would shift
    // the text by more than three pixels and show up here.
    EXPECT_EQ(layOut(moved, 400), layOut(format, 400)) << "on whole units";
}

TEST_F(TextDrawing, ATextInAnImageWaitsUnencoded) {
    Language::Change([](Language::LanguageState& state) {
        const auto hindi = std::make_shared<Language::LanguagePack>();
        hindi->code = u"hi";
        state.pack = hindi;
    });
    const Text word = u"अच्छा";
    // Makes sure that encoding changes this word; otherwise the last check would hold whichever
    // form the image had stored.
    ASSERT_NE(Language::UnicodeToChanakya(word), word);
    const auto target = Make<Image>(host::gpu::CreateTarget(60, 40));
    G(target).DrawPlainString(word, 10, 10, G::kDefaultAnchor, G::WHITE);
    EXPECT_EQ(target->Tasks.texts.at(0).text, word);
}

TEST_F(TextDrawing, TellsWhereTextsAre) {
    Draw([](Graphics& g) {
        g.DrawString(u"りんご", 20, 30, Graphics::kDefaultAnchor, Graphics::WHITE);
        EXPECT_FALSE(TextPlaces::Touch(g, 0, 0, kWidth, kHeight)) << "nobody has asked";
        // Places are noted from here until the paint ends, so the text drawn above isn't found.
        TextPlaces::Begin();
        g.DrawString(u"りんご", 60, 30, Graphics::ANCHOR_RIGHT, Graphics::WHITE);
        // Right-aligned at 60, three letters of 12 cover x 24 to 60 and y 30 to 42. The area from
        // x 50 overlaps them; the one from x 60 shares just an edge, which doesn't count.
        EXPECT_TRUE(TextPlaces::Touch(g, 50, 32, 20, 4));
        EXPECT_FALSE(TextPlaces::Touch(g, 60, 32, 20, 4));
        EXPECT_FALSE(TextPlaces::Touch(g, 50, 10, 20, 4));
    });
    Draw([](Graphics&) { EXPECT_FALSE(TextPlaces::AreNoted()) << "in the next paint"; });
}

}  // namespace tarvex
