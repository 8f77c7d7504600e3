/*
 * Turns the tables compiled into the library, and the console text files, into maps for lookup.
 * The two tables with one translation are built once and shared, while the maps that depend on a
 * language are made anew for each call. FindColumn picks the language for both of those, so the
 * table column and the console file name follow the same rules.
 */
#include "base/text/BuiltInTexts.h"

#include "base/io/Storage.h"
#include "base/port/Config.h"
#include "base/port/strings/StringUtil.h"
#include "base/text/LanguagePack.h"
#include "host/Settings.h"

namespace tarvex::Language {
namespace {

constexpr BuiltInText kTexts[] = {
#include "base/text/BuiltInTexts.inc"
};
constexpr BuiltInText kSoftLabels[] = {
#include "base/text/BuiltInSoftLabels.inc"
};
constexpr MultiLangText kMultiLang[] = {
#include "base/text/BuiltInMultiLang.inc"
};

std::vector<std::vector<Text>> Rows(std::span<const BuiltInText> table) {
    std::vector<std::vector<Text>> rows;
    for (const BuiltInText& text : table)
        rows.push_back({OneLine(Text(text.japanese)), OneLine(Text(text.english))});
    return rows;
}

/// The column for a language, and what the console files of that language are called.
struct Column {
    std::u16string_view MultiLangText::*cell;
    std::u16string_view consoleSuffix;
};
// The null cell marks the language of the keys themselves: there is no column to translate into,
// though there is a console file.
constexpr Column kJapanese{nullptr, u"ja"};
constexpr Column kEnglish{&MultiLangText::english, u"en"};

// The order matters: zh-cn and zh-sg must be tested before the plain zh, which would match them
// too. English is compared whole, so en-gb reaches the last line, where the flag decides between
// Japanese and English.
Column FindColumn(const Text& languageCode, bool japanese) {
    const Text code = languageCode.ToLower();
    if (code.StartsWith(u"ja")) return kJapanese;
    if (code == u"en" || code == u"en-us") return kEnglish;
    if (code.StartsWith(u"zh-cn") || code.StartsWith(u"zh-sg"))
        return {&MultiLangText::simplifiedChinese, u"zh-cn"};
    if (code.StartsWith(u"zh")) return {&MultiLangText::traditionalChinese, u"zh"};
    if (code.StartsWith(u"ko")) return {&MultiLangText::korean, u"ko"};
    if (code.StartsWith(u"th")) return {&MultiLangText::thai, u"th"};
    return japanese ? kJapanese : kEnglish;
}

bool HasConsoleTexts() {
    constexpr Platforms kPlatform = Config::Platform();
    return kPlatform == Platforms::NSwitch || kPlatform == Platforms::PS4 ||
           (Config::ENGINE_EDITOR && host::settings::GetText("JOYSTICK_EMULATION") == "joystick");
}

}  // namespace

const std::span<const BuiltInText> BUILTIN_TRANSLATE_TABLE = kTexts;
const std::span<const BuiltInText> BUILTIN_SOFTLABEL_TABLE = kSoftLabels;
const std::span<const MultiLangText> BUILTIN_MULTI_LANG_TABLE = kMultiLang;

const TextMap& BuiltInTextTable() {
    // Built on the first call and kept, so the reference stays valid for later callers.
    static const TextMap table = MakeTextTable(Rows(kTexts), false);
    return table;
}

const TextMap& BuiltInSoftLabelTable() {
    static const TextMap table = [] {
        TextMap labels;
        // The Japanese labels are used as keys just as they stand, and emplace keeps the first of
        // two equal ones.
        for (const BuiltInText& text : kSoftLabels)
            labels.emplace(Text(text.japanese), Text(text.english));
        return labels;
    }();
    return table;
}

TextMap MakeBuiltInMultiLangTable(const Text& code, bool japanese) {
    TextMap table;
    const Column column = FindColumn(code, japanese);
    if (!column.cell) return table;
    for (const MultiLangText& text : kMultiLang) {
        const std::u16string_view cell = text.*column.cell;
        // An empty cell still gets an entry, with the English text, so a lookup doesn't fail for a
        // text that has no translation in this column.
        table.insert_or_assign(Text(text.japanese), Text(cell.empty() ? text.english : cell));
    }
    // Runs after the column so that the pack's texts replace those of equal key. The flag asks for
    // Japanese source texts, since this table is keyed by them.
    for (auto& [source, translation] : GetBuiltInLanguagePack(code, true))
        table.insert_or_assign(source, translation);
    return table;
}

TextMap LoadConsoleTexts(const Text& code, bool japanese) {
    TextMap table;
    if (!HasConsoleTexts()) return table;
    const Text file = Concat(u"console_", FindColumn(code, japanese).consoleSuffix, u".txt");
    const std::optional<Bytes> data = Storage::Read(Storage::MEDIA_RESOURCE, file);
    if (!data) return table;
    // Holds the first line of a pair until its second one comes; null means that the next line is
    // a key.
    Text key;
    for (Text line : StringUtil::GetString(*data).Replace(u"\r", u"").Split(u"\n")) {
        line = line.Trim();
        // Skipped before the pairing, so blank lines and comments may stand between a key and its
        // text without shifting the pairs.
        if (line.IsEmpty() || line.StartsWith(u"//")) continue;
        // The position tag is cut from keys and texts alike. A key without a text at the end of
        // the file is dropped.
        line = line.Substring(PositionTag(line).Length());
        if (key) {
            table.insert_or_assign(key, line);
            key = nullptr;
        } else {
            key = line;
        }
    }
    return table;
}

}  // namespace tarvex::Language
