/*
 * Turns the text of a list file into entries with an index, a file name and options. Lines come
 * from Read, pass through ParseLine and get their final places from AssignIndexes. AddMissing
 * works on the raw lines before that and fills up a list that replaces only a part of another.
 * ParseImage and ParseSeb later cut the text of one entry at its commas. Nothing here keeps state
 * between calls.
 */
#include "base/resources/ResourceList.h"

#include "base/port/strings/JNumber.h"
#include "base/port/strings/StringUtil.h"

#include <algorithm>
#include <set>

namespace tarvex::ResourceList {
namespace {

/// Cuts at the first "x": "480x320".
void ParseSize(const Text& text, int& width, int& height) {
    const int x = text.IndexOf(u'x');
    width = Parse<int>(text.Substring(0, x));
    height = Parse<int>(text.Substring(x + 1));
}

/// Cuts an entry into its file and its options. The blanks around them are dropped.
std::vector<Text> SplitOptions(const Text& entry, Text& file) {
    // The folder is cut off before the split, so "../pack/cat.png, bin" gives the file "cat.png"
    // and the option "bin".
    std::vector<Text> parts = StringUtil::Split(GetFileName(entry), u",");
    if (parts.empty()) {
        file = u"";
        return parts;
    }
    file = parts.front();
    parts.erase(parts.begin());
    return parts;
}

constexpr struct {
    std::u16string_view name;
    Image::Filter filter;
} kFilters[] = {
    {u"pt", Image::Filter::Point}, {u"bi", Image::Filter::Bilinear}, {u"tri", Image::Filter::Trilinear}};

constexpr struct {
    std::u16string_view name;
    Image::Format format;
} kFormats[] = {{u"24", Image::Format::RGB24},
                {u"565", Image::Format::RGB565},
                {u"32", Image::Format::ARGB32},
                {u"4444", Image::Format::ARGB4444}};

/// False for an option that doesn't exist.
bool ParseImageOption(const Text& written, bool english, ImageOptions& options) {
    // The exact names come first and the loose tests after them. The test for an "x" has to stay
    // last, or a palette such as "box.pal" would be read as a size.
    const Text option = written.ToLower();
    if (option == u"bin") {
        options.bin = true;
        return true;
    }
    if (option == u"res") {
        options.res = true;
        return true;
    }
    for (const auto& row : kFilters) {
        if (option.View() != row.name) continue;
        options.filter = row.filter;
        return true;
    }
    for (const auto& row : kFormats) {
        if (option.View() != row.name) continue;
        options.format = row.format;
        return true;
    }
    if (option.EndsWith(u".pal")) {
        // Only the tests use lower case; the palette's name keeps the case it was written in.
        options.paletteFile = written;
    } else if (option.StartsWith(u"q+") || option.StartsWith(u"q-")) {
        const int queue = Parse<int>(option.Substring(2));
        // "q+12" gives 12 and "q-12" gives -12.
        options.renderQueue = option[1] == u'-' ? -queue : queue;
    } else if (option.StartsWith(u"@")) {
        // A bare "@" means atlas 0 and "@3" atlas 3. "@-1" is allowed and equals the default of no
        // atlas.
        options.atlasId = option.Length() == 1 ? 0 : Parse<int>(option.Substring(1));
        if (options.atlasId < -1 || options.atlasId >= Image::kMaxAtlases)
            throw port::ArgumentOutOfRangeException(Concat(u"atlas ", options.atlasId));
    } else if (option.Contains(u"x")) {
        // A size after "e", as in "e480x320", is for English only. For other languages it is
        // skipped but still counts as a known option.
        if (!option.StartsWith(u"e"))
            ParseSize(option, options.standardWidth, options.standardHeight);
        else if (english)
            ParseSize(option.Substring(1), options.standardWidth, options.standardHeight);
    } else {
        return false;
    }
    return true;
}

}  // namespace

std::vector<Text> Read(ByteView file) {
    std::vector<Text> lines = StringUtil::LoadStringArray(file);
    for (Text& line : lines)
        line = line.Trim();
    // The byte order mark shields the blanks behind it from the first Trim, so this line is
    // trimmed again.
    if (!lines.empty() && lines[0].StartsWith(u"\uFEFF")) lines[0] = lines[0].Substring(1).Trim();
    return lines;
}

Entry ParseLine(const Text& line) {
    if (!line.Contains(u"\t")) return {std::nullopt, line};
    const std::vector<Text> parts = StringUtil::Split(line, u"\t");
    if (parts.size() < 2) return {std::nullopt, line};
    const int index = Parse<int>(parts[0]);
    // This limit also bounds how far ResourceManager::IndexList can grow a list for a single line.
    if (index < 0 || index > kMaxIndex)
        throw port::ArgumentOutOfRangeException(Concat(u"index ", index, u" of ", parts[1]));
    return {index, parts[1]};
}

std::vector<int> AssignIndexes(const std::vector<Entry>& entries) {
    // The written indexes are collected first, so that a line without one can't take a number that
    // a later line claims. Indexes of none, 0, none, 2, none become 1, 0, 3, 2, 4. A number
    // written twice is returned twice.
    std::set<int> taken;
    for (const Entry& entry : entries) {
        if (entry.index) taken.insert(*entry.index);
    }
    std::vector<int> indexes;
    int next = 0;
    for (const Entry& entry : entries) {
        if (entry.index) {
            indexes.push_back(*entry.index);
            continue;
        }
        while (taken.contains(next))
            ++next;
        indexes.push_back(next++);
    }
    return indexes;
}

void AddMissing(std::vector<Text>& list, const std::vector<Text>& own) {
    const auto forEach = [](const std::vector<Text>& lines, const auto& action) {
        int index = -1;
        for (const Text& line : lines) {
            if (line.IsEmpty()) continue;
            // A line without an index follows the one before it: after index 5 it counts as 6.
            // Blank lines don't move the count.
            index = ParseLine(line).index.value_or(index + 1);
            action(index, line);
        }
    };
    std::set<int> replaced;
    forEach(list, [&](int index, const Text&) { replaced.insert(index); });
    forEach(own, [&](int index, const Text& line) {
        if (!replaced.contains(index)) list.push_back(line);
    });
}

bool IsExternal(const Text& entry) {
    return entry.StartsWith(u"../") || entry.StartsWith(u"..\\");
}

Text GetFileName(const Text& entry) {
    // Only names from other archives lose their folders; "sub/cat.png" stays whole.
    if (!IsExternal(entry)) return entry.Trim();
    const Text name = entry.Substring(entry.LastIndexOf(u'\\') + 1);
    return name.Substring(name.LastIndexOf(u'/') + 1).Trim();
}

ImageOptions ParseImage(const Text& entry, bool english) {
    ImageOptions options;
    // An unknown option sets the flag but doesn't stop the ones after it from being read.
    for (const Text& option : SplitOptions(entry, options.file))
        options.hasUnknown |= !ParseImageOption(option, english, options);
    return options;
}

SebOptions ParseSeb(const Text& entry) {
    SebOptions options;
    for (const Text& option : SplitOptions(entry, options.file)) {
        // The first letter decides, in lower case only: "c4" sets a cache size of 4. Other letters
        // are ignored.
        switch (option[0]) {
            case u'u':
                options.reverseU = true;
                break;
            case u'v':
                options.reverseV = true;
                break;
            case u'c':
                options.cacheSize = Parse<int>(option.Substring(1));
                break;
            default:
                break;
        }
    }
    return options;
}

}  // namespace tarvex::ResourceList
