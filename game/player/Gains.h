#pragma once

#include <cstdint>

namespace game {

/// What was added to the player's currencies for him to see it come in: the first gain of each stands beside
/// the amount for a while, flows into it, and is booked then.
class Gains {
  public:
    struct Counter {
        std::int64_t shown;  // with what has flowed in
        std::int64_t total;  // with all gains
        std::int64_t left;   // of the gain
        bool isFlowing;      // there is one
    };
    static Counter Money();
    static Counter Idea();
    static Counter KPoint();

    /// Once a step, also while a screen covers the store.
    static void Step();
};

}  // namespace game
