#pragma once

#include "game/screens/base/Screen.h"
#include "game/screens/shelf/ShelfFront.h"

namespace game::layout {

// clang-format off
/// In each cell of the layout class S's list of slots: what is sold there.
template <class S>
constexpr auto ShelfSlotLines() {
  return Join(
    Box(590, {S::kSlotList, LT, 1, 12, 28, 28}, Tone("lime+1")).Alpha(136).If(Var<&S::IsChosenSlot>),
    Sprite(382, {S::kSlotList, LT, 1, 22, 28, 18}, ProductSeb::MEDIUM).Frame(Var<&ShelfSlot::img_>),
    TextBox(484, {S::kSlotList, LT, 2, 41, 26, 8}, u"<0>", {7}).Fill(Tone("white")).Args(Var<&ShelfSlot::income_>).If(Var<&ShelfSlot::IsFilled>),
    Number(555, {S::kSlotList, LT, 28, 17}, NumSeb::NUM_6X8_B, RM, Var<&ShelfSlot::stock_>).Gap(-1).If(Var<&ShelfSlot::IsFilled>));
}
/// How many special racks stand in each row of the shelf that is drawn by that element.
template <class S, short Shelf>
constexpr auto SpRackCounts() {
  return Repeat<3>([]<int Row>() { return Join(
    Image(485 + Row, {Shelf, LT, 4, 50 * Row + 1, 32, 14}, Icon::ICON_SPRACK_COUNT).If(Var<&S::template HasSpRack<Row>>),
      Number(488 + Row, {485 + Row, LM, 15, 0}, NumSeb::NUM_6X8_B, LM, Var<&S::activateSpNum_, Row>).Prefix(u"p"));
  });
}
// clang-format on

}  // namespace game::layout
