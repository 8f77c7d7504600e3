/*
 * Turns rows of cells into lookup tables and brings differently written source texts to one key. A
 * key cell loses its position tag, then NormalizeKey rewrites its colours, closes its open tags
 * and unifies the tilde. A text to be looked up has to take the same path through NormalizeKey, or
 * it misses its row. Soft key labels skip all that and get only the yen sign.
 */
#include "base/text/TextTable.h"

#include "base/port/strings/JCharacter.h"

#include <algorithm>
#include <array>
#include <optional>

namespace tarvex::Language {
namespace {

void AddHex(TextBuilder& out, unsigned value) {
    constexpr char16_t kDigits[] = u"0123456789abcdef";
    value = std::min(value, 0xFFu);
    out.Add(kDigits[value >> 4]).Add(kDigits[value & 15]);
}

/// "60, 100, 200" as three numbers.
std::optional<std::array<unsigned, 3>> ReadDecimalColor(std::u16string_view value) {
    // A number ends at the first blank after its digits, which closed records, so "6 0, 1, 2" is
    // refused while blanks around the commas are fine. The cap at 0xFFFF keeps long digit runs
    // from overflowing; AddHex later lowers it to 255.
    std::array<unsigned, 3> parts{};
    std::size_t part = 0;
    bool digits = false, closed = false;
    for (const char16_t c : value) {
        if (JCharacter::IsAsciiDigit(c) && !closed) {
            parts[part] = std::min(parts[part] * 10 + (c - u'0'), 0xFFFFu);
            digits = true;
        } else if (c == u',' && digits && part < 2) {
            ++part;
            digits = closed = false;
        } else if (c == u' ' || c == u'\t') {
            closed = digits;
        } else {
            return std::nullopt;
        }
    }
    if (part != 2 || !digits) return std::nullopt;
    return parts;
}

// "60, 100, 200" becomes "3c64c8" and "FF8000" becomes "ff8000". A value with any character
// besides digits and capitals, such as a lower-case letter, is copied unchanged.
void AddColorValue(TextBuilder& out, std::u16string_view value) {
    if (const auto color = ReadDecimalColor(value)) {
        for (const unsigned part : *color)
            AddHex(out, part);
        return;
    }
    const bool upperHex = std::all_of(value.begin(), value.end(), [](char16_t c) {
        return JCharacter::IsAsciiDigit(c) || (c >= u'A' && c <= u'Z');
    });
    for (const char16_t c : value)
        out.Add(upperHex && c >= u'A' ? static_cast<char16_t>(c + 32) : c);
}

Text NormalizeColors(const Text& source) {
    constexpr std::u16string_view kOpen = u"<co=";
    int tag = source.IndexOf(kOpen);
    if (tag < 0) return source;
    TextBuilder out;
    int copied = 0;
    for (; tag >= 0; tag = source.IndexOf(kOpen, copied)) {
        const int begin = tag + static_cast<int>(kOpen.size());
        const int end = source.IndexOf(u'>', begin);
        if (end < 0) break;
        out.Add(source.View().substr(copied, begin - copied));
        AddColorValue(out, source.View().substr(begin, end - begin));
        // The ">" is left for the next copy, so the text between two tags is taken over together
        // with it. A tag without ">" ends the loop and goes out unchanged with the rest.
        copied = end;
    }
    return out.Add(source.View().substr(copied)).Build();
}

Text WithoutPositionTag(const Text& cell) {
    return cell.Substring(PositionTag(cell).Length());
}

Text YenSigns(const Text& cell) {
    return cell.Contains(u"\\") ? cell.Replace(u"\\", u"¥") : cell;
}

}  // namespace

// Keeps a list of the closing tags still owed, in the order of opening. A closing tag settles the
// latest entry of its kind, and one that nothing opened is ignored. "<co=ff0000><si=2>A</si>" thus
// gets only "</co>" appended.
Text AdjustMacroScope(const Text& source) {
    if (!source.Contains(u"<")) return source;
    std::vector<std::u16string_view> owed;
    const std::u16string_view all = source;
    for (std::size_t i = all.find(u'<'); i != all.npos; i = all.find(u'<', i + 1)) {
        for (const std::u16string_view close : {u"</co>", u"</si>", u"</st>"}) {
            const std::u16string_view tag = all.substr(i);
            if (tag.substr(1, 2) == close.substr(2, 2) && tag.substr(3, 1) == u"=") {
                owed.push_back(close);
            } else if (tag.starts_with(close)) {
                const auto last = std::find(owed.rbegin(), owed.rend(), close);
                // erase needs a forward iterator, and base() points one past the element of its
                // reverse iterator, hence the step by next.
                if (last != owed.rend()) owed.erase(std::next(last).base());
            }
        }
    }
    if (owed.empty()) return source;
    TextBuilder out;
    out.Add(source);
    for (const std::u16string_view close : owed)
        out.Add(close);
    return out.Build();
}

Text NormalizeKey(const Text& source) {
    const Text closed = AdjustMacroScope(NormalizeColors(source));
    return closed.Contains(u"～") ? closed.Replace(u"～", u"〜") : closed;
}

Text OneLine(const Text& source) {
    return source.Replace(u"\n", u"<br>").Replace(u"\\n", u"<br>");
}

Text PositionTag(const Text& source) {
    const int end = source.StartsWith(u"<po=") ? source.IndexOf(u'>') : -1;
    // Without a tag, end is -1 and the substring has length 0.
    return source.IsNull() ? Text(u"") : source.Substring(0, end + 1);
}

TextMap MakeTextTable(std::span<const std::vector<Text>> rows, bool japanese) {
    TextMap table;
    table.reserve(rows.size());
    for (const std::vector<Text>& row : rows) {
        if (row.size() < 2) continue;
        Text key = NormalizeKey(WithoutPositionTag(row[0]));
        // Only a translation that starts with a position tag has its open tags closed here; others
        // stay as written.
        Text value = row[1].StartsWith(u"<po=") ? AdjustMacroScope(WithoutPositionTag(row[1])) : row[1];
        if (!japanese) {
            key = YenSigns(key);
            value = YenSigns(value);
        }
        // emplace leaves an existing key alone, which is what makes the first row win, also when
        // two spellings normalise to the same key.
        table.emplace(std::move(key), std::move(value));
    }
    return table;
}

TextMap MakeSoftLabelTable(std::span<const std::vector<Text>> rows) {
    TextMap table;
    table.reserve(rows.size());
    for (const std::vector<Text>& row : rows) {
        if (row.size() >= 2) table.emplace(YenSigns(row[0]), YenSigns(row[1]));
    }
    return table;
}

}  // namespace tarvex::Language
