/*
 * Stores immutable UTF-16 texts, converts them to and from UTF-8, searches and cuts them, and
 * writes numbers as text. An owned buffer is one heap block, a use counter followed by the units.
 * Operations that make new content gather it in a std::u16string and copy it into a fresh block
 * through the view constructor, while cuts go through Substring and share the old block. Units may
 * be written only right after Allocate, before the text is shared.
 */
#include "base/port/Text.h"

#include "base/port/Exception.h"
#include "base/port/strings/JCharacter.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <limits>
#include <new>

namespace port {

Text Text::Allocate(std::size_t length, char16_t*& units) {
    // length_ is an int, so a longer text would wrap in the cast below.
    if (length > static_cast<std::size_t>(std::numeric_limits<int>::max()))
        throw ArgumentOutOfRangeException(u"text length");
    // One block holds counter and units, so a single delete frees both. No terminator is stored: a
    // text must be read by its length.
    void* memory = ::operator new(sizeof(Buffer) + length * sizeof(char16_t));
    auto* buffer = new (memory) Buffer{1};
    units = reinterpret_cast<char16_t*>(buffer + 1);
    // The text takes over the count of 1 that the buffer starts with, so nothing is added here.
    Text text;
    text.data_ = units;
    text.owner_ = buffer;
    text.length_ = static_cast<int>(length);
    return text;
}

void Text::Release() noexcept {
    // fetch_sub returns the count before the subtraction, so 1 means the last user. The acquire
    // and release order makes the other threads' use of the block finish before it is freed. Needs
    // a non-null owner_, which the destructor checks.
    if (owner_->uses.fetch_sub(1, std::memory_order_acq_rel) == 1) {
        owner_->~Buffer();
        ::operator delete(owner_);
    }
}

Text::Text(std::u16string_view units) {
    if (units.empty()) {
        // A non-null pointer without an owner: the result is empty, not null, even for a view
        // whose data is null.
        data_ = u"";
        return;
    }
    char16_t* target = nullptr;
    *this = Allocate(units.size(), target);
    units.copy(target, units.size());
}

namespace {

constexpr char32_t kReplacement = 0xFFFD;

// One code point from the front of `bytes`; a wrong byte gives kReplacement and takes the longest valid
// beginning.
char32_t DecodeUtf8(const unsigned char*& at, const unsigned char* end) {
    // Reads without a check, so the caller must ensure that at least one byte is left.
    const unsigned char lead = *at++;
    if (lead < 0x80) return lead;
    int more = 0;
    // The range allowed for the next byte. Some leads narrow it for the second byte only; the loop
    // then widens it again.
    unsigned char low = 0x80, high = 0xBF;
    char32_t point = 0;
    if (lead >= 0xC2 && lead <= 0xDF) {
        more = 1;
        point = lead & 0x1F;
    } else if (lead >= 0xE0 && lead <= 0xEF) {
        more = 2;
        point = lead & 0x0F;
        // After E0 a smaller byte would encode a point below U+0800 in too many bytes; after ED a
        // larger one would give a surrogate.
        low = lead == 0xE0 ? 0xA0 : low;
        high = lead == 0xED ? 0x9F : high;
    } else if (lead >= 0xF0 && lead <= 0xF4) {
        more = 3;
        point = lead & 0x07;
        // Likewise F0 must reach U+10000, and F4 must not pass U+10FFFF.
        low = lead == 0xF0 ? 0x90 : low;
        high = lead == 0xF4 ? 0x8F : high;
    } else {
        return kReplacement;
    }
    for (; more > 0; --more, ++at) {
        // The offending byte is not consumed, so the next call starts with it: E2 82 41 gives
        // U+FFFD and then "A".
        if (at == end || *at < low || *at > high) return kReplacement;
        point = point << 6 | (*at & 0x3F);
        low = 0x80;
        high = 0xBF;
    }
    return point;
}

// Does not check for surrogates; ToUtf8 replaces lone ones first. U+00E9 takes the two-byte branch
// and becomes C3 A9.
void AppendUtf8(std::string& bytes, char32_t point) {
    if (point < 0x80) {
        bytes += static_cast<char>(point);
    } else if (point < 0x800) {
        bytes += static_cast<char>(0xC0 | point >> 6);
        bytes += static_cast<char>(0x80 | (point & 0x3F));
    } else if (point < 0x10000) {
        bytes += static_cast<char>(0xE0 | point >> 12);
        bytes += static_cast<char>(0x80 | (point >> 6 & 0x3F));
        bytes += static_cast<char>(0x80 | (point & 0x3F));
    } else {
        bytes += static_cast<char>(0xF0 | point >> 18);
        bytes += static_cast<char>(0x80 | (point >> 12 & 0x3F));
        bytes += static_cast<char>(0x80 | (point >> 6 & 0x3F));
        bytes += static_cast<char>(0x80 | (point & 0x3F));
    }
}

bool IsTrimmed(char16_t unit, std::u16string_view units) {
    return units.empty() ? JCharacter::IsWhiteSpace(unit) : units.find(unit) != units.npos;
}

std::u16string Padding(int count, char16_t unit) {
    // The count must not be negative, or the cast makes it huge. Both callers pad only when the
    // wanted length is greater.
    return std::u16string(static_cast<std::size_t>(count), unit);
}

template <class Map>
Text Mapped(const Text& text, Map map) {
    // An unchanged text keeps its buffer, and a null one stays null, which a rebuild would turn
    // into an empty one.
    if (std::ranges::all_of(text, [&](char16_t unit) { return map(unit) == unit; })) return text;
    std::u16string units(text.View());
    for (char16_t& unit : units)
        unit = map(unit);
    return Text(std::u16string_view(units));
}

// The shortest of the forms with `digits` significant digits: "0.1", "1E+20", "-1.5E-06".
Text FloatText(double value, int digits) {
    if (std::isnan(value)) return u"NaN";
    if (std::isinf(value)) return value > 0 ? Text(u"Infinity") : Text(u"-Infinity");
    // Negative zero equals zero too, so it loses its sign.
    if (value == 0) return u"0";
    char scientific[40];
    // The exponent is read after rounding: with 15 digits, 0.9999999999999999 prints as
    // 1.00000000000000e+00 and has exponent 0, not -1.
    std::snprintf(scientific, sizeof scientific, "%.*e", digits - 1, value);
    const int exponent =
        std::atoi(std::string_view(scientific).substr(std::string_view(scientific).find('e') + 1).data());
    char buffer[64];
    if (exponent >= -4 && exponent < digits) {
        // The decimals fill up the significant digits: 0.1f with 7 digits has exponent -1, so 7
        // decimals give "0.1000000", trimmed to "0.1".
        std::snprintf(buffer, sizeof buffer, "%.*f", digits - 1 - exponent, value);
        std::string_view text = buffer;
        // Without a point the zeros belong to the number: 1234500 must not shrink to "12345".
        if (text.find('.') != text.npos) {
            text = text.substr(0, text.find_last_not_of('0') + 1);
            if (text.ends_with('.')) text.remove_suffix(1);
        }
        return Text::FromUtf8(text);
    }
    std::string_view mantissa =
        std::string_view(scientific).substr(0, std::string_view(scientific).find('e'));
    if (mantissa.find('.') != mantissa.npos) {
        mantissa = mantissa.substr(0, mantissa.find_last_not_of('0') + 1);
        if (mantissa.ends_with('.')) mantissa.remove_suffix(1);
    }
    std::snprintf(buffer, sizeof buffer, "%.*sE%c%02d", static_cast<int>(mantissa.size()), mantissa.data(),
                  exponent < 0 ? '-' : '+', std::abs(exponent));
    return Text::FromUtf8(buffer);
}

/// "000001002…999". Screens show small numbers in every frame, and a part of a literal needs no buffer.
constexpr struct SmallNumbers {
    static constexpr int kCount = 1000;
    char16_t digits[3 * kCount + 1] = {};

    constexpr SmallNumbers() {
        char16_t* out = digits;
        for (int number = 0; number < kCount; ++number) {
            for (const int place : {100, 10, 1})
                *out++ = static_cast<char16_t>(u'0' + number / place % 10);
        }
    }
    Text Of(int number) const {
        // For 42, end is 129 and length 2, so units 127 and 128 are taken from "042".
        const int end = 3 * (number + 1), length = 1 + (number >= 10) + (number >= 100);
        return Text(digits).Substring(end - length, end);
    }
} kSmallNumbers;

template <class T>
Text IntegerText(T value) {
    // Negative values become huge as unsigned, so one comparison keeps them out of the table.
    if (static_cast<std::uint64_t>(value) < SmallNumbers::kCount)
        return kSmallNumbers.Of(static_cast<int>(value));
    // The longest 64-bit value takes 20 characters, sign included, so to_chars cannot run out of
    // room.
    char digits[24];
    char16_t units[24];
    const char* end = std::to_chars(digits, digits + sizeof digits, value).ptr;
    char16_t* out = units;
    for (const char* digit = digits; digit != end; ++digit)
        *out++ = static_cast<char16_t>(*digit);
    return Text(std::u16string_view(units, static_cast<std::size_t>(out - units)));
}

}  // namespace

Text Text::FromUtf8(std::string_view bytes) {
    std::u16string units;
    units.reserve(bytes.size());
    const auto* at = reinterpret_cast<const unsigned char*>(bytes.data());
    const auto* end = at + bytes.size();
    while (at != end) {
        const char32_t point = DecodeUtf8(at, end);
        if (point >= 0x10000) {
            // 0xD7C0 is 0xD800 less 0x10000 >> 10, which saves subtracting 0x10000 first: U+1F600
            // gives D83D DE00.
            units += static_cast<char16_t>(0xD7C0 + (point >> 10));
            units += static_cast<char16_t>(0xDC00 | (point & 0x3FF));
        } else {
            units += static_cast<char16_t>(point);
        }
    }
    return Text(std::u16string_view(units));
}

std::string Text::ToUtf8() const {
    std::string bytes;
    // Three bytes per unit is the upper bound, as a surrogate pair makes four bytes from two
    // units.
    bytes.reserve(static_cast<std::size_t>(length_) * 3);
    for (int i = 0; i < length_; ++i) {
        char32_t point = data_[i];
        if (point >= 0xD800 && point <= 0xDFFF) {
            const char32_t next = i + 1 < length_ ? data_[i + 1] : 0;
            if (point < 0xDC00 && next >= 0xDC00 && next <= 0xDFFF) {
                point = 0x10000 + ((point - 0xD800) << 10) + (next - 0xDC00);
                ++i;
            } else {
                point = kReplacement;
            }
        }
        AppendUtf8(bytes, point);
    }
    return bytes;
}

char16_t Text::operator[](int index) const {
    if (index < 0 || index >= length_) throw IndexOutOfRangeException(Concat(index, u" of ", length_));
    return data_[index];
}

Text Text::Substring(int begin, int end) const {
    if (begin < 0 || begin > end || end > length_)
        throw ArgumentOutOfRangeException(Concat(begin, u"..", end, u" of ", length_));
    // The copy raises the use count, so even a short part keeps the whole buffer alive.
    Text part(*this);
    part.data_ += begin;
    part.length_ = end - begin;
    return part;
}

int Text::IndexOf(std::u16string_view part, int from) const noexcept {
    const auto at = View().find(part, static_cast<std::size_t>(from < 0 ? 0 : from));
    return at == std::u16string_view::npos ? -1 : static_cast<int>(at);
}

int Text::LastIndexOf(std::u16string_view part) const noexcept {
    const auto at = View().rfind(part);
    return at == std::u16string_view::npos ? -1 : static_cast<int>(at);
}

int Text::IndexOfAny(std::u16string_view units, int from) const noexcept {
    return static_cast<int>(
        View().find_first_of(units, static_cast<std::size_t>(std::max(from, 0))));  // npos: -1
}

int Text::LastIndexOfAny(std::u16string_view units, int from) const noexcept {
    // A negative start would become a huge one in the cast and search the whole text.
    return from < 0 ? -1 : static_cast<int>(View().find_last_of(units, static_cast<std::size_t>(from)));
}

Text Text::Replace(std::u16string_view what, std::u16string_view with) const {
    // An empty `what` would match without moving `from`, and the loop would not end.
    if (what.empty() || !with.data() || !Contains(what)) return *this;
    std::u16string result;
    std::size_t from = 0;
    const std::u16string_view all = View();
    // The search goes on behind each match, so inserted text is not searched again: "aa" to "b"
    // turns "aaa" into "ba".
    for (std::size_t at; (at = all.find(what, from)) != all.npos; from = at + what.size())
        result.append(all, from, at - from).append(with);
    result.append(all, from);
    return Text(std::u16string_view(result));
}

Text Text::Insert(int index, std::u16string_view part) const {
    return Concat(Substring(0, index), part, Substring(index));
}

Text Text::Remove(int begin, int count) const {
    // Cutting twice checks begin and count separately, without a sum that could overflow.
    const Text tail = Substring(begin).Substring(count);
    return Substring(0, begin) + tail;
}

Text Text::PadLeft(int length, char16_t padding) const {
    return length > length_ ? Concat(Padding(length - length_, padding), *this) : *this;
}

Text Text::PadRight(int length, char16_t padding) const {
    return length > length_ ? Concat(*this, Padding(length - length_, padding)) : *this;
}

Text Text::TrimStart(std::u16string_view units) const {
    int first = 0;
    while (first < length_ && IsTrimmed(data_[first], units))
        ++first;
    return Substring(first);
}

Text Text::TrimEnd(std::u16string_view units) const {
    int end = length_;
    while (end > 0 && IsTrimmed(data_[end - 1], units))
        --end;
    return Substring(0, end);
}

std::vector<Text> Text::Split(std::u16string_view separator) const {
    std::vector<Text> parts;
    int from = 0;
    // An empty separator would be found at the same place forever; the whole text is then the only
    // part.
    if (!separator.empty()) {
        for (int at; (at = IndexOf(separator, from)) >= 0; from = at + static_cast<int>(separator.size()))
            parts.push_back(Substring(from, at));
    }
    // The rest is added even when empty: "a," split at "," gives "a" and "".
    parts.push_back(Substring(from));
    return parts;
}

Text Text::ToLower() const {
    return Mapped(*this, JCharacter::ToLowerCase);
}

Text Text::ToUpper() const {
    return Mapped(*this, JCharacter::ToUpperCase);
}

Text ToText(std::int64_t value) {
    return IntegerText(value);
}

Text ToText(std::uint64_t value) {
    return IntegerText(value);
}

Text ToText(float value) {
    // Widening to double exposes the float's error; more digits would show 0.1f as
    // 0.100000001490116.
    return FloatText(value, 7);
}

Text ToText(double value) {
    return FloatText(value, 15);
}

Text ToText(bool value) {
    return value ? Text(u"True") : Text(u"False");
}

}  // namespace port
