/*
 * Paints small pictures from text instructions and compares them, by pixels, size or message, with
 * what those instructions should give. A test writes grids, pictures, people or manifest lines
 * into a temporary folder, and Make then runs one instruction against that folder. Spell turns the
 * result into a short string, so that an expected picture can be read in the test itself. The last
 * test goes further and puts figures together from sprites and shared images, to compare two ways
 * of drawing the same person.
 */
#include "host/Files.h"
#include "tests/support/TempFolder.h"
#include "tools/pack/Generators.h"
#include "tools/pack/paint/PixelEmoji.h"
#include "tools/pack/people/People.h"

#include <gtest/gtest.h>

namespace pack {
namespace {

class PicturesTest : public testing::Test {
  protected:
    void Write(const std::string& name, std::string_view text) {
        host::files::Write((folder_.Path() / name).string(), text);
    }
    /// "paint box red"
    Drawing Make(std::string_view words, int width = 0, int height = 0, int frame = 0) {
        // Made anew for each call, so that a file which the test has replaced since the last call
        // is read again.
        Sources sources(folder_.Path().string());
        Studio studio(sources);
        // A mistake in the words themselves is placed at this name and number, as in "manifest:7:
        // there is no picture".
        Line line = ParseLine("manifest", 7, words);
        const Generator generator = NeedGenerator(line, line.words[0]);
        line.words.erase(line.words.begin());
        return generator(studio, {line, {}, width, height, frame});
    }
    /// The tone of each pixel, row by row; blue ones as letters.
    static std::string Spell(const Picture& picture) {
        std::string text;
        picture.ForEach([&](int x, int y, host::Pixel pixel) {
            // A space goes before the first pixel of a row, except the top one. This needs ForEach
            // to go row by row, from left to right.
            if (x == picture.Bounds().x && y != picture.Bounds().y) text += ' ';
            const Ink ink = NearestInk(pixel);
            // The tone is an index into six characters, so it must lie from 0 to 5: a blue pixel
            // of tone 3 gives c, a red one gives 3.
            text += pixel.a == 0 ? '.' : (ink.ramp == Ramp::Blue ? "oabcde" : "012345")[ink.tone];
        });
        return text;
    }

  private:
    support::TempFolder folder_;
};

TEST_F(PicturesTest, MarksLieWhereTheyAreTold) {
    // The numbers after @ name the column and the row that repeat when a grid grows. At width 4,
    // column 1 of plate is doubled, so 010 becomes 0110 and 232 becomes 2332, while its height of
    // 3 fits already.
    Write("art/pictures/all.txt",
          "grid plate@1,1 dot\n010 4\n232\n454\n\n"
          "picture corner red\n  box $1 in:0,0,1,1\n"
          "picture pair 2x1\n  box red in:0,0,1,1\n  box blue in:1,0,1,1\n");
    // The drawing is 4 by 3, hence three groups of four. In 100%-1,1f the column is 4 - 1 = 3 and
    // the row is 1 times frame 2. With wrap, 5,-1 comes round to column 1 of row 2. A foot at 2,3
    // lets the 2x1 pair cover columns 1 and 2 of row 2.
    const struct {
        const char* marks;
        // It also picks among alternatives: in frame 1, blue|blue+1 gives blue+1, spelled d,
        // although the range 1-2 begins there.
        int frame;
        const char* expected;
    } rows[] = {
        {"grow plate red", 0, "0110 2332 4554"},
        {"grow plate red-1", 0, "0110 1221 3443"},  // outlines stay, and nothing else becomes one
        {"box red in:100%-1,1f,1,1", 2, ".... .... ...3"},
        {"box red~blue in:1i,1i,1,1 n:3", 0, "3... .c.. ..3."},
        {"0: box red ; 1-2: box blue|blue+1 in:0,0,4,1", 1, "dddd .... ...."},
        {"box red in:5,-1,1,1 wrap", 0, ".... .... .3.."},
        {"corner ; corner blue flip", 0, "3..c .... ...."},
        {"pair foot:2,3", 0, ".... .... .3c."},
        {"pair foot:2,3 turn:1 swap:red/blue+1", 0, ".... ..d. ..c."},
        {"grid dot blue at:1,1 outline", 0, ".o.. odo. .o.."},
        {"box red in:0,0,2,3 ; box blue in:1,0,3,1 inside ; box red in:0,2,1,1 erase", 0, "3c.. 33.. .3.."},
    };
    for (const auto& row : rows)
        EXPECT_EQ(Spell(Make(std::string("paint ") + row.marks, 4, 3, row.frame).image), row.expected)
            << row.marks;
}

TEST_F(PicturesTest, EmojiFitAndAreOutlined) {
    const Picture tomato = Make("paint emoji 🍅", 14, 14).image;
    EXPECT_EQ(tomato.Trimmed().Width(), 14);
    EXPECT_EQ(NearestInk(tomato.Get(7, 9)).ramp, Ramp::Red);
    EXPECT_EQ(NearestInk(tomato.Get(0, 8)).tone, 0);

    // The ball may fill columns 2 to 37 and the blue pixel holds column 0, which makes 38. An
    // outline put around the box would reach column 38 and make it 39.
    const Picture plate = Make("paint ball red in:2,2,36,36 shrink ; box blue in:0,0,1,1", 40, 40).image;
    EXPECT_EQ(plate.Trimmed().Width(), 38);
    EXPECT_EQ(NearestInk(plate.Get(2, 20)).tone, 0) << "shrunk to its box, outline included";
}

TEST_F(PicturesTest, ReducedImagesKeepTheirPlacesAndThinOutlines) {
    // The numbers leave out 1, which shows that a frame stands for the image's number and not for
    // its place in the list.
    Write("manifest/goods.txt",
          "image 0 BOX 24x16 =paint box red in:1,5,10,10 outline\n"
          "image 2 BAR 24x16 =paint box blue in:1,7,22,8 outline\n"
          "image 3 BROOM 24x16 =paint box wood in:8,1,1,8 ; box yellow in:4,9,8,6\n");
    Write("art/pictures/all.txt", "");
    // At half size the 10 by 10 box becomes 5 by 5, and its outline stays one whole pixel thick.
    EXPECT_EQ(Spell(Make("reduced goods", 12, 8, 0).image),
              "............ .00000...... 0333330..... 0333330..... 0333330..... 0333330..... 0333330..... "
              ".00000......");
    EXPECT_EQ(Spell(Make("reduced goods", 12, 8, 1).image), Spell(Picture(12, 8))) << "no such image";
    // Half of the outlined bar would be 24 / 2 = 12 wide; the 8 in the words limits it further.
    EXPECT_EQ(Make("reduced goods 8", 12, 8, 2).image.Trimmed().Width(), 8);
    EXPECT_EQ(Spell(Make("reduced goods", 18, 12, 3).image.Cut({4, 1, 5, 4})), "..... ..3.. ..3.. ..3..")
        << "a third of its handle's pixels lies in each of two";
}

TEST_F(PicturesTest, MistakesTellTheirPlace) {
    // When one picture uses another, the inner place comes first and the place of use follows on a
    // new line, as with dot. In the last case the grid has only columns 0 and 1, so column 2 can't
    // repeat.
    const struct {
        const char *source, *message;
    } rows[] = {
        {"picture other\n", "manifest:7: there is no picture \"sign\""},
        {"picture sign\n  box mauve\n", "art/pictures/a.txt:2: the palette has no colour \"mauve\""},
        {"picture sign\n  box red size:3\n", "art/pictures/a.txt:2: there is no option \"size\""},
        {"picture sign\n  box red in:1,2\n", "art/pictures/a.txt:2: \"1,2\" should be 4 numbers"},
        {"picture sign\n  box $1\n", "art/pictures/a.txt:2: nothing is given for $1"},
        {"picture sign\n  sign\n", "art/pictures/a.txt:2: the picture is a part of itself"},
        {"picture sign\n  emoji q\n", "art/pictures/a.txt:2: there is no emoji \"q\""},
        {"picture sign\n  dot mauve\npicture dot\n  box $1\n",
         "art/pictures/a.txt:4: the palette has no colour \"mauve\"\nart/pictures/a.txt:2: used here"},
        {"picture sign\npicture sign\n", "art/pictures/a.txt:2: art/pictures/a.txt:1 has the same name"},
        {"grid g\n33\n333\n", "art/pictures/a.txt:3: this row of g isn't as long as the first"},
        {"picture sign\n  grid g red\ngrid g\n3c\n", "art/pictures/a.txt:3: the letter c has no colour here"},
        {"picture sign\n  grow g red\ngrid g@2,0\n33\n",
         "art/pictures/a.txt:2: what should repeat lies outside the grid"},
    };
    for (const auto& row : rows) {
        // Replaces the file of the case before, so none of its pictures or grids can be found.
        Write("art/pictures/a.txt", row.source);
        try {
            Make("paint sign", 8, 8);
            ADD_FAILURE() << row.source;
        } catch (const std::exception& error) {
            EXPECT_STREQ(error.what(), row.message);
        }
    }
}

/// What the game puts together from a sheet and somebody's images must be the figure that scenes show.
TEST_F(PicturesTest, SheetsCutAnybodysImagesIntoTheirFigure) {
    Write("art/people/all.txt",
          "person ann 0 wood red plain,hat tee blue green red yellow\n"
          "pose stand 0 0,0 -6,-7 3,-6 -3,-2 1,-1\npose reach 1 -1,0 -10,-12 0,-7 -4,-1 2,-3\n"
          "thing shadow ink ground behind shadow\nthing cup sky far\n"
          "motion lift\n  stand\n  reach hold:cup face:sad shift:0,-2\n"
          "grid head head' hat@0,-2 tee\nssss zzzz aab Cce\nssss zzzz aab Cce\n\n"
          "grid plain happy surprise sad sleep wakeup shadow@-2,0 cup@-1,-2\nk. .k kk t. z. .z 3333 43\n");
    const std::map<int, Picture> images{{People::kHead, Make("head ann").image},
                                        {People::kThings, Make("things").image},
                                        {People::kBody, Make("body ann").image}};
    // Draws one frame layer by layer, later layers over earlier ones. A sprite marked kOwnImage is
    // cut from the sheet's own image, others from the shared image with that number; a number
    // outside the map throws.
    const auto compose = [&](const Drawing& sheet, int frame) {
        Picture figure({-30, -50, 60, 60});
        for (const auto& layer : sheet.layers) {
            const tarvex::Sprite& sprite = layer.at(static_cast<std::size_t>(frame));
            if (!sprite.IsImage()) continue;
            const Picture& image = sprite.TexId == Drawing::kOwnImage ? sheet.image : images.at(sprite.TexId);
            Picture part = image.Cut({sprite.U, sprite.V, sprite.W, sprite.H});
            part.MoveTo(sprite.TransX, sprite.TransY);
            Put(figure, sprite.ReverseU ? part.Mirrored() : part);
        }
        return Spell(figure);
    };
    for (const std::string direction : {"0", "1", "2", "3"}) {
        const Drawing anybody = Make("motion lift " + direction), ann = Make("figure ann lift " + direction);
        ASSERT_EQ(anybody.frames, 2);
        // Without this, a sheet that showed the same figure in both frames could still pass the
        // comparison below.
        EXPECT_NE(compose(ann, 0), compose(ann, 1));
        for (const int frame : {0, 1})
            EXPECT_EQ(compose(anybody, frame), compose(ann, frame)) << direction << " " << frame;
    }
}

}  // namespace
}  // namespace pack
