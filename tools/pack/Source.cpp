/*
 * Cuts text into lines of words and reports what is wrong with a line by throwing its file and
 * number. ReadLines fetches a file and passes it to ParseLines, which has Split divide it and
 * ParseLine find the words in each piece. Lines without words are dropped but still counted, so
 * the numbers agree with the file.
 */
#include "tools/pack/Source.h"

#include "host/Files.h"

#include <charconv>

namespace pack {

void Line::Fail(std::string_view message) const {
    throw std::runtime_error(file + ":" + std::to_string(number) + ": " + std::string(message));
}

const std::string& Line::Word(std::size_t index, std::string_view meaning) const {
    if (index >= words.size()) Fail(std::string(meaning) + " is missing");
    return words[index];
}

int Line::Number(std::string_view word, int least, int most) const {
    int number = 0;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
    // The whole word must be used up, so "12x" fails like a number that is too large for an int.
    if (error != std::errc() || end != word.data() + word.size() || number < least || number > most)
        Fail("\"" + std::string(word) + "\" is no number from " + std::to_string(least) + " to " +
             std::to_string(most));
    return number;
}

std::vector<std::string> Split(std::string_view text, char divider) {
    std::vector<std::string> parts;
    // "<=" yields the empty part after a last divider: "a," gives "a" and "". An empty text gives
    // one empty part, so callers may use front() and back().
    for (std::size_t start = 0; start <= text.size();) {
        const std::size_t end = std::min(text.find(divider, start), text.size());
        parts.emplace_back(text.substr(start, end - start));
        start = end + 1;
    }
    return parts;
}

Line ParseLine(const std::string& file, int number, std::string_view text) {
    Line line{file, number, text.starts_with(' '), {}};
    for (std::size_t at = 0; (at = text.find_first_not_of(" \t\r", at)) != std::string::npos;) {
        // Seen just where a word would begin, so "a//b" stays one word and quotes can hold
        // slashes.
        if (text.compare(at, 2, "//") == 0) break;
        const bool quoted = text[at] == '"';
        if (quoted) at++;
        const std::size_t end = quoted ? text.find('"', at) : text.find_first_of(" \t\r", at);
        if (quoted && end == std::string::npos) line.Fail("a quote has no end");
        line.words.emplace_back(text.substr(at, end - at));
        if (end == std::string::npos) break;
        // Steps over the blank or the closing quote, which would otherwise open another word.
        at = end + 1;
    }
    return line;
}

std::vector<Line> ParseLines(const std::string& name, std::string_view content) {
    std::vector<Line> lines;
    int number = 0;
    for (const std::string& text : Split(content, '\n')) {
        Line line = ParseLine(name, ++number, text);
        if (!line.words.empty()) lines.push_back(std::move(line));
    }
    return lines;
}

std::vector<Line> ReadLines(const std::string& path, const std::string& name) {
    const auto bytes = host::files::Read(path);
    if (!bytes) throw std::runtime_error("no such file: " + path);
    return ParseLines(name, {reinterpret_cast<const char*>(bytes->data()), bytes->size()});
}

}  // namespace pack
