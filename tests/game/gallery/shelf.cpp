/*
 * Shows the screens that choose and set a shelf's products, either on the first shelf of the store
 * or on a big one placed for the purpose. The big selection is filled by tapping rows, so the
 * form's own handling does the work and its state stays consistent with the lists.
 */
#include "game/player/PlayerData.h"
#include "game/screens/shelf/SubFormChipProductSetting.h"
#include "game/screens/shelf/SubFormChipSelectProduct.h"
#include "tests/game/gallery/Gallery.h"
#include "tests/support/game/StoreKit.h"

namespace game::gallery {
namespace {

using Selection = SubFormChipSelectProductSub;

MapChip* FirstShelfChip() {
    return MapManager::GetInstance().GetShelfList().front()->GetMapChip();
}

/// The largest shelf, nearly full.
Ref<Selection> FillBigShelf(support::ScreenDriver& screen) {
    PlayerData& player = PlayerData::GetInstance();
    player.product_find.assign(player.product_find.size(), true);
    const auto selection =
        screen.Open<Selection>(*support::store::PlaceAnywhere(support::store::kBigShelf).GetMapChip());
    // Row 0 of the product list is passed over: slot 0 takes row 1 and slot 10 takes row 11, so no
    // row is used twice.
    for (int slot = 0; slot < 11; ++slot) {
        screen.TapRow(Selection::kSlotList, slot);
        screen.TapRow(Selection::kProductList, slot + 1);
    }
    return selection;
}

}  // namespace

SAMPLE(ChipSelectProduct) {
    screen.Open<Selection>(*FirstShelfChip());
}
VARIANT(ChipSelectProduct, big) {
    FillBigShelf(screen);
}
VARIANT(ChipSelectProduct, banner) {
    const auto selection = screen.Open<Selection>(*FirstShelfChip());
    Data::eventData[EventData::INIT_SPCORNER].AddExeCount();
    screen.PressSoft(SoftLabel::TEMPLATE);
    PlayerData& player = PlayerData::GetInstance();
    player.template_productId_l = {-1, -1, -1, 0, 121, 190};
    // Ends the template screen without a tap, once the template has been filled in, and then gives
    // the selection under it up to 30 frames to bring its rack to position 0.
    screen.Top().result_ = 0;
    screen.Top().RequestEnd();
    game.Until([&] { return selection->topSpRacKPosY_ == 0; }, 30);
}
VARIANT(ChipSelectProduct, confirm) {
    FillBigShelf(screen)->GotoTimeLineFrame(Selection::Page2);
}

SAMPLE(ChipProductSetting) {
    PlayerData::GetInstance().menu_find[8] = true;
    Building& big = support::store::PlaceAnywhere(support::store::kBigShelf);
    support::store::Sell(big, {0, 1, 2, 3, 4, 5, 6, 7, 8});
    Building& busy = *FirstShelfChip()->GetBuilding();
    busy.product_setting_cnt_[0] = 100;
    busy.isNowProductSetting_[0] = true;
    screen.Open<SubFormChipProductSettingSub>(screens::ChipProductSetting{FirstShelfChip()});
}

}  // namespace game::gallery
