#pragma once

#include "base/port/Everywhere.h"

/// What one code unit is. Case is known for Latin, Greek and Cyrillic letters, whatever the locale.
namespace port::JCharacter {

inline constexpr char16_t MIN_VALUE = 0, MAX_VALUE = 0xFFFF;

constexpr bool IsAsciiDigit(char16_t unit) {
    return unit >= u'0' && unit <= u'9';
}
constexpr bool IsAsciiLetter(char16_t unit) {
    return (unit >= u'A' && unit <= u'Z') || (unit >= u'a' && unit <= u'z');
}
constexpr bool IsAsciiLetterOrDigit(char16_t unit) {
    return IsAsciiLetter(unit) || IsAsciiDigit(unit);
}

/// A decimal digit of any script.
bool IsDigit(char16_t unit);
bool IsWhiteSpace(char16_t unit);
bool IsLowerCase(char16_t unit);
bool IsUpperCase(char16_t unit);
char16_t ToLowerCase(char16_t unit);
char16_t ToUpperCase(char16_t unit);

}  // namespace port::JCharacter

EVERYWHERE(namespace JCharacter = port::JCharacter);
