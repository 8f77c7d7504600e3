#pragma once

#include "base/resources/Seb.h"
#include "base/types/Point.h"

#include <limits>

namespace tarvex::framework {

class TfBuilding;

/// Draws what belongs to a building, mirrored where the building stands turned against its model. Points are
/// lifted by their height.
/// Nothing in this game uses it.
namespace SebEx {

/// That of the point.
inline constexpr float kOwnDepth = std::numeric_limits<float>::quiet_NaN();

/// A mirrored picture is drawn from the other side of its chip.
void Rotate(const TfBuilding& b, float& x, int& frame);

void Render(Seb& seb, Graphics& g, const PointF& pos, float depth, int frame, const TfBuilding& b,
            int layer = -1);
inline void Render(Seb& seb, Graphics& g, const PointF& pos, int frame, const TfBuilding& b, int layer = -1) {
    Render(seb, g, pos, kOwnDepth, frame, b, layer);
}
void Draw(Seb& seb, Graphics& g, const PointF& pos, int frame, const TfBuilding& b, int layer = -1);

}  // namespace SebEx
}  // namespace tarvex::framework
