/*
 * Lists the items the player holds that are meant for products, with their number and whether a
 * shelf on the current map can use them. Init builds all rows from the item data, the player's
 * stock and the map's shelves, and the layout table then draws them or, when there are none, a
 * message instead.
 */
#include "game/screens/achieve/SubFormItemList.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/store/map/MapManager.h"

// A namespace for each table, as the files of a folder are compiled as one.
namespace game::layout::item_list {

using S = SubFormItemList;
using R = S::Row;
constexpr Color kGrid{235, 235, 235};
constexpr Pen kHead{10, kSky}, kLeft{10, kBlack, LM}, kRight{10, kBlack, RM};
// Nine rows of 18 make 162 pixels, just under the 168 of the panel behind them.
constexpr ListStyle kItems{.rows = 9,
                           .cellW = 214,
                           .cellH = 18,
                           .items = Rows<&S::rows_>,
                           .frame = kGrid,
                           .back = kWhite,
                           .cellLine = kGrid,
                           .barGap = 6};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 224}, Kit::WINDOW_BASE, u"所有アイテム"),
    Box(19, {3, LT, 6, 28, 222, 16}, kNavy),  // behind the captions
    Panel(7, {3, CM, -3, 12, 222, 168}, Win::NINE_SLICE_00),
    List(5, {3, LT, 9, 42}, kItems).If(Var<&S::HasItems>),
      Sprite(4, {5, LT, 4, 3, 14, 14}, IconSeb::ITEM_ICON).Frame(Var<&R::iconSebFrames_>),
        TextBox(6, {4, RM, 190, 0, 65, 14}, u"<0>", kRight).Args(Var<&R::shelfStates_>),
        TextBox(11, {4, LM, 16, 0, 83, 14}, u"<0>", kLeft).Args(Var<&R::itemNames_>),
        TextBox(17, {4, RM, 110, 0, 20, 14}, u"x<0>", kRight).Args(Var<&R::itemProcessions_>).NoCommas(),
    TextBox(8, {3, CB, 0, -3, 213, 12}, u"棚にある商品のレベルがあがります", {10, kBlack, CB}),
    TextBox(9, {3, LT, 156, 29, 60, 10}, u"使用できる棚", kHead),
    TextBox(13, {3, LT, 44, 29, 48, 10}, u"名前", kHead),
    TextBox(15, {3, LT, 115, 29, 30, 10}, u"所持数", kHead),
    TextBox(18, {3, CM, 0, 0, 200, 12}, u"アイテムがありません。").If(!Var<&S::HasItems>),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormItemList", .elements = kElements});

}  // namespace game::layout::item_list

namespace game {

SubFormItemList::SubFormItemList() : SubFormEx(layout::item_list::kLayout) {}

bool SubFormItemListSub::Init() {
    // The shelves are fetched once before the loop, as the same list serves for testing each item.
    const std::vector<Building*> shelves = MapManager::GetInstance().GetShelfList(S::CurrentMapId, true);
    rows_.clear();
    for (const ItemData& item : Data::itemData) {
        const int held = port::At(PlayerData::GetInstance().item_procession, item.id_);
        // Items of other types and those with none in stock are left out, so a row's number is not
        // an index into the item data.
        if (item.itemType_ != ItemData::ITEMTYPE::FOR_PRODUCT || held < 1) continue;
        const bool fits = MapManager::CanApplyItemToAnyShelves(shelves, item);
        // One suitable shelf is enough for the first text; the second means that no shelf in the
        // list can take the item. With no shelves at all, held items are still listed.
        rows_.push_back({item.iconFrame_, item.name_, held, fits ? Text(u"設置済み") : Text(u"未設置")});
    }
    // The base class sets up the screen last, when the rows it is to show are complete.
    return SubFormItemList::Init();
}

}  // namespace game
