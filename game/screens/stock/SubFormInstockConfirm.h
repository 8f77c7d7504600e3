/*
 * A notice about delivered units, whose number sits in the layout class because the window's title
 * is bound to it there.
 */
#pragma once

#include "game/screens/base/Notice.h"
#include "game/screens/base/SubFormEx.h"

namespace game {

class SubFormInstockConfirm : public SubFormEx {
  public:
    SubFormInstockConfirm();

    int insPurchaseNum_ = 0;
};

/// The emergency delivery has come.
class SubFormInstockConfirmSub final : public Notice<SubFormInstockConfirm> {
  public:
    static constexpr int TOTAL_SPAN = 30;

    explicit SubFormInstockConfirmSub(int purchaseNum);
};

}  // namespace game
