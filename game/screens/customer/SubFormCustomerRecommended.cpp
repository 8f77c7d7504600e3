/*
 * Lays out a fixed form for choosing a product to recommend: a question, a scrolling grid and four
 * labels below it. No element is bound to a member, so the texts stay as they are written here,
 * and the constructor only hands the layout to the base form.
 */
#include "game/screens/customer/SubFormCustomerRecommended.h"

#include "game/screens/base/Screen.h"

namespace game::layout::customer_recommended {

constexpr Pen kLeft{12, kBlack, LM};
// The count is given outright because no rows are bound to the list. Thirty products in two
// columns make 15 lines, of which four show at once.
constexpr ListStyle kProducts{.columns = 2, .rows = 4, .cellW = 110, .cellH = 34, .count = 30, .barGap = 2};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 217}, Kit::WINDOW_BASE, u"0"),
    TextBox(4, {3, CT, 0, 27, 220, 14}, u"どの商品をオススメしますか"),
    List(5, {3, CT, -3, 44}, kProducts),
      Sprite(6, {5, LT, 0, 0, 46, 34}, ComSeb::WINDOW_PRODUCT_06),
        Sprite(7, {6, LT, 2, 4, 38, 24}, ProductSeb::PRODUCTIMG),
      Label(15, {5, RB, -2, -10}, u"0", {12, kBlack, RM}),
      Label(17, {5, LT, 46, 9}, u"0", kLeft),
    Label(8, {3, LT, 18, 189}, u"0 0", kLeft),
    Label(10, {3, LT, 126, 189}, u"0 0", kLeft),
    Label(12, {3, LT, 18, 203}, u"0 0", kLeft),
    Label(14, {3, LT, 126, 203}, u"0 0", kLeft),
};
// clang-format on
constexpr Layout kLayout = For<SubFormCustomerRecommended>(
    {.name = u"SubFormCustomerRecommended", .elements = kElements, .backSound = -1});

}  // namespace game::layout::customer_recommended

namespace game {

SubFormCustomerRecommended::SubFormCustomerRecommended() : SubFormEx(layout::customer_recommended::kLayout) {}

}  // namespace game
