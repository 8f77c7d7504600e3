/*
 * Describes the pairing game's form as data: what is on it, how it moves and where its time line
 * stops. Elements form a tree, in which the first number is an element's own and the one in braces
 * its parent's, and the key frames address them by the same numbers. Var and Call tie elements to
 * fields and methods of the form, so the game changes the screen by setting fields and by jumping
 * to an event. One time line of 159 frames holds the phases in turn, and keys and events must
 * agree on their limits.
 */
#include "game/screens/base/Screen.h"
#include "game/screens/minigame/SubFormMiniGame.h"

namespace game::layout::mini_game {

using S = SubFormMiniGame;
// Shared by the number beside the gauge and the large one on the result panel, so both follow
// score_, also while a bonus is counted up.
constexpr auto kScore = Var<&S::score_>;

// clang-format off
constexpr Element kElements[] = {
  Pattern(49, kScreen, Win::MINIGAME_TILE_BG01).Early(),
  Window(3, {2, LT, 0, 0, 240, 240}, Win::NINE_SLICE_28).Button(S::ANYWHERE, {120, 120, 120, 120}).FocusIf(Var<&S::TakesTapAnywhere>),
    Image(89, {3, LT, 4, 4, 232, 232}, Win::MINIGAME_TILE_BG05).Clip(),
      Sprite(90, {89, LT, 199, 230, 30, 30}, ComSeb::CHARA_SECRETARY_WALK).Every(2),
      Sprite(98, {89, LT, 113, 200, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(15).Hidden(),
        Balloon(99, {98, LT, 15, 0}, u"大成功でした"),
    Image(88, {3, CM, 0, 0, 232, 232}, Win::MINIGAME_TILE_BG02),
    Group(106, {3, CM, 0, 0, 232, 232}).Clip().Hidden(),
      Image(107, {106, RM, 0, 0, 120, 320}, Win::CURTAIN00),
      Image(109, {106, LM, 0, 0, 120, 320}, Win::CURTAIN00),
      Label(110, {106, CM, -1, 45}, u"<0>", {20, kGold}).Args(Var<&S::endReasonText_>).Outline(kBlack),
    Hook(S::kGameArea, {3, CB, 0, -22, S::GAME_WIDTH, S::GAME_HEIGHT}, Call<&S::OnDrawGame>).Button(S::TILES).NoFocus().Hidden(),
    Group(96, {3, CM, 0, 0, 200, 50}).Scale(92).Clip().Hidden(),
      Box(97, {96, CM, 0, 0, 235, 50}, kBlack).Alpha(78),
      TextBox(94, {96, CM, 0, 0, 168, 50}, u"スタート", {20, {251, 255, 0}}).Outline(kBlack),

    Group(80, {3, CT, 0, 4, 220, 40}).Hidden(),
      Panel(103, {80, CT, 0, -2, 85, 27}, Win::NINE_SLICE_25),
        Number(47, {103, CM, 7, 1}, NumSeb::NUM_8X10, CM, kScore).Pic(Num::NUM_8X10_Y),
        Sprite(104, {103, LT, 21, 7, 14, 14}, IconSeb::ICON_PITOGRAPH).Frame(1),
      Image(105, {80, CT, 0, 27, 144, 8}, Bar::LOCATION_GAUGE0X2).Part({0, 0, -1, 8}),
        Gauge(57, {105, CM, 0, 0, 144, 8}, Win::MINIGAME_GAUGE0X2, Var<&S::gaugeValue_>).FromRight().Mode(Fade).Pulse(5, 0, 225, 255),

    Panel(64, {3, CM, 0, -40, 214, 120}, Win::NINE_SLICE_03B).Mode(Fade).Hidden(),
      Sprite(60, {64, CM, 50, 25, 96, 96}, FxSeb::LIGHTBULB).Frame(2).AlphaOf(64),
        Number(65, {60, LM, 22, -45}, NumSeb::NUM_8X10, LM, kScore).Pic(Num::NUM_8X10_Y).Scale(200).AlphaOf(64),
        Hook(93, {60, LT, 82, 68, 30, 30}, Call<&S::OnDrawCustomerHappy>).AlphaOf(64),
      TextBox(66, {64, CB, 0, -6, 205, 19}, u"素晴らしい結果でした", {12, kWhite}).Fill({255, 173, 27}).AlphaOf(64),
      TextBox(67, {64, LT, 15, 20, 68, 40}, u"獲得", {20, kWhite}).Outline(kBlack).AlphaOf(64),
      Box(100, {64, CB, 0, -28, 125, 27}, kWhite).Lines({204, 204, 204}).AlphaOf(64),
        TextBox(101, {100, LM, 0, -6, 42, 15}, u"アイテム", {8}).AlphaOf(64),
        Box(113, {100, RM, -3, 1, 80, 22}, {238, 238, 238}).Lines({209, 209, 209}).AlphaOf(64),
          Hook(102, {113, LT, 0, 0, 14, 14}, Call<&S::OnDrawItem>).AlphaOf(64),
        Sprite(112, {100, LT, 14, 10, 16, 16}, WinSeb::LEARNING_SMALL).AlphaOf(64),

    Group(70, {3, CB, 0, -11, 220, 199}).Hidden(),
      TextBox(71, {70, CT, 0, 17, 215, 41}, u"<0>", {12, kWhite}).Args(Var<&S::howToText_>).Space(6),
      Sprite(72, {70, CT, -44, -1, 14, 27}, ComSeb::ARW_BASE_L).Every(1).Button(S::PREVIOUS_PAGE, {50, 50, 20, 20}, Key::KEYPRESS),
      TextBox(76, {70, CT, 0, -9, 83, 14}, u"遊び方 <0>/<1>", {12, {255, 240, 30}}).Args(Var<&S::GetHowToNumber>, Var<&S::GetHowToTotal>).Outline(kBlack),
      Sprite(79, {70, CT, 72, -1, 14, 27}, ComSeb::ARW_BASE_R).Every(1).Button(S::NEXT_PAGE, {20, 50, 50, 20}, Key::KEYPRESS),
      Panel(68, {70, LB, 4, 0, 110, 34}, Win::NINE_SLICE_10).Button(S::PLAY, {10, 10, 10, 50}).HideFocus(),
        Box(143, {68, CM, 0, 0, 94, 18}, {128, 72, 44}),
        TextBox(69, {68, CM, 0, 0, 85, 11}, u"ゲームスタート", {12, kWhite}).Outline(kDark),
      Box(114, {70, CT, 0, 63, 214, 94}, kWhite).Alpha(68),
        Hook(111, {114, CM, 0, 0, 210, 90}, Call<&S::OnDrawHowTo>),
          Hook(81, {111, RB, -51, -7, 30, 10}, Call<&S::OnDrawCustomer>).If(Var<&S::ShowsHowToTop>),
            Balloon(85, {81, RT, -13, -45}, u"<0>").Args(Var<&S::levelName_>),
          Sprite(116, {111, CM, 23, 46, 96, 96}, FxSeb::LIGHTBULB).Frame(2).If(Var<&S::ShowsHowToTop>),
      Panel(123, {70, RB, -4, 0, 90, 30}, Win::NINE_SLICE_10).Button(S::TAKE_IDEAS),
        TextBox(127, {123, CM, 7, 0, 70, 28}, u"遊ばずに<0>個\nもらって終了", {10}).Args(Var<&S::defaultIdea_>).Space(2),
        Sprite(128, {123, LT, 13, 13, 32, 32}, FxSeb::LIGHTBULB).Frame(1),

    Panel(73, {3, CB, 0, 2, 111, 24}, Win::BUTTON_02).Button(S::HINT).If(Var<&S::showHintButton_>).OnTop(),
      Image(74, {73, CT, -35, 3, 12, 12}, Icon::COMMENT_ICON),
      TextBox(75, {73, CM, -10, 0, 34, 9}, u"ヒント", {9}).Outline(kWhite),
      Number(87, {73, CM, 25, -1}, NumSeb::NUM_8X10, CM, Var<&S::hintLeft_>).Prefix(u"p").Pic(Num::NUM_8X10_Y),
      Group(142, {73, LT, 90, 2, 19, 20}).Clip(),
        Sprite(53, {142, CM, 1, 1, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(Var<&S::charaFrame_>),

    Box(83, {3, CM, 0, 0, 194, 100}, {60, 46, 46}).Lines(kWhite).Hidden(),
      TextBox(84, {83, CM, 0, 0, 168, 66}, u"買えそうな組み合わせが\nなくなりました。\n商品を入れ替えます。", {12, kWhite}).Space(4),
};
// The second number is the first frame and the third the length: Hold(80, 0, 51) covers 0 to 50,
// the stretch that ends with Game. In the result the curtains start outside their clipped group,
// close from 52 to 80, stand for 14 frames and open from 94 to 122; picture 89, hidden until 80,
// appears while they are closed. The result panel takes the 70 frames from 52 to arrive and is
// then held for 19 more, through the perfect ending. A changed length shifts what follows it, here
// and in the events.
constexpr KeyFrame kKeys[] = {
  // The start and the game
  Hold(S::kGameArea, 0, 51),
  Hold(80, 0, 51),
  Hold(96, 0, 27), Ease(96, 27, 23).Size(0, 50),
  Hide(89, 0, 80),
  // The result
  Hide(88, 51, 90),
  Hold(106, 51, 71),
  Hold(107, 51).At(125, 0),  Ease(107, 52, 28).At(0, 0), Hold(107, 80, 14), Ease(107, 94, 28).At(129, 0),
  Hold(109, 51).At(-121, 0), Ease(109, 52, 28).At(0, 0), Hold(109, 80, 14), Ease(109, 94, 28).At(-124, 0),
  Hold(90, 51).At(216, 230), Ease(90, 52, 70).At(127, 230),
  Hold(64, 51).At(0, -242).Size(214, 100).Alpha(0), Ease(64, 52, 70).At(0, -40).Size(214, 120).Alpha(255),
  // All tiles are gone
  Hold(64, 122, 19),
  Hide(90, 122, 19),
  Hold(98, 122), Hold(98, 123, 18).At(112, 200),
  // None can be paired
  Hide(89, 141, 18),
  Hold(80, 141, 17),
  Hold(83, 141).At(287, 0), Ease(83, 142, 16).At(0, 0),
  // The explanation
  Hold(70, 158),
};
// Phases lie end to end: 0 to 50, 51 to 121, 122 to 140, 141 to 157 and 158 alone. Events with
// stop = false let a stretch play on, and the one at its end halts the time line, which is what
// IsSequenceOver reports. Game code jumps by id, so frames can be moved here if the keys move with
// them; a stretch that lost its halt would run on into the next phase. The layout has 159 frames
// because the last event is at 158 and frames count from 0.
constexpr MyFrameEvent kEvents[] = {
  {.frame = 0,   .id = S::GameStart, .stop = false}, {.frame = 50,  .id = S::Game},
  {.frame = 51,  .id = S::Result,    .stop = false}, {.frame = 121, .id = S::ResultEnd},
  {.frame = 122, .id = S::Perfect,   .stop = false}, {.frame = 140, .id = S::PerfectEnd},
  {.frame = 141, .id = S::Shuffle,   .stop = false}, {.frame = 157, .id = S::ShuffleEnd},
  {.frame = 158, .id = S::HowToPlay},
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormMiniGame",
                                   .elements = kElements,
                                   .jingle = {SoundDefine::MiniGameHowTo},
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = 159,
                                   .firstFocus = 68});

}  // namespace game::layout::mini_game

namespace game {

// The layout is a constant shared by every form of this class; what differs between games lives in
// the fields it binds.
SubFormMiniGame::SubFormMiniGame() : SubFormEx(layout::mini_game::kLayout) {}

}  // namespace game
