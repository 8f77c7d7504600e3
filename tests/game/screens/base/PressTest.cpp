/*
 * Measures how long a newly seen screen ignores presses, and checks that a finger already down
 * when a screen opens doesn't press anything on it. TimeToClose presses again and again until
 * another form is on top, and the tests compare the time that took with PressGate::kPauseMs. A
 * talk that opens unasked must outlast the pause, while a dialog pushed over another must close
 * sooner.
 */
#include "base/input/PressGate.h"
#include "game/player/AppData.h"
#include "game/screens/base/SubFormDialog.h"
#include "game/screens/event/SubFormTalk.h"
#include "game/shell/Screens.h"
#include "game/state/S.h"
#include "host/Clock.h"
#include "host/Program.h"
#include "tests/support/game/ScreenDriver.h"

namespace game {
namespace {

/// Which presses a screen takes.
class PressTest : public support::ScreenFixture {
  protected:
    static constexpr Point kMiddle{120, 200};

    PressTest() { game.NewQuietGame(); }

    /// By which `press` has closed the screen, in milliseconds since it was first seen; -1 when it never
    /// does.
    std::int64_t TimeToClose(const Ref<TfFormBase>& form, const std::function<void()>& press) {
        // The form is on view for two frames before the clock starts, so the time counts from when
        // it was seen.
        game.Frames(2);
        const std::int64_t start = host::clock::MonotonicMs();
        for (int presses = 0; presses < 20; ++presses) {
            press();
            if (game.Top() != form) return host::clock::MonotonicMs() - start;
        }
        return -1;
    }
    void PressReturn() {
        game.Input("1 key return");
        game.Frames(4);
    }
};

TEST_F(PressTest, WhatOpensByItselfWaitsForAHandThatHasSeenIt) {
    const auto main = game.Top();
    for (const int speed : {AppData::GAME_SPEED_NORMAL, AppData::GAME_SPEED_MID, AppData::GAME_SPEED_HIGH}) {
        S::System::GameSpeed = speed;
        game.Frames(3);
        for (const bool byKey : {false, true}) {
            const auto talk = screens::Open(screens::Talk{.texts = {u"あ"}});
            const std::int64_t time =
                TimeToClose(talk, [&] { byKey ? PressReturn() : game.TapAtOnce(kMiddle); });
            EXPECT_THAT(time, testing::AllOf(testing::Ge(PressGate::kPauseMs), testing::Le(900)))
                << "speed " << speed << (byKey ? ", by key" : ", by touch");
            // The next round opens its talk over the same form, so the closed one must be gone
            // first.
            ASSERT_TRUE(game.Until([&] { return game.Top() == main; }));
        }
    }
}

TEST_F(PressTest, WhatThePlayerOpensAnswersAtOnceButNotToASecondClick) {
    const auto dialog = [] { return SubFormDialogSub::MakeDialog(u"？"); };
    const auto press = [&](Key::ID button) {
        const Ref<TouchComponent> area = SubFormEx::GetTouchComponent(button);
        // A button that isn't there yet still costs a frame, so time passes between tries.
        if (!area) return game.Frames();
        game.TapAtOnce({area->x + area->width / 2, area->y + area->height / 2});
    };
    const auto lower = screen.Open(dialog()), upper = dialog();
    lower->Push(upper);
    EXPECT_LT(TimeToClose(upper, [&] { press(Key::_1); }), PressGate::kPauseMs);
    // A dialog that never closes gives -1, which also passes the comparison above; this check
    // rules that out.
    ASSERT_EQ(game.Top(), lower) << game.Top()->ClassName().ToUtf8() << upper->result_;
    // The lower dialog reappears under the hand that closed the upper one, so now the full pause
    // holds.
    EXPECT_GE(TimeToClose(lower, [&] { press(Key::_1); }), PressGate::kPauseMs);
}

TEST_F(PressTest, AFingerThatWasDownBeforeTheScreenOpenedPressesNothing) {
    const auto first = screen.Open(SubFormDialogSub::MakeDialog(u"？"));
    const Rect yes = first->GetRect(4);
    const Point at(yes.X + yes.Width / 2, yes.Y + yes.Height / 2);
    const auto second = SubFormDialogSub::MakeDialog(u"？");
    host::program::StartStep([&, frame = 0]() mutable {
        if (++frame == 10) first->Push(second);
        return frame == 10;
    });
    // The finger rests on one spot for sixty points. The second dialog arrives at the tenth step
    // with its button in the same place, so the release falls on it.
    game.Drag(std::vector<Point>(60, at));
    game.Frames(10);
    EXPECT_EQ(game.Top(), second);
}

}  // namespace
}  // namespace game
