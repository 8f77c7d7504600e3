/*
 * Asks for a review in the store and runs the reward's event when the player agrees. The layout
 * plays a 60-frame opening that uncovers the picture, slides in the thanks and then brings up the
 * buttons. OnTouch answers those two, and Update takes the back key as a third way out.
 */
#include "game/screens/menu/SubFormReview.h"

#include "game/data/EventData.h"
#include "game/events/ScriptEvent.h"
#include "game/screens/base/Screen.h"
#include "game/shell/MyConfig.h"
#include "online/http/Servers.h"
#include "resid/chip.h"

namespace game::layout::review {

using S = SubFormReview;

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 217}, Kit::WINDOW_BASE, u"おねがい"),
    Panel(4, {3, CB, -77, -3, 68, 30}, Win::NINE_SLICE_08).Button(Key::_1).Hidden(),
      TextBox(11, {4, CM, 0, 0, 48, 20}, u"閉じる"),
    Image(5, {3, CT, 0, 28, 218, 96}, Ev::YOUBOU_BG),
      Group(22, {5, CM, 0, 0, 218, 96}).Clip(),
        Panel(19, {22, LT, 3, 3, 213, 43}, Win::NINE_SLICE_00),
          TextBox(18, {19, CM, 0, -1, 200, 37}, u"立派なコンビニを経営してくれて\n住民も喜んでいます。").Space(2),
        Sprite(24, {22, LT, 79, 41, 60, 30}, ComSeb::LETTER_01),
        Sprite(25, {22, LT, 55, 59, 30, 30}, ComSeb::CHARA_TARVEXJUMP),
      Sprite(14, {5, LT, 138, 62, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(23),
      Box(23, {5, CM, 0, 0, 218, 96}, kWhite).Hidden(),
    Panel(7, {3, CB, 1, -37, 224, 63}, Win::NINE_SLICE_02),
      TextBox(21, {7, CM, 1, -1, 212, 47}, u"よかったらストアに<br>レビューをお願いします。").Space(4).Hidden(),
    Panel(9, {3, CB, 39, -3, 140, 30}, Win::NINE_SLICE_NEW_CUSTOMER00).Button(Key::_0, {0, 50, 50, 50}).NoPress().Hidden(),
      TextBox(13, {9, CM, 0, 0, 108, 20}, u"レビューする"),
      Image(30, {9, LT, 111, -34, 36, 36}, Icon::ICON_CALLOUT).Bob(2, 30),
        Sprite(26, {30, LT, -13, -15, 60, 60}, Res::RESCHIP_SEB::PRESENT),
          TextBox(32, {26, LT, 14, 22, 31, 11}, u"GET", {8, kGold}).Outline(kBlack).Fill(kTeal),
        Sprite(29, {30, LT, 1, 16, 14, 14}, IconSeb::ICON_PITOGRAPH).Frame(2),
        Number(31, {30, LT, 32, 18}, NumSeb::NUM_8X10_W, RT, Var<&S::GetRewardAmount>),
};
// Box 23 is white and covers the picture until it has faded at frame 15. Panel 19 is 43 high and
// starts at y -43, wholly above the clip of group 22, then slides to 3 in frames 16 to 30. Button
// 9 appears at 46, the close button and the request at 59, the last of the 60 frames.
constexpr KeyFrame kKeys[] = {
  Hold(23, 0),                 Ease(23, 1, 15).Alpha(0),
  Hold(19, 0, 16).At(3, -43),  Ease(19, 16, 30).At(3, 3),
  Hold(9, 46, 14),
  Hold(4, 59),
  Hold(21, 59),
};
// clang-format on
constexpr MyFrameEvent kEvents[] = {{.frame = 59}};
constexpr Layout kLayout = For<S>({.name = u"SubFormReview",
                                   .elements = kElements,
                                   .jingle = {SoundDefine::JingleReview, 10},
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = 60,
                                   .right = SoftLabel::NONE,
                                   .firstFocus = 9});

}  // namespace game::layout::review

namespace game {

SubFormReview::SubFormReview() : SubFormEx(layout::review::kLayout) {}

bool SubFormReviewSub::Update() {
    // The back key is handled before the base class sees the frame, so SubFormReview::Update isn't
    // run on that one.
    if (!canvas_().CheckKeyPulse(Canvas::KEY_BACK)) return SubFormReview::Update();
    PlaySe(Key::BACK);
    Final();
    return true;
}

bool SubFormReviewSub::OnTouch(Key::ID keyId) {
    // Both buttons return true; this one does so without the reward.
    if (keyId == Key::_1) {
        AppData::PlaySe(SoundDefine::CloseSubForm);
        return true;
    }
    if (keyId != Key::_0) return false;
    AppData::PlaySe(SoundDefine::Decide);
    Servers::OpenPage(Jp() ? MyConfig::SHARE_URL_JP() : MyConfig::SHARE_URL_EN());
    // The reward follows the press itself: nothing that OpenPage might return is used here.
    ScriptEvent::ExecEvent(EventData::REVIEW_REWARD);
    return true;
}

}  // namespace game
