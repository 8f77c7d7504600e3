#pragma once

namespace game {

/// Time passes: one step of the store and its calendar, after the update of the world in which its people
/// walk. It needs no main screen; what opens by itself is shown only where there is one.
class Simulation {
  public:
    /// What a step leaves to whoever keeps the game.
    struct Turned {
        bool hour = false, year = false;
        bool isSaveDue = false;  // three times a day
    };
    static Turned Step();
};

}  // namespace game
