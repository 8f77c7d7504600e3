/*
 * Lays out the purchase page for one of the peddler's goods: icon, name, price, number owned,
 * explanation and total, with a popup once the purchase is done. The texts are bound to members of
 * SubFormPeddlerConfirm, so a change there shows without touching the layout. showPopup_ decides
 * between two states: while it is false the buy button answers as USER1, and while it is true the
 * button is gone and the popup answers as USER2. The side arrows depend on showArrow_ alone.
 */
#include "game/screens/event/SubFormPeddlerConfirm.h"

#include "game/screens/base/Screen.h"

namespace game::layout::peddler_confirm {

using S = SubFormPeddlerConfirm;
// Captions use the left pen and values mostly the right one, so numbers of different length end at
// the same edge. Caption and value share a y: 7 for the price, 24 for the number owned and 41 for
// the quantity, which is fixed at one.
constexpr Pen kLeft{12, kBlack, LM}, kRight{12, kBlack, RM};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 234, 180}, Win::WINDOW_NINE_SLICE_00, u"購入"),
    Arrows(3, 82, 13, {10, 10, 10, 10}, Win::NINE_SLICE_12),
    Panel(33, {3, LT, 8, 34, 219, 109}, Win::NINE_SLICE_00),
      TextBox(20, {33, LT, 92, 41, 65, 12}, u"販売数", kLeft),
      TextBox(41, {33, RT, -13, 41, 45, 12}, u"1個", kRight),
      Image(25, {33, LT, 67, 13, 32, 32}, Icon::ICO32X32_STAR_A),
      Panel(35, {33, LT, 7, 83, 205, 18}, Win::NINE_SLICE_03),
        TextBox(17, {35, LT, 8, 3, 46, 12}, u"合計　:", {12, {244, 244, 244}, LM}).Outline(kDark),
        TextBox(18, {35, LT, 70, 3, 130, 12}, u"<0>", {12, kWhite, RM}).Args(Var<&S::totalPrizeText_>).Outline(kDark),
      Panel(5, {33, LT, 7, 6, 63, 53}, Win::NINE_SLICE_02B),
        TextBox(16, {5, LT, 1, 42, 61, 11}, u"<0>", {10, kDark}).Args(Var<&S::itemName_>),
        Sprite(63, {5, CM, 0, -4, 14, 14}, IconSeb::ITEM_ICON).Scale(250).Frame(Var<&S::itemSebFrame_>),
      TextBox(62, {33, LT, 92, 7, 65, 12}, u"値段", kLeft),
      TextBox(40, {33, RT, -13, 7, 45, 12}, u"<0>", {12, kDark, RM}).Args(Var<&S::storePrizeText_>),
      Sprite(69, {33, LT, 76, 5, 14, 14}, IconSeb::REGI_ICON).Frame(2),
      TextBox(66, {33, LM, 10, 19, 200, 12}, u"<0>").Args(Var<&S::explain_>),
      Box(73, {33, CT, 0, 63, 210, 1}, {212, 215, 229}),
      TextBox(86, {33, LT, 92, 24, 65, 12}, u"所持数", kLeft),
      TextBox(88, {33, RT, -13, 24, 45, 12}, u"<0>個", kRight).Args(Var<&S::haveNum_>).NoCommas(),
      Sprite(90, {33, LT, 76, 39, 14, 14}, IconSeb::REGI_ICON).Frame(18),
    Sprite(24, {3, CM, 1, 70, 86, 24}, UiSeb::BUTTON08).Button(Key::USER1, {10, 5, 10, 5}).If(!Var<&S::showPopup_>),
      TextBox(12, {24, CM, 0, 0, 75, 12}, u"購入", {12, {62, 62, 62}}),
    Panel(49, {3, CM, 0, 0, 172, 86}, Win::NINE_SLICE_20).If(Var<&S::showPopup_>).Button(Key::USER2, {60, 60, 60, 60})
        .X(Var<&S::popupPosX_>).Y(Var<&S::popupPosY_>).Mode(Fade).Alpha(Var<&S::popupAlpha_>),
      Box(91, {49, CT, 0, 26, 140, 1}, {222, 222, 222}).AlphaOf(49),
      TextBox(53, {49, CT, 19, 52, 88, 10}, u"<0>", {10}).Args(Var<&S::popupProcess_>).AlphaOf(49),
      Label(54, {49, CT, -1, 19}, u"購入完了", {12, kHeadline}).AlphaOf(49),
      Sprite(64, {49, CM, -18, -2, 14, 14}, IconSeb::ITEM_ICON).Frame(Var<&S::itemSebFrame_>).AlphaOf(49),
      TextBox(92, {49, LT, 80, 35, 70, 12}, u"<0>", {12, kBlack, LT}).Args(Var<&S::itemName_>).AlphaOf(49),
      Image(83, {49, LT, 24, 44, 40, 40}, Com::CL_GYOUSYOU).Flip().Mode(Fade).AlphaOf(49),
        Balloon(52, {83, CT, -7, 2}, u"まいど").Typed().AlphaOf(49),
    Sprite(82, {3, LT, 36, 14, 14, 27}, ComSeb::ARW_BASE_L).Every(1).If(Var<&S::showArrow_>),
    Sprite(81, {3, RT, -9, 14, 14, 27}, ComSeb::ARW_BASE_R).Every(1).If(Var<&S::showArrow_>),
};
// clang-format on
constexpr Layout kLayout = For<S>(
    {.name = u"SubFormPeddlerConfirm", .elements = kElements, .pageLeft = Key::_8, .pageRight = Key::_9});

}  // namespace game::layout::peddler_confirm

namespace game {

// The popup's place and opacity come from popupPosX_, popupPosY_ and popupAlpha_. Its parts follow
// the opacity of panel 49 through AlphaOf(49), and a new part needs the same to fade along with
// it.
SubFormPeddlerConfirm::SubFormPeddlerConfirm() : SubFormEx(layout::peddler_confirm::kLayout) {}

}  // namespace game
