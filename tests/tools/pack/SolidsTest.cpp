/*
 * Draws solid models from text and checks where they stand, how they are lit and where mistakes
 * are reported. Draw writes the models to a file and runs one generator on them, and Frame cuts a
 * frame's sprite out of the resulting sheet and moves it to its offset. The expected areas and
 * points are therefore measured from the sheet's point, not from the corner of the image.
 */
#include "host/Files.h"
#include "tests/support/TempFolder.h"
#include "tools/pack/solids/Sheets.h"

#include <gmock/gmock.h>

namespace pack::solids {
namespace {

class SolidsTest : public testing::Test {
  protected:
    Drawing Draw(Generator generator, const std::string& models, const std::string& words) {
        host::files::Write((folder_.Path() / "art/solids/test.txt").string(), models);
        Sources sources(folder_.Path());
        Studio studio(sources);
        return generator(studio, {ParseLine("chip.txt", 7, words)});
    }
    /// Where the game would draw it, from the sheet's point.
    static Picture Frame(const Drawing& sheet, std::size_t frame) {
        // Only the first layer is looked at.
        const tarvex::Sprite& sprite = sheet.layers.at(0).at(frame);
        Picture picture = sheet.image.Cut({sprite.U, sprite.V, sprite.W, sprite.H});
        picture.MoveTo(sprite.TransX, sprite.TransY);
        return sprite.ReverseU ? picture.Mirrored() : picture;
    }
    static host::Pixel Tone(Ramp ramp, int tone) { return Ink(ramp, tone).ToPixel(); }

    support::TempFolder folder_;
};

TEST_F(SolidsTest, GroundFillsItsChipAndJoinsWithoutGapOrOverlap) {
    const Picture tile =
        Frame(Draw(DrawSheet, "model tile flat\nbox 0 0 -1 30 30 1 lime\n", "plain tile"), 0);
    EXPECT_EQ(tile.Bounds(), (Area{0, 0, 60, 29}));
    // Neighbouring tiles lie 30 across and 15 up or down. Counting the tile together with its four
    // neighbours must give exactly one solid pixel at each place: 0 would be a gap, 2 an overlap.
    tile.ForEach([&](int x, int y, host::Pixel pixel) {
        int covered = pixel.a > 0;
        for (const auto& [dx, dy] : {std::pair(30, 15), {-30, 15}, {30, -15}, {-30, -15}})
            covered += tile.Get(x + dx, y + dy).a > 0;
        ASSERT_EQ(covered, 1) << x << "," << y;
    });
}

TEST_F(SolidsTest, ALargeModelStandsOnItsLowestCellWhicheverWayItFaces) {
    // The second cell is painted blue on top, so the colour found at the front tells which end
    // lies lowest.
    const std::string slab = "model slab cells:1,2 flat\nbox 0 0 -1 30 60 1 red\npaint 0 30 0 30 30 1 blue\n";
    const struct {
        const char* words;
        int left;
        Ramp lowest;
    } cases[] = {{"plain slab", 0, Ramp::Blue},         {"plain slab dir:1", -30, Ramp::Blue},
                 {"plain slab dir:0", 0, Ramp::Red},    {"plain slab dir:3", -30, Ramp::Red},
                 {"plain slab turn:1", -30, Ramp::Red}, {"plain slab turn:3", -30, Ramp::Blue}};
    for (const auto& c : cases) {
        const Picture picture = Frame(Draw(DrawSheet, slab, c.words), 0);
        // Cells of 30 by 30 give a tile 60 by 29. For 30 by 60 that grows to 30 + 60 = 90 across
        // and (30 + 60) / 2 - 1 = 44 down, in whichever direction the slab lies.
        EXPECT_EQ(picture.Bounds(), (Area{c.left, -15, 90, 44})) << c.words;
        // The middle of a tile at 0,0, thus of the lowest cell.
        EXPECT_EQ(picture.Get(30, 14), Tone(c.lowest, 3)) << c.words;
    }
}

TEST_F(SolidsTest, ABoxIsLitFromTheLeftAndShinesOnlyWhereItHasPanes) {
    const Drawing sheet =
        Draw(DrawSheet, "model hut\nbox 0 0 0 30 30 20 red\npaint 2 29 2 4 1 4 sky pane\n", "plain hut lit");
    const Picture day = Frame(sheet, 0), lamps = Frame(sheet, 1);
    // The top, 20 above the ground: 14 - 20 = -6. The next two points lie on the left and the
    // right wall.
    EXPECT_EQ(day.Get(30, -6), Tone(Ramp::Red, 4));
    EXPECT_EQ(day.Get(20, 14), Tone(Ramp::Red, 3));
    EXPECT_EQ(day.Get(40, 14), Tone(Ramp::Red, 2));
    // Only the pane is left in this frame, and it is 4 wide.
    EXPECT_EQ(lamps.Width(), 4);
    EXPECT_EQ(lamps.Get(4, 12).r, 255);
}

TEST_F(SolidsTest, TheRowsOfAShelfAddUpToTheFullOne) {
    // With v:1 the alternative 2|3 means row 3, so row 2 stays bare and its frame must be empty.
    const std::string rack =
        "grid can\n33\n33\n\nmodel rack\nbox 0 0 0 30 3 20 ink\n"
        "stamp can 6 5 12 red n:4,7,0,0 row:1\nstamp can 6 9 4 lime n:4,7,0,0 row:2|3\n";
    const Drawing sheet = Draw(DrawSheet, rack, "shelf rack v:1");
    ASSERT_EQ(sheet.frames, 8);
    EXPECT_TRUE(Frame(sheet, 2).IsEmpty());
    const Picture full = Frame(Draw(DrawSheet, rack, "plain rack v:1 dir:1"), 0);
    // Cut to the bounds of the full shelf, so that there is room for the goods and both pictures
    // have the same area.
    Picture sum = Frame(sheet, 0).Cut(full.Bounds());
    EXPECT_FALSE(sum.HasSameCells(full));
    Put(sum, Frame(sheet, 1));
    Put(sum, Frame(sheet, 3));
    EXPECT_TRUE(sum.HasSameCells(full));
}

TEST_F(SolidsTest, ASheetFindsItsPiecesInTheImageOfEveryVariant) {
    // Variant 1 changes the wall's colour and also its depth, from 30 to 20. The place of a piece
    // in the image mustn't depend on that, because one sheet serves both variants.
    const std::string walls =
        "colour brand red|blue\nmodel wall flat\nbox 0 0 -1 30|20 30 1 $brand\nmodel mat flat\nbox 0 0 -1 30 "
        "30 1 lime\n"
        "cutting walls 0,0,60,29\nfloor 0 mat\nwall 0 wall\n";
    Drawing sheet = Draw(DrawCut, walls, "walls sheet:wall image:100");
    EXPECT_EQ(sheet.layers.at(0).at(0).TexId, 100);
    // Keeps the sprites made for variant 0 and puts the image of variant 1 beneath them.
    sheet.image = Draw(DrawCut, walls, "walls v:1").image;
    EXPECT_EQ(Frame(sheet, 0).Get(30, 10), Tone(Ramp::Blue, 3));
}

TEST_F(SolidsTest, TellsWhereAMistakeIs) {
    const std::pair<const char*, const char*> cases[] = {
        {"model other\n", "chip.txt:7: there is no model \"thing\""},
        {"model thing\nbox 0 0 0 1 1\n", "test.txt:2:"},
        {"model thing\nbox 0 0 0 1 0 1 red\n", "test.txt:2: a solid needs a width"},
        {"model thing\nbox 0 0 0 1 1 1 $1\n", "test.txt:2:"},
        {"model thing\n\nbox 0 0 0 1 1 1 red tex:fur\n", "test.txt:3: there is no pattern \"fur\""},
        {"model thing\nstamp can 0 0 0 red\n", "test.txt:2: there is no grid \"can\""},
        {"model thing\nuse thing 0 0 0\n", "test.txt:1: this model uses itself"},
    };
    for (const auto& c : cases)
        EXPECT_THAT([&] { Draw(DrawSheet, c.first, "plain thing"); },
                    testing::ThrowsMessage<std::exception>(testing::HasSubstr(c.second)));
}

}  // namespace
}  // namespace pack::solids
