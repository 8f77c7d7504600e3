/*
 * Lets the player pick an item, or money, and a count, and spends them on the products of one
 * shelf. Choices flow downwards: ShowShelf loads a page and its choices, ChooseItem binds upgrade_
 * to the shelf and one choice, SetCount sets the amount, and UpdateProductList fills the grid from
 * both. Each step ends by calling the next, so a handler has to enter at the highest level it
 * changed. Use pays, if the choice is money, and pushes the form that applies the upgrade; when
 * that closes, UpdateChoices reloads the choices and starts again from ChooseItem.
 */
#include "game/screens/reward/SubFormUseItemConfirm.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/achieve/SubFormItemList.h"
#include "game/screens/base/Screen.h"
#include "game/screens/reward/SubFormUseItem.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/store/business/ProductUpgrade.h"
#include "game/store/map/Building.h"
#include "resid/thumbnail.h"

namespace game::layout::use_item_confirm {

using S = SubFormUseItemConfirm;
using R = S::Row;
// Element ids that are needed again outside the table: ShowShelf resizes the grid by its id, and
// the use button takes the first focus. Renumbering the element means changing the constant too.
constexpr int kGrid = 115, kUseButton = 11;
// The buttons in the table send these keys and OnClick reads them back, so table and handler must
// keep using the same names.
constexpr Key::ID kFewer = Key::_0, kMore = Key::_1, kPrevious = Key::_2, kNext = Key::_3, kUse = Key::USER1;
constexpr Color kCellLine{223, 223, 223};
// Four by three is just the starting size; ShowShelf replaces it with the columns and rows of the
// shelf on the page.
constexpr ListStyle kSlots{.columns = 4,
                           .rows = 3,
                           .cellW = 52,
                           .cellH = 37,
                           .items = Rows<&S::rows_>,
                           .input = false,
                           .clip = false,
                           .frame = kCellLine,
                           .cell = {235, 235, 235},
                           .cellLine = kCellLine};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 1, 240, 238}, Kit::WINDOW_BASE03),
    Panel(8, {3, CT, 0, 157, 229, 78}, Win::NINE_SLICE_00).If(Var<&S::showItemList_>),
      Group(150, {8, CB, 0, -1, 194, 34}),
        Panel(146, {150, LM, 5, 0, 22, 22}, Win::NINE_SLICE_06).Mode(Fade).Alpha(Var<&S::minusButtonBrightness_>).Button(kFewer, {40, 5, 5, 20}, Key::KEYENTER),
          Label(148, {146, CM}, u"ー", {12, kWhite}).Outline(kBlack).AlphaOf(146),
        Panel(147, {150, RM, -4, 0, 22, 22}, Win::NINE_SLICE_06).Mode(Fade).Alpha(Var<&S::plusButtonBrightness_>).Button(kMore, {5, 5, 40, 20}, Key::KEYENTER),
          Label(149, {147, CM, 1, 0}, u"＋", {12, kWhite}).Outline(kBlack).AlphaOf(147),
        Panel(kUseButton, {150, CM, 0, 0, 116, 30}, Win::NINE_SLICE_08).Button(kUse, {0, 0, 0, 20}).DrawFront(Call<&S::OnDrawFrontTutorial>),
          TextBox(13, {kUseButton, CM, 0, 0, 104, 24}, u"<0>").Args(Var<&S::buttonText_>),
          Panel(202, {kUseButton, CT, 0, -9, 101, 19}, Win::NINE_SLICE_00).If(Var<&S::showBusinessIcon_>).Blink(50),
            Box(205, {202, CM, 0, 0, 97, 15}, kTeal),
            Sprite(199, {202, LB, 4, 0, 18, 17}, IconSeb::ICON_BUSINESS03).Frame(Var<&S::busniessSebFrame_>),
              TextBox(200, {199, LT, 18, -1, 76, 15}, u"ﾊﾞﾌﾞﾙ 2倍効果", {10, kWhite, LM}).Outline(kBlack),
      Group(120, {8, CT, 0, 7, 212, 16}).If(Var<&S::showItemArrow_>),
        Sprite(112, {120, RT, 15, 7, 14, 27}, ComSeb::ARW_BASE_R).Every(1).Alpha(Var<&S::itemRightButtonAlpha_>).Button(kNext, {40, 0, 40, 0}),
        Sprite(111, {120, LT, 16, 7, 14, 27}, ComSeb::ARW_BASE_L).Every(1).Alpha(Var<&S::itemLeftButtonAlpha_>).Button(kPrevious, {40, 0, 40, 0}),
      Group(109, {8, CT, 0, 2, 178, 38}).If(!Var<&S::showMoneyBox_>),
        TextBox(19, {109, CM, 17, -8, 87, 12}, u"<0>", {12, kHeadline, LM}).Args(Var<&S::itemName_>),
        Sprite(43, {109, LM, 39, -6, 21, 21}, IconSeb::ITEM_MEDIUM).Frame(Var<&S::itemSebFrame_>),
        TextBox(110, {109, CM, 78, -8, 23, 12}, u"x <0> ").Shadow({206, 206, 206}).Args(Var<&S::itemProcess_>),
        TextBox(180, {109, LB, -15, 0, 175, 16}, u"<0>", {10}).Args(Var<&S::itemExplain_>),
      Group(194, {8, CT, 0, 2, 178, 38}).If(Var<&S::showMoneyBox_>),
        TextBox(195, {194, CM, 0, -8, 87, 12}, u"お金でレベルアップ", {12, kHeadline}),
        TextBox(198, {194, CB, 0, 0, 175, 16}, u"棚全体のレベルを高める", {10}),
    Panel(59, {3, CT, 0, 4, 228, 152}, Win::NINE_SLICE_00),
      Box(193, {59, CT, 0, 2, 223, 149}, kWhite).Clip(),
        Image(192, {193, CM, 0, -1, 240, 146}, Ev::FACILITY_EV),
      List(kGrid, {59, CT, 0, 38}, kSlots),
        Box(203, {kGrid, LT, 0, 0, 52, 37}, {255, 246, 73}).Lines({238, 238, 238}).If(Var<&R::showToLv_>),
        Sprite(116, {kGrid, CM, 0, 6, 38, 24}, ProductSeb::PRODUCTIMG).Pic(Var<&R::productImg_>, 0).Frame(Var<&R::productSebFrame_>).If(!Var<&R::showNoProduct_>),
        Box(206, {kGrid, CT, 0, 0, 52, 10}, kTeal).If(Var<&R::showToLv_>),
        Box(171, {kGrid, CT, 0, 0, 52, 10}, {127, 127, 127}).Alpha(64).If(Var<&R::showToLv_>),
          Number(170, {171, RM, -28, 1}, NumSeb::NUM_6X8, RM, Var<&R::productLv_>).Pic(Num::NUM_6X8_B).Alpha(200),
          Group(172, {171, RM, 0, 1, 25, 10}),
            Image(178, {172, LM, 0, 0, 8, 9}, Icon::MOVE_SMALL).Blink(40),
            Number(175, {172, RM, -4, 0}, NumSeb::NUM_8X10, RM, Var<&R::productToLv_>).Pic(Num::NUM_8X10_Y),
          Sprite(182, {171, CM, -20, 1, 12, 10}, ComSeb::LV).Scale(Var<&S::LvSebScale_>).Alpha(160),
        Label(183, {kGrid, CB, 0, -29}, u"商品なし", {8, kBlack, CB}).If(Var<&R::showNoProduct_>),
        Label(184, {kGrid, CT, 0, 2}, u"効果なし", {8, kRed, CT}).If(Var<&R::showNoEffect_>),
        Group(201, {kGrid, CB, 0, 0, 30, 10}).If(Var<&R::showNoEffect_>),
          Box(207, {201, CM, 0, 0, 34, 10}, kTeal).Alpha(200),
          Sprite(189, {201, CM, -12, 1, 12, 10}, ComSeb::LV).Scale(Var<&S::LvSebScale_>),
          Number(191, {201, CM, 10, 1}, NumSeb::NUM_6X8, RM, Var<&R::productLv_>).Pic(Num::NUM_6X8_B).Gap(-1),
        Box(204, {kGrid, LT, 0, 0, 52, 37}, kBlack).Alpha(70).If(!Var<&R::showToLv_>),
      TextBox(107, {59, LT, 77, 14, 116, 16}, u"<0>", {12, kDark, LT}).Args(Var<&S::buildingName_>),
      Group(157, {59, LT, 21, 0, 55, 39}).Clip(),
        Sprite(108, {157, LT, 0, -5, 120, 85}, Res::RESTHUMBNAIL_SEB::THUMB).Scale(50).Pic(Var<&S::thumbnailImgId_>),
      Balloon(181, {59, LT, 49, 16}, u"強化する棚"),
      Label(185, {59, CB, 82, -115}, u"<0>/<1>", {12, kBlack, RB}).Shadow({202, 202, 202}).Args(Var<&S::shelfNum_>, Var<&S::shelfMaxNum_>),
    TextBox(187, {3, CT, 0, 172, 190, 42}, u"利用アイテムがありません\n棚を選んでください。").Space(2).If(!Var<&S::showItemList_>),
    Arrows(3, 78, 22),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormUseItemConfirm",
                                   .elements = kElements,
                                   .left = SoftLabel::ITEM,
                                   .firstFocus = kUseButton,
                                   .hidesWhenCovered = true});

// Alphas of the step buttons and arrows: kDim where a step leads nowhere, kLit where it works, and
// kHalfLit for the plus button when money has reached the highest count.
constexpr int kDim = 32, kHalfLit = 128, kLit = 255;

}  // namespace game::layout::use_item_confirm

namespace game {
namespace {
namespace chooser = layout::use_item_confirm;
}

// Both the base class and its subclass draw from this one layout; the table reads the public
// fields, so changing a field is enough to change what is shown.
SubFormUseItemConfirm::SubFormUseItemConfirm() : SubFormEx(chooser::kLayout) {}

// Takes its own copy of the list, but the buildings in it are not owned and must outlive the form.
// buildingIndex has to be a valid index, because Shelf() looks up the page with it as soon as Init
// runs.
SubFormUseItemConfirmSub::SubFormUseItemConfirmSub(std::vector<Building*> buildingList, int buildingIndex,
                                                   bool showTutorial)
    : buildingList_l_(std::move(buildingList)), showTutorial_(showTutorial) {
    pageNum_ = buildingIndex;
    shelfMaxNum_ = maxPage_ = static_cast<int>(buildingList_l_.size());
    isDispPageButton_ = !showTutorial;
    // A tutorial leaves no way aside: no page buttons, no soft key labels, and OnClick ignores
    // SOFT1 as well.
    if (showTutorial) defaultSoftId1_ = defaultSoftId2_ = SoftLabel::NONE;
    // Both level signs in the grid are scaled by this value, so Chinese shows them at half the
    // default of 100.
    if (Zh_CN()) LvSebScale_ = 50;
}

bool SubFormUseItemConfirmSub::Init() {
    SubFormUseItemConfirm::Init();
    ShowShelf();
    return true;
}

// pageNum_ has already moved when this runs. Storing it in result_ on every turn lets the opener
// learn which shelf was last on show; without a turn result_ is left alone.
void SubFormUseItemConfirmSub::UpdatePage() {
    Trace(u"Update page ", pageNum_);
    AppData::PlaySe(SoundDefine::ChangePage);
    result_ = pageNum_;
    ShowShelf();
}

// --- What is shown -----------------------------------------------------------------------------------------

void SubFormUseItemConfirmSub::ShowShelf() {
    const Building& shelf = Shelf();
    // A shelf without an equipment record falls back to its own building name and the thumbnail of
    // its model.
    const RegiEquipmentData* equipment = Data::regiEquipmentData.Find(shelf.equipmentId_);
    buildingName_ = equipment ? equipment->name_ : shelf.GetBuildingName();
    thumbnailImgId_ = equipment ? equipment->thumbnailImg_ : shelf.Model()->thumbnail_;
    shelfNum_ = pageNum_ + 1;
    // Fresh rows start as "no product", so UpdateProductList can skip empty slots, and nothing of
    // the previous page remains in the grid.
    rows_.assign(shelf.sellProductId.size(), {});
    // A shelf that reports zero columns or rows still gets a grid of one cell.
    InitScrollList(chooser::kGrid, std::max(shelf.GetSellProductColumn(), 1),
                   std::max(shelf.GetSellProductRow(), 1));
    item_l_ = ProductUpgrade::GetChoices(shelf);
    showItemList_ = !item_l_.empty();
    // Without choices there is no item to bind, so upgrade_ is not renewed and the item panel
    // gives way to a hint. The handlers that use Item() or upgrade_ therefore depend on
    // showItemList_.
    if (showItemList_) ChooseItem(0);
}

// itemIndex_ must be set first, since Item() reads it, and upgrade_ must be rebuilt before
// SetCount asks it for prices and target levels. The count starts again at 1 because limits and
// prices belong to the new pairing.
void SubFormUseItemConfirmSub::ChooseItem(int index) {
    constexpr int kBubble = 3;
    itemIndex_ = index;
    const ItemData& item = Item();
    upgrade_.emplace(Shelf(), item);
    showMoneyBox_ = upgrade_->IsMoney();
    itemName_ = item.name_;
    itemSebFrame_ = item.iconFrame_;
    itemProcess_ = upgrade_->GetHeld();
    // The explanation gets a single line. Japanese needs nothing in place of a line break, while
    // other languages need a space to keep the words apart.
    itemExplain_ = item.GetItemExplainForProduct().Replace(u"<br>", Jp() ? Text(u"") : Text(u" "));
    busniessSebFrame_ = PlayerData::GetInstance().GetBusinessGrade();
    // The badge promises a doubled effect for items, so it stays hidden for money even at the
    // business grade that brings it.
    showBusinessIcon_ = !showMoneyBox_ && busniessSebFrame_ == kBubble;
    showItemArrow_ = item_l_.size() > 1;
    // With three choices, index 0 gives left 32 and right 255, index 1 gives 255 for both, and
    // index 2 gives left 255 and right 32.
    itemLeftButtonAlpha_ = index > 0 ? chooser::kLit : chooser::kDim;
    itemRightButtonAlpha_ = index + 1 < std::ssize(item_l_) ? chooser::kLit : chooser::kDim;
    SetCount(1);
}

// Everything that depends on the count is derived here, so handlers should not write itemUseNum_
// directly: the label, both buttons and the target levels would go stale.
void SubFormUseItemConfirmSub::SetCount(int count) {
    itemUseNum_ = count;
    buttonText_ = showMoneyBox_
                      ? LT(u"<0>回 <1>", Concat(count, u"\t", YEN(upgrade_->CalcLevelUpMoney(count))))
                      : LT(u"<0>個を使用する", count);
    minusButtonBrightness_ = count > 1 ? chooser::kLit : chooser::kDim;
    plusButtonBrightness_ = GetPlusButtonBrightness();
    UpdateProductList();
}

// Each slot that holds a product ends up with exactly one of showToLv_ and showNoEffect_ set. The
// table relies on this to show either the rise in level or the darkened "no effect" cell.
void SubFormUseItemConfirmSub::UpdateProductList() {
    for (std::size_t slot = 0; slot < rows_.size(); ++slot) {
        const ProductData* product = Data::productData.Find(Shelf().sellProductId[slot]);
        if (!product) continue;
        const bool rises = upgrade_->CanRaise(*product);
        rows_[slot] = {.productImg_ = product->img_,
                       .productSebFrame_ = product->GetSebFrame(),
                       .productLv_ = product->lv_,
                       .productToLv_ = rises ? upgrade_->GetTargetLv(*product, itemUseNum_) : 0,
                       .showToLv_ = rises,
                       .showNoEffect_ = !rises,
                       .showNoProduct_ = false};
    }
}

// Looks one step ahead. With 3 items held and a maximum of 5, a count of 2 gives 255 and a count
// of 3 gives 32. For money the total price of count + 1 is tested, not the price of the extra
// step.
int SubFormUseItemConfirmSub::GetPlusButtonBrightness() const {
    if (itemUseNum_ >= upgrade_->GetMaxItemUseNum()) return showMoneyBox_ ? chooser::kHalfLit : chooser::kDim;
    const bool hasMore = showMoneyBox_ ? AppData::CheckMoney(upgrade_->CalcLevelUpMoney(itemUseNum_ + 1))
                                       : itemUseNum_ < upgrade_->GetHeld();
    return hasMore ? chooser::kLit : chooser::kDim;
}

void SubFormUseItemConfirmSub::OnDrawFrontTutorial(const OnDrawData& data) {
    if (showTutorial_)
        SebImage::Draw(*Res::GetPackage(Res::Package::icon), data.g_, data.x_ + 100, data.y_ + 11,
                       Res::RESICON_SEB::INDUCTION_ANIME_LEFT, frame_);
}

// --- Keys --------------------------------------------------------------------------------------------------

bool SubFormUseItemConfirmSub::OnClick(Key::ID keyId) {
    if (keyId == Key::SOFT1 && !showTutorial_) Push(Make<SubFormItemListSub>());
    // Item() and upgrade_ fit this shelf only if it has choices, and an open dialog must not let
    // the count or item change behind it. The base class gets the key in either case.
    if (showItemList_ && !dialog_) {
        if (keyId == chooser::kFewer) StepCount(-1);
        if (keyId == chooser::kMore) AddOne();
        if (keyId == chooser::kPrevious) StepItem(-1);
        if (keyId == chooser::kNext) StepItem(1);
        if (keyId == chooser::kUse) Use();
    }
    SubFormUseItemConfirm::OnClick(keyId);
    return false;
}

// Past either end the current item is chosen again without a sound, which also puts the count back
// to 1.
void SubFormUseItemConfirmSub::StepItem(int step) {
    const bool moves = Lib::CheckLength(item_l_, itemIndex_ + step);
    if (moves) AppData::PlaySe(SoundDefine::ChangePage);
    ChooseItem(moves ? itemIndex_ + step : itemIndex_);
}

// The count is held between 1 and the maximum, so minus at 1 changes nothing and makes no sound.
void SubFormUseItemConfirmSub::StepCount(int step) {
    const int count = AppData::Clamp(itemUseNum_ + step, 1, upgrade_->GetMaxItemUseNum());
    if (count != itemUseNum_) AppData::PlaySe(SoundDefine::Plus);
    SetCount(count);
}

// Explains a refusal when the products are what stands in the way. Too little money, or no more
// items held, is passed over silently, as the dim button already shows it.
void SubFormUseItemConfirmSub::AddOne() {
    if (upgrade_->IsMoney()) {
        if (upgrade_->IsAllProductMaxLv()) return Refuse(u"レベルアップできる商品がありません。");
        if (AppData::CheckMoney(upgrade_->CalcLevelUpMoney(itemUseNum_ + 1))) StepCount(1);
    } else if (itemUseNum_ < upgrade_->GetHeld()) {
        if (upgrade_->IsUseNumOver(itemUseNum_)) return Refuse(u"これ以上アイテムが使えません。");
        StepCount(1);
    }
}

// All refusals come before payment, so nothing is spent on an upgrade without effect. The price is
// worked out before Pay and handed on as the amount paid; for an item it is -1. The pushed form
// raises the products as it is made, so payment has to be settled by then.
void SubFormUseItemConfirmSub::Use() {
    if (!upgrade_->IsMoney() && upgrade_->GetHeld() < 1) return Refuse(u"アイテムがありません。");
    if (!upgrade_->IsAnyProductCanLvUp()) return Refuse(u"効果がありません。");
    const std::int64_t money = upgrade_->IsMoney() ? upgrade_->CalcLevelUpMoney(itemUseNum_) : -1;
    if (upgrade_->IsMoney()) {
        if (!AppData::DemandMoney(money)) return;
        upgrade_->Pay(itemUseNum_);
    } else {
        AppData::PlaySe(SoundDefine::ClickButton);
    }
    Push(Make<SubFormUseItemSub>(Shelf(), Item(), itemUseNum_, money),
         [this](TfFormBase&) { UpdateChoices(); });
}

/// What was used up drops out.
void SubFormUseItemConfirmSub::UpdateChoices() {
    // The pointer has to be taken before item_l_ is replaced, as Item() reads from that list. If
    // the same item is still offered it stays chosen; otherwise index -1 becomes 0, the first
    // choice. ChooseItem also rebuilds upgrade_ for the levels just gained.
    const ItemData* used = &Item();
    item_l_ = ProductUpgrade::GetChoices(Shelf());
    const int index = IListExtension::IndexOf(item_l_, used);
    if (index == -1) Trace(u"Reset item list!");
    ChooseItem(std::max(index, 0));
}

// Leaves the item and the count as they were, so the player can go on from the same state after
// closing the dialog.
void SubFormUseItemConfirmSub::Refuse(const Text& reason) {
    AppData::PlaySe(SoundDefine::Warn);
    Push(SubFormDialogOKSub::MakeOKDialog(reason));
}

}  // namespace game
