/*
 * Reads C++ code token by token, without parsing it, and collects the string literals that aren't
 * exempt. `Step` takes one comment, space, name, literal or sign at a time, and what it remembers
 * between steps decides about the next literal: the last name, the open brackets, an exempted
 * statement and whether the literal before can still be continued.
 */
#include "tools/english/Literals.h"

#include "base/port/Core.h"

#include <algorithm>
#include <cctype>

namespace english {
namespace {

// The colon belongs to names, so that "Log::Info" is read as one.
bool IsNamePart(char c) {
    return std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c == ':';
}

bool IsForDevelopers(std::string_view function) {
    return function.find("Log::") != function.npos || function == "Trace" || function.ends_with("Exception");
}

class Scanner {
  public:
    explicit Scanner(std::string_view code) : code_(code) {}

    std::vector<Literal> Run() {
        while (at_ < code_.size())
            Step();
        return std::move(found_);
    }

  private:
    void Step() {
        const std::string_view rest = code_.substr(at_);
        if (rest.starts_with("//")) return Comment(TakeUntil("\n", false));
        if (rest.starts_with("/*")) return Comment(TakeUntil("*/", true));
        if (std::isspace(static_cast<unsigned char>(rest[0]))) return void(Take(1));
        // Comes after comments and spaces are dealt with, so that `Comment` can tell whether code
        // stands before it on its line.
        lastCodeLine_ = line_;
        if (rest[0] == '"') return String();
        if (IsNamePart(rest[0])) return Name();
        joins_ = false;
        // The character is thrown away, but it must be read as a whole: the quote in '"' would
        // otherwise open a string.
        if (rest[0] == '\'')
            Quoted('\'');
        else
            Sign(Take(1)[0]);
        // Cleared after `Sign`, which needs the name in front of a "(".
        name_ = {};
    }

    std::string_view Take(std::size_t length) {
        // Moving on through here keeps `line_` right. A length beyond the end takes what is left,
        // which `TakeUntil` uses when it finds no end.
        const std::string_view taken = code_.substr(at_, length);
        at_ += taken.size();
        line_ += static_cast<int>(std::ranges::count(taken, '\n'));
        return taken;
    }

    std::string_view TakeUntil(std::string_view end, bool withEnd) {
        const std::size_t found = code_.find(end, at_);
        return Take(found == code_.npos ? found : found - at_ + (withEnd ? end.size() : 0));
    }

    void Comment(std::string_view comment) {
        if (comment.find("Nothing below is translated") != comment.npos) at_ = code_.size();
        if (comment.find("Not translated") == comment.npos) return;
        if (lastCodeLine_ == line_)
            std::erase_if(found_, [&](const Literal& literal) { return literal.line == line_; });
        else
            statementExempt_ = true;
        // The literal that a next one would be added to may just have been erased.
        joins_ = false;
    }

    /// Also numbers, which may hold apostrophes, and the prefix of a literal.
    void Name() {
        const bool number = std::isdigit(static_cast<unsigned char>(code_[at_]));
        std::size_t end = at_;
        // In 1'000 the apostrophe is part of the number and must not start a character literal.
        while (end < code_.size() && (IsNamePart(code_[end]) || (number && code_[end] == '\'')))
            end++;
        name_ = Take(end - at_);
        // A name directly before a quote is a prefix, as in u"a" u"b", which still join into one
        // text. Other names end the joining.
        if (!code_.substr(at_).starts_with('"')) joins_ = false;
    }

    void Sign(char sign) {
        // A bracket without a name before it, or after another function, pushes false, so that
        // each ")" takes off its own entry.
        if (sign == '(') calls_.push_back(IsForDevelopers(name_));
        if (sign == ')' && !calls_.empty()) calls_.pop_back();
        if (sign == ';') statementExempt_ = false;
    }

    void String() {
        const int line = line_;
        std::string text = name_.ends_with('R') ? Raw() : Quoted('"');
        name_ = {};
        // One developers' call among the open brackets is enough, so "a" in Log::Info(Concat("a"))
        // is left out. The literal has been read by now, as the scanner has to get past it in any
        // case.
        if (statementExempt_ || std::ranges::count(calls_, true) > 0) return;
        if (std::exchange(joins_, true))
            found_.back().text += text;
        else
            found_.push_back({line, std::move(text)});
    }

    std::string Raw() {
        // For R"x(a)x" this takes the quote and "x", and makes )x" the end to look for.
        // Backslashes in between stay as they are.
        const std::string end = ")" + std::string(TakeUntil("(", false).substr(1)) + '"';
        Take(1);
        const std::string text(TakeUntil(end, false));
        Take(end.size());
        return text;
    }

    std::string Quoted(char quote) {
        std::string text;
        for (Take(1); at_ < code_.size() && code_[at_] != quote;)
            text += code_[at_] == '\\' ? Escape() : std::string(Take(1));
        Take(1);
        return text;
    }

    std::string Escape() {
        switch (const char kind = Take(2).back()) {
            case 'n':
                return "\n";
            case 'r':
                return "\r";
            case 't':
                return "\t";
            case 'b':
                return "\b";
            case 'u': {
                const auto unit = static_cast<char16_t>(std::stoi(std::string(Take(4)), nullptr, 16));
                return tarvex::Text(std::u16string(1, unit)).ToUtf8();
            }
            default:
                return {kind};
        }
    }

    std::string_view code_, name_;  // the name that was read last, if nothing came after it
    std::size_t at_ = 0;
    int line_ = 1, lastCodeLine_ = 0;
    std::vector<bool> calls_;  // for each open bracket: whether its texts are only for developers
    bool statementExempt_ = false, joins_ = false;
    std::vector<Literal> found_;
};

}  // namespace

std::vector<Literal> FindShownLiterals(std::string_view code) {
    return Scanner(code).Run();
}

}  // namespace english
