#pragma once

#include "game/screens/base/Notice.h"
#include "game/shell/Screens.h"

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

/// Customers have come in for the first time, and are shown one after the other. The player may hear the
/// dreams, and give a nickname.
class SubFormFirstVisitSub final : public Notice<SubFormFirstVisit> {
  public:
    explicit SubFormFirstVisitSub(const screens::FirstVisit& news);

    bool Update() override;
    void OnTouchTextInput(Key::ID keyId) override;
    bool OnClick(Key::ID keyId) override;
    bool OnTouch(Key::ID keyId) override;
    bool OnSelectBack() override;
    void OnDrawCustomer(const OnDrawData& data) override;

  private:
    void Greet();
    /// To the next one. False when there is none.
    bool GoOn();
    CustomerData& Now() { return *visitors_.at(shown_); }

    std::vector<CustomerData*> visitors_;
    std::size_t shown_ = 0;
};

}  // namespace game
