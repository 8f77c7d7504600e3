#include "game/screens/report/SubFormProductSalesRanking.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/report/Figures.h"
#include "game/state/CElapsedTime.h"

namespace game::layout::product_sales_ranking {

using S = SubFormProductSalesRanking;
constexpr Pen kCaption{11, kWhite, LM};
constexpr Color kLoss = Tone("red+1");  // a red that can be read on the dark window

// clang-format off
constexpr Element Plate(short uid, short rank) {
  return Image(uid, {3, LT, 16, short(29 + 29 * rank), 160, 28}, Ui::WINDOW_PRODUCTSALERANK);
}
constexpr Element Mark(short uid, short plate, short rank) {
  return Image(uid, {plate, LT, 1, 1, 27, 25}, Com::STAR_002).Part({short(27 * rank), 0, 27});
}
constexpr Element Digit(short uid, short mark, short rank) {
  return Image(uid, {mark, CM, 0, 1, 12, 14}, Num::NUM_10X12_O).Part({short(10 + 10 * rank), 0, 10});
}
template <int Rank>
constexpr Element Name(short uid, short plate) {
  return TextBox(uid, {plate, LM, 29, 0, 72, 22}, u"<0>", {9, kBlack, LM}).Args(Var<&S::productName_, Rank>);
}
template <int Rank>
constexpr Element Sales(short uid, short plate) {
  return TextBox(uid, {plate, RM, -4, 0, 53, 10}, u"<0>", {10, kHeadline, RM}).Args(Var<&S::productSales_, Rank>);
}

constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 190, 190}, Win::WINDOW_MONTHLY_REPORT, u"商品売上トップ3").OwnSize().Title(12, 0, 11),
    Plate(14, 0), Mark(19, 14, 0), Digit(29, 19, 0), Name<0>(34, 14), Sales<0>(39, 14),
    Plate(15, 1), Mark(21, 15, 1), Digit(31, 21, 1), Name<1>(36, 15), Sales<1>(41, 15),
    Plate(16, 2), Mark(17, 16, 2), Digit(27, 17, 2), Name<2>(32, 16), Sales<2>(37, 16),
    TextBox(6, {3, LT, 21, 121, 54, 11}, u"売上", kCaption),
    TextBox(8, {3, LT, 21, 135, 54, 11}, u"経費", kCaption),
    Box(11, {3, LT, 22, 149, 147, 2}, Tone("teal+1")).Alpha(144),
    TextBox(24, {3, LT, 76, 120, 94, 12}, u"<0>", {12, kWhite, RM}).Args(Var<&S::sales_>),
    TextBox(26, {3, LT, 76, 135, 94, 12}, u"<0>", {12, kLoss, RM}).Args(Var<&S::expense_>),
    Group(42, {3, LT, 15, 151, 160, 19}).Clip().If(Var<&S::showProfit_>),
      TextBox(4, {42, LM, 6, 0, 54, 11}, u"合計", kCaption),
      TextBox(22, {42, RM, -5, 0, 94, 12}, u"<0>", {12, kWhite, RM}).Args(Var<&S::profit_>).Tint(Var<&S::profitColor_>),
    Panel(43, {3, LB, 127, -188, 83, 30}, Win::NINE_SLICE_00).Lying(150, -184),
      TextBox(45, {43, CT, 0, 4, 76, 10}, u"本日の来客は", {10, kBlack, CT}),
      TextBox(46, {43, CB, 0, -4, 76, 10}, u"<0>人でした", {10, kBlack, CB}).Args(Var<&S::monthlyNumCome_>).NoCommas(),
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
    const auto sales = [&](const ProductData* product) { return product->monthly_sales_.at(month); };
    std::vector<const ProductData*> sold;
    for (const ProductData& product : Data::productData) {
        if (sales(&product) > 0) sold.push_back(&product);
    }
    std::ranges::stable_sort(sold, std::greater(), sales);
    for (std::size_t rank = 0; rank < productName_.size(); ++rank) {
        const bool isTaken = rank < sold.size() && sold[rank]->monthly_sell_count_[month] > 0;
        productName_[rank] = isTaken ? LT(sold[rank]->name_) : Text(u"---");
        productSales_[rank] = isTaken ? YEN(sales(sold[rank])) : Text(u"---");
    }

    const MonthFigures figures = MiddleWindowManager::GetInstance().GetFigures();
    sales_ = YEN(figures.sales);
    expense_ = YEN(figures.expenses);
    profit_ = YEN(figures.Profit());
    if (figures.Profit() < 0) profitColor_ = layout::product_sales_ranking::kLoss;
    monthlyNumCome_ = PlayerData::GetInstance().GetCustomerComeNum(S::Month, -1);
}

}  // namespace game
