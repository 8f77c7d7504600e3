#pragma once

#include "game/shell/Prelude.h"

namespace tarvex::framework {
class TfFormBase;
}

namespace game {

/// What the simulation may ask of the main screen.
class MainScreen {
  public:
    virtual ~MainScreen() = default;

    /// The one that the simulation speaks to; null until it has been made.
    static MainScreen*& Current() noexcept {
        static MainScreen* current = nullptr;
        return current;
    }

    virtual TfFormBase& Form() = 0;
};

}  // namespace game
