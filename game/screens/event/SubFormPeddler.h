#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/store/business/PeddlerManager.h"

namespace game {

class SubFormPeddler : public SubFormEx {
  public:
    struct Row {
        bool showIconImg_ = false;  // the thumbnail, not the icon
        int itemImgId_ = -1, itemSebFrame_ = 0;
        Text itemName_, procession_, price_;
        Color priceColor_;
        bool showNewMark_ = false;
    };

    SubFormPeddler();

    bool HasItems() const { return !rows_.empty(); }

    std::vector<Row> rows_;
};

/// The peddler's visit: one of his goods may be bought, for money or for points.
class SubFormPeddlerSub final : public SubFormPeddler {
  public:
    using PaymentMode = PeddlerManager::PaymentMode;
    using PeddlerItem = PeddlerManager::PeddlerItem;

    bool Init() override;
    bool Update() override;
    bool OnTouch(Key::ID keyId) override;
    void OnCreateScrollList(ScrollList& list, int scrollListId) override;
    void OnChangeSelectScrollList(int id) override;
    bool OnSelectedScrollList(int id) override;
    void OnFinish() override;

  private:
    void UpdateItemData();
    Row MakeRow(const PeddlerItem& item) const;
    /// He leaves once the notice of that has closed.
    void BuyItem(const PeddlerItem& item);

    std::vector<PeddlerItem> item_l_;
    PaymentMode paymentMode_ = PaymentMode::Money;
};

}  // namespace game
