/*
 * Packs lists of texts, nested up to three deep, into one text and takes them apart again.
 * Encoding works down to Escape, which quotes the single items; decoding splits at the outermost
 * separator first and ends in Unescape. Items are escaped once, at the bottom, and Split passes
 * over escaped characters at each level, so a comma, & or @ within an item survives.
 */
#include "base/bridge/TextLists.h"

namespace tarvex::native {
namespace {

constexpr bool IsSpecial(char16_t c) {
    return c == u',' || c == u'&' || c == u'@' || c == u'\\';
}

template <class Part, class Encode>
Text EncodeParts(const std::vector<Part>& parts, char16_t separator, Encode encode) {
    port::TextBuilder list;
    for (const Part& part : parts) {
        if (&part != parts.data()) list.Add(separator);
        list.Add(encode(part));
    }
    return list.Build();
}

template <class Decode>
auto DecodeParts(const Text& list, char16_t separator, Decode decode) {
    std::vector<decltype(decode(list))> parts;
    if (!list) return parts;
    for (const Text& part : StringUtil::Split(list, separator)) {
        parts.push_back(decode(part));
    }
    return parts;
}

}  // namespace

Text StringUtil::Escape(const Text& item) {
    // Null becomes nothing at all, while an empty text becomes a pair of quotes; Unescape tells
    // the two apart by that.
    if (!item) return u"";
    port::TextBuilder escaped;
    escaped.Add(u'"');
    for (const char16_t c : item) {
        if (IsSpecial(c)) escaped.Add(u'\\');
        escaped.Add(c);
    }
    return escaped.Add(u'"').Build();
}

Text StringUtil::Unescape(const Text& item) {
    if (item.IsEmpty()) return nullptr;
    port::TextBuilder plain;
    // The outer quotes go by position, not by value, so a quote inside an item needs no escape.
    for (int i = 1; i < item.Length() - 1; ++i) {
        if (IsSpecial(item[i]) && ++i == item.Length() - 1) break;
        plain.Add(item[i]);
    }
    return plain.Build();
}

std::vector<Text> StringUtil::Split(const Text& list, char16_t separator) {
    std::vector<Text> parts;
    int start = 0;
    for (int i = 0; i < list.Length(); ++i) {
        if (list[i] == u'\\') {
            ++i;
        } else if (list[i] == separator) {
            parts.push_back(list.Substring(start, i));
            start = i + 1;
        }
    }
    // What follows the last separator is a part too, even when it is empty: "a", gives two parts,
    // and the second decodes to null.
    parts.push_back(list.Substring(start));
    return parts;
}

Text StringUtil::GetString(const std::vector<Text>& items) {
    return EncodeParts(items, u',', Escape);
}

Text StringUtil::GetString2(const std::vector<std::vector<Text>>& rows) {
    return EncodeParts(rows, u'&', GetString);
}

Text StringUtil::GetString3(const std::vector<std::vector<std::vector<Text>>>& tables) {
    return EncodeParts(tables, u'@', GetString2);
}

std::vector<Text> StringUtil::GetStrArray(const Text& list) {
    return DecodeParts(list, u',', Unescape);
}

std::vector<std::vector<Text>> StringUtil::GetStrArray2(const Text& list) {
    return DecodeParts(list, u'&', GetStrArray);
}

std::vector<std::vector<std::vector<Text>>> StringUtil::GetStrArray3(const Text& list) {
    return DecodeParts(list, u'@', GetStrArray2);
}

}  // namespace tarvex::native
