#pragma once

#include "game/screens/base/Notice.h"

namespace game {

class CustomerData;

class SubFormFirstVisit : public SubFormEx {
  public:
    SubFormFirstVisit();

    virtual void OnDrawCustomer(const OnDrawData&) {}

    Text customerName_ = u"0", areaName_ = u"0", comment_ = u"0";
    int visitedCustomerNum_ = 0, maxAppearableCustomerNum_ = 0;  // of those who can come to this store
    bool isRegular_ = false;
};

/// A customer has come in for the first time. The player may hear the dreams, and give a nickname.
class SubFormFirstVisitSub final : public Notice<SubFormFirstVisit> {
  public:
    explicit SubFormFirstVisitSub(int customerId);

    bool Update() override;
    void OnTouchTextInput(Key::ID keyId) override;
    bool OnClick(Key::ID keyId) override;
    void OnDrawCustomer(const OnDrawData& data) override;

  private:
    CustomerData& customer_;
};

}  // namespace game
