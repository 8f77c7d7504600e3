// From the text of a script to its lines.

#include "framework/data/ScriptEngine.h"

#include "base/port/strings/JNumber.h"

#include <algorithm>
#include <optional>
#include <string_view>

namespace tarvex::framework {
namespace {

bool IsLetter(char16_t c) {
    return (c >= u'a' && c <= u'z') || (c >= u'A' && c <= u'Z');
}

bool IsBlank(char16_t c) {
    return c == u' ' || c == u'\t' || c == u'\r';
}

/// Where the keyword at the start of the line ends, or -1. Between its words may be blanks or nothing.
int EndOfKeyword(const Text& line, std::u16string_view keyword) {
    int at = 0;
    for (const char16_t c : keyword) {
        if (c == u' ') {
            // A blank in the keyword stands for any number of blanks in the line, none included:
            // "ELSE IF" matches "elseif" up to 6 and "else   if" up to 9. Below, clearing bit 0x20
            // turns small letters into capitals, so the keywords have to be passed in capitals.
            while (at < line.Length() && IsBlank(line[at]))
                at++;
        } else if (at >= line.Length() || (line[at++] & ~0x20) != c) {
            return -1;
        }
    }
    // A letter right behind means a longer name: "RETURNS" isn't RETURN and stays a formula, while
    // "IF(a)" ends at 2.
    return at < line.Length() && IsLetter(line[at]) ? -1 : at;
}

bool IsKeyword(const Text& text, std::u16string_view keyword) {
    return EndOfKeyword(text, keyword) == text.Length();
}

struct Word {
    int begin, end;
};

/// The words THEN, ELSE and ELSE IF of a text.
std::vector<Word> FindWords(const Text& text) {
    std::vector<Word> words;
    // A character that isn't a letter gives an empty word and a step of one. Behind a word the
    // step skips the character that ended it.
    for (int begin = 0, end; begin < text.Length(); begin = end + 1) {
        end = begin;
        while (end < text.Length() && IsLetter(text[end]))
            end++;
        const Text word = text.Substring(begin, end).ToUpper();
        // "ELSE IF" with a blank comes out of the loop above as ELSE alone, so its end is moved
        // behind the IF. When no IF follows, begin - 1 loses to the present end.
        if (word == u"ELSE") end = std::max(end, begin + EndOfKeyword(text.Substring(begin), u"ELSE IF"));
        if (word == u"THEN" || word == u"ELSE" || word == u"ELSEIF") words.push_back({begin, end});
    }
    return words;
}

/// Blocks on one line, "IF a THEN b ELSE c", as a line for each part.
Text CutOneLineBlocks(const Text& text) {
    // "IF a THEN b ELSE c" has THEN at 5 to 9 and ELSE at 12 to 16. It becomes the lines IF a, b,
    // ELSE, c and END IF: THEN only separates, ELSE stays as a line of its own.
    const std::vector<Word> words = FindWords(text);
    const auto isThen = [&](const Word& word) {
        return word.end - word.begin == 4 && IsKeyword(text.Substring(word.begin, word.end), u"THEN");
    };
    if (std::ranges::none_of(words, isThen)) return text;
    std::vector<Text> lines;
    int position = 0;
    const auto add = [&](const Text& piece) {
        // A bare ELSE IF takes the next piece. With it the line is no longer the keyword alone, so
        // the piece after THEN starts a new one.
        if (!lines.empty() && IsKeyword(lines.back(), u"ELSE IF")) {  // its condition
            lines.back() = Concat(lines.back(), u" ", piece);
        } else if (!piece.IsEmpty()) {
            lines.push_back(piece);
        }
    };
    for (const Word& word : words) {
        add(text.Substring(position, word.begin).Trim());
        if (!isThen(word)) lines.push_back(text.Substring(word.begin, word.end));
        position = word.end;
    }
    add(text.Substring(position).Trim());
    port::TextBuilder cut;
    for (const Text& line : lines)
        cut.Add(line).Add(u"\n");
    return cut.Add(u"END IF").Build();
}

struct Line {
    ScriptType type = ScriptType::Formula;
    Text rest;  // after the keyword
};

Line ReadLine(const Text& line) {
    // ELSE IF before ELSE
    static constexpr struct {
        ScriptType type;
        std::u16string_view keyword;
    } kKeywords[] = {{ScriptType::If, u"IF"},
                     {ScriptType::ElseIf, u"ELSE IF"},
                     {ScriptType::Else, u"ELSE"},
                     {ScriptType::EndIf, u"END IF"},
                     {ScriptType::Return, u"RETURN"}};
    // The first match wins: with ELSE in front, "ELSE IF a" would become an ELSE with the rest "IF
    // a".
    for (const auto& [type, keyword] : kKeywords) {
        const int end = EndOfKeyword(line, keyword);
        if (end >= 0) return {type, line.Substring(end).Trim()};
    }
    return {ScriptType::Formula, line};
}

// --- Conditions --------------------------------------------------------------------------------------------

/// "[Item]3 >= 2": the property with its arguments before the comparison.
std::optional<Text> ExpandComparison(const Text& rest) {
    for (const std::u16string_view name : {u"==", u"!=", u">=", u"<=", u">", u"<"}) {
        const int at = rest.LastIndexOf(name);
        if (at < 0) continue;
        // "[Item]3 >= 2" becomes "Item(3 )>= 2": the opening bracket goes, the closing one turns
        // into a parenthesis, which is closed before the comparison.
        const Text left = rest.Substring(0, at).Replace(u"[", u"").Replace(u"]", u"(");
        return Concat(left, u")", rest.Substring(at));
    }
    return std::nullopt;
}

/// " >= 5" for a number, " == true" for a flag.
Text ComparisonWith(const Text& value) {
    const Text lower = value.Trim().ToLower();
    if (lower == u"true" || lower == u"false") return Concat(u" == ", lower);
    try {
        return Concat(u" >= ", Parse<std::int32_t>(value));
    } catch (const port::Exception&) {
        return nullptr;
    }
}

/// "[Item]3,5": the last value is what the property has to reach, unless it is one of its arguments.
Text ExpandCondition(Text rest, const FormulaBase& formula) {
    if (!rest.Contains(u"[")) return rest;
    if (std::optional<Text> expanded = ExpandComparison(rest)) return *expanded;
    const int begin = rest.IndexOf(u"["), end = rest.IndexOf(u"]", begin);
    if (end < 0) throw port::FormatException(rest);

    // The bracket and each comma stand before a place for a value: 2 of them in "[Item]3,5". A
    // property with one argument leaves 5 as the goal and gives "Item(3) >= 5"; one with two
    // arguments gives "Item(3,5)".
    std::vector<int> separators{end};
    for (int at = end; (at = rest.IndexOf(u",", at + 1)) >= 0;)
        separators.push_back(at);
    std::size_t arguments = 0;
    if (const PropertyFormat* property = formula.FindProperty(rest.Substring(begin + 1, end).Trim())) {
        for (const PropertyFormat::ArgumentsInfo& slot : property->GetArgs)
            arguments += slot.dot_ ? 0 : 1;
    }
    Text comparison;
    if (arguments < separators.size()) {
        comparison = ComparisonWith(rest.Substring(separators.back() + 1));
        if (comparison) rest = rest.Substring(0, separators.back());
    }
    // Looked up again, since the cut may have taken the bracket along: "[Gold]100" without
    // arguments leaves "[Gold", which gives "Gold >= 100".
    const int bracket = rest.IndexOf(u"]");
    const Text name = (bracket < 0 ? rest : rest.Substring(0, bracket)).Replace(u"[", u"");
    const Text given = bracket < 0 ? Text(u"") : rest.Substring(bracket + 1).Trim();
    return Concat(name, given.IsEmpty() ? Text(u"") : Concat(u"(", given, u")"),
                  comparison ? comparison : Text(u""));
}

// IF, ELSE IF, ELSE and END IF of a block share a rank, and what is inside has one more. The lines
// IF, a, ELSE, b, END IF get 0, 1, 0, 1, 0: END IF steps back before its rank is set, IF steps
// forward after it.
void SetRanks(std::vector<ScriptCode>& codes) {
    int depth = 0;
    for (ScriptCode& code : codes) {
        if (code.type_ == ScriptType::EndIf) depth--;
        const bool isMiddle = code.type_ == ScriptType::ElseIf || code.type_ == ScriptType::Else;
        code.rank_ = isMiddle ? depth - 1 : depth;
        if (code.type_ == ScriptType::If) depth++;
    }
}

}  // namespace

Ref<ScriptData> ScriptEngine::Parse(const Text& source, bool conditions) const {
    Text text = source.Replace(u";", u" ").Trim();
    // Without conditions nothing can fail, so the script has to come out true.
    if (conditions && text.IsEmpty()) text = u"return true";
    std::vector<ScriptCode> codes;
    const auto add = [&](ScriptType type, const Text& formula) {
        codes.push_back({type, formula_->Parse(formula), 0});
    };
    Text all = u"";  // conditions of plain lines so far
    const auto returnAll = [&] {
        if (!all.IsEmpty()) add(ScriptType::Return, all);
        all = u"";
    };
    for (const Text& piece : CutOneLineBlocks(text).Split(u"\n")) {
        auto [type, rest] = ReadLine(piece.Trim());
        if (rest.IsEmpty()) {
            // ELSE, END IF and a bare RETURN have no formula but count as lines; blank lines
            // vanish.
            if (type != ScriptType::Formula) codes.push_back({type, std::nullopt, 0});
            continue;
        }
        if (conditions) {
            rest = ExpandCondition(rest, *formula_);
            if (type == ScriptType::Formula) {
                // Parentheses keep a line together: "a || b" and "c" join to "(a || b) && (c)",
                // whatever binds tighter.
                all = Concat(all, all.IsEmpty() ? Text(u"(") : Text(u" && ("), rest, u")");
                continue;
            }
            returnAll();
        }
        add(type, rest);
    }
    returnAll();
    SetRanks(codes);
    return Make<ScriptData>(std::move(codes));
}

}  // namespace tarvex::framework
