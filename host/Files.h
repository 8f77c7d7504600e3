#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <system_error>
#include <vector>

/// The file system. Paths are UTF-8 with "/" separators. What isn't there is an answer (none, false, -1),
/// never an error; every other failure throws a std::system_error that names the path.
namespace host::files {

/// The system refused the access. Its own type, because the player is told how to allow it.
class AccessDenied : public std::system_error {
  public:
    using std::system_error::system_error;
};

/// Fixes the folder of the player's data for this run and makes it; empty = the usual place of this user.
/// Throws when another process has it open.
void OpenDataFolder(std::string_view path);
const std::string& DataFolder();
/// A folder for files that nobody misses after the run; removed at the end of it.
const std::string& TempFolder();

/// The whole file, or none when there is no such file.
std::optional<std::vector<std::uint8_t>> Read(std::string_view path);
/// Replaces the whole file and makes missing folders. A crash at any moment leaves the old content or the new
/// one.
void Write(std::string_view path, std::span<const std::uint8_t> content);
void Write(std::string_view path, std::string_view content);

bool IsFile(std::string_view path);
bool IsFolder(std::string_view path);
/// Bytes of the file, -1 when there is none.
std::int64_t Size(std::string_view path);

/// Those of the player's folder, but never that one itself when it has gone.
void MakeFolder(std::string_view path);
/// Each tells whether there was something to remove.
bool Remove(std::string_view file);
bool RemoveTree(std::string_view path);
/// Replaces an existing file and makes missing folders.
void Rename(std::string_view from, std::string_view to);
/// A file or a folder with all its content. Makes missing folders; an existing target is an error.
void Copy(std::string_view from, std::string_view to);

/// Every file in the folder and its sub-folders, relative to it and sorted; empty when there is no such
/// folder.
std::vector<std::string> List(std::string_view folder);

}  // namespace host::files
