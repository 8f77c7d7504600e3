#pragma once

#include "base/types/Vector3D.h"
#include "game/formkit/Rect.h"

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <type_traits>

namespace MyFormEditor::MyMath {

// --- Overlaps: what only touches doesn't overlap -----------------------------------------------------------

constexpr bool IsHit(int value1, int size1, int value2, int size2) {
    return value2 < value1 + size1 && value1 < value2 + size2;
}
constexpr bool IsHit(const Rect& a, const Rect& b) {
    return IsHit(a.x, a.width, b.x, b.width) && IsHit(a.y, a.height, b.y, b.height);
}
constexpr bool IsHit(const Rect& a, int x, int y, int width, int height) {
    return IsHit(a, {x, y, width, height});
}
constexpr bool IsHit(int x1, int y1, int width1, int height1, int x2, int y2, int width2, int height2) {
    return IsHit({x1, y1, width1, height1}, {x2, y2, width2, height2});
}

// --- Moves from startPos to endPos in maxFrame frames. The result has the type of the positions. -----------

template <class T>
concept Scalar = std::is_arithmetic_v<T>;

template <class T>
constexpr T Converted(double value) {
    if constexpr (std::integral<T>) return port::Truncate<T>(value);
    return static_cast<T>(value);
}

/// At constant speed.
template <Scalar C, Scalar A, Scalar B, class T = std::common_type_t<A, B>>
constexpr T GetPosConstant(int maxFrame, C counter, A startPos, B endPos) {
    if (counter >= maxFrame || maxFrame == 0) return endPos;
    return Converted<T>((T(endPos) - T(startPos)) * counter / maxFrame + startPos);
}
/// The same with the speed worked out first, which rounds differently.
template <Scalar A, Scalar B, class T = std::common_type_t<A, B>>
constexpr T GetPosConstSpeed(int maxFrame, int counter, A startPos, B endPos) {
    if (counter >= maxFrame || maxFrame == 0) return endPos;
    return Converted<T>(static_cast<float>(endPos - startPos) / maxFrame * counter + startPos);
}
/// Starts and ends slowly, and is there one frame early.
template <Scalar C, Scalar A, Scalar B, class T = std::common_type_t<A, B>>
constexpr T GetPosByCos(int maxFrame, C counter, A startPos, B endPos) {
    if (counter + 1 >= maxFrame || maxFrame == 0) return endPos;
    const double t = static_cast<float>(counter) / static_cast<float>(maxFrame);
    const auto distance = static_cast<double>(T(endPos) - T(startPos));
    return Converted<T>(t * t * 3 * distance - t * t * t * 2 * distance + static_cast<double>(startPos));
}
constexpr Pos GetPosByCos(int maxFrame, int counter, Pos startPos, Pos endPos) {
    return {GetPosByCos(maxFrame, counter, startPos.x, endPos.x),
            GetPosByCos(maxFrame, counter, startPos.y, endPos.y)};
}
tarvex::Vector3D GetPosByCos(int maxFrame, int counter, const tarvex::Vector3D& startPos,
                             const tarvex::Vector3D& endPos);
/// Starts at full speed and ends slowly, on a whole number.
float GetPosByCosMaxToMinSpeed(int maxFrame, int counter, float startPos, float endPos);

/// Rises from alphaMin to alphaMax and falls again in moveFrame frames, then rests for waitFrame.
int GetAutoAlpha(int currentFrame, int moveFrame, int waitFrame, int alphaMin, int alphaMax);
/// On the line from firstValue at level 0 to maxValue at maxLevel.
int GetParameter(int firstValue, int maxValue, int level, int maxLevel, bool isLimitMax);

template <Scalar T>
constexpr T ClampMin(T source, T min) {
    return std::max(source, min);
}

/// A filled polygon in the current colour; the first corner lies `rot` radians from straight down.
void DrawCircle(Graphics& g, float centerX, float centerY, float redius, int vertexNum, float rot = 0);

// --- Placing -----------------------------------------------------------------------------------------------

/// Beside the anchors of Graphics, whose centre here centres both ways.
inline constexpr int ANCHOR_WIDTH_CENTER = 256, ANCHOR_HEIGHT_CENTER = 512;

Pos GetAnchorPos(int objectW, int objectH, int offsetX, int offsetY, int areaW, int areaH, int anchor);
/// In the middle of the game's screen.
Pos GetAnchorPos(int objectW, int objectH);
/// Makes that the drawing origin. An areaH of -1 is the screen's height.
Pos SetOffsetPosCenter(Graphics& g, int objectW, int objectH, int offsetY = 0, int areaH = -1);

}  // namespace MyFormEditor::MyMath
