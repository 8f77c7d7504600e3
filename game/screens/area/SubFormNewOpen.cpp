#include "game/screens/area/SubFormNewOpen.h"

#include "game/screens/base/Screen.h"

namespace game::layout::new_open {

using S = SubFormNewOpen;

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 226, 134}, Win::NINE_SLICE_03).Button(Key::_0, {200, 200, 200, 200}),
    Image(6, {3, CM, 0, -13, 218, 96}, Ev::RIVAL_BACK01).Clip(),
      Sprite(13, {6, LT, 53, 93, 30, 30}, ComSeb::CHARA_CLERK).Every(4).Flip(),
      Sprite(12, {6, LT, 155, 68, 21, 27}, ComSeb::CHARA_SECRETARY3).Every(6),
      Sprite(17, {6, LT, 160, 0, 60, 60}, FxSeb::EFF_CONFETTI_LOOP).Every(2),
      Sprite(19, {6, LT, -5, 0, 60, 60}, FxSeb::EFF_CONFETTI_LOOP).Every(2),
      Sprite(21, {6, LT, 49, 0, 60, 60}, FxSeb::EFF_CONFETTI_LOOP).Every(2),
      Sprite(23, {6, LT, 107, 0, 60, 60}, FxSeb::EFF_CONFETTI_LOOP).Every(2),
    TextBox(5, {3, CT, 0, 10, 90, 14}, u"新装開店", {10, kWhite}).Fill({206, 52, 52}).Hidden(),
    TextBox(8, {3, CM, 0, 49, 200, 18}, u"街にお店が誕生しました", {12, kWhite}).Hidden(),
    TextBox(10, {3, CM, 0, -17, 169, 23}, u"<0>", {12, kWhite}).Args(Var<&S::convenienceName_>).Outline(kBlack).Fill({255, 212, 54}).Hidden(),
    Box(16, {3, CT, 0, 6, 219, 96}, kWhite).Alpha(0),
};
constexpr KeyFrame kKeys[] = {
  Hold(16, 0).Alpha(255), Ease(16, 1, 15),
  Hold(5, 24, 66), Hold(10, 42, 48), Hold(8, 60, 30),
};
// clang-format on
constexpr MyFrameEvent kEvents[] = {{89, S::End}};
constexpr Layout kLayout = For<S>(
    {.name = u"SubFormNewOpen", .elements = kElements, .keys = kKeys, .events = kEvents, .frames = 90});

}  // namespace game::layout::new_open

namespace game {

SubFormNewOpen::SubFormNewOpen() : SubFormEx(layout::new_open::kLayout) {}

SubFormNewOpenSub::SubFormNewOpenSub()
    : Notice({.jingle = SoundDefine::JingleNewOpen, .jingleAt = 6, .fixedAt = TOTAL_SPAN}) {
    convenienceName_ = S::strName();
}

}  // namespace game
