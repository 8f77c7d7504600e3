/*
 * Runs the item shop's list. Init takes the offer from ItemShop and UpdateItemData turns it into
 * rows of finished text, which the layout table reads through member pointers. The rows keep the
 * order of item_l_, so one list index serves both. A choice pushes the confirm screen with the
 * offer and that index; when it closes, its result tells which item to select, and the rows are
 * built anew.
 */
#include "game/screens/reward/SubFormMarzelItem.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/reward/SubFormMarzelItemConfirm.h"
#include "game/state/Helpers.h"
#include "game/store/Finds.h"

namespace game::layout::marzel_item {

using S = SubFormMarzelItem;
using R = S::Row;
// Also the first focus and the list that ReturnFromPurchase scrolls, so the table and the code
// must share this id.
constexpr int kList = 6;
constexpr Color kPayable{40, 40, 40}, kGrid{201, 221, 221};
constexpr Edges kModeMargins{0, 10, 20, 0};
// The list is bound to rows_ itself, so its length follows the vector whenever UpdateItemData
// refills it.
constexpr ListStyle kItems{.columns = 2,
                           .rows = 4,
                           .cellW = 107,
                           .cellH = 34,
                           .items = Rows<&S::rows_>,
                           .wrapAll = true,
                           .drawEffect = false,
                           .frame = kGrid,
                           .back = kWhite,
                           .selected = {201, 244, 180},
                           .cellLine = kGrid,
                           .bar = kGreenBar};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 224}, Kit::WINDOW_BASE, u"マルゼル商会"),
    Image(8, {3, LT, 12, 27, 216, 14}, Com::FRAME01),
      TextBox(9, {8, CM, 0, 0, 166, 12}, u"商品の強化アイテム販売中", {10, kWhite}),
    TextBox(30, {3, CM, 1, 5, 175, 12}, u"購入できるアイテムがありません。").If(!Var<&S::HasItems>),
    Panel(43, {3, CB, 0, -2, 219, 41}, Win::NINE_SLICE_00),
      Group(46, {43, LT, 204, 21, 28, 21}).Clip(),
        Sprite(50, {46, LT, 23, 5, 40, 40}, ComSeb::CL_MARZEL).Flip(),
      TextBox(20, {43, CM, 1, 2, 190, 31}, u"<0>", {10}).Space(2).Args(Var<&S::explain_>),
      Balloon(58, {43, RT, -1, 17}, u"<0>", {9, kBlue, RB}).Args(Var<&S::businessText_>),
    List(kList, {3, CM, 0, -2}, kItems).If(Var<&S::HasItems>),
      Group(12, {kList, LT, 0, 1, 213, 32}),
        Panel(15, {12, LT, 2, 2, 27, 26}, Win::NINE_SLICE_02).Mode(Fade).Alpha(89),
          Sprite(42, {15, LT, 3, 2, 21, 21}, IconSeb::ITEM_MEDIUM).Frame(Var<&R::itemSebFrame_>),
          Sprite(31, {15, LT, -2, -2, 24, 12}, GameSeb::NEWMARK00).Every(1).If(Var<&R::showNewMark_>),
        TextBox(18, {12, LM, 31, -6, 63, 15}, u"<0>", {10, kBlack, LM}).Args(Var<&R::itemName_>),
        TextBox(28, {12, LM, 1, 12, 30, 12}, u"所持 <0>", {7, {0, 66, 176}}).Args(Var<&R::procession_>).If(Var<&R::showProcession_>),
        Group(32, {12, LT, 0, 0, 61, 32}).X(Var<&R::PriceX>),
          TextBox(21, {32, LB, 16, 1, 45, 17}, u"<0>", {11, kBlack, LM}).Args(Var<&R::price_>).Tint(Var<&R::priceColor_>),
          Sprite(57, {32, LT, 0, 16, 14, 14}, IconSeb::ICON_PITOGRAPH).Frame(Var<&R::priceSebFrame_>),
  Panel(51, {2, LB, 0, 0, 73, 21}, Win::NINE_SLICE_10).Lying(56, 0).Button(Key::USER1, kModeMargins).If(Var<&S::showSingleButton_>),
    Box(59, {51, CM, 0, 0, 71, 19}, kWhite).Mode(Light).Pulse(40, 0, 0, 90),
    TextBox(54, {51, CM, 0, 0, 56, 13}, u"1個ずつ購入", {10, kDark}),
  Panel(55, {2, LB, 0, 0, 73, 21}, Win::NINE_SLICE_14).Lying(56, 0).Button(Key::USER2, kModeMargins).If(!Var<&S::showSingleButton_>),
    TextBox(56, {55, CM, 0, 0, 66, 17}, u"複数購入", {10, kDark}),
};
// clang-format on
constexpr Layout kLayout = For<S>(
    {.name = u"SubFormMarzelItem", .elements = kElements, .firstFocus = kList, .hidesWhenCovered = true});

}  // namespace game::layout::marzel_item

namespace game {

SubFormMarzelItem::SubFormMarzelItem() : SubFormEx(layout::marzel_item::kLayout) {}

// Money is named by its yen amount, other types up to POINT by a number of units, and the rest by
// their own names. MONEY is tested first, because the second test compares enum order and would
// take in MONEY too if it lies below POINT. A new ITEMTYPE therefore gets its wording from its
// place in the enum.
Text SubFormMarzelItemSub::GetItemName(const ItemData& item) {
    if (item.itemType_ == ItemData::ITEMTYPE::MONEY) return LT(u"<0>と交換", YEN(ItemShop::GetUnits(item)));
    if (item.itemType_ <= ItemData::ITEMTYPE::POINT)
        return LT(u"<0>個と交換", YEN(u"", ItemShop::GetUnits(item)));
    return LT(item.name_);
}

bool SubFormMarzelItemSub::Init() {
    PlayerData& player = PlayerData::GetInstance();
    Finds::Ch_NewMarzelItem();
    item_l_ = ItemShop::GetOffer();
    Trace(u"List Size ", item_l_.size());
    // Needs item_l_, which the line above has just filled.
    UpdateItemData();
    explain_ = u"アイテムを選択してください。";
    businessText_ = LT(u"景気：<0>", port::At(Define::BUSINESS_GRADE_TEXT, player.GetBusinessGrade()));
    // Mode 0 buys one piece at a time. The confirm screen reads the same field to choose between a
    // single purchase and its window.
    showSingleButton_ = player.marzelBuyMode == 0;
    return SubFormMarzelItem::Init();
}

// Rows hold finished text and colours, so they don't follow the game by themselves. A purchase
// changes the held count and what the player can still pay, which is why the whole list is rebuilt
// after one.
void SubFormMarzelItemSub::UpdateItemData() {
    rows_.clear();
    for (const ItemData* item : item_l_) {
        // The colour is judged for one piece, even when the player buys in bulk. The held count is
        // filled in for each row, but the layout shows it only for FOR_PRODUCT items.
        rows_.push_back({.itemSebFrame_ = item->iconFrame_,
                         .priceSebFrame_ = item->store_price_type_,
                         .itemName_ = GetItemName(*item),
                         .procession_ = LT(u"<0>個", YEN(u"", ItemShop::GetHeld(*item))),
                         .price_ = YEN(u"", item->store_price_),
                         .priceColor_ = ItemShop::CanPay(*item, 1) ? layout::marzel_item::kPayable : kTooDear,
                         .showProcession_ = item->itemType_ == ItemData::ITEMTYPE::FOR_PRODUCT,
                         .showNewMark_ = item->Check2(ItemData::FLAG2_NEW_MARZEL)});
    }
}

bool SubFormMarzelItemSub::OnClick(Key::ID keyId) {
    // The two buttons lie in the same place and show in turn, so either key simply flips the mode.
    if (keyId == Key::USER1 || keyId == Key::USER2) {
        AppData::PlaySe(SoundDefine::Switch);
        showSingleButton_ = !showSingleButton_;
        // Kept in the player data, so that the confirm screen and the next Init find the mode that
        // was chosen here.
        PlayerData::GetInstance().marzelBuyMode = showSingleButton_ ? 0 : 1;
    }
    SubFormMarzelItem::OnClick(keyId);
    return false;
}

// The index comes from the list, so item_l_ must not be reordered or shortened without rebuilding
// the rows.
void SubFormMarzelItemSub::OnChangeSelectScrollList(int id) {
    explain_ = port::At(item_l_, id)->GetItemExplainForProduct();
}

bool SubFormMarzelItemSub::OnSelectedScrollList(int id) {
    Trace(u"Select Index : ", id);
    // While dialog_ is set, a choice is dropped before it can make a sound or push another screen.
    if (dialog_) return false;
    AppData::PlaySe(SoundDefine::ClickAndOpen);
    // The callback keeps the index that was opened, while result_ carries the index that the
    // confirm screen showed last. The two differ if the player has paged.
    Push(Make<SubFormMarzelItemConfirmSub>(item_l_, id),
         [this, id](TfFormBase& closed) { ReturnFromPurchase(id, closed.result_); });
    return false;
}

/// The player may have turned to another item.
void SubFormMarzelItemSub::ReturnFromPurchase(int chosen, int shown) {
    Trace(u"result ", shown);
    // Comes before the early return, since buying the same item also changes its held count and
    // perhaps the price colours of others.
    UpdateItemData();
    // Opened at 2 and closed at 2, the selection stays. Opened at 2 and paged to 5, the list goes
    // back to its start and then selects 5.
    if (shown == chosen) return;
    ScrollList& list = GetList(layout::marzel_item::kList);
    list.GotoScrollStart();
    list.SetSelectId(shown);
    // The explanation must match the new selection, so it is set here for the same index.
    OnChangeSelectScrollList(shown);
}

// The marks last as long as the shop is open: rows rebuilt after a purchase still show them, and
// they are cleared only on closing.
void SubFormMarzelItemSub::OnFinish() {
    ItemShop::ClearNewMarks();
}

}  // namespace game
