#pragma once

#include <cstdint>
#include <type_traits>
#include <utility>

namespace port {

template <class N>
concept Arithmetic = std::is_arithmetic_v<N>;
template <class E>
concept Enumeration = std::is_enum_v<E>;

/// A masked number (it names its type `Plain`) or an enumerator as a plain number; anything else as it is.
template <class T>
constexpr auto Unmask(const T& value) noexcept {
    if constexpr (requires { typename T::Plain; })
        return value.Value();
    else if constexpr (std::is_enum_v<T>)
        return static_cast<std::underlying_type_t<T>>(value);
    else
        return value;
}
template <class T>
using Unmasked = decltype(Unmask(std::declval<T>()));

/// The type that holds all these numbers. A signed one doesn't become unsigned.
template <class... T>
using Widest = std::conditional_t<std::is_unsigned_v<std::common_type_t<Unmasked<T>...>> &&
                                      (std::is_signed_v<Unmasked<T>> || ...),
                                  std::int64_t, std::common_type_t<Unmasked<T>...>>;

template <class To, class T>
constexpr To UnmaskAs(const T& value) noexcept {
    return static_cast<To>(Unmask(value));
}

}  // namespace port
