// The table of the negotiation. Its time line rests on the first frame of MOVE and of ARRIVAL.
#include "game/screens/alliance/SubFormAllianceChallenge.h"
#include "game/screens/base/Screen.h"

#include <numbers>

namespace game::layout::alliance_challenge {

using S = SubFormAllianceChallenge;
using R = S::Row;
// Three slots side by side, one for each entry of rows_ that the screen fills. OnDrawFrontCursor
// multiplies the same kSlotWidth by the chosen index to find its place, so the width must stay
// shared: with a number of its own here, the cursor would drift away from the second and third
// slots.
constexpr ListStyle kSlots{.columns = 3,
                           .cellW = S::kSlotWidth,
                           .cellH = 60,
                           .items = Rows<&S::rows_>,
                           .oneTouch = true,
                           .clip = false,
                           .drawEffect = false};
// A step of 2π / 25 brings the sway back to its start after 25 steps, so a heart with a life of 75
// swings to and fro three times as it rises. With a new one every 6, about twelve are in the air
// together once the first have reached the end of their life.
constexpr EmitterStyle kHearts{.every = 6,
                               .life = 75,
                               .endScale = 400,
                               .path = EmitterStyle::Up,
                               .step = 2 * std::numbers::pi / 25,
                               .swayX = 5};

constexpr Color kPale{254, 254, 254};

// clang-format off
constexpr Element kElements[] = {
  Pattern(153, kScreen, Win::FORM_CUTIN),
  Window(3, {2, LT, 0, 0, 240, 224}, Win::NINE_SLICE_27).Button(Key::USER1, {120, 120, 120, 120}).NoFocus(),
    Panel(178, {3, CM, 0, 0, 234, 218}, Win::NINE_SLICE_02),

    // What is being done, and later the reel
    Group(166, {3, CB, -1, -1, 229, 35}),
      Panel(84, {166, CB, 2, -3, 228, 31}, Win::NINE_SLICE_03B).If(!Var<&S::showNegotiationButton_>),
        TextBox(86, {84, CM, -1, -1, 214, 21}, u"<0>", {10}).Fill({255, 196, 119}).Args(Var<&S::panelResultText_>),
        Box(192, {84, CM, 0, 0, 154, 24}, {179, 252, 179}).Mode(Fade).Alpha(195).Hidden(),
        Hook(193, {84, CM, 0, 0, 214, 86}, Call<&S::OnDrawSlotText>).Clip(),

    // The stage
    Group(125, {3, LB, 10, -113, 220, 105}).Clip(),
      Sprite(60, {125, CM, 0, 2, 220, 105}, EvSeb::AREA_VIEW).Frame(Var<&S::regionframe_>),
        Box(194, {60, CT, 0, 8, 220, 15}, {118, 131, 159}).Mode(Fade).Alpha(216),  // behind the partner's name
        Hook(38, {60, LB, 40, -9}, Call<&S::OnDrawClerk>),
        Gauge(70, {60, LT, 73, 39, 71, 14}, Bar::GAUGE_ALLIANCE, Var<&S::gauge_>).Margin(1),
          Sprite(69, {70, LT, 8, -18, 14, 14}, IconSeb::CONDITION),
          Label(161, {70, CM}, u"<0>%", {18, kGold}).Outline(kBlack).Args(Var<&S::successRate_>),
          Sprite(186, {70, LT, 38, -14, 32, 32}, FxSeb::KIRAKIRA_BIG).Every(3).If(Var<&S::showWinningEffect_>),
          Sprite(189, {70, LT, 4, -5, 32, 32}, FxSeb::KIRAKIRA_BIG).Every(2).If(Var<&S::showWinningEffect_>),
        Sprite(73, {60, LT, 66, 15, 18, 17}, IconSeb::ALLIANCE_JUDGE).Frame(Var<&S::gaugeIconFrame_>).If(Var<&S::showGaugeIcon_>),
        TextBox(71, {60, LT, 95, 23, 70, 12}, u"成功率", {10, kBlack, LM}).Outline(kWhite),
        Emitter(191, {60, LT, 173, 21, 24, 71}, kHearts).If(Var<&S::showHeart_>),
          Sprite(190, {191, LT, 0, 0, 14, 12}, IconSeb::ICON_HEART).Frame(1).Scale(25),
        Image(162, {60, CB, 0, -102, 220, 105}, Ev::ALLIANCE_CURTAIN),
          Label(163, {162, CM}, u"結果･･･", {12, kWhite}).Outline(kBlack),
        Image(55, {60, CM, 0, 0, 234, 104}, Win::ALLIANCE_FAIL).Mode(Fade).Hidden(),
          Sprite(136, {55, LT, 123, 48}, EvSeb::ALLIANCE_GLOOM).Every(4),
        TextBox(57, {60, CM, 4, -94, 175, 20}, u"惜しい…", {18, kRed}).Outline(kPale).Hidden(),
        Image(51, {60, CM, 0, 0, 234, 104}, Win::ALLIANCE_SUCCESS).Mode(Fade).Hidden(),
          Image(54, {51, LT, 93, 15, 60, 32}, Com::ALLIANCE_HANDSHAKE).Mode(Fade),
          Sprite(135, {51, LT, 129, 47}, EvSeb::ALLIANCE_CHEER).Every(1),
        TextBox(52, {60, CT, 9, 42, 137, 20}, u"成功！", {18, kHeadline}).Outline(kPale).Hidden(),
        Sprite(179, {60, LT, 22, 103}, EvSeb::ALLIANCE_DRUM).Every(2).Hidden(),
          Sprite(183, {179, LT, 177, 1}, EvSeb::ALLIANCE_DRUM).Every(2),
      TextBox(160, {125, CM, 0, 0, 134, 23}, u"スタート", {12, kWhite}).Outline(kBlack).Hidden(),

    // It covers the stage while the player chooses.
    Panel(145, {3, CT, 0, 2, 228, 110}, Win::NINE_SLICE_02),
      Group(158, {145, CM, 0, 3, 218, 99}).Clip(),
        Image(157, {158, CM, 0, -2, 220, 105}, Ev::CHIP_BG_A00).Alpha(172),
      Panel(146, {145, CT, 0, 12, 210, 73}, Win::NINE_SLICE_00).Mode(Fade),
        Box(148, {146, CT, 0, 2, 206, 15}, {118, 131, 159}),  // so that the partner's white name can be read
        TextBox(147, {146, CT, 0, 18, 201, 52}, u"<0>", {10, kBlack, LT}).Space(3).Typed(3000).Args(Var<&S::message_>),
    Hook(33, {3, CB, 74, -120}, Call<&S::OnDrawAlliance>),

    Panel(104, {3, CT, 0, 111, 222, 78}, Win::ARCHITECTURE_WINDOW).Mode(Fade).DrawFront(Call<&S::OnDrawFrontCursor>),
      List(S::kSlotList, {104, CB, -1, -3}, kSlots).TouchIf(Var<&S::canListTouch_>),
        Sprite(111, {107, CB, 0, 1, 60, 60}, ComSeb::ALLIANCE_ICON_001).Frame(Var<&R::negotiationSebFrame_>).Alpha(Var<&R::negotiationAlpha_>),
          Group(114, {111, LB, 4, -5, 52, 14}).Clip().If(Var<&R::showNegotiationCost_>),
            TextBox(139, {114, LM, 1, 0, 49, 12}, u"+<0>", {10, kWhite}).Outline(kDark).AlphaOf(111).Args(Var<&R::negotiationCost_>),
          Sprite(197, {111, LT, 35, 30, 14, 12}, IconSeb::ICON_HEART).Frame(1).AlphaOf(111).If(Var<&R::favoriteStarVisibles_>),
          TextBox(115, {111, CT, 0, 5, 49, 12}, u"<0>", {10, kWhite, CT}).Outline(kDark).AlphaOf(111).Args(Var<&R::negotialtionName_>),
        Group(116, {107, CM, 0, 0, 60, 60}).Clip(),
          Sprite(124, {116, CM, 0, 0, 60, 60}, ComSeb::ALLIANCE_ICON_001).Frame(8).Y(Var<&R::panelPosY_>),
            Label(137, {124, CT, 0, 11}, u"選ぶ", {8, {128, 128, 128}}),
      TextBox(154, {104, CT, 0, 3, 111, 10}, u"交渉方法", {10}),
    TextBox(23, {3, CM, 0, -14, 87, 16}, u"成功率 <0>%", {10, kWhite}).Outline(kBlack).Args(Var<&S::successRate_>).Hidden(),
    TextBox(165, {3, CM, 0, -88, 170, 16}, u"<0>", {12, kWhite}).Outline(kBlack).Args(Var<&S::selectAlliance_>),
    Group(168, {3, CB, -1, -2, 229, 35}).Hidden(),
      Panel(174, {168, CM, 0, 0, 146, 29}, Win::NINE_SLICE_08).Button(Key::_0, {40, 5, 40, 20}).NoPress().HideFocus().If(Var<&S::showNegotiationButton_>),
        TextBox(176, {174, CM, 0, 0, 127, 18}, u"<0>", {10}).Args(Var<&S::negotiationText_>).Tint(Var<&S::negotiationTextColor_>),
  Group(4, kScreen).Hidden(),
    Balloon(159, {4, CM}, u"移動中･･･"),
      Sprite(177, {159, LT, -1, 25}, ComSeb::CHARA_SECRETARY_WALK).Flip().Every(1),
};
// The frames of the time line. After a success it stops short of the failure.
constexpr short kMove = 1, kArrival = 29, kStart = 60, kCurtain = 61, kDecision = 85, kSlot = 86, kSuccess = 87,
                kCheer = 102, kSuccessEnd = 133, kFail = 143, kVerdict = 163, kGloom = 178, kEnd = 207;
// Gives a key its length from the frame at which it ends, so that neighbouring keys can share a
// named frame. The end itself is not covered: Until(kStart, Hide(71, 0)) gets the length 60 and
// covers 0 to 59, and a key that starts at kStart follows without a gap or an overlap. The end
// must lie after the start, or the length is not positive.
constexpr KeyFrame Until(short end, KeyFrame key) { return key.length = end - key.start, key; }

// An element that moves has a chain of keys, each starting where the one before ends. The success
// picture 51 is held at kSuccess, 87, eases for 14 frames from 88, and is held again from kCheer,
// 102, until 133. The failure does the same from 163 over 164 to 178. Moving a named frame
// therefore means checking the lengths written as plain numbers, such as the 14 here and the 9 of
// the curtain. The panel 84 and its text have to be at full size by kSlot, since the reel's window
// is 86 high.
constexpr KeyFrame kKeys[] = {
  // WAIT
  Hide(153, 0), Hide(166, 0), Until(kStart, Hide(71, 0)), Hold(23, 0), Hold(168, 0),
  // MOVE
  Until(kArrival, Hide(3, kMove)), Until(kArrival, Hold(4, kMove)), Until(kEnd, Hide(145, kMove)),
  // ARRIVAL
  Until(kEnd, Hide(178, kArrival)), Until(kStart, Hold(166, kArrival).At(-1, 0)), Until(kStart, Hide(70, kArrival)),
  Until(kStart, Hold(160, kArrival)), Until(kEnd, Hold(104, kArrival).Alpha(0)),
  Until(kEnd, Hold(154, kArrival).Say(u"交渉中").Tint({237, 237, 237})),
  // CURTAIN_DOWN: the panel below grows for the reel
  Hold(166, kCurtain).At(-1, 0), Until(kSlot, Ease(166, kCurtain + 1).At(-1, 0).Size(229, 96)),
  Until(kEnd, Hold(166, kSlot).At(-1, 0).Size(229, 96)),
  Until(kSlot, Ease(84, kCurtain + 1).Size(228, 95)), Until(kEnd, Hold(84, kSlot).Size(228, 95)),
  Until(kSlot, Ease(86, kCurtain + 1).Size(214, 86)), Until(kEnd, Hold(86, kSlot).Size(214, 86)),
  Until(kEnd, Hold(192, kCurtain)), Until(kEnd, Hide(107, kCurtain)), Until(kSuccessEnd + 1, Hide(38, kCurtain + 1)),
  Ease(162, kCurtain, 9).At(0, -7), Until(kSuccessEnd, Hold(162, kCurtain + 9).At(0, -6)), Until(kEnd, Hold(162, kFail).At(0, -7)),
  Ease(33, kCurtain, 9).At(0, -120), Until(kEnd, Hold(33, kCurtain + 9).At(0, -120)),
  Hold(179, kCurtain).At(22, 129), Ease(179, kCurtain + 1, 6), Until(kSuccessEnd - 1, Hold(179, kCurtain + 7)),
  Hold(179, kSuccessEnd - 1).Frame(0), Hold(183, kSuccessEnd - 1).Frame(0),
  // SUCCESS
  Until(kSuccessEnd, Hide(163, kSuccess)),
  Hold(51, kSuccess).Alpha(0), Ease(51, kSuccess + 1, 14).Alpha(90), Until(kSuccessEnd, Hold(51, kCheer).At(0, -2).Alpha(150)),
  Hold(54, kSuccess).At(93, -21).Alpha(0), Ease(54, kSuccess + 1, 14),
  Hold(135, kSuccess).Alpha(0), Ease(135, kSuccess + 1, 14), Until(kSuccessEnd, Hold(135, kCheer).At(129, 51).Frame(0)),
  Hold(52, kSuccess).At(6, 110).Alpha(0), Glide(52, kSuccess + 1, 14), Until(kSuccessEnd, Hold(52, kCheer)),
  // FAIL, after a moment's suspense
  Until(kEnd, Hide(163, kVerdict)),
  Hold(55, kVerdict).Alpha(0), Ease(55, kVerdict + 1, 14).Alpha(90), Until(kEnd, Hold(55, kGloom).Alpha(150)),
  Hold(136, kVerdict).Alpha(0), Ease(136, kVerdict + 1, 14),
  Hold(57, kVerdict).Alpha(0), Glide(57, kVerdict + 1, 14).At(4, -22), Until(kEnd, Glide(57, kGloom).At(4, -18)),
};
// The screen steers by these names. It waits for its own counters on MOVE and ARRIVAL, and Decide
// does nothing until DECISION has been reached, 24 frames after CURTAIN_DOWN. The three entries
// marked false are the ones that the screen enters with true as the second argument of
// GotoTimeLineFrame, and they run on through their section. The two without a name close the
// endings: success runs from 87 to 132 and failure from 143 to 206. Without the first of them, a
// success would run on into the pictures of the failure.
constexpr MyFrameEvent kEvents[] = {
  {0, S::WAIT}, {kMove, S::MOVE}, {kArrival, S::ARRIVAL}, {kStart, S::START},
  {kCurtain, S::CURTAIN_DOWN, false}, {kDecision, S::DECISION}, {kSlot, S::SLOT},
  {kSuccess, S::SUCCESS, false}, {kSuccessEnd - 1}, {kFail, S::FAIL, false}, {kEnd - 1},
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormAllianceChallenge",
                                   .elements = kElements,
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = kEnd,
                                   .counter = 5,
                                   .hidesWhenCovered = true});

}  // namespace game::layout::alliance_challenge

namespace game {

// The table binds members of this class by pointer, so a field or hook named there has to be
// declared here, while SubFormAllianceChallengeSub fills the fields and does the drawing.
SubFormAllianceChallenge::SubFormAllianceChallenge() : SubFormEx(layout::alliance_challenge::kLayout) {}

}  // namespace game
