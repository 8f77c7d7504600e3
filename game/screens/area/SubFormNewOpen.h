/*
 * Declares the opening notice: the base carries the values for the layout, and the Sub class fills
 * them on construction.
 */
#pragma once

#include "game/screens/base/Notice.h"

namespace game {

class SubFormNewOpen : public SubFormEx {
  public:
    enum TimeLineEventId { End };

    SubFormNewOpen();

    Text convenienceName_;
    int storeSebFrame_ = 0;
};

/// The store opens.
class SubFormNewOpenSub final : public Notice<SubFormNewOpen> {
  public:
    static constexpr int TOTAL_SPAN = 60;

    SubFormNewOpenSub();
};

}  // namespace game
