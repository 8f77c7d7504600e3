#pragma once

#include "game/screens/base/SubFormEx.h"

#include <vector>

namespace game {

class CustomerData;

class SubFormCustomerSetRegular : public SubFormEx {
  public:
    enum TimeLineEventId { page1, page2 };
    struct Row {
        CustomerData* customer = nullptr;
        Text customerName_;
        bool showSelect_ = false, showLock_ = false;
    };

    SubFormCustomerSetRegular();

    virtual void OnDrawCustomer(const OnDrawData&) {}
    virtual void OnDrawCustomer2(const OnDrawData&) {}

    std::vector<Row> rows_;
    Text regularNum_ = u"0", carryOverNumLeft_ = u"0";
};

/// Which regulars of the last playthrough come along into the new one. The choice of the area follows.
class SubFormCustomerSetRegularSub final : public SubFormCustomerSetRegular {
  public:
    bool Init() override;
    bool OnSelectBack() override;
    bool OnSelectedScrollList(int id) override;
    bool OnClick(Key::ID keyId) override;
    void OnFinish() override;
    void OnDrawCustomer(const OnDrawData& data) override;
    void OnDrawCustomer2(const OnDrawData& data) override;

  private:
    int PlacesLeft() const;
    /// False when the row is locked or no place is left.
    bool Toggle(Row& row);

    std::vector<CustomerData*> chosen_;  // in the order of their choice
};

}  // namespace game
