#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/screens/customer/CustomerLooks.h"

namespace game {

class DreamData;
class ProductData;

class SubFormCustomerDreamList : public SubFormEx {
  public:
    static constexpr int kProducts = 5;
    struct Row {
        Text explain_;
        bool showStar_ = false;
        std::array<bool, kProducts> showProduct_{};
        std::array<int, kProducts> productImgId_{}, productAlpha_{};
    };

    SubFormCustomerDreamList();

    virtual void OnDrawClipCustomer(const OnDrawData&) {}

    Text customerName_, footer_;
    std::vector<Row> rows_;
};

/// A customer's dreams and the products that fulfil them. Its result is the index that the player paged to
/// last, or -1.
class SubFormCustomerDreamListSub : public SubFormCustomerDreamList {
  public:
    /// -1: the first.
    SubFormCustomerDreamListSub(int selectIndex, CustomerList customer_l);
    explicit SubFormCustomerDreamListSub(CustomerData& customer)
        : SubFormCustomerDreamListSub(0, {&customer}) {}
    /// Of anybody.
    SubFormCustomerDreamListSub();

    bool Init() override;
    void UpdatePage() override;
    void OnChangedPage(int pageNum) override;
    bool OnSelectedScrollList(int /*id*/) override { return false; }
    void OnDrawClipCustomer(const OnDrawData& d) override;

  private:
    Row MakeRow(const DreamData& dream, bool fulfilled) const;

    CustomerList customer_l_;
    std::vector<ProductData*> sellingProduct_l_;
};

}  // namespace game
