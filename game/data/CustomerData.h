/*
 * Joins what a table says of a customer with what play has changed, so one record answers both
 * what the person likes and how far they have come. The changing part is CustomerState, which the
 * record inherits through BaseData; its Saved lists what a save holds. The two terms for becoming
 * a regular are flat table fields reached by index through GetCondition, and their results are
 * kept in condition_complete_ and regular_info_.
 */
#pragma once

#include "game/data/BaseData.h"

namespace game {

class AreaData;
class Building;
class Customer;
class TypeData;

struct CustomerState : Flag2State {
    Text nickName_;
    int regular_info_ = 0;
    std::array<bool, 2> condition_complete_{};
    std::array<int, 2> num_buyConditionProduct_{};
    std::int64_t num_comeStore_ = 0, num_buyProduct_ = 0;
    PerRow<TypeData, std::int64_t> buyTypeNum_;
    std::array<int, 4> monthly_buy_{}, monthly_enterStore_{};
    PerRow<AreaData, int> monthly_canComeLeft_;
    int presentGauge_ = 0, presentGaugeGetNum_ = 0;
    int mainUmbrellaId_ = -1;
    // Four slots each, with -1 for a free one. A 0 would name a row, which is why the lists aren't
    // left zeroed.
    std::array<int, 4> dreamProductIdBought_{-1, -1, -1, -1}, equipItemId_{-1, -1, -1, -1};
    // ItemData::CustomerParams lists 16 values, so a new kind there needs another slot here.
    std::array<int, 16> itemBonus_{};  // by ItemData::CUSTOMERPARAM

    // Taking `s` as auto& lets the one list serve const and changeable states, so reading and
    // writing keep the same order. The fields aren't found by themselves: a new one has to be
    // named here, as the inherited flag2_ is.
    static auto Saved(auto& s) {
        return std::tie(s.nickName_, s.flag2_, s.regular_info_, s.condition_complete_,
                        s.num_buyConditionProduct_, s.num_comeStore_, s.num_buyProduct_, s.buyTypeNum_,
                        s.monthly_buy_, s.monthly_enterStore_, s.monthly_canComeLeft_, s.presentGauge_,
                        s.presentGaugeGetNum_, s.mainUmbrellaId_, s.dreamProductIdBought_, s.equipItemId_,
                        s.itemBonus_);
    }
};

class CustomerData : public BaseData<CustomerData, CustomerState> {
  public:
    static constexpr int FLAG_ENABLE = 1, FLAG_INIT = 2, FLAG_RARE = 4, FLAG_CAN_TRANSFER_SECOND_GAME = 8;
    // These are bits of flag2_, which is saved, so changing a number changes what older saves
    // mean. They run on into the FLAG2_TELLS_ bits below; the next free one is 1 << 17.
    static constexpr int FLAG2_BOOST = 1, FLAG2_PRE_REGULAR_UP = 2, FLAG2_CHANGE_NAME = 4,
                         FLAG2_ALREADY_REGULAR_BONUS_QUEUE = 8, FLAG2_MONTHLY_DROP_PRESENT = 16,
                         FLAG2_FIRST_VISIT = 32, FLAG2_FINISH_DREAM_EVENT = 64,
                         FLAG2_FINISH_REGULAR_BONUS = 128, FLAG2_DISCOVER_CONDITION_COMPLETED = 256,
                         FLAG2_LIKE_PRODUCT_FOUND = 512, FLAG2_NEW = 1024, FLAG2_MINIGAME_PLAYED = 2048,
                         FLAG2_MINIGAME_PERFECT = 4096, FLAG2_MONTHLY_APPEARED = 8192;
    /// What the player hasn't been told yet (CustomerNews).
    static constexpr int FLAG2_TELLS_VISIT = 1 << 14, FLAG2_TELLS_DREAM = 1 << 15,
                         FLAG2_TELLS_REGULAR = 1 << 16;
    static constexpr int AGE_MINOR = 0, AGE_ADULT = 1, AGE_ELDER = 2, AGE_SPECIAL = 3;
    static constexpr int CUSTOMER_ID_ITIGEN = 0, CUSTOMER_ID_REGULAR = 1;  // regular_info_
    static constexpr int TOTAL_CONDITION = 2;
    // Values for Condition::kind. The default of regularCondition1_ and regularCondition2_, -1, is
    // none of them.
    static constexpr int CONDITION_PRODUCT = 0, CONDITION_COMESTORE = 1, CONDITION_TYPE_SOLD = 2,
                         CONDITION_TYPE_QUALITY = 3, CONDITION_TYPE_CHARM = 4,
                         CONDITION_SHELF_TOTAL_QUALITY = 5, CONDITION_SHELF_TOTAL_CHARM = 6;
    // The number is a row's id, so moving rows in the table would make the name mean another
    // customer.
    enum ID : int { TRUCK_RIDER = 4 };

    /// One of the two things that make a regular.
    struct Condition {
        // In the order of the five regular fields of each set below.
        int kind, value, productId, buyType, shelfTemp;
    };

    static DataClass Describe();

    int imgHead_ = 0, imgBody_ = 0;
    int gender_ = 0, age_ = 0, baseJob_ = 0;
    int area_ = -1;
    Script discoverTermsScript_;
    int commentGroup_ = 0;
    Text firstVisitComment_;
    int minigameLevel_ = 0;  // 0: none

    // Visits
    int baseAppearRate_ = 0, baseEnterRate_ = 0;
    int enterCondition_offset_ = 0;        // percent for each condition that is met
    int enterCondition_likeProduct_ = -1;  // -1 none, 0 always met, 1 needed
    int enterCondition_topic_ = -1, enterCondition_charm_ = -1, enterCondition_clerkWill_ = -1;
    int enterCondition_dirtiness_ = -1;  // the least cleanliness
    std::vector<int> satisfy_param_;     // with and without money
    int outsideChipUseNum_ = 0;
    int presentGaugeMax_ = 1;

    std::vector<int> likeProductId_;  // the second may be -1
    int likeTalkId_ = 0;
    Script likeExecScript_;

    // Becoming a regular
    int regularCondition1_ = -1, regularValue1_ = 0, regularProductId1_ = -1, regularBuyType1_ = -1,
        regularShelfTemp1_ = -1;
    // The second set, field for field like the first.
    int regularCondition2_ = -1, regularValue2_ = 0, regularProductId2_ = -1, regularBuyType2_ = -1,
        regularShelfTemp2_ = -1;
    int regularTalkId_ = 0;
    Script rewardExecScript_;

    std::vector<int> dream_;
    int dreamTalkId_ = -1;  // -1: no talk and no script
    Script execScript_;

    bool isBoost() const { return Check2(FLAG2_BOOST); }
    bool isNew() const { return Check2(FLAG2_NEW); }
    bool isFinishDreamEvent() const { return Check2(FLAG2_FINISH_DREAM_EVENT); }
    void SetFinishDreamEvent(bool on) { SetFlag2(FLAG2_FINISH_DREAM_EVENT, on); }
    bool IsRegular() const { return regular_info_ == CUSTOMER_ID_REGULAR; }

    /// `roll`: from 0 to 99.
    bool Ch_canAppear(int roll) const;
    bool Ch_useUmbrella() const;
    void SetMonthlyCustomerComeLeft();
    /// The liked product that the present store sells and that brings the customer in, or -1.
    int GetEnterRateUpProductId() const;
    int GetPresentGaugeMax() const { return presentGaugeMax_; }

    Condition GetCondition(int index) const;
    // The result has 64 bits because the counters of visits and purchases do; an int could cut
    // them short.
    std::int64_t GetConditionCurrentValue(int index, const Customer* person = nullptr) const;
    // Being const, it can't note a result in condition_complete_; that takes CheckRegular.
    bool CheckRegularCondition(int index, Customer* person = nullptr) const;
    /// Notes the conditions that are met now. True when both were met before.
    bool CheckRegular(Customer* person = nullptr);
    // The braces turn each bool into 0 or 1, so {true, false} gives 1 and the result lies between
    // 0 and 2.
    int GetConditionCompletedNum() const { return int{condition_complete_[0]} + int{condition_complete_[1]}; }
    void CheckDrawHeartGauge(const Building& shelf, Customer& person) const;
    Text GetConditionText(int index, const Customer* person = nullptr) const;
    void Set_RegularUp();

    /// Each opens a slot for a sample.
    int GetDreamProductBoughtNum() const;
    int GetVacantItemSlotNum() const;
    // Leaves itemBonus_ as it was; bringing the sums in line with the empty slots takes a separate
    // call.
    void InitEquipItemId() { equipItemId_.fill(-1); }
    void UpdateItemBonus();
    /// Only the two levels, and without their upper limit.
    std::array<int, 16> GetUnlimitedItemBonus() const;

    // Data::InitAllData calls this for each row, before a load as well as before a new game.
    void NewGame();
    void OnDeserialized();
};

}  // namespace game
