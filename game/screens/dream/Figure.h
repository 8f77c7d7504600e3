#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/store/AppDraw.h"
#include "game/store/people/BodySet.h"

namespace game {

/// A customer with the feet at (x, y), in a looping pose of the body package after so many updates.
/// Customer -1: nobody.
inline void DrawCustomerFigure(Graphics& g, int x, int y, int customerId, int pose, int updates,
                               float scale = 1) {
    if (customerId == -1) return;
    const bool isScaled = scale != 1 && SubFormEx::PushMatrix(g, scale, scale);
    AppDraw::DrawCharacter(g, AppDraw::CUSTOMER, x, y, customerId, pose,
                           BodySet::GetFrame(pose, updates, true));
    if (isScaled) SubFormEx::PopMatrix(g);
}

}  // namespace game
