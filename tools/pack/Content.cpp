#include "tools/pack/Content.h"

#include "base/io/Encrypter.h"
#include "base/io/JarWriter.h"
#include "host/Files.h"
#include "host/Fonts.h"
#include "host/Images.h"
#include "tools/pack/Maps.h"
#include "tools/pack/Package.h"
#include "tools/pack/Texts.h"

#include <filesystem>
#include <fstream>
#include <future>

namespace pack {
namespace {

/// Not through host::files, which waits for the disk.
void Save(const std::string& path, const Bytes& content) {
    std::filesystem::create_directories(std::filesystem::path(path).parent_path());
    std::ofstream file(path, std::ios::binary);
    file.write(reinterpret_cast<const char*>(content.data()), std::ssize(content));
    if (!file.flush()) throw std::runtime_error("can't write " + path);
}

Bytes Read(const std::string& path) {
    std::optional<Bytes> content = host::files::Read(path);
    if (!content) throw std::runtime_error("no such file: " + path);
    return std::move(*content);
}

template <class Use>
void ForEachPackage(const std::string& source, Use use) {
    const Shapes shapes(ReadLines(source + "/shapes.txt", "shapes.txt"));
    for (const std::string& file : host::files::List(source + "/manifest")) {
        const std::string name = std::filesystem::path(file).stem();
        const std::vector<Line> lines = ReadLines(source + "/manifest/" + file, "manifest/" + file);
        use(name, Package(lines, source + "/art/" + name), shapes);
    }
}

/// Puts the English texts into the archive, and the templates of language packs beside it.
void AddTexts(const std::string& source, const std::string& target, tarvex::JarWriter& archive) {
    const auto bytes = [](const std::string& text) { return Bytes(text.begin(), text.end()); };
    const Bytes released = Read(source + "/text/numbers.txt");
    const TextFiles files = JoinTexts(ReadTranslations(source + "/text/english", "text/english"),
                                      {released.begin(), released.end()});
    archive.Add(u"english.lproj/text.txt", bytes(files.english));
    Save(target + "/Data/language_pack_template_ja.txt", bytes(files.japaneseTemplate));
    Save(target + "/Data/language_pack_template_en.txt", bytes(files.englishTemplate));
}

/// archive NAME FOLDER…, texts NAME FOLDER…, maps NAME FOLDER, file NAME FILE
void MakeFiles(const std::string& source, const std::string& target) {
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
    const auto place = [&](const auto& draw) {
        int x = kGap, y = kGap, row = 0;
        for (const auto& [name, picture] : pictures) {
            const host::Bitmap words =
                host::fonts::Render({.size = kLetters, .color = {0, 0, 0, 1}}, tarvex::Text::FromUtf8(name));
            const int width = std::max(picture.width, words.width);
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
            for (int x = 0; x < std::min(picture.width, kWidth - left); x++)
                Blend(sheet.At(left + x, sheet.height - 1 - top - y), picture.At(x, picture.height - 1 - y));
        }
    });
    return sheet;
}

}  // namespace

void MakeContent(const std::string& source, const std::string& target) {
    host::files::RemoveTree(target);
    std::vector<std::future<void>> packing;
    ForEachPackage(source, [&](const std::string& name, Package package, const Shapes& shapes) {
        package.Prepare(shapes);
        packing.push_back(std::async(std::launch::async, [&target, name, package = std::move(package)] {
            Bytes archive = package.Build();
            if (!package.IsLibrary()) tarvex::Encrypter::Encode(archive);
            Save(target + "/Data/" + name + (package.IsLibrary() ? ".bytes" : ".dat"), archive);
            for (const auto& [file, sound] : package.BuildSounds())
                Save(target + "/" + file, sound);
        }));
    });
    MakeFiles(source, target);
    for (std::future<void>& package : packing)
        package.get();
}

void WritePlaceholders(const std::string& source, const std::string& target) {
    ForEachPackage(source, [&](const std::string& name, const Package& package, const Shapes& shapes) {
        const std::map<std::string, host::Bitmap> pictures = package.DrawPlaceholders(shapes);
        for (const auto& [file, picture] : pictures)
            Save(target + "/" + name + "/" + file + ".png", host::images::EncodePng(picture));
        if (!pictures.empty())
            Save(target + "/" + name + ".png", host::images::EncodePng(MakeOverview(pictures)));
    });
}

}  // namespace pack
