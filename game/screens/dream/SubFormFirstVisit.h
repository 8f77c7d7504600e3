#pragma once

#include "game/screens/base/Notice.h"
#include "game/screens/dream/Thanks.h"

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

/// A customer has come in for the first time. The player may hear the dreams, and give a nickname. Whoever
/// finds a favourite says so after a tap, and gives something.
class SubFormFirstVisitSub final : public Notice<SubFormFirstVisit> {
  public:
    explicit SubFormFirstVisitSub(CustomerData& customer, bool findsFavourite = false);

    bool Update() override;
    void OnTouchTextInput(Key::ID keyId) override;
    bool OnClick(Key::ID keyId) override;
    bool OnTouch(Key::ID keyId) override;
    bool OnSelectBack() override;
    void OnFinish() override { thanks_.Receive(); }
    void OnDrawCustomer(const OnDrawData& data) override;

  private:
    /// False when all has been said.
    bool Speak();

    CustomerData& customer_;
    Thanks thanks_;
};

}  // namespace game
