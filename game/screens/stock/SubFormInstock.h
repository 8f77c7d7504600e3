#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class Building;

class SubFormInstock : public SubFormEx {
  public:
    SubFormInstock();

    Text shelfName_, purchaseNum_, purchasePrice_;
};

/// Offers a delivery at once for a shelf that has run dry.
class SubFormInstockSub final : public SubFormInstock {
  public:
    explicit SubFormInstockSub(Building* building) : building_(building) {}

    bool Init() override;
    bool OnClick(Key::ID keyId) override;

  private:
    void Restock();
    void ReplaceWith(const Ref<FormBase>& next);

    Building* building_;
    std::int64_t totalPurchasePrice_ = 0;
};

}  // namespace game
