#pragma once

namespace game {

/// What begins by itself at the end of a step. It leaves the rest to the next one when something has opened,
/// so that it is kept as a part of the game's state.
class News {
  public:
    /// Once a step.
    static void Tell();
};

}  // namespace game
