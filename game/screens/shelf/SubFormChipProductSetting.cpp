/*
 * Shows one shelf from the front with its figures and opens the forms that change it: product
 * selection, item use, purchasing and renaming. shown_ holds the state: the chip on show, the list
 * of shelves to page through and the position in it. Shelf() is derived from the chip, so a page
 * turn must replace the chip before anything is read. Child forms opened through Open report back
 * to ReadResult, which either turns to another page or refreshes the slots and figures of this
 * one.
 */
#include "game/screens/shelf/SubFormChipProductSetting.h"

#include "base/app/dialogs/MainPanel.h"
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/shelf/ShelfFrontTable.h"
#include "game/screens/shelf/SubFormChipSelectProduct.h"
#include "game/shell/TypedName.h"
#include "game/state/Helpers.h"
#include "game/state/Sums.h"
#include "game/store/Finds.h"
#include "game/store/map/MapManager.h"
#include "game/store/map/Purchasing.h"
#include "resid/moji.h"

namespace game::layout::product_setting {

using S = SubFormChipProductSetting;
constexpr Seb kGrades = Res::RESMOJI_SEB::RANK_2X;
constexpr Pen kHead{10, kSky, LM}, kSmallHead{8, kSky, LM}, kValue{12, kBlack, RM}, kRight{10, kBlack, RM},
    kCount{8, kBlack, RM}, kBonus{8, {128, 128, 128}, RM};
// The cell size is fixed, but the four by three cells are replaced in ShowShelf by the columns and
// rows of the shelf type.
constexpr ListStyle kSlots{.columns = 4,
                           .rows = 3,
                           .cellW = 30,
                           .cellH = 50,
                           .items = Rows<&S::slots_>,
                           .oneTouch = true,
                           .drawEffect = false};

// clang-format off
constexpr auto kElements = Join(
  Window(3, {2, LT, 0, 0, 240, 240}, Kit::WINDOW_BASE03),
    Image(556, {3, CM, -1, 0, 230, 210}, Win::WINDOW_BIGSHELF),
      Group(572, {556, CM, 0, 73, 133, 17}),
        TextBox(574, {572, LM, 2, 0, 45, 12}, u"当日売上", {10, kBlack, LM}),
        TextBox(576, {572, RM, -3, 0, 76, 12}, u"<0>", kRight).Args(Var<&S::monthlySales_>),
    Panel(359, {3, CT, -77, 210, 70, 28}, Win::NINE_SLICE_06).Button(Key::USER1).Opening(),
      TextBox(369, {359, CM, 0, 0, 68, 14}, u"強化", {12, kWhite}),
      Panel(425, {359, LT, -4, -5, 25, 12}, Win::NINE_SLICE_05),
        TextBox(426, {425, CM, 1, 0, 20, 9}, u"<0>", {8}).Outline(kGold).Args(Var<&S::itemNum_>),
    Panel(211, {3, LT, 6, 2, 227, 20}, Win::NINE_SLICE_07),
      TextBox(212, {211, LT, 19, 3, 96, 14}, u"<0>", {10, kBlack, LM}).Args(Var<&S::chipTittle_>),
      TextBox(483, {211, CM, 61, 0, 99, 14}, u"陳列最大　<0>個ずつ", kRight).Args(Var<&S::stockMax_>),
      Sprite(566, {211, LT, 3, 3, 14, 14}, IconSeb::SHELF_ICON_00).Frame(Var<&S::tempIconSebFrame_>).If(Var<&S::HasTemperature>),
    Panel(441, {3, CT, 77, 210, 70, 28}, Win::NINE_SLICE_06).Alpha(Var<&S::GetEditButtonAlpha>).Button(Key::USER2).Opening(),
      TextBox(443, {441, CM, 0, 0, 68, 14}, u"編集", {12, kWhite}),
      Panel(445, {441, LT, -4, -5, 25, 12}, Win::NINE_SLICE_05),
        TextBox(447, {445, CM, 1, 0, 20, 9}, u"<0>", {8}).Outline(kGold).Args(Var<&S::availableProduct_>),
    Group(557, {3, LT, 5, 23, 10, 10}),
      Image(432, {557, LT, 0, 0, 140, 160}, Win::SHELF_ROOM_4X3).Pic(Var<&S::shelfImgId_>).X(Var<&S::shelfOffsetX_>).Y(Var<&S::shelfOffsetY_>),
        List(S::kSlotList, {432, LT, 10, 2}, kSlots).If(!Var<&S::showNowSetting_>),
          Box(590, {S::kSlotList, LT, 1, 13, 28, 28}, {114, 255, 81}).Alpha(136).If(Var<&S::IsChosenSlot>),
          Sprite(382, {S::kSlotList, LT, 1, 23, 28, 18}, ProductSeb::MEDIUM).Frame(Var<&ShelfSlot::img_>),
          Image(383, {S::kSlotList, LT, 5, 24, 24, 15}, Product::SMALL_UP).If(Var<&ShelfSlot::isMaxLv_>),
          TextBox(484, {S::kSlotList, LT, 3, 42, 24, 7}, u"<0>", {7}).Fill({226, 226, 226}).Args(Var<&ShelfSlot::income_>).If(Var<&ShelfSlot::IsFilled>),
          Number(555, {S::kSlotList, LT, 27, 15}, NumSeb::NUM_6X8_B, RT, Var<&ShelfSlot::stock_>).Gap(-1).If(Var<&ShelfSlot::IsFilled>),
        SpRackCounts<S, 432, -2>(),
      Box(427, {432, LT, 4, 0}, {221, 221, 221}).Lines(kWhite).Alpha(200).W(Var<&S::nowSettingBoxWidth_>).H(Var<&S::nowSettingBoxHeight_>).If(Var<&S::showNowSetting_>),
        TextBox(428, {427, CM, 0, 0, 99, 12}, u"商品設定中"),
        Image(431, {427, CM, 0, -20, 32, 32}, Icon::ICO32X32_SETTING),
    Image(497, {3, LT, 143, 21, 90, 154}, Win::SHELF_INFO_01),
      TextBox(498, {497, LT, 6, 10, 29, 12}, u"魅力", kHead),
      TextBox(507, {497, LT, 35, 9, 30, 14}, u"<0>", kValue).Outline(kWhite).Args(Var<&S::charm_>),
      TextBox(513, {497, LT, 24, 22, 61, 12}, u"(ﾎﾞｰﾅｽ <0>)", kBonus).Args(Var<&S::charmBonus_>),
      TextBox(517, {497, LT, 6, 42, 29, 12}, u"品質", kHead),
      TextBox(519, {497, LT, 35, 41, 30, 14}, u"<0>", kValue).Outline(kWhite).Args(Var<&S::quality_>),
      TextBox(525, {497, LT, 28, 54, 57, 12}, u"(ﾎﾞｰﾅｽ <0>)", kBonus).Args(Var<&S::qualityBonus_>),
      TextBox(537, {497, LT, 11, 68, 73, 14}, u"陳列/在庫", kHead),
      TextBox(539, {497, LT, 13, 82, 69, 12}, u"<1>/<0>個", kRight).Args(Var<&S::purchaseLeft_>, Var<&S::onDisplaySum_>),
      Line(541, {497, CT, 3, 101, 64, 0}, {127, 127, 127}),
      Sprite(568, {497, CM, 34, -62, 16, 16}, kGrades).Frame(Var<&S::charmGradeSebFrame_>),
      Sprite(570, {497, CM, 34, -30, 16, 16}, kGrades).Frame(Var<&S::qualityGradeSebFrame_>),
      Group(578, {497, CM, 3, 59, 74, 21}),
        TextBox(579, {578, LM, 1, -4, 52, 12}, u"前回廃棄", kSmallHead),
        TextBox(580, {578, RM, -3, 5, 38, 12}, u"<0>個", kCount).Args(Var<&S::lastMonthDisposalNum_>),
      Group(583, {497, CM, 3, 37, 74, 21}),
        TextBox(585, {583, LM, 1, -4, 52, 12}, u"前回入荷", kSmallHead),
        TextBox(587, {583, RM, -3, 5, 36, 12}, u"<0>個", kCount).Args(Var<&S::lastMonthDeliveredNum_>),
    Sprite(588, {3, LT, 178, 181, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(22),
      Balloon(589, {588, LT, 15, 7}, u"空きがあります").If(Var<&S::showVacant_>),
    Panel(559, {3, CT, 0, 210, 70, 28}, Win::NINE_SLICE_06).Button(Key::USER3).Opening().If(Var<&S::showPurchaseNumButton_>),
      TextBox(561, {559, CM, 0, 0, 68, 14}, u"入荷数", {12, kWhite}),
      Balloon(533, {559, RM, -61, -3}, u"<0>", {9, kBlue, LB}).Args(Var<&S::purchaseNum_>),
    Arrows(3, 92, 190, {49, -1, 44, 0})
);
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormChipProductSetting",
                                   .elements = kElements,
                                   .left = SoftLabel::RENAME,
                                   .firstFocus = 441,
                                   .hidesWhenCovered = true,
                                   .blur = false});

}  // namespace game::layout::product_setting

namespace game {
namespace {

// Compares addresses, so an equal looking shelf is not a match. Gives -1 if the shelf is absent,
// which callers must handle before using it as an index.
int IndexOfShelf(const std::vector<Building*>& shelves, const Building& shelf) {
    const auto at = std::ranges::find(shelves, &shelf);
    return at == shelves.end() ? -1 : static_cast<int>(at - shelves.begin());
}

}  // namespace

SubFormChipProductSetting::SubFormChipProductSetting() : SubFormEx(layout::product_setting::kLayout) {}

SubFormChipProductSettingSub::SubFormChipProductSettingSub(screens::ChipProductSetting arguments)
    : shown_(std::move(arguments)) {
    // A tutorialId of -1 means no tutorial. During one the soft keys lose their labels, and
    // OnTouchTextInput opens the name input only under the RENAME label.
    if (shown_.tutorialId != -1) defaultSoftId1_ = defaultSoftId2_ = SoftLabel::NONE;
}

// Follows shown_.mapChip on each call, so a reference taken before a page turn still means the old
// shelf. The chip must carry a building, which RegisterShelfScreens checks before making the form.
Building& SubFormChipProductSettingSub::Shelf() const {
    return Checked(shown_.mapChip->GetBuilding());
}

bool SubFormChipProductSettingSub::Init() {
    // A caller may bring its own list and so decide which shelves the pages run through; otherwise
    // the sorted shelves of this map are used.
    if (shown_.shelf_l.empty())
        shown_.shelf_l = MapManager::GetInstance().GetShelfListSorted(Shelf().MapId(), true, false);
    // If the list lacks the shelf on show, it shrinks to that shelf alone. The index found next is
    // therefore never -1, and there is at least one page.
    if (IndexOfShelf(shown_.shelf_l, Shelf()) == -1) shown_.shelf_l = {&Shelf()};
    pageNum_ = shown_.listIndex = IndexOfShelf(shown_.shelf_l, Shelf());
    maxPage_ = static_cast<int>(shown_.shelf_l.size());
    Trace(u"Shelf count ", maxPage_, u" index ", pageNum_);
    SubFormChipProductSetting::Init();
    ShowShelf();
    return true;
}

void SubFormChipProductSettingSub::UpdatePage() {
    Trace(u"Page num", pageNum_);
    AppData::PlaySe(SoundDefine::ChangePage);
    // listIndex moves along with pageNum_ because OpenPurchase hands it on together with the list.
    // The chip and equipId must follow before ShowShelf, which reads the shelf through them.
    const Building& shelf = *port::At(shown_.shelf_l, shown_.listIndex = pageNum_);
    shown_.mapChip = shelf.GetMapChip();
    shown_.equipId = shelf.equipmentId_;
    // The old slot number means nothing on another shelf and may lie beyond its last slot.
    sellProductIndex_ = 0;
    ShowShelf();
    SubFormChipProductSetting::UpdatePage();
}

// --- What is shown -----------------------------------------------------------------------------------------

void SubFormChipProductSettingSub::ShowShelf() {
    const Building& shelf = Shelf();
    const ShelfTypeData& type = Checked(shelf.GetShelfType());
    // Counts each time a shelf is brought up, by opening or by turning a page, but not the refresh
    // after a child closes. The sum stops at the top of its range instead of overflowing.
    shown_.mapChip->touchCount_ = port::SaturatingAdd(shown_.mapChip->touchCount_, 1);
    chipTittle_ = shown_.equipId != -1 ? shelf.GetRegiEquimentName() : shelf.GetBuildingName();
    stockMax_ = Comma(shelf.GetMaxStock());
    tempIconSebFrame_ = shelf.Model()->GetShelfTempSebFrame();
    shelfOffsetX_ = type.offsetX_;
    shelfOffsetY_ = type.offSetY_;
    // The list has to take the size of this shelf before its area is measured for the box below
    // and before a slot is chosen in it.
    InitScrollList(kSlotList, type.column_, type.row_);
    // The "being set up" box covers the slots and the frame around them: an area 120 wide gives a
    // box 132 wide.
    nowSettingBoxWidth_ = GetList(kSlotList).GetAreaWidth() + 12;  // with the shelf's frame
    nowSettingBoxHeight_ = GetList(kSlotList).GetAreaHeight() + 9;
    UpdateSellProductList();
    UpdateShelfData();
}

void SubFormChipProductSettingSub::UpdateSellProductList() {
    Building& shelf = Shelf();
    // The appearance is brought up to date first, so that the image and racks read below belong to
    // the present state of the shelf.
    shelf.UpdateShelfAppearance();
    shelfImgId_ = GetShelfImgId(shelf);
    slots_ = GetShelfSlots(shelf);
    activateSpNum_ = CountSpRacks(shelf);
    showNowSetting_ = shelf.IsNowProductSetting();
    // The first empty slot takes precedence over the one chosen before: with slots filled, empty,
    // filled and slot 2 chosen, the choice jumps to slot 1. Only a full shelf keeps its choice.
    // ReadResult undoes the jump where it wants another slot.
    const auto vacant = std::ranges::find(slots_, false, &ShelfSlot::IsFilled);
    showVacant_ = vacant != slots_.end();
    ChooseSlot(showVacant_ ? static_cast<int>(vacant - slots_.begin()) : sellProductIndex_);
    keyFocus_.IsVisible = false;
}

// Keeps sellProductIndex_ and the list's own focus equal. Setting just one would mark one slot and
// open the selection for another.
void SubFormChipProductSettingSub::ChooseSlot(int slot) {
    GetList(kSlotList).SetKeyFocusId(sellProductIndex_ = slot);
}

void SubFormChipProductSettingSub::UpdateShelfData() {
    const Building& shelf = Shelf();
    const PlayerData& player = PlayerData::GetInstance();
    charm_ = Comma(shelf.GetCharm());
    // Racks add to single rows, so their sums are averaged over the rows before joining the bonus
    // of the whole shelf. If kRows were 3, row sums of 6, 3 and 0 would add 3, and with a shelf
    // bonus of 4 the text would be "+7".
    charmBonus_ = u"+" + Comma(shelf.GetCharmBonus() + SumOf(shelf.spCharmSum_) / Building::kRows);
    quality_ = Comma(shelf.GetQuality());
    qualityBonus_ = u"+" + Comma(shelf.bonusAltShelfQuality_ + SumOf(shelf.spQualitySum_) / Building::kRows);
    charmGradeSebFrame_ = shelf.GetCharmGrade().sebFrame_;
    qualityGradeSebFrame_ = shelf.GetQualityGrade().sebFrame_;
    onDisplaySum_ = Comma(SumOf(shelf.stock));
    purchaseLeft_ = Comma(shelf.monthly_restockLeft_);
    lastMonthDisposalNum_ = Comma(shelf.lastMonthDisposalNum_);
    lastMonthDeliveredNum_ = Comma(shelf.monthly_deliveredPurchase_);
    monthlySales_ = YEN(shelf.GetReportMonth(-1));
    purchaseNum_ = shelf.GetMonthlyPurchaseText(true);
    // Tells both the table whether to show the purchase button and OnClick whether to accept its
    // key.
    showPurchaseNumButton_ = port::At(player.menu_find, MenuData::PURCHASE);
    itemNum_ = Finds::GetTotalItemNum(-1, ItemData::ITEMTYPE::FOR_PRODUCT, &shelf);
    availableProduct_ = player.GetSellableProductNum(shelf.MapId(), *shelf.Model(), true);
}

// Use this, not a bare Push, for a child that can change the shelf; otherwise slots and figures
// stay as they were when it closes.
void SubFormChipProductSettingSub::Open(const Ref<TfFormBase>& child) {
    Push(child, [this](TfFormBase& closed) { ReadResult(closed); });
}

void SubFormChipProductSettingSub::ReadResult(const TfFormBase& closed) {
    Trace(u"Result ", closed.result_);
    // One number carries two kinds of answer. A result of PURCHASE_RESULT_OFFSET + 2 asks for page
    // 2; a smaller result makes page negative and is not taken as a page.
    const int result = closed.result_, page = result - PURCHASE_RESULT_OFFSET;
    // A page outside the list, or the one already on show, falls through to a plain refresh, so no
    // page sound is played without a turn.
    if (page >= 0 && page < maxPage_ && page != pageNum_) {
        pageNum_ = page;
        // The new page loads everything itself, so refreshing the old shelf here would be wasted.
        return UpdatePage();
    }
    // Only the selection form returns a slot; results of other forms are numbers of another kind,
    // so the present slot stands in. It has to be saved before the refresh below, which may move
    // sellProductIndex_ to an empty slot.
    const int slot = dynamic_cast<const SubFormChipSelectProductSub*>(&closed) ? result : sellProductIndex_;
    UpdateSellProductList();
    UpdateShelfData();
    // Checked against the fresh slots, as a result may name none of them. In that case the choice
    // made by UpdateSellProductList remains.
    if (slot >= 0 && slot < std::ssize(slots_)) ChooseSlot(slot);
}

// --- What can be done --------------------------------------------------------------------------------------

void SubFormChipProductSettingSub::OnChangeSelectScrollList(int id) {
    Trace(u"Onchange scroll", id);
    sellProductIndex_ = id;
}

bool SubFormChipProductSettingSub::OnClick(Key::ID keyId) {
    // Keys are ignored while another form lies on top, so a second child cannot be opened beneath
    // it.
    if (!IsTop()) return false;
    if (keyId == Key::USER1) {
        OpenUseItem();
    } else if (keyId == Key::USER2 && !showNowSetting_) {
        AppData::PlaySe(SoundDefine::ClickButton);
        OpenSelection();
    } else if (keyId == Key::USER3 && showPurchaseNumButton_) {
        OpenPurchase();
    } else {
        SubFormChipProductSetting::OnClick(keyId);
    }
    return false;
}

// A tap on a slot both chooses it and opens the selection. The index must be stored first because
// OpenSelection passes it on.
bool SubFormChipProductSettingSub::OnSelectedScrollList(int id) {
    Trace(u"Selected Scroll ", id);
    sellProductIndex_ = id;
    AppData::PlaySe(SoundDefine::ClickAndOpen);
    OpenSelection();
    return false;
}

// The tutorial id goes along, so the selection form knows whether it was opened as part of a
// tutorial.
void SubFormChipProductSettingSub::OpenSelection() {
    Open(Make<SubFormChipSelectProductSub>(*shown_.mapChip, sellProductIndex_, shown_.tutorialId));
}

void SubFormChipProductSettingSub::OpenUseItem() {
    // This is not the list the pages run through, so the position has to be looked up anew. If the
    // shelf on show is not among them, -1 becomes 0 and the form starts at the first. An empty
    // list must be refused, as the form needs a shelf to show.
    const std::vector<Building*> shelves =
        MapManager::GetInstance().GetProductSellingBuilding(Shelf().MapId(), true);
    AppData::PlaySe(shelves.empty() ? SoundDefine::Warn : SoundDefine::ClickButton);
    if (shelves.empty()) {
        Push(SubFormDialogOKSub::MakeOKDialog(u"棚に商品を設定しましょう。"));
    } else {
        Open(screens::Create(screens::UseItemConfirm{shelves, std::max(IndexOfShelf(shelves, Shelf()), 0)}));
    }
}

void SubFormChipProductSettingSub::OpenPurchase() {
    // A mode other than these two opens nothing and makes no sound. Manual purchasing receives the
    // same list and index as this form, so a page number it returns fits the pages here.
    const int mode = S::CurrentPurchaseMode;
    if (mode != PurchaseMode::Auto && mode != PurchaseMode::Manual) return;
    AppData::PlaySe(SoundDefine::ClickButton);
    Open(mode == PurchaseMode::Auto ? screens::Create(screens::PurchaseSelect{})
                                    : screens::Create(screens::Purchase{shown_.listIndex, shown_.shelf_l}));
}

void SubFormChipProductSettingSub::OnTouchTextInput(Key::ID keyId) {
    constexpr int kLongestName = 14, kInputMode = 2;
    if (keyId != Key::SOFT1 || softId1_ != SoftLabel::RENAME) return;
    Make<MainPanel>(LT(u"棚名"), Shelf().GetAltName(), kLongestName, kInputMode, nullptr)
        ->Show(canvas_(), [screen = Self(this), shelf = Self(&Shelf())](const Text& typed) {
            screen->Rename(*shelf, typed);
        });
    waitSelectCounter_ = 5;
}

void SubFormChipProductSettingSub::Rename(Building& shelf, const Text& typed) {
    Trace(u"Update Change Name");
    const Text name = GetChangedName(typed);
    // Without a usable name, or with an unchanged one, the shelf is not touched and no sound is
    // played. The old name goes through AsTyped so that both sides are compared in the same form.
    if (!name || name == AsTyped(shelf.GetAltName())) return;
    AppData::PlaySe(SoundDefine::NameInput);
    shelf.altName_ = name;
    Trace(u"Shelf name changed ");
    chipTittle_ = Shelf().GetBuildingName();
}

}  // namespace game
