#pragma once

#include "game/data/BaseData.h"

namespace game {

class CustomerData;

struct ItemState : Flag2State {
    int maxProcession_ = 0;             // copies of a sample that can exist
    int rewardLeft_ = 0;                // of those, not yet earned
    std::vector<int> inUseCustomerId_;  // a customer or -1 for each copy

    static auto Saved(auto& s) {
        return std::tie(s.flag2_, s.maxProcession_, s.rewardLeft_, s.inUseCustomerId_);
    }
};

/// What a sample does for the customer who has it.
struct CoutomerBonusInfo {
    int type_ = -1;  // ItemData::CUSTOMERPARAM
    Text text_ = u"";
    int value_ = 0;
};

/// The item shop's trades, items that improve products, and samples for customers.
class ItemData : public BaseData<ItemData, ItemState> {
  public:
    static constexpr int FLAG_INIT = 1;
    static constexpr int FLAG2_NEW_MARZEL = 1, FLAG2_REWARD_READY = 2;
    static constexpr int STORE_NONE = -1, STORE_UNLOCK_FIRST = -2;
    static constexpr int PRICE_TYPE_MONEY = 0, PRICE_TYPE_IDEA = 1, PRICE_TYPE_POINT = 2;
    static constexpr int MAX_PROCESSION = 99;
    enum ID : int { MONEY, IDEA };
    struct ITEMTYPE {
        enum : int { MONEY, IDEA, POINT, FOR_PRODUCT, FOR_CUSTOMER, MAX };
    };
    enum CUSTOMERPARAM : int {
        APPEAR_RATE,
        ENTER_RATE,
        ASSETLV,
        SPEEDLV,
        BUY_NUM_ADD,
        STOP_DROP_GARBAGE,
        NOT_CARE_GARBAGE,
        NOT_CARE_QUEUE,
        RIVAL_ENTER_MINUS_RATE,
        CUSTOMER_GROUP_APPEAR_RATE,
        ALLTIME_CAN_APPEAR_RATE,
        MIDNIGHT_CAN_APPEAR_RATE,
        MORNING_CAN_APPEAR_RATE,
        NOON_CAN_APPEAR_RATE,
        EVENING_CAN_APPEAR_RATE,
        NIGHT_CAN_APPEAR_RATE,
        MAX
    };
    /// The kinds that are levels from 0 to MAX_BONUS_LV, and those that are on or off.
    static constexpr int MAX_BONUS_LV = 5;
    static constexpr bool IsLevelParam(int kind) { return kind == ASSETLV || kind == SPEEDLV; }
    static constexpr bool IsSwitchParam(int kind) {
        return kind >= STOP_DROP_GARBAGE && kind <= NOT_CARE_QUEUE;
    }

    static DataClass Describe();

    int itemType_ = 0;
    int seb_ = 0, iconFrame_ = 0;
    Text explain_;
    int requireRank_ = STORE_NONE;
    int store_price_type_ = 0, store_price_ = 0;
    int reward_num_ = 0;

    // For products
    int productType_ = -1;
    int addLevel_ = 0;
    int bubbleMultiplier_ = 100;  // percent

    // For customers
    int product_ = -1;
    Text explain2_, parameterText_;
    int maxLvAdd_ = 0;  // the extra while the product is at its top level
    // One for each CUSTOMERPARAM, of which exactly one is above 0
    int appearRateAdd_ = 0, enterRateAdd_ = 0, assetLv_ = 0, speedLv_ = 0, buyNumAdd_ = 0;
    int stopDropGarbage_ = 0, notCareGarbage_ = 0, notCareQueue_ = 0;
    int rivalEnterMinusRate_ = 0, customerGroupAppearRateAdd_ = 0, allTimeCanAppearRate_ = 0;
    int midnightCanAppearRate_ = 0, morningCanAppearRate_ = 0, noonCanAppearRate_ = 0;
    int eveningCanAppearRate_ = 0, nightCanAppearRate_ = 0;

    bool isRewardReady() const { return Check2(FLAG2_REWARD_READY); }
    void SetRewardReady(bool on) { SetFlag2(FLAG2_REWARD_READY, on); }
    int GetMaxProcession() const;
    void Init();
    /// A copy is ready once its product has sold often enough.
    void Ch_ItemReward();
    /// Hands the copy that is ready to the player, `n` pieces.
    void GetItemReward(int n = 1);

    float GetBusinessMultiplier() const;
    int GetItemAddLevel() const;
    Text GetItemExplainForProduct() const;

    bool IsMaxLv() const;
    std::array<int, MAX> CustomerParams() const;
    CoutomerBonusInfo GetCustomerBonusInfo() const;
    int GetCustomerBonusType() const { return GetCustomerBonusInfo().type_; }
    Text GetCustomerBonusParamText(int kind) const;
    /// `previous`: the level that the customer has without it.
    Text GetItemExplainForCustomer(int kind, int previous) const;

    bool Ch_canUse(int customerId) const;
    void RegistCustomerId(int customerId);
    void UnRegistCustomerId(int customerId);
    std::vector<int> GetRegisteredCustomerIds() const;

    void NewGame();
    void OnDeserialized();

  private:
    int GetBonusValue(int kind) const;
};

}  // namespace game
