#include "game/screens/area/SubFormNewOpen.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"

namespace game::layout::new_open {

using S = SubFormNewOpen;

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 226, 156}, Win::NINE_SLICE_03B).Button(Key::_0, {200, 200, 200, 200}),
    Sprite(6, {3, CT, 0, 4, 218, 112}, EvSeb::RIVAL_BACK01).Frame(Var<&S::storeSebFrame_>).Clip(),
      Sprite(13, {6, LT, 62, 84, 30, 30}, ComSeb::CHARA_CLERK).Every(4).Flip(),
      Sprite(12, {6, LT, 108, 70, 21, 27}, ComSeb::CHARA_SECRETARY3).Every(6),
      Sprite(17, {6, LT, 160, 0, 60, 60}, FxSeb::EFF_CONFETTI_LOOP).Every(2),
      Sprite(19, {6, LT, -5, 0, 60, 60}, FxSeb::EFF_CONFETTI_LOOP).Every(2),
      Sprite(21, {6, LT, 49, 0, 60, 60}, FxSeb::EFF_CONFETTI_LOOP).Every(2),
      Sprite(23, {6, LT, 107, 0, 60, 60}, FxSeb::EFF_CONFETTI_LOOP).Every(2),
    Image(5, {3, CT, 0, -12, 140, 26}, Win::OPENING_RIBBON).Hidden(),
      Label(4, {5, CM, 0, -2}, u"新装開店", {12, kWhite}).Outline(kDark),
    TextBox(8, {3, CB, 0, -5, 200, 18}, u"街にお店が誕生しました", {12, kWhite}).Hidden(),
    Panel(10, {3, CT, 0, 107, 176, 25}, Win::NINE_SLICE_10).Hidden(),
      TextBox(11, {10, CM, 0, -1, 164, 20}, u"<0>", {14, kDark}).Args(Var<&S::convenienceName_>),
    Box(16, {3, CT, 0, 4, 218, 112}, kWhite).Alpha(0),
};
constexpr KeyFrame kKeys[] = {
  Hold(16, 0).Alpha(255), Ease(16, 1, 15),
  Hold(5, 24, 66), Hold(10, 42, 48), Hold(8, 60, 30),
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
