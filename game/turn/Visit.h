#pragma once

#include "base/port/Bytes.h"
#include "game/Prelude.h"

#include <cstddef>
#include <optional>
#include <vector>

namespace game {

/// The time since a game was loaded or saved by hand. As long as the player only looks at one beside which a
/// newer save lies, it isn't saved by itself.
class Visit {
  public:
    void Begin(bool hasNewerSave);
    void NoteDeed() noexcept { isPlayed_ = true; }
    /// The main screen is on top again, and something may have been done in the one that covered it.
    void NoteReturn();
    /// The game has been packed. Its time stands still under a screen and while the player builds: what
    /// differs then is his doing.
    void Compare(const std::vector<std::optional<Bytes>>& blocks);

    /// For an hour of the game at most.
    bool IsOnlyLook() const;

  private:
    bool isPlayed_ = true;
    int start_ = 0;
    struct {
        int time = 0;
        std::optional<std::size_t> content;  // none: as it was loaded or saved
    } last_;
};

}  // namespace game
