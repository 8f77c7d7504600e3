#pragma once

#include <array>

namespace game {

/// A ring of a hundred cells that spins until it is stopped. The cell it comes to rest on decides.
class NegotiationReel {
  public:
    static constexpr int kCells = 100, SLOT_HEIGHT = 24, SLOT_SPEED = 6, kLength = kCells * SLOT_HEIGHT;

    /// So many of the cells win, in a random order.
    explicit NegotiationReel(int successRate = 0);

    /// Once a frame.
    void Step();
    /// It will rest one to three cells further on.
    void Stop();
    /// For nobody to see: stops it, if nobody has, and gives what it comes to rest on.
    bool RunOut();

    bool IsSpinning() const { return totalBreakDistance_ == 0; }
    bool IsAtRest() const { return isAtRest_; }
    /// In pixels, below kLength. Cell n is in the middle of the window at n * SLOT_HEIGHT.
    int Offset() const { return slotPosY_; }
    /// Cells count on around the ring in both directions.
    bool Wins(int cell) const { return slot_l[(cell % kCells + kCells) % kCells]; }
    /// Once it is at rest.
    bool HasWon() const { return Wins(slotPosY_ / SLOT_HEIGHT); }

  private:
    std::array<bool, kCells> slot_l{};
    int slotPosY_ = 0;
    int initBreakPosY_ = 0, totalBreakDistance_ = 0, slot_anim_cnt_ = 0;
    bool isAtRest_ = false;
};

}  // namespace game
