/*
 * Keeps the figures behind shelves, products and items. Sales go into a slot for the current
 * month, and an item reward waits until GetItemReward hands it over. The level bonus of an item
 * depends on the business grade, and its explanation is filled with the same computed value, so
 * text and effect agree.
 */
#include "base/text/Language.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Util.h"
#include "game/state/S.h"
#include "game/store/Finds.h"
#include "game/store/map/MapManager.h"

#include <cmath>

namespace game {

// --- Shelves and facilities --------------------------------------------------------------------------------

Text ChipModel::GetRewardText() const {
    const auto amountOf = [this](const Text& picture, const Text& name) {
        return Concat(u"<pic=", picture, u"> <bo=255, 255, 255>", Language::LT(name), u" x ",
                      Language::LT(u"<0>個", AppData::CommaSeparate(GetRewardNum())), u"</bo>");
    };
    switch (rewardType_) {
        case REWARD_K_POINT:
            return amountOf(u"kPoint", u"買い物ポイント");
        case REWARD_IDEA:
            return amountOf(u"idea", u"アイデア");
        case REWARD_HASHIGO:
            return Language::LT(u"現在合計 <0>回",
                                AppData::CommaSeparate(MapManager::GetInstance().currentMap_().maxHashigo_));
        default:
            return u"";
    }
}

void ChipModel::SaveTemplate(int index, const Building& building) {
    // Copies at most TEMPLATE_SLOTS ids, so a longer shelf keeps only its first ones in the
    // template.
    std::copy_n(building.sellProductId.begin(), Lib::Min(std::ssize(building.sellProductId), TEMPLATE_SLOTS),
                port::At(template_, index).begin());
    // Keeps how many entries each row has, not which ones.
    for (int row = 0; row < TEMPLATE_ROWS; row++)
        template_spRackNum_[index][row] = static_cast<int>(building.spRackIdList_[row].size());
}

// --- Products ----------------------------------------------------------------------------------------------

void ProductData::AddMonthlySellCount(int n) {
    int& count = port::At(monthly_sell_count_, S::Month());
    // Stops at the limit of int instead of wrapping round to a negative count.
    count = port::SaturatingAdd(count, n);
}

void ProductData::AddMonthlySales(int n) {
    int& sales = port::At(monthly_sales_, S::Month());
    sales = port::SaturatingAdd(sales, n);
}

int ProductData::GetMonthlySellNum(int month) const {
    return port::At(monthly_sell_count_, month == -1 ? S::Month() : month);
}

// --- Items -------------------------------------------------------------------------------------------------

void ItemData::GetItemReward(int n) {
    if (!isRewardReady()) return;
    // Cleared before the item is given, so a repeated call gives nothing until the reward is ready
    // again.
    SetRewardReady(false);
    rewardLeft_--;
    Finds::ReceiveItem(id_, n);
    if (MainScreen* main = MainScreen::Current())
        main->AddInfoBar(PopupData::NEW_SAMPLE, Language::LT(name_));
    Ch_ItemReward();
}

float ItemData::GetBusinessMultiplier() const {
    // The multiplier is a percentage: 150 gives 1.5 in a bubble, and the other grades leave 1.
    return PlayerData::GetInstance().GetBusinessGrade() == PlayerData::BUSINESS_BUBBLE
               ? static_cast<float>(bubbleMultiplier_) / 100
               : 1;
}

int ItemData::GetItemAddLevel() const {
    // With a multiplier of 1.5, 5 levels make 7.5 and become 8, while 3 make 4.5 and become 4.
    return ToInt(std::nearbyint(static_cast<float>(addLevel_) * GetBusinessMultiplier()));  // halves to even
}

Text ItemData::GetItemExplainForProduct() const {
    return Language::LT(explain_, GetItemAddLevel());
}

bool ItemData::Ch_canUse(int customerId) const {
    // Needs one in stock, and a customer who is already using this item can't take another.
    return port::At(PlayerData::GetInstance().item_procession, id_) > 0 &&
           IListExtension::IndexOf(inUseCustomerId_, customerId) < 0;
}

}  // namespace game
