/*
 * Tests the small tools under the forms: movement formulas, rectangle overlap, key frame tracks,
 * scroll lists and saving to streams. The tests build their own inputs and share no state, so they
 * can run in any order. The list tests feed touch events or keys into a ScrollList, run Update
 * where it has to move by itself, and read back its scroll in pixels, which is negative once the
 * list has moved on from its start.
 */
#include "base/input/TouchEvent.h"
#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "game/formkit/KeyFrame.h"
#include "game/formkit/MyMath.h"
#include "game/formkit/SaveOrLoad.h"
#include "game/formkit/lists/ScrollList.h"
#include "tests/support/PrintText.h"

#include <gmock/gmock.h>

namespace MyFormEditor {
namespace {

// The first two arguments are the length of the move and the time gone. Halfway from 0 to -15 is
// -7.5, and the expected -7 fixes that the fraction is dropped toward zero. A length of 0 must
// give the end, not divide by it, and the cosine move has already arrived one step early, at 9 of
// 10.
TEST(KitMoves, EndWhereTheyShould) {
    EXPECT_EQ(MyMath::GetPosConstant(10, 5, 0, -15), -7);
    EXPECT_EQ(MyMath::GetPosConstant(0, 0, 3, 9), 9);
    EXPECT_EQ(MyMath::GetPosByCos(10, 5, 0, 100), 50);
    EXPECT_EQ(MyMath::GetPosByCos(10, 9, 0, 100), 100);
    EXPECT_GT(MyMath::GetPosByCosMaxToMinSpeed(10, 5, 0, 100), 50);
    EXPECT_EQ(MyMath::GetPosByCosMaxToMinSpeed(10, 10, 0, 100), 100);
}

// Right and bottom edges are exclusive: a rectangle from 0 with width 10 ends before x 10, where
// the next one starts. With a negative size the rectangle reaches back from its origin, so {10,
// 10, -5, -5} holds x 5 to 9 but not 10.
TEST(KitRects, ThatOnlyTouchDontOverlap) {
    EXPECT_FALSE(MyMath::IsHit(Rect{0, 0, 10, 10}, Rect{10, 0, 10, 10}));
    EXPECT_TRUE(MyMath::IsHit(Rect{0, 0, 10, 10}, Rect{9, 9, 10, 10}));
    EXPECT_TRUE((Rect{10, 10, -5, -5}.Contains(5, 9)));
    EXPECT_FALSE((Rect{10, 10, -5, -5}.Contains(10, 9)));
}

// The keys cover frames 0 to 4, 5 to 8 and 3 to 11. At frame 4 both hold and other apply and the
// earlier in the array wins; at 9 glide has just ended, so other is left. Frame 7 is halfway
// through glide, which starts from hold's x of 10, not other's 99: 10 + (50 - 10) * 2 / 4 = 30.
TEST(KitTracks, MoveFromTheFrameBeforeAndTheFirstKeyFrameWins) {
    const KeyFrame hold = KeyFrame{1, 0, 5}.At(10, 0), other = KeyFrame{1, 3, 9}.At(99, 99);
    const KeyFrame glide = KeyFrame{1, 5, 4, KeyFrame::Linear}.At(50, 0).Alpha(55);
    const KeyFrame* keys[] = {&hold, &glide, &other};
    const Track track{keys};
    EXPECT_EQ(track.At(4), &hold);
    EXPECT_EQ(track.At(9), &other);
    EXPECT_EQ(track.At(12), nullptr);
    const Pose half = track.Evaluate(glide, 7, {.w = 8}, 240, 320);
    EXPECT_EQ(half.x, 30);
    EXPECT_EQ(half.alpha, 155);
    EXPECT_EQ(half.w, 8);
}

// Five lines of 40 with three on show leave 80 pixels to scroll. The drag counts from the event
// that starts it, so 31 moves nothing and 81 gives 50. Once past the end a move counts half: 20
// pixels back change the scroll by 10, to 40.
TEST(KitLists, ResistPastTheirEndsAndNeverRestThere) {
    using tarvex::TouchEvent;
    ScrollList list({.dispYNum = 3, .elementWidth = 100, .elementHeight = 40, .allNum = 5});
    list.SetTouchRect({0, 0, 100, 120});
    const auto touch = [&](int type, int y) {
        TouchEvent e;
        e.type = type;
        e.x = 50;
        e.y = y;
        list.OnTouchEvent(e);
        return list.GetScroll();
    };
    touch(TouchEvent::TYPE_DOWN, 20);
    EXPECT_EQ(touch(TouchEvent::TYPE_DRAG, 31), 0);
    EXPECT_EQ(touch(TouchEvent::TYPE_DRAG, 81), 50);
    EXPECT_EQ(touch(TouchEvent::TYPE_DRAG, 61), 40) << "on the way back, too";

    touch(TouchEvent::TYPE_DOWN, 119);
    list.GotoScrollStart();
    touch(TouchEvent::TYPE_DRAG, 100);
    EXPECT_EQ(touch(TouchEvent::TYPE_DRAG, -20), -120) << "a whole line too far";
    // A press and release in place lets go of the list at -120, and the updates must bring it back
    // to its last valid scroll, -80.
    touch(TouchEvent::TYPE_DOWN, 20);
    touch(TouchEvent::TYPE_UP, 20);
    for (int frame = 0; frame < 20; ++frame)
        list.Update(true, true);
    EXPECT_EQ(list.GetScroll(), -list.GetMaxScroll());
}

TEST(KitLists, RestWhereAPressStopsThem) {
    using tarvex::TouchEvent;
    ScrollList list({.dispYNum = 3, .elementWidth = 100, .elementHeight = 40, .allNum = 9});
    list.SetTouchRect({0, 0, 100, 120});
    list.RequestAutoScroll(5);
    for (int frame = 0; frame < 4; ++frame)
        list.Update(true, true);
    const int scroll = list.GetScroll();
    // The press has to catch the list between two lines, or the last check would also pass for a
    // list that snaps to whole lines.
    ASSERT_NE(scroll % 40, 0);
    for (const int type : {TouchEvent::TYPE_DOWN, TouchEvent::TYPE_UP}) {
        TouchEvent e;
        e.type = type;
        e.x = e.y = 50;
        list.OnTouchEvent(e);
    }
    for (int frame = 0; frame < 20; ++frame)
        list.Update(true, true);
    EXPECT_EQ(list.GetScroll(), scroll);
}

struct Kept {
    int number = 0;
    Text text;
    ScrollList::STATE state{};
    std::vector<std::vector<int>> table;

    // One call serves both directions, so the order of fields can't differ between writing and
    // reading. The member's own name doesn't hide SaveOrLoad here, as a lookup before :: passes
    // over functions.
    void SaveOrLoad(Stream stream) { SaveOrLoad::Set(stream, number, text, state, table); }
    bool operator==(const Kept&) const = default;
};

TEST(KitStreams, ReadWhatTheyWroteAndRefuseAWildCount) {
    // The target starts with a row of its own, so the comparison fails if loading appends to a
    // table instead of replacing it.
    Kept written{-3, u"棚", ScrollList::STATE::DRAG, {{1, 2}, {}, {3}}}, read{0, u"", {}, {{9}}};
    port::ByteArrayOutputStream out;
    written.SaveOrLoad(out);
    port::ByteArrayInputStream in(out.ToByteArray());
    read.SaveOrLoad(in);
    EXPECT_EQ(read, written);

    port::ByteArrayOutputStream wild;
    // Only a count is written and no rows follow it. Reading must end in an Exception.
    SaveOrLoad::Pass(wild, 2'000'000'000);
    port::ByteArrayInputStream wildIn(wild.ToByteArray());
    EXPECT_THROW(SaveOrLoad::Set(wildIn, read.table), Exception);
}

TEST(KitLists, FindTheirCellsInAGridWithAShortLastLine) {
    ScrollList list({.dispXNum = 3, .dispYNum = 2, .elementWidth = 10, .elementHeight = 20});
    list.SetItemCount(10);
    list.SetTouchRect({100, 100, 30, 40});
    EXPECT_EQ(list.GetMaxScrollNum(), 2);
    list.SetSelectId(9);
    EXPECT_EQ(list.GetScrollNum(), 2);
    EXPECT_EQ(list.GetTouchId(125, 105), 8);
    EXPECT_EQ(list.GetTouchId(105, 125), 9);
    EXPECT_EQ(list.GetTouchId(115, 125), -1);
    list.SetKeyFocusLast();
    list.SetIsKeyFocus(true);
    list.OnClickNew(Key::RIGHT);
    EXPECT_TRUE(list.IsKeyFocus()) << "nothing lies beyond the last item";
    EXPECT_EQ(list.KeyFocusId(), 9);
    list.SetItemCount(4);
    EXPECT_EQ(list.GetSelectId(), -1);
    EXPECT_EQ(list.GetScroll(), 0);
}

}  // namespace
}  // namespace MyFormEditor
