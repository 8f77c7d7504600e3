/*
 * Tests, sets and clears masks, and joins two halves into an integer of twice the width or splits
 * it again. The mask functions first bring both operands to one common type. Split undoes the
 * signed Join of the same width.
 */
#pragma once

#include "base/port/Unmasked.h"

#include <cstdint>
#include <type_traits>

/// Flags and halves of integers. A "bit" is a mask of any number of bits.
namespace tarvex::BitUtil {

/// The wider of both, so that no bit is lost.
template <class T, class B>
using Bits = std::common_type_t<port::Unmasked<T>, port::Unmasked<B>>;

/// Whether any of the bits is set.
template <class T, class B>
constexpr bool Check(const T& value, const B& bit) {
    // One shared bit is enough: 6 and 3 share 2, so the answer is true. An empty mask gives false.
    return (port::UnmaskAs<Bits<T, B>>(value) & port::UnmaskAs<Bits<T, B>>(bit)) != 0;
}
template <class T, class B, class R = Bits<T, B>>
constexpr R On(const T& value, const B& bit) {
    return static_cast<R>(port::UnmaskAs<R>(value) | port::UnmaskAs<R>(bit));
}
template <class T, class B, class R = Bits<T, B>>
constexpr R Off(const T& value, const B& bit) {
    // The complement is taken in the common type, so a narrow mask doesn't clear the upper bits of
    // a wide value.
    return static_cast<R>(port::UnmaskAs<R>(value) & ~port::UnmaskAs<R>(bit));
}

template <class Half>
struct Halves {
    Half high, low;
    friend constexpr bool operator==(const Halves&, const Halves&) = default;
};

constexpr std::int16_t Join(std::int8_t high, std::int8_t low) {
    // Without the unsigned cast a negative low half would spread its sign over the high one.
    // Join(1, -1) is 256 | 255 = 511.
    return static_cast<std::int16_t>(high * 256 | static_cast<std::uint8_t>(low));
}
constexpr std::int16_t Join(std::uint8_t high, std::uint8_t low) {
    // The result is signed even here: 128 and 0 give -32768.
    return static_cast<std::int16_t>(high << 8 | low);
}
constexpr std::int32_t Join(std::int16_t high, std::int16_t low) {
    return high * 65536 | static_cast<std::uint16_t>(low);
}
constexpr std::int64_t Join(std::int32_t high, std::int32_t low) {
    // The factor is 64 bits wide, so the product is not cut to 32.
    return high * (std::int64_t{1} << 32) | static_cast<std::uint32_t>(low);
}
constexpr Halves<std::int8_t> Split(std::int16_t value) {
    // The shift keeps the sign and the cast keeps the low byte: 511 gives 1 and -1, which Join
    // turns back into 511.
    return {static_cast<std::int8_t>(value >> 8), static_cast<std::int8_t>(value)};
}
constexpr Halves<std::int16_t> Split(std::int32_t value) {
    return {static_cast<std::int16_t>(value >> 16), static_cast<std::int16_t>(value)};
}
constexpr Halves<std::int32_t> Split(std::int64_t value) {
    return {static_cast<std::int32_t>(value >> 32), static_cast<std::int32_t>(value)};
}

}  // namespace tarvex::BitUtil
