/*
 * Decides a negotiation by chance: the cells are shuffled once, the strip is moved a step at a
 * time, and the cell under the middle when the braking is over gives the result. Until Stop is
 * called it goes round without end.
 */
#include "game/screens/alliance/NegotiationReel.h"

#include "game/shell/Easing.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"

namespace game {

// The rate is the exact number of winning cells: 30 gives 30 of the hundred, and anything above
// 100 fills them all.
NegotiationReel::NegotiationReel(int successRate) {
    std::fill_n(slot_l.begin(), std::clamp(successRate, 0, kCells), true);
    MyExtensions::Shuffle(slot_l);
}

void NegotiationReel::Step() {
    constexpr int kBrakingFrames = 45;
    if (IsSpinning()) {
        slotPosY_ = (slotPosY_ + SLOT_SPEED) % kLength;
    } else if (slot_anim_cnt_ <= kBrakingFrames) {
        // The way is measured from where the braking began, not added up, so rounding cannot build
        // up and the last step lands on the edge of a cell.
        const int way = Easing::OutQuad(slot_anim_cnt_++, kBrakingFrames, totalBreakDistance_, 0);
        slotPosY_ = (initBreakPosY_ + way) % kLength;
    } else {
        isAtRest_ = true;
    }
}

void NegotiationReel::Stop() {
    initBreakPosY_ = slotPosY_;
    // The remainder is taken off so that it rests exactly on a cell. From offset 100, two cells
    // give 48 - 4 = 44 and a stop at 144, which is cell 6. The distance is at least 6, so it also
    // ends IsSpinning.
    totalBreakDistance_ = (1 + Util::Random(3)) * SLOT_HEIGHT - slotPosY_ % SLOT_HEIGHT;
    const int stop = (initBreakPosY_ + totalBreakDistance_) % kLength;
    Trace(u"SLOT  Break index ", stop / SLOT_HEIGHT, u" : Break at Y = ", initBreakPosY_, u", Stop at Y ",
          stop, u" break distance ", totalBreakDistance_, u" rusult  ", Wins(stop / SLOT_HEIGHT));
}

bool NegotiationReel::RunOut() {
    if (IsSpinning()) Stop();
    while (!IsAtRest())
        Step();
    return HasWon();
}

}  // namespace game
