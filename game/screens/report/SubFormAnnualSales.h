#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class Clerk;

class SubFormAnnualSales : public SubFormEx {
  public:
    SubFormAnnualSales();

    virtual void OnDrawClerk(const OnDrawData&) {}

    Text message_;
};

/// Celebrates a target for the year's sales, and names the next one.
class SubFormAnnualSalesSub final : public SubFormAnnualSales {
  public:
    explicit SubFormAnnualSalesSub(int annualSalesId) : annualSalesId_(annualSalesId) {}

    bool Init() override;
    bool OnClick(Key::ID keyId) override;
    void OnDrawClerk(const OnDrawData& data) override;

  private:
    void InitEventText();

    int annualSalesId_;
    std::vector<Ref<Clerk>> clerk_l;
};

}  // namespace game
