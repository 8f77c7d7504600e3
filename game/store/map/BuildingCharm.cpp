// How attractive a shelf is, and how good its goods are.

#include "game/data/Data.h"
#include "game/state/Sums.h"
#include "game/store/business/PRManager.h"
#include "game/store/map/Building.h"

namespace game {
namespace {

// Undoes the repetition in the stored sums: racks worth 9 in all are kept as 9, 9, 9, add up to 27
// and come out as 9 again.
int RackBonusOf(const std::array<int, Building::kRows>& sums) {
    return static_cast<int>(SumOf(sums) / Building::kRows);
}

ShelfGradeData& GradeFor(int value, int ShelfGradeData::*require) {
    // The rows must be in ascending order of the requirement, since the loop stops at the first
    // one out of reach. With requirements of 0, 50 and 120, a value of 70 gets the second row. A
    // value below them all still gets the first, so the table can't be empty.
    ShelfGradeData* reached = &Data::shelfGradeData[0];
    for (ShelfGradeData& grade : Data::shelfGradeData) {
        if (grade.*require > value) break;
        reached = &grade;
    }
    return *reached;
}

}  // namespace

int Building::BonusDemandCharm() const {
    if (!flag_.Has(FLAG_HAS_DEMAND_PRODUCT)) return 0;
    const PromoteData* promotion =
        Data::promoteData.Find(PRManager::GetInstance().GetSelectedPR(PRManager::MONTH::CURRENT));
    return promotion ? promotion->charmBonus_ : 0;
}

int Building::GetCharmBonus() const {
    return bonusBuildCharm_ + bonusPatternCharm_ + bonusAltShelfCharm_ + BonusDemandCharm();
}

int Building::GetCharm(int slot) const {
    // The place and the demand count for the whole only.
    const int bonus = slot == -1 ? GetCharmBonus() : bonusPatternCharm_ + bonusAltShelfCharm_;
    // The rack bonus counts in full for a single slot too, so the slots don't add up to the whole.
    // Products of 10 and 20 with a rack bonus of 9 and nothing else give 19 and 29 by slot, but 39
    // together.
    return std::max(SaturatedInt(SumOf(charm, slot) + bonus + RackBonusOf(spCharmSum_)), 0);
}

int Building::GetCharmCustomerBase(int customerId, int slot) const {
    const CustomerData& customer = Data::customerData[customerId];
    const std::int64_t felt = SumOver(slot, totalSellProduct_, [&](int each) {
        // An empty slot has no row in the product table, so it must be left out before the lookup.
        if (sellProductId[each] == -1) return 0;
        const SubTypeData& kind = Data::subTypeData[Data::productData[sellProductId[each]].subType_];
        const int liking =
            port::At(kind.genderEffect_, customer.gender_) + port::At(kind.ageEffect_, customer.age_);
        // The two effects act as percentages, and their mean scales the charm: 120 and 100 on a
        // charm of 30 give 30 * 220 / 200 = 33. Multiplying first keeps the integer division from
        // dropping too much.
        return GetCharm(each) * liking / 200;
    });
    return SaturatedInt(felt + GetCharmBonus());
}

int Building::GetQuality(int slot) const {
    return std::max(SaturatedInt(SumOf(quality, slot) + bonusAltShelfQuality_ + RackBonusOf(spQualitySum_)),
                    0);
}

int Building::GetBaseTotalCharm() const {
    return GetCharm() - RackBonusOf(spCharmSum_) - GetCharmBonus();
}

int Building::GetBaseTotalQuality() const {
    return GetQuality() - RackBonusOf(spQualitySum_) - bonusAltShelfQuality_;
}

ShelfGradeData& Building::GetCharmGrade() const {
    return GradeFor(GetCharm(), &ShelfGradeData::charmRequire_);
}

ShelfGradeData& Building::GetBaseCharmGrade() const {
    return GradeFor(GetBaseTotalCharm(), &ShelfGradeData::charmRequire_);
}

ShelfGradeData& Building::GetQualityGrade() const {
    return GradeFor(GetQuality(), &ShelfGradeData::qualityRequire_);
}

ShelfGradeData& Building::GetBaseQualityGrade() const {
    return GradeFor(GetBaseTotalQuality(), &ShelfGradeData::qualityRequire_);
}

}  // namespace game
