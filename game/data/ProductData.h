/*
 * Describes a product: its fixed table values, and the progress that a saved game keeps in
 * ProductState. The parameter getters come in two sorts, both resting on AtLevel. Those ending in
 * ByLv give the plain value at a level, while the others take the present level, add the naming
 * bonus and cap the result at MAX_PARAM. Sales are counted per month, per season and for all time.
 */
#pragma once

#include "game/data/BaseData.h"

namespace game {

struct ProductState : Flag2State {
    int lv_ = 0;
    int current_pr_ = -1;
    Text sell_name_ = u"";
    // One slot for each of four months; GetAnnualSellNum() adds up the counts.
    std::array<int, 4> monthly_sell_count_{}, monthly_sales_{};
    int season_sell_count_ = 0;
    // Wider than the other counters, since it runs on over the whole game.
    std::int64_t overall_sell_count_ = 0;
    std::array<int, 5> hitNamingBonusParam_{};  // as ProductData::PARAM_NAME

    // The order here is the order in the saved game. Moving an entry would make earlier saves load
    // into the wrong fields, so a new one belongs at the end.
    static auto Saved(auto& s) {
        return std::tie(s.lv_, s.flag2_, s.current_pr_, s.sell_name_, s.monthly_sell_count_, s.monthly_sales_,
                        s.season_sell_count_, s.overall_sell_count_, s.hitNamingBonusParam_);
    }
};

class ProductData : public BaseData<ProductData, ProductState> {
  public:
    // FLAG_ values are tested with Check(), FLAG2_ values with Check2() on the saved flag2_. The
    // same number means different things in the two sets: 2 is FLAG_EAT in one and
    // FLAG2_CHANGE_NAME in the other.
    static constexpr int FLAG_INIT = 1, FLAG_EAT = 2;
    static constexpr int FLAG2_CHANGE_NAME = 2, FLAG2_IS_COMPE_SPECIAL_REWARD = 4, FLAG2_SHOW_BOOM_FORM = 8,
                         FLAG2_IS_HITNAMING = 16, FLAG2_NEW_PRODUCT = 64, FLAG2_NEW_TYPE_LVUP = 256;
    static constexpr int MAX_LV = 99, MAX_PARAM = 999;
    enum TEMPERATURE_TYPE : int { ROOM, REFRIGERATE, FROZEN, BOOK, HOT, MAX };
    // Indexes both PARAM_NAME and hitNamingBonusParam_. As the bonuses are saved by position,
    // reordering these would give old bonuses to other parameters.
    enum PARAM : int { PARAM_CHARM, PARAM_QUALITY, PARAM_STOCK, PARAM_INCOME, PARAM_PURCHASE };
    // In the order of TEMPERATURE_TYPE, with one name for each value below MAX.
    static constexpr std::array<Text, 5> TEMPERATURE_NAME{u"常温", u"冷蔵", u"冷凍", u"本", u"ﾚｼﾞのﾎｯﾄ"};
    static constexpr std::array<Text, 2> TAB_NAME{u"食品", u"その他"};
    static constexpr std::array<Text, 5> PARAM_NAME{u"魅力", u"品質", u"在庫", u"売値", u"仕入値"};

    static DataClass Describe();

    int img_ = 0;
    int type_ = 0, subType_ = 0, tab_ = 0, temperature_ = 0;
    int type_level_ = 0;                                    // of its type, that brings it
    // Entry 0 is the value at level 0 and entry 1 the one at MAX_LV; AtLevel converts between
    // them.
    std::vector<int> charm_, quality_, income_, purchase_;  // at the first and the last level
    int setting_frame_ = 0;                                 // how long setting it on a slot takes
    int moneyChallenge_ = 0;                                // what that costs
    int challenge_difficult_ = 0;                           // -1: it doesn't count as developed
    int popularity_ = 0, subject_ = 0;
    int soldReward_ = -1;                 // an item
    std::vector<int> rewardSoldRequire_;  // the all-time counts that bring one
    int umbrellaId_ = -1, fukidashiSet_ = -1;
    int minigameGroup_ = -1;  // -1: a kind of its own

    /// -1: at its present level.
    int GetCharmByLv(int lv = -1) const { return AtLevel(charm_, lv); }
    int GetQualityByLv(int lv = -1) const { return AtLevel(quality_, lv); }
    int GetIncomeByLv(int lv = -1) const { return AtLevel(income_, lv); }
    int GetPurchaseByLv(int lv = -1) const { return AtLevel(purchase_, lv); }
    int GetCharm() const { return WithBonus(charm_, PARAM_CHARM); }
    int GetQuality() const { return WithBonus(quality_, PARAM_QUALITY); }
    int GetIncome() const { return WithBonus(income_, PARAM_INCOME); }
    int GetPurchase() const { return WithBonus(purchase_, PARAM_PURCHASE); }

    bool isMaxLv() const { return lv_ >= MAX_LV; }
    int GetSebFrame() const { return isMaxLv() ? 1 : 0; }
    bool IsEatTaskProduct() const { return Check(FLAG_EAT); }
    bool IsHitNaming() const { return Check2(FLAG2_IS_HITNAMING); }

    void AddMonthlySellCount(int n);
    void AddMonthlySales(int n);
    // Saturates, so a full counter stays at its limit and doesn't wrap to a negative number.
    void AddSeasonSellCount(int n) { season_sell_count_ = port::SaturatingAdd(season_sell_count_, n); }
    void AddOverallSellCount(std::int64_t n) {
        overall_sell_count_ = port::SaturatingAdd(overall_sell_count_, n);
    }
    /// -1: in the present month.
    int GetMonthlySellNum(int month = -1) const;
    int GetAnnualSellNum() const;

    void NewGame();
    void OnDeserialized();

  private:
    int AtLevel(const std::vector<int>& range, int lv) const;
    // Has no level argument: the bonus is only ever added to the value at the present level.
    int WithBonus(const std::vector<int>& range, PARAM param) const;
};

}  // namespace game
