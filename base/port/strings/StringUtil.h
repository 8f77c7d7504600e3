#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"

#include <cstdint>
#include <vector>

namespace tarvex::StringUtil {

/// Fills the placeholders <0>, <1>… with the TAB-separated arguments, each translated. Later placeholders are
/// filled inside earlier arguments too. A name that ends in a title, "塾の先生", gets no "さん" after it.
Text Replace(const Text& value, const Text& args);
/// The same with arguments that are taken as they are.
Text Fill(const Text& value, const Text& args);
/// Unchanged when any of the three is null.
inline Text Replace(const Text& value, const Text& oldStr, const Text& newStr) {
    return value.Replace(oldStr, newStr);
}

struct SplitOptions {
    bool trim = true;                // of blanks and control characters
    bool excludeZeroLength = false;  // drop empty pieces
    bool escape = false;             // a backslash before a separator keeps it; see Escape
};
/// A null or empty text has no pieces.
std::vector<Text> Split(const Text& text, std::u16string_view separator, const SplitOptions& options);
inline std::vector<Text> Split(const Text& text, std::u16string_view separator, bool zeroSkip = false) {
    return Split(text, separator, {.excludeZeroLength = zeroSkip});
}
std::vector<int> SplitIntegers(const Text& text, std::u16string_view separator);

/// Resolves \t, \n and \\; any other backslash goes together with what follows it.
Text Escape(const Text& text);

template <class Part>
void JoinTo(TextBuilder& joined, std::u16string_view separator, const Part& part) {
    if constexpr (requires { joined.Add(part); }) {
        if (joined.Length() > 0) joined.Add(separator);
        joined.Add(part);
    } else {
        for (const auto& element : part)
            JoinTo(joined, separator, element);
    }
}
/// Texts, numbers and lists of them, however nested. A null text adds only its separator, and none at the
/// start.
template <class First = std::vector<Text>, class... Rest>
Text Join(std::u16string_view separator, const First& first, const Rest&... rest) {
    TextBuilder joined;
    JoinTo(joined, separator, first);
    (JoinTo(joined, separator, rest), ...);
    return joined.Build();
}

/// Padded to a width that counts UTF-8 bytes: three for a Japanese character. left = the value stands left.
Text FormatString(const Text& value, int width, char16_t padding = u' ', bool left = false);
inline Text Format(std::int64_t value, int width, char16_t padding = u' ', bool left = false) {
    return FormatString(ToText(value), width, padding, left);
}

/// ASCII characters in their full-width forms; blanks stay.
Text ToWideString(const Text& text);

/// The lines of a UTF-8 file. A carriage return stays in its line.
std::vector<Text> LoadStringArray(ByteView file, bool zeroSkip = false);

/// "UTF-8" or "Shift_JIS", whichever the bytes can be.
Text GetCode(ByteView bytes);
/// A text whose encoding isn't known.
Text GetString(ByteView bytes);

}  // namespace tarvex::StringUtil
