/*
 * Shows the screens for restocking, buying and listing products. Advertise prepares the promotions
 * that the product lists show, and has to run before those lists are opened, while the other
 * samples open their screen directly. Two variants jump to a later page of the timeline instead of
 * playing up to it.
 */
#include "game/player/PlayerData.h"
#include "game/screens/stock/SubFormHowToPurchase.h"
#include "game/screens/stock/SubFormInstock.h"
#include "game/screens/stock/SubFormInstockConfirm.h"
#include "game/screens/stock/SubFormNewProduct.h"
#include "game/screens/stock/SubFormProductList.h"
#include "game/screens/stock/SubFormProductList2.h"
#include "game/screens/stock/SubFormPurchase.h"
#include "game/screens/stock/SubFormTypeLevelup.h"
#include "game/state/S.h"
#include "game/store/Finds.h"
#include "game/store/business/PRManager.h"
#include "tests/game/gallery/Gallery.h"
#include "tests/support/game/StoreKit.h"

namespace game::gallery {
namespace {

std::vector<Building*> StockShelves() {
    return MapManager::GetInstance().GetShelfListSorted(S::CurrentMapId);
}

/// A product that is on sale and one that isn't, with two promotions to choose from.
void Advertise() {
    PlayerData& player = PlayerData::GetInstance();
    S::Rank = 3;
    player.pr_find_[1] = true;
    Data::promoteData[0].SetNew(true);
    PRManager& manager = PRManager::GetInstance();
    manager.SetCurrentPR(0);
    // Taken from a shelf, so that this product is surely one that is on sale.
    manager.SetPRProduct(0, StockShelves().at(0)->sellProductId.at(0));
    // Discovers ids 0 to 23. The second promotion takes 23, the last of them, so the product is
    // already found when it is set.
    for (int id = 0; id < 24; ++id)
        Finds::DiscoverProduct(id);
    manager.SetPRProduct(1, 23);
}

}  // namespace

// clang-format off
SAMPLE(Instock) { screen.Open<SubFormInstockSub>(StockShelves().at(0)); }
SAMPLE(InstockConfirm) { screen.Open<SubFormInstockConfirmSub>(100); game.Frames(30); }
// The purchase covers two shelves, so the stocked store must have at least two; at() throws if it
// has fewer.
SAMPLE(Purchase) { screen.Open<SubFormPurchaseSub>(0, std::vector{StockShelves().at(0), StockShelves().at(1)}); screen.TapButton(Key::USER1); }
SAMPLE(ProductList) { Advertise(); screen.Open<SubFormProductListSub>(); game.Frames(60); }
VARIANT(ProductList, summary) { Advertise(); const auto s = screen.Open<SubFormProductListSub>(); s->GotoTimeLineFrame(s->Page2); s->maxPage_ = 1; }
SAMPLE(ProductList2) { Advertise(); screen.Open<SubFormProductList2Sub>(2); }
SAMPLE(HowToPurchase) { screen.Open<SubFormHowToPurchaseSub>(SubFormHowToPurchaseSub::Type::Purchase); }
VARIANT(HowToPurchase, pr) { screen.Open<SubFormHowToPurchaseSub>(SubFormHowToPurchaseSub::Type::PR); }
SAMPLE(NewProduct) { screen.Open<SubFormNewProductSub>(3); }
SAMPLE(TypeLevelup) { screen.Open<SubFormTypeLevelupSub>(Data::typeData[0]); }
VARIANT(TypeLevelup, started) { screen.Open<SubFormTypeLevelupSub>(Data::typeData[0])->GotoTimeLineFrame(SubFormTypeLevelup::Page2); game.Frames(90); }
// clang-format on

}  // namespace game::gallery
