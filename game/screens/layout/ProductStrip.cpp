#include "game/screens/layout/ProductStrip.h"

#include "base/graphics/Graphics.h"
#include "game/data/Data.h"
#include "game/resid/Res.h"
#include "resid/product.h"

namespace game::ProductStrip {

void DrawSmall(Graphics& g, const Ref<Image>& image, float x, float y) {
    const int width = image->GetWidth(), height = image->GetHeight();
    g.DrawScaledImage(image, x, y, kScale * width, kScale * height, 0, 0, width, height);
}

void DrawProduct(Graphics& g, int productId, float x, float y) {
    x += (kPitch - kScale * 38) / 2;  // the pictures are wider than the slots
    const ProductData* product = Data::productData.Find(productId);
    if (!product) return DrawSmall(g, Res::GetImage(Res::RESPRODUCT_IMG::PRODUCT_NONE), x, y);
    DrawSmall(g, Res::GetImage(Res::Package::product, product->img_), x, y);
    if (product->isMaxLv()) DrawSmall(g, Res::GetImage(Res::RESPRODUCT_IMG::PRODUCT_UP), x, y);
}

}  // namespace game::ProductStrip
