// The rules of tables, on screens made for the purpose.
#include "game/screens/base/Screen.h"
#include "tests/support/game/ScreenDriver.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// A list between buttons.
class Counter : public SubFormEx {
  public:
    struct Row {
        int number = 0;
    };
    explicit Counter(int rows = 30);

    // The comma operator records the key and then returns false. The other handlers of these
    // screens are built the same way, so the vectors hold the calls in order.
    bool OnTouch(Key::ID keyId) override { return keys_.push_back(keyId), false; }
    bool OnSelectedScrollList(int id) override { return chosen_.push_back(id), false; }
    bool OnSelectBack() override { return mayLeave_; }
    void OnFinish() override { ++finishes_; }

    // The layout reads these fields through member pointers, so they are public, and a test
    // changes the screen by assigning to them.
    std::vector<Row> rows_;
    bool showsThird_ = true, mayLeave_ = true;
    Text word_ = u"はい";
    std::vector<int> keys_, chosen_;
    int finishes_ = 0;
};

/// Things that move, and a text that is typed.
class Show : public SubFormEx {
  public:
    enum { kHalfWay = 1, kPause, kEnd };
    Show();

    void OnTimeLineEvent(int id) override { events_.push_back(id); }
    bool OnTouch(Key::ID keyId) override { return keys_.push_back(keyId), false; }

    bool talks_ = false;
    std::vector<int> events_, keys_;
};

/// A grid that one touch chooses from, rows with buttons, and a screen within. It fades in and out.
class Board : public SubFormEx {
  public:
    Board();

    bool OnTouch(CUSTOM_KEY_ID keyId) override { return keys_.push_back(keyId), false; }
    // List and cell go into one number: cell 4 of list 1 is recorded as 104.
    bool OnSelectedScrollList(int id, int list) override { return chosen_.push_back(list * 100 + id), false; }

    std::vector<CUSTOM_KEY_ID> keys_;
    std::vector<int> chosen_;
};

// The screen that Board holds as a module. Its one label shows whether the inner screen is drawn.
class Badge : public SubFormEx {
  public:
    Badge();
};

}  // namespace

namespace layout::board {
// Eleven cells in three columns make four lines, of which two are in view. The last line holds
// cells 9 and 10 and leaves one place empty, where cell 11 would be.
constexpr ListStyle kGrid{
    .id = 1, .columns = 3, .rows = 2, .cellW = 30, .cellH = 30, .count = 11, .oneTouch = true};
// The rows themselves take no input here; only the button inside each row does.
constexpr ListStyle kSwitches{.id = 2, .rows = 2, .cellW = 90, .cellH = 20, .count = 2, .input = false};
// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 200, 200}, Kit::WINDOW_BASE).Cancel(),
    List(4, {3, LT, 10, 40}, kGrid),
    List(5, {3, LT, 10, 130}, kSwitches),
      Panel(6, {5, LM, 0, 0, 40, 16}, Win::NINE_SLICE_00).Button(CUSTOM_KEY_ID::CONFIG1_L),
  Module(7, kScreen, MakeScreen<Badge>),
};
constexpr Element kBadge[] = {Label(3, {2, CT, 0, 10}, u"badge")};
// clang-format on
constexpr Layout kLayout =
    For<Board>({.name = u"Board", .elements = kElements, .fadeIn = true, .fadeOut = true});
constexpr Layout kBadgeLayout = For<Badge>({.name = u"Badge", .elements = kBadge, .subForm = false});
}  // namespace layout::board

namespace layout::counter {
using S = Counter;
// Five rows of 20 pixels make the list 100 high. Touch ids start at 100, so choosing row 3 reports
// 103.
constexpr ListStyle kRows{
    .rows = 5, .cellW = 100, .cellH = 20, .items = Rows<&S::rows_>, .firstTouchId = 100};
// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 200, 200}, Kit::WINDOW_BASE, u"メッセージ").Paged(),
    Arrows(3, 80, 8),
    Panel(4, {3, CT, 0, 30, 60, 16}, Win::NINE_SLICE_00).Button(Key::_0),
    List(5, {3, LT, 10, 60}, kRows),
      Label(6, {5, CM}, u"[<0>]").Args(Var<&S::Row::number>),
    Panel(7, {3, LB, 10, -10, 60, 16}, Win::NINE_SLICE_00).Button(Key::_1).NoPress(),
      Label(8, {7, CM}, u"(<0>)").Args(Var<&S::word_>),
    Panel(9, {3, RB, -10, -10, 60, 16}, Win::NINE_SLICE_00).Button(Key::_2).If(Var<&S::showsThird_>),
    Group(10, {3, RM, 0, 0, 40, 20}).Scale(50),
      Box(11, {10, RB, 0, 0, 8, 8}, kBlack),
  Box(12, {2, RB, -1, -2, 10, 10}, kBlack).Lying(-30, -40),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"Counter", .elements = kElements});
}  // namespace layout::counter

namespace layout::show {
using S = Show;
// clang-format off
constexpr Element kElements[] = {
  Box(3, {2, LT, 0, 0, 10, 10}, kBlack),
  Label(4, {2, CM}, u"first").Hidden(),
  TextBox(5, {2, CM, 0, 40, 200, 40}, u"ゲームを終了します。ゲームを終了します。").Typed(200).If(Var<&S::talks_>),
};
// Box 3 rests at the corner until frame 20, glides to (100, 50) by frame 30 and stays there. Label
// 4 is hidden until its first key at frame 30 and changes its words at frame 35.
constexpr KeyFrame kKeys[] = {Hold(3, 0, 20).At(0, 0), Glide(3, 20, 10).At(100, 50), Hold(3, 30, 30).At(100, 50),
                              Hold(4, 30, 5), Hold(4, 35, 5).Say(u"second")};
// The event at frame 30 stops the time line until PlayTimeLine is called. The one at 35 doesn't
// stop it but holds it for ten frames, and the one at 59 closes the screen.
constexpr MyFrameEvent kEvents[] = {{.frame = 30, .id = S::kHalfWay}, {.frame = 35, .id = S::kPause, .stop = false, .wait = 10},
                                    {.frame = 59, .id = S::kEnd, .end = true}};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"Show",
                                   .elements = kElements,
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = 60,
                                   .rootKey = Key::_0});
}  // namespace layout::show

namespace {

Counter::Counter(int rows) : SubFormEx(layout::counter::kLayout) {
    // Each row holds its own index, so the numbers on the screen tell which rows are in view.
    for (int i = 0; i < rows; ++i)
        rows_.push_back({i});
}
Show::Show() : SubFormEx(layout::show::kLayout) {}
Board::Board() : SubFormEx(layout::board::kLayout) {}
Badge::Badge() : SubFormEx(layout::board::kBadgeLayout) {}

// `counter` is null until OpenCounter is called, and List, InWindow and At all go through it.
// Calling OpenCounter again replaces it with a new screen.
class TableTest : public support::ScreenFixture {
  protected:
    static constexpr int kList = 5;

    TableTest() { game.NewQuietGame(); }
    void OpenCounter(int rows = 30) { counter = screen.Open<Counter>(rows); }
    ScrollList& List() { return counter->GetList(kList); }
    /// From the window's corner.
    Rect InWindow(int uid) const {
        const Rect window = counter->GetRect(3), area = counter->GetRect(uid);
        return {area.X - window.X, area.Y - window.Y, area.Width, area.Height};
    }
    // Turns a place measured from the list's corner into one on the screen, so drags don't depend
    // on where the window lies.
    Point At(int x, int y) const { return {counter->GetRect(kList).X + x, counter->GetRect(kList).Y + y}; }

    Ref<Counter> counter;
};

// --- Placing and values ------------------------------------------------------------------------------------

TEST_F(TableTest, PlacesElementsByAnchorAndScale) {
    OpenCounter();
    EXPECT_EQ(counter->GetRect(3).X, (SubFormEx::GetGameWidth() - 200) / 2);
    // Centred in the window: (200 - 60) / 2 = 70.
    EXPECT_EQ(InWindow(4), Rect(70, 30, 60, 16));
    EXPECT_EQ(InWindow(kList), Rect(10, 60, 100, 100));
    // Offsets from the right and bottom edges are negative: 200 - 60 - 10 = 130 and 200 - 16 - 10
    // = 174.
    EXPECT_EQ(InWindow(9), Rect(130, 174, 60, 16));
    // The group of 40 by 20 is halved before it is placed: 200 - 20 = 180 across and (200 - 10) /
    // 2 = 95 down.
    EXPECT_EQ(InWindow(10), Rect(180, 95, 20, 10));
    // The scale reaches the children too. The box shrinks from 8 to 4 and sits in the corner of
    // the shrunken group: 180 + 20 - 4 = 196 and 95 + 10 - 4 = 101.
    EXPECT_EQ(InWindow(11), Rect(196, 101, 4, 4));

    const auto fromCorner = [&] {
        return Point(counter->GetRect(12).X - SubFormEx::GetGameWidth(),
                     counter->GetRect(12).Y - SubFormEx::GetGameHeight());
    };
    // Upright, the offsets (-1, -2) apply, less the box's own size of 10. After the turn below,
    // the Lying offsets (-30, -40) take their place and give (-40, -50).
    EXPECT_EQ(fromCorner(), Point(-11, -12));
    game.Resize(854, 480);
    EXPECT_EQ(fromCorner(), Point(-40, -50));
    EXPECT_ANY_THROW(counter->GetRect(99));
}

TEST_F(TableTest, FollowsItsVariables) {
    OpenCounter();
    EXPECT_TRUE(screen.Shows(u"[0][1][2][3][4](はい)"));
    counter->word_ = u"いいえ";
    counter->rows_ = {{7}, {9}};
    counter->showsThird_ = false;
    EXPECT_TRUE(screen.Shows(u"[7][9](いいえ)"));
    // The condition takes away the button's touch area as well as its picture.
    EXPECT_FALSE(SubFormEx::GetTouchComponent(Key::_2));
}

// --- Buttons -----------------------------------------------------------------------------------------------

TEST_F(TableTest, AButtonThatSwellsActsSixFramesLater) {
    OpenCounter();
    counter->InputKey(Key::_0);
    game.Frames(5);
    EXPECT_THAT(counter->keys_, IsEmpty());
    game.Frames();
    EXPECT_THAT(counter->keys_, ElementsAre(Key::_0));
    counter->InputKey(Key::_1);
    // No frame passes between the key and this check: a button marked NoPress acts inside InputKey
    // itself.
    EXPECT_THAT(counter->keys_, ElementsAre(Key::_0, Key::_1));
}

TEST_F(TableTest, EachTouchActsOnce) {
    OpenCounter();
    for (const int uid : {9, 7, 4})
        screen.Tap(uid);
    EXPECT_THAT(counter->keys_, ElementsAre(Key::_2, Key::_1, Key::_0));
}

TEST_F(TableTest, TheKeysReachEveryButton) {
    // An empty list, one shorter than its five visible rows and one that has to scroll.
    for (const int rows : {0, 3, 12}) {
        OpenCounter(rows);
        EXPECT_THAT(screen.OutOfReach(), IsEmpty()) << rows << " rows";
        game.CloseScreens();
    }
}

TEST_F(TableTest, TheFocusLeavesAButtonThatGoes) {
    OpenCounter(0);
    screen.Keys("down down right");
    // Without this the test could pass with the focus elsewhere, never having been on the button
    // that goes.
    ASSERT_EQ(counter->keyFocus_.GetFocusUId(), 9);
    counter->showsThird_ = false;
    game.Frames(2);
    screen.Keys("return");
    // Return may press whichever button the focus moved to, so other keys are allowed here.
    EXPECT_THAT(counter->keys_, testing::Not(testing::Contains(Key::_2)));
}

TEST_F(TableTest, ArrowsTurnThePagesRoundAndRound) {
    OpenCounter();
    // The arrows take no touch until there is more than one page.
    EXPECT_FALSE(SubFormEx::GetTouchComponent(Key::_8));
    counter->maxPage_ = 3;
    game.Frames();
    // Key::_9 turns back, from page 0 round to 2. Key::_8 turns on, from 2 round to 0 and then to
    // 1.
    screen.TapButton(Key::_9);
    EXPECT_EQ(counter->pageNum_, 2);
    screen.TapButton(Key::_8);
    screen.TapButton(Key::_8);
    EXPECT_EQ(counter->pageNum_, 1);
}

TEST_F(TableTest, GoesBackOnlyIfItMay) {
    OpenCounter();
    counter->mayLeave_ = false;
    screen.Back();
    EXPECT_EQ(game.Top(), counter);
    counter->mayLeave_ = true;
    screen.Back();
    EXPECT_NE(game.Top(), counter);
    EXPECT_TRUE(counter->isSelectBack_);
    // The refused attempt must not have called OnFinish, so the count is one after both.
    EXPECT_EQ(counter->finishes_, 1);
}

// --- Lists -------------------------------------------------------------------------------------------------

TEST_F(TableTest, TheFirstTouchSelectsARowAndTheSecondChoosesIt) {
    OpenCounter();
    // Touching a different row only moves the selection, so two taps on two rows choose nothing.
    // Row 3 is chosen when it is tapped while already selected.
    screen.TapRow(kList, 2);
    screen.TapRow(kList, 3);
    EXPECT_EQ(List().GetSelectId(), 3);
    EXPECT_THAT(counter->chosen_, IsEmpty());
    screen.TapRow(kList, 3);
    screen.ChooseRow(kList, 29);
    EXPECT_THAT(counter->chosen_, ElementsAre(103, 129));
}

TEST_F(TableTest, AListFollowsTheFingerAndRestsOnALine) {
    OpenCounter();
    // The finger moves up 75 pixels, or 3.75 lines, but the list comes to rest on a whole line,
    // three lines down at -60.
    game.Drag(At(50, 90), At(50, 15), 40);
    game.Frames(20);
    EXPECT_EQ(List().GetScroll(), -60);
    EXPECT_TRUE(screen.Shows(u"[3][4][5][6][7]("));
    EXPECT_THAT(counter->chosen_, IsEmpty());
}

TEST_F(TableTest, AFlungListGoesOnButNotPastItsEnds) {
    OpenCounter();
    game.Drag(At(50, 90), At(50, 15), 3);
    game.Frames(20);
    EXPECT_GT(List().GetScrollNum(), 5);
    for (int i = 0; i < 3; ++i)
        game.Drag(At(50, 5), At(50, 95), 3);
    game.Frames(20);
    EXPECT_EQ(List().GetScroll(), 0);
}

TEST_F(TableTest, TheBarScrollsToTheEnd) {
    OpenCounter();
    // The bar lies to the right of the rows, which end at x = 100. The drag goes on below the
    // list's height of 100 to press against the end.
    game.Drag(At(107, 5), At(107, 130));
    game.Frames(20);
    EXPECT_TRUE(screen.Shows(u"[25][26][27][28][29]"));
    counter->rows_.resize(6);
    game.Frames(2);
    EXPECT_TRUE(screen.Shows(u"[1][2][3][4][5]"));
}

TEST_F(TableTest, TheKeysWalkThroughAListAndChoose) {
    OpenCounter(12);
    screen.Keys("down down");
    ASSERT_EQ(List().GetSelectId(), 0);
    // Seven steps from row 0 reach row 7, which was out of view at first, so the list must have
    // scrolled along with the selection.
    screen.Keys("down down down down down down down return");
    EXPECT_THAT(counter->chosen_, ElementsAre(107));
    EXPECT_TRUE(screen.Shows(u"[7]"));
}

TEST_F(TableTest, TheWheelScrollsAListByLinesWithoutTheFocusOfTheKeys) {
    OpenCounter(12);
    // Each pair is a turn of the wheel and the line expected at the top after it. The last turn
    // finds the list at its start already and changes nothing.
    for (const auto& [turn, line] : {std::pair{-1, 1}, {-1, 2}, {1, 1}, {1, 0}, {1, 0}}) {
        game.Input("1 wheel " + std::to_string(turn));
        game.Frames(4);
        EXPECT_EQ(line, List().GetScrollNum());
    }
    EXPECT_FALSE(counter->keyFocus_.IsVisible);

    screen.Keys("down down");
    ASSERT_EQ(List().GetSelectId(), 0);
    game.Input("1 wheel -1\n5 wheel -1");
    game.Frames(8);
    EXPECT_EQ(List().GetScrollNum(), 2);
    EXPECT_EQ(List().GetSelectId(), 0);
    EXPECT_FALSE(counter->keyFocus_.IsVisible);
    // Row 0 is still selected but has scrolled out of view, so the key goes to row 2, now the top
    // line, and not to row 1.
    screen.Keys("down");
    EXPECT_EQ(List().GetSelectId(), 2) << "the first one in view";
}

TEST_F(TableTest, OneTouchChoosesInAGridButADragDoesNot) {
    const auto board = screen.Open<Board>();
    screen.TapRow(4, 4);
    // Cell 1 lies straight above cell 4, so this drag is one line long. It starts on a cell that a
    // mere touch would choose, and must not choose it.
    game.Drag(screen.RowPlace(4, 4), screen.RowPlace(4, 1), 4);
    game.Frames(20);
    screen.TapRow(4, 10);
    // Cell 11 is the empty place after the last cell, and touching it must choose nothing.
    game.Tap(screen.RowPlace(4, 11));
    EXPECT_THAT(board->chosen_, ElementsAre(104, 110));
}

TEST_F(TableTest, AButtonInARowAddsTheRowToItsKey) {
    const auto board = screen.Open<Board>();
    screen.TapButton(CUSTOM_KEY_ID::CONFIG1_L, 1);
    // The button was declared with CONFIG1_L. Row 1 adds one to that, which makes CONFIG1_R, so
    // the keys of such a column must follow one another in the enum.
    EXPECT_THAT(board->keys_, ElementsAre(CUSTOM_KEY_ID::CONFIG1_R));
    EXPECT_THAT(screen.OutOfReach(), IsEmpty());
}

// --- Opening and closing -----------------------------------------------------------------------------------

TEST_F(TableTest, ShowsItsModuleAndFadesOutByTheCancelButton) {
    const auto board = screen.Open<Board>();
    EXPECT_TRUE(screen.Shows(u"badge"));
    const Rect window = board->GetRect(3);
    // The window's cancel button sits in its upper right corner.
    game.Tap({window.Right() - 12, window.Y + 12});
    game.Frames(8);
    EXPECT_EQ(board->GetState(), SubFormEx::STATE::FADE_OUT);
    EXPECT_TRUE(game.Until([&] { return game.Top() != board; }, 40));
}

// --- The time line -----------------------------------------------------------------------------------------

TEST_F(TableTest, TheTimeLineMovesStopsWaitsAndEnds) {
    const auto show = screen.Open<Show>();
    EXPECT_FALSE(screen.Shows(u"first"));
    ASSERT_TRUE(game.Until([&] { return show->currentTimeLineFrameId_ == 25; }));
    // The glide covers 100 pixels in frames 20 to 30, so at frame 25 the box is about half way.
    // The range leaves room for one more step of 10.
    EXPECT_THAT(show->GetRect(3).X, testing::AllOf(testing::Ge(50), testing::Le(60)));
    game.Frames(40);
    EXPECT_EQ(show->currentTimeLineFrameId_, 30);
    EXPECT_EQ(show->GetRect(3), Rect(100, 50, 10, 10));
    EXPECT_TRUE(screen.Shows(u"first"));

    show->PlayTimeLine();
    // Five frames lead from 30 to 35. The rest fall within the wait of ten, so the time line still
    // stands at 35.
    game.Frames(12);
    EXPECT_EQ(show->currentTimeLineFrameId_, 35);
    EXPECT_TRUE(screen.Shows(u"second"));
    EXPECT_TRUE(game.Until([&] { return game.Top() != show; }, 40));
    EXPECT_THAT(show->events_, ElementsAre(Show::kHalfWay, Show::kPause, Show::kEnd));
}

TEST_F(TableTest, AFastTimeLineLeavesOutNoEvent) {
    const auto show = Make<Show>();
    // Steps of 7 go from 28 to 35 and would jump over frame 30, yet the time line must stop
    // exactly there. The step is set before opening, because opening already plays the time line
    // up to that stop.
    show->TimeLineFramePlusValue = 7;
    screen.Open(show);
    EXPECT_EQ(show->currentTimeLineFrameId_, 30);
    show->PlayTimeLine();
    game.Frames(30);
    EXPECT_THAT(show->events_, ElementsAre(Show::kHalfWay, Show::kPause, Show::kEnd));
}

TEST_F(TableTest, ATouchCompletesATypedTextBeforeItActs) {
    const auto show = screen.Open<Show>();
    show->talks_ = true;
    game.Frames(4);
    ASSERT_FALSE(show->GetText(5).IsEnd());
    // The first touch only completes the text and is used up by that. The second one reaches the
    // screen's rootKey.
    screen.Tap(5);
    EXPECT_TRUE(show->GetText(5).IsEnd());
    EXPECT_THAT(show->keys_, IsEmpty());
    screen.Tap(5);
    EXPECT_THAT(show->keys_, ElementsAre(Key::_0));
}

TEST_F(TableTest, TheRecordNoticesAPlaceholderThatIsLeft) {
    OpenCounter();
    // Nothing is passed to fill <1>, so it stays in the text that is shown.
    screen.Open<SubFormDialogSub>(u"ゲーム<1>");
    EXPECT_THAT(screen.record.TakeFaults(), testing::Contains(testing::HasSubstr("placeholder")));
}

}  // namespace
}  // namespace game
