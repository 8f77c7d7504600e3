#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/screens/customer/CustomerLooks.h"

namespace game {

class Customer;

class SubFormCustomerCard2 : public SubFormEx {
  public:
    struct Row {
        int iconFrameId_ = 0;
        Text typeName_, buyNum_;
    };

    SubFormCustomerCard2();

    Text customerName_;
    std::vector<Row> rows_;
};

/// How much a customer has bought of each type of product, and how often the facilities were used.
class SubFormCustomerCard2Sub : public SubFormCustomerCard2 {
  public:
    SubFormCustomerCard2Sub() = default;
    explicit SubFormCustomerCard2Sub(const Customer& human);
    SubFormCustomerCard2Sub(int selectIndex, CustomerList customer_l);

    void UpdatePage() override;
    void OnChangedPage(int pageNum) override;
    bool OnSelectedScrollList(int /*id*/) override { return false; }

  private:
    CustomerList customer_l_;
};

}  // namespace game
