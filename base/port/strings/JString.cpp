/*
 * Decodes UTF-8 and Shift_JIS bytes into texts and adds some comparisons and searches on Text.
 * Shift_JIS is read code by code in GetSJIS, and GetUnicode looks up each code, by arithmetic for
 * single bytes and in a sorted table for the others.
 */
#include "base/port/strings/JString.h"

#include <algorithm>

namespace port {
namespace {

/// Two-byte codes in ascending order; the single bytes follow from their numbers.
struct Run {
    // The code of characters[0]; the following characters have the following codes.
    int first;
    std::u16string_view characters;
};
// Must stay sorted by first, as GetUnicode does a binary search on it.
constexpr Run kShiftJis[] = {
#include "base/port/strings/ShiftJis.inc"
};

std::string_view Chars(ByteView bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

}  // namespace

Text JString::New(ByteView bytes) {
    std::string_view chars = Chars(bytes);
    if (chars.starts_with("\xEF\xBB\xBF")) chars.remove_prefix(3);
    return Text::FromUtf8(chars);
}

Text JString::New(ByteView bytes, const Text& encoding) {
    if (StringEx::EqualsIgnoreCase(encoding, u"Shift_JIS")) return GetSJIS(bytes);
    if (StringEx::EqualsIgnoreCase(encoding, u"UTF-8")) return New(bytes);
    throw ArgumentException(Concat(u"unknown encoding: ", encoding));
}

Text JString::GetSJIS(ByteView bytes) {
    TextBuilder text;
    for (std::size_t i = 0; i < bytes.size(); ++i) {
        int code = bytes[i];
        // These bytes open a two-byte code: 0x82 followed by 0xA0 is looked up as 0x82A0.
        if ((code >= 0x81 && code <= 0x9F) || (code >= 0xE0 && code <= 0xEA)) {
            if (++i == bytes.size())
                throw ArgumentOutOfRangeException(u"Shift_JIS text ends within a character");
            code = code * 256 + bytes[i];
        }
        text.Add(GetUnicode(code));
    }
    return text.Build();
}

char16_t JString::GetUnicode(int code) {
    if (code > 0 && code < 0x80) return static_cast<char16_t>(code);
    // The half-width katakana lie in the same order in Unicode: 0xB1 becomes 0xFF71.
    if (code >= 0xA1 && code <= 0xDF) return static_cast<char16_t>(code - 0xA1 + 0xFF61);
    // Finds the first run that starts after the code, so the one before it is the only run that
    // can contain it. An offset past that run's end means a gap between runs and gives 0.
    const Run* next = std::upper_bound(std::begin(kShiftJis), std::end(kShiftJis), code,
                                       [](int wanted, const Run& run) { return wanted < run.first; });
    if (next == std::begin(kShiftJis)) return 0;
    const Run& run = next[-1];
    const auto offset = static_cast<std::size_t>(code - run.first);
    return offset < run.characters.size() ? run.characters[offset] : u'\0';
}

Bytes StringEx::GetBytes(const Text& text) {
    const std::string chars = text.ToUtf8();
    return Bytes(chars.begin(), chars.end());
}

Bytes StringEx::GetBytes(const Text& text, const Text& encoding) {
    if (EqualsIgnoreCase(encoding, u"UTF-8")) return GetBytes(text);
    throw ArgumentException(Concat(u"unknown encoding: ", encoding));
}

bool StringEx::EqualsIgnoreCase(const Text& a, const Text& b) {
    // A null text equals only another null text, not an empty one. Comparing lengths first saves
    // the conversion for most unequal texts.
    return a.IsNull() == b.IsNull() && a.Length() == b.Length() && a.ToLower() == b.ToLower();
}

bool StringEx::StartsWith(const Text& text, std::u16string_view prefix, int offset) {
    if (prefix.empty()) return true;
    // The range is checked first because substr throws past the end; an offset right at the end is
    // allowed and finds nothing.
    return offset >= 0 && offset <= text.Length() &&
           text.View().substr(static_cast<std::size_t>(offset)).starts_with(prefix);
}

bool StringEx::RegionMatches(const Text& text, bool ignoreCase, int offset, const Text& other,
                             int otherOffset, int length) {
    // Cut in two steps because Substring takes an end, not a length.
    const Text a = text.Substring(offset).Substring(0, length),
               b = other.Substring(otherOffset).Substring(0, length);
    return ignoreCase ? EqualsIgnoreCase(a, b) : a == b;
}

int StringEx::LastIndexOf(const Text& text, char16_t unit, int fromIndex) {
    // As an unsigned position a negative index would become huge and search the whole text.
    if (fromIndex < 0) return -1;
    return static_cast<int>(text.View().rfind(unit, static_cast<std::size_t>(fromIndex)));  // npos becomes -1
}

}  // namespace port
