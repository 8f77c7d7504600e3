#pragma once

#include "base/types/Point.h"

#include <cmath>
#include <limits>

namespace tarvex {

/// The result of a hit test. DeltaTime is where along the tested movement the hit happens (0..1), 1 for a hit
/// without a position and NaN for a miss.
struct Hit {
    static constexpr float kNone = std::numeric_limits<float>::quiet_NaN();

    PointF CrossPoint;
    float DeltaTime = kNone;

    constexpr Hit() noexcept = default;
    constexpr Hit(bool isHit) noexcept : Hit(kNone, kNone, kNone, isHit ? 1.0f : kNone) {}
    constexpr Hit(const PointF& cross, float deltaTime) noexcept : CrossPoint(cross), DeltaTime(deltaTime) {}
    constexpr Hit(float x, float y, float h, float deltaTime) noexcept
        : CrossPoint(x, y, h), DeltaTime(deltaTime) {}

    constexpr bool IsHit() const noexcept { return DeltaTime == DeltaTime; }
    constexpr explicit operator bool() const noexcept { return IsHit(); }
};

}  // namespace tarvex
