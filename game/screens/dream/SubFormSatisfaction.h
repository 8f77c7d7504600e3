#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class SubFormSatisfaction : public SubFormEx {
  public:
    SubFormSatisfaction();

    virtual void OnDrawCustomer(const OnDrawData&) {}
};

/// The first three of the satisfied customers who wait for a bonus. Its button leads to the choice.
class SubFormSatisfactionSub final : public SubFormSatisfaction {
  public:
    bool OnClick(Key::ID keyId) override;
    void OnDrawCustomer(const OnDrawData& data) override;
};

}  // namespace game
