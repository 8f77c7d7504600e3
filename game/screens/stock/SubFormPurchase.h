#pragma once

#include "game/screens/base/SubFormEx.h"

#include <vector>

namespace game {

class Building;

class SubFormPurchase : public SubFormEx {
  public:
    SubFormPurchase();

    virtual void OnDrawSellingProduct(const OnDrawData& /*plate*/) {}

    Text shelfName_, stockMax_, stock_, soldText_, averagePurchase_;
    Text monthlyPurchase_, monthlyPurchaseCost_;
    bool showButton_ = false;  // a change waits to be confirmed
};

/// How far the truck fills up a shelf's back stock, with a page for each shelf.
class SubFormPurchaseSub final : public SubFormPurchase {
  public:
    /// Its result is this and the index of the shelf that was shown last.
    static constexpr int kFirstResult = 1000;

    SubFormPurchaseSub(int listIndex, std::vector<Building*> shelf_l);

    bool Init() override;
    bool OnClick(Key::ID keyId) override;
    void UpdatePage() override;
    void OnChangedPage(int page) override;
    void OnFinish() override;
    void OnDrawSellingProduct(const OnDrawData& plate) override;

  private:
    void UpdateShelfData();
    void UpdateMonthlyPurchaseNum();
    Text CostOf(int units) const;

    std::vector<Building*> shelf_l_;
    Building* building_ = nullptr;  // of this page
    int currentMonthlyPurchase_ = 0;
};

}  // namespace game
