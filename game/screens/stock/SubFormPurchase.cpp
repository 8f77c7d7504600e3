/*
 * Shows one shelf per page and edits the quantity its back stock is filled up to. OnChangedPage
 * picks the building and UpdateShelfData copies its figures into the texts. The arrows change only
 * currentMonthlyPurchase_; the confirm button writes it to the building, and a page change before
 * that drops it. On closing, the result tells which shelf was shown last.
 */
#include "game/screens/stock/SubFormPurchase.h"

#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "game/screens/stock/Quantities.h"
#include "game/state/Helpers.h"

namespace game::layout::purchase {

using S = SubFormPurchase;
constexpr Key::ID kMore = Key::USER1, kLess = Key::USER2, kConfirm = Key::USER3;
constexpr Pen kCaption{12, kSky, LM}, kValue{12, kBlack, RM};
constexpr Edges kAround{60, 20, 60, 10};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 221}, Kit::WINDOW_BASE03),
    TextBox(50, {3, CB, 0, -11, 203, 21}, u"入荷したい数に変更しましょう").If(!Var<&S::showButton_>),
    Panel(36, {3, CB, 0, -40, 224, 55}, Win::NINE_SLICE_02),
      TextBox(15, {36, CT, 0, 4, 156, 23}, u"在庫 <0>になるまで入荷").Args(Var<&S::monthlyPurchase_>),
      Sprite(17, {36, RT, -3, 1, 30, 30}, UiSeb::BUTTON_LARGE).Frame(1).Button(kMore, kAround, Key::KEYENTER),
      Sprite(16, {36, LT, 3, 1, 30, 30}, UiSeb::BUTTON_LARGE).Button(kLess, kAround, Key::KEYENTER),
    Panel(4, {3, CT, 0, 3, 224, 122}, Win::NINE_SLICE_00),
      Panel(6, {4, CT, 0, 16, 185, 84}, Win::NINE_SLICE_02),
        Group(10, {6, CT, 0, 44, 156, 18}),
          TextBox(8, {10, LM, 0, 0, 90, 12}, u"現在の売上数", {12, kSky, LT}),
          TextBox(11, {10, RM, 0, 0, 60, 12}, u"<0>", kValue).Args(Var<&S::soldText_>),
        Group(12, {6, CT, 0, 62, 156, 19}),
          TextBox(9, {12, LM, 0, 0, 90, 12}, u"入荷時の単価", kCaption),
          TextBox(13, {12, RM, 0, 0, 60, 12}, u"1個x<0>", kValue).Args(Var<&S::averagePurchase_>),
        Group(52, {6, CT, 0, 26, 156, 18}),
          TextBox(54, {52, LM, 0, 0, 90, 12}, u"現在の在庫", {12, kSky, LT}),
          TextBox(56, {52, RM, 0, 0, 60, 12}, u"<0>", kValue).Args(Var<&S::stock_>),
        Box(57, {6, CT, 0, 2, 181, 23}, {255, 217, 138}).Draw(Call<&S::OnDrawSellingProduct>),
      TextBox(23, {4, RM, -7, -52, 96, 16}, u"陳列 <0>ずつ", kValue).Args(Var<&S::stockMax_>),
      TextBox(32, {4, RM, -110, -52, 106, 16}, u"<0>", {12, kBlack, LM}).Args(Var<&S::shelfName_>),
      Balloon(33, {4, CB, 90, -12}, u"深夜0時に届きます", {9, kBlue, RM}),
      Sprite(34, {4, LT, 194, 91, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(6),
    Panel(14, {3, CB, 0, -3, 113, 36}, Win::BUTTON_03).If(Var<&S::showButton_>).Button(kConfirm, {60, 5, 60, 20}).HideFocus().Opening(),
      Label(49, {14, CM}, u"確定"),
    TextBox(28, {3, LM, 25, 57, 74, 19}, u"最大入荷時", kCaption),
    TextBox(30, {3, RM, -20, 57, 119, 20}, u"<0>", kValue).Args(Var<&S::monthlyPurchaseCost_>),
    Arrows(3, 84, 56, {60, 40, 60, 10}),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormPurchase",
                                   .elements = kElements,
                                   .pageLeft = Key::_8,
                                   .pageRight = Key::_9,
                                   .firstFocus = 17});

}  // namespace game::layout::purchase

namespace game {

SubFormPurchase::SubFormPurchase() : SubFormEx(layout::purchase::kLayout) {}

SubFormPurchaseSub::SubFormPurchaseSub(int listIndex, std::vector<Building*> shelf_l)
    : shelf_l_(std::move(shelf_l)) {
    // The form opens on the shelf at listIndex. The count is taken from the member, because the
    // parameter has already been moved from.
    pageNum_ = listIndex;
    maxPage_ = std::ssize(shelf_l_);
}

bool SubFormPurchaseSub::Init() {
    SubFormPurchase::Init();
    // OnChangedPage is the one place that sets building_, so the base Init has to run first. If it
    // is still null, the list was empty or the index out of range, and there is no shelf to show.
    if (!building_) RequestEnd();
    return true;
}

void SubFormPurchaseSub::UpdatePage() {
    AppData::PlaySe(SoundDefine::ChangePage);
    SubFormPurchase::UpdatePage();
}

void SubFormPurchaseSub::OnChangedPage(int page) {
    if (page < 0 || page >= maxPage_) return;
    building_ = shelf_l_[page];
    UpdateShelfData();
}

// Needs building_ to be set. It also resets the quantity being edited to the stored one and hides
// the confirm button, so a call discards an unconfirmed change.
void SubFormPurchaseSub::UpdateShelfData() {
    using quantities::CountText;
    shelfName_ = quantities::NameOf(*building_);
    stockMax_ = CountText(building_->GetMaxStock());
    stock_ = CountText(building_->monthly_restockLeft_);
    // Entry 0 of the report is the current year, indexed by month.
    soldText_ = CountText(port::At(building_->report_month_sellCount[0], S::Month()));
    averagePurchase_ = CostOf(1);
    currentMonthlyPurchase_ = building_->monthly_purchase_;
    monthlyPurchase_ = CountText(currentMonthlyPurchase_);
    monthlyPurchaseCost_ = CostOf(currentMonthlyPurchase_);
    showButton_ = false;
}

Text SubFormPurchaseSub::CostOf(int units) const {
    // Widened before multiplying, since a product such as 30000 * 100000 = 3000000000 is more than
    // a 32-bit int holds.
    return YEN(std::int64_t{building_->GetPurchaseAverage()} * units);
}

void SubFormPurchaseSub::UpdateMonthlyPurchaseNum() {
    // The quantity is stored before the refresh, which reads it back from the building; the other
    // way round, the refresh would restore the old quantity and the change would be lost.
    building_->monthly_purchase_ = currentMonthlyPurchase_;
    UpdateShelfData();
}

bool SubFormPurchaseSub::OnClick(Key::ID keyId) {
    Trace(u"Onclick ", keyId);
    namespace keys = layout::purchase;
    if (keyId == keys::kMore || keyId == keys::kLess) {
        quantities::Step(currentMonthlyPurchase_, keyId == keys::kMore);
        monthlyPurchase_ = quantities::CountText(currentMonthlyPurchase_);
        // Shows the cost of the stored quantity and of the edited one. At 200 a unit, going from 5
        // to 10 shows 1000 and then 2000. The building still holds the old quantity here, which is
        // also what the button's visibility is compared with.
        monthlyPurchaseCost_ =
            Concat(CostOf(building_->monthly_purchase_), u" > ", CostOf(currentMonthlyPurchase_));
        showButton_ = currentMonthlyPurchase_ != building_->monthly_purchase_;
    } else if (keyId == keys::kConfirm) {
        UpdateMonthlyPurchaseNum();
        AppData::PlaySe(SoundDefine::Decide);
    }
    SubFormPurchase::OnClick(keyId);
    return false;
}

void SubFormPurchaseSub::OnFinish() {
    // The third shelf, page 2, gives 1002. Without a shelf the result is left as it was.
    if (building_) result_ = kFirstResult + pageNum_;
}

void SubFormPurchaseSub::OnDrawSellingProduct(const OnDrawData& plate) {
    using Goods = Res::RESPRODUCT_SEB;
    constexpr int kWidest = 21, kCrowded = 15;
    // An empty list has to leave here, as the width is divided by the count below.
    if (!building_ || building_->sellProductId.empty()) return;
    const int count = std::ssize(building_->sellProductId);
    // On a plate 181 wide, 5 products get min(21, 175 / 5) = 21 pixels each and 10 get 17, both
    // with the small pictures; 11 get 15, which is no longer above kCrowded, so the tiny ones are
    // used.
    const int step = std::min(kWidest, (plate.width_ - 6) / count);
    const auto [sheet, width] = step > kCrowded ? std::pair(Goods::SMALL, 24) : std::pair(Goods::TINY, 16);
    // Centres the whole row: 5 products of 21 on a width of 181 start (181 - 105) / 2 = 38 pixels
    // in. A picture can be wider than its step; the offset is then negative and neighbours overlap
    // evenly.
    int x = plate.x_ + (plate.width_ - count * step) / 2;
    for (const int id : building_->sellProductId) {
        const ProductData* product = Data::productData.Find(id);
        Res::GetSeb(sheet)->Draw(plate.g_, x + (step - width) / 2, plate.y_ + plate.height_ - step + 2,
                                 product ? product->img_ : 0);
        // An id without product data is drawn with picture 0 and still takes its place, which
        // keeps the row centred.
        x += step;
    }
}

}  // namespace game
