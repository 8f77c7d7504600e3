/*
 * Command line front end of the packer. The arguments are sorted into options and plain words, a
 * key is handed to Encrypter if a key file was named, and then the first word and the number of
 * words together pick the command. Pictures and game content go on to the pack namespace, while
 * plain folders are packed and archives listed right here. Failures come up to main as exceptions,
 * which prints them and returns 1.
 */
#include "base/io/Encrypter.h"
#include "base/io/JarInflater.h"
#include "base/io/JarWriter.h"
#include "base/port/strings/JString.h"
#include "host/Files.h"
#include "tools/pack/Content.h"

#include <cstdio>
#include <iostream>
#include <iterator>
#include <stdexcept>

using namespace tarvex;

namespace {

constexpr const char* kUsage =
    "usage: pack content SOURCE TARGET  makes all that the game loads, from the folder content/\n"
    "       pack art SOURCE TARGET [PACKAGE…]  writes the pictures, and an overview of each package\n"
    "       pack stand-ins SOURCE       lists the pictures that nobody has drawn yet\n"
    "       pack make FOLDER ARCHIVE    packs all files of the folder\n"
    "       pack list ARCHIVE           lists the size and name of each entry\n"
    "  --key FILE  the key by which the game reads its packaged archives (encrypt_key.inf)\n"
    "  --plain     without scrambling, for archives below the top folder\n";

struct Options {
    std::vector<std::string> words;
    std::string keyFile;
    bool isPlain = false;
};

// Options may stand anywhere among the words. A --key with nothing after it counts as a word, so
// "list a.jar --key" has three words, fits no command and ends in the usage text.
Options Parse(int argc, char** argv) {
    Options options;
    for (int i = 1; i < argc; ++i) {
        const std::string word = argv[i];
        if (word == "--plain")
            options.isPlain = true;
        else if (word == "--key" && i + 1 < argc)
            options.keyFile = argv[++i];
        else
            options.words.push_back(word);
    }
    return options;
}

Bytes Read(const std::string& path) {
    std::optional<Bytes> content = host::files::Read(path);
    if (!content) throw std::runtime_error("no such file: " + path);
    return std::move(*content);
}

void Make(const std::string& folder, const std::string& target, bool isPlain) {
    if (!host::files::IsFolder(folder)) throw std::runtime_error("no such folder: " + folder);
    JarWriter archive;
    for (const std::string& name : host::files::List(folder))
        archive.Add(Text::FromUtf8(name), Read(folder + "/" + name));
    Bytes bytes = archive.Build();
    // The finished archive is scrambled as a whole, not entry by entry, so List must decode all of
    // it before it can open it, with the same key and the same choice of --plain.
    if (!isPlain) Encrypter::Encode(bytes);
    host::files::Write(target, bytes);
}

void List(const std::string& path, bool isPlain) {
    Bytes bytes = Read(path);
    if (!isPlain) Encrypter::Decode(bytes);
    const JarInflater archive(std::move(bytes));
    for (const Text& name : archive.GetFiles())
        std::printf("%9lld  %s\n", static_cast<long long>(archive.GetSize(name)), name.ToUtf8().c_str());
}

}  // namespace

int main(int argc, char** argv) {
    try {
        const Options options = Parse(argc, argv);
        const std::vector<std::string>& words = options.words;
        // Has to come before the commands, since Encode and Decode are called without a key of
        // their own.
        if (!options.keyFile.empty())
            Encrypter::SetEncryptionKey(Encrypter::ParseKey(JString::New(Read(options.keyFile))));
        if (words.size() == 3 && words[0] == "content")
            pack::MakeContent(words[1], words[2]);
        else if (words.size() >= 3 && words[0] == "art")
            pack::WritePictures(words[1], words[2], {words.begin() + 3, words.end()});
        else if (words.size() == 2 && words[0] == "stand-ins")
            std::ranges::copy(pack::ListStandIns(words[1]),
                              std::ostream_iterator<std::string>(std::cout, "\n"));
        else if (words.size() == 3 && words[0] == "make")
            Make(words[1], words[2], options.isPlain);
        else if (words.size() == 2 && words[0] == "list")
            List(words[1], options.isPlain);
        else
            throw std::runtime_error(kUsage);
    } catch (const std::exception& error) {
        // The usage text comes this way too, so a mistyped command also returns 1 and leaves
        // standard output empty.
        std::cerr << error.what() << "\n";
        return 1;
    }
}
