/*
 * Parses numbers from text and writes integers in a given base. Whole numbers go through
 * ParseDigits, which collects an unsigned magnitude under a limit set by the caller; the sign is
 * applied afterwards. Floating-point text is first reduced to the characters std::from_chars
 * accepts.
 */
#include "base/port/strings/JNumber.h"

#include <charconv>
#include <cmath>
#include <cstdlib>
#include <limits>

namespace port {
namespace {

constexpr int DigitOf(char16_t unit) {
    if (unit >= u'0' && unit <= u'9') return unit - u'0';
    if (unit >= u'a' && unit <= u'f') return unit - u'a' + 10;
    if (unit >= u'A' && unit <= u'F') return unit - u'A' + 10;
    // Above both radixes in use, so the caller's comparison with the radix rejects it.
    return 99;
}

[[noreturn]] void ThrowFormat(const Text& text) {
    throw FormatException(Concat(u"not a number: ", text));
}

/// Any number of digits; throws OverflowException above the limit.
std::uint64_t ParseDigits(const Text& text, std::u16string_view digits, unsigned radix, std::uint64_t limit) {
    if (digits.empty()) ThrowFormat(text);
    std::uint64_t value = 0;
    bool overflow = false;
    for (const char16_t unit : digits) {
        const auto digit = static_cast<unsigned>(DigitOf(unit));
        if (digit >= radix) ThrowFormat(text);
        // Tested before multiplying, since the product could wrap. With limit 127, "128" arrives
        // here with value 12 and digit 8: (127 - 8) / 10 is 11, so it overflows, while "127" gives
        // 12 and passes. The loop goes on after an overflow so that a bad character further on is
        // still reported as a format error.
        overflow = overflow || value > (limit - digit) / radix;
        value = value * radix + digit;
    }
    if (overflow) throw OverflowException(Concat(u"number out of range: ", text));
    return value;
}

}  // namespace

template <std::signed_integral T>
T Parse(const Text& text, int radix) {
    using Unsigned = std::make_unsigned_t<T>;
    if (!text) throw ArgumentException(u"no text to parse");
    if (radix == 16) return static_cast<T>(ParseDigits(text, text, 16, std::numeric_limits<Unsigned>::max()));

    const Text trimmed = text.Trim();
    std::u16string_view digits = trimmed;
    const bool negative = digits.starts_with(u'-');
    if (negative || digits.starts_with(u'+')) digits.remove_prefix(1);
    // The negative range reaches one further: "-128" fits an int8, "128" doesn't.
    const auto limit = static_cast<std::uint64_t>(std::numeric_limits<T>::max()) + (negative ? 1 : 0);
    const std::uint64_t value = ParseDigits(text, digits, 10, limit);
    // Negated as unsigned, because the magnitude of the smallest value doesn't fit the signed
    // type.
    return static_cast<T>(negative ? 0 - value : value);
}

template <std::floating_point T>
T Parse(const Text& text) {
    if (!text) throw ArgumentException(u"no text to parse");
    std::string number;
    bool fraction = false;  // behind the point or in the exponent, where nothing is grouped
    for (const char16_t unit : text.Trim()) {
        fraction = fraction || unit == u'.' || unit == u'e' || unit == u'E';
        // "1,234.5" becomes "1234.5"; a comma at the front or after the point falls through and is
        // refused.
        if (unit == u',' && !fraction && !number.empty()) continue;
        const bool sign = unit == u'+' || unit == u'-';
        if (!sign && unit != u'.' && unit != u'e' && unit != u'E' && DigitOf(unit) > 9) ThrowFormat(text);
        // from_chars takes no leading plus, so it is left out.
        if (unit != u'+' || !number.empty()) number.push_back(static_cast<char>(unit));
    }
    // "+-5" has lost its plus above and would otherwise pass as -5.
    if (number.starts_with('-') && text.Trim().StartsWith(u"+")) ThrowFormat(text);

    T value = 0;
    const char* end = number.data() + number.size();
    const auto [stop, error] = std::from_chars(number.data(), end, value);
    if (error == std::errc::invalid_argument || stop != end) ThrowFormat(text);
    if (error == std::errc::result_out_of_range) {
        // from_chars reports too large and too small alike, so the size as a double decides:
        // "1e-50" as a float gives 0, "1e50" throws.
        if (std::abs(std::strtod(number.c_str(), nullptr)) < 1) return 0;  // too small for the type
        throw OverflowException(Concat(u"number out of range: ", text));
    }
    return value;
}

// The template bodies are in this file, so a further type needs its own line here and in the
// header.
template std::int8_t Parse(const Text& text, int radix);
template std::int16_t Parse(const Text& text, int radix);
template std::int32_t Parse(const Text& text, int radix);
template std::int64_t Parse(const Text& text, int radix);
template float Parse(const Text& text);
template double Parse(const Text& text);

Text ToBitText(std::uint64_t bits, int radix) {
    // Enough for 64 bits in base 2, the longest case.
    char digits[64];
    const auto [end, error] = std::to_chars(digits, digits + sizeof digits, bits, radix);
    return Text::FromUtf8({digits, static_cast<std::size_t>(end - digits)});
}

Text ToRadixText(std::int64_t value, int radix) {
    if (radix < 2 || radix > 36) throw ArgumentOutOfRangeException(Concat(u"radix ", radix));
    // As unsigned, so that 0 - bits is also right for the smallest int64.
    const auto bits = static_cast<std::uint64_t>(value);
    return value < 0 ? u"-" + ToBitText(0 - bits, radix) : ToBitText(bits, radix);
}

}  // namespace port
