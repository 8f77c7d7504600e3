/*
 * Turns texts into the current language by trying several tables in a fixed order. LT and
 * TranslateText go through Cached, which asks TranslateCache first. On a miss, Translate runs a
 * Translator on the current LanguageState and weighs its answer against the multiLang table.
 * TranslateSoftLabel, TranslateConsoleText and TranslateBuiltInMultiLangText read the state
 * directly, without the cache. The state comes from Current() and is only read here.
 */
#include "base/port/Log.h"
#include "base/port/strings/StringUtil.h"
#include "base/text/BuiltInTexts.h"
#include "base/text/ForcedTranslation.h"
#include "base/text/TranslateCache.h"
#include "base/text/TypedText.h"

#include <algorithm>
#include <charconv>

namespace tarvex::Language {
namespace {

// A table that isn't there counts as an empty one. The result points into the table, so it is good
// only while that table lives.
const Text* Find(const std::shared_ptr<const TextMap>& table, const Text& key) {
    if (!table) return nullptr;
    const auto found = table->find(key);
    return found == table->end() ? nullptr : &found->second;
}
const Text* Find(const TextMap& table, const Text& key) {
    const auto found = table.find(key);
    return found == table.end() ? nullptr : &found->second;
}

// One wchar_t for each UTF-16 unit, as the patterns run on std::wstring. A surrogate pair stays
// two elements even where wchar_t is wider, so Narrow gets the same units back.
std::wstring Wide(std::u16string_view text) {
    return {text.begin(), text.end()};
}
Text Narrow(const std::wstring& text) {
    return Text(std::u16string(text.begin(), text.end()));
}

Text ConsoleText(const LanguageState& state, const Text& text) {
    if (!state.console || state.console->empty()) return text;
    // The key of the console table has no position tag, so the tag is cut off for the look-up and
    // put back before the result.
    const Text position = PositionTag(text);
    const Text* found = Find(state.console, text.Substring(position.Length()));
    return found ? position + *found : text;
}

/// The library's own text in another language than Japanese.
const Text* FindBuiltIn(const LanguageState& state, const TextMap& english, const TextMap LanguagePack::*own,
                        const Text& key) {
    if (state.IsJapanese()) return nullptr;
    // The pack's own table goes first; English fills in for whatever it lacks, or for a missing
    // pack.
    const Text* found = state.pack ? Find((*state.pack).*own, key) : nullptr;
    return found ? found : Find(english, key);
}

Text SoftLabel(const LanguageState& state, const Text& label) {
    if (label.IsEmpty() || !state.translate) return label;
    // The softLabels table counts in Japanese too, while the two look-ups below are for the other
    // languages.
    if (const Text* found = Find(state.softLabels, label)) return *found;
    if (state.IsJapanese()) return label;
    if (const Text* found = state.pack ? Find(state.multiLang, label) : nullptr)
        return ConsoleText(state, *found);
    const Text* found = FindBuiltIn(state, BuiltInSoftLabelTable(), &LanguagePack::softLabels, label);
    return found ? *found : label;
}

/// The end of the text that is a closing tag, "</co>", or its length.
int ClosingTag(const Text& text, int length) {
    // Four characters are the shortest tag, "</a>". From the ">" the loop walks back over the
    // small letters of the name to where the slash should be.
    if (length < 4 || text[length - 1] != u'>') return length;
    int begin = length - 2;
    while (begin > 0 && text[begin] >= u'a' && text[begin] <= u'z')
        --begin;
    // For "a</co>" and length 6, begin stops at 2, the slash, and the result is 1, where the "<"
    // is. The test against length - 2 refuses "</>", which has no name.
    return begin > 0 && begin < length - 2 && text[begin] == u'/' && text[begin - 1] == u'<' ? begin - 1
                                                                                             : length;
}

Text JoinCells(const std::vector<Text>& cells) {
    TextBuilder all;
    for (const Text& cell : cells) {
        // The first cell is known by its address, so tabs stand only between cells and empty cells
        // keep their place.
        if (&cell != cells.data()) all.Add(u'\t');
        all.Add(cell);
    }
    return all.Build();
}

/// "<co=FF0000>" becomes "<co=ff0000>".
Text LowerColorTags(Text text) {
    constexpr std::u16string_view kOpen = u"<co=", kUpper = u"0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ";
    for (int tag = text.IndexOf(kOpen); tag >= 0; tag = text.IndexOf(kOpen, tag + 1)) {
        // Finds the end of the run of digits and capitals. If anything but ">" follows, such as a
        // small letter, the tag stays as it is.
        const std::size_t end =
            text.View().find_first_not_of(kUpper, static_cast<std::size_t>(tag) + kOpen.size());
        if (end == kUpper.npos || text.View()[end] != u'>') continue;
        const Text upper = text.Substring(tag, static_cast<int>(end) + 1), lower = upper.ToLower();
        // Replaces each occurrence of this tag at once. The length stays the same, so the search
        // can go on from tag + 1.
        if (lower != upper) text = text.Replace(upper, lower);
    }
    return text;
}

/// A backslash stands for one, unless somebody typed it.
Text WithYenSigns(const Text& text) {
    if (!text.Contains(u"\\")) return text;
    std::u16string signs{std::u16string_view(text)};
    for (std::size_t i = 0; i < signs.size(); ++i) {
        // A backslash at the very end has no mark behind it and is changed as well; the size test
        // keeps the look-ahead inside the string.
        if (signs[i] == u'\\' && (i + 1 == signs.size() || signs[i + 1] != kTypedMark)) signs[i] = u'¥';
    }
    return Text(signs);
}

// Looks one text up by one state. What isn't known comes back as it was passed in, and the methods
// take "result equals input" as "not found".
class Translator {
  public:
    explicit Translator(const LanguageState& state) : state_(state) {}

    Text Translate(const Text& text, bool tabCheck) const {
        Text source = WithYenSigns(text);
        if (source.Contains(u"\b")) {
            // Without patterns each \b is dropped. With them only those at both ends go; inner
            // ones stay in the text and can reach the patterns in Force.
            if (!state_.forced) return source.Replace(u"\b", u"");
            while (source.StartsWith(u"\b"))
                source = source.Substring(1);
            while (source.EndsWith(u"\b"))
                source = source.Substring(0, source.Length() - 1);
        }
        if (!state_.translate) return ConsoleText(state_, source);
        // Done before the look-ups, so that one table entry serves both spellings of a colour.
        source = LowerColorTags(source);
        if (source.Contains(u"\t")) return TranslateParts(source, tabCheck);
        if (const Text found = LookUp(source); found != source) return found;
        if (!source.Contains(u"\n")) return source;
        // "\r\n" has to go first, or a stray "\r" would be left before the "<br>". If this
        // spelling is unknown too, the source is returned with its real line breaks.
        const Text oneLine = source.Replace(u"\r\n", u"<br>").Replace(u"\n", u"<br>");
        const Text found = LookUp(oneLine);
        return found != oneLine ? found : source;
    }

  private:
    /// The tables write a TAB as a backslash and "t".
    Text TranslateParts(const Text& source, bool tabCheck) const {
        // Backslashes are yen signs by now, so the tab is spelled with one as well: "a", TAB, "b"
        // is looked up as "a¥tb", then once more with "<br>" for line breaks.
        const Text whole = source.Replace(u"\t", u"¥t");
        for (const Text& spelling : {whole, whole.Replace(u"\n", u"<br>")}) {
            if (const Text found = LookUp(spelling); found != spelling) return found.Replace(u"¥t", u"\t");
        }
        // The cells are translated one by one only if the caller allows it and the whole line is
        // unknown.
        if (!tabCheck) return source;
        std::vector<Text> parts = StringUtil::Split(source, u"\t");
        for (Text& part : parts)
            part = LookUp(part);
        return JoinCells(parts);
    }

    /// A text that is unknown with its closing tags may be known without them.
    Text LookUp(const Text& text) const {
        Text found = LookUpWhole(text, state_.forced != nullptr);
        if (found != text) return found;
        // Takes one closing tag off per round. "Save</b></co>" is tried with 13 characters, then
        // as "Save</b>" with 8 and "Save" with 4; the part cut off is appended to the hit. The
        // loop ends when ClosingTag returns the length it was given.
        for (int length = text.Length(), shorter = ClosingTag(text, length); shorter < length;
             length = shorter, shorter = ClosingTag(text, length)) {
            const Text start = text.Substring(0, shorter);
            found = LookUpWhole(start, state_.forced != nullptr);
            if (found != start) return found + text.Substring(shorter);
        }
        return text;
    }

    // The texts of the state win over the built-in ones, and a hit in either skips the patterns.
    // Only the rest goes on as a soft label and then, if `forced` is set, through Force, which
    // needs state_.forced not to be null.
    Text LookUpWhole(const Text& text, bool forced) const {
        const Text position = PositionTag(text);
        const Text source = text.Substring(position.Length());
        const Text key = NormalizeKey(source);
        const Text* found = Find(state_.texts, key);
        if (!found) found = FindBuiltIn(state_, BuiltInTextTable(), &LanguagePack::builtInTexts, key);
        if (found) return position + ConsoleText(state_, *found);
        Text result = ConsoleText(state_, SoftLabel(state_, source));
        if (forced) result = Force(result);
        return position.IsEmpty() ? result : position + result;
    }

    // The rows run in order, each on what the earlier ones left, so their order matters. The
    // replacement is itself looked up, with `forced` false so that Force can't call itself without
    // end. In regex_replace it is a format, where "$1" means the first group.
    Text Force(const Text& text) const {
        std::wstring result = Wide(text);
        for (const ForcedTranslation& row : *state_.forced) {
            if (std::regex_search(result, row.pattern))
                result = std::regex_replace(result, row.pattern, Wide(LookUpWhole(row.replacement, false)));
        }
        return Narrow(result);
    }

    // Borrowed: the caller has to keep the state alive while the translator is in use.
    const LanguageState& state_;
};

/// Reads the cache, and fills it by what `translate` makes with the state.
template <class Make>
Text Cached(const Text& source, std::u16string_view arguments, bool tabCheck, Make translate) {
    // While IsDraft() holds, the cache is neither read nor filled.
    if (IsDraft()) return translate(*Current());
    const TranslateCache::Key key{source, arguments, tabCheck};
    if (Text known = TranslateCache::Get(key)) return known;
    // Taken before translating and handed to Set, so that a result made across a change of
    // language isn't kept.
    const StateRef state = Current();
    Text result = translate(*state);
    TranslateCache::Set(source, key, result, state);
    return result;
}

Text Translate(const LanguageState& state, const Text& text, bool tabCheck) {
    const Text result = Translator(state).Translate(text, tabCheck);
    // With a pack, a changed result wins at once only if the state's defines contain the key.
    // Otherwise the multiLang entry of the unchanged text goes first, and the result is the
    // fallback.
    if (result != text && (!state.pack || state.defines.contains(NormalizeKey(text)))) return result;
    const Text* found = Find(state.multiLang, text);
    return found ? ConsoleText(state, *found) : result;
}

}  // namespace

// The arguments are put in after translating, so the tables are asked for the text without them.
// The inner TranslateText also caches that bare text, which other arguments can then reuse.
Text LT(const Text& text, const Text& arguments) {
    if (text.IsEmpty() || arguments.IsEmpty()) return TranslateText(text, true);
    return Cached(text, arguments, true, [&](const LanguageState&) {
        return StringUtil::Replace(TranslateText(text, true), arguments);
    });
}

Text LT(const Text& text, std::int64_t argument) {
    // The longest std::int64_t has 20 characters with its sign, so to_chars can't run out of room.
    char digits[24];
    const char* end = std::to_chars(digits, std::end(digits), argument).ptr;
    char16_t units[24];
    // Digits and minus are ASCII, so copying them unit by unit gives UTF-16. The look-up works on
    // this stack buffer; a Text of it is made only on a miss.
    const std::u16string_view view(units, std::copy(digits, const_cast<char*>(end), units) - units);
    if (text.IsEmpty()) return text;
    return Cached(text, view, true, [&](const LanguageState&) {
        return StringUtil::Replace(TranslateText(text, true), Text(view));
    });
}

Text LT(const Text& text, const std::exception& error) {
    return LT(text, port::Describe(error));
}

Text TranslateText(const Text& text, bool tabCheck) {
    if (text.IsEmpty()) return text;
    // Empty arguments mark a plain translation. They can't clash with an entry of LT, which sends
    // empty arguments here itself.
    return Cached(text, {}, tabCheck,
                  [&](const LanguageState& state) { return Translate(state, text, tabCheck); });
}

Text TranslateSoftLabel(const Text& label) {
    return SoftLabel(*Current(), label);
}

Text TranslateConsoleText(const Text& text) {
    return ConsoleText(*Current(), text);
}

Text TranslateBuiltInMultiLangText(const Text& text) {
    // Held in a variable because `found` points into its table until the text is returned.
    const StateRef state = Current();
    const Text* found = Find(state->multiLang, text);
    return found ? *found : text;
}

}  // namespace tarvex::Language
