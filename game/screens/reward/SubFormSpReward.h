#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class SubFormSpReward : public SubFormEx {
  public:
    enum TimeLineEventId { END, START };

    SubFormSpReward();

    virtual void OnDrawCustomer(const OnDrawData& /*data*/) {}

    int productImg_ = 0;
    Text productName_;
};

/// Presents the special product that a competition has brought.
class SubFormSpRewardSub final : public SubFormSpReward {
  public:
    explicit SubFormSpRewardSub(int productId);

    bool Update() override;
    bool OnClick(Key::ID keyId) override;
};

}  // namespace game
