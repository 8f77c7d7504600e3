#include "game/screens/awards/SubFormSalesEvent.h"

#include "game/screens/base/Screen.h"

namespace game::layout::sales_event {

constexpr ListStyle kAwards{.rows = 3, .cellW = 200, .cellH = 19, .count = 30};

// clang-format off
constexpr Element kElements[] = {
  Box(4, kScreen, kDark).Early(),
  Image(19, kScreen, Win::WINDOW_CURTAIN_02).Early(),
  Window(3, {2, LT, 0, 0, 220, 110}, Win::NINE_SLICE_03B, u"本日の授賞式").Title(12, 0, 10).Plain(),
    Box(5, {3, CM, 0, -7, 208, 58}, kWhite).Lines(Tone("brown-1")),
      Box(11, {5, CT, 0, 38, 204, 1}, kLine),
      Box(10, {5, CT, 0, 19, 204, 1}, kLine),
      List(8, {5, LT, 0, 0}, kAwards),
        Sprite(9, {8, LT, 4, 2, 14, 14}, IconSeb::ACHIEVEMENT_SMALL).Frame(3),
        TextBox(12, {8, CM, 5, 0, 170, 12}, u"0"),
    Panel(15, {3, CT, -14, 80, 179, 22}, Win::NINE_SLICE_00),
      Sprite(16, {15, RM, 13, 0, 14, 14}, WinSeb::WINDOW_TALK_01).Frame(1),
      TextBox(18, {15, CM, 0, 0, 171, 12}, u"0"),
    Group(17, {3, LT, 186, 78, 34, 27}).Clip(),
      Sprite(14, {17, LT, -4, -2, 40, 40}, ComSeb::MC_000),
};
// clang-format on
constexpr Layout kLayout = For<SubFormSalesEvent>(
    {.name = u"SubFormSalesEvent", .elements = kElements, .fadeIn = true, .fadeOut = true});

}  // namespace game::layout::sales_event

namespace game {

SubFormSalesEvent::SubFormSalesEvent() : SubFormEx(layout::sales_event::kLayout) {}

}  // namespace game
