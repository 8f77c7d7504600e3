#pragma once

#include <cstdint>
#include <type_traits>

/// Flags and halves of integers. A "bit" is a mask of any number of bits.
namespace tarvex::BitUtil {

/// Whether any of the bits is set.
template <class T>
constexpr bool Check(T value, std::type_identity_t<T> bit) {
    return (value & bit) != 0;
}
template <class T>
constexpr T On(T value, std::type_identity_t<T> bit) {
    return static_cast<T>(value | bit);
}
template <class T>
constexpr T Off(T value, std::type_identity_t<T> bit) {
    return static_cast<T>(value & ~bit);
}

template <class Half>
struct Halves {
    Half high, low;
    friend constexpr bool operator==(const Halves&, const Halves&) = default;
};

constexpr std::int16_t Join(std::int8_t high, std::int8_t low) {
    return static_cast<std::int16_t>(high * 256 | static_cast<std::uint8_t>(low));
}
constexpr std::int16_t Join(std::uint8_t high, std::uint8_t low) {
    return static_cast<std::int16_t>(high << 8 | low);
}
constexpr std::int32_t Join(std::int16_t high, std::int16_t low) {
    return high * 65536 | static_cast<std::uint16_t>(low);
}
constexpr std::int64_t Join(std::int32_t high, std::int32_t low) {
    return high * (std::int64_t{1} << 32) | static_cast<std::uint32_t>(low);
}
constexpr Halves<std::int8_t> Split(std::int16_t value) {
    return {static_cast<std::int8_t>(value >> 8), static_cast<std::int8_t>(value)};
}
constexpr Halves<std::int16_t> Split(std::int32_t value) {
    return {static_cast<std::int16_t>(value >> 16), static_cast<std::int16_t>(value)};
}
constexpr Halves<std::int32_t> Split(std::int64_t value) {
    return {static_cast<std::int32_t>(value >> 32), static_cast<std::int32_t>(value)};
}

}  // namespace tarvex::BitUtil
