#pragma once

#include "game/data/BaseData.h"

#include <optional>

namespace game {

struct AreaState : Flag2State {
    std::array<bool, 2> goal_passed_{};  // by AreaData::GOAL
    std::array<int, 4> monthly_shares_{};
    int script_effect_type_ = 0;
    int script_effect_duraion_ = 0;  // in steps

    static auto Saved(auto& s) {
        return std::tie(s.flag2_, s.goal_passed_[0], s.goal_passed_[1], s.monthly_shares_,
                        s.script_effect_type_, s.script_effect_duraion_);
    }
};

/// A part of the town with the site of one store. Store i begins in area i.
class AreaData : public BaseData<AreaData, AreaState> {
  public:
    static constexpr int FLAG_INIT = 1;  // may be chosen for the first store
    static constexpr int FLAG2_GOAL_CLEARED = 1, FLAG2_OPEN_HERE_BEFORE = 2;
    static constexpr int EFFECT_NONE = 0, EFFECT_INCREASE = 1, EFFECT_DECREASE = 2;
    enum GOAL : int { SALES, RIVAL_WIN };
    static constexpr std::array<Text, 3> sizeText{u"小", u"中", u"大"};

    static DataClass Describe();

    Text explain_;
    Text mapName_;
    int areasize_ = 0;
    int iconSebFrame_ = 0;
    int price_ = 0;
    int annualSales_ = 0;  // the goal; 0 or less: none
    int rival_ = -1;
    std::vector<int> rival_sales_;  // least and most
    int annualSalesPercent_ = 0;
    /// Frames between customers: at the top topic, at topic 0, while raised, while lowered.
    std::vector<int> base_appearRate_;
    int topicMax_ = 0, charmMax_ = 0;
    std::vector<int> appearNumMin_, appearNumMax_;  // customers at once, by time zone
    int monthlyComeNum_ = 0;                        // visits of each customer who lives here
    std::vector<int> cameraOffset_;                 // up, right, down, left

    bool isGoalCleared() const { return Check2(FLAG2_GOAL_CLEARED); }
    void SetGoalCleared(bool on) { SetFlag2(FLAG2_GOAL_CLEARED, on); }
    bool isOpenHereBefore() const { return Check2(FLAG2_OPEN_HERE_BEFORE); }
    void SetOpenHereBefore(bool on) { SetFlag2(FLAG2_OPEN_HERE_BEFORE, on); }
    int GetPrice(bool /*isNewGame*/ = false) const { return price_; }

    void IncreaseAppearRate(int duration) { StartEffect(EFFECT_INCREASE, duration); }
    void DecreaseAppearRate(int duration) { StartEffect(EFFECT_DECREASE, duration); }
    /// Once a step.
    void Update();
    int GetRandomAppearNum() const;
    /// Notes the goals that the store has met, and celebrates when both are.
    void Ch_Goal(int mapId, bool useLastYear = false);
    int GetMaxStoreExpandLv() const { return GetExpandLevels().store; }
    int GetMaxRivalStoreExpandLv() const { return GetExpandLevels().rival; }

    void OnDeserialized();

  private:
    struct ExpandLevels {
        int store = 0, rival = 0;
    };
    void StartEffect(int type, int duration);
    const ExpandLevels& GetExpandLevels() const;

    mutable std::optional<ExpandLevels> expandLevels_;  // read from the map when first asked for
};

}  // namespace game
