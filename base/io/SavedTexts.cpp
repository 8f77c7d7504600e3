#include "base/io/Storage.h"
#include "base/io/StreamUtil.h"
#include "base/port/strings/JString.h"

#include <algorithm>
#include <unordered_map>

// Saves hold texts in the language of the build that wrote them. "translate_table.txt" gives their
// translations: a text, a TAB and its translation on each line, with line breaks and TABs written as \n and
// \t.

namespace tarvex::StreamUtil {
namespace {

using Table = std::unordered_map<Text, Text>;

Table LoadTable() {
    Table table;
    try {
        const std::optional<Bytes> file = Storage::Read(Storage::MEDIA_RESOURCE, u"translate_table.txt");
        for (const Text& line : JString::New(file.value_or(Bytes())).Split(u"\n")) {
            const std::vector<Text> parts = line.Split(u"\t");
            if (parts.size() >= 2) table.insert_or_assign(parts[0], parts[1]);
        }
    } catch (const std::exception&) {
        // A save is still readable in its own language.
    }
    return table;
}

bool IsTranslatable(const Text& text) {
    return text.Length() <= 127 &&
           std::any_of(text.begin(), text.end(), [](char16_t unit) { return unit < u'0' || unit > u'9'; }) &&
           !text.StartsWith(u"http://") && !text.StartsWith(u"https://") && !text.StartsWith(u"GPA.");
}

}  // namespace

Text ReadTranslate(const Text& text) {
    if (!TranslateEnable) return text;
    static const Table table = LoadTable();
    if (table.empty() || !IsTranslatable(text)) return text;
    const Text key =
        text.Replace(u"\r\n", u"\n").Replace(u"\n", u"\\n").Replace(u"\t", u"\\t").Replace(u"\b", u"");
    const auto found = table.find(key);
    return found == table.end() ? text : found->second.Replace(u"\\n", u"\n").Replace(u"\\t", u"\t");
}

}  // namespace tarvex::StreamUtil
