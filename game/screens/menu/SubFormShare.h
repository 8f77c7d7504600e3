#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class SubFormShare : public SubFormEx {
  public:
    SubFormShare();

    int buttonPosY_ = 0;
};

/// Invites the player to photograph the store. The main screen draws it over the map in its share state.
class SubFormShareSub : public SubFormShare {
  public:
    SubFormShareSub() { buttonPosY_ = -62; }

    bool Update() override;
    bool OnTouch(Key::ID keyId) override;
};

}  // namespace game
