/*
 * Plays a 90-frame scene of the crew leaving for a contest, then ends without input. There is no
 * state to fill, since texts and sprites are fixed in the tables. The event on frame 89 carries
 * the end flag that finishes the screen.
 */
#include "game/screens/area/SubFormNomination.h"

#include "game/screens/base/Screen.h"

namespace game::layout::nomination {

using S = SubFormNomination;
constexpr Pen kSpeech{9, kBlack, CB};

// clang-format off
constexpr Element kElements[] = {
  Pattern(17, kScreen, Win::TILE_BG01).Early(),
  Window(3, {2, LT, 0, 0, 240, 96}, Ev::NEW_NOMINATE).OwnSize(),
    Panel(10, {3, CT, 0, 3, 190, 30}, Win::NINE_SLICE_25),
      TextBox(5, {10, CM, 0, 0, 147, 20}, u"会場に移動中", {12, kWhite}),
    Sprite(7, {3, LT, 176, 49, 30, 30}, ComSeb::CHARA_CARRY_02).Every(3),
    Sprite(9, {3, LT, 174, 39, 36, 45}, ComSeb::END_CAMERA).Every(4),
    Sprite(8, {3, LT, 202, 41, 36, 45}, ComSeb::END_ACOUSTIC).Every(6),
    Sprite(11, {3, LT, 124, 84}, ComSeb::CHARA_CLERK1).Frame(2).Every(4).Hidden(),
      Balloon(16, {11, LT, 1, -30}, u"いってきます", kSpeech),
    Sprite(12, {3, LT, 189, 64, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(16),
    Sprite(19, {3, LT, 124, 84}, ComSeb::CHARA_CLERK1),
      Balloon(21, {19, LT, 1, -30}, u"いってきます", kSpeech),
  Box(15, kScreen, kBlack).Alpha(0),
};
// The clerk is two sprites at the same spot, 124, 84. At 74 the standing one, 19, is hidden for
// the remaining 16 frames and the moving one, 11, takes over, going 24 to the left by frame 90.
// Both have the same balloon, so the speech seems to continue. Box 15 turns black from 84 for 6
// frames, covering the screen just as the scene ends.
constexpr KeyFrame kKeys[] = {
  Hide(3, 0),
  Hide(19, 74, 16), Hold(11, 74), Ease(11, 75, 15).At(100, 84),
  Hold(15, 83), Ease(15, 84, 6).Alpha(255),
};
// clang-format on
constexpr MyFrameEvent kEvents[] = {{.frame = 89, .end = true}};
constexpr Layout kLayout = For<S>({.name = u"SubFormNomination",
                                   .elements = kElements,
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = 90,
                                   .right = SoftLabel::GO,
                                   .fadeOut = true,
                                   .finishStep = false});

}  // namespace game::layout::nomination

namespace game {

SubFormNomination::SubFormNomination() : SubFormEx(layout::nomination::kLayout) {}

}  // namespace game
