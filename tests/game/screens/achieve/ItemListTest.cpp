/*
 * Checks the list of held items: with nothing held it says so, and with twelve of one product item
 * it shows the name and the count instead.
 */
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/achieve/SubFormItemList.h"
#include "tests/support/game/ScreenDriver.h"

namespace game {
namespace {

using ItemListTest = support::ScreenFixture;

TEST_F(ItemListTest, ShowsTheItemsForProductsThatAreHeld) {
    game.NewStockedGame();
    auto& held = PlayerData::GetInstance().item_procession;
    std::ranges::fill(held, 0);
    screen.Open<SubFormItemListSub>();
    EXPECT_TRUE(screen.Shows(u"アイテムがありません"));
    screen.Back();

    // Any item for products will do, so the first in the table is taken.
    const ItemData& item = *std::ranges::find_if(
        Data::itemData, [](const ItemData& i) { return i.itemType_ == ItemData::ITEMTYPE::FOR_PRODUCT; });
    held[item.id_] = 12;
    const auto list = screen.Open<SubFormItemListSub>();
    EXPECT_TRUE(screen.Shows(item.name_));
    EXPECT_TRUE(screen.Shows(u"x12"));
    EXPECT_FALSE(screen.Shows(u"アイテムがありません"));

    // Choosing the item opens nothing above the list; escape then leaves it.
    screen.ChooseRow(5, 0);
    EXPECT_EQ(game.Top(), list);
    screen.Keys("escape");
    EXPECT_NE(game.Top(), list);
}

}  // namespace
}  // namespace game
