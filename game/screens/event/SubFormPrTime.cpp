/*
 * Puts up a notice about a promotion, with the promotion's own icon when there is one to show. The
 * notice's constructor asks PRManager for the current month's choice, looks it up in the promotion
 * table and copies its frame number into the field that the layout's icon sprite reads.
 */
#include "game/screens/event/SubFormPrTime.h"

#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "game/store/business/PRManager.h"

namespace game::layout::pr_time {

using S = SubFormPrTime;

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 187, 61}, Win::NINE_SLICE_26).Button(Key::USER1, {200, 200, 200, 200}),
    Box(6, {3, CM, 0, 1, 177, 52}, kWhite).Lines({255, 235, 188}).Clip(1),
      Image(4, {6, CM, 1, 0, 218, 96}, Ev::BACKGROUND02).Mode(Fade).Alpha(74),
      TextBox(7, {6, LM, 45, 1, 124, 30}, u"宣伝による動きが\nあったようです", {12, kBlack, LM}).Space(2),
      Sprite(5, {6, LM, 5, 0, 36, 32}, IconSeb::PR_ICON_0).Frame(Var<&S::prSebFrame_>).If(Var<&S::HasPromotion>),
    Balloon(10, {3, LT, 28, 18}, u"昨晩実施しました"),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormPrTime",
                                   .elements = kElements,
                                   .jingle = {SoundDefine::JinglePrTime},
                                   .firstFocus = 3});

}  // namespace game::layout::pr_time

namespace game {

SubFormPrTime::SubFormPrTime() : SubFormEx(layout::pr_time::kLayout) {}

SubFormPrTimeSub::SubFormPrTimeSub() : Notice({.closeKey = Key::USER1}) {
    const int chosen = PRManager::GetInstance().GetSelectedPR(PRManager::MONTH::CURRENT);
    // A choice without a record leaves the frame at -1, so HasPromotion is false and the layout
    // leaves the icon out.
    if (const PromoteData* promotion = Data::promoteData.Find(chosen)) prSebFrame_ = promotion->sebFrame_;
}

}  // namespace game
