/*
 * Builds pairs of a source text and its translation from number-keyed CSV files in a library
 * archive. The file for the language and the one for the source side are read alike and joined by
 * number. Without the archive or a file for the language the result is empty.
 */
#include "base/io/AssetReader.h"
#include "base/io/JarInflater.h"
#include "base/port/strings/JNumber.h"
#include "base/port/strings/StringUtil.h"
#include "base/text/LanguagePack.h"

namespace tarvex::Language {
namespace {

// Without its extension, by which it would be taken for a scrambled file.
constexpr Text kBuiltInArchive = u"TarvexLibrary.resource.langpack";

// Quotes are stripped at both ends until none is left there; those inside the text stay.
Text WithoutQuotes(Text cell) {
    while (cell.StartsWith(u"\""))
        cell = cell.Substring(1);
    while (cell.EndsWith(u"\""))
        cell = cell.Substring(0, cell.Length() - 1);
    return cell;
}

/// Texts by their number, from lines of a number, a comma and a text.
std::map<int, Text> ReadTexts(const JarInflater& archive, const Text& file) {
    std::map<int, Text> texts;
    for (const Text& line : StringUtil::LoadStringArray(archive.GetData(file).value_or(Bytes()), true)) {
        // Only the first comma separates, so the line "12","a, b" gives the number 12 and the text
        // a, b.
        const int comma = line.IndexOf(u',');
        if (comma < 0) throw port::FormatException(Concat(file, u": no comma in ", line));
        texts[port::Parse<int>(WithoutQuotes(line.Substring(0, comma)))] =
            WithoutQuotes(line.Substring(comma + 1));
    }
    return texts;
}

}  // namespace

std::vector<std::pair<Text, Text>> GetBuiltInLanguagePack(const Text& languageCode, bool japanese) {
    std::vector<std::pair<Text, Text>> pack;
    if (!AssetReader::Exist(kBuiltInArchive)) return pack;
    const JarInflater archive = JarInflater::OpenLibrary(kBuiltInArchive);
    const Text code = languageCode.ToLower();
    Text file = Concat(code == u"zh" ? Text(u"zh-tw") : code, u".csv");
    // A regional code falls back to its language: fr-CA tries fr-ca.csv, then fr.csv.
    if (!archive.Exist(file)) file = Concat(code.Split(u"-").front(), u".csv");
    if (!archive.Exist(file)) return pack;
    const std::map<int, Text> translations = ReadTexts(archive, file);
    for (const auto& [index, source] : ReadTexts(archive, japanese ? u"ja.csv" : u"en.csv")) {
        // Numbers that the language's file lacks are left out, so no pair has a missing
        // translation.
        if (const auto translation = translations.find(index); translation != translations.end())
            pack.emplace_back(source, translation->second);
    }
    return pack;
}

}  // namespace tarvex::Language
