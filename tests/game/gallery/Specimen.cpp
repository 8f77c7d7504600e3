// One of each kind of element, for those who change how they are drawn.
#include "game/screens/base/Screen.h"
#include "tests/game/gallery/Gallery.h"

namespace game::gallery {

// The form behind the table below, with no behaviour of its own. Its two fields feed the elements
// bound with Var, so changing one value here changes several drawings at once. In the table, the
// first number in the braces names the parent: balloon 5 hangs on sprite 4 and moves with it.
struct Specimen : SubFormEx {
    Specimen();
    // Drawn twice, by gauge 9 and by gauge 10 with FromRight, so that both directions can be
    // compared at the same value.
    float part_ = 0.6f;
    // Shown by numbers 12 and 13 and put in place of <0> in text box 24.
    int number_ = 12345;
};

}  // namespace game::gallery

namespace game::layout::specimen {

using S = gallery::Specimen;
// The nine cells come from a fixed count instead of rows of data, as their sprite needs none. Only
// four fit across, which leaves five to scroll to.
constexpr ListStyle kStrip{.columns = 4,
                           .cellW = 24,
                           .cellH = 20,
                           .count = 9,
                           .firstRow = 1,
                           .horizontal = true,
                           .frame = kDark,
                           .selected = {255, 230, 150}};
// Belongs to emitter 28; what it sends out is its child in the table, sprite 29.
constexpr EmitterStyle kConfetti{.every = 2, .life = 20};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 236, 236}, Kit::WINDOW_BASE, u"メッセージ").Paged().Cancel(),
    Arrows(3, 70, 14),
    Sprite(4, {3, LT, 50, 90}, ComSeb::CHARA_CLERK).Every(5),
      Balloon(5, {4, LT, 0, -32}, u"はい"),
    Sprite(6, {3, LT, 150, 90}, ComSeb::CHARA_CLERK).Flip(),
      Balloon(7, {6, LT, -14, -24}, u"いいえ", {9, kBlue, RM}),
      Balloon(8, {6, LT, 14, -32}, u"セーブに失敗しました", {9, kBlue, LB}).Typed(),
    Gauge(9, {3, LT, 10, 96, 106, 12}, Bar::GAUGE_12, Var<&S::part_>).Margin(1),
    Gauge(10, {3, LT, 120, 96, 60, 9}, Bar::GAUGE_13, Var<&S::part_>).FromRight(),
    Box(11, {3, LT, 10, 112, 100, 16}, {90, 120, 160}).Lines(kBlack, kWhite),
      Number(12, {11, RM, -2, 0}, NumSeb::NUM_8X10, RM, Var<&S::number_>).Prefix(u"+"),
      Number(13, {11, LM, 2, 0}, NumSeb::NUM_6X8, LM, Var<&S::number_>).Pic(Num::NUM_6X8_Y),
    Gradient(14, {3, LT, 120, 112, 40, 16}, kWhite, kBlue),
    Circle(15, {3, LT, 175, 120, 14, 14}, {220, 60, 60}),
    Line(16, {3, LT, 190, 112, 30, 14}, kBlack),
    List(17, {3, LT, 10, 134}, kStrip),
      Sprite(18, {17, CM, 0, 0, 14, 14}, IconSeb::ITEM_ICON),
    Image(19, {3, LT, 120, 134, 16, 16}, Icon::CHECK_01).Mode(Fade).Alpha(110),
    Image(20, {3, LT, 140, 134, 16, 16}, Icon::CHECK_01).Scale(150),
    Image(21, {3, LT, 175, 134, 16, 16}, Icon::CHECK_01).Turn(30),
    Pattern(22, {3, LT, 196, 134, 30, 26}, Icon::CHECK_01).Drift(0.5f, 0.5f),
    Label(23, {3, LT, 10, 176}, u"いいえ", {12, kWhite, LM}).Outline(kBlue),
    TextBox(24, {3, LT, 60, 170, 60, 12}, u"<pic=money><0>", {10, kWhite}).Args(Var<&S::number_>).Outline(kDark).Fill({200, 220, 255}),
    TextBox(25, {3, LT, 130, 170, 60, 12}, u"いいえ").Alpha(100),
    Panel(26, {3, LT, 10, 188, 100, 40}, Win::NINE_SLICE_00),
      TextBox(27, {26, CM, 0, 0, 90, 34}, u"棚にある商品のレベルがあがります", {10, kBlack, LT}).Space(2).Typed(),
    Emitter(28, {3, LT, 120, 188, 100, 36}, kConfetti),
      Sprite(29, {28, LT, 0, 0, 8, 6}, FxSeb::PAPER_STORM).Every(2),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"Specimen", .elements = kElements});

}  // namespace game::layout::specimen

namespace game::gallery {

Specimen::Specimen() : SubFormEx(layout::specimen::kLayout) {
    // The second page has no content of its own. The number gives the paged window and its arrows
    // something to turn to, and makes the gallery take a second picture.
    maxPage_ = 2;
}

// Hung as a variant of Dialog, because a sample must name a registered screen. As its variant
// isn't empty, it doesn't take the place of the picture of Dialog itself.
VARIANT(Dialog, specimen) {
    screen.Open<Specimen>();
    // Gives the typed texts and the confetti time to get under way before the picture.
    game.Frames(60);
}

}  // namespace game::gallery
