/*
 * Fills message templates, splits and pads texts, and decodes files of unknown encoding. Replace
 * and Fill share FillWith and differ in whether arguments pass through the translation hook. Split
 * is the base of the integer and line lists and uses Escape to resolve backslashes. For raw bytes,
 * GetCode guesses the encoding and GetString decodes with it.
 */
#include "base/port/strings/StringUtil.h"

#include "base/port/strings/JNumber.h"
#include "base/port/strings/JString.h"
#include "base/port/strings/Localisation.h"

#include <algorithm>

namespace tarvex {
namespace {

bool HasTitle(const Text& name) {
    constexpr std::u16string_view kTitles[] = {u"先生", u"さん", u"ちゃん", u"くん",   u"君",
                                               u"様",   u"さま", u"の子",   u"ご老人", u"マダム"};
    return std::ranges::any_of(kTitles, [&](std::u16string_view title) { return name.EndsWith(title); });
}

template <class Translate>
Text FillWith(Text value, const Text& args, Translate translate) {
    if (value.IsEmpty() || args.IsEmpty()) return value;
    int index = 0;
    for (const Text& argument : args.Split(u"\t")) {
        // The index also advances when the placeholder is missing, so "<2>" means the third
        // argument whatever the template uses.
        const Text placeholder = Concat(u"<", index++, u">");
        if (!value.Contains(placeholder)) continue;
        const Text filling = translate(argument);
        // Avoids a doubled title: "<0>さん" filled with "田中先生" becomes "田中先生", without the さん.
        if (HasTitle(filling)) value = value.Replace(placeholder + u"さん", placeholder);
        // Later arguments work on the text already filled, so a "<1>" inside the first argument is
        // replaced as well.
        value = value.Replace(placeholder, filling);
    }
    return value;
}

/// Without characters up to the blank at both ends.
std::u16string_view TrimControls(std::u16string_view text) {
    while (!text.empty() && text.front() <= u' ') {
        text.remove_prefix(1);
    }
    while (!text.empty() && text.back() <= u' ') {
        text.remove_suffix(1);
    }
    return text;
}

int CountBackslashesBefore(const Text& text, int from, int end) {
    int count = 0;
    while (end - count > from && text[end - count - 1] == u'\\') {
        ++count;
    }
    return count;
}

}  // namespace

Text StringUtil::Replace(const Text& value, const Text& args) {
    return FillWith(value, args, GetLocalisation().TranslateText);
}

Text StringUtil::Fill(const Text& value, const Text& args) {
    return FillWith(value, args, [](const Text& argument) { return argument; });
}

std::vector<Text> StringUtil::Split(const Text& text, std::u16string_view separator,
                                    const SplitOptions& options) {
    std::vector<Text> pieces;
    if (text.IsEmpty()) return pieces;
    const int length = static_cast<int>(separator.size());
    Text pending;  // what stands before an escaped separator
    int from = 0;
    for (int end = 0; end >= 0;) {
        // An empty separator finds nothing, which makes the whole text one piece.
        end = length > 0 ? text.IndexOf(separator, from) : -1;
        // An odd count means that the last backslash belongs to the separator; in an even count
        // the backslashes escape each other.
        if (options.escape && end > from && CountBackslashesBefore(text, from, end) % 2 == 1) {
            // Keeps the separator but drops its backslash, as Escape would remove both. "a\,b,c"
            // leaves "a," pending, then yields "a,b" and "c".
            pending = Concat(pending, text.Substring(from, end - 1), separator);
            from = end + length;
            continue;
        }
        Text piece = text.Substring(from, end < 0 ? text.Length() : end);
        from = end + length;
        if (options.escape) piece = Escape(pending + piece);
        pending = nullptr;
        // Trimming comes after the escapes, so a tab or line break written as an escape at either
        // end is removed too.
        if (options.trim) {
            const std::u16string_view trimmed = TrimControls(piece);
            const int first = static_cast<int>(trimmed.data() - piece.begin());
            piece = piece.Substring(first, first + static_cast<int>(trimmed.size()));
        }
        if (!options.excludeZeroLength || !piece.IsEmpty()) pieces.push_back(std::move(piece));
    }
    return pieces;
}

std::vector<int> StringUtil::SplitIntegers(const Text& text, std::u16string_view separator) {
    std::vector<int> numbers;
    for (const Text& piece : Split(text, separator, true)) {
        numbers.push_back(JInteger::ParseInt(piece));
    }
    return numbers;
}

Text StringUtil::Escape(const Text& text) {
    if (!text.Contains(u"\\")) return text;
    TextBuilder resolved;
    for (int i = 0; i < text.Length(); ++i) {
        if (text[i] != u'\\') {
            resolved.Add(text[i]);
            continue;
        }
        // A backslash at the very end is dropped, and so is an escape other than the three below,
        // together with its character.
        if (++i == text.Length()) break;
        if (text[i] == u't') resolved.Add(u'\t');
        if (text[i] == u'n') resolved.Add(u'\n');
        if (text[i] == u'\\') resolved.Add(u'\\');
    }
    return resolved.Build();
}

Text StringUtil::FormatString(const Text& value, int width, char16_t padding, bool left) {
    const int paddingWidth = static_cast<int>(ToText(padding).ToUtf8().size());
    TextBuilder fill;
    // Width counts UTF-8 bytes, so a kana takes three: "あ" padded to 5 gets two blanks. Padding of
    // several bytes can overshoot: 4 missing bytes take two three-byte characters.
    for (int missing = width - static_cast<int>(value.ToUtf8().size()); missing > 0;
         missing -= paddingWidth) {
        fill.Add(padding);
    }
    return left ? value + fill.Build() : fill.Build() + value;
}

Text StringUtil::ToWideString(const Text& text) {
    TextBuilder wide;
    for (const char16_t unit : text) {
        // The printable ASCII characters have full-width forms at a fixed distance: 'A' (0x41)
        // becomes 0xFF21. The blank stays as it is.
        wide.Add(unit > u' ' && unit < 0x7F ? static_cast<char16_t>(unit + 0xFEE0) : unit);
    }
    return wide.Build();
}

std::vector<Text> StringUtil::LoadStringArray(ByteView file, bool zeroSkip) {
    // Without trimming, the carriage return of a Windows line end stays on its line.
    return Split(JString::New(file), u"\n", {.trim = false, .excludeZeroLength = zeroSkip});
}

Text StringUtil::GetCode(ByteView bytes) {
    // Only valid bytes come back unchanged.
    const std::string_view chars(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    // Plain ASCII survives the round trip and so counts as UTF-8.
    return Text::FromUtf8(chars).ToUtf8() == chars ? Text(u"UTF-8") : u"Shift_JIS";
}

Text StringUtil::GetString(ByteView bytes) {
    try {
        return JString::New(bytes, GetCode(bytes));
    } catch (const Exception&) {
        // Reached when the Shift_JIS guess fails, for example because the bytes end after the
        // first half of a two-byte code; they are then read as UTF-8 after all.
        return JString::New(bytes);
    }
}

}  // namespace tarvex
