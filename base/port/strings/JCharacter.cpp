/*
 * Classifies and converts single UTF-16 units by ranges and fixed offsets, without locale or
 * state. ToLowerCase holds the letter ranges; ToUpperCase searches for a unit that it maps back,
 * and the two case tests ask whether a conversion changes the unit. A new range in ToLowerCase
 * therefore affects the other three.
 */
#include "base/port/strings/JCharacter.h"

#include <algorithm>
#include <string_view>

namespace port::JCharacter {

bool IsDigit(char16_t unit) {
    static constexpr char16_t kZeros[] = {0x0030, 0x0660, 0x06F0, 0x07C0, 0x0966, 0x09E6, 0x0A66, 0x0AE6,
                                          0x0B66, 0x0BE6, 0x0C66, 0x0CE6, 0x0D66, 0x0DE6, 0x0E50, 0x0ED0,
                                          0x0F20, 0x1040, 0x1090, 0x17E0, 0x1810, 0x1946, 0x19D0, 0x1A80,
                                          0x1A90, 0x1B50, 0x1BB0, 0x1C40, 0x1C50, 0xA620, 0xA8D0, 0xA900,
                                          0xA9D0, 0xA9F0, 0xAA50, 0xABF0, 0xFF10};
    // Each entry is the zero of ten consecutive digits: 0x0665 lies in the ten from 0x0660.
    return std::ranges::any_of(kZeros, [unit](char16_t zero) { return unit >= zero && unit < zero + 10; });
}

bool IsLowerCase(char16_t unit) {
    // The conversions leave these letters as they are, so they would otherwise not count as lower
    // case.
    constexpr std::u16string_view kWithoutPartner = u"\u00B5ßıĸŉſΐάέήίΰςϊϋόύώ";
    return ToUpperCase(unit) != unit || kWithoutPartner.find(unit) != kWithoutPartner.npos;
}

bool IsUpperCase(char16_t unit) {
    constexpr std::u16string_view kWithoutPartner = u"İẞΆΈΉΊΌΎΏΪΫ";
    return ToLowerCase(unit) != unit || kWithoutPartner.find(unit) != kWithoutPartner.npos;
}

bool IsWhiteSpace(char16_t unit) {
    return (unit >= 0x09 && unit <= 0x0D) || unit == 0x20 || unit == 0x85 || unit == 0xA0 || unit == 0x1680 ||
           (unit >= 0x2000 && unit <= 0x200A) || unit == 0x2028 || unit == 0x2029 || unit == 0x202F ||
           unit == 0x205F || unit == 0x3000;
}

char16_t ToLowerCase(char16_t u) {
    if ((u >= u'A' && u <= u'Z') || (u >= 0xC0 && u <= 0xDE && u != 0xD7) ||
        (u >= 0x391 && u <= 0x3A9 && u != 0x3A2) || (u >= 0x410 && u <= 0x42F) ||
        (u >= 0xFF21 && u <= 0xFF3A))
        return static_cast<char16_t>(u + 32);
    if (u >= 0x400 && u <= 0x40F) return static_cast<char16_t>(u + 80);
    // Here capital and small letter are neighbours, the capital on the even or the odd number
    // depending on the range: 0x100 goes to 0x101, 0x139 to 0x13A.
    const bool evenUpper = (u >= 0x100 && u <= 0x12F) || (u >= 0x132 && u <= 0x137) ||
                           (u >= 0x14A && u <= 0x177) || (u >= 0x1E00 && u <= 0x1E95) ||
                           (u >= 0x1EA0 && u <= 0x1EFF);
    const bool oddUpper = (u >= 0x139 && u <= 0x148) || (u >= 0x179 && u <= 0x17E);
    if ((evenUpper && u % 2 == 0) || (oddUpper && u % 2 == 1)) return static_cast<char16_t>(u + 1);
    return u == 0x178 ? char16_t(0xFF) : u;
}

char16_t ToUpperCase(char16_t u) {
    // The three distances used by ToLowerCase. Mapping back rejects wrong guesses: for 0x101 the
    // units 0xE1 and 0xB1 fail and 0x100 fits.
    for (char16_t candidate : {char16_t(u - 32), char16_t(u - 80), char16_t(u - 1)}) {
        if (candidate != u && ToLowerCase(candidate) == u) return candidate;
    }
    return u == 0xFF ? char16_t(0x178) : u;
}

}  // namespace port::JCharacter
