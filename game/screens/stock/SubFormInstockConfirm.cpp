/*
 * Tells the player that the emergency delivery has come, with a driver, a balloon and a short
 * jingle. The constructor stores the number for the window's title and leaves the running of the
 * form to Notice.
 */
#include "game/screens/stock/SubFormInstockConfirm.h"

#include "game/screens/base/Screen.h"
#include "resid/sound.h"

namespace game::layout::instock_confirm {

using S = SubFormInstockConfirm;

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 226, 123}, Kit::WINDOW_BASE, u"在庫を<0>個補充しました").Args(Var<&S::insPurchaseNum_>).Button(Key::_0, {60, 60, 60, 60}).NoFocus(),
    Image(5, {3, LT, 4, 26, 218, 93}, Ev::BACKGROUND00).Part({0, 3, 218, 93}),
      Sprite(7, {5, LT, 98, 84, 36, 45}, ComSeb::FIGURE_DRIVER).Flip().Every(5),
        Balloon(8, {7, LT, -1, -24}, u"おまたせ"),
      Sprite(9, {5, LT, 150, 84, 30, 30}, ComSeb::CHARA_SECRETARY3B).Every(2),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormInstockConfirm",
                                   .elements = kElements,
                                   .jingle = {::R::Sound::JINGLE_HAPPY_SHORT_BD, 14}});

}  // namespace game::layout::instock_confirm

namespace game {

SubFormInstockConfirm::SubFormInstockConfirm() : SubFormEx(layout::instock_confirm::kLayout) {}

SubFormInstockConfirmSub::SubFormInstockConfirmSub(int purchaseNum) : Notice({.fixedAt = TOTAL_SPAN}) {
    // Set in the body because the field belongs to a base class, which an initializer list can't
    // reach. With 50 the title reads 在庫を50個補充しました.
    insPurchaseNum_ = purchaseNum;
}

}  // namespace game
