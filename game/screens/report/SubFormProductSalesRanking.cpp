/*
 * Lists the three products with the highest sales of the month above the total sales, expenses and
 * profit. The constructor does all the reading, so the panel shows the figures as they stood when
 * it was made. The layout binds to the texts by rank, counted from 0. The profit row stays hidden
 * until SetShowProfit turns it on.
 */
#include "game/screens/report/SubFormProductSalesRanking.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/report/Figures.h"
#include "game/state/CElapsedTime.h"

namespace game::layout::product_sales_ranking {

using S = SubFormProductSalesRanking;
constexpr Pen kCaption{11, kWhite, LM};

// clang-format off
constexpr Element Plate(short uid, short y) {
  return Image(uid, {3, LT, 16, y, 160, 28}, Ui::WINDOW_PRODUCTSALERANK);
}
// The picture is a strip of marks 27 wide, cut by a rank from 0: rank 2 starts at 54. Digit cuts
// by the digit itself, so the row of rank 2 passes 3 there.
constexpr Element Mark(short uid, short x, short y, short rank) {
  return Image(uid, {14, LT, x, y, 27, 25}, Com::STAR_002).Part({short(27 * rank), 0, 27});
}
constexpr Element Digit(short uid, short x, short y, short digit) {
  return Image(uid, {14, LT, x, y, 12, 14}, Num::NUM_10X12_O).Part({short(10 * digit), 0, 10});
}
/// With room for a second line, as products have longer names in translation.
template <int Rank>
constexpr Element Name(short uid, short y) {
  // The box is 12 higher than that of Sales and starts 6 above it, which keeps both on one centre
  // line. For y = 7 it spans 1 to 23 and the sales 7 to 17, both centred on 12.
  return TextBox(uid, {14, LT, 29, short(y - 6), 70, 22}, u"<0>", {9, kBlack, LM}).Args(Var<&S::productName_, Rank>);
}
template <int Rank>
constexpr Element Sales(short uid, short x, short y) {
  return TextBox(uid, {14, LT, x, y, 55, 10}, u"<0>", {10, {0, 90, 154}, RM}).Args(Var<&S::productSales_, Rank>);
}

// All three rows hang on plate 14, also those that lie over the other plates. A y of 59 in it is
// 29 + 59 = 88 in the window, just inside plate 16, which starts at 87. Moving plate 14 therefore
// moves all the texts.
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 190, 190}, Win::WINDOW_MONTHLY_REPORT, u"商品売上トップ3").OwnSize().Title(12, 0, 11),
    Plate(16, 87), Plate(15, 58),
    TextBox(6, {3, LT, 21, 121, 40, 11}, u"売上", kCaption),
    TextBox(8, {3, LT, 21, 135, 40, 11}, u"経費", kCaption),
    Box(11, {3, LT, 22, 149, 147, 2}, {129, 227, 255}).Alpha(144),
    Plate(14, 29),
      Mark(19, 1, 1, 0), Mark(17, 0, 59, 2), Mark(21, 0, 30, 1),
      Digit(27, 8, 66, 3), Digit(29, 7, 7, 1), Digit(31, 8, 37, 2),
      Name<2>(32, 66), Name<0>(34, 7), Name<1>(36, 36),
      Sales<2>(37, 101, 66), Sales<0>(39, 102, 7), Sales<1>(41, 102, 36),
    TextBox(24, {3, LT, 70, 120, 100, 12}, u"<0>", {12, kWhite, RM}).Args(Var<&S::sales_>),
    TextBox(26, {3, LT, 70, 135, 100, 12}, u"<0>", {12, kRed, RM}).Args(Var<&S::expense_>),
    Group(42, {3, LT, 15, 149, 160, 19}).Clip().If(Var<&S::showProfit_>),
      TextBox(4, {42, LM, 6, 0, 40, 11}, u"合計", kCaption),
      TextBox(22, {42, CM, 24, 0, 100, 12}, u"<0>", {12, kWhite, RT}).Args(Var<&S::profit_>).Tint(Var<&S::profitColor_>),
    Panel(43, {3, LB, 127, -188, 83, 30}, Win::NINE_SLICE_00).Lying(150, -184),
      TextBox(45, {43, CT, 0, 4, 80, 10}, u"本日の来客は", {10, kBlack, CT}),
      TextBox(46, {43, CB, 0, -4, 80, 10}, u"<0>人でした", {10, kBlack, CB}).Args(Var<&S::monthlyNumCome_>).NoCommas(),
      Group(47, {43, LB, 38, 10, 15, 12}).Clip(),
        Sprite(44, {47, LT, 7, -1, 14, 14}, WinSeb::WINDOW_TALK_01),
    Group(48, {3, LT, 149, -4, 26, 25}).Clip(),
      Sprite(49, {48, LB, 0, 8, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(15),
};
// clang-format on
constexpr Layout kLayout =
    For<S>({.name = u"SubFormProductSalesRanking", .elements = kElements, .blur = false, .subForm = false});

}  // namespace game::layout::product_sales_ranking

namespace game {

SubFormProductSalesRanking::SubFormProductSalesRanking()
    : SubFormEx(layout::product_sales_ranking::kLayout) {}

SubFormProductSalesRankingSub::SubFormProductSalesRankingSub() {
    const int month = CElapsedTime::GetMonth();
    // Takes a pointer, so that it serves both as the filter below and as the key of the sort.
    const auto sales = [&](const ProductData* product) { return product->monthly_sales_.at(month); };
    std::vector<const ProductData*> sold;
    for (const ProductData& product : Data::productData) {
        if (sales(&product) > 0) sold.push_back(&product);
    }
    // Highest first. Being stable, it leaves products with equal sales in the order of
    // Data::productData.
    std::ranges::stable_sort(sold, std::greater(), sales);
    for (std::size_t rank = 0; rank < productName_.size(); ++rank) {
        // The size is tested first, as fewer than three products may have sold: with two, rank 2
        // is never looked up and shows dashes. A count above 0 is needed as well as sales.
        const bool isTaken = rank < sold.size() && sold[rank]->monthly_sell_count_[month] > 0;
        productName_[rank] = isTaken ? LT(sold[rank]->name_) : Text(u"---");
        productSales_[rank] = isTaken ? YEN(sales(sold[rank])) : Text(u"---");
    }

    const MonthFigures figures = MiddleWindowManager::GetInstance().GetFigures();
    sales_ = YEN(figures.sales);
    expense_ = YEN(figures.expenses);
    profit_ = YEN(figures.Profit());
    // A profit of exactly 0 keeps the white of the default.
    if (figures.Profit() < 0) profitColor_ = layout::kRed;
    monthlyNumCome_ = PlayerData::GetInstance().GetCustomerComeNum(S::Month, -1);
}

}  // namespace game
