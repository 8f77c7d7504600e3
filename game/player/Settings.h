#pragma once

#include "game/Prelude.h"

namespace game {

/// What the player has set for all games. The kinds are those of the touch values: TfGameView::VALUE_QUALITY,
/// _GAMESPEED, _BGM_VOLUME, _SE_VOLUME, _CURRENCY and _ORIENTATION.
class Settings {
  public:
    static bool IsSetting(int kind);
    /// 0 for any other kind.
    static int Get(int kind);
    /// Stores the value and applies it at once.
    static void Set(int kind, int value);
};

}  // namespace game
