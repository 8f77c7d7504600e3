/*
 * Describes an achievement: the table's columns say when it is revealed, what has to be reached
 * and what it pays, while AchievementState holds what a game changes. A new game puts that state
 * back to its defaults, and so does the start of a load. Its stages are separate bits of
 * flagCheck_ whose setters don't look at one another, so callers have to keep them in order.
 */
#pragma once

#include "game/data/BaseData.h"

namespace game {

struct AchievementState : FlagCheckState {
    // Year 12, season 3, hour 5 give 120305; -1 stands for no date.
    int finishDate = -1;  // year * 10000 + season * 100 + hour
    // Wider than its saved form, which is cut to the range of an int.
    std::int64_t currentValue_ = 0;
};

class AchievementData : public BaseData<AchievementData, AchievementState> {
  public:
    // Shares the value 1 with FLG_FOUND without a clash: this one is tested with Check, the others
    // with IsChecked on flagCheck_.
    static constexpr int FLG_ENABLE = 1;
    static constexpr int FLG_FOUND = 1, FLG_COMPLETED = 2, FLG_FINISH = 4, FLG_NEW = 8;  // of flagCheck_
    static constexpr int DIFFICULTY_BRONZE = 0, DIFFICULTY_SILVER = 1, DIFFICULTY_GOLD = 2,
                         DIFFICULTY_PLATINUM = 3, DIFFICULTY_MAX = 4;
    static constexpr int PERIOD_MONTHLY = 0, PERIOD_ANNUAL = 1, PERIOD_ALL = 2;
    static constexpr int REWARD_TYPE_CUSTOMER = 0, REWARD_TYPE_MONEY = 1, REWARD_TYPE_IDEA = 2,
                         REWARD_TYPE_POINT = 3, REWARD_TYPE_CHIPMODEL = 4;
    // These are the values of the column complete_type_, counted up from 0 to 17. A new one
    // belongs at the end, since one put in between would shift the meaning of the rows after it.
    enum : int {
        COMPLETE_NONE = -1,
        COMPLETE_PRODUCT_NUM,
        COMPLETE_SALES,
        COMPLETE_UNLOCK_SP_RACK,
        COMPLETE_COMPETITION_WIN_NUM,
        COMPLETE_CLERK_NUM,
        COMPLETE_REGULAR_NUM,
        COMPLETE_DEVELOP_PRODUCT_NUM,
        COMPLETE_RIVAL_WIN_NUM,
        COMPLETE_PRODUCT_PARAM_UPGRADE,
        COMPLETE_CLERK_MAX_LEVEL,
        COMPLETE_SHELF_MAX_QUALITY,
        COMPLETE_SHELF_MAX_CHARM,
        COMPLETE_TOTAL_CUSTOMER_TYPE_VISITED,
        COMPLETE_TOTAL_AREA_GOAL_PASSED,
        COMPLETE_SPECIAL_REWARD_NUM,
        COMPLETE_SEASON_RANKING,
        COMPLETE_ALLIANCE_NUM,
        COMPLETE_DREAM_COME_TRUE_NUM
    };

    static DataClass Describe();

    Text quest_text_, explain_;  // <0> the period, <1> the amount, <2> the product or parameter
    int difficulty_ = 0;
    // When it is revealed; -1: whenever
    int appear_rank_ = -1, appear_year_ = -1, appear_month_ = -1, appear_week_ = -1;
    int appear_money_ = -1, appear_idea_ = -1, appear_FinishQuestNum_ = -1, appear_FinishAchievement_ = -1;
    int complete_type_ = COMPLETE_NONE, period_ = 0;
    int complete_productid_ = -1, complete_productParam_ = -1, complete_value_ = 0;
    int reward_type_ = 0, rewardId_ = -1, reward_value_ = 0, reward_chipId_ = -1;

    bool isEnable() const { return Check(FLG_ENABLE); }
    bool isFound() const { return IsChecked(FLG_FOUND); }
    void SetFound(bool on) { SetChecked(FLG_FOUND, on); }
    bool isCompleted() const { return IsChecked(FLG_COMPLETED); }
    void SetCompleted(bool on) { SetChecked(FLG_COMPLETED, on); }
    /// Its reward has been taken.
    bool isFinish() const { return IsChecked(FLG_FINISH); }
    void SetFinish(bool on) { SetChecked(FLG_FINISH, on); }
    bool isNew() const { return IsChecked(FLG_NEW); }
    void SetNew(bool on) { SetChecked(FLG_NEW, on); }

    // Lower places are better, so this large number loses to any place below it.
    static constexpr int UNRANKED = 999;  // as the best place in a season's ranking
    // For a ranking, a comparison of the value with its goal has to be turned round.
    bool IsLowerBetter() const { return complete_type_ == COMPLETE_SEASON_RANKING; }
    /// From 0 to 1.
    float GetProgress() const;

    Text getAchievementText() const;
    Text getExplainText() const;
    Text GetFinishDateText() const;

    // AchievementState has no Saved, which BaseData's own versions rely on, so these two hide them
    // and must keep the same fields in the same order.
    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);
    void OnDeserialized();

  private:
    Text Filled(const Text& source, const Text& amount) const;
};

}  // namespace game
