#pragma once

#include "tools/pack/art/Picture.h"

#include <map>
#include <optional>

namespace pack {

/// A small picture in letters; "." is clear.
struct LetterGrid {
    Line line;
    int x = 0, y = 0;  // NAME@X,Y; what they mean is the generator's affair
    std::vector<std::string> rows = {};

    int Width() const { return static_cast<int>(rows.front().size()); }
    int Height() const { return static_cast<int>(rows.size()); }
    /// With its top left corner at the point. A letter without a meaning is a mistake.
    Tones Draw(const Letters& letters) const;
};

/// A line that names something, and those below it up to the next such line.
struct Block {
    Line head;  // KEYWORD NAME WORD…
    std::vector<Line> lines = {};
};

/// The texts that a generator draws from: blocks and grids, in any order and any number of files.
///
///     model stool colours:red
///     box 0 0 0 8 8 9 $1
///
///     grid can jar@1,0        side by side, up to an empty line
///     tsr .dc.
///     532 4532
class Script {
  public:
    /// `keywords` are the first words that begin a block.
    Script(const std::vector<Line>& lines, std::initializer_list<std::string_view> keywords);

    const Block* Find(std::string_view keyword, std::string_view name) const;
    /// In the order of their names.
    std::vector<const Block*> All(std::string_view keyword) const;
    const LetterGrid* FindGrid(std::string_view name) const;
    /// What isn't there is a mistake of the line that asks.
    const Block& Need(const Line& asker, std::string_view keyword, std::string_view name) const;
    const LetterGrid& NeedGrid(const Line& asker, std::string_view name) const;

  private:
    std::size_t ReadGrids(const std::vector<Line>& lines, std::size_t at);

    std::map<std::string, Block, std::less<>> blocks_;  // by "KEYWORD NAME"
    std::map<std::string, LetterGrid, std::less<>> grids_;
};

/// Words such as "glow" and "tex:brick" at the end of a line.
class Options {
  public:
    /// Any but the known ones is a mistake.
    Options(const Line& line, std::size_t firstWord, std::initializer_list<std::string_view> known);

    bool Has(std::string_view name) const { return values_.contains(name); }
    std::string Get(std::string_view name, std::string_view otherwise = {}) const;

  private:
    std::map<std::string, std::string, std::less<>> values_;
};

float ReadFloat(const Line& line, std::string_view word);
/// "3,-4.5"; a count of 0 allows any.
std::vector<float> ReadFloats(const Line& line, std::string_view word, std::size_t count = 0);
int ReadInt(const Line& line, std::string_view word);
std::vector<int> ReadInts(const Line& line, std::string_view word, std::size_t count = 0);

}  // namespace pack
