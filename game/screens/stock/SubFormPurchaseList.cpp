/*
 * Lists the store's shelves and changes how far each is filled up, writing every step straight to
 * the building. CreatePurchaseList fills building_l_ and rows_ in the same order, and a row index
 * is used for both, so neither may be sorted or filtered alone. Selected-row keys and the custom
 * keys of single rows all end in ChangePurchaseNum, which updates the building, the row and then
 * the total. The two pages show the same rows with different details.
 */
#include "game/screens/stock/SubFormPurchaseList.h"

#include "game/screens/base/Screen.h"
#include "game/screens/stock/Quantities.h"
#include "game/screens/stock/SubFormHowToPurchase.h"
#include "game/state/Helpers.h"
#include "game/state/Sums.h"
#include "game/store/map/MapManager.h"

namespace game::layout::purchase_list {

using S = SubFormPurchaseList;
using R = S::Row;
// These ids are used by the layout and by the code, which finds the list and recognises the
// focused button through them.
constexpr int kList = 4, kDoneButton = 20;
constexpr Key::ID kMore = Key::_2, kLess = Key::_3, kDone = Key::USER1;
constexpr Color kGrey{128, 128, 128}, kRule{235, 235, 235};
constexpr Pen kDetail{8, kGrey, LM}, kHead{10, kBlack, CT};
constexpr ListStyle kShelves{.rows = 5,
                             .cellW = 221,
                             .cellH = 34,
                             .items = Rows<&S::rows_>,
                             .drawEffect = false,
                             .frame = kRule,
                             .cell = kWhite,
                             .selected = {188, 238, 171},
                             .cellLine = kRule,
                             .barGap = 6};

// The keys for left and right do what the arrows of a row do, so these need no focus.
// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 240}, Win::WINDOW_NINE_SLICE_00, u"仕入れ設定").Paged(),
    Arrows(3, 70, 14),
    Panel(5, {3, LT, 3, 39, 228, 175}, Win::NINE_SLICE_00),
      List(kList, {5, LT, 3, 2}, kShelves),
        Box(31, {kList, LT, 144, 3, 61, 19}, {240, 233, 180}),
          Number(30, {31, LM, 47, 0}, NumSeb::NUM_8X10, RM, Var<&R::purchaseNum_>),
        Box(19, {kList, LM, 1, 3, 131, 3}, {230, 230, 230}).Lines(kRule),
        TextBox(11, {kList, LT, 67, 21, 62, 12}, u"在庫  <0>", kDetail).Args(Var<&R::stock_>),
        TextBox(16, {kList, LT, 18, 4, 98, 14}, u"<0>", {10, kBlack, LM}).Args(Var<&R::chipName_>),
        Sprite(17, {kList, LT, 142, 12, 10, 20}, ComSeb::ARW_SMALL_L).Every(1).Button(kLess, {0, 0, 30, 0}, Key::KEYENTER).TouchIf(Var<&R::enableArrow_>).NoFocus(),
        Sprite(18, {kList, LT, 217, 12, 10, 20}, ComSeb::ARW_SMALL_R).Every(1).Button(kMore, {30, 0, 5, 0}, Key::KEYENTER).TouchIf(Var<&R::enableArrow_>).NoFocus(),
        TextBox(26, {kList, LT, 159, 21, 60, 12}, u"<1><0>", {7, kGrey, RM}).Args(Var<&R::purchasePrice_>, Var<&R::purchaseText_>),
        Sprite(27, {kList, LT, 2, 4, 14, 14}, IconSeb::SHELF_ICON_00).Frame(Var<&R::tempIconSebFrame_>),
        TextBox(29, {kList, LT, 2, 21, 63, 12}, u"陳列合計  <0>", kDetail).Args(Var<&R::totalDisplay_>),
        TextBox(33, {kList, LT, 2, 21, 150, 12}, u"本日売上  <0> （前日 <1>）", kDetail).Args(Var<&R::thisMonthSoldText_>, Var<&R::lastMonthSoldText_>).Hidden(),
    TextBox(6, {3, LB, 5, -6, 131, 17}, u"合計入荷費用　<0>円", {10}).Args(Var<&S::totalPurchase_>),
    Panel(kDoneButton, {3, LT, 139, 215, 88, 22}, Win::NINE_SLICE_10).Button(kDone, {20, 0, 20, 40}),
      Label(21, {kDoneButton, CM}, u"決定"),
    TextBox(22, {3, LT, 16, 28, 98, 10}, u"深夜0時に入荷", kHead),
    TextBox(24, {3, RT, -30, 28, 57, 10}, u"入荷数", kHead),
};
// clang-format on
constexpr KeyFrame kKeys[] = {Hide(11, S::Page2), Hide(29, S::Page2), Hold(33, S::Page2)};
// OnChangedPage passes the page number on as the frame, so page 0 has to be frame 0 and page 1
// frame 1. The second frame swaps the stock and display totals for the sales line.
constexpr MyFrameEvent kEvents[] = {{0, S::Page1}, {1, S::Page2}};
constexpr Layout kLayout = For<S>({.name = u"SubFormPurchaseList",
                                   .elements = kElements,
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = 2,
                                   .left = SoftLabel::HELP});

}  // namespace game::layout::purchase_list

namespace game {

SubFormPurchaseList::SubFormPurchaseList() : SubFormEx(layout::purchase_list::kLayout) {
    // Has to agree with the two frames of the layout.
    maxPage_ = 2;
    keyFocus_.IsScrollListScrollLeftRight = true;  // they change the row's quantity
}

bool SubFormPurchaseListSub::Init() {
    // Rows and total are ready before the base sets up the form.
    CreatePurchaseList();
    return SubFormPurchaseList::Init();
}

void SubFormPurchaseListSub::CreatePurchaseList() {
    building_l_ = MapManager::GetInstance().GetShelfListSorted(S::CurrentMapId, true);
    // Drops registers that have no product set; this test removes no other kind of shelf. It has
    // to come before the rows are made, or row numbers would no longer match building_l_.
    std::erase_if(building_l_, [](const Building* b) { return b->IsRegister() && b->isNoProductSetShelf(); });
    rows_.clear();
    for (const Building* shelf : building_l_)
        rows_.push_back(RowOf(*shelf));
    UpdateTotal();
}

SubFormPurchaseList::Row SubFormPurchaseListSub::RowOf(const Building& shelf) {
    using quantities::CountText;
    // The report holds this year's months first and last year's second. The previous month is
    // normally month - 1 of this year, so month 5 compares with entry 4; in month 0 it is the last
    // entry of last year.
    const auto& [thisYear, lastYear] = shelf.report_month_sellCount;
    const int month = S::Month;
    // The quantity stays a number because the layout draws it with digit sprites; the other
    // figures are finished texts. enableArrow_ keeps its default until Draw sets it.
    return {.chipName_ = quantities::NameOf(shelf),
            .tempIconSebFrame_ = shelf.Model()->GetShelfTempSebFrame(),
            .purchaseNum_ = shelf.monthly_purchase_,
            .purchaseText_ = Zh_CN() ? Text(u"当前进货单价 ") : Text(u"@"),  // Not translated: it is Chinese
            .purchasePrice_ = YEN(shelf.GetPurchaseAverage()),
            .stock_ = CountText(shelf.monthly_restockLeft_),
            .totalDisplay_ = CountText(SumOf(shelf.stock)),
            .thisMonthSoldText_ = CountText(port::At(thisYear, month)),
            .lastMonthSoldText_ = CountText(month == 0 ? lastYear.back() : port::At(thisYear, month - 1))};
}

void SubFormPurchaseListSub::UpdateTotal() {
    // The total comes from the buildings, not from rows_, so a new quantity must be stored in its
    // building before this is called.
    totalPurchase_ = Comma(MapManager::GetInstance().GetTotalMonthlyPurchasePrice(S::CurrentMapId, true));
}

void SubFormPurchaseListSub::ChangePurchaseNum(int row, bool more) {
    // The row comes from the list's selection or is worked out from a key id, so it is checked
    // before it indexes both vectors.
    if (row < 0 || row >= std::ssize(rows_)) return;
    // The building is changed first and the row copies the outcome, so the row shows the quantity
    // as Step left it. There is no pending state to confirm or undo.
    quantities::Step(building_l_[row]->monthly_purchase_, more);
    rows_[row].purchaseNum_ = building_l_[row]->monthly_purchase_;
    UpdateTotal();
}

void SubFormPurchaseListSub::Draw(Graphics& g) {
    // Arrows that have scrolled out of the list take no touches.
    constexpr int kTolerance = 3;
    const ScrollList& list = GetList(layout::purchase_list::kList);
    // The scroll is taken as a distance and reduced to the part of a row that is cut off. With
    // rows 34 high, a scroll of 70 leaves 2, which still counts as whole, while 75 leaves 7. The
    // bool then adds 1, so the cut top row loses its arrows too. Rows below the visible ones keep
    // theirs.
    const bool topIsCut = std::abs(list.GetScroll()) % list.elementHeight > kTolerance;
    for (int row = 0; row < std::ssize(rows_); ++row)
        rows_[row].enableArrow_ = row >= list.GetTopContentsNum() + topIsCut;
    // The flags are set anew for each drawing, before the base draws, because the scroll position
    // may have moved since the last one.
    SubFormPurchaseList::Draw(g);
}

bool SubFormPurchaseListSub::OnClick(Key::ID keyId) {
    Trace(u"On click ", keyId);
    namespace table = layout::purchase_list;
    // On the button these keys turn the page; while it turns, the focus is about to come back there.
    const int focus = keyFocus_.RectFocus ? keyFocus_.GetFocusUId() : keyFocus_.FirstFocusUid;
    // Without this, left and right on the button would fall through to the branch below and change
    // the quantity of the selected row.
    if ((keyId == Key::LEFT || keyId == Key::RIGHT) && focus == table::kDoneButton) return false;
    const bool more = keyId == table::kMore || keyId == Key::RIGHT;
    if (more || keyId == table::kLess || keyId == Key::LEFT) {
        ChangePurchaseNum(GetList(table::kList).GetSelectId(), more);
        return false;  // the focus stays on the row
    }
    // Nothing is saved here, as each step has already been stored in its building.
    if (keyId == table::kDone) {
        AppData::PlaySe(SoundDefine::Decide);
        Pop(false);
    }
    SubFormPurchaseList::OnClick(keyId);
    return false;
}

bool SubFormPurchaseListSub::OnClick(CUSTOM_KEY_ID keyId) {
    Trace(u"On click(CUSTOM) ", static_cast<int>(keyId));
    // A row's less key is PURCHASE plus the row, and its more key is START_PLUS_OFFSET higher. For
    // row 3, PURCHASE + 3 means less and PURCHASE + 503 means more; subtracting the matching base
    // gives 3 both times. This works as long as PURCHASE plus the highest row stays below 500.
    const bool more = static_cast<int>(keyId) >= START_PLUS_OFFSET;
    const int first = static_cast<int>(CUSTOM_KEY_ID::PURCHASE) + (more ? START_PLUS_OFFSET : 0);
    ChangePurchaseNum(static_cast<int>(keyId) - first, more);
    return false;
}

bool SubFormPurchaseListSub::OnTouch(Key::ID keyId) {
    Trace(u"On Touch ", keyId);
    if (keyId != Key::SOFT1) return false;
    AppData::PlaySe(SoundDefine::ClickAndOpen);
    // The help opens on top of this form, which stays as it is underneath.
    Push(Make<SubFormHowToPurchaseSub>(SubFormHowToPurchaseSub::Type::Purchase));
    return false;
}

bool SubFormPurchaseListSub::OnTouch(CUSTOM_KEY_ID keyId) {
    // Only logged; the quantity is changed in the OnClick for custom keys.
    Trace(u"On Touch(CUSTOM) ", static_cast<int>(keyId));
    return false;
}

void SubFormPurchaseListSub::OnChangeSelectScrollList(int row) {
    Trace(u"OnChangeSelectScrollList ", row);
}

void SubFormPurchaseListSub::UpdatePage() {
    // Adds the sound; the frame itself is switched in OnChangedPage.
    AppData::PlaySe(SoundDefine::ChangePage);
    SubFormPurchaseList::UpdatePage();
}

}  // namespace game
