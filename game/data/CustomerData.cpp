/*
 * Evaluates a customer's regular conditions, dream purchases and equipped items, and brings saved
 * values back into range. In the id lists -1 marks an empty place, and the counts rely on it.
 * Loading checks each id against its table first, so that later lookups in itemData start from
 * checked ids.
 */
#include "game/data/CustomerData.h"

#include "base/text/TypedText.h"
#include "game/data/Data.h"

namespace game {

CustomerData::Condition CustomerData::GetCondition(int index) const {
    if (index == 0)
        return {regularCondition1_, regularValue1_, regularProductId1_, regularBuyType1_, regularShelfTemp1_};
    return {regularCondition2_, regularValue2_, regularProductId2_, regularBuyType2_, regularShelfTemp2_};
}

int CustomerData::GetDreamProductBoughtNum() const {
    return static_cast<int>(std::ranges::count_if(dreamProductIdBought_, [](int id) { return id != -1; }));
}

int CustomerData::GetVacantItemSlotNum() const {
    const auto filled = std::ranges::count_if(equipItemId_, [](int id) { return id != -1; });
    // Each dream product bought opens one slot: three bought and one item equipped leave 2. The
    // floor of 0 covers more items than purchases.
    return std::max(GetDreamProductBoughtNum() - static_cast<int>(filled), 0);
}

std::array<int, 16> CustomerData::GetUnlimitedItemBonus() const {
    std::array<int, 16> levels{};
    for (const int id : equipItemId_) {
        if (id == -1) continue;
        const CoutomerBonusInfo bonus = Data::itemData[id].GetCustomerBonusInfo();
        // Totals are not cut to MAX_BONUS_LV. A kind accepted here indexes levels, so it must be
        // below 16.
        if (ItemData::IsLevelParam(bonus.type_)) levels[bonus.type_] += bonus.value_;
    }
    return levels;
}

void CustomerData::NewGame() {
    BaseData::NewGame();
    nickName_ = name_;
}

void CustomerData::OnDeserialized() {
    if (!nickName_) nickName_ = name_;
    if (Check2(FLAG2_CHANGE_NAME)) nickName_ = AsTyped(nickName_);
    regular_info_ = std::clamp(regular_info_, CUSTOMER_ID_ITIGEN, CUSTOMER_ID_REGULAR);
    mainUmbrellaId_ = Data::umbrellaData.IdOrNone(mainUmbrellaId_);
    for (int& id : dreamProductIdBought_)
        id = Data::productData.IdOrNone(id);
    for (int& id : equipItemId_)
        id = Data::itemData.IdOrNone(id);
    // Level kinds run from 0 to MAX_BONUS_LV, switches from 0 to 1000, the rest from -1000 to
    // 1000.
    for (int kind = 0; kind < ItemData::MAX; kind++)
        itemBonus_[kind] =
            ItemData::IsLevelParam(kind)
                ? std::clamp(itemBonus_[kind], 0, ItemData::MAX_BONUS_LV)
                : std::clamp(itemBonus_[kind], ItemData::IsSwitchParam(kind) ? 0 : -1000, 1000);
}

}  // namespace game
