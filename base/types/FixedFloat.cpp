/*
 * Writes a FixedFloat as text and reads it back, handling both sides of the point as whole
 * numbers.
 */
#include "base/types/FixedFloat.h"

#include "base/port/strings/JNumber.h"

namespace tarvex {

Text FixedFloat::ToString() const {
    const std::int64_t hundredths = Magnitude(value_ % 100);
    // The sign is written separately because -5 / 100 is 0 and would lose it.
    return Concat(value_ < 0 ? u"-" : u"", Magnitude(value_ / 100), hundredths < 10 ? u".0" : u".",
                  hundredths);
}

FixedFloat FixedFloat::Parse(const Text& text) {
    if (!text) port::ThrowNullReference();
    const std::vector<Text> parts = text.Split(u".");
    const int whole = port::Parse<int>(parts[0]);
    if (parts.size() == 1) return whole;
    const FixedFloat number(whole, port::Parse<int>(parts[1]));
    // "-0" is parsed as plain 0, so the minus of "-0.5" has to be taken from the text; the result
    // is -0.05.
    const bool isNegativeZero = whole == 0 && parts[0].Contains(u"-");
    return isNegativeZero && number.value_ > 0 ? -number : number;
}

std::optional<FixedFloat> FixedFloat::TryParse(const Text& text) {
    try {
        return Parse(text);
    } catch (const Exception&) {
        return std::nullopt;
    }
}

}  // namespace tarvex
