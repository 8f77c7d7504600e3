#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class SubFormPurchaseSelect : public SubFormEx {
  public:
    SubFormPurchaseSelect();

    int autoAdditionNum_ = 0;
    std::array<bool, 2> checkmarkVisibles_{};  // by PurchaseMode
    int disposalRate_ = 0;
    Text autoAdditionText_;
};

/// Whether the shelves are stocked automatically, and by how much more than they sold, or by hand.
class SubFormPurchaseSelectSub final : public SubFormPurchaseSelect {
  public:
    static constexpr int kMinAddition = -100;

    bool Init() override;
    bool OnTouch(Key::ID keyId) override;
    bool OnSelectBack() override;

    /// Marks that choice alone.
    void CheckMark(int mode);
    void ChangePurchaseMode(int mode);

  private:
    void ShowAddition();
};

}  // namespace game
