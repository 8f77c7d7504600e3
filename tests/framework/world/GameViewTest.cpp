/*
 * Checks how areas registered while painting turn touches into keys and form values. Each cycle of
 * Play paints anew, hands over at most one touch event and then lets the surfaces handle it. Keys
 * are read through TakeKeys and values from the form of the stage, where they stay until they are
 * overwritten. A finger left down would reach into the next case, so scripts often end by lifting
 * it and letting empty cycles pass.
 */
#include "base/types/Dir.h"
#include "framework/core/R.h"
#include "tests/framework/world/Stage.h"

#include <gmock/gmock.h>

#include <sstream>

namespace tarvex::framework {
namespace {

using testing::ElementsAre;
using V = TfGameView;

class GameView : public Stage {
  protected:
    /// Registers areas as in a paint.
    void Paint(const std::function<void()>& regist) {
        // Areas of the last paint are dropped first. AddTouch gives null outside of a
        // registration, so regist has to run between its begin and end.
        app_.surfaces_.ClearTouchComponent();
        app_.surfaces_.BeginTouchRegist(g_);
        regist();
        app_.surfaces_.EndTouchRegist(g_);
    }
    /// "down 10,20|move 10,30|up 10,30", a cycle for each.
    void Play(const std::string& script, const std::function<void()>& regist) {
        // A cycle without words paints and handles events with no touch. It is written as a space
        // because getline yields nothing after a final bar: "up 20,20| | " has three cycles, "up
        // 20,20||" only two.
        std::istringstream cycles(script);
        for (std::string cycle; std::getline(cycles, cycle, '|');) {
            Paint(regist);
            std::istringstream words(cycle);
            std::string step;
            MotionEvent evt;
            float x = 0, y = 0;
            char comma = 0;
            if (words >> step >> x >> comma >> y) {
                const int action = step == "down"   ? MotionEvent::ACTION_DOWN
                                   : step == "move" ? MotionEvent::ACTION_MOVE
                                                    : MotionEvent::ACTION_UP;
                evt.pointers.push_back({.x = x, .y = y, .action = action});
                view_->OnReceiveTouchEvent(evt);
            }
            app_.surfaces_.DoEvents();
        }
    }
    /// The keys that were pressed since the last call.
    int TakeKeys() {
        Canvas& canvas = Canvas::GetInstance();
        canvas.DecideKeyState();
        int keys = 0;
        for (int key = Canvas::KEY_LEFT; key <= Canvas::KEY_SOFT4; key <<= 1)
            keys |= canvas.CheckKeyPulse(key) || canvas.CheckKeyState(key) ? key : 0;
        canvas.DecideKeyState();  // a click ends
        return keys;
    }
    static Rect RectOf(const Ref<TouchComponent>& area) {
        return {area->x, area->y, area->width, area->height};
    }

    Graphics g_;
};

// Overlapping areas are cut in the middle of the smaller overlap. Rows from 0 to 40 and from 30 to
// 70 overlap by 10 and meet at 35. An odd overlap of 9, from 41 to 50, is cut at 46, so the second
// area loses the extra one. In the third case 10 across is less than 30 down, so only the widths
// shrink.
TEST_F(GameView, SharesTheSpaceWhereAreasOverlap) {
    const struct {
        const char* name;
        Rect first, second, shared[2];
    } kCases[] = {
        {"rows", {0, 0, 100, 40}, {0, 30, 100, 40}, {{0, 0, 100, 35}, {0, 35, 100, 35}}},
        {"columns", {0, 0, 50, 40}, {41, 0, 50, 40}, {{0, 0, 46, 40}, {46, 0, 45, 40}}},
        {"the smaller overlap", {0, 0, 50, 50}, {40, 20, 50, 50}, {{0, 0, 45, 50}, {45, 20, 45, 50}}},
        {"apart", {0, 0, 10, 10}, {20, 20, 10, 10}, {{0, 0, 10, 10}, {20, 20, 10, 10}}},
    };
    for (const auto& test : kCases) {
        SCOPED_TRACE(test.name);
        Paint([&] {
            const auto add = [](const Rect& r, Ref<TouchOption> option = nullptr) {
                return V::AddTouch(nullptr, V::ID_PLUS, static_cast<float>(r.X), static_cast<float>(r.Y),
                                   static_cast<float>(r.Width), static_cast<float>(r.Height), 1, option);
            };
            const auto first = add(test.first), second = add(test.second);
            EXPECT_EQ(RectOf(first), test.shared[0]);
            EXPECT_EQ(RectOf(second), test.shared[1]);
            // Another priority, and another owner, take nothing.
            add(test.second, TouchOption::Create(TouchOption::FLAG_MAX_PRIORITY));
            const auto component = Make<ComponentBase>(u"other");
            const Temporarily current(UIComponent::Current, component.Get());
            EXPECT_EQ(RectOf(add(test.first)), test.first);
            EXPECT_EQ(RectOf(first), test.shared[0]);
        });
    }
}

TEST_F(GameView, GivesAreasTheMarginsOfTheirKind) {
    Paint([&] {
        const auto row = V::AddTouch(nullptr, V::ID_SLIST, 100, 50, 80, 12, V::VALUE_SELECT);
        EXPECT_EQ(RectOf(row), Rect(20, 47, 150, 18));
        const auto edge = V::AddTouch(nullptr, V::ID_DLGCMD, -20, 230, 50, 20, 0);
        // The kind adds 31 at each side and 18 above and below, so -20 to 30 becomes -51 to 61 and
        // 230 to 250 becomes 212 to 268. The view of 240 by 240 then cuts this to 0 to 61 and 212
        // to 240, unless the screen limit is cancelled as below.
        EXPECT_EQ(RectOf(edge), Rect(0, 212, 61, 28));
        EXPECT_TRUE(edge->Check(TouchOption::FLAG_SAME_ID));
        const auto free = V::AddTouch(nullptr, V::ID_DLGCMD, -20, 300, 50, 20, 0,
                                      TouchOption::Create(TouchOption::FLAG_CANCEL_SCREEN_LIMIT));
        EXPECT_EQ(RectOf(free), Rect(-51, 282, 112, 56));
        EXPECT_EQ(V::AddTouch(nullptr, V::ID_TAB, 0, 0, 9, 9, 0,
                              TouchOption::Create(TouchOption::FLAG_CANCEL_COMPONENT)),
                  nullptr);
        EXPECT_THROW(V::AddTouch(nullptr, 99, 0, 0, 9, 9), port::ArgumentException);
    });
    EXPECT_EQ(V::AddTouch(nullptr, V::ID_TAB, 0, 0, 9, 9), nullptr);
}

TEST_F(GameView, TurnsTouchesIntoKeysAndValues) {
    using K = Canvas;
    const struct {
        const char* name;
        // A value joins the form's value to write with the number to write there, so VALUE_SELECT
        // | 3 sets VALUE_SELECT to 3. A key id writes nothing and leaves the -1 that is set before
        // each case.
        int id, value;
        const char* script;
        // A command writes its value when the finger goes down but gives its key only when it is
        // lifted. A held key and a page give theirs while the finger is still down.
        int keys, selected;
    } kCases[] = {
        {"a button", V::ID_BUTTON, 0, "down 20,20|up 20,20", K::KEY_SELECT, -1},
        {"a command", V::ID_DLGCMD, V::VALUE_SELECT | 3, "down 20,20|up 20,20", K::KEY_SELECT, 3},
        {"only touched", V::ID_DLGCMD, V::VALUE_SELECT | 3, "down 20,20", 0, 3},
        {"a key's click", V::ID_KEYCLICK, V::KEYID_LEFT, "down 20,20|up 20,20", K::KEY_LEFT, -1},
        {"a value's click", V::ID_KEYCLICK, V::VALUE_SELECT | 3, "down 20,20|up 20,20", 0, 3},
        {"a held key", V::ID_KEYPRESS, V::KEYID_UP, "down 20,20", K::KEY_UP, -1},
        {"a tab", V::ID_TAB, V::VALUE_SELECT | 2, "down 20,20|up 20,20", 0, 2},
        {"a page", V::ID_PAGE_R, V::VALUE_SELECT | 5, "down 20,20", K::KEY_RIGHT, 5},
    };
    for (const auto& test : kCases) {
        SCOPED_TRACE(test.name);
        TakeKeys();
        form_->values[V::VALUE_SELECT] = -1;
        Play(test.script, [&] { V::AddTouch(nullptr, test.id, 0, 0, 100, 100, test.value); });
        EXPECT_EQ(TakeKeys(), test.keys);
        EXPECT_EQ(form_->values[V::VALUE_SELECT], test.selected);
        // Lifts the finger for the scripts that leave it down, and lets two empty cycles pass
        // before the next case.
        Play("up 20,20| | ", [&] { V::AddTouch(nullptr, test.id, 0, 0, 100, 100, test.value); });
    }
    EXPECT_EQ(V::Join(1, 5), 65541);
    // A type that is already in the high half isn't shifted again: 1 * 65536 + 5 and 65536 + 5 are
    // both 65541.
    EXPECT_EQ(V::Join(65536, 5), 65541);
}

TEST_F(GameView, ReadsATrackBarByItsSteps) {
    const auto bar = [&] { V::DrawTrackBar(g_, 60, 20, 100, V::VALUE_SELECT, 4, Graphics::ANCHOR_CENTER); };
    // Four steps over the bar from 10 to 110 are 25 apart. 55 lies 1.8 steps in and rounds to 2,
    // 15 lies 0.2 in and rounds to 0, and 200 is past the end and stays at 4.
    for (const auto& [x, step] : {std::pair(15, 0), {55, 2}, {109, 4}, {200, 4}}) {
        SCOPED_TRACE(x);
        form_->values[V::VALUE_SELECT] = 0;
        Play("down 12,20|move " + std::to_string(x) + ",20", bar);
        EXPECT_EQ(form_->values[V::VALUE_SELECT], step);
        Play("up 12,20| | ", bar);
    }
}

TEST_F(GameView, TurnsPagesOnEitherHalf) {
    const auto arrows = [&] {
        // The arrow upward has the same place as the right one and is drawn after it, yet a touch
        // on the right half has to turn to the right.
        for (const int dir : {Dir::LEFT, Dir::RIGHT, Dir::UP})
            V::DrawPageArrow(g_, dir == Dir::LEFT ? 20 : 220, 120, dir, V::VALUE_SELECT | dir, false, 0);
    };
    for (const auto& [place, key, dir] :
         {std::tuple("40,60", Canvas::KEY_LEFT, Dir::LEFT), {"200,100", Canvas::KEY_RIGHT, Dir::RIGHT}}) {
        SCOPED_TRACE(place);
        TakeKeys();
        Play(std::string("down ") + place, arrows);
        EXPECT_EQ(TakeKeys(), key);
        EXPECT_EQ(form_->values[V::VALUE_SELECT], dir);
        Play(std::string("up ") + place + "| | ", arrows);
    }
}

TEST_F(GameView, MarksAnEntryBeforeItIsChosen) {
    const auto entries = [] {
        for (const int row : {0, 1}) {
            V::AddTouch(nullptr, V::ID_LIST, 0, static_cast<float>(row * 100), 200, 50, V::VALUE_SELECT | row,
                        TouchOption::Create(TouchOption::FLAG_MARKER));
        }
    };
    const auto tap = [&](int y) {
        const std::string at = " 20," + std::to_string(y);
        Play("down" + at + "|up" + at + "| | ", entries);
        return TakeKeys();
    };
    // The first tap on an entry only marks it, and a tap on another entry moves the mark. It takes
    // a second tap on the marked one to give the key.
    EXPECT_EQ(tap(20), 0);
    EXPECT_TRUE(V::CheckMarker(V::ID_LIST, V::VALUE_SELECT));
    EXPECT_EQ(tap(120), 0);
    EXPECT_TRUE(V::CheckMarker(V::ID_LIST, V::VALUE_SELECT | 1));
    EXPECT_EQ(tap(120), Canvas::KEY_SELECT);
    tap(20);
    tap(220);  // beside them
    EXPECT_FALSE(V::CheckMarker(V::ID_LIST, V::VALUE_SELECT));
}

TEST_F(GameView, ScrollsAListWithItsSelection) {
    form_->values[V::VALUE_SELECT] = 2;
    Play("down 215,25|move 215,120|move 215,239", [&] {
        V::AddTouch(&g_, V::ID_VSCROLLBAR, 210, 20, 6, 200, V::VALUE_SCROLL,
                    TouchOption::Create({10, 4, V::VALUE_SELECT}));
    });
    // 10 entries less the 4 that fit leave 6 to scroll, even with the finger at 239, past the
    // bar's end at 220. The selection moves by the same 6, from 2 to 8.
    EXPECT_EQ(form_->values[V::VALUE_SCROLL], 6);
    EXPECT_EQ(form_->values[V::VALUE_SELECT], 8);
}

TEST_F(GameView, OffersTouchesToTheOwnerFirst) {
    struct Owner : ComponentBase {
        using ComponentBase::ComponentBase;
        // The result says whether the touch goes on: after false the button gives no key, after
        // true it gives KEY_SELECT.
        bool OnTouchEvent(TouchEvent& e) override {
            types.push_back(e.type);
            EXPECT_EQ(UIComponent::Current, this);
            return goesOn;
        }
        std::vector<int> types;
        bool goesOn = false;
    };
    auto owner = Make<Owner>(u"owner");
    const auto regist = [&] {
        const Temporarily current(UIComponent::Current, owner.Get());
        V::AddTouch(nullptr, V::ID_BUTTON, 0, 0, 100, 100);
    };
    Play("down 20,20|up 20,20", regist);
    EXPECT_THAT(owner->types, testing::Contains(TouchEvent::TYPE_UP));
    EXPECT_EQ(TakeKeys(), 0);
    owner->goesOn = true;
    Play(" | |down 20,20|up 20,20", regist);
    EXPECT_EQ(TakeKeys(), Canvas::KEY_SELECT);

    // One that is gone when the finger is lifted doesn't choose anything on the form.
    Play(" | |down 20,20", regist);
    // The area has to be registered while the owner still exists, and only then is the owner
    // dropped. The script has a single cycle because a second one would register the area with
    // null as its owner.
    Play("up 20,20", [&] {
        regist();
        owner = nullptr;
    });
    EXPECT_EQ(TakeKeys(), 0);
}

TEST(TouchKinds, TakeTheirMarginsLeftRightTopBottom) {
    const int id = TfGameView::CreateTouchComponent(1, 2, 3, 4, false, false, nullptr);
    EXPECT_GE(id, 4);  // after those that there are
    // Padding takes left, top, right, bottom, so the second and third arguments change places.
    EXPECT_EQ(TfGameView::Touches().Get(id).Margin, Padding(1, 3, 2, 4));
}

}  // namespace
}  // namespace tarvex::framework
