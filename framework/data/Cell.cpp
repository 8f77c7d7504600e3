/*
 * Turns the text of table cells into values: numbers go to the parser of their type, and texts
 * have their "%" codes decoded.
 */
#include "framework/data/Cell.h"

#include "base/port/strings/JNumber.h"

#include <optional>

namespace tarvex::framework {
namespace {

std::optional<char16_t> HexDigit(char16_t c) {
    if (c >= u'0' && c <= u'9') return c - u'0';
    // Setting this bit makes A to F lower case, so both cases pass the one test below.
    const char16_t lower = c | 0x20;
    if (lower >= u'a' && lower <= u'f') return lower - u'a' + 10;
    return std::nullopt;
}

}  // namespace

Text TextDecode(const Text& text) {
    if (!text.Contains(u"%")) return text;
    port::TextBuilder decoded;
    for (int i = 0; i < text.Length(); i++) {
        // Two more characters must follow, so a "%4" at the end stays as it is.
        const auto high = text[i] == u'%' && i + 2 < text.Length() ? HexDigit(text[i + 1]) : std::nullopt;
        const auto low = high ? HexDigit(text[i + 2]) : std::nullopt;
        if (low) {
            // "%41" gives 4 << 4 | 1 = 0x41, an "A". Decoded characters aren't scanned again:
            // "%2541" ends as "%41".
            decoded.Add(static_cast<char16_t>(*high << 4 | *low));
            i += 2;
        } else {
            decoded.Add(text[i]);
        }
    }
    return decoded.Build();
}

void Cell<std::int32_t>::Parse(const Text& cell, std::int32_t& value) {
    value = port::Parse<std::int32_t>(cell);
}
void Cell<std::int64_t>::Parse(const Text& cell, std::int64_t& value) {
    value = port::Parse<std::int64_t>(cell);
}
void Cell<float>::Parse(const Text& cell, float& value) {
    value = port::Parse<float>(cell);
}
void Cell<FixedFloat>::Parse(const Text& cell, FixedFloat& value) {
    value = FixedFloat::Parse(cell);
}

}  // namespace tarvex::framework
