#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/store/business/ProductUpgrade.h"

#include <vector>

namespace game {

class Building;
class ItemData;

class SubFormUseItemConfirm : public SubFormEx {
  public:
    /// A slot of the shelf.
    struct Row {
        int productImg_ = -1, productSebFrame_ = 0, productLv_ = 0, productToLv_ = 0;
        bool showToLv_ = false, showNoEffect_ = false, showNoProduct_ = true;
    };

    SubFormUseItemConfirm();

    virtual void OnDrawFrontTutorial(const OnDrawData&) {}

    std::vector<Row> rows_;
    Text buildingName_ = u"0";
    int thumbnailImgId_ = 0, shelfNum_ = 0, shelfMaxNum_ = 0, LvSebScale_ = 100;

    bool showItemList_ = false, showItemArrow_ = false, showMoneyBox_ = false, showBusinessIcon_ = false;
    Text itemName_ = u"0", itemExplain_ = u"0", buttonText_ = u"0";
    int itemSebFrame_ = 0, itemProcess_ = 0, busniessSebFrame_ = 0;
    int minusButtonBrightness_ = 0, plusButtonBrightness_ = 0, itemLeftButtonAlpha_ = 0,
        itemRightButtonAlpha_ = 0;
};

/// Chooses an item, or money, and how often it is to raise the products of a shelf. Each shelf is a page;
/// after a turn its result is the page.
class SubFormUseItemConfirmSub final : public SubFormUseItemConfirm {
  public:
    SubFormUseItemConfirmSub(std::vector<Building*> buildingList, int buildingIndex,
                             bool showTutorial = false);

    bool Init() override;
    bool OnClick(Key::ID keyId) override;
    void UpdatePage() override;
    void OnDrawFrontTutorial(const OnDrawData& data) override;

    int itemUseNum_ = 0;

  protected:
    bool MayEndTutorial() const override { return true; }  // what was used is done

  private:
    Building& Shelf() const { return *port::At(buildingList_l_, pageNum_); }
    ItemData& Item() const { return *port::At(item_l_, itemIndex_); }

    void ShowShelf();
    void ChooseItem(int index);
    void SetCount(int count);
    void UpdateProductList();
    int GetPlusButtonBrightness() const;

    void StepItem(int step);
    void StepCount(int step);
    void AddOne();
    void Use();
    void UpdateChoices();
    void Refuse(const Text& reason);

    std::vector<Building*> buildingList_l_;
    std::vector<ItemData*> item_l_;  // empty for a shelf without products
    int itemIndex_ = 0;
    std::optional<ProductUpgrade> upgrade_;  // of the shelf by that item
    bool showTutorial_;
};

}  // namespace game
