#pragma once

#include <array>
#include <string_view>
#include <type_traits>
#include <utility>

/// What the compiler knows about the values of an `enum class`.
namespace tarvex::EnumArray {

inline constexpr int kMostValues = 256;  // from 0 on

template <class E>
concept Enumeration = std::is_enum_v<E> && !std::is_convertible_v<E, int>;

/// Empty for a number without a name.
template <auto Value>
constexpr std::string_view NameOf() {
    // "… [with auto Value = space::Kind::First; …]" or "… [Value = space::Kind::First]", else
    // "(space::Kind)5"
    constexpr std::string_view kMark = "Value = ", kFunction = __PRETTY_FUNCTION__;
    constexpr std::size_t kBegin = kFunction.find(kMark) + kMark.size();
    constexpr std::string_view kValue =
        kFunction.substr(kBegin, kFunction.find_first_of(";]", kBegin) - kBegin);
    constexpr std::string_view kName = kValue.substr(kValue.find_last_of(":)") + 1);
    return kName[0] >= '0' && kName[0] <= '9' ? std::string_view() : kName;
}

template <Enumeration E>
inline constexpr auto kNames = []<int... Values>(std::integer_sequence<int, Values...>) {
    return std::array{NameOf<static_cast<E>(Values)>()...};
}
(std::make_integer_sequence<int, kMostValues>());

/// Of a table indexed by the enumeration: one more than its largest value.
template <Enumeration E>
constexpr int GetLength() {
    int length = kMostValues;
    while (length > 0 && kNames<E>[static_cast<std::size_t>(length - 1)].empty())
        --length;
    return length;
}

}  // namespace tarvex::EnumArray
