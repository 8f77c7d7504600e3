#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace pack {

/// A line of a text source. Words are divided by blanks, "quotes" keep them together, // begins a comment.
struct Line {
    std::string file;
    int number = 0;
    bool indented = false;  // belongs to the line before it
    std::vector<std::string> words;

    /// Throws what is wrong with this line, with its place.
    [[noreturn]] void Fail(std::string_view message) const;
    const std::string& Word(std::size_t index, std::string_view meaning) const;
    int Number(std::string_view word, int least, int most) const;
};

Line ParseLine(const std::string& file, int number, std::string_view text);
/// The lines that hold words. `name` is how errors call the file.
std::vector<Line> ParseLines(const std::string& name, std::string_view content);
std::vector<Line> ReadLines(const std::string& path, const std::string& name);

std::vector<std::string> Split(std::string_view text, char divider);

}  // namespace pack
