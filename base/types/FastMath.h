/*
 * Wraps the standard functions for callers who work with floats and degrees: angles are turned
 * into radians on the way in and back into degrees on the way out. The trigonometry itself runs in
 * double and is rounded to float at the end. Two more functions convert to and from fixed point.
 */
#pragma once

#include "base/port/Core.h"
#include "base/port/JMath.h"

#include <cmath>
#include <cstdint>

namespace tarvex {

/// Single-precision functions whose angles are in degrees.
struct FastMath {
    static constexpr float Abs(float a) noexcept { return a < 0 ? -a : a; }
    static float Sqrt(float x) noexcept { return std::sqrt(x); }
    static float Sin(float a) noexcept { return static_cast<float>(std::sin(port::JMath::ToRadians(a))); }
    static float Cos(float a) noexcept { return static_cast<float>(std::cos(port::JMath::ToRadians(a))); }
    static float Tan(float a) noexcept {
        // An infinite or NaN angle gives 0 instead of NaN.
        return std::isfinite(a) ? static_cast<float>(std::tan(port::JMath::ToRadians(a))) : 0.0f;
    }
    /// Throws ArithmeticException outside -1..1.
    static float Asin(float a) {
        if (a < -1 || a > 1) throw port::ArithmeticException(Concat(u"asin OutOfRange:", a, u" / [-1, 1]"));
        // NaN gets past the range test, since both comparisons with it are false.
        if (std::isnan(a)) throw port::ArgumentException();
        return static_cast<float>(port::JMath::ToDegrees(std::asin(static_cast<double>(a))));
    }
    // Without the check of Asin: outside -1..1 the result is NaN.
    static float Acos(float a) noexcept {
        return static_cast<float>(port::JMath::ToDegrees(std::acos(static_cast<double>(a))));
    }
    static float Atan(float a) noexcept {
        return static_cast<float>(port::JMath::ToDegrees(std::atan(static_cast<double>(a))));
    }
    /// b is the vertical argument. Opposite vectors give the same angle when b is negative.
    static float Atan2(float a, float b) noexcept {
        const double angle =
            port::JMath::ToDegrees(std::atan2(static_cast<double>(b), static_cast<double>(a)));
        // (1, -1) has -45 degrees and becomes 135, the same as (-1, 1).
        return static_cast<float>(b < 0 ? angle + 180 : angle);
    }

    /// 20.12 fixed point; throws ArgumentException when the value doesn't fit.
    static int FloatToInnerInt(float v) {
        // 4096 is 2 to the 12th, so 1.5 becomes 6144, and InnerIntToFloat makes 1.5 of it again.
        const float scaled = v * 4096;
        if (scaled > 2147483648.0f || scaled < -2147483648.0f) throw port::ArgumentException();
        return ToInt(scaled);
    }
    static constexpr float InnerIntToFloat(int v) noexcept { return static_cast<float>(v) * (1.0f / 4096); }
};

}  // namespace tarvex
