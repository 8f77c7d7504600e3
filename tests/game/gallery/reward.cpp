/*
 * Shows the reward and item screens. The helpers write what these screens work on into the global
 * state, such as item counts, points and the buying mode, and two of them open the screen as well.
 * The state is set before the opening, and frames are run afterwards where a later moment is
 * wanted.
 */
#include "game/player/PlayerData.h"
#include "game/screens/reward/SubFormMarzelItem.h"
#include "game/screens/reward/SubFormMarzelItemConfirm.h"
#include "game/screens/reward/SubFormRankUp.h"
#include "game/screens/reward/SubFormSpReward.h"
#include "game/screens/reward/SubFormUseItem.h"
#include "game/screens/reward/SubFormUseItemConfirm.h"
#include "game/state/S.h"
#include "game/store/business/ItemShop.h"
#include "game/store/business/ProductUpgrade.h"
#include "tests/game/gallery/Gallery.h"
#include "tests/support/game/StoreKit.h"

namespace game::gallery {
namespace {

/// Shelves for which the player holds items.
std::vector<Building*> ShelvesWithItems() {
    PlayerData& player = PlayerData::GetInstance();
    for (const ItemData& item : Data::itemData) {
        if (item.itemType_ != ItemData::ITEMTYPE::FOR_PRODUCT) continue;
        player.item_find[item.id_] = true;
        player.item_procession[item.id_] = 12;
    }
    const auto shelves = MapManager::GetInstance().GetProductSellingBuilding(0, true);
    // The level goes to the first product of the very shelf that the item screens are opened with.
    shelves.at(0)->GetSellingProductList().at(0)->lv_ = 42;
    // One shelf stands twice in the list, so the confirm screen gets two entries even from a store
    // with a single shelf.
    return {shelves.at(0), shelves.at(0)};
}

Ref<SubFormUseItemSub> ShowUse(support::ScreenDriver& screen) {
    // The temporary list holds pointers, so the reference stays good when the list is gone. This
    // call also gives the player the items, which is why it comes before the choices are asked
    // for.
    const Building& shelf = *ShelvesWithItems().at(0);
    return screen.Open<SubFormUseItemSub>(shelf, *ProductUpgrade::GetChoices(shelf).at(0), 3, -1);
}

void ShowPurchase(support::ScreenDriver& screen, int mode, int itemId) {
    S::Kpoint = 50;
    PlayerData::GetInstance().marzelBuyMode = mode;
    screen.Open<SubFormMarzelItemConfirmSub>(std::vector{&Data::itemData[itemId], &Data::itemData[1]}, 0);
}

}  // namespace

// clang-format off
SAMPLE(RankUp) { S::Rank = 11; screen.Open<SubFormRankUpSub>(); game.Frames(70); }
SAMPLE(SpReward) { screen.Open<SubFormSpRewardSub>(3); game.Frames(30); }
SAMPLE(MarzelItem) { S::Rank = 30; S::Kpoint = 2; screen.Open<SubFormMarzelItemSub>(); screen.TapRow(6, 2); }
SAMPLE(MarzelItemConfirm) { ShowPurchase(screen, 1, 3); }
VARIANT(MarzelItemConfirm, bought) { ShowPurchase(screen, 0, ItemData::MONEY); game.Frames(15); }
SAMPLE(UseItemConfirm) { screen.Open<SubFormUseItemConfirmSub>(ShelvesWithItems(), 0); }
VARIANT(UseItemConfirm, bubble) {
    PlayerData::GetInstance().ChangeBusiness(PlayerData::BUSINESS_BUBBLE);
    screen.Open<SubFormUseItemConfirmSub>(ShelvesWithItems(), 0);
}
SAMPLE(UseItem) { ShowUse(screen); }
VARIANT(UseItem, table) { ShowUse(screen); game.Frames(110); }
// clang-format on

}  // namespace game::gallery
