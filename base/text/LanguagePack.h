#pragma once

#include "base/port/Bytes.h"
#include "base/text/TextTable.h"

#include <map>
#include <memory>
#include <optional>
#include <unordered_set>

namespace tarvex::Language {

/// How a data file is cut into lines and cells.
struct LangPackFormat {
    char16_t LineCode = u'\n';
    char16_t SegCode = u'\t';
};
using LangPackFormats = std::map<Text, LangPackFormat>;  // by lower-case base name
LangPackFormats ReadLangPackFormats(ByteView source);

/// A place of a source text: the line of its data file and the cell of that line, both from 0.
struct Position {
    int Line, Segment;
};

/// One translatable text, known to the templates and the packs by its number.
struct LangPackRecord {
    int Id = 0;
    Text File;  // lower-case base name of its data file
    std::vector<Position> Positions;
    std::vector<Text> From;  // as many cells as the record covers
    /// The translation; shared with the records that refer to this one.
    std::shared_ptr<std::vector<Text>> To = std::make_shared<std::vector<Text>>();

    bool IsTranslated() const noexcept { return !To->empty(); }
};

/// Indexed by record number, null where there is none.
using LangPackRecords = std::vector<std::shared_ptr<LangPackRecord>>;

struct RecordPosition {
    int Line, Segment;
    std::shared_ptr<const LangPackRecord> Record;
};

struct LangPackTemplate {
    LangPackRecords records;
    std::map<Text, std::vector<std::shared_ptr<LangPackRecord>>>
        files;  // the records of each file, in template order
};

/// The cells of a template's line; a line without an id continues the record before it.
struct TemplateLine {
    Text id, file, positions, text;
};
/// Throws FormatException for a line of fewer than four cells.
std::vector<TemplateLine> CutTemplateLines(const Text& source);

/// Throws FormatException on a malformed line.
LangPackTemplate ReadTemplate(ByteView source);
LangPackTemplate ReadTemplate(const Text& source);
/// Only the numbers and translations of a pack.
LangPackRecords ReadLangPackRecords(const Text& source);

/// A line of a pack: what stands before and after its first comma, without enclosing quotes.
struct PackLine {
    Text key, value;
};
/// UTF-8, or UTF-16 after its byte-order mark, as spreadsheets save it.
Text DecodePack(ByteView data);
/// Lines without a comma are left out.
std::vector<PackLine> CutPackLines(const Text& source);
/// Decimal digits with blanks around them; none for anything else. Too many give the greatest int.
std::optional<int> ParseNumber(std::u16string_view text);
/// The same for the number of a record, a line or a cell: throws FormatException unless it can be one.
int NeedNumber(std::u16string_view text);
/// The number of the key "#12"; none for another kind of key. Throws FormatException when it is too large.
std::optional<int> RecordNumber(const Text& key);
/// "#00012"
Text RecordReference(int id);
/// The language code in a pack's "@language" value.
Text CleanLanguageCode(const Text& value);

/// A pack as it translates the game: made whole by LoadLanguagePack, never changed after that.
struct LanguagePack {
    Text code = u"en-US", title = u"English", author = u"Tarvexsoft";
    int scale = -1;  // percent of the usual font size; -1 is to be measured
    std::vector<Text> folders;
    LangPackRecords records;
    std::map<Text, std::vector<std::vector<RecordPosition>>> lines;  // by file and line, in order of segments
    TextMap builtInTexts, softLabels;  // what replaces the library's own English

    /// A packaged data file as the pack translates it.
    Bytes Convert(const Text& file, Bytes data, const LangPackFormats& formats) const;
};

/// Reads a pack, after another one that it completes if there is one. Throws when either or the template is
/// malformed.
std::shared_ptr<LanguagePack> ReadLanguagePack(ByteView data, const std::optional<Bytes>& partial);

/// Source texts and translations of the library for a language: Japanese source texts or English ones.
std::vector<std::pair<Text, Text>> GetBuiltInLanguagePack(const Text& code, bool japanese);

struct OptimizedPack {
    Text fileFooter;  // the language suffix of the packaged pack that was carried over last; null for none
    Text originalText, copyText;
};
/// Leaves as little as possible to translate: repeated names become references, and what a packaged pack of
/// the device's language translates is carried over, with `separate` into the copy. The footer is set even if
/// it throws.
void OptimizeLanguagePack(const Text& data, const Text& templateSource, bool separate, OptimizedPack& result);

}  // namespace tarvex::Language
