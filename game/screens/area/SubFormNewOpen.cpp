/*
 * Celebrates the opening of a store with its front, confetti and its name. The constructor takes
 * the store's name and the picture frame belonging to the current map, so that map has to be set
 * before the notice is created. The layout reads both fields, and a 90-frame timeline brings the
 * ribbon and texts in one after another.
 */
#include "game/screens/area/SubFormNewOpen.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"

namespace game::layout::new_open {

using S = SubFormNewOpen;

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 226, 134}, Win::NINE_SLICE_03).Button(Key::_0, {200, 200, 200, 200}),
    Group(15, {3, CM, 0, -13, 218, 96}).Clip(),
      Sprite(6, {15, LT, 0, 0, 218, 112}, EvSeb::RIVAL_BACK01).Frame(Var<&S::storeSebFrame_>),
      Sprite(13, {15, LT, 53, 114, 30, 30}, ComSeb::CHARA_CLERK).Every(4).Flip(),
      Sprite(12, {15, LT, 155, 71, 21, 27}, ComSeb::CHARA_SECRETARY3).Every(6),
      Sprite(17, {15, LT, 160, 0, 60, 60}, FxSeb::EFF_CONFETTI_LOOP).Every(2),
      Sprite(19, {15, LT, -5, 0, 60, 60}, FxSeb::EFF_CONFETTI_LOOP).Every(2),
      Sprite(21, {15, LT, 49, 0, 60, 60}, FxSeb::EFF_CONFETTI_LOOP).Every(2),
      Sprite(23, {15, LT, 107, 0, 60, 60}, FxSeb::EFF_CONFETTI_LOOP).Every(2),
    Image(4, {3, CT, 0, 1, 140, 26}, Win::OPENING_RIBBON).Hidden(),
      TextBox(5, {4, CT, 0, 7, 56, 9}, u"新装開店", {9, kWhite}).Outline(kBlack),
    TextBox(8, {3, CM, 0, 49, 200, 18}, u"街にお店が誕生しました", {12, kWhite}).Hidden(),
    TextBox(10, {3, CM, 0, -17, 169, 23}, u"<0>", {12, kWhite}).Args(Var<&S::convenienceName_>).Outline(kBlack).Fill({255, 212, 54}).Hidden(),
    Box(16, {3, CT, 0, 6, 219, 96}, kWhite).Alpha(0),
};
// Box 16 covers the picture in full white at frame 0 and eases back to its own alpha of 0 by 16,
// which gives a flash. Elements 4, 10 and 8 are hidden in kElements and need these holds to
// appear. Each hold runs to the end of the timeline: 24 + 66, 42 + 48 and 60 + 30 all make 90, so
// a new length for one start must keep that sum.
constexpr KeyFrame kKeys[] = {
  Hold(16, 0).Alpha(255), Ease(16, 1, 15),
  Hold(4, 24, 66), Hold(10, 42, 48), Hold(8, 60, 30),
};
// clang-format on
constexpr MyFrameEvent kEvents[] = {{89, S::End}};
constexpr Layout kLayout = For<S>({.name = u"SubFormNewOpen",
                                   .elements = kElements,
                                   .jingle = {SoundDefine::JingleNewOpen, 6},
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = 90});

}  // namespace game::layout::new_open

namespace game {

SubFormNewOpen::SubFormNewOpen() : SubFormEx(layout::new_open::kLayout) {}

SubFormNewOpenSub::SubFormNewOpenSub() : Notice({.fixedAt = TOTAL_SPAN}) {
    convenienceName_ = S::strName();
    storeSebFrame_ = PlayerData::GetInstance().GetLayout(S::CurrentMapId).sebFrontFrame_;
}

}  // namespace game
