#include "base/text/LanguageState.h"
#include "base/text/TranslateCache.h"

#include <string>

namespace tarvex::Language {
namespace {

using Units = std::u16string;
using UnitsView = std::u16string_view;

constexpr char16_t kShortI = u'\u093F';
constexpr char16_t kVirama = u'\u094D';  // takes a consonant's vowel: the next one joins it
constexpr char16_t kShortIGlyph = u'\u00E7';
constexpr char16_t kRephGlyph = u'\u00FC';
constexpr UnitsView kReph = u"\u0930\u094D";
constexpr UnitsView kSigns =
    u"\u093E\u093F\u0940\u0941\u0942\u0943\u0947\u0948\u094B\u094C\u0902:\u0901\u0945";

struct Replacement {
    UnitsView from, to;
};

/// In the order in which they apply. What the font has no glyph for is left out.
constexpr Replacement kGlyphs[] = {
#include "base/text/ChanakyaGlyphs.inc"
};

constexpr Replacement kClusters[] = {
    {u"\u0936\u094D\u0930\u094D", u"\u0178"},
    {u"\u0924\u094D\u0930\u094D\u092F", u"\u02DC\u00D8"},
};

constexpr Replacement kGlyphOrder[] = {
    {u"\u00FC\u00E8", u"\u00E8\u00FC"},
    {u"\u00FC\u00F4", u"\u00F4\u00FC"},
    {u"\u00FC\u00E6", u"\u00E6\u00FC"},
    {u"\u00FC\u00B4", u"\u011A"},
    {u"\u00F7\u0020\u00FC", u"\u00F7\u00FC"},
    {u"\u00C7\u00E7\u00B8", u"\u00E7\u00C7\u00B8"},
    {u"\u00C9\u00E7\u00B8", u"\u00E7\u00C9\u00B8"},
    {u"\u00C8\u00A4\u00E7\u00B8", u"\u00E7\u00C8\u00B8\u00A4"},
};

void Replace(Units& text, UnitsView from, UnitsView to) {
    for (std::size_t at = text.find(from); at != Units::npos; at = text.find(from, at + to.size()))
        text.replace(at, from.size(), to);
}

/// The font writes the sign of a short i before its consonant and before the half consonants joined to it.
/// False when there is no consonant before a sign.
bool MoveShortI(Units& text) {
    for (std::size_t at = text.find(kShortI); at != Units::npos;) {
        if (at == 0) return false;
        std::size_t consonant = at - 1;
        const char16_t unit = text[consonant];
        Replace(text, Units{unit, kShortI}, Units{kShortIGlyph, unit});
        while (consonant != 0 && text[consonant - 1] == kVirama) {
            if (consonant < 2) return false;
            consonant -= 2;
            const char16_t half = text[consonant];
            Replace(text, Units{half, kVirama, kShortIGlyph}, Units{kShortIGlyph, half, kVirama});
        }
        at = text.find(kShortI, consonant + 1);
    }
    return true;
}

/// The r on top of a cluster stands behind it in the font. False when a cluster has no end.
bool MoveReph(Units& text) {
    for (std::size_t reph = text.find(kReph); reph != Units::npos && reph > 0; reph = text.find(kReph)) {
        const std::size_t begin = reph + kReph.size();
        std::size_t end = begin;
        while (end < text.size() && kSigns.find(text[end]) != UnitsView::npos)
            ++end;
        ++end;
        while (end < text.size() && text[end] == kVirama)
            end += 2;
        if (end > text.size()) return false;
        const Units cluster = text.substr(begin, end - begin);
        Replace(text, Units(kReph) + cluster, cluster + kRephGlyph);
    }
    return true;
}

/// False when the text isn't well formed; it is converted as far as that went.
bool Convert(Units& text) {
    if (!MoveShortI(text)) return false;
    text += u"  ";  // clusters look ahead
    for (const auto& [from, to] : kClusters)
        Replace(text, from, to);
    if (!MoveReph(text)) return false;
    text.erase(text.size() - 2);
    for (const auto& [from, to] : kGlyphs) {
        do {
            Replace(text, from, to);
        } while (text.find(from) != Units::npos);
    }
    for (const auto& [from, to] : kGlyphOrder)
        Replace(text, from, to);
    return true;
}

}  // namespace

Text UnicodeToChanakya(const Text& text) {
    if (!UnicodeToChanakyaEnable || text.IsEmpty()) return text;
    if (!IsHindi()) return text;
    struct Converted {
        Text text;
        int frame;
    };
    thread_local std::unordered_map<Text, Converted> cache;
    thread_local int sweptFrame = 0;

    const int frame = TranslateCache::GetTotalFrames();
    if (const auto found = cache.find(text); found != cache.end()) {
        found->second.frame = frame;
        return found->second.text;
    }
    if (sweptFrame != frame) {
        sweptFrame = frame;
        std::erase_if(cache, [&](const auto& entry) { return frame - entry.second.frame > 20; });
    }
    Units units(text.View());
    const bool complete = Convert(units);
    const Text result{UnitsView(units)};
    if (complete) cache.insert_or_assign(text, Converted{result, frame});
    return result;
}

}  // namespace tarvex::Language
