#pragma once

namespace game {

/// Time passes: one step of the store with its people, and of its calendar. It needs no main screen; what
/// opens by itself is shown only where there is one.
class Simulation {
  public:
    /// What a step leaves to whoever keeps the game.
    struct Turned {
        bool hour = false, year = false;
        bool isSaveDue = false;  // three times a day
        bool isStopped = false;  // the main screen has turned to something else
    };
    static Turned Step();
};

}  // namespace game
