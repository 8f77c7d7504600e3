/*
 * Builds the stage shared by the dream and discovery celebrations, and moves a customer across it.
 * Stage makes the elements with the message, scenery and cat position of each screen, and
 * Celebration adds the common timeline. The customer walks in, waits at Reward and walks out to
 * End. WalkOn handles taps along the way, and UpdateWalk closes the screen at the end; derived
 * classes call both from their own handlers.
 */
#include "game/screens/dream/SubFormCelebration.h"

#include "game/screens/base/Notice.h"
#include "game/screens/base/Screen.h"

namespace game::layout::celebration {

using S = SubFormCelebration;
using R = S::Place;
// The places only show products and take no input. Clipping is off because dx and dy can move a
// panel out of its own cell.
constexpr ListStyle kPlaces{.columns = S::PANEL_PLACE_MAX,
                            .cellW = S::kPlacePitch,
                            .cellH = 46,
                            .items = Rows<&S::places_>,
                            .input = false,
                            .clip = false};

// clang-format off
constexpr std::array<Element, 15> Stage(Source message, short messageY, Img scenery, short catX) { return {
  Image(67, kScreen, Win::CURTAIN00).Early(),
  Window(3, {2, LT, 0, 0, 236, 217}, Win::NINE_SLICE_03, u"おめでとう"),
    Panel(4, {3, CB, 0, -12, 220, 74}, Win::NINE_SLICE_03B),
      TextBox(7, {4, CM, 0, messageY, 200, 54}, message, {12, kWhite}).Space(2).Args(Var<&S::customerName_>),
    Group(12, {3, CT, 0, 28, 220, 96}).Clip(),
      Image(17, {12, LT, 1, 0, 218, 96}, scenery),
      List(69, {12, LT, 13, 5}, kPlaces),
        Group(70, {69, LT, 0, 0, 46, 40}).X(Var<&R::dx>).Y(Var<&R::dy>),
          Sprite(72, {70, LT, 5, 4}, EvSeb::PANELFLASH).Frame(Var<&R::flashFrame>).If(Var<&R::showFlash>),
          Panel(74, {70, LT, 0, 0, 46, 40}, Win::NINE_SLICE_15).If(Var<&R::showPanel>),
            Sprite(71, {74, LT, 4, 4, 38, 24}, ProductSeb::PRODUCTIMG).Pic(Var<&R::productImgIds_>),
            TextBox(73, {74, CB, 0, -3, 42, 6}, u"<0>", {6, kBlack, CT}).Args(Var<&R::productNames_>),
      Group(11, {12, CM, 0, 5, 240, 96}),
        Sprite(66, {11, LT, catX, 33, 30, 30}, EvSeb::EV_CAT3).Every(3).Flip(),
        Hook(13, {11, CM, 135, 30}, Call<&S::OnDrawCustomer>),
}; }
// The customer comes in from x 135 to 30 frames later at 0, stands there on frame 31, and leaves
// to -125. The last move starts at 32 and lasts 29 frames, so it ends on 60, the frame of End.
constexpr KeyFrame kKeys[] = {
  Hold(13, 0).At(135, 30), Ease(13, 1, 30).At(0, 30), Hold(13, 31).At(0, 30), Ease(13, 32, 29).At(-125, 30),
};
// The timeline waits at Reward until WalkOn plays it on; the entries with false are passed without
// a stop. Frames 0 to 60 make the 61 of the layout.
constexpr MyFrameEvent kEvents[] = {
  {0, S::Start, false}, {15, S::PanelAppear, false}, {30, S::Center, false}, {31, S::Reward}, {60, S::End},
};
// clang-format on

consteval Layout Celebration(Source name, std::span<const Element> elements) {
    return For<S>({.name = name,
                   .elements = elements,
                   .keys = kKeys,
                   .events = kEvents,
                   .frames = 61,
                   .right = SoftLabel::NONE,
                   .rootKey = Key::_0,
                   .fadeIn = true,
                   .fadeOut = true});
}

// A named constant gives the elements a lifetime as long as the program's, which matters because
// Celebration takes them as a span.
constexpr auto kDreamStage = Stage(u"<0>さんの\nささやかな夢が\n全て叶いました!", -1, Ev::YOUBOU_BG, 40);
constexpr auto kVisitStage = Stage(u"<0>さん\nが発見しました。", 0, Ev::BACKGROUND00, 32);
constexpr Layout kDream = Celebration(u"SubFormCustomerDream", kDreamStage);
constexpr Layout kVisit = Celebration(u"SubFormCustomerVisit", kVisitStage);

}  // namespace game::layout::celebration

namespace game {

SubFormCustomerDream::SubFormCustomerDream() : SubFormCelebration(layout::celebration::kDream) {}

SubFormCustomerVisit::SubFormCustomerVisit() : SubFormCelebration(layout::celebration::kVisit) {}

// True only when the tap ends the wait at Reward, so a caller can start its own closing then.
bool SubFormCelebration::WalkOn(Key::ID keyId) {
    if (!IsTapOrSoftKey(*this, keyId)) return false;
    if (IsOnTimeLineFrame(Reward)) {
        AppData::PlaySe(SoundDefine::CloseSubForm);
        PlayTimeLine();
        return true;
    }
    // Before the wait a tap jumps to it, after the wait to the end: from frame 12 to 31, from
    // frame 45 to 60.
    GotoTimeLineFrame(currentTimeLineFrameId_ < GetTimeLineFrame(Reward) ? Reward : End);
    return false;
}

bool SubFormCelebration::UpdateWalk() {
    // End can stay the current frame for several updates, so the state is tested too before
    // closing.
    if (IsOnTimeLineFrame(End) && GetState() == STATE::STAY) Pop(false);
    defaultSoftId2_ = IsOnTimeLineFrame(Reward) ? SoftLabel::NEXT : SoftLabel::NONE;
    return SubFormEx::Update();
}

}  // namespace game
