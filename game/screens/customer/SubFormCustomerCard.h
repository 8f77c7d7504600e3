#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/screens/customer/CustomerLooks.h"

namespace game {

class SubFormCustomerCard : public SubFormEx {
  public:
    enum TimeLineEventId { Page1, Page2 };
    static constexpr int CONDITION_BONUS_NUM = 5;

    struct Slot {
        int itemImgId_ = -1, itemSebFrame_ = 0;
        Text itemParamName_, itemParamValue_;
        bool showDreamLock_ = false, showDreamBalloon_ = false;
    };

    SubFormCustomerCard();

    virtual void OnDrawCharacter(const OnDrawData&) {}
    virtual void OnDrawAppearGauge(const OnDrawData&) {}

    Text customerName_, comment_, miniGameName_;
    bool isFound_ = false, showRegular_ = false, showNotComeYet_ = false, showMiniGame_ = false;
    bool showGroup_ = false, showStar_ = false;  // a regular who brings friends, and one who comes alone
    int roomFrameId_ = 0;

    // What makes a regular, and what a regular thinks of the store
    std::array<int, 2> iconFrame_{};
    std::array<Text, 2> condition_, current_;
    std::array<Text, CONDITION_BONUS_NUM> conditionPoint_, conditionBonus_;
    Text conditionBonusSum_;
    int regularEnterStoreBonus_ = 5;

    // The second side
    std::array<Text, CustomerChances::kTimeZones> timeAppearRate_;
    Text groupTimeText_, groupAppearRateText_, appearRate_, enterRate_;
    bool showEnterRateProduct_ = false, showQueueBalloon_ = false;
    int enterRateProductImg_ = -1, queueBalloonY_ = 0, assetLvFrame_ = 0, speedLvFrame_ = 0;
    std::array<Slot, 4> slots_;
};

/// One customer at a time, on two sides. Its result is the index that the player paged to last, or -1.
class SubFormCustomerCardSub : public SubFormCustomerCard {
  public:
    /// Without anybody it closes at once.
    explicit SubFormCustomerCardSub(const Ref<Customer>& human = nullptr);
    explicit SubFormCustomerCardSub(int customerId);
    /// It starts on the second side.
    SubFormCustomerCardSub(int selectIndex, CustomerList customer_l);

    bool Init() override;
    bool Update() override;
    bool OnClick(Key::ID keyId) override;
    bool OnSelectedScrollList(int id) override;
    void UpdatePage() override;
    void OnDrawCharacter(const OnDrawData& d) override;
    void OnDrawAppearGauge(const OnDrawData& d) override;

  private:
    void InitCustomerData();
    void ShowStranger();
    void UpdateCustomerInfo();
    void UpdateGroup();
    void UpdateStoreRating();
    void UpdateItemList();
    void Open(const Ref<TfFormBase>& child);
    void OnChildClosed(int page);

    CustomerList customer_l_;
    CustomerData* customer_ = nullptr;
    std::weak_ptr<Customer> human_;
    TimeLineEventId firstSide_ = Page1;
    CustomerChances chances_;
};

}  // namespace game
