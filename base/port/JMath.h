#pragma once

#include "base/port/Everywhere.h"
#include "base/port/Unmasked.h"

/// Where these differ from the standard functions, the callers count on it. Numbers of several types, masked
/// ones too, give the widest plain type.
namespace port::JMath {

inline constexpr double E = 2.718281828459045;
inline constexpr double PI = 3.141592653589793;

/// The smallest integer stays as it is.
template <class N, class T = Unmasked<N>>
constexpr T Abs(const N& number) {
    const T value = Unmask(number);
    return static_cast<T>(value < 0 ? -value : value + T(0));  // + 0 turns -0.0 into 0.0
}
/// b when one of them is no number.
template <class A, class B, class T = Widest<A, B>>
constexpr T Max(const A& a, const B& b) {
    const T x = UnmaskAs<T>(a), y = UnmaskAs<T>(b);
    return x >= y ? x : y;
}
template <class A, class B, class T = Widest<A, B>>
constexpr T Min(const A& a, const B& b) {
    const T x = UnmaskAs<T>(a), y = UnmaskAs<T>(b);
    return x <= y ? x : y;
}
/// min when the limits are the wrong way round.
template <class V, class A, class B, class T = Widest<V, A, B>>
constexpr T Clamp(const V& value, const A& min, const B& max) {
    const T x = UnmaskAs<T>(value), least = UnmaskAs<T>(min), most = UnmaskAs<T>(max);
    const T low = x > most ? most : x;
    return low < least ? least : low;
}
constexpr double ToDegrees(double radians) {
    return radians * 180 / PI;
}
constexpr double ToRadians(double degrees) {
    return degrees * PI / 180;
}

}  // namespace port::JMath

EVERYWHERE(namespace JMath = port::JMath);
