/*
 * Answers questions about the current language and loads its text tables. Queries read the state
 * that Current returns, while setters and loaders alter it through Change. LoadTables reads the
 * tables from the resource archive unless a loader has been registered in its place. Register
 * hands a set of these functions to the lower layer, which can then call them without depending on
 * this code.
 */
#include "base/text/Language.h"

#include "base/io/JarInflater.h"
#include "base/io/Storage.h"
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/port/strings/JCharacter.h"
#include "base/port/strings/JLocale.h"
#include "base/port/strings/JString.h"
#include "base/port/strings/Localisation.h"
#include "base/port/strings/StringUtil.h"
#include "base/text/LanguageHooks.h"
#include "base/text/LanguageSelection.h"
#include "base/text/TranslateCache.h"

#include <algorithm>

namespace tarvex::Language {
namespace {

// Searched from the top by the start of the lower-case code, so the prefixes must be in lower
// case. The zh entry takes the Chinese codes that GetLanguage hasn't already answered.
constexpr struct {
    std::u16string_view prefix;
    Languages language;
} kLanguages[] = {
    {u"en", Languages::English},
    {u"ko", Languages::Korean},
    {u"th", Languages::Thai},
    {u"fr", Languages::French},
    {u"de", Languages::German},
    {u"it", Languages::Italian},
    {u"es", Languages::Spanish},
    {u"pt", Languages::Portuguese},
    {u"ru", Languages::Russian},
    {u"ar", Languages::Arabic},
    {u"hi", Languages::Hindi},
    {u"tr", Languages::Turkish},
    {u"zh", Languages::TraditionalChinese},
};

// When set, it replaces the built-in reading in LoadTables entirely.
std::function<void()> tableLoader;

/// In either case. The prefixes are in lower case.
bool StartsWithAny(const Text& text, std::initializer_list<std::u16string_view> prefixes) {
    return std::ranges::any_of(prefixes, [&](std::u16string_view prefix) {
        // Only the text is lowered, not the prefix. A text shorter than the prefix leaves ranges
        // of different length, which are never equal.
        return std::ranges::equal(text.View().substr(0, prefix.size()), prefix, {}, JCharacter::ToLowerCase);
    });
}

using Row = std::vector<Text>;

/// The rows of a table file, and which of them the pack has translated.
struct TableFile {
    std::vector<Row> rows;
    std::vector<Text> changed;
};

// With a pack the file is read twice, with the pack applied and without it, and a row counts as
// changed when its second cell differs. If a row "OK, Yes" becomes "OK, Oui", then "OK" is listed.
// Gives nullopt when the archive lacks the file.
std::optional<TableFile> ReadTableFile(JarInflater& archive, const Text& name, bool lineFeeds, bool hasPack) {
    const auto read = [&](bool usePack) {
        archive.UseLanguagePack = usePack;
        std::vector<Row> rows;
        // A written \n becomes a line feed only after the split into lines; done earlier, it would
        // break a row in two.
        for (const Text& line : JString::New(archive.GetData(name).value_or(Bytes())).Split(u"\n"))
            rows.push_back((lineFeeds ? line.Replace(u"\\n", u"\n") : line).Split(u"\t"));
        return rows;
    };
    if (!archive.Exist(name)) return std::nullopt;
    TableFile file{read(true), {}};
    if (!hasPack) return file;
    const std::vector<Row> stored = read(false);
    // Rows are compared by position, so those beyond the shorter version are never listed as
    // changed.
    for (std::size_t i = 0; i < std::min(stored.size(), file.rows.size()); ++i) {
        if (stored[i].size() > 1 && file.rows[i].size() > 1 && stored[i][1] != file.rows[i][1])
            file.changed.push_back(file.rows[i][0]);
    }
    return file;
}

}  // namespace

void Register() {
    Localisation& lower = GetLocalisation();
    lower.LT = [](const Text& text, const Text& arguments) { return LT(text, arguments); };
    lower.TranslateText = [](const Text& text) { return TranslateText(text, false); };
    lower.Japanese = Japanese;
    lower.JapanesePackage = JapanesePackage;
    lower.GetFolder = [] { return GetFolder(); };
    lower.GetLanguagePackFolders = GetLanguagePackFolders;
    lower.UseResourceLanguage = [] { return UseResourceLanguage; };
    lower.ConvertLanguagePack = ConvertLanguagePack;
}

int Get() {
    return Current()->Number();
}

int Get(const JLocale& device) {
    // A language that was chosen wins over the device; -1 stands for no choice. Otherwise the
    // device counts as Japanese only for ja with the country JP or none: ja with US gives English.
    if (const int chosen = Current()->priorityLanguage; chosen != -1) return chosen;
    const Text& country = device.GetCountry();
    return device.GetLanguage() == u"ja" && (country.IsEmpty() || country == u"JP") ? JAPANESE : ENGLISH;
}

bool Japanese() {
    return Get() == JAPANESE;
}

bool English() {
    return Get() == ENGLISH;
}

Text GetLanguageCode() {
    return Current()->Code();
}

Languages GetLanguage() {
    const Text code = GetLanguageCode().ToLower();
    if (code.StartsWith(u"ja")) return Languages::Japanese;
    // Must come before the table, whose zh entry would make this Traditional Chinese.
    if (code == u"zh-cn") return Languages::Chinese;
    for (const auto& each : kLanguages) {
        if (code.StartsWith(each.prefix)) return each.language;
    }
    return Languages::Other;
}

bool IsJapaneseStyleCalendar() {
    return StartsWithAny(GetLanguageCode(), {u"ja", u"zh", u"ko"});
}

bool IsJapaneseStyleTextLayout() {
    return StartsWithAny(GetLanguageCode(), {u"ja", u"zh", u"th", u"ar"});
}

bool IsUSA() {
    // One reference serves all three tests, so they look at the same state even if another is
    // published in between. The code is compared with its case.
    const StateRef state = Current();
    return !state->IsJapanese() && state->Code() == u"en-US" && state->translate;
}

bool JapanesePackage() {
    // The ending of the package name decides before the language does. Without a hook or a known
    // ending, the current language is the answer.
    const Text package = GetHooks().packageName ? GetHooks().packageName().ToLower() : nullptr;
    if (package.EndsWith(u"ja") || package.EndsWith(u"jal")) return true;
    if (package.EndsWith(u"en") || package.EndsWith(u"enl")) return false;
    return Japanese();
}

Text GetFolder(int language) {
    return language == JAPANESE ? Text(u"Japanese.lproj") : Text(u"English.lproj");
}

Text GetFolder() {
    return GetFolder(Get());
}

bool TranslateEnable() {
    return Current()->translate;
}

void SetTranslateEnable(bool enable) {
    // An unchanged value is passed over, which spares a needless change of the state.
    if (enable != TranslateEnable()) Change([&](LanguageState& state) { state.translate = enable; });
}

Text GetLanguagePackFile() {
    return Current()->packFile;
}

std::vector<Text> GetLanguagePackFolders() {
    // Holding the state keeps the pack alive while its folders are copied.
    const StateRef state = Current();
    return state->pack ? state->pack->folders : std::vector<Text>();
}

Text GetTitle(const Text& languageCode) {
    const Text code = languageCode.ToLower();
    if (code.StartsWith(u"ja")) return u"日本語";
    // Compared whole, unlike the prefixes around it: en-gb has no title and gives null, as do the
    // languages not listed here.
    if (code == u"en" || code == u"en-us") return u"English";
    // Must stand before the plain zh test, which would match these codes as well.
    if (StartsWithAny(code, {u"zh-cn", u"zh-sg"})) return u"中文(简体)";
    if (code.StartsWith(u"zh")) return u"中文(繁體)";
    if (code.StartsWith(u"ko")) return u"한국어";
    return nullptr;
}

Bytes ConvertLanguagePack(const Text& file, Bytes data) {
    const StateRef state = Current();
    // Without a pack or its formats the data goes back as it came.
    return state->pack && state->formats ? state->pack->Convert(file, std::move(data), *state->formats)
                                         : data;
}

// Replaces the whole table; texts from an earlier one aren't merged in.
void SetTextTable(std::span<const std::vector<Text>> rows) {
    Change([&](LanguageState& state) {
        state.texts = std::make_shared<TextMap>(MakeTextTable(rows, state.IsJapanese()));
    });
}

void SetSoftLabelTable(std::span<const std::vector<Text>> rows) {
    Change([&](LanguageState& state) {
        state.softLabels = std::make_shared<TextMap>(MakeSoftLabelTable(rows));
    });
}

void LoadTables() {
    if (tableLoader) return tableLoader();
    Change([](LanguageState& state) {
        // Cleared even if the archive turns out to be missing, since the keys belong to the tables
        // of an earlier load.
        state.defines.clear();
        std::optional<Bytes> data = Storage::Read(Storage::MEDIA_RESOURCE, u"xls.dat");
        if (!data) return;
        JarInflater archive(std::move(data));
        const auto read = [&](const Text& name, bool lineFeeds) {
            // The second reading for comparison is made only when there is a pack; without one, no
            // key is recorded as changed.
            std::optional<TableFile> file = ReadTableFile(archive, name, lineFeeds, state.pack != nullptr);
            // With no file the caller's assignment is skipped and the table loaded before stays in
            // place.
            if (!file) return file;
            for (const Text& key : file->changed)
                state.defines.insert(NormalizeKey(key));
            return file;
        };
        if (const auto labels = read(u"softkey.txt", false))
            state.softLabels = std::make_shared<TextMap>(MakeSoftLabelTable(labels->rows));
        // Only this table has its written line feeds converted; the soft labels are read as they
        // stand.
        if (const auto texts = read(u"text.txt", true))
            state.texts = std::make_shared<TextMap>(MakeTextTable(texts->rows, state.IsJapanese()));
    });
}

void LoadTranslateTable() {
    Change([](LanguageState&) {  // what was read before an error stays
        // Caught inside the callback, so that for Change it ends normally and the tables set so
        // far are kept.
        try {
            LoadTables();
        } catch (const Exception& error) {
            Log::Info(error);
        }
    });
}

// Takes effect at the next load; an empty function brings back the built-in reading.
void RegistTranslateTable(std::function<void()> loader) {
    tableLoader = std::move(loader);
}

void RemoveExpiredTranslateCache(int totalFrames) {
    TranslateCache::NextFrame(totalFrames);
}

// The loader, the selection and the state are reset together. A loader left behind would still be
// called by the next LoadTables.
void InitStaticFields() {
    tableLoader = nullptr;
    GetSelection() = {};
    Publish(nullptr);
}

}  // namespace tarvex::Language
