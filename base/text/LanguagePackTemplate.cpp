/*
 * Writes the CSV text that a translator works on: header rows with title, language and version,
 * then rows for the records of the built-in template. A record's text comes from the loaded pack
 * if that translates it, else from the library's own translations, else from the template. The
 * rows have the form that the pack reader takes apart again, with quotes doubled and position tags
 * left out. At the end the text is optimized, which may split off a second one, and a file name is
 * made from the language that went into it.
 */
#include "base/io/Storage.h"
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/port/UiThread.h"
#include "base/port/strings/JCharacter.h"
#include "base/port/strings/JString.h"
#include "base/port/strings/StringUtil.h"
#include "base/text/BuiltInTexts.h"
#include "base/text/LanguageState.h"
#include "host/Settings.h"

#include <algorithm>

namespace tarvex::Language {
namespace {

constexpr struct {
    std::u16string_view code, title;
} kTitles[] = {
    {u"zh-cn", u"简体字"},     {u"zh-tw", u"繁體字"},       {u"ko-kr", u"한국어"},
    {u"th-th", u"ไทย"},        {u"fr-fr", u"フランス語"},   {u"de-de", u"ドイツ語"},
    {u"it-it", u"イタリア語"}, {u"es-es", u"スペイント語"}, {u"pt-br", u"ポルトガル語"},
    {u"ru-ru", u"ロシア語"},   {u"tr-tr", u"トルコ語"},     {u"hi-in", u"インディ語"},
};

/// The language that a developer has set for the editor, else null.
Text EmulatedCode() {
    if (!Config::ENGINE_EDITOR) return nullptr;
    Text code;
    // The next line reads what this call sets, so RunOnUiThread must not return before the
    // function has run.
    RunOnUiThread([&] { code = Text::FromUtf8(host::settings::GetText("LANGUAGE_EMULATION")); });
    // Callers test for null, so an empty setting has to count as none.
    return code.IsEmpty() ? nullptr : code;
}

/// Every quote doubled; a pair that is doubled already stays.
Text EscapeTranslation(const Text& line) {
    // Pairs are made single first; doubling alone would turn a pair into four quotes.
    return line.Replace(u"\"\"", u"\"").Replace(u"\"", u"\"\"");
}

/// Without the position tags around a text, which a pack needn't repeat.
Text WithoutPositionTags(Text text) {
    // Each turn takes one tag off either end, and the loop stops when a turn changes nothing, so
    // nested tags go as well. The 5 is the length of "</po>".
    for (int length = -1; length != text.Length();) {
        length = text.Length();
        text = text.Substring(PositionTag(text).Length());
        if (text.EndsWith(u"</po>")) text = text.Substring(0, text.Length() - 5);
    }
    return text;
}

bool IsMultiLangText(const Text& text) {
    return std::any_of(
        BUILTIN_MULTI_LANG_TABLE.begin(), BUILTIN_MULTI_LANG_TABLE.end(), [&](const auto& row) {
            // The template may have a backslash and an "n" where the table has a real line break.
            return text.View() == row.japanese || text == Text(row.japanese).Replace(u"\n", u"\\n");
        });
}

// WriteHeader, WriteRecords and FileName have to be called in this order: GetLanguagePackInfo
// stops at the first row that isn't a header field, and the name depends on whether a pack record
// was written.
class TemplateWriter {
  public:
    explicit TemplateWriter(bool japanese)
        : japanese_(japanese), emulated_(EmulatedCode()), pack_(Config::DEBUG ? Current()->pack : nullptr) {
        if ((!pack_ && !japanese) || emulated_)
            builtIn_ = pack_ || japanese ? GetBuiltInLanguagePack(emulated_, japanese)
                                         : GetBuiltInLanguagePack(GetLanguageCode(), false);
    }

    // A loaded pack's title and code win over the emulated language, and that one over the
    // default. An emulated code without an entry in kTitles keeps the default title. Version 105
    // is written as 1.05.
    void WriteHeader(int version) {
        constexpr char16_t kKeep[] = u" - Do not change";
        Text title = japanese_ ? Text(u"日本語") : Text(u"English");
        Text code = japanese_ ? Text(u"ja-JP") : Text(u"en-US");
        if (pack_) {
            title = pack_->title;
            code = pack_->code;
        } else if (emulated_) {
            code = emulated_;
            for (const auto& each : kTitles) {
                if (code.ToLower().View() == each.code) title = Text(each.title);
            }
        }
        const Text number = Concat(version / 100, u".", StringUtil::Format(version % 100, 2, u'0'));
        const std::pair<Text, Text> lines[] = {
            {u"@title", title},
            {u"@language", code},
            {u"@scale", u"auto"},
            {u"@appli", Concat(Config::PID, kKeep)},
            {u"@version", Concat(number, kKeep)},
            {u"@author", u"tarvexsoft"},
        };
        for (const auto& [key, value] : lines)
            AddLine(key, value);
    }

    void WriteRecords(const std::vector<TemplateLine>& lines) {
        bool skip = false;  // the record's further lines
        for (const TemplateLine& line : lines) {
            const bool isRecord = !line.id.IsEmpty();
            if (!isRecord && skip) continue;
            // WritePackRecord writes the whole record at once, so the template's further lines
            // must not follow it. Texts of the multi-language table are tested first and so never
            // get that far.
            skip = isRecord && (IsMultiLangText(line.text) || WritePackRecord(line.id));
            if (skip) continue;
            const Text text = WithoutPositionTags(TranslateBuiltIn(line));
            if (text.IsEmpty()) {
                // An empty first line takes out the whole record, while an empty further line is
                // dropped alone.
                skip = isRecord;
                continue;
            }
            AddLine(isRecord ? Key(line.id) : Text(), text.Replace(u"\"", u"\"\""));
        }
    }

    Text Build() const { return out_.Build(); }

    // The first that applies is used: the given suffix, the emulated language, Japanese, then the
    // code of a pack whose texts were written, unless that is en-US. A pack's "pt-BR" gives
    // "_pt_BR"; an emulated "fr-fr" gives "fr" and gets its underscore below.
    Text FileName(Text suffix) const {
        if (emulated_ && !suffix) {
            const Text code = emulated_.ToLower();
            suffix = code == u"zh-cn"   ? Text(u"sc")
                     : code == u"zh-tw" ? Text(u"tc")
                                        : code.Split(u"-").front();
        }
        if (!suffix && japanese_) suffix = u"_ja";
        if (!suffix && usedPack_ && pack_->code.ToLower() != u"en-us")
            suffix = pack_->code.Replace(u"-", u"_");
        TextBuilder name;
        name.Add(Config::OUTPUT_CSV_NAME);
        if (!suffix.IsEmpty() && !suffix.StartsWith(u"_")) name.Add(u'_');
        name.Add(suffix);
        // The extension is added after this step, which would take out its dot.
        std::erase_if(name.Units(),
                      [](char16_t c) { return !JCharacter::IsAsciiLetterOrDigit(c) && c != u'_'; });
        return name.Add(u".csv").Build();
    }

  private:
    static Text Key(const Text& id) { return Concat(u"#", StringUtil::FormatString(id, 5, u'0')); }

    // The line break goes before a row, so the text ends without one. A row with an empty key
    // begins with the comma, and the reader adds it to the record above. The value must come with
    // its quotes already doubled.
    void AddLine(const Text& key, const Text& value) {
        if (out_.Length() > 0) out_.Add(u'\n');
        if (!key.IsEmpty()) out_.Add(u'"').Add(key).Add(u'"');
        out_.Add(u",\"").Add(value).Add(u'"');
    }

    /// Takes over what the loaded pack says for a record.
    bool WritePackRecord(const Text& id) {
        if (!pack_) return false;
        const int number = NeedNumber(id);
        if (number >= static_cast<int>(pack_->records.size()) || !pack_->records[number] ||
            !pack_->records[number]->IsTranslated())
            return false;
        Text key = Key(id);
        // The key goes with the first line; the exchange leaves null for the others, which makes
        // them further lines of the same record.
        for (const Text& line : *pack_->records[number]->To)
            AddLine(std::exchange(key, nullptr), EscapeTranslation(line));
        usedPack_ = true;
        return true;
    }

    /// Each of the library's own translations serves one record.
    Text TranslateBuiltIn(const TemplateLine& line) {
        if (line.file != u"lib.language") return line.text;
        // The first match is taken and then removed, so equal texts get their translations in the
        // order of the list.
        const auto found = std::find_if(builtIn_.begin(), builtIn_.end(),
                                        [&](const auto& pair) { return pair.first == line.text; });
        if (found == builtIn_.end()) return line.text;
        const Text translation = found->second;
        builtIn_.erase(found);
        return translation;
    }

    bool japanese_, usedPack_ = false;
    Text emulated_;
    std::shared_ptr<const LanguagePack> pack_;
    std::vector<std::pair<Text, Text>> builtIn_;
    TextBuilder out_;
};

}  // namespace

LanguagePackTemplate MakeLangPackTemplate(bool japanese, int version, bool separate) {
    const Text name = Concat(u"language_pack_template_", japanese ? u"ja" : u"en", u".txt");
    const std::optional<Bytes> data = Storage::Read(Storage::MEDIA_RESOURCE, name);
    if (!data) throw port::IOException(Concat(u"missing: ", name));
    const Text source = StringUtil::GetString(*data).Replace(u"\r\n", u"\n");

    TemplateWriter writer(japanese);
    writer.WriteHeader(version);
    writer.WriteRecords(CutTemplateLines(source));
    LanguagePackTemplate result{nullptr, writer.Build(), nullptr};
    // Written before the optimizing, so this file holds the full text even if that fails.
    Storage::Write(Storage::MEDIA_DATAFOLDER, u"text.txt", StringEx::GetBytes(result.orgData));

    OptimizedPack optimized;
    try {
        // A second text is asked for only with Japanese output and no loaded pack.
        OptimizeLanguagePack(result.orgData, source, separate && japanese && !Current()->pack, optimized);
        result.orgData = optimized.originalText;
        if (!optimized.copyText.IsEmpty()) result.copyData = optimized.copyText;
    } catch (const Exception& error) {
        // Outside debug builds a failure costs just the optimizing: orgData is replaced only after
        // the call has succeeded, and copyData stays null.
        if (Config::DEBUG) throw;
        Log::Info(error);
    }
    result.file = writer.FileName(optimized.fileFooter);
    Log::Info(Concat(u"OUTPUT_NAME    file[", result.file, u"]"));
    return result;
}

}  // namespace tarvex::Language
