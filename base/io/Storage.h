#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"

#include <atomic>
#include <optional>
#include <string>

namespace tarvex {

/// Whole files on one of several media. Names are relative to the medium's folder, or complete paths. A
/// refused access throws NotPermitException, any other failure IOException; what isn't there is no failure.
class Storage {
  public:
    static constexpr int MEDIA_MEMORY = 0;       // can't be opened
    static constexpr int MEDIA_DATAFOLDER = 1;   // the application's files
    static constexpr int MEDIA_HEAP = 2;         // in memory, for the life of the process
    static constexpr int MEDIA_RESOURCE = 3;     // packaged with the application, read-only
    static constexpr int MEDIA_RECORDSTORE = 4;  // records

    static constexpr int ACCESS_UIM = 1, ACCESS_PLATFORM = 2, ACCESS_SERIES = 4;
    static constexpr int SHARE_APPLICATION = 8, SHARE_CONTENTS_PROVIDER = 16;
    static constexpr int FILENAME_MAX_LENGTH = 8, FILEEXT_MAX = 3;

    /// Where and for whom the old handsets kept the files. Only remembered.
    static void Setup(int access, int share, const Text& root);
    /// Whether the old handsets could have the name: 8 characters and an extension of 3.
    static bool _filenameCheck(const Text& name);

    /// None for another medium. A package has folders of its own, else those of Config::ROOT_FOLDER are used.
    static std::optional<Storage> Open(int media, const Text& package = nullptr);

    std::optional<Bytes> Read(const Text& name) const;
    /// Replaces the file: a crash leaves the old content or the new one. A name that ends in "/" makes a
    /// folder.
    void Write(const Text& name, ByteView data) const;
    /// In place of the other, if there is one.
    void Rename(const Text& from, const Text& to) const;
    bool Exists(const Text& name) const;
    /// A name that ends in "/" removes that folder with its content.
    void Delete(const Text& name) const;
    /// -1 for a missing file.
    int GetSize(const Text& name) const;
    /// The files of the folder and its sub-folders, relative to it; none for packaged files.
    std::vector<Text> GetFiles() const;
    /// The name itself, or the first of "name-2", "name-3" and so on that nothing has yet. It may be a
    /// folder's.
    Text GetFreeName(const Text& name) const;

    // One operation on a medium.
    static std::optional<Bytes> Read(int media, const Text& name);
    static void Write(int media, const Text& name, ByteView data);
    static bool Exists(int media, const Text& name);
    static void Delete(int media, const Text& name);

    /// The medium's folder as the system names it, which needn't be UTF-8; empty for media that have none.
    static std::string GetFolder(int media);

    /// Set while input is being recorded or replayed: nothing is written to the device then.
    static inline std::atomic<bool> IsWriteProtected = false;

  private:
    Storage(int media, std::string folder) : media_(media), folder_(std::move(folder)) {}
    bool HasFolder() const { return media_ == MEDIA_DATAFOLDER || media_ == MEDIA_RECORDSTORE; }
    std::string PathOf(const Text& name) const;

    static inline int access_ = 0, share_ = 0;
    static inline Text root_;

    int media_;
    std::string folder_;
};

}  // namespace tarvex
