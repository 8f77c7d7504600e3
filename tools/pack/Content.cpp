/*
 * Makes the game's data folder from the sources: one archive with its sounds for each package of
 * the manifest, and the files that "files.txt" lists. Packages are skipped if their record under
 * ".made" still matches the sources, while the listed files are made on each run. The same
 * packages can also be drawn into PNG files for looking at. Errors are thrown, and a package's
 * record is written last, so that one that failed is made again by the next run.
 */
#include "tools/pack/Content.h"

#include "base/io/Encrypter.h"
#include "base/io/JarWriter.h"
#include "host/Files.h"
#include "host/Fonts.h"
#include "host/Images.h"
#include "tools/pack/Maps.h"
#include "tools/pack/Package.h"
#include "tools/pack/Parallel.h"
#include "tools/pack/Texts.h"

#include <filesystem>
#include <fstream>

namespace pack {
namespace {

/// Not through host::files, which waits for the disk.
void Save(const std::string& path, const Bytes& content) {
    std::filesystem::create_directories(std::filesystem::path(path).parent_path());
    std::ofstream file(path, std::ios::binary);
    file.write(reinterpret_cast<const char*>(content.data()), std::ssize(content));
    // An error in opening or writing stays in the stream, so this one test after the flush finds
    // either.
    if (!file.flush()) throw std::runtime_error("can't write " + path);
}

Bytes Read(const std::string& path) {
    std::optional<Bytes> content = host::files::Read(path);
    // Unlike `host::files::Read`, which leaves a missing file to its caller, this ends the work on
    // it.
    if (!content) throw std::runtime_error("no such file: " + path);
    return std::move(*content);
}

std::vector<std::string> ListPackages(const std::string& source) {
    std::vector<std::string> names;
    // A package is named by its file in the manifest folder, without the extension.
    for (const std::string& file : host::files::List(source + "/manifest"))
        names.push_back(std::filesystem::path(file).stem());
    return names;
}

/// Does nothing when all that it was last made from is still the same.
void MakePackage(const std::string& source, const std::string& target, const std::string& name) {
    const std::string record = target + "/.made/" + name;
    const Bytes last = host::files::Read(record).value_or(Bytes());
    // Without a record there is an empty text to match.
    if (Sources(source).Match(std::string(last.begin(), last.end()))) return;
    // Gone before anything is overwritten: if a later step throws, no record claims that the
    // half-made package is up to date.
    host::files::Remove(record);

    // A new object, separate from the one that did the matching, goes along through drawing,
    // building and sounds and is then asked for the description that the next run compares.
    Sources sources(source);
    Package package(sources, name);
    package.Draw();
    Bytes archive = package.Build();
    // Encodes in place and so must come before saving. Libraries stay plain and get another
    // extension.
    if (!package.IsLibrary()) tarvex::Encrypter::Encode(archive);
    Save(target + "/Data/" + name + (package.IsLibrary() ? ".bytes" : ".dat"), archive);
    for (const auto& [file, sound] : package.BuildSounds()) {
        for (const char* extension : {".ogg", ".wav"})  // the one that it was before would hide it
            host::files::Remove(
                std::filesystem::path(target + "/" + file).replace_extension(extension).string());
        Save(target + "/" + file, sound);
    }
    const std::string description = sources.Describe();
    Save(record, {description.begin(), description.end()});
}

/// Puts the English texts into the archive, and the templates of language packs beside it.
void AddTexts(const std::string& source, const std::string& target, tarvex::JarWriter& archive) {
    const auto bytes = [](const std::string& text) { return Bytes(text.begin(), text.end()); };
    const Bytes released = Read(source + "/text/numbers.txt");
    // The numbers file has to exist, even for the first texts, since `Read` throws without it.
    const TextFiles files = JoinTexts(ReadTranslations(source + "/text/english", "text/english"),
                                      {released.begin(), released.end()});
    archive.Add(u"english.lproj/text.txt", bytes(files.english));
    Save(target + "/Data/language_pack_template_ja.txt", bytes(files.japaneseTemplate));
    Save(target + "/Data/language_pack_template_en.txt", bytes(files.englishTemplate));
}

/// archive NAME FOLDER…, texts NAME FOLDER…, maps NAME FOLDER, file NAME FILE
void MakeFiles(const std::string& source, const std::string& target) {
    // The first word of a line is the kind and the second the name under "Data"; what to put in
    // comes from the third on.
    for (const Line& line : ReadLines(source + "/files.txt", "files.txt")) {
        const std::string& name = line.Word(1, "the name");
        Bytes content;
        if (line.words[0] == "file") {
            content = Read(source + "/" + line.Word(2, "the file"));
        } else if (line.words[0] == "archive" || line.words[0] == "texts") {
            tarvex::JarWriter archive;
            if (line.words[0] == "texts") AddTexts(source, target, archive);
            for (std::size_t i = 2; i < line.words.size(); i++) {
                const std::string folder = source + "/" + line.words[i];
                if (!host::files::IsFolder(folder)) line.Fail("there is no folder " + line.words[i]);
                // Entries are named relative to their folder, so those of several folders stand
                // side by side in the archive.
                for (const std::string& entry : host::files::List(folder))
                    archive.Add(tarvex::Text::FromUtf8(entry), Read(folder + "/" + entry));
            }
            content = archive.Build();
        } else if (line.words[0] == "maps") {
            const std::string& folder = line.Word(2, "the folder");
            tarvex::JarWriter archive;
            for (const auto& [entry, map] : MakeMaps(source + "/" + folder, folder))
                archive.Add(tarvex::Text::FromUtf8(entry), map);
            content = archive.Build();
        } else {
            line.Fail("expected an archive, texts, maps or a file, not \"" + line.words[0] + "\"");
        }
        // Archives of the libraries are read as they are.
        if (line.words[0] != "file" && name.ends_with(".dat")) tarvex::Encrypter::Encode(content);
        Save(target + "/Data/" + name, content);
    }
}

/// All pictures on one sheet, each over its name.
host::Bitmap MakeOverview(const std::map<std::string, host::Bitmap>& pictures) {
    constexpr int kWidth = 1040, kLetters = 12, kGap = 6;
    // Lays out the pictures in rows and returns the height needed. It runs twice, first with a
    // `draw` that does nothing, to learn the height of the sheet, then to fill it; both runs must
    // place things alike.
    const auto place = [&](const auto& draw) {
        int x = kGap, y = kGap, row = 0;
        for (const auto& [name, picture] : pictures) {
            const host::Bitmap words =
                host::fonts::Render({.size = kLetters, .color = {0, 0, 0, 1}}, tarvex::Text::FromUtf8(name));
            const int width = std::max(picture.width, words.width);
            // Two pictures 600 wide and 100 high: the first stands at x 6 and moves x to 612. As
            // 612 + 600 is over 1040, the second starts a new row at x 6, y 6 + 124 = 130, and the
            // height becomes 254.
            if (x + width > kWidth) x = kGap, y += row, row = 0;
            draw(picture, x, y);
            draw(words, x, y + picture.height);
            x += width + kGap;
            row = std::max(row, picture.height + kLetters + 2 * kGap);
        }
        return y + row;
    };
    host::Bitmap sheet{kWidth, place([](auto&&...) {}), {}};
    sheet.pixels.assign(static_cast<std::size_t>(sheet.width) * static_cast<std::size_t>(sheet.height),
                        {150, 175, 190, 255});
    place([&](const host::Bitmap& picture, int left, int top) {
        for (int y = 0; y < picture.height; y++) {
            // A picture wider than the sheet is cut at the right edge instead of running into the
            // next row of pixels.
            for (int x = 0; x < std::min(picture.width, kWidth - left); x++)
                Blend(sheet.At(left + x, sheet.height - 1 - top - y), picture.At(x, picture.height - 1 - y));
        }
    });
    return sheet;
}

}  // namespace

void MakeContent(const std::string& source, const std::string& target) {
    const std::vector<std::string> names = ListPackages(source);
    const auto isGone = [&](const std::string& made) {
        return std::ranges::find(names, made) == names.end();
    };
    // A record whose package has left the manifest means that its archive and sounds may still lie
    // about. The record isn't used to find them; the whole target goes, with all records, and
    // everything is made anew. This has to be done before the parallel work starts to write there.
    if (std::ranges::any_of(host::files::List(target + "/.made"), isGone)) host::files::RemoveTree(target);
    // The one job more than there are packages is `MakeFiles`.
    InParallel(names.size() + 1, [&](std::size_t i) {
        if (i < names.size())
            MakePackage(source, target, names[i]);
        else
            MakeFiles(source, target);
    });
}

void WritePictures(const std::string& source, const std::string& target, std::vector<std::string> packages) {
    // No names means all packages. They are drawn each time, whatever the records say.
    if (packages.empty()) packages = ListPackages(source);
    for (const std::string& name : packages) {
        Sources sources(source);
        Package package(sources, name);
        package.Draw();
        const std::map<std::string, host::Bitmap> pictures = package.GetPictures();
        for (const auto& [file, picture] : pictures)
            Save(target + "/" + name + "/" + file + ".png", host::images::EncodePng(picture));
        // The sheet lies beside the package's folder, as NAME.png next to NAME/. A package without
        // pictures gets none.
        if (!pictures.empty())
            Save(target + "/" + name + ".png", host::images::EncodePng(MakeOverview(pictures)));
    }
}

std::vector<std::string> ListStandIns(const std::string& source) {
    std::vector<std::string> all;
    for (const std::string& name : ListPackages(source)) {
        Sources sources(source);
        // The package is asked without being drawn or built. Each entry reads "PACKAGE PICTURE".
        for (const std::string& picture : Package(sources, name).ListStandIns())
            all.push_back(name + " " + picture);
    }
    return all;
}

}  // namespace pack
