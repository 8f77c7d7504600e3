#pragma once

#include "base/port/Everywhere.h"

#include <type_traits>

/// Where these differ from the standard functions, the callers count on it.
namespace port::JMath {

inline constexpr double E = 2.718281828459045;
inline constexpr double PI = 3.141592653589793;

/// The smallest integer stays as it is.
template <class T>
constexpr T Abs(T value) {
    return value < 0 ? static_cast<T>(-value) : value + T(0);  // + 0 turns -0.0 into 0.0
}
/// b when one of them is no number.
template <class T>
constexpr T Max(T a, std::type_identity_t<T> b) {
    return a >= b ? a : b;
}
template <class T>
constexpr T Min(T a, std::type_identity_t<T> b) {
    return a <= b ? a : b;
}
/// min when the limits are the wrong way round.
template <class T>
constexpr T Clamp(T value, std::type_identity_t<T> min, std::type_identity_t<T> max) {
    const T low = value > max ? max : value;
    return low < min ? min : low;
}
constexpr double ToDegrees(double radians) {
    return radians * 180 / PI;
}
constexpr double ToRadians(double degrees) {
    return degrees * PI / 180;
}

}  // namespace port::JMath

EVERYWHERE(namespace JMath = port::JMath);
