#pragma once

namespace game {

/// The moments in which something may open that the player hasn't asked for: he has seen his store for a
/// while since the last time, and isn't about to press anything.
///
/// Whoever has something to tell asks first, and until then lets it not happen. So what waits is a part of
/// the game's state and of each save. Where there is no main screen, nobody is interrupted.
class Lull {
  public:
    /// From one such screen to the next, in steps of the game's clock.
    static constexpr int STEPS = 360;

    static bool IsNow();
    /// Such a screen has just closed. What belongs to it needn't wait for a lull.
    static bool IsSequel();
    /// The store is shown and its clock runs.
    static bool IsStoreOpen();
    /// Nothing is held, and the last press and the mouse's last move are half a second ago. Whoever never
    /// rests is interrupted between two presses.
    static bool IsHandAtRest();
    /// The day's last minutes belong to its reports.
    static bool IsEvening();

    /// In each frame of the store.
    static void Watch();
};

}  // namespace game
