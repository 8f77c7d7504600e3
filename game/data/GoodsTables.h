#pragma once

#include "game/data/BaseData.h"

namespace game {

struct TypeState : Flag2State {
    int lv_ = 0;
    int lvUpTimeLeft_ = 0;

    static auto Saved(auto& s) { return std::tie(s.lv_, s.lvUpTimeLeft_, s.flag2_); }
};

/// What can be developed: the types of products, then the two of facilities.
class TypeData : public BaseData<TypeData, TypeState> {
  public:
    static constexpr int FLAG_INIT = 1;
    static constexpr int FLAG2_NEW = 1;
    static constexpr int IDEA_CATEGORY_PRODUCT = 0, IDEA_CATEGORY_CHIPMODEL = 1;
    enum ID : int {
        FOOD,
        DAILY,
        DRUG,
        BOOK,
        FROZEN,
        SWEET,
        DRINK,
        GIFTCARD,
        FANTASY,
        BUN,
        TAKEOUT,
        ODEN,
        ROASTED,
        FRIED,
        UMBREALLA,
        SNACK,
        BREAD,
        OUTDOOR_FACILITY,
        INDOOR_FACILITY,
        MAX_ID
    };

    static DataClass Describe();

    Text description_;
    int seb_ = 0, iconFrame_ = 0;
    int ideaCategory_ = 0;
    int start_lv_ = 0;
    std::vector<int> levelUp_cost_;          // ideas, from each level; its length is the top level
    std::vector<int> devTime_;               // hours, at the first and the last level
    std::vector<int> productLevelUP_cost_;   // money, at a product's first and last level
    int bonusCharm_ = 0, bonusQuality_ = 0;  // of its special shelf look

    bool isNew() const { return Check2(FLAG2_NEW); }
    void SetNew(bool on) { SetFlag2(FLAG2_NEW, on); }

    void OnDeserialized();
};

/// Who wants a kind of product, and when. All in percent.
class SubTypeData : public BaseData<SubTypeData> {
  public:
    static DataClass Describe();

    int iconFrame_ = 0;
    std::vector<int> genderEffect_, ageEffect_;  // 100 is neutral
    std::vector<int> weatherEffect_, seasonEffect_,
        timeZoneEffect_;                          // their mean is the chance of an impulse
    std::vector<int> demandOccureRateTiimeZone_;  // by shift
    std::vector<int> demandOccureRateSeason_;
};

class DemandData : public BaseData<DemandData> {
  public:
    static constexpr int SUBTYPE_NONE = -1;
    static constexpr int EFFECT_IDEA = 0;

    static DataClass Describe();

    int subType_ = SUBTYPE_NONE;
    int effect_ = 0;
};

class PromoteData : public BaseData<PromoteData, Flag2State> {
  public:
    static constexpr int FLAG_INIT = 1;
    static constexpr int FLAG2_NEW = 1;

    static DataClass Describe();

    Text explain_;  // <0> levelAdd_, <1> eventRatio_
    int sebFrame_ = 0;
    int monthlyCost_ = 0;  // for each product
    int levelAdd_ = 0, eventRatio_ = 0, charmBonus_ = 0;
    std::vector<int> demandOccure_rate_;

    bool isNew() const { return Check2(FLAG2_NEW); }
    void SetNew(bool on) { SetFlag2(FLAG2_NEW, on); }
};

/// The peddler's goods beside chip models.
class PeddlerData : public BaseData<PeddlerData, Flag2State> {
  public:
    static constexpr int FLAG2_ON_PEDDLER_SELL = 2, FLAG2_NEW_PEDDLER = 4;
    static constexpr int UNBUYABLE = -1;
    enum ID : int { MOP, POLISHER, MAX_ID };

    static DataClass Describe();

    Text explain_;
    int iconFrame_ = 0;
    int store_price_ = 0;
    int requireRank_ = -1;  // -1: never
    int maxPurchase_ = UNBUYABLE;
    int reappear_delay_hour_ = -1;
};

/// What a content customer leaves behind.
class PresentData : public BaseData<PresentData> {
  public:
    enum REWARD_TYPE : int { ITEM, MONEY, IDEA, POINT };

    static DataClass Describe();

    int job_ = -1;  // -1: any
    int appearRate_ = 0;
    int type_ = 0, item_ = -1, rewardValue_ = 0;
    int boxSeb_ = 0;
};

class UmbrellaData : public BaseData<UmbrellaData> {
  public:
    static constexpr int FLAG_DEFAULT = 1;
    static inline int DefaultUmbrellaId = 0;

    static DataClass Describe();
    static void OnInitAllData();

    int img_ = 0;  // open, in the body package
};

}  // namespace game
