/*
 * Celebrates a new rank on a timeline of 65 frames and runs that rank's script when the player
 * closes it. The constructor fixes the level and the name to show, since it is made before the
 * rank rises. The END event on the last frame governs the rest: Update offers the next key there,
 * and OnClick asks SkipOrClose about it before it runs the script and pops the screen.
 */
#include "game/screens/reward/SubFormRankUp.h"

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/screens/base/Notice.h"
#include "game/screens/base/Screen.h"

namespace game::layout::rank_up {

using S = SubFormRankUp;
constexpr Pen kCaption{10, kWhite};

// clang-format off
constexpr Element kElements[] = {
  Image(4, {2, LT, 0, -2, kFull, kFull + 2}, Win::CURTAIN00).Early(),
  Window(3, {2, LT, -1, 10, 30, 30}, Win::NINE_SLICE_00),
    Panel(13, {3, CB, 0, 50, 220, 41}, Win::NINE_SLICE_03).Alpha(242),
      TextBox(17, {13, CB, 0, -21, 203, 15}, u"おめでとうございます！", kCaption).Outline(kBlack),
      TextBox(18, {13, CB, 0, -6, 208, 14}, u"<0>がランク <1>になりました！", kCaption).Outline(kBlack).Args(Var<&S::storeName_>, Var<&S::level_>),
    Image(10, {3, CM, 0, -28, 218, 96}, Ev::BACKGROUND00),
      Sprite(54, {10, LT, 1, 4, 60, 60}, FxSeb::EFF_CONFETTI).Every(5),
        Sprite(55, {54, LT, 153, 0, 60, 60}, FxSeb::EFF_CONFETTI).Every(5),
      Sprite(28, {10, LT, 180, 66, 21, 27}, ComSeb::CHARA_SECRETARY3).Every(6),
      Sprite(30, {10, LT, 61, 48, 36, 45}, ComSeb::END_CRACKER_002).Every(4).Flip(),
      Balloon(31, {10, LT, 190, 55}, u"すばらしい"),
      Balloon(32, {10, LT, 30, 55}, u"おめでとう"),
      Sprite(29, {10, LT, 40, 48, 36, 45}, ComSeb::END_CRACKER_004).Every(4).Flip(),
    Group(33, {3, LT, -32, -38, 97, 80}),
      Group(60, {33, LT, -1, -1, 100, 50}),
        Sprite(56, {60, LT, 49, -3, 32, 32}, EvSeb::RANKUP_STAR_1),
          Number(64, {56, CM, -17, 4}, NumSeb::NUM_10X12, CM, Var<&S::level_>),
      Image(8, {33, CM, 0, -5, 153, 81}, Com::RANKUP_WINDOW_01B).Mode(Fade),
        Group(59, {8, CT, 2, 27, 100, 100}),
          Sprite(63, {59, LT, 48, 17, 480, 128}, ComSeb::RANKUP2).Scale(50).Mode(Light).Hidden(),
          Sprite(58, {59, LT, 48, 17, 480, 128}, ComSeb::RANKUP2).Hidden(),
};
// The first number is an element id from the table above, so both must change together. In an
// Ease, the start and the length follow: element 58 grows for 20 frames from 31, and its next step
// takes over at 51. A Hold at an earlier frame sets the state from which the Ease departs.
constexpr KeyFrame kKeys[] = {
  Hold(33, 0), Ease(33, 1, 64).At(-32, -46),
  Hold(56, 10, 54).CountFrom(1), Hold(56, 64).Frame(54),
  Hide(64, 0, 36),
  Hold(8, 0).Alpha(0), Ease(8, 1, 30).Alpha(255),
  Hold(63, 50).Scale(52), Ease(63, 51, 13).Alpha(0).Scale(26),
  Hold(58, 30).Alpha(0).Scale(20), Ease(58, 31, 20).Alpha(150).Scale(50), Ease(58, 51, 14).Alpha(255).Scale(25),
};
// clang-format on
constexpr MyFrameEvent kEvents[] = {{64, S::END}};
// With 65 frames the last one is 64, where END lies; a change of length must move the event and
// the key frames too.
constexpr Layout kLayout = For<S>({.name = u"SubFormRankUp",
                                   .elements = kElements,
                                   .jingle = {SoundDefine::JingleRankUp, 5},
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = 65,
                                   .right = SoftLabel::NONE,
                                   .rootKey = Key::_0,
                                   .counter = 5,
                                   .finishStep = false});

}  // namespace game::layout::rank_up

namespace game {

SubFormRankUp::SubFormRankUp() : SubFormEx(layout::rank_up::kLayout) {}

SubFormRankUpSub::SubFormRankUpSub() {
    // Shows the rank to come, but never beyond the last entry of the table: with 10 entries, a
    // rank of 8 or of 9 gives 9.
    level_ = std::min(S::Rank() + 1, Data::rankingData.Size() - 1);
    storeName_ = S::strName();
}

bool SubFormRankUpSub::Update() {
    // Set before the base class updates, so that it works with the label for the current frame.
    defaultSoftId2_ = IsOnTimeLineFrame(END) ? SoftLabel::NEXT : SoftLabel::NONE;
    return SubFormRankUp::Update();
}

bool SubFormRankUpSub::OnClick(Key::ID keyId) {
    // Unless the click really closes the screen, it stays open and the script doesn't run.
    if (!IsTapOrSoftKey(*this, keyId) || !SkipOrClose(END)) return false;
    // The rank is read again rather than taken from level_, so the script is that of the rank held
    // at closing.
    ScriptEvent::ExecuteScript(Data::rankingData[S::Rank()].execScript_);
    Pop(false);
    return false;
}

}  // namespace game
