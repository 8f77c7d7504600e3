/*
 * Describes the loading screen as constant tables of elements, key frames and one event, and feeds
 * it the progress of the boot engine. Before each drawing, SubFormBootSub copies the percentage
 * into progress_; the gauge and the "<0>%" label then read it through their Var bindings.
 */
#include "game/screens/boot/SubFormBoot.h"

#include "framework/engine/TfBootFormEngine.h"
#include "game/screens/boot/BootPictures.h"

namespace game::layout::boot {

using S = SubFormBoot;
// The texts from which balloon 48 picks.
constexpr Source kWords[] = {u"ちょっと待ってね", u"読込中", u"起動中"};

// clang-format off
constexpr Element kElements[] = {
  Box(3, kScreen, kWhite),
  Pattern(4, {2, LT, -1, 0, kFull + 1, kFull}, Boot::TITLE_TILE_BG00).Drift(0.14f, 0.07f),
  Image(39, {2, LT, 0, -2, kFull, kFull + 2}, Boot::LOAD_EFF00).Mode(Fade),
  Label(6, {2, CB, 0, -25}, u"タルベックス", {8, kWhite}).Outline({25, 104, 156}),
  Window(35, {2, LT, 0, 0, 150, 60}, Boot::C004).OwnSize(),
    Sprite(42, {35, LT, 35, 17, 20, 28}, BootSeb::C_007).Every(10),
    Sprite(41, {35, CT, 12, 18, 150, 27}, BootSeb::C_008).Every(10),
    Sprite(36, {35, LT, 11, 20, 20, 30}, BootSeb::C_001).Every(7),
    Sprite(38, {35, LT, 111, 10, 36, 28}, BootSeb::C_002).Every(3),
    Gauge(11, {35, CM, 0, -17, 78, 11}, Boot::C003, Var<&S::GetGauge>).Margin(1),
    Label(9, {35, LT, 75, 50}, u"<0>%", {12, kWhite}).Args(Var<&S::progress_>).Outline(kHeadline),
    Sprite(40, {35, LT, 44, 28, 32, 27}, BootSeb::C_006).Every(10).Flip(),
    Sprite(43, {35, LT, 115, 12, 36, 28}, BootSeb::C_002).Every(2),
    Sprite(45, {35, LT, 118, 26, 20, 30}, BootSeb::C_001_2).Every(3),
    Image(46, {35, CM, 0, 0, 180, 100}, Boot::C004_CV),
  Sprite(47, {2, RB, -28, 4, 36, 32}, BootSeb::TARVEXKEN_00).Every(5).Scale(200).Lying(-38, 4),  // beside the version
    Balloon(48, {47, LT, 35, 13, 81, 9}, nullptr).Pick(kWords),
};
// Image 39 stays hidden for 49 frames and then fades in over 7, which fills the 56 frames of the
// layout (49 + 7). The balloon appears at 55, the last frame, where the event sits too.
constexpr KeyFrame kKeys[] = {Hide(39, 0, 49).Alpha(0), Ease(39, 49, 7).Alpha(255), Hide(48, 0, 55)};
constexpr MyFrameEvent kEvents[] = {{.frame = 55}};
constexpr Layout kLayout = For<S>({.name = u"SubFormBoot", .elements = kElements, .keys = kKeys, .events = kEvents, .frames = 56,
                                   .right = SoftLabel::NONE, .counter = 5, .fadeOut = true, .finishStep = false, .blur = false});
// clang-format on

}  // namespace game::layout::boot

namespace game {

SubFormBoot::SubFormBoot() : SubFormEx(layout::boot::kLayout) {}

void SubFormBootSub::Draw(Graphics& g) {
    // Set before the base draws, else the screen would show the value of the previous drawing. At
    // 45 the label says 45% and GetGauge gives 0.45.
    progress_ = apdat_->frmBoot_->GetEngine<TfBootFormEngine>()->LoadingProgress();
    SubFormBoot::Draw(g);
}

}  // namespace game
