/*
 * Draws sprite sheets into a test picture and checks what lands there, row by row and column by
 * column. Each test writes its lines of sprites to bytes in memory, loads them back as a Seb,
 * draws through a Graphics and compares text such as "20. 8r 8g" made from the pixels. SebDrawing
 * holds the helpers for building and reading. One fixture on top of it adds a package with an
 * image and sheets of coloured parts, another a sheet with two depth groups, drawn to a target
 * where depth decides what shows. Settings shared by all sheets, such as DepthMethod, are changed
 * only for the length of a test.
 */
#include "base/resources/ResourceManager.h"
#include "base/resources/Seb.h"
#include "tests/base/graphics/Picture.h"
#include "tools/pack/SebWriter.h"

namespace tarvex {

using G = Graphics;
using Wrap = Seb::WrapModes;

class SebDrawing : public PictureTest {
  protected:
    using Colors = std::vector<int>;

    // Goes through the file format, so whatever a test draws has been written by WriteSeb and
    // parsed by Seb first. The bytes are a temporary, so the view of them is good only while the
    // sheet is being made.
    static Ref<Seb> MakeSeb(int frames, const SebLines& lines) {
        return Make<Seb>(ByteView(WriteSeb(frames, lines)));
    }
    // A filled rectangle needs no image, so sheets of boxes can be drawn without a package. The
    // place is relative to the point of drawing and may be negative.
    static Sprite Box(int color, int x, int y, int w, int h) {
        return {.FrameNo = 0,
                .TexId = Sprite::TEXID_FRECT,
                .W = w,
                .H = h,
                .TransX = x,
                .TransY = y,
                .Color = color};
    }
    template <class Paint>
    void Draw(Paint paint) {
        // The qualified name is needed: this method hides the base one, which also takes the
        // output.
        PictureTest::Draw(Output::Screen, paint);
    }
    /// Where colours change along a row or a column, from a start to the edge of the picture.
    std::string Row(int y) const {
        return Runs(kWidth, [&](int x) { return At(x, y); });
    }
    std::string Column(int x) const {
        return Runs(kHeight, [&](int y) { return At(x, y); });
    }

  private:
    /// "20. 8r 12g": runs of each colour, the last black one left out.
    template <class Get>
    static std::string Runs(int size, Get get) {
        std::string text;
        // At the start of a pass to equals from, so the inner loop takes at least one pixel and
        // the outer one is sure to end.
        for (int from = 0, to = 0; from < size; from = to) {
            const int color = get(from);
            while (to < size && get(to) == color)
                to++;
            // Black is dropped only when its run touches the edge. Eight red pixels from 20 on in
            // a black row give "20. 8r", and a row that is black throughout gives an empty string.
            if (to < size || color != G::BLACK)
                text += (text.empty() ? "" : " ") + std::to_string(to - from) + Name(color);
        }
        return text;
    }
    static char Name(int color) {
        switch (color) {
            case G::BLACK:
                return '.';
            case G::RED:
                return 'r';
            case G::LIME:
                return 'g';
            case G::BLUE:
                return 'b';
            case G::WHITE:
                return 'w';
            case G::YELLOW:
                return 'y';
            // Blended or unexpected colours show up as '?', so a comparison of runs fails on them
            // instead of passing them over.
            default:
                return '?';
        }
    }
};

TEST_F(SebDrawing, DrawsImagesAsTheirRecordsSay) {
    // The expected rows below rely on the quarters being red and lime above, white and blue below.
    const std::vector<Ref<Image>> images = {MakeQuarters(16), MakeQuarters(32)};
    const auto draw = [&](const Sprite& sprite, const ImageMap* custom = nullptr) {
        const Ref<Seb> seb = MakeSeb(1, {{sprite}});
        Draw([&](G& g) { seb->DrawFrame(g, 20, 10, images, custom, 0); });
        // The sheet is drawn at y 10, so row 10 is the top of the picture and row 21, 11 pixels
        // down, lies in the lower half of its 16.
        return Row(10) + " | " + Row(21);
    };
    const Sprite plain{.FrameNo = 0, .TexId = 0, .W = 16, .H = 16};
    EXPECT_EQ(draw(plain), "20. 8r 8g | 20. 8w 8b");
    Sprite changed = plain;
    changed.ReverseU = true;
    EXPECT_EQ(draw(changed), "20. 8g 8r | 20. 8b 8w");
    changed.ReverseV = true;
    EXPECT_EQ(draw(changed), "20. 8b 8w | 20. 8g 8r");
    changed = plain;
    // Takes the right half of the image, lime over blue, and shifts it: 20 - 5 = 15, where the run
    // begins.
    changed.U = 8;
    changed.W = 8;
    changed.TransX = -5;
    EXPECT_EQ(draw(changed), "15. 8g | 15. 8b");
    // The list holds two images, so number 7 finds none and the sprite is left out without an
    // error.
    changed.TexId = 7;
    EXPECT_EQ(draw(changed), " | ");

    // A custom image takes the place of the listed one with the same number. The 16 by 16 part
    // fits inside the red quarter of the larger image, so both rows are plain red.
    ImageMap custom{{0, images[1]}};
    EXPECT_EQ(draw(plain, &custom), "20. 16r | 20. 16r");
    // A disposed custom image counts as absent, and the listed image is drawn again.
    custom[0] = MakeQuarters(8);
    custom[0]->Dispose();
    EXPECT_EQ(draw(plain, &custom), "20. 8r 8g | 20. 8w 8b");
}

TEST_F(SebDrawing, BlendsAndRestores) {
    // Paints a half-transparent blue box over red and returns the mixed colour. The ratio is the
    // opacity already set on the Graphics; 255 is taken to be its initial value, so it isn't set
    // then.
    const auto blend = [&](int kind, int alpha, int ratio) {
        Sprite sprite = Box(alpha << 24 | 0xFF, 0, 0, 10, 10);
        sprite.Blend = kind;
        const Ref<Seb> seb = MakeSeb(1, {{sprite}});
        Draw([&](G& g) {
            g.FillRect(0, 0, 20, 10, G::RED);
            if (ratio != 255) g.SetRenderMode(G::OP_REPL, ratio);
            seb->Draw(g, 0, 0, 0);
            // Drawing a blended sprite has to change the render mode, so both the operator and the
            // ratio must be back as they were, or whatever is drawn next would be blended too.
            EXPECT_EQ(g.GetRenderModeOperator(), G::OP_REPL);
            EXPECT_EQ(g.GetRenderModeSrcRatio(), ratio);
        });
        return G::GetColorElements(At(5, 5));
    };
    const struct {
        // Kind 0 ignores alpha. Kind 1 mixes: 128 of 255 blue leaves 127 red. With a ratio of 128
        // as well, the two multiply to about 64, leaving 191 red. Kind 2 adds, so red stays full.
        // Kind 3 subtracts, so blue stops at 0 and red is untouched.
        int kind, alpha, ratio, r, b;
    } rows[] = {{0, 128, 255, 0, 255},
                {1, 128, 255, 127, 128},
                {1, 128, 128, 191, 64},
                {2, 128, 255, 255, 128},
                {3, 128, 255, 255, 0}};
    for (const auto& row : rows) {
        const G::ARGB color = blend(row.kind, row.alpha, row.ratio);
        // The tolerance of 2 leaves room for rounding in the blending.
        EXPECT_NEAR(color.R, row.r, 2) << row.kind;
        EXPECT_NEAR(color.B, row.b, 2) << row.kind;
    }
}

TEST_F(SebDrawing, WrapsFramesAndMirrorsMarkedOnes) {
    SebLines lines(1);
    for (int frame = 0; frame < 4; frame++) {
        // Only frame 1 is red, and each frame has its own place, so a run tells both which frame
        // was drawn and where.
        lines[0].push_back(Box(frame == 1 ? G::RED : G::BLUE, 10 * frame, 0, 10, 10));
        lines[0].back().FrameNo = frame;
    }
    const Ref<Seb> seb = MakeSeb(4, lines);
    const auto draw = [&](int frame) {
        Draw([&](G& g) { seb->Draw(g, 50, 0, frame); });
        return Row(5);
    };
    // Frame 5 of 4 wraps to 1, whose box starts at 50 + 10.
    EXPECT_EQ(draw(5), "60. 10r");
    // Adding 10000 asks for the mirrored frame. 10005 is frame 1 again, and its box from 10 to 20
    // turns into -20 to -10, so it starts at 30.
    EXPECT_EQ(draw(10005), "30. 10r");
    // A negative frame draws nothing rather than wrapping, and neither does a disposed sheet.
    EXPECT_EQ(draw(-1), "");
    seb->Dispose();
    EXPECT_EQ(draw(0), "");
}

TEST_F(SebDrawing, IsPlacedByAnAnchor) {
    // The blue pixel lies on the second line at the top left corner of the red box. It doesn't
    // widen the frame, so the anchors work with a 16 by 16 box.
    const Ref<Seb> seb = MakeSeb(1, {{Box(G::RED, -8, -16, 16, 16)}, {Box(G::BLUE, -8, -16, 1, 1)}});
    const struct {
        int anchor;
        // Without an anchor the sprite keeps its own offsets, 50 - 8 = 42 and 40 - 16 = 24. With
        // one, the offsets no longer matter: centred gives 50 - 8 and 40 - 8, right and bottom
        // give 50 - 16 and 40 - 16.
        const char *row, *column;
    } rows[] = {{0, "42. 16r", "24. 16r"},
                {G::ANCHOR_CENTER | G::ANCHOR_MIDDLE, "42. 16r", "32. 16r"},
                {G::ANCHOR_LEFT | G::ANCHOR_TOP, "50. 16r", "40. 16r"},
                {G::ANCHOR_RIGHT | G::ANCHOR_BOTTOM, "34. 16r", "24. 16r"}};
    for (const auto& row : rows) {
        Draw([&](G& g) { seb->DrawAnchor(g, 50, 40, 0, 0, row.anchor); });
        // Row 39 and column 49 lie just before the anchor point, which is inside the box unless it
        // hangs from its top or left. Adding the flag itself moves the sample past the point in
        // that case.
        EXPECT_EQ(Row(39 + (row.anchor & G::ANCHOR_TOP)), row.row) << row.anchor;
        EXPECT_EQ(Column(49 + (row.anchor & G::ANCHOR_LEFT)), row.column) << row.anchor;
    }
    Draw([&](G& g) { seb->Draw(g, 50, 40, 0); });
    EXPECT_EQ(Column(49), "24. 16r");
}

// --- In other sizes ----------------------------------------------------------------------------------------

class SebSizes : public SebDrawing {
  protected:
    SebSizes() {
        package_.img = {MakeQuarters(16)};
        seb_ = MakeSeb(1, {{{.FrameNo = 0, .TexId = 0, .W = 16, .H = 16}}});
        // Methods that are given no images look them up in the sheet's package. package_ is
        // declared before seb_ and so is destroyed after it.
        seb_->Resource = &package_;
    }

    /// Parts of a bar or a box, as frames or as lines of one frame.
    static Ref<Seb> MakeParts(bool asLines, const std::vector<Rect>& rects) {
        // With nine parts the colours start over at the sixth, which gives red, lime, blue, then
        // yellow, white, red, then lime, blue, yellow.
        constexpr int kColors[] = {G::RED, G::LIME, G::BLUE, G::YELLOW, G::WHITE};
        SebLines lines;
        for (std::size_t i = 0; i < rects.size(); i++) {
            Sprite part = Box(kColors[i % 5], rects[i].X, rects[i].Y, rects[i].Width, rects[i].Height);
            // As lines, each part gets a line of its own and stays on frame 0. As frames, all
            // share the first line and are told apart by FrameNo, which rises as the keys of a
            // line must.
            if (asLines || i == 0) lines.emplace_back();
            if (!asLines) part.FrameNo = static_cast<int>(i);
            lines.back().push_back(part);
        }
        return MakeSeb(9, lines);
    }

    ResourceManager package_;
    Ref<Seb> seb_;
};

TEST_F(SebSizes, FillAnAreaByWrapModes) {
    const struct {
        float width;
        Wrap wrap;
        // The tile is 16 wide. Repeat cuts the last tile, Scale stretches, Clamp draws on with the
        // edge colour. Magnify stretches only upwards: at 10 it cuts to "8r 2g" where Scale
        // squeezes to "5r 5g". Ratio takes the width as percent, so 150 makes 24. A width of -1
        // means the tile's own, and 0 draws nothing.
        const char* row;
    } rows[] = {{40, Wrap::Repeat, "10. 8r 8g 8r 8g 8r"},
                {40, Wrap::Scale, "10. 20r 20g"},
                {40, Wrap::Magnify, "10. 20r 20g"},
                {40, Wrap::Clamp, "10. 8r 32g"},
                {150, Wrap::Ratio, "10. 12r 12g"},
                {10, Wrap::Magnify, "10. 8r 2g"},
                {10, Wrap::Scale, "10. 5r 5g"},
                {-1, Wrap::Scale, "10. 8r 8g"},
                {0, Wrap::Repeat, ""}};
    for (const auto& row : rows) {
        Draw([&](G& g) { seb_->DrawRect(g, 10, 0, row.width, 16, 0, row.wrap, Wrap::Repeat); });
        EXPECT_EQ(Row(4), row.row) << row.width << ' ' << static_cast<int>(row.wrap);
    }
    // Clamped both ways, the last row and column run on: row 28 repeats the white and blue bottom
    // edge, and column 30 the lime and blue right edge.
    Draw([&](G& g) { seb_->DrawRect(g, 0, 0, 40, 30, 0, Wrap::Clamp, Wrap::Clamp); });
    EXPECT_EQ(Row(28), "8w 32b");
    EXPECT_EQ(Column(30), "8g 22b");

    // Both sizes are percent: 250 makes 40 pixels of repeated tiles and 50 makes 8. The height is
    // cut and not squeezed, so only the red upper half shows in column 12.
    Draw([&](G& g) { seb_->DrawRatio(g, 10, 0, 250, 50, 0); });
    EXPECT_EQ(Row(4), "10. 8r 8g 8r 8g 8r");
    EXPECT_EQ(Column(12), "8r");
    Draw([&](G& g) {
        seb_->DrawRatio(g, 10, 0, 0, 50, 0);
        seb_->DrawRepeat(g, 10, 0, 10, 10, 3);  // no such frame
        // A tile without width could never fill an area by repetition, so it has to be turned
        // away.
        MakeSeb(1, {{Box(G::RED, 0, 0, 0, 5)}})->DrawRepeat(g, 10, 0, 10, 10, 0);
    });
    EXPECT_EQ(Count(), 0);
}

TEST_F(SebSizes, BarsFitAnyLength) {
    for (const bool asLines : {false, true}) {
        // The middle part is 5 by 5 while the ends are 8 by 8, so the tests can tell which of them
        // sets a size.
        const Ref<Seb> inside = MakeParts(asLines, {{0, 0, 8, 8}, {0, 0, 5, 5}, {0, 0, 8, 8}});
        const auto draw = [&](Seb& seb, float length, bool vertical, float thickness = 0) {
            Draw([&](G& g) {
                // A thickness of 0 stands here for the methods that take none, and is never passed
                // on.
                if (vertical && thickness != 0) {
                    asLines ? seb.DrawVerticalRectLayer(g, 20, 20, thickness, length, 0, 0)
                            : seb.DrawVerticalRect(g, 20, 20, thickness, length, 0);
                } else if (vertical) {
                    asLines ? seb.DrawVerticalLayer(g, 20, 20, length, 0, 0)
                            : seb.DrawVertical(g, 20, 20, length, 0);
                } else if (thickness != 0) {
                    asLines ? seb.DrawHorizontalRectLayer(g, 20, 20, length, thickness, 0, 0)
                            : seb.DrawHorizontalRect(g, 20, 20, length, thickness, 0);
                } else {
                    asLines ? seb.DrawHorizontalLayer(g, 20, 20, length, 0, 0)
                            : seb.DrawHorizontal(g, 20, 20, length, 0);
                }
            });
            return vertical ? Column(20) : Row(20);
        };
        for (const bool vertical : {false, true}) {
            SCOPED_TRACE(std::string(asLines ? "lines" : "frames") +
                         (vertical ? ", vertical" : ", horizontal"));
            // The ends take 16 of the 43, and the middle repeats over the other 27 with its last
            // tile cut.
            EXPECT_EQ(draw(*inside, 43, vertical), "20. 8r 27g 8b");
            // The ends are never shortened: a length of 3 still gives 16 pixels, with no middle.
            EXPECT_EQ(draw(*inside, 3, vertical), "20. 8r 8b");
            EXPECT_EQ(draw(*inside, 43, vertical, 12), "20. 8r 27g 8b");
            // Crosses the bar 10 pixels in, beyond the start part, so it measures the middle at
            // the given thickness.
            EXPECT_EQ(vertical ? Row(30) : Column(30), "20. 12g");
            EXPECT_EQ(draw(*inside, 43, vertical, -1), "20. 8r 27g 8b");
            // A negative thickness takes that of the middle part: the start is 8 thick by itself
            // but shows only 5.
            EXPECT_EQ(vertical ? Row(22) : Column(22), "20. 5r");
            // A start that reaches before its origin hangs outside, and so does the end.
            const Rect before = vertical ? Rect(0, -8, 8, 8) : Rect(-8, 0, 8, 8);
            const Ref<Seb> outside = MakeParts(asLines, {before, {0, 0, 5, 5}, {0, 0, 8, 8}});
            // The start now lies before the point of drawing, at 12, so the middle gets the whole
            // length of 30 and the end follows from 50 on.
            EXPECT_EQ(draw(*outside, 30, vertical), "12. 8r 30g 8b");
        }
    }
}

TEST_F(SebSizes, BoxesFitAnySize) {
    for (const bool asLines : {false, true}) {
        SCOPED_TRACE(asLines ? "lines" : "frames");
        // Lines have their places in the smallest box.
        const auto part = [&](int column, int row) {
            return asLines ? Rect(column * 6, row * 6, 6, 6) : Rect(0, 0, 6, 6);
        };
        std::vector<Rect> parts;
        for (int row = 0; row < 3; row++) {
            for (int column = 0; column < 3; column++)
                parts.push_back(part(column, row));
        }
        const Ref<Seb> seb = MakeParts(asLines, parts);
        const auto draw = [&](float width, float height) {
            Draw([&](G& g) {
                asLines ? seb->DrawRectLayer(g, 10, 10, width, height, 0, 0)
                        : seb->DrawRect(g, 10, 10, width, height, 0);
            });
        };
        draw(50, 40);
        // The three rows sampled cross the top, middle and bottom bands. Corners keep their 6
        // pixels, edges and centre fill what is left: 50 - 12 = 38.
        EXPECT_EQ(Row(12), "10. 6r 38g 6b");
        EXPECT_EQ(Row(30), "10. 6y 38w 6r");
        EXPECT_EQ(Row(48), "10. 6g 38b 6y");
        EXPECT_EQ(Count(), 50 * 40);
        draw(1, 40);  // no room between the corners
        EXPECT_EQ(Row(30), "10. 6y 6r");
        // The corners need 12 pixels, so a box asked to be 1 wide becomes 12 wide, while its
        // height stays as given.
        EXPECT_EQ(Count(), 12 * 40);
        draw(1, 1);
        EXPECT_EQ(Count(), 12 * 12);
    }
}

TEST_F(SebSizes, FramesHangAroundTheBox) {
    // Each part is placed from its own corner or edge of the box. Those above and to the left
    // reach back by 6, those below and to the right start at the far edge.
    const std::vector<Rect> parts = {{-6, -6, 6, 6}, {0, -6, 6, 6}, {0, -6, 6, 6},
                                     {-6, 0, 6, 6},  {0, 0, 6, 6},  {0, 0, 6, 6},
                                     {-6, 0, 6, 6},  {0, 0, 6, 6},  {0, 0, 6, 6}};
    for (const bool asLines : {false, true}) {
        SCOPED_TRACE(asLines ? "lines" : "frames");
        const Ref<Seb> seb = MakeParts(asLines, parts);
        Draw([&](G& g) {
            asLines ? seb->DrawRectLayer(g, 10, 10, 50, 40, 0, 0) : seb->DrawRect(g, 10, 10, 50, 40, 0);
        });
        EXPECT_EQ(Row(6), "4. 6r 50g 6b");
        EXPECT_EQ(Row(30), "4. 6y 50w 6r");
        EXPECT_EQ(Row(52), "4. 6g 50b 6y");
        // The centre keeps the full 50 by 40, and the border adds 6 on each side: 62 by 52.
        EXPECT_EQ(Count(), 62 * 52);
    }
}

TEST_F(SebSizes, AreScaledAsOneThing) {
    const Ref<Seb> seb = MakeParts(false, std::vector<Rect>(9, {0, 0, 4, 4}));
    Draw([&](G& g) {
        // The matrix scales sizes but not the point of drawing: the box still starts at 10 and is
        // 2 * 20 = 40 wide. Its 4 pixel corners become 8, and the middle is 2 * 12 = 24, with no
        // gaps between the parts.
        g.PushMatrix(Matrix::Scale(2, 2));
        seb->DrawRect(g, 10, 10, 20, 12, 0);
        seb_->DrawRepeat(g, 60, 10, 24, 16, 0);
        seb_->Draw(g, 60, 45, 0);
        g.PopMatrix();
    });
    EXPECT_EQ(Row(14), "10. 8r 24g 8b 10. 16r 16g 16r");
    EXPECT_EQ(Row(22), "10. 8y 24w 8r 10. 16r 16g 16r");
    EXPECT_EQ(Row(50), "60. 16r 16g");
}

// --- By depth ----------------------------------------------------------------------------------------------

class SebRendering : public SebDrawing {
  protected:
    /// Red, then blue over it, but of a smaller depth.
    const Ref<Seb> seb_ = MakeSeb(1, {{{.FrameNo = 0, .TexId = Sprite::TEXID_HIDERECT, .W = 0, .H = 10}},
                                      {Box(G::RED, 0, 0, 10, 10)},
                                      {{.FrameNo = 0, .TexId = Sprite::TEXID_HIDERECT, .W = 0, .H = 5}},
                                      {Box(G::BLUE, 5, 0, 10, 10)}});

    template <class Paint>
    std::string Sort(Paint paint) {
        // Uses the target output, where depth decides what is in front. Row 5 crosses both boxes
        // of the sheet.
        PictureTest::Draw(Output::Target, paint);
        return Row(5);
    }
};

TEST_F(SebRendering, GreaterDepthsLieInFront) {
    // Draw goes by the order of the lines, so blue covers red. Render goes by depth, so red stays
    // in front.
    EXPECT_EQ(Sort([&](G& g) { seb_->Draw(g, 0, 0, 0); }), "5r 10b");
    EXPECT_EQ(Sort([&](G& g) { seb_->Render(g, {0, 0}, 0); }), "10r 5b");
    // White is painted after the sheet, so only a greater depth can keep a part of the sheet
    // visible over it.
    const auto between = [&](G& g) {
        g.SetDepth(107);
        g.FillRect(0, 0, 20, 20, G::WHITE);
    };
    const PointF raised(0, 20, 20);
    // The third coordinate lifts the picture, 20 - 20 = 0, so it still crosses row 5. Red comes
    // out above 107 and blue below, so white hides blue alone.
    EXPECT_EQ(Sort([&](G& g) { seb_->Render(g, raised, 100, 0), between(g); }), "10r 10w");
    // Without a given depth it follows from the position, which at y 20 stays far below 107.
    EXPECT_EQ(Sort([&](G& g) { seb_->Render(g, raised, 0), between(g); }), "20w");
    EXPECT_EQ(Sort([&](G& g) {
                  seb_->RenderAnchor(g, {0, 0}, 100, 0, G::ANCHOR_LEFT), between(g);
              }),
              "10r 10w");
    EXPECT_EQ(Sort([&](G& g) { seb_->RenderLayer(g, {0, 0}, 110, 0, 3), between(g); }), "5w 10b 5w");
}

TEST_F(SebRendering, ADepthMethodPlacesTheGroups) {
    // The other way round: the farther down, the farther behind.
    const Temporarily method(Seb::DepthMethod, [](float, float y) { return 500 - y; });
    EXPECT_EQ(Sort([&](G& g) { seb_->Render(g, {0, 0}, 0); }), "5r 10b");
    const auto between = [&](G& g) {
        g.SetDepth(94);
        g.FillRect(0, 0, 20, 20, G::WHITE);
    };
    // White at 94 falls between the groups, with blue before it and red behind.
    EXPECT_EQ(Sort([&](G& g) { seb_->Render(g, {0, 0}, 100, 0), between(g); }), "5w 10b 5w");
}

TEST_F(SebRendering, PackagesDrawTheirSheetsByIndex) {
    ResourceManager package;
    package.seb = {nullptr, seb_};
    // Their depths are the sheet's own, whatever the method says.
    const Temporarily method(Seb::DepthMethod, [](float, float y) { return 500 - y; });
    EXPECT_EQ(Sort([&](G& g) { package.RenderSeb(g, 0, 0, 100, 1, 0); }), "10r 5b");
    // The sheet is 15 wide, so hanging it by its right edge at 20 starts it at 5.
    EXPECT_EQ(Sort([&](G& g) { package.RenderSebAnchor(g, 20, 0, 100, 1, 0, G::ANCHOR_RIGHT); }),
              "5. 10r 5b");
    EXPECT_EQ(Sort([&](G& g) { package.DrawSeb(g, 0, 0, 1, 3, 1); }), "10r");
    Draw([&](G& g) {
        // An empty place in the package and an index past its end are told apart by the exception.
        EXPECT_THROW(package.DrawSeb(g, 0, 0, 0), port::NullReferenceException);
        EXPECT_THROW(package.DrawSeb(g, 0, 0, 2), port::IndexOutOfRangeException);
    });
}

TEST_F(SebDrawing, TakesALiteralZeroForALineOrAFrame) {
    const Ref<Seb> seb = MakeSeb(1, {{Box(G::RED, 0, 0, 4, 1)}, {Box(G::BLUE, 4, 0, 4, 1)}});
    const std::vector<Ref<Image>> images;
    Draw([&](G& g) { seb->Draw(g, 0, 0, images, 0); });
    EXPECT_EQ(Row(0), "4r");
    // Were the 0 a null map, -1 would be the frame and nothing would show. It is the frame
    // instead, and -1 stands for all lines.
    Draw([&](G& g) { seb->DrawFrame(g, 0, 0, images, 0, -1); });
    EXPECT_EQ(Row(0), "4r 4b");
}

TEST_F(SebDrawing, APackageAnchorsTheFrameThatASheetBeginsAnewWith) {
    const Temporarily automatic(Seb::AutoAnimation, true);
    const auto nextFrame = [] {
        Seb::ThisFrameRenderAnimation();
        Seb::ResetThisFrameRender();
    };
    ResourceManager package;
    Sprite moved = Box(G::RED, 20, 0, 4, 4);
    moved.FrameNo = 1;
    package.seb.push_back(MakeSeb(2, {{Box(G::RED, 0, 0, 4, 4), moved}}));
    // The first pass leaves the sheet at frame 1. The second doesn't draw it, so the third begins
    // again at frame 0. An anchor still taken from frame 1, whose box starts at 20, would put the
    // box at 30 instead of 50.
    for (const bool isSeen : {true, false, true}) {
        if (isSeen) {
            Draw([&](G& g) { package.DrawSebAnchor(g, 50, 0, 0, G::ANCHOR_LEFT); });
            EXPECT_EQ(Row(0), "50. 4r");
        }
        nextFrame();
    }
    // Ends one more frame without drawing, so that the sheet's run is over before its package
    // goes.
    nextFrame();
}

TEST_F(SebDrawing, APackageAnchorsBothAxesAtTheFramesEdge) {
    ResourceManager package;
    package.seb.push_back(MakeSeb(1, {{Box(G::RED, -8, -16, 16, 16)}}));
    // Only the vertical side is named, yet the horizontal one is anchored too, at the left edge:
    // the box starts at -8, so it moves by 8. Its bottom is at 0 already.
    EXPECT_EQ(package.GetSebAnchorPosition(0, 0, 0, 0, G::ANCHOR_BOTTOM), PointF(8, 0));
    Draw([&](G& g) { package.DrawSebAnchor(g, 50, 40, 0, 0, G::ANCHOR_BOTTOM); });
    EXPECT_EQ(Row(39), "50. 16r");
    Draw([&](G& g) { package.RenderSebAnchor(g, 50, 40, 0, 0, 0, G::ANCHOR_BOTTOM); });
    EXPECT_EQ(Row(39), "50. 16r");
}

}  // namespace tarvex
