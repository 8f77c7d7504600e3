#pragma once

namespace game {

/// First visits, dreams that have come true and new regulars. So that none of them interrupts the player by
/// itself, they are told together, once in three hours and a few at a time.
class CustomerNews {
  public:
    /// Tells them when it is time.
    static void Update();
    static void Tell();
};

}  // namespace game
