#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "base/port/InputStream.h"

#include <optional>
#include <unordered_map>

namespace tarvex {

/// Reads packed archives: named entries, stored as they are. Names compare without case, and an entry may
/// have variants for densities and languages as packaged files have.
class JarInflater {
  public:
    /// Throws NullReferenceException without data, and an error that says so when the archive is damaged.
    explicit JarInflater(std::optional<Bytes> data);
    explicit JarInflater(InputStream& stream);
    /// A folder of packaged files, which win over the archive named after the folder.
    explicit JarInflater(const Text& directory);
    /// The packaged archive of a part of the program. A file under "lib/" and the archive's name wins over an
    /// entry.
    static JarInflater OpenLibrary(const Text& name);

    /// Entries pass through the active language pack.
    bool UseLanguagePack = true;

    bool Exist(const Text& name) const;
    /// Null for a missing entry.
    Ref<ByteArrayInputStream> GetInputStream(const Text& name) const;
    std::optional<Bytes> GetData(const Text& name) const;
    /// -1 for a missing entry.
    std::int64_t GetSize(const Text& name) const;
    /// All names in the archive's order, in lower case; none for a folder.
    const std::vector<Text>& GetFiles() const { return names_; }
    /// The folder of packaged files with a "/" at its end, or null.
    const Text& GetDirectory() const { return directory_; }
    void Close();

    Text ConvertExtension(const Text& file) const;

  private:
    struct FileInfo {
        Text name;  // as stored
        int offset = 0;
        int size = 0;
        std::uint8_t flag = 0;
    };

    JarInflater() = default;
    void Load(InputStream& stream);
    std::optional<Bytes> Find(const Text& name) const;
    const FileInfo* Search(const Text& name) const;
    std::optional<Bytes> ReadPackaged(const Text& name) const;

    std::vector<Text> names_;
    std::unordered_map<Text, FileInfo> files_;
    Bytes data_;
    Text directory_;
    Text customFolder_;
};

namespace StringUtil {
/// The lines of an entry; none for a missing one.
std::optional<std::vector<Text>> LoadStringArray(const JarInflater& jar, const Text& fileName,
                                                 bool zeroSkip = false);
}  // namespace StringUtil

}  // namespace tarvex
