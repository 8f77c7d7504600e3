/*
 * Announces a new contest by sliding in its name and an icon for its kind over a picture. The
 * constructor prepares both values, and the layout reads them through Var while a 67-frame
 * timeline reveals them. Reaching STOP on the last frame, by playing on or by a skip, marks the
 * notice as fixed through OnTimeLineEvent.
 */
#include "game/screens/area/SubFormNewCompetition.h"

#include "game/data/Data.h"
#include "game/screens/base/Screen.h"

namespace game::layout::new_competition {

using S = SubFormNewCompetition;

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 231, 157}, Win::NINE_SLICE_26).Button(Key::_0, {200, 200, 200, 200}),
    Box(23, {3, CT, 0, 5, 220, 21}, {138, 82, 44}),
    TextBox(4, {3, CT, 0, 4, 208, 20}, u"新しいコンテストが開催されます", {12, kWhite}).Outline(kBlack),
    TextBox(6, {3, CB, 0, -8, 199, 12}, u"参加してみましょう"),
    Image(18, {3, CM, 0, 0, 220, 105}, Ev::COMPETITION_EV),
      Image(20, {18, CM, 0, 0, 220, 105}, Ev::COMPETITION_ANNOUNCE00),
      Panel(17, {18, CT, 0, 3, 211, 25}, Win::NINE_SLICE_25).Mode(Fade),
        TextBox(10, {17, CM, 0, 0, 192, 17}, u"<0>", {12, kWhite}).Args(Var<&S::compeName_>),
      Sprite(21, {18, CT, 0, 47, 24, 24}, IconSeb::BUILD_ICON02).Frame(Var<&S::iconSebFrame_>).If(Var<&S::HasIcon>),
      Sprite(19, {18, LT, 184, 76}, ComSeb::MC),
        Balloon(13, {19, LT, 13, -31}, u"お待ちしてます", {9, kBlack, RB}).Typed().Hidden(),
    Group(22, {3}).Button(Key::_1).NoFocus(),  // lets the keyboard skip
};
// Panel 17 grows from frame 36 for 12 frames, and the name inside it is hidden until 48, when the
// panel has its full size. The icon rises in two steps, 36 to 42 and 42 to 48, to end together
// with it. The balloon waits for 66, the frame of STOP.
constexpr KeyFrame kKeys[] = {
  Hide(17, 0, 36).Size(100, 25).Alpha(0), Ease(17, 36, 12),
  Hold(21, 0, 36).At(0, 46).Alpha(0), Ease(21, 36, 6).At(0, 29).Alpha(128), Ease(21, 42, 6),
  Hide(6, 0, 37), Hide(10, 0, 48), Hold(13, 66),
};
// clang-format on
constexpr MyFrameEvent kEvents[] = {{66, S::STOP}};
constexpr Layout kLayout = For<S>({.name = u"SubFormNewCompetition",
                                   .elements = kElements,
                                   .jingle = {SoundDefine::NewCompetition},
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = 67});

}  // namespace game::layout::new_competition

namespace game {

SubFormNewCompetition::SubFormNewCompetition() : SubFormEx(layout::new_competition::kLayout) {}

SubFormNewCompetitionSub::SubFormNewCompetitionSub(const CompeData& compe) : Notice({.fixedAt = TOTAL_SPAN}) {
    compeName_ = LT(u"<0>の大会", compe.name_);
    // An unknown kind leaves the frame at -1, for which HasIcon makes the layout drop the sprite.
    if (const SubTypeData* kind = Data::subTypeData.Find(compe.subType_)) iconSebFrame_ = kind->iconFrame_;
}

bool SubFormNewCompetitionSub::OnTouch(Key::ID keyId) {
    // The skip does not return early: the same key still goes on to Notice.
    if (keyId == Key::_1) GotoTimeLineFrame(STOP);
    return Notice::OnTouch(keyId);
}

}  // namespace game
