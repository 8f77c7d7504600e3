/*
 * Decides when a screen that the player didn't ask for may open, by the steps since the last one,
 * the place in the clock's month and whether the hand rests. Watch samples the input and counts
 * the frames that the questions then read, so their answers are only as fresh as its last call.
 */
#include "game/events/Lull.h"

#include "base/app/IApplication.h"
#include "base/input/Canvas.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Screens.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "host/Input.h"

#include <algorithm>
#include <utility>

namespace game {
namespace {

// Frames
constexpr int kRest = 15, kPatience = 90, kMoment = 15;

/// The player's.
struct Hand {
    bool isHeld = false;  // it presses something
    int rested = kRest;
    int awaited = 0;  // for so long something has waited for its rest, while it held nothing
    bool isAwaited = false;
    host::input::Position pointer{};

    void Watch() {
        const host::input::Position before = std::exchange(pointer, host::input::Mouse());
        isHeld = Canvas::GetInstance().IsAnyInput();
        const bool moves = pointer.x != before.x || pointer.y != before.y || host::input::Wheel().y != 0;
        rested = isHeld || moves ? 0 : std::min(rested + 1, kRest);
        // IsHandAtRest sets the flag and this clears it, so the wait grows only while somebody
        // keeps asking. A full rest or a frame without a question sets it back to 0, while a held
        // press merely pauses it.
        if (!std::exchange(isAwaited, false) || rested == kRest)
            awaited = 0;
        else if (!isHeld)
            ++awaited;
    }
} hand;

int framesSinceLast = 0;  // such a screen has closed

int StepsSinceLast() {
    return CElapsedTime::GetTotalFrame() - S::LastInterruption();
}

}  // namespace

// The hand is asked last, so its patience starts to run only once the other conditions hold.
bool Lull::IsNow() {
    return !MainScreen::Current() ||
           (IsStoreOpen() && StepsSinceLast() >= STEPS && !IsEvening() && IsHandAtRest());
}

bool Lull::IsSequel() {
    return IsStoreOpen() && !hand.isHeld && framesSinceLast <= kMoment;
}

bool Lull::IsStoreOpen() {
    MainScreen* main = MainScreen::Current();
    return !main || (AppData::IsTopForm(&main->Form()) && main->IsState(MainScreen::STATE_MAIN));
}

bool Lull::IsHandAtRest() {
    hand.isAwaited = true;
    return hand.rested >= kRest || (!hand.isHeld && hand.awaited >= kPatience);
}

bool Lull::IsEvening() {
    constexpr int kBefore = 60, kAfter = 10;
    constexpr int kReports = kBefore + PlayerData::middleWindow_animeTime[6] + kAfter;
    return S::ElapsedTime() % CElapsedTime::MONTH_FRAME >= CElapsedTime::MONTH_FRAME - kReports;
}

void Lull::Watch() {
    static int lastFrame = 0, known = 0;
    const int frame = IApplication::TotalFrames(), interruptions = screens::CountInterruptions();
    // Watch runs in each frame of the store, so a gap in the frame numbers means that another
    // screen lay over it.
    const bool wasCovered = frame > std::exchange(lastFrame, frame) + 1;
    hand.Watch();
    // Tested before the cover, because an interruption covers the store too and would otherwise
    // pass for a screen of the player's own.
    if (std::exchange(known, interruptions) != interruptions) {
        S::LastInterruption = CElapsedTime::GetTotalFrame();
        framesSinceLast = 0;
    } else if (wasCovered) {
        framesSinceLast = kMoment + 1;  // by a screen that the player has opened
    } else if (!hand.isHeld) {
        ++framesSinceLast;
    }
}

}  // namespace game
