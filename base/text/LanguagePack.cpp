/*
 * Parses the comma-separated forms of language packs and puts translations into data files. A
 * template tells for a record number which cells of which file it covers, a pack gives the
 * translation under the same number, and that number ties the two together. Pack text comes from
 * DecodePack and is cut by CutPackLines before it becomes records; templates go through
 * CutTemplateLines. Convert works on the finished table of lines and splices each translation into
 * the cells that its record covers.
 */
#include "base/text/LanguagePack.h"

#include "base/port/strings/JCharacter.h"
#include "base/port/strings/JString.h"
#include "base/port/strings/StringUtil.h"

#include <algorithm>
#include <optional>

namespace tarvex::Language {
namespace {

// Record numbers index vectors directly, so this limit bounds the memory that one mistyped number
// can claim.
constexpr int kMaxRecord = 1'000'000;

Position ReadPosition(const Text& place) {
    const int dash = place.IndexOf(u'-');
    if (dash < 0) throw port::FormatException(Concat(u"language pack template: no position: ", place));
    return {NeedNumber(place.Substring(0, dash)), NeedNumber(place.Substring(dash + 1))};
}

Text Unquote(const Text& cell) {
    const bool quoted = cell.Length() >= 2 && cell.StartsWith(u"\"") && cell.EndsWith(u"\"");
    return quoted ? cell.Substring(1, cell.Length() - 1) : cell;
}

}  // namespace

LangPackFormats ReadLangPackFormats(ByteView source) {
    LangPackFormats formats;
    for (const Text& line : StringUtil::GetString(source).Replace(u"\r", u"").Split(u"\n")) {
        const std::vector<Text> cells = line.Split(u",");
        if (cells.size() < 3) continue;
        // Separators are written as decimal character codes: "story,10,9" means lines cut at a
        // line feed and cells at a tab. Lines without two numbers, such as a heading, are passed
        // over.
        const std::optional<int> lineCode = ParseNumber(cells[1]), segCode = ParseNumber(cells[2]);
        if (lineCode && segCode)
            formats[cells[0].ToLower()] = {static_cast<char16_t>(*lineCode), static_cast<char16_t>(*segCode)};
    }
    return formats;
}

LangPackTemplate ReadTemplate(ByteView source) {
    return ReadTemplate(StringUtil::GetString(source).Replace(u"\r", u""));
}

std::vector<TemplateLine> CutTemplateLines(const Text& source) {
    std::vector<Text> lines = source.Split(u"\n");
    while (!lines.empty() && lines.back().IsEmpty())
        lines.pop_back();
    std::vector<TemplateLine> result;
    for (const Text& line : lines) {
        const int file = line.IndexOf(u',') + 1;
        // The text is all that follows the third comma, so it may hold commas itself. A failed
        // search gives 0 and the next one starts over at the front: "a,b" yields 2, 0 and 2, so
        // testing the last start alone wouldn't do.
        const int positions = line.IndexOf(u',', file) + 1;
        const int text = line.IndexOf(u',', positions) + 1;
        if (file == 0 || positions == 0 || text == 0)
            throw port::FormatException(
                Concat(u"language pack template: four cells are needed in \"", line, u"\""));
        result.push_back({line.Substring(0, file - 1).Trim(), line.Substring(file, positions - 1),
                          line.Substring(positions, text - 1).Trim(), line.Substring(text)});
    }
    return result;
}

LangPackTemplate ReadTemplate(const Text& source) {
    LangPackTemplate result;
    std::shared_ptr<LangPackRecord> record;
    for (const TemplateLine& line : CutTemplateLines(source)) {
        if (line.id.IsEmpty()) {
            // A continuing line adds just its text; its other cells are ignored, and before the
            // first record the whole line is.
            if (record) record->From.push_back(line.text);
            continue;
        }
        record = std::make_shared<LangPackRecord>();
        record->Id = NeedNumber(line.id);
        record->File = line.file.ToLower();
        record->From.push_back(line.text);
        for (const Text& place : line.positions.Split(u"&"))
            record->Positions.push_back(ReadPosition(place));
        // Growing in steps of 512 saves a resize for nearly every record: number 700 makes 1024
        // places, the unused ones null. The size is thus no count of records.
        if (record->Id >= static_cast<int>(result.records.size()))
            result.records.resize((record->Id / 512 + 1) * 512);
        result.records[record->Id] = record;
        result.files[record->File].push_back(record);
    }
    return result;
}

LangPackRecords ReadLangPackRecords(const Text& source) {
    LangPackRecords records;
    // A plain pointer is enough: the records live behind shared pointers, so growing the vector
    // doesn't move them.
    LangPackRecord* record = nullptr;
    for (const PackLine& line : CutPackLines(source)) {
        if (const std::optional<int> number = RecordNumber(line.key)) {
            const int id = *number;
            if (id >= static_cast<int>(records.size())) records.resize(id + 1);
            if (!records[id]) {
                records[id] = std::make_shared<LangPackRecord>();
                records[id]->Id = id;
            }
            record = records[id].get();
            record->To->push_back(line.value);
        } else if (line.key.IsEmpty() && record) {
            record->To->push_back(line.value);
        }
    }
    return records;
}

Text DecodePack(ByteView data) {
    const auto begins = [&](int first, int second) {
        return data.size() >= 2 && data[0] == first && data[1] == second;
    };
    const bool lowFirst = begins(0xFF, 0xFE);
    if (!lowFirst && !begins(0xFE, 0xFF)) return JString::New(data);
    const std::size_t low = lowFirst ? 0 : 1;
    TextBuilder text;
    // For the bytes 00 41 after FE FF, low is 1 and the unit is 0x41 | 0x00 << 8, the letter A. An
    // odd byte at the end is dropped.
    for (std::size_t i = 2; i + 1 < data.size(); i += 2)
        text.Add(static_cast<char16_t>(data[i + low] | data[i + 1 - low] << 8));
    return text.Build();
}

std::vector<PackLine> CutPackLines(const Text& source) {
    std::vector<PackLine> lines;
    for (const Text& line : source.Replace(u"\r", u"").Split(u"\n")) {
        if (const int comma = line.IndexOf(u','); comma >= 0)
            lines.push_back({Unquote(line.Substring(0, comma)), Unquote(line.Substring(comma + 1))});
    }
    return lines;
}

std::optional<int> ParseNumber(std::u16string_view text) {
    const Text digits = Text(text).Trim();
    if (digits.IsEmpty() || !std::ranges::all_of(digits, JCharacter::IsAsciiDigit)) return std::nullopt;
    int value = 0;
    // Saturating keeps a long row of digits from wrapping round into a small number, so the limit
    // checks still catch it.
    for (const char16_t digit : digits)
        value = port::SaturatingAdd(port::SaturatingMultiply(value, 10), digit - u'0');
    return value;
}

int NeedNumber(std::u16string_view text) {
    const std::optional<int> value = ParseNumber(text);
    if (!value || *value > kMaxRecord)
        throw port::FormatException(Concat(u"language pack template: no number: ", text));
    return *value;
}

std::optional<int> RecordNumber(const Text& key) {
    // Keys such as "@title" or "#abc" give an empty optional, which compares less than any number
    // and so passes the limit.
    const std::optional<int> id = key.StartsWith(u"#") ? ParseNumber(key.Substring(1)) : std::nullopt;
    // Passing over such a record would hang its further lines on the one before.
    if (id > kMaxRecord) throw port::FormatException(Concat(u"no record ", key));
    return id;
}

Text RecordReference(int id) {
    return u"#" + ToText(id).PadLeft(5, u'0');
}

Text CleanLanguageCode(const Text& value) {
    TextBuilder code;
    for (const char16_t c : value) {
        if (JCharacter::IsAsciiLetter(c) || c == u'-') code.Add(c);
    }
    return code.Build();
}

Bytes LanguagePack::Convert(const Text& file, Bytes data, const LangPackFormats& formats) const {
    const Text name = file.Replace(u"\r", u"");
    if (!name.EndsWith(u".txt")) return data;
    const Text key = name.Substring(name.LastIndexOf(u'/') + 1, name.Length() - 4).ToLower();
    const auto places = lines.find(key);
    const auto format = formats.find(key);
    if (places == lines.end() || format == formats.end()) return data;
    const Text source = StringUtil::GetString(data);
    if (source.IsEmpty()) return data;

    const char16_t lineCode = format->second.LineCode, segCode = format->second.SegCode;
    const auto split = [](const Text& text, char16_t code) {
        return text.Split(std::u16string_view(&code, 1));
    };
    TextBuilder out;
    // A separator inside a translation would shift the cells or lines behind it, so it becomes a
    // blank. Source cells can't hold one, having been cut there.
    const auto addCell = [&](const Text& translation) {
        for (const char16_t c : translation)
            out.Add(c == lineCode || c == segCode ? u' ' : c);
    };
    const std::vector<Text> sourceLines = split(source, lineCode);
    for (std::size_t i = 0; i < sourceLines.size(); ++i) {
        if (i > 0) out.Add(lineCode);
        if (i >= places->second.size() || places->second[i].empty()) {
            out.Add(sourceLines[i]);
            continue;
        }
        std::vector<Text> cells = split(sourceLines[i], segCode);
        std::vector<bool> translated(cells.size());
        const std::vector<RecordPosition>& positions = places->second[i];
        // From right to left, so that a translation with more or fewer cells than its source
        // doesn't move the segments still to come. In cells A, B, C, turning A into two cells
        // first would leave segment 2 pointing at B.
        for (auto place = positions.rbegin(); place != positions.rend(); ++place) {
            const LangPackRecord& record = *place->Record;
            if (!record.IsTranslated()) continue;
            const std::size_t begin = place->Segment, end = begin + record.From.size();
            // The line has fewer cells than the record covers; without this test the erase would
            // run past the end.
            if (end > cells.size())
                throw port::IndexOutOfRangeException(
                    Concat(u"language pack: record ", record.Id, u" exceeds a line of ", name));
            cells.erase(cells.begin() + begin, cells.begin() + end);
            cells.insert(cells.begin() + begin, record.To->begin(), record.To->end());
            translated.erase(translated.begin() + begin, translated.begin() + end);
            translated.insert(translated.begin() + begin, record.To->size(), true);
        }
        for (std::size_t cell = 0; cell < cells.size(); ++cell) {
            if (cell > 0) out.Add(segCode);
            if (translated[cell])
                addCell(cells[cell]);
            else
                out.Add(cells[cell]);
        }
    }
    const std::string utf8 = out.Build().ToUtf8();
    return Bytes(utf8.begin(), utf8.end());
}

}  // namespace tarvex::Language
