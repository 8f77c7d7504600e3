#pragma once

#include "base/port/Exception.h"

#include <concepts>
#include <cstdint>
#include <limits>

namespace port {

/// Truncates toward zero and saturates; NaN gives 0.
template <std::integral To, std::floating_point From>
constexpr To Truncate(From value) noexcept {
    constexpr From low = static_cast<From>(std::numeric_limits<To>::min());
    constexpr From high = static_cast<From>(std::numeric_limits<To>::max());
    if (value != value) return 0;
    if (value <= low) return std::numeric_limits<To>::min();
    if (value >= high) return std::numeric_limits<To>::max();
    return static_cast<To>(value);
}
template <std::floating_point From>
constexpr int ToInt(From value) noexcept {
    return Truncate<int>(value);
}
template <std::floating_point From>
constexpr std::int64_t ToLong(From value) noexcept {
    return Truncate<std::int64_t>(value);
}

/// Sums and products that stay at the end of the range instead of wrapping.
template <std::signed_integral T>
constexpr T SaturatingAdd(T a, T b) noexcept {
    T sum = 0;
    if (!__builtin_add_overflow(a, b, &sum)) return sum;
    return b < 0 ? std::numeric_limits<T>::min() : std::numeric_limits<T>::max();
}
template <std::signed_integral T>
constexpr T SaturatingMultiply(T a, T b) noexcept {
    T product = 0;
    if (!__builtin_mul_overflow(a, b, &product)) return product;
    return (a < 0) != (b < 0) ? std::numeric_limits<T>::min() : std::numeric_limits<T>::max();
}

/// Division by a value from outside: zero throws, and the smallest number by -1 wraps instead of ending the
/// process.
template <std::signed_integral T>
constexpr T Divide(T a, std::type_identity_t<T> b) {
    if (b == 0) throw DivideByZeroException(u"division by zero");
    return b == -1 ? static_cast<T>(0 - a) : static_cast<T>(a / b);
}
template <std::signed_integral T>
constexpr T Remainder(T a, std::type_identity_t<T> b) {
    if (b == 0) throw DivideByZeroException(u"division by zero");
    return b == -1 ? T(0) : static_cast<T>(a % b);
}

/// An element by an index that comes from data, a save or a script.
template <class List>
constexpr decltype(auto) At(List&& list, std::int64_t index) {
    if (index < 0 || index >= static_cast<std::int64_t>(std::size(list))) [[unlikely]]
        throw IndexOutOfRangeException(Concat(index, u" of ", std::size(list)));
    return std::forward<List>(list)[static_cast<std::size_t>(index)];
}

}  // namespace port
