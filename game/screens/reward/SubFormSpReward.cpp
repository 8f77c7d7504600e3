/*
 * Presents one product in a short animation of 30 frames. The constructor looks the product up by
 * id and copies its picture and name into the fields that the layout reads. Update offers the next
 * key once the timeline stands on END, and OnClick closes the screen when SkipOrClose agrees.
 */
#include "game/screens/reward/SubFormSpReward.h"

#include "game/data/Data.h"
#include "game/screens/base/Notice.h"
#include "game/screens/base/Screen.h"
#include "game/state/Helpers.h"

namespace game::layout::sp_reward {

using S = SubFormSpReward;

// clang-format off
constexpr Element kElements[] = {
  Pattern(24, kScreen, Win::TILE_BG00).Early(),
  Image(6, {2, CM, 0, -33, 218, 96}, Ev::COMPETITION_EV).Part({0, 0, 218, 96}),
    Sprite(7, {6, LT, 111, 67, 7, 7}, FxSeb::KIRAKIRA).Every(2),
    Hook(8, {6, CM, 2, 43}, Call<&S::OnDrawCustomer>),
  Window(4, {2, LT, 0, 48, 220, 54}, Win::NINE_SLICE_00),
    TextBox(31, {4, CM, 0, 0, 200, 40}, u"<0>").Args(Var<&S::productName_>),
    Panel(10, {4, CM, 0, -60, 62, 50}, Win::NINE_SLICE_00).Mode(Fade),
      Sprite(27, {10, CM, 0, 0, 46, 34}, ComSeb::WINDOW_PRODUCT_06).AlphaOf(10),
        Sprite(14, {27, CM, 0, 0, 38, 24}, ProductSeb::PRODUCTIMG).Pic(Var<&S::productImg_>).AlphaOf(10),
        Sprite(28, {27, CM, 0, 0, 46, 34}, ComSeb::WINDOW_PRODUCT_06).Frame(1).AlphaOf(10),
      Sprite(30, {10, LT, 48, 36, 32, 32}, FxSeb::SHINING).Scale(50).Every(2).AlphaOf(10),
      Sprite(29, {10, LT, 13, 13, 32, 32}, FxSeb::SHINING).Scale(50).Every(2).AlphaOf(10),
};
// The panel with the product fades in while it moves up to -80 over 12 frames, then settles at -70
// over the 17 frames from 13 on, which brings it to the end of the timeline.
constexpr KeyFrame kKeys[] = {
  Hide(7, 12, 18),
  Hide(4, 0, 2),
  Hold(10, 0).Alpha(0), Ease(10, 1, 12).At(0, -80).Alpha(255), Ease(10, 13, 17).At(0, -70),
};
// clang-format on
constexpr MyFrameEvent kEvents[] = {{.frame = 0, .id = S::START, .stop = false, .sound = 16}, {29, S::END}};
// Frames run from 0 to 29, with END on the last. START on frame 0 has stop turned off, so it gives
// its sound and lets the timeline run on.
constexpr Layout kLayout = For<S>({.name = u"SubFormSpReward",
                                   .elements = kElements,
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = 30,
                                   .right = SoftLabel::NONE,
                                   .rootKey = Key::_0});

}  // namespace game::layout::sp_reward

namespace game {

SubFormSpReward::SubFormSpReward() : SubFormEx(layout::sp_reward::kLayout) {}

SubFormSpRewardSub::SubFormSpRewardSub(int productId) {
    // An unknown id is only traced: the screen still opens, with picture 0 and an empty name.
    if (const ProductData* product = Data::productData.Find(productId)) {
        productImg_ = product->img_;
        productName_ = product->name_;
    } else {
        Trace(u"There is no product ", productId, u" to present.");
    }
}

bool SubFormSpRewardSub::Update() {
    // Set before the base class updates, so that it sees the label that fits the current frame.
    defaultSoftId2_ = IsOnTimeLineFrame(END) ? SoftLabel::NEXT : SoftLabel::NONE;
    return SubFormSpReward::Update();
}

bool SubFormSpRewardSub::OnClick(Key::ID keyId) {
    // The key is tested first, so that other keys never reach SkipOrClose.
    if (IsTapOrSoftKey(*this, keyId) && SkipOrClose(END)) Pop(false);
    return false;
}

}  // namespace game
