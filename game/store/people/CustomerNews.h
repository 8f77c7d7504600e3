#pragma once

namespace game {

/// First visits, dreams that have come true and new regulars.
class CustomerNews {
  public:
    /// One of them. The next one follows in the next step.
    static void Tell();
};

}  // namespace game
