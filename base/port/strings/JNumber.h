#pragma once

#include "base/port/Core.h"
#include "base/port/Everywhere.h"

#include <concepts>
#include <cstdint>

namespace port {

/// Decimal digits after an optional sign, blanks around them. With radix 16 hexadecimal digits only, read as
/// the bits of the type: "ff" is -1 as an int8. Throws FormatException, OverflowException, or
/// ArgumentException for a null text.
template <std::signed_integral T>
T Parse(const Text& text, int radix = 10);
/// Also takes a decimal point, an exponent and thousands separators.
template <std::floating_point T>
T Parse(const Text& text);

extern template std::int8_t Parse(const Text& text, int radix);
extern template std::int16_t Parse(const Text& text, int radix);
extern template std::int32_t Parse(const Text& text, int radix);
extern template std::int64_t Parse(const Text& text, int radix);
extern template float Parse(const Text& text);
extern template double Parse(const Text& text);

/// The bits in base 2, 8 or 16, lower case and without leading zeros.
Text ToBitText(std::uint64_t bits, int radix);
/// With a sign in place of the two's complement: -255 is "-ff" in base 16. Bases 2 to 36.
Text ToRadixText(std::int64_t value, int radix);

namespace JInteger {
inline constexpr std::int32_t MAX_VALUE = INT32_MAX, MIN_VALUE = INT32_MIN;
inline std::int32_t ParseInt(const Text& text, int radix = 10) {
    return Parse<std::int32_t>(text, radix);
}
/// The two's complement: -1 is "ffffffff".
inline Text ToHexString(std::int32_t value) {
    return ToBitText(static_cast<std::uint32_t>(value), 16);
}
inline Text ToOctalString(std::int32_t value) {
    return ToBitText(static_cast<std::uint32_t>(value), 8);
}
inline Text ToBinaryString(std::int32_t value) {
    return ToBitText(static_cast<std::uint32_t>(value), 2);
}
inline Text ToString(std::int32_t value, int radix = 10) {
    return ToRadixText(value, radix);
}
}  // namespace JInteger

namespace JLong {
inline constexpr std::int64_t MAX_VALUE = INT64_MAX, MIN_VALUE = INT64_MIN;
inline std::int64_t ParseLong(const Text& text, int radix = 10) {
    return Parse<std::int64_t>(text, radix);
}
inline Text ToString(std::int64_t value, int radix = 10) {
    return ToRadixText(value, radix);
}
}  // namespace JLong

namespace JFloat {
inline float ParseFloat(const Text& text) {
    return Parse<float>(text);
}
}  // namespace JFloat

}  // namespace port

EVERYWHERE(using port::Parse);
EVERYWHERE(namespace JInteger = port::JInteger);
EVERYWHERE(namespace JLong = port::JLong);
EVERYWHERE(namespace JFloat = port::JFloat);
