/*
 * Sorts the lines of scripts into named blocks and letter grids, and reads the words in them. The
 * constructor goes through all lines once: a grid line hands over to ReadGrids, which takes the
 * rows below it, while a keyword opens a block that collects the lines after it. Lookups then go
 * by name, and the Need functions fail at the line that asked. Options and the Read functions take
 * single words apart when a caller wants their values.
 */
#include "tools/pack/art/Script.h"

#include <charconv>

namespace pack {
namespace {

std::string PlaceOf(const Line& line) {
    return line.file + ":" + std::to_string(line.number);
}

// A count of 0 accepts a list of whatever length.
template <class Read>
auto ReadList(const Line& line, std::string_view word, std::size_t count, Read read) {
    std::vector<decltype(read(line, word))> numbers;
    for (const std::string& part : Split(word, ','))
        numbers.push_back(read(line, part));
    if (count != 0 && numbers.size() != count)
        line.Fail("\"" + std::string(word) + "\" should be " + std::to_string(count) + " numbers");
    return numbers;
}

}  // namespace

// Draws from (0, 0); the place given with the grid's name isn't applied here. A letter without ink
// is an error rather than a hole, as only a dot means clear.
Tones LetterGrid::Draw(const Letters& letters) const {
    Tones tones(Width(), Height());
    for (int v = 0; v < Height(); v++) {
        for (int u = 0; u < Width(); u++) {
            const char letter = rows[static_cast<std::size_t>(v)][static_cast<std::size_t>(u)];
            if (letter == '.') continue;
            if (!letters[letter]) line.Fail("the letter " + std::string(1, letter) + " has no colour here");
            tones.Set(u, v, letters[letter]);
        }
    }
    return tones;
}

Script::Script(const std::vector<Line>& lines, std::initializer_list<std::string_view> keywords) {
    // The block that takes the following lines, or null where none is open.
    Block* block = nullptr;
    for (std::size_t i = 0; i < lines.size();) {
        const Line& line = lines[i];
        // Indented, the word is an ordinary line of the open block, and the same goes for the
        // keywords.
        if (line.words[0] == "grid" && !line.indented) {
            i = ReadGrids(lines, i);
            // A grid closes the block before it, so what follows has to open something new.
            block = nullptr;
            continue;
        }
        if (!line.indented && std::ranges::find(keywords, line.words[0]) != keywords.end()) {
            // Keyword and name together are the key, so blocks of different kinds may share a
            // name. An existing entry isn't replaced, and the error can tell where it is.
            const auto [at, isNew] =
                blocks_.try_emplace(line.words[0] + " " + line.Word(1, "the name"), Block{line});
            if (!isNew) line.Fail(PlaceOf(at->second.head) + " has the same name");
            block = &at->second;
        } else if (block && block->head.file == line.file) {
            // Lines that aren't indented land here as well if they don't begin with a keyword. A
            // block never reaches into the next file.
            block->lines.push_back(line);
        } else {
            line.Fail("nothing begins with \"" + line.words[0] + "\"");
        }
        i++;
    }
}

/// Gives the place of the first line after them.
std::size_t Script::ReadGrids(const std::vector<Line>& lines, std::size_t at) {
    const Line& head = lines[at];
    // Points at the stored grids while more are added, so grids_ must not move its elements when
    // it grows.
    std::vector<LetterGrid*> grids;
    for (std::size_t i = 1; i < head.words.size(); i++) {
        // `name@3,-2` gives the grid a place; without one it is 0,0.
        const std::vector<std::string> parts = Split(head.words[i], '@');
        const std::vector<int> place = ReadInts(head, parts.size() > 1 ? parts[1] : "0,0", 2);
        const auto [grid, isNew] = grids_.try_emplace(parts[0], LetterGrid{head, place[0], place[1]});
        if (!isNew) head.Fail(PlaceOf(grid->second.line) + " has a grid " + parts[0] + " too");
        grids.push_back(&grid->second);
    }
    const auto follows = [&](std::size_t i) {
        // Rows must be on consecutive lines of the file, so a gap in the line numbers ends the
        // grids.
        return i < lines.size() && lines[i].file == head.file && lines[i].number == lines[i - 1].number + 1;
    };
    for (at++; follows(at); at++) {
        const Line& line = lines[at];
        // Grids stand side by side: the first word of a row belongs to the first grid, and so on.
        // A row may have fewer words, so grids further left can be taller.
        if (line.words.size() > grids.size()) line.Fail("there are more rows than grids");
        for (std::size_t i = 0; i < line.words.size(); i++) {
            // Added before the check, since a grid has no width until it has a row.
            grids[i]->rows.push_back(line.words[i]);
            if (std::ssize(line.words[i]) != grids[i]->Width())
                line.Fail("this row of " + head.words[i + 1] + " isn't as long as the first");
        }
    }
    // Rows fill the grids from the left, so if the last one has a row, all have.
    if (grids.empty() || grids.back()->rows.empty()) head.Fail("a grid needs a name and rows");
    return at;
}

const Block* Script::Find(std::string_view keyword, std::string_view name) const {
    // Must be put together just as in the constructor.
    const auto found = blocks_.find(std::string(keyword) + " " + std::string(name));
    return found == blocks_.end() ? nullptr : &found->second;
}

// The pointers lead into this script and are valid only as long as it is.
std::vector<const Block*> Script::All(std::string_view keyword) const {
    std::vector<const Block*> all;
    for (const auto& [key, block] : blocks_) {
        if (block.head.words[0] == keyword) all.push_back(&block);
    }
    return all;
}

const LetterGrid* Script::FindGrid(std::string_view name) const {
    const auto found = grids_.find(name);
    return found == grids_.end() ? nullptr : &found->second;
}

const Block& Script::Need(const Line& asker, std::string_view keyword, std::string_view name) const {
    const Block* block = Find(keyword, name);
    if (!block) asker.Fail("there is no " + std::string(keyword) + " \"" + std::string(name) + "\"");
    return *block;
}

const LetterGrid& Script::NeedGrid(const Line& asker, std::string_view name) const {
    const LetterGrid* grid = FindGrid(name);
    if (!grid) asker.Fail("there is no grid \"" + std::string(name) + "\"");
    return *grid;
}

Options::Options(const Line& line, std::size_t firstWord, std::initializer_list<std::string_view> known) {
    for (std::size_t i = firstWord; i < line.words.size(); i++) {
        const std::string& word = line.words[i];
        // Without a colon the whole word is the name and the value is empty. Only the first colon
        // splits, so `a:1:2` gives a the value `1:2`. If an option comes twice, the last one
        // counts.
        const std::size_t colon = std::min(word.find(':'), word.size());
        const std::string name = word.substr(0, colon);
        if (std::ranges::find(known, name) == known.end()) line.Fail("there is no option \"" + name + "\"");
        values_[name] = word.substr(std::min(colon + 1, word.size()));
    }
}

// `otherwise` is for an option that is absent; one written without a value gives an empty string.
std::string Options::Get(std::string_view name, std::string_view otherwise) const {
    const auto found = values_.find(name);
    return found == values_.end() ? std::string(otherwise) : found->second;
}

float ReadFloat(const Line& line, std::string_view word) {
    float number = 0;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
    // The whole word must be used up, so `1.5x` fails, and so do an empty word and a leading plus.
    if (error != std::errc() || end != word.data() + word.size())
        line.Fail("\"" + std::string(word) + "\" is no number");
    return number;
}

std::vector<float> ReadFloats(const Line& line, std::string_view word, std::size_t count) {
    return ReadList(line, word, count, ReadFloat);
}

int ReadInt(const Line& line, std::string_view word) {
    return line.Number(word, -9999, 9999);
}

std::vector<int> ReadInts(const Line& line, std::string_view word, std::size_t count) {
    return ReadList(line, word, count, ReadInt);
}

}  // namespace pack
