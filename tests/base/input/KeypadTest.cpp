/*
 * Drives a Keypad step by step and checks what it answers about held keys, repeats, second presses
 * and pulses. Presses and releases are gathered first, and DecideKeyState() turns them into the
 * state that the queries then see. Ask() plays a string of steps on a fresh pad and returns one
 * mark a step, so the timing can be read as text.
 */
#include "base/input/Keypad.h"

#include "base/input/Keys.h"

#include <gtest/gtest.h>

#include <string>

namespace tarvex {
namespace {

/// One letter a step: u and r hold up and right, b both, "." none. "x" where the query is true.
template <class Query>
std::string Ask(const std::string& held, Query query) {
    Keypad pad;
    std::string answers;
    for (const char step : held) {
        // Both keys go up first, so a step holds just what its letter says. A held key is thus
        // released and pressed again between two decisions, and "rrrr" must still count as one
        // long press.
        pad.KeyUp(Keys::Up | Keys::Right, false);
        const int keys =
            (step == 'u' || step == 'b' ? Keys::Up : 0) | (step == 'r' || step == 'b' ? Keys::Right : 0);
        if (keys) pad.KeyDown(keys, true, false);
        pad.DecideKeyState();
        answers += query(pad) ? 'x' : '.';
    }
    return answers;
}

TEST(Keypad, RepeatsAKeyThatIsHeldAlone) {
    // With interval 10 the press answers, nine steps are silent, and the tenth and eleventh
    // answer. In the third case the step after "b" answers at once and the next answer comes three
    // steps later, so the wait has begun anew.
    const struct {
        int interval;
        const char *held, *repeats;
    } kCases[] = {
        {10, "rrrrrrrrrrrr", "x.........xx"},
        {1, "rrr.r", "xxx.x"},
        {3, "rrrbrrrr.r", "x..xx..x.x"},
        {3, "uuuu", "...."},
        {59, "r.", "x."},
    };
    for (const auto& test : kCases) {
        EXPECT_EQ(
            Ask(test.held, [&](const Keypad& pad) { return pad.CheckKeyRepeat(Keys::Right, test.interval); }),
            test.repeats)
            << test.held;
    }
}

TEST(Keypad, TellsASecondPress) {
    // With a limit of 4, presses 3 steps apart are a pair and presses 6 apart are not. Another key
    // in between breaks the pair.
    const struct {
        const char *held, *doubles;
    } kCases[] = {
        {"r.r.", "..x."}, {"r..r", "...x"}, {"r.....r", "......."}, {"ru.r", "...."}, {"rrrr", "...."},
    };
    for (const auto& test : kCases) {
        EXPECT_EQ(Ask(test.held, [](const Keypad& pad) { return pad.CheckKeyDouble(Keys::Right, 4); }),
                  test.doubles)
            << test.held;
    }
}

TEST(Keypad, ReportsAPressOnce) {
    Keypad pad;
    pad.KeyDown(Keys::Up, true, true);
    pad.KeyUp(Keys::Up, true);  // before anybody asked
    pad.KeyBack();
    pad.DecideKeyState();
    EXPECT_TRUE(pad.IsPhysicalInput());
    EXPECT_TRUE(pad.CheckKeyState(Keys::Up));
    // GetKeyPulse() leaves the pulse in place, while CheckKeyPulse() takes it away, so asking a
    // second time finds none.
    EXPECT_TRUE(pad.GetKeyPulse(Keys::Up));
    EXPECT_TRUE(pad.CheckKeyPulse(Keys::Up));
    EXPECT_FALSE(pad.CheckKeyPulse(Keys::Up));
    EXPECT_TRUE(pad.CheckKeyState(Keys::Back));
    EXPECT_TRUE(pad.CheckKeyPulse(Keys::Back));
    EXPECT_FALSE(pad.GetKeyPulse(Keys::Back));
    pad.DecideKeyState();
    EXPECT_FALSE(pad.CheckKeyState(Keys::Up) || pad.IsPhysicalInput());
}

TEST(Keypad, HoldsTheFirstTwoSoftKeysForOneStep) {
    Keypad pad;
    pad.KeyDown(Keys::Soft1 | Keys::Soft3, true, false);
    pad.DecideKeyState();
    EXPECT_EQ(pad.GetKeyState(), Keys::Soft1 | Keys::Soft3);
    pad.DecideKeyState();
    EXPECT_EQ(pad.GetKeyState(), Keys::Soft3);
}

TEST(Keypad, CanKeepAPressToItself) {
    Keypad pad;
    pad.KeyDown(Keys::Up, false, false);
    pad.DecideKeyState();
    EXPECT_TRUE(pad.CheckKeyState(Keys::Up));
    EXPECT_FALSE(pad.CheckKeyPulse(Keys::Up));
}

TEST(Keypad, HearsOfTheReleaseWhereverTheKeysGoByThen) {
    Keypad pad;
    pad.HostKeyDown(Keys::Up, true);
    pad.DecideKeyState();
    // The release is a static call that names no pad, yet it has to reach the one that got the
    // press.
    Keypad::HostKeyUp(Keys::Up);
    pad.DecideKeyState();
    EXPECT_FALSE(pad.CheckKeyState(Keys::Up));
}

}  // namespace
}  // namespace tarvex
