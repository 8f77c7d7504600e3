/*
 * Pairs each screen class of this folder with the derived class that does its work, under a text
 * name, and then ties request types to functions that build the working class from the request's
 * fields. Achievement, ItemList and Powerup get a name here but no such function.
 */
#include "game/screens/achieve/ObtainedNotices.h"
#include "game/screens/achieve/SubFormAchievement.h"
#include "game/screens/achieve/SubFormGetTreasure.h"
#include "game/screens/achieve/SubFormItemList.h"
#include "game/screens/base/ScreenRegistry.h"

namespace game {

void RegisterAchieveScreens(ScreenRegistry& registry) {
    registry.Add<SubFormAchievement, SubFormAchievementSub>(u"Achievement");
    registry.Add<SubFormGetItem, SubFormGetItemSub>(u"GetItem");
    registry.Add<SubFormGetProduct, SubFormGetProductSub>(u"GetProduct");
    registry.Add<SubFormGetReward, SubFormGetRewardSub>(u"GetReward");
    registry.Add<SubFormGetTreasure, SubFormGetTreasureSub>(u"GetTreasure");
    registry.Add<SubFormItemList, SubFormItemListSub>(u"ItemList");
    registry.Add<SubFormNewChipModel, SubFormNewChipModelSub>(u"NewChipModel");
    registry.Add<SubFormPowerup, SubFormPowerupSub>(u"Powerup");

    // The fields go in the order of the constructor's parameters. GetItem and NewChipModel each
    // take two ints, so swapped arguments would still compile and give, say, a reward count as the
    // item id.
    registry.Opens<screens::GetItem>([](auto& a) { return Make<SubFormGetItemSub>(a.itemId, a.rewardNum); });
    registry.Opens<screens::GetProduct>([](auto& a) { return Make<SubFormGetProductSub>(a.productId); });
    registry.Opens<screens::GetReward>([](auto& a) { return Make<SubFormGetRewardSub>(a.equipmentId); });
    registry.Opens<screens::GetTreasure>([](auto& a) { return Make<SubFormGetTreasureSub>(a.items); });
    registry.Opens<screens::NewChipModel>(
        [](auto& a) { return Make<SubFormNewChipModelSub>(a.chipModelId, a.addValue); });
}

}  // namespace game
