/*
 * Checks how raw finger motions become events of touch areas, with areas, input and event handling
 * under direct control. In each cycle Touches::Play() registers the areas anew, sends the motions
 * of the script, and lets the surface manager hand out the events, which NotingSurface joins into
 * a string. That order matters: areas can be added only while painting, and the events of a cycle
 * depend on the areas registered for it. Cycles are parted by "|" in both script and result.
 */
#include "tests/base/app/App.h"

#include <functional>
#include <sstream>

namespace tarvex {
namespace {

constexpr int kA = 1, kB = 2;

/// Notes the events it gets, "A:DOWN A:DRAG(5,0)".
class NotingSurface : public TestSurface {
  public:
    void OnTouchEvent(TouchEvent& e) override {
        const std::string type = e.ToString().ToUtf8();  // TouchEvent:TYPE_DOWN (1,0)
        // Cuts out what stands between the first "_" or "[" and the space: in the example "_" is
        // at 15 and the space at 20, so four characters from 16 give "DOWN".
        const std::size_t begin = type.find_first_of("_["), end = type.find(' ');
        if (!events.empty()) events += ' ';
        events += e.component->id == kA ? "A:" : "B:";
        events += e.type == TouchEvent::TYPE_PINCH_START ? "PINCH_START"
                  : e.type == TouchEvent::TYPE_PINCH     ? "PINCH(" + std::to_string(e.pinch) + ")"
                                                         : type.substr(begin + 1, end - begin - 1);
        // A distance of zero is left out, so a bare "A:DRAG" is a drag in which the finger did not
        // move.
        if (e.dx != 0 || e.dy != 0) events += "(" + std::to_string(e.dx) + "," + std::to_string(e.dy) + ")";
    }

    std::string events;
};

class Touches : public testing::Test {
  protected:
    Touches() { surfaces_.GetSurfaceList().SetElementAt(noting_, 0); }

    /// The areas are registered anew, as in each paint.
    void Paint(const std::function<void()>& regist) {
        surfaces_.ClearTouchComponent();
        surfaces_.BeginTouchRegist(g_);
        regist();
        surfaces_.EndTouchRegist(g_);
    }

    /// Steps "down 10,20" or "move 10,20 30,40" (two fingers), one cycle between each "|". "-" is no finger,
    /// and what "and" joins happens at once.
    std::string Play(const std::string& script, const std::function<void()>& regist) {
        std::string all;
        std::istringstream cycles(script);
        // A "|" at the very end of a script adds no cycle, as getline() finds nothing after it,
        // but "| " adds one without input.
        for (std::string cycle; std::getline(cycles, cycle, '|'); all += " | ") {
            Paint(regist);
            Send(cycle);
            // Cleared just before the events are handed out, so the string holds those of this
            // cycle alone.
            surface_.events.clear();
            surfaces_.DoEvents();
            all += surface_.events;
        }
        // Drops the " | " that the loop adds after the last cycle.
        return all.substr(0, all.size() - 3);
    }

    // Gathers fingers into one motion event until the next action word sends it. "move 40,50 and
    // down 60,50" is thus a single event in which finger 0 moves and finger 1 goes down, while
    // without "and" there would be two events, both for finger 0.
    void Send(const std::string& steps) {
        std::istringstream words(steps);
        MotionEvent evt;
        int id = 0, action = 0;
        bool joined = false;
        const auto send = [&] {
            // The first action word also gets here, with no finger gathered yet, and then nothing
            // is sent.
            if (!evt.pointers.empty()) surface_.OnReceiveTouchEvent(evt);
            evt = {};
            id = 0;
        };
        for (std::string word; words >> word;) {
            const std::size_t comma = word.find(',');
            if (comma != std::string::npos) {
                // stof() stops at the comma, so "10,20" gives x = 10, and y is read from behind
                // the comma.
                evt.pointers.push_back({.id = id++,
                                        .x = std::stof(word),
                                        .y = std::stof(word.substr(comma + 1)),
                                        .action = action});
                continue;
            }
            if (word == "-") {
                // The finger is left out but keeps its number: "move - 90,50" moves finger 1
                // alone.
                ++id;
                continue;
            }
            if (word == "and") {
                joined = true;
                continue;
            }
            // exchange() also resets the mark, so an "and" joins just the one action that follows
            // it.
            if (!std::exchange(joined, false)) send();
            action = word == "down"   ? MotionEvent::ACTION_DOWN
                     : word == "move" ? MotionEvent::ACTION_MOVE
                     : word == "up"   ? MotionEvent::ACTION_UP
                                      : MotionEvent::ACTION_CANCEL;
        }
        send();
    }

    // Members are built in this order, and the two references at the end bind to members above
    // them, so they have to stay below.
    const Ref<NotingSurface> noting_ = Make<NotingSurface>();
    TestApp app_;
    Graphics g_;
    SurfaceManagerBase& surfaces_ = app_.surfaces_;
    NotingSurface& surface_ = *noting_;
};

TEST_F(Touches, BecomeTheEventsOfAreas) {
    // A covers x from 0 to 100 and B from 100 to 200, both down to y = 100, so (10,150) is on
    // neither. A slip of 14 is still a click, 15 is a drag. Sliding onto B gives it ENTER, MOVE
    // and UP, but neither DOWN nor CLICK. A pinch is the change in distance: fingers 20, 30 and
    // then 35 apart give 10 and 5.
    const struct {
        const char *name, *script, *events;
    } kCases[] = {
        {"a tap", "down 10,10|up 10,10|", "A:ENTER A:ON A:DOWN | A:CLICK A:UP A:LEAVE A:LOST"},
        {"a tap within a frame", "down 10,10 up 10,10", "A:DOWN A:CLICK A:UP A:LEAVE A:LOST"},
        {"a drag within a frame", "down 10,10 move 20,15|move 25,10",
         "A:ENTER A:ON A:DOWN A:DRAG(10,5) | A:DRAG(5,-5) A:ON"},
        {"a resting finger", "down 10,10| | ", "A:ENTER A:ON A:DOWN | A:ON | A:ON"},
        {"a slip is still a click", "down 10,10|up 24,10",
         "A:ENTER A:ON A:DOWN | A:CLICK A:UP A:LEAVE A:LOST"},
        {"farther it is none", "down 10,10|up 25,10",
         "A:ENTER A:ON A:DOWN | A:DRAG(15,0) A:UP A:LEAVE A:LOST"},
        {"from one area onto another", "down 90,10|move 110,10|move 120,10|up 120,10",
         "A:ENTER A:ON A:DOWN | B:ENTER B:ON A:LEAVE A:LOST | B:MOVE B:ON | B:UP B:LEAVE"},
        {"off all areas", "down 10,10|move 10,150|up 10,150", "A:ENTER A:ON A:DOWN | A:LEAVE A:LOST | "},
        {"taken away", "down 10,10|cancel 10,10| ", "A:ENTER A:ON A:DOWN | A:LEAVE A:LOST | "},
        {"two fingers", "down 40,50 60,50|move 35,50 65,50|move 30,50 65,50|cancel 0,0 0,0|",
         "A:ENTER A:ON A:DOWN | A:DRAG(-5,0) A:ON A:PINCH_START A:PINCH(10) | "
         "A:DRAG(-10,0) A:ON A:PINCH(5) | A:LEAVE A:LOST"},
        {"one of them rests",
         "down 40,50|move 40,50 and down 60,50|move 40,50 65,50|up 40,50 and move 70,50|"
         "move - 90,50|up - 90,50",
         "A:ENTER A:ON A:DOWN | A:DRAG A:ON | A:DRAG A:ON A:PINCH_START A:PINCH(5) | "
         "A:CLICK A:UP A:LEAVE A:LOST |  | "},
        {"another finger while the first rests on nothing",
         "down 10,150|move 10,150 and down 110,10|"
         "move 10,150 and up 110,10",
         " | B:ENTER B:ON B:DOWN | B:CLICK B:UP B:LEAVE B:LOST"},
    };
    for (const auto& test : kCases) {
        SCOPED_TRACE(test.name);
        EXPECT_EQ(Play(test.script,
                       [this] {
                           surface_.AddTouchComponent(kA, 0, 0, 100, 100);
                           surface_.AddTouchComponent(kB, 100, 0, 100, 100);
                       }),
                  test.events);
        // The cases share one surface, so the finger is taken away and two cycles without areas
        // run before the next case.
        Play("cancel 0,0| | ", [] {});
    }
}

TEST_F(Touches, FollowTheOptionsOfAreas) {
    // B is registered before A and covers the same place, so A lies on top and B shows what A lets
    // through.
    const auto under = [this] { surface_.AddTouchComponent(kB, 0, 0, 200, 100); };
    // Five cells across a width of 100 are 20 wide each: from x = 10 to 50 is two cells on, and x
    // = 130 lies past the end and stops at cell 4. With the run {1, 3}, cells 1 to 3 count as one,
    // so x = 50 gives 1 and x = 90 gives 2.
    const auto cells = [](std::vector<int> run) {
        Ref<TouchOption> option = TouchOption::Drag(0, 0, 100, 20, 5, 1);
        option->dragCell.insert(option->dragCell.end(), run.begin(), run.end());
        return option;
    };
    // For the grid of 40, a move of 39 is still a plain drag and 40 is one step. From there to x =
    // 136 is 86, which makes two more steps, so steps count from the last one reported.
    const struct {
        const char* name;
        std::function<Ref<TouchOption>()> option;
        const char *script, *events;
    } kCases[] = {
        {"the upper one takes it", [] { return nullptr; }, "down 10,10", "A:ENTER A:ON A:DOWN"},
        {"or lets it through", [] { return TouchOption::Create(TouchOption::FLAG_THROUGH); }, "down 10,10",
         "A:ENTER A:ON B:ON A:DOWN B:ENTER B:DOWN"},
        {"unless denied",
         [] { return TouchOption::Create(TouchOption::FLAG_THROUGH)->DenyFlag(TouchOption::FLAG_THROUGH); },
         "down 10,10", "A:ENTER A:ON A:DOWN"},
        {"or comes last", [] { return TouchOption::Create(TouchOption::FLAG_MIN_PRIORITY); }, "down 10,10",
         "B:ENTER B:ON B:DOWN"},
        {"steps of a grid", [] { return TouchOption::Drag(40, 40); },
         "down 10,10|move 49,10|move 50,10|move 136,10",
         "A:ENTER A:ON A:DOWN | A:DRAG(39,0) A:ON | A:GRID_DRAG(1,0) A:ON | A:GRID_DRAG(2,0) A:ON"},
        {"cells", [=] { return cells({}); }, "down 10,10|move 50,10|move 130,10",
         "A:ENTER A:ON A:DOWN | A:CELL_DRAG(2,0) A:ON | A:CELL_DRAG(4,0) A:ON"},
        {"cells that count as one",
         [=] {
             return cells({1, 3});
         },
         "down 10,10|move 50,10|move 90,10",
         "A:ENTER A:ON A:DOWN | A:CELL_DRAG(1,0) A:ON | A:CELL_DRAG(2,0) A:ON"},
    };
    for (const auto& test : kCases) {
        SCOPED_TRACE(test.name);
        EXPECT_EQ(Play(test.script,
                       [&] {
                           under();
                           // A new option is made for each paint, so nothing that one paint
                           // changes in it reaches the next.
                           surface_.AddTouchComponent(kA, 0, 0, 200, 100, 0, test.option());
                       }),
                  test.events);
        Play("cancel 0,0| | ", [] {});
    }
}

TEST_F(Touches, StayWithTheIdTheyWentDownOn) {
    const auto areas = [this] {
        surface_.AddTouchComponent(kA, 0, 0, 100, 100);
        // The flag is on the area moved onto: B gets no ENTER here, as it does without the flag in
        // the test of plain areas.
        surface_.AddTouchComponent(kB, 100, 0, 100, 100, 0, TouchOption::Create(TouchOption::FLAG_SAME_ID));
    };
    EXPECT_EQ(Play("down 90,10|move 110,10", areas), "A:ENTER A:ON A:DOWN | A:LEAVE A:LOST");
}

TEST_F(Touches, AreCancelledWhenTheScreenChanges) {
    Play("down 10,10", [this] { surface_.AddTouchComponent(kA, 0, 0, 100, 100); });
    // The finger is still down from the first call, but its area is no longer registered. B lies
    // under it now and still gets nothing, in this cycle and the next.
    EXPECT_EQ(Play(" | ", [this] { surface_.AddTouchComponent(kB, 0, 0, 100, 100); }),
              "A:CANCEL A:CANCEL | ");
}

TEST_F(Touches, AreForgottenForTwoCycles) {
    const auto area = [this] { surface_.AddTouchComponent(kA, 0, 0, 100, 100); };
    Play("down 10,10", area);
    surface_.ClearTouchEvent();
    // The move and the release fall into the two cycles that are dropped. The third has no input,
    // and the new press in the fourth counts as usual.
    EXPECT_EQ(Play("move 20,10|up 20,10| |down 10,10", area), " |  |  | A:ENTER A:ON A:DOWN");
}

TEST_F(Touches, WaitWhileACycleRuns) {
    const auto area = [this](const Ref<TouchOption>& option) {
        // Copies the option into the callback, which runs after this function has returned.
        return [=, this] { surface_.AddTouchComponent(kA, 0, 0, 100, 100, 0, option); };
    };
    int handled = 0;
    const auto option = Make<TouchOption>();
    option->onTouchEvent = [&](TouchEvent& e) {
        ++handled;
        // This release arrives while DoEvents() is still handing out the press.
        if (e.type == TouchEvent::TYPE_DOWN) Send("up 10,10");
    };
    EXPECT_EQ(Play("down 10,10", area(option)), "");
    // ENTER, ON and DOWN; a fourth would mean that the release was handled in the same cycle. The
    // handler took them, so the surface noted nothing.
    EXPECT_EQ(handled, 3);
    // The area now has no handler of its own, so the release that waited shows up in the surface's
    // notes.
    EXPECT_EQ(Play(" ", area(nullptr)), "A:CLICK A:UP A:LEAVE A:LOST");
}

TEST_F(Touches, GoToTheHighestPriorityOfAllSurfaces) {
    const auto top = Make<NotingSurface>();
    surfaces_.GetSurfaceList().Add(top);
    const auto press = [&](const Ref<TouchOption>& option) {
        top->events.clear();
        // Play() sends input to the lower surface only, so the upper one gets its press here. The
        // DoEvents() within Play() then serves both.
        top->OnReceiveTouchEvent({{{.x = 10, .y = 10, .action = MotionEvent::ACTION_DOWN}}});
        return Play("down 10,10",
                    [&] {
                        surface_.AddTouchComponent(kA, 0, 0, 100, 100, 0, option);
                        top->AddTouchComponent(kB, 0, 0, 100, 100);
                    }) +
               "/" + top->events;
    };
    EXPECT_EQ(press(nullptr), "/B:ENTER B:ON B:DOWN");
    // The upper surface still has the finger from the first press, so losing to the higher
    // priority shows there as LEAVE and LOST.
    EXPECT_EQ(press(TouchOption::Create(TouchOption::FLAG_TOP_PRIORITY)),
              "A:ENTER A:ON A:DOWN/B:LEAVE B:LOST");
    top->SetLocation(50, -20);
    // The lower surface reaches from 0 to 240 both ways and the upper one from (50, -20) to (290,
    // 220), so both together are 290 wide and 260 high.
    EXPECT_EQ(surfaces_.GetBoundingRect(), Rect(0, -20, 290, 260));
}

TEST_F(Touches, AreSeenFirstByTheFormInFront) {
    Steps steps;
    const auto form = Make<TestForm>("form", steps);
    bool goesOn = false;
    surface_.RegistTouchEventHook(form,
                                  [&](TouchEvent& e) { return goesOn || e.type == TouchEvent::TYPE_UP; });
    const auto tap = [&] {
        return Play("down 10,10 up 10,10", [this] { surface_.AddTouchComponent(kA, 0, 0, 100, 100); });
    };
    EXPECT_EQ(tap(), "A:DOWN A:CLICK A:UP A:LEAVE A:LOST");
    app_.forms_.Push(form);
    EXPECT_EQ(tap(), "A:UP");
    // With touchCancelOnce set, the press comes without its ENTER and ON. One press uses the mark
    // up.
    goesOn = surface_.touchCancelOnce = true;
    EXPECT_EQ(Play("down 10,10|up 10,10", [this] { surface_.AddTouchComponent(kA, 0, 0, 100, 100); }),
              "A:DOWN | A:CLICK A:UP A:LEAVE A:LOST");
    EXPECT_FALSE(surface_.touchCancelOnce);
    app_.forms_.Pop();
    EXPECT_EQ(tap(), "A:DOWN A:CLICK A:UP A:LEAVE A:LOST");
}

TEST_F(Touches, TellWhereTheFingerIs) {
    surface_.SetLocation(20, 10);
    surface_.SetScaleRatio(200);
    Paint([this] { surface_.AddTouchComponent(kA, 0, 0, 100, 100)->value = 7; });
    TouchEvent seen;
    // The option is put on after painting, so the handler sits on the area that is already
    // registered and can ask about touches while the event is handled.
    surface_.GetComponent(0)->option = TouchOption::Create()->OnTouchEvent([&](TouchEvent& e) {
        if (e.type != TouchEvent::TYPE_DOWN) return;
        seen = e;
        EXPECT_TRUE(surface_.IsTouch());
        EXPECT_TRUE(surface_.CheckTouch(kA) && surface_.CheckFirstTouch(kA, 7));
        EXPECT_FALSE(surface_.CheckTouch(kB) || surface_.CheckTouch(kA, 8));
    });
    surface_.OnReceiveTouchEvent({{{0, 61, 50, 4, 2, 0.5f, MotionEvent::ACTION_DOWN}}});
    surfaces_.DoEvents();
    // At a scale of 200 per cent, x is (61 - 20) / 2 = 20.5, cut to 20, and y is (50 - 10) / 2 =
    // 20. The way back therefore gives 60 and not 61.
    EXPECT_EQ(seen.x, 20);
    EXPECT_EQ(seen.y, 20);
    EXPECT_EQ(seen.speedX, 8);
    EXPECT_EQ(surface_.LocalTouchToScreen(20, 20), Point(60, 50));
    EXPECT_EQ(surface_.ScreenTouchToLocal(61, 50), Point(20, 20));
}

TEST_F(Touches, AreRegisteredOnlyWhilePainting) {
    EXPECT_EQ(surface_.AddTouchComponent(kA, 0, 0, 1, 1), nullptr);
    Paint([this] { EXPECT_NE(surface_.AddTouchComponent(kA, 0, 0, 1, 1), nullptr); });
    EXPECT_EQ(surface_.GetComponentLength(), 1);
}

TEST_F(Touches, ShrinkTheGameIntoItsWindow) {
    surface_.SetSize(480, 480);
    surface_.SetScaleRatio(200);
    EXPECT_EQ(surface_.GetGameWidth(), 240);
    g_.Scale(200);
    // The game is 240 units wide, so a layout of 480 has to be halved, and the scale goes from 200
    // to 100. A layout of 240 by 240 fits as it is and needs no window.
    surface_.BeginWindow(g_, 480, 240);
    EXPECT_TRUE(surface_.IsWindowMode());
    EXPECT_EQ(g_.GetScale(), 100);
    surface_.EndWindow();
    EXPECT_EQ(g_.GetScale(), 200);
    surface_.BeginWindow(g_, 240, 240);
    EXPECT_FALSE(surface_.IsWindowMode());
}

}  // namespace
}  // namespace tarvex
