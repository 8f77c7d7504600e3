/*
 * Shows the picture of one product in a framed scene with a jingle. The constructor looks the
 * image up by product id, and Notice runs the form from there. The OnTouch override in the header
 * turns SELECT into _0, the layout's rootKey, so both keys take the same path.
 */
#include "game/screens/stock/SubFormNewProduct.h"

#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "resid/sound.h"

namespace game::layout::new_product {

using S = SubFormNewProduct;

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 128}, Win::NINE_SLICE_20),
    Group(12, {3, CT, 0, 16, 220, 96}).Clip(),
      Image(16, {12, LT, 1, -1, 218, 96}, Ev::EV_NEW_ITEM00),
        Sprite(17, {16, LT, 103, 30, 38, 24}, ProductSeb::PRODUCTIMG).Pic(Var<&S::productImgId_>),
    Panel(30, {3, LT, 10, 13, 220, 102}, Win::NINE_SLICE_00COVER),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormNewProduct",
                                   .elements = kElements,
                                   .jingle = {::R::Sound::JINGLE_HAPPY_B_ZT, 10},
                                   .right = SoftLabel::NONE,
                                   .rootKey = Key::_0});

}  // namespace game::layout::new_product

namespace game {

SubFormNewProduct::SubFormNewProduct() : SubFormEx(layout::new_product::kLayout) {}

SubFormNewProductSub::SubFormNewProductSub(int productId) {
    // The id must belong to a record in Data::productData, as its image is read at once. Only the
    // image is kept, not the id.
    productImgId_ = Data::productData[productId].img_;
    isIncludeKeyInputOnTouch_ = true;
}

}  // namespace game
