/*
 * Works out a clerk's current figures from table values, earned bonuses and the aura, and keeps
 * the plan for the next level within the caps. SetParamData refreshes the cl_ fields that the
 * getters return, so it must run again after lv_ or bonusParam_ changes. Loading clamps the saved
 * numbers first and then rebuilds those fields.
 */
#include "game/data/ClerkData.h"

#include "base/port/Log.h"
#include "base/text/TypedText.h"
#include "game/shell/Util.h"

#include <numeric>

namespace game {

int ClerkData::GetPlainParam(int param) const {
    const std::array columns{&stamina_, &will_, &develop_};
    // A table value of 580 for will and a bonus of 50 give min(630, 600) = 600.
    return std::min(port::At(*port::At(columns, param), 0) + bonusParam_[param], PARAM_MAX[param]);
}

void ClerkData::SetParamData(bool aura) {
    const int bonus = aura ? AURA_BONUS : 0;
    cl_stamina_ = GetPlainParam(PARAM_STAMINA);
    // Added after the cap, so a full will of 600 becomes 700.
    cl_will_ = GetPlainParam(PARAM_WILL) + bonus;
    cl_develop_ = GetPlainParam(PARAM_DEVELOP) + bonus;
    // Passing lv_ forces a fresh calculation; the default -1 would return the old cl_salary_.
    cl_salary_ = GetSalary(lv_);
}

bool ClerkData::IsMaxParameter() const {
    for (int param = 0; param < PARAM_NUM; param++) {
        if (GetPlainParam(param) < PARAM_MAX[param]) return false;
    }
    return true;
}

int ClerkData::GetSalary(int lv) const {
    return lv == -1 ? cl_salary_
                    : Util::RateConvert(lv, 0, MAX_LV, port::At(salary_, 0), port::At(salary_, 1), true);
}

int ClerkData::GetLevelUpPoint() const {
    return std::accumulate(initLevelUpParameter_.begin(), initLevelUpParameter_.end(), 0);
}

void ClerkData::InitPreLevelUpParameter(bool first, bool aura) {
    SetParamData(aura);
    for (int param = 0; param < PARAM_NUM; param++) {
        // The aura passes: counted against the cap, a level gained in good weather would destroy the plan.
        const int room = GetLevelUpPoint() > 0 ? PARAM_MAX[param] - GetPlainParam(param) : 0;
        int& planned = preLvUpAddParam_[param];
        // GetPlainParam never exceeds the cap, so room is not negative. A plan of 5 with room for
        // 3 becomes 3.
        planned = std::clamp(first ? port::At(initLevelUpParameter_, param) : planned, 0, room);
    }
}

void ClerkData::DismissClerk() const {
    Log::Info(Concat(u"Dismiss clerk id ", id_));
}

void ClerkData::NewGame() {
    BaseData::NewGame();
    nickName_ = name_;
    SetParamData(false);
}

void ClerkData::OnDeserialized() {
    if (!nickName_) nickName_ = name_;
    if (Check2(FLAG2_CHANGE_NAME)) nickName_ = AsTyped(nickName_);
    lv_ = std::clamp(lv_, 0, MAX_LV);
    for (int param = 0; param < PARAM_NUM; param++) {
        bonusParam_[param] = std::clamp(bonusParam_[param], 0, PARAM_MAX[param]);
        preLvUpAddParam_[param] = std::clamp(preLvUpAddParam_[param], 0, std::max(GetLevelUpPoint(), 0));
    }
    // The aura itself is not saved. A plain will of 300 with a saved cl_will_ of 400 means it was
    // on.
    SetParamData(cl_will_ == GetPlainParam(PARAM_WILL) + AURA_BONUS);
}

}  // namespace game
