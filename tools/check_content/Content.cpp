/*
 * Gathers what the table checks compare, then runs them. Read does the disk work: plain tables and
 * map models come from the source folder, while texts, pictures and map names come from the packed
 * archives. FindProblems takes the finished Content and passes one Checker through all the steps,
 * so that later steps build on the records and problems of earlier ones.
 */
#include "tools/check_content/Content.h"

#include "base/io/Encrypter.h"
#include "base/io/JarInflater.h"
#include "base/port/strings/StringUtil.h"
#include "base/resources/ResourceList.h"
#include "base/resources/SebData.h"
#include "host/Files.h"
#include "tools/check_content/Checker.h"
#include "tools/pack/MapModels.h"

namespace game::check {
namespace {

// A missing file throws here. Decoding works in place, so it must come before the archive takes
// over the bytes.
JarInflater OpenPacked(const std::string& path) {
    std::optional<Bytes> bytes = host::files::Read(path);
    if (!bytes) throw port::IOException(Text::FromUtf8(path + " is missing"));
    Encrypter::Decode(*bytes);
    return JarInflater(std::move(bytes));
}

/// The entries of one of a package's lists, by their numbers.
std::map<int, Text> ReadList(const JarInflater& archive, ResourceList::Type type) {
    std::vector<ResourceList::Entry> entries;
    // A package without this list counts as having an empty one. Blank lines are dropped before
    // numbering.
    for (const Text& line :
         ResourceList::Read(archive.GetData(Text(ResourceList::LIST_FILE[type])).value_or(Bytes()))) {
        if (!line.IsEmpty()) entries.push_back(ResourceList::ParseLine(line));
    }
    std::map<int, Text> list;
    const std::vector<int> numbers = ResourceList::AssignIndexes(entries);
    for (std::size_t i = 0; i < entries.size(); i++)
        list[numbers[i]] = entries[i].text;
    return list;
}

Content::Package ReadPackage(const JarInflater& archive) {
    Content::Package package;
    for (const auto& [number, entry] : ReadList(archive, ResourceList::RES_IMAGE))
        package.images.insert(number);
    for (const auto& [number, entry] : ReadList(archive, ResourceList::RES_SEB)) {
        const Text file = ResourceList::ParseSeb(entry).file;
        // Parsed for its frame and layer counts; the raw bytes are kept beside them.
        const SebData sheet(*archive.GetInputStream(file));
        package.sheets[number] = {sheet.frames, sheet.GetLayersNum(), archive.GetData(file).value()};
    }
    return package;
}

}  // namespace

Content Content::Read(const std::string& source, const std::string& packed) {
    Content content;
    for (const std::string& name : host::files::List(source + "/tables"))
        content.tables[Text::FromUtf8(name)] = host::files::Read(source + "/tables/" + name).value();

    const std::string data = packed + "/Data/";
    for (const Text& line : StringUtil::LoadStringArray(
             OpenPacked(data + "xls.dat").GetData(u"english.lproj/text.txt").value())) {
        // Only the key is unescaped, and the value stays as written. A line without a tab is
        // skipped.
        if (const int tab = line.IndexOf(u'\t'); tab >= 0)
            content.english[line.Substring(0, tab).Replace(u"\\n", u"\n").Replace(u"\\t", u"\t")] =
                line.Substring(tab + 1);
    }
    for (const char* name : {"bg", "body", "chip", "com", "ev", "head", "icon", "moji", "product",
                             "thumbnail", "uisozai", "window"})
        content.packages[Text::FromUtf8(name)] = ReadPackage(OpenPacked(data + name + ".dat"));

    const JarInflater maps = OpenPacked(data + "map.dat");
    content.maps.insert(maps.GetFiles().begin(), maps.GetFiles().end());
    const pack::MapModels models(source + "/maps/models.txt", "maps/models.txt");
    for (const pack::MapModel& model : models.models)
        content.modelSizes[model.modelId] = model.size;
    return content;
}

// LoadTables must come first, since the checks read its records. CheckRelations looks at whether
// any problem is known already, so it comes last.
std::vector<Text> FindProblems(const Content& content) {
    Checker checker(content);
    checker.LoadTables();
    CheckColumns(checker);
    CheckScripts(checker);
    CheckRelations(checker);
    return std::move(checker.problems);
}

}  // namespace game::check
