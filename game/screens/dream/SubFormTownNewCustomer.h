#pragma once

#include "game/screens/base/Notice.h"

#include <vector>

namespace game {

class SubFormTownNewCustomer : public SubFormEx {
  public:
    SubFormTownNewCustomer();

    virtual void OnDrawCustomer(const OnDrawData&) {}
};

/// New people live in the town. It can be closed once its window has risen.
class SubFormTownNewCustomerSub final : public Notice<SubFormTownNewCustomer> {
  public:
    static constexpr int TOTAL_SPAN = 60;

    explicit SubFormTownNewCustomerSub(std::vector<int> customerIds);

    bool Update() override;
    void OnDrawCustomer(const OnDrawData& data) override;

  private:
    std::vector<int> customerId_l_;
};

}  // namespace game
