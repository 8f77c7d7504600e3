/*
 * Draws the small picture of one product centred on its slot, with a mark on top at the highest
 * level.
 */
#include "game/screens/layout/ProductStrip.h"

#include "base/graphics/Graphics.h"
#include "game/data/Data.h"
#include "game/resid/Res.h"
#include "resid/product.h"

namespace game::ProductStrip {

void DrawProduct(Graphics& g, int productId, float x, float y) {
    constexpr int kWidth = 24;
    // (17.8 - 24) / 2 is -3.1, so neighbouring pictures overlap by 6.2.
    x += (kPitch - kWidth) / 2;  // the pictures are wider than the slots
    const ProductData* product = Data::productData.Find(productId);
    // An id without a product draws frame 0.
    Res::GetSeb(Res::RESPRODUCT_SEB::SMALL)->Draw(g, x, y, product ? product->img_ : 0);
    if (product && product->isMaxLv()) g.DrawImage(Res::GetImage(Res::RESPRODUCT_IMG::SMALL_UP), x, y);
}

}  // namespace game::ProductStrip
