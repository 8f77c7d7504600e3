#include "base/io/Storage.h"
#include "base/io/StreamUtil.h"
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/port/strings/JString.h"
#include "base/port/strings/StringUtil.h"
#include "host/Files.h"

#include <algorithm>
#include <mutex>
#include <unordered_map>
#include <unordered_set>

// Saves hold texts in the language of the build that wrote them. "translate_table.txt" gives their
// translations: a text, a TAB and its translation on each line, with line breaks and TABs written as \n and
// \t.

namespace tarvex::StreamUtil {
namespace {

/// Everything in it is escaped.
class SavedTextTable {
  public:
    SavedTextTable() {
        try {
            const std::optional<Bytes> file = Storage::Read(Storage::MEDIA_RESOURCE, kFile);
            for (const Text& line : JString::New(file.value_or(Bytes())).Split(u"\n")) {
                const std::vector<Text> parts = line.Split(u"\t");
                if (parts.size() >= 2) Add(parts[0], parts[1]);
            }
        } catch (const std::exception&) {
            // A save is still readable in its own language.
        }
    }

    void Add(const Text& text, const Text& translation) {
        if (translations_.insert_or_assign(text, translation).second) order_.push_back(text);
        known_.insert({text, translation});
    }
    /// Null for a text without a translation.
    Text Find(const Text& text) const {
        const auto found = translations_.find(text);
        return found == translations_.end() ? nullptr : found->second;
    }
    /// As a text or as a translation.
    bool Knows(const Text& text) const { return known_.contains(text); }

    void Save() const {
        std::vector<Text> lines;
        for (const Text& text : order_)
            lines.push_back(Concat(text, u"\t", Find(text)));
        const Text path = Concat(u"/Resources/Data/", Config::ROOT_FOLDER, kFile);
        host::files::Write(host::files::DataFolder() + path.ToUtf8(),
                           StringUtil::Join(u"\n", lines).ToUtf8());
    }

  private:
    static constexpr char16_t kFile[] = u"translate_table.txt";

    std::unordered_map<Text, Text> translations_;
    std::unordered_set<Text> known_;
    std::vector<Text> order_;
};

std::mutex savedTextsMutex;  // records are read by workers too

SavedTextTable& SavedTexts() {
    static SavedTextTable table;
    return table;
}

Text Escaped(const Text& text) {
    return text.Replace(u"\r\n", u"\n").Replace(u"\n", u"\\n").Replace(u"\t", u"\\t").Replace(u"\b", u"");
}

bool IsTranslatable(const Text& text) {
    return text.Length() <= 127 &&
           std::any_of(text.begin(), text.end(), [](char16_t unit) { return unit < u'0' || unit > u'9'; }) &&
           !text.StartsWith(u"http://") && !text.StartsWith(u"https://") && !text.StartsWith(u"GPA.");
}

}  // namespace

Text ReadTranslate(const Text& text) {
    if (!TranslateEnable || !IsTranslatable(text)) return text;
    const SavedTextTable& table = SavedTexts();
    const std::lock_guard lock(savedTextsMutex);
    const Text translation = table.Find(Escaped(text));
    return translation ? translation.Replace(u"\\n", u"\n").Replace(u"\\t", u"\t") : text;
}

void WriteTranslate(const Text& text) {
    if (!Config::ENGINE_EDITOR || !TranslateEnable || !IsTranslatable(text)) return;
    const Text escaped = Escaped(text);
    SavedTextTable& table = SavedTexts();
    const std::lock_guard lock(savedTextsMutex);
    if (table.Knows(escaped)) return;
    Log::Info(Concat(text.Length(), u":", escaped));
    table.Add(escaped, escaped);
    table.Save();
}

}  // namespace tarvex::StreamUtil
