#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/store/business/ItemShop.h"

#include <vector>

namespace game {

class ItemData;

class SubFormMarzelItem : public SubFormEx {
  public:
    /// A price that the player can't pay. It can be read on light and dark grounds.
    static constexpr Color kTooDear{255, 87, 52};

    struct Row {
        int itemSebFrame_ = 0, priceSebFrame_ = 0;
        Text itemName_, procession_, price_;
        Color priceColor_;
        bool showProcession_ = false, showNewMark_ = false;

        /// A long price begins further left.
        int PriceX() const { return price_.Length() > 5 ? 44 : 62; }
    };

    SubFormMarzelItem();

    bool HasItems() const { return !rows_.empty(); }

    std::vector<Row> rows_;
    Text explain_ = u"0", businessText_ = u"0";
    bool showSingleButton_ = false;
};

/// The item shop. What has come into it since the last visit is marked until it closes.
class SubFormMarzelItemSub final : public SubFormMarzelItem {
  public:
    static bool GetMenuState() { return ItemShop::GetMenuState(); }
    static Text GetItemName(const ItemData& item);

    bool Init() override;
    bool OnClick(Key::ID keyId) override;
    void OnChangeSelectScrollList(int id) override;
    bool OnSelectedScrollList(int id) override;
    void OnFinish() override;

  private:
    void UpdateItemData();
    void ReturnFromPurchase(int chosen, int shown);

    std::vector<ItemData*> item_l_;
};

}  // namespace game
