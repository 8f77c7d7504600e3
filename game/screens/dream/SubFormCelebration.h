#pragma once

#include "game/screens/base/SubFormEx.h"

#include <array>

namespace game {

/// A stage that a customer walks onto, waits on for the player, and leaves.
class SubFormCelebration : public SubFormEx {
  public:
    enum TimeLineEventId { Reward, End, Start, Center, PanelAppear };
    static constexpr int PANEL_PLACE_MAX = 4, kPlacePitch = 50;

    /// Where a product may be shown above the customer.
    struct Place {
        int dx = 0, dy = 0;  // from where it is in a row of four
        bool showPanel = false, showFlash = false;
        int flashFrame = 0, productImgIds_ = 0;
        Text productNames_;
    };

    using SubFormEx::SubFormEx;

    virtual void OnDrawCustomer(const OnDrawData&) {}

    Text customerName_ = u"0";
    std::array<Place, PANEL_PLACE_MAX> places_;

  protected:
    // What the two logic classes share

    /// A tap skips a walk, or sends the waiting customer off: then it says true.
    bool WalkOn(Key::ID keyId);
    /// It closes once the customer has left.
    bool UpdateWalk();
};

class SubFormCustomerDream : public SubFormCelebration {
  public:
    SubFormCustomerDream();
};

class SubFormCustomerVisit : public SubFormCelebration {
  public:
    SubFormCustomerVisit();
};

}  // namespace game
