/*
 * Reads the values of text tags and takes tags out of texts. The readers differ in how they treat
 * text that is no number. The removing functions share one scanner, Remove, and differ in the
 * names they want and the characters they allow in a value.
 */
#include "base/graphics/text/TextTags.h"

#include "base/graphics/text/TextLayout.h"
#include "base/port/strings/JCharacter.h"
#include "base/port/strings/JNumber.h"
#include "base/port/strings/StringUtil.h"
#include "base/types/Color.h"

#include <algorithm>

namespace tarvex {

namespace TextTags {

int ReadColor(const Text& value) {
    int rgb = 0;
    try {
        rgb = Parse<int>(value, 16);
    } catch (const Exception&) {
    }
    // "0,176,240" is no hex number and leaves 0, which leads here. Missing components stay 0, and
    // those after the third are ignored.
    if (rgb == 0 && value.Contains(u",")) {
        int parts[3]{};
        const std::vector<Text> texts = StringUtil::Split(value, u",");
        for (std::size_t i = 0; i < std::min(texts.size(), std::size(parts)); i++)
            parts[i] = Parse<int>(texts[i]);
        return Color(parts[0], parts[1], parts[2]);
    }
    // The alpha is forced to full: "00B0F0" becomes 0xFF00B0F0.
    return rgb | 0xFF << 24;
}

int ReadNumber(const Text& value) {
    try {
        return Parse<int>(value);
    } catch (const Exception&) {
        return 0;
    }
}

std::optional<int> ReadParameter(const Text& part) {
    if (part.IsEmpty()) return {};
    // Unlike in ReadNumber, the exception for text that is no number goes on to the caller.
    return part == u"∞" ? -1 : Parse<int>(part);
}

}  // namespace TextTags

namespace {

using View = std::u16string_view;

/// Takes out the tags with one of these names. A value, where there is one, consists of letters, digits and
/// the other characters.
template <class Wanted>
Text Remove(const Text& text, View others, Wanted wanted) {
    if (!text.Contains(u"<")) return text;
    const View all = text;
    TextBuilder rest;
    // Text before this index is already copied or dropped.
    std::size_t from = 0;
    for (std::size_t at = 0; (at = all.find(u'<', at)) != all.npos;) {
        const std::size_t end = all.find(u'>', at);
        if (end == all.npos) break;
        View name = all.substr(at + 1, end - at - 1);
        std::optional<View> value;
        if (const std::size_t equals = name.find(u'='); equals != name.npos) {
            value = name.substr(equals + 1);
            name = name.substr(0, equals);
        }
        const bool clean = !value || (!value->empty() && std::ranges::all_of(*value, [&](char16_t c) {
            return JCharacter::IsAsciiLetterOrDigit(c) || others.find(c) != others.npos;
        }));
        if (!clean || !wanted(name, value.has_value())) {
            // Steps past the "<" alone, as a wanted tag may begin before the same ">": "<a<br>"
            // becomes "<a".
            at++;
            continue;
        }
        rest.Add(all.substr(from, at - from));
        from = at = end + 1;
    }
    // A removal moves the index past 0, so 0 means that nothing was taken out.
    return from == 0 ? text : rest.Add(all.substr(from)).Build();
}

}  // namespace

Text TextLayout::RemoveTag(const Text& text) {
    // The value is optional for opening and closing tags alike: "<co>" and "</co>" both go.
    return Remove(text, u"-+,", [](View name, bool) {
        if (name.starts_with(u'/')) name.remove_prefix(1);
        constexpr View kNames[] = {u"co", u"si", u"st", u"bl", u"po", u"pic", u"bo", u"br"};
        return std::ranges::find(kNames, name) != std::end(kNames);
    });
}

Text TextLayout::RemovePositionTag(const Text& text) {
    // "<po=12>" and "</po>" go, while "<po>" and "</po=12>" stay.
    return Remove(text, u"", [](View name, bool valued) { return name == (valued ? u"po" : u"/po"); });
}

Text TextLayout::RemoveColorTag(const Text& text) {
    return Remove(text, u",", [](View name, bool valued) { return name == (valued ? u"co" : u"/co"); });
}

}  // namespace tarvex
