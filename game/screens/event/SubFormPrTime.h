#pragma once

#include "game/screens/base/Notice.h"

namespace game {

class SubFormPrTime : public SubFormEx {
  public:
    SubFormPrTime();

    bool HasPromotion() const { return prSebFrame_ >= 0; }

    int prSebFrame_ = -1;
};

/// Last night's promotion had an effect.
class SubFormPrTimeSub final : public Notice<SubFormPrTime> {
  public:
    SubFormPrTimeSub();
};

}  // namespace game
