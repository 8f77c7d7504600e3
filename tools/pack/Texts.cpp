/*
 * Gathers Japanese texts with their English translations and writes them as a table and as two
 * numbered templates, one for each language. ReadTranslations checks the files, then JoinTexts
 * drops repeated texts, adds the built-in ones and has NumberRecords give out the numbers. Texts
 * that the released template already holds keep their numbers.
 */
#include "tools/pack/Texts.h"

#include "base/text/BuiltInTexts.h"
#include "base/text/LanguagePack.h"
#include "host/Files.h"
#include "tools/pack/Source.h"

#include <map>
#include <set>

namespace pack {
namespace {

namespace Language = tarvex::Language;
using tarvex::Text;

struct TemplateRecord {
    std::string file, position, japanese, english;
};

void AddBuiltInTexts(std::vector<TemplateRecord>& records) {
    // Runs on through both tables, so no position occurs twice.
    int number = 0;
    for (const auto& texts : {Language::BUILTIN_TRANSLATE_TABLE, Language::BUILTIN_SOFTLABEL_TABLE}) {
        for (const Language::BuiltInText& text : texts) {
            records.push_back({"lib.language", std::to_string(number++) + "-0",
                               Language::OneLine(Text(text.japanese)).ToUtf8(),
                               Language::OneLine(Text(text.english)).ToUtf8()});
        }
    }
}

std::map<int, TemplateRecord> NumberRecords(std::vector<TemplateRecord> records,
                                            const std::string& released) {
    std::multimap<std::pair<std::string, std::string>, int> known;  // the library has some texts twice
    int next = 1;
    for (const auto& record : Language::ReadTemplate(Text::FromUtf8(released)).records) {
        if (!record) continue;
        known.emplace(std::pair(record->File.ToUtf8(), record->From.front().ToUtf8()), record->Id);
        // New numbers follow the last released record, so the released template must have its
        // highest number at the end.
        next = record->Id + 1;
    }
    std::map<int, TemplateRecord> numbered;
    for (TemplateRecord& record : records) {
        const auto [first, end] = known.equal_range({record.file, record.japanese});
        // Taking the entry out leaves the next number to a twin: if 1 and 2 have the same file and
        // text, the first record gets 1 and the second 2. A third would get a new number.
        const int id = first == end ? next++ : known.extract(first).mapped();
        numbered.emplace(id, std::move(record));
    }
    return numbered;
}

}  // namespace

std::vector<Translation> ReadTranslations(const std::string& folder, const std::string& name) {
    std::vector<Translation> translations;
    for (const std::string& file : host::files::List(folder)) {
        const auto bytes = host::files::Read(folder + "/" + file).value();
        Line place{name + "/" + file, 0, false, {}};
        for (const std::string& line : Split(std::string(bytes.begin(), bytes.end()), '\n')) {
            // Counted before empty lines are skipped, so errors name the right line.
            place.number++;
            if (line.empty()) continue;
            const std::vector<std::string> cells = Split(line, '\t');
            // A carriage return would otherwise become part of the English text.
            if (cells.size() != 2 || cells[0].empty() || line.ends_with('\r'))
                place.Fail("expected a Japanese text, one TAB, the English text and a plain line feed");
            translations.push_back({cells[0], cells[1], place.file + ":" + std::to_string(place.number)});
        }
    }
    return translations;
}

TextFiles JoinTexts(const std::vector<Translation>& translations, const std::string& released) {
    TextFiles files;
    std::vector<TemplateRecord> records;
    std::set<std::string_view> seen;
    for (const Translation& text : translations) {
        // The first translation of a text wins. The set holds views into translations, which stays
        // unchanged meanwhile.
        if (!seen.insert(text.japanese).second) continue;
        files.english += text.japanese + "\t" + text.english + "\n";
        records.push_back({"text", std::to_string(records.size()) + "-1", text.japanese, text.english});
    }
    // Comes after the loop, because positions there are counted by the size of records.
    AddBuiltInTexts(records);
    // Sorted by number, with gaps where released texts are gone.
    for (const auto& [id, record] : NumberRecords(std::move(records), released)) {
        const std::string cells = std::to_string(id) + "," + record.file + "," + record.position + ",";
        files.japaneseTemplate += cells + record.japanese + "\n";
        files.englishTemplate += cells + record.english + "\n";
    }
    return files;
}

}  // namespace pack
