#pragma once

namespace game {

/// What the game has to tell by itself and can keep for a while. Each thing waits for a lull of its own, as a
/// part of the game's state; the reports of a day and a year, which come in time, open in between.
class News {
  public:
    /// Once a step.
    static void Tell();
};

}  // namespace game
