#pragma once

#include "game/screens/base/SubFormEx.h"

#include <vector>

namespace game {

class ItemData;

class SubFormMarzelItemConfirm : public SubFormEx {
  public:
    /// A single purchase begins by itself and is over with its popup, which rises and then counts.
    enum class Phase { Single, Choosing, Rising, Counting, Over };

    SubFormMarzelItemConfirm();

    bool ShowsPopup() const { return phase_ == Phase::Rising || phase_ == Phase::Counting; }

    Phase phase_ = Phase::Choosing;
    bool showMain_ = false, showButton_ = false, canBuy_ = false;
    Text itemName_ = u"0", explain_ = u"0", getNumText_ = u"0", totalPrizeText_ = u"0",
         processNumText_ = u"0";
    int itemSebFrame_ = 0, prizeSebFrame_ = 0;
    Color totalPrizeColor_;

    Text popupProcess_ = u"0";
    int popupAlpha_ = 0, popupPosY_ = 0, bubbleFontSize_ = 9;
};

/// Buys an item of the shop: once and without a window, or as often as the player sets, who may then page
/// through the offer. Its result is the index of the item that it showed last.
class SubFormMarzelItemConfirmSub final : public SubFormMarzelItemConfirm {
  public:
    SubFormMarzelItemConfirmSub(std::vector<ItemData*> item_l, int index);

    bool Update() override;
    bool OnClick(Key::ID keyId) override;
    bool OnSelectBack() override { return !ShowsPopup(); }
    void UpdatePage() override;
    void OnFinish() override;

  private:
    const ItemData& Item() const { return *port::At(item_l_, itemIndex_); }
    void InitItem();
    void ShowHeld();
    void SetCount(int count);
    /// Starts the popup, or tells why not.
    void TryToBuy();
    void UpdatePopup();
    void BuyItem();
    void EndPurchase();

    std::vector<ItemData*> item_l_;
    int itemIndex_, buyNum_ = 1;
    std::int64_t held_ = -1;  // as it is shown
    int popupFrame_ = 0;      // of its phase
};

}  // namespace game
