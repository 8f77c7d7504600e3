/*
 * Describes an awards window with a curtain behind it, a three-row list and a talk panel below,
 * and hands that description to the form base. No element is bound to a field, so the texts stay
 * as written in the table.
 */
#include "game/screens/awards/SubFormSalesEvent.h"

#include "game/screens/base/Screen.h"

namespace game::layout::sales_event {

constexpr Color kSeparator{222, 222, 222};
// Three rows of 19 make 57, which fits the white box of 58, and the separators at 19 and 38 lie on
// the row borders. A change of cellH has to move them too.
constexpr ListStyle kAwards{.rows = 3, .cellW = 208, .cellH = 19, .count = 30};

// clang-format off
constexpr Element kElements[] = {
  Box(4, kScreen, kDark).Early(),
  Image(19, kScreen, Win::WINDOW_CURTAIN_02).Early(),
  Window(3, {2, LT, 0, 0, 220, 110}, Win::NINE_SLICE_03B, u"本日の授賞式").Title(12, 0, 10).Plain(),
    Box(5, {3, CM, 0, -7, 208, 58}, kWhite).Lines({77, 62, 45}),
      Box(11, {5, CT, 0, 38, 204, 1}, kSeparator),
      Box(10, {5, CT, 0, 19, 204, 1}, kSeparator),
      List(8, {5, LT, 0, 0}, kAwards),
        Sprite(9, {8, LT, 6, 3, 14, 14}, IconSeb::ACHIEVEMENT_SMALL).Frame(3),
        TextBox(12, {8, CM, 5, 0, 170, 12}, u"0"),
    Panel(15, {3, CT, 0, 78, 207, 22}, Win::NINE_SLICE_00),
      Sprite(16, {15, LT, 186, 19, 14, 14}, WinSeb::WINDOW_TALK_01).Frame(1),
      TextBox(18, {15, CM, 2, 0, 179, 12}, u"0"),
    Group(17, {3, LT, 190, 80, 34, 27}).Clip(),
      Sprite(14, {17, LT, 2, 13, 40, 40}, ComSeb::MC_000),
};
// clang-format on
constexpr Layout kLayout = For<SubFormSalesEvent>(
    {.name = u"SubFormSalesEvent", .elements = kElements, .fadeIn = true, .fadeOut = true});

}  // namespace game::layout::sales_event

namespace game {

SubFormSalesEvent::SubFormSalesEvent() : SubFormEx(layout::sales_event::kLayout) {}

}  // namespace game
