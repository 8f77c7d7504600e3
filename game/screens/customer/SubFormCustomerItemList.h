#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/screens/customer/CustomerLooks.h"

namespace game {

class SubFormCustomerItemList : public SubFormEx {
  public:
    /// The samples; what the one that was given does; whom to take one from.
    enum TimeLineEventId { Page1, Page2, Page3 };
    static constexpr int kSampleList = 6, kHolderList = 153;

    struct Row {
        int itemImgId_ = -1, itemSebFrame_ = 0;
        Text itemParamText_, itemParamValue_, itemName_;
        bool showInUse_ = false, showProcession_ = false;
        int procession_ = 0;
        std::vector<int> holderIds_ = {};
    };
    struct Holder {
        int customerId_ = -1;
        Text name_;
    };

    SubFormCustomerItemList();

    bool HasItems() const { return !rows_.empty(); }
    virtual void OnDrawInUseCustomer(const OnDrawData&) {}
    virtual void OnDrawItemEquippedCustomer(const OnDrawData&) {}
    virtual void OnDrawCustomer(const OnDrawData&) {}
    virtual void OnDrawAppearGauge(const OnDrawData&) {}

    std::vector<Row> rows_;
    std::vector<Holder> holders_;
    Text customerName_, explain_, selectItemName_, explain2_, swapItemName_;
    Text appearRate_, enterRate_;
    std::array<Text, CustomerChances::kTimeZones> timeAppearRate_;
    std::array<int, 2> assetLv_{}, speedLv_{};  // frames: now, and with the selected row
    std::array<bool, 2> showLv_{};              // the one, or the other, would change
    bool showEnterBonus_ = false;
    int enterBonusImgId_ = -1;
};

/// Fills, exchanges or empties one of a customer's slots, and shows beforehand what that would change.
class SubFormCustomerItemListSub : public SubFormCustomerItemList {
  public:
    /// The row that empties the slot.
    static constexpr int REMOVE_INDEX = 0;

    /// The person may be null.
    SubFormCustomerItemListSub(int itemIndex, const Customer* human, CustomerData& customer);

    /// These samples stand first until they are cleared.
    static void SetPriorItemIds(std::vector<int> ids) { priorItemIds_ = std::move(ids); }
    static void ClearPriorItemIds() { priorItemIds_.clear(); }

    bool Init() override;
    bool Update() override;
    bool OnClick(Key::ID keyId) override;
    bool OnSelectBack() override;
    void OnChangeSelectScrollList(int id, int scrollListId) override;
    bool OnSelectedScrollList(int id, int scrollListId) override;
    void OnDrawInUseCustomer(const OnDrawData& d) override;
    void OnDrawItemEquippedCustomer(const OnDrawData& d) override;
    void OnDrawCustomer(const OnDrawData& d) override;
    void OnDrawAppearGauge(const OnDrawData& d) override;

  private:
    std::vector<ItemData*> EnumerateItems() const;
    void CreateItemList();
    void UpdateItemList();
    void SwitchKind();

    void UpdateCustomerInfo();
    void UpdateTimeZones();
    void Preview(const ItemData* candidate);
    void UpdateExplain(const ItemData* candidate);

    void ChooseItem(ItemData& item);
    void AskWhomToTakeFrom(ItemData& item);
    void Give(ItemData& item);
    void TurnTo(TimeLineEventId page);

    static inline std::vector<int> priorItemIds_;

    CustomerData& customer_;
    int itemIndex_, mapId_;
    std::vector<ItemData*> item_l_;  // by row; null at REMOVE_INDEX
    ItemData* swapItem_ = nullptr;
    int currentBonusType_;  // ItemData::MAX: all kinds
    TimeLineEventId shownPage_ = Page1;
    CustomerChances chances_;
    CustomerChances::ByTimeZone timeAppearPrevValue_{};
};

}  // namespace game
