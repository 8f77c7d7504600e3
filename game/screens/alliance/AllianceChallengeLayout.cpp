// The table of the negotiation. Its time line rests on the first frame of MOVE and of ARRIVAL.
#include "game/screens/alliance/SubFormAllianceChallenge.h"
#include "game/screens/base/Screen.h"

#include <numbers>

namespace game::layout::alliance_challenge {

using S = SubFormAllianceChallenge;
using R = S::Row;
constexpr ListStyle kSlots{.columns = 3,
                           .cellW = S::kSlotWidth,
                           .cellH = 60,
                           .items = Rows<&S::rows_>,
                           .oneTouch = true,
                           .clip = false,
                           .drawEffect = false};
constexpr EmitterStyle kHearts{.every = 6,
                               .life = 75,
                               .endScale = 400,
                               .path = EmitterStyle::Up,
                               .step = 2 * std::numbers::pi / 25,
                               .swayX = 5};

// clang-format off
constexpr Element kElements[] = {
  Pattern(153, kScreen, Win::FORM_CUTIN),
  Window(3, {2, LT, 0, 0, 240, 224}, Win::NINE_SLICE_27).Button(Key::USER1, {120, 120, 120, 120}).NoFocus(),
    Panel(178, {3, CM, 0, 0, 234, 218}, Win::NINE_SLICE_02),

    // What is being done, and later the reel
    Group(166, {3, CB, -1, 0, 229, 35}),
      Panel(84, {166, CB, 2, -3, 228, 31}, Win::NINE_SLICE_03B).If(!Var<&S::showNegotiationButton_>),
        TextBox(86, {84, CM, -1, -1, 214, 21}, u"<0>", {10}).Fill(Tone("orange+1")).Args(Var<&S::panelResultText_>),
        Box(192, {84, CM, 0, 0, 154, 24}, Tone("lime+2")).Mode(Fade).Alpha(195).Hidden(),
        Hook(193, {84, CM, 0, 0, 214, 86}, Call<&S::OnDrawSlotText>).Clip(),

    // The stage
    Group(125, {3, LB, 10, -113, 220, 105}).Clip(),
      Sprite(60, {125, CM, 0, 2, 220, 105}, EvSeb::AREA_VIEW).Frame(Var<&S::regionframe_>),
        Hook(38, {60, LB, 40, -9}, Call<&S::OnDrawClerk>),
        Gauge(70, {60, LT, 73, 39, 71, 14}, Bar::GAUGE_ALLIANCE, Var<&S::gauge_>).Margin(1),
          Sprite(69, {70, LT, 8, -18, 14, 14}, IconSeb::CONDITION),
          Label(161, {70, CM}, u"<0>%", {18, kGold}).Outline(kBlack).Args(Var<&S::successRate_>),
          Sprite(186, {70, LT, 38, -14, 32, 32}, FxSeb::KIRAKIRA_BIG).Every(3).If(Var<&S::showWinningEffect_>),
          Sprite(189, {70, LT, 4, -5, 32, 32}, FxSeb::KIRAKIRA_BIG).Every(2).If(Var<&S::showWinningEffect_>),
        Sprite(73, {60, LT, 60, 20, 18, 17}, IconSeb::ALLIANCE_JUDGE).Frame(Var<&S::gaugeIconFrame_>).If(Var<&S::showGaugeIcon_>),
        TextBox(71, {60, LT, 96, 23, 70, 12}, u"成功率", {10, kBlack, LM}).Outline(kWhite),
        Emitter(191, {60, LT, 173, 21, 24, 71}, kHearts).If(Var<&S::showHeart_>),
          Sprite(190, {191, LT, 0, 0, 14, 12}, IconSeb::ICON_HEART).Frame(1).Scale(25),
        Image(162, {60, CB, 0, -102, 220, 105}, Ev::ALLIANCE_CURTAIN),
          Label(163, {162, CM}, u"結果は…", {12, kWhite}).Outline(kBlack),
          TextBox(198, {162, CM, 0, -19, 210, 14}, u"成功率 <0>%　クリックで止めます", {10, kWhite}).Outline(kBlack).Args(Var<&S::successRate_>).If(Var<&S::isReelSpinning_>),
        Image(55, {60, CM, 0, 0, 234, 104}, Win::ALLIANCE_FAIL).Mode(Fade).Hidden(),
          Sprite(136, {55, LT, 123, 48}, EvSeb::ALLIANCE_GLOOM).Every(12),
        TextBox(57, {60, CM, 4, -94, 175, 20}, u"惜しい…", {18, kRed}).Outline(kWhite).Hidden(),
        Image(51, {60, CM, 0, 0, 234, 104}, Win::ALLIANCE_SUCCESS).Mode(Fade).Hidden(),
          Image(54, {51, LT, 107, 14, 32, 32}, Com::ALLIANCE_HANDSHAKE).Mode(Fade),
          Sprite(135, {51, LT, 129, 47}, EvSeb::ALLIANCE_CHEER).Every(6),
        TextBox(52, {60, CT, 9, 42, 137, 20}, u"成功！", {18, kHeadline}).Outline(kWhite).Hidden(),
        Sprite(179, {60, LT, 22, 103}, EvSeb::ALLIANCE_DRUM).Every(2).Hidden(),
          Sprite(183, {179, LT, 177, 1}, EvSeb::ALLIANCE_DRUM).Every(2),
      TextBox(160, {125, CM, 0, 0, 134, 23}, u"スタート", {12, kWhite}).Outline(kBlack).Hidden(),

    // It covers the stage while the player chooses.
    Panel(145, {3, CT, 0, 3, 228, 109}, Win::NINE_SLICE_02),
      Group(158, {145, CM, 0, 3, 218, 99}).Clip(),
        Image(157, {158, CM, 0, -2, 220, 105}, Ev::CHIP_BG_A00).Alpha(172),
      Panel(146, {145, CT, 0, 12, 210, 73}, Win::NINE_SLICE_00).Mode(Fade),
        TextBox(147, {146, CT, 0, 20, 196, 50}, u"<0>", {10, kBlack, LT}).Space(3).Typed(3000).Args(Var<&S::message_>),
    Hook(33, {3, CB, 74, -120}, Call<&S::OnDrawAlliance>),

    Panel(104, {3, CT, 0, 111, 222, 78}, Win::ARCHITECTURE_WINDOW).Mode(Fade).DrawFront(Call<&S::OnDrawFrontCursor>),
      List(S::kSlotList, {104, CB, -1, -3}, kSlots).TouchIf(Var<&S::canListTouch_>),
        Sprite(111, {107, CB, 0, 0, 60, 60}, ComSeb::ALLIANCE_ICON_001).Frame(Var<&R::negotiationSebFrame_>).Alpha(Var<&R::negotiationAlpha_>),
          Group(114, {111, LB, 4, -3, 52, 14}).Clip().If(Var<&R::showNegotiationCost_>),
            TextBox(139, {114, LM, 1, 0, 49, 12}, u"+<0>", {10, kWhite}).Outline(kDark).AlphaOf(111).Args(Var<&R::negotiationCost_>),
          Sprite(197, {111, LT, 35, 30, 14, 12}, IconSeb::ICON_HEART).Frame(1).AlphaOf(111).If(Var<&R::favoriteStarVisibles_>),
          TextBox(115, {111, CT, 0, 5, 54, 12}, u"<0>", {10, kWhite, CT}).Outline(kDark).AlphaOf(111).Args(Var<&R::negotialtionName_>),
        Group(116, {107, CM, 0, 0, 60, 60}).Clip(),
          Sprite(124, {116, CM, 0, 0, 60, 60}, ComSeb::ALLIANCE_ICON_001).Frame(8).Y(Var<&R::panelPosY_>),
            Label(137, {124, CT, 0, 11}, u"選ぶ", {8, Tone("ink+1")}),
      TextBox(154, {104, CT, 0, 3, 111, 10}, u"交渉方法", {10}),
    TextBox(23, {3, CM, 0, -14, 190, 16}, u"アピール前の成功率 <0>%", {10, kWhite}).Outline(kBlack).Args(Var<&S::successRate_>).Hidden(),
    TextBox(165, {3, CM, 0, -88, 170, 16}, u"<0>", {12, kWhite}).Outline(kBlack).Args(Var<&S::selectAlliance_>),
    Group(168, {3, CB, -1, -2, 229, 35}).Hidden(),
      Panel(174, {168, CM, 0, 0, 146, 29}, Win::NINE_SLICE_08).Button(Key::_0, {40, 5, 40, 20}).NoPress().HideFocus().If(Var<&S::showNegotiationButton_>),
        TextBox(176, {174, CM, 0, 0, 127, 18}, u"<0>", {10}).Args(Var<&S::negotiationText_>).Tint(Var<&S::negotiationTextColor_>),
  Group(4, kScreen).Hidden(),
    Balloon(159, {4, CM}, u"移動中…"),
      Sprite(177, {159, LT, -1, 25}, ComSeb::CHARA_SECRETARY_WALK).Flip().Every(1),
};
constexpr KeyFrame kKeys[] = {
  // WAIT
  Hide(153, 0), Hide(166, 0), Hide(71, 0, 60), Hold(23, 0), Hold(168, 0),
  // MOVE
  Hide(3, 1, 28), Hold(4, 1, 28), Hide(145, 1, 206),
  // ARRIVAL
  Hide(178, 29, 178), Hold(165, 29, 178).At(0, -96), Hide(70, 29, 31), Hold(160, 29, 31), Hold(104, 29, 178).Alpha(0), Hold(154, 29, 32).Say(u"交渉中"),
  // CURTAIN_DOWN
  Ease(166, 62, 24).Size(229, 96), Hold(166, 86, 121).Size(229, 96),
  Ease(84, 62, 24).Size(228, 95), Hold(84, 86, 121).Size(228, 95),
  Ease(86, 62, 24).Size(214, 86), Hold(86, 86, 121).Size(214, 86),
  Hold(192, 61, 146), Hide(107, 61, 146), Hide(154, 61, 146), Hide(38, 62, 72),
  Ease(162, 61, 9).At(0, -7), Hold(162, 70, 63).At(0, -6), Hold(162, 133, 74).At(0, -7),
  Ease(33, 61, 9).At(0, -120), Hold(33, 70, 137).At(0, -120),
  Hold(179, 61).At(22, 129), Ease(179, 62, 6), Hold(179, 68, 64), Hold(179, 132).Frame(0), Hold(183, 132).Frame(0),
  // SUCCESS
  Hide(163, 87, 46),
  Hold(51, 87).Alpha(0), Ease(51, 88, 14).Alpha(90), Hold(51, 102, 31).At(0, -2).Alpha(150),
  Hold(54, 87).At(107, -21).Alpha(0), Ease(54, 88, 14),
  Hold(135, 87).Alpha(0), Ease(135, 88, 14), Hold(135, 102, 31).At(129, 51).Frame(0),
  Hold(52, 87).At(6, 110).Alpha(0), Glide(52, 88, 14), Hold(52, 102, 31),
  // FAIL
  Hide(163, 163, 44),
  Hold(55, 163).Alpha(0), Ease(55, 164, 14).Alpha(90), Hold(55, 178, 29).Alpha(150),
  Hold(136, 163).Alpha(0), Ease(136, 164, 14),
  Hold(57, 163).Alpha(0), Glide(57, 164, 14).At(4, -22), Glide(57, 178, 29).At(4, -18),
};
constexpr MyFrameEvent kEvents[] = {
  {0, S::WAIT}, {1, S::MOVE}, {29, S::ARRIVAL}, {60, S::START},
  {61, S::CURTAIN_DOWN, false}, {85, S::DECISION}, {86, S::SLOT},
  {87, S::SUCCESS, false}, {132},
  {143, S::FAIL, false}, {206},
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormAllianceChallenge",
                                   .elements = kElements,
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = 207,
                                   .counter = 5,
                                   .hidesWhenCovered = true});

}  // namespace game::layout::alliance_challenge

namespace game {

SubFormAllianceChallenge::SubFormAllianceChallenge() : SubFormEx(layout::alliance_challenge::kLayout) {}

}  // namespace game
