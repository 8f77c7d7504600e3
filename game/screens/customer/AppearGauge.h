#pragma once

#include "game/screens/base/Screen.h"
#include "game/screens/customer/CustomerLooks.h"

namespace game::layout {

// clang-format off
/// The panel of the bars for each time of day, with uids from Uid to Uid + 11. The layout class S has
/// timeAppearRate_ and OnDrawAppearGauge.
template <class S, short Uid>
constexpr auto AppearGauge(const Place& place, short alpha) {
  return Join(
    Box(Uid, place, kWhite).Lines(Color(115, 140, 175)).Alpha(alpha),
    Hook(Uid + 1, {Uid, LT, 7, 2, 10, 17}, Call<&S::OnDrawAppearGauge>),
    Repeat<CustomerChances::kTimeZones>([]<int Zone>() { return Join(
      Sprite(Uid + 2 + Zone, {Uid, LT, 15 + 17 * Zone, 39, 12, 12}, IconSeb::ICON_TIME).Frame(Zone),
      TextBox(Uid + 7 + Zone, {Uid, LT, 2 + 17 * Zone, 13, 20, 10}, u"<0>", {7, Color(247, 247, 247)}).Outline(kBlack).Args(Var<&S::timeAppearRate_, Zone>));
    }));
}
// clang-format on

}  // namespace game::layout
