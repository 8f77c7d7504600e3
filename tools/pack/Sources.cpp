/*
 * Reads files and lists folders below one folder, and keeps a digest of what each name gave.
 * Describe writes the digests down, and Match repeats the reads that such a description names and
 * compares the outcome. A name that ends with "/" stands for a folder.
 */
#include "tools/pack/Sources.h"

#include "host/Files.h"

namespace pack {
namespace {

std::string_view AsText(const port::Bytes& bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

}  // namespace

std::optional<port::Bytes> Sources::Read(const std::string& name) {
    std::optional<port::Bytes> content = host::files::Read(folder_ + "/" + name);
    // A missing file is noted as well, so its later appearance changes the description.
    Remember(name, content ? AsText(*content) : "none");
    return content;
}

std::vector<std::string> Sources::List(const std::string& folder) {
    // The name must end with "/", which is cut off here but kept as the key.
    std::vector<std::string> names = host::files::List(folder_ + "/" + folder.substr(0, folder.size() - 1));
    std::string all;
    for (const std::string& name : names)
        all += name + "\n";
    Remember(folder, all);
    return names;
}

std::vector<Line> Sources::ReadLines(const std::string& name) {
    if (!name.ends_with('/')) {
        const std::optional<port::Bytes> content = Read(name);
        if (!content) throw std::runtime_error("no such file: " + folder_ + "/" + name);
        return ParseLines(name, AsText(*content));
    }
    std::vector<Line> lines;
    for (const std::string& file : List(name)) {
        if (file.ends_with(".txt")) std::ranges::move(ReadLines(name + file), std::back_inserter(lines));
    }
    return lines;
}

void Sources::Remember(const std::string& name, std::string_view content) {
    const std::size_t digest = std::hash<std::string_view>()(content);
    const std::lock_guard lock(mutex_);
    // The first digest of a name stays, even if the file changes and is read again.
    digests_.try_emplace(name, digest);
}

std::string Sources::Describe() const {
    const std::lock_guard lock(mutex_);
    std::string description;
    // The map is sorted, so the order of reading doesn't matter.
    for (const auto& [name, digest] : digests_)
        description += name + "\t" + std::to_string(digest) + "\n";
    return description;
}

// Needs an object that has read nothing else, as further names would make the descriptions differ.
bool Sources::Match(std::string_view description) {
    for (const std::string& line : Split(description, '\n')) {
        const std::string name = line.substr(0, line.find('\t'));
        if (name.ends_with('/'))
            List(name);
        else if (!name.empty())
            Read(name);
    }
    return !description.empty() && Describe() == description;
}

}  // namespace pack
