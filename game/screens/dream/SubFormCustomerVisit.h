#pragma once

#include "game/screens/dream/SubFormCelebration.h"

namespace game {

/// Celebrates a customer who has been won as a reward, and who is found from now on.
class SubFormCustomerVisitSub final : public SubFormCustomerVisit {
  public:
    /// For any customer.
    SubFormCustomerVisitSub();
    explicit SubFormCustomerVisitSub(int customerId);

    bool Update() override;
    bool OnClick(Key::ID keyId) override;
    void OnDrawCustomer(const OnDrawData& data) override;

  private:
    int customerId_;
    bool sePlayed_ = false;
};

}  // namespace game
