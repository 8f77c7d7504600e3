/*
 * A help window in two layers: the base holds the texts that the layout shows, and the subclass
 * fills them by the Type it was built with.
 */
#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class SubFormHowToPurchase : public SubFormEx {
  public:
    enum TimeLineEventId { Purchase, PR };

    SubFormHowToPurchase();

    Text title_, helpText_;
};

/// Explains stocking or advertising.
class SubFormHowToPurchaseSub final : public SubFormHowToPurchase {
  public:
    enum class Type { Purchase, PR };

    explicit SubFormHowToPurchaseSub(Type type) : helpType_(type) {}

    bool Init() override;

  private:
    Type helpType_;
};

}  // namespace game
