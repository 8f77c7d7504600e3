/*
 * Compiles the text of a formula into elements. Parse brings the different spellings into one form
 * with Normalise, cuts it with Tokenise, lets AddInOrder put operators after their operands, and
 * turns the tokens into elements with ParseToken. That tries constants first and then properties,
 * whose arguments go through ParseArgument and mostly back into Parse, one level deeper. The steps
 * rely on each other: the tokeniser expects signs before an operand and brackets to be rewritten
 * already. What can't be read ends in an exception, so there is no half compiled formula.
 */
#include "base/port/strings/JNumber.h"
#include "base/port/strings/JString.h"
#include "framework/data/DataTable.h"
#include "framework/data/FormulaBase.h"
#include "framework/data/Operator.h"

#include <algorithm>
#include <charconv>
#include <regex>
#include <string>
#include <string_view>
#include <utility>

namespace tarvex::framework {
namespace {

using Tokens = std::span<const Text>;

/// The expressions below need a deep stack for more.
constexpr int kLongest = 2000;

constexpr std::u16string_view kOperatorUnits = u"!<>=+-*/%&|";
// The space has to stay first, as Tokenise leaves it out with substr(1).
constexpr std::u16string_view kDelimiters = u" !<>=+-*/%&|()";
// Without the mark, "a&&!b" would give the token "&&!", since operator characters in a row are
// taken as one. The replacement in Rules has to write exactly these characters.
constexpr std::u16string_view kNot = u"{！}";  // a "!" that belongs to what follows

bool IsOneOf(std::u16string_view units, char16_t unit) {
    return units.find(unit) != std::u16string_view::npos;
}

// --- The ways to write a formula ---------------------------------------------------------------------------

struct Rule {
    std::wstring_view sign;  // only a text with it can match
    std::wregex pattern;
    const wchar_t* replacement;
};

const std::vector<Rule>& Rules() {
    // Compiled once, as building a regular expression is costly. The order counts: a rule works on
    // what the rules before it have made.
    static const std::vector<Rule> rules = [] {
        std::vector<Rule> list;
        const auto add = [&](std::wstring_view sign, const wchar_t* pattern, const wchar_t* replacement) {
            list.push_back({sign, std::wregex(pattern), replacement});
        };
        // Applies only between characters that are neither letters nor "_": "1AND2" becomes
        // "1&&2", while "BRAND" stays a name.
        add(L"AND", LR"(([^a-zA-Z_])AND([^a-zA-Z_]))", L"$1&&$2");
        add(L"OR", LR"(([^a-zA-Z_])OR([^a-zA-Z_]))", L"$1||$2");
        // x += 2
        add(L"=", LR"(([^!=|&><+\-*/%()\s]+)\s*([+\-*/])\s*=\s*(.*))", L"$1 = $1 $2 ($3)");
        // -2 and !x
        add(L"-", LR"((^|[=|&><+\-*/%(])\s*-([^!=|&><+\-*/%()]+))", L"$1(0-$2)");
        // A "!" counts here at the start or after an operator or opening bracket, and not before
        // "=", so "a!=b" stays a comparison. "a&&!b" becomes "a&&{！}b".
        add(L"!", LR"((^|[|\[=&><+\-*/%(])\s*!([^=|&><+\-*/%]))", L"$1{！}$2");
        // price+10% and priceの10%
        add(L"%", LR"(([^!=|&><+\-*/%()]+)([+\-])([^+\-]+)%([+\-*/%]|$))", L"($1$2$1*$3/100)$4");
        // "priceの10%" becomes "(price*10/100)", and by the rule above "price+10%" becomes
        // "(price+price*10/100)". A "%" is a percentage only before an operator or the end, so
        // "10%3" is still a remainder.
        add(L"の", LR"(([^!=|&><+\-*/%()]+)(の)([^+\-]+)%([+\-*/%]|$))", L"($1*$3/100)$4");
        return list;
    }();
    return rules;
}

Text ApplyRules(const Text& text) {
    // The standard library has no regular expressions for char16_t. Each unit gets a wchar_t of
    // its own and is put back the same way.
    std::wstring units(text.begin(), text.end());
    for (const Rule& rule : Rules()) {
        if (units.find(rule.sign) != std::wstring::npos)
            units = std::regex_replace(units, rule.pattern, rule.replacement);
    }
    return Text(std::u16string(units.begin(), units.end()));
}

/// "[Name]1,2" is a call: "@Name(1,2)".
Text ReplaceBrackets(Text text) {
    // The closing bracket alone marks where the name ends, so the opening one can go. "[Heal]1,2"
    // is "Heal]1,2" after this and "@Heal(1,2)" after the loop.
    text = text.Replace(u"[", u"");
    for (int end; (end = text.IndexOf(u']')) >= 0;)
        text = Concat(u"@", text.Substring(0, end), u"(", text.Substring(end + 1), u")");
    return text;
}

Text Normalise(const Text& source) {
    static constexpr std::pair<std::u16string_view, std::u16string_view> kSpellings[] = {
        {u";", u" "}, {u"\r\n", u"\n"}, {u"\n", u"&&"}, {u" ", u""},    {u"　", u""},   {u"×", u"*"},
        {u"÷", u"/"}, {u"＋", u"+"},    {u"－", u"-"},  {u"<>", u"!="}, {u"=>", u">="}, {u"=<", u"<="},
    };
    // Trimmed before line ends turn into "&&", or a last empty line would leave an "&&" without a
    // right side.
    Text text = source.Trim();
    if (text.Length() > kLongest) throw port::FormatException(Concat(text.Length(), u" characters"));
    // The order of the table counts: "\r\n" has to be "\n" before "\n" becomes "&&". Two lines
    // "a>=1" and "b>=2" give "a>=1&&b>=2".
    for (const auto& [written, meant] : kSpellings)
        text = text.Replace(written, meant);
    // Brackets come last, because the rule for "!" still looks for "[".
    return ReplaceBrackets(ApplyRules(text));
}

// --- Tokens ------------------------------------------------------------------------------------------------

/// Operators, parentheses, and operands with their arguments: "name(1,2)". Texts keep their quotes.
std::vector<Text> Tokenise(const Text& source) {
    const std::u16string_view text = source;
    // A search without a result gives npos, which this turns into the end of the text.
    const auto until = [&](std::size_t end) { return std::min(end, text.size()); };
    std::vector<Text> tokens;
    // Each holds something only while its part is open; std::exchange empties it when the part is
    // complete.
    std::u16string arguments, quoted;
    int depth = 0;  // within arguments
    for (std::size_t i = 0; i < text.size();) {
        const char16_t unit = text[i];
        // A quote after a backslash doesn't end the text. The backslash itself stays in it.
        const bool isQuote = unit == u'"' && (i == 0 || text[i - 1] != u'\\');
        std::size_t end = i + 1;
        // The rule for "x += 2" puts spaces in. They separate tokens and aren't kept.
        if (unit == u' ') {
        } else if (unit == u'(' && depth == 0 &&
                   (tokens.empty() || std::ranges::all_of(tokens.back().View(), [](char16_t c) {
                        // After an operator or parenthesis, or at the start, "(" groups, as in
                        // "2*(3)". After a name it opens arguments, as in "Max(1,2)".
                        return IsOneOf(kDelimiters.substr(1), c);
                    }))) {
            tokens.push_back(u"(");
        } else if (unit == u'(') {
            arguments += unit;
            depth++;
        } else if (unit == u')' && depth == 0) {
            tokens.push_back(u")");
        } else if (depth > 0) {
            // Arguments are collected as they stand and joined to the name when the outermost
            // parenthesis closes, so "Max(1,(2+3))" is one token. SplitArguments takes it apart
            // later.
            arguments += unit;
            if (unit == u')' && --depth == 0)
                tokens.back() = Concat(tokens.back(), std::exchange(arguments, {}));
        } else if (!quoted.empty() || isQuote) {
            // The first quote opens a text, when nothing is collected yet; the next one closes it.
            const bool ends = isQuote && !quoted.empty();
            quoted += unit;
            if (ends) tokens.push_back(Text(std::exchange(quoted, {})));
        } else if (IsOneOf(kOperatorUnits, unit)) {
            // Takes the whole run, so that ">=" is one token. This is why the rules put "3*-2"
            // into the form "3*(0-2)" before.
            end = until(text.find_first_not_of(kOperatorUnits, i));
            tokens.push_back(Text(text.substr(i, end - i)));
        } else if (text.substr(i).starts_with(kNot)) {
            end = i + kNot.size();
            tokens.push_back(u"!");
        } else {
            // The unit at i is no delimiter itself, so the end lies behind it and the loop moves
            // on.
            end = until(text.find_first_of(kDelimiters, i));
            tokens.push_back(Text(text.substr(i, end - i)));
        }
        i = end;
    }
    return tokens;
}

/// Without the parentheses around everything.
Tokens RemoveScope(Tokens tokens) {
    // Repeats for "((1+2))", which becomes "1+2". Empty parentheses leave nothing, which
    // AddInOrder refuses.
    while (tokens.size() > 1 && tokens.front() == u"(") {
        int depth = 0;
        std::size_t end = 0;
        for (; end < tokens.size(); end++) {
            if (tokens[end] == u"(") depth++;
            if (tokens[end] == u")" && --depth == 0) break;
        }
        // The first parenthesis closes before the end, as in "(1)+(2)", so the two outer ones
        // aren't a pair.
        if (end != tokens.size() - 1) break;
        tokens = tokens.subspan(1, tokens.size() - 2);
    }
    return tokens;
}

/// Adds the tokens in the order of their evaluation. The operator that binds least, of equal ones the last,
/// comes after what stands on its sides.
void AddInOrder(Tokens tokens, std::vector<Text>& list) {
    tokens = RemoveScope(tokens);
    // Catches a side without anything, such as the right one of "3*".
    if (tokens.empty()) throw port::FormatException(u"an operand is missing");
    // A level of parentheses raises the priority by this much, so priorities have to lie less than
    // 100 apart. In "(1+2)*3" the "+" counts 100 more and "*" is chosen.
    constexpr int kScope = 100;
    std::size_t place = tokens.size();
    int lowest = 0, scope = 0;
    for (std::size_t i = 0; i < tokens.size(); i++) {
        if (tokens[i] == u"(") scope += kScope;
        if (tokens[i] == u")") scope -= kScope;
        const Operator* operation = Operator::GetOperator(tokens[i]);
        // An equal priority replaces the earlier find. In "8-3-2" the second "-" wins, which gives
        // 8 3 - 2 - and so 3, not 7.
        if (!operation || (place < tokens.size() && operation->Priority + scope > lowest)) continue;
        place = i;
        lowest = operation->Priority + scope;
    }
    // Without an operator this is a single operand, where the recursion ends.
    if (place == tokens.size()) {
        list.push_back(tokens.front());
        return;
    }
    // "!" has no left side; the other operators need one, or the call throws.
    if (tokens[place] != u"!") AddInOrder(tokens.first(place), list);
    AddInOrder(tokens.subspan(place + 1), list);
    list.push_back(tokens[place]);
}

// --- Constants ---------------------------------------------------------------------------------------------

std::optional<std::int64_t> ParseInteger(std::string_view digits) {
    const bool isNegative = digits.starts_with('-');
    if (isNegative) digits.remove_prefix(1);
    const bool isHex = digits.starts_with("0x");
    if (isHex) digits.remove_prefix(2);
    std::uint64_t value = 0;
    const char* last = digits.data() + digits.size();
    const auto [end, error] = std::from_chars(digits.data(), last, value, isHex ? 16 : 10);
    // Digits have to reach the end, so "12abc" is no number. A decimal above INT64_MAX is refused
    // here and becomes a Single in ParseFloat, while hexadecimal may use all 64 bits:
    // "0xFFFFFFFFFFFFFFFF" is -1.
    if (end != last || error != std::errc() || (!isHex && value > INT64_MAX)) return std::nullopt;
    // Negated while unsigned, where wrapping round is defined; a signed negation could overflow.
    return static_cast<std::int64_t>(isNegative ? 0 - value : value);
}

std::optional<float> ParseFloat(std::string_view digits) {
    if (digits.ends_with('F') || digits.ends_with('f')) digits.remove_suffix(1);
    // std::from_chars also reads "nan" and "infinity", which have to stay free as names. The test
    // for empty covers a lone "f".
    if (digits.empty() || !(std::isdigit(static_cast<unsigned char>(digits[0])) || digits[0] == '.'))
        return std::nullopt;
    float value = 0;
    const char* last = digits.data() + digits.size();
    const auto [end, error] = std::from_chars(digits.data(), last, value);
    return end == last && error == std::errc() ? std::optional(value) : std::nullopt;
}

Contents Constant(std::int64_t value) {
    // 2147483647 is still an Integer, 2147483648 a Long.
    return {std::in_range<std::int32_t>(value) ? ContentsType::Integer : ContentsType::Long, value};
}
Contents Constant(float value) {
    return {ContentsType::Single, 0, value};
}
Contents Constant(Text text) {
    // The parser stores texts themselves and doesn't use numbers of the TextTable.
    return {ContentsType::String, Contents::OWN_TEXT, 0, std::move(text)};
}

/// The number of "$1"
std::optional<int> ParseArgumentNumber(const Text& token) {
    const int sign = token.LastIndexOf(u'$');
    if (sign < 0 || sign + 1 == token.Length()) return std::nullopt;
    const std::string digits = token.Substring(sign + 1).ToUtf8();
    // Leaves no room for a sign or a name after the "$". The parameter is unsigned because
    // std::isdigit isn't defined for negative characters.
    if (!std::ranges::all_of(digits, [](unsigned char digit) { return std::isdigit(digit); }))
        return std::nullopt;
    return port::Parse<std::int32_t>(token.Substring(sign + 1));
}

std::optional<Contents> ParseConstant(const Text& token) {
    // The place in Operator::data is stored, and Calculate casts it to Operator::Index, so the
    // table and the enumeration have to keep the same order.
    if (const Operator* operation = Operator::GetOperator(token))
        return Contents{ContentsType::Operator, operation - Operator::data};
    // The length keeps a lone quote from counting as both its start and its end.
    if (token.Length() > 1 && token.StartsWith(u"\"") && token.EndsWith(u"\""))
        return Constant(token.Substring(1, token.Length() - 1));
    for (const bool flag : {false, true}) {
        if (StringEx::EqualsIgnoreCase(token, flag ? Text(u"true") : Text(u"false")))
            return Contents{ContentsType::Boolean, flag};
    }
    const std::string digits = token.ToUtf8();
    // Integers come before floats: "5" is an Integer, "5L" a Long although it would fit, and "5f"
    // or "5.0" a Single.
    if (const auto value = ParseInteger(digits)) return Constant(*value);
    if (digits.ends_with('L') || digits.ends_with('l')) {
        if (const auto value = ParseInteger(std::string_view(digits).substr(0, digits.size() - 1)))
            return Contents{ContentsType::Long, *value};
    }
    if (const auto value = ParseFloat(digits)) return Constant(*value);
    if (const auto number = ParseArgumentNumber(token)) return Contents{ContentsType::Argument, *number};
    return std::nullopt;
}

/// "1", "(2,3)" of "name(1,(2,3))"
std::vector<Text> SplitArguments(const Text& token) {
    std::vector<Text> arguments;
    int depth = 0, begin = 0;
    // A token without "(" skips the loop and has no arguments, while "name()" has one, which is
    // empty.
    for (int i = token.IndexOf(u'('); i >= 0 && i < token.Length(); i++) {
        const char16_t unit = token[i];
        if (unit == u'(' && ++depth == 1) begin = i + 1;
        // Has to come before the depth is lowered below: the ")" that closes the list is seen at
        // depth 1, an inner one at depth 2. So the comma in "(2,3)" doesn't split.
        if ((unit == u',' || unit == u')') && depth == 1) {
            arguments.push_back(token.Substring(begin, i));
            begin = i + 1;
        }
        if (unit == u')' && --depth == 0) break;
    }
    return arguments;
}

}  // namespace

FormulaData FormulaBase::Parse(const Text& source, int depth) {
    // A blank text is a valid formula without elements, for which Calculate gives a default value.
    if (source.Trim().IsEmpty()) return {};
    // The same limit as in Deserialize, so nesting that compiles can also be read back.
    if (depth > FormulaData::MAX_DEPTH) throw port::FormatException(u"formulas nested too deeply");
    const Text text = Normalise(source);
    const std::vector<Text> tokens = Tokenise(text);
    std::vector<Text> ordered;
    AddInOrder(tokens, ordered);
    FormulaData data;
    for (const Text& token : ordered)
        data.Elements.push_back(Make<const Contents>(ParseToken(token, text, depth)));
    return data;
}

Contents FormulaBase::ParseToken(const Text& token, const Text& text, int depth) {
    // Constants go first, so a property named like one, such as "true", can't be reached.
    std::optional<Contents> element = ParseConstant(token);
    if (!element) element = ParseProperty(token, text, depth);
    if (!element) throw port::FormatException(Concat(u"数式の解析に失敗 : ", token, u" By ", text));
    return std::move(*element);
}

std::optional<Contents> FormulaBase::ParseProperty(const Text& token, const Text& text, int depth) {
    const bool isCall = token.StartsWith(u"@");
    const int list = token.IndexOf(u'(');
    // The flag counts as 1 and skips the "@": "@Heal(1,2)" searches for "Heal".
    const PropertyFormat* format = FindProperty(token.Substring(isCall, list < 0 ? token.Length() : list));
    if (!format) return std::nullopt;

    Contents property{isCall ? ContentsType::Call : ContentsType::Property, format->Id};
    // A property can take other arguments when it is called than when it is read.
    const std::vector<ArgumentsInfo>& slots = isCall ? format->CallArgs : format->GetArgs;
    const std::vector<Text> arguments = SplitArguments(token);
    for (std::size_t i = 0; i < arguments.size(); i++) {
        // With the kinds "int,str..." the first argument is an integer and all later ones are
        // texts. Without the dots, arguments beyond the declared ones have no slot and may be any
        // formula.
        const ArgumentsInfo* slot = i < slots.size()                      ? &slots[i]
                                    : !slots.empty() && slots.back().dot_ ? &slots.back()
                                                                          : nullptr;
        // Made with the first argument, so that a property without parentheses keeps none.
        if (!property.Arguments) property.Arguments.emplace();
        property.Arguments->push_back(
            ParseArgument(property, static_cast<int>(i), slot, arguments[i], depth));
    }
    // A kind that repeats may also be absent: "int,str..." needs 2 - 1 = 1 argument.
    const std::size_t required = slots.empty() ? 0 : slots.size() - slots.back().dot_;
    if (arguments.size() < required)
        throw port::FormatException(
            Concat(u"プロパティ引数の数が足りません : ", arguments.size(), u"/", required, u" By ", text));
    return property;
}

FormulaData FormulaBase::ParseArgument(const Contents& property, int index, const ArgumentsInfo* slot,
                                       const Text& argument, int depth) {
    if (!slot) return Parse(argument, depth + 1);
    const auto of = [](Contents element) { return FormulaData({Make<const Contents>(std::move(element))}); };
    switch (slot->type_) {
        case ArgumentsInfo::Type::Integer: {
            FormulaData data = Parse(argument, depth + 1);
            // Looks at the first element, which is an operand because operators come later: "1+2"
            // begins with 1 and passes, a quoted text doesn't.
            const ContentsType type = port::At(data.Elements, 0)->Type;
            if (type == ContentsType::Operator || type == ContentsType::Boolean ||
                type == ContentsType::String)
                throw port::FormatException(Concat(u"プロパティ引数が数値じゃありません : ", argument));
            return data;
        }
        case ArgumentsInfo::Type::String:
            // Taken as it stands, without being evaluated, so it needs no quotes.
            return of(Constant(argument));
        case ArgumentsInfo::Type::Data:
            // The name is looked up now and the id kept, so the record has to be in its table
            // before the formula is compiled.
            return of(Constant(std::int64_t{Checked(slot->table_).GetId(argument)}));
        case ArgumentsInfo::Type::User:
            break;
    }
    // The engine reads the text once, while compiling. Its answer is kept as a number: a Single as
    // it is, anything else through ToLong.
    const FormulaValue value = ReadPropertyArgument(static_cast<int>(property.Value), index, argument,
                                                    property.Type == ContentsType::Call);
    return of(value.Kind() == FormulaValue::Type::Single ? Constant(value.ToFloat())
                                                         : Constant(value.ToLong()));
}

}  // namespace tarvex::framework
