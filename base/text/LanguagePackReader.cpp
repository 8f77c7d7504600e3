/*
 * Turns the bytes of a language pack into the tables that texts are looked up in. The English
 * template supplies the records and their source texts, the rows of the pack fill in the
 * translations, and the later steps work on those filled records. The order of the steps matters:
 * references are resolved before translations are measured or put into a table, and the records
 * leave the template for the pack last, since the steps before still read them there. A bad
 * formula or a missing template ends in an exception, so a caller gets a finished pack or none.
 */
#include "base/io/Storage.h"
#include "base/port/strings/JCharacter.h"
#include "base/port/strings/StringUtil.h"
#include "base/text/BuiltInTexts.h"
#include "base/text/LanguageHooks.h"
#include "base/text/LanguagePack.h"
#include "base/text/LanguageState.h"

#include <algorithm>

namespace tarvex::Language {
namespace {

constexpr char16_t kBuiltInFile[] = u"lib.language";

/// The number after the first "#" that digits follow, else -1.
int FindReference(const Text& text) {
    // A "#" that no digits follow is passed over: "a#b#12" gives 12.
    for (int i = text.IndexOf(u'#'); i >= 0; i = text.IndexOf(u'#', i + 1)) {
        int end = i + 1;
        while (end < text.Length() && JCharacter::IsAsciiDigit(text[end]))
            ++end;
        if (end > i + 1) return *ParseNumber(text.Substring(i + 1, end));
    }
    return -1;
}

/// What a translation line asks of other records: "=#00012" takes a record whole, any other text that begins
/// with "=" and names a record is a formula.
bool IsFormula(const Text& line) {
    return line.Contains(u"=") && line.Trim().StartsWith(u"=") && FindReference(line) >= 0;
}
// "=#00012" gives 12, while "=MID(#00012,1,3)" gives nothing, since no "#" follows the "=".
// Substring(1) takes for granted that the trimmed line begins with "=", so IsFormula has to be
// asked first.
std::optional<int> WholeReference(const Text& line) {
    const Text reference = line.Trim().Substring(1).Trim();
    return reference.StartsWith(u"#") ? ParseNumber(reference.Substring(1)) : std::nullopt;
}

/// Reads a sequence of cuts, MID(text,start,length), and literals, &'text'.
class Formula {
  public:
    Formula(const Text& line, const LangPackRecords& records)
        : source_(line.Trim().Trim(u"=")), records_(records) {}

    Text Evaluate() {
        // A formula may name a record twice, and the next one its result.
        constexpr int kLongest = 10'000;
        TextBuilder result;
        for (;;) {
            // This also runs after the last piece, so no result above the limit gets out. Lengths
            // can double from one record to the next and would otherwise fill the memory.
            if (result.Length() > kLongest)
                throw port::FormatException(Concat(u"language pack: endless formula ", source_));
            while (at_ < source_.Length() && (source_[at_] == u' ' || source_[at_] == u'　'))
                ++at_;
            // Each piece moves at_ behind its closing mark, so the loop always makes headway. What
            // is neither a cut nor a literal ends the formula, and the rest of the source is
            // ignored.
            if (at_ + 3 <= source_.Length() && source_.Substring(at_, at_ + 3).ToUpper() == u"MID")
                result.Add(Cut(Enclosed(u'(', u')')));
            else if (at_ < source_.Length() && source_[at_] == u'&')
                result.Add(Enclosed(u'\'', u'\'').Trim(u"()'\""));
            else
                return result.Build();
        }
    }

  private:
    /// What stands between the next two marks; goes on behind them.
    Text Enclosed(char16_t open, char16_t close) {
        // A missing mark gives -1, so begin is 0 just in that case. Marks don't nest: the first
        // closing one ends the piece.
        const int begin = source_.IndexOf(open, at_) + 1;
        const int end = source_.IndexOf(close, begin);
        if (begin == 0 || end < 0)
            throw port::FormatException(Concat(u"language pack: open formula ", source_));
        at_ = end + 1;
        return source_.Substring(begin, end);
    }

    // Gives the size without the sign. Cut looks at the minus itself, as it changes what the
    // number is counted from.
    static int Number(const Text& text) {
        if (const std::optional<int> value = ParseNumber(text.Substring(text.StartsWith(u"-") ? 1 : 0)))
            return *value;
        throw port::FormatException(Concat(u"language pack: no number in a formula: ", text));
    }

    // The start counts from 1 or, when negative, from the end; a negative length leaves that many
    // characters off the end. With "abcdefgh" in record 12, "#00012,3,4" takes Substring(2, 6),
    // which is "cdef"; "#00012,-3" begins at 8 - 3 = 5 and gives "fgh"; "#00012,3,-2" ends at 8 -
    // 2 = 6 and gives "cdef" again.
    Text Cut(const Text& list) const {
        std::vector<Text> arguments = list.Trim().Trim(u"()'\"").Split(u",");
        for (Text& argument : arguments)
            argument = argument.Trim();
        if (arguments.size() < 2)
            throw port::FormatException(Concat(u"language pack: a cut needs a start: ", list));
        Text text = arguments[0];
        const int id = FindReference(text);
        // An argument that names no translated record is cut as it stands. Of a translation with
        // several lines, the first one is used.
        if (id >= 0 && id < static_cast<int>(records_.size()) && records_[id] && records_[id]->IsTranslated())
            text = records_[id]->To->front();
        const int start = Number(arguments[1]);
        const int begin = arguments[1].StartsWith(u"-") ? text.Length() - start : start - 1;
        if (arguments.size() < 3) return text.Substring(begin);
        const int length = Number(arguments[2]);
        return text.Substring(begin, arguments[2].StartsWith(u"-") ? text.Length() - length : begin + length);
    }

    Text source_;
    const LangPackRecords& records_;
    int at_ = 0;
};

// Good for one pack: Read moves the records out of the template, so a second call on the same
// object would find none.
class Reader {
  public:
    Reader() : template_(ReadTemplate(NeedFile(u"language_pack_template_en.txt"))) {}

    std::shared_ptr<LanguagePack> Read(ByteView data, const std::optional<Bytes>& partial) {
        // The main file is read second because its rows win: a record that both files hold gets
        // the main file's lines, and header fields are overwritten likewise.
        if (partial) ReadLines(DecodePack(*partial));
        ReadLines(DecodePack(data));
        ResolveReferences();
        CompleteHeader();
        IndexPositions();
        TranslateBuiltInTexts();
        CompleteScale();
        pack_->records = std::move(template_.records);
        return pack_;
    }

  private:
    static Bytes NeedFile(const Text& name) {
        std::optional<Bytes> data = Storage::Read(Storage::MEDIA_RESOURCE, name);
        if (!data) throw port::IOException(Concat(u"missing: ", name));
        return *std::move(data);
    }

    // A numbered key starts a record, and rows with an empty key add lines to it: "#00012" with
    // "A", then an empty key with "B", gives the lines A and B. Rows with another kind of key are
    // ignored and don't end the record.
    void ReadLines(const Text& source) {
        LangPackRecord* record = nullptr;
        for (const PackLine& line : CutPackLines(source)) {
            if (line.key.StartsWith(u"@")) {
                ReadHeader(line);
            } else if (const std::optional<int> id = RecordNumber(line.key)) {
                // Null where the template has no record of that number; the rows without a key
                // that follow are then dropped as well.
                record = port::At(template_.records, *id).get();
                // A new vector replaces the old one, so lines from the partial file don't mix with
                // those of the main file.
                if (record) record->To = std::make_shared<std::vector<Text>>(1, Prepare(*record, line.value));
            } else if (line.key.IsEmpty() && record) {
                record->To->push_back(Prepare(*record, line.value));
            }
        }
    }

    void ReadHeader(const PackLine& line) {
        if (line.key == u"@author")
            pack_->author = line.value;
        else if (line.key == u"@title")
            pack_->title = line.value;
        else if (line.key == u"@language")
            pack_->code = CleanLanguageCode(line.value);
        else if (line.key == u"@scale")
            pack_->scale = ReadScale(line.value);
    }

    // "85%" and "85" both give 85, "auto" gives -1, which has CompleteScale measure, and what
    // isn't a number gives 100.
    static int ReadScale(const Text& value) {
        const Text scale = value.EndsWith(u"%") ? value.Substring(0, value.Length() - 1) : value;
        if (scale.ToLower() == u"auto") return -1;
        return ParseNumber(scale).value_or(100);
    }

    /// Translators may leave out the position tags of the source text.
    static Text Prepare(const LangPackRecord& record, Text value) {
        const Text prefix = PositionTag(record.From.front());
        if (!prefix.IsEmpty()) {
            if (!value.StartsWith(prefix)) value = prefix + value;
            // Takes off one copy of a repeated tag per turn until a single one is left. With an
            // empty prefix this would never end, hence the test around it.
            while (value.StartsWith(prefix + prefix))
                value = value.Substring(prefix.Length());
        }
        if (record.From.front().EndsWith(u"</po>") && !value.EndsWith(u"</po>"))
            value = Concat(value, u"</po>");
        // Undoes the doubling of quotes that the template writer applies.
        return value.Replace(u"\"\"", u"\"");
    }

    // Records are taken in ascending order, so a formula finds those with lower numbers already
    // worked out.
    void ResolveReferences() {
        const LangPackRecords& records = template_.records;
        for (const auto& record : records) {
            for (std::size_t i = 0; record && i < record->To->size(); ++i) {
                Text& line = (*record->To)[i];
                if (!IsFormula(line)) continue;
                if (const std::optional<int> id = WholeReference(line)) {
                    // The vector is shared, not copied, so a formula that is worked out later in
                    // the other record shows up here as well. A number without a record leaves the
                    // text as it was read.
                    if (*id < std::ssize(records) && records[*id]) record->To = records[*id]->To;
                    // The loop must not go on: the line may belong to the vector that was just let
                    // go, and the lines now in place are the other record's business.
                    break;
                }
                line = Formula(line, records).Evaluate();
            }
        }
    }

    // "PT-br" becomes "pt-BR", while a code with two dashes keeps its case. The folders go from
    // the special to the general: "zh-HK" gives zh-HK, zh-TW and zh.
    void CompleteHeader() {
        Text& code = pack_->code;
        const int dash = code.IndexOf(u'-');
        if (dash >= 0 && dash == code.LastIndexOf(u'-'))
            code = Concat(code.Substring(0, dash).ToLower(), code.Substring(dash).ToUpper());
        if (pack_->title.IsEmpty()) pack_->title = code;

        std::vector<Text>& folders = pack_->folders;
        folders.push_back(code);
        if (code == u"zh-SG") folders.push_back(u"zh-CN");
        if (code == u"zh-HK" || code == u"zh-MO") folders.push_back(u"zh-TW");
        if (dash >= 0) folders.push_back(code.Substring(0, dash));
    }

    // Builds lists that are reached by source line number, so lines without a text get an empty
    // list. Within a line the entries go by segment, and those of the same segment stay in
    // template order.
    void IndexPositions() {
        for (const auto& [file, records] : template_.files) {
            auto& lines = pack_->lines[file];
            for (const auto& record : records) {
                for (const Position& place : record->Positions) {
                    if (place.Line >= static_cast<int>(lines.size())) lines.resize(place.Line + 1);
                    lines[place.Line].push_back({place.Line, place.Segment, record});
                }
            }
            for (auto& line : lines)
                std::stable_sort(
                    line.begin(), line.end(),
                    [](const RecordPosition& a, const RecordPosition& b) { return a.Segment < b.Segment; });
        }
    }

    /// A record of the library's own texts, which serves as many of them as it has source lines.
    struct Candidate {
        const LangPackRecord* record;
        // Stays below the number of source lines, since a record that reaches it leaves the list.
        // FindCandidate relies on this when it uses the count as an index into From.
        std::size_t used = 0;
    };

    // The library's tables hold Japanese and English wordings but no record numbers. The Japanese
    // template links the two: a Japanese text leads to ids, and these lead to the records of the
    // English template, which bear the translations. A text may occur several times, so each use
    // counts against a record until its source lines are spent.
    void TranslateBuiltInTexts() {
        const auto records = template_.files.find(kBuiltInFile);
        if (records == template_.files.end()) return;
        std::unordered_map<Text, std::vector<int>> ids;
        const LangPackTemplate japanese = ReadTemplate(NeedFile(u"language_pack_template_ja.txt"));
        if (const auto own = japanese.files.find(kBuiltInFile); own != japanese.files.end()) {
            for (const auto& record : own->second)
                ids[OneLine(record->From.front())].push_back(record->Id);
        }
        std::vector<Candidate> candidates;
        for (const auto& record : records->second)
            candidates.push_back({record.get()});

        const auto translate = [&](std::span<const BuiltInText> table) {
            std::vector<std::vector<Text>> rows;
            for (const BuiltInText& text : table) {
                const Text japaneseText = OneLine(Text(text.japanese));
                const auto match = FindCandidate(candidates, ids[japaneseText], OneLine(Text(text.english)));
                if (match == candidates.end()) continue;
                if (match->record->IsTranslated())
                    rows.push_back({japaneseText, OneLine(match->record->To->front())});
                // An untranslated record is counted too, so equal texts further on still move to
                // the next record. After the erase, match is no longer valid.
                if (++match->used == match->record->From.size()) candidates.erase(match);
            }
            return rows;
        };
        // Both calls draw on the same candidates, so a record that the first table has used up is
        // gone for the second.
        pack_->builtInTexts = MakeTextTable(translate(BUILTIN_TRANSLATE_TABLE), false);
        pack_->softLabels = MakeSoftLabelTable(translate(BUILTIN_SOFTLABEL_TABLE));
    }

    // With ids 3, 7 and 9 all open, 9 is taken; once it is spent, 7, and then 3. As soon as the
    // first id is no longer open, the ids are given up and the English text decides, searched from
    // the end and among translated records only.
    static std::vector<Candidate>::iterator FindCandidate(std::vector<Candidate>& candidates,
                                                          const std::vector<int>& ids, const Text& english) {
        auto match = candidates.end();
        for (const int id : ids) {
            const auto found = std::find_if(candidates.begin(), candidates.end(),
                                            [&](const Candidate& each) { return each.record->Id == id; });
            if (found != candidates.end())
                match = found;
            else if (match == candidates.end())
                break;
        }
        if (match != candidates.end()) return match;
        const auto last = std::find_if(candidates.rbegin(), candidates.rend(), [&](const Candidate& each) {
            return each.record->IsTranslated() && OneLine(each.record->From[each.used]) == english;
        });
        // The base of a reverse iterator stands one behind the element it means.
        return last == candidates.rend() ? candidates.end() : std::prev(last.base());
    }

    // The Thai factor comes after measuring and after the default: a scale of 0 becomes 100 and
    // then 85. The code must have been read by then.
    void CompleteScale() {
        int& scale = pack_->scale;
        if (scale == -1) scale = MeasureScale();
        if (scale < 1) scale = 100;
        if (pack_->code.ToLower().StartsWith(u"th")) scale = ToInt(static_cast<float>(scale) * 0.85f);
        scale = std::clamp(scale, 1, 1000);
    }

    /// The scale that lets translations take the room of their source texts, from a sample of the longer
    /// ones.
    int MeasureScale() const {
        const auto records = template_.files.find(u"text");
        if (records == template_.files.end() || !GetHooks().stringWidth) return 100;
        std::vector<const LangPackRecord*> candidates;
        for (const auto& record : records->second) {
            const int length = record->From.front().Length();
            if (record->From.size() == 1 && length >= 50 && length < 200 && record->To->size() == 1)
                candidates.push_back(record.get());
        }
        // In the pack's own typeface and encoding, whichever language is shown at present.
        const auto reloadTypeface = [] {
            if (GetHooks().clearTextLayouts) GetHooks().clearTextLayouts();
        };
        // Declared before the draft and therefore run after the draft is gone, so the layouts made
        // for measuring are dropped once the former state holds again.
        const Finally back(reloadTypeface);
        Draft measuring;
        measuring->pack = pack_;
        reloadTypeface();
        const auto width = [](const Text& text) {
            const Hooks& hooks = GetHooks();
            return hooks.stringWidth(hooks.removeTags ? hooks.removeTags(text) : text);
        };
        std::int64_t sum = 0, count = 0;
        // From 20 candidates on, this picks 20 to 39 of them, spread evenly: 100 give a step of 5
        // and 20 samples, 59 a step of 2 and 30 samples.
        const std::size_t step = std::max<std::size_t>(candidates.size() / 20, 1);
        for (std::size_t i = 0; i < candidates.size(); i += step) {
            const std::int64_t source = width(candidates[i]->From.front()),
                               translation = width(candidates[i]->To->front());
            if (translation <= 0) continue;
            // A source 400 wide with a translation 500 wide gives 80. The mean is taken over these
            // shares, so a long text weighs no more than a short one.
            sum += source * 100 / translation;
            ++count;
        }
        if (count == 0) return 100;
        const int scale = static_cast<int>(std::min<std::int64_t>(sum / count, 100));
        // The result is 100 or lies between 75 and 95: 97 becomes 100, and 60 becomes 75.
        return scale > 95 ? 100 : std::max(scale, 75);
    }

    LangPackTemplate template_;
    std::shared_ptr<LanguagePack> pack_ = std::make_shared<LanguagePack>();
};

}  // namespace

std::shared_ptr<LanguagePack> ReadLanguagePack(ByteView data, const std::optional<Bytes>& partial) {
    return Reader().Read(data, partial);
}

}  // namespace tarvex::Language
