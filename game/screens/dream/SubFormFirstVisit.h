#pragma once

#include "game/screens/base/Notice.h"
#include "game/screens/dream/Thanks.h"
#include "game/shell/Screens.h"

namespace game {

class CustomerData;

class SubFormFirstVisit : public SubFormEx {
  public:
    SubFormFirstVisit();

    virtual void OnDrawCustomer(const OnDrawData&) {}

    Text customerName_ = u"0", areaName_ = u"0", comment_ = u"0";
    Text gift_ = u"";                                            // stands in place of the area
    int visitedCustomerNum_ = 0, maxAppearableCustomerNum_ = 0;  // of those who can come to this store
    bool isRegular_ = false, hasSpoken_ = false;
};

/// Customers have come in for the first time, and are shown one after the other. The player may hear the
/// dreams, and give a nickname. Whoever finds a favourite says so after a tap, and gives something.
class SubFormFirstVisitSub final : public Notice<SubFormFirstVisit> {
  public:
    explicit SubFormFirstVisitSub(const screens::FirstVisit& news);

    bool Update() override;
    void OnTouchTextInput(Key::ID keyId) override;
    bool OnClick(Key::ID keyId) override;
    bool OnTouch(Key::ID keyId) override;
    bool OnSelectBack() override;
    void OnFinish() override;
    void OnDrawCustomer(const OnDrawData& data) override;

  private:
    struct Visitor {
        CustomerData* customer;
        Thanks thanks;
    };

    void Greet();
    /// To what the customer says next, else to the next one. False when all has been said.
    bool GoOn();
    Visitor& Now() { return visitors_.at(shown_); }

    std::vector<Visitor> visitors_;
    std::size_t shown_ = 0;
};

}  // namespace game
