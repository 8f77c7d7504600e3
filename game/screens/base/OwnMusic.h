#pragma once

#include "game/player/AppData.h"

#include <optional>
#include <utility>

namespace game {

/// What plays while a screen is open. Afterwards what was heard before begins anew, or the silence.
class OwnMusic {
  public:
    /// From now on the screen may do as it likes.
    void Begin() {
        if (!before_) before_ = AppData::GetPlayingBgm();
    }
    void Play(int bgmId) {
        Begin();
        AppData::PlayBgm(bgmId);
    }
    void End() {
        if (!before_) return;
        const int before = *std::exchange(before_, std::nullopt);
        if (before == -1) return AppData::StopBgm();
        AppData::PlayBgm(before);
    }

  private:
    std::optional<int> before_;  // -1: nothing
};

}  // namespace game
