/*
 * Adds translations found by comparing the Japanese and English data tables, and loads pattern
 * rules from a text file. StartForceTranslation puts both into the language state in one change.
 * In Japanese the tables aren't compared, and only rules with a Latin pattern are kept.
 */
#include "base/io/JarInflater.h"
#include "base/io/Storage.h"
#include "base/port/Log.h"
#include "base/port/strings/JString.h"
#include "base/text/ForcedTranslation.h"
#include "base/text/LanguageState.h"

#include <algorithm>
#include <set>

namespace tarvex::Language {
namespace {

// In UTF-16 units, for the source cell; a longer one isn't taken as a text to translate.
constexpr int kLongestText = 127;

// Latin means below U+0100 here, and an empty text counts as Latin too.
bool IsLatin(const Text& text) {
    return std::all_of(text.begin(), text.end(), [](char16_t c) { return c < 0x100; });
}

/// The cells that differ between the Japanese and the English version of each data table.
TextMap PairTables() {
    TextMap pairs;
    std::optional<Bytes> data = Storage::Read(Storage::MEDIA_RESOURCE, u"xls.bytes");
    if (!data) return pairs;
    JarInflater archive(std::move(data));
    std::set<Text> names;
    for (const Text& file : archive.GetFiles()) {
        // Only the part behind the last slash is kept, and the set makes one name of the copies in
        // different folders. Files outside a folder are passed over.
        if (const int slash = file.LastIndexOf(u'/'); slash >= 0) names.insert(file.Substring(slash + 1));
    }
    const auto cells = [&](const Text& file, bool usePack) {
        // Set before each read because both versions come from the same archive object: the
        // Japanese one is read without the pack, the English one with it.
        archive.UseLanguagePack = usePack;
        const std::optional<Bytes> content = archive.GetData(file);
        return content ? JString::New(*content).Split(u"\t") : std::vector<Text>();
    };
    for (const Text& name : names) {
        const std::vector<Text> japanese = cells(Concat(u"japanese.lproj/", name), false);
        const std::vector<Text> english = cells(Concat(u"english.lproj/", name), true);
        // Cells are paired by position alone, up to the end of the shorter file. This relies on
        // both versions having the same layout.
        for (std::size_t i = 0; i < std::min(japanese.size(), english.size()); ++i) {
            const Text& source = japanese[i];
            if (source != english[i] && source.Length() <= kLongestText && !source.Contains(u"\n") &&
                !IsLatin(source))
                pairs.insert_or_assign(source, english[i]);
        }
    }
    return pairs;
}

std::vector<ForcedTranslation> ReadPatterns(const Text& source, bool japanese) {
    std::vector<ForcedTranslation> table;
    for (const Text& line : source.Split(u"\n")) {
        if (line.Trim().IsEmpty() || line.StartsWith(u"//")) continue;
        const std::vector<Text> cells = line.Split(u"\t");
        const Text pattern = cells.front().Trim();
        // The first cell is the pattern and the last one the replacement; cells between them are
        // ignored.
        if (cells.size() < 2 || pattern.IsEmpty() || (japanese && !IsLatin(pattern))) continue;
        try {
            table.push_back({std::wregex(std::wstring(pattern.begin(), pattern.end())), cells.back().Trim()});
        } catch (const std::regex_error& error) {
            // A malformed pattern costs only its own line; the rules after it are still read.
            Log::Info(pattern, error);
        }
    }
    return table;
}

}  // namespace

void StartForceTranslation() {
    Change([](LanguageState& state) {
        if (!state.IsJapanese()) {
            // The map is copied and then swapped in whole, so whoever still holds the old pointer
            // keeps an unchanged table.
            TextMap texts = state.texts ? *state.texts : TextMap();
            for (const auto& [source, translation] : PairTables())
                texts.emplace(NormalizeKey(source), translation);
            state.texts = std::make_shared<TextMap>(std::move(texts));
        }
        const std::optional<Bytes> patterns =
            Storage::Read(Storage::MEDIA_RESOURCE, u"force_translation.txt");
        // Without the file an empty list is set, which also drops rules loaded earlier.
        state.forced = std::make_shared<std::vector<ForcedTranslation>>(
            patterns ? ReadPatterns(JString::New(*patterns), state.IsJapanese())
                     : std::vector<ForcedTranslation>());
    });
}

}  // namespace tarvex::Language
