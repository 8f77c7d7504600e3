/*
 * Draws the record in a pack by asking for it as one type after another. People are drawn as
 * standing figures and products as their image, both placed by the same anchor rule.
 */
#include "game/app/DataPack.h"

#include "base/graphics/Graphics.h"
#include "game/data/Data.h"
#include "game/resid/Res.h"
#include "game/store/AppDraw.h"
#include "resid/body.h"

namespace game {

void DataPack::Draw(Graphics& g, float x, float y, Directions direction, int anchor) const {
    const auto person = [&](int type, const auto& record) {
        // A null record means the pack gave nothing for that type, so the four calls below can be
        // made without asking first.
        if (!record) return;
        constexpr Size kFigure{16, 26};
        const Point at =
            Graphics::GetAnchorPosition(ToInt(x), ToInt(y), kFigure.Width, kFigure.Height, anchor);
        // The anchor yields the box's upper left corner, but a figure is placed by the middle of
        // its feet: a corner at 100, 50 becomes 108, 76.
        AppDraw::DrawCharacter(g, type, at.X + kFigure.Width / 2, at.Y + kFigure.Height, record->id_,
                               direction == Directions::Right ? R::Body::STAND_D_U : R::Body::STAND_D, 0);
    };
    person(AppDraw::CLERK, Get<ClerkData>());
    person(AppDraw::CUSTOMER, Get<CustomerData>());
    person(AppDraw::RIVAL_CLERK, Get<RivalClerkData>());
    person(AppDraw::EVENT_CUSTOMER, Get<EventCustomerData>());

    if (const Ref<ProductData> product = Get<ProductData>()) {
        const Ref<Image>& image = Res::GetImage(Res::Package::product, product->img_);
        const PointF at = Graphics::GetAnchorPositionF(x, y, image->GetWidth(), image->GetHeight(), anchor);
        g.DrawImage(image, at.X, at.Y);
    }
}

}  // namespace game
