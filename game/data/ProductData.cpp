/*
 * Computes a product's values from its level and naming bonuses, and puts its state in order at a
 * new game and after loading.
 */
#include "game/data/ProductData.h"

#include "game/data/Data.h"
#include "game/shell/Util.h"

#include <numeric>

namespace game {

int ProductData::AtLevel(const std::vector<int>& range, int lv) const {
    // Level 0 gives the first entry of the range and level 99 the second; -1 stands for the
    // present level.
    return Util::RateConvert(lv == -1 ? lv_ : lv, 0, MAX_LV, port::At(range, 0), port::At(range, 1), true);
}

int ProductData::WithBonus(const std::vector<int>& range, PARAM param) const {
    // The cap applies to the sum: 990 with a bonus of 20 gives 999.
    return std::min(AtLevel(range, -1) + hitNamingBonusParam_[param], MAX_PARAM);
}

int ProductData::GetAnnualSellNum() const {
    return std::accumulate(monthly_sell_count_.begin(), monthly_sell_count_.end(), 0,
                           port::SaturatingAdd<int>);
}

void ProductData::NewGame() {
    BaseData::NewGame();
    const auto isPrize = [this](const CompeData& contest) { return contest.specialIdeaRewardId_ == id_; };
    // Derived from the contests, so Data::compeData must be filled before this runs. The flag is
    // written in both cases, which also clears an old one.
    SetFlag2(FLAG2_IS_COMPE_SPECIAL_REWARD,
             std::any_of(Data::compeData.begin(), Data::compeData.end(), isPrize));
}

void ProductData::OnDeserialized() {
    // Keeps the level within what AtLevel converts; a stored 120 becomes 99.
    lv_ = std::clamp(lv_, 0, MAX_LV);
    current_pr_ = Data::promoteData.IdOrNone(current_pr_);
    for (int& bonus : hitNamingBonusParam_)
        bonus = std::clamp(bonus, 0, MAX_PARAM);
}

}  // namespace game
