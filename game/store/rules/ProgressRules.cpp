/*
 * Turns stored progress into texts, ratios and yes-or-no answers for achievements and rewards, and
 * finds a form by its name. Both achievement texts pass through Filled, so their templates share
 * the same three slots: period, amount and subject.
 */
#include "base/text/Language.h"
#include "framework/core/TfFormBase.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"

namespace game {

Text AchievementData::Filled(const Text& source, const Text& amount) const {
    static constexpr Text kPeriods[] = {u"1ヶ月で", u"1年間で", u""};
    Text subject = u"";
    if (complete_type_ == COMPLETE_PRODUCT_NUM && complete_productid_ != -1)
        subject = Data::productData[complete_productid_].name_;
    if (complete_type_ == COMPLETE_PRODUCT_PARAM_UPGRADE && complete_productParam_ != -1)
        subject = port::At(ProductData::PARAM_NAME, complete_productParam_);
    return Language::LT(source, Concat(port::At(kPeriods, period_), u"\t", amount, u"\t", subject));
}

Text AchievementData::getAchievementText() const {
    return Filled(quest_text_, ToText(complete_value_));
}

float AchievementData::GetProgress() const {
    const auto wanted = static_cast<float>(complete_value_), current = static_cast<float>(currentValue_);
    // Where lower is better the ratio is turned round: a target of 3 and a current value of 6 give
    // 0.5.
    return IsLowerBetter() ? Util::RateConvert(wanted, 0.f, current, 0.f, 1.f, true)
                           : Util::RateConvert(current, 0.f, wanted, 0.f, 1.f, true);
}

Text AchievementData::getExplainText() const {
    return Filled(explain_, AppData::CommaSeparate(complete_value_));
}

Text AchievementData::GetFinishDateText() const {
    if (finishDate == -1) return u"";
    // The year stands above the last four digits, and the first two of those go to the season
    // text: 31205 gives year 3 and 1205 / 100 = 12.
    return Language::LT(u"<0>年 <1>", Concat(finishDate / 10000, u"\t",
                                             CElapsedTime::GetSeasonText(finishDate % 10000 / 100)));
}

int SpecialRewardData::ConditionValue() const {
    // Each win raises the condition: 100 with 20 more for each of 3 wins makes 160. Saturating
    // steps hold it at the limit rather than wrap.
    return port::SaturatingAdd(mainCondition_,
                               port::SaturatingMultiply(conditionAdditionValue_, S::GrandprixWinCount()));
}

bool RegularRewardData::IsAvailable() const {
    // UNLIMIT is a marker and not a count, so it is tested apart from the numbers above zero.
    return Check(FLAG_ENABLE) && port::At(PlayerData::GetInstance().regularReward_find_, id_) &&
           (availableNumLeft_ > 0 || availableNumLeft_ == UNLIMIT) && !isCompleted_;
}

Ref<FormBase> SubFormData::GetSubForm() const {
    const Text name = formName_.Trim();
    // A name that isn't registered gives null after a trace, so the caller has to check.
    if (const auto found = screens::byName.find(name); found != screens::byName.end()) return found->second();
    Trace(u"[GetSubForm] Type not found: form.SubForm", name, u"Sub");
    return nullptr;
}

}  // namespace game
