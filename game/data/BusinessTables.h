#pragma once

#include "game/data/BaseData.h"

namespace game {

struct CompeState : FlagCheckState {
    int LastRank = -1;  // from 1

    static auto Saved(auto& s) { return std::tie(s.flagCheck_, s.LastRank); }
};

/// A contest.
class CompeData : public BaseData<CompeData, CompeState> {
  public:
    static constexpr int FLG_ENABLE = 1, FLG_LOOP = 2;
    static constexpr int FLG_FINISH = 1, FLG_FOUND = 2, FLG_NEW = 4;  // of flagCheck_
    static constexpr int SHELF_PARAM_CHARM = 0, SHELF_PARAM_QUALITY = 1;
    enum RIVAL : int { ONE, TWO, MAX };

    static DataClass Describe();

    int require_lv_ = 0;  // the store's rank
    int difficulty_ = 0;
    int type_ = -1, subType_ = 0;
    int clerkParameter_compe = 0, shelfParameter_compe_ = 0;
    std::vector<int> clerkParameter_rival_, shelfParameter_rival_, rivalShelf_;  // by RIVAL
    int rewardId_ = 0;
    int specialIdeaRewardId_ = -1;  // a product

    bool isEnable() const { return Check(FLG_ENABLE); }
    bool isLoop() const { return Check(FLG_LOOP); }
    bool isFinish() const { return IsChecked(FLG_FINISH); }
    void SetFinish(bool on) { SetChecked(FLG_FINISH, on); }
    bool isFound() const { return IsChecked(FLG_FOUND); }
    void SetFound(bool on) { SetChecked(FLG_FOUND, on); }
    bool isNew() const { return IsChecked(FLG_NEW); }
    void SetNew(bool on) { SetChecked(FLG_NEW, on); }

    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);
    void OnDeserialized();
};

class CompeRewardData : public BaseData<CompeRewardData> {
  public:
    static constexpr int REWARD_TYPE_CHIP = 0, REWARD_TYPE_MONEY = 1, REWARD_TYPE_IDEA = 2,
                         REWARD_TYPE_KPOINT = 3;

    static DataClass Describe();

    int winReward_type_ = 0, winReward_ChipId_ = -1, winReward_RegiId_ = -1, winReward_value_ = 0;
    int winRewardMoney_ = 0, winRewardPoint_ = 0;
    int paticipateReward_type_ = 0, paticipateReward_value_ = 0;
};

struct SpecialRewardState : Flag2State {
    int achieve_cnt = 0;

    static auto Saved(auto& s) { return std::tie(s.achieve_cnt, s.flag2_); }
};

/// A prize of the yearly awards.
class SpecialRewardData : public BaseData<SpecialRewardData, SpecialRewardState> {
  public:
    static constexpr int FLG_ENABLE = 1, FLG_ONE_TIME_ONLY = 2, FLG_MAIN = 4;
    static constexpr int FLAG2_COMPLETED = 1, FLAG2_FINISH = 2;
    static constexpr int OVER = 0, UNDER = 1;  // eva_customer_
    enum ID : int {
        DIRTY_STORE,
        COMPETITION_WIN,
        COMPLETED_TROPHY,
        BEAUTY_STORE,
        SALES_OVER,
        APPEARABLE,
        GOOD,
        EXLELLENCE,
        GRANDPRIX,
        MAX_ID
    };

    static DataClass Describe();

    int sebFrame_ = -1;  // negative: not listed
    int condition_ = 0, percent_ = 0, eva_customer_ = OVER;
    int mainCondition_ = 0, conditionAdditionValue_ = 0;
    int rivalMin_ = 0, rivalMax_ = 0;
    int reward_ = 0;  // the sum announced; the script pays it
    Script execScript_;

    bool isCompleted() const { return Check2(FLAG2_COMPLETED); }
    void SetCompleted(bool on) { SetFlag2(FLAG2_COMPLETED, on); }
    bool isFinish() const { return Check2(FLAG2_FINISH); }
    void SetFinish(bool on) { SetFlag2(FLAG2_FINISH, on); }
    /// Rises with each grand prix that the player has won.
    int ConditionValue() const;
};

class RivalData : public BaseData<RivalData> {
  public:
    static DataClass Describe();

    int min_appearRank_ = 0;
    int layout_ = 0;
    std::vector<int> clerk_;
    int clerkSeb_ = 0, sebFrame_ = 0;
};

struct RivalClerkState {
    std::int64_t inChargedBuildingUid_ = -1;

    static auto Saved(auto& s) { return std::tie(s.inChargedBuildingUid_); }
};

class RivalClerkData : public BaseData<RivalClerkData, RivalClerkState> {
  public:
    static DataClass Describe();

    int imgHead_ = 0, imgBody_ = 0;
};

/// A store that takes part in contests and awards.
class OpponentData : public BaseData<OpponentData> {
  public:
    static DataClass Describe();
};

/// Another chain's product in the national ranking.
class SeasonRankingData : public BaseData<SeasonRankingData> {
  public:
    static DataClass Describe();

    int storeNo = 0;
    Text res_;
    int img_ = 0;
    Text resIcon_;
    int seb_ = 0, iconFrame_ = 0;
    std::vector<int> saleNum_;  // least and most
    int season_id_ = 0, salesbonus_ = 0;
};

/// The store's ranks; the last row is the top.
class RankingData : public BaseData<RankingData> {
  public:
    static DataClass Describe();

    int requireSales_ = 0;  // to leave the rank, counted from reaching it
    Script execScript_;     // on reaching it
};

struct AnnualSalesState {
    bool isCompleted_ = false;

    static auto Saved(auto& s) { return std::tie(s.isCompleted_); }
};

/// A target for a year's sales.
class AnnualSalesData : public BaseData<AnnualSalesData, AnnualSalesState> {
  public:
    static constexpr int FLAG_INIT = 1;  // the last row with it is the first target

    static DataClass Describe();

    int requireSales_ = 0;
    Text startText_;  // <0> its amount
    Text endText_;    // <0> the next amount
    Script termsScript_, execScript_;

    void CompleteEvent() { isCompleted_ = true; }
};

}  // namespace game
