/*
 * Recomputes the figures that PlayerData holds for the stores: products on sale and their best
 * quality, shelf charm and the clerks' will. A store id of -1 stands for all stores.
 * UpdateMapParameter runs the whole refresh and ends with the current store's topic.
 */
#include "game/store/StoreFigures.h"

#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/Shorthand.h"
#include "game/store/Topics.h"
#include "game/store/business/CustomerGroupManager.h"

namespace game {

void StoreFigures::UpdateMapSellingProduct(int mapId) {
    PlayerData& player = Player();
    CustomerGroupManager::GetInstance().LookForFavourites();
    // Closed stores are skipped below, so this is what empties their lists in a full refresh.
    if (mapId == -1) player.sellProduct_ = {};
    ForOneOrAll(mapId, CountStores(), [&](int store) {
        if (!player.IsOpen(store)) return;
        player.sellProduct_[store] = Maps().GetSellingProductList(-1, store);
        player.sellProductMaxQuality_[store] = player.GetMaxSellingProductQuality(store);
    });
}

void StoreFigures::UpdateMapShelfTotalCharm(int mapId) {
    ForOneOrAll(mapId, CountStores(), [&](int store) {
        Player().shelfTotalCharm_[store] =
            Player().IsOpen(store) ? Maps().GetTotalShelfCharm(store, true) : 0;
    });
}

void StoreFigures::UpdateClerkTotalWill() {
    PlayerData& player = Player();
    // Wipes all stores, so at most the current one has a value afterwards.
    player.clerkTotalWill_ = {};
    if (const int mapId = S::CurrentMapId; player.IsOpen(mapId))
        player.clerkTotalWill_[mapId] = People().GetClerkTotalWill(mapId);
}

void StoreFigures::UpdateMapParameter() {
    Trace(u"---- UPDATE MAP PARAMETER ----");
    UpdateMapSellingProduct(-1);
    UpdateMapShelfTotalCharm(-1);
    UpdateClerkTotalWill();
    // Has to follow the charm, which it reads; without animation the change counts at once.
    Topics::UpdateMapTopic(S::CurrentMapId, -1, false);
}

}  // namespace game
