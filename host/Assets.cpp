/*
 * Finds packaged files by name through an index that Open builds from one listing of the content
 * folder. Load, Exists and Require share the lookup in Find, with its fallback to the bare name,
 * while Path accepts exact names alone. Open has to succeed first; until then the index is empty
 * and nothing is found.
 */
#include "host/Assets.h"

#include "host/Error.h"
#include "host/Files.h"

#include <string>
#include <unordered_map>

namespace host::assets {
namespace {

std::string root;
// Every file under its exact name, and under its name without extension unless a file is called just that.
std::unordered_map<std::string, std::string> fileOf;

std::string_view WithoutExtension(std::string_view name) {
    // Searching for the slash as well keeps a dot in a folder name from counting: "v1.2/readme"
    // stays whole, "v1.2/readme.txt" loses ".txt".
    const std::size_t dot = name.find_last_of("./");
    return dot == std::string_view::npos || name[dot] == '/' ? name : name.substr(0, dot);
}

const std::string* Find(std::string_view name) {
    auto found = fileOf.find(std::string(name));
    // A wrong extension still finds the file: "a/b.jpg" leads to "a/b", which may stand for
    // "a/b.png".
    if (found == fileOf.end()) found = fileOf.find(std::string(WithoutExtension(name)));
    return found == fileOf.end() ? nullptr : &found->second;
}

}  // namespace

void Open(std::string_view folder) {
    if (!files::IsFolder(folder))
        throw Error("The content folder " + std::string(folder) + " is missing: name it with --content");
    root = std::string(folder) + "/";
    fileOf.clear();
    const std::vector<std::string> names = files::List(folder);
    // emplace keeps an existing entry. Exact names must therefore go in before the bare ones, and
    // among files with the same bare name the first in the list wins.
    for (const std::string& name : names)
        fileOf.emplace(name, name);
    for (const std::string& name : names)
        fileOf.emplace(WithoutExtension(name), name);
}

std::optional<std::vector<std::uint8_t>> Load(std::string_view name) {
    const std::string* file = Find(name);
    return file ? files::Read(root + *file) : std::nullopt;
}

std::optional<std::string> Path(std::string_view name) {
    const auto found = fileOf.find(std::string(name));
    if (found == fileOf.end() || found->second != name) return std::nullopt;
    return root + found->second;
}

bool Exists(std::string_view name) {
    return Find(name) != nullptr;
}

void Require(std::string_view name) {
    if (Exists(name)) return;
    // An empty root means that Open hasn't succeeded, since it leaves at least "/" there.
    throw Error((root.empty() ? "There is no content folder beside the program"
                              : "The content folder " + root + " lacks " + std::string(name)) +
                ": ./play makes one, --content names another");
}

}  // namespace host::assets
