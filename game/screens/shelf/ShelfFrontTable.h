#pragma once

#include "game/screens/base/Screen.h"
#include "game/screens/shelf/ShelfFront.h"

namespace game::layout {

// clang-format off
/// How many special racks stand in each row of the shelf that is drawn by that element.
template <class S, short Shelf, short FirstY>
constexpr auto SpRackCounts() {
  return Repeat<3>([]<int Row>() { return Join(
    Image(485 + Row, {Shelf, LT, 4, Row == 0 ? FirstY : 50 * Row, 42, 14}, Icon::ICON_SPRACK).If(Var<&S::template HasSpRack<Row>>),
      Number(488 + Row, {485 + Row, LM, 15, 0}, NumSeb::NUM_6X8_B, LM, Var<&S::activateSpNum_, Row>).Prefix(u"p"));
  });
}
// clang-format on

}  // namespace game::layout
