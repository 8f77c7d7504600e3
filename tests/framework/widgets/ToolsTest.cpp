/*
 * Checks the helpers that widgets lean on: seeded lots, number limits and formats, list parsing,
 * sheet groups, digit images and the list of touch guides. Most cases call a helper and compare
 * its result, with the stress on odd input such as empty lists, NaN and the smallest 64-bit
 * number. The digit test draws to a picture and looks at single pixels. The seed is shared state,
 * so the lots test sets it before each sequence that it compares.
 */
#include "base/input/Canvas.h"
#include "base/resources/ResourceManager.h"
#include "base/types/Dir.h"
#include "framework/engine/TarvexEngine.h"
#include "framework/widgets/GraphicsUtil.h"
#include "framework/widgets/SebSet.h"
#include "framework/widgets/TfTouchGuide.h"
#include "framework/widgets/TfUtil.h"
#include "tests/base/graphics/Picture.h"
#include "tests/framework/world/Stage.h"
#include "tests/support/PrintText.h"
#include "tools/pack/SebWriter.h"

#include <gmock/gmock.h>

namespace tarvex::framework {
namespace {

using testing::ElementsAre;

// --- Numbers and chance ------------------------------------------------------------------------------------

TEST(TfUtil, DrawsTheSameLotsFromTheSameSeed) {
    const auto draw = [] {
        // Braces evaluate from left to right, so the three lots are drawn in a known order.
        // Comparing sequences depends on that.
        return std::vector{TfUtil::Random(1000), TfUtil::Random(1000), TfUtil::Random(-9)};
    };
    TfUtil::SetRandomSeed(7);
    const auto expected = draw();
    EXPECT_GE(expected[2], 0);
    TfUtil::SetRandomSeed(1);
    // A pushed seed starts its own sequence, so after 7 come the same lots as before, whatever
    // seed lies beneath.
    TfUtil::PushRandomSeed(7);
    EXPECT_EQ(draw(), expected);
    TfUtil::PopRandomSeed();
    // Drawn after the pop, from the sequence of seed 1. It must match the run below, where nothing
    // was drawn between push and pop, so lots drawn inside do not advance the outer sequence.
    const auto outer = draw();
    TfUtil::SetRandomSeed(1);
    TfUtil::PushRandomSeed(8);
    TfUtil::PopRandomSeed();
    EXPECT_EQ(draw(), outer);
    EXPECT_THROW(TfUtil::Random(0), port::DivideByZeroException);

    // Entries are weights and the result is an index. With weights 0, 0, 5 only index 2 can win; a
    // sum of 0 or an empty list gives -1. The nested form takes its weights from one column:
    // column 1 holds 0 and 1, so row 1 wins.
    EXPECT_EQ(TfUtil::RandomChoice(std::vector{0, 0, 5}), 2);
    EXPECT_EQ(TfUtil::RandomChoice(std::vector{3, -3}), -1);
    EXPECT_EQ(TfUtil::RandomChoice(std::vector<int>()), -1);
    EXPECT_EQ(TfUtil::RandomChoice(std::vector<std::vector<int>>{{9, 0}, {0, 1}}, 1), 1);
}

TEST(TfUtil, LimitsNumbers) {
    const float nan = std::numeric_limits<float>::quiet_NaN();
    // With the limits crossed, the lower one wins. NaN also falls to the lower limit in Clamp, but
    // passes through ClampMax: NaN is unequal to itself, which is what EXPECT_NE relies on.
    EXPECT_EQ(TfUtil::Clamp(5, 10, 0), 10);
    EXPECT_EQ(TfUtil::Clamp(nan, 1, 2), 1);
    EXPECT_NE(TfUtil::ClampMax(nan, 2), TfUtil::ClampMax(nan, 2));
    // Cuts towards zero and does not round to the nearest: 987654 gives 987000. A small number
    // such as 99 stays whole.
    EXPECT_EQ(TfUtil::GetRoundValue(-12345), -12000);
    EXPECT_EQ(TfUtil::GetRoundValue(987654), 987000);
    EXPECT_EQ(TfUtil::GetRoundValue(99), 99);
    EXPECT_EQ(TfUtil::GetLevelValue(10, 2, 0, 1), 10);
    EXPECT_EQ(TfUtil::GetLevelValue(1e9f, 1e9f, 0, 5), 1000000000);
    // The smallest 64-bit number has no positive counterpart, so simply negating it would
    // overflow. It has 19 figures, as the sign is not counted.
    EXPECT_EQ(TfUtil::GetNumFigures(std::numeric_limits<std::int64_t>::min()), 19);
    EXPECT_EQ(TfUtil::Comma(0), u"0");
    EXPECT_EQ(TfUtil::Comma(-1234567), u"-1,234,567");
    EXPECT_EQ(TfUtil::Comma(std::numeric_limits<std::int64_t>::min()), u"-9,223,372,036,854,775,808");
}

TEST(TfUtil, ReadsNestedLists) {
    // The ampersand splits the outer list and the comma the inner ones. Nothing between two
    // ampersands is an empty list, but nothing between two commas is an error, as the throw below
    // shows.
    EXPECT_THAT(TfUtil::GetInt2Array(u"1,2&&3"),
                ElementsAre(ElementsAre(1, 2), testing::IsEmpty(), ElementsAre(3)));
    EXPECT_EQ(TfUtil::GetInt5Array(u"1$2#3@4&5").size(), 2U);
    EXPECT_THROW(TfUtil::GetIntArray(u"1,,2"), std::exception);
    EXPECT_EQ(TfUtil::Base64EncodePadding({}), u"AA==");
}

TEST(TfUtil, DividesAStretch) {
    const auto part = [](auto... args) {
        const TfUtil::DivisionArea area = TfUtil::GetDivisionArea(args...);
        return std::pair(area.Left, area.Right);
    };
    // Two gaps of 10 leave 80 for three parts, 26 each in whole numbers. Part 1 starts at 26 + 10
    // = 36 and ends at 62. Part 2 ends at 98, and the flag stretches it over the remainder to 100.
    EXPECT_EQ(part(0, 100, 10, 1, 3), std::pair(36, 62));
    EXPECT_EQ(part(0, 100, 10, 2, 3), std::pair(72, 98));
    EXPECT_EQ(part(0, 100, 10, 2, 3, true), std::pair(72, 100));
    // The list sets the first part to 50, and the other part gets the remaining 150.
    EXPECT_EQ(part(0, 200, 0, 0, 2, false, std::initializer_list<int>{50}), std::pair(0, 50));
    EXPECT_EQ(part(0, 200, 0, 1, 2, false, std::initializer_list<int>{50}), std::pair(50, 200));
    EXPECT_THROW(part(0, 100, 0, 3, 3), port::IndexOutOfRangeException);
}

// --- Sheets ------------------------------------------------------------------------------------------------

struct WalkSet : SebSetOf<WalkSet> {
    // Slot 0 is empty because sheet numbers here start at 1; the two sheets have 4 frames each.
    // Sheets 1 and 2 form a group with a direction each, and 5 stands outside it.
    WalkSet() {
        package.seb = {nullptr, Make<Seb>(ByteView(WriteSeb(4, {}))), Make<Seb>(ByteView(WriteSeb(4, {})))};
        BeginGroup();
        Add(1, 3, Dir::RIGHT, {40, 50});
        Add(2, 1, Dir::UP);
        EndGroup();
        Add(5);
    }
    ResourceManager* GetResource() const override { return &package; }
    // Mutable because GetResource is const and still hands out a pointer that can be written
    // through.
    mutable ResourceManager package;
};

TEST(SebSet, KnowsHowSheetsBelongTogether) {
    // Within the group of sheet 1, UP is sheet 2. There is no entry for LEFT, and 9 is not in the
    // set, so both give back the number that was asked for.
    EXPECT_EQ(WalkSet::GetSeb(1, Dir::UP), 2);
    EXPECT_EQ(WalkSet::GetSeb(1, Dir::LEFT), 1);
    EXPECT_EQ(WalkSet::GetSeb(9, Dir::UP), 9);
    // Each of the 4 frames lasts 3 ticks, 12 in all. Tick 11 is frame 11 / 3 = 3; tick 12 starts
    // again at 0 when looping and otherwise holds frame 3. An unknown sheet returns the tick
    // itself.
    EXPECT_EQ(WalkSet::GetFrame(1, 11, true), 3);
    EXPECT_EQ(WalkSet::GetFrame(1, 12, true), 0);
    EXPECT_EQ(WalkSet::GetFrame(1, 12, false), 3);
    EXPECT_EQ(WalkSet::GetFrame(9, 12, true), 12);
    EXPECT_EQ(WalkSet::GetLength(1), 12);
    EXPECT_EQ(WalkSet::GetOption(1, 1), 50);
    EXPECT_EQ(WalkSet::GetOption(9, 1), -1);
    EXPECT_TRUE(WalkSet::CheckGroup(1, 2));
    EXPECT_FALSE(WalkSet::CheckGroup(1, 5));
    EXPECT_TRUE(WalkSet::CheckGroup(9, 9));
    EXPECT_EQ(WalkSet::GetDir(1, 10003), Dir::DOWN);
}

class NumberPicture : public PictureTest {
  protected:
    /// Digit n is a box n + 1 wide, and 10 is the comma.
    static Ref<Seb> MakeDigits(int frames) {
        SebLines lines(1);
        for (int frame = 0; frame < frames; frame++) {
            lines[0].push_back(
                {.FrameNo = frame, .TexId = Sprite::TEXID_FRECT, .W = frame + 1, .H = 8, .Color = -1});
        }
        return Make<Seb>(ByteView(WriteSeb(frames, lines)));
    }
};

TEST_F(NumberPicture, StandsWhereItIsAnchored) {
    // Eleven frames hold the digits and the comma. The minus sign is looked up by its character
    // code, 45, so the second sheet needs 46 frames and its sign is 46 wide.
    const Ref<Seb> digits = MakeDigits(11), signs = MakeDigits(46);
    Draw(Output::Screen, [&](Graphics& g) {
        EXPECT_FLOAT_EQ(GraphicsUtil::GetNumWidth(g, digits, u"", 7, u"", 2), 8.1f);
        // The space takes 1, the digit one 2, the comma 11 and the three zeros 1 each. The 10
        // names the frame of the comma.
        EXPECT_FLOAT_EQ(GraphicsUtil::GetNumWidth(g, digits, u" ", 1000, u"", 0, 10), 1 + 2 + 11 + 3 + 0.1f);
        EXPECT_FLOAT_EQ(GraphicsUtil::GetNumWidth(g, signs, u"", -7, u""), 46 + 8 + 0.1f);
        // Number 90 is 10 + 1 + 1 = 12 wide with its spacing and ends at x = 60. The nine covers
        // 48 to 58, then comes a dark column, then the zero at 59.
        GraphicsUtil::DrawNumImage(g, digits, 90, 60, 10, 1, Graphics::ANCHOR_RIGHT);
        // Returns the width drawn, 10 + 1 + 10. The space leaves column 20 dark between the two
        // nines.
        EXPECT_EQ(GraphicsUtil::DrawNumImage(g, digits, Text(u"9 9"), 10, 40), 21);
    });
    EXPECT_EQ(At(47, 12), Graphics::BLACK);
    EXPECT_EQ(At(49, 12), Graphics::WHITE);
    EXPECT_EQ(At(58, 12), Graphics::BLACK);
    EXPECT_EQ(At(59, 12), Graphics::WHITE);
    EXPECT_EQ(At(15, 42), Graphics::WHITE);
    EXPECT_EQ(At(20, 42), Graphics::BLACK);
    EXPECT_EQ(At(25, 42), Graphics::WHITE);
}

// --- The hand that points ----------------------------------------------------------------------------------

TEST(TouchGuide, ShowsOneGuideAtATime) {
    TfTouchGuide guide;
    guide.Add(1);
    guide.Add(2, {5});
    // The same id with the same arguments is not listed twice.
    guide.Add(2, {5});
    EXPECT_THAT(guide.GetList(), ElementsAre(1, 2));
    EXPECT_TRUE(guide.IsShow(1));
    // The flag lets guide 3 take over from the one being shown. Guide 4 has the flag too but waits
    // until 3 is gone.
    guide.Add(3, {6, 7}, true);
    guide.Add(4, {}, true);
    EXPECT_EQ(guide.GetShowId(), 3);
    // A plain number matches when it is among the guide's arguments, while an Args list has to
    // match as a whole.
    EXPECT_TRUE(guide.IsShow(3, 7));
    EXPECT_FALSE(guide.IsShow(3, TfTouchGuide::Args{7}));

    ByteArrayOutputStream out;
    guide.Serialize(out);
    TfTouchGuide loaded;
    InputStream in(out.View());
    loaded.Deserialize(in);
    EXPECT_EQ(loaded.GetShowId(), 3);
    // Naming one of its arguments is enough to remove guide 3. Next comes 4, which waited with the
    // flag, ahead of the older guides without it.
    loaded.Remove(3, 6);
    EXPECT_EQ(loaded.GetShowId(), 4);
    loaded.Remove(4);
    EXPECT_EQ(loaded.GetShowId(), 2);  // the newest
    EXPECT_TRUE(loaded.IsExist(2, 5));
    EXPECT_FALSE(loaded.IsExist(-1));
}

}  // namespace
}  // namespace tarvex::framework
