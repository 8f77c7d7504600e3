#include "game/player/PlayerData.h"
#include "game/screens/achieve/SubFormItemList.h"
#include "tests/game/gallery/Gallery.h"

namespace game::gallery {

SAMPLE(ItemList) {
    std::ranges::fill(PlayerData::GetInstance().item_procession, 3);
    screen.Open<SubFormItemListSub>();
    screen.TapRow(5, 2);
}
VARIANT(ItemList, empty) {
    screen.Open<SubFormItemListSub>();
}

}  // namespace game::gallery
