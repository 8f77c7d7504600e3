#pragma once

#include "game/data/BaseData.h"

namespace game {

struct ClerkState : Flag2State {
    Text nickName_;
    int lv_ = 0;  // shown one higher
    int cl_exp_ = 0, cl_totalExp_ = 0;
    int routineAddlv_ = 0, routineAddExp_ = 0;  // since the last report
    int bonusPoint_ = 0;
    std::array<int, 4> bonusParam_{};
    std::array<int, 4> preLvUpAddParam_{};  // how the points of the next level will be spent
    int cl_stamina_ = 0, cl_will_ = 0, cl_develop_ = 0, cl_salary_ = 0;

    static auto Saved(auto& s) {
        return std::tie(s.nickName_, s.flag2_, s.lv_, s.cl_exp_, s.cl_totalExp_, s.routineAddlv_,
                        s.routineAddExp_, s.bonusPoint_, s.bonusParam_, s.preLvUpAddParam_, s.cl_stamina_,
                        s.cl_will_, s.cl_develop_, s.cl_salary_);
    }
};

class ClerkData : public BaseData<ClerkData, ClerkState> {
  public:
    static constexpr int FLAG_INIT = 1, FLAG_INIT_IN_CONTRACT = 2;
    static constexpr int FLAG_SHIFT_NIGHT = 4, FLAG_SHIFT_MORNING = 8, FLAG_SHIFT_NOON = 16,
                         FLAG_SHIFT_EVENING = 32;
    static constexpr int FLAG2_COMPETITION = 1, FLAG2_INCONTRACT = 2, FLAG2_INIT_LV_PARAMETER = 4,
                         FLAG2_IS_DISMISSING = 8, FLAG2_WIN_COMPETITION = 16, FLAG2_CHANGE_NAME = 32;
    static constexpr int MAX_LV = 98;
    static constexpr int PARAM_STAMINA = 0, PARAM_WILL = 1, PARAM_DEVELOP = 2, PARAM_NUM = 3;
    static constexpr std::array<int, PARAM_NUM> PARAM_MAX{500, 600, 999};
    static constexpr int AURA_BONUS = 100;  // on will and develop, above their caps
    enum ID : int { MANAGER = 0, TRUCK_DRIVER = 4 };

    static DataClass Describe();

    int imgHead_ = 0, imgBody_ = 0;
    int type_ = 0;
    std::vector<int> stamina_, will_, develop_;  // the first entry counts
    std::vector<int> initLevelUpParameter_;      // points a level for these three
    std::vector<int> salary_;                    // at the first and the last level
    int contract_ = 0;                           // the fee for hiring
    std::vector<int> lvUpCost_;                  // points, at the first and the last level
    int require_exp_base_ = 1, require_exp_add_ = 0;
    int goodWeather_ = 4;  // 4: none
    std::vector<int> task_priority_ary_;
    int appear_lv_ = 0;
    int hire_task_ = -1, company_ = -1;

    bool IsInContract() const { return Check2(FLAG2_INCONTRACT); }
    /// Puts a clerk who has been found under contract.
    void Init();
    void HiredEvent(int mapId);
    void DismissClerk() const;

    void SetParamData(bool aura);
    /// Within its cap, without the aura.
    int GetPlainParam(int param) const;
    int GetMaxStamina() const { return cl_stamina_; }
    int GetWill() const { return cl_will_; }
    int GetDevelop() const { return cl_develop_; }
    bool IsMaxParameter() const;
    /// -1: the present one.
    int GetSalary(int lv = -1) const;
    int GetContract() const { return contract_; }

    int GetRequireExp(int level = -1) const {
        return require_exp_base_ + (level == -1 ? lv_ : level) * require_exp_add_;
    }
    bool Ch_levelUp() const { return lv_ < MAX_LV && cl_exp_ >= GetRequireExp(); }
    int GetLevelUpPoint() const;
    /// Keeps the plan for the next level within the caps; `first` takes it from the table.
    void InitPreLevelUpParameter(bool first, bool aura);
    void LevelUp(bool popup, bool aura);

    bool CanAura() const;
    int GetStaminaRecoveryTime() const;
    int GetSlackingRate() const { return 1 - 3 * std::min(cl_will_ / 120, 5); }

    void NewGame();
    void OnDeserialized();
};

}  // namespace game
