/*
 * Works out positions, fades and level-based values from a frame or level the caller counts, and
 * places objects within an area. No state is kept between calls, so the same arguments give the
 * same result. The centring helpers pass the game's screen size to the general anchor function,
 * and the last one also moves the drawing origin.
 */
#include "game/formkit/MyMath.h"

#include "base/graphics/Graphics.h"
#include "framework/world/surfaces/TfGameView.h"

#include <cmath>
#include <numbers>

namespace MyFormEditor::MyMath {

tarvex::Vector3D GetPosByCos(int maxFrame, int counter, const tarvex::Vector3D& startPos,
                             const tarvex::Vector3D& endPos) {
    return {GetPosByCos(maxFrame, counter, startPos.x, endPos.x),
            GetPosByCos(maxFrame, counter, startPos.y, endPos.y),
            GetPosByCos(maxFrame, counter, startPos.z, endPos.z)};
}

float GetPosByCosMaxToMinSpeed(int maxFrame, int counter, float startPos, float endPos) {
    // The end is reached at maxFrame - 1 and cut to a whole number; earlier frames keep their
    // fraction. Frame 5 of 10 from 0 to 100 gives sin(pi / 4) * 100, about 70.7.
    if (counter + 1 >= maxFrame || maxFrame == 0) return std::trunc(endPos);
    return static_cast<float>(startPos +
                              (endPos - startPos) * std::sin(counter * (std::numbers::pi / 2) / maxFrame));
}

int GetAutoAlpha(int currentFrame, int moveFrame, int waitFrame, int alphaMin, int alphaMax) {
    if (moveFrame <= 0) return alphaMin;
    // With 20 moving and 10 waiting frames the cycle has 30: alphaMin at 0, alphaMax at 10,
    // alphaMin from 20 to 29.
    const int frame = currentFrame % (moveFrame + std::max(waitFrame, 0));
    if (frame > moveFrame) return alphaMin;
    const double wave = std::cos(2 * std::numbers::pi / moveFrame * frame + std::numbers::pi);
    return alphaMin + ToInt((wave + 1) * 0.5 * (alphaMax - alphaMin));
}

int GetParameter(int firstValue, int maxValue, int level, int maxLevel, bool isLimitMax) {
    if (maxLevel == 0) return firstValue;
    // The product is taken in 64 bits, before the division. From 10 to 50, level 3 of 4 gives 10 +
    // 3 * 40 / 4 = 40; level 6 gives 70 unless limited.
    const std::int64_t steps = isLimitMax ? std::min(level, maxLevel) : level;
    return firstValue + static_cast<int>(steps * (maxValue - firstValue) / maxLevel);
}

void DrawCircle(Graphics& g, float centerX, float centerY, float redius, int vertexNum, float rot) {
    const auto corner = [&](int i) {
        const double angle = 2 * std::numbers::pi / vertexNum * i + rot;
        return tarvex::PointF(static_cast<float>(centerX + std::sin(angle) * redius),
                              static_cast<float>(centerY + std::cos(angle) * redius));
    };
    for (int i = 0; i < vertexNum; ++i) {
        // For i = 0 the neighbour is corner(-1), the same point as the last corner, which closes
        // the polygon.
        const tarvex::PointF a = corner(i), b = corner(i - 1);
        g.FillTriangle(a.X, a.Y, b.X, b.Y, centerX, centerY);
    }
}

Pos GetAnchorPos(int objectW, int objectH, int offsetX, int offsetY, int areaW, int areaH, int anchor) {
    Pos pos;
    if (anchor & (Graphics::ANCHOR_CENTER | ANCHOR_WIDTH_CENTER)) pos.x = (areaW - objectW) / 2;
    if (anchor & (Graphics::ANCHOR_CENTER | ANCHOR_HEIGHT_CENTER)) pos.y = (areaH - objectH) / 2;
    // Sides are tested after the centres and so win over them on their axis.
    if (anchor & Graphics::ANCHOR_TOP) pos.y = 0;
    if (anchor & Graphics::ANCHOR_BOTTOM) pos.y = areaH - objectH;
    if (anchor & Graphics::ANCHOR_LEFT) pos.x = 0;
    if (anchor & Graphics::ANCHOR_RIGHT) pos.x = areaW - objectW;
    return {pos.x + offsetX, pos.y + offsetY};
}

Pos GetAnchorPos(int objectW, int objectH) {
    const tarvex::Size screen = tarvex::framework::TfGameView::GameSize();
    return GetAnchorPos(objectW, objectH, 0, 0, screen.Width, screen.Height, Graphics::ANCHOR_CENTER);
}

Pos SetOffsetPosCenter(Graphics& g, int objectW, int objectH, int offsetY, int areaH) {
    const tarvex::Size screen = tarvex::framework::TfGameView::GameSize();
    const Pos pos = GetAnchorPos(objectW, objectH, 0, offsetY, screen.Width,
                                 areaH == -1 ? screen.Height : areaH, Graphics::ANCHOR_CENTER);
    // The origin stays moved after the return.
    g.SetOrigin(pos.x, pos.y);
    return pos;
}

}  // namespace MyFormEditor::MyMath
