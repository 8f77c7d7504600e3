#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class SubFormReview : public SubFormEx {
  public:
    SubFormReview();

    int GetRewardAmount() const { return 20; }
};

/// Asks for a review of the game. The reward is given by an event, whose row decides how often.
class SubFormReviewSub : public SubFormReview {
  public:
    bool Update() override;
    bool OnTouch(Key::ID keyId) override;
};

}  // namespace game
