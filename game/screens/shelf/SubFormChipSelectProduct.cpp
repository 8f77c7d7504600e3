/*
 * Draws and runs the screen that puts products on the slots of one shelf, with a page for choosing
 * and a page for confirming. A chosen row becomes a wanted set of slots, which passes through the
 * money check and is applied to the building through edit_; the texts and pictures are then read
 * back from the building. Decide leads from Page1 to Page2, where Commit ends the edit, while
 * going back from a changed Page1 cancels it. sellProductIndex_ (slot) and selectProductIndex_
 * (row in the current tab) are the cursors that nearly all methods share.
 */
#include "game/screens/shelf/SubFormChipSelectProduct.h"

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/boot/SubFormStatusBar.h"
#include "game/screens/shelf/ShelfFrontTable.h"
#include "game/shell/GameView.h"
#include "game/shell/Screens.h"
#include "game/state/Helpers.h"
#include "game/store/map/MapManager.h"
#include "resid/moji.h"

namespace game::layout::select_product {

using S = SubFormChipSelectProduct;
using R = S::Row;
constexpr Seb kGrades = Res::RESMOJI_SEB::RANK_2X;
constexpr Color kChosen{114, 255, 81}, kNavy{0, 90, 154}, kWall{197, 194, 194};
constexpr Pen kCaption{8, kBlack, LM}, kValue{10, kBlack, RM}, kBonus{9, kHeadline};
// Touch ids begin at CUSTOMKEY_SELLPRODUCT, which is how the list callbacks tell a slot from a
// product row: they compare with that value and subtract it to get the slot. Init passes the shelf
// type's own columns and rows for this list.
constexpr ListStyle kSlots{.id = 2,
                           .columns = 4,
                           .rows = 3,
                           .cellW = 30,
                           .cellH = 50,
                           .items = Rows<&S::slots_>,
                           .firstTouchId = S::CUSTOMKEY_SELLPRODUCT,
                           .oneTouch = true,
                           .drawEffect = false};
// Init divides the chosen row by 3 to find the line to scroll to, so that divisor has to follow
// the number of columns here.
constexpr ListStyle kProducts{.columns = 3,
                              .rows = 4,
                              .cellW = 34,
                              .cellH = 40,
                              .items = Rows<&S::rows_>,
                              .keysFrom = 1,
                              .oneTouch = true,
                              .wrapAll = true,
                              .drawEffect = false,
                              .frame = kWall,
                              .back = kWall,
                              .cellLine = kWall,
                              .barGap = 1,
                              .bar = kGreenBar};
// The life of a puff is the same constant after which UpdateSmoke switches the effect off, so
// changing SMOKE_EFFECT_FRAME alters both together.
constexpr EmitterStyle kSmoke{
    .every = 3, .life = S::SMOKE_EFFECT_FRAME, .endAlpha = 0, .path = EmitterStyle::Up};

// clang-format off
template <short Uid, int Tab>
constexpr auto TypeTab(short x, Key::ID key, Edges reach) {
  // Takes the ids Uid, Uid + 100, Uid + 200 and Uid + 300, so 463 also uses 563, 663 and 763; a
  // new tab needs a Uid whose whole series is free. Tab counts the tabs that were filled, and the
  // key must be Key::_0 plus Tab, because OnClick subtracts Key::_0 to get the tab.
  return Join(
  Sprite(Uid, {388, LT, x, 0, 47, 20}, UiSeb::TAB01).Frame(Var<&S::GetTabFrame<Tab>>).If(Var<&S::showProductTab_, Tab>).Button(key, reach),
    Image(Uid + 200, {Uid, LT, 0, -1, 14, 11}, Win::CHIP_SELECT_OPT_02),
      Number(Uid + 300, {Uid + 200, LT, 12, 2}, NumSeb::NUM_6X8_B, RT, Var<&S::productTabAvailableNum_, Tab>).Gap(-1),
    TextBox(Uid + 100, {Uid, CM, 0, 4, 38, 10}, u"<0>", {10, kWhite}).Shadow(kNavy).Args(Var<&S::productTabName_, Tab>));
}
template <short Uid, int I>
constexpr auto RackIcon() {
  return Join(
  Image(Uid, {393, LB, 4 + 50 * I, -4, 49, 37}, Win::WINDOW_PRODUCT_04).If(Var<&S::showTopSpRackIconFrame_, I>),
    Sprite(Uid + 100, {Uid, CM, 0, -4, 38, 24}, ProductSeb::PRODUCTIMG).Pic(Var<&S::topSpRackPicture_, I>, 0).If(Var<&S::showTopSpRackProduct_>),
    Sprite(Uid + 200, {Uid, CT, 0, 1, 24, 24}, IconSeb::BUILD_ICON02).Frame(Var<&S::topSpRackPicture_, I>).If(!Var<&S::showTopSpRackProduct_>),
    TextBox(Uid + 300, {Uid, CB, 0, 0, 48, 12}, u"<0>", {8}).Args(Var<&S::topSpRackText_, I>));
}

// Group 354 belongs to the confirming page and group 352 to the choosing page. The shelf in group
// 335 is in neither, since both pages show it. Children are placed relative to the id in their
// first argument, so moving a parent moves them too.
constexpr auto kElements = Join(
  Pattern(346, kScreen, Win::TILE_BG01).Early().Drift(0.07f, 0.07f),
  Module(351, kScreen, MakeScreen<SubFormStatusBarSub>),
  Window(3, {2, LT, 0, 0, 246, 240}, Win::CHIP_SELECT_OPT_00),
    Group(354, {3, LT, 0, 0, 246, 240}),
      Panel(S::kConfirmButton, {354, CB, 0, -3, 174, 32}, Win::NINE_SLICE_08).Button(Key::USER2, {20, 5, 20, 20}),
        TextBox(387, {S::kConfirmButton, CM, 0, 0, 120, 12}, u"<0>").Args(Var<&S::completeButtonText_>),
      Panel(429, {354, CT, -1, 4, 231, 26}, Win::NINE_SLICE_09),
        TextBox(431, {429, LM, 12, 0, 36, 10}, u"魅力", kCaption),
        TextBox(433, {429, LM, 48, 0, 38, 14}, u"<0>", {12, kBlack, RM}).Args(Var<&S::shelfCharm_>),
        Sprite(441, {429, LM, 90, 0, 16, 16}, kGrades).Frame(Var<&S::charmGradeSebFrame_>),
        TextBox(435, {429, LM, 125, 0, 36, 10}, u"品質", kCaption),
        TextBox(437, {429, LM, 161, 0, 38, 14}, u"<0>", {12, kBlack, RM}).Args(Var<&S::shelfQuality_>),
        Sprite(439, {429, LM, 203, 0, 16, 16}, kGrades).Frame(Var<&S::qualityGradeSebFrame_>),
      Sprite(458, {354, LT, 203, 158, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(17),
      Balloon(460, {354, LT, 218, 162}, u"いいかも"),
    Group(335, {3, LT, 1, 26, 12, 11}),
      Image(309, {335, LT, 0, 0, 140, 160}, Win::SHELF_ROOM_4X3).Pic(Var<&S::shelfImgId_>).X(Var<&S::shelfOffsetX_>).Y(Var<&S::shelfOffsetY_>),
        List(S::kSlotList, {309, LT, 10, 2}, kSlots),
          Box(259, {S::kSlotList, LT, 1, 12, 28, 28}, kChosen).Alpha(136).If(Var<&S::IsChosenSlot>),
          Sprite(260, {S::kSlotList, LT, 1, 22, 28, 18}, ProductSeb::MEDIUM).Frame(Var<&ShelfSlot::img_>),
          Image(261, {S::kSlotList, LT, 5, 24, 24, 15}, Product::SMALL_UP).If(Var<&ShelfSlot::isMaxLv_>),
          Image(449, {S::kSlotList, LT, 0, 11, 14, 16}, Icon::ICON_MOVE_00).If(Var<&ShelfSlot::showMove_>),
          Sprite(289, {S::kSlotList, LT, 1, 28, 16, 10}, ComSeb::FINGER_R).Every(2).If(Var<&S::IsChosenSlot>),
          TextBox(328, {S::kSlotList, LT, 2, 40, 26, 7}, u"<0>", {7}).Fill({204, 204, 204}).Args(Var<&ShelfSlot::income_>).If(Var<&ShelfSlot::IsFilled>),
          Number(392, {S::kSlotList, LT, 26, 19}, NumSeb::NUM_6X8_B, RM, Var<&ShelfSlot::stock_>).Gap(-1).If(Var<&ShelfSlot::IsFilled>),
        SpRackCounts<S, 309, 0>(),
    Group(352, {3, LT, 0, 0, 246, 240}),
      Panel(347, {352, CB, 0, -3, 122, 22}, Win::NINE_SLICE_08).Button(Key::USER1, {20, 20, 20, 20}).HideFocus().If(!Var<&S::nothingAdded_>),
        TextBox(339, {347, CM, 0, 0, 116, 19}, u"<0>で完成").Args(Var<&S::totalPaymentText_>),
      Group(388, {352, RT, 0, 0, 116, 182}),
        Image(330, {388, LT, -2, 6, 15, 15}, Kit::ARW_BASE).Part({0, 0, 30, 30}),
        Image(334, {388, LT, 100, 6, 15, 15}, Kit::ARW_BASE).Part({30, 0, 30, 30}),
        List(S::kProductList, {388, LT, 5, 20}, kProducts),
          Image(51, {S::kProductList, LT, 0, 0, 34, 40}, Win::CHIP_SELECT_OPT_01).Alpha(Var<&R::productAlpha_>),
          Box(179, {S::kProductList, LT, 0, 0, 34, 40}, kChosen).Alpha(136).If(Var<&S::IsChosenRow>),
          Sprite(67, {S::kProductList, CT, 0, 7, 38, 24}, ProductSeb::PRODUCTIMG).Frame(Var<&R::productSebFrame_>).Pic(Var<&R::productImg_>, 0).Mode(Replace).Alpha(Var<&R::productAlpha_>).If(Var<&R::HasProduct>),
          Sprite(251, {S::kProductList, LT, 2, 2, 24, 12}, GameSeb::NEWMARK00).Every(1).If(Var<&R::showNew_>),
          Image(450, {S::kProductList, RT, 0, 0, 14, 14}, Icon::ICO14X14_NOMONEY).If(Var<&R::showNoMoney_>),
          Sprite(300, {S::kProductList, LT, 0, 3, 34, 14}, WinSeb::WINDOW_CELLFUKI).If(Var<&S::IsChosenRow>),
            TextBox(298, {300, LT, 2, 1, 31, 8}, u"決定する", {7, kNavy, CT}),
          TextBox(61, {S::kProductList, LT, 2, 27, 30, 11}, u"<0>", {8, kWhite}).Fill({70, 74, 102}).Args(Var<&R::productName_>).If(Var<&R::IsOnSale>),
          TextBox(62, {S::kProductList, LT, 2, 27, 30, 11}, u"<0>", {8}).Args(Var<&R::productName_>).If(!Var<&R::HasProduct>),
          TextBox(329, {S::kProductList, CB, 0, 0, 30, 7}, u"<0>", {7}).Args(Var<&R::productIncome_>),
        TypeTab<463, 1>(57, Key::_1, {0, 10, 10, 0}),
        TypeTab<465, 0>(9, Key::_0, {10, 10, 0, 0}),
      Image(350, {352, LT, 6, 183, 234, 30}, Win::CHIP_SELECT_OPT_03),
        TextBox(317, {350, LT, 5, 4, 38, 10}, u"魅力", kCaption),
        TextBox(323, {350, LT, 46, 1, 24, 14}, u"<0>", kValue).Args(Var<&S::shelfCharm_>),
        TextBox(319, {350, LT, 5, 17, 38, 10}, u"品質", kCaption),
        TextBox(325, {350, LT, 44, 14, 26, 14}, u"<0>", kValue).Args(Var<&S::shelfQuality_>),
        Sprite(425, {350, LT, 72, 13, 16, 16}, kGrades).Frame(Var<&S::qualityGradeSebFrame_>),
        Sprite(427, {350, LT, 72, 0, 16, 16}, kGrades).Frame(Var<&S::charmGradeSebFrame_>),
        TextBox(447, {350, CM, 0, 27, 207, 18}, u"商品を配置しましょう").If(Var<&S::nothingAdded_>),
      Group(94, {352, LB, 118, -27, 122, 30}),
        TextBox(71, {94, CT, -22, 3, 116, 13}, u"<0>", {10, kDark}).Args(Var<&S::selectProductName_>),
        TextBox(315, {94, CT, -22, 17, 112, 10}, u"費用:<0>", {8, kDark}).Args(Var<&S::selectProductPayment_>),
        Sprite(443, {94, LT, 101, 1, 16, 16}, IconSeb::TYPE_SMALL).Frame(Var<&S::subTypeSebFrame_>).If(Var<&S::showSubTypeIcon_>),
        Image(444, {94, LT, 109, 17, 12, 12}, Icon::GIFT_SMALL).If(Var<&S::treasureVisibles_, 1>),
        Image(446, {94, LT, 96, 17, 12, 12}, Icon::GIFT_SMALL).If(Var<&S::treasureVisibles_, 0>),
      TextBox(321, {352, LT, 12, 6, 54, 12}, u"入荷時の単価", kCaption),
      TextBox(327, {352, LT, 66, 6, 54, 12}, u"<0>", kValue).Args(Var<&S::averageProductPurchase_>),
      Sprite(459, {352, LT, 29, 209, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(22).Flip(),
    Emitter(415, {3, LT, 29, 77, 92, 94}, kSmoke).If(Var<&S::showShelfChangeEffect_>),
      Sprite(414, {415}, FxSeb::SMOKE).Every(5).Scale(200),
    TextBox(386, {3, CB, 0, -36, 230, 17}, u"費用 <0>").Fill({252, 244, 220}).Args(Var<&S::totalPaymentText_>),
  Panel(393, {2, CT, 15, 0, 210, 46}, Win::NINE_SLICE_26).X(Var<&S::topSpRackPosX_>).Y(Var<&S::topSpRacKPosY_>).If(Var<&S::showTopSpRackInfo_>),
    RackIcon<394, 0>(), RackIcon<398, 1>(), RackIcon<404, 2>(),
    TextBox(413, {393, RT, -4, 2, 54, 17}, u"<0>", {8}).Args(Var<&S::topSpRackName_>),
    Group(416, {393, RT, -4, 17, 54, 13}),
      TextBox(411, {416, LM, 0, 0, 30, 12}, u"品質", kBonus),
      TextBox(417, {416, LM, 30, 0, 24, 12}, u"<0>", {10, kBlack, LM}).Args(Var<&S::topSpRackQuality_>),
    Group(418, {393, RT, -4, 30, 54, 13}),
      TextBox(409, {418, LM, 0, 0, 30, 12}, u"価格", kBonus),
      TextBox(419, {418, LM, 30, 0, 24, 12}, u"<0>", {10, kBlack, LM}).Args(Var<&S::topSpRackIncome_>)
);
// Text 386 hangs directly on window 3 and not on group 354, so it needs its own entry to stay off
// the first page. The shelf is not hidden but moved to 55, 36 for the second.
constexpr KeyFrame kKeys[] = {
  Hide(354, S::Page1), Hide(386, S::Page1),
  Hide(352, S::Page2), Hold(335, S::Page2).At(55, 36),
};
// The timeline serves as the page state: frame 0 is Page1 and frame 1 is Page2. The input methods
// test these labels to decide what a key does, so there must be a frame for both.
constexpr MyFrameEvent kEvents[] = {{0, S::Page1}, {1, S::Page2}};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormChipSelectProduct",
                                   .elements = kElements,
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = 2,
                                   .firstFocus = S::kProductList,
                                   .hidesWhenCovered = true});

}  // namespace game::layout::select_product

namespace game {
namespace {

constexpr Text kNoCost = u"---", kNotSet = u"未設定";

Text NameAndLevel(const ProductData& product) {
    return Concat(MyFormBase::LT(product.name_), u" ", MyFormBase::LT(u"Lv.<0>", product.lv_));
}

}  // namespace

SubFormChipSelectProduct::SubFormChipSelectProduct() : SubFormEx(layout::select_product::kLayout) {}

// edit_ is built from *building_, so building_ has to be declared before it in the class; members
// are initialised in the order of declaration, not in the order written here. A tutorialId of -1
// means that no tutorial is running.
SubFormChipSelectProductSub::SubFormChipSelectProductSub(MapChip& mapChip, int sellProductIndex,
                                                         int tutorialId)
    : building_(Self(&Checked(mapChip.GetBuilding()))), edit_(*building_), showTutorial_(tutorialId != -1) {
    // An index outside the shelf is moved to the nearest slot: with 12 slots, 12 becomes 11 and -1
    // becomes 0.
    sellProductIndex_ = AppData::Clamp(sellProductIndex, 0, building_->GetTotalSellProduct() - 1);
    // Counts the openings of this screen on the map chip and stops at the largest value instead of
    // overflowing.
    mapChip.touchCount_ = port::SaturatingAdd(mapChip.touchCount_, 1);
}

bool SubFormChipSelectProductSub::Init() {
    const ShelfTypeData& type = Checked(building_->GetShelfType());
    shelfOffsetX_ = type.offsetX2_;
    shelfOffsetY_ = type.offsetY2_;
    completeButtonText_ = En() ? Text(u"Confirm") : Text(u"完成");
    showShelfChangeEffect_ = building_->UpdateShelfAppearance();
    // UpdateProductTab below picks its rows from the lists made here, so this has to come first.
    CreateProductList();
    UpdateSellProduct();
    SubFormChipSelectProduct::Init();
    InitScrollList(kSlotList, type.column_, type.row_);
    UpdateProductTab(0);
    if (SelectProduct(edit_.ProductAt(sellProductIndex_)))
        GetList(kProductList).SetScroll(selectProductIndex_ / 3);
    // With false the text follows the chosen row. If none was found, selectProductIndex_ is still
    // -1 and the slot's product is described instead.
    UpdateSelectInfo(false);
    return true;
}

bool SubFormChipSelectProductSub::Update() {
    // Remembered before anything below can change the page, so that the focus goes to the confirm
    // button just in the update where Page1 turns into Page2. Without this it would be reset
    // during the whole stay on Page2.
    const bool wasFirstPage = IsOnTimeLineFrame(Page1);
    UpdateSmoke();
    UpdateBanner();
    if (IsTop() && IsPushSoftLabel(SoftLabel::TEMPLATE) && IsOnTimeLineFrame(Page1)) {
        AppData::PlaySe(SoundDefine::ClickAndOpen);
        // The template form works on this form's edit_ through a pointer. Nothing is applied here
        // until it is answered with YES, and the rest of this update is skipped.
        Ask(screens::Create(screens::ShelfTemplate{&edit_}), [this] { UpdateTemplateProduct(); });
        return true;
    }
    defaultSoftId1_ = IsOnTimeLineFrame(Page1) ? SoftLabel::TEMPLATE : SoftLabel::NONE;
    SubFormChipSelectProduct::Update();
    if (wasFirstPage && IsOnTimeLineFrame(Page2)) keyFocus_.ResetFocus(kConfirmButton);
    return true;
}

// --- What is shown -----------------------------------------------------------------------------------------

void SubFormChipSelectProductSub::CreateProductList() {
    const Products& onSale = PlayerData::GetInstance().sellProduct_[building_->MapId()];
    // false sorts before true, so new products lead, then those not yet on sale in this store,
    // then by type; within a type the ones this shelf holds come first, and the name settles the
    // rest.
    const auto rank = [&](ProductData* p) {
        return std::tuple(!p->Check2(ProductData::FLAG2_NEW_PRODUCT), Contains(onSale, p), p->type_,
                          !edit_.Holds(p->id_), std::u16string_view(p->name_));
    };
    for (int tab = 0; tab < std::ssize(ProductData::TAB_NAME); ++tab) {
        Products products;
        for (ProductData& product : Data::productData) {
            if (product.tab_ == tab && edit_.CanSell(product)) products.push_back(&product);
        }
        // A tab without products is left out, so a tab's number is its place in productList_ and
        // not in TAB_NAME. If the first name has no products, the second becomes tab 0.
        if (products.empty()) continue;
        std::ranges::stable_sort(products, {}, rank);
        // Row 0 is the entry that empties a slot. It goes in after sorting because rank
        // dereferences its argument, and all later loops over a tab must expect this null.
        products.insert(products.begin(), nullptr);
        // The size before push_back is the index the new tab is about to get, so the flag and the
        // name must be set before the list is added.
        showProductTab_[productList_.size()] = true;
        productTabName_[productList_.size()] = ProductData::TAB_NAME[tab];
        productList_.push_back(std::move(products));
    }
}

// Returns null both for row 0, which empties the slot, and for -1, when no row is chosen. Callers
// that have to tell these apart look at the row itself.
ProductData* SubFormChipSelectProductSub::ProductOfRow(int row) const {
    return row > 0 ? port::At(port::At(productList_, selectProductTypeIndex_), row) : nullptr;
}

// Searches all tabs, not just the visible one, and makes the first match the chosen row. When
// nothing matches, as for the -1 of an empty slot, it returns false and leaves tab and choice
// alone.
bool SubFormChipSelectProductSub::SelectProduct(int productId) {
    for (int tab = 0; tab < std::ssize(productList_); ++tab) {
        for (int row = 1; row < std::ssize(productList_[tab]); ++row) {
            if (productList_[tab][row]->id_ != productId) continue;
            // This clears selectProductIndex_, so the row may only be set afterwards.
            if (tab != selectProductTypeIndex_) UpdateProductTab(tab);
            GetList(kProductList).GotoScrollStart();
            GetList(kProductList).SetSelectId(selectProductIndex_ = row);
            showSelectProduct_ = true;
            return true;
        }
    }
    return false;
}

// A row number has a meaning only within its tab, so changing the tab drops the choice before the
// rows are rebuilt.
void SubFormChipSelectProductSub::UpdateProductTab(int tab) {
    selectProductTypeIndex_ = tab;
    selectProductIndex_ = -1;
    UpdateProductList();
    InitScrollList(kProductList);
}

void SubFormChipSelectProductSub::UpdateProductList() {
    // With no product to sell there is no tab to index below, so the rows stay as they are.
    if (productList_.empty()) return;
    const Products onSale = MapManager::GetInstance().GetSellingProductList(-1, building_->MapId());
    // The counts are renewed for all tabs although rows are built for one, because a product
    // placed or removed changes the number on its own tab. The null of row 0 isn't counted.
    for (std::size_t tab = 0; tab < productList_.size(); ++tab) {
        productTabAvailableNum_[tab] = static_cast<int>(std::ranges::count_if(
            productList_[tab], [&](ProductData* product) { return product && !Contains(onSale, product); }));
    }
    rows_.clear();
    for (ProductData* product : productList_[selectProductTypeIndex_]) {
        Row& row = rows_.emplace_back();
        if (!product) {
            row.productName_ = Zh() ? Text(u"下架") : Text(u"外す");  // Not translated: the first is Chinese
            continue;
        }
        row.productImg_ = product->img_;
        row.productSebFrame_ = product->GetSebFrame();
        row.showNew_ = product->Check2(ProductData::FLAG2_NEW_PRODUCT);
        const bool here = edit_.Holds(product->id_);
        // For a product not on this shelf, the price is that of the whole arrangement with it in
        // the current slot. The mark therefore depends on sellProductIndex_, and the rows must be
        // rebuilt when another slot is chosen. A product already here is marked only while
        // S::Money is below zero.
        row.showNoMoney_ =
            here ? S::Money < 0
                 : !AppData::CheckMoney(edit_.CostOf(edit_.With(sellProductIndex_, product->id_)));
        // Tested before the other shelves, so a product found in both places is labelled as
        // belonging here. A product that is on no shelf keeps full alpha and shows its income in
        // place of a label.
        if (here) {
            row.productName_ = u"設定中";
            row.productAlpha_ = 220;
        } else if (Contains(onSale, product)) {
            row.productName_ = u"他の棚";
            row.productAlpha_ = 160;
        } else {
            row.productIncome_ = YEN(product->GetIncome());
        }
    }
}

// Reads the pictures and figures from the building and the costs from edit_. It has to run after
// edit_.Apply, or the screen would show the shelf as it was before.
void SubFormChipSelectProductSub::UpdateSellProduct() {
    slots_ = GetShelfSlots(*building_);
    for (ShelfSlot& slot : slots_)
        slot.showMove_ = edit_.IsOnOtherShelf(slot.productId_);
    shelfImgId_ = GetShelfImgId(*building_);
    activateSpNum_ = CountSpRacks(*building_);
    shelfCharm_ = Comma(building_->GetCharm());
    shelfQuality_ = Comma(building_->GetQuality());
    charmGradeSebFrame_ = building_->GetCharmGrade().sebFrame_;
    qualityGradeSebFrame_ = building_->GetQualityGrade().sebFrame_;
    averageProductPurchase_ = YEN(building_->GetPurchaseAverage());

    const std::int64_t total = edit_.GetTotalPayment();
    // A swap counts as a change even when there is nothing to pay: a total of 0 with IsSwapped
    // true leaves this false. The flag governs the complete button, its key and the question asked
    // on going back.
    nothingAdded_ = total < 1 && !edit_.IsSwapped();
    totalPaymentText_ = total < 1 ? kNoCost : YEN(total);
    // Colours the total red when the money doesn't cover it. The dashes shown for a total below 1
    // never get this colour.
    if (total > 0 && !AppData::CheckMoney(total))
        totalPaymentText_ = Concat(u"<co=255,0,0>", totalPaymentText_, u"</co>");
}

// Describes either the product in the slot or the one in the chosen row. The slot's is taken when
// the caller asks for it or when no row is chosen.
void SubFormChipSelectProductSub::UpdateSelectInfo(bool fromSellingShelf) {
    const ProductData* held = Data::productData.Find(edit_.ProductAt(sellProductIndex_));
    const bool ofSlot = fromSellingShelf || selectProductIndex_ == -1;
    const ProductData* shown = ofSlot ? held : ProductOfRow(selectProductIndex_);
    selectProductName_ = shown ? NameAndLevel(*shown) : LT(kNotSet);
    // A row that differs from the slot's product is shown as a change from old to new. For row 0
    // the new side is the text for an empty slot, and an empty slot gives the same text on the old
    // side.
    if (shown != held)
        selectProductName_ =
            LT(u"<0> → <1>", Concat(held ? held->name_ : kNotSet, u"\t", selectProductName_));
    showSubTypeIcon_ = shown != nullptr;
    if (shown) subTypeSebFrame_ = Data::subTypeData[shown->subType_].iconFrame_;
    // A product that edit_ reports as original shows dashes when seen from its slot, but its full
    // cost when its own row is the chosen one. Other products show their cost either way.
    const bool costs = shown && (!edit_.IsOriginProduct(shown->id_) || (!ofSlot && shown == held));
    selectProductPayment_ = costs ? YEN(edit_.GetFullCost(shown->id_)) : kNoCost;
    UpdateTreasureMarks(shown);
}

// Takes the first item that belongs to the product and ignores later ones. A rewardLeft_ of 2 or
// more lights both marks, 1 lights just the second, which stands on the right, and 0 lights none.
// Null clears both.
void SubFormChipSelectProductSub::UpdateTreasureMarks(const ProductData* product) {
    treasureVisibles_ = {};
    for (const ItemData& item : Data::itemData) {
        if (!product || item.product_ != product->id_) continue;
        treasureVisibles_ = {item.rewardLeft_ > 1, item.rewardLeft_ > 0};
        return;
    }
}

// --- Choosing ----------------------------------------------------------------------------------------------

void SubFormChipSelectProductSub::OnChangeSelectScrollList(int id) {
    // An id of CUSTOMKEY_SELLPRODUCT + 5 is slot 5, and ids below the constant are rows of the
    // product list.
    const bool isSlot = id >= CUSTOMKEY_SELLPRODUCT;
    if (isSlot) {
        sellProductIndex_ = id - CUSTOMKEY_SELLPRODUCT;
        // Needed because the money marks of the rows are worked out for the current slot.
        UpdateProductList();
    } else {
        selectProductIndex_ = id;
        showSelectProduct_ = true;
    }
    UpdateSelectInfo(isSlot);
}

bool SubFormChipSelectProductSub::OnSelectedScrollList(int id) {
    if (id >= CUSTOMKEY_SELLPRODUCT) {
        // Slots can be chosen on both pages, products on the first alone.
        ChooseSlot(id - CUSTOMKEY_SELLPRODUCT);
    } else if (IsOnTimeLineFrame(Page1)) {
        ChooseProduct(id);
    }
    canvas_().ClearKeyBuffer();
    return false;
}

/// A low shelf isn't beside the first products.
int SubFormChipSelectProductSub::GetNextFocusUid(const KeyFocusRect* current, Key::ID keyId) {
    return current && current->uId == kProductList && keyId == Key::LEFT ? kSlotList : -1;
}

/// Chosen twice, it looks its product up in the list. The keys go on there, or at what is still to be sold.
void SubFormChipSelectProductSub::ChooseSlot(int slot) {
    OnChangeSelectScrollList(CUSTOMKEY_SELLPRODUCT + slot);
    // exchange stores this slot and returns the previous one, so the comparison holds from the
    // second choice in a row. On the first choice the && stops before SelectProduct, and the list
    // stays where it was.
    if (std::exchange(lastSelectedSell_, slot) == slot && SelectProduct(edit_.ProductAt(slot)))
        AppData::PlaySe(SoundDefine::ClickAndOpen);
    // By the arrow keys, the way to the products would lead over other slots and select those.
    const auto rects = keyFocus_.ListKeyFocusRects();
    const auto products = std::ranges::find(rects, kProductList, &KeyFocusRect::uId);
    // Without a visible key focus, or with no product list to move it to, the choice of the slot
    // is complete here.
    if (!keyFocus_.IsVisible || products == rects.end()) return;
    // For an empty slot the first row of the current tab that has a product and isn't on sale is
    // chosen. If there is none, the focus still moves to the list.
    if (!SelectProduct(edit_.ProductAt(slot))) {
        const auto isFree = [](const Row& row) { return row.HasProduct() && !row.IsOnSale(); };
        const auto free = std::ranges::find_if(rows_, isFree);
        if (free != rows_.end()) {
            const int row = static_cast<int>(free - rows_.begin());
            GetList(kProductList).SetSelectId(row);
            // Brings selectProductIndex_ and the description into line with the row just marked in
            // the list.
            OnChangeSelectScrollList(row);
        }
    }
    keyFocus_.SetFocus(KeyFocusRect(*products));
}

// Works out the wanted slots first and leaves edit_ untouched until Apply, so that a refusal or a
// pending question needs no undoing. The kind of change decides whether to ask, demand money or
// just refresh the texts.
void SubFormChipSelectProductSub::ChooseProduct(int row) {
    using enum Building::SETTING_TYPE;
    selectProductIndex_ = row;
    showSelectProduct_ = true;
    ProductData* product = ProductOfRow(row);
    // An id of -1 stands for an empty slot, so choosing row 0 goes through the same steps as
    // choosing a product.
    const int id = product ? product->id_ : -1;
    const ShelfEdit::Kind kind = edit_.KindOf(sellProductIndex_, id);
    const ShelfEdit::Slots wanted = edit_.With(sellProductIndex_, id);
    // Replacing a product must be affordable at all times, and filling an empty slot too unless a
    // tutorial is running. Removing one isn't checked.
    const bool mustAfford = kind == CHANGE || (kind == ADDNEW && !showTutorial_);
    if (kind == REMOVE && edit_.LosesStock(sellProductIndex_)) {
        AppData::PlaySe(SoundDefine::Warn);
        // The lambda holds its own copy of wanted, since the answer can come after this method has
        // returned.
        Ask(SubFormDialogSub::MakeDialog(u"※設定済みの商品の在庫は<br>破棄されます。"),
            [this, wanted] { Apply(wanted); });
    } else if (kind != NONE) {
        // Choosing the product is enough to end its being new, whether or not the money suffices
        // below.
        if (product) product->SetFlag2(ProductData::FLAG2_NEW_PRODUCT, false);
        if (!mustAfford || AppData::DemandMoney(edit_.CostOf(wanted))) {
            AppData::PlaySe(product ? SoundDefine::PutItem : SoundDefine::RemoveItem);
            // Taken before Apply, since the loop below needs the old slots to find out what has
            // changed.
            const ShelfEdit::Slots before = edit_.Now();
            Apply(wanted);
            if (!product) return;
            for (int slot = 0; slot < std::ssize(before); ++slot) {
                // The quotient is the slot's row on the shelf: with 4 columns, slot 5 gives 5 / 4
                // = 1. If two slots of one row change, the second call adds nothing, because the
                // first has already recorded that row's racks as old.
                if (before[slot].productId_ != edit_.ProductAt(slot))
                    QueueSpRacks(slot / building_->GetSellProductColumn());
            }
            return;
        }
    } else if (product && edit_.IsOnOtherShelf(id)) {
        AppData::PlaySe(SoundDefine::PutItem);  // it is put again where it has been put
    }
    // Reached while a question is open, when money was refused or when nothing changed. Apply does
    // its own refresh, so the successful path has returned before this.
    UpdateProductList();
    UpdateSelectInfo(true);
}

void SubFormChipSelectProductSub::UpdateTemplateProduct() {
    const ShelfEdit::Slots wanted = edit_.WithTemplate(PlayerData::GetInstance().template_productId_l);
    // The price is checked for the whole template at once. If it is refused, neither the slots nor
    // the banners change.
    if (!AppData::DemandMoney(edit_.CostOf(wanted))) return;
    // Banners of the earlier arrangement are dropped and the frame count restarts, so that the
    // next one begins with its slide.
    topSpRackList_.clear();
    topSpRackFrame_ = 0;
    for (int slot = 0; slot < std::ssize(wanted); ++slot) {
        Trace(u"[UpdateTemplateProduct] Index : ", slot, u", product id : ", wanted[slot].productId_);
        // Each product found moves both cursors, so the last one found stays chosen. If slots 0, 1
        // and 3 have listed products, the cursor ends on slot 3.
        if (SelectProduct(wanted[slot].productId_)) sellProductIndex_ = slot;
    }
    const auto isNew = [&](const auto& slot) {
        return slot.productId_ != -1 && !edit_.Holds(slot.productId_);
    };
    // Has to be asked before Apply, after which edit_ would already hold the products and none
    // would look new.
    if (std::ranges::any_of(wanted, isNew)) AppData::PlaySe(SoundDefine::PutItem);
    Apply(wanted, false);
    QueueSpRacks(-1);
}

void SubFormChipSelectProductSub::Apply(ShelfEdit::Slots slots, bool showSpRackEffect) {
    // Kept because edit_.Apply can change the shelf's look, and the smoke is to appear only when
    // it really differs. A change during running smoke starts its count again from 0.
    const int look = building_->altImgId_;
    edit_.Apply(std::move(slots), showSpRackEffect);
    if (building_->altImgId_ != look) {
        showShelfChangeEffect_ = true;
        smokeEffectFrame_ = 0;
    }
    // The rows and figures follow the applied edit, so these calls can't move above edit_.Apply.
    // The last one describes the slot and not the row that was chosen.
    UpdateProductList();
    UpdateSellProduct();
    UpdateSelectInfo(true);
    showSelectProduct_ = false;
}

// --- Confirming and leaving --------------------------------------------------------------------------------

void SubFormChipSelectProductSub::Ask(const Ref<TfFormBase>& question, std::function<void()> onYes) {
    // Answers other than YES are ignored, so callers state only what agreeing does. The callback
    // owns onYes and doesn't rely on anything local to this call.
    Push(question, [onYes = std::move(onYes)](TfFormBase& answer) {
        if (answer.result_ == AppData::YES) onYes();
    });
}

bool SubFormChipSelectProductSub::OnClick(Key::ID keyId) {
    if (!IsTop() || IsFinished()) return false;
    if (IsOnTimeLineFrame(Page2)) {
        // Returns without passing the key on, as Commit has already closed this form.
        if (keyId == Key::USER2) return Commit(), false;
    } else if (keyId == Key::USER1 && !nothingAdded_) {
        Decide();
    } else if (const int tab = keyId - Key::_0; tab >= 0 && tab < std::ssize(productList_)) {
        // With two tabs in productList_, keys 0 and 1 get here; a digit beyond the last tab
        // matches nothing.
        AppData::PlaySe(SoundDefine::ChangeTab);
        UpdateProductTab(tab);
    }
    SubFormChipSelectProduct::OnClick(keyId);
    return false;
}

// Commits nothing. It checks the total, asks once more if products would leave another shelf, and
// then turns to Page2, where the confirm key does the rest.
void SubFormChipSelectProductSub::Decide() {
    if (!AppData::DemandMoney(edit_.GetTotalPayment())) return;
    AppData::PlaySe(SoundDefine::ClickButton);
    if (!edit_.TakesFromOtherShelf()) return GotoTimeLineFrame(Page2);
    Ask(SubFormDialogSub::MakeDialog(u"他の棚から商品を移動させますか。"),
        [this] { GotoTimeLineFrame(Page2); });
}

void SubFormChipSelectProductSub::Commit() {
    edit_.Commit();
    AppData::PlaySe(SoundDefine::Decide);
    // First, or it would also sweep away the notices that closing brings up.
    formMan_->ChangeCurrentForm(apdat_->gameForm_, false);
    Pop(false);
}

// Has three outcomes. A changed first page asks and cancels the edit on YES, an unchanged one
// returns true, and the second page just turns back to the first with the edit intact.
bool SubFormChipSelectProductSub::OnSelectBack() {
    if (IsOnTimeLineFrame(Page1) && !nothingAdded_) {
        AppData::PlaySe(SoundDefine::Warn);
        Ask(SubFormDialogSub::MakeDialog(u"商品の並び替えを<br>キャンセルします。"), [this] {
            // The edit is undone before the form is finished, and only after YES; with any other
            // answer the player stays on the page with the changes in place.
            edit_.Cancel();
            AppData::PlaySe(SoundDefine::CloseSubForm);
            Final(false);
        });
        return false;
    }
    AppData::PlaySe(SoundDefine::CloseSubForm);
    if (IsOnTimeLineFrame(Page1)) return true;
    GotoTimeLineFrame(Page1);
    return false;
}

void SubFormChipSelectProductSub::OnFinish() {
    // The slot chosen last is left as the form's result.
    result_ = sellProductIndex_;
    edit_.Finish();
    ShowNewProduct();
}

/// For a contest's prize that is on a shelf for the first time.
void SubFormChipSelectProductSub::ShowNewProduct() const {
    ProductData* product = ProductOfRow(selectProductIndex_);
    // Going by the chosen row, this stops for no row, for row 0 and for a product that isn't on
    // the shelf in the end.
    if (!product || !edit_.Holds(product->id_) ||
        !product->Check2(ProductData::FLAG2_IS_COMPE_SPECIAL_REWARD) ||
        product->Check2(ProductData::FLAG2_SHOW_BOOM_FORM))
        return;
    // Set before the form opens, and tested above, so the same product isn't announced again.
    product->SetFlag2(ProductData::FLAG2_SHOW_BOOM_FORM);
    screens::OpenOnTop(screens::NewProduct{product->id_});
    if (PlayerData::GetInstance().FirstTime(PlayerData::EVENT_ACT_INIT_NEW_PRODUCT_DEVELOP))
        ScriptEvent::ExecEvent(EventData::FIRST_NEW_ITEM);
}

// --- Effects -----------------------------------------------------------------------------------------------

void SubFormChipSelectProductSub::UpdateSmoke() {
    // The count advances only while the effect is on, since || stops at the first test otherwise.
    // The update that reaches SMOKE_EFFECT_FRAME ends the effect and goes on below.
    if (!showShelfChangeEffect_ || ++smokeEffectFrame_ < SMOKE_EFFECT_FRAME) return;
    showShelfChangeEffect_ = false;
    smokeEffectFrame_ = 0;
    // Runs after the smoke has ended, and not when the shelf has gone back to having no
    // alternative image, which is -1.
    if (building_->altImgId_ != -1) ScriptEvent::ExecEvent(EventData::INIT_SHELF);
}

// Queues banners for the racks that edit_ reports as new. A row number limits them to racks that
// this row has gained since it was last recorded; -1 takes them all.
void SubFormChipSelectProductSub::QueueSpRacks(int row) {
    for (const int id : edit_.GetNewSpRacks()) {
        // The test for -1 must stay first, because it keeps -1 from being used as an index.
        if (row == -1 || (Contains(building_->spRackIdList_[row], id) && !Contains(oldSpRackIds_[row], id)))
            topSpRackList_.push_back(id);
    }
    // Recording the row's present racks is what keeps a repeated call for the same row from
    // queuing them twice.
    if (row != -1) oldSpRackIds_[row] = building_->spRackIdList_[row];
}

// Shows the queued racks one after another, 50 updates for each. The text is made once, at frame
// 0, from the front of the queue.
void SubFormChipSelectProductSub::UpdateBanner() {
    constexpr int kSlideFrames = 5, kFrames = 50;
    showTopSpRackInfo_ = !topSpRackList_.empty();
    if (!showTopSpRackInfo_) return;
    if (topSpRackFrame_ == 0) CreateTopSprackInfo(topSpRackList_.front());
    constexpr int kHalfWidth = 105;
    // 105 is half of the banner's width of 210. In landscape a game width of 400 gives 105 - 200 =
    // -95, while 480 would give -135 and is held at -110.
    topSpRackPosX_ = IsLandscape_() ? std::max(-110, kHalfWidth - GameView::GetGameWidth() / 2) : 15;
    // Slides in from above: y is minus the full height at frame 0 and reaches 0 at frame 5, where
    // min holds it. Multiplying before dividing keeps the integer steps from all becoming 0.
    topSpRacKPosY_ =
        TOP_SPRACK_HEIGHT * std::min(topSpRackFrame_, kSlideFrames) / kSlideFrames - TOP_SPRACK_HEIGHT;
    // The frame is advanced after the position is set, so frames 0 to 49 are drawn. Then the rack
    // leaves the queue, and the next one starts at frame 0 in the following update.
    if (++topSpRackFrame_ < kFrames) return;
    topSpRackList_.pop_front();
    topSpRackFrame_ = 0;
    showTopSpRackInfo_ = false;
}

void SubFormChipSelectProductSub::CreateTopSprackInfo(int spRackId) {
    const SpRackData& rack = Data::spRackData[spRackId];
    topSpRackName_ = rack.name_;
    topSpRackQuality_ = u"+" + Comma(rack.quality_);
    topSpRackIncome_ = u"+" + Comma(rack.income_);
    // Fills the icons from whichever table the rack's ids refer to. A first id of -1 means that
    // the rack doesn't use this kind, and false lets the caller try the next. The picture is a
    // pointer to member because products keep it in img_ and the types in iconFrame_.
    const auto show = [&](auto& table, const std::vector<int>& ids, auto picture) {
        if (port::At(ids, 0) == -1) return false;
        for (int i = 0; i < TOP_SPRACK_ICON_NUM; ++i) {
            const auto* record = table.Find(port::At(ids, i));
            // An id without a record hides its icon, and its old picture and text may stay, as
            // they aren't drawn.
            showTopSpRackIconFrame_[i] = record != nullptr;
            if (!record) continue;
            topSpRackPicture_[i] = record->*picture;
            topSpRackText_[i] = record->name_;
        }
        return true;
    };
    // Tries products, then types, then subtypes, and stops at the first kind in use. The flag is
    // also what makes the layout read topSpRackPicture_ as a product picture instead of an icon
    // frame.
    showTopSpRackProduct_ = show(Data::productData, rack.productId_, &ProductData::img_);
    if (!showTopSpRackProduct_ && !show(Data::typeData, rack.typeId_, &TypeData::iconFrame_))
        show(Data::subTypeData, rack.subTypeId_, &SubTypeData::iconFrame_);
}

}  // namespace game
