#pragma once

#include "game/screens/base/SubFormEx.h"

#include <vector>

namespace game {

class ItemData;

class SubFormMarzelItemConfirm : public SubFormEx {
  public:
    SubFormMarzelItemConfirm();

    bool showMain_ = false, showButton_ = false, canBuy_ = false;
    Text itemName_ = u"0", explain_ = u"0", getNumText_ = u"0", totalPrizeText_ = u"0",
         processNumText_ = u"0";
    int itemSebId_ = 0, itemSebFrame_ = 0, prizeSebFrame_ = 0;
    Color totalPrizeColor_;

    bool showPopup_ = false;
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
    bool OnSelectBack() override { return !showPopup_; }
    void UpdatePage() override;
    void OnFinish() override { result_ = itemIndex_; }

  private:
    const ItemData& Item() const { return *port::At(item_l_, itemIndex_); }
    void InitItem();
    void SetCount(int count);
    /// Starts the popup, or tells why not.
    void TryToBuy();
    void UpdatePopup();
    void BuyItem();
    void MoveFocusTo(int uid);

    std::vector<ItemData*> item_l_;
    int itemIndex_, buyNum_ = 1;
    bool isCounting_ = false;  // the popup has risen
};

}  // namespace game
