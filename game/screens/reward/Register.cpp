/*
 * Adds the six reward screens to the registry under their string names, then tells it how to build
 * four of them from an opening request, whose fields become constructor arguments. UseItem and
 * MarzelItemConfirm get a name but no opener here; the item shop's list makes the latter itself.
 */
#include "game/screens/base/ScreenRegistry.h"
#include "game/screens/reward/SubFormMarzelItem.h"
#include "game/screens/reward/SubFormMarzelItemConfirm.h"
#include "game/screens/reward/SubFormRankUp.h"
#include "game/screens/reward/SubFormSpReward.h"
#include "game/screens/reward/SubFormUseItem.h"
#include "game/screens/reward/SubFormUseItemConfirm.h"

namespace game {

void RegisterRewardScreens(ScreenRegistry& registry) {
    registry.Add<SubFormUseItemConfirm, SubFormUseItemConfirmSub>(u"UseItemConfirm");
    registry.Add<SubFormUseItem, SubFormUseItemSub>(u"UseItem");
    registry.Add<SubFormMarzelItem, SubFormMarzelItemSub>(u"MarzelItem");
    registry.Add<SubFormMarzelItemConfirm, SubFormMarzelItemConfirmSub>(u"MarzelItemConfirm");
    registry.Add<SubFormSpReward, SubFormSpRewardSub>(u"SpReward");
    registry.Add<SubFormRankUp, SubFormRankUpSub>(u"RankUp");

    // The shelves and the index in the request go straight to the constructor, in this order.
    registry.Opens<screens::UseItemConfirm>(
        [](auto& a) { return Make<SubFormUseItemConfirmSub>(a.shelves, a.index); });
    registry.Opens<screens::MarzelItem>([](auto&) { return Make<SubFormMarzelItemSub>(); });
    registry.Opens<screens::SpReward>([](auto& a) { return Make<SubFormSpRewardSub>(a.productId); });
    registry.Opens<screens::RankUp>([](auto&) { return Make<SubFormRankUpSub>(); });
}

}  // namespace game
