#pragma once

#include "game/screens/base/Notice.h"

namespace game {

class Clerk;

class SubFormSalesReport : public SubFormEx {
  public:
    SubFormSalesReport();

    virtual void OnDrawClerk(const OnDrawData&) {}
    Text GetAmount() const { return YEN(shareSales_); }

    std::int64_t shareSales_ = 0;
};

/// The shares that the stores which run by themselves pay in. They are booked as it closes.
class SubFormSalesReportSub final : public Notice<SubFormSalesReport> {
  public:
    static constexpr int FIXED_SPAN = 90;  // frames before it can be closed

    /// Without arguments a sample, for who opens it by its name.
    explicit SubFormSalesReportSub(std::vector<int> areaIds = {0}, const std::vector<int>& shares = {12'345});

    bool Init() override;
    bool OnTouch(Key::ID keyId) override { return keyId == Key::_0 && isFixed_; }
    void OnFinish() override;
    void OnDrawClerk(const OnDrawData& data) override;

  private:
    void InitClerkList();

    std::vector<int> areaIds_;
    std::vector<Ref<Clerk>> clerk_l;
};

}  // namespace game
