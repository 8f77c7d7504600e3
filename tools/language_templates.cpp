/*
 * Gathers the texts of the table and those built into the engine, looks each up among the numbers
 * of the last Japanese template, and writes both templates anew in the order of their numbers. The
 * old template is thus input as well as output, and has to be read before it is replaced.
 */
#include "base/port/JString.h"
#include "base/text/BuiltInTexts.h"
#include "base/text/LanguagePack.h"
#include "host/Files.h"

#include <iostream>
#include <stdexcept>

using namespace tarvex;
using namespace tarvex::Language;

// Writes the two templates that number the game's texts for language packs. Run it after a change to
// "text.txt": a text that the templates know keeps its number, since the packs go by it, and a new one gets
// the next.

namespace {

constexpr char kUsage[] = "usage: language_templates content/text\n";

Text Read(const std::string& path) {
    // A missing file counts as empty, so without a template the numbers start at 1.
    const std::optional<Bytes> content = host::files::Read(path);
    return content ? JString::New(*content) : Text(u"");
}

struct Source {
    Text file, position, japanese, english;
};

std::vector<Source> CollectTexts(const Text& table) {
    std::vector<Source> sources;
    int number = 0;
    for (const Text& line : table.Split(u"\n")) {
        const std::vector<Text> cells = line.Split(u"\t");
        if (cells.size() > 1) sources.push_back({u"text", Concat(number, u"-1"), cells[0], cells[1]});
        // Lines without a tab are counted though they give no text, so the position is the line's
        // index from 0: the third line gets "2-1".
        ++number;
    }
    number = 0;
    for (const auto& texts : {BUILTIN_TRANSLATE_TABLE, BUILTIN_SOFTLABEL_TABLE}) {
        // The count runs on through both tables. Each record takes one line of the template, hence
        // `OneLine`.
        for (const BuiltInText& text : texts)
            sources.push_back({u"lib.language", Concat(number++, u"-0"), OneLine(Text(text.japanese)),
                               OneLine(Text(text.english))});
    }
    return sources;
}

/// The numbers given so far. A text may stand more than once.
std::multimap<Text, int> ReadNumbers(const Text& japaneseTemplate) {
    std::multimap<Text, int> numbers;
    for (const auto& record : ReadTemplate(japaneseTemplate).records) {
        // File and text together are the key, so the same Japanese in the table and in the engine
        // has separate numbers.
        if (record) numbers.emplace(Concat(record->File, u"\n", record->From.front()), record->Id);
    }
    return numbers;
}

void Run(const std::string& folder) {
    const std::string japaneseFile = folder + "/language_pack_template_ja.txt";
    std::multimap<Text, int> numbers = ReadNumbers(Read(japaneseFile));
    int next = 1;
    // With 7 as the highest number, the next new text gets 8.
    for (const auto& [text, id] : numbers)
        next = std::max(next, id + 1);

    std::map<int, Source> records;
    for (const Source& source : CollectTexts(Read(folder + "/xls/english.lproj/text.txt"))) {
        const auto known = numbers.find(Concat(source.file, u"\n", source.japanese));
        records.emplace(known == numbers.end() ? next++ : known->second, source);
        // A number is used up once it is given, so that a text that stands twice gets two
        // different ones.
        if (known != numbers.end()) numbers.erase(known);
    }
    TextBuilder japanese, english;
    for (const auto& [id, source] : records) {
        // Both languages share these cells, such as "7,text,2-1,", so a number means the same text
        // in either template.
        const Text cells = Concat(id, u",", source.file, u",", source.position, u",");
        japanese.Add(cells).Add(source.japanese).Add(u'\n');
        english.Add(cells).Add(source.english).Add(u'\n');
    }
    host::files::Write(japaneseFile, japanese.Build().ToUtf8());
    host::files::Write(folder + "/language_pack_template_en.txt", english.Build().ToUtf8());
}

}  // namespace

int main(int argc, char** argv) {
    try {
        if (argc != 2) throw std::runtime_error(kUsage);
        Run(argv[1]);
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
