/*
 * Decides when customers come, what bonuses their items give and when one becomes a regular.
 * CheckRegular puts each open condition through CheckRegularCondition and keeps the results in
 * condition_complete_. For the type quality and charm kinds the check also leaves its sum on the
 * Customer, where GetConditionCurrentValue reads it, so that figure is only as fresh as the last
 * check. Shelf conditions are measured anew on each call.
 */
#include "base/text/Language.h"
#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "game/store/goals/RegularRewardManager.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/Customer.h"
#include "game/store/people/HumanManager.h"

namespace game {
namespace {

using RegularCondition = CustomerData::Condition;

constexpr int kVisitsWithoutHome = 1000;

bool IsShelfCondition(const RegularCondition& condition) {
    return condition.kind == CustomerData::CONDITION_SHELF_TOTAL_QUALITY ||
           condition.kind == CustomerData::CONDITION_SHELF_TOTAL_CHARM;
}

bool AsksForQuality(const RegularCondition& condition) {
    return condition.kind == CustomerData::CONDITION_TYPE_QUALITY ||
           condition.kind == CustomerData::CONDITION_SHELF_TOTAL_QUALITY;
}

bool Serves(const Building& shelf, const RegularCondition& condition) {
    return shelf.Model()->GetShelfTempSebFrame() == condition.shelfTemp;
}

int TotalOf(const Building& shelf, const RegularCondition& condition) {
    return AsksForQuality(condition) ? shelf.GetQuality(-1) : shelf.GetCharm(-1);
}

/// Each once. Type -1: of any product.
std::vector<const Building*> ShelvesBoughtFrom(const Customer& person, int productType) {
    std::vector<const Building*> shelves;
    for (const Customer::BuyProductInfo& unit : person.inChip_buyList) {
        const ProductData* product = Data::productData.Find(unit.productId);
        if (!product || (productType != -1 && product->type_ != productType)) continue;
        const Building* shelf = MapManager::GetInstance().GetBuildingByUid(unit.buildingUId, person.mapId_);
        if (shelf && IListExtension::IndexOf(shelves, shelf) < 0) shelves.push_back(shelf);
    }
    return shelves;
}

int BestShelfTotal(const RegularCondition& condition) {
    int best = 0;
    for (const Building* shelf : MapManager::GetInstance().GetShelfList(S::CurrentMapId, true)) {
        if (Serves(*shelf, condition)) best = std::max(best, TotalOf(*shelf, condition));
    }
    return best;
}

}  // namespace

// --- Visits ------------------------------------------------------------------------------------------------

bool CustomerData::Ch_canAppear(int roll) const {
    // A roll equal to the rate fails: at a rate of 30, rolls 0 to 29 pass and 30 doesn't.
    return roll < HumanManager::GetInstance().GetTimeZoneAppearRate(id_, CElapsedTime::GetTimeZone());
}

bool CustomerData::Ch_useUmbrella() const {
    const int weather = PlayerData::GetInstance().nowWeather_;
    return weather == PlayerData::WEATHER_RAIN || weather == PlayerData::WEATHER_SNOW;
}

void CustomerData::SetMonthlyCustomerComeLeft() {
    const PlayerData& player = PlayerData::GetInstance();
    if (!port::At(player.customer_find, id_)) return;
    const int visits = (area_ == -1 ? kVisitsWithoutHome : Data::areaData[area_].monthlyComeNum_) +
                       port::At(Define::BUSINESS_CUSTOMER_COME_LEFT_BONUS, player.GetBusinessGrade()) +
                       port::At(Define::WEATHER_CUSTOMER_COME_LEFT_BONUS, player.nowWeather_) +
                       (isBoost() ? 1 : 0);
    // Negative bonuses could push the sum below zero: 3 - 2 - 2 gives -1, which is stored as 0
    // visits.
    monthly_canComeLeft_.fill(std::max(visits, 0));
}

int CustomerData::GetEnterRateUpProductId() const {
    if (enterCondition_likeProduct_ != 1) return -1;
    // The first liked product on sale wins, so the order of likeProductId_ is a ranking; -1 marks
    // an empty slot.
    for (const int id : likeProductId_) {
        if (id != -1 && MapManager::GetInstance().GetSellingProductNum(id, S::CurrentMapId) > 0) return id;
    }
    return -1;
}

void CustomerData::UpdateItemBonus() {
    // Rebuilt from nothing, so calling it again after a change of items doesn't add a bonus twice.
    itemBonus_.fill(0);
    for (const int id : equipItemId_) {
        if (id == -1) continue;
        const CoutomerBonusInfo bonus = Data::itemData[id].GetCustomerBonusInfo();
        if (bonus.type_ == -1) continue;
        int& total = itemBonus_[bonus.type_];
        // A switch takes the last item's value, other bonuses add up: two items of value 1 give 1
        // for a switch and 2 otherwise.
        total = ItemData::IsSwitchParam(bonus.type_) ? bonus.value_ : total + bonus.value_;
        // Clamped after every item rather than at the end, so a negative bonus counts down from
        // the limit and not from a surplus above it.
        if (ItemData::IsLevelParam(bonus.type_)) total = std::clamp(total, 0, ItemData::MAX_BONUS_LV);
    }
    MapManager::GetInstance().UpdateAreaGarbageCanDrop();
    MapManager::GetInstance().UpdateAreaNotCareRegiQueue();
}

// --- Becoming a regular ------------------------------------------------------------------------------------

std::int64_t CustomerData::GetConditionCurrentValue(int index, const Customer* person) const {
    const Condition condition = GetCondition(index);
    switch (condition.kind) {
        case CONDITION_PRODUCT:
            return port::At(num_buyConditionProduct_, index);
        case CONDITION_COMESTORE:
            return num_comeStore_;
        case CONDITION_TYPE_SOLD:
            return port::At(buyTypeNum_, condition.buyType);
        case CONDITION_TYPE_QUALITY:
            return person ? port::At(person->tmp_regular_totalQuality_, index) : 0;
        case CONDITION_TYPE_CHARM:
            return person ? port::At(person->tmp_regular_totalCharm_, index) : 0;
        default:
            // Looks at the fitting shelves of the current map whether or not the customer bought
            // there, while CheckRegularCondition takes only those bought from. The figure can
            // therefore reach the value before the condition is met.
            return IsShelfCondition(condition) ? BestShelfTotal(condition) : 0;
    }
}

bool CustomerData::CheckRegularCondition(int index, Customer* person) const {
    const Condition condition = GetCondition(index);
    // Kinds outside the range count as met, so a customer with fewer conditions can still complete
    // them all. These comparisons rest on the order of the CONDITION_ values.
    if (condition.kind < CONDITION_PRODUCT || condition.kind > CONDITION_SHELF_TOTAL_CHARM) return true;
    // These kinds are counted on the customer's data and work without a person; the rest need the
    // shopping list of the visit.
    if (condition.kind <= CONDITION_TYPE_SOLD) return GetConditionCurrentValue(index) >= condition.value;
    if (!person) return false;
    if (IsShelfCondition(condition)) {
        // One shelf must reach the value by itself. Two shelves of 40 don't meet 70 here, while
        // for the type kinds below they add up to 80 and do.
        return std::ranges::any_of(ShelvesBoughtFrom(*person, -1), [&](const Building* shelf) {
            return Serves(*shelf, condition) && TotalOf(*shelf, condition) >= condition.value;
        });
    }
    int& sum = port::At(
        AsksForQuality(condition) ? person->tmp_regular_totalQuality_ : person->tmp_regular_totalCharm_,
        index);
    // Every check goes through the whole shopping list again, so keeping the old sum would count
    // the same shelves twice.
    sum = 0;
    for (const Building* shelf : ShelvesBoughtFrom(*person, condition.buyType))
        sum += TotalOf(*shelf, condition);
    return sum >= condition.value;
}

bool CustomerData::CheckRegular(Customer* person) {
    // Taken before the loop, so the check that completes the last condition still returns false
    // and the next one returns true.
    const bool wereMet = GetConditionCompletedNum() == TOTAL_CONDITION;
    for (int i = 0; i < TOTAL_CONDITION; i++) {
        // A met condition isn't tested again, so it stays met when a shelf's quality or charm
        // later falls.
        if (!condition_complete_[i]) condition_complete_[i] = CheckRegularCondition(i, person);
    }
    // One who was a regular in the last playthrough waits for the rewards of all of them.
    if (wereMet && !IsRegular() && !Check2(FLAG2_ALREADY_REGULAR_BONUS_QUEUE)) {
        // The flag keeps the customer from being queued a second time.
        SetFlag2(FLAG2_ALREADY_REGULAR_BONUS_QUEUE);
        RegularRewardManager::GetInstance().RegistRegularBonusQueue(id_);
    }
    return wereMet;
}

void CustomerData::CheckDrawHeartGauge(const Building& shelf, Customer& person) const {
    // One flag for each condition, by index, so TOTAL_CONDITION must not exceed the two entries.
    constexpr std::array kGauges{Human::FLAG_EFFECT_HEART_GAUGE_CONDITION1,
                                 Human::FLAG_EFFECT_HEART_GAUGE_CONDITION2};
    for (int i = 0; i < TOTAL_CONDITION; i++) {
        const Condition condition = GetCondition(i);
        if (!condition_complete_[i] && IsShelfCondition(condition) && Serves(shelf, condition))
            person.flag_effect_.Set(kGauges[i]);
    }
}

Text CustomerData::GetConditionText(int index, const Customer* person) const {
    const Condition condition = GetCondition(index);
    if (condition.kind < CONDITION_PRODUCT || condition.kind > CONDITION_SHELF_TOTAL_CHARM) return u"";
    Text text = Language::LT(u"未使用");
    if (condition.kind == CONDITION_PRODUCT)
        text = Language::LT(u"<0> <1>個購入",
                            Concat(Data::productData[condition.productId].name_, u"\t", condition.value));
    if (condition.kind == CONDITION_SHELF_TOTAL_QUALITY)
        text = Language::LT(
            u"｢<1>棚｣は品質 <0>以上だといいな",
            Concat(condition.value, u"\t", port::At(ProductData::TEMPERATURE_NAME, condition.shelfTemp)));
    // Outside debug drawing the sentence is done. Otherwise the progress follows, such as (40/70),
    // with -- for the first figure when there is no person.
    if (!MainScreen::IsDrawDebug()) return text;
    return Concat(text, u" (", person ? ToText(GetConditionCurrentValue(index, person)) : u"--", u"/",
                  condition.value, u")");
}

void CustomerData::Set_RegularUp() {
    SetFlag2(FLAG2_PRE_REGULAR_UP, false);
    SetFlag2(FLAG2_TELLS_REGULAR);
    regular_info_ = CUSTOMER_ID_REGULAR;
}

}  // namespace game
