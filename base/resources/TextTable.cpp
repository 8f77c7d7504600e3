/*
 * Keeps texts in two static tables: numbers below USERHEAD lead to the system texts read by Load,
 * the others to user texts entered by Regist. Clear frees the numbers of a tag and Regist hands
 * them out again, so a number must not outlive its text. Only user texts are saved.
 */
#include "base/resources/TextTable.h"

#include "base/io/JarInflater.h"
#include "base/io/StreamUtil.h"
#include "base/port/TarvexException.h"
#include "base/port/strings/JNumber.h"
#include "base/port/strings/StringUtil.h"

namespace tarvex {

int TextTable::Regist(const Text& text) {
    int free = 0;
    // The map runs in ascending order, so free stops at the first gap: slots 0, 1 and 3 give 2,
    // hence 1000002. The loop still goes on, as the same text may come later.
    for (const auto& [slot, data] : userTable_) {
        if (data.tag == tag_ && data.text == text) return USERHEAD + slot;
        if (slot == free) free++;
    }
    userTable_[free] = {tag_, text};
    return USERHEAD + free;
}

Text TextTable::Get(int id) {
    const Table& table = id < USERHEAD ? systemTable_ : userTable_;
    const auto found = table.find(id < USERHEAD ? id : id - USERHEAD);
    return found == table.end() ? Text() : found->second.text;
}

void TextTable::Clear() {
    std::erase_if(userTable_, [](const auto& entry) { return entry.second.tag == tag_; });
}

void TextTable::Load(const JarInflater& jar) {
    systemTable_.clear();
    const auto lines = StringUtil::LoadStringArray(jar, u"strtbl.txt");
    if (!lines) return;
    const auto unescape = [](const Text& part) { return part.Replace(u"\\n", u"\n"); };
    for (const Text& line : *lines) {
        // IndexOf gives -1 for no tab, which the + 1 turns into 0. In "12 TAB A TAB Hi", tag is 3
        // and text is 5.
        const int tag = line.IndexOf(u'\t') + 1, text = line.IndexOf(u'\t', tag) + 1;
        if (tag == 0 || text == 0) continue;
        try {
            const int id = Parse<std::int32_t>(line.Substring(0, tag - 1));
            if (id >= 0)
                systemTable_[id] = {unescape(line.Substring(tag, text - 1)), unescape(line.Substring(text))};
        } catch (const port::Exception&) {
            // no number
        }
    }
}

void TextTable::Serialize(OutputStream& stream) {
    StreamUtil::WriteInt(stream, static_cast<int>(userTable_.size()));
    for (const auto& [slot, data] : userTable_) {
        StreamUtil::WriteInt(stream, slot);
        StreamUtil::WriteString(stream, data.tag);
        StreamUtil::WriteString(stream, data.text);
    }
}

void TextTable::Deserialize(InputStream& stream) {
    userTable_.clear();
    if (stream.Available() == 0) return;
    const int count = StreamUtil::ReadInt(stream);
    for (int i = 0; i < count; i++) {
        const int slot = StreamUtil::ReadInt(stream);
        // A negative slot would give a number below USERHEAD, which Get looks up among the system
        // texts.
        if (slot < 0 || slot >= USERHEAD) throw IllegalFileException(Concat(u"text ", slot));
        TextData& data = userTable_[slot];
        data.tag = StreamUtil::ReadString(stream);
        data.text = StreamUtil::ReadString(stream);
    }
}

}  // namespace tarvex
