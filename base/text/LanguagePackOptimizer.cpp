/*
 * Shrinks a pack that is to be translated. Its records are joined with the template's source texts
 * by number; then names that differ only in their ending become formulas pointing at the first of
 * them, and records whose source a packaged pack translates take that translation over. owners_
 * and carried_ remember this per record, and Write uses them to choose between main text and copy.
 * The names have to go first: taking over skips records that are formulas, and it shares
 * translation vectors, so a formula assigned later could change other records too.
 */
#include "base/io/JarInflater.h"
#include "base/io/Storage.h"
#include "base/port/Log.h"
#include "base/port/strings/JCharacter.h"
#include "base/port/strings/JLocale.h"
#include "base/text/Language.h"
#include "base/text/LanguagePack.h"

#include <algorithm>

namespace tarvex::Language {
namespace {

/// A name without the numbers and signs at its end.
struct NameElement {
    Text text, footer;

    explicit NameElement(const Text& source) {
        // "Slime+12" gives the text "Slime" and the footer "+12"; a source of digits and signs
        // alone leaves the text empty.
        int end = source.Length();
        while (end > 0 && !IsLocalize(source[end - 1]))
            --end;
        text = source.Substring(0, end);
        footer = source.Substring(end);
    }
    static bool IsLocalize(char16_t c) {
        return c != u'+' && c != u'-' && !JCharacter::IsAsciiDigit(c) && (c < u'Ⅰ' || c > u'Ⅹ');
    }
};

/// A file of a packaged pack's folder and the template of the game that it was made for.
struct SystemPack {
    Text folder, file;
};

std::int64_t CountUnits(const std::vector<Text>& lines) {
    std::int64_t count = 0;
    for (const Text& line : lines)
        count += line.Length();
    return count;
}

/// 2 for the pack of the device's language and country, 1 for one of its language, else 0.
int RatePack(ByteView data, const Text& locale) {
    // For a device with "fr-ca", a pack "fr-ca" gives 2, "fr" gives 1 and "fr-fr" gives 0, as a
    // pack for another country is no match.
    const Text code = GetLanguagePackInfo(data).Code.ToLower();
    if (code.IsEmpty()) return 0;
    return code == locale ? 2 : code == locale.Split(u"-").front() ? 1 : 0;
}

/// Of each folder the pack that fits the device best, in the archive's order.
std::vector<SystemPack> FindSystemPacks(const JarInflater& archive) {
    const Text locale = JLocale::GetDefault().ToString().ToLower();
    std::vector<SystemPack> packs;
    std::vector<int> ratings;
    for (const Text& name : archive.GetFiles()) {
        const int slash = name.LastIndexOf(u'/');
        if (slash < 0 || !name.EndsWith(u".csv")) continue;
        const Text folder = name.Substring(0, slash);
        auto place =
            std::find_if(packs.begin(), packs.end(), [&](const auto& pack) { return pack.folder == folder; });
        if (place == packs.end()) {
            // ratings runs parallel to packs by index, so both have to grow in the same step.
            place = packs.insert(packs.end(), {folder, nullptr});
            ratings.push_back(0);
        }
        int& best = ratings[place - packs.begin()];
        const int rating = RatePack(archive.GetData(name).value_or(Bytes()), locale);
        // The strict comparison keeps the first of equally good packs and never accepts a rating
        // of 0, so a folder without a fitting pack keeps its null file and is removed below.
        if (rating > best) {
            best = rating;
            place->file = name;
        }
    }
    std::erase_if(packs, [](const SystemPack& pack) { return !pack.file; });
    return packs;
}

/// "fr" of a file "…_fr.csv", else null.
Text LanguageSuffix(const Text& file) {
    // "pack_fr.csv" gives "fr". Without an underscore begin is 0; if the last one stands in the
    // folder's name, the slash behind it fails the test for letters.
    const int begin = file.LastIndexOf(u'_') + 1, end = file.Length() - 4;
    const bool letters = begin > 0 && begin < end &&
                         std::all_of(file.begin() + begin, file.begin() + end, JCharacter::IsAsciiLetter);
    return letters ? file.Substring(begin, end) : nullptr;
}

/// Where the value of a header line stands; end < begin when there is none.
struct Span {
    int begin = 0, end = -1;
};
Span FindHeaderValue(const Text& text, std::u16string_view key) {
    for (int at = text.IndexOf(key); at >= 0; at = text.IndexOf(key, at + 1)) {
        int i = at + static_cast<int>(key.size());
        const auto skip = [&](char16_t c) { return i < text.Length() && text[i] == c && ++i; };
        skip(u'"');
        // The key counts only with a comma right behind it or behind its closing quotation mark;
        // otherwise the search goes on. For "@title","Tale" the span covers Tale without its
        // quotation marks.
        if (!skip(u',')) continue;
        skip(u'"');
        int end = i;
        while (end < text.Length() && text[end] != u'"' && text[end] != u'\r' && text[end] != u'\n')
            ++end;
        return {i, end};
    }
    return {};
}

Text SourceKey(const LangPackRecord& record) {
    TextBuilder key;
    key.Add(record.File);
    // Cells of a template hold no line feed, since it is cut at them, so the cells "a" and "b"
    // can't give the same key as "ab".
    for (const Text& line : record.From)
        key.Add(u'\n').Add(line);
    return key.Build();
}

class Optimizer {
  public:
    Optimizer(const Text& data, const Text& templateSource, OptimizedPack& result)
        : header_(data.Substring(0, data.IndexOf(u"\n\"#"))),
          records_(ReadLangPackRecords(data)),
          result_(result) {
        const LangPackRecords sources = ReadTemplate(templateSource).records;
        // Records that the template lacks keep an empty From; the later steps pass over them and
        // they are written unchanged.
        for (std::size_t id = 0; id < std::min(records_.size(), sources.size()); ++id) {
            if (!records_[id] || !sources[id]) continue;
            records_[id]->File = sources[id]->File;
            records_[id]->From = sources[id]->From;
        }
        for (const auto& record : records_)
            total_ += record ? CountUnits(*record->To) : 0;
        remaining_ = total_;
        owners_.resize(records_.size());
        carried_.resize(records_.size());
    }

    void ReferToRepeatedNames() {
        std::map<Text, std::pair<int, Text>> firsts;  // name → number and footer of its first record
        for (const auto& record : records_) {
            if (!record || record->From.size() != 1 || record->To->size() != 1) continue;
            const NameElement name(record->From.front());
            if (name.text.IsEmpty()) continue;
            // Names are compared by their source text, and the record with the lowest number keeps
            // its text.
            const auto [first, isNew] = firsts.try_emplace(name.text, record->Id, name.footer);
            if (isNew) continue;
            const auto& [id, firstFooter] = first->second;
            // The length has to be taken off before the formula replaces the text. With "Slime+1"
            // as record 12, "Slime+23" becomes =MID(#00012,1,-2)&'+23'.
            remaining_ -= record->To->front().Length();
            owners_[record->Id] = id;
            record->To->front() = Reference(id, firstFooter.Length(), name.footer);
        }
    }

    void CarryOverSystemPacks() {
        std::optional<Bytes> data = Storage::Read(Storage::MEDIA_RESOURCE, u"language.dat");
        if (!data) return;
        const JarInflater archive(std::move(data));
        for (const SystemPack& pack : FindSystemPacks(archive)) {
            const std::optional<Bytes> source =
                archive.GetData(Concat(pack.folder, u"/language_pack_template_ja.txt"));
            if (!source) throw port::IOException(Concat(u"no template in ", pack.folder));
            const Text text = DecodePack(archive.GetData(pack.file).value_or(Bytes())).Replace(u"\r", u"");
            TakeHeader(text);
            if (const Text suffix = LanguageSuffix(pack.file)) result_.fileFooter = suffix;
            TakeTranslations(ReadTemplate(*source).records, ReadLangPackRecords(text));
        }
    }

    void Write(bool separate) {
        TextBuilder main, copy;
        main.Add(header_);
        for (const auto& record : records_) {
            if (!record || record->To->empty()) continue;
            // A formula goes to the same output as the record it points at, so that it never
            // refers to a text in the other one.
            const int owner = owners_[record->Id].value_or(record->Id);
            TextBuilder& out = separate && carried_[owner] ? copy : main;
            if (out.Length() > 0) out.Add(u'\n');
            out.Add(u'"').Add(RecordReference(record->Id)).Add(u"\",\"").Add(record->To->front()).Add(u'"');
            for (std::size_t i = 1; i < record->To->size(); ++i)
                out.Add(u"\n,\"").Add((*record->To)[i]).Add(u'"');
        }
        result_.originalText = main.Build();
        result_.copyText = copy.Length() > 0 ? Concat(header_, u"\n", copy.Build()) : Text(u"");
        // Whole percent: 1000 units reduced to 250 give 75. The test avoids a division by zero for
        // a pack without text.
        const std::int64_t saved = total_ > 0 ? (total_ - remaining_) * 100 / total_ : 0;
        Log::Info(Concat(u"言語パックの最適化:", total_, u" => ", remaining_, u" 文字 (-", saved, u"%)"));
    }

  private:
    /// A formula for the translation of another record with another footer.
    static Text Reference(int id, int firstFooter, const Text& footer) {
        if (firstFooter == 0 && footer.IsEmpty()) return Concat(u"=", RecordReference(id));
        TextBuilder formula;
        formula.Add(u"=MID(").Add(RecordReference(id)).Add(u",1");
        if (firstFooter > 0) formula.Add(u",-").Add(firstFooter);
        return formula.Add(u")&'").Add(footer).Add(u'\'').Build();
    }

    void TakeHeader(const Text& pack) {
        for (const std::u16string_view key : {u"@title", u"@language", u"@author"}) {
            // Looked up anew for each key, because the replacement before may have changed the
            // header's length. A value that the packaged pack lacks is emptied rather than kept.
            const Span own = FindHeaderValue(header_, key), other = FindHeaderValue(pack, key);
            if (own.end < own.begin) continue;
            const Text value = other.end < other.begin ? Text(u"") : pack.Substring(other.begin, other.end);
            header_ = Concat(header_.Substring(0, own.begin), value, header_.Substring(own.end));
        }
    }

    void TakeTranslations(const LangPackRecords& sources, const LangPackRecords& translations) {
        // A number pairs a translation with its source only within one pack and its own template,
        // so records are matched with ours by file and source text.
        std::unordered_map<Text, std::shared_ptr<std::vector<Text>>> known;
        for (std::size_t id = 0; id < std::min(sources.size(), translations.size()); ++id) {
            if (!sources[id] || !translations[id]) continue;
            const auto& lines = translations[id]->To;
            // A formula names record numbers of its own pack, which may stand for other texts
            // here.
            if (std::none_of(lines->begin(), lines->end(),
                             [](const Text& line) { return line.StartsWith(u"="); }))
                known.emplace(SourceKey(*sources[id]), lines);
        }
        for (const auto& record : records_) {
            // Records that are formulas stay so: they follow whatever their first record takes
            // over.
            if (!record || record->From.empty() || owners_[record->Id]) continue;
            const auto found = known.find(SourceKey(*record));
            if (found == known.end()) continue;
            remaining_ -= CountUnits(*record->To);
            // The pointer is exchanged, not the contents, so records with the same source share
            // one vector from here on.
            record->To = found->second;
            carried_[record->Id] = true;
        }
    }

    Text header_;
    LangPackRecords records_;
    std::vector<std::optional<int>> owners_;  // the record that a record's formula refers to
    std::vector<bool> carried_;               // translated by a packaged pack
    std::int64_t total_ = 0, remaining_ = 0;  // units to translate
    OptimizedPack& result_;
};

}  // namespace

void OptimizeLanguagePack(const Text& data, const Text& templateSource, bool separate,
                          OptimizedPack& result) {
    // Cleared first, so that nothing of an earlier result is left when a later step throws.
    result = {};
    Optimizer optimizer(data, templateSource, result);
    optimizer.ReferToRepeatedNames();
    optimizer.CarryOverSystemPacks();
    optimizer.Write(separate);
}

}  // namespace tarvex::Language
