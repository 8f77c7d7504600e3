#pragma once

namespace game {

/// First visits, dreams that have come true and new regulars. So that each of them doesn't interrupt the
/// player, they wait for the next notice of something else, three hours at most, and come right after it.
class CustomerNews {
  public:
    /// At the end of a step, when whatever else is due has been opened.
    static void Update(bool isNewHour);
    /// Now.
    static void Tell();

  private:
    static inline bool isDue_ = false;
};

}  // namespace game
