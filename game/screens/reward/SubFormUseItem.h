#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/store/business/ProductUpgrade.h"

#include <vector>

namespace game {

class SubFormUseItem : public SubFormEx {
  public:
    enum TimeLineEventId { Anim, Result };
    /// A product; for a slot of the shelf only its picture counts, -1 when it is empty.
    struct Row {
        int productImg_ = -1, productSebFrame_ = 0;
        Text productName_ = {}, lvText_ = {}, charmText_ = {}, qualityText_ = {}, incomeText_ = {};

        bool IsFilled() const { return productImg_ != -1; }
        bool IsMaxLv() const { return productSebFrame_ == 1; }
    };

    SubFormUseItem();

    virtual void OnDrawItem(const OnDrawData&) {}

    std::vector<Row> slots_, rows_;
    Text used_ = u"0", topLvText_ = u"0";
};

/// Raises the shelf's products as it is made, and then shows it: the items fall into the shelf, the gains
/// count up, the new values stand. A tap hurries each step.
class SubFormUseItemSub final : public SubFormUseItem {
  public:
    enum ANIM { ADD_ITEM, EFFECT, ADD_PARAM, RESULT, MAX };

    /// `money` is what has been paid, if the item is money.
    SubFormUseItemSub(const Building& building, const ItemData& item, int useNum, std::int64_t money);

    bool Init() override;
    bool Update() override;
    bool OnClick(Key::ID keyId) override;
    void OnFinish() override { ProductUpgrade::RefreshStores(); }
    void OnDrawItem(const OnDrawData& data) override;

    ANIM mpoint_index_ = ADD_ITEM;

  private:
    void Begin(ANIM step);
    void Hurry();
    void UpdateProductInfoList();
    Text Figure(int from, int to) const;

    const ItemData& item_;
    int useNum_, columns_, shelfRows_;
    std::vector<ProductUpgrade::Change> productInfo_l_;
    int anim_frame_ = 0;
};

}  // namespace game
