/*
 * Checks how a sprite sheet is read and what it answers, without drawing anything. Most tests
 * write lines of sprites to bytes with WriteSeb and load them, while two feed the reader hand-made
 * data in each of its two forms. From there they ask for sprites between keys, mirrored frames,
 * bounding rectangles and depth groups. The animation tests step the list of drawn sheets, which
 * is static and shared by all of them, so each must leave it settled for the next.
 */
#include "base/resources/Seb.h"

#include "base/io/Sealed.h"
#include "tests/support/PrintText.h"
#include "tools/pack/SebWriter.h"

#include <gtest/gtest.h>

namespace tarvex {

// GoogleTest finds this by argument-dependent lookup when a comparison fails, so it has to stand
// in the namespace of Sprite and not in the unnamed one below. The switch to hex would stick to
// the stream, hence the dec at the end.
void PrintTo(const Sprite& s, std::ostream* out) {
    *out << s.FrameNo << ": " << s.TexId << " at " << s.TransX << ',' << s.TransY << " part " << s.U << ','
         << s.V << ' ' << s.W << 'x' << s.H << (s.ReverseU ? " u" : "") << (s.ReverseV ? " v" : "")
         << " blend " << s.Blend << " color " << std::hex << s.Color << std::dec;
}

namespace {

constexpr int kRed = static_cast<int>(0xFFFF0000);

Ref<Seb> MakeSeb(int frames, const SebLines& lines, const std::vector<Rect>& pixelRects = {}) {
    return Make<Seb>(ByteView(WriteSeb(frames, lines, pixelRects)));
}

// A picture sprite that differs only in frame, place and width. Its height of 4 turns up in the
// rectangles expected below.
Sprite At(int frame, int x, int w = 4) {
    return {.FrameNo = frame, .TexId = 0, .W = w, .H = 4, .TransX = x};
}

TEST(Seb, ReadsAFile) {
    const std::uint8_t file[] = {0xFF, 0,    1, 0, 2, 0, 1, 0, 0,  0, 0,  0xFF, 0xF8,
                                 0xFF, 0xF0, 0, 0, 0, 0, 0, 0, 16, 0, 16, 0};
    const Seb seb{ByteView(file)};
    EXPECT_EQ(seb.GetLayersNum(), 1);
    EXPECT_EQ(seb.GetMaxFrame(), 2);
    EXPECT_EQ(seb.GetSprite(0, 0),
              (Sprite{.FrameNo = 0, .TexId = 0, .W = 16, .H = 16, .TransX = -8, .TransY = -16}));
    // The only key is on frame 0 and there is one line, so a later frame, a second line and a
    // negative frame all give an empty sprite. The rectangle of such a frame is empty too.
    EXPECT_FALSE(seb.GetSprite(1, 0));
    EXPECT_FALSE(seb.GetSprite(0, 1));
    EXPECT_FALSE(seb.GetSprite(-1, 0));
    EXPECT_EQ(seb.GetBRect(0), Rect(-8, -16, 16, 16));
    EXPECT_EQ(seb.GetBRect(1), Rect(0, 0, 0, 0));
    EXPECT_EQ(seb.GetBRect(), Rect(-8, -16, 16, 16));
}

TEST(Seb, ReadsTheOlderForm) {
    OutputStream out;
    // Each value is written as 16 bits. A shape has no field of its own for blending: the pair
    // 0x40FF, 0x1234 yields both the blend of 2 and the colour with its alpha.
    for (const int value : {1, 2,   2, 0,                                   // a line of 2 keys
                            0, -2,  0, 0, 10, 20, 1,    2, 0x40FF, 0x1234,  // a shape
                            1, 300, 5, 6, 7,  8,  -200, 9, 0,      1})      // a picture
        out.WriteNumber(static_cast<std::int16_t>(value));
    const Seb seb{out.View()};
    const Sprite shape = seb.GetSprite(0, 0);
    EXPECT_EQ(shape.Blend, 2);
    EXPECT_EQ(shape.Color, static_cast<int>(0x80FF1234));
    EXPECT_EQ(shape.GetRect(), Rect(1, 2, 10, 20));
    // The last two values of a picture are its mirrors, 0 and 1, so only ReverseV is set. It
    // carries no colour and gets -1.
    EXPECT_EQ(seb.GetSprite(1, 0), (Sprite{.FrameNo = 1,
                                           .TexId = 300,
                                           .U = 5,
                                           .V = 6,
                                           .W = 7,
                                           .H = 8,
                                           .TransX = -200,
                                           .TransY = 9,
                                           .ReverseV = true,
                                           .Color = -1}));
}

TEST(Seb, KeepsWhatTheWriterWrites) {
    // The first sprite has numbers too large for one byte, the second only small ones. The empty
    // line in the middle must keep its place, or the last one would move from 2 to 1.
    const SebLines lines = {
        {{.FrameNo = 0,
          .TexId = 300,
          .U = 1000,
          .V = 2,
          .W = 3,
          .H = 4,
          .TransX = 200,
          .TransY = -300,
          .ReverseU = true},
         {.FrameNo = 1,
          .TexId = 1,
          .U = 1,
          .V = 2,
          .W = 3,
          .H = 4,
          .ReverseV = true,
          .Blend = 1,
          .Color = 0x40123456}},
        {},
        {{.FrameNo = 0,
          .TexId = Sprite::TEXID_FRECT,
          .U = 1,
          .V = 2,
          .W = 50,
          .H = 60,
          .Blend = 3,
          .Color = kRed}},
    };
    const Ref<Seb> seb = MakeSeb(2, lines);
    EXPECT_EQ(seb->GetSprite(1, 0), lines[0][1]);
    EXPECT_EQ(seb->GetSprite(0, 0).GetRect(), lines[0][0].GetRect());
    EXPECT_EQ(seb->GetSprite(0, 2), lines[2][0]);
    EXPECT_FALSE(seb->GetSprite(0, 1));

    const Ref<Seb> opaque =
        MakeSeb(1, {{{.FrameNo = 0, .TexId = 0, .W = 1, .H = 1, .Blend = 1, .Color = kRed}}});
    EXPECT_EQ(opaque->GetSprite(0, 0).Blend, 0);  // fully opaque anyway
}

TEST(Seb, MovesBetweenKeys) {
    const struct {
        int from, to, frame, x;
    } rows[] = {{0, 10, 3, 7}, {10, 0, 3, 3}, {0, 10, 2, 5}, {0, 10, 0, 0}, {0, 10, 4, 10}};
    for (const auto& row : rows) {
        const Ref<Seb> seb = MakeSeb(8, {{At(2, row.from), At(6, row.to, 90)}});
        const Sprite sprite = seb->GetSprite(row.frame + 2, 0);
        EXPECT_EQ(sprite.TransX, row.x);
        EXPECT_EQ(sprite.FrameNo, row.frame + 2);
        // The second key is 90 wide, but until its frame comes the sprite has the width of the
        // first.
        if (row.frame < 4) {
            EXPECT_EQ(sprite.W, 4);
        }  // pictures keep their part
        // Nothing is shown before the first key or after the last, though the sheet has 8 frames.
        for (const int frame : {0, 1, 7})
            EXPECT_FALSE(seb->GetSprite(frame, 0)) << frame;
    }
    // Shapes do change size between keys: halfway from 10 to 30 is 20.
    const Ref<Seb> shape =
        MakeSeb(5, {{{.FrameNo = 0, .TexId = -2, .W = 10}, {.FrameNo = 4, .TexId = -2, .W = 30}}});
    EXPECT_EQ(shape->GetSprite(2, 0).W, 20);
}

TEST(Seb, Mirrors) {
    // An odd width is halved downwards when mirrored: both 4 and 5 give -2 - 2 * 2 = -6, and the
    // width itself stays.
    for (const int width : {4, 5}) {
        const Ref<Seb> seb = MakeSeb(1, {{At(0, 2, width)}});
        EXPECT_EQ(seb->GetSprite(10000, 0).TransX, -6);
        EXPECT_TRUE(seb->GetSprite(10000, 0).ReverseU);
        EXPECT_EQ(seb->GetBRect(10000), Rect(-6, 0, width, 4));

        // Works on a copy; the last check of the loop makes sure that the first sheet has not
        // moved.
        const Ref<Seb> mirrored = Make<Seb>(seb);
        mirrored->Reverse(true, true);
        EXPECT_EQ(mirrored->GetSprite(0, 0).TransX, -6);
        EXPECT_EQ(mirrored->GetSprite(0, 0).TransY, -4);
        // The mirror of the frame number and that of the sheet cancel out, so the sprite is back
        // at 2.
        EXPECT_EQ(mirrored->GetSprite(10000, 0).TransX, 2);
        EXPECT_EQ(mirrored->GetBRect(), Rect(-6, -4, width, 4));
        EXPECT_EQ(seb->GetSprite(0, 0).TransX, 2);
    }
}

TEST(Seb, KnowsItsRectangles) {
    // The second line holds marks of 99 by 99, which must not count in any rectangle. The wide
    // shape on frame 1 does count, though it is only 1 high.
    const Ref<Seb> seb = MakeSeb(
        4,
        {{At(0, 10), At(2, 20)},
         {{.FrameNo = 0, .TexId = -9, .W = 99, .H = 99}, {.FrameNo = 1, .TexId = -1, .W = 99, .H = 99}},
         {{.FrameNo = 1, .TexId = -3, .W = 300, .H = 1, .TransX = -300}}},
        {{1, 2, 3, 4}, {-5, 6, 7, 8}});
    EXPECT_EQ(seb->GetBRect(0), Rect(10, 0, 4, 4));
    // Halfway between its keys the picture is at 15 and ends at 19. With the shape starting at
    // -300 that makes 319.
    EXPECT_EQ(seb->GetBRect(1), Rect(-300, 0, 319, 4));
    EXPECT_EQ(seb->GetBRect(3), Rect(0, 0, 0, 0));
    EXPECT_EQ(seb->GetBRect(7), Rect(0, 0, 0, 0));
    EXPECT_EQ(seb->GetBRect(), Rect(-300, 0, 324, 4));
    EXPECT_EQ(seb->GetPixelRect(1), Rect(-5, 6, 7, 8));
    // Only two pixel rectangles are stored, so frame 2 falls back on its bounding rectangle.
    EXPECT_EQ(seb->GetPixelRect(2), seb->GetBRect(2));
    // Joins the stored rectangles with that of frame 2: from -5 to 24 across and 0 to 14 down. The
    // 300 pixels of frame 1 play no part, since it has a pixel rectangle of its own.
    EXPECT_EQ(seb->GetPixelRect(), Rect(-5, 0, 29, 14));

    EXPECT_FALSE(seb->CheckEmpty(0));
    EXPECT_TRUE(seb->CheckEmpty(3));
}

TEST(Seb, RefusesDamagedFiles) {
    const Bytes file = WriteSeb(3, {{At(0, 1), At(2, 5)}, {At(1, 7)}}, {{1, 2, 3, 4}});
    // Where the part with the pixel rectangles begins. It is optional, so a file cut exactly here
    // is whole, and this one length is left out of the loop.
    const std::size_t chunk = file.size() - 4 - 4 - 2 - 8;
    for (std::size_t size = 0; size < file.size(); size++) {
        if (size != chunk) {
            EXPECT_THROW(Seb{ByteView(file).first(size)}, EOFException) << size;
        }
    }
    const struct {
        std::size_t at;
        std::uint8_t value;
    } rows[] = {{0, 0xFE}, {1, 0x80}, {3, 0x80}, {5, 0x80}, {8, 9}};  // version, lines, frames, keys, order
    for (const auto& row : rows) {
        // A fresh copy each time, so that one wrong byte alone has to cause the refusal.
        Bytes damaged = file;
        damaged[row.at] = row.value;
        EXPECT_THROW(Seb{ByteView(damaged)}, IllegalFileException) << row.at;
    }
}

// --- Depth groups ------------------------------------------------------------------------------------------

Sprite Mark(int id, int y, int w, int h) {
    return {.FrameNo = 0, .TexId = id, .W = w, .H = h, .TransY = y};
}

TEST(SebDepth, MarksStartGroups) {
    const Ref<Seb> seb = MakeSeb(1, {{Mark(-1, 0, 0, 0)},
                                     {},
                                     {At(0, -8, 16)},
                                     {Mark(-9, 10, 6, 3)},
                                     {At(0, 0)},
                                     {Mark(-1, 0, 0, 0)},
                                     {At(0, 9)},
                                     {Mark(-9, 40, 0, 1)},
                                     {At(0, 0)},
                                     {Mark(-8, 5, 20, -10)},
                                     {At(0, 0)},
                                     {Mark(-9, 0, 0, 5)}});
    // Asks for a mirrored frame with depths doubled and a default of 7, which is why the first
    // group, without a depth of its own, gets 14.
    const auto groups = seb->GetDepthInfo(10000, 2, 7);
    ASSERT_EQ(groups.size(), 4u);
    const struct {
        int start, length, depth;
        bool isDefault;
        int x, y;
    } rows[] = {
        {2, 1, 14, true, 0, 0}, {4, 3, 6, false, 3, 12}, {8, 1, 80, false, 0, 40}, {10, 1, 0, true, 0, 0}};
    for (std::size_t i = 0; i < groups.size(); i++) {
        EXPECT_EQ(groups[i].start, rows[i].start) << i;
        EXPECT_EQ(groups[i].length, rows[i].length) << i;
        EXPECT_EQ(groups[i].depth, rows[i].depth) << i;
        EXPECT_EQ(groups[i].isDefaultDepth, rows[i].isDefault) << i;
        EXPECT_EQ(groups[i].x, rows[i].x) << i;
        EXPECT_EQ(groups[i].y, rows[i].y) << i;
    }
    // The picture spans 16 by 4 from -8 on, and the box is one larger each way. It is symmetric,
    // so the mirror doesn't show here.
    EXPECT_EQ(groups[0].GetBoundingRect(100, 200), Rect(92, 200, 17, 5));
    ASSERT_EQ(groups[3].depthLines.size(), 1u);
    // The scale applies to the vertical part of a depth line only; x2 is the width of the mark.
    EXPECT_EQ(groups[3].depthLines[0].x2, 20);
    EXPECT_EQ(groups[3].depthLines[0].y2, -10);  // twice 5 - 10

    // The second group has a depth of 3 before scaling, so 6 at twice and 12 at four times.
    EXPECT_EQ(seb->GetDepthInfo(0, 4)[1].depth, 12);  // kept, and scaled
    // The default of 7 from the first call still holds although this call gives none.
    EXPECT_EQ(seb->GetDepthInfo(0, 1)[0].depth, 7);
    EXPECT_TRUE(seb->GetDepthInfo(1, 1).empty());
    EXPECT_TRUE(seb->GetDepthInfo(-1, 1).empty());

    // Since a sheet keeps what its first call worked out, trying other defaults takes a copy that
    // has not been asked yet.
    const Ref<Seb> other = Make<Seb>(seb);
    EXPECT_TRUE(other->GetDepthInfo(0, 1, 0, 40)[2].isDefaultDepth);
}

TEST(SebDepth, BoxesFollowTheMirrors) {
    const Ref<Seb> seb = MakeSeb(1, {{At(0, 10, 19)}});
    seb->Reverse(true, false);
    // The box runs from 10 to 30 and is mirrored as a whole to -30 to -10. An odd width isn't
    // halved here as it is for a sprite.
    EXPECT_EQ(seb->GetDepthInfo(0, 1)[0].GetBoundingRect(0, 0), Rect(-30, 0, 20, 5));
}

// --- Animation ---------------------------------------------------------------------------------------------

TEST(SebAnimation, GoesOnWhileTheSheetIsDrawn) {
    const Temporarily automatic(Seb::AutoAnimation, true);
    // Stands for one frame of the game: first the sheets drawn last time step on and the list is
    // cleared, then the sheet is drawn. Only the first push in a frame is accepted, so drawing a
    // sheet twice doesn't animate it twice.
    const auto paint = [](Seb* seb) {
        Seb::ThisFrameRenderAnimation();
        Seb::ResetThisFrameRender();
        if (!seb) return -1;
        EXPECT_TRUE(seb->PushThisFrameRender());
        EXPECT_FALSE(seb->PushThisFrameRender());
        return seb->GetCurFrame();
    };
    Ref<Seb> seb = MakeSeb(3, {});
    for (const int frame : {0, 1, 2, 0, 1})
        EXPECT_EQ(paint(seb.Get()), frame);
    // A frame without the sheet breaks its run, so it starts over at 0 instead of going on with 2.
    paint(nullptr);
    EXPECT_EQ(paint(seb.Get()), 0);
    // The sheet is let go right after being drawn, and the next step has to cope with that.
    seb.Reset();
    paint(nullptr);
}

TEST(SebAnimation, IsTheCallersOtherwise) {
    const Ref<Seb> seb = MakeSeb(3, {});
    // Without AutoAnimation the sheet isn't listed, and only Frame moves it on, wrapping after the
    // third.
    EXPECT_FALSE(seb->PushThisFrameRender());
    for (const int frame : {1, 2, 0, 1}) {
        seb->Frame();
        EXPECT_EQ(seb->GetCurFrame(), frame);
    }
    seb->Dispose();
    // A disposed sheet has no frames, so there is nothing to step through or wrap by, and it must
    // stay at 0.
    seb->Frame();
    EXPECT_EQ(seb->GetCurFrame(), 0);
    EXPECT_EQ(seb->GetMaxFrame(), 0);
}

}  // namespace
}  // namespace tarvex
