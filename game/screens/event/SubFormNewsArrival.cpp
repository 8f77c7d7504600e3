/*
 * Announces a new issue with a short animation and a jingle, then offers a button to go on. It is
 * all layout data: the keys move the elements over 60 frames, and the last frame brings both the
 * button and the END event.
 */
#include "game/screens/event/SubFormNewsArrival.h"

#include "game/screens/base/Screen.h"

namespace game::layout::news_arrival {

using S = SubFormNewsArrival;

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 232, 136}, Win::NINE_SLICE_15B),
    Image(4, {3, CM, 0, -15, 218, 96}, Ev::CHIP_BG_SINNBUN),
      Sprite(9, {4, LT, 85, 60, 36, 32}, WinSeb::TARVEXKEN_01).Every(4),
      Box(10, {4, LT, 0, 0, 218, 96}, kWhite).Hidden(),
      Panel(8, {4, CT, 0, 2, 210, 30}, Win::NINE_SLICE_10),
      TextBox(5, {4, CT, 0, 4, 209, 25}, u"コンビニ通信 最新号が届きました").Space(2),
      Panel(6, {4, CB, 0, 31, 134, 28}, Win::NINE_SLICE_08).Button(Key::_0, {200, 200, 200, 200}).NoPress().Hidden(),
        Label(7, {6, CM}, u"読む"),
};
// The white box fades out while the sprite drives in from x 104 to 85. The headline panel then
// widens from 114 to its own 210, and its text waits until that is done.
constexpr KeyFrame kKeys[] = {
  Hold(9, 0).At(104, 60), Ease(9, 1, 24),
  Hold(10, 0), Ease(10, 1, 15).Alpha(0),
  Hide(8, 0, 19), Hold(8, 19).Size(114, 30), Ease(8, 20, 20),
  Hide(5, 0, 40),
  Hold(6, 59),
};
// clang-format on
constexpr MyFrameEvent kEvents[] = {{59, S::END}};
constexpr Layout kLayout = For<S>({.name = u"SubFormNewsArrival",
                                   .elements = kElements,
                                   .jingle = {SoundDefine::JingleNews},
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = 60,
                                   .firstFocus = 6});

}  // namespace game::layout::news_arrival

namespace game {

SubFormNewsArrival::SubFormNewsArrival() : SubFormEx(layout::news_arrival::kLayout) {}

}  // namespace game
