#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class SubFormCustomerRecommended : public SubFormEx {
  public:
    SubFormCustomerRecommended();
};

/// A grid of products to recommend, which has no data behind it. Only a script can open it.
class SubFormCustomerRecommendedSub : public SubFormCustomerRecommended {
  public:
    bool OnSelectedScrollList(int /*id*/) override { return false; }
};

}  // namespace game
